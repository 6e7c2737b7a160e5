// The results of a solution stay at the object that they were computed for, whatever becomes of its grids, and of the
// program that writes them.
#include <gmock/gmock.h>

#include "grid/PRJGrid.h"
#include "solution/GridMatches.h"
#include "solution/PDSolution.h"
#include "support/DiskFaults.h"
#include "support/EnvironmentVariable.h"
#include "support/EvenLines.h"
#include "support/FullDisk.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace fs = std::filesystem;

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Part {
  ZYNSerial owner;
  float low = 2;  // of its grid, which is 2 metres wide
  int cells = 2;
  bool automatic = false;
};

struct Results : testing::Test {
  static constexpr std::uint32_t temperature = 7;
  const ZYNSerial fan{1, 1, 1, 1}, chip{2, 2, 2, 2};
  // Declared before folder, so that TMPDIR is set by the time the directory is made; /dev/shm
  // keeps its files in memory.
  const EnvironmentVariable memory{"TMPDIR", fs::is_directory("/dev/shm") ? "/dev/shm" : "/tmp"};
  TemporaryDirectory folder;

  // Each call builds the solution from the disk anew. A scenario gets its base as a bare pointer,
  // so the base has to live longer.
  std::unique_ptr<PDSolution> open(const char* name = "BaseSolution", PDSolution* base = nullptr) const {
    auto solution = std::make_unique<PDSolution>((folder.path / name).string(), false, base);
    solution->build();
    return solution;
  }
  static std::unique_ptr<PRJGrid> makeTree(const std::vector<Part>& parts, int cells = 8) {
    auto root = std::make_unique<PRJGrid>(evenLines(0, 8, cells));
    for (const Part& part : parts) {
      PRJGrid& grid = root->addSubgrid(std::make_unique<PRJGrid>(evenLines(part.low, part.low + 2, part.cells, true)));
      // The root counts as one, so the first part gets 1 and part n gets n, which is how the tests
      // address them in mark.
      grid.gridId = root->countGrids() - 1;
      grid.sourceSerial = part.owner;
      grid.automatic = part.automatic;
    }
    if (!parts.empty()) root->makeSubstitute();
    return root;
  }
  // The field takes its size from the directory, so it fits the grid that stands there now. A
  // failing ASSERT_TRUE leaves only this helper, not the test that called it.
  static void mark(PDSolution& solution, int gridId, float value) {
    PDMsp& directory = *solution.getMsp(gridId);
    PSDField field(directory.getNX(), directory.getNY(), directory.getNZ());
    field.fill(value);
    ASSERT_TRUE(directory.writeField(SnapShot::end, temperature, field));
  }
  // What each local grid has, and -1 for one without results. Fails where a field and its range differ.
  static std::vector<float> read(PDSolution& solution) {
    std::vector<float> values;
    for (const PDMsp* const directory : solution.getMsps()) {
      if (directory->getIndex() == 0 || !directory->hasGrid()) continue;
      const std::optional<PSDField> field = directory->readField(SnapShot::end, temperature);
      // A range that is missing leaves lower as it was, and -1 becomes the value of that grid.
      double lower = -1, upper = -1;
      EXPECT_EQ(directory->getRange(temperature, lower, upper), field.has_value());
      EXPECT_EQ(field ? field->data()[0] : -1, static_cast<float>(lower));
      values.push_back(static_cast<float>(lower));
    }
    return values;
  }
};

using ResultsOnFaultyDisk = OnFaultyDisk<Results>;

}  // namespace

