// The lock by which the application and the solver share a directory of a solution: whoever works there holds the first
// byte of "access.lck".
#pragma once

#include "solution/PDFile.h"

class PDLockFile : public PDFile {
 public:
  static constexpr std::string_view fileName = "access.lck";

  PDLockFile() : PDFile(fileName) {}

  void prepare();  // makes the file with its one byte; the lock does not need it, and a full disk has no room for it

  // Whether somebody else holds the lock, through tries + 1 ever longer pauses. Asking changes nothing. True as well
  // when the file cannot be opened.
  bool isLocked(int tries) override;

  // Null when the lock cannot be had. It can be taken again while it is held, and the last release gives it up.
  OSFile* lock(int retries = 31);
  enum class Refusal { none, held, notPermitted, broken };
  Refusal getRefusal() const { return refusal_; }  // of the last `lock`
  void unlock(OSFile* file);                       // what `lock` gave
  void closeFiles() override;

 private:
  bool openForLock();
  void writeByte();
  Refusal takeByte(OSFile& file, int retries);

  int takes_ = 0;
  Refusal refusal_ = Refusal::none;
};

// Holds the lock until the end of the scope. Who does not get it goes on without, if he may.
class PDLock {
 public:
  explicit PDLock(PDLockFile& file, int retries = 31) : file_(file), held_(file.lock(retries)) {}
  PDLock(const PDLock&) = delete;
  PDLock& operator=(const PDLock&) = delete;
  ~PDLock() { file_.unlock(held_); }

  explicit operator bool() const { return held_; }

 private:
  PDLockFile& file_;
  OSFile* held_;
};
