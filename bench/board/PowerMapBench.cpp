// What it costs to read a power-map file.
#include <stdlib.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <string>

#include "board/powermap/power_map_reader.h"
#include "support/AgainstPlain.h"
#include "support/AtTwoSizes.h"

namespace {

// Owns a temporary square map: the constructor writes it and the destructor removes it, so the
// object must outlive its reads.
struct MapFile {
  MapFile(std::int64_t side, bool lastRowFirst) {
    // mkstemp creates the file and writes the chosen name over the X's in place. Its descriptor is
    // closed at once because the stream opens the file again by name.
    close(mkstemp(name.data()));
    std::ofstream out(name);
    out << "Net n\nLayerCount = 1\nLayer: 0,a,0,1\nDx = 1\nDy = 1\nN_x = " << side << "\nN_y = " << side
        << "\nLayer = 0\n";
    for (std::int64_t i = 0; i < side; ++i) {
      // With a side of 3, the rows are numbered 2, 1, 0 when the last comes first.
      out << "Row " << (lastRowFirst ? side - 1 - i : i) << ": ";
      for (std::int64_t column = 0; column < side; ++column) out << "1.25e-05,";
      out << '\n';
    }
  }
  ~MapFile() { std::filesystem::remove(name); }

  void read() const { benchmark::DoNotOptimize(qx::power_map_reader(name).read()); }

  std::string name = "/tmp/zyncmd-XXXXXX";
};

const AtTwoSizes reading("powermap/read from the last row to the first", 40'000, 4'000'000,
                         [](benchmark::State& state) {
                           // The size counts cells, so 4,000,000 gives a side of 2,000.
                           const MapFile file(std::lround(std::sqrt(state.range())), true);
                           for (auto _ : state) file.read();
                         });

const AgainstPlain comparing("powermap/read nine million cells", [](AgainstPlain::Runs& runs) {
  const MapFile file(3000, false);
  runs.compare([&] { file.read(); }, "wc -w " + file.name);
});

}  // namespace
