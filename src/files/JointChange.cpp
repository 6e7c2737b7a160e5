#include "files/JointChange.h"

#include <errno.h>
#include <fcntl.h>
#include <stdio.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <ranges>
#include <set>

#include "base/ModelMessageSink.h"
#include "files/DirectorySearch.h"
#include "files/Disk.h"
#include "files/OSFile.h"
#include "files/Paths.h"
#include "files/Trees.h"
#include "files/Wait.h"
#include "files/WriterLock.h"
#include "zynssv/ZYNSerial.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view booksEnding = ".changes.unfinished-1", roomName = ".changes.unfinished-";
// The room at home has the name of the books and an ending, which says how far the change has come.
constexpr std::string_view making = ".d", decided = ".ready", withdrawn = ".back";
// Stands in a new directory until it has taken its place.
constexpr std::string_view newMark = "/.new.unfinished-1";
constexpr char otherRoom = 'D', identity = 'I';

bool isThere(const std::string& path) {
  struct stat status;
  return lstat(path.c_str(), &status) == 0;
}

bool move(const std::string& from, const std::string& to) { return rename(from.c_str(), to.c_str()) == 0; }

std::string asideOf(const std::string& made) { return made + ".old"; }

// A new directory takes the old one's place, if there is one, and leaves it where it was made.
bool exchange(const std::string& made, const std::string& place) {
  if (renameat2(AT_FDCWD, made.c_str(), AT_FDCWD, place.c_str(), RENAME_EXCHANGE) == 0) return true;
  const std::string aside = asideOf(made);
  if (isThere(place) && !move(place, aside)) return false;  // the file system cannot exchange them
  return move(made, place) && (!isThere(aside) || move(aside, made));
}

// The open and locked books of a home; -1 when there are none, or somebody keeps them.
template <typename IsWaitedFor>
int openBooks(const std::string& path, int flags, const IsWaitedFor& isWaitedFor) {
  constexpr unsigned longestPause = 256, mostPauses = 700;  // three minutes
  unsigned pause = 1;
  for (unsigned i = 0; i < mostPauses; ++i) {
    const int descriptor = open(path.c_str(), O_RDWR | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC | flags, 0666);
    if (descriptor < 0 && errno == ELOOP && unlink(path.c_str()) == 0) continue;  // a link, which could lead anywhere
    if (descriptor < 0) return -1;
    const WriterLock lock = lockForWriter(descriptor);
    if (lock != WriterLock::refused && isStillAt(path, descriptor)) return descriptor;
    close(descriptor);
    if (lock != WriterLock::refused) continue;
    if (!isWaitedFor()) return -1;
    sleepMilliseconds(pause);
    pause = std::min(pause * 2, longestPause);
  }
  return -1;
}

std::string plain(const std::string& path) {
  std::error_code noCurrentDirectory;
  std::string text = fs::absolute(path, noCurrentDirectory).lexically_normal().string();
  while (text.size() > 1 && text.ends_with('/')) text.pop_back();
  return text;
}

std::string withoutLinks(const std::string& directory) {
  std::error_code missing;
  const fs::path place = fs::canonical(directory, missing);
  return missing ? directory : place.string();
}

// Both without links.
bool isWithin(std::string_view path, std::string_view directory) {
  return path.starts_with(directory) &&
         (path.size() == directory.size() || directory.ends_with('/') || path[directory.size()] == '/');
}

// Hidden beside the subject.
std::string nameBooks(const std::string& subject) {
  const PathParts parts = splitPath(plain(subject));
  return joinPath(withoutLinks(parts.directory), '.' + parts.name.substr(0, 200) + std::string(booksEnding));
}

bool isNumber(std::string_view text) {
  return !text.empty() && std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
}

// One that a change has made for itself in a directory away from home.
bool isRoom(const std::string& path) {
  struct stat status;
  const std::string name = splitPath(path).name;
  return name.starts_with(roomName) && name.ends_with(making) && lstat(path.c_str(), &status) == 0 &&
         S_ISDIR(status.st_mode);
}

// Of what could not be put back: it will not be possible later, either.
bool isInVain(int reason) {
  constexpr int reasons[] = {ENOENT, ENOTDIR, EISDIR, EEXIST, ENOTEMPTY, EXDEV, ELOOP, EINVAL, ENAMETOOLONG};
  return std::ranges::find(reasons, reason) != std::end(reasons);
}

}  // namespace

