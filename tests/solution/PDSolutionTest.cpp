/*
 * Takes whole solutions through their life on disk: grid trees, fields, geometry, time steps and
 * history are written, mapped, locked, imported and copied. The fixture opens one solution, base,
 * and tests open further ones on the same path as another program or the solver, which shows what
 * has reached the disk and not just memory. Scenarios are opened on a basis, whose grids and start
 * fields they read. A grid tree is written before any field, since it makes the directories and
 * sets their numbers of cells. Waits are noted in a list instead of slept.
 */
#include <gtest/gtest.h>

#include "files/Wait.h"
#include "grid/GridTreeFile.h"
#include "grid/PRJGrid.h"
#include "solution/PDSolution.h"
#include "solution/ResultMapping.h"
#include "solution/SolutionGrids.h"
#include "support/EvenLines.h"
#include "support/FullDisk.h"
#include "support/ResultBytes.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace fs = std::filesystem;

namespace {

// Two parts that are told apart by their serials. makeTree() puts the board from 2 to 4 metres and
// any other serial from 5 to 7.
const ZYNSerial board(4, 3, 2, 1), rack(40, 30, 20, 10);
constexpr std::uint32_t pressure = 1, xVelocity = 2, yVelocity = 3, zVelocity = 4, temperature = 7, speed = 19;

// No field gives an empty vector, which compares unequal to expected values; front() and back() on
// the result need a field that was read.
std::vector<float> valuesOf(const std::optional<PSDField>& field) {
  return field ? std::vector(field->data(), field->data() + field->size()) : std::vector<float>();
}

// A room from 0 to 8 metres, and a finer grid of the board in it.
struct Solutions : testing::Test {
  // The order matters: path and base are initialised from folder, so it stands first. On
  // destruction the solution goes before the directory that it lies in.
  TemporaryDirectory folder;
  const fs::path path = folder.path / "BaseSolution";
  std::unique_ptr<PDSolution> base = open();
  std::vector<unsigned> pauses;

  Solutions() {
    setSleeper([this](unsigned milliseconds) { pauses.push_back(milliseconds); });
  }
  ~Solutions() override { setSleeper({}); }

  std::unique_ptr<PDSolution> open(bool readOnly = false) const { return open("BaseSolution", readOnly); }
  // Gives a solution with memory of its own, so what it knows comes from the disk or from its
  // basis. The basis is a plain pointer and stays with the caller, who keeps it alive.
  std::unique_ptr<PDSolution> open(const char* name, bool readOnly = false, PDSolution* basis = nullptr) const {
    auto solution = std::make_unique<PDSolution>((folder.path / name).string(), readOnly, basis);
    solution->build();
    return solution;
  }
  // The local grids get four cells more per axis than asked for, two at either end beyond their
  // faces. With cells = 2 the root has 2 and a local grid 6; with cells = 8 they have 8 and 12.
  static std::unique_ptr<PRJGrid> makeTree(int cells, std::initializer_list<ZYNSerial> localGrids) {
    auto root = std::make_unique<PRJGrid>(evenLines(0, 8, cells));
    for (const ZYNSerial& source : localGrids) {
      const float low = source == board ? 2 : 5;
      PRJGrid& grid = root->addSubgrid(std::make_unique<PRJGrid>(evenLines(low, low + 2, cells, true)));
      // The new grid is already counted, together with the root, so the first local grid gets 1
      // and the root keeps 0.
      grid.gridId = root->countGrids() - 1;
      grid.sourceSerial = source;
    }
    if (localGrids.size() > 0) root->makeSubstitute();
    return root;
  }
  // Each cell has the x of its centre.
  static void writePlaces(PDSolution& solution) {
    for (PDMsp* const directory : solution.getMsps()) {
      const PRJGrid& grid = *directory->getGrid();
      PSDField field(directory->getNX(), directory->getNY(), directory->getNZ());
      for (std::size_t i = 0; i < field.size(); ++i) {
        // The x index runs fastest, so the remainder is the column; the grid counts its cells from
        // 1. Two cells from 0 to 8 give 2 and 6 in turn.
        field.data()[i] = grid.getCellCentre(static_cast<int>(i % directory->getNX()) + 1, 1);
      }
      // A failure leaves this function but not the test that called it.
      ASSERT_TRUE(directory->writeField(SnapShot::end, temperature, field));
    }
  }
  std::vector<std::string> directoriesOnDisk() const {
    std::vector<std::string> names;
    for (const fs::directory_entry& entry : fs::directory_iterator(path)) {
      // Takes names by their beginning alone, so that lookalikes such as msp_7.bak are listed too.
      // They are sorted because a directory_iterator has no fixed order.
      if (entry.path().filename().string().starts_with("msp")) names.push_back(entry.path().filename());
    }
    std::ranges::sort(names);
    return names;
  }
};

}  // namespace

TEST_F(Solutions, KeepTheGridsOfAProject) {
  EXPECT_EQ(readTextFile(path / "access.lck"), "A");
  EXPECT_EQ(base->getGrid(), nullptr);
  const auto tree = makeTree(4, {board, rack});
  ASSERT_TRUE(base->writeGridTree(*tree));
  EXPECT_EQ(directoriesOnDisk(), (std::vector<std::string>{"msp_0", "msp_1", "msp_2"}));

  const auto reader = open(true);
  PRJGrid* const read = reader->getGrid();
  ASSERT_TRUE(read);
  EXPECT_TRUE(read->matchSolverGrid(*tree));
  EXPECT_EQ(read->getSubgrids()[1]->sourceSerial, rack);
  EXPECT_EQ(read->getSubstitute(), tree->getSubstitute());
  EXPECT_EQ(reader->getNX(), 4u);
  // 4 cells between the faces and 4 beyond them.
  EXPECT_EQ(reader->getMsp(2)->getNX(), 8u);
  EXPECT_EQ(reader->countConnectivityGrids(), 3u);
  EXPECT_FALSE(reader->writeGridTree(*read));
  EXPECT_EQ(reader->getLastError().code, PDNode::readOnlyError);

  // What is given and cached stays.
  ASSERT_TRUE(base->getGrid() && base->writeGridTree(*base->getGrid()));
  EXPECT_TRUE(base->getGrid()->matchSolverGrid(*tree));
  EXPECT_TRUE(reloadKeyPointLists(*base->getGrid(), *base));

  // The rack moves up from grid 2 to grid 1, and the directory that is left over goes.
  ASSERT_TRUE(base->writeGridTree(*makeTree(4, {rack})));
  EXPECT_EQ(directoriesOnDisk(), (std::vector<std::string>{"msp_0", "msp_1"}));
  EXPECT_EQ(base->getMsp(2), nullptr);
  EXPECT_EQ(base->getGrid()->countGrids(), 2);
}

