/*
 * Drives one file class through its paths, its saving, reading and seeking, its creation and
 * removal, and its locks, on real files in a temporary folder. A save becomes visible at close, so
 * the tests look at the folder before and after that call. For locks, a second process or a second
 * object on the same file plays the rival, and a replaced sleeper records the pauses so that
 * nobody really waits.
 */
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <numeric>
#include <tuple>
#include <vector>

#include "files/OSFile.h"
#include "files/Wait.h"
#include "support/DecimalComma.h"
#include "support/OtherProcess.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace fs = std::filesystem;

namespace {

struct OSFileTest : testing::Test {
  std::string at(const char* name) const { return folder.path / name; }
  std::size_t countEntries() const { return std::distance(fs::directory_iterator(folder.path), {}); }

  TemporaryDirectory folder;
};

}  // namespace

TEST_F(OSFileTest, PathsAreSplitAndComposed) {
  const OSFile windows("D:\\a\\b.txt"), plain("data.txt"), root("/x.txt");
  EXPECT_EQ(windows.getDirectory(), "D:/a");
  EXPECT_EQ(windows.getName(), "b.txt");
  EXPECT_EQ(plain.getFullPath(), fs::current_path() / "data.txt");
  EXPECT_EQ(root.getFullPath(), "/x.txt");
  OSFile moved("/old/r.dat");
  moved.setDirectory("/out/");
  EXPECT_EQ(moved.getFullPath(), "/out/r.dat");
  // An empty directory leaves a bare relative name, unlike a name given without a directory, which
  // is completed with the current path.
  moved.setDirectory("");
  EXPECT_EQ(moved.getFullPath(), "r.dat");
}

TEST_F(OSFileTest, TextsThatAreNoPathNameNothing) {
  writeTextFile(at("a"), "kept");
  // An empty text, one with a zero byte inside and a name that is too long. The second would name
  // the existing file "a" if it were cut at the zero byte, hence the look at "a" afterwards.
  for (const std::string& path : {std::string(), at("a") + '\0' + "b", at(std::string(5000, 'x').c_str())}) {
    OSFile file(path);
    // Joined by ||, the calls run one after the other as long as each returns false, so a single
    // success fails the test.
    EXPECT_FALSE(file.exists() || file.open(FileMode::write) || file.create() || file.makeDirectory() ||
                 file.remove() || file.removeTree() || OSFile(at("a")).copyTo(path) || OSFile(at("a")).moveTo(path));
  }
  EXPECT_EQ(readTextFile(at("a")), "kept");
}

TEST_F(OSFileTest, SavingReplacesTheOldFileAtClose) {
  writeTextFile(at("a"), "old");
  fs::permissions(at("a"), fs::perms(0640));
  struct stat before, after;
  // Only a privileged process may give a file away, so the result is ignored. The stat for
  // comparison comes after it and holds in both cases.
  [[maybe_unused]] const int onlyForRoot = chown(at("a").c_str(), 12, 34);
  ASSERT_EQ(stat(at("a").c_str(), &before), 0);
  fs::create_symlink("a", at("link"));
  // The writer comes through the link: the file behind it has to be replaced, and the link has to
  // stay a link.
  OSFile reader(at("a")), writer(at("link"));
  ASSERT_TRUE(reader.open(FileMode::read, true));
  ASSERT_TRUE(writer.open(FileMode::write));
  EXPECT_TRUE(writer.putString("new"));
  EXPECT_EQ(readTextFile(at("a")), "old");
  EXPECT_TRUE(writer.close());
  EXPECT_FALSE(writer.close());

  std::string line;
  // The reader opened the file before the replacement and goes on with the old content, though the
  // path already leads to the new one.
  EXPECT_TRUE(reader.readLine(line));
  EXPECT_EQ(line, "old");
  EXPECT_EQ(readTextFile(at("a")), "new");
  ASSERT_EQ(stat(at("a").c_str(), &after), 0);
  EXPECT_EQ(std::tie(after.st_mode, after.st_uid, after.st_gid),
            std::tie(before.st_mode, before.st_uid, before.st_gid));
  EXPECT_TRUE(fs::is_symlink(at("link")));
  // "a" and "link"; nothing that was needed for the save is left over.
  EXPECT_EQ(countEntries(), 2u);
}

