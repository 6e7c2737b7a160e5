// What `OSFile` does with files and directories as a whole.

#include <errno.h>
#include <fcntl.h>
#include <stdio.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <filesystem>
#include <set>
#include <vector>

#include "base/EnvironmentSetup.h"
#include "files/Disk.h"
#include "files/OSFile.h"
#include "files/Paths.h"
#include "files/Trees.h"
#include "files/Unfinished.h"

namespace fs = std::filesystem;

namespace {

// Whole components are compared: "/a/b/c" and "/a/b" itself are within "/a/b", "/a/bc" is not.
// Nothing is resolved here, so both paths have to be canonical.
bool isWithin(const fs::path& inner, const fs::path& outer) {
  return std::mismatch(outer.begin(), outer.end(), inner.begin(), inner.end()).first == outer.end();
}

bool holdsWhatMustStay(const fs::path& directory) {
  struct Kept {
    std::string path;
    fs::path place;
  };
  // A place is resolved again only when its text has changed; each thread has its own array, so no
  // lock is needed.
  thread_local std::array<Kept, 3> known;  // many directories are asked about one after the other
  const fs::path place = fs::weakly_canonical(directory);
  const std::string now[] = {"/", readEnvironment("HOME").value_or(""), getCurrentDirectory()};
  for (std::size_t i = 0; i < known.size(); ++i) {
    if (now[i].empty()) continue;
    if (known[i].path != now[i]) known[i] = {now[i], fs::weakly_canonical(now[i])};
    // The asked directory is the outer one: with "/home/u" as home, "/home" is held back, but
    // "/home/u/work" is not on that account.
    if (isWithin(known[i].place, place)) return true;
  }
  return false;
}

// Asked first, since a directory inside that refuses would stop the removal halfway.
bool letsGoOfAll(const fs::path& directory) {
  const fs::directory_iterator entries(directory);
  if (entries == fs::directory_iterator()) return true;
  if (!OSFile(directory.string()).isWritable()) return false;
  return std::ranges::all_of(entries, [](const fs::directory_entry& entry) {
    // Links are sorted out first, because `is_directory` follows them and the walk would leave the
    // tree.
    return entry.is_symlink() || !entry.is_directory() || letsGoOfAll(entry.path());
  });
}

// Copies what is left of one open file into another.
bool copyContent(int from, int to) {
  // With null offsets each call moves both file positions on, so the loop below starts where this
  // one ended, whether at the end of the file or at an error.
  constexpr std::size_t most = 1 << 30;
  while (copy_file_range(from, nullptr, to, nullptr, most, 0) > 0) continue;
  // What the system does not copy itself between these two, if anything.
  std::vector<char> block(1 << 16);
  ssize_t count;
  while ((count = read(from, block.data(), block.size())) > 0) {
    // `write` may take less than it was given: of 65536 bytes perhaps 40000, and the next turn
    // hands over the other 25536.
    for (ssize_t written = 0, more = 0; written < count; written += more) {
      more = write(to, block.data() + written, static_cast<std::size_t>(count - written));
      if (more < 0) return false;
    }
  }
  return count == 0;
}

struct Descriptor {
  Descriptor(const fs::path& path, int flags, mode_t permissions = 0)
      : value(open(path.c_str(), flags | O_CLOEXEC, permissions)) {}
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;
  ~Descriptor() {
    if (value >= 0) close(value);
  }

