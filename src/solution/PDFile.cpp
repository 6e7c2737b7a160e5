/*
 * Ties a node to one file on disk, in text or binary mode. The node counts as built from its
 * construction on; create() then makes that depend on whether the file is really there.
 */
#include "solution/PDFile.h"

#include "files/Paths.h"
#include "solution/PDDirectory.h"

PDFile::PDFile(std::string_view name, bool text, bool readOnly) : PDNode(name, readOnly), text_(text) {
  setBuilt(true);
  updatePath();
}

std::string PDFile::makePath(const std::string& directory) const { return joinPath(directory, getName()); }

bool PDFile::create() {
  OSFile* const file = getFileObject();
  const bool mayCreate = file && getParent() && getParent()->isWritable();
  // A file that exists is left as it is, contents included.
  if (mayCreate && !file->exists()) file->create(text_);
  setBuilt(mayCreate && file->exists());
  return isBuilt();
}

bool PDFile::open(FileMode mode) {
  const bool allowed = mode == FileMode::read ? isReadable() : !isReadOnly() && isWritable();
  if (!isBuilt() || !allowed) return false;
  OSFile& file = *getFileObject();
  file.close();
  return file.open(mode, text_);
}

bool PDFile::reopenForWrite() {
  if (isReadOnly()) return false;
  if (exists()) {
    // A file found on disk is taken as built, because open() refuses a node that is not.
    setBuilt(true);
  } else if (!create()) {
    return false;
  }
  return openWrite();
}

bool PDFile::copyFrom(const std::string& path, bool move) {
  if (isRefused() || getPath().empty()) return false;
  OSFile source(path);
  return move ? source.moveTo(getPath(), Existing::replace) : source.copyTo(getPath());
}
