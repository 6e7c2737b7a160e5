/*
 * Tests the data set of a die, whose power is uniform, a list of discrete sources or a grid,
 * depending on two type values. TestDie is the model: sheet() fills a data set from it, and take()
 * applies an edited one and answers the previous values for undo. The tests cover scaling, merged
 * selections, import of source files, problem marks from an owner and which properties are shown.
 */
#include <gmock/gmock.h>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/DieDataSet.h"
#include "support/ModelMessages.h"
#include "support/SheetLayout.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

using namespace zyndata;
using testing::ElementsAre;

namespace {

using Sources = std::vector<DieDiscreteSourceRecord>;

struct TestDie {
  // One list of pairs serves both directions: fill copies the die into a set, and apply carries
  // changes back while saving the old values.
  void exchange(Exchange& x, DataSet& all) {
    auto& set = dynamic_cast<DieDataSet&>(all);
    x(set.powerUniform, uniform);
    x(set.powerDissipationType, dissipation);
    x(set.sourceType, sourceType);
    x(set.discreteSources, sources);
    x(set.powerGrid, grid);
  }
  std::unique_ptr<DieDataSet> sheet() {
    auto set = std::make_unique<DieDataSet>(nullptr);
    fill(*this, *set);
    set->updateVisibility();
    return set;
  }
  std::unique_ptr<DataSet> take(DataSet& next) {
    // The clone exists before apply runs because apply writes the replaced values into it.
    std::unique_ptr<DataSet> previous = next.clone();
    DataChangeRecord record;
    apply(*this, next, *previous, record);
    return previous;
  }

  double uniform = 3;
  int dissipation = 1, sourceType = 0;
  // The fields are x start and end, y start and end, power and name, so this source has a power of
  // 2.
  Sources sources{{0, 0.01, 0, 0.01, 2, "core"}};
  DiePowerGrid grid{{1, 2}, 2, 1};
};

}  // namespace

TEST(DieDataSet, ScalesThePowerInForceAndGivesItBack) {
  TestDie die;
  // Dissipation 0 puts the uniform power in force. With dissipation 1, source type 0 selects the
  // discrete sources and 1 the grid. Scaling by 2 may change only the one in force: 3 to 6, 2 to
  // 4, or {1, 2} to {2, 4}.
  for (const auto& [dissipation, sourceType] : {std::pair(0, 0), {1, 0}, {1, 1}}) {
    die.dissipation = dissipation, die.sourceType = sourceType;
    const auto set = die.sheet();
    set->scalePower(2);
    const auto undo = die.take(*set);
    EXPECT_EQ(die.uniform, dissipation == 0 ? 6 : 3);
    EXPECT_EQ(die.sources[0].power, dissipation == 1 && sourceType == 0 ? 4 : 2);
    EXPECT_THAT(die.grid.powers, sourceType == 0 ? ElementsAre(1, 2) : ElementsAre(2, 4));
    die.take(*undo);
    EXPECT_EQ(die.uniform, 3);
    EXPECT_EQ(die.sources, TestDie().sources);
    EXPECT_EQ(die.grid, TestDie().grid);
  }
}

TEST(DieDataSet, LeavesSourcesThatDifferInASelection) {
  TestDie a, b;
  b.sources[0].power = 1;
  const auto both = a.sheet();
  both->merge(*b.sheet());
  // The merged sources have powers 2 and 1, so there is no common value to scale and both dies
  // keep their own.
  both->scalePower(2);
  a.take(*both), b.take(*both);
  EXPECT_EQ(a.sources[0].power, 2);
  EXPECT_EQ(b.sources[0].power, 1);
  b = a;
  const auto same = a.sheet();
  same->merge(*b.sheet());
  same->scalePower(2);
  // Only b takes the result. The other die still has a power of 2 and resets b below.
  b.take(*same);
  EXPECT_EQ(b.sources[0].power, 4);

  b = a;
  b.dissipation = 0;
  // The dies now differ in which power is in force, so scaling must change neither, whichever die
  // the merge starts from.
  for (const auto& [first, second] : {std::pair(&a, &b), {&b, &a}}) {
    const auto mixed = first->sheet();
    mixed->merge(*second->sheet());
    mixed->scalePower(2);
    a.take(*mixed), b.take(*mixed);
    EXPECT_EQ(a.sources[0].power, 2);
    EXPECT_EQ(b.uniform, 3);
  }
}