TEST_F(Solutions, RemoveNoGridByMistake) {
  const auto old = makeTree(2, {board, rack});
  ASSERT_TRUE(base->writeGridTree(*old));
  writePlaces(*base);
  const std::string connectivity = readTextFile(path / "connectivity");
  // These two resemble directories of grids but are not named as one would be. They have to
  // outlast the cleaning up below.
  fs::create_directory(path / "msp_7.bak");
  fs::create_directory(path / "msp_05");

  // One that could not be written leaves the old tree.
  const auto next = makeTree(4, {board, rack, ZYNSerial(1, 1, 1, 1)});
  // A plain file takes the name that the fourth grid needs, so the writing fails after it may have
  // begun with the others.
  writeTextFile(path / "msp_3", "in the way");
  EXPECT_FALSE(base->writeGridTree(*next));
  fs::remove(path / "msp_3");
  EXPECT_EQ(readTextFile(path / "connectivity"), connectivity);
  const auto reader = open(true);
  // The solution that failed and one opened afterwards must both find the old tree, and also the
  // old fields, whose numbers of cells would not fit the new one.
  for (PDSolution* const solution : {base.get(), reader.get()}) {
    EXPECT_TRUE(solution->reloadGrid()->matchSolverGrid(*old));
    EXPECT_TRUE(solution->hasRange(temperature, 2) && solution->getMsp(2)->readField(SnapShot::end, temperature));
  }

  // No tree lists grid 9. It may be removed when a solution is opened, but not while the list is
  // empty or cut, since then it cannot be told which grids belong to the project.
  fs::create_directory(path / "msp_9");
  for (const std::string& broken : {std::string(), connectivity.substr(0, connectivity.size() / 2)}) {
    writeTextFile(path / "connectivity", broken);
    EXPECT_TRUE(open()->getMsp(9));
  }
  writeTextFile(path / "connectivity", connectivity);
  {
    // Even a read-only solution can hold the lock of the history. While it does, opening for
    // writing leaves the surplus directory alone.
    const auto solver = open(true);
    OSFile* const held = solver->lockHistory();
    ASSERT_TRUE(held);
    pauses.clear();
    EXPECT_TRUE(open()->getMsp(9));  // neither waits nor removes
    EXPECT_TRUE(pauses.empty());
    solver->unlockHistory(held);
  }
  // Now the list is whole and nobody holds a lock, so msp_9 goes and the lookalikes stay.
  EXPECT_EQ(open()->countMsps(), 3u);
  EXPECT_EQ(directoriesOnDisk(), (std::vector<std::string>{"msp_0", "msp_05", "msp_1", "msp_2", "msp_7.bak"}));

  // A grid that has lost its file is left out, and nothing goes.
  fs::remove_all(path / "msp_1");
  EXPECT_EQ(open()->getGrid()->countGrids(), 2);
  EXPECT_EQ(readTextFile(path / "connectivity"), connectivity);
}

TEST_F(Solutions, TakeTurnsWithTheSolver) {
  ASSERT_TRUE(base->writeGridTree(*makeTree(2, {board})));
  const auto solver = open();
  OSFile* const held = solver->lockSolution();
  ASSERT_TRUE(held);
  const std::string connectivity = readTextFile(path / "connectivity");
  EXPECT_TRUE(base->isLocked(0) && base->probeBaseLock(0));
  // The tree is on disk but is not loaded while another holds the lock, as it might be changing.
  EXPECT_EQ(base->getGrid(), nullptr);
  pauses.clear();
  // Operations that need the lock of the solution. Each has to give up after 11 pauses and leave
  // the disk as it was.
  const std::function<bool()> changes[] = {[&] { return base->writeGridTree(*makeTree(4, {})); },
                                           [&] { return base->purgeResults(); }, [&] { return base->restoreHistory(); },
                                           [&] { return base->deleteGridDomain(1); },
                                           [&] { return base->copyToRoot(folder.path.string(), "/tmp/elsewhere"); }};
  for (const auto& change : changes) {
    pauses.clear();
    EXPECT_FALSE(change());
    EXPECT_EQ(pauses.size(), 11u);
  }
  EXPECT_EQ(readTextFile(path / "connectivity"), connectivity);
  solver->unlockSolution(held);
  EXPECT_FALSE(base->isLocked(0));
  // Deleting a grid that does not exist counts as done, but the root cannot be deleted.
  EXPECT_TRUE(base->deleteGridDomain(1) && base->deleteGridDomain(9));
  EXPECT_FALSE(base->deleteGridDomain(0));
  EXPECT_EQ(directoriesOnDisk(), std::vector<std::string>{"msp_0"});
}