  const int value;
};

// Reads `errno`, so it has to follow the failed call directly. Where a test has failed and not a
// system call, the code means nothing; the functions here that catch the exception do not look at
// it.
[[noreturn]] void fail(const char* what, const fs::path& where) {
  throw fs::filesystem_error(what, where, std::error_code(errno, std::system_category()));
}

// Needs a free name: O_EXCL refuses whatever stands at `to`, even a link that leads nowhere.
// Replacing is the work of `putAt`.
void copyNewFile(const fs::path& from, const fs::path& to) {
  const Descriptor source(from, O_RDONLY | O_NONBLOCK);  // nothing else than a file is waited for
  struct stat status;
  if (source.value < 0 || fstat(source.value, &status) != 0 || !S_ISREG(status.st_mode)) fail("No file to copy", from);
  const mode_t permissions = status.st_mode & 07777;
  const Descriptor target(to, O_WRONLY | O_CREAT | O_EXCL, permissions);
  // The umask cuts the mode at creation: 0666 under 022 arrives as 0644. `fchmod` restores it,
  // after the content, because writing can clear the set-user-ID bit.
  if (target.value < 0 || !copyContent(source.value, target.value) || fchmod(target.value, permissions) != 0) {
    fail("The copy cannot be written", to);
  }
}

fs::path roomIn(const Unfinished& unfinished) {
  if (unfinished.getDescriptor() < 0) fail("There is no room for a copy", unfinished.getDirectory());
  return unfinished.getDirectory();
}

// Makes something at a place, in one step where something else stands already.
template <typename Make>
void putAt(const fs::path& place, const Make& make) {
  // Inside an unfinished copy nobody sees the place yet, so the old entry is removed and the new
  // one made directly.
  const bool isSeen = !Unfinished::holds(place.native());
  if (!isSeen) fs::remove(place);
  // `symlink_status` also notices a link that leads nowhere, which plain `exists` would take for a
  // free place.
  if (!isSeen || !fs::exists(fs::symlink_status(place))) return make(place);
  const Unfinished unfinished(place);
  const fs::path fresh = roomIn(unfinished);
  make(fresh);
  // The content goes to the disk before the rename, or a crash could leave the name on a file that
  // is not whole.
  if (!fs::is_symlink(fresh) && !syncEntry(fresh)) fail("The copy does not reach the disk", place);
  fs::rename(fresh, place);
}

void copyFilesInside(const fs::path& from, const fs::path& to) {
  fs::create_directory(to);
  for (const fs::directory_entry& entry : fs::directory_iterator(from)) {
    const fs::path name = entry.path().filename();
    if (entry.is_regular_file() && !Unfinished::isName(name.native())) copyNewFile(entry, to / name);
  }
}

// Both names then stand for one file, so a change made in place through either shows in both.
void shareFile(const fs::path& from, const fs::path& to) {
  std::error_code noLinks;
  fs::create_hard_link(from, to, noLinks);
  if (noLinks) copyNewFile(from, to);
}

void copyAllInside(const fs::path& from, const fs::path& to, std::string_view keep,
                   void (*copy)(const fs::path& from, const fs::path& to) = copyNewFile) {
  // A directory that existed keeps its permissions. A new one gets the owner's rights added, since
  // nothing could be put into a copy with 0555; it becomes 0755.
  if (fs::create_directory(to)) fs::permissions(to, fs::status(from).permissions() | fs::perms::owner_all);
  for (const fs::directory_entry& entry : fs::directory_iterator(from)) {
    const fs::path name = entry.path().filename(), place = to / name;
    if (Unfinished::isName(name.native())) continue;
    // Comes before the other tests, which follow links. The text of the link is unchanged, so a
    // relative one counts from its new place.
    if (entry.is_symlink()) {
      putAt(place, [&](const fs::path& made) { fs::copy_symlink(entry, made); });
    } else if (entry.is_directory()) {
      copyAllInside(entry, place, keep, copy);
    } else if (name != keep || !fs::exists(place)) {
      // A file named `keep` that already stands at the destination does not come here and stays
      // the same file.
      putAt(place, [&](const fs::path& made) { copy(entry, made); });
    }
  }
}

struct PlainCopy {
  void follow(const fs::path& link, const fs::path& target) {
    if (!mayFollow(link, target)) fail("This is not to be copied", link);
    if (!fs::is_directory(target)) return;
    around.insert(fs::canonical(link.parent_path()));  // whoever comes there again comes to this link again
    // A target that holds one of these places would be copied into itself: a link in "/a/b" to
    // "/a" is refused, since "/a/b" lies within "/a".
    const bool leadsBack = std::ranges::any_of(around, [&](const fs::path& inner) { return isWithin(inner, target); });
    if (leadsBack || !entered.insert(target).second) fail("The copy would have no end", link);
  }

