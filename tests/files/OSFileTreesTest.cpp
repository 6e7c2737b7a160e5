/*
 * Copies, merges, moves and removes whole directory trees, and checks above all what must stay
 * untouched. The fixture builds a source with a link that leads outside, and an older tree as the
 * destination. Refusals are checked by the return value and by a look at the files afterwards, and
 * counting the entries of the folder shows leftovers. Some tests change permissions, HOME or the
 * current directory, and partly undo that before they go on.
 */
#include <gtest/gtest.h>

#include "files/OSFile.h"
#include "files/Trees.h"
#include "support/EnvironmentVariable.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace fs = std::filesystem;

namespace {

struct OSFileTrees : testing::Test {
  OSFileTrees() {
    writeTextFile(at("source/top"), "top");
    writeTextFile(at("source/inner/deep"), "deep");
    writeTextFile(at("outside/precious"), "precious");
    // The target is relative and leads to the same folder from "source" and from "old", as both
    // lie side by side.
    fs::create_directory_symlink("../outside", at("source/link"));
    writeTextFile(at("old/inner/stale"), "stale");
    writeTextFile(at("old/top"), "old");
  }
  std::string at(const char* name) const { return folder.path / name; }
  std::size_t countEntries() const { return std::distance(fs::directory_iterator(folder.path), {}); }

  TemporaryDirectory folder;
};

bool followAll(const std::string& /*link*/, const std::string& /*target*/) { return true; }

}  // namespace

TEST_F(OSFileTrees, CopyReplacesAnOlderTreeAndKeepsLinks) {
  EXPECT_TRUE(OSFile(at("source")).copyTo(at("old/")));
  EXPECT_EQ(readTextFile(at("old/top")), "top");
  EXPECT_EQ(readTextFile(at("old/inner/deep")), "deep");
  // The old tree is replaced as a whole, so what the source does not have disappears.
  EXPECT_FALSE(fs::exists(at("old/inner/stale")));
  EXPECT_EQ(fs::read_symlink(at("old/link")), "../outside");
  // "source", "outside" and "old": no half-made copy or set-aside tree remains.
  EXPECT_EQ(countEntries(), 3u);
}

TEST_F(OSFileTrees, MergeLeavesWhatTheSourceDoesNotHave) {
  EXPECT_TRUE(OSFile(at("source")).copyTo(at("old"), Existing::merge));
  EXPECT_EQ(readTextFile(at("old/top")), "top");
  EXPECT_EQ(readTextFile(at("old/inner/stale")), "stale");
  EXPECT_EQ(readTextFile(at("old/inner/deep")), "deep");
}

TEST_F(OSFileTrees, CopyThroughLinksHasFilesThatItsOwnerMayWrite) {
  fs::permissions(at("outside/precious"), fs::perms(0550));
  fs::permissions(at("source/inner"), fs::perms(0555));
  // "source/file" leads to "short" and that one to the real file, so two links have to be
  // followed.
  fs::create_symlink("outside/precious", at("short"));
  fs::create_symlink("../short", at("source/file"));
  EXPECT_EQ(copyThroughLinks(at("source"), at("new"), followAll), "");
  // The copy is made, and the original gets its write permission back so that its entries can be
  // removed later.
  fs::permissions(at("source/inner"), fs::perms(0755));
  // With the originals gone, the texts below can only come from real copies.
  fs::remove_all(at("outside"));
  for (const char* const file : {"new/file", "new/link/precious"}) {
    EXPECT_EQ(readTextFile(at(file)), "precious");
    // 0550 becomes 0750: the owner gains the right to write, and the rest stays. In the same way
    // the folder goes from 0555 to 0755.
    EXPECT_EQ(fs::symlink_status(at(file)).permissions(), fs::perms(0750));
  }
  EXPECT_EQ(fs::status(at("new/inner")).permissions(), fs::perms(0755));
  EXPECT_FALSE(fs::is_symlink(at("new/link")) || fs::is_symlink(at("new/file")));
}

