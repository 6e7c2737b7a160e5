/*
 * Takes tables of rows through editing, applying, undoing and merging. LinkTable shows a vector of
 * Link as rows of two cells, and Network plays the object that owns such a vector: edit() fills a
 * table from it, and apply() carries the recorded row changes into it and hands back a table that
 * reverses them. A change to the cells of a filled row counts only once modifyRow() has recorded
 * it, so the order is fill, edit, record, apply. The later tests use TableProperty more directly,
 * for its change records, its limits, its cells and its selection.
 */
#include <gtest/gtest.h>

#include <random>
#include <string>
#include <vector>

#include "data/AttachmentProperty.h"
#include "data/AttributeType.h"
#include "data/DataSet.h"
#include "data/NodeNameProperty.h"
#include "data/NumericValue.h"
#include "data/RowTable.h"
#include "data/StringProperty.h"
#include "data/Units.h"
#include "support/FakeResolver.h"

using namespace zyndata;

namespace {

struct Link {
  std::string name;
  double length = 0;
  bool operator==(const Link&) const = default;
};
using Links = std::vector<Link>;

int keyOf(const Link&) { return 0; }  // a row is known by what it says

// Holds what a LinkTable needs while it is being constructed. Bases are built in the order they
// are listed, so Sheet has to stand before RowTable, whose constructor is handed set.
struct Sheet {
  struct : DataSet {
    std::unique_ptr<DataSet> clone() const override { return nullptr; }
    void fillPropertySheet(PropertySheet&) override {}
  } set;
  LengthUnit unit;
};

struct LinkTable : Sheet, RowTable<Link> {
  LinkTable() : RowTable(set, 147, "linkTable") {
    addColumn({"linkName", ValueType::text});
    addColumn({"length", unit});
  }
  // Fills the cells with initValue(), which leaves them loaded; edit() below uses setValue(),
  // which marks them as changed by the user.
  void show(const TableRow& row, const Link& link) const override {
    static_cast<StringProperty&>(*row[0]).initValue(link.name);
    static_cast<Number&>(*row[1]).initValue(link.length);
  }
  void read(const TableRow& row, Link& link) const override { link = read(row); }
  // The casts are unchecked and rely on the order of the addColumn() calls: cell 0 is the text and
  // cell 1 the number.
  static Link read(const TableRow& row) {
    return {static_cast<StringProperty&>(*row[0]).value, static_cast<Number&>(*row[1]).value};
  }
  static void edit(const TableRow& row, const Link& link) {
    static_cast<StringProperty&>(*row[0]).setValue(link.name);
    static_cast<Number&>(*row[1]).setValue(link.length);
  }
};

struct Network {
  std::unique_ptr<LinkTable> edit() const {
    auto table = std::make_unique<LinkTable>();
    table->fill(links);
    return table;
  }
  // The edited table goes, as it does after a command; what comes back undoes the change.
  std::unique_ptr<LinkTable> apply(std::unique_ptr<LinkTable> edited) { return applyShared(*edited); }
  // Leaves the edited table alive, so that several networks can take their changes from the same
  // one.
  std::unique_ptr<LinkTable> applyShared(LinkTable& edited) {
    // The copy has to be made before take(), which changes links in place; keep() needs both the
    // old and the new rows to fill the table for undoing.
    const Links before = links;
    take(edited, links);
    auto old = std::make_unique<LinkTable>();
    keep(*old, before, links);
    return old;
  }

  Links links{{"a", 1}, {"b", 2}, {"c", 3}};
};

RowChange next(TableProperty& table, bool& more) {
  RowChange change;
  EXPECT_TRUE(table.getNextRowChange(change, more));
  return change;
}

}  // namespace

