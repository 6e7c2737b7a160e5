// One path and at most one open stream on it; everything that reads or changes files and directories uses this class.
// An operation that fails answers false (0, -1) and says nothing; nothing is thrown. A save arrives whole with `close`
// or leaves the old file as it was. Used by one thread at a time.
#pragma once

#include <cstdarg>
#include <cstddef>
#include <cstdint>
#include <cstdio>
#include <memory>
#include <string>
#include <string_view>

struct stat;
class Unfinished;

enum class FileMode {
  read,
  write,  // a new file, which takes the place of the old one at `close`
  append,
  readUpdate,
  writeUpdate,  // as `write`, and readable
  appendUpdate
};

enum class FileType { other, regular, directory, characterDevice };

// What to do with that which stands at the destination of a copy or a move.
enum class Existing { refuse, replace, merge };

// Equal stamps: the path still names the same file, and nobody has written to it.
struct FileStamp {
  std::int64_t time = 0;  // of the last change, in nanoseconds since 1970 UTC
  std::int64_t size = 0;
  std::uint64_t device = 0;
  std::uint64_t number = 0;

  friend bool operator==(const FileStamp&, const FileStamp&) = default;
};

class OSFile {
 public:
  // Backslashes count as separators; a name without a directory stands in the current one. Opens nothing. A text that
  // cannot be a path names nothing: it does not exist, and every change is refused.
  explicit OSFile(std::string_view path);
  OSFile(const OSFile&) = delete;
  OSFile& operator=(const OSFile&) = delete;
  // What was written since `open` in the modes `write` and `writeUpdate` is dropped when `close` was not called.
  ~OSFile();

  const std::string& getFullPath() const { return fullPath_; }
  const std::string& getDirectory() const { return directory_; }
  const std::string& getName() const { return name_; }
  void setDirectory(std::string_view directory);

  // --- The stream. In text form a carriage return before a line feed is not read; lines are written as they are given.

  bool open(FileMode mode, bool text = false);
  // True: a stream was open, and all that was written to it has arrived.
  bool close();
  bool isOpen() const { return stream_ != nullptr; }
  bool isBinary() const { return binary_; }
  bool isEndOfFile() const;
  void clearError();
  bool rewind();

  std::size_t read(void* buffer, std::size_t count);  // binary form only
  bool readWord(void* word);                          // four bytes as they stand; binary form only
  int getChar();                                      // -1 at the end
  // At most size - 1 characters of a line, with its line feed.
  bool readString(std::string& text, std::size_t size);
  // A line without its line feed; an empty one is "\n". What is longer than the limit comes with the next call. False
  // at the end, and after an error (then `isEndOfFile` is false).
  bool readLine(std::string& line, std::size_t limit = 4000);

  // Each writes and flushes, for files that somebody else is following; `NoFlush` is for bulk.
  bool write(const void* buffer, std::size_t count) { return writeBytes(buffer, count, true); }  // binary form only
  bool writeNoFlush(const void* buffer, std::size_t count) { return writeBytes(buffer, count, false); }
  bool putChar(char c) { return putByte(c, true); }
  bool putCharNoFlush(char c) { return putByte(c, false); }
  bool putString(std::string_view text);
  [[gnu::format(printf, 2, 3)]] bool printf(const char* format, ...);
  [[gnu::format(printf, 2, 3)]] bool printfNoFlush(const char* format, ...);

  // Bytes from the start; binary form only.
  bool seek(std::int64_t offset);
  std::int64_t tell();
  bool truncate(std::int64_t length);
  // For who finds that he cannot write what he should: `close` will answer false, and a new file is dropped.
  void giveUp() { failed_ = true; }

  // --- What stands at the path.

  bool exists() const;
  FileType getType() const;
  bool isDirectory() const { return getType() == FileType::directory; }
  bool isRegularFile() const { return getType() == FileType::regular; }
  std::int64_t getSize() const;
  std::int64_t getModificationTime() const;  // seconds since 1970 UTC
  FileStamp getStamp() const;
  // Whether the owner may, and this process too.
  bool isReadable() const;
  bool isWritable() const;
  bool isExecutable() const;
  bool setReadOnly(bool readOnly);

  // --- Files and directories as a whole.

  bool create(bool text = false);  // an empty file where nothing stood
  bool makeDirectory();            // its parent has to exist
  bool remove();                   // a file
  // A directory with everything in it; links are removed, never entered. Refused for the root, the home folder, the
  // current directory, and every folder that holds one of them; and where anything inside may not be removed.
  bool removeTree();

  // A file, or a directory with everything in it. The old destination stays untouched until the copy is complete and on
  // the disk, and is replaced in one step (refused where `removeTree` is); with `merge` it stays, and files of the same
  // name are replaced. A file of the name `keep` anywhere in the old directory is taken over into the new one as the
  // same file, with the locks that are held on it.
  bool copyTo(std::string_view destination, Existing existing = Existing::replace, std::string_view keep = {});
  // Of a directory only the files directly inside it. Makes missing parents.
  bool copyFilesTo(std::string_view destination);
  bool moveTo(std::string_view destination, Existing existing = Existing::refuse);  // a file

  // --- Locks on `length` bytes from the current position, against other processes and other objects of this one. They
  // end with the stream or the process. The stream has to be open for writing, in binary form, and not in the modes
  // that make a new file.

  bool tryLock(int length);
  // Tries again after 1000 ms and ever longer pauses, three minutes in all.
  bool lock(int length, int retries = 31);
  // Whether somebody else keeps the region through retries + 1 pauses; true as well when nobody can tell.
  bool isLocked(int length, int retries);
  // All that this object has locked. A forked process shares the locks of its parent, and only that one gives them up.
  void unlock();
  // Whether the open stream is still the file at the path: a locked file can be replaced under its holder.
  bool isStillInPlace() const;

 private:
  struct Closer {
    void operator()(FILE* stream) const { fclose(stream); }
  };

  void compose();
  std::string getEntry() const;  // the path without a final separator, which would lead through a link
  bool query(struct stat& status) const;
  bool mayAccess(unsigned ownerBit, int access) const;
  bool openReplacement(const struct stat* old, const char* way);
  static bool copyFile(const std::string& from, const std::string& to);
  void discard();
  int next();
  bool noted(bool written);
  bool flushed(bool written, bool flush);
  bool writeBytes(const void* buffer, std::size_t count, bool flush);
  bool putByte(char c, bool flush);
  bool writeFormatted(const char* format, va_list values, bool flush);
  bool copyTree(const OSFile& target, Existing existing, std::string_view keep, bool recursive) const;

  std::string directory_, name_, fullPath_;
  std::unique_ptr<FILE, Closer> stream_;
  bool binary_ = false;
  int locker_ = 0;                           // the process that has locked something
  bool failed_ = false;                      // a write since `open` has not arrived
  std::unique_ptr<Unfinished> replacement_;  // of a stream in the modes that make a new file
};

// What is written to the stream from now on is dropped.
void redirectToNullDevice(FILE* stream);