TEST_F(Solutions, KeepFieldsWithTheirRanges) {
  ASSERT_TRUE(base->writeGridTree(*makeTree(2, {})));
  PDMsp& grid = *base->getMsp(0);
  PSDField field(2, 2, 2);
  // The values 1 to 8 run through x, then y, then z. A plane has four cells, so the second one is
  // 5 to 8.
  for (std::size_t i = 0; i < field.size(); ++i) field.data()[i] = static_cast<float>(i + 1);
  ASSERT_TRUE(grid.writeField(SnapShot::end, temperature, field));
  // A field must have the cells of its grid, and 0 is not accepted as a variable.
  EXPECT_FALSE(grid.writeField(SnapShot::end, temperature, PSDField(2, 2, 3)));
  EXPECT_FALSE(grid.writeField(SnapShot::end, 0, field));
  EXPECT_EQ(readTextFile(path / "msp_0" / "catalog"),
            " NX:2 NY:2 NZ:2 NT:0\n RANGES:1 \n 7 1.000000e+00  8.000000e+00 Temperature\n");

  // Looks from outside and checks on the way that a range and its field come and go together.
  // Without a range it returns the pair 0, 0.
  const auto find = [&](std::uint32_t code) {  // when the solution is opened again
    const auto reader = open(true);
    double lower = 0, upper = 0;
    const bool hasRange = reader->getMsp(0)->getRange(code, lower, upper);
    EXPECT_EQ(hasRange, reader->getMsp(0)->readField(SnapShot::end, code).has_value());
    return std::pair(lower, upper);
  };
  EXPECT_EQ(find(temperature), std::pair(1.0, 8.0));
  // Planes are counted from 1, so with two of them 0 and 3 are both outside.
  EXPECT_EQ(valuesOf(grid.readFieldPlane(SnapShot::end, temperature, 2)), (std::vector<float>{5, 6, 7, 8}));
  EXPECT_FALSE(grid.readFieldPlane(SnapShot::end, temperature, 3) ||
               grid.readFieldPlane(SnapShot::end, temperature, 0));
  {
    const FullDisk disk(20);
    field.fill(9);
    // The 9s do not get onto the disk. The old field has to survive together with its range 1 to
    // 8, so neither may be replaced before the new file is complete.
    EXPECT_FALSE(grid.writeField(SnapShot::end, temperature, field));
  }
  EXPECT_EQ(find(temperature), std::pair(1.0, 8.0));

  EXPECT_TRUE(grid.copySnapShot(SnapShot::end, SnapShot::start));
  EXPECT_EQ(valuesOf(grid.readField(SnapShot::start, temperature)).back(), 8);
  EXPECT_TRUE(grid.removeField(SnapShot::end, temperature));
  EXPECT_EQ(find(temperature), std::pair(0.0, 0.0));
  // The range comes back along with the file, though removing the field had deleted its entry.
  EXPECT_TRUE(grid.copyFieldFile(SnapShot::start, SnapShot::end, temperature));
  EXPECT_EQ(find(temperature), std::pair(1.0, 8.0));
  // Temperature, code 7, is enough; no pressure has been written yet.
  EXPECT_TRUE(base->hasRangeForCode1Or7(0));

  // A damaged catalog asks for room that no file fills.
  const std::string catalog = readTextFile(path / "msp_0" / "catalog");
  // NX times NY is 1.6e19, and twice that no longer fits into 64 bits. The reader must give up
  // without asking for such room, and a negative number of ranges must do no harm either.
  writeTextFile(path / "msp_0" / "catalog", " NX:4000000000 NY:4000000000 NZ:2 NT:0\n RANGES:-2147483648 \n 7 1 8 T\n");
  EXPECT_FALSE(open()->getMsp(0)->readFieldPlane(SnapShot::end, temperature, 1));
  writeTextFile(path / "msp_0" / "catalog", catalog);

  // Another byte order, and a file that is cut.
  const fs::path file = path / "msp_0" / "end" / "Pressure";
  // The first word is 1 with its bytes turned round, and the values after it are turned too.
  // 0x40000000 is the float 2, so a result of 2 proves that they were turned back.
  writeTextFile(file, bytesOf(1 << 24) + swapped(bytesOf(0x40000000, 0, 0, 0, 0, 0, 0, 0)));
  EXPECT_EQ(valuesOf(grid.readField(SnapShot::end, pressure)).front(), 2);
  // Two values where eight are needed: the field is refused and not filled up.
  writeTextFile(file, bytesOf(0, 1, 2));
  EXPECT_FALSE(grid.readField(SnapShot::end, pressure));

  EXPECT_TRUE(base->purgeSnapShotAll(SnapShot::end));
  EXPECT_EQ(find(temperature), std::pair(0.0, 0.0));
  EXPECT_TRUE(grid.readField(SnapShot::start, temperature));
}

TEST_F(Solutions, ListTheResultsOfARunThatDiverged) {
  ASSERT_TRUE(base->writeGridTree(*makeTree(2, {})));
  PSDField field(2, 2, 2);
  field.fill(std::numeric_limits<float>::quiet_NaN());
  // A field without a single finite value still gets an entry, so that it appears among the
  // results.
  ASSERT_TRUE(base->getMsp(0)->writeField(SnapShot::end, pressure, field));
  // The other cells remain NaN. The range is taken from the finite values alone, which are 300 and
  // 310.
  field(1) = 300;
  field(0, 1) = 310;
  field(1, 1) = std::numeric_limits<float>::infinity();
  ASSERT_TRUE(base->getMsp(0)->writeField(SnapShot::end, temperature, field));
  const auto reader = open(true);
  double lower = 0, upper = 0;
  EXPECT_TRUE(reader->hasRange(pressure, 0) && reader->getMsp(0)->getRange(temperature, lower, upper));
  EXPECT_EQ(std::pair(lower, upper), std::pair(300.0, 310.0));
  // As the solver enters them.
  writeTextFile(path / "msp_0" / "catalog",
                " NX:2 NY:2 NZ:2 NT:0\n RANGES:2 \n 1 nan  nan Pressure\n 7 3.0e+02  inf Temperature\n");
  // Reading and writing back a catalog with nan and inf must not lose these lines.
  EXPECT_TRUE(open()->writeStatus());
  EXPECT_EQ(open(true)->getMsp(0)->getRangeVariables(), (std::vector{pressure, temperature}));
}

