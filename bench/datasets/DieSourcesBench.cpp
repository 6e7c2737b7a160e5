// A die's power may be a grid of a million cells, and its undo data holds as many again; a list of sources comes from a
// file of up to 100,000 lines.
#include <malloc.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <functional>

#include "datasets/DieDataSet.h"
#include "support/AtTwoSizes.h"

namespace {

using namespace zyndata;

const AtTwoSizes filling("power grid/fill, scale and read", 100 * 100, 1000 * 1000, [](benchmark::State& state) {
  // The size counts cells, so 1,000,000 gives a grid of 1,000 by 1,000.
  const auto side = static_cast<std::size_t>(std::sqrt(state.range()));
  const std::vector<double> values(side * side, 1.5);
  std::vector<double> read;
  std::size_t held = 0;
  for (auto _ : state) {
    DieDataSet die(nullptr);
    // Taken after the die is built, so the difference covers what setting the powers adds and not
    // the data set itself. It is read again before scaling and reading.
    const std::size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
    die.powerGrid.setPowerValues(values, side, side);
    held = mallinfo2().uordblks + mallinfo2().hblkhd - before;
    die.powerGrid.scalePower(2);
    die.powerGrid.setModified();
    benchmark::DoNotOptimize(die.powerGrid.getPowerValues(read));
  }
  state.counters["bytes a cell"] = static_cast<double>(held) / static_cast<double>(state.range());
});

// Reads the lines, checks every cell and fills the table.
void importing(benchmark::State& state, unsigned sourceType, int64_t lines,
               const std::function<std::string(int64_t)>& line) {
  const auto path = std::filesystem::temp_directory_path() / "zyncmd-sources.csv";
  std::ofstream file(path);
  for (int64_t row = 0; row < lines; ++row) file << line(row) << '\n';
  // Closing writes out what the stream still buffers, so the import finds the whole file.
  file.close();
  for (auto _ : state) {
    DieDataSet die(nullptr);
    die.sourceType.initValue(sourceType);
    // Type 0 imports into the discrete sources, any other into the grid. The cast gives both
    // branches of the conditional the shared base type.
    DieSourceTable& table = sourceType == 0 ? static_cast<DieSourceTable&>(die.discreteSources) : die.powerGrid;
    // A refused import is reported as an error, so its time is not taken for a result.
    if (!table.importCsv(path.string())) state.SkipWithError("refused");
  }
  std::filesystem::remove(path);
}

const AtTwoSizes importingSources("die sources/import", 1'000, 100'000, [](benchmark::State& state) {
  // Source 7 becomes the line "Source7,0,0.01,0,0.01,2.5", with six cells.
  importing(state, 0, state.range(),
            [](int64_t source) { return "Source" + std::to_string(source) + ",0,0.01,0,0.01,2.5"; });
});

const AtTwoSizes importingGrid("power grid/import", 100 * 100, 1000 * 1000, [](benchmark::State& state) {
  const auto side = static_cast<int64_t>(std::sqrt(state.range()));
  // The line starts with one cell and the loop adds side - 1 more, each after a comma. The file
  // has side such lines, so the size counts cells here, not lines.
  std::string line = "1.25e-3";
  for (int64_t column = 1; column < side; ++column) line += ",1.25e-3";
  importing(state, 1, side, [&](int64_t) { return line; });
});

}  // namespace
