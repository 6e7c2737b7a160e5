#include "data/Units.h"

#include <iterator>

namespace zyndata {
namespace {

struct Unit {
  std::string_view name;
  double factor;  // how many of it make one base unit
};
struct UnitCategory {
  std::string_view name;
  std::array<Unit, 10> units;  // an empty name ends the row
};

constexpr UnitCategory unitCategories[] = {
    {"LENGTH",
     {{{"m", 1},
       {"cm", 100},
       {"mm", 1000},
       {"micron", 1000000},
       {"in", 39.370078740157474},
       {"ft", 3.280839895013123},
       {"U", 22.49718785},
       {"mil", 39370.07874015747}}}},
};

const Unit* findUnit(const UnitCategory& category, int index) {
  if (index < 0 || index >= static_cast<int>(category.units.size()) || category.units[index].name.empty()) {
    return nullptr;
  }
  return &category.units[index];
}

}  // namespace

int convertUnits(int category, int fromIndex, int toIndex, double value, double& result) {
  if (category < 0 || category >= static_cast<int>(std::size(unitCategories))) return 1;
  const Unit* from = findUnit(unitCategories[category], fromIndex);
  const Unit* to = findUnit(unitCategories[category], toIndex);
  if (!from || !to) return 3;
  result = value * to->factor / from->factor;
  return 0;
}

ValueList makeUnitList(unsigned kind) {
  ValueList list;
  for (std::string_view symbol : unitKinds[kind].symbols) {
    if (!symbol.empty()) list.push_back({.name = std::string(symbol)});
  }
  return list;
}

int UnitProxy::fromSI(double& value) const { return unit_.fromSI(value); }
int UnitProxy::toSI(double& value) const { return unit_.toSI(value); }

int UnitEnum::getUnitCategory() const { return kind_ < std::size(unitKinds) ? unitKinds[kind_].category : 71; }

int UnitEnum::fromSI(double& number) const {
  return convertUnits(getUnitCategory(), 0, static_cast<int>(getUnitIndex()), number, number);
}

int UnitEnum::toSI(double& number) const {
  return convertUnits(getUnitCategory(), static_cast<int>(getUnitIndex()), 0, number, number);
}

}  // namespace zyndata
