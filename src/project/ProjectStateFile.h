// The number, 0 to 2, by which processes that work on one project directory tell each other how it stands. It is the
// only character of a file in that directory. Nobody locks the file, and nobody makes its folder.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

class ProjectStateFile {
 public:
  explicit ProjectStateFile(std::string_view projectDirectory);

  uint32_t readState() const;             // 0 where there is none
  void writeState(uint32_t state) const;  // another number empties the file. Failures count for nothing.
  const std::string& getPath() const { return path_; }

 private:
  std::string path_;
};
