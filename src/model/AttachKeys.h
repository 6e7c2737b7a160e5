// Under what an attribute or a group hangs on an object: a kind and a face. Both are written as texts and held as their
// place in the lists below; a text that is not in its list does not compile.
#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <iterator>
#include <string_view>

inline constexpr const char* attachKinds[] = {
    "material",     "thermal",   "radiation",   "surfacefinish", "surfaceexchange", "blockcorrection",
    "ambient",      "transient", "fluid",       "resistance",    "fieldcomponent",  "coldaisle",
    "coldaislesub", "hotaisle",  "hotaislesub", "cracgroup",     "circuit",         "source",
    "emsource",     "occupancy", "control",     "emoutput",      "gridconstraint",  "pcbprimitive",
    "fan",          "fixedflow", "recircdev"};

inline constexpr const char* attachFaces[] = {
    "object",  // the whole object
    "AllFaces", "XHigh", "XLow", "YHigh", "YLow", "ZHigh", "ZLow", "SlopeFace", "Null",
    "",  // a face code that names no face
    // grid constraints, by analysis and axis
    "thermal_dirx", "thermal_diry", "thermal_dirz", "em_dirx", "em_diry", "em_dirz",
    // attributes on attributes, and on the pieces of a part
    "property", "ambproperty", "radproperty", "one", "two", "base", "fin", "adhesive", "hub", "fill", "plating",
    "component", "conductor", "dielectric"};

template <const auto& texts>
class KeyOf {
 public:
  static constexpr std::size_t count = std::size(texts);

  consteval KeyOf(const char* text) {
    while (texts[index_] != std::string_view(text)) ++index_;
  }

  constexpr uint8_t index() const { return index_; }
  constexpr const char* text() const { return texts[index_]; }
  friend constexpr auto operator<=>(const KeyOf&, const KeyOf&) = default;

 private:
  uint8_t index_ = 0;
};

using AttachKind = KeyOf<attachKinds>;
using AttachFace = KeyOf<attachFaces>;
