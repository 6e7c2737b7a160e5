// Under what an attribute or a group hangs on an object: a kind and a face. Both are written as texts and held as their
// place in the lists below; a text that is not in its list does not compile.
#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <iterator>
#include <string_view>

#include "data/AttributeType.h"

// With the type of the attributes that can hang there; none: those of groups, and what a part keeps for itself.
struct AttachKindRow {
  const char* text;
  uint32_t type = 0;

  constexpr operator const char*() const { return text; }
};
inline constexpr AttachKindRow attachKinds[] = {{"material", AttributeType::material},
                                                {"thermal", AttributeType::thermal},
                                                {"radiation", AttributeType::radiation},
                                                {"surfacefinish", AttributeType::surface},
                                                {"surfaceexchange", AttributeType::surfaceExchange},
                                                {"blockcorrection"},
                                                {"ambient", AttributeType::ambient},
                                                {"transient", AttributeType::transient},
                                                {"fluid", AttributeType::fluid},
                                                {"resistance", AttributeType::resistance},
                                                {"fieldcomponent", AttributeType::fieldComponent},
                                                {"coldaisle"},
                                                {"coldaislesub"},
                                                {"hotaisle"},
                                                {"hotaislesub"},
                                                {"cracgroup"},
                                                {"circuit", AttributeType::circuit},
                                                {"source", AttributeType::source},
                                                {"emsource", AttributeType::emSource},
                                                {"occupancy", AttributeType::occupancy},
                                                {"control", AttributeType::control},
                                                {"emoutput", AttributeType::emOutput},
                                                {"gridconstraint", AttributeType::gridConstraint},
                                                {"pcbprimitive"},
                                                {"fan"},
                                                {"fixedflow"},
                                                {"recircdev"}};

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
    while (std::string_view(texts[index_]) != text) ++index_;
  }

  constexpr uint8_t index() const { return index_; }
  constexpr const char* text() const { return texts[index_]; }
  friend constexpr auto operator<=>(const KeyOf&, const KeyOf&) = default;

 private:
  uint8_t index_ = 0;
};

using AttachKind = KeyOf<attachKinds>;
using AttachFace = KeyOf<attachFaces>;