TEST(TableProperty, EditsAreAppliedRowByRowAndUndone) {
  Network network;
  std::vector<std::unique_ptr<LinkTable>> kept;
  std::vector<Links> states{network.links};
  // After each call kept[i] reverses step i, states[i] holds the links before that step and
  // states[i + 1] those after it.
  const auto apply = [&](std::unique_ptr<LinkTable> edited) {
    kept.push_back(network.apply(std::move(edited)));
    states.push_back(network.links);
  };

  auto edited = network.edit();
  // A new row needs no modifyRow(): appendRow() has recorded it, and what is put into its cells
  // afterwards is still applied.
  LinkTable::edit(edited->appendRow(), {"d", 4});
  apply(std::move(edited));
  edited = network.edit();
  LinkTable::edit(*edited->getRow(0), {"A", 10});
  edited->modifyRow(0);
  apply(std::move(edited));
  edited = network.edit();
  // By now the links are A, b, c and d, so row 1 is b.
  edited->deleteRow(1);
  apply(std::move(edited));
  EXPECT_EQ(network.links, (Links{{"A", 10}, {"c", 3}, {"d", 4}}));

  // Applying an undo table gives a table that repeats the step, and applying that gives an undo
  // table again. Several rounds show that nothing gets lost in these exchanges.
  for (int round = 0; round < 3; ++round) {
    // Undoing runs from the last step to the first, since each table fits only the rows its own
    // step left behind. The decrement sits in the condition because an unsigned step could not
    // fall below 0 to end the loop.
    for (std::size_t step = kept.size(); step-- > 0;) {
      kept[step] = network.apply(std::move(kept[step]));
      EXPECT_EQ(network.links, states[step]);
    }
    for (std::size_t step = 0; step < kept.size(); ++step) {
      kept[step] = network.apply(std::move(kept[step]));
      EXPECT_EQ(network.links, states[step + 1]);
    }
  }
}

// Whatever is done to one table reaches each object as if that had been edited alone.
TEST(TableProperty, OneEditedTableServesObjectsOfAnyLength) {
  // The fixed seed makes a failing round come out the same on each run.
  std::mt19937 random(1);
  // end must not be 0, as the remainder would divide by zero; this is why old is checked before
  // below(old) is called.
  const auto below = [&](std::size_t end) { return random() % end; };
  for (int round = 0; round < 200; ++round) {
    std::vector<Network> networks(3);
    std::vector<Links> expected, before;
    std::vector<std::size_t> own;  // how many of the rows from before are left
    for (Network& network : networks) {
      network.links.resize(below(7));
      for (Link& link : network.links) link = {"old", static_cast<double>(below(100))};
      before.push_back(network.links);
      own.push_back(network.links.size());
    }
    expected = before;
    const auto edited = networks[0].edit();
    // Rows from the fill come first and new ones stand behind them, so an index below old always
    // means a row from the fill.
    std::size_t old = edited->getNumberOfRows();  // of the rows: a new one is changed and deleted where it stands
    for (std::size_t edits = 1 + below(5); edits > 0; --edits) {
      const Link link{"new", static_cast<double>(edits)};
      const std::size_t row = old > 0 ? below(old) : 0;
      const auto operation = old > 0 ? below(3) : 0;
      if (operation == 0) {
        // An empty row is appended, filled and recorded as modified, then another is appended and
        // deleted again. All this has to reach the objects as a single new row holding link.
        LinkTable::edit(edited->appendRow(), {});
        LinkTable::edit(*edited->getRow(edited->getNumberOfRows() - 1), link);
        edited->modifyRow(edited->getNumberOfRows() - 1);
        edited->appendRow();
        edited->deleteRow(edited->getNumberOfRows() - 1);
      } else if (operation == 1) {
        LinkTable::edit(*edited->getRow(row), link);
        edited->modifyRow(row);
      } else {
        edited->deleteRow(row);
        --old;
      }
      for (std::size_t i = 0; i < networks.size(); ++i) {
        Links& links = expected[i];
        if (operation == 0) links.push_back(link);
        // The edited table may be longer than this object. With 5 rows in the table and 2 here,
        // deleting row 3 changes nothing here. Deleting row 1 removes one from both, after which
        // row 1 of the table is a row this object never had, and own[i] is 1, so it is skipped.
        if (row >= own[i]) continue;  // a new row of this one stands there, if any
        if (operation == 1) links[row] = link;
        if (operation == 2) links.erase(links.begin() + static_cast<std::ptrdiff_t>(row)), --own[i];
      }
    }
    for (std::size_t i = 0; i < networks.size(); ++i) {
      auto kept = networks[i].applyShared(*edited);
      // Each pass undoes and then repeats the edit, so the second pass starts from expected again,
      // this time with a table that has been exchanged twice.
      for (int step = 0; step < 2; ++step) {
        EXPECT_EQ(networks[i].links, expected[i]) << round;
        kept = networks[i].apply(std::move(kept));
        EXPECT_EQ(networks[i].links, before[i]) << round;
        kept = networks[i].apply(std::move(kept));
      }
    }
  }
}