TEST_F(Solutions, KeepWhatTheSolverHasEnteredMeanwhile) {
  ASSERT_TRUE(base->writeGridTree(*makeTree(2, {})));
  const auto solver = open();
  ASSERT_TRUE(solver->getMsp(0)->writeField(SnapShot::end, temperature, PSDField(2, 2, 2)));
  // The base has not seen the temperature that the solver wrote just before. Its own entry has to
  // be added to the catalog on disk, not to replace it.
  ASSERT_TRUE(base->getMsp(0)->writeField(SnapShot::end, pressure, PSDField(2, 2, 2)));
  EXPECT_TRUE(open(true)->hasRange(temperature, 0));
  EXPECT_FALSE(solver->hasRange(pressure, 0));
  // The solver learns of the pressure when it asks for the directory again, so this call must come
  // before the range is looked up.
  EXPECT_TRUE(solver->getOrCreateMsp(0) && solver->hasRange(pressure, 0));

  ASSERT_TRUE(solver->getMsp(0)->writeField(SnapShot::end, xVelocity, PSDField(2, 2, 2)));
  // This range is in memory alone until the commit, which joins it to what the solver has entered.
  // The variables then stand in the order of their entry, not of their codes.
  base->getMsp(0)->setRange(speed, 1, 2);
  EXPECT_TRUE(base->commitAllStatus());
  EXPECT_EQ(open(true)->getMsp(0)->getRangeVariables(), (std::vector{temperature, pressure, xVelocity, speed}));
  ASSERT_TRUE(solver->writeGridTree(*makeTree(3, {})));
  // The base still counts 2 cells per axis, but the grid on disk has 3 by now, so an array of the
  // old size is refused.
  EXPECT_FALSE(base->getMsp(0)->writeGeometryArray(10, PSDField(2, 2, 2)));
  // Purging writes the catalog again and must take the 4 cells from the disk instead of the 2 that
  // the base remembers.
  ASSERT_TRUE(solver->writeGridTree(*makeTree(4, {})) && base->purgeSnapShotAll(SnapShot::end));
  EXPECT_EQ(open(true)->getNX(), 4u);

  // A grid that somebody has deleted stays so.
  ASSERT_TRUE(base->writeGridTree(*makeTree(2, {board})) && open()->deleteGridDomain(1));
  // The directory object outlives its directory. Work on this one grid fails, while purging the
  // whole solution passes over it and does not make it anew.
  EXPECT_FALSE(base->getMsp(1)->removeField(SnapShot::end, temperature));
  EXPECT_TRUE(base->purgeSnapShotAll(SnapShot::end));
  EXPECT_EQ(directoriesOnDisk(), std::vector<std::string>{"msp_0"});
}

TEST_F(Solutions, DeriveFieldsAtTheCells) {
  // Three cells in a row along x, and a single cell in the two other directions.
  PRJGrid row(PRJKeyPointList(PRJGridList(std::vector<float>{0, 1, 2, 3}, 1), PRJGridList(std::vector<float>{0, 1}, 2),
                              PRJGridList(std::vector<float>{0, 1}, 3)));
  ASSERT_TRUE(base->writeGridTree(row));
  PDMsp& grid = *base->getMsp(0);
  PSDField field(3, 1, 1);
  ASSERT_TRUE(grid.writeField(SnapShot::end, yVelocity, field));
  // There is a velocity along y but none along x, where the row has three cells.
  EXPECT_FALSE(grid.computeSpeed());
  for (std::size_t i = 0; i < 3; ++i) field(i) = static_cast<float>(2 * i + 2);
  ASSERT_TRUE(grid.writeField(SnapShot::end, xVelocity, field));
  // Velocities lie on the faces between cells. With 2, 4, 6 the first cell has just its upper
  // face, 2, the middle one the mean of 2 and 4, and the last one its lower face, 4.
  EXPECT_EQ(valuesOf(grid.readCellCentredField(SnapShot::end, xVelocity)), (std::vector<float>{2, 3, 4}));
  EXPECT_TRUE(base->computeSpeedAll());
  // For the speed the outer faces count as 0 instead: (0 + 2) / 2 = 1, (2 + 4) / 2 = 3 and (4 + 0)
  // / 2 = 2.
  EXPECT_EQ(valuesOf(grid.readField(SnapShot::end, speed)), (std::vector<float>{1, 3, 2}));
  double lower, upper;
  EXPECT_TRUE(grid.getRange(speed, lower, upper) && lower == 1 && upper == 3);

  ASSERT_TRUE(base->writeGridTree(PRJGrid(evenLines(0, 1, 2))));
  field = PSDField(2, 2, 2);
  for (const std::uint32_t code : {xVelocity, yVelocity}) ASSERT_TRUE(grid.writeField(SnapShot::end, code, field));
  // With two cells in z its velocity is needed as well; in the row, with one, it could be left
  // out. A velocity of 4 at the inner face then gives (0 + 4) / 2 = 2 on both sides.
  EXPECT_FALSE(grid.computeSpeed());
  field.fill(4);
  ASSERT_TRUE(grid.writeField(SnapShot::end, zVelocity, field));
  EXPECT_TRUE(grid.computeSpeed());
  EXPECT_EQ(valuesOf(grid.readField(SnapShot::end, speed)), std::vector<float>(8, 2));
}

TEST_F(Solutions, KeepArraysOfTheGeometry) {
  ASSERT_TRUE(base->writeGridTree(*makeTree(2, {})));
  PDMsp& grid = *base->getMsp(0);
  // The faces across z are one layer more than the cells, so this array has 12 values and not 8.
  // Arrays 14 and 21 take that shape, 12 does not.
  PSDField faces(2, 2, 3), tags(2, 2, 2);
  tags(1, 0, 0) = 10;
  EXPECT_TRUE(grid.writeGeometryArray(14, faces) && grid.writeGeometryArray(21, faces));
  EXPECT_FALSE(grid.writeGeometryArray(12, faces) || grid.writeGeometryArray(0, faces));
  EXPECT_TRUE(fs::exists(path / "msp_0" / "geometry" / "ZFaceObject"));
  EXPECT_TRUE(fs::exists(path / "msp_0" / "surface" / "TstarZhi"));
  EXPECT_EQ(grid.readGeometryArray(21)->size(), 12u);
  EXPECT_TRUE(grid.writeGeometryArray(10, tags));
  PSDFieldCache cache;
  PSDField* const cached = grid.readGeometryArrayCached(10, cache);
  ASSERT_TRUE(cached);
  // With the file gone, the same pointer can come from the cache alone.
  fs::remove(path / "msp_0" / "geometry" / "Tag");
  EXPECT_EQ(grid.readGeometryArrayCached(10, cache), cached);
  // The field counts from 0 and the tag functions from 1, so (1, 0, 0) is asked for as (2, 1, 1).
  // Without an array a cell counts as outside the band.
  EXPECT_TRUE(PDMsp::tagInBand(cached, 2, 1, 1) && PDMsp::tagOutsideBand(cached, 1, 1, 1));
  EXPECT_TRUE(PDMsp::tagOutsideBand(nullptr, 1, 1, 1));

  PDSerialMapFile& map = *grid.getSerialMap();
  // From here on the number 5 leads to the board, under whose serial the table's values are found
  // again.
  map.add(board, 5, 0);
  ASSERT_TRUE(map.write());
  PDSurfaceTable table(base.get());
  table.selectGrid(0);
  // A selection that fails leaves the one before, so the table is still written to grid 0.
  table.selectGrid(8);  // there is none
  table.setVariable(temperature);
  table.setDirection(6);
  // A number is announced before its values are added.
  table.countNumber(5);
  table.addCellValue(5, 1, 2, 3, 300);
  EXPECT_TRUE(table.write());
  EXPECT_TRUE(grid.hasSurfaceFiles());
  // Writing empties the table, which must be read before it can be asked for values.
  EXPECT_EQ(table.getSerialCount(), 0u);
  EXPECT_TRUE(table.read(temperature, 6) && table.getValues(board, 5)->front().k == 3);
  EXPECT_FALSE(table.read(temperature, 1) || table.read(pressure, 6) || table.read(temperature, 7));
  table.selectTableDirectory();
  table.countNumber(5);
  table.addIndexedValue(5, 9, 310);
  // Written with direction 6 still set from above, the values in the table directory are found
  // with direction 1.
  EXPECT_TRUE(table.write() && table.read(temperature, 1));
  EXPECT_EQ(table.getValues(board, 5)->front().i, 9);

  // Another grid has none of them.
  ASSERT_TRUE(base->writeGridTree(*makeTree(3, {})));
  EXPECT_EQ(grid.readGeometryArrayCached(10, cache), nullptr);
  EXPECT_TRUE(grid.writeGeometryArray(10, PSDField(3, 3, 3)));
  EXPECT_EQ(grid.readGeometryArrayCached(10, cache)->size(), 27u);
  EXPECT_EQ(cached->size(), 8u);  // who still looks at it may go on
}