// --- Steps

std::string JointChange::Step::getMade(const std::string& room) const {
  return made.starts_with('/') ? made : joinPath(room, made);
}

bool JointChange::Step::isDone(const std::string& room) const {
  const std::string from = getMade(room);
  switch (kind) {
    case directory:
      return !isThere(from + std::string(newMark));
    case removal:
      return isThere(from);
    default:
      return !isThere(from);
  }
}

bool JointChange::Step::carryOut(const std::string& room) const {
  const std::string from = getMade(room);
  switch (kind) {
    case directory:
      return exchange(from, place);
    case file:
      return (isThere(asideOf(from)) || move(place, asideOf(from))) && move(from, place);
    case newFile:
      return move(from, place);
    case removal:
      return move(place, from);
    default:
      return true;
  }
}

bool JointChange::Step::takeBack(const std::string& room) const {
  const std::string from = getMade(room), aside = asideOf(from);
  switch (kind) {
    case directory:
      if (!isThere(from + std::string(newMark)) && !(isThere(from) ? exchange(from, place) : move(place, from)))
        return false;
      return !isThere(aside) || isThere(place) || move(aside, place);
    case file:
      return !isThere(aside) || (isThere(from) && isThere(place)) || move(aside, place);
    case newFile:
      return isThere(from) || !isThere(place) || move(place, from);
    case removal:
      return !isThere(from) || move(from, place);
    default:
      return true;
  }
}

bool JointChange::Step::keepsOld(const std::string& room) const {
  const std::string from = getMade(room);
  return kind != newFile && kind != nothing && isDone(room) && (isThere(from) || isThere(asideOf(from)));
}

// --- The change

JointChange::JointChange(std::string books, int descriptor)
    : books_(std::move(books)), home_(splitPath(books_).directory), descriptor_(descriptor) {}

JointChange::JointChange(const std::string& subject) : JointChange(nameBooks(subject), -1) {
  subject_ = joinPath(home_, splitPath(plain(subject)).name);
  descriptor_ = openBooks(books_, O_CREAT, [] { return true; });
  if (descriptor_ < 0) return;
  const std::string room = books_ + std::string(making);
  struct stat status;
  const bool isReady = resume() && removeRooms() && ftruncate(descriptor_, 0) == 0 &&
                       note(identity + identify() + '\0' + '\0') && mkdir(room.c_str(), 0777) == 0 &&
                       fstat(descriptor_, &status) == 0;
  steps_.clear();
  rooms_.assign(1, {room, isReady ? status.st_dev : 0});
  if (!isReady) close();
}

JointChange::~JointChange() { close(); }

// What was made and has no use goes, unless somebody has to go on with it.
void JointChange::close() {
  if (descriptor_ < 0) return;
  if (isSettled() && removeRooms()) unlink(books_.c_str());
  ::close(descriptor_);
  descriptor_ = -1;
}

bool JointChange::removeRooms() const {
  return std::ranges::all_of(rooms_, [](const Room& room) {
    std::error_code failure;
    fs::remove_all(room.path, failure);
    return !failure;
  });
}

void JointChange::settleBooks(const std::string& books) {
  const auto isDecided = [&] {
    return isThere(books + std::string(decided)) || isThere(books + std::string(withdrawn));
  };
  const int descriptor = openBooks(books, 0, isDecided);  // what is still being made is none of ours
  if (descriptor >= 0) JointChange(books, descriptor).resume();
}

void JointChange::settle(const std::string& subject) { settleBooks(nameBooks(subject)); }

void JointChange::settleAllIn(const std::string& directory) {
  DirectorySearch search(directory, ".*" + std::string(booksEnding));
  for (auto name = search.first(); name; name = search.next()) settleBooks(joinPath(directory, *name));
}

JointChange::Step* JointChange::findStep(const std::string& path) {
  const std::string place = plain(path);
  const auto [number, isNew] = numbers_.try_emplace(place, steps_.size());
  if (!isNew) return &steps_[number->second];
  const PathParts parts = splitPath(place);
  const Directory* const directory = findDirectory(parts.directory);
  if (!directory) {
    failed_ = true;
    numbers_.erase(number);
    return nullptr;
  }
  const std::string name = std::to_string(steps_.size());
  steps_.push_back({joinPath(directory->path, parts.name),
                    directory->room == 0 ? name : joinPath(rooms_[directory->room].path, name)});
  return &steps_.back();
}

