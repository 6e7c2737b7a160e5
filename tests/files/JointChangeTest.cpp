#include <gmock/gmock.h>

#include <map>

#include "files/JointChange.h"
#include "files/OSFile.h"
#include "files/Trees.h"
#include "support/DiskFaults.h"
#include "support/EnvironmentVariable.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace fs = std::filesystem;

namespace {

using Tree = std::map<std::string, std::string>;  // the text of each file, by its path; directories end in '/'

// On one disk, and with some of the files on a second one, if there are two.
struct JointChangeTest : OnFaultyDisk<testing::TestWithParam<bool>> {
  std::string at(const std::string& name) const { return folder.path / name; }

  void reset() const {
    for (const fs::path& place : {folder.path, other.path}) {
      for (const fs::directory_entry& entry : fs::directory_iterator(place)) fs::remove_all(entry);
    }
    if (GetParam()) fs::create_directory_symlink(other.path, at("beside"));
    fs::create_directories(at("home/empty"));
    writeTextFile(at("home/file"), "old");
    writeTextFile(at("home/directory/a"), "old");
    writeTextFile(at("home/directory/b/c"), "old");
    writeTextFile(at("home/gone/a"), "old");
    writeTextFile(at("beside/gone"), "old");
  }
  static bool write(const std::string& path) {
    OSFile file(path);
    return file.open(FileMode::write) && file.putString("new") && file.close();
  }
  bool change() const {
    JointChange change(at("home"));
    const std::string directory = change.replace(at("home/directory")), fresh = change.replace(at("beside/new"));
    change.remove(at("home/gone"));
    change.remove(at("beside/gone"));
    change.remove(at("home/never"));
    return write(change.replace(at("home/file"))) && write(change.replace(at("home/new file"))) &&
           linkTree(at("home/gone"), directory) && OSFile(fresh).makeDirectory() && change.finish();
  }
  Tree read() const {
    Tree tree;
    constexpr auto followed = fs::directory_options::follow_directory_symlink;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder.path, followed)) {
      const std::string name = entry.path().lexically_relative(folder.path);
      entry.is_directory() ? tree[name + '/'] : tree[name] = readTextFile(entry);
    }
    return tree;
  }

  TemporaryDirectory other;
  const EnvironmentVariable memory{"TMPDIR", fs::is_directory("/dev/shm") ? "/dev/shm" : "/tmp"};
  TemporaryDirectory folder;
};

INSTANTIATE_TEST_SUITE_P(Disks, JointChangeTest, testing::Bool());

}  // namespace

TEST_P(JointChangeTest, IsNotSettledByACopyOfItsBooks) {
  for (int i = 1; reset(), killBeforeCall(i, [this] { return change(); }); ++i) {
    const TemporaryDirectory elsewhere;
    fs::copy(folder.path, elsewhere.path, fs::copy_options::recursive | fs::copy_options::copy_symlinks);
    const Tree before = read();
    JointChange::settleAllIn(elsewhere.path);
    EXPECT_EQ(read(), before) << i;
    for (const fs::directory_entry& entry : fs::directory_iterator(elsewhere.path)) {
      EXPECT_FALSE(entry.path().filename().string().starts_with('.')) << entry;
    }
    JointChange::settleAllIn(folder.path);
  }
}

TEST_P(JointChangeTest, IsWholeOrNotAtAllWhateverFails) {
  reset();
  const Tree old = read();
  const int calls = runOnFaultyDisk([this] { return change(); }).calls;
  const Tree fresh = read();
  EXPECT_EQ(fresh, (Tree{{"home/", ""},
                         {"home/empty/", ""},
                         {"home/file", "new"},
                         {"home/new file", "new"},
                         {"home/directory/", ""},
                         {"home/directory/a", "old"},
                         {"beside/", ""},
                         {"beside/new/", ""}}));
  for (int i = 1; i <= calls; ++i) {
    for (const DiskFault fault : {DiskFault::oneFails, DiskFault::isFull}) {
      reset();
      bool isDone = false;
      EXPECT_NO_THROW(isDone = runOnFaultyDisk([this] { return change(); }, fault, i).answer);
      JointChange::settleAllIn(folder.path);
      EXPECT_EQ(read(), isDone ? fresh : old) << i;
    }
  }
  int fromNowOnNew = 0;
  for (int i = 1; reset(), killBeforeCall(i, [this] { return change(); }); ++i) {
    JointChange::settleAllIn(folder.path);
    const Tree found = read();
    EXPECT_TRUE(found == fresh || (found == old && fromNowOnNew == 0)) << i;
    if (found == fresh && fromNowOnNew == 0) fromNowOnNew = i;
  }
  EXPECT_GT(fromNowOnNew, 0);
}
