/*
 * Takes the tree of solution directories and files through building, moving, lookup, copying,
 * purging, read-only use and locking, against a real temporary folder. The fixture puts a root
 * node on that folder and replaces the sleeper, so waits are noted in a list and cost no time. The
 * tests add nodes below the root, act through them and check the disk with std::filesystem. Where
 * a second program is needed, another PDDirectory is opened on the same folder, so the two meet on
 * the disk. Failures are provoked by missing write permission, absent directories or a full disk.
 */
#include <gtest/gtest.h>

#include "files/Wait.h"
#include "solution/PDDirectory.h"
#include "solution/PDLockFile.h"
#include "support/FullDisk.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace fs = std::filesystem;

namespace {

struct GridDirectory : PDDirectory {
  explicit GridDirectory(int index) : PDDirectory("msp", false, index) {}
  // Runs remove() within changing(), so a failure comes back as false with getLastError() filled
  // instead of leaving as an exception.
  bool clearAll() {
    return changing([this] { return remove(); });
  }
};

struct HistoryDirectory : PDDirectory {
  HistoryDirectory() : PDDirectory("history") { add<PDFile>("status", true); }
};

struct Solution : testing::Test {
  // The folder stands before root, whose initialiser takes its path; so it also outlives the root.
  TemporaryDirectory folder;
  PDDirectory root{folder.path.string()};
  std::vector<unsigned> pauses;

  Solution() {
    root.build();
    setSleeper([this](unsigned milliseconds) { pauses.push_back(milliseconds); });
  }
  // The sleeper holds a pointer to the fixture and must be taken out before that is gone.
  ~Solution() override { setSleeper({}); }
};

}  // namespace

TEST_F(Solution, FollowsTheTreeOnDisk) {
  GridDirectory& grid = root.add<GridDirectory>(0);
  PDDirectory& geometry = grid.add<PDDirectory>("geometry");
  PDFile& map = geometry.add<PDFile>("serialMap");
  // Parents come first, since a directory needs the one above it on disk; && keeps this order.
  EXPECT_TRUE(grid.build() && geometry.build() && map.build());
  EXPECT_TRUE(fs::is_regular_file(folder.path / "msp_0" / "geometry" / "serialMap"));
  bool isDirectory;
  EXPECT_TRUE(grid.hasEntry("geometry", isDirectory) && isDirectory);
  EXPECT_TRUE(root.hasSubdirectory("msp", 0));
  EXPECT_FALSE(root.hasSubdirectory("msp", 1));

  PDDirectory other((folder.path / "other").string());
  // Ownership passes from one parent to the other as a unique_ptr. The nodes themselves stay where
  // they are in memory, so the references grid and map remain valid and their paths follow the new
  // parent.
  other.addChild(root.takeChild(grid));
  EXPECT_EQ(map.getPath(), folder.path / "other/msp_0/geometry/serialMap");
  EXPECT_EQ(root.addChild(root.takeChild(grid)), nullptr);  // it is not there any more
  // Makes the file object under the old name, so the check after the renaming also covers an
  // object that existed before it.
  map.getFileObject();
  other.setName((folder.path / "renamed").string());
  EXPECT_EQ(map.getFileObject()->getFullPath(), folder.path / "renamed/msp_0/geometry/serialMap");
  EXPECT_EQ(PDNode::makeSolutionPath("/p", 0), "/p/DataSets/BaseSolution/");
  EXPECT_EQ(PDNode::makeSolutionPath("/p", 2), "/p/DataSets/Scenario_2/");
  EXPECT_EQ(PDNode::makeValueName("t", 300), "t_3.00000e+02");
}

TEST_F(Solution, FindsChildrenByClassAndIndex) {
  PDDirectory& history = root.add<PDDirectory>("history");
  GridDirectory &first = root.add<GridDirectory>(3), &second = root.add<GridDirectory>(1);
  root.add<PDFile>("status", true);
  PDNode* const front = root.insertChildFirst(std::make_unique<GridDirectory>(0));
  // The order is that of the tree and not of the indices: 0 was put in front, then come 3 and 1 as
  // they were added.
  EXPECT_EQ(root.children<GridDirectory>(), (std::vector{static_cast<GridDirectory*>(front), &first, &second}));
  EXPECT_EQ(root.find<GridDirectory>(1), &second);
  EXPECT_EQ(root.find<GridDirectory>(2), nullptr);
  EXPECT_EQ(root.next(first), &second);
  EXPECT_EQ(root.previous(first), front);  // past the history
  EXPECT_EQ(root.next(second), nullptr);
  // Has the class and index of a child but is not in the tree; neighbours are looked up for the
  // node itself, so there are none.
  const GridDirectory elsewhere(1);
  EXPECT_EQ(root.previous(elsewhere), nullptr);
  EXPECT_EQ(root.findChild("history"), &history);
  EXPECT_EQ(root.findChild("History"), nullptr);
}

