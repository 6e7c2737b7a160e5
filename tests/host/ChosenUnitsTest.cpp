// A number without a unit counts in that of its setting: new things and the settings of a project have those that its
// user has chosen.
#include <gmock/gmock.h>

#include <algorithm>
#include <map>
#include <memory>
#include <random>
#include <set>
#include <string>

#include "commands/CommandManager.h"
#include "commands/SettingsDataSetCommands.h"
#include "data/GraphProperty.h"
#include "data/TableProperty.h"
#include "datasets/AttributeDataSet.h"
#include "files/ZYNUserConfig.h"
#include "host/EveryNode.h"
#include "host/EveryObject.h"
#include "host/HeadlessHost.h"
#include "host/stored/ProjectText.h"
#include "model/GeometrySearch.h"
#include "project/AttributeRules.h"
#include "smartparts/GOEnclosure.h"
#include "support/TemporaryDirectory.h"

namespace {

using testing::IsEmpty;
using zyndata::DataSet;
using zyndata::Property;
using zyndata::UnitEnum;
using zyndata::Visibility;

// Checks that a number entered without a unit counts in the unit chosen for its setting.
// ChosenUnits changes the project's units by command, then makes or edits objects and compares the
// units of their numbers, or the values held, with what was chosen. BareNumbers instead gives
// objects and attributes units of their own, remembers them in a map, and looks again after
// choices are changed and after the project is written and read back. That map outlives the host,
// while the listed subjects refer into the host and have to be listed anew for each one.
class ChosenUnits : public testing::Test {
 protected:
  HeadlessHost host;
  zyncmd::CommandManager commands{host};

  void chooseAnotherForEveryQuantity() {
    auto& all = dynamic_cast<zyndata::UnitsDataSet&>(*host.getGuiUnitsInterfaceManager().getDataSet());
    // The 1 is a place in the list of units, taken for each quantity alike. At least one page must
    // have had another place before, or the test finds nothing changed.
    for (const auto& unit : all.getUnits()) unit->setValue(1);
    // The values above go straight into the data set. The command registered here is what the test
    // later undoes and redoes.
    commands.registerCommand(std::make_unique<zyncmd::ModifyUnitsCommand>());
  }
  // The order is fixed, so that lists gathered from the pages at different times can be compared
  // place by place.
  std::vector<DataSet*> pages() {
    auto& model = host.getGuiModelConfigInterfaceManager();
    auto& solver = host.getGuiSolutionControlInterfaceManager();
    auto& times = *host.getGuiTransientSolutionInterfaceManager().getCurrentDataSet();
    return {model.getDataSet(),
            model.getSolarDataSet(),
            model.getVisibilityDataSet(),
            solver.getDataSet(),
            solver.getBciRomDataSet(),
            host.getGuiConcentrationsInterfaceManager().getConcentrationsDataSet(),
            host.getGuiUserPreferencesInterfaceManager().getDataSet(),
            &times.getTransientOverallDataSet(),
            &times.getTimePatchesDataSet()};
  }