TEST_F(Results, GoWhereTheOwnerOfTheirGridGoes) {
  // Owner and number of cells decide, and position only among several grids of one owner. There
  // the fan at 4.5 takes the 2 of the one at 5, the fan at 2 keeps its 1, and the one at 0 gets
  // nothing, since each result goes to a single grid.
  const struct {
    const char* what;
    std::vector<Part> before, after;
    std::vector<float> results;  // of the grids afterwards; before they had 1, 2 and so on
  } cases[] = {
      {"the first part is gone", {{fan}, {chip, 5}}, {{chip, 5}}, {2}},
      {"they change places", {{fan}, {chip, 5}}, {{chip, 5}, {fan}}, {2, 1}},
      {"it has moved far", {{fan}, {chip, 5}}, {{chip, 0.5F}}, {2}},
      {"another part stands there", {{fan}}, {{chip}}, {-1}},
      {"the lines have moved", {{fan, 2}}, {{fan, 2.5F}}, {1}},
      {"other cells", {{fan}, {chip, 5}}, {{fan, 2, 3}, {chip, 5}}, {-1, 2}},
      {"several of one part", {{fan}, {fan, 5}}, {{fan, 4.5F}, {fan, 2}, {fan, 0}}, {2, 1, -1}},
      {"automatic ones are known by their boxes", {{fan}, {chip, 5}}, {{{3, 3, 3, 3}, 5, 2, true}}, {2}},
  };
  for (const auto& each : cases) {
    fs::remove_all(folder.path / "BaseSolution");
    fs::remove_all(folder.path / "Scenario_1");
    fs::remove_all(folder.path / "Scenario_2");
    const auto base = open();
    ASSERT_TRUE(base->writeGridTree(*makeTree(each.before)));
    const auto scenario = open("Scenario_1", base.get());
    auto closed = open("Scenario_2", base.get());
    for (int i = 1; i <= std::ssize(each.before); ++i) {
      for (PDSolution* const solution : {base.get(), scenario.get(), closed.get()})
        mark(*solution, i, static_cast<float>(i));
    }
    // Scenario_2 is closed while the tree changes and Scenario_1 is open; the results have to
    // follow in both cases.
    closed.reset();
    ASSERT_TRUE(base->writeGridTree(*makeTree(each.after)));
    EXPECT_EQ(read(*base), each.results) << each.what;
    EXPECT_EQ(read(*scenario), each.results) << each.what;
    EXPECT_EQ(read(*open("Scenario_2", base.get())), each.results) << each.what;
    for (int i = 1; i <= std::ssize(each.after); ++i) mark(*scenario, i, 9);
    EXPECT_THAT(read(*scenario), testing::Each(9)) << each.what;
  }
}

TEST_F(Results, AreNoneOnAGridOfAnotherShape) {
  const auto base = open();
  const auto flat = [](int x, int y) {
    const auto lines = [](int cells, int direction) {
      std::vector<float> positions;
      for (int i = 0; i <= cells; ++i) positions.push_back(static_cast<float>(i));
      return PRJGridList(positions, direction);
    };
    return PRJGrid(PRJKeyPointList(lines(x, 1), lines(y, 2), lines(1, 3)));
  };
  // Both grids have six cells, 2 by 3 and 3 by 2, so a field of the one has as many values as the
  // other needs; the count alone must not let it pass.
  ASSERT_TRUE(base->writeGridTree(flat(2, 3)));
  const auto scenario = open("Scenario_1", base.get());
  mark(*base, 0, 1);
  mark(*scenario, 0, 1);
  ASSERT_TRUE(base->writeGridTree(flat(3, 2)));
  EXPECT_FALSE(base->getMsp(0)->readField(SnapShot::end, temperature) || base->hasRange(temperature, 0));
  EXPECT_FALSE(scenario->getMsp(0)->readField(SnapShot::end, temperature) || scenario->hasRange(temperature, 0));
}