TEST_F(Solutions, ShareTheBaseWithTheirScenarios) {
  ASSERT_TRUE(base->writeGridTree(*makeTree(2, {board})));
  PSDField field(2, 2, 2);
  field.fill(1);
  ASSERT_TRUE(base->getMsp(0)->writeField(SnapShot::start, temperature, field));
  // The second scenario rests on the first and not on the base itself. History and grids have to
  // be followed through the chain to the base, which the identical pointers below confirm.
  const auto scenario = open("Scenario_1", false, base.get()), second = open("Scenario_2", false, scenario.get());
  EXPECT_EQ(second->countMsps(), 2u);
  EXPECT_EQ(&second->getHistory(), &base->getHistory());
  EXPECT_EQ(second->getGrid(), base->getGrid());
  EXPECT_FALSE(fs::exists(folder.path / "Scenario_1" / "history"));
  for (PDSolution* const solution : {scenario.get(), second.get()}) {
    PDMsp& grid = *solution->getMsp(0);
    EXPECT_EQ(grid.getNX(), 2u);
    EXPECT_EQ(valuesOf(grid.readField(SnapShot::start, temperature)).front(), 1);
    // Reads the start fields of the base but writes to the scenario's own end. The other way round
    // is refused, since start fields and geometry belong to the base.
    EXPECT_TRUE(grid.copySnapShot(SnapShot::start, SnapShot::end));
    EXPECT_TRUE(grid.readField(SnapShot::end, temperature));
    EXPECT_FALSE(grid.copySnapShot(SnapShot::end, SnapShot::start) ||
                 grid.writeField(SnapShot::start, temperature, field) || grid.writeGeometryArray(10, field));
    // Succeeds without touching the start fields of the base, as the check after the loop shows.
    EXPECT_TRUE(solution->purgeSnapShotAll(SnapShot::start));
  }
  EXPECT_FALSE(base->getMsp(0)->readField(SnapShot::end, temperature));
  EXPECT_TRUE(base->getMsp(0)->readField(SnapShot::start, temperature));

  // A grid that the base deletes is gone for all.
  ASSERT_TRUE(scenario->writeGridTree(*makeTree(4, {})));
  EXPECT_EQ(base->countMsps(), 1u);
  EXPECT_EQ(scenario->getMsp(1)->getNX(), 0u);
  EXPECT_FALSE(scenario->getMsp(1)->getGrid() || scenario->getMsp(1)->getSerialMap());
  EXPECT_EQ(scenario->getMsp(0)->getNX(), 4u);
  base->setReadOnly(true);
  EXPECT_FALSE(scenario->writeGridTree(*makeTree(2, {})));
}

TEST_F(Solutions, FollowTheGridsOfTheirBase) {
  ASSERT_TRUE(base->writeGridTree(*makeTree(2, {board, rack})));
  const auto scenario = open("Scenario_1", false, base.get());
  writePlaces(*base);
  ASSERT_TRUE(scenario->mapResultsFrom(*base) && scenario->hasRange(temperature, 0));

  // With other cells the old results are none.
  ASSERT_TRUE(base->writeGridTree(*makeTree(4, {board})));
  // The scenario's own fields still have 2 cells per axis where the grid has 4. Neither the open
  // scenario nor one opened afresh may offer them.
  EXPECT_FALSE(scenario->hasRange(temperature, 0) || open("Scenario_1", true, base.get())->hasRange(temperature, 0));
  writePlaces(*base);
  EXPECT_TRUE(base->copySnapShotAll(SnapShot::end, SnapShot::start));
  EXPECT_TRUE(scenario->copySnapShotAll(SnapShot::start, SnapShot::end));
  EXPECT_TRUE(scenario->hasRange(temperature, 1) && scenario->getMsp(1)->readField(SnapShot::end, temperature));

  // Nor are those of a grid that was gone and is another one now.
  EXPECT_TRUE(scenario->commitAllStatus());
  // Grid 2 is a rack again as before, but with 7 cells per axis instead of 6, so its earlier
  // results must not come back.
  ASSERT_TRUE(base->writeGridTree(*makeTree(3, {board, rack})));
  EXPECT_FALSE(open("Scenario_1", true, base.get())->hasRange(temperature, 2));

  ASSERT_TRUE(base->writeGridTree(*makeTree(2, {board, rack, ZYNSerial(1, 1, 1, 1)})));
  EXPECT_TRUE(base->copySnapShotAll(SnapShot::start, SnapShot::end));  // nothing: those are of the grid before
  writePlaces(*base);
  EXPECT_TRUE(scenario->mapResultsFrom(*base) && scenario->hasRange(temperature, 3));

  // Another program makes them.
  ASSERT_TRUE(open()->writeGridTree(*makeTree(2, {board, rack, ZYNSerial(1, 1, 1, 1), ZYNSerial(2, 2, 2, 2)})));
  // The scenario has not been told of the fifth grid and finds it when asked.
  EXPECT_TRUE(scenario->findMsp(4));
  // Grid 1 disappears and returns between two looks of the scenario. The field written next must
  // be measured by the new one, with 2 + 4 = 6 cells.
  for (const auto& tree : {makeTree(2, {}), makeTree(2, {board})}) ASSERT_TRUE(open()->writeGridTree(*tree));
  ASSERT_TRUE(scenario->findMsp(1)->writeField(SnapShot::end, temperature, PSDField(6, 6, 6)));
  // A second program with the same scenario changes the cells to 5 and enters a temperature. The
  // first one still remembers older cells, and its removal of the pressure must not wipe out that
  // entry.
  const auto other = open(), sameScenario = open("Scenario_1", false, other.get());
  ASSERT_TRUE(other->writeGridTree(*makeTree(5, {})));
  ASSERT_TRUE(sameScenario->getMsp(0)->writeField(SnapShot::end, temperature, PSDField(5, 5, 5)));
  EXPECT_TRUE(scenario->getMsp(0)->removeField(SnapShot::end, pressure));
  EXPECT_TRUE(open("Scenario_1", true, other.get())->hasRange(temperature, 0));
}

