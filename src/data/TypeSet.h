// What the types of geometry are: one row each, with the sets of types that follow from the rows. Whoever asks about
// many types asks for such a set, so that a new type is in all sets to which it belongs.
#pragma once

#include <cstdint>
#include <initializer_list>

#include "data/TypeCode.h"

class TypeSet {
 public:
  constexpr TypeSet() = default;
  constexpr TypeSet(std::initializer_list<uint32_t> types) {
    for (const uint32_t type : types) words_[type / 64] |= uint64_t{1} << type % 64;
  }

  constexpr bool contains(uint32_t type) const { return type < 128 && (words_[type / 64] >> type % 64 & 1); }

  friend constexpr TypeSet operator|(TypeSet a, const TypeSet& b) {
    for (int i = 0; i < 2; ++i) a.words_[i] |= b.words_[i];
    return a;
  }
  friend constexpr TypeSet operator-(TypeSet a, const TypeSet& b) {
    for (int i = 0; i < 2; ++i) a.words_[i] &= ~b.words_[i];
    return a;
  }

 private:
  uint64_t words_[2] = {};
};

enum class TypeKind : uint8_t {
  primitive,
  part,
  assembly,
  smartAssembly,
  ownAssembly,  // with a meaning of its own, such as a thermal network
  net,
  design,  // of a board
  controller
};

enum TypeTrait : uint32_t {
  startsSmall = 1 << 0,        // a new one has a size of its own; others have that of what is in them
  needsItsContainer = 1 << 1,  // plain assemblies do not take it
  wholeIsOnePlace = 1 << 2,    // face 0 of a request; elsewhere it stands for all faces
  toldWhenApart = 1 << 3,      // users are warned when it is taken apart
  facesItsZ = 1 << 4,          // its front or its top lies along its own z axis
  fillsItsCells = 1 << 5,      // a primitive that leaves no room in its cells for others
  takesNoCells = 1 << 6        // a primitive that the grid need not show, such as a monitor point
};

struct TypeRow {
  uint32_t code;
  TypeKind kind = TypeKind::primitive;
  uint32_t traits = 0;
  double transparency = -1;  // of a new one; -1: that of what it stands in
};

