/*
 * Each path goes through `keep` first; the ".old" name beside it then serves `putBack`, and the
 * destructor removes what is left there.
 */
#include "files/OldFiles.h"

#include <filesystem>

#include "files/OSFile.h"

namespace {

std::string nameOf(const std::string& path) { return path + ".old"; }

}  // namespace

OldFiles::~OldFiles() {
  for (const std::string& path : paths_) OSFile(nameOf(path)).remove();
}

bool OldFiles::keep(const std::string& path) {
  const std::string old = nameOf(path);
  OSFile(old).remove();
  if (OSFile(path).exists()) {
    std::error_code noLinks;
    std::filesystem::create_hard_link(path, old, noLinks);
    if (noLinks && !OSFile(path).copyTo(old)) return false;
  }
  paths_.push_back(path);
  return true;
}

void OldFiles::putBack() {
  for (const std::string& path : paths_) {
    OSFile old(nameOf(path));
    // Without an old file `keep` found nothing at the path, so what was written since is removed.
    old.exists() ? old.moveTo(path, Existing::replace) : OSFile(path).remove();
  }
}