// In the edited table a new row stands last, wherever it was asked for.
TEST(TableProperty, FindsTheRowsBehindANewOne) {
  Network network;
  const auto edited = network.edit();
  LinkTable::edit(edited->addRow(0), {"new", 9});
  // Row 1 is still b, because the row asked for at 0 was put at index 3 of the edited table. In
  // the links b moves to index 2, so applying has to allow for the rows inserted before it.
  LinkTable::edit(*edited->getRow(1), {"B", 20});
  edited->modifyRow(1);
  edited->deleteRow(2);
  edited->addRow(1);
  auto undo = network.applyShared(*edited);
  // "new" goes in at 0, the empty row at 1 behind it, then follow a, the changed b, and no c.
  EXPECT_EQ(network.links, (Links{{"new", 9}, {}, {"a", 1}, {"B", 20}}));
  network.apply(std::move(undo));
  EXPECT_EQ(network.links, Network().links);
}

TEST(TableProperty, MakesTheCellsOfRowsThatSomebodyLooksAt) {
  struct Counting : LinkTable {
    // Notes the name of each row whose cells are filled, in order. shown is mutable because show()
    // is const.
    void show(const TableRow& row, const Link& link) const override { LinkTable::show(row, link), shown += link.name; }
    mutable std::string shown;
  } table, other;
  for (Counting* const each : {&table, &other}) each->fill({{"a", 1}, {"b", 2}, {"c", 3}, {"d", 4}});
  EXPECT_EQ(table.getNumberOfRows(), 4u);
  // Without b and with a new row in front, the table holds the new row, a, c and d.
  table.removeRow(1);
  table.createRowAt(0);
  EXPECT_EQ(LinkTable::read(*table.getRow(3)), (Link{"d", 4}));
  EXPECT_EQ(table.getRow(3), table.getRow(3));
  // Row 3 was asked for several times but filled once, and no other row was filled at all.
  EXPECT_EQ(table.shown, "d");
  EXPECT_TRUE(table.sharesUnseenRow(2, other));   // c
  EXPECT_FALSE(table.sharesUnseenRow(1, other));  // a and b
  // d no longer counts as unseen, row 0 is new, and index 9 is past the end.
  EXPECT_FALSE(table.sharesUnseenRow(3, other) || table.sharesUnseenRow(0, other) || table.sharesUnseenRow(9, other));
}