TEST(DieDataSet, NamesTheRowOfAFileThatIsNoSource) {
  const TemporaryDirectory folder;
  const std::string path = folder.path / "sources.csv";
  // The long number is 1 followed by 100,000 zeros, far beyond the range of a double. The good
  // line shows that .01 and 1e-2 are both accepted.
  const std::string longNumber = '1' + std::string(100'000, '0'), good = "cache,0,.01,0,1e-2,2.5\n";
  // The first field of a discrete source is its name, so 1e3x passes there although +12 does not.
  // A number must have digits after its point: 1. is refused. Rows count from one, and an empty
  // file is reported as row 1.
  const struct {
    int sourceType;
    std::string text;
    std::size_t badRow;  // 0: none
  } cases[] = {{0, good + "1e3x,0,1,0,1,007\n", 0},
               {0, good + "+12,0,1,0,1,1\n", 2},
               {0, good + good + "a,0,1,-1,1,1\n", 3},
               {0, "a,0,1,0,1,1.\n", 1},
               {0, "a,0,1,0,1\n", 1},
               {0, "a,0,1,0,1,1e999\n", 1},
               {0, "a,0,1,0,1," + longNumber + "\n", 1},
               {0, "a,0,1,0,1,4e38\n", 1},  // a number, but no power that the table can hold
               {0, "", 1},
               {1, "1,2\n3,4\n", 0},
               {1, "1e-3,2\n3,x\n", 2},
               {1, "1,-2\n", 1}};
  for (const auto& [sourceType, text, badRow] : cases) {
    SCOPED_TRACE(text.substr(0, 50));
    const ModelMessages messages;
    TestDie die;
    die.sourceType = sourceType;
    const auto set = die.sheet();
    writeTextFile(path, text);
    // The two tables have different types, so one branch is cast to their common base to give the
    // conditional a single type.
    DieSourceTable& table = sourceType == 1 ? static_cast<DieSourceTable&>(set->powerGrid) : set->discreteSources;
    EXPECT_EQ(table.importCsv(path), badRow == 0);
    EXPECT_EQ(set->getInvalidSourceRow(), badRow);
    EXPECT_EQ(messages.all.size(), badRow == 0 ? 0u : 1u);
    if (badRow != 0) {
      EXPECT_EQ(messages.all.at(0), (ModelMessage{18000, 1, 5, std::to_string(badRow)}));
    }
    die.take(*set);
    // A refused file must leave the die as it was built; an accepted one must change the sources
    // or the grid.
    EXPECT_EQ(die.sources == TestDie().sources && die.grid == TestDie().grid, badRow != 0);
  }
}

TEST(DieDataSet, AsksItsDieWhileThereIsOne) {
  TestDie die;
  const auto set = die.sheet();
  std::vector<unsigned> problems{7};
  // Without an owner the answer is false and the caller's list is left alone, 7 included.
  EXPECT_FALSE(set->collectProblemIds(problems));
  EXPECT_THAT(problems, ElementsAre(7));
  // The callbacks capture this pointer by reference, so setting it to null later acts as the die
  // going away.
  TestDie* found = &die;
  set->setOwner(
      [&](DieDataSet& again) {
        if (found) load(again.discreteSources, found->sources);
      },
      [&](const auto& sources, std::vector<unsigned>& marks) {
        // Index 1 is the x end. At 0.01 it is above the limit of 0.005 and gets mark 1; at 0.001
        // it gets 0 and the answer becomes true.
        marks.at(0) = found && sources.at(0)[1] > 0.005;
        return found && marks[0] == 0;
      });
  EXPECT_FALSE(set->collectProblemIds(problems));
  EXPECT_THAT(problems, ElementsAre(1));
  die.sources[0].xEnd = 0.001;
  // The set holds its own copy of the sources, so the new x end is not seen until update loads it.
  set->update();
  EXPECT_TRUE(set->collectProblemIds(problems));
  found = nullptr;
  set->update();
  // With the die gone, update has nothing to load but still leaves the table in its loaded state.
  EXPECT_EQ(set->discreteSources.state, ValueState::loaded);
  EXPECT_FALSE(set->collectProblemIds(problems));
  EXPECT_THAT(problems, ElementsAre(0));
}

TEST(DieDataSet, ShowsThePowerInForce) {
  DieDataSet set(nullptr);
  const auto shown = [&](unsigned dissipation, unsigned sourceType) {
    set.powerDissipationType.value = dissipation, set.sourceType.value = sourceType;
    set.updateVisibility();
    std::vector<unsigned> ids;
    for (const unsigned id : {155, 156, 158, 262, 263}) {
      if (set.getProperty(id)->visibility == Visibility::shown) ids.push_back(id);
    }
    return ids;
  };
  // Source type 1 has no effect here, since uniform power hides the choice between sources and
  // grid.
  EXPECT_THAT(shown(0, 1), ElementsAre(155));
  EXPECT_THAT(shown(1, 0), ElementsAre(156, 158, 262));
  EXPECT_THAT(shown(1, 1), ElementsAre(156, 158, 263));
  EXPECT_EQ(layoutOf(set)[1],
            "constructionData_Die: UNSEEN_STRING dieMaterial powerDissipationType nonUniformSource sourceType "
            "powerUniform sourceDefinitionDiscrete sourceDefinitionTotal powerNonUniform");
}
