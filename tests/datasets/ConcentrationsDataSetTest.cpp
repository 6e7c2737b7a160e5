/*
 * Tests the concentrations table through the data set that owns it: filling from a model entry,
 * writing edits back, cloning and placing on a property sheet. The fixture loads one active row
 * that has a fluid, and the tests then edit its cells or refill it. Filling and working out the
 * row's state are separate steps, so a test that changes a cell directly asks for the state update
 * itself.
 */
#include <gtest/gtest.h>

#include "data/AttributeType.h"
#include "datasets/ConcentrationsDataSet.h"
#include "support/FakeResolver.h"

using namespace zyndata;

namespace {

struct Concentrations : testing::Test {
  // The entry's 2 counts from one; the tests reach the same row with index 1.
  Concentrations() { fill({2, "Concentration 2", true, air}); }
  void fill(const ConcentrationEntry& entry) {
    set.resetAllStates();
    table.fillRow(entry);
    table.setLoaded();
    set.updateRowStates();
  }
  std::vector<std::string> offeredFluids() const {
    std::uint64_t chosen;
    std::vector<std::string> names;
    table.getFluidCell(1)->getChoices(chosen, names);
    return names;
  }

  // Declaration order matters: air and set are initialized from project, and the constructor body
  // already uses them.
  FakeResolver project;
  Interface::IProperty* air = project.addAttribute(AttributeType::fluid, "Air");
  ConcentrationsDataSet set{&project};
  ConcentrationsTableProperty& table = set.getConcentrationsTableProperty();
};

}  // namespace

TEST_F(Concentrations, AnActiveOneThatHasAFluidCannotBeLeftWithoutOne) {
  EXPECT_EQ(offeredFluids(), std::vector<std::string>{"Air"});
  table.getActiveCell(1)->setValue(false);
  table.updateRowState(1);
  EXPECT_EQ(offeredFluids(), (std::vector<std::string>{"noAttachment", "Air"}));
  EXPECT_FALSE(table.getActiveCell(1)->forceChanged);

  // An inactive row without a fluid has its active cell forced to changed. Loaded as active, the
  // same row has neither that flag nor the demand for a fluid.
  fill({2, "Concentration 2", false, nullptr});
  EXPECT_TRUE(table.getActiveCell(1)->forceChanged);
  fill({2, "Concentration 2", true, nullptr});
  EXPECT_FALSE(table.getActiveCell(1)->forceChanged);
  EXPECT_FALSE(table.getFluidCell(1)->attachmentRequired);
}

TEST_F(Concentrations, ChangesGoToTheModelAndBack) {
  ConcentrationEntry entry{2, "Concentration 2", true, air};
  ConcentrationsDataSet old(&project), older(&project);
  auto& oldTable = old.getConcentrationsTableProperty();
  // With nothing edited, applyRow answers false and leaves no row in the undo table.
  EXPECT_FALSE(table.applyRow(entry, oldTable));
  EXPECT_EQ(oldTable.getNumberOfRows(), 0u);

  table.getActiveCell(1)->setValue(false);
  table.getFluidCell(1)->setAttachment(nullptr, false);
  EXPECT_TRUE(table.applyRow(entry, oldTable));
  EXPECT_FALSE(entry.active);
  EXPECT_EQ(entry.fluid, nullptr);
  // Applying the undo table restores the entry, while older receives the values that this
  // replaces.
  EXPECT_TRUE(oldTable.applyRow(entry, older.getConcentrationsTableProperty()));
  EXPECT_TRUE(entry.active);
  EXPECT_EQ(entry.fluid, air);
}

TEST_F(Concentrations, AreOneTable) {
  EXPECT_EQ(set.getProperty(9600), &table);
  EXPECT_FALSE(table.hasContent());
  const auto clone = set.clone();
  const auto& fresh = dynamic_cast<ConcentrationsDataSet&>(*clone).getConcentrationsTableProperty();
  EXPECT_EQ(fresh.getColumns().size(), 3u);
  EXPECT_EQ(fresh.getNumberOfRows(), 0u);
  EXPECT_EQ(fresh.getAttributeResolver(), &project);

  PropertySheet sheet;
  set.fillPropertySheet(sheet);
  // The second fill must not put the table into the first group again, which still has one member.
  set.fillPropertySheet(sheet);
  std::vector<LogicalGroup*> groups;
  sheet.getGroups(groups);
  ASSERT_EQ(groups.size(), 2u);
  EXPECT_EQ(groups[0]->members.size(), 1u);
}