std::string JointChange::replace(const std::string& path) {
  const fs::path place = plain(path);
  fs::path first = place;  // of those that are missing
  while (!isThere(first.parent_path()) && first.has_relative_path()) first = first.parent_path();
  Step* const step = findStep(first);
  if (!step) return "/dev/null/none";  // where nothing can be made
  step->removes = false;
  const fs::path made = step->getMade(rooms_.front().path);
  if (first == place) return made;
  const fs::path inside = made / place.lexically_relative(first);
  std::error_code failure;
  fs::create_directories(inside.parent_path(), failure);
  failed_ = failed_ || failure;
  return inside;
}

void JointChange::remove(const std::string& path) {
  const std::string place = plain(path);
  if (!isThere(place) && !numbers_.contains(place)) return;
  if (Step* const step = findStep(place)) step->removes = true;
}

// Null where nothing can be made for it.
const JointChange::Directory* JointChange::findDirectory(const std::string& path) {
  if (const auto known = directories_.find(path); known != directories_.end()) return &known->second;
  const std::string directory = withoutLinks(path);
  struct stat status;
  if (rooms_.empty() || stat(directory.c_str(), &status) != 0) return nullptr;
  const bool isAtHome = status.st_dev == rooms_.front().device && isWithin(directory, home_);
  const std::optional<std::size_t> room = isAtHome ? 0 : makeRoom(directory, status.st_dev);
  return room ? &directories_.emplace(path, Directory{directory, *room}).first->second : nullptr;
}

std::optional<std::size_t> JointChange::makeRoom(const std::string& directory, dev_t device) {
  if (serial_.empty()) {
    ZYNSerial unique;
    unique.makeNewSerial();
    serial_ = unique.makeString();
  }
  const std::string path = joinPath(directory, std::string(roomName) + serial_ + std::string(making));
  const auto known = std::ranges::find(rooms_, path, &Room::path);
  if (known != rooms_.end()) return static_cast<std::size_t>(known - rooms_.begin());
  if (!note(otherRoom + path + '\0' + '\0') || fsync(descriptor_) != 0 || mkdir(path.c_str(), 0777) != 0)
    return std::nullopt;
  rooms_.push_back({path, device});
  return rooms_.size() - 1;
}

// Books that were copied, by hand or with an archive, say nothing of the files that they name. The number of a device
// can change when the system starts again; those of the directory and of the books stay.
std::string JointChange::identify() const {
  struct stat home, books;
  if (stat(home_.c_str(), &home) != 0 || fstat(descriptor_, &books) != 0) return {};
  return std::to_string(home.st_ino) + ' ' + std::to_string(books.st_ino);
}

bool JointChange::note(const std::string& words) {
  for (std::size_t done = 0; done < words.size();) {
    const ssize_t count = write(descriptor_, words.data() + done, words.size() - done);
    if (count <= 0) return false;
    done += static_cast<std::size_t>(count);
  }
  return true;
}

// Finds out what the step has to do, and whether it may.
bool JointChange::prepare(Step& step) {
  const OSFile old(step.place);
  struct stat there, made;
  const bool isOld = lstat(step.place.c_str(), &there) == 0, wasDirectory = isOld && old.isDirectory();
  // A pipe or a device is no file that could be replaced; of a link it is the link.
  if (isOld && !S_ISREG(there.st_mode) && !S_ISDIR(there.st_mode) && !S_ISLNK(there.st_mode)) return false;
  if (!OSFile(old.getDirectory()).isWritable() || (wasDirectory && !mayRemoveTree(step.place))) return false;
  const std::string from = step.getMade(rooms_.front().path);
  if (step.removes) {
    std::error_code failure;
    fs::remove_all(from, failure);
    step.kind = isOld ? Step::removal : Step::nothing;
    return !failure;
  }
  if (lstat(from.c_str(), &made) != 0) return false;
  const bool isDirectory = S_ISDIR(made.st_mode);
  step.kind = isDirectory ? Step::directory : isOld ? Step::file : Step::newFile;
  if (isOld && (wasDirectory != isDirectory || (!isDirectory && !S_ISLNK(there.st_mode) && !old.isWritable())))
    return false;
  if (isDirectory && !OSFile(from + std::string(newMark)).create()) return false;
  if (!isOld) return true;
  if (!isDirectory) {
    [[maybe_unused]] const bool staysInPlace = link(step.place.c_str(), asideOf(from).c_str()) == 0;
  }
  const bool isAlike = made.st_mode == there.st_mode && made.st_uid == there.st_uid && made.st_gid == there.st_gid;
  if (isAlike || !(S_ISREG(there.st_mode) || S_ISDIR(there.st_mode))) return true;
  const int descriptor = open(from.c_str(), O_RDONLY | O_CLOEXEC);
  const bool isTakenOver = descriptor >= 0 && takeOverFrom(there, descriptor);
  if (descriptor >= 0) ::close(descriptor);
  return isTakenOver;
}

