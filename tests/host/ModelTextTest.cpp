// Whatever a user sets on any object or attribute stands in the text, and is the same when that is read.
#include <gtest/gtest.h>

#include <random>
#include <ranges>
#include <sstream>

#include "EveryNode.h"
#include "attributes/PRJControlP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJSourceP.h"
#include "attributes/PRJTransientP.h"
#include "commands/CommandManager.h"
#include "commands/SettingsDataSetCommands.h"
#include "data/GraphProperty.h"
#include "data/TableProperty.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/DieDataSet.h"
#include "host/HeadlessHost.h"
#include "host/print/SettingsText.h"
#include "host/stored/ProjectText.h"
#include "model/GeometrySearch.h"
#include "project/operations/GeometryTypes.h"
#include "project/operations/ProjectNotes.h"
#include "smartparts/GODie.h"
#include "smartparts/GOFan.h"
#include "smartparts/GOMonitorArray.h"
#include "support/AttributeEdits.h"
#include "support/EnvironmentVariable.h"
#include "support/ScriptRun.h"
#include "support/SettingsEdits.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"
#include "zyncoreinterface/InterfaceTypes.h"

namespace {

// The pointers lead into the set, which has to outlive them.
std::vector<zyndata::Property*> settingsOf(const zyndata::DataSet& set) {
  std::vector<zyndata::Property*> settings;
  set.getProperties(settings);
  return settings;
}

// What a user reads there, in base units.
std::string shownIn(const zyndata::Property& setting) {
  // Graphs give the points of their selected curve and tables their cells row by row. Any other
  // setting gives its stored text, or nothing while it is not valid or has no value, so two sheets
  // agree on a setting that both of them hide.
  std::string text;
  if (const auto* const graph = dynamic_cast<const zyndata::GraphProperty*>(&setting)) {
    const zyndata::GraphCurve* const curve = graph->getSelectedCurve();
    // The conditional makes a vector of its own, which the loop keeps alive; without a curve it is
    // empty.
    for (const auto& [x, y] : curve ? curve->getValues() : std::vector<std::pair<double, double>>()) {
      text += std::to_string(x) + ' ' + std::to_string(y) + '\n';
    }
  } else if (const auto* const table = dynamic_cast<const zyndata::TableProperty*>(&setting)) {
    // The table is not asked for its size: getRow gives null after the last row.
    for (std::size_t i = 0; const zyndata::TableRow* const row = table->getRow(i); ++i) {
      for (const zyndata::Cell& cell : *row) text += shownIn(*cell) + ' ';
      text += '\n';
    }
  } else if (setting.valid && setting.hasValue()) {
    setting.getStoredValueString(text);
  }
  return text;
}

// Compares by position, which is why the numbers of settings have to agree first. A failed ASSERT
// leaves only this function, not the test that called it.
void expectSameSheet(const zyndata::DataSet& was, const zyndata::DataSet& is) {
  const std::vector<zyndata::Property*> before = settingsOf(was), after = settingsOf(is);
  ASSERT_EQ(before.size(), after.size());
  for (std::size_t i = 0; i < before.size(); ++i) {
    EXPECT_EQ(shownIn(*before[i]), shownIn(*after[i])) << before[i]->key.name;
  }
}

// As it stands in the file, and back. The parts that scripts do not write come last.
std::unique_ptr<HeadlessHost> reopened(HeadlessHost& host, std::string* text = nullptr) {
  // Goes through the written characters instead of handing over the tree in memory, so what
  // writing or parsing loses is missed in the new host.
  const std::string written = zynscript::writeXML(writeProject({}, host.project));
  if (text) *text = written;
  return std::make_unique<HeadlessHost>(zynscript::readXML(written));
}

// The first line that is another one; "" when there is none.
std::string difference(const std::string& a, const std::string& b) {
  // Stops where either text runs out of lines. If all lines up to there are equal, the sizes
  // decide: "a" against "a" and a further line "b" gives "the end".
  std::istringstream first(a), second(b);
  std::string was, is;
  while (std::getline(first, was) && std::getline(second, is)) {
    if (was != is) return was + " became " + is;
  }
  return a.size() == b.size() ? "" : "the end";
}

// Changes about one in three of the settings a user could change. The generator has a fixed seed
// in each test and its sequence is laid down by the standard, so a failure comes back on the next
// run.
void changeSome(zyndata::DataSet& set, std::mt19937& random) {
  for (zyndata::Property* const setting : settingsOf(set)) {
    const auto* const choice = dynamic_cast<const zyndata::EnumValue*>(setting);
    // The name is left alone because tests look objects up by it, and a choice with fewer than two
    // values has no other one to take.
    const bool isOpen = setting->valid && setting->key.name != "name" && !(choice && choice->getValueList().size() < 2);
    // A number is drawn for open settings only. One more open setting therefore shifts the choices
    // for all that follow.
    if (isOpen && random() % 3 == 0) changeValue(*setting);
  }
}

// Two checks complement each other. Equal texts show that reading keeps what was written, but not
// what the writer leaves out on both sides; comparing the sheets of the objects finds that.
TEST(ModelText, HoldsEveryGeometryAsUsersHaveSetIt) {
  const TemporaryDirectory directory;
  std::mt19937 random(1);
  HeadlessHost host;
  makeEveryGeometry(host, directory.path, [&](zyncoreinterface::GuiInterface& node) {
    // One change may open or close other settings, so a new sheet is taken in each round and the
    // later ones reach what the earlier ones opened.
    for (int i = 0; i < 5; ++i) {
      const auto set = node.asGeometry()->getGeometryDataSet(false);
      changeSome(*set, random);
      zyncoreinterface::KeptData replaced;
      host.getGuiGeometryNodeInterfaceManager().setData({&node}, *set, replaced);
    }
  });
  std::string first, second;
  const auto again = reopened(host, &first);
  reopened(*again, &second);
  // Splitting gives one piece more than there are parts, so this asks for at least thirty. Two
  // texts with hardly anything in them would be equal too.
  EXPECT_GT(std::ranges::distance(std::views::split(first, std::string_view("<part "))), 30);
  EXPECT_EQ(difference(first, second), "");

  for (PRJTransfObj* const object : withContent(*host.project.geometricModel.getRootAssembly())) {
    // Serials are kept in the text, and the copy of each object is found by them.
    PRJTransfObj* const copy = again->project.objects.find(object->getSerial());
    const GeometryType* const type = geometryTypeOf(object->getTypeCode());
    // Content without a geometry type has no sheet to compare.
    if (!type) continue;
    SCOPED_TRACE(object->getName());
    ASSERT_TRUE(copy);
    const auto was = type->makeDataSet(nullptr), is = type->makeDataSet(nullptr);
    object->fillDataSet(*was);
    copy->fillDataSet(*is);
    expectSameSheet(*was, *is);
  }
}

TEST(ModelText, HoldsWhatThePartsOfTheAirKeepForThemselves) {
  HeadlessHost host;
  AttributeLibrary& library = host.project.attributeLibrary;
  TransientAttributeRecord day;
  MaterialAttributeRecord metal;
  // The library owns the attribute, and the returned pointer stays usable for the fan made below.
  PRJProperty* const varies = library.add(std::make_unique<PRJTransientP>(initRecord(day, "Day")));
  PRJProperty* const material = library.add(std::make_unique<PRJMaterialP>(initRecord(metal, "Metal")));
  FanRecord air;
  air.flowType = 2;
  auto fan = std::make_unique<GOFan>(ObjectRecord(), air, dynamic_cast<PRJTransientP*>(varies), material);
  fan->addCurvePoint({0.004f, 30});
  MonitorArrayRecord points;
  points.counts = {2, 3, 4}, points.size = {0.1f, 2, 3};
  PRJAssembly& root = *host.project.geometricModel.getRootAssembly();
  root.addChild(std::move(fan))->setName("Fan");
  root.addChild(std::make_unique<GOMonitorArray>(ObjectRecord(), points));

  const auto again = reopened(host);
  const auto& children = again->project.geometricModel.getRootAssembly()->userChildren();
  ASSERT_EQ(children.size(), 2u);
  const auto& read = dynamic_cast<const GOFan&>(*children[0]);
  // The fan refers to its attributes by pointer, while the record shows the names of those found
  // again after reading.
  EXPECT_STREQ(read.getRecord().transient.name, "Day");
  EXPECT_STREQ(read.getRecord().baseMaterial.name, "Metal");
  // No hub material was set, and the base material must not turn up in its place.
  EXPECT_EQ(read.getHubMaterial(), nullptr);
  // One point was added above. The others are those the fan's curve has from the start, and they
  // are stored as well.
  EXPECT_EQ(read.getFanAttribute()->getCurvePointCount(), 3u);
  const MonitorArrayRecord array = dynamic_cast<const GOMonitorArray&>(*children[1]).getRecord();
  EXPECT_EQ(array.counts, points.counts);
  EXPECT_EQ(array.size, points.size);
}

// Two openings of one type sit in the same rack and only the first is inactive. Reading must
// neither swap the two states nor pass the first one on to its neighbour.
TEST(ModelText, HoldsAnInactiveOpeningBeforeTheActiveOne) {
  HeadlessHost host;
  zyncmd::CommandManager commands(host);
  EXPECT_EQ(ScriptRun(commands, R"(
                <create_geometry geometry_type="rack"/>
                <create_geometry geometry_type="extract"><source_geometry name="Rack"/></create_geometry>
                <create_geometry geometry_type="extract"><source_geometry name="Rack"/></create_geometry>
                <deactivate_geometry><geometry_name name="Extract"/></deactivate_geometry>)")
                .last,
            zynscript::Outcome::done);
  const auto activity = [](HeadlessHost& project) {
    std::vector<uint32_t> deactivated;
    for (const PRJTransfObj* const object : withContent(*project.project.geometricModel.getRootAssembly())) {
      if (object->getTypeCode() == TypeCode::extract) deactivated.push_back(object->state.deactivated);
    }
    return deactivated;
  };
  // Makes sure of the starting point. Without it the next line would also hold if neither opening
  // were there.
  EXPECT_EQ(activity(host), (std::vector<uint32_t>{1, 0}));
  EXPECT_EQ(activity(*reopened(host)), activity(host));
}

// The grid of powers has as many cells as two other settings say, three by two here. Reading has
// to have both numbers before it can place the six values.
TEST(ModelText, HoldsATableWhoseShapeFollowsFromOtherSettings) {
  HeadlessHost host;
  zyncmd::CommandManager commands(host);
  EXPECT_EQ(ScriptRun(commands, R"(<create_geometry geometry_type="die"/>)").last, zynscript::Outcome::done);
  PRJTransfObj& die =
      *host.getGuiGeometryNodeInterfaceManager().findByName("Die").front()->asGeometry()->getPrjTransfObj();
  zyndata::DieDataSet next(nullptr), previous(nullptr);
  die.fillDataSet(next);
  next.powerDissipationType.setStoredValue(1);
  next.sourceType.setStoredValue(1);
  next.numberInX0Direction.setStoredValue(3);
  next.numberInY0Direction.setStoredValue(2);
  next.powerGrid.setPowerValues({1, 2, 3, 4, 5, 6}, 3, 2);
  next.powerGrid.setModified();
  zyndata::DataChangeRecord record;
  // Applied to the object directly, without a command, so there is no step to undo.
  die.applyDataSet(next, previous, record);
  const auto again = reopened(host);
  const auto& copy = dynamic_cast<const GODie&>(*again->project.objects.find(die.getSerial()));
  EXPECT_EQ(copy.getTotalCoverageCells(), dynamic_cast<const GODie&>(die).getTotalCoverageCells());
  // Three times two cells. This also rules out that the line above compared two empty grids.
  EXPECT_EQ(copy.getTotalCoverageCells().size(), 6u);
}

TEST(ModelText, HoldsEveryAttributeAsUsersHaveSetIt) {
  HeadlessHost host;
  zyndata::AttributeResolver& resolver = *host.getGuiProjectInterfaceManager().getAttributeNotifier();
  for (const AttributeClass& type : getAttributeClasses()) {
    std::mt19937 random(type.type);  // so that a new type changes nothing in the others
    // Every type gets one attribute named "Own", so lookups have to go by type as well as by name.
    PRJProperty& attribute = *host.project.attributeLibrary.add(type.make(type.makeRecord("Own", nullptr), {}));
    for (int i = 0; i < 5; ++i) {
      const auto set = type.makeDataSet(&resolver);
      attribute.fillDataSet(*set);
      changeSome(*set, random);
      applyTo(attribute, *set);
    }
  }
  auto& transient = *host.project.attributeLibrary.findByName<PRJTransientP>("Own");
  // One function of each kind from 0 to 6. The starts run from 0 to about 6.6 and stay below the
  // end at 9; most have no exact binary form, so lost digits would show.
  for (uint32_t kind = 0; kind < 7; ++kind) {
    SubFunctionAttributeRecord function;
    function.kind = kind;
    function.start = 1.1f * static_cast<float>(kind);
    function.end = 9;
    function.parameter = 2;
    function.identity.setName("f");
    ASSERT_TRUE(transient.addSubFunction(function));
  }
  // The three kinds of points get different values, 3, 4 and 5, so that a mix-up between their
  // lists is noticed.
  for (const float x : {1.f, 2.5f}) {
    transient.addTimePoint(x, 3), transient.addRisePoint(x, 4), transient.addFallPoint(x, 5);
  }
  auto& source = *host.project.attributeLibrary.findByName<PRJSourceP>("Own");
  // The option refers to the transient attribute by pointer, which the text can hold only by name;
  // see the check after reading.
  PRJSourceP::Option option{.settings = {}, .transient = &transient};
  option.settings.variable = PRJSourceP::pressure;
  option.settings.total = {.value = 0.1f, .carried = 0, .unit = 2};
  option.settings.active = 1;
  source.setOption(option);
  const CurvePoint points[] = {{10, 5}, {90, 0.3f}};
  source.setCurvePoints(points);
  host.project.attributeLibrary.findByName<PRJControlP>("Own")->addDefaultFrequency()->appendTable(points);

  std::string first, second;
  const auto again = reopened(host, &first);
  reopened(*again, &second);
  EXPECT_EQ(difference(first, second), "");
  const auto& read = *again->project.attributeLibrary.findByName<PRJTransientP>("Own");
  EXPECT_EQ(read.getSubFunctions().size(), 7u);
  // 1.5 lies between the two time points at 1 and 2.5, so the result depends on more than one
  // stored value. It has to be equal to the last bit.
  EXPECT_EQ(read.evaluate(1.5f), transient.evaluate(1.5f));
  // The source that was read has to refer to the transient attribute of its own project. Comparing
  // the addresses tells it from an equal one elsewhere.
  EXPECT_EQ(again->project.attributeLibrary.findByName<PRJSourceP>("Own")->getTransient(PRJSourceP::pressure), &read);
  for (const AttributeClass& type : getAttributeClasses()) {
    SCOPED_TRACE(type.defaultName);
    const auto find = [&type](HeadlessHost& in) {
      return in.project.attributeLibrary.list(type.type).findByName("Own");
    };
    ASSERT_TRUE(find(*again));
    // Comes before the continue below, so types whose sheets are not compared are still checked
    // here.
    EXPECT_TRUE(type.isEqual(*find(host), *find(*again)));
    const auto was = type.makeDataSet(nullptr), is = type.makeDataSet(nullptr);
    find(host)->fillDataSet(*was);
    find(*again)->fillDataSet(*is);
    // The sheets of these types show only one of several entries at a time, and which one is not
    // part of the text.
    constexpr uint32_t showOneOfSeveral[] = {AttributeType::source, AttributeType::transient, AttributeType::control};
    if (std::ranges::find(showOneOfSeveral, type.type) != std::end(showOneOfSeveral)) continue;
    expectSameSheet(*was, *is);
  }
}

TEST(ModelText, HoldsWhatTheProductDoesNotOfferOfAMaterial) {
  // Takes the variable out of the environment. It stands before the host, so that the host is
  // created without it.
  const EnvironmentVariable otherProduct("ZYNPRODUCTCONFIG", std::nullopt);
  HeadlessHost host;
  auto* const resolver = host.getGuiProjectInterfaceManager().getAttributeNotifier();
  const auto* const copper = resolver->findMaterialByName("Copper (Pure)", 0, 1);
  // Without the material, the texts below would be equal but say nothing about it.
  ASSERT_TRUE(copper);
  std::string first, second;
  const auto again = reopened(host, &first);
  reopened(*again, &second);
  EXPECT_EQ(difference(first, second), "");
}

TEST(ModelText, HoldsTheNotesOfAllThatCanHaveSome) {
  const TemporaryDirectory directory;
  HeadlessHost host;
  makeEveryGeometry(host, directory.path, [](zyncoreinterface::GuiInterface&) {});
  for (const AttributeClass& type : getAttributeClasses()) {
    host.project.attributeLibrary.add(type.make(type.makeRecord("Own", nullptr), {}));
  }
  // The place in groupKeys is the number of the kind, so each kind gets one group.
  for (std::size_t kind = 0; kind < std::size(groupKeys); ++kind) {
    EntityRecord group;
    group.setName("Own");
    host.project.groups.add(static_cast<GroupKind>(kind), group);
  }
  // Lists everything that can have notes, by the same walk in either project: the content of both
  // assemblies, then the attributes by type, then the groups by kind.
  const auto listIn = [](Project& project) {
    std::vector<PRJEntity*> owners;
    for (PRJAssembly* const root :
         {project.geometricModel.getRootAssembly(), project.geometricModel.getSystemAssembly()}) {
      std::ranges::copy(withContent(*root), std::back_inserter(owners));
    }
    for (const AttributeClass& type : getAttributeClasses()) {
      std::ranges::copy(project.attributeLibrary.all(type.type), std::back_inserter(owners));
    }
    for (std::size_t kind = 0; kind < std::size(groupKeys); ++kind) {
      std::ranges::copy(project.groups.list(static_cast<GroupKind>(kind)), std::back_inserter(owners));
    }
    return owners;
  };
  const std::vector<PRJEntity*> owners = listIn(host.project);
  // Each note is the serial of its owner, so no two are alike. A note that is read back at the
  // wrong owner differs from that owner's serial.
  for (PRJEntity* const owner : owners) ProjectNotes::setNotesTextOf(*owner, owner->getSerial().makeString());
  const auto again = reopened(host);
  const std::vector<PRJEntity*> read = listIn(again->project);
  // The loop below runs over what was read and would not notice an owner that is missing.
  EXPECT_EQ(read.size(), owners.size());
  for (const PRJEntity* const owner : read) {
    std::string text;
    EXPECT_TRUE(ProjectNotes::getNotesTextOf(*owner, text)) << owner->getName();
    EXPECT_EQ(text, owner->getSerial().makeString()) << owner->getName();
  }
}

TEST(ModelText, HoldsTheSettingsOfTheProject) {
  std::mt19937 random(3);
  HeadlessHost host;
  zyncmd::CommandManager commands(host);
  // The monitor point is needed further down, where a temperature is set for it.
  EXPECT_EQ(ScriptRun(commands, R"(<create_geometry geometry_type="monitor_point"/>)").last, zynscript::Outcome::done);
  namespace settings = zyncmd::settings;
  for (const zyncmd::SettingsBlock* const block :
       {&settings::units, &settings::userPreferences, &settings::modelConfig, &settings::solar, &settings::visibility,
        &settings::solverControl, &settings::bciRom}) {
    // A change may open other settings, and the sheet asked for in the next round can change those
    // too.
    for (int i = 0; i < 3; ++i) {
      zyndata::DataSet* const set = block->get(host);
      ASSERT_TRUE(set) << block->name;
      changeSome(*set, random);
      std::unique_ptr<zyndata::DataSet> previous;
      block->set(host, *set, previous);
    }
  }
  host.project.solver.setTemperatureMonitorValue(
      *host.getGuiGeometryNodeInterfaceManager().findByName("Monitor Point").front()->asGeometry()->getPrjTransfObj(),
      55);
  const auto settingsIn = [](HeadlessHost& project) {
    std::ostringstream text;
    printSettings(text, project);
    return text.str();
  };
  // Compares the settings as they are printed for reading, which does not depend on how the
  // project's text is written.
  EXPECT_EQ(difference(settingsIn(host), settingsIn(*reopened(host))), "");

  // From here on the check goes by the project's text, written once from the original and once
  // from what was read.
  host.project.transientSaveTimes.addSaveTime(5);
  TimePatchRecord patch;
  patch.values.end = 0.1f;
  patch.values.cellCount = 7;
  host.project.timePatches.addPatch(std::make_unique<PRJTimePatch>(patch));
  host.project.setStoredGriddingVersion(0);  // as requests may
  host.project.setName("Amplifier");
  std::string first, second;
  const auto again = reopened(host, &first);
  reopened(*again, &second);
  EXPECT_EQ(again->project.getIdentity(), host.project.getIdentity());
  EXPECT_EQ(difference(first, second), "");
  // Patches that the writer left out would be missing in both texts and give no difference, so
  // they are looked for by name. The length below guards against nearly empty texts in the same
  // way.
  EXPECT_NE(first.find("timePatches"), first.npos);
  EXPECT_GT(first.size(), 4000u);
}

}  // namespace
