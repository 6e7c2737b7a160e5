/*
 * Takes an exclusive lock without waiting, and tells by device and inode whether an open file is
 * still at its path.
 */
#include "files/WriterLock.h"

#include <errno.h>
#include <sys/file.h>
#include <sys/stat.h>

WriterLock lockForWriter(int descriptor) {
  if (flock(descriptor, LOCK_EX | LOCK_NB) == 0) return WriterLock::taken;
  // EWOULDBLOCK: another open of the file holds the lock.
  return errno == EWOULDBLOCK ? WriterLock::refused : WriterLock::unknown;
}

bool isStillAt(const std::string& path, int descriptor) {
  struct stat open, there;
  return fstat(descriptor, &open) == 0 && lstat(path.c_str(), &there) == 0 && open.st_dev == there.st_dev &&
         open.st_ino == there.st_ino;
}
