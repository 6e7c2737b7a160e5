// While one lives, no file of this process grows beyond so many bytes, as on a disk that is full.
#pragma once

#include <signal.h>
#include <sys/resource.h>

class FullDisk {
 public:
  explicit FullDisk(rlim_t mostBytes = 0) {
    signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before_);
    const rlimit full{mostBytes, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
  }
  FullDisk(const FullDisk&) = delete;
  FullDisk& operator=(const FullDisk&) = delete;
  ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before_); }

 private:
  rlimit before_;
};
