#pragma once

#include <array>
#include <cstdint>
#include <tuple>

#include "base/EntityRecord.h"

// Where a cut-out stands: the lower corner and the size, in metres along the axes of its parent.
struct CutOutRecord {
  EntityRecord identity;
  uint32_t reserved = 0;
  std::array<float, 3> position{}, size{};
};
static_assert(sizeof(CutOutRecord) == 80);  // the host exchanges it as it lies in memory

// What lies beyond its faces, by a BoundaryType.
struct BoundaryRecord {
  std::array<uint32_t, 6> faces{};
  uint32_t allFaces = 0;  // that all of them were given last
};

struct DomainSettings {
  uint32_t analysisMask = 0;                     // the analysis that the domain was made for
  std::array<uint32_t, 4> words = {0, 1, 0, 0};  // for the host alone
};

// The domain.
struct OverAllRecord : CutOutRecord {
  using Base = CutOutRecord;

  DomainSettings domain;

  static constexpr std::tuple parts{&OverAllRecord::domain};
};
static_assert(sizeof(OverAllRecord) == 100);  // as above
