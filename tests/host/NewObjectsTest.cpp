// A new object is the same, whoever makes it: a script, a user who draws or copies it, or a program by records.
#include <gtest/gtest.h>

#include <sstream>

#include "host/HeadlessHost.h"
#include "model/GeometrySearch.h"
#include "project/operations/GeometryTypes.h"
#include "project/operations/ObjectFactory.h"
#include "project/operations/ObjectRecords.h"
#include "project/operations/PartTypes.h"
#include "support/SettingText.h"
#include "zyncoreinterface/InterfaceTypes.h"

namespace {

// Makes an object by script, by record, by copy and by drawing for the types that find a place,
// and compares the results as text. The model is not cleared between types, so an object made for
// one type can be the place for a later one. A place needs a name that no other node has; what
// shares its name is passed over.
struct NewObjects : testing::Test {
  // The references below are bound to parts of host, so it has to be declared before them.
  HeadlessHost host;
  Project& project = host.project;
  HostGeometryManager& geometry = host.getGuiGeometryNodeInterfaceManager();
  PRJAssembly& root = *project.geometricModel.getRootAssembly();

  // A place in the model where geometry of the type can stand.
  PRJTransfObj* placeFor(const GeometryType& type) {
    for (PRJTransfObj* const place : withContent(root)) {
      if (place->asComposite() && place->canContainType(type.typeCode) &&
          geometry.findByName(place->getName()).size() == 1)
        return place;
    }
    return nullptr;
  }
  // Several nodes can share a name, so the object's address decides among them. The result is null
  // if none of them shows this object.
  zyncoreinterface::GuiInterface* nodeOf(const PRJTransfObj& object) {
    for (auto* const node : geometry.findByName(object.getName())) {
      if (node->asGeometry()->getPrjTransfObj() == &object) return node;
    }
    return nullptr;
  }
  PRJTransfObj& objectOf(zynguinodes::GuiNodeId id) {
    return *geometry.getGuiNodeInterface(id)->asGeometry()->getPrjTransfObj();
  }
};

// What hangs on it. The group that a board has for itself is called after it.
std::string attachmentsOf(const PRJTransfObj& object) {
  std::ostringstream text;
  for (const auto& [kind, face, entity] : object.attachments().getOwn()) {
    const bool isOwnGroup = object.getTypeCode() == TypeCode::board && dynamic_cast<const PRJGroup*>(entity);
    text << kind.text() << ' ' << face.text() << ' ' << (isOwnGroup ? "its own" : entity->getName()) << '\n';
  }
  return text.str();
}

// All that its sheet shows, but for its name.
std::string settingsOf(PRJTransfObj& object) {
  const auto set = geometryTypeOf(object.getTypeCode())->makeDataSet(nullptr);
  object.fillDataSet(*set);
  std::vector<zyndata::Property*> settings;
  set->getProperties(settings);
  std::ostringstream text;
  for (const zyndata::Property* const setting : settings) {
    if (setting->key.name != "name") text << setting->key.name << '=' << textOf(*setting) << '\n';
  }
  return text.str();
}

TEST_F(NewObjects, AreTheSameWhoeverMakesThem) {
  std::size_t compared = 0;
  for (const GeometryType& type : geometryTypes()) {
    if (type.interfaceType == zyncoreinterface::noInterfaceType || type.makeFromFile) continue;
    SCOPED_TRACE(type.defaultName);
    PRJTransfObj* const place = placeFor(type);
    // A type without a place is no failure; the count at the end keeps too many from dropping out
    // unseen.
    if (!place) continue;
    zyninterface::ConstructionRecords created;
    ASSERT_TRUE(geometry.createNodes(type.interfaceType, {nodeOf(*place)}, created, ""));
    PRJTransfObj& scripted = objectOf(created.front()->id);

    ObjectRecord record = scripted.getObjectRecord(false);
    PartRecord part;
    const PartType* const own = findPartType(type.typeCode);
    if (own && own->get) own->get(scripted, part);
    // The scripted object still stands in the model with this serial, so the record must not bring
    // it along. The groups go too, so a board has to get its own group from the factory for the
    // attachments to match.
    record.identity.serial = {};
    record.groups = {};
    ObjectFactory factory(project);
    PRJTransfObj* numbered = factory.createObject(place->getSerial(), record, own && own->get ? &part : nullptr);
    // Assemblies are made by a method of their own, which is tried when createObject gives
    // nothing.
    if (!numbered) numbered = factory.createAssembly(place->getSerial(), record);
    ASSERT_TRUE(numbered) << project.state.status;
    EXPECT_EQ(settingsOf(*numbered), settingsOf(scripted));
    EXPECT_EQ(attachmentsOf(*numbered), attachmentsOf(scripted));

    zyncoreinterface::Ids made;
    ASSERT_TRUE(geometry.copyNodes({nodeOf(scripted)}) && geometry.pasteNodes({nodeOf(*place)}, made));
    EXPECT_EQ(settingsOf(objectOf(made.front())), settingsOf(scripted));
    EXPECT_EQ(attachmentsOf(objectOf(made.front())), attachmentsOf(scripted));
    // Emptied, so that front() is the drawn object below and not the pasted one.
    made.clear();
    // The size is drawn and not the default one, so the settings can differ and just the
    // attachments are compared. A type that cannot be drawn is passed over.
    if (geometry.dragCreateNode(*nodeOf(*place), type.interfaceType, {}, {0.1, 0.1, 0.1},
                                zyncoreinterface::PrincipalDirections::positiveZ, made)) {
      EXPECT_EQ(attachmentsOf(objectOf(made.front())), attachmentsOf(scripted));
    }
    ++compared;
  }
  EXPECT_GT(compared, 40u);
}

}  // namespace
