#include "project/ProjectStateFile.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>

ProjectStateFile::ProjectStateFile(std::string_view projectDirectory) : path_(projectDirectory) {
  path_ += "/PDProject/ccstatefile.txt";
  std::ranges::replace(path_, '\\', '/');
}

uint32_t ProjectStateFile::readState() const {
  char line[16] = {};  // what stands behind it does not count
  std::ifstream(path_, std::ios::binary).get(line, sizeof line);
  return static_cast<uint32_t>(std::atoi(line));
}

// Written over the old character, so that a reader always finds one of the two.
void ProjectStateFile::writeState(uint32_t state) const {
  const bool isKnown = state <= 2;
  if (isKnown) {
    std::fstream file(path_, std::ios::in | std::ios::out | std::ios::binary);
    if (!file) file.open(path_, std::ios::out | std::ios::app | std::ios::binary);  // it is new
    if (!file.put(static_cast<char>('0' + state)).flush()) return;
  }
  std::error_code ignored;
  std::filesystem::resize_file(path_, isKnown ? 1 : 0, ignored);
}
