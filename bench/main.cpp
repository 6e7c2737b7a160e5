// All benchmarks run as the product that the build makes.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <climits>
#include <cstdlib>

int main(int count, char** arguments) {
  setenv("ZYNPRODUCTCONFIG", BENCH_PRODUCT_CONFIG, 0);  // unless the user has set it
  // Memory that was freed stays with the process. What a fresh page costs is up to the machine, and mostly large sizes
  // would pay for it.
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_TRIM_THRESHOLD, INT_MAX);
  benchmark::Initialize(&count, arguments);
  if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
  benchmark::RunSpecifiedBenchmarks();
}
