// What each type, setting and command has to bring along besides its class. What is forgotten compiles and then fails
// in silence, so everything that there is, is looked at here. docs/architecture.md lists the steps for something new.
#include <gmock/gmock.h>

#include <algorithm>
#include <ranges>
#include <set>

#include "attributes/AttributeTypes.h"
#include "data/DataChangeRecord.h"
#include "data/TypeSet.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/LocationDataSet.h"
#include "gridding/GridVisitor.h"
#include "host/EveryNode.h"
#include "host/EveryObject.h"
#include "host/HeadlessHost.h"
#include "host/edits/Account.h"
#include "project/operations/PartTypes.h"
#include "smartparts/electronics/SmartAssembly.h"
#include "support/RecordingVisitor.h"
#include "support/TemporaryDirectory.h"
#include "zynscript/Command.h"

namespace {

using testing::IsEmpty;
using zyndata::Property;
using zyndata::ValueType;

// The id comes first and the key's name last, as in "12 depth", so a failed check tells both.
// leftEmpty relies on the name standing at the end when it drops its one exception.
std::string nameOf(const Property& setting) {
  return std::to_string(setting.propertyId) + ' ' + std::string(setting.key.name);
}

// What an object or a page shows in its sheet.
std::vector<Property*> shownSettingsOf(zyndata::DataSet& set) {
  zyndata::PropertySheet sheet;
  set.fillPropertySheet(sheet);
  std::vector<zyndata::LogicalGroup*> groups;
  sheet.getGroups(groups);
  std::vector<Property*> members;
  for (const zyndata::LogicalGroup* const group : groups) group->collectMembers(members);
  // What is not valid or not shown in the set's present state drops out here. The checks built on
  // this list therefore judge only what a user could see with the values that the set holds now.
  std::erase_if(members, [](const Property* setting) {
    return !setting->valid || setting->visibility != zyndata::Visibility::shown;
  });
  return members;
}

// Of two settings with one id the second is never found: no script can change it.
std::vector<std::string> hiddenByTheirId(zyndata::DataSet& set) {
  std::vector<Property*> all;
  set.getProperties(all);
  std::vector<std::string> hidden;
  for (Property* const setting : shownSettingsOf(set)) {
    // An id of 0 is taken as having none, so nothing is looked up for it and such a setting is not
    // reported.
    const Property* const found = setting->propertyId == 0 ? nullptr : set.getProperty(setting->propertyId);
    // Reported is a shown setting whose id leads to another setting while it is itself absent from
    // getProperties. If A and B both had the id 40 and only A were listed, getProperty(40) would
    // give A and the result would be "40 B". Settings that are both listed are left to
    // hasSharedIds.
    if (found && found != setting && std::ranges::find(all, setting) == all.end()) hidden.push_back(nameOf(*setting));
  }
  return hidden;
}

// A setting without its row in `exchange` shows nothing, and nothing takes what a user enters there. Charts, tables and
// attachments may well be empty. A unit counts with the numbers that it belongs to.
std::vector<std::string> leftEmpty(zyndata::DataSet& set) {
  constexpr std::string_view withoutAPlace = "selectedConcentration";  // a new project has none
  std::vector<std::string> empty;
  for (const Property* const setting : shownSettingsOf(set)) {
    // This leans on the order of ValueType: whatever stands from text up to enumeration counts as
    // a single value. A new kind put between these two is checked from then on, one put outside is
    // passed over.
    const bool isOneValue = setting->valueType >= ValueType::text && setting->valueType <= ValueType::enumeration;
    if (isOneValue && !setting->hasValue()) empty.push_back(nameOf(*setting));
    std::vector<Property*> units;
    if (isOneValue) setting->collectRelatedProperties(units);
    // Units are collected from the number and not from the sheet, so an empty one is reported even
    // if it is not shown by itself. A unit that two numbers share can appear twice in the result.
    for (const Property* const unit : units) {
      if (!unit->hasValue()) empty.push_back(nameOf(*unit));
    }
  }
  // Compares the end of the text because nameOf puts the id in front. Any other setting whose name
  // ends in the same way is let off too.
  std::erase_if(empty, [&](const std::string& name) { return name.ends_with(withoutAPlace); });
  return empty;
}

// What is in `exchange` and on no sheet is missed in windows alone. These few are for scripts.
std::vector<std::string> onNoSheet(zyndata::DataSet& set) {
  constexpr std::string_view forScripts[] = {
      "UNSEEN_STRING", "depth", "thickness", "flowPerWattUnit", "thermostatLocationXo", "thermostatLocationYo",
      "thermostatLocationZo", "faces", "xHigh", "xLow", "yHigh", "yLow", "zHigh", "zLow"};
  const std::vector<Property*> shown = shownSettingsOf(set);
  std::vector<Property*> all;
  set.getProperties(all);
  std::vector<std::string> missing;
  for (const Property* const setting : all) {
    const bool isOneValue = setting->valueType >= ValueType::text && setting->valueType <= ValueType::enumeration;
    // A setting without a value is no concern here; if it is shown, leftEmpty reports it. What
    // counts is a single value that is there, valid and meant to be seen.
    const bool wouldShow = isOneValue && setting->hasValue() && setting->valid &&
                           setting->visibility == zyndata::Visibility::shown;
    const bool isKnown = std::ranges::find(forScripts, setting->key.name) != std::end(forScripts);
    // Settings are compared by address, so one with the same name elsewhere on the sheet does not
    // stand in for this one. A new setting meant for scripts alone has to be added to forScripts
    // by its exact key name.
    if (wouldShow && !isKnown && std::ranges::find(shown, setting) == shown.end()) missing.push_back(nameOf(*setting));
  }
  return missing;
}

// Expects a set that has been filled already, because an unfilled one would be reported as empty.
// onNoSheet is not part of it: the callers ask that for objects and attributes, but not for the
// pages of the project.
void expectComplete(zyndata::DataSet& set) {
  EXPECT_FALSE(set.hasSharedIds());
  EXPECT_THAT(hiddenByTheirId(set), IsEmpty()) << "a setting before them has their id";
  EXPECT_THAT(leftEmpty(set), IsEmpty()) << "is there no row for them in `exchange`?";
}

TEST(EveryType, LoadsAllSettingsThatItShows) {
  HeadlessHost host;
  const TemporaryDirectory directory;
  makeEveryGeometry(host, directory.path, [&](zyncoreinterface::GuiInterface& node) {
    PRJTransfObj& object = objectOf(node);
    const GeometryType& type = *geometryTypeOf(object.getTypeCode());
    SCOPED_TRACE(type.defaultName);
    // A new data set of the object's own type is filled from the object, as the settings to be
    // checked differ from type to type.
    const auto set = type.makeDataSet(host.getGuiProjectInterfaceManager().getAttributeNotifier());
    object.fillDataSet(*set);
    expectComplete(*set);
    EXPECT_THAT(onNoSheet(*set), IsEmpty());
  });

  for (const AttributeRule& rule : attributeRules) {
    if (!rule.isForHost) continue;
    SCOPED_TRACE(findAttributeClass(rule.type)->defaultName);
    // The attribute just made is picked up below as the last of its type in the library. If the
    // creation failed, that would be another attribute or none at all, so the test has to stop
    // here.
    ASSERT_TRUE(host.getGuiAttributeInterfaceManager().createAttribute(rule.type, false));
    const auto set =
        findAttributeClass(rule.type)->makeDataSet(host.getGuiProjectInterfaceManager().getAttributeNotifier());
    host.project.attributeLibrary.all(rule.type).back()->fillDataSet(*set);
    expectComplete(*set);
    EXPECT_THAT(onNoSheet(*set), IsEmpty());
  }

  auto& model = host.getGuiModelConfigInterfaceManager();
  auto& solver = host.getGuiSolutionControlInterfaceManager();
  // The list's type is spelled out because the pointers are of different classes, from which no
  // common type would be deduced. Parts such as `turbulence` are checked alone as well as the
  // whole set that holds them.
  for (zyndata::DataSet* const page : std::initializer_list<zyndata::DataSet*>{
           &model.getDataSet()->model, &model.getDataSet()->turbulence, &model.getDataSet()->gravity,
           &model.getDataSet()->global, &solver.getDataSet()->overall, &solver.getDataSet()->stops,
           &solver.getDataSet()->variables, &solver.getDataSet()->grid, model.getDataSet(), model.getSolarDataSet(),
           model.getVisibilityDataSet(), solver.getDataSet(), solver.getBciRomDataSet(),
           host.getGuiConcentrationsInterfaceManager().getConcentrationsDataSet(),
           host.getGuiUnitsInterfaceManager().getDataSet(), host.getGuiUserPreferencesInterfaceManager().getDataSet(),
           host.getGuiTransientSolutionInterfaceManager().getCurrentDataSet()}) {
    // These pages have no row with a name, so the trace shows the class that the object really
    // has, as typeid looks through the pointer to the base.
    SCOPED_TRACE(typeid(*page).name());
    expectComplete(*page);
  }
}

// A window gives an object what another one offers, and goes back with the data set of what that has replaced.
TEST(EveryType, GivesBackWhatItTakesFromAnother) {
  HeadlessHost host;
  const TemporaryDirectory directory;
  // The callback does nothing: this call only fills the project. The loop below then takes all
  // that objectsOf finds, under the root as well as under the system assembly.
  makeEveryGeometry(host, directory.path, [](const zyncoreinterface::GuiInterface&) {});
  auto* const resolver = host.getGuiProjectInterfaceManager().getAttributeNotifier();
  for (PRJTransfObj* const object : objectsOf(host.project)) {
    // Applies a set and hands back one of the object's own type with the values that were
    // replaced. Feeding that result to the next call takes the step back, which is how undo and
    // redo are played through below.
    const auto apply = [&](zyndata::DataSet& next) {
      auto replaced = geometryTypeOf(object->getTypeCode())->makeDataSet(resolver);
      zyndata::DataChangeRecord record;
      object->applyDataSet(next, *replaced, record);
      return replaced;
    };
    // This set is of a general class and not of the object's own type, as it would be if the
    // values came from another object. The object therefore has to cope with a set that lacks its
    // special settings.
    zyndata::LocationDataSet others(resolver);
    object->fillDataSet(others);
    for (zyndata::Switch* const setting :
         {&others.deActivate, &others.localizeGrid, &others.hide, &others.ignoreGeometry, &others.lightweight}) {
      setting->valid = true;
      // Each switch is turned to the opposite of what the object had, so that there is something
      // to change whatever the object started with.
      setting->setStoredValue(!setting->value);
    }
    const Account before(*object);
    const auto undo = apply(others);
    const Account after(*object);
    // Undoing yields the set for redoing. The order is: change, compare nothing yet, go back and
    // compare with `before`, go forward and compare with `after`. The object stays changed at the
    // end, so the objects that follow are tested in a project that is partly altered.
    const auto redo = apply(*undo);
    EXPECT_EQ(AccountChange(before, Account(*object)).describe(), "") << object->getName();
    apply(*redo);
    EXPECT_EQ(AccountChange(after, Account(*object)).describe(), "") << object->getName();
  }
}

TEST(EveryCommand, HasANameOfItsOwn) {
  std::vector<std::string> names = zynscript::CommandMaker::getNames();
  // adjacent_find sees equal neighbours only, so without the sorting two makers with one name
  // could be missed.
  std::ranges::sort(names);
  const auto twice = std::ranges::adjacent_find(names);
  // `twice` may be the end, which must not be dereferenced. That is no problem here, as the
  // message is put together only when the expectation has failed.
  EXPECT_TRUE(twice == names.end()) << *twice << " is never made by the second maker";
}

// A new type can have its place anywhere among these.
TEST(EveryAttribute, IsSeenByVisitorsInItsTurn) {
  constexpr uint32_t order[] = {
      AttributeType::fluid,          AttributeType::resistance,    AttributeType::radiation,
      AttributeType::gridConstraint, AttributeType::surface,       AttributeType::surfaceExchange,
      AttributeType::transient,      AttributeType::ambient,       AttributeType::source,
      AttributeType::occupancy,      AttributeType::control,       AttributeType::thermal,
      AttributeType::material,       AttributeType::circuit,       AttributeType::emSource,
      AttributeType::emOutput,       AttributeType::fieldComponent};
  Project project;
  SmartAssembly assembly;  // shows no transients and no controls
  std::vector<std::string> ofProject, ofAssembly;
  // The attributes are added in the reverse of the expected order. If the visits simply followed
  // the order of adding, the comparison at the end would fail instead of passing by chance.
  for (const uint32_t type : order | std::views::reverse) {
    const AttributeClass& one = *findAttributeClass(type);
    project.attributeLibrary.add(one.make(one.makeRecord("One", nullptr), {}));
    RecordingVisitor visitor;
    // With one new attribute and a new visitor, the first call noted is the name under which that
    // type is visited. The expected names are thus learned from the classes and need no second
    // list here.
    assembly.addAttribute(one.make(one.makeRecord("One", nullptr), {})).accept(visitor);
    // Inserting at the front turns the reversed walk round again: fieldComponent goes in first and
    // fluid last, so the list ends up in the sequence of `order`.
    ofProject.insert(ofProject.begin(), visitor.calls.front());
    if (type == AttributeType::transient || type == AttributeType::control) continue;
    ofAssembly.insert(ofAssembly.begin(), visitor.calls.front());
  }
  // Lets a visitor go through the project or the assembly and keeps only the calls that belong to
  // attributes. It filters by ofProject in both cases, so a transient or a control shown by the
  // assembly would stay in the list and fail the comparison.
  const auto seen = [&](const auto& show) {
    RecordingVisitor visitor;
    show(visitor);
    std::erase_if(visitor.calls,
                  [&](const auto& call) { return std::ranges::find(ofProject, call) == ofProject.end(); });
    // Only repeats that follow each other are dropped: A, A, B becomes A, B, while A, B, A stays
    // as it is and fails. Attributes of one type therefore have to be visited together.
    const auto again = std::ranges::unique(visitor.calls);  // a project has some from the start
    visitor.calls.erase(again.begin(), again.end());
    return visitor.calls;
  };
  EXPECT_EQ(seen([&](ZYNVisitor& visitor) { project.accept(visitor); }), ofProject);
  EXPECT_EQ(seen([&](ZYNVisitor& visitor) { assembly.visitAttributes(visitor); }), ofAssembly);
}

// What an object carries stands in its class, and where users choose it in `AttachmentDataSet`: it needs both.
TEST(EveryAttribute, HangsOnWhatOffersItAndIsTakenBack) {
  HeadlessHost host;
  const TemporaryDirectory directory;
  auto& geometry = host.getGuiGeometryNodeInterfaceManager();
  std::set<uint32_t> offered;
  makeEveryGeometry(host, directory.path, [&](zyncoreinterface::GuiInterface& node) {
    const PRJTransfObj& object = objectOf(node);
    for (const AttributeRule& rule : attributeRules) {
      if (!rule.isForHost || !object.offersAttribute(rule.type)) continue;
      // Noted before the exceptions are sorted out, so that types withheld or set in another way
      // still count as offered in the check after the loop.
      offered.insert(rule.type);
      const bool isWithheld = rule.type == AttributeType::occupancy ||  // by this product
                              (rule.type == AttributeType::resistance && object.getTypeCode() == TypeCode::fan);
      const bool hasOwnSetting = rule.type == AttributeType::control;
      if (isWithheld || hasOwnSetting) continue;
      SCOPED_TRACE(std::string(object.getName()) + " with " + std::string(findAttributeClass(rule.type)->defaultName));
      auto* const chosen = host.getGuiAttributeInterfaceManager().createAttribute(rule.type, false);
      // `chosen` is the host's node and this is the project's attribute behind it, again found as
      // the last of its type. The node is attached, while the use count is read from the
      // attribute.
      const PRJProperty& attribute = *host.project.attributeLibrary.all(rule.type).back();
      zyncoreinterface::KeptData before, after;
      EXPECT_TRUE(geometry.attachAttribute(node, chosen, before))
          << "no setting in AttachmentDataSet, or a part that is whole but has faces?";
      EXPECT_GT(attribute.getUseCount(), 0u) << "does the object take that setting, and AttachKeys.h this type there?";
      // attachAttribute has left the earlier values in `before`. Putting them back must free the
      // attribute entirely, or it would still count as used by an object that no longer shows it.
      EXPECT_TRUE(geometry.setData(before, after));
      EXPECT_EQ(attribute.getUseCount(), 0u);
    }
  });
  // The opposite direction: the loop above starts from what objects offer, this one from what the
  // data set lets users choose. A type that no object offered would be a choice without effect.
  for (const unsigned type : zyndata::AttachmentDataSet::getTypes()) {
    const bool isOfAttributes = type == AttributeType::transient;  // the other attributes alone carry it
    EXPECT_TRUE(isOfAttributes || offered.contains(type))
        << findAttributeClass(type)->defaultName << " stands in no `attachRules`";
  }
}

TEST(EveryAttribute, HasNamesOfItsOwnForTheFacesOnWhichItHangs) {
  zyndata::AttachmentDataSet set(nullptr);
  // One set for all types, because the names have to differ across the whole data set and not just
  // within the faces of one attribute.
  std::set<std::string_view> names;
  for (const unsigned type : set.getTypes()) {
    SCOPED_TRACE(findAttributeClass(type)->defaultName);
    // The class of the setting decides. A missing setting gives a null pointer, which the cast
    // passes on, so it counts as not hanging on faces.
    const bool isByFace = dynamic_cast<zyndata::FaceAttachmentProperty*>(set.settingFor(type)) != nullptr;
    EXPECT_EQ(AttributeType::hangsOnFaces(type), isByFace) << "does AttributeType.h say so?";
    if (!isByFace) continue;
    for (const Property& face : set.groupFor(type)->members) {
      // insert reports false in `second` when the name is there already, so the later of two faces
      // with one name is the one that fails.
      EXPECT_TRUE(names.insert(face.key.name).second) << face.key.name << ": no row in AttachmentPropertyGroup.cpp";
    }
  }
}

// Notes whether the grid generator knows a class.
class GridRows final : public GridVisitor {
 public:
  // Set by the functions generated below and not reset by any of them, so each object needs a new
  // GridRows.
  bool found = false;

