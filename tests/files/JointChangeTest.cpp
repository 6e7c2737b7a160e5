/*
 * Runs one change of several files and directories again and again, with a disk fault or a kill at
 * one call after the other, and checks that settling leaves either the old state or the new one.
 * The sequence is reset, change, settle and read, where read turns a folder into a map that can be
 * compared as a whole. A second fixture writes the books of a change by hand, to see that settling
 * them touches nothing outside their folder and loses no file.
 */
#include <gmock/gmock.h>

#include <map>

#include "files/JointChange.h"
#include "files/OSFile.h"
#include "files/Trees.h"
#include "support/DiskFaults.h"
#include "support/EnvironmentVariable.h"
#include "support/ModelMessages.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace fs = std::filesystem;

namespace {

using Tree = std::map<std::string, std::string>;  // the text of each file, by its path; directories end in '/'

// On one disk, and with some of the files on a second one, if there are two.
struct JointChangeTest : OnFaultyDisk<testing::TestWithParam<bool>> {
  std::string at(const std::string& name) const { return folder.path / name; }

  // Both places are emptied first, because every round starts from the same files. With the
  // parameter set, "beside" is a link into the other folder; without it, writing "beside/gone"
  // makes a plain directory of that name.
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
  // Nothing is in place before finish(): replace() only names a path where the new content is to
  // be built, and remove() notes what has to go. The && chain leaves finish() out as soon as one
  // step fails, and the change is then dropped unfinished. "home/never" does not exist, so
  // removing what is missing must be no failure.
  bool change() const {
    JointChange change(at("home"));
    const std::string directory = change.replace(at("home/directory")), fresh = change.replace(at("beside/new"));
    change.remove(at("home/gone"));
    change.remove(at("beside/gone"));
    change.remove(at("home/never"));
    // The new "home/directory" gets its content from "home/gone", which the same change removes.
    // So it ends with "a" alone, and "b/c" is gone.
    return write(change.replace(at("home/file"))) && write(change.replace(at("home/new file"))) &&
           linkTree(at("home/gone"), directory) && OSFile(fresh).makeDirectory() && change.finish();
  }
  Tree read() const { return read(folder.path); }
  static Tree read(const fs::path& place) {
    Tree tree;
    // Links to directories are followed, so "beside" reads the same whether it is a link or a
    // directory.
    constexpr auto followed = fs::directory_options::follow_directory_symlink;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(place, followed)) {
      const std::string name = entry.path().lexically_relative(place);
      // The assignment belongs to the last branch alone. For a directory, the mere access by
      // tree[name + '/'] adds an entry with empty text.
      entry.is_directory() ? tree[name + '/'] : tree[name] = readTextFile(entry);
    }
    return tree;
  }

  // Members are initialised in the order of their declaration, so TMPDIR changes after "other" is
  // made and before "folder" is. Moving one of these lines could put both on the same disk.
  TemporaryDirectory other;
  const EnvironmentVariable memory{"TMPDIR", fs::is_directory("/dev/shm") ? "/dev/shm" : "/tmp"};
  TemporaryDirectory folder;
};

INSTANTIATE_TEST_SUITE_P(Disks, JointChangeTest, testing::Bool());

}  // namespace

TEST_P(JointChangeTest, IsNotSettledByACopyOfItsBooks) {
  // Leaves out what lies outside "home/" and whatever has a name with a leading dot below it.
  const auto readHome = [](Tree tree) {
    std::erase_if(tree, [](const auto& file) {
      return !file.first.starts_with("home/") || file.first.find("/.") != std::string::npos;
    });
    return tree;
  };
  reset();
  const Tree old = readHome(read());
  ASSERT_TRUE(change());
  const Tree fresh = readHome(read());
  // The comma operator resets the files before each run, also before the last one, where
  // killBeforeCall returns false and ends the loop.
  for (int i = 1; reset(), killBeforeCall(i, [this] { return change(); }); ++i) {
    const TemporaryDirectory elsewhere;
    fs::copy(folder.path, elsewhere.path, fs::copy_options::recursive | fs::copy_options::copy_symlinks);
    const Tree before = read();
    JointChange::settleAllIn(elsewhere.path);
    // Settling the copy must not reach back to the original, although the books in both are the
    // same.
    EXPECT_EQ(read(), before) << i;
    for (const fs::directory_entry& entry : fs::directory_iterator(elsewhere.path)) {
      EXPECT_FALSE(entry.path().filename().string().starts_with('.')) << entry;
    }
    // Where the copy is of a change that was halfway, what is missing stands beside it.
    const Tree home = readHome(read(elsewhere.path));
    // Both maps are sorted, as std::ranges::includes needs. It holds if every old path is there
    // with its old text; further files do no harm.
    EXPECT_TRUE(std::ranges::includes(home, old) || home == fresh || fs::exists(elsewhere.path / "home.unfinished"))
        << i;
    JointChange::settleAllIn(folder.path);
  }
}

