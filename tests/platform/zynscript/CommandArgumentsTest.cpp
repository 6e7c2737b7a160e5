/*
 * Checks that changes made in a data set can be logged as XML and replayed on another set with the
 * same result. dataSetToArguments collects the modified settings, the log text carries them, and
 * argumentsTodataSet applies them by property name. Numbers travel in the unit on show together
 * with its name, so the receiving set may show another unit. Other tests cover single table cells,
 * refused values, settings of equal name and file paths relative to a script.
 */
#include <gtest/gtest.h>

#include <set>

#include "data/Plate.h"
#include "data/TableProperty.h"
#include "data/TimeProperty.h"
#include "datasets/PresetGridAction.h"
#include "zynscript/CommandArguments.h"
#include "zynscript/CommandManagerBase.h"

using namespace zynscript;
using namespace zyndata;

namespace {

// Through the text of the log and back.
CommandArguments logAndRead(const CommandArguments& arguments) {
  XMLNode command("command");
  for (const auto& argument : arguments) argument->provideXMLForLog(command);
  CommandArguments read;
  // Going through real text matters: digits and special characters can only be lost when they are
  // written and parsed.
  xmlToArguments(read, readXML(writeXML(command)));
  return read;
}

}  // namespace

TEST(CommandArguments, ALoggedDataSetGivesTheSameObject) {
  Plate plate, replayed;
  PlateDataSet edited;
  fill(plate, edited);
  // The unit has to be set before the size, because setValue takes the number in the unit on show.
  edited.holeUnit.setValueFromString("mm");
  edited.holeSize.setValue(0.1 + 0.2);  // in mm, and not to be written in few digits
  edited.holeType.setValueFromString("round");
  // Quotes and a line break need escaping in an XML attribute, where a bare line break would be
  // read as a space.
  edited.name.setValue("Lid \xB0 \"1\"\n");
  edited.position.setValue(1.0 / 3);
  CommandArguments arguments;
  ASSERT_TRUE(dataSetToArguments(arguments, edited));

  PlateDataSet other;
  fill(replayed, other);
  EXPECT_TRUE(argumentsTodataSet(logAndRead(arguments), other));
  // Exact equality: 0.30000000000000004 survives only if 17 digits are written.
  EXPECT_EQ(other.holeSize.value, edited.holeSize.value);
  EXPECT_EQ(other.position.value, edited.position.value);
  EXPECT_EQ(other.name.value, edited.name.value);
  EXPECT_EQ(other.holeType.value, 1u);

  PlateDataSet untouched;
  fill(plate, untouched);
  CommandArguments none;
  // Loaded values do not count as changes, so there is nothing to log.
  EXPECT_FALSE(dataSetToArguments(none, untouched));
}

TEST(CommandArguments, ALoggedCellIsChangedInItsPlace) {
  struct TableSet : DataSet {
    TableSet() {
      links.addColumn({"name", ValueType::text});
      links.addColumn({"length", unit});
      for (int row = 0; row < 2; ++row) links.createRow();
      links.setLoaded();
    }
    std::unique_ptr<DataSet> clone() const override { return nullptr; }
    void fillPropertySheet(PropertySheet&) override {}
    // The cell can be cast to Number because the second column was added with a length unit.
    Number& length(std::size_t row) { return static_cast<Number&>(*(*links.getRow(row))[1]); }
    LengthUnit unit{*this, 1};
    TableProperty links{*this, 2, "links"};
  };
  TableSet edited, replayed;
  edited.unit.setValueFromString("mm");
  edited.length(1).setValue(0.1 + 0.2);
  edited.links.modifyRow(1);
  // The change of unit is no longer pending, so it does not reach the replayed set by itself. The
  // cell has to bring its own unit along for the stored values to agree.
  edited.unit.resetState();
  CommandArguments arguments;
  ASSERT_TRUE(dataSetToArguments(arguments, edited));
  ASSERT_TRUE(argumentsTodataSet(logAndRead(arguments), replayed));
  EXPECT_EQ(replayed.length(1).value, edited.length(1).value);
  EXPECT_FALSE(replayed.length(0).isModified());
  RowChange change;
  ASSERT_TRUE(replayed.links.getLastRowChange(change));
  EXPECT_EQ(change.index, 1u);

  edited.length(0).setValue(3);  // a command may change several rows
  arguments.clear();
  // Row 0 had no modifyRow call; setting its cell is enough for it to be collected beside row 1.
  dataSetToArguments(arguments, edited);
  TableSet both;
  ASSERT_TRUE(argumentsTodataSet(arguments, both));
  // A set, because neither the order of the changes nor a repeated row matters here.
  std::set<std::size_t> changed;
  for (const RowChange& each : both.links.getRowChanges()) changed.insert(each.index);
  EXPECT_EQ(changed, (std::set<std::size_t>{0, 1}));

  XMLNode command("table_modify_row");  // a command for one cell has it on its own element
  NewTableValueCommandArgument cell(edited.links, 1, 1);
  cell.setSingleXMLNodeMode();
  cell.provideXMLForLog(command);
  // The expected text is parsed and written again, so quoting and layout cannot make a difference.
  EXPECT_EQ(
      writeXML(command),
      writeXML(readXML("<table_modify_row property_name='links' new_value='0.30000000000000004' unit='mm' row='1' "
                       "column='1'/>")));
  EXPECT_TRUE(NewTableValueCommandArgument::constructFromXML(command)->applyTo(replayed.links));
  // Rows count from 0 and there are two, so row 2 does not exist.
  EXPECT_FALSE(NewTableValueCommandArgument(edited.links, 2, 1).applyTo(replayed.links));
  // An element without attributes gives a null pointer, not an empty argument.
  EXPECT_FALSE(NewTableValueCommandArgument::constructFromXML(XMLNode("table_modify_row")));
}