bool JointChange::reachesDisk() const {
  constexpr std::size_t few = 4;
  const std::string& room = rooms_.front().path;
  const auto isMade = [](const Step& step) { return step.kind == Step::file || step.kind == Step::newFile; };
  if (steps_.size() > few || std::ranges::count(steps_, Step::directory, &Step::kind) > 0) {
    return syncDisks(true);
  }
  return std::ranges::all_of(steps_,
                             [&](const Step& step) { return !isMade(step) || syncEntry(step.getMade(room)); }) &&
         fsync(descriptor_) == 0;
}

// Each once.
bool JointChange::syncDisks(bool withHome) const {
  std::set<dev_t> done;
  if (!withHome) done.insert(rooms_.front().device);
  return std::ranges::all_of(rooms_,
                             [&](const Room& room) { return !done.insert(room.device).second || syncTree(room.path); });
}

bool JointChange::finish() {
  if (descriptor_ < 0 || failed_) return false;
  // Last comes the subject itself, which is there or not from then on, whoever settles the rest.
  std::ranges::stable_partition(steps_, [this](const Step& step) { return step.place != subject_; });
  std::string words;
  for (Step& step : steps_) {
    if (!prepare(step)) return false;
    if (step.kind == Step::nothing) continue;
    // What lies in the home goes where it goes.
    const bool isNearby = isWithin(step.place, home_) && home_.size() > 1;
    words.append(1, step.kind).append(step.made).append(1, '\0');
    words.append(step.place, isNearby ? home_.size() + 1 : 0).append(1, '\0');
  }
  if (words.empty()) return true;
  if (!note(words) || !reachesDisk() || !moveRoom(making, decided)) return false;
  const std::string room = books_ + std::string(decided);
  const bool isDone = (rooms_.size() == 1 || syncEntry(home_)) &&
                      std::ranges::all_of(steps_, [&](const Step& step) { return step.carryOut(room); });
  isDone ? conclude() : takeBack();
  return isDone;
}

// --- Its one step, and what follows from it

bool JointChange::moveRoom(std::string_view from, std::string_view to) const {
  return move(books_ + std::string(from), books_ + std::string(to));
}

// All has taken its place. The books stay for the next one where something is left to do.
void JointChange::conclude() {
  const bool isUnmarked = std::ranges::all_of(steps_, [](const Step& step) {
    const std::string mark = step.place + std::string(newMark);
    return step.kind != Step::directory || unlink(mark.c_str()) == 0 || !isThere(mark);
  });
  if (isUnmarked && syncDisks(false)) moveRoom(decided, making);
}

void JointChange::takeBack() {
  moveRoom(decided, withdrawn);
  const std::string room = books_ + std::string(withdrawn);
  if (!isThere(room)) return;
  const bool isBack =
      std::ranges::all_of(steps_ | std::views::reverse, [&](const Step& step) { return step.takeBack(room); });
  if (isBack) moveRoom(withdrawn, making);
}

bool JointChange::isSettled() const {
  return !isThere(books_ + std::string(decided)) && !isThere(books_ + std::string(withdrawn));
}

// Rooms elsewhere are none of a copy's.
void JointChange::readSteps(const std::string& words, bool isCopy) {
  for (std::size_t at = 0, end, last; (end = words.find('\0', at)) != words.npos; at = last + 1) {
    last = words.find('\0', end + 1);
    if (last == words.npos) break;
    const std::string made = words.substr(at + 1, end - at - 1), place = words.substr(end + 1, last - end - 1);
    if (words[at] == identity) continue;
    if (words[at] == otherRoom) {
      struct stat status;
      if (!isCopy && isRoom(made) && stat(made.c_str(), &status) == 0) rooms_.push_back({made, status.st_dev});
    } else {
      const std::string whole = plain(place.starts_with('/') ? place : joinPath(home_, place));
      steps_.push_back({whole, made, static_cast<Step::Kind>(words[at])});
    }
  }
}

