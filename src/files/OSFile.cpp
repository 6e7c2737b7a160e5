/*
 * Opens a path as a C stream, reads, writes and locks it, and answers questions about what stands
 * at the path. Writing a regular file anew normally goes to a replacement aside, which takes the
 * old one's place only in `close`, after the writes, the flush and the fsync have succeeded. A
 * failed write is remembered until then, so a caller may check `close` alone. Questions about the
 * path ask the system afresh and need not concern the file that is open.
 */
#include "files/OSFile.h"

#include <errno.h>
#include <fcntl.h>
#include <stdarg.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "files/ClassicLocale.h"
#include "files/Disk.h"
#include "files/Paths.h"
#include "files/Unfinished.h"
#include "files/Wait.h"

namespace {

// Indexed by the value of FileMode, so both must keep the same order. The 'e' closes the stream in
// programs that are started from here.
struct Way {
  const char* stream;
  bool writes;
  bool makesNew;
};
constexpr Way ways[] = {{"rbe", false, false}, {"wbe", true, true},  {"abe", true, false},
                        {"r+be", true, false}, {"w+be", true, true}, {"a+be", true, false}};

// `held` is worth waiting for; `unusable` ends the waiting at once.
enum class Region { free, held, unusable };

// These locks belong to the open stream, not to the process: they hold inside it too, and outlast other handles.
Region askForRegion(int command, short type, FILE* stream, std::int64_t start, int length) {
  // To fcntl a length of 0 would mean everything up to the end of the file.
  if (length < 1) return Region::unusable;
  // Zeroed, because these commands demand an `l_pid` of 0.
  struct flock region {};
  region.l_type = type;
  region.l_whence = SEEK_SET;
  region.l_start = start;
  region.l_len = length;
  if (fcntl(fileno(stream), command, &region) == 0) {
    // F_OFD_GETLK succeeds either way and tells by `l_type` whether another lock is in the way.
    // For F_OFD_SETLK success means that the lock is taken.
    return command == F_OFD_GETLK && region.l_type != F_UNLCK ? Region::held : Region::free;
  }
  return errno == EAGAIN || errno == EACCES || errno == EINTR ? Region::held : Region::unusable;
}

// Asks once and then up to `retries` times more, with pauses of 1000, 1100, 1210 milliseconds and
// so on.
template <typename Ask>
Region askUntilFree(const Ask& ask, int retries) {
  Region region = ask();
  for (unsigned pause = 1000; region == Region::held && retries > 0; pause += pause / 10, --retries) {
    sleepMilliseconds(pause);
    region = ask();
  }
  return region;
}

}  // namespace

OSFile::OSFile(std::string_view path) {
  if (path.empty()) return;
  PathParts parts = splitPath(toForwardSlashes(path));
  name_ = std::move(parts.name);
  directory_ = parts.directory.empty() ? getCurrentDirectory() : std::move(parts.directory);
  compose();
}

OSFile::~OSFile() { discard(); }

// An open stream stays with its file, and a replacement with its target.
void OSFile::setDirectory(std::string_view directory) {
  directory_ = directory;
  compose();
}

void OSFile::compose() {
  fullPath_ = joinPath(directory_, name_);
  if (fullPath_.find('\0') != std::string::npos) fullPath_.clear();  // the system would read it only up to there
}

std::string OSFile::getEntry() const {
  // "/a/b/" becomes "/a/b", since a file is not found with a slash behind it; "/" alone stays.
  return fullPath_.substr(0, std::max(fullPath_.find_last_not_of('/') + 1, std::min<std::size_t>(fullPath_.size(), 1)));
}

// --- The stream