TEST_F(Solutions, ShowTheSamePictureOnAnotherGrid) {
  ASSERT_TRUE(base->writeGridTree(*makeTree(8, {board, rack})));
  writePlaces(*base);
  const auto finer = open("Finer");
  // The local grids come in another order, and one more part has its own.
  ASSERT_TRUE(finer->writeGridTree(*makeTree(16, {rack, board, ZYNSerial(1, 1, 1, 1)})));
  // Grids are matched by serial, not by number: the rack is 1 here and 2 in the base. A part that
  // the base lacks takes its results from the root.
  EXPECT_EQ(findMatchingMspIndex(*finer, 1, *base), 2);
  EXPECT_EQ(findMatchingMspIndex(*finer, 2, *base), 1);
  EXPECT_EQ(findMatchingMspIndex(*finer, 3, *base), 0);
  EXPECT_EQ(findMatchingMspIndex(*finer, 0, *base), 0);
  ASSERT_TRUE(finer->mapResultsFrom(*base) && finer->mapResultsFrom(*finer));
  for (const int gridId : {0, 1, 2, 3}) {
    PDMsp& directory = *finer->getMsp(gridId);
    const std::optional<PSDField> field = directory.readField(SnapShot::end, temperature);
    ASSERT_TRUE(field);
    // The cells of the base are 8 / 8 = 1 metre wide in the root and 2 / 8 = 0.25 in a local grid.
    // The centre of the cell that a value came from is at most half of that away.
    const float coarse = gridId == 0 || gridId == 3 ? 1 : 0.25F;  // the cells that it came from
    // Leaves out the two cells at either end, which lie beyond the faces of a local grid. Adding
    // to i instead of subtracting from the unsigned count keeps a small count from wrapping.
    for (std::size_t i = 2; i + 2 < directory.getNX(); ++i) {
      EXPECT_NEAR((*field)(i), directory.getGrid()->getCellCentre(static_cast<int>(i) + 1, 1), coarse / 2) << gridId;
    }
  }

  // A part that has been moved leaves its results behind.
  const auto moved = open("Moved");
  const auto elsewhere = makeTree(8, {rack});
  // The board now lies where the rack was, from 5 to 7. The serial agrees with grid 1 of the base
  // but the place does not.
  elsewhere->getSubgrids()[0]->sourceSerial = board;
  ASSERT_TRUE(moved->writeGridTree(*elsewhere));
  EXPECT_EQ(findMatchingMspIndex(*moved, 1, *base), 0);
  // One that has got several grids takes them along to each.
  const auto several = makeTree(8, {board, board});
  several->getSubgrids()[1]->setLines(PRJKeyPointList(evenLines(3, 4, 8, true)));
  ASSERT_TRUE(moved->writeGridTree(*several));
  EXPECT_EQ(findMatchingMspIndex(*moved, 1, *base), 1);
  EXPECT_EQ(findMatchingMspIndex(*moved, 2, *base), 1);

  // On one grid, from the finest cells.
  const PRJGrid fine(evenLines(0, 8, 64));
  std::optional<PSDField> sampled;
  sampleFieldOntoGrid(*base, fine, *base->getGrid(), temperature, sampled);
  ASSERT_TRUE(sampled);
  // Cells of 0.125 metres put this centre at 20.5 * 0.125 = 2.5625, inside the board with its
  // cells of 0.25. The next one, at 63.5 * 0.125 = 7.9375, is in the root, hence the wider
  // tolerance.
  EXPECT_NEAR((*sampled)(20, 20, 20), 2.5625, 0.125);
  EXPECT_NEAR((*sampled)(63), 7.9375, 0.5);
  EXPECT_EQ((*sampled)(0), 0.5);
  std::optional<PSDField> coarse;  // a cell around both local grids, with its centre in the first one
  sampleFieldOntoGrid(*base, PRJGrid(evenLines(0, 7.5F, 1)), *base->getGrid(), temperature, coarse);
  // The value is taken at the centre and not averaged over the cell. 3.75 falls on the line
  // between two cells of the board, and the upper one, from 3.75 to 4, has its centre at 3.875.
  EXPECT_EQ((*coarse)(0), 3.875);
  std::optional<PSDField> around;  // also the cells beyond the faces of a local grid
  sampleFieldOntoGrid(*base, *base->getGrid()->getSubgrids()[0], *base->getGrid(), temperature, around);
  // The first cell lies below the board's face at 2, so it takes the root's cell from 1 to 2.
  EXPECT_EQ((*around)(0), 1.5);
  std::optional<PSDField> outside;
  sampleFieldOntoGrid(*base, PRJGrid(evenLines(20, 30, 2)), *base->getGrid(), temperature, outside);
  // Where no grid reaches, the field is still made, with zeros in its 2 * 2 * 2 cells.
  EXPECT_EQ(valuesOf(outside), std::vector<float>(8));

  // Where one grid has other results none is changed.
  const PDMsp& root = *finer->getMsp(0);
  // Grid 1 now has a pressure that the base cannot replace. The base's temperatures are set to 0
  // next, so a root that had been changed before the refusal would show a 0.
  ASSERT_TRUE(finer->getMsp(1)->writeField(SnapShot::end, pressure, PSDField(20, 20, 20)));
  base->getMsp(0)->writeField(SnapShot::end, temperature, PSDField(8, 8, 8));
  EXPECT_FALSE(finer->mapResultsFrom(*base));
  EXPECT_NE(root.readField(SnapShot::end, temperature)->data()[0], 0);
}