TEST(CommandArguments, EveryNumberComesBackExactlyFromTheShownUnit) {
  PlateDataSet from, to;
  for (const char* unit : {"m", "mm", "in", "mil"}) {
    from.holeUnit.setValueFromString(unit);
    to.holeUnit.setValueFromString(unit);
    // The steps by 1.37 give 59 uneven sizes per unit between 1e-7 and 10, so that rounding in the
    // conversion would show.
    for (double size = 1e-7; size < 10; size *= 1.37) {
      from.holeSize.setStoredValue(size);
      EXPECT_TRUE(NewValueCommandArgument(from.holeSize, "new_value").applyTo(to.holeSize));
      // The size is converted into the shown unit and back, and must still match to the last bit.
      EXPECT_EQ(to.holeSize.value, size) << unit;
    }
  }
}

TEST(CommandArguments, EachKindIsReadAsItIsWritten) {
  PresetGridAction preset(1, "preset"), chosen(1, "preset");
  preset.setValue(2);
  // A preset is passed on by its value, with no data set around it.
  EXPECT_TRUE(NewValueCommandArgument(preset, "new_value").applyTo(chosen));
  EXPECT_EQ(chosen.value, 2u);

  PlateDataSet owner;
  TimeUnit unit(owner, 501, "timeUnit");
  TimeProperty time(owner, 502, "time", unit);
  ASSERT_TRUE(unit.setValueFromString("min"));
  const XMLNode element = readXML("<m property_name='time' new_value='90'/>");
  EXPECT_TRUE(NewValueCommandArgument::constructFromXML(element, "new_value")->applyTo(time));
  // The element names no unit, and the 90 is kept as it stands although minutes are on show.
  EXPECT_EQ(time.value, 90);
}

TEST(CommandArguments, ANumberIsReadInItsOwnUnit) {
  PlateDataSet set;
  set.holeUnit.setValueFromString("cm");
  const XMLNode element = readXML("<m property_name='holeSize' new_value='20' unit='mm'/>");
  CommandArguments arguments;
  arguments.push_back(NewValueCommandArgument::constructFromXML(element, "new_value"));
  ASSERT_TRUE(argumentsTodataSet(arguments, set));
  // 20 mm are 0.02 m. Read in the centimetres of the set it would be 0.2.
  EXPECT_DOUBLE_EQ(set.holeSize.value, 0.02);
  // The unit of the argument serves for the conversion only; the set goes on showing centimetres.
  EXPECT_EQ(set.holeUnit.value, 1u);
}

TEST(CommandArguments, WhatIsRefusedLeavesItsSettingAndTheOthersAreApplied) {
  PlateDataSet set;
  Plate plate;
  fill(plate, set);
  CommandArguments arguments;
  xmlToArguments(arguments, readXML("<c><new_value property_name='rows' new_value='500'/>"
                                    "<new_value property_name='holeType' new_value='oval'/>"
                                    "<new_value property_name='holeSize' new_value='1' unit='furlong'/>"
                                    "<new_value property_name='cellSize' new_value='0,2'/>"
                                    "<new_value property_name='hole' new_value='1'/>"
                                    "<new_value property_name='thick' new_value='true'/></c>"));
  // Reading accepts all six; the refusals come when they are applied.
  ASSERT_EQ(arguments.size(), 6u);
  // One refusal is enough for false, but it does not stop the others: thick comes last and is
  // still changed.
  EXPECT_FALSE(argumentsTodataSet(arguments, set));
  EXPECT_EQ(set.rows.state, zyndata::ValueState::loaded);
  EXPECT_EQ(set.holeType.state, zyndata::ValueState::loaded);
  EXPECT_EQ(set.holeType.value, 0u);
  EXPECT_EQ(set.holeSize.state, zyndata::ValueState::loaded);
  EXPECT_EQ(set.cellSize.state, zyndata::ValueState::loaded);
  EXPECT_TRUE(set.thick.isModified());
}