bool OSFile::open(FileMode mode, bool text) {
  const auto index = static_cast<std::size_t>(mode);
  if (stream_ || name_.empty() || index >= std::size(ways)) return false;
  const Way& way = ways[index];
  struct stat status;
  const bool found = query(status);
  // Any other error, such as a directory that may not be searched, does not prove that nothing is
  // there.
  if (!found && errno != ENOENT) return false;
  if (found && (S_ISDIR(status.st_mode) || (way.writes && !isWritable()))) return false;

  failed_ = false;
  binary_ = !text;
  // A device has to be written itself; a new file in its place would not be one.
  const bool isDevice = found && !S_ISREG(status.st_mode);
  if (way.makesNew && !isDevice) return openReplacement(found ? &status : nullptr, way.stream);
  stream_.reset(fopen(fullPath_.c_str(), way.stream));
  return isOpen();
}

bool OSFile::openReplacement(const struct stat* old, const char* way) {
  // Made absolute now, so that a later change of the current directory does not move the target.
  std::error_code noCurrentDirectory;
  const std::string target = std::filesystem::absolute(followLinks(getEntry()), noCurrentDirectory).string();
  // A new entry is made in the directory, so a writable old file is not enough.
  if (!OSFile(OSFile(target).getDirectory()).isWritable()) return false;
  if (Unfinished::holds(target)) {  // nobody sees it yet; an old one can be a link to a file that is in use
    if (old && unlink(target.c_str()) != 0) return false;
    // With 'x' fopen fails if something stands at the target again, instead of emptying it.
    stream_.reset(fopen(target.c_str(), (std::string(way) + 'x').c_str()));
    return isOpen();
  }
  replacement_ = std::make_unique<Unfinished>(target, old ? old->st_mode & 07777 : 0666);
  // The stream gets a descriptor of its own, since fclose closes it while the replacement still
  // needs its one.
  const int descriptor = fcntl(replacement_->getDescriptor(), F_DUPFD_CLOEXEC, 0);
  if (descriptor >= 0) stream_.reset(fdopen(descriptor, way));
  if (!stream_ && descriptor >= 0) ::close(descriptor);
  if (!stream_ || (old && !takeOverFrom(*old, descriptor))) discard();
  return isOpen();
}

bool OSFile::close() {
  if (!stream_) return false;
  bool arrived = fflush(stream_.get()) == 0 && !failed_;
  // The data must be on the disk before the replacement takes its place, or a crash could leave a
  // damaged file there. Files written in place do not wait for this.
  if (replacement_) arrived = arrived && fsync(fileno(stream_.get())) == 0;
  // fclose stands first in the condition, so that the stream is closed after an earlier failure
  // too.
  arrived = fclose(stream_.release()) == 0 && arrived;
  if (replacement_) arrived = arrived && replacement_->takePlace();
  discard();
  return arrived;
}

// Whoever gets here without `close` leaves the old file standing. `failed_` stays until the next
// `open`.
void OSFile::discard() {
  stream_.reset();
  binary_ = false;
  locker_ = 0;
  replacement_.reset();
}

bool OSFile::isEndOfFile() const { return stream_ && feof(stream_.get()); }

void OSFile::clearError() {
  if (stream_) clearerr(stream_.get());
}

bool OSFile::rewind() { return stream_ && noted(fseeko(stream_.get(), 0, SEEK_SET) == 0); }

std::size_t OSFile::read(void* buffer, std::size_t count) {
  return stream_ && binary_ ? fread(buffer, 1, count, stream_.get()) : 0;
}

bool OSFile::readWord(void* word) { return read(word, 4) == 4; }

// Text mode turns "\r\n" into '\n'; a '\r' before anything else stays, and the byte behind it is
// pushed back. getc_unlocked takes no lock, so threads must not read one stream at once.
int OSFile::next() {
  const int c = getc_unlocked(stream_.get());
  if (c != '\r' || binary_) return c;
  const int after = getc_unlocked(stream_.get());
  if (after == '\n') return after;
  if (after != EOF) ungetc(after, stream_.get());
  return c;
}

int OSFile::getChar() { return stream_ ? next() : -1; }

