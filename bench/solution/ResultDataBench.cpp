#include <filesystem>

#include "solution/PDSurfaceTable.h"
#include "solution/PSDField.h"
#include "support/AtTwoSizes.h"

namespace {

const AtTwoSizes fields("results/write and read a field", 100'000, 10'000'000, [](benchmark::State& state) {
  PSDField field(static_cast<std::size_t>(state.range()), 1, 1);
  OSFile file((std::filesystem::temp_directory_path() / "field.bench").string());
  for (auto _ : state) {
    file.open(FileMode::write);
    field.write(file);
    file.close();
    file.open(FileMode::read);
    field.read(file);
    file.close();
  }
  file.remove();
});

const AtTwoSizes surfaces("results/find the object of a surface", 1'000, 100'000, [](benchmark::State& state) {
  PDSerialMapFile map("serialMap");
  for (int64_t i = 0; i < state.range(); ++i) {
    ZYNSerial serial;
    serial.makeNewSerial();
    for (std::uint32_t face = 0; face < 6; ++face) map.add(serial, static_cast<std::uint32_t>(i) * 6 + face, face);
  }
  PDSurfaceTable table(nullptr);
  table.selectGridDirectory(nullptr, &map);
  for (auto _ : state) {
    for (int64_t i = 0; i < state.range(); ++i) table.registerNumber(static_cast<std::int32_t>(i * 6));
  }
});

}  // namespace