// A value that is worked out, and the one that the user gives in its place.
TEST(CommandArguments, OfEqualNamesTheOneOnShowIsChanged) {
  struct StepDataSet : zyndata::Cloned<StepDataSet, zyndata::DataSet> {
    // Both settings answer to the same name, so a logged command cannot tell them apart by itself.
    zyndata::Number automatic{*this, 1, "step"}, given{*this, 2, "step"};
    zyndata::LogicalGroup group{"steps"};
    void fillPropertySheet(zyndata::PropertySheet& sheet) override { layOut(sheet, group, automatic, given); }
  };
  const struct {
    bool automaticShown, givenShown, isAutomatic;
  } cases[] = {{true, false, true}, {false, true, false}, {false, false, false}};
  for (const auto& [automaticShown, givenShown, isAutomatic] : cases) {
    StepDataSet set;
    set.automatic.setForceChanged(true);
    set.automatic.setVisible(automaticShown);
    set.given.setVisible(givenShown);
    zyndata::PropertySheet sheet;
    set.fillPropertySheet(sheet);
    // The visible one is found; when neither is visible, the given one is.
    EXPECT_EQ(getPropertyFromName(&sheet, "step"), isAutomatic ? &set.automatic : &set.given);

    CommandArguments arguments;
    xmlToArguments(arguments, readXML("<c><new_value property_name='step' new_value='3'/></c>"));
    EXPECT_TRUE(argumentsTodataSet(arguments, set));
    EXPECT_EQ(set.automatic.isModified(), isAutomatic);
    EXPECT_EQ(set.given.isModified(), !isAutomatic);
  }
}

TEST(CommandArguments, APathStartsAtTheFolderOfItsScript) {
  // Member functions of a local class cannot use automatic variables of the function around it, so
  // these have to be static.
  static std::string opened, logged;
  struct : CommandMaker {
    std::string getName() const override { return "open"; }
    std::unique_ptr<Command> make(const XMLNode& element) const override {
      const FilePathCommandArgument file("filename", element, false);
      XMLNode log("open");
      file.provideXMLForLog(log);
      log.getAttribute("filename", logged);
      opened = file.getArgumentValue();
      // The paths are noted while the command is being made, so there is nothing left to run.
      return nullptr;
    }
  } maker;
  struct : CommandObserver {
    void commandEnded(const XMLNode*, Outcome, const std::vector<std::string>&) override {}
  } nobody;
  std::vector<std::string> told;
  CurrentRunningPathTransmitter::setSender([&](const auto& path) { told.push_back(path.string()); });
  CommandManagerBase manager;
  // Has to exist while the script runs, since it passes the path of the running script on to the
  // sender.
  const CurrentRunningPathTransmitter transmitter(manager);
  manager.runScript(readXML("<s><open filename='../K\xC3\xA4se.pack'/></s>"), "/scripts/all/one.xml", nobody);
  // The script lies in /scripts/all, so one step up leads to /scripts. The path to open stays in
  // UTF-8, while the logged one holds the umlaut as a single Latin-1 byte.
  EXPECT_EQ(opened, "/scripts/K\xC3\xA4se.pack");
  EXPECT_EQ(logged, "/scripts/K\xE4se.pack");
  EXPECT_TRUE(getScriptFolder().empty());
  // An empty path is sent once the script has ended, and the script folder is empty again too.
  EXPECT_EQ(told, (std::vector<std::string>{"/scripts/all/one.xml", ""}));
}

TEST(CommandArguments, WhatIsOnlyShownCannotBeChangedAlone) {
  const auto give = [](PlateDataSet& set, const std::string& values) {
    CommandArguments arguments;
    xmlToArguments(arguments, readXML("<c>" + values + "</c>"));
    return argumentsTodataSet(arguments, set);
  };
  const std::string rows = "<new_value property_name='rows' new_value='8'/>",
                    thick = "<new_value property_name='thick' new_value='true'/>";
  PlateDataSet set;
  set.rows.visibility = zyndata::Visibility::readOnly;
  // On its own, a change to a read-only setting is refused and leaves it unmodified.
  EXPECT_FALSE(give(set, rows));
  EXPECT_FALSE(set.rows.isModified());
  // The rows come before thick in the command, so the decision cannot rest on what has already
  // been applied.
  EXPECT_TRUE(give(set, rows + thick));  // being thick may be what gives a plate its rows
  EXPECT_EQ(set.rows.value, 8);
}
