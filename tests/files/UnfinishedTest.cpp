// What a power cut or a kill can find while files and directories are replaced.
#include <fcntl.h>
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <functional>

#include "files/OSFile.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace fs = std::filesystem;

namespace {

// The steps in which the library changes the disk, each noted once in a row, and before it is done.
std::function<void(const std::string& step)> watcher;
bool canExchange = true;  // whether the file system can

// Does nothing while no watcher is set, so the setup and cleanup of a test go unnoticed.
void note(const std::string& step) {
  if (watcher) watcher(step);
}

}  // namespace

// These take the place of the C library's.
extern "C" {
// Defined in the test program, this is found before the C library's function of the same name. It
// has to make the system call directly, since a call by name would come back here.
ssize_t copy_file_range(int from, off64_t* fromAt, int to, off64_t* toAt, size_t count, unsigned flags) {
  note("write");
  return syscall(SYS_copy_file_range, from, fromAt, to, toAt, count, flags);
}
int syncfs(int descriptor) noexcept {
  note("sync all");
  return static_cast<int>(syscall(SYS_syncfs, descriptor));
}
int fsync(int descriptor) {
  // The link in /proc gives the name behind the descriptor, so that a test can tell "sync folder"
  // from "sync .saved.unfinished-1".
  note("sync " + fs::read_symlink("/proc/self/fd/" + std::to_string(descriptor)).filename().string());
  return static_cast<int>(syscall(SYS_fsync, descriptor));
}
int renameat2(int fromAt, const char* from, int toAt, const char* to, unsigned flags) noexcept {
  note("exchange");
  // EINVAL is what the kernel reports for a flag that the file system does not support. Renames
  // with other flags still go through.
  if (!canExchange && flags == RENAME_EXCHANGE) {
    errno = EINVAL;
    return -1;
  }
  return static_cast<int>(syscall(SYS_renameat2, fromAt, from, toAt, to, flags));
}
int unlinkat(int at, const char* name, int flags) noexcept {
  note("remove");
  return static_cast<int>(syscall(SYS_unlinkat, at, name, flags));
}
}

namespace {

struct UnfinishedTest : testing::Test {
  UnfinishedTest() {
    writeTextFile(at("folder/old/a"), "old");
    writeTextFile(at("new/a"), "new");
    writeTextFile(at("new/b/c"), "new");
  }
  // The watchers refer to local variables of the test, which are gone by now, and the removal of
  // the folder that follows may call the functions above.
  ~UnfinishedTest() override { watcher = nullptr; }
  std::string at(const char* name) const { return folder.path / name; }
  std::size_t countEntries() const { return std::distance(fs::directory_iterator(at("folder")), {}); }

  // Runs it in a process of its own, which is killed before its first step of this name.
  template <class Act>
  void killBefore(const std::string& last, const Act& act) {
    // The child has its own copy of the memory, so the watcher set there does not affect this
    // process, but both see the same files.
    const pid_t process = fork();
    if (process == 0) {
      watcher = [&](const std::string& step) {
        if (step == last) raise(SIGKILL);
      };
      act();
      // Reached only if the step never came. Leaving without destructors keeps the child from
      // removing the folder that the parent still uses, and the normal exit makes the check below
      // fail.
      _exit(0);
    }
    int status;
    waitpid(process, &status, 0);
    EXPECT_TRUE(WIFSIGNALED(status)) << last;
  }

  TemporaryDirectory folder;
};

}  // namespace

TEST_F(UnfinishedTest, DirectoryIsOnTheDiskBeforeTheOldOneGoes) {
  std::vector<std::string> steps;
  watcher = [&](const std::string& step) {
    // Steps repeat with the number of files, so a run of equal ones counts as one.
    if (steps.empty() || steps.back() != step) steps.push_back(step);
  };
  EXPECT_TRUE(OSFile(at("new")).copyTo(at("folder/old")));
  // The new content must be on the disk before the exchange makes it visible, and the exchange
  // must be there before the old content is removed. Otherwise a power cut could leave neither
  // version whole.
  EXPECT_THAT(steps, testing::ElementsAre("write", "sync all", "exchange", "sync folder", "remove"));
}

TEST_F(UnfinishedTest, DirectoryIsWholeWhenItsCopyIsKilled) {
  const auto copy = [&] { OSFile(at("new")).copyTo(at("folder/old")); };
  for (const char* step : {"write", "sync all", "exchange"}) {
    killBefore(step, copy);
    EXPECT_EQ(readTextFile(at("folder/old/a")), "old") << step;
    // These are "old" and two entries left by the killed copy. The number does not grow from step
    // to step, so each copy clears away what the one before has left.
    EXPECT_EQ(countEntries(), 3u);
  }
  // Both steps come after the exchange, so the new content is already in place.
  for (const char* step : {"sync folder", "remove"}) {
    killBefore(step, copy);
    EXPECT_EQ(readTextFile(at("folder/old/b/c")), "new") << step;
    EXPECT_EQ(countEntries(), 3u);
  }
  copy();
  EXPECT_EQ(countEntries(), 1u);
  canExchange = false;
  copy();
  EXPECT_EQ(readTextFile(at("folder/old/b/c")), "new");
  EXPECT_EQ(countEntries(), 1u);
}

TEST_F(UnfinishedTest, NextSaveRemovesWhatKilledOnesHaveLeftAndNothingElse) {
  const std::string path = at("folder/saved");
  const auto save = [&](const char* text) {
    OSFile file(path);
    return file.open(FileMode::write) && file.putString(text) && file.close();
  };
  // Each run must get the name with 1 again, or its step would not come and killBefore would fail.
  // What is left is "old" and one unfinished file.
  for (int i = 0; i < 20; ++i) killBefore("sync .saved.unfinished-1", [&] { save("killed"); });
  EXPECT_EQ(countEntries(), 2u);

  // This file stays open in the living parent and holds the name with 1, so the killed save below
  // gets the one with 2.
  OSFile slow(path);
  ASSERT_TRUE(slow.open(FileMode::write) && slow.putString("slow"));
  killBefore("sync .saved.unfinished-2", [&] { save("killed"); });
  EXPECT_EQ(countEntries(), 3u);
  EXPECT_TRUE(save("quick"));
  EXPECT_EQ(readTextFile(path), "quick");
  EXPECT_EQ(countEntries(), 3u);  // with that of the slow one
  // The file closed last wins, even though it was opened before the quick one.
  EXPECT_TRUE(slow.close());
  EXPECT_EQ(readTextFile(path), "slow");
  EXPECT_EQ(countEntries(), 2u);
}

// The open file has put an unfinished one beside new/a. The copy of the directory holds just a and
// b, and the copy of its files just a.
TEST_F(UnfinishedTest, CopiesLeaveOutWhatIsUnfinished) {
  OSFile file(at("new/a"));
  ASSERT_TRUE(file.open(FileMode::write));
  EXPECT_TRUE(OSFile(at("new")).copyTo(at("folder/old")));
  EXPECT_TRUE(OSFile(at("new")).copyFilesTo(at("folder/files")));
  EXPECT_EQ(std::distance(fs::directory_iterator(at("folder/old")), {}), 2);
  EXPECT_EQ(std::distance(fs::directory_iterator(at("folder/files")), {}), 1);
}
