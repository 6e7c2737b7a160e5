// A die's power may be a grid of a million cells, and its undo data holds as many again; a list of sources comes from a
// file of up to 100,000 lines.
#include <malloc.h>

#include <cmath>
#include <filesystem>
#include <fstream>

#include "data/DataSet.h"
#include "datasets/DieDiscreteSourceProperty.h"
#include "datasets/DieTotalCoverageSourceProperty.h"
#include "support/AtTwoSizes.h"

namespace {

using namespace zyndata;

struct DieSet : DataSet {
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  void fillPropertySheet(PropertySheet&) override {}

  PowerUnit powerUnit{*this, 152};
  LengthUnit lengthUnit{*this, 131};
  Count numberInX{*this, 161, "numberInX0Direction"}, numberInY{*this, 162, "numberInY0Direction"};
  DieDiscreteSourceProperty sources{*this, 159, "sourceDefinitionDiscreteTable", powerUnit, lengthUnit};
  DieTotalCoverageSourceProperty grid{*this, 160, "sourceDefinitionTotalTable", powerUnit, numberInX, numberInY};
};

const AtTwoSizes filling("power grid/fill, scale and read", 100 * 100, 1000 * 1000, [](benchmark::State& state) {
  const auto side = static_cast<std::size_t>(std::sqrt(state.range()));
  const std::vector<double> values(side * side, 1.5);
  std::vector<double> read;
  std::size_t held = 0;
  for (auto _ : state) {
    DieSet die;
    const std::size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
    die.grid.setPowerValues(values, side, side);
    held = mallinfo2().uordblks + mallinfo2().hblkhd - before;
    die.grid.scalePower(2);
    die.grid.setModified();
    benchmark::DoNotOptimize(die.grid.getPowerValues(read));
  }
  state.counters["bytes a cell"] = static_cast<double>(held) / static_cast<double>(state.range());
});

const AtTwoSizes importing("die sources/import", 1'000, 100'000, [](benchmark::State& state) {
  const auto path = std::filesystem::temp_directory_path() / "zyncmd-sources.csv";
  std::ofstream file(path);
  for (int64_t source = 0; source < state.range(); ++source) file << "Source" << source << ",0,0.01,0,0.01,2.5\n";
  file.close();
  for (auto _ : state) {
    DieSet die;
    if (!die.sources.importCsv(path.string())) state.SkipWithError("refused");
  }
  std::filesystem::remove(path);
});

}  // namespace