TEST_F(ResultsOnFaultyDisk, StandWithTheirTreeWhereverItsWriterDies) {
  // Nine root cells tell the new tree from the old. chip takes its 2 along to grid 1, and fan
  // loses its 1 because it goes from two cells to three: hence 2 and -1 in place of 1 and 2.
  const std::vector<Part> before = {{fan}, {chip, 5}}, after = {{chip, 5}, {fan, 2, 3}};
  const TemporaryDirectory old;
  {
    const auto base = open();
    ASSERT_TRUE(base->writeGridTree(*makeTree(before)));
    const auto scenario = open("Scenario_1", base.get());
    for (PDSolution* const solution : {base.get(), scenario.get()}) {
      mark(*solution, 1, 1);
      mark(*solution, 2, 2);
    }
    fs::copy(folder.path, old.path, fs::copy_options::recursive);
  }
  const auto prepare = [&] {
    // Only the contents go, as folder itself belongs to the fixture. Each attempt thus starts from
    // the same saved state.
    for (const fs::directory_entry& entry : fs::directory_iterator(folder.path)) fs::remove_all(entry);
    fs::copy(old.path, folder.path, fs::copy_options::recursive);
  };
  // Opening is part of what is run here, so the writer may also die before it has begun to write.
  const auto write = [&] { return open()->writeGridTree(*makeTree(after, 9)); };
  const auto isNew = [&] {
    const auto base = open();
    const auto scenario = open("Scenario_1", base.get());
    const bool isNew = base->getNX() == 9;
    EXPECT_TRUE(base->getGrid()->matchSolverGrid(isNew ? *makeTree(after, 9) : *makeTree(before)));
    for (PDSolution* const solution : {base.get(), scenario.get()}) {
      if (isNew) {
        EXPECT_THAT(read(*solution), ElementsAre(2, -1));
      } else {
        EXPECT_THAT(read(*solution), ElementsAre(1, 2));
      }
    }
    // Looked for only after base and scenario were opened, so whatever a dead writer left under a
    // hidden name has to be gone by then.
    std::vector<std::string> hidden;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder.path)) {
      if (entry.path().filename().string().starts_with('.')) hidden.push_back(entry.path());
    }
    EXPECT_THAT(hidden, IsEmpty());
    return isNew;
  };
  bool wasNew = false;
  constexpr int stride = 5;  // of the calls that are tried
  for (int i = 1; prepare(), killBeforeCall(i, write); i += stride) {
    SCOPED_TRACE(i);
    const bool found = isNew();
    // As i grows the writer dies later, so the tree may turn from old to new once but never back.
    // The loop ends when the writer finishes before call i.
    EXPECT_TRUE(found || !wasNew);
    wasNew = found;
  }
  EXPECT_TRUE(wasNew);
  for (int i = 1;; i += stride) {
    for (const DiskFault fault : {DiskFault::oneFails, DiskFault::isFull}) {
      SCOPED_TRACE(i);
      prepare();
      // The solution is opened before the faults begin, so that they strike the writing and not
      // the opening.
      const auto base = open();
      const FaultyRun run = runOnFaultyDisk([&] { return base->writeGridTree(*makeTree(after, 9)); }, fault, i);
      // Fewer calls than i mean that the fault was never reached, and there is nothing further to
      // try.
      if (run.calls < i) return;
      // The answer has to match the disk: true with the new tree, false with the old one whole.
      EXPECT_EQ(isNew(), run.answer);
    }
  }
}

TEST_F(ResultsOnFaultyDisk, StandWithTheirRangesWhereverTheirWriterDies) {
  const auto base = open();
  ASSERT_TRUE(base->writeGridTree(*makeTree({{fan}})));
  mark(*base, 1, 1);
  const auto write = [&] {
    mark(*open(), 1, 2);
    return true;
  };
  std::vector<float> found;
  for (int i = 1; killBeforeCall(i, write); ++i) {
    found = read(*open());
    // read also compares the field with its range, so a mixture of 1 and 2 fails there.
    EXPECT_TRUE(found == std::vector{1.F} || found == std::vector{2.F}) << i;
    mark(*base, 1, 1);
  }
  EXPECT_THAT(found, ElementsAre(2));
  // Only the directory of the solution may be left in folder.
  EXPECT_EQ(std::distance(fs::directory_iterator(folder.path), {}), 1);
}