bool OSFile::readString(std::string& text, std::size_t size) {
  if (!stream_ || size < 2) return false;
  std::string read;
  // As fgets does, this keeps the '\n' and leaves room for a final zero: with size 5, "abcdefg\n"
  // comes as "abcd" and "efg\n". At the end `text` keeps its old value.
  for (int c = 0; read.size() < size - 1 && c != '\n' && (c = next()) != EOF;) read += static_cast<char>(c);
  if (read.empty()) return false;
  text = std::move(read);
  return true;
}

bool OSFile::readLine(std::string& line, std::size_t limit) {
  if (!stream_) return false;
  int c = next();
  if (c == EOF) return false;
  line.clear();
  if (c == '\n') {
    line = '\n';
    return true;
  }
  while (c != '\n' && c != EOF) {
    line += static_cast<char>(c);
    // The rest of a longer line comes with the next call.
    if (line.size() >= limit) break;
    c = next();
  }
  // "ab", a zero byte and "cd\n" give "ab": the line end is lost as well.
  if (const std::size_t zero = line.find('\0'); zero != std::string::npos) line.resize(zero);
  return !ferror(stream_.get());
}

// One failure sticks, whatever succeeds later, and keeps a replacement from taking its place.
bool OSFile::noted(bool written) {
  failed_ = failed_ || !written;
  if (!written) clearerr(stream_.get());  // whose own mark tells of reads
  return written;
}

// Without `flush` the bytes may only have reached the buffer, and a full disk shows at a later
// flush or in `close`.
bool OSFile::flushed(bool written, bool flush) {
  const bool arrived = !flush || fflush(stream_.get()) == 0;
  return noted(written && arrived);
}

bool OSFile::writeBytes(const void* buffer, std::size_t count, bool flush) {
  // In text mode this is refused and also counts as a failed write. Zero bytes succeed without a
  // look at the buffer.
  return stream_ && flushed(binary_ && (count == 0 || fwrite(buffer, 1, count, stream_.get()) == count), flush);
}

bool OSFile::putByte(char c, bool flush) { return stream_ && flushed(putc_unlocked(c, stream_.get()) != EOF, flush); }

bool OSFile::putString(std::string_view text) {
  return stream_ && flushed(fwrite(text.data(), 1, text.size(), stream_.get()) == text.size(), true);
}

bool OSFile::writeFormatted(const char* format, va_list values, bool flush) {
  if (!stream_) return false;
  const ClassicLocale pointNotComma;
  return flushed(vfprintf(stream_.get(), format, values) >= 0, flush);
}

bool OSFile::printf(const char* format, ...) {
  va_list values;
  va_start(values, format);
  const bool written = writeFormatted(format, values, true);
  va_end(values);
  return written;
}

bool OSFile::printfNoFlush(const char* format, ...) {
  va_list values;
  va_start(values, format);
  const bool written = writeFormatted(format, values, false);
  va_end(values);
  return written;
}

bool OSFile::seek(std::int64_t offset) {
  // A refused offset or mode leaves no mark; a failed fseeko does, as it may have been writing out
  // the buffer.
  return stream_ && binary_ && offset >= 0 && noted(fseeko(stream_.get(), offset, SEEK_SET) == 0);
}

// 0 is the beginning, but also the answer on failure.
std::int64_t OSFile::tell() { return stream_ && binary_ ? std::max<std::int64_t>(ftello(stream_.get()), 0) : 0; }

bool OSFile::truncate(std::int64_t length) {
  // Flushed first, or bytes still in the buffer would lengthen the file again after the cut. The
  // position does not move.
  return stream_ && binary_ && noted(fflush(stream_.get()) == 0) && ftruncate(fileno(stream_.get()), length) == 0;
}

// --- What stands at the path

bool OSFile::query(struct stat& status) const { return ::stat(getEntry().c_str(), &status) == 0; }

bool OSFile::exists() const {
  struct stat status;
  return query(status);
}