TEST_F(OSFileTest, UnfinishedSavesLeaveTheOldFile) {
  writeTextFile(at("a"), "old");
  {
    OSFile dropped(at("a"));
    ASSERT_TRUE(dropped.open(FileMode::write));
    // Without close() the object goes out of scope here, and the half text must not replace "old".
    dropped.putString("half");
  }
  OSFile mistaken(at("a"));
  ASSERT_TRUE(mistaken.open(FileMode::write, true));
  // The stream was opened as text, so binary data is refused. That error lasts until close(),
  // which then keeps the old file.
  EXPECT_FALSE(mistaken.write("binary", 6));
  EXPECT_FALSE(mistaken.close());
  EXPECT_EQ(countEntries(), 1u);

  OtherProcess killed([&] {
    OSFile file(at("a"));
    return file.open(FileMode::write) && file.putString("half");
  });
  EXPECT_TRUE(killed.succeeded);
  EXPECT_EQ(readTextFile(at("a")), "old");
}

TEST_F(OSFileTest, ProtectedFilesAndFoldersAreNotWritten) {
  writeTextFile(at("folder/a"), "old");
  OSFile file(at("folder/a"));
  EXPECT_TRUE(file.setReadOnly(true));
  for (int mode = 1; mode <= 5; ++mode) EXPECT_FALSE(file.open(FileMode(mode))) << mode;
  EXPECT_TRUE(file.setReadOnly(false));
  fs::permissions(at("folder"), fs::perms(0555));
  // The file itself may be written again, but saving fails because the folder is protected.
  EXPECT_FALSE(file.open(FileMode::write));
  EXPECT_EQ(readTextFile(at("folder/a")), "old");
  fs::permissions(at("folder"), fs::perms(0755));
  EXPECT_FALSE(OSFile(at("folder")).open(FileMode::read));
  // Permissions are restored by now, so the refusal is due to the mode, which is beyond the five
  // tried above.
  EXPECT_FALSE(file.open(FileMode(6)));
}

// A device cannot be replaced by a new file, so the text goes straight to it. /dev/full refuses
// every write for lack of space, and clearError() must not make close() report success.
TEST_F(OSFileTest, DevicesAreWrittenDirectly) {
  OSFile null("/dev/null"), full("/dev/full");
  ASSERT_TRUE(null.open(FileMode::write) && full.open(FileMode::write));
  EXPECT_TRUE(null.putString("x") && null.close());
  EXPECT_FALSE(full.putString("x"));
  full.clearError();
  EXPECT_FALSE(full.close());
  EXPECT_EQ(null.getType(), FileType::characterDevice);
}

TEST_F(OSFileTest, LinesAreTheSameWithBothLineEnds) {
  for (const char* text : {"abc\n\nx\ryz", "abc\r\n\r\nx\ryz"}) {
    writeTextFile(at("a"), text);
    OSFile file(at("a"));
    ASSERT_TRUE(file.open(FileMode::read, true));
    std::vector<std::string> lines;
    for (std::string line; file.readLine(line);) lines.push_back(line);
    // An empty line comes as "\n", and a carriage return within a line is kept.
    EXPECT_EQ(lines, (std::vector<std::string>{"abc", "\n", "x\ryz"}));
    EXPECT_TRUE(file.isEndOfFile());
    EXPECT_TRUE(file.rewind());
    std::string start;
    // The length counts the end of the string too, so 3 brings two characters. A string also ends
    // after a line end, which is why 10 brings just "c\n".
    EXPECT_TRUE(file.readString(start, 3));
    EXPECT_EQ(start, "ab");
    EXPECT_TRUE(file.readString(start, 10));
    EXPECT_EQ(start, "c\n");
    EXPECT_EQ(file.getChar(), '\n');
  }
}

TEST_F(OSFileTest, LinesAreReadAfterAWriteThatWasRefused) {
  writeTextFile(at("a"), "abc");
  OSFile file(at("a"));
  ASSERT_TRUE(file.open(FileMode::read));
  EXPECT_FALSE(file.putString("x"));
  std::string line;
  EXPECT_TRUE(file.readLine(line));
  // The refused write does not hinder reading, but close() still reports it.
  EXPECT_FALSE(file.close());
}

