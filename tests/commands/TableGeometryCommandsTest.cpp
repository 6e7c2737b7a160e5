// On nodes with a list of links, which a table of one column shows.
#include <gtest/gtest.h>

#include "commands/CommandManager.h"
#include "commands/TableGeometryCommands.h"
#include "support/FakeApplication.h"
#include "support/ScriptRun.h"

namespace {

using zynscript::Outcome;
using Links = std::vector<std::string>;

// Carries two things: an edit, as the rows of the table, or undo data, as a whole list in
// previous. Networks::apply looks at previous to tell them apart.
struct LinkDataSet : zyndata::Cloned<LinkDataSet, zyndata::DataSet> {
  explicit LinkDataSet(zyndata::AttributeResolver* resolver = nullptr) : Cloned(resolver) {
    links.addColumn({"name", zyndata::ValueType::text});
    links.setMergeable(true);
    links.setMaximumNumberOfRows(most);
    // Read once, at construction: a change of keepsRows reaches only the sets made after it.
    links.setRowCountFixed(keepsRows);
  }
  void fill(const Links& names) {
    for (const std::string& name : names) nameOf(links.createRow()).initValue(name);
    links.setLoaded();
  }
  static zyndata::StringProperty& nameOf(const zyndata::TableRow& row) {
    // The only column is a text column, which is what makes the cast to StringProperty hold.
    return static_cast<zyndata::StringProperty&>(*row[0]);
  }
  void fillPropertySheet(zyndata::PropertySheet& sheet) override { layOut(sheet, group, links); }

  static constexpr std::size_t most = 5;
  static inline bool keepsRows = false;
  zyndata::TableProperty links{*this, 2, "links"};
  zyndata::LogicalGroup group{"links", "Object"};
  std::optional<Links> previous;  // undo data
};

class Networks final : public PlateManager {
 public:
  using KeptData = zyncoreinterface::KeptData;

  // Shows the list of the first node alone, so nodes must not be empty. The same set is later
  // applied to every node, although their lists may differ in length.
  void getSelectionDependantState(const Nodes& nodes, zyncoreinterface::SelectionDependantState& filled) override {
    auto set = std::make_unique<LinkDataSet>();
    set->fill(links[nodes.front()->getNodeName()]);
    filled.setDataSet(std::move(set));
  }
  bool setData(const Nodes& nodes, zyndata::DataSet& set, KeptData& replaced) override {
    for (auto* node : nodes) apply(*node, set, replaced);
    return true;
  }
  // Serves undo and redo alike: each entry goes to the node with its id, and what it replaces is
  // handed back for the opposite step.
  bool setData(const KeptData& kept, KeptData& replaced) override {
    for (const auto& entry : kept) apply(*getGuiNodeInterface(entry.id), *entry.dataSet, replaced);
    return true;
  }

  std::map<std::string, Links> links;  // by the name of the node

 private:
  // Keeps the whole old list for the undo, then builds the new one from the rows that the table
  // arranges for a list of this length. A row with cells gives its name from the set; one without
  // cells keeps the node's own name at its former place. Deleting row 1 of a, b, c thus has to
  // leave the former rows 0 and 2, which gives a, c.
  void apply(zyncoreinterface::GuiInterface& node, zyndata::DataSet& set, KeptData& replaced) {
    Links& names = links[node.getNodeName()];
    auto old = std::make_unique<LinkDataSet>();
    // Copied before names is assigned below, as names refers to the list itself.
    old->previous = names;
    // Throws std::bad_cast for any other kind of set, since the cast is to a reference.
    const auto& next = dynamic_cast<LinkDataSet&>(set);
    Links edited;
    for (const auto& [former, cells] : next.links.arrangeRows(names.size())) {
      edited.push_back(cells ? LinkDataSet::nameOf(*cells).value : names[former]);
    }
    // With undo data the list built above is dropped and the kept one takes its place whole, so an
    // undo does not depend on which rows were edited.
    names = next.previous.value_or(edited);
    replaced.push_back({node.getId(), std::move(old)});
  }
};

struct TableGeometryCommands : testing::Test {
  struct Application final : zyninterface::GuiInterfaceManager {
    Networks& getGuiGeometryNodeInterfaceManager() override { return geometry; }
    Networks geometry;
  };

  Application application;
  zyncmd::CommandManager commands{application};
  // References into the map, which stay good when further nodes are added. The tests read the
  // result of a command through them, and also write to them to set up a list without a command.
  Links &first = application.geometry.links["A"], &second = application.geometry.links["B"];

