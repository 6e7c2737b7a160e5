// What a class of objects carries, as a constant table: for each kind of attribute whether it hangs on the object as a
// whole or on its faces. The operations of AttributeCarrier serve the table; a type without a row is refused.
//
//   static constexpr AttachRule attachRules[] = {{AttributeType::radiation, "radiation", Scope::face, notOn(7)},
//                                                {AttributeType::material, "material", Scope::inheritable},
//                                                {0, "blockcorrection"}};
//   static constexpr std::array<AttachRule, 0> attachRules{};  // of a class that carries none
#pragma once

#include <array>
#include <cstdint>

#include "data/AttributeType.h"
#include "model/AttachKeys.h"

enum class Scope : uint8_t {
  object,       // one for the whole object
  inheritable,  // the same, or handed down by the parent
  face,         // one a face, else the one for all faces
  finish        // as face, else the one that the object's material carries
};

// Where the attribute hangs that `getAttribute` finds. A finish that the material brings has the material's origin.
namespace AttributeOrigin {
enum : int { none, face, allFaces, object, parent };
}

struct AttachRule {
  uint32_t type;  // an attribute type; 0: a group, which is never found by type
  AttachKind kind;
  Scope scope = Scope::object;
  uint8_t refusedFaces = 0;  // that canAttachAttribute turns down, a bit each

  constexpr bool isByFace() const { return scope == Scope::face || scope == Scope::finish; }
};

constexpr uint8_t notOn(int face) { return static_cast<uint8_t>(1u << face); }
