// What `OSFile` does with files and directories as a whole.

#include <errno.h>
#include <fcntl.h>
#include <stdio.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <vector>

#include "base/EnvironmentSetup.h"
#include "files/OSFile.h"
#include "files/Paths.h"

namespace fs = std::filesystem;

namespace {

// A place for something unfinished; what stands there at the end is removed.
struct Scratch {
  explicit Scratch(const fs::path& besides) : path(makeNameBeside(besides.string())) {}
  Scratch(const Scratch&) = delete;
  Scratch& operator=(const Scratch&) = delete;
  ~Scratch() {
    std::error_code leftBehind;
    fs::remove_all(path, leftBehind);
  }

  const fs::path path;
};

bool isWithin(const fs::path& inner, const fs::path& outer) {
  return std::mismatch(outer.begin(), outer.end(), inner.begin(), inner.end()).first == outer.end();
}

bool holdsWhatMustStay(const fs::path& directory) {
  const fs::path place = fs::weakly_canonical(directory);
  for (const std::string& kept : {std::string("/"), readEnvironment("HOME").value_or(""), getCurrentDirectory()}) {
    if (!kept.empty() && isWithin(fs::weakly_canonical(kept), place)) return true;
  }
  return false;
}

// Asked first, since a directory inside that refuses would stop the removal halfway.
bool letsGoOfAll(const fs::path& directory) {
  if (fs::is_empty(directory)) return true;
  if (!OSFile(directory.string()).isWritable()) return false;
  return std::ranges::all_of(fs::directory_iterator(directory), [](const fs::directory_entry& entry) {
    return entry.is_symlink() || !entry.is_directory() || letsGoOfAll(entry.path());
  });
}

bool copyBytes(const std::string& from, const std::string& to) {
  OSFile source(from), target(to);
  if (!source.open(FileMode::read) || !target.open(FileMode::write)) return false;
  std::vector<char> block(1 << 16);
  while (const std::size_t count = source.read(block.data(), block.size())) {
    if (!target.writeNoFlush(block.data(), count)) return false;
  }
  return source.isEndOfFile() && target.close();
}

// Makes something at a place, in one step where something else stands already.
template <typename Make>
void putAt(const fs::path& place, const Make& make) {
  if (!fs::exists(fs::symlink_status(place))) return make(place);
  const Scratch fresh(place);
  make(fresh.path);
  fs::rename(fresh.path, place);
}

void copyFilesInside(const fs::path& from, const fs::path& to) {
  fs::create_directory(to);
  for (const fs::directory_entry& entry : fs::directory_iterator(from)) {
    if (entry.is_regular_file()) fs::copy_file(entry, to / entry.path().filename());
  }
}

void copyAllInside(const fs::path& from, const fs::path& to, std::string_view keep) {
  if (fs::create_directory(to)) fs::permissions(to, fs::status(from).permissions() | fs::perms::owner_all);
  for (const fs::directory_entry& entry : fs::directory_iterator(from)) {
    const fs::path name = entry.path().filename(), place = to / name;
    if (entry.is_symlink()) {
      putAt(place, [&](const fs::path& made) { fs::copy_symlink(entry, made); });
    } else if (entry.is_directory()) {
      copyAllInside(entry, place, keep);
    } else if (name != keep || !fs::exists(place)) {
      putAt(place, [&](const fs::path& made) { fs::copy_file(entry, made); });
    }
  }
}

// The kept files of the old directory, as the same files in the new one. False when there is a link in the way, which
// would lead out of it.
bool linkKeptFiles(const fs::path& old, const fs::path& fresh, std::string_view keep) {
  if (keep.empty() || !fs::exists(old)) return true;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(old)) {
    if (entry.path().filename() != keep || entry.is_symlink() || !entry.is_regular_file()) continue;
    const fs::path place = fresh / entry.path().lexically_relative(old);
    if (fs::weakly_canonical(place.parent_path()) != place.parent_path()) return false;
    fs::create_directories(place.parent_path());
    fs::remove(place);
    fs::create_hard_link(entry, place);
  }
  return true;
}

