/*
 * Makes a locked hidden file beside a target path, then either renames it onto the target or
 * removes it together with its directory. The constructor clears what abandoned writers left and
 * takes a free name, takePlace renames, and the destructor cleans up what was not finished. The
 * lock hangs on descriptor_, which therefore stays open as long as the object.
 */
#include "files/Unfinished.h"

#include <fcntl.h>
#include <stdio.h>
#include <unistd.h>

#include <filesystem>

#include "files/Paths.h"
#include "files/WriterLock.h"
#include "zynssv/ZYNSerial.h"

namespace {

// The names are few and known, so that those that were abandoned are found without a search through the directory.
constexpr int knownNames = 8;

}  // namespace

Unfinished::Unfinished(std::string path, unsigned permissions) : path_(std::move(path)) {
  bool made = false;
  for (int i = 1; i <= knownNames; ++i) {
    const std::string file = nameFile(std::to_string(i));
    // Goes on after a file was made, so that all eight names are cleared each time.
    removeAbandoned(file);
    made = made || make(file, permissions);
  }
  if (made) return;
  // All known names are in use. If this one fails too, descriptor_ stays -1.
  ZYNSerial unique;
  unique.makeNewSerial();
  make(nameFile(unique.makeString()), permissions);
}

Unfinished::~Unfinished() {
  if (descriptor_ < 0) return;
  // Removed before closing, since closing gives up the lock.
  if (!finished_) removeBoth(file_);
  close(descriptor_);
}

std::string Unfinished::nameFile(const std::string& ending) const {
  constexpr std::size_t mostOfName = 200;  // the system allows 255
  const PathParts parts = splitPath(path_);
  return joinPath(parts.directory, "." + parts.name.substr(0, mostOfName) + std::string(mark) + ending);
}

bool Unfinished::make(const std::string& file, unsigned permissions) {
  const int descriptor = open(file.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, permissions);
  if (descriptor < 0) return false;
  std::error_code inTheWay;
  std::filesystem::remove_all(directoryOf(file), inTheWay);
  // Somebody may just have taken it for an abandoned one.
  if (inTheWay || lockForWriter(descriptor) == WriterLock::refused || !isStillAt(file, descriptor)) {
    close(descriptor);
    return false;
  }
  file_ = file;
  descriptor_ = descriptor;
  return true;
}

void Unfinished::removeAbandoned(const std::string& file) {
  const int descriptor = open(file.c_str(), O_RDWR | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC);
  if (descriptor < 0) return;
  // Without locks nobody can tell whether the writer lives, so "unknown" removes nothing here,
  // though make accepts it.
  if (lockForWriter(descriptor) == WriterLock::taken && isStillAt(file, descriptor)) removeBoth(file);
  close(descriptor);
}

bool Unfinished::holds(std::string_view path) {
  const std::size_t at = path.find(mark);
  // A slash must follow the mark: "/a/.x.unfinished-1.d/b" is held, "/a/.x.unfinished-1" is not.
  if (at == path.npos || path.find('/', at) == path.npos) return false;
  return isName(path.substr(path.rfind('/', at) + 1));
}

// The file last, without which nobody would look for the directory.
void Unfinished::removeBoth(const std::string& file) {
  std::error_code failure;
  std::filesystem::remove_all(directoryOf(file), failure);
  if (!failure) unlink(file.c_str());
}

bool Unfinished::takePlace() {
  finished_ = descriptor_ >= 0 && rename(file_.c_str(), path_.c_str()) == 0;
  return finished_;
}
