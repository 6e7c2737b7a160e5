// Units of physical quantities. The model holds every value in the first unit of its quantity; a unit enumeration is
// the user's choice among the others, and the numbers that refer to it are shown and entered in that unit.
#pragma once

#include <array>
#include <string_view>

#include "data/EnumValue.h"

namespace zyndata {

// Converts a value between two units of a category, given by their positions. 0: done; 1: no such category; 3: no such
// unit; 5: a category that is never converted. The result is written only when it is 0.
int convertUnits(int category, int fromIndex, int toIndex, double value, double& result);

// A quantity that a user can choose the unit of: its category, the usual key of the choice, and the symbols shown.
struct UnitKind {
  int category;
  std::string_view key{};
  std::array<std::string_view, 8> symbols{};
};
inline constexpr UnitKind unitKinds[] = {
    {0, "lengthUnit", {"m", "cm", "mm", "micron", "in", "ft", "U", "mil"}},
};

class UnitEnum;

// How a number names its unit. Owned beside the unit enumeration and outlives the numbers that point to it.
class UnitProxy {
 public:
  explicit UnitProxy(UnitEnum& unit) : unit_(unit) {}

  UnitEnum& getUnit() const { return unit_; }
  // Convert in place, from and to the base unit, and answer as `convertUnits`.
  int fromSI(double& value) const;
  int toSI(double& value) const;

 private:
  UnitEnum& unit_;
};

// The chosen unit of one quantity. Stands for its own proxy where a number asks for one.
class UnitEnum : public EnumValue {
 public:
  UnitEnum(std::string_view name, unsigned kind) : EnumValue(6, name, ValueType::unit), kind_(kind) {}
  UnitEnum(DataSet& owner, unsigned id, std::string_view name, unsigned kind)
      : EnumValue(owner, id, name, ValueType::unit), kind_(kind) {}
  UnitEnum(const UnitEnum& other) : EnumValue(other), kind_(other.kind_) {}
  UnitEnum& operator=(const UnitEnum& other) {
    EnumValue::operator=(other);
    kind_ = other.kind_;
    return *this;
  }

  operator const UnitProxy*() const { return &proxy_; }

  unsigned getUnitKind() const { return kind_; }
  unsigned getUnitIndex() const { return value; }
  int getUnitCategory() const;
  bool isTranslatable() const override { return false; }

  int fromSI(double& value) const;
  int toSI(double& value) const;

 private:
  unsigned kind_;
  UnitProxy proxy_{*this};
};

ValueList makeUnitList(unsigned kind);

template <unsigned Kind>
class UnitOf : public Cloned<UnitOf<Kind>, UnitEnum> {
 public:
  static constexpr int category = unitKinds[Kind].category;

  explicit UnitOf(std::string_view name = unitKinds[Kind].key) : Cloned<UnitOf, UnitEnum>(name, Kind) {}
  UnitOf(DataSet& owner, unsigned id, std::string_view name = unitKinds[Kind].key)
      : Cloned<UnitOf, UnitEnum>(owner, id, name, Kind) {}

  const ValueList& getValueList() const override {
    static const ValueList list = makeUnitList(Kind);
    return list;
  }
};

using LengthUnit = UnitOf<0>;

}  // namespace zyndata