// Settles what the books say, as far as that can be done now.
bool JointChange::resume() {
  std::string words;
  char part[1 << 12];
  for (ssize_t count; (count = pread(descriptor_, part, sizeof part, static_cast<off_t>(words.size()))) > 0;) {
    words.append(part, static_cast<std::size_t>(count));
  }
  rooms_.assign(1, {books_ + std::string(making), 0});
  // In place of a room there can be a link, which could lead anywhere.
  for (const std::string_view room : {making, decided, withdrawn}) unlink((books_ + std::string(room)).c_str());
  const bool isCopy = !words.starts_with(identity + identify() + '\0');
  readSteps(words, isCopy);
  if (isCopy) return clearCopy();
  if (isSettled()) return true;
  const std::string room = books_ + std::string(decided);
  const bool isDone = isThere(room) && std::ranges::all_of(steps_, [&](const Step& step) { return step.isDone(room); });
  isDone ? conclude() : takeBackResumed();
  return isSettled();
}

// As after an archive was restored. Nobody can say which of the things that the books name are those of the copy, so
// nothing moves. Where the change was halfway, what it had taken away is left visible.
bool JointChange::clearCopy() {
  for (const std::string_view ending : {decided, withdrawn}) {
    const std::string room = books_ + std::string(ending);
    const auto isDone = [&](const Step& step) { return step.isDone(room); };
    const auto keepsOld = [&](const Step& step) { return !step.made.starts_with('/') && step.keepsOld(room); };
    const auto taken = std::ranges::find_if(steps_, keepsOld);
    if (taken == steps_.end() || (ending == decided && std::ranges::all_of(steps_, isDone))) {
      rooms_.push_back({room, 0});
    } else if (!leaveVisible(room, taken->place)) {
      return false;
    }
  }
  return removeRooms();
}

// Whether the books may lead there. Looked at right before each step, since those before it can make links.
bool JointChange::counts(const Step& step) const {
  const PathParts place = splitPath(step.place), made = splitPath(step.made);
  std::error_code failure;
  const std::string directory = fs::weakly_canonical(place.directory, failure).string();
  if (failure || place.name.empty() || !isNumber(made.name)) return false;
  return made.directory.empty()
             ? isWithin(directory, home_)
             : isRoom(made.directory) && withoutLinks(splitPath(made.directory).directory) == directory;
}

void JointChange::takeBackResumed() {
  moveRoom(decided, withdrawn);
  const std::string home = books_ + std::string(withdrawn);
  if (!isThere(home)) return;
  std::map<std::string, std::string> left;  // rooms with what cannot be put back, and where the last of it was
  for (const Step& step : steps_ | std::views::reverse) {
    const bool isCounted = counts(step);
    if (isCounted && step.takeBack(home)) continue;
    if (isCounted && !isInVain(errno)) return;
    const std::string room = splitPath(step.made).directory;
    if (step.keepsOld(home) && (room.empty() || isRoom(room))) left[room.empty() ? home : room] = step.place;
  }
  const auto atHome = left.extract(home);  // without which nobody would go on with the others
  if (std::ranges::all_of(left, [this](const auto& room) { return leaveVisible(room.first, room.second); })) {
    atHome ? leaveVisible(home, atHome.mapped()) : moveRoom(withdrawn, making);
  }
}

// Under the name of the subject, beside where the room was.
bool JointChange::leaveVisible(const std::string& room, const std::string& taken) const {
  const std::string name = splitPath(books_).name.substr(1),
                    place = joinPath(splitPath(room).directory, name.substr(0, name.size() - booksEnding.size())) +
                            ".unfinished";
  std::string free = place;
  for (int i = 2; isThere(free); ++i) free = place + '-' + std::to_string(i);
  if (!move(room, free)) return false;
  const std::string text =
      "An unfinished change had taken " + taken + " away. It cannot be put back, and is now in " + free;
  ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::warning, ModelMessageSink::wholeText, text.c_str());
  return true;
}