TEST_P(JointChangeTest, IsWholeOrNotAtAllWhateverFails) {
  reset();
  const Tree old = read();
  // The first run has no fault and counts the calls, which sets the range of the loop below.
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
      // The answer of change() has to agree with the disk: true goes with the new tree, false with
      // the old one, once the change is settled.
      EXPECT_EQ(read(), isDone ? fresh : old) << i;
    }
  }
  int fromNowOnNew = 0;
  for (int i = 1; reset(), killBeforeCall(i, [this] { return change(); }); ++i) {
    JointChange::settleAllIn(folder.path);
    const Tree found = read();
    // As soon as a kill at call i has left the new tree, a later kill may not bring the old one
    // back. There is one point of decision.
    EXPECT_TRUE(found == fresh || (found == old && fromNowOnNew == 0)) << i;
    if (found == fresh && fromNowOnNew == 0) fromNowOnNew = i;
  }
  EXPECT_GT(fromNowOnNew, 0);
}

namespace {

// Books as anybody can write them who may write in the folder: a decided change of "home", which has taken "mine" away,
// and has not put "new" in place.
struct BooksOfOthers : testing::Test {
  // The books begin with 'I' and the inode numbers of the folder and of the books themselves.
  // After two zero bytes come the steps: a letter with a number or path, a zero byte, a name and
  // another zero byte. "r1" and "n2" refer to the files "1" and "2" in the room.
  void write(const std::string& step) const {
    for (const fs::directory_entry& entry : fs::directory_iterator(folder.path)) fs::remove_all(entry);
    fs::create_directory_symlink(letters.path, folder.path / "link");
    const fs::path books = folder.path / ".home.changes.unfinished-1", room = books.string() + ".ready";
    writeTextFile(room / "0", "planted");
    writeTextFile(room / "1", "mine");
    writeTextFile(room / "2", "new");
    // The books must exist before their inode number can be read and written into them.
    writeTextFile(books, "");
    struct stat home, own;
    ASSERT_TRUE(stat(folder.path.c_str(), &home) == 0 && stat(books.c_str(), &own) == 0);
    const std::string identity = 'I' + std::to_string(home.st_ino) + ' ' + std::to_string(own.st_ino);
    writeTextFile(books, identity + std::string(2, '\0') + "r1" + '\0' + "mine" + '\0' + "n2" + '\0' + "new" + '\0' +
                             step + '\0');
  }
  static std::map<std::string, std::string> read(const fs::path& directory) {
    std::map<std::string, std::string> tree;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(directory)) {
      tree[entry.path().lexically_relative(directory)] = entry.is_regular_file() ? readTextFile(entry) : "";
    }
    return tree;
  }

  TemporaryDirectory folder, letters;
};

}  // namespace

TEST_F(BooksOfOthers, LeadNowhereElse) {
  const std::string there = letters.path, zero(1, '\0');
  writeTextFile(letters.path / "letter", "dear");
  writeTextFile(letters.path / "0", "dear");
  writeTextFile(letters.path / "folder/0", "dear");
  const auto before = read(letters.path);
  // Some steps lead outside by their source, some by their target, and two are malformed: an
  // unknown letter, and a last one whose target goes through the file "mine".
  std::vector<std::string> steps = {"D" + there + zero,
                                    "D" + there + "/folder" + zero,
                                    "r" + there + "/0" + zero + "stolen",
                                    "r" + there + "/folder/0" + zero + "stolen",
                                    "x" + zero + zero,
                                    "r0" + zero + "mine/x/y"};
  for (const std::string kind : {"n", "f", "d", "r"}) {
    // The same foreign folder is named by its absolute path, by a relative one with "..", and
    // through a link inside the folder.
    for (const std::string& place :
         {there, fs::path(there).lexically_relative(folder.path).string(), std::string("link")}) {
      for (const char* const name : {"/letter", "/new", "/folder", ""})
        steps.push_back(kind + '0' + zero + place + name);
    }
  }
  for (const std::string& step : steps) {
    SCOPED_TRACE(testing::PrintToString(step));
    write(step);
    JointChange::settleAllIn(folder.path);
    EXPECT_EQ(read(letters.path), before);
    EXPECT_FALSE(fs::exists(folder.path / "stolen"));
    EXPECT_EQ(readTextFile(folder.path / "mine"), "mine");  // the rest is settled, and blocks nobody
    JointChange next((folder.path / "home").string());
    next.remove((folder.path / "mine").string());
    EXPECT_TRUE(next.finish());
  }
  // Here the books themselves are a link to a foreign file. create_symlink throws if the name is
  // taken, so the last round must have cleared its books away.
  fs::create_symlink(letters.path / "letter", folder.path / ".home.changes.unfinished-1");
  JointChange next((folder.path / "home").string());
  next.remove((folder.path / "link").string());
  EXPECT_TRUE(next.finish());
  EXPECT_EQ(read(letters.path), before);
}

// Earlier releases kept what they took away from elsewhere beside the subject.
TEST_F(BooksOfOthers, LoseNothingThatWasTakenAway) {
  ModelMessages messages;
  write("r0" + std::string(1, '\0') + (letters.path / "results").string());
  // With this name taken, the rescued file has to go to "home.unfinished-2", and the message names
  // both that place and the one it belongs to.
  writeTextFile(folder.path / "home.unfinished", "of another time");
  JointChange::settle((folder.path / "home").string());
  EXPECT_EQ(readTextFile(folder.path / "home.unfinished-2/0"), "planted");
  ASSERT_EQ(messages.all.size(), 1u);
  EXPECT_THAT(*messages.all.front().text, testing::AllOf(testing::HasSubstr((letters.path / "results").string()),
                                                         testing::HasSubstr("home.unfinished-2")));
}
