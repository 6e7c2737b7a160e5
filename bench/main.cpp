// All benchmarks run as the product that the build makes.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <climits>
#include <cstdlib>
#include <vector>

namespace {

// What a fresh page costs is up to the machine, and mostly large sizes would pay for it. So the process begins with
// some memory, and keeps what is freed.
void keepMemory() {
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_TRIM_THRESHOLD, INT_MAX);
  std::vector<std::vector<char>> pages(16);
  for (auto& page : pages) page.resize(16 << 20);
}

}  // namespace

int main(int count, char** arguments) {
  setenv("ZYNPRODUCTCONFIG", BENCH_PRODUCT_CONFIG, 0);  // unless the user has set it
  keepMemory();
  benchmark::Initialize(&count, arguments);
  if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
  benchmark::RunSpecifiedBenchmarks();
}
