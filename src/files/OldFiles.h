// Files as they were before they are written anew, for the case that not all of them can be. Each is kept as a link
// beside its place, which needs no room on a disk that is full; the links go with this object.
#pragma once

#include <string>
#include <vector>

class OldFiles {
 public:
  OldFiles() = default;
  OldFiles(const OldFiles&) = delete;
  OldFiles& operator=(const OldFiles&) = delete;
  ~OldFiles();

  bool keep(const std::string& path);  // before it is written; it need not exist
  void putBack();                      // all of them; what was not there goes

 private:
  std::vector<std::string> paths_;
};
