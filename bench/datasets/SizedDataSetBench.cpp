// Selecting sized parts, or the components of a board, makes a data set for each and merges them for the sheet.
#include <array>
#include <memory>
#include <vector>

#include "datasets/EDAComponentDataSet.h"
#include "datasets/PCBComponentDataSet.h"
#include "support/AtTwoSizes.h"

namespace {

using namespace zyndata;

struct PartDataSet : Cloned<PartDataSet, GenObjSizeDataSet> {
  explicit PartDataSet(AttributeResolver* resolver) : Cloned(resolver, "Part") {}
};

// One overload per data set type loads what is particular to it; select picks the right one by the
// type of its set.
void loadOwn(PartDataSet& set) { load(set.ownSize, std::array{0.1, 0.1, 0.1}); }
void loadOwn(PCBComponentDataSet& set) {
  set.power.initValue(0.5);
  set.lengthX0.initValue(0.01);
  set.numberInX0.initValue(1);
}
void loadOwn(EDAComponentDataSet& set) {
  load(set.ownSize, std::array{0.01, 0.01, 0.001});
  set.packageName.initValue("BGA");
  set.initJunctionPowerTable(std::array{IndexedValue{1, 0.5}});
}

// Makes the sets, loads the values they share, then those of loadOwn, and calls updateVisibility
// once all are loaded. The sets are made and destroyed in the timed loop, so both count.
template <class Set>
void select(benchmark::State& state) {
  for (auto _ : state) {
    // Starts as null pointers; the loop below puts a set behind each before any is used.
    std::vector<std::unique_ptr<Set>> sets(state.range());
    double place = 0;
    for (auto& set : sets) {
      set = std::make_unique<Set>(nullptr);
      set->name.initValue("Part");
      // The place is raised before it is used, so the first part stands at 1, the next at 2, and
      // no two positions agree.
      load(set->position, std::array{++place, 0.0, 0.0});
      load(set->size, std::array{0.1, 0.1, 0.1});
      loadOwn(*set);
      set->updateVisibility();
    }
    for (const auto& set : sets) sets.front()->merge(*set);
  }
}

const AtTwoSizes sized("sized data sets/make, load and merge", 1'000, 10'000, select<PartDataSet>);
const AtTwoSizes onBoards("board components/make, load and merge", 1'000, 10'000, select<PCBComponentDataSet>);
const AtTwoSizes inDesigns("components of board designs/make, load and merge", 1'000, 10'000,
                           select<EDAComponentDataSet>);

}  // namespace