TEST_F(Solution, HasNoFilesWithoutAPlace) {
  PDDirectory nowhere(PDNode::makeSolutionPath("", 0));
  PDFile& status = nowhere.add<PDDirectory>("history").add<PDFile>("status");
  EXPECT_EQ(status.getPath(), "");
  EXPECT_EQ(status.getFileObject(), nullptr);
  EXPECT_FALSE(status.build() || status.reopenForWrite() || status.copyFrom("/etc/hostname"));
  EXPECT_THROW(nowhere.build(), PDECannotCreate);
  EXPECT_FALSE(nowhere.purgeResults());
}

TEST_F(Solution, IsLeftAloneByAReadOnlyNode) {
  writeTextFile(folder.path / "msp" / "status", "solved");
  PDDirectory reader(folder.path.string(), true);
  EXPECT_TRUE(reader.build());
  PDDirectory& grid = reader.add<PDDirectory>("msp");
  PDFile& status = grid.add<PDFile>("status", true);
  PDDirectory& missing = reader.add<PDDirectory>("history");
  EXPECT_TRUE(grid.build() && status.build() && status.openRead());
  // build() gives up at once on a directory that is not there, while create() on a read-only node
  // waits three times for 1000 ms before it does.
  EXPECT_FALSE(missing.build());
  EXPECT_TRUE(pauses.empty());
  EXPECT_FALSE(missing.create());  // somebody else may be making it
  EXPECT_EQ(pauses, (std::vector(3, 1000u)));

  // Reading worked above; the modes that could write are refused, also those that begin with
  // reading.
  for (const FileMode mode : {FileMode::write, FileMode::append, FileMode::readUpdate, FileMode::appendUpdate})
    EXPECT_FALSE(status.open(mode));
  EXPECT_TRUE(reader.add<HistoryDirectory>().findChild("status")->isReadOnly());
  EXPECT_FALSE(grid.copyFrom("/tmp") || grid.purgeResults());
  EXPECT_EQ(grid.getLastError().code, 203u);
  EXPECT_EQ(grid.getLastError().text, "msp");
  fs::create_directory(folder.path / "copy");
  // Copying out changes nothing in the node and is allowed while it is read-only; copying in has
  // to wait for setReadOnly(false). The target directory receives a directory of the node's own
  // name, here copy/msp.
  EXPECT_TRUE(grid.copyToPath(folder.path / "copy"));
  grid.setReadOnly(false);
  EXPECT_TRUE(grid.copyFrom(folder.path / "copy"));
  EXPECT_EQ(grid.getLastError().code, 0u);
  EXPECT_EQ(readTextFile(folder.path / "copy" / "msp" / "status"), "solved");
}

TEST_F(Solution, IsReplacedWholeOrNotAtAll) {
  GridDirectory& grid = root.add<GridDirectory>(0);
  grid.build();
  writeTextFile(folder.path / "msp_0" / "old", "old");
  // The two lock files differ in their text, so it can be seen below which of them is left after
  // the import.
  writeTextFile(folder.path / "msp_0" / "access.lck", "A");
  writeTextFile(folder.path / "import" / "msp_0" / "new", "new");
  writeTextFile(folder.path / "import" / "msp_0" / "access.lck", "other");

  EXPECT_THROW(grid.copyFromPath(folder.path / "missing"), PDECannotCopy);
  const fs::path before = fs::current_path();
  fs::current_path(folder.path / "msp_0");  // the current directory is never replaced
  // Without write permission on the parent, msp_0 can be neither renamed nor removed. This needs a
  // user who is bound by permissions, which the superuser is not.
  fs::permissions(folder.path, fs::perms::owner_write, fs::perm_options::remove);
  EXPECT_THROW(grid.copyFrom(folder.path / "import"), PDECannotDelete);
  fs::permissions(folder.path, fs::perms::owner_write, fs::perm_options::add);
  fs::current_path(before);
  EXPECT_EQ(readTextFile(folder.path / "msp_0" / "old"), "old");
  // The second argument makes it a move: the source is gone afterwards.
  EXPECT_TRUE(grid.copyFrom(folder.path / "import", true));
  EXPECT_FALSE(fs::exists(folder.path / "msp_0" / "old"));
  EXPECT_FALSE(fs::exists(folder.path / "import" / "msp_0"));
  EXPECT_EQ(readTextFile(folder.path / "msp_0" / "access.lck"), "A");  // whoever holds it keeps it

  fs::create_directory(folder.path / "msp_0" / "geometry");
  // Purging takes the plain file but spares the lock file and the subdirectory.
  EXPECT_TRUE(grid.purgeResults());
  EXPECT_FALSE(fs::exists(folder.path / "msp_0" / "new"));
  EXPECT_TRUE(fs::exists(folder.path / "msp_0" / "access.lck"));
  EXPECT_TRUE(fs::exists(folder.path / "msp_0" / "geometry"));

  writeTextFile(folder.path / "msp_0" / "geometry" / "serialMap", "map");
  // The removal is stopped in two places: at msp_0 itself by its parent, and deep inside by the
  // geometry directory. Either way the lock file and the serial map have to be there afterwards,
  // so nothing may be deleted before it is known that the rest can go.
  for (const fs::path& kept : {folder.path, folder.path / "msp_0" / "geometry"}) {
    fs::permissions(kept, fs::perms::owner_write, fs::perm_options::remove);
    EXPECT_FALSE(grid.clearAll());
    fs::permissions(kept, fs::perms::owner_write, fs::perm_options::add);
    EXPECT_EQ(grid.getLastError().code, 104u);
    EXPECT_EQ(grid.getLastError().text, "msp_0");
    EXPECT_TRUE(fs::exists(folder.path / "msp_0" / "access.lck"));
    EXPECT_TRUE(fs::exists(folder.path / "msp_0" / "geometry" / "serialMap"));
  }
  EXPECT_TRUE(grid.clearAll());
  EXPECT_EQ(grid.getLastError().code, 0u);
  EXPECT_FALSE(grid.exists());
}