TEST_F(OSFileTest, LongLinesComeInPieces) {
  writeTextFile(at("a"), std::string(5000, 'x') + "\nnext" + '\0' + "cut\nz");
  OSFile file(at("a"));
  ASSERT_TRUE(file.open(FileMode::read));
  std::string line;
  // The line of 5000 comes as 4000 and 1000. The next is cut at its zero byte to "next", with the
  // rest of it skipped, so that "z" follows.
  for (const std::size_t length : {4000, 1000, 4, 1}) {
    EXPECT_TRUE(file.readLine(line));
    EXPECT_EQ(line.size(), length);
  }
  file.rewind();
  EXPECT_TRUE(file.readLine(line, 10000));
  EXPECT_EQ(line.size(), 5000u);
}

TEST_F(OSFileTest, BinaryFormSeeksBeyondFourGigabytes) {
  OSFile file(at("a"));
  const std::int64_t far = std::int64_t{5} << 30;
  ASSERT_TRUE(file.open(FileMode::appendUpdate));
  // truncate() makes the file longer here, up to 5 GiB, and the appended eight bytes follow from
  // there. An offset of 32 bits could not hold this position.
  EXPECT_TRUE(file.truncate(far) && file.write("wordmore", 8) && file.seek(far));
  char word[5] = {};
  EXPECT_TRUE(file.readWord(word));
  EXPECT_STREQ(word, "word");
  EXPECT_EQ(file.tell(), far + 4);
  EXPECT_EQ(file.getSize(), far + 8);
  EXPECT_FALSE(file.seek(-1));
  // The failed seek has left the position alone: of the five bytes asked for, only the four of
  // "more" remain.
  EXPECT_EQ(file.read(word, 5), 4u);
}

TEST_F(OSFileTest, StampTellsChangeAndReplacement) {
  writeTextFile(at("a"), "1");
  OSFile file(at("a"));
  const FileStamp before = file.getStamp();
  EXPECT_EQ(file.getStamp(), before);
  // Old and new text are one byte long, so the size alone could not tell the replacement.
  ASSERT_TRUE(file.open(FileMode::write) && file.putString("2") && file.close());
  EXPECT_FALSE(file.getStamp() == before);
  EXPECT_EQ(OSFile(at("missing")).getStamp(), FileStamp());
}

TEST_F(OSFileTest, CreateRemoveAndMakeDirectoryNeverTouchWhatStandsThere) {
  OSFile file(at("a")), directory(at("d/"));
  EXPECT_TRUE(file.create());
  writeTextFile(at("a"), "x");
  EXPECT_FALSE(file.create() || file.makeDirectory());
  EXPECT_TRUE(directory.makeDirectory());
  EXPECT_FALSE(directory.makeDirectory() || directory.remove() || directory.create());
  EXPECT_TRUE(directory.isDirectory() && directory.isExecutable());
  ASSERT_TRUE(file.open(FileMode::read));
  EXPECT_TRUE(file.remove());
  EXPECT_FALSE(file.isOpen() || file.exists() || file.remove());
  ASSERT_TRUE(file.open(FileMode::write));
  // Removing while a save is open also has to drop the unfinished save. Only the directory "d" is
  // then left to count.
  EXPECT_TRUE(file.remove());
  EXPECT_EQ(countEntries(), 1u);
}

TEST_F(OSFileTest, LocksEndWithTheirHolder) {
  std::vector<unsigned> pauses;
  setSleeper([&](unsigned pause) { pauses.push_back(pause); });
  writeTextFile(at("a"), "A");
  OSFile file(at("a"));
  ASSERT_TRUE(file.open(FileMode::append) && file.rewind());
  {
    const OtherProcess holder([&] {
      // Being static, the object outlives this function, and its lock stays as long as the process
      // does.
      static OSFile theirs(at("a"));
      const bool locked = theirs.open(FileMode::append) && theirs.rewind() && theirs.lock(1);
      // With ordinary POSIX record locks, closing any descriptor of the file would give up the
      // lock of the whole process. Opening and closing it once more must not do that.
      OSFile passing(at("a"));
      return locked && passing.open(FileMode::read) && passing.close();
    });
    ASSERT_TRUE(holder.succeeded);
    EXPECT_FALSE(file.tryLock(1));
    EXPECT_TRUE(file.isLocked(1, 1));
    EXPECT_EQ(pauses, (std::vector<unsigned>{1000, 1100}));
    pauses.clear();
    EXPECT_FALSE(file.lock(1));
    EXPECT_EQ(pauses.size(), 31u);
    // Each pause is a tenth longer than the one before, rounded down: 1000, 1100, 1210 and so on
    // up to 17409. The 31 of them add up to 181607.
    EXPECT_EQ(std::accumulate(pauses.begin(), pauses.end(), 0u), 181607u);
  }
  EXPECT_FALSE(file.isLocked(1, 10));
  EXPECT_TRUE(file.lock(1));
}

