/*
 * Syncs files and directories through a descriptor opened just for that, and hands an old entry's
 * group, owner and mode to a new one.
 */
#include "files/Disk.h"

#include <errno.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

template <typename Sync>
bool syncOpened(const std::string& path, int flags, const Sync& sync) {
  const int descriptor = open(path.c_str(), O_RDONLY | O_CLOEXEC | flags);
  if (descriptor < 0) return false;
  const bool synced = sync(descriptor) == 0;
  // close can change errno, which syncEntry looks at afterwards.
  const int reason = errno;
  close(descriptor);
  errno = reason;
  return synced;
}

}  // namespace

bool syncEntry(const std::string& path) { return syncOpened(path, 0, fsync) || errno == EACCES || errno == EINVAL; }
bool syncTree(const std::string& directory) { return syncOpened(directory, O_DIRECTORY, syncfs); }

bool takeOverFrom(const struct stat& old, int descriptor) {
  // The group goes first, since giving the file away can end the right to change it; the mode goes
  // last, since a change of owner can clear set-ID bits.
  [[maybe_unused]] const bool sameOwner =
      fchown(descriptor, -1, old.st_gid) == 0 && fchown(descriptor, old.st_uid, -1) == 0;
  return fchmod(descriptor, old.st_mode & 07777) == 0;
}