  // The numbers that count in another unit than the chosen one. What is out of sight counts where a field holds it.
  std::set<std::string> strangersIn(DataSet& set, bool hiddenToo = true) const {
    std::set<std::string> names;
    // A null unit adds nothing, so the axes of a chart can be passed on unchecked.
    const auto look = [&](const Property& owner, const UnitEnum* unit) {
      for (std::size_t slot = 0; unit && slot < host.project.getUnitSettings().size(); ++slot) {
        // A slot concerns a unit only if both have the same category. With a length unit at 0 and
        // the length slot of the project at 1, the owner's name is added.
        const bool isIts = getUnitCategoryOfSlot(slot) == unit->getUnitCategory();
        if (isIts && unit->value != host.project.getUnitSettings()[slot]) names.emplace(owner.key.name);
      }
    };
    // For a cell the owner is its table, so that a failure names the table. As names form a set, a
    // table with several such cells is named once.
    const auto lookAtNumber = [&](const Property& owner, const Property& setting) {
      const auto* const number = dynamic_cast<const zyndata::Number*>(&setting);
      // A number that is empty or has no unit in its limits cannot count in a wrong one and is
      // passed over.
      if (number && number->hasValue() && number->limits.unit) look(owner, &number->limits.unit->getUnit());
    };
    for (const Property* const setting : zynscript::settingsOf(set)) {
      if (!setting->valid || (!hiddenToo && setting->visibility == zyndata::Visibility::hidden)) continue;
      lookAtNumber(*setting, *setting);
      if (const auto* const chart = dynamic_cast<const zyndata::GraphProperty*>(setting)) {
        look(*chart, chart->getXAxisUnit());
        look(*chart, chart->getYAxisUnit());
      }
      const auto* const table = dynamic_cast<const zyndata::TableProperty*>(setting);
      // For a setting that is no table the pointer is null, which is tested before the rows are
      // counted.
      for (std::size_t i = 0; table && i < table->getNumberOfRows(); ++i) {
        for (const zyndata::Cell& cell : *table->getRow(i)) lookAtNumber(*table, *cell);
      }
    }
    return names;
  }
};

TEST_F(ChosenUnits, AreThoseOfAllThatIsNewAndOfTheSettings) {
  const TemporaryDirectory directory;
  const auto nameOf = [](const DataSet& set) { return typeid(set).name(); };
  // Gathers the places of all unit settings on the pages into one flat list, which is enough to
  // see a change, an undo and a redo.
  const auto unitsOfPages = [this] {
    std::vector<unsigned> units;
    for (const DataSet* const page : pages()) {
      std::vector<Property*> settings;
      page->getProperties(settings);
      for (const Property* const setting : settings) {
        if (const auto* const unit = dynamic_cast<const UnitEnum*>(setting)) units.push_back(unit->value);
      }
    }
    return units;
  };
  // Runs before the units are chosen, so the time patch is an old entry whose numbers have to
  // follow the new choice too.
  ScriptRun(commands, R"(<modify_transient_solution><overall solution_enabled="true"/>
    <time_patch time_patch_name="Start" time_patch_start_time="0" time_patch_end_time="1"
      time_patch_steps_type="minimumNumber" time_patch_steps_number="10" time_patch_step_size="1"
      time_patch_step_dist_type="uniform" time_patch_step_dist_index="1"/></modify_transient_solution>)");
  // The script may have left marks. Clearing them here makes the check of the state below speak of
  // the change of units alone.
  host.project.state.clearMarks();
  const std::vector<unsigned> before = unitsOfPages();
  chooseAnotherForEveryQuantity();
  const std::vector<unsigned> chosen = unitsOfPages();
  EXPECT_NE(chosen, before);
  EXPECT_TRUE(commands.undo());
  EXPECT_EQ(unitsOfPages(), before);
  // After the redo the chosen units stay in force, and all that the rest of the test makes has to
  // take them.
  EXPECT_TRUE(commands.redo());
  EXPECT_EQ(unitsOfPages(), chosen);
  const ProjectState& state = host.project.state;
  // Another unit changes how numbers are shown and not what they mean, so neither grid nor
  // solution may become out of date.
  EXPECT_FALSE(state.gridOutOfDate || state.solutionOutOfDate || state.solutionState != INT32_MAX);
  for (DataSet* const page : pages()) {
    std::set<std::string> strangers = strangersIn(*page);
    // This one setting is exempt on whichever page has it. On the others the erase does nothing.
    strangers.erase("solarTime");
    EXPECT_THAT(strangers, IsEmpty()) << nameOf(*page);
  }

  auto& geometry = host.getGuiGeometryNodeInterfaceManager();
  makeEveryGeometry(host, directory.path, [](const auto&) {});
  const std::vector<PRJTransfObj*> objects = withContent(*host.project.geometricModel.getRootAssembly());
  for (const PRJTransfObj* const object : std::span(objects).subspan(1)) {  // the root was there before
    // Several nodes can answer to one name, and each of them is looked at.
    for (auto* const node : geometry.findByName(object->getName())) {
      zyncoreinterface::SelectionDependantState state;
      geometry.getSelectionDependantState({node}, state);
      EXPECT_THAT(strangersIn(*state.getDataSet()), IsEmpty()) << object->getName();
    }
  }

  const auto strangersOf = [&](PRJProperty& attribute) {
    auto* const resolver = host.getGuiProjectInterfaceManager().getAttributeNotifier();
    // Fills a new data set of the attribute's class from the stored attribute, so the check sees
    // what is stored and not what some page still shows.
    const auto set = findAttributeClass(attribute.getTypeCode())->makeDataSet(resolver);
    attribute.fillDataSet(*set);
    // Their variables and functions are shown in turn, and get their units when they are made.
    const uint32_t type = attribute.getTypeCode();
    return strangersIn(*set, type != AttributeType::source && type != AttributeType::transient);
  };
  for (const AttributeRule& rule : attributeRules) {
    // Types that are not for the host are not created here. Those that came with the geometry
    // above are still found in the library.
    if (rule.isForHost) host.getGuiAttributeInterfaceManager().createAttribute(rule.type, false);
    for (PRJProperty* const attribute : host.project.attributeLibrary.all(rule.type)) {  // also what came with objects
      // What existed before the units were chosen is not new and may keep its units, so an empty
      // set stands in for its result.
      const bool wasThere = std::string_view(attribute->getName()) == "Air" || attribute->isBuiltIn();
      EXPECT_THAT(wasThere ? std::set<std::string>() : strangersOf(*attribute), IsEmpty()) << attribute->getName();
    }
  }
  // The script below changes the attribute by the name Source while the check reads it through
  // this reference, so the last one in the list has to be the one of that name.
  PRJProperty& source = *host.project.attributeLibrary.all(AttributeType::source).back();
  // Each variable brings other numbers into sight, whose units are made at that moment. This
  // covers what the loop above left out as hidden.
  for (const std::string variable : {"temperature", "pressure", "xVelocity"}) {
    const ScriptRun chosen(commands, "<modify_attribute property_name='sourceType' new_value='" + variable +
                                         "'><attribute_name name='Source'/></modify_attribute>");
    EXPECT_EQ(chosen.last, zynscript::Outcome::done) << chosen.reason;
    EXPECT_THAT(strangersOf(source), IsEmpty()) << variable;
  }
  // The cells of the new row are made after the choice of units and have to take them as well.
  const ScriptRun row(commands, R"(<table_create_row_attribute property_name="subFunctionTable">
    <attribute_name name="Transient"/></table_create_row_attribute>)");
  EXPECT_EQ(row.last, zynscript::Outcome::done) << row.reason;
  EXPECT_THAT(strangersOf(*host.project.attributeLibrary.all(AttributeType::transient).back()), IsEmpty());
}

TEST_F(ChosenUnits, AreThoseOfNumbersWithoutOne) {
  const auto run = [this](const std::string& elements) {
    const ScriptRun result(commands, elements);
    EXPECT_EQ(result.last, zynscript::Outcome::done) << elements << result.reason;
  };
  // Temperature and temperature difference are chosen separately, since one converts with an
  // offset and the other without.
  run(R"(<modify_units><new_value property_name="lengthUnit" new_value="mm"/>
         <new_value property_name="powerUnit" new_value="mW"/><new_value property_name="volRateUnit" new_value="cfm"/>
         <new_value property_name="velocityUnit" new_value="ft/min"/>
         <new_value property_name="temperatureUnit" new_value="°F"/>
         <new_value property_name="temperatureDifferenceUnit" new_value="°F"/></modify_units>)");
  run(R"(<create_geometry geometry_type="pcb"/>
         <create_geometry geometry_type="component"><source_geometry name="PCB"/></create_geometry>
         <create_geometry geometry_type="fan"/><create_geometry geometry_type="fixed_flow"/>
         <create_geometry geometry_type="recirculation_device"/><create_geometry geometry_type="network"/>)");
  // Values are held in SI units: 5 mm are 0.005 m, 5 mW are 0.005 W, and 5 cfm are 5 x 0.000471947
  // = 0.00235974 cubic metres per second. A difference of 5 °F is 5 / 1.8 = 2.777778 K, with no 32
  // taken off.
  const struct {
    std::string node, setting;
    double held;  // when 5 is entered
  } cases[] = {{"Component", "positionX", 0.005},
               {"Component", "lengthX0", 0.005},
               {"Component", "power", 0.005},
               {"Fan", "flowRate", 0.00235974},
               {"Fixed Flow", "lengthX0", 0.005},
               {"Fixed Flow", "volumeFlowRate", 0.00235974},
               {"Recirculation Device", "volumeFlowRate", 0.00235974},
               {"Recirculation Device", "deadbandTemperature", 2.777778},
               {"Compact Component", "junctionPower", 0.005}};
  auto& geometry = host.getGuiGeometryNodeInterfaceManager();
  // Takes the last node of that name, so the name has to exist: back() of an empty list is
  // undefined.
  const auto stateOf = [&](const std::string& name) {
    zyncoreinterface::SelectionDependantState state;
    geometry.getSelectionDependantState({geometry.findByName(name).back()}, state);
    return state;
  };
  for (const auto& [node, setting, held] : cases) {
    run("<modify_geometry property_name='" + setting + "' new_value='5'><geometry_name name='" + node +
        "'/></modify_geometry>");
    // The state is kept in a variable because the number found through its sheet is read further
    // down.
    auto state = stateOf(node);
    const auto* const number =
        dynamic_cast<const zyndata::Number*>(zynscript::getPropertyFromName(state.getPropertySheet(), setting));
    ASSERT_TRUE(number) << setting;
    // The tolerance is relative, since the values held reach from about 0.002 to 2.8 and one
    // absolute bound would not suit both.
    EXPECT_NEAR(number->value, held, 1e-5 * held) << node << ' ' << setting;
  }
  // Numbers also come in by other ways than a plain edit: the pitch of a pattern, the settings of
  // the model and the points of a curve.
  run(R"(<create_geometry geometry_type="cuboid"/><pattern_create_geometry><geometry_name name="Block"/>
         <new_value property_name="pitch" group_name="first" new_value="5"/>
         <new_value property_name="copies" group_name="first" new_value="2"/></pattern_create_geometry>
         <modify_model_config property_name="defaultAmbientTemperature" new_value="100"/>
         <curve_modify_geometry property_name="fanChart">
         <curve_point x="0" y="5"/><curve_point x="5" y="0"/><geometry_name name="Fan"/></curve_modify_geometry>)");

  // The low x corner in global coordinates, so the difference between two blocks is the pitch,
  // whatever their size.
  const auto placeOf = [&](const std::string& name) {
    return geometry.findByName(name).front()->asGeometry()->getPrjTransfObj()->getGlobalBox().lo[0];
  };
  EXPECT_NEAR(placeOf("Block:1") - placeOf("Block"), 0.005, 1e-9);
  // A temperature does have the offset: (100 - 32) / 1.8 = 37.7778, held in degrees Celsius.
  EXPECT_NEAR(host.getGuiModelConfigInterfaceManager().getDataSet()->global.defaultAmbientTemperature.value, 37.7778,
              1e-3);
  auto state = stateOf("Fan");
  const auto* const chart =
      dynamic_cast<const zyndata::GraphProperty*>(zynscript::getPropertyFromName(state.getPropertySheet(), "fanChart"));
  ASSERT_TRUE(chart && chart->getSelectedCurve());
  // The last point was entered with x = 5, a flow in cfm, and is held as 0.00235974.
  EXPECT_NEAR(chart->getSelectedCurve()->getValues().back().first, 0.00235974, 1e-8);
}

// Whatever the sheet shows when a number is given, and also in the project that is opened again, it counts in the unit
// that its user has chosen for it, never in that of something else.
class BareNumbers : public testing::Test {
 protected:
  // An object or an attribute, as its user sees it.
  struct Subject {
    // Both references point into the host, so a subject must not be used once the host is
    // replaced.
    zyninterface::GuiNodeInterfaceManager& manager;
    zyncoreinterface::GuiInterface& node;
    // Part of the keys under which units are remembered, so it has to be the same after the
    // project is opened again.
    std::string name;
  };
  // One look at a subject. The settings are pointers into the data set of the state and are good
  // only as long as the sheet lives.
  struct Sheet {
    explicit Sheet(const Subject& subject) : subject(subject) {
      subject.manager.getSelectionDependantState({&subject.node}, state);
      settings = zynscript::settingsOf(*state.getDataSet());
    }
    void apply() {
      // The change goes directly through the manager and not through a command, so what is kept
      // for an undo is dropped at the end.
      zyncoreinterface::KeptData nobodyUndoes;
      subject.manager.setData({&subject.node}, *state.getDataSet(), nobodyUndoes);
    }
    const Subject& subject;
    zyncoreinterface::SelectionDependantState state;
    std::vector<Property*> settings;
  };