// Afterwards the old directory, if there was one, stands at the scratch place.
void exchange(const Scratch& fresh, const fs::path& place) {
  if (renameat2(AT_FDCWD, fresh.path.c_str(), AT_FDCWD, place.c_str(), RENAME_EXCHANGE) == 0) return;
  if (!fs::exists(place)) return fs::rename(fresh.path, place);
  const Scratch old(place);  // a file system that cannot exchange
  fs::rename(place, old.path);
  std::error_code failure;
  fs::rename(fresh.path, place, failure);
  if (!failure) return;
  fs::rename(old.path, place);
  throw fs::filesystem_error("The new directory cannot take the old one's place", place, failure);
}

bool renameFile(const std::string& from, const std::string& to, bool replace) {
  if (replace) return rename(from.c_str(), to.c_str()) == 0;
  if (renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0) return true;
  return errno == EINVAL && rename(from.c_str(), to.c_str()) == 0;  // a file system that does not know the flag
}

}  // namespace

bool OSFile::create(bool /*text*/) {
  const int descriptor = ::open(fullPath_.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
  return descriptor >= 0 && ::close(descriptor) == 0;
}

bool OSFile::makeDirectory() { return mkdir(getEntry().c_str(), 0777) == 0; }

bool OSFile::remove() {
  const bool wasNew = !replacement_.empty() && !exists();
  if (!wasNew && !isRegularFile()) return false;
  discard();
  return wasNew || unlink(getEntry().c_str()) == 0 || !exists();
}

bool OSFile::removeTree() {
  if (!isDirectory()) return false;
  discard();
  try {
    const fs::path entry = fs::absolute(getEntry());
    if (fs::is_symlink(entry)) return fs::remove(entry);
    if (holdsWhatMustStay(entry) || !OSFile(entry.parent_path().string()).isWritable() || !letsGoOfAll(entry))
      return false;
    fs::remove_all(entry);
    return true;
  } catch (const fs::filesystem_error&) {
    return false;
  }
}

bool OSFile::copyTo(std::string_view destination, Existing existing, std::string_view keep) {
  return copyTree(OSFile(destination), existing, keep, true);
}

bool OSFile::copyFilesTo(std::string_view destination) {
  return copyTree(OSFile(destination), Existing::replace, {}, false);
}

bool OSFile::copyTree(const OSFile& target, Existing existing, std::string_view keep, bool recursive) const {
  if (!exists() || target.fullPath_.empty() || (existing == Existing::refuse && target.exists())) return false;
  try {
    const fs::path from = fs::canonical(getEntry()), to = fs::weakly_canonical(followLinks(target.getEntry()));
    if (isWithin(from, to) || isWithin(to, from)) return false;
    if (isRegularFile()) return copyBytes(from, to);
    if (!isDirectory() || (target.exists() && !target.isDirectory())) return false;
    if (existing == Existing::merge) {
      copyAllInside(from, to, keep);
      return true;
    }
    if (holdsWhatMustStay(to) || (target.exists() && !letsGoOfAll(to))) return false;
    if (!recursive) fs::create_directories(to.parent_path());
    const Scratch fresh(to);
    recursive ? copyAllInside(from, fresh.path, {}) : copyFilesInside(from, fresh.path);
    if (!linkKeptFiles(to, fresh.path, keep)) return false;
    exchange(fresh, to);
    return true;
  } catch (const fs::filesystem_error&) {
    return false;
  }
}

bool OSFile::moveTo(std::string_view destination, Existing existing) {
  if (isOpen() && !close()) return false;
  const OSFile target(destination);
  const bool replace = existing != Existing::refuse;
  if (!isRegularFile() || target.name_.empty() || (target.exists() && (!replace || !target.isRegularFile())))
    return false;
  const std::string from = getEntry(), to = followLinks(target.getEntry());
  if (target.exists() && target.getStamp() == getStamp()) return false;
  std::error_code noLink;
  const bool isLink = fs::is_symlink(from, noLink);  // elsewhere it might lead to nothing: what it names is copied
  if (!isLink && renameFile(from, to, replace)) return true;
  return (isLink || errno == EXDEV) && copyBytes(from, to) && unlink(from.c_str()) == 0;
}