// Links back into the copy or around it would have no end.
TEST_F(OSFileTrees, CopyThroughLinksNamesWhatCannotBeCopied) {
  fs::create_directory(at("target"));
  // Seen from "source/inner", these lead to folders that contain the link, to the place of the
  // copy, to nothing at all, or to a device. The answer is the path of the link at fault, where an
  // empty text would mean success.
  for (const char* const to : {"/", "..", "../..", ".", "../../target", "nothing", "/dev/null"}) {
    fs::create_symlink(to, at("source/inner/bad"));
    EXPECT_EQ(copyThroughLinks(at("source"), at("target/copy"), followAll), at("source/inner/bad")) << to;
    fs::remove(at("source/inner/bad"));
    fs::remove_all(at("target/copy"));
  }
  // A copy inside its own source would have no end; the source itself is named, and nothing is
  // created.
  EXPECT_EQ(copyThroughLinks(at("source"), at("source/inner/new"), followAll), at("source"));
  EXPECT_FALSE(fs::exists(at("source/inner/new")));
  const auto followFiles = [](const std::string&, const std::string& target) { return OSFile(target).isRegularFile(); };
  // The function decides by the target. This one refuses directories, so the link to "outside" is
  // the one named.
  EXPECT_EQ(copyThroughLinks(at("source"), at("new"), followFiles), at("source/link"));
  // The start may be a link itself, is put to the same question, and is named without its final
  // slash.
  EXPECT_EQ(copyThroughLinks(at("source/link/"), at("new"), [](const auto&...) { return false; }), at("source/link"));
}

TEST_F(OSFileTrees, CopyThroughLinksEntersADirectoryOnce) {
  // Around a link can also be what was reached without one.
  fs::create_directory_symlink("../../other", at("source/inner/there"));
  fs::create_directory(at("other"));
  // From "inner" the way leads over "there" to "other" and back to "inner", which was entered
  // first without a link.
  fs::create_directory_symlink("../source/inner", at("other/back"));
  EXPECT_EQ(copyThroughLinks(at("source"), at("new"), followAll), at("other/back"));
  EXPECT_FALSE(fs::exists(at("new/inner/there/back")));
  // Each of these would double the copy.
  constexpr int folders = 12;
  for (int i = 0; i < folders; ++i) {
    const fs::path made = folder.path / "chain" / std::to_string(i);
    fs::create_directories(made);
    // Both links lead to the next folder. Followed everywhere, the twelfth level alone would have
    // 2^12 = 4096 folders.
    for (const char* const link : {"a", "b"}) fs::create_directory_symlink("../" + std::to_string(i + 1), made / link);
  }
  fs::create_directory(folder.path / "chain" / std::to_string(folders));
  EXPECT_NE(copyThroughLinks(at("chain/0"), at("chained"), followAll), "");
  // The copy is refused, and it must also have stopped early, with at most one entry for each
  // level.
  EXPECT_LE(std::distance(fs::recursive_directory_iterator(at("chained")), {}), folders);
  // A part of what another link leads to is another directory.
  writeTextFile(at("outside/part/file"), "part");
  fs::create_directory(at("parts"));
  for (const char* const part : {"", "part"}) {
    // With the empty part, the link "to" leads to the whole of "outside"; "topart" leads to a
    // folder inside it. Both are followed, although "part" is then copied twice.
    fs::create_directory_symlink(fs::path("../outside") / part, folder.path / "parts" / ("to" + std::string(part)));
  }
  EXPECT_EQ(copyThroughLinks(at("parts"), at("copied"), followAll), "");
  EXPECT_TRUE(fs::exists(at("copied/topart/file")) && fs::exists(at("copied/to/part/file")));
}

TEST_F(OSFileTrees, CopyFilesTakesOnlyTheTopAndMakesParents) {
  EXPECT_TRUE(OSFile(at("source")).copyFilesTo(at("new/parent/copy")));
  EXPECT_EQ(readTextFile(at("new/parent/copy/top")), "top");
  EXPECT_EQ(std::distance(fs::directory_iterator(at("new/parent/copy")), {}), 1);
}

TEST_F(OSFileTrees, LocksOnTheKeptFileOutlastTheReplacement) {
  // One file to keep lies at the top, one in a folder the source does not have, and one in the
  // source itself, which must not take the place of the locked one.
  for (const char* file : {"old/access.lck", "old/gone/access.lck", "source/access.lck"}) writeTextFile(at(file), "A");
  OSFile holder(at("old/access.lck")), inner(at("old/gone/access.lck"));
  ASSERT_TRUE(holder.open(FileMode::append) && inner.open(FileMode::append));
  ASSERT_TRUE(holder.rewind() && holder.tryLock(1));
  EXPECT_TRUE(OSFile(at("source")).copyTo(at("old"), Existing::replace, "access.lck"));
  // Locks belong to the file and not to its name, so the very same file must still stand at its
  // path. A copy with the same text would leave the holders with locks that nobody else sees.
  EXPECT_TRUE(holder.isStillInPlace() && inner.isStillInPlace());
  OSFile other(at("old/access.lck"));
  ASSERT_TRUE(other.open(FileMode::append) && other.rewind());
  EXPECT_FALSE(other.tryLock(1));
  EXPECT_EQ(readTextFile(at("old/top")), "top");
}

