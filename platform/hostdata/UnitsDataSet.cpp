/*
 * Offers a choice of unit for each kind in unitKinds that has more than one symbol. The
 * constructor's walk over the table is unrolled at compile time, because each kind has its own
 * type.
 */
#include "hostdata/UnitsDataSet.h"

#include <iterator>
#include <utility>

namespace zyndata {
namespace {

// A quantity with a single unit leaves nothing to choose.
template <unsigned Kind>
void add(DataSet& owner, std::vector<std::unique_ptr<UnitEnum>>& units) {
  // The kind also serves as the id, so a skipped kind leaves a gap and the others keep their
  // numbers.
  if constexpr (!unitKinds[Kind].symbols[1].empty()) units.push_back(std::make_unique<UnitOf<Kind>>(owner, Kind));
}

template <unsigned... Kinds>
void addAll(DataSet& owner, std::vector<std::unique_ptr<UnitEnum>>& units, std::integer_sequence<unsigned, Kinds...>) {
  (add<Kinds>(owner, units), ...);
}

}  // namespace

UnitsDataSet::UnitsDataSet(AttributeResolver* resolver) : Cloned(resolver) {
  addAll(*this, units_, std::make_integer_sequence<unsigned, std::size(unitKinds)>());
}
UnitsDataSet::~UnitsDataSet() = default;

void UnitsDataSet::fillPropertySheet(PropertySheet& sheet) {
  // Emptied first, or a second filling would list each unit twice.
  group_.members.clear();
  for (const auto& unit : units_) append(group_, *unit);
  sheet.addGroup(group_);
}

}  // namespace zyndata