  TableGeometryCommands() {
    // The names must be those used as keys above, as Networks finds a list by the name of its
    // node.
    for (const char* name : {"A", "B"}) application.geometry.root.add(name);
    first = {"a", "b", "c"}, second = {"x"};
  }
};

// One row number meets tables of different length: row 1 or 2 exists in A but not in B, whose list
// must then stay as it is, whichever is named first. A new row goes to the end of both.
TEST_F(TableGeometryCommands, ChangeTheTableOfEachNode) {
  const struct {
    const char* element;
    Links first, second;
  } cases[] = {
      {"<table_create_row_geometry property_name='links'><geometry_name name='A'/><geometry_name name='B'/>"
       "</table_create_row_geometry>",
       {"a", "b", "c", ""},
       {"x", ""}},
      {"<table_delete_row_geometry property_name='links' row='1'><geometry_name name='A'/><geometry_name name='B'/>"
       "</table_delete_row_geometry>",
       {"a", "c"},
       {"x"}},
      {"<table_delete_row_geometry property_name='links' row='2'><geometry_name name='B'/><geometry_name name='A'/>"
       "</table_delete_row_geometry>",  // which the first of them does not have
       {"a", "b"},
       {"x"}},
      {"<table_create_row_geometry property_name='links'><geometry_name name='B'/><geometry_name name='A'/>"
       "</table_create_row_geometry>",
       {"a", "b", "c", ""},
       {"x", ""}},
      {"<table_modify_row_geometry property_name='links' row='2' column='0' new_value='d'><geometry_name name='A'/>"
       "</table_modify_row_geometry>",
       {"a", "b", "d"},
       {"x"}},
  };
  // Copies, because first and second change with every command.
  const Links firstBefore = first, secondBefore = second;
  for (const auto& [element, firstAfter, secondAfter] : cases) {
    const ScriptRun run(commands, element);
    EXPECT_EQ(run.last, Outcome::done) << element << run.reason;
    // The first round looks at the change as done, the second as redone. Each round ends with a
    // redo, so one more undo after the loop returns both lists to their start for the next case.
    for (int step = 0; step < 2; ++step) {  // done, and redone
      EXPECT_TRUE(first == firstAfter && second == secondAfter) << element;
      commands.undo();
      EXPECT_TRUE(first == firstBefore && second == secondBefore) << element;
      commands.redo();
    }
    commands.undo();
  }

  // A table that is full takes no new row from a script either.
  const std::string create =
      "<table_create_row_geometry property_name='links'><geometry_name name='A'/>"
      "</table_create_row_geometry>";
  // Written past the commands, so there is no step to undo and the list is put back by hand below.
  // Five entries are as many as the table may have.
  first.assign(LinkDataSet::most, "full");
  const ScriptRun full(commands, create);
  EXPECT_EQ(full.last, Outcome::notTaken);
  EXPECT_EQ(full.reason, "\"links\" takes no more rows");
  EXPECT_EQ(first.size(), LinkDataSet::most);
  first = firstBefore;

  const char* const noRow =
      "<table_delete_row_geometry property_name='links' row='all'><geometry_name "
      "name='A'/></table_delete_row_geometry>";
  // A row that is not a number is reported as an incomplete element, not as a row that the table
  // lacks.
  EXPECT_EQ(ScriptRun(commands, noRow).last, Outcome::incompleteElement);
  EXPECT_EQ(first, firstBefore);

  // Here no named node has the row, so the command is turned down; above, one node that had it was
  // enough.
  const ScriptRun missing(commands,
                          "<table_delete_row_geometry property_name='links' row='7'><geometry_name name='A'/>"
                          "</table_delete_row_geometry>");
  EXPECT_EQ(missing.last, Outcome::notTaken);
  EXPECT_EQ(missing.reason, "\"links\" has no row 7");
  EXPECT_EQ(first, firstBefore);

  // Has to be set before the run, which makes the data set that reads it. It is static, so it is
  // cleared straight after, before anything is checked, and does not reach other cases.
  LinkDataSet::keepsRows = true;
  const ScriptRun fixed(commands,
                        "<table_delete_row_geometry property_name='links' row='0'><geometry_name name='A'/>"
                        "</table_delete_row_geometry>");
  LinkDataSet::keepsRows = false;
  EXPECT_EQ(fixed.reason, "\"links\" keeps its rows");
  EXPECT_EQ(first, firstBefore);
}

// Three edits are made as a user would make them, each in the table first and then registered. The
// log they leave must do the same again when it is run as a script.
TEST_F(TableGeometryCommands, LogWhatWasEditedInTheSheet) {
  auto& geometry = application.geometry;
  std::string script;
  commands.setLog([&](const zynscript::XMLNode& element) { script += zynscript::writeXML(element); });
  // Selects A anew and returns the table of the current data set, so an edit starts from the list
  // that the last command left.
  const auto edit = [&]() -> zyndata::TableProperty& {
    geometry.select(geometry.findByName("A"));
    return dynamic_cast<LinkDataSet*>(geometry.state.getDataSet())->links;
  };
  // A pointer, since it is set to another table for each edit. The list goes from a, b, c to b, c,
  // then gets an empty third row, which is row 2 and becomes d.
  zyndata::TableProperty* table = &edit();
  table->deleteRow(0);
  commands.registerCommand(std::make_unique<zyncmd::TableDeleteRowGeometryCommand>(*table, 0));
  table = &edit();
  table->appendRow();
  commands.registerCommand(std::make_unique<zyncmd::TableCreateRowGeometryCommand>(*table));
  table = &edit();
  LinkDataSet::nameOf(*table->getRow(2)).setValue("d");
  table->modifyRow(2);
  commands.registerCommand(std::make_unique<zyncmd::TableModifyRowGeometryCommand>(*table, 2, 0));
  const Links after{"b", "c", "d"};
  EXPECT_EQ(first, after);

  first = {"a", "b", "c"};
  // With nothing selected, the script has to find A by the name that was logged.
  geometry.selection.clear();
  EXPECT_EQ(ScriptRun(commands, script).last, Outcome::done);
  EXPECT_EQ(first, after);
}

}  // namespace
