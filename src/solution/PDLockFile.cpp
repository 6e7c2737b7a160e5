#include "solution/PDLockFile.h"

#include <errno.h>

#include <filesystem>

// A read-only node can hold the lock of a file that is there. What a link names is nobody's lock, and a pipe would be
// waited for.
bool PDLockFile::openForLock() {
  std::error_code failure;
  const auto type = std::filesystem::symlink_status(getPath(), failure).type();
  const bool isFile = type == std::filesystem::file_type::regular,
             mayBeMade = type == std::filesystem::file_type::not_found && !isReadOnly();
  OSFile* const file = getFileObject();
  return file && (isFile || mayBeMade) && file->open(FileMode::append);
}

void PDLockFile::writeByte() {
  OSFile& file = *getFileObject();
  if (!isReadOnly() && file.getSize() == 0) file.putChar('A');
}

void PDLockFile::prepare() {
  if (takes_ > 0 || !build() || isReadOnly()) return;
  if (openForLock()) writeByte();
  getFileObject()->close();
}

bool PDLockFile::isLocked(int tries) {
  if (takes_ > 0) return false;
  const OSFile directory(OSFile(getPath()).getDirectory());
  if (!exists()) return getPath().empty() || !directory.isDirectory();  // nobody holds what is not there
  OSFile file(getPath());
  return !file.isRegularFile() || !file.open(FileMode::append) || !file.seek(0) || file.isLocked(1, tries);
}

OSFile* PDLockFile::lock(int retries) {
  if (takes_ > 0) {
    ++takes_;
    return getFileObject();
  }
  // Somebody can replace the file while it is waited for: then the lock keeps nobody out.
  constexpr int mostReplacements = 10;
  refusal_ = Refusal::held;
  for (int i = 0; i < mostReplacements && refusal_ == Refusal::held; ++i) {
    if (!openForLock()) {
      const OSFile directory(OSFile(getPath()).getDirectory());
      const bool mayWrite = exists() ? isWritable() : !directory.exists() || directory.isWritable();
      refusal_ = mayWrite ? Refusal::broken : Refusal::notPermitted;
      break;
    }
    OSFile* const file = getFileObject();
    refusal_ = takeByte(*file, retries);
    if (refusal_ != Refusal::none) break;
    if (file->isStillInPlace()) {
      takes_ = 1;
      writeByte();
      return file;
    }
    file->close();
    refusal_ = Refusal::held;
  }
  if (OSFile* const file = getFileObject()) file->close();
  return nullptr;
}

PDLockFile::Refusal PDLockFile::takeByte(OSFile& file, int retries) {
  if (!file.seek(0)) return Refusal::broken;
  if (file.lock(1, retries)) return Refusal::none;
  return errno == EAGAIN || errno == EACCES ? Refusal::held : Refusal::broken;  // as the system answered last
}

void PDLockFile::unlock(OSFile* file) {
  if (!file || takes_ == 0 || file != getFileObject() || --takes_ > 0) return;
  file->unlock();
  file->close();
}

void PDLockFile::closeFiles() {
  takes_ = 0;
  PDFile::closeFiles();
}
