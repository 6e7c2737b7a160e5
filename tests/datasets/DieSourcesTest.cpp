/*
 * Tests the two tables that describe the power of a die, a list of discrete sources and a grid,
 * and the sheet entry that leads to the list. DieSet is a small data set that holds both with
 * their units and division counts, and its validate() can be told to refuse. The tests check that
 * names stay unique, that values are stored independently of the units shown, and that a refused
 * import leaves the old content. An import holds the rows it has read while validate() runs and
 * drops them afterwards.
 */
#include <gtest/gtest.h>

#include "data/DataSet.h"
#include "data/StringProperty.h"
#include "datasets/DieDiscreteSourceProperty.h"
#include "datasets/DieSourceProperty.h"
#include "datasets/DieTotalCoverageSourceProperty.h"
#include "support/ModelMessages.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

using namespace zyndata;

namespace {

using Powers = std::vector<double>;

struct DieSet : DataSet {
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  void fillPropertySheet(PropertySheet&) override {}
  bool validate() override {
    // Counts the rows held at this moment, which shows a test that validation ran before they were
    // dropped.
    validated = sources.getCsvRows().size() + grid.getCsvRows().size();
    return accepts;
  }
  bool collectProblemIds(std::vector<unsigned>& codes) override {
    // One code per source: 1 if its x range is reversed, otherwise 0.
    for (const auto& [xStart, xEnd, yStart, yEnd] : sources.getSourceRectangles()) codes.push_back(xStart > xEnd);
    return false;
  }

  // The units and counts come before the tables, and sources before sourceEntry, because the later
  // members are constructed with references to the earlier ones.
  PowerUnit powerUnit{*this, 152};
  LengthUnit lengthUnit{*this, 131};
  Count numberInX{*this, 161, "numberInX0Direction", above(0)}, numberInY{*this, 162, "numberInY0Direction", above(0)};
  DieDiscreteSourceProperty sources{*this, 159, "sourceDefinitionDiscreteTable", powerUnit, lengthUnit};
  DieTotalCoverageSourceProperty grid{*this, 160, "sourceDefinitionTotalTable", powerUnit, numberInX, numberInY};
  DieSourceProperty sourceEntry{*this, 262, "sourceDefinitionDiscrete", sources};
  bool accepts = true;
  std::size_t validated = 0;
};

class DieSources : public testing::Test {
 protected:
  std::string file(const std::string& text) {
    const auto path = folder.path / "sources.csv";
    // Each call overwrites the same file, so a path answered earlier then leads to the new text.
    writeTextFile(path, text);
    return path.string();
  }
  std::string nameIn(std::size_t row) const {
    return static_cast<StringProperty&>(*(*die.sources.getRow(row))[0]).value;
  }
  Powers powers() {
    Powers values;
    // getPowerValues answers false for a grid that is only loaded, so the grid is marked as
    // modified first.
    die.grid.setModified();
    die.grid.getPowerValues(values);
    return values;
  }

  TemporaryDirectory folder;
  ModelMessages messages;
  DieSet die;
};

}  // namespace

TEST_F(DieSources, EveryNewSourceHasANameOfItsOwn) {
  die.sources.appendRow();
  die.sources.appendRow();
  die.sources.appendRow();
  EXPECT_EQ(nameIn(2), "DiscreteSource3");
  EXPECT_TRUE(die.sources.isRowSelected(2));
  // The fourth row would be DiscreteSource4, which is taken, so it becomes 5. The fifth then
  // starts at 5 and moves on to 6, as the comparison is case-sensitive and discretesource6 does
  // not block it.
  static_cast<StringProperty&>(*(*die.sources.getRow(0))[0]).setValue("DiscreteSource4");
  static_cast<StringProperty&>(*(*die.sources.getRow(1))[0]).setValue("discretesource6");
  die.sources.appendRow();
  die.sources.appendRow();
  EXPECT_EQ(nameIn(3), "DiscreteSource5");
  EXPECT_EQ(nameIn(4), "DiscreteSource6");
  EXPECT_FALSE(static_cast<Number&>(*(*die.sources.getRow(4))[5]).setValue(-1));
}