TEST(TableProperty, TellsTheLastEditAndWhatWasRecordedBefore) {
  LinkTable table;
  table.fill({{"a", 1}, {"b", 2}, {"c", 3}});
  RowChange change;
  EXPECT_FALSE(table.getLastRowChange(change));

  // There is no row 3, so nothing is recorded and the state stays as loaded.
  table.deleteRow(3);
  EXPECT_EQ(table.state, ValueState::loaded);
  table.deleteRow(1);
  // Clearing the table is not recorded as a row change: the last one remains the deletion of b.
  table.deleteAllRows();
  ASSERT_TRUE(table.getLastRowChange(change));
  EXPECT_EQ(change.operation, RowOperation::deleted);
  EXPECT_EQ(LinkTable::read(*change.row), (Link{"b", 2}));  // the change still holds it

  table.fill({{"a", 1}, {"b", 2}, {"c", 3}});
  // The new row stands last, at index 3, while the change index keeps the place it was asked for,
  // 0. The deletions from before the second fill no longer count.
  const TableRow& added = table.addRow(0);
  EXPECT_EQ(table.getRow(3), &added);
  EXPECT_EQ(table.getCurrentChangeRow(), &added);
  EXPECT_EQ(table.getCurrentChangeIndex(), 0u);
  EXPECT_FALSE(table.hasSeveralRowChanges());

  // Changes come out with the latest first. The repeated addition at 0 counts once, and the
  // deletion at 9 is dropped because the table has four rows. When one change is left it is handed
  // out again on each call, with more false.
  table.recordRowAdded(0);
  table.recordRowAdded(0);
  table.recordRowModified(2);
  table.recordRowDeleted(9);
  EXPECT_TRUE(table.hasSeveralRowChanges());
  const struct {
    std::size_t index;
    RowOperation operation;
    bool more;
  } expected[] = {{2, RowOperation::modified, true}, {0, RowOperation::added, false}, {0, RowOperation::added, false}};
  for (const auto& want : expected) {
    bool more;
    change = next(table, more);
    EXPECT_EQ(change.index, want.index);
    EXPECT_EQ(change.row.get(), table.getRow(want.index));
    EXPECT_EQ(change.operation, want.operation);
    EXPECT_EQ(more, want.more);
  }
  // The change that was already handed out does not count beside a newly recorded one.
  table.recordRowAdded(1);
  table.modifyRow(1);  // which is no record
  EXPECT_FALSE(table.hasSeveralRowChanges());
  // Here an index past the end is not dropped but recorded as a deletion.
  table.recordRowChange(7, false);
  ASSERT_TRUE(table.getLastRowChange(change));
  EXPECT_EQ(change.operation, RowOperation::deleted);
}

TEST(TableProperty, AnswersWhatTheEditorMayOffer) {
  struct Answers {
    bool append, insert, content, empty;
    bool operator==(const Answers&) const = default;
  };
  const struct {
    const char* name;
    std::size_t rows;
    bool complete, incompleteAllowed;
    Answers expected;
  } cases[] = {
      {"no row", 0, true, false, {true, true, false, true}},
      {"no row, incomplete ones allowed", 0, true, true, {true, true, false, true}},
      {"one incomplete row", 1, false, false, {false, true, false, true}},
      {"one incomplete row, allowed", 1, false, true, {true, false, true, false}},
      {"one complete row", 1, true, false, {true, true, true, false}},
      {"two incomplete rows", 2, false, false, {false, true, true, false}},
      {"as many rows as it takes", 3, true, true, {false, true, true, false}},
  };
  // Rows from fill() are complete, those from createRow() are not. One incomplete row counts as an
  // empty table unless incomplete rows are allowed, whereas two of them count as content.
  for (const auto& c : cases) {
    LinkTable table;
    table.setMaximumNumberOfRows(3);
    table.setIncompleteRowsAllowed(c.incompleteAllowed);
    if (c.complete) table.fill(Links(c.rows));
    while (table.getNumberOfRows() < c.rows) table.createRow();
    const Answers answers{table.canAppendRow(), table.canInsertRow(), table.hasContent(), table.isEffectivelyEmpty()};
    EXPECT_EQ(answers, c.expected) << c.name;

    // From here on the answers no longer depend on the case. canAddRow(true) passes over the fixed
    // count and also over the maximum, which the last case has reached.
    table.setRowCountFixed(true);
    EXPECT_FALSE(table.canAddRow(false));
    EXPECT_TRUE(table.canAddRow(true));
    table.setRowsCountAsContent(false);
    EXPECT_FALSE(table.hasContent());
    // A forced change outweighs the setting that rows do not count as content.
    table.setForceChanged(true);
    EXPECT_TRUE(table.hasContent());
  }
}