  void visitPRJEntity(PRJEntity&) override {}
  // Children are turned away, since a child with a row must not answer for a parent without one.
  // The test lists the descendants itself and asks each on its own.
  bool acceptsChild(PRJTransfObj&) override { return false; }
// Each row of the included list becomes one override that sets `found`; further columns of a row
// are ignored. As the functions are marked override, a row for a class that GridVisitor does not
// know fails to compile.
#define GRID_OBJECT(Class, ...) \
  void visit##Class(Class&) override { found = true; }
#include "gridding/GridObjects.def"
};

TEST(EveryType, StandsInTheTableOfTheGridGenerator) {
  HeadlessHost host;
  const TemporaryDirectory directory;
  makeEveryGeometry(host, directory.path, [&](zyncoreinterface::GuiInterface& node) {
    // The parts that come with an object are asked too, not only the object itself, so a part
    // without a row is reported under its own class.
    std::vector<PRJTransfObj*> objects{&objectOf(node)};
    objects.front()->appendDescendants(objects);
    for (PRJTransfObj* const object : objects) {
      GridRows rows;
      object->accept(rows);
      EXPECT_TRUE(rows.found) << typeid(*object).name() << " has no row in gridding/GridObjects.def";
    }
  });
}

// The visitor knows all classes of parts. What no row of the types makes, nobody can make.
TEST(EveryPart, CanBeMade) {
  std::set<std::string> made{"visitGOGenericObject", "visitGOHoledCuboid"};  // the bases
  for (const GeometryType& type : geometryTypes()) {
    RecordingVisitor visitor;
    visitor.inactiveToo = true;
    visitor.traversalMode = 2;
    // The object lives only to the end of this statement. That is enough, as the names noted are
    // read from the visitor afterwards and not from the object.
    type.make(ObjectRecord())->accept(visitor);
    made.insert(visitor.calls.begin(), visitor.calls.end());
  }
  // The list of visited classes is turned into texts: VISIT(GOHoledCuboid) gives
  // "visitGOHoledCuboid", the form that RecordingVisitor notes. LEAVE and STEP expand to nothing,
  // so their rows add no text.
  for (const std::string_view operation : {
#define VISIT(Class) "visit" #Class,
#define LEAVE(Class)
#define STEP(operation, Class)
#include "model/VisitorOperations.def"
       }) {
    const bool isPart = operation.starts_with("visitGO");
    EXPECT_TRUE(!isPart || made.contains(std::string(operation))) << operation << ": no row in GeometryTypes.cpp";
  }
}

TEST(EveryType, HasItsOtherRows) {
  for (const GeometryType& type : geometryTypes()) {
    EXPECT_TRUE(findTypeRow(type.typeCode)) << type.defaultName << " has no row in TypeSet.h";
    // Whether a type is a part is found by making one and looking at its class. The object is gone
    // after this statement, so the pointer is only compared with null and not kept.
    const bool isPart = dynamic_cast<const GOGenericObject*>(type.make(ObjectRecord()).get()) != nullptr;
    EXPECT_TRUE(!isPart || findPartType(type.typeCode)) << type.defaultName << " has no row in PartTypes.cpp";
    // Addresses are compared, not codes. If two rows had one code, the search would give the same
    // row for both, and the other would fail here.
    EXPECT_EQ(geometryTypeOf(type.typeCode), &type) << type.defaultName << " has the code of another type";
    if (type.interfaceType == zyncoreinterface::noInterfaceType) continue;
    EXPECT_EQ(geometryTypeOfInterface(type.interfaceType)->defaultName, type.defaultName) << "they share a number";
    const std::string_view name = zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(type.interfaceType);
    EXPECT_NE(name, "") << type.defaultName << " has no row in InterfaceTypes.cpp";
    // Goes from number to name and back to the number. If two types had one name, the way back
    // would lead to one number for both and fail for the other.
    EXPECT_EQ(zyncoreinterface::getGuiGeometryNodeInterfaceType(name), type.interfaceType) << name << " is taken";
  }
  // The tables are compared in the other direction as well, so a part type left behind after its
  // geometry type was removed is noticed.
  for (const PartType& part : getPartTypes()) EXPECT_TRUE(geometryTypeOf(part.typeCode)) << part.typeCode;
  for (const AttributeClass& attribute : getAttributeClasses()) {
    EXPECT_TRUE(findAttributeRule(attribute.type)) << attribute.defaultName << " has no row in AttributeRules.h";
    EXPECT_EQ(findAttributeClass(attribute.type), &attribute) << attribute.defaultName << " has the code of another";
    const std::string_view name = zyncoreinterface::getGuiAttributeInterfaceTypeName(attribute.type);
    EXPECT_NE(name, "") << attribute.defaultName << " has no row in InterfaceTypes.cpp";
    EXPECT_EQ(zyncoreinterface::getGuiAttributeInterfaceType(name), attribute.type) << name << " is taken";
  }
  // Catches a name and number that scripts or windows could ask for while no class of attribute
  // stands behind them.
  for (const zyncoreinterface::InterfaceType& type : zyncoreinterface::attributeInterfaceTypes) {
    EXPECT_TRUE(findAttributeClass(type.number)) << type.text << " has no row in AttributeTypes.cpp";
  }
}

}  // namespace
