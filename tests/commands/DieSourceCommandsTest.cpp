// On dies that are their data set's values alone.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "commands/CommandManager.h"
#include "commands/DieSourceCommands.h"
#include "data/Exchange.h"
#include "datasets/DieDataSet.h"
#include "support/FakeApplication.h"
#include "support/ScriptRun.h"

namespace {

using zyndata::DieDataSet;
using zyndata::DiePowerGrid;
using zynscript::Outcome;

// Runs the commands that replace a die's discrete sources or its power grid on two dies kept as
// plain values, so that a whole die can be compared with ==. The fake manager fills a data set
// from a die when a command asks for one, and applies a data set to a die while it keeps the
// replaced values for undo. The tests run a script on both dies, undo and redo it, then replay a
// command from its own log. They also give input that has to be refused and check that both dies
// stay as they were.
struct Die {
  std::vector<zyndata::DieDiscreteSourceRecord> sources{{.power = 1, .name = "old"}};
  DiePowerGrid grid{{1, 2}, 2, 1};
  int columns = 2, rows = 1;
  unsigned powerUnit = 0, lengthUnit = 0;

  // Pairs a property of the data set with the member that holds its value. A member without a pair
  // here would still take part in == but would not travel to or from a data set.
  void exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
    auto& set = dynamic_cast<DieDataSet&>(all);
    x(set.powerUnit, powerUnit);
    x(set.sizeLengthUnit, lengthUnit);
    x(set.numberInX0Direction, columns);
    x(set.numberInY0Direction, rows);
    x(set.discreteSources, sources);
    x(set.powerGrid, grid);
  }
  bool operator==(const Die&) const = default;
};

class Dies final : public PlateManager {
 public:
  using KeptData = zyncoreinterface::KeptData;

  void getSelectionDependantState(const Nodes& nodes, zyncoreinterface::SelectionDependantState& filled) override {
    auto set = std::make_unique<DieDataSet>(nullptr);
    // With several nodes selected, the front one alone decides the values. The list must not be
    // empty, and a name that the map lacks gets a die with the default values.
    fill(dies[nodes.front()->getNodeName()], *set);
    filled.setDataSet(std::move(set));
  }
  bool setData(const Nodes& nodes, zyndata::DataSet& set, KeptData& replaced) override {
    for (auto* node : nodes) apply(*node, set, replaced);
    return true;
  }
  // Puts back data sets kept by an earlier call, each on the node whose id it carries. What they
  // displace lands in replaced, so the result can serve the step in the opposite direction.
  bool setData(const KeptData& kept, KeptData& replaced) override {
    for (const auto& entry : kept) apply(*getGuiNodeInterface(entry.id), *entry.dataSet, replaced);
    return true;
  }

  std::map<std::string, Die> dies;  // by the name of the node

 private:
  // Both overloads of setData end here. The old values go into a data set of their own, which is
  // handed over together with the node's id, so that the entry can be applied to the same node
  // later.
  void apply(zyncoreinterface::GuiInterface& node, zyndata::DataSet& set, KeptData& replaced) {
    auto old = std::make_unique<DieDataSet>(nullptr);
    FlagRecord nobodyAsks;
    zyndata::apply(dies[node.getNodeName()], set, *old, nobodyAsks);
    replaced.push_back({node.getId(), std::move(old)});
  }
};

struct DieSourceCommands : testing::Test {
  struct Application final : zyninterface::GuiInterfaceManager {
    Dies& getGuiGeometryNodeInterfaceManager() override { return geometry; }
    Dies geometry;
  };

  Application application;
  zyncmd::CommandManager commands{application};
  // References into a std::map stay valid when other entries are added, so both can be held for
  // the whole test. Using [] also creates the two dies with their default values, equal to before.
  Die &first = application.geometry.dies["A"], &second = application.geometry.dies["B"];
  const Die before;

  DieSourceCommands() {
    for (const char* name : {"A", "B"}) application.geometry.root.add(name);
  }
  ScriptRun run(const std::string& name, const std::string& attributes, const std::string& content) {
    return ScriptRun(commands, '<' + name + ' ' + attributes + "><geometry_name name='A'/><geometry_name name='B'/>" +
                                   content + "</" + name + '>');
  }
  // Made by a window for the first die, the command's log makes the same of the other.
  template <class Command>
  void expectRepeatedByLog(zyndata::DieSourceProperty DieDataSet::*edited) {
    auto& geometry = application.geometry;
    std::string log;
    commands.setLog([&](const zynscript::XMLNode& element) { log = zynscript::writeXML(element); });
    geometry.select(geometry.findByName("A"));
    auto& set = dynamic_cast<DieDataSet&>(*geometry.state.getDataSet());
    set.powerUnit.setValueFromString("kW");
    set.sizeLengthUnit.setValueFromString("in");
    (set.*edited).getTableProperty().markModified();
    commands.registerCommand(std::make_unique<Command>(set.*edited));
    const Die after = first;
    // The die holds kW as 6, which shows that the edit made in the data set reached it.
    EXPECT_EQ(after.powerUnit, 6u);
    // The die returns to its start and nothing stays selected, so the replay has to take both the
    // die and the values from the log.
    first = before;
    geometry.selection.clear();
    const ScriptRun replay(commands, log);
    EXPECT_EQ(replay.last, Outcome::done) << log << replay.reason;
    EXPECT_EQ(first.sources, after.sources);
    EXPECT_EQ(first.grid, after.grid);
    EXPECT_EQ(first.powerUnit, after.powerUnit);
  }
};