  MayFollow mayFollow;
  fs::path at;                 // what is being copied
  std::set<fs::path> around;   // the copy, and the directories from which links have led to others
  std::set<fs::path> entered;  // those others: a second link to one can double the copy
};

void copyPlain(const fs::path& entry, const fs::path& to, PlainCopy& copy) {
  // Stays on the entry that failed when an exception passes, and becomes the answer of
  // `copyThroughLinks`.
  copy.at = entry;
  const fs::path source = fs::canonical(entry);
  if (fs::is_symlink(entry)) copy.follow(entry, source);
  if (fs::is_directory(source)) {
    // A link at the destination is removed, not entered, or the copy would be written outside its
    // tree. A real directory is kept and filled further.
    if (!fs::is_directory(fs::symlink_status(to))) fs::remove(to);
    fs::create_directory(to);
    fs::permissions(to, fs::status(source).permissions() | fs::perms::owner_all);
    for (const fs::directory_entry& part : fs::directory_iterator(source)) {
      const fs::path name = part.path().filename();
      if (!Unfinished::isName(name.native())) copyPlain(part, to / name, copy);
    }
    return;
  }
  putAt(to, [&](const fs::path& made) {
    copyNewFile(source, made);
    // It can have another owner than the source: he works with it, but lends nobody his rights.
    const fs::perms others = fs::status(source).permissions() & fs::perms::all;
    // The mask has dropped the set-user-ID, set-group-ID and sticky bits: 04555 becomes 0555 and
    // then, with these two rights, 0755.
    fs::permissions(made, others | fs::perms::owner_read | fs::perms::owner_write);
  });
}

// The kept files of the old directory, as the same files in the new one. False when there is a link in the way, which
// would lead out of it.
bool linkKeptFiles(const fs::path& old, const fs::path& fresh, std::string_view keep, bool withReadOnly = true) {
  if (keep.empty() || !fs::exists(old)) return true;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(old)) {
    if (entry.path().filename() != keep || entry.is_symlink() || !entry.is_regular_file()) continue;
    if (!withReadOnly && !OSFile(entry.path().string()).isWritable()) continue;
    const fs::path place = fresh / entry.path().lexically_relative(old);
    // A parent whose resolved form differs has a link in it. This holds only when `fresh` came in
    // canonical.
    if (fs::weakly_canonical(place.parent_path()) != place.parent_path()) return false;
    fs::create_directories(place.parent_path());
    // The copy may have brought a file of this name, and a hard link needs a free one.
    fs::remove(place);
    fs::create_hard_link(entry, place);
  }
  return true;
}

// Afterwards the old directory, if there was one, stands where the new one was.
void exchange(const fs::path& fresh, const fs::path& place) {
  // The swap leaves no moment at which `place` is missing. It also fails when nothing stands
  // there, and then a plain rename is enough.
  if (renameat2(AT_FDCWD, fresh.c_str(), AT_FDCWD, place.c_str(), RENAME_EXCHANGE) == 0) return;
  if (!fs::exists(place)) return fs::rename(fresh, place);
  // A file system that cannot exchange them. Should the process end between the steps, people find the old directory
  // under this name, and nobody removes it.
  fs::path aside = place.string() + ".old";
  for (int i = 2; fs::exists(fs::symlink_status(aside)); ++i) aside = place.string() + ".old" + std::to_string(i);
  fs::rename(place, aside);
  std::error_code failure;
  fs::rename(fresh, place, failure);
  fs::rename(aside, failure ? place : fresh);
  if (failure) throw fs::filesystem_error("The new directory cannot take the old one's place", place, failure);
}

bool renameFile(const std::string& from, const std::string& to, bool replace) {
  if (replace) return syncEntry(from) && rename(from.c_str(), to.c_str()) == 0;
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
  // The stream makes a new file and nothing stands at the path yet; giving up the stream is then
  // the whole removal.
  const bool wasNew = replacement_ && !exists();
  if (!wasNew && !isRegularFile()) return false;
  discard();
  return wasNew || unlink(getEntry().c_str()) == 0 || !exists();
}

bool mayRemoveTree(const std::string& directory) {
  try {
    // A bare name would have an empty parent path, and the parent's permissions are asked below.
    const fs::path entry = fs::absolute(directory);
    if (fs::is_symlink(entry)) return true;
    return fs::is_directory(entry) && !holdsWhatMustStay(entry) && OSFile(entry.parent_path().string()).isWritable() &&
           letsGoOfAll(entry);
  } catch (const fs::filesystem_error&) {
    return false;
  }
}

bool OSFile::removeTree() {
  // Tested before `discard`, so a refused removal leaves the open stream as it was.
  if (!isDirectory() || !mayRemoveTree(getEntry())) return false;
  discard();
  try {
    fs::remove_all(getEntry());  // of a link itself
    return true;
  } catch (const fs::filesystem_error&) {
    return false;
  }
}

