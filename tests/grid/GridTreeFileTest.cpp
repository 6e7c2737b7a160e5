/*
 * Grid trees go to a scratch file and come back, which holds writer and reader to one text format.
 * GridTreeFile is checked for which grid lies in which and for how far a cut or odd file is read,
 * and CellConnectivityReader for the cells around a local grid. Some tests write a PRJGrid tree,
 * others put the text together by hand. A reader is first moved to a grid with nextGrid; nextCell
 * then hands out cells until it returns false.
 */
#include <gtest/gtest.h>

#include "grid/CellConnectivity.h"
#include "grid/GridTreeFile.h"
#include "grid/PRJGrid.h"
#include "support/EvenLines.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace {

const ZYNSerial board(4, 3, 2, 1);

PRJGrid& add(PRJGrid& parent, int gridId, PRJKeyPointList lines) {
  PRJGrid& grid = parent.addSubgrid(std::make_unique<PRJGrid>(std::move(lines)));
  grid.gridId = gridId;
  return grid;
}

struct GridFiles : testing::Test {
  // Declared before path, because members are initialised in order and path is built from the
  // folder.
  TemporaryDirectory folder;
  const std::string path = folder.path / "connectivity";

  std::vector<int> readIds() const {
    std::vector<int> ids;
    for (const GridTreeRecord& record : GridTreeFile::read(path).records) ids.push_back(record.id);
    return ids;
  }
};

}  // namespace

TEST_F(GridFiles, SayWhichGridLiesInWhich) {
  PRJGrid root(evenLines(0, 10, 10));
  PRJGrid& first = add(root, 1, evenLines(2, 6, 8, true));
  add(first, 2, evenLines(3, 4, 4, true));
  add(root, 3, evenLines(7, 8, 2));
  first.sourceSerial = board;
  ASSERT_TRUE(GridTreeFile::write(path, root));
  // Grid 2 lies in grid 1 and comes before grid 3, the root's second child, so the records are
  // written depth first.
  EXPECT_EQ(readIds(), (std::vector{0, 1, 2, 3}));
  const GridTreeFile tree = GridTreeFile::read(path);
  EXPECT_TRUE(tree.isWhole);
  EXPECT_EQ(tree.find(1)->source, board);
  EXPECT_EQ(tree.find(2)->parent, 1);
  EXPECT_TRUE(tree.find(2)->flags[5]);
  EXPECT_FALSE(tree.find(3)->flags[5]);
  const std::string text = readTextFile(path);
  EXPECT_NE(text.find("\n\n# grid id and parent\n1 0\n" + board.makeString() +
                      "\n# boundary flags\n1 1 1 1 1 1 \n-1\n# end of grid\n"),
            text.npos);
  EXPECT_TRUE(text.ends_with("# end of grid\n# end of file\n"));

  ASSERT_TRUE(GridTreeFile::writeEmpty(path));
  EXPECT_EQ(readIds(), std::vector{0});
}

TEST_F(GridFiles, AreReadAsFarAsTheyGo) {
  const auto record = [](const std::string& ids, const std::string& flags = "0 0 0 0 0 0") {
    return "# grid id and parent\n" + ids + "\n" + ZYNSerial().makeString() + "\n# boundary flags\n" + flags + "\n";
  };
  const std::string end = "# end of file\n";
  // A record with too few flags ends the reading, so the good record 2 behind it is lost as well.
  // To count as whole, a file needs its end line and a grid 0; an id given twice is listed once.
  const struct {
    std::string text;
    std::vector<int> ids;
    bool isWhole;
  } cases[] = {{record("0 0") + record("1 1") + record("1 0") + end, {0, 1}, true},
               {record("0 0") + record("1 0"), {0, 1}, false},
               {record("0 0") + record("1 0", "0 0") + record("2 0") + end, {0}, false},
               {record("0 0") + record("one") + end, {0}, false},
               {record("1 0") + end, {1}, false},
               {end, {}, false},
               {"", {}, false}};
  for (const auto& file : cases) {
    writeTextFile(path, file.text);
    EXPECT_EQ(readIds(), file.ids);
    EXPECT_EQ(GridTreeFile::read(path).isWhole, file.isWhole) << file.text;
  }
  writeTextFile(path, record("0 0") + "# Single Grid\n1\n" + end);
  EXPECT_TRUE(GridTreeFile::read(path).isSingleGrid);
}

TEST_F(GridFiles, NameTheCellsAroundALocalGrid) {
  PRJGrid root(evenLines(0, 4, 4));
  add(root, 5, evenLines(1, 3, 4, true));
  add(root, 6, evenLines(3, 9, 6, true));  // reaches out of the domain
  ASSERT_TRUE(writeCellConnectivity(root, folder.path.string()));
  CellConnectivityReader reader(folder.path / "connectivity_space0");
  EXPECT_EQ(reader.nextGrid()->id, 0);
  int direction = -1, sense = -1, count = 0;
  CellConnectivityRecord cell;
  // The local grid's cells are 0.5 wide and two border cells precede the inner ones, so its inner
  // cells are 3 to 6. Cell 2 of the root, from 1 to 2, thus meets local cells 3 and 4.
  ASSERT_TRUE(reader.nextCell(direction, sense, cell));
  EXPECT_EQ(std::pair(direction, sense), std::pair(0, 0));
  // Beyond the high x face: the grid's fourth cell, beside the last inner one of the local grid.
  EXPECT_EQ(cell, (CellConnectivityRecord{4, 2, 2, 5, 0, 1, 6, 6, 3, 4, 3, 4}));
  // Grid 5 has six faces of two by two root cells, which makes 24, and grid 6 adds none. The count
  // starts at 1 for the cell read above.
  for (count = 1; reader.nextCell(direction, sense, cell); ++count) continue;
  EXPECT_EQ(count, 6 * 4);
  EXPECT_EQ(cell, (CellConnectivityRecord{3, 3, 1, 5, 2, 0, 5, 6, 5, 6, 3, 3}));
  EXPECT_FALSE(writeCellConnectivity(root, (folder.path / "missing").string()));
}

TEST_F(GridFiles, HoldCellsOfTheLaterVersion) {
  const std::string row = "cell\n1 2 3   7 4 5   1 2 3 4 5 6\n";
  const std::string start = "# EMBEDDED GRID CONNECTIVITY 1.1\n# grid id and parent\n0 0\n" + ZYNSerial().makeString() +
                            "\n# boundary flags\n0 0 0 0 0 0\n";
  // The first row stands before any sense line and the last one behind the closing -1, which
  // leaves one row of three.
  writeTextFile(path, start + row + "# cells : sense = 1\n" + row + "-1\n" + row);
  int direction = 9, sense = 9;
  CellConnectivityRecord cell;
  CellConnectivityReader reader(path);
  reader.nextGrid();
  EXPECT_TRUE(reader.nextCell(direction, sense, cell));  // past the row without a sense
  EXPECT_EQ(cell, (CellConnectivityRecord{1, 2, 3, 4, 2, 0, 1, 2, 3, 4, 5, 6}));
  EXPECT_FALSE(reader.nextCell(direction, sense, cell));
  // No line of the text names a direction, so the caller's 9 is left as it was.
  EXPECT_EQ(std::pair(direction, sense), std::pair(9, 1));

  CellConnectivityReader locked(path, true);
  locked.nextGrid();
  EXPECT_TRUE(locked.nextCell(direction, sense, cell));
  EXPECT_EQ(cell, (CellConnectivityRecord{1, 2, 3, 7, 4, 5, 1, 2, 3, 4, 5, 6}));
}