  std::vector<Subject> listSubjects() {
    auto& attributes = host_->getGuiAttributeInterfaceManager();
    auto& geometry = host_->getGuiGeometryNodeInterfaceManager();
    std::vector<Subject> all;
    for (const AttributeRule& rule : attributeRules) {
      for (const PRJProperty* const attribute : host_->project.attributeLibrary.all(rule.type)) {
        const std::string name = attribute->getName();
        if (!attribute->isBuiltIn()) all.push_back({attributes, *attributes.findByName(name).front(), name});
      }
    }
    for (const PRJTransfObj* const object : objectsOf(host_->project)) {
      if (dynamic_cast<const GOEnclosure*>(object->getParent())) continue;  // its walls have its unit
      for (auto* const node : geometry.findByName(object->getName())) {
        // A name may belong to several objects. Taking only the node of this very object keeps it
        // from being listed under another one's path.
        if (node->asGeometry()->getPrjTransfObj() == object) all.push_back({geometry, *node, object->getPathName()});
      }
    }
    return all;
  }

  // The units in which a setting takes numbers, with those of a chart and of the columns of a table.
  static std::vector<UnitEnum*> unitsOf(const Property& setting) {
    std::vector<UnitEnum*> units;
    const auto add = [&](const Property& one) {
      const auto* const number = dynamic_cast<const zyndata::Number*>(&one);
      if (number && number->limits.unit) units.push_back(&number->limits.unit->getUnit());
    };
    add(setting);
    const auto* const chart = dynamic_cast<const zyndata::GraphProperty*>(&setting);
    if (chart) units.insert(units.end(), {chart->getXAxisUnit(), chart->getYAxisUnit()});
    const auto* const table = dynamic_cast<const zyndata::TableProperty*>(&setting);
    // The first row stands for all columns, so a table without rows gives no units.
    for (std::size_t i = 0; table && table->getRow(0) && i < table->getRow(0)->size(); ++i)
      add(*(*table->getRow(0))[i]);
    // An axis may have no unit, and callers use the pointers without a check.
    std::erase(units, nullptr);
    return units;
  }

