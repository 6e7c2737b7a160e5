/*
 * Checks how paths are joined and split, where the file of an object goes, and what a directory
 * search lists. Files are made in temporary folders, and the central directory is chosen through
 * an environment variable that is set anew for each case. Joining has to undo splitting, so the
 * two are tested against each other.
 */
#include <gtest/gtest.h>

#include "files/DirectorySearch.h"
#include "files/Paths.h"
#include "support/EnvironmentVariable.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

TEST(Paths, JoinAndSplit) {
  const struct {
    const char *directory, *name, *path, *directoryPath;
  } cases[] = {{"", "f", "f", "/f/"},
               {"/dir", "f", "/dir/f", "/dir/f/"},
               {"/dir/", "f", "/dir/f", "/dir/f/"},
               {"/dir", "", "/dir/", "/dir/"},
               {"/dir/", "", "/dir/", "/dir/"},
               {"", "/f", "/f", "/f/"},
               {"/dir/", "/f", "/dir/f", "/dir/f/"},
               {"", "", "", ""}};
  for (const auto& c : cases) {
    EXPECT_EQ(joinPath(c.directory, c.name), c.path);
    EXPECT_EQ(joinDirectoryPath(c.directory, c.name), c.directoryPath);
  }
  // In "/x.txt" and "/dir/" the slash must survive the round trip, although a directory is
  // returned without its last slash, as "D:/a" below.
  for (const char* path : {"/a/b.txt", "b.txt", "/x.txt", "a/b", "/dir/"}) {
    const PathParts parts = splitPath(path);
    EXPECT_EQ(joinPath(parts.directory, parts.name), path);
  }
  EXPECT_EQ(splitPath("D:/a/b.txt").directory, "D:/a");
  EXPECT_EQ(splitPath("b.txt").directory, "");
}

TEST(Paths, FilesOfObjectsStandInTheCentralDirectory) {
  const TemporaryDirectory folder;
  const EntityRecord fan{{{1, 2, 3, 0xab}}, "Fan 1-b"};
  // Blank and hyphen become underscores, and each of the four numbers is written as eight
  // hexadecimal digits, so 0xab ends the name as 000000ab.
  const std::string file = "Fan_1_b.000000010000000200000003000000ab";
  for (const std::string& value : {folder.path.string(), folder.path.string() + "/"}) {
    const EnvironmentVariable central("ZYNCENTRALDIR", value);
    EXPECT_EQ(getCentralDirectory(), folder.path.string() + "/");
    EXPECT_EQ(makeCentralFilePath(fan), folder.path / file);
  }
  const EnvironmentVariable belowRoot("ZYNCENTRALDIR", "/tmp");
  EXPECT_EQ(makeCentralFilePath(fan), "/tmp/" + file);
  // An empty value and a directory that does not exist both give no path at all, rather than one
  // relative to the current directory.
  for (const char* value : {"", "/missing"}) {
    const EnvironmentVariable central("ZYNCENTRALDIR", value);
    EXPECT_EQ(makeCentralFilePath(fan), std::nullopt);
  }
}

TEST(DirectorySearch, ListsSortedNamesThatMayBeRemoved) {
  const TemporaryDirectory folder;
  // The entries "." and ".." are listed below, but do not count here.
  EXPECT_TRUE(DirectorySearch(folder.path).isEmpty());
  for (const char* name : {"b", "a.txt", ".hidden", "c.txt", "d[1]"}) writeTextFile(folder.path / name, "");
  const auto listed = [](DirectorySearch search) {
    std::string names;
    for (auto name = search.first(); name; name = search.next()) names += *name + " ";
    return names;
  };
  EXPECT_EQ(listed(DirectorySearch(folder.path)), ". .. .hidden a.txt b c.txt d[1] ");
  EXPECT_EQ(listed(DirectorySearch(folder.path, "?.txt")), "a.txt c.txt ");
  // Brackets stand for themselves. As a shell pattern, d[1]* would match d1 and not this name.
  EXPECT_EQ(listed(DirectorySearch(folder.path, "d[1]*")), "d[1] ");
  EXPECT_FALSE(DirectorySearch(folder.path).isEmpty());
  EXPECT_EQ(listed(DirectorySearch(folder.path / "missing")), "");
  EXPECT_TRUE(DirectorySearch(folder.path / "missing").isEmpty());
}
