#pragma once

#include <cstdint>

// When a transient solution runs, in seconds.
struct TransientControlRecord {
  float totalStartTime = 0;
  uint32_t timeUnit = 0;
  float totalEndTime = 1;
  uint32_t totalWord = 0;  // this and the words below are for the host alone
  float periodStartTime = 0;
  uint32_t periodStartWord = 0;
  float periodDuration = 1;
  uint32_t periodWord = 0;
  float keypointTolerance = 1e-5f;  // steps closer than this are one
  uint32_t toleranceWord = 0;
  uint8_t flag = 0;
};
static_assert(sizeof(TransientControlRecord) == 44);  // the host exchanges it as it lies in memory
