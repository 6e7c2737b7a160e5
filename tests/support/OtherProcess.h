#pragma once

#include <signal.h>
#include <stdlib.h>
#include <sys/wait.h>
#include <unistd.h>

// Runs something in a process of its own, which then waits to be killed.
class OtherProcess {
 public:
  template <typename Act>
  explicit OtherProcess(const Act& act) {
    int done[2];
    if (pipe(done) != 0) abort();
    id_ = fork();
    if (id_ == 0) {
      const char answer = act();
      if (write(done[1], &answer, 1) == 1) pause();
      _exit(1);
    }
    if (read(done[0], &succeeded, 1) != 1) succeeded = false;
    close(done[0]);
    close(done[1]);
  }
  ~OtherProcess() {
    kill(id_, SIGKILL);
    waitpid(id_, nullptr, 0);
  }

  char succeeded = false;

 private:
  pid_t id_;
};