TEST_F(DieSources, GoToTheDieInItsOwnUnits) {
  const std::vector<DieDiscreteSourceRecord> held{{0, 0.01, 0, 0.02, 2.5, "core"}, {0.01, 0.02, 0, 0.02, 1, "cache"}};
  die.sources.setSources(held);
  std::vector<DieDiscreteSourceRecord> taken;
  EXPECT_FALSE(die.sources.getChangedSources(taken));
  die.lengthUnit.setValueFromString("mm");
  auto& xEnd = static_cast<Number&>(*(*die.sources.getRow(0))[2]);
  double shown = 0;
  xEnd.getValue(shown);
  EXPECT_DOUBLE_EQ(shown, 10);
  // Changing the unit alters only what is shown. The records taken after this must equal the ones
  // set, so x end is 0.01 again and not 10.
  die.sources.modifyRow(0);
  ASSERT_TRUE(die.sources.getChangedSources(taken));
  EXPECT_EQ(taken, held);

  die.sources.scalePower(2);
  static_cast<StringProperty&>(*(*die.sources.getRow(0))[0]).setValue(std::string(40, 'n'));
  die.sources.fillSourceRecords(taken);
  EXPECT_DOUBLE_EQ(taken[0].power, 5);
  EXPECT_EQ(taken[0].name.size(), 32u);

  die.sources.deleteRow(0);
  EXPECT_EQ(nameIn(0), "cache");
  // Deleting a row leaves an empty change row, not the cells of the deleted one.
  EXPECT_TRUE(die.sources.getCurrentChangeRow()->empty());
}

TEST_F(DieSources, SayWhichNameIsTooLong) {
  // 32 characters are just allowed and 33 are one too many, so only the second name is cut and
  // only one message appears.
  die.sources.setSources({{0, 0.01, 0, 0.02, 1, std::string(32, 'f')}, {0, 0.01, 0, 0.02, 1, std::string(33, 'n')}});
  die.sources.setModified();
  std::vector<DieDiscreteSourceRecord> taken;
  ASSERT_TRUE(die.sources.getChangedSources(taken));
  EXPECT_EQ(taken[1].name, std::string(32, 'n'));
  ASSERT_EQ(messages.all.size(), 1u);
  EXPECT_EQ(messages.all[0].text,
            "the name of a source has at most 32 characters, so it is now \"" + taken[1].name + '"');
}

TEST_F(DieSources, ComeFromAFileInTheUnitsShown) {
  die.lengthUnit.setValueFromString("mm");
  die.powerUnit.setValueFromString("mW");
  // In mm and mW, 10 becomes 0.01 and 2500 becomes 2.5. The y start of -5 is raised to 0, whereas
  // the reversed x range from 20 to 10 is kept and flagged as a problem.
  ASSERT_TRUE(die.sources.importCsv(file("core,0,10,0,20,2500\ncache,20,10,-5,20,1000\n")));
  std::vector<DieDiscreteSourceRecord> taken;
  ASSERT_TRUE(die.sources.getChangedSources(taken));
  EXPECT_EQ(taken,
            (std::vector<DieDiscreteSourceRecord>{{0, 0.01, 0, 0.02, 2.5, "core"}, {0.02, 0.01, 0, 0.02, 1, "cache"}}));
  EXPECT_EQ(die.sources.getProblemFlags(), (std::vector<unsigned>{0, 1}));
  EXPECT_EQ(die.validated, 2u);
  EXPECT_TRUE(die.sources.getCsvRows().empty());

  // The lines of the file are the rows of the grid, so two lines of three values set numberInX to
  // 3 and numberInY to 2.
  ASSERT_TRUE(die.grid.importCsv(file("1000,2000,3000\n4000,5000,6000\n")));
  EXPECT_EQ(powers(), (Powers{1, 2, 3, 4, 5, 6}));
  EXPECT_EQ(die.numberInX.value, 3);
  EXPECT_EQ(die.numberInY.value, 2);
}