  // Chooses another unit for each number that is seen for the first time. Those seen before still have theirs.
  void lookAtUnits(const Subject& subject) {
    Sheet sheet(subject);
    for (const Property* const setting : sheet.settings) {
      if (!setting->valid || setting->isShownOnly || setting->visibility == Visibility::readOnly) continue;
      for (UnitEnum* const unit : unitsOf(*setting)) {
        // The first key names the unit within its subject, the second also the setting and its
        // qualifier. Settings that share a unit thus have separate entries but one choice.
        const std::string ofUnit = subject.name + ' ' + std::string(unit->key.name),
                          name = ofUnit + " of " + std::string(setting->key.name) + ' ' +
                                 std::string(setting->key.qualifier);
        // A known unit is compared even when its setting is hidden at the moment, since hiding
        // must not change it.
        if (const auto known = units_.find(name); known != units_.end()) {
          EXPECT_EQ(unit->value, known->second) << name;
        } else if (setting->visibility == Visibility::shown && unit->hasValue()) {
          // Moves on by one place and wraps at the end: of three units, place 2 becomes 0. This is
          // done once for each subject and unit name, as a second move would upset values already
          // remembered for other settings of that unit.
          if (chosen_.insert(ofUnit).second) unit->setValue((unit->value + 1) % unit->getValueList().size());
          units_.emplace(name, unit->value);
        }
      }
    }
    if (sheet.state.getDataSet()->isModified()) sheet.apply();
  }