TEST_F(DieSourceCommands, ReplaceTheDiscreteSources) {
  const std::string name = "modify_die_discrete_source";
  const std::string units = "property_name='sourceDefinitionDiscrete' power_unit='mW' length_unit='mm'";
  const std::string sources =
      "<discrete_source source_name='Core' x_start='1' x_end='3' y_start='0' y_end='2.5' power_value='1500'/>"
      "<discrete_source source_name='Cache' x_end='1'/>";
  const auto made = run(name, units, sources);
  EXPECT_EQ(made.last, Outcome::done);
  EXPECT_THAT(made.reason, testing::HasSubstr("in line 1 has no \"power_value\", which counts as 0"));
  // The second pass repeats the checks on the state that redo made. The loop ends with a redo, so
  // the new sources are in place for the replay check below.
  for (int step = 0; step < 2; ++step) {
    ASSERT_EQ(second.sources.size(), 2u);
    // 1500 mW is kept as 1.5, and the y_end of 2.5 mm as 0.0025: the dies hold W and m whatever
    // units the script uses.
    EXPECT_DOUBLE_EQ(second.sources[0].power, 1.5);
    EXPECT_DOUBLE_EQ(second.sources[0].yEnd, 0.0025);
    EXPECT_EQ(second.sources[1].name, "Cache");
    EXPECT_EQ(first, second);
    EXPECT_TRUE(commands.undo());
    EXPECT_TRUE(first == before && second == before);
    EXPECT_TRUE(commands.redo());
  }
  expectRepeatedByLog<zyncmd::DieDiscreteSourceModifyGeometryCommand>(&DieDataSet::sourceDefinitionDiscrete);

  first = second = before;
  // One thing is wrong in each row: no sources at all, a property of the other command, a power
  // unit in the wrong case, an empty length unit, a negative power.
  for (const auto& [attributes, content] : std::initializer_list<std::pair<std::string, std::string>>{
           {units, ""},
           {"property_name='sourceDefinitionTotal' power_unit='mW' length_unit='mm'", sources},
           {"property_name='sourceDefinitionDiscrete' power_unit='mw' length_unit='mm'", sources},
           {"property_name='sourceDefinitionDiscrete' power_unit='mW' length_unit=''", sources},
           {units, "<discrete_source source_name='Core' power_value='-1'/>"}}) {
    EXPECT_EQ(run(name, attributes, content).last, Outcome::notTaken) << attributes << content;
    EXPECT_TRUE(first == before && second == before);
  }
}

TEST_F(DieSourceCommands, ReplaceThePowersOfTheWholeDie) {
  const std::string name = "modify_die_total_coverage";
  const auto attributes = [](const char* x, const char* y, const char* unit = "mW") {
    return std::string("property_name='sourceDefinitionTotal' power_unit='") + unit + "' x0_direction='" + x +
           "' y0_direction='" + y + '\'';
  };
  std::string powers;
  for (const char* const power : {"1", "2", "3", "4", "5", "6"}) {
    powers += std::string("<new_value new_value='") + power + "000'/>";
  }
  EXPECT_EQ(run(name, attributes("3", "2"), powers).last, Outcome::done);
  // The powers 1000 to 6000 mW become 1 to 6 in the order of the script, for 3 columns and 2 rows.
  // The extra parentheses keep the macro from splitting its argument at the commas in the braces.
  EXPECT_EQ(second.grid, (DiePowerGrid{{1, 2, 3, 4, 5, 6}, 3, 2}));
  EXPECT_TRUE(second.columns == 3 && second.rows == 2);
  EXPECT_TRUE(commands.undo());
  EXPECT_TRUE(first == before && second == before);
  EXPECT_TRUE(commands.redo());
  expectRepeatedByLog<zyncmd::DieTotalCoverageModifyGeometryCommand>(&DieDataSet::sourceDefinitionTotal);

  first = second = before;
  // Six powers are given. 2 by 2 needs four; -3 by -2 multiplies to six but has negative sides;
  // 65536 by 65536 is 2 to the 32nd, beyond 32 bits; the last has a fitting size but a wrong unit.
  for (const std::string& refused :
       {attributes("2", "2"), attributes("-3", "-2"), attributes("65536", "65536"), attributes("3", "2", "mw")}) {
    EXPECT_EQ(run(name, refused, powers).last, Outcome::notTaken) << refused;
    EXPECT_TRUE(first == before && second == before);
  }
  // The count fits here, one power for 1 by 1, and the command still refuses.
  EXPECT_EQ(run(name, attributes("1", "1"), "<new_value new_value='1'/>").last, Outcome::notTaken);
}

}  // namespace
