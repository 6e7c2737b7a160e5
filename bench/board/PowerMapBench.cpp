// The cost of a powered cell when a power-map file is read. Its rows stand from the last to the first.
#include <stdlib.h>
#include <unistd.h>

#include <cmath>
#include <fstream>
#include <string>

#include "board/powermap/power_map_reader.h"
#include "support/AtTwoSizes.h"

namespace {

const AtTwoSizes reading("powermap/read", 40'000, 4'000'000, [](benchmark::State& state) {
  const std::int64_t side = std::lround(std::sqrt(state.range()));
  char name[] = "/tmp/zyncmd-XXXXXX";
  close(mkstemp(name));
  std::ofstream out(name);
  out << "Net n\nLayerCount = 1\nLayer: 0,a,0,1\nDx = 1\nDy = 1\nN_x = " << side << "\nN_y = " << side
      << "\nLayer = 0\n";
  for (std::int64_t row = side; row-- > 0;) {
    out << "Row " << row << ": ";
    for (std::int64_t column = 0; column < side; ++column) out << "1.25e-05,";
    out << '\n';
  }
  out.close();
  for (auto _ : state) benchmark::DoNotOptimize(qx::power_map_reader(name).read());
  unlink(name);
});

}  // namespace