TEST(TableProperty, OfSeveralObjectsIsMergedOnlyWhereItAllowsThat) {
  LinkTable one, two, three;
  one.fill({{"a", 1}, {"b", 2}});
  two.fill({{"a", 1}, {"b", 5}});
  three.fill({{"a", 1}});
  one.setMergeable(true);
  // With equal row counts the tables are merged cell by cell: both second rows are called b, so
  // that cell stays loaded, but the lengths 2 and 5 make theirs mixed.
  EXPECT_TRUE(one.merge(two));
  EXPECT_EQ((*one.getRow(1))[0]->state, ValueState::loaded);
  EXPECT_EQ((*one.getRow(1))[1]->state, ValueState::mixed);
  // With two rows against one there are no pairs of cells to compare, so the table as a whole
  // becomes mixed, yet it stays valid.
  EXPECT_FALSE(one.merge(three));
  EXPECT_EQ(one.state, ValueState::mixed);
  EXPECT_TRUE(one.valid);

  // two was never made mergeable, so it becomes invalid instead of mixed.
  EXPECT_FALSE(two.merge(three));
  EXPECT_FALSE(two.valid);
}

TEST(TableProperty, MakesTheCellsOfItsColumns) {
  FakeResolver resolver;
  LengthUnit unit;
  unit.initValue(0);
  TableProperty table(1, "table");
  table.addColumn({"name", ValueType::text});
  table.addColumn({"choice", ValueType::enumeration});  // no cell can have it
  table.addColumn({"width", unit, above(0), atMost(1)});
  table.addColumn({"fluid", &resolver, AttributeType::fluid});
  table.addColumn({"on", ValueType::yesNo});
  table.addColumn({"count", ValueType::integer});
  table.addColumn({"node", &resolver});
  table.addColumn({"junction", ValueType::junctionName});
  // The enumeration column gets no cell, so from there on a cell's index is one less than its
  // column's: width is column 2 but cell 1, and node is column 6 but cell 5.
  TableRow& row = table.createRow();
  std::vector<ValueType> types;
  for (const Cell& cell : row) {
    types.push_back(cell->valueType);
    EXPECT_EQ(cell->key.name, "UNSEENSTRING");
    EXPECT_EQ(cell->propertyId, 0u);
  }
  EXPECT_EQ(types, (std::vector{ValueType::text, ValueType::number, ValueType::attachment, ValueType::yesNo,
                                ValueType::integer, ValueType::nodeName, ValueType::nodeName}));

  auto& width = static_cast<Number&>(*row[1]);
  unit.setValueFromString("mm");
  width.setValue(5);
  EXPECT_DOUBLE_EQ(width.value, 0.005);
  // The limits apply to the value in metres: 0 is excluded by above(0), and 1001 mm is 1.001 m,
  // more than atMost(1) allows.
  EXPECT_FALSE(width.setValue(0) || width.setValue(1001));

  auto& node = static_cast<NodeNameProperty&>(*row[5]);
  // The parent is set before it has any object. Outlet is accepted all the same, so the names are
  // looked up when needed and not when the parent is set.
  node.setParent(std::make_shared<SimpleNodeNamePropertyParent>(13, &resolver));
  resolver.addObject(13, "Outlet");
  EXPECT_TRUE(node.setValueFromString("Outlet"));
  EXPECT_EQ(node.getSelectedNode(), resolver.objects[0].object);
  EXPECT_EQ(table.getColumns()[2].getUnitName(), "mm");
  EXPECT_EQ(table.getColumns()[0].getUnitName(), "");
}

TEST(TableProperty, CanShowCellsOfAnotherObject) {
  Number width(1, "width");
  TableProperty table(1, "table");
  // width lives on the stack, so dropping the row must not delete it.
  table.createRow().push_back(Cell(&width, false));
  table.deleteAllRows();
  EXPECT_TRUE(width.setValue(1));
}

TEST(TableProperty, KeepsASelection) {
  TableProperty table(1, "table");
  EXPECT_EQ(table.getFirstSelectedRow(), -1);
  table.setSelectedRows({4, 1});
  // The first selected row is the one with the lowest index, whatever the order in which they were
  // given.
  EXPECT_EQ(table.getFirstSelectedRow(), 1);
  // Selecting one row replaces the whole selection, and -1 clears it.
  table.selectRow(2);
  EXPECT_TRUE(table.isRowSelected(2));
  EXPECT_FALSE(table.isRowSelected(4));
  table.selectRow(-1);
  EXPECT_TRUE(table.getSelectedRows().empty());
}