TEST_F(OSFileTrees, CopiesThatWouldDestroyAreRefused) {
  // The source itself, places within it, the folder around it (the empty name), a plain file, and
  // a place whose parent is missing.
  for (const char* destination : {"source", "source/inner", "source/inner/new", "", "old/top", "missing/new"}) {
    EXPECT_FALSE(OSFile(at("source")).copyTo(at(destination))) << destination;
  }
  EXPECT_FALSE(OSFile(at("source/top")).copyTo(at("source/top")));
  EXPECT_FALSE(OSFile(at("source/top")).copyTo(at("old")));
  EXPECT_FALSE(OSFile(at("missing")).copyTo(at("old")));
  EXPECT_FALSE(OSFile(at("source")).copyTo(at("old"), Existing::refuse));
  // In the old tree "link" is a real directory, in the source a link. Keeping "precious" at its
  // path would therefore write through the link into "outside".
  writeTextFile(at("old/link/precious"), "kept");
  EXPECT_FALSE(OSFile(at("source")).copyTo(at("old"), Existing::replace, "precious"));  // the link leads outside
  EXPECT_EQ(readTextFile(at("outside/precious")), "precious");
  // "stale" cannot be removed from a protected folder, so the old tree cannot be replaced and has
  // to stay complete.
  fs::permissions(at("old/inner"), fs::perms(0555));
  EXPECT_FALSE(OSFile(at("source")).copyTo(at("old")));
  fs::permissions(at("old/inner"), fs::perms(0755));
  // The home directory now lies inside the tree to be replaced, which is reason enough to refuse.
  const EnvironmentVariable home("HOME", at("old/inner"));
  EXPECT_FALSE(OSFile(at("source")).copyTo(at("old")));
  EXPECT_EQ(readTextFile(at("source/inner/deep")), "deep");
  EXPECT_EQ(readTextFile(at("old/top")), "old");
  EXPECT_EQ(countEntries(), 3u);
}

TEST_F(OSFileTrees, RemoveTreeNeverEntersLinks) {
  // Even with a final slash this removes the link and not the folder behind it. Creating the link
  // anew in the next line would throw if it were still there.
  EXPECT_TRUE(OSFile(at("source/link/")).removeTree());
  fs::create_directory_symlink("../outside", at("source/link"));
  EXPECT_TRUE(OSFile(at("source")).removeTree());
  EXPECT_FALSE(fs::exists(at("source")));
  EXPECT_EQ(readTextFile(at("outside/precious")), "precious");
  EXPECT_FALSE(OSFile(at("outside/precious")).removeTree());
  EXPECT_FALSE(OSFile(at("missing")).removeTree());
}

TEST_F(OSFileTrees, RemoveTreeRefusesFoldersThatMustStay) {
  const EnvironmentVariable home("HOME", at("old/inner"));
  EXPECT_FALSE(OSFile(at("old")).removeTree());
  // From here "source" contains the current directory, and ".." is another name for it.
  fs::current_path(at("source/inner"));
  EXPECT_FALSE(OSFile(at("source")).removeTree());
  EXPECT_FALSE(OSFile("..").removeTree());
  fs::current_path(folder.path);
  EXPECT_TRUE(fs::exists(at("source/inner/deep")) && fs::exists(at("old/inner/stale")));
  // With the directory set to empty, the path stays relative, and a relative path has to work for
  // removal too.
  OSFile relative("outside");
  relative.setDirectory("");
  EXPECT_TRUE(relative.removeTree());
  // Leaves the temporary folder, which is about to be removed.
  fs::current_path("/");
}

TEST_F(OSFileTrees, MoveRefusesWhatStandsThereUnlessAskedToReplace) {
  OSFile file(at("source/top"));
  EXPECT_FALSE(file.moveTo(at("old/top")));
  EXPECT_FALSE(file.moveTo(at("old"), Existing::replace));
  EXPECT_FALSE(file.moveTo(at("source/top"), Existing::replace));
  EXPECT_FALSE(OSFile(at("source")).moveTo(at("new")));
  // The character is still in the buffer when the move begins. It must be written out first, as
  // "top!" at the new place shows.
  ASSERT_TRUE(file.open(FileMode::append) && file.putCharNoFlush('!'));
  EXPECT_TRUE(file.moveTo(at("old/top"), Existing::replace));
  EXPECT_EQ(readTextFile(at("old/top")), "top!");
  EXPECT_FALSE(file.exists() || file.isOpen());
  EXPECT_TRUE(OSFile(at("old/top")).moveTo(at("free")));
  fs::create_symlink("free", at("short"));
  // The content moves, not the link: "free" is relative and would lead nowhere from "old/inner".
  EXPECT_TRUE(OSFile(at("short")).moveTo(at("old/inner/moved")));  // where "free" names nothing
  EXPECT_EQ(readTextFile(at("old/inner/moved")), "top!");
  EXPECT_FALSE(fs::is_symlink(at("short")));
}
