/*
 * Times the storage of results: fields and vertex tables written and read back, surface numbers
 * looked up through a serial map, and a monitor curve read while its file grows. The cases that
 * work on disk keep their files in the temporary directory, use the same path in each pass and
 * remove it after the loop. Maps are filled before the loop, while the surface tables that use
 * them are made anew in each pass.
 */
#include <filesystem>

#include "solution/PDECS.h"
#include "solution/PDHistory.h"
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
    // The file is closed between the two halves because it is opened in one mode at a time.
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
    // Object i owns the numbers 6i to 6i + 5, with the face as second number: object 2 has 12 to
    // 17.
    for (std::uint32_t face = 0; face < 6; ++face) map.add(serial, static_cast<std::uint32_t>(i) * 6 + face, face);
  }
  for (auto _ : state) {
    PDSurfaceTable table(nullptr);
    table.selectGridDirectory(nullptr, &map);
    // Steps of six ask for the first face of each object, so every call meets another object.
    for (int64_t i = 0; i < state.range(); ++i) table.registerNumber(static_cast<std::int32_t>(i * 6));
  }
});

const AtTwoSizes surfacesOfOne("results/record the surfaces of one object", 1'000, 100'000,
                               [](benchmark::State& state) {
                                 PDSerialMapFile map("serialMap");
                                 // All entries share this serial, so a search by object alone
                                 // cannot tell them apart.
                                 const ZYNSerial object(1, 2, 3, 4);
                                 const auto count = static_cast<std::uint32_t>(state.range());
                                 for (std::uint32_t i = 0; i < count; ++i) map.add(object, i, i);
                                 for (auto _ : state) {
                                   PDSurfaceTable table(nullptr);
                                   table.selectGridDirectory(nullptr, &map);
                                   for (std::uint32_t i = 0; i < count; ++i) {
                                     table.countNumber(static_cast<std::int32_t>(i));
                                     // The map was filled with the same i as first and second
                                     // number, so each call asks for another entry of the one
                                     // object.
                                     benchmark::DoNotOptimize(map.secondNumberFor(object, i));
                                   }
                                 }
                               });

// A window looks at its curve a hundred times while the monitor file of a run grows.
const AtTwoSizes following("results/follow a monitor point", 10'000, 1'000'000, [](benchmark::State& state) {
  PDHistory solver((std::filesystem::temp_directory_path() / "history.bench").string());
  solver.build();
  // Ten variables, to match the ten values of each record appended below.
  const PSDVariableList list(10);
  const ZYNSerial point(1, 2, 3, 4);
  for (auto _ : state) {
    solver.setVariableList(&list);
    // A second history on the same path plays the window: it reads while the solver still has the
    // monitor open for appending.
    PDHistory window(solver.getPath(), true);
    window.build();
    solver.openMonitorForAppend();
    for (int64_t i = 0; i < state.range(); ++i) {
      solver.appendMonitorRecord(point, PSDArray(10), {});
      // Looks after every hundredth part of the records: with 10'000, at i = 0, 100 and so on to
      // 9'900. Sizes below 100 would make the divisor zero.
      if (i % (state.range() / 100) == 0) benchmark::DoNotOptimize(window.getMonitorHistory(point));
    }
    solver.closeMonitor();
  }
  solver.remove();
});

const AtTwoSizes tables("results/write and read a table", 10'000, 1'000'000, [](benchmark::State& state) {
  PDDirectory root((std::filesystem::temp_directory_path() / "tables.bench").string());
  root.build();
  PDECS& directory = root.add<PDECS>();
  directory.build();
  std::int32_t index;
  Vector3D point;
  for (auto _ : state) {
    directory.openTable(PDECS::Table::vertices, FileMode::write);
    for (int64_t i = 0; i < state.range(); ++i) directory.writeVertex(static_cast<std::int32_t>(i), {0.1, 0.2, 0.3});
    directory.closeTable(PDECS::Table::vertices);
    // Reading goes on until readVertex answers false, so this half does not rely on the count.
    directory.openTable(PDECS::Table::vertices, FileMode::read);
    while (directory.readVertex(index, point)) continue;
    directory.closeTable(PDECS::Table::vertices);
  }
  root.remove();
});

}  // namespace