TEST_F(Solution, IsSharedByALock) {
  PDLockFile& file = root.add<PDLockFile>();
  file.prepare();
  // Preparing twice must not add a second letter.
  file.prepare();
  EXPECT_EQ(readTextFile(folder.path / "access.lck"), "A");
  PDDirectory other(folder.path.string());
  PDLockFile& solver = other.add<PDLockFile>();
  EXPECT_FALSE(solver.isLocked(0));
  {
    const PDLock outer(file);
    ASSERT_TRUE(outer);
    { const PDLock inner(file); }
    EXPECT_FALSE(file.isLocked(0));  // by another
    EXPECT_TRUE(solver.isLocked(0));
    EXPECT_EQ(pauses, std::vector{1000u});
    EXPECT_EQ(solver.lock(1), nullptr);
    // Purging while the lock is held has to spare its file, or others would no longer see the
    // lock.
    EXPECT_TRUE(file.purgeResults() && root.purgeResults());
    EXPECT_TRUE(solver.isLocked(0));
  }
  EXPECT_FALSE(solver.isLocked(0));
  EXPECT_TRUE(PDLock(solver));

  PDDirectory missing((folder.path / "missing").string());
  // A lock file that cannot be opened counts as locked, so a caller holds back instead of going
  // ahead without a lock.
  EXPECT_TRUE(missing.add<PDLockFile>().isLocked(10));
  EXPECT_EQ(missing.add<PDLockFile>().lock(), nullptr);
}

TEST_F(Solution, IsLockedAndPurgedOnAFullDisk) {
  writeTextFile(folder.path / "results", "much");
  writeTextFile(folder.path / ".results.unfinished-1", "left by a killed process");
  // Optional, so that the disk can be given its room back before the final checks.
  auto disk = std::make_optional<FullDisk>();
  PDLockFile& file = root.add<PDLockFile>();
  file.prepare();
  PDDirectory other(folder.path.string());
  PDLockFile& solver = other.add<PDLockFile>();
  // The second round shows that the lock can be taken again after its release, and that a purge
  // with nothing left to delete succeeds.
  for (int i = 0; i < 2; ++i) {
    const PDLock lock(file);
    EXPECT_TRUE(lock && solver.isLocked(0));
    EXPECT_TRUE(root.purgeResults());
  }
  EXPECT_FALSE(solver.isLocked(0));
  disk.reset();
  // One entry is left, the lock file; the unfinished file of the killed process went with the
  // results. It is empty, since its letter found no room, and yet it could be locked.
  EXPECT_EQ(std::distance(fs::directory_iterator(folder.path), {}), 1);
  EXPECT_EQ(readTextFile(folder.path / "access.lck"), "");
}

TEST_F(Solution, IsNotLockedByAFileThatIsGone) {
  PDLockFile& file = root.add<PDLockFile>();
  PDDirectory other(folder.path.string());
  PDLockFile& solver = other.add<PDLockFile>();
  file.prepare();
  OSFile* const held = solver.lock();
  ASSERT_TRUE(held);
  setSleeper([&](unsigned) {  // while this one waits, the lock file is made anew
    fs::remove(folder.path / "access.lck");
    solver.unlock(held);
  });
  const PDLock lock(file);
  ASSERT_TRUE(lock);
  // The solver looks at the file that now has the name. It would find that one free if the waiting
  // side had been content with a lock on the deleted file.
  EXPECT_TRUE(solver.isLocked(0));
}