// As one that ends like any program, and closes what its parent works on.
TEST_F(OSFileTest, LocksAreNotGivenUpByAForkedProcess) {
  OSFile mine(at("a")), other(at("a"));
  ASSERT_TRUE(mine.open(FileMode::append) && mine.tryLock(1) && other.open(FileMode::append));
  {
    const OtherProcess process([&] {
      // The forked process shares the open file with its parent, so it gets the lock as well.
      // Neither its unlock() nor its close() may take the lock from the parent.
      const bool isShared = mine.tryLock(1);  // the same stream
      mine.unlock();
      return isShared && mine.close();
    });
    EXPECT_TRUE(process.succeeded);
    EXPECT_FALSE(other.tryLock(1));
    mine.unlock();  // also while the other process is there
    EXPECT_TRUE(other.tryLock(1));
  }
}

TEST_F(OSFileTest, LocksHoldBetweenObjectsOfOneProcess) {
  setSleeper([](unsigned) {});
  writeTextFile(at("a"), "A");
  OSFile holder(at("a")), other(at("a"));
  ASSERT_TRUE(holder.open(FileMode::append) && holder.rewind() && other.open(FileMode::append) && other.rewind());
  EXPECT_TRUE(holder.lock(1));
  // An object does not count its own lock as one that stands in its way, but another object in the
  // same process does.
  EXPECT_FALSE(holder.isLocked(1, 0));
  EXPECT_TRUE(other.isLocked(1, 0));
  EXPECT_TRUE(holder.isStillInPlace());
  // The write moves the position away from where the lock was taken; unlock() must still release
  // the right place.
  holder.putString("moves the position");
  holder.unlock();
  EXPECT_TRUE(other.tryLock(1));
  fs::remove(at("a"));
  EXPECT_FALSE(holder.isStillInPlace());
}

TEST_F(OSFileTest, NobodyCanTellWithoutAStreamForLocks) {
  setSleeper([](unsigned) { FAIL() << "waits in vain"; });
  writeTextFile(at("a"), "A");
  OSFile file(at("a"));
  // Without a usable stream the answer is the cautious one: locked. Asking for a lock fails at
  // once, since a pause would run into the FAIL above.
  EXPECT_TRUE(file.isLocked(1, 10));
  ASSERT_TRUE(file.open(FileMode::read));
  EXPECT_FALSE(file.lock(1));
  file.close();
  ASSERT_TRUE(file.open(FileMode::append, true));
  EXPECT_FALSE(file.lock(1));
  EXPECT_TRUE(file.isLocked(1, 10));
}

TEST_F(OSFileTest, NumbersHaveAPointWhateverTheLocale) {
  const DecimalComma locale;
  OSFile file(at("a"));
  ASSERT_TRUE(file.open(FileMode::write, true));
  // The second "%s" is an argument and must come out as it is, not be read as a format.
  EXPECT_TRUE(file.printfNoFlush("%g;", 0.5) && file.printf("%s %d\n", "%s", 7) && file.close());
  EXPECT_EQ(readTextFile(at("a")), "0.5;%s 7\n");
}

TEST_F(OSFileTest, RedirectedStreamsDropWhatIsWritten) {
  FILE* const stream = fopen(at("a").c_str(), "w");
  redirectToNullDevice(stream);
  redirectToNullDevice(nullptr);
  EXPECT_GE(fputs("dropped", stream), 0);
  EXPECT_EQ(fclose(stream), 0);
  EXPECT_EQ(readTextFile(at("a")), "");
}