  // Gives every choice each of its values, and then any.
  void goThroughChoices(const Subject& subject) {
    // The units in sight at the start have to be chosen before the first choice is changed, or
    // nothing would be known to compare with.
    lookAtUnits(subject);
    // The settings are counted anew on each turn, since a changed choice may change which there
    // are.
    for (std::size_t i = 0, turn = 0; i < Sheet(subject).settings.size(); ++turn) {
      Sheet sheet(subject);
      Property& setting = *sheet.settings[i];
      auto* const isOn = dynamic_cast<zyndata::Switch*>(&setting);
      auto* const choice = dynamic_cast<zyndata::EnumValue*>(&setting);
      // Units are choices too, but going through them here would overwrite the very ones that are
      // being watched.
      const bool isMeant = setting.valid && setting.visibility == Visibility::shown && !dynamic_cast<UnitEnum*>(choice);
      const std::size_t count = !isMeant ? 0 : isOn ? 2 : choice ? choice->getValueList().size() : 0;
      if (count == 0 || turn > count) {
        // The largest value wraps to 0 when the loop adds one, so the next setting starts at turn
        // 0. A switch has turns 0 and 1 for its values, turn 2 for a random one, and leaves at
        // turn 3.
        ++i, turn = static_cast<std::size_t>(-1);
        continue;
      }
      // The random value at the end leaves the setting in any state, so that later settings are
      // tried under different conditions.
      const auto place = static_cast<unsigned>(turn < count ? turn : random_() % count);
      SCOPED_TRACE(std::string(setting.key.name) + ' ' + std::to_string(place));
      isOn ? isOn->setValue(place == 1) : choice->setValue(place);
      sheet.apply();
      lookAtUnits(subject);
    }
  }