TEST_F(Solutions, SayWhichGridHasACell) {
  auto tree = makeTree(8, {board, rack});
  PRJGrid& inner = tree->getSubgrids()[0]->addSubgrid(std::make_unique<PRJGrid>(evenLines(3, 4, 4, true)));
  inner.gridId = 3;
  ASSERT_TRUE(base->writeGridTree(*tree));
  const PSDField* const map = getGridMap(*base, 0);
  ASSERT_TRUE(map);
  // The map is made once and then kept; the repeated call gives the same one.
  EXPECT_EQ(getGridMap(*base, 0), map);
  EXPECT_EQ((*map)(0, 0, 0), 0);
  // A cell holds the number of the grid that covers it. The centre of this one, 3.5, is in the
  // board and also in the inner grid, which the root's map does not show; addGridToMap() below
  // goes down to it and gives 3.
  EXPECT_EQ((*map)(3, 3, 3), 1);  // a grid in that one appears on its own map
  EXPECT_EQ((*map)(5, 5, 5), 2);
  buildGridMaps(*base);
  EXPECT_TRUE(base->getMsp(1)->getGridMap() && base->getMsp(3)->getGridMap());
  EXPECT_EQ(getGridMap(*base, 9), nullptr);
  std::optional<PSDField> all;
  addGridToMap(*tree, *tree, all);
  EXPECT_EQ((*all)(3, 3, 3), 3);

  // Another program makes other grids.
  ASSERT_TRUE(open()->writeGridTree(*makeTree(16, {board})));
  // Loading the tree again must also drop the map that was made for the old cells.
  ASSERT_TRUE(base->reloadGrid());
  EXPECT_EQ(getGridMap(*base, 0)->getExtent(0), 16u);
  ASSERT_TRUE(open()->writeGridTree(*makeTree(12, {board})));
  EXPECT_EQ(base->getMsp(0)->reloadGrid()->getNumCells(1), 12);
  EXPECT_EQ(getGridMap(*base, 0)->getExtent(0), 12u);
  ASSERT_TRUE(open()->writeGridTree(*makeTree(10, {board})));
  // Asking for a local grid again brings the root up to date as well, along with its map.
  EXPECT_TRUE(base->getMsp(1)->reloadGrid());
  EXPECT_EQ(getGridMap(*base, 0)->getExtent(0), 10u);  // as the tree has it now
  EXPECT_EQ(base->getMsp(0)->getGrid()->getNumCells(1), 10);

  // Who walks over the tree may load its grids again. What was entered meanwhile stays.
  const PRJGrid* const walked = base->reloadGrid();
  ASSERT_TRUE(walked);
  base->getMsp(0)->setRange(pressure, 1, 2);
  // Loading single grids during the walk must not replace the tree, or the loop would go on over
  // freed grids. Comparing getGrid() with walked afterwards confirms it.
  for (const PRJGrid& grid : grids(*walked)) {
    EXPECT_EQ(*base->getMsp(grid.gridId)->reloadGrid(), grid);
    EXPECT_EQ(getGridMap(*base, grid.gridId)->getExtent(0), static_cast<std::size_t>(grid.getNumCells(1)));
  }
  EXPECT_EQ(base->getGrid(), walked);
  EXPECT_TRUE(base->reloadGrid() && base->hasRange(pressure, 0));
  EXPECT_EQ(directoriesOnDisk(), (std::vector<std::string>{"msp_0", "msp_1"}));
  // An empty list, as while another program is writing, is no reason to drop grids: the object of
  // grid 1 must stay the same one.
  writeTextFile(path / "connectivity", "");  // and has not written all
  PDMsp* const local = base->getMsp(1);
  EXPECT_TRUE(base->reloadGrid() && local && base->getMsp(1) == local);
  ASSERT_TRUE(open()->writeGridTree(*makeTree(4, {})));
  ASSERT_TRUE(base->reloadGrid());
  EXPECT_EQ(getGridMap(*base, 0)->getExtent(0), 4u);
}

TEST_F(Solutions, KeepTheStepsOfATransientSolution) {
  EXPECT_EQ(base->getTimeGrid(), nullptr);
  const std::vector<float> times = {0, 1, 2, 3, 5};
  EXPECT_TRUE(base->writeTimeGrid(std::make_unique<PRJGridList>(times, 0).get()));
  // Five points in time bound four steps.
  EXPECT_EQ(base->getTimeStepCount(), 4u);
  ASSERT_TRUE(base->getTimeGrid());
  // Again the cached object is its own source and has to survive being written.
  EXPECT_TRUE(base->writeTimeGrid(base->getTimeGrid()));
  EXPECT_EQ(base->getTimeGrid()->getPosition(4), 5);
  EXPECT_EQ(open(true)->reloadTimeGrid()->getNumPoints(), 5);
  EXPECT_EQ(open(true)->getTimeStepCount(), 4u);
  // Writing null takes the time grid away.
  EXPECT_TRUE(base->writeTimeGrid(nullptr));
  EXPECT_EQ(base->reloadTimeGrid(), nullptr);
  EXPECT_EQ(PDTransGridFile::formatTimeStamp(-1), "Time unknown");
  EXPECT_EQ(PDTransGridFile::formatTimeStamp(0).size(), 15u);
}

TEST_F(Solutions, KeepACopyOfTheHistory) {
  const PSDVariableList list(1);
  PDHistory& history = base->getHistory();
  ASSERT_TRUE(history.setVariableList(&list) && history.openMonitorForAppend());
  EXPECT_TRUE(history.appendMonitorRecord(board, PSDArray(1), {}) && history.closeMonitor());
  EXPECT_TRUE(base->commitAllStatus());
  // A restore without a copy must fail before it deletes anything, so the record is still there.
  EXPECT_FALSE(base->restoreHistory());  // there is no copy yet
  EXPECT_EQ(history.getMonitorHistory(board)->getCount(), 1u);
  EXPECT_TRUE(base->backupHistory());
  EXPECT_TRUE(history.purgeResults());
  EXPECT_EQ(history.findMonitorPoint(board), -1);
  EXPECT_TRUE(base->restoreHistory());
  EXPECT_EQ(history.getMonitorHistory(board)->getCount(), 1u);
  // The restored history also brings back its status and not just the records.
  EXPECT_EQ(history.getStatus().monitorPointCount, 1);
  EXPECT_TRUE(base->commitAllStatus());
  base->setReadOnly(true);
  EXPECT_FALSE(base->restoreHistory() || base->purgeResults() || base->clearDirectory("end"));
  EXPECT_EQ(history.getMonitorHistory(board)->getCount(), 1u);
}