bool OSFile::copyTo(std::string_view destination, Existing existing, std::string_view keep) {
  return copyTree(OSFile(destination), existing, keep, true);
}

bool linkTree(const std::string& path, const std::string& destination) {
  try {
    fs::is_directory(path) ? copyAllInside(path, destination, {}, shareFile) : shareFile(path, destination);
    return true;
  } catch (const fs::filesystem_error&) {
    return false;
  }
}

// Answers with an empty text when all is copied, otherwise with the path at which it stopped.
std::string copyThroughLinks(const std::string& directory, const std::string& destination, MayFollow mayFollow) {
  PlainCopy copy{mayFollow, directory, {}, {}};
  try {
    const fs::path entry = (fs::absolute(directory) / "").parent_path();  // a slash at the end would hide a link
    const fs::path made = fs::weakly_canonical(destination);
    if (isWithin(made, fs::canonical(entry))) fail("The copy would have no end", entry);
    // A link to a directory that holds the copy is refused through this entry.
    copy.around.insert(made);
    copyPlain(entry, destination, copy);
    return {};
  } catch (const fs::filesystem_error&) {
    return copy.at;
  }
}

bool keepFiles(std::string_view name, const std::string& directory, const std::string& fresh) {
  try {
    return linkKeptFiles(fs::canonical(directory), fs::canonical(fresh), name, false);
  } catch (const fs::filesystem_error&) {
    return false;
  }
}

bool OSFile::copyFilesTo(std::string_view destination) {
  return copyTree(OSFile(destination), Existing::replace, {}, false);
}

bool OSFile::copyFile(const std::string& from, const std::string& to) {
  OSFile source(from), target(to);
  // A failure returns before `close`, so the target's destructor drops the new file and the old
  // one remains. Nothing has passed through the streams' buffers yet, so the bare descriptors can
  // be used.
  return source.open(FileMode::read) && target.open(FileMode::write) &&
         copyContent(fileno(source.stream_.get()), fileno(target.stream_.get())) && target.close();
}

bool OSFile::copyTree(const OSFile& target, Existing existing, std::string_view keep, bool recursive) const {
  if (!exists() || target.fullPath_.empty() || (existing == Existing::refuse && target.exists())) return false;
  try {
    const fs::path from = fs::canonical(getEntry()), to = fs::weakly_canonical(followLinks(target.getEntry()));
    // Refused both ways: a copy into its own source would not end, and replacing a directory that
    // holds the source would take the source away.
    if (isWithin(from, to) || isWithin(to, from)) return false;
    if (isRegularFile()) return copyFile(from, to);
    if (!isDirectory() || (target.exists() && !target.isDirectory())) return false;
    if (existing == Existing::merge) {
      copyAllInside(from, to, keep);
      return true;
    }
    if (holdsWhatMustStay(to) || (target.exists() && !letsGoOfAll(to))) return false;
    if (!recursive) fs::create_directories(to.parent_path());
    const Unfinished unfinished(to);
    const fs::path fresh = roomIn(unfinished);
    recursive ? copyAllInside(from, fresh, {}) : copyFilesInside(from, fresh);
    // The kept files come after the copy, so that they win over copied ones of the same name, and
    // before the syncing, which then covers them too.
    if (!linkKeptFiles(to, fresh, keep) || !syncTree(fresh)) return false;
    exchange(fresh, to);
    if (syncEntry(to.parent_path())) return true;  // before the old directory goes, and perhaps the source
    // Undoes the exchange; where nothing stood before, it only moves the new directory back.
    exchange(to, fresh);
    return false;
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
  // Two names of one file: `rename` would report success and leave both in place.
  if (target.exists() && target.getStamp() == getStamp()) return false;
  std::error_code noLink;
  const bool isLink = fs::is_symlink(from, noLink);  // elsewhere it might lead to nothing: what it names is copied
  if (!isLink && renameFile(from, to, replace)) return true;
  // On another file system the source goes last, once the copy and its directory entry are on the
  // disk; a failure before that leaves it.
  return (isLink || errno == EXDEV) && copyFile(from, to) && syncEntry(fs::path(to).parent_path()) &&
         unlink(from.c_str()) == 0;
}