  std::unique_ptr<HeadlessHost> host_ = std::make_unique<HeadlessHost>();
  // Keyed by subject, unit, setting and qualifier. It is kept when the host is replaced, which is
  // how units are compared across a reopened project.
  std::map<std::string, unsigned> units_;  // that numbers had when they were seen first
  std::set<std::string> chosen_;
  // Seeded from the test flag, so a failing run can be repeated with the same seed.
  std::mt19937 random_{static_cast<unsigned>(GTEST_FLAG_GET(random_seed))};
};

TEST_F(BareNumbers, CountInTheUnitsThatWereChosenForThem) {
  const TemporaryDirectory directory;
  for (const AttributeRule& rule : attributeRules) {
    if (rule.isForHost) host_->getGuiAttributeInterfaceManager().createAttribute(rule.type, false);
  }
  makeEveryGeometry(*host_, directory.path, [](auto&) {});
  for (int round = 0; round < 3; ++round) {
    for (const Subject& subject : listSubjects()) goThroughChoices(subject);
    // The new host is built completely from the text of the old project before the assignment
    // destroys the old host.
    host_ = std::make_unique<HeadlessHost>(zynscript::readXML(zynscript::writeXML(writeProject({}, host_->project))));
  }
  // Guards against a pass in which hardly any numbers were seen and so hardly anything was
  // compared.
  EXPECT_GT(units_.size(), 500u);
}

}  // namespace