FileType OSFile::getType() const {
  struct stat status;
  if (!query(status)) return FileType::other;
  switch (status.st_mode & S_IFMT) {
    case S_IFREG:
      return FileType::regular;
    case S_IFDIR:
      return FileType::directory;
    case S_IFCHR:
      return FileType::characterDevice;
    default:
      return FileType::other;
  }
}

FileStamp OSFile::getStamp() const {
  struct stat status;
  if (!query(status)) return {};
  return {status.st_mtim.tv_sec * 1'000'000'000 + status.st_mtim.tv_nsec, status.st_size, status.st_dev, status.st_ino};
}

// Bytes in a stream's buffer, or in a replacement that waits, are not counted.
std::int64_t OSFile::getSize() const { return getStamp().size; }

std::int64_t OSFile::getModificationTime() const {
  struct stat status;
  return query(status) ? status.st_mtim.tv_sec : 0;
}

// The owner's bit must be set as well, because root passes faccessat even on a file made
// read-only.
bool OSFile::mayAccess(unsigned ownerBit, int access) const {
  struct stat status;
  return query(status) && (status.st_mode & ownerBit) &&
         faccessat(AT_FDCWD, getEntry().c_str(), access, AT_EACCESS) == 0;
}

bool OSFile::isReadable() const { return mayAccess(S_IRUSR, R_OK); }
bool OSFile::isWritable() const { return mayAccess(S_IWUSR, W_OK); }
bool OSFile::isExecutable() const { return mayAccess(S_IXUSR, X_OK); }

bool OSFile::setReadOnly(bool readOnly) {
  struct stat status;
  if (!query(status)) return false;
  const mode_t others = status.st_mode & 07777 & ~S_IWUSR;
  // Only the owner's bit changes: 0664 becomes 0464 and back.
  return chmod(getEntry().c_str(), readOnly ? others : others | S_IWUSR) == 0;
}

// --- Locks

bool OSFile::tryLock(int length) { return lock(length, 0); }

bool OSFile::lock(int length, int retries) {
  if (!stream_ || !binary_) return false;
  // The region begins at the current position. A stream that only reads cannot take a write lock
  // and fails without waiting.
  const auto take = [&] { return askForRegion(F_OFD_SETLK, F_WRLCK, stream_.get(), tell(), length); };
  if (askUntilFree(take, retries) != Region::free) return false;
  if (locker_ == 0) locker_ = getpid();
  return true;
}

bool OSFile::isLocked(int length, int retries) {
  // What cannot be asked counts as locked.
  if (!stream_ || !binary_) return true;
  // Locks taken through this same stream do not count as held.
  const auto look = [&] { return askForRegion(F_OFD_GETLK, F_WRLCK, stream_.get(), tell(), length); };
  return askUntilFree(look, retries + 1) != Region::free;
}

void OSFile::unlock() {
  // After a fork the child shares the open file, and its unlocking would take the lock from the
  // parent.
  if (!stream_ || locker_ != getpid()) return;
  struct flock everything {};
  // Start and length are 0, which means the whole file, so all regions locked here go at once.
  everything.l_type = F_UNLCK;
  everything.l_whence = SEEK_SET;
  if (fcntl(fileno(stream_.get()), F_OFD_SETLK, &everything) == 0) locker_ = 0;
}

// False once another file has been moved to the path, and while a replacement still waits: what is
// written then is not what others find there.
bool OSFile::isStillInPlace() const {
  struct stat open, there;
  return stream_ && fstat(fileno(stream_.get()), &open) == 0 && query(there) && open.st_dev == there.st_dev &&
         open.st_ino == there.st_ino;
}

void redirectToNullDevice(FILE* stream) {
  if (!stream) return;
  // The FILE object stays the same, so whoever holds the pointer can go on writing, to nowhere.
  [[maybe_unused]] const FILE* const sameStream = freopen("/dev/null", "we", stream);
}