TEST_F(DieSources, StayWhenAFileIsRefused) {
  die.sources.setSources({{0, 1, 0, 1, 1, "core"}});
  die.grid.setPowerValues({1, 2}, 2, 1);
  // With a limit of two rows, the three-row file below is refused at row 3.
  die.sources.setMaximumNumberOfRows(2);
  const struct {
    const char* name;
    DieSourceTable& table;
    const char* text;
    ModelMessage told;
  } cases[] = {
      {"five fields", die.sources, "a,0,1,0,1\n", {18000, 1, 5, "1"}},
      {"too many rows", die.sources, "a,0,1,0,1,1\nb,0,1,0,1,1\nc,0,1,0,1,1\n", {18000, 1, 5, "3"}},
      {"an empty line first", die.grid, "\n1,2\n3,4\n", {18000, 1, 5, "1"}},
      {"lines that differ", die.grid, "1,2\n3\n", {18000, 1, 3, "2"}},  // the reader's own refusal
      {"no line at all", die.grid, "", {18000, 1, 5, "1"}},
  };
  for (const auto& c : cases) {
    messages.all.clear();
    EXPECT_FALSE(c.table.importCsv(file(c.text))) << c.name;
    EXPECT_EQ(messages.all, std::vector{c.told}) << c.name;
    // A refusal must not leave the table marked as changed, or the old content would be taken for
    // an edit.
    EXPECT_EQ(c.table.state, ValueState::loaded) << c.name;
    EXPECT_EQ(c.table.getNumberOfRows(), 1u) << c.name;
    EXPECT_TRUE(c.table.getCsvRows().empty()) << c.name;
  }
  messages.all.clear();
  // When the data set refuses, the import answers false without a message and does not count as
  // failed. A file that cannot be read does.
  die.accepts = false;
  EXPECT_FALSE(die.grid.importCsv(file("1\n")));
  EXPECT_FALSE(die.grid.hasImportFailed());
  EXPECT_TRUE(messages.all.empty());
  EXPECT_FALSE(die.grid.importCsv((folder.path / "none.csv").string()));
  EXPECT_TRUE(die.grid.hasImportFailed());
  EXPECT_EQ(powers(), (Powers{1, 2}));
}

TEST_F(DieSources, AGridKeepsItsPowersWhenItsDivisionsChange) {
  // Two columns and three rows: {1, 2}, {3, 4}, {5, 6}. The third column adds zeros and shrinking
  // to two rows drops 5 and 6. One column then leaves 1 and 3, the new third row adds 0, and
  // scaling gives 2, 6, 0.
  die.grid.setPowerValues({1, 2, 3, 4, 5, 6}, 2, 3);
  Powers values;
  EXPECT_FALSE(die.grid.getPowerValues(values));
  die.grid.growColumns(3);
  die.grid.shrinkRows(2);
  EXPECT_EQ(powers(), (Powers{1, 2, 0, 3, 4, 0}));
  die.grid.shrinkColumns(1);
  die.grid.growRows(3);
  die.grid.scalePower(2);
  EXPECT_EQ(powers(), (Powers{2, 6, 0}));
  // The widths passed in are replaced, not extended: one column gives one width.
  std::vector<unsigned> widths{1, 2};
  EXPECT_TRUE(die.grid.getColumnWidths(widths));
  EXPECT_EQ(widths, std::vector{70u});
}

TEST_F(DieSources, AGridThatItsValuesDoNotFillHasNoCell) {
  // The shift needs a 64-bit size_t. There the product of two such sizes wraps to 0, so
  // multiplying columns by rows cannot show whether the values fill the grid.
  constexpr std::size_t huge = std::size_t{1} << 32;
  const struct {
    std::size_t columns, rows, madeColumns;
  } cases[] = {{3, 2, 3}, {huge, huge, 0}, {0, huge, 0}, {100'001, 1, 0}};
  for (const auto& c : cases) {
    // Five values do not fill 3 by 2 cells, so the columns are made but no row is. The other sizes
    // make no columns either, 100,001 columns by one row included.
    die.grid.setPowerValues({1, 2, 3, 4, 5}, c.columns, c.rows);
    EXPECT_EQ(die.grid.getColumns().size(), c.madeColumns);
    EXPECT_EQ(die.grid.getNumberOfRows(), 0u);
    EXPECT_EQ(die.grid.state, ValueState::loaded);
  }
}

TEST_F(DieSources, AreReachedThroughTheirEntryInTheSheet) {
  // The list starts with an entry to show that the table is appended and nothing already collected
  // is lost.
  std::vector<Property*> related{&die.powerUnit};
  die.sourceEntry.collectRelatedProperties(related);
  EXPECT_EQ(related, (std::vector<Property*>{&die.powerUnit, &die.sources}));

  DieSet other;
  other.sourceEntry.setStoredValue(true);
  EXPECT_TRUE(die.sourceEntry.merge(other.sourceEntry));
  // Merging with a hidden entry answers false and hides this one too.
  other.sourceEntry.setVisible(false);
  EXPECT_FALSE(die.sourceEntry.merge(other.sourceEntry));
  EXPECT_EQ(die.sourceEntry.visibility, Visibility::hidden);
}