inline constexpr TypeRow typeRows[] = {
    {TypeCode::solidCuboid, TypeKind::primitive, startsSmall | fillsItsCells},
    {TypeCode::solidPrism, TypeKind::primitive, startsSmall | fillsItsCells},
    {TypeCode::resistanceCuboid, TypeKind::primitive, startsSmall, 0.7},
    {TypeCode::sourceCuboid, TypeKind::primitive, startsSmall, 0.7},
    {TypeCode::assembly, TypeKind::assembly},
    {TypeCode::solidTet, TypeKind::primitive, startsSmall | fillsItsCells},
    {TypeCode::solidInvertedTet, TypeKind::primitive, startsSmall | fillsItsCells},
    {TypeCode::overallDomain, TypeKind::primitive, takesNoCells},
    {TypeCode::initialSubDomain, TypeKind::primitive, startsSmall | takesNoCells},
    {TypeCode::cutOut, TypeKind::primitive, startsSmall | fillsItsCells},
    {TypeCode::monitorPoint, TypeKind::primitive, takesNoCells},
    {TypeCode::regionRectangle, TypeKind::primitive, startsSmall | takesNoCells},
    {TypeCode::regionCuboid, TypeKind::primitive, startsSmall | takesNoCells, 0.7},
    {TypeCode::wirePoint, TypeKind::primitive, needsItsContainer | takesNoCells},
    {TypeCode::anyPart, TypeKind::part},
    {TypeCode::cylinder, TypeKind::part, wholeIsOnePlace | toldWhenApart | facesItsZ},
    {TypeCode::heatSink, TypeKind::part, wholeIsOnePlace | toldWhenApart | facesItsZ},
    {TypeCode::board, TypeKind::part, wholeIsOnePlace | facesItsZ},
    {TypeCode::slopingPlatePart, TypeKind::part, toldWhenApart},
    {TypeCode::enclosure, TypeKind::part, wholeIsOnePlace | toldWhenApart},
    {TypeCode::blockWithHoles, TypeKind::part, wholeIsOnePlace | toldWhenApart},
    {TypeCode::fan, TypeKind::part, facesItsZ},
    {TypeCode::recirculationDevice, TypeKind::part},
    {TypeCode::fixedFlow, TypeKind::part, facesItsZ, 0.2},
    {TypeCode::squareDiffuser, TypeKind::part, facesItsZ},
    {TypeCode::networkPart, TypeKind::part, toldWhenApart | facesItsZ},
    {TypeCode::holedCuboid, TypeKind::part},
    {TypeCode::perforatedPlate, TypeKind::part, facesItsZ, 0.7},
    {TypeCode::supply, TypeKind::part, needsItsContainer | facesItsZ, 0.2},
    {TypeCode::extract, TypeKind::part, needsItsContainer | facesItsZ, 0.2},
    {TypeCode::component, TypeKind::part, needsItsContainer | facesItsZ, 0.7},
    {TypeCode::monitorArray, TypeKind::part},
    {TypeCode::wire, TypeKind::part},
    {TypeCode::smartAssembly, TypeKind::smartAssembly},
    {TypeCode::hole, TypeKind::primitive, needsItsContainer},
    {TypeCode::networkCuboid, TypeKind::primitive, startsSmall | needsItsContainer | fillsItsCells},
    {TypeCode::heatPipe, TypeKind::ownAssembly},
    {TypeCode::networkNode, TypeKind::ownAssembly, needsItsContainer},
    {TypeCode::networkAssembly, TypeKind::ownAssembly},
    {TypeCode::boardPrimitive, TypeKind::primitive, fillsItsCells},
    {TypeCode::fanPrimRectangle},
    {TypeCode::fixedFlowPrimRectangle},
    {TypeCode::recirculationPrimitive, TypeKind::primitive, takesNoCells},
    {TypeCode::extractRectangle},
    {TypeCode::supplyRectangle},
    {TypeCode::slopingPlate, TypeKind::primitive, takesNoCells},
    {TypeCode::network, TypeKind::primitive, takesNoCells},
    {TypeCode::net, TypeKind::net},
    {TypeCode::netLayer, TypeKind::primitive, needsItsContainer | takesNoCells},
    {TypeCode::netVias, TypeKind::primitive, needsItsContainer | takesNoCells},
    {TypeCode::die, TypeKind::part, facesItsZ},
    {TypeCode::thermoElectricCooler, TypeKind::part, facesItsZ},
    {TypeCode::coolingUnit, TypeKind::part},
    {TypeCode::rack, TypeKind::part},
    {TypeCode::designBoard, TypeKind::design},
    {TypeCode::electricalVias, TypeKind::design},
    {TypeCode::designLayers, TypeKind::design},
    {TypeCode::designComponent, TypeKind::design},
    {TypeCode::designLayer, TypeKind::design},
    {TypeCode::electricalVia, TypeKind::design},
    {TypeCode::designPowerLayer, TypeKind::design},
    {TypeCode::designHeatSink, TypeKind::design},
    {TypeCode::thermalVia, TypeKind::design},
    {TypeCode::designCan, TypeKind::design},
    {TypeCode::pottingCompound, TypeKind::design},
    {TypeCode::functionalGroup, TypeKind::design},
    {TypeCode::controller, TypeKind::controller},
};

constexpr const TypeRow* findTypeRow(uint32_t type) {  // null when there is no such type
  for (const TypeRow& row : typeRows) {
    if (row.code == type) return &row;
  }
  return nullptr;
}

constexpr TypeSet typesOf(TypeKind kind) {
  TypeSet types;
  for (const TypeRow& row : typeRows) {
    if (row.kind == kind) types = types | TypeSet{row.code};
  }
  return types;
}
constexpr TypeSet typesWith(TypeTrait trait) {
  TypeSet types;
  for (const TypeRow& row : typeRows) {
    if ((row.traits & trait) != 0) types = types | TypeSet{row.code};
  }
  return types;
}

inline constexpr TypeSet smartParts = typesOf(TypeKind::part) | typesOf(TypeKind::smartAssembly);
// What the grid shows. All else is made of these.
inline constexpr TypeSet typesInCells =
    (typesOf(TypeKind::primitive) | typesOf(TypeKind::net)) - typesWith(takesNoCells);
// What users see as a container, and which a controller is, too.
inline constexpr TypeSet containers = typesOf(TypeKind::assembly) | typesOf(TypeKind::ownAssembly) |
                                      typesOf(TypeKind::net) | typesOf(TypeKind::design) |
                                      typesOf(TypeKind::controller);
// Into which children these go. They differ on purpose.
inline constexpr TypeSet removalContainers = containers | smartParts;
inline constexpr TypeSet searchContainers = removalContainers - TypeSet{TypeCode::controller};
inline constexpr TypeSet walkContainers = containers | TypeSet{TypeCode::enclosure};
// Those that have a record of their own which can be read.
inline constexpr TypeSet typesWithRecord = (removalContainers | TypeSet{TypeCode::wirePoint, TypeCode::hole}) -
                                           typesOf(TypeKind::assembly) - typesOf(TypeKind::ownAssembly);
