// The settings of the electromagnetic analysis. Its solver and the host know what stands in them; fields that nobody
// reads here are words.
#pragma once

#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>

#include "base/Vector3D.h"

struct EMCBroadbandEmissionRecord {
  std::array<uint32_t, 5> words{0, 3};
};

struct EMCCellCombiningRecord {
  std::array<uint32_t, 4> words{};
};

struct EMModelDataRecord {
  uint32_t word0 = 0, word1 = 0;
  float value2 = 1e9f;
  uint32_t word3 = 3, word4 = 3, word5 = 0, word6 = 2;
  uint32_t axis = 2;  // 1 x, 2 y, 3 z
  uint32_t directionFlag = 0;
  uint32_t directionCode = 0;  // 0 and 1 along x, 2 and 3 along y, 4 and 5 along z, 6 as the vector
  // Three doubles, which the layout puts on a boundary of four bytes.
  std::array<uint32_t, 6> directionWords = std::bit_cast<std::array<uint32_t, 6>>(std::array<double, 3>{0, 1, 0});
  float value16 = 20;
  uint32_t word17 = 0;
  float value18 = 0.0001f;
  uint32_t word19 = 0, word20 = 0;

  Vector3D getDirection() const { return std::bit_cast<Vector3D>(directionWords); }
  void setDirection(const Vector3D& direction) { directionWords = std::bit_cast<std::array<uint32_t, 6>>(direction); }
};

struct CylindricalSurfaceRecord {
  std::array<uint32_t, 7> words{0, 0, 2};
  std::array<float, 2> values{3, 3};
  uint32_t lastWord = 0;
};

struct FarFieldRecord {
  std::array<uint32_t, 9> words{1};
};

struct EMCAdvCntlRecord {
  std::array<uint32_t, 7> words{0, 0, 3, 0, 3, 1, 0};
  float value7 = 1000;
  std::array<uint32_t, 18> moreWords{1, 0, 0, 3, 0, 0, 1, 1, 1};
};

struct EMCSolCntlRecord {
  static constexpr std::size_t fieldCount = 13;

  std::array<uint32_t, 3> words{0, 1, 0};
  float value3 = 300;
  std::array<uint32_t, 9> moreWords{2, 0, 1, 4, 0, 0, 0, 2, 0};
  float value13 = 1;
  std::array<uint32_t, 5> words14{};
  char text1[36] = "<None>";
  char text2[33] = "<No Data>";
  char text3[64] = "<No Data>";
  char text4[33] = "";
  char text5[33] = "<No Data>";
  char text6[33] = "<No Data>";
  std::array<uint32_t, 4> words19{};
  float lastValue = 1;
};

// The host exchanges them as they lie in memory.
static_assert(sizeof(EMCBroadbandEmissionRecord) == 20 && sizeof(EMCCellCombiningRecord) == 16 &&
              sizeof(EMModelDataRecord) == 84 && sizeof(CylindricalSurfaceRecord) == 40 &&
              sizeof(FarFieldRecord) == 36 && sizeof(EMCAdvCntlRecord) == 104 && sizeof(EMCSolCntlRecord) == 328);
