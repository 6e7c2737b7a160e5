// The bytes of result files.
#pragma once

#include <cstdint>
#include <string>

#include "solution/ResultFile.h"

template <class... Word>
std::string bytesOf(Word... words) {
  std::string bytes;
  for (const std::uint32_t word : {static_cast<std::uint32_t>(words)...})
    bytes.append(reinterpret_cast<const char*>(&word), sizeof word);
  return bytes;
}

// As a machine of the other byte order writes them.
inline std::string swapped(std::string bytes) {
  swapWords(bytes.data(), bytes.size() / 4);
  return bytes;
}