TEST_F(Solutions, TakeOverOlderProjectsWholeOrNotAtAll) {
  const fs::path older = folder.path / "older";
  ASSERT_TRUE(base->writeGridTree(*makeTree(2, {})));
  writeTextFile(older / "grid", readTextFile(path / "msp_0" / "grid"));
  writeTextFile(older / "end" / "Temperature", bytesOf(0, 1, 2, 3, 4, 5, 6, 7, 8));
  writeTextFile(older / "history" / "mask", bytesOf(0, 7));
  writeTextFile(older / "history" / "residual", bytesOf(0, 1, 0, 0, 0x40000000));
  writeTextFile(older / "uvardata", "66 2.5\n");
  writeTextFile(older / "catalog", " NX:2 NY:2 NZ:2 NT:0\n Time: 0 0\n RANGES:1 \n 7 1 2 Temperature\n");
  {
    // The import fails halfway, and none of the five entries may have left the older project by
    // then, though it was to be moved.
    const FullDisk disk(10);
    EXPECT_THROW(base->importProjectData(older.string(), true), PDError);
  }
  EXPECT_EQ(std::distance(fs::directory_iterator(older), {}), 5);
  EXPECT_TRUE(base->importProjectData(older.string(), true));
  EXPECT_TRUE(fs::is_empty(older));

  const auto reader = open(true);
  EXPECT_TRUE(reader->hasRange(temperature, 0) && reader->getMsp(0)->readField(SnapShot::end, temperature));
  // The 2 is the float with the bits 0x40000000 from the residual file, found under the 7 that
  // stands in the mask.
  EXPECT_EQ(reader->getHistory().readResidualHistory()->getValue(0, 7), 2);
  UserVariableRecord variables;
  reader->getUserVarsDirectory().read(variables);
  EXPECT_EQ(variables.item66, 2.5F);
  EXPECT_FALSE(reader->importProjectData(older.string(), false));
}

TEST_F(Solutions, ListTheFieldsThatAnImportLeaves) {
  ASSERT_TRUE(base->writeGridTree(*makeTree(2, {})));
  writePlaces(*base);
  const fs::path older = folder.path / "older";
  const auto listAfterImport = [&] {
    EXPECT_TRUE(base->importProjectData(older.string(), false));
    return open(true)->getMsp(0)->getRangeVariables();
  };
  // This grid has as many cells as the one in use but reaches to 4 instead of 8. Equal counts are
  // therefore not enough to keep the old results.
  ASSERT_TRUE(open("Other")->writeGridTree(PRJGrid(evenLines(0, 4, 2))));
  writeTextFile(older / "grid", readTextFile(folder.path / "Other" / "msp_0" / "grid"));
  writeTextFile(older / "end" / "Pressure", bytesOf(0, 1, 2, 3, 4, 5, 6, 7, 8));
  writeTextFile(path / "msp_0" / "surface" / "TSXhi", bytesOf(0));
  EXPECT_EQ(listAfterImport(), std::vector{pressure});
  // The surface file was there before the import and goes with the old grid.
  EXPECT_FALSE(base->getMsp(0)->hasSurfaceFiles());
  // The last of the three lines along x is at 4, where it was at 8.
  EXPECT_EQ(base->readGrid(0)->getLinePosition(2, 1), 4);  // the lines of all grids
  fs::remove_all(older / "end");
  writeTextFile(older / "catalog", " NX:2 NY:2 NZ:2 NT:0\n RANGES:1 \n 7 1 2 Temperature\n");
  // The catalog names a temperature for which there is no file, so it is not listed. The pressure
  // stays, since the grid is the same as in the import before.
  EXPECT_EQ(listAfterImport(), std::vector{pressure});
}

TEST_F(Solutions, GoAlongToAnotherPlace) {
  ASSERT_TRUE(base->writeGridTree(*makeTree(2, {board})));
  const fs::path root = folder.path, copy = folder.path / "copy" / "project";
  // Base is the beginning of the name BaseSolution but not a directory above it, so comparing the
  // text of the paths would not do.
  EXPECT_FALSE(base->copyToRoot((root / "Base").string(), copy.string()));
  const fs::path disk = folder.path / "disk";
  fs::rename(path / "msp_1", disk);
  // A grid that lies elsewhere behind a link is copied by its contents: the copy is still complete
  // after the target has been removed. The slash at the end of the root must not matter either.
  fs::create_directory_symlink(disk, path / "msp_1");
  EXPECT_TRUE(open(true)->copyToRoot(root.string() + "/", copy.string()));
  fs::remove_all(disk);
  PDSolution other((copy / "BaseSolution").string());
  other.build();
  EXPECT_EQ(other.getGrid()->countGrids(), 2);
}

TEST_F(Solutions, KnowWhatIsAResult) {
  ASSERT_TRUE(base->writeGridTree(*makeTree(2, {board})));
  writePlaces(*base);
  const fs::path others = folder.path / "others";
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(path)) {
    const fs::path other = others / entry.path().filename();
    EXPECT_TRUE(PDSolution::isResult(other, entry.path())) << entry;
    // The first argument gives the name and the second what is on disk. A file is recognised under
    // its proper name and not under another.
    EXPECT_TRUE(entry.is_directory() || !PDSolution::isResult("any name", entry.path())) << entry;
    // What a user calls so can be the other kind, such as the history of his shell.
    fs::remove_all(other);
    entry.is_directory() ? writeTextFile(other, "secret") : void(fs::create_directories(other));
    EXPECT_FALSE(PDSolution::isResult(entry.path(), other)) << other;
  }
  EXPECT_FALSE(PDSolution::isResult("any name", path / "history"));
  // These directories are recognised whatever they are called, unlike the history just above.
  for (const char* const known : {"", "BaseSolution", "BaseSolution/msp_1", "BaseSolution/msp_1/end"}) {
    EXPECT_TRUE(PDSolution::isResult("any name", folder.path / known)) << known;
  }
}
