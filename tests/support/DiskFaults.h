// Lets a step meet a disk that fails, or its process die, at any of the calls by which it changes files. The system
// hands each such call over before it is done, whatever library makes it.
#pragma once

#include <errno.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <linux/audit.h>
#include <linux/filter.h>
#include <linux/seccomp.h>
#include <poll.h>
#include <signal.h>
#include <sys/ioctl.h>
#include <sys/prctl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <cstddef>
#include <functional>
#include <stdexcept>
#include <thread>
#include <vector>

enum class DiskFault {
  none,
  oneFails,  // the call of that number
  isFull,    // from that call on nothing more finds room
  kill       // before that call
};

struct FaultyRun {
  int calls = 0;  // that were made
  bool answer = false;
};

namespace diskFaults {

constexpr int whole[] = {SYS_write,     SYS_pwrite64,  SYS_writev,    SYS_copy_file_range, SYS_mkdirat,   SYS_linkat,
                         SYS_symlinkat, SYS_fallocate, SYS_renameat2, SYS_unlinkat,        SYS_ftruncate, SYS_fsync,
                         SYS_fdatasync, SYS_syncfs,    SYS_fchmod,
#ifdef __x86_64__
                         SYS_mkdir,     SYS_link,      SYS_symlink,   SYS_rename,          SYS_renameat,  SYS_unlink,
                         SYS_rmdir,     SYS_truncate,  SYS_chmod
#endif
};

inline bool needsRoom(const seccomp_data& call) {
  // Of the paths that are opened, only new ones do.
  const auto isNew = [](std::uint64_t path) { return access(reinterpret_cast<const char*>(path), F_OK) != 0; };
  if (call.nr == SYS_openat) return isNew(call.args[1]);
#ifdef __x86_64__
  if (call.nr == SYS_open) return isNew(call.args[0]);
#endif
  for (const int each :
       {SYS_write, SYS_pwrite64, SYS_writev, SYS_copy_file_range, SYS_mkdirat, SYS_linkat, SYS_symlinkat, SYS_fallocate,
#ifdef __x86_64__
        SYS_mkdir, SYS_link, SYS_symlink
#endif
       }) {
    if (call.nr == each) return true;
  }
  return false;
}

// What goes to the terminal, or to the pipes of a sanitizer, is none of the disk's.
inline bool isOfDisk(const seccomp_data& call) {
  struct stat file;
  const bool isWrite = call.nr == SYS_write || call.nr == SYS_pwrite64 || call.nr == SYS_writev;
  return !isWrite || fstat(static_cast<int>(call.args[0]), &file) != 0 || S_ISREG(file.st_mode);
}

// From now on the calls of this thread go through the listener that is answered.
inline int listen() {
  std::vector<sock_filter> program = {BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr))};
  const auto opening = [&](int call, std::uint32_t flagsArgument) {  // where it can make a file
    program.push_back(BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, static_cast<std::uint32_t>(call), 0, 4));
    program.push_back(
        BPF_STMT(BPF_LD | BPF_W | BPF_ABS,
                 static_cast<std::uint32_t>(offsetof(seccomp_data, args) + flagsArgument * sizeof(std::uint64_t))));
    program.push_back(BPF_JUMP(BPF_JMP | BPF_JSET | BPF_K, O_CREAT | O_TRUNC, 0, 1));
    program.push_back(BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_USER_NOTIF));
    program.push_back(BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW));
  };
  opening(SYS_openat, 2);
#ifdef __x86_64__
  opening(SYS_open, 1);
#endif
  for (const int call : whole) {
    program.push_back(BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, static_cast<std::uint32_t>(call), 0, 1));
    program.push_back(BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_USER_NOTIF));
  }
  program.push_back(BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW));
  const sock_fprog filter{static_cast<unsigned short>(program.size()), program.data()};
  prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0);
  return static_cast<int>(syscall(SYS_seccomp, SECCOMP_SET_MODE_FILTER, SECCOMP_FILTER_FLAG_NEW_LISTENER, &filter));
}

// In a thread of its own, whose calls this one answers.
inline FaultyRun run(const std::function<bool()>& act, DiskFault fault, int number) {
  std::atomic<int> listener = 0;
  FaultyRun result;
  std::thread worker([&] {
    listener = listen();
    listener.notify_one();
    if (listener >= 0) result.answer = act();
  });
  listener.wait(0);
  while (listener >= 0) {
    pollfd ready{listener, POLLIN, 0};
    if (poll(&ready, 1, -1) < 0) continue;
    if (ready.revents & POLLHUP) break;  // the thread has ended
    seccomp_notif call{};
    if (ioctl(listener, SECCOMP_IOCTL_NOTIF_RECV, &call) != 0) continue;
    const bool counts = isOfDisk(call.data);
    if (counts) ++result.calls;
    if (fault == DiskFault::kill && result.calls == number) raise(SIGKILL);
    seccomp_notif_resp response{call.id, 0, 0, SECCOMP_USER_NOTIF_FLAG_CONTINUE};
    if (fault == DiskFault::oneFails && counts && result.calls == number) response = {call.id, 0, -EIO, 0};
    if (fault == DiskFault::isFull && counts && result.calls >= number && needsRoom(call.data))
      response = {call.id, 0, -ENOSPC, 0};
    ioctl(listener, SECCOMP_IOCTL_NOTIF_SEND, &response);
  }
  worker.join();
  if (listener < 0) throw std::runtime_error("this system does not hand calls over");
  close(listener);
  return result;
}

}  // namespace diskFaults

// Calls count from 1. Fewer were made when the fault did not come to pass.
inline FaultyRun runOnFaultyDisk(const std::function<bool()>& act, DiskFault fault = DiskFault::none, int number = 0) {
  return diskFaults::run(act, fault, number);
}

// In a process of its own. False when it ended before that call.
inline bool killBeforeCall(int number, const std::function<bool()>& act) {
  const pid_t process = fork();
  if (process == 0) {
    diskFaults::run(act, DiskFault::kill, number);
    _exit(0);
  }
  int status;
  waitpid(process, &status, 0);
  return WIFSIGNALED(status);
}

// For tests that need such a disk. Where the system does not hand calls over, as in some containers, they are skipped.
template <class Base = testing::Test>
struct OnFaultyDisk : Base {
  void SetUp() override {
    Base::SetUp();
    try {
      runOnFaultyDisk([] { return true; });
    } catch (const std::runtime_error& reason) {
      GTEST_SKIP() << "No disk can be made to fail here: " << reason.what();
    }
  }
};
