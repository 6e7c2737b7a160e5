/*
 * Times writing and reading lines, importing CSV cells, and copying a large file next to the cp
 * command. The benchmarks share one path and each removes the file when it is done, so they must
 * not run at the same time.
 */
#include <filesystem>

#include "files/CsvImportReader.h"
#include "files/OSFile.h"
#include "support/AgainstPlain.h"
#include "support/AtTwoSizes.h"

namespace {

constexpr int64_t small = 10'000, large = 1'000'000;

const std::string path = std::filesystem::temp_directory_path() / "zyncmd-bench.csv";

// Writes two numbers a line, such as "0.25, 0.5" for the second.
void writeLines(int64_t count) {
  OSFile file(path);
  file.open(FileMode::write, true);
  for (int64_t i = 0; i < count; ++i) file.printfNoFlush("%.6g, %.6g\n", i * 0.25, i * 0.5);
  file.close();
}

const AtTwoSizes writing("files/write a line", small, large, [](benchmark::State& state) {
  for (auto _ : state) writeLines(state.range());
  std::filesystem::remove(path);
});

const AtTwoSizes reading("files/read a line", small, large, [](benchmark::State& state) {
  writeLines(state.range());
  for (auto _ : state) {
    OSFile file(path);
    file.open(FileMode::read, true);
    for (std::string line; file.readLine(line);) benchmark::DoNotOptimize(line.data());
  }
  std::filesystem::remove(path);
});

const AtTwoSizes importing("files/import a CSV cell", small, large, [](benchmark::State& state) {
  // Each line holds two cells, so half as many lines make the size count cells.
  writeLines(state.range() / 2);
  for (auto _ : state) {
    CsvImportReader::NumberTable table;
    CsvImportReader().readCsvNumbers(path, table);
    benchmark::DoNotOptimize(table.data());
  }
  std::filesystem::remove(path);
});

const AgainstPlain copying("files/copy a field of 120 MB", [](AgainstPlain::Runs& runs) {
  const std::string copy = path + ".copy";
  OSFile file(path);
  file.open(FileMode::write);
  // 15,000,000 numbers of 8 bytes make the 120 MB.
  for (std::int64_t i = 0; i < 15'000'000; ++i) file.writeNoFlush(&i, sizeof i);
  // The file is closed before the comparison, so both ways of copying start from the finished
  // file.
  file.close();
  runs.compare([&] { file.copyTo(copy); }, "cp " + path + " " + copy);
  file.remove();
  std::filesystem::remove(copy);
});

}  // namespace
