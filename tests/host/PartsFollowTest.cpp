// Whatever a part was built from can change behind its back. Whoever looks at it next finds what a new build would
// give.
#include <gtest/gtest.h>

#include <random>
#include <regex>
#include <sstream>

#include "HeadlessHost.h"
#include "ProjectText.h"
#include "attributes/AttributeTypes.h"
#include "attributes/PRJMaterialP.h"
#include "data/ListedChoice.h"
#include "geometry/PRJRegionCuboid.h"
#include "grid/PRJGrid.h"
#include "project/operations/GeometryTypes.h"
#include "project/operations/ProjectGrid.h"
#include "smartparts/electronics/GONetwork.h"
#include "support/SettingsEdits.h"
#include "zyncoreinterface/InterfaceTypes.h"

namespace {

// The content of a part as it stands in the model, with all that hangs on it; but for serials, for who uses what, and
// for the names of attributes that parts keep for themselves.
void describe(GOGenericObject& part, std::ostream& text) {
  static const std::regex identity("(Serial|Use Count)[^\n]*\n"), own("(Serial|Use Count|Name)[^\n]*\n");
  const auto& children = part.children();
  text << part.getName() << ": " << children.size() << '\n';
  for (const auto& child : children) {
    const ZYNDoubleBox box = child->getBoxInParent();
    text << child->getTypeCode() << ' ' << child->getName() << ' ' << box << ' ' << child->getCollapsedTo() << '\n';
    for (const auto& [kind, face, entity] : child->attachments().getAll()) {
      std::ostringstream values;
      entity->print(values);
      const Interface::IProperty* const attribute = entity->asProperty();
      const bool isOwn = attribute && attribute->getTypeCode() == PRJProperty::ownedByPart;
      text << kind.text() << ' ' << face.text() << std::regex_replace(values.str(), isOwn ? own : identity, "");
      if (const auto* const material = dynamic_cast<const PRJMaterialP*>(entity)) {
        for (const int axis : {1, 2, 3}) text << material->getConductivityAt(axis, 20) << ' ';
      }
    }
    if (auto* const inner = dynamic_cast<GOGenericObject*>(child.get())) describe(*inner, text);
  }
}

std::string describe(GOGenericObject& part) {
  std::ostringstream text;
  describe(part, text);
  return text.str();
}

void buildAnew(GOGenericObject& part) {
  part.deletePrimitives();
  for (const auto& child : part.children()) {
    if (auto* const inner = dynamic_cast<GOGenericObject*>(child.get())) inner->deletePrimitives();
  }
}

struct PartsFollow : testing::Test {
  HeadlessHost host;
  HostGeometryManager& geometry = host.getGuiGeometryNodeInterfaceManager();
  HostAttributeManager& attributes = host.getGuiAttributeInterfaceManager();
  PRJAssembly& root = *host.project.geometricModel.getRootAssembly();
  std::mt19937 random{1};

  std::vector<std::function<bool()>> done, undone;  // each takes its step back, and then does it again

  std::size_t any(std::size_t count) { return random() % count; }

  // What users have put into the model, without the pieces of parts.
  std::vector<PRJTransfObj*> listObjects() {
    std::vector<PRJTransfObj*> objects;
    root.appendDescendants(objects);
    std::erase_if(objects, [this](auto* object) { return host.project.objects.find(object->getSerial()) != object; });
    return objects;
  }
  std::vector<GOGenericObject*> listParts() {
    std::vector<GOGenericObject*> parts;
    for (PRJTransfObj* const object : listObjects()) {
      if (auto* const part = dynamic_cast<GOGenericObject*>(object)) parts.push_back(part);
    }
    return parts;
  }

  void makeOfEachType() {
    for (int turn = 0; turn < 3; ++turn) {  // what contains a part comes before it
      for (const GeometryType& type : geometryTypes()) {
        if (type.interfaceType == zyncoreinterface::noInterfaceType || type.makeFromFile) continue;
        std::vector<PRJTransfObj*> places{&root};
        root.appendDescendants(places);
        zyninterface::ConstructionRecords made;
        for (PRJTransfObj* const place : places) {
          const auto nodes = geometry.findByName(place->getName());
          if (made.empty() && place->canContainType(type.typeCode) && !nodes.empty()) {
            geometry.createNodes(type.interfaceType, {nodes.front()}, made, "");
          }
        }
      }
    }
  }

  void change(zyndata::Property& setting) {
    if (auto* const listed = dynamic_cast<zyndata::AbstractNameChoiceProperty*>(&setting)) {  // an attribute, a group
      std::uint64_t chosen = 0;
      std::vector<std::string> names;
      listed->getChoices(chosen, names);
      if (!names.empty()) listed->setValue(static_cast<unsigned>(any(names.size())));
    } else if (auto* const number = dynamic_cast<zyndata::Value<double>*>(&setting)) {
      number->setStoredValue(number->value * std::array{0.5, 0.9, 1.1, 2.0}[any(4)] + (any(2) ? 0 : 1.25));
    } else if (auto* const choice = dynamic_cast<zyndata::EnumValue*>(&setting)) {
      if (!choice->getValueList().empty()) choice->setValue(static_cast<unsigned>(any(choice->getValueList().size())));
    } else {
      changeValue(setting);
    }
  }

  template <class Manager>
  void edit(Manager& manager, zyncoreinterface::GuiInterface* node, const std::string& name = "") {
    zyncoreinterface::SelectionDependantState state;
    manager.getSelectionDependantState({node}, state);
    std::vector<zyndata::Property*> settings;
    state.getDataSet()->getProperties(settings);
    auto* const located = dynamic_cast<zyndata::LocationDataSet*>(state.getDataSet());
    if (located && !name.empty()) located->name.setStoredValue(name);
    for (int i = 0; i < 3; ++i) {
      zyndata::Property& setting = *settings[any(settings.size())];
      if (setting.valid) change(setting);
    }
    auto kept = std::make_shared<zyncoreinterface::KeptData>();
    if (!manager.setData({node}, *state.getDataSet(), *kept)) return;
    done.emplace_back([&manager, kept] {
      zyncoreinterface::KeptData replaced;
      const bool isDone = manager.setData(*kept, replaced);
      *kept = std::move(replaced);
      return isDone;
    });
    undone.clear();
  }

  void move(PRJTransfObj& object, PRJTransfObj& into) {
    auto* const place = dynamic_cast<zyninterface::GuiCompositeNodeInterface*>(nodeOf(into));
    zyninterface::MoveRecords moved;
    if (!place || !geometry.moveGeometryNodes({nodeOf(object)}, *place, -1, moved)) return;
    done.emplace_back([this, moved]() mutable {
      zyninterface::MoveRecords back;
      const bool isDone = geometry.moveGeometryNodes(moved, back);
      moved = std::move(back);
      return isDone;
    });
    undone.clear();
  }

  void goBack(std::vector<std::function<bool()>>& from, std::vector<std::function<bool()>>& to) {
    if (from.empty()) return;
    EXPECT_TRUE(from.back()());
    to.push_back(std::move(from.back()));
    from.pop_back();
  }

  zyncoreinterface::GuiInterface* nodeOf(const PRJTransfObj& object) {
    for (auto* const node : geometry.findByName(object.getName())) {
      if (node->asGeometry()->getPrjTransfObj() == &object) return node;
    }
    return nullptr;
  }
};

TEST_F(PartsFollow, AllThatIsEditedMovedUndoneRenamedAndDeleted) {
  const auto makeAttributes = [this] {
    for (const AttributeClass& type : getAttributeClasses()) attributes.createAttribute(type.type, false);
  };
  makeOfEachType();
  makeAttributes();
  ASSERT_GT(listParts().size(), 15u);

  for (int i = 0; i < 200 && !HasFailure(); ++i) {
    const std::size_t kind = any(50) == 0 ? 10 : any(10);
    const std::vector<PRJTransfObj*> objects = listObjects();
    PRJTransfObj& object = *objects[any(objects.size())];
    const auto nodes = attributes.getRootNodes();
    if (kind == 0) {
      move(object, *objects[any(objects.size())]);
    } else if (kind < 5) {
      edit(geometry, nodeOf(object), kind == 1 ? "Name " + std::to_string(i) : "");
    } else if (kind < 8) {
      edit(attributes, nodes[any(nodes.size())]);
    } else if (kind < 10) {
      kind == 8 ? goBack(done, undone) : goBack(undone, done);
    } else {  // what nothing uses any more is gone for good
      zyncoreinterface::DataSets removed;
      attributes.flushAll(removed);
      done.clear(), undone.clear();
      makeAttributes();
    }
    if (any(3) > 0) continue;
    for (GOGenericObject* const part : listParts()) {
      const std::string found = describe(*part);
      buildAnew(*part);
      ASSERT_EQ(found, describe(*part)) << "after step " << i << ", " << kind;
    }
  }
}

TEST_F(PartsFollow, AndAreTheSameOnceTheProjectWasStored) {
  makeOfEachType();
  for (int i = 0; i < 60; ++i) {
    const std::vector<GOGenericObject*> parts = listParts();
    edit(geometry, geometry.findByName(parts[any(parts.size())]->getName()).front());
    const auto nodes = attributes.getRootNodes();
    edit(attributes, nodes[any(nodes.size())]);
  }
  HeadlessHost again(zynscript::readXML(zynscript::writeXML(writeProject({}, host.project))));
  for (GOGenericObject* const part : listParts()) {
    auto* const copy = dynamic_cast<GOGenericObject*>(again.project.objects.find(part->getSerial()));
    ASSERT_TRUE(copy) << part->getName();
    EXPECT_EQ(describe(*copy), describe(*part));
  }
}

// All numbers of every attribute, and those of every part that say nothing of its shape.
TEST_F(PartsFollow, AndLeaveTheirPiecesInAFinishedGridWhereOnlyValuesAreNew) {
  makeOfEachType();
  const auto packages = [this] {
    std::vector<GONetwork*> all;
    for (GOGenericObject* const part : listParts()) {
      if (auto* const package = dynamic_cast<GONetwork*>(part)) all.push_back(package);
    }
    return all;
  };
  for (GONetwork* const package : packages()) {  // a local grid ends in it
    ZYNDoubleBox box = package->getGlobalBox();
    box.hi[0] = box.centre().x;
    auto region = std::make_unique<PRJRegionCuboid>(EntityRecord(), box.lowerCorner(), box.size());
    region->state.localizedGrid = 1;
    root.addChild(std::move(region));
  }
  const auto grid = calculateGrid(host.project);
  const auto known = [&grid] {
    std::vector<PRJTransfObj*> all;
    for (const PRJGrid& each : grids(*grid)) std::ranges::copy(each.getObjects(), std::back_inserter(all));
    return all;
  };
  const auto listPieces = [&] {
    std::vector<PRJTransfObj*> pieces;
    for (GOGenericObject* const part : listParts()) part->appendDescendants(pieces);
    for (GONetwork* const package : packages()) package->getGridObject()->appendDescendants(pieces);
    return pieces;
  };
  for (PRJTransfObj* const piece : listPieces()) grid->addObject(*piece);
  const std::vector<PRJTransfObj*> before = known();
  ASSERT_GT(before.size(), 40u);

  const auto isOfNoShape = [](std::string_view name) {
    constexpr const char* values[] = {"ower", "esistance", "emperature", "onductivity", "ercentage"};
    return std::ranges::any_of(values, [&](const char* value) { return name.find(value) != std::string_view::npos; });
  };
  const auto editNumbers = [&](auto& manager, zyncoreinterface::GuiInterface* node, bool isAttribute) {
    zyncoreinterface::SelectionDependantState state;
    manager.getSelectionDependantState({node}, state);
    std::vector<zyndata::Property*> settings;
    state.getDataSet()->getProperties(settings);
    for (zyndata::Property* const setting : settings) {
      const bool isMeant = setting->valid && (isAttribute || isOfNoShape(setting->key.name));
      if (isMeant && dynamic_cast<zyndata::Value<double>*>(setting)) changeValue(*setting);
    }
    zyncoreinterface::KeptData replaced;
    manager.setData({node}, *state.getDataSet(), replaced);
  };
  for (auto* const node : attributes.getRootNodes()) editNumbers(attributes, node, true);
  for (PRJTransfObj* const object : listObjects()) {
    const auto nodes = geometry.findByName(object->getName());
    if (!nodes.empty()) editNumbers(geometry, nodes.front(), false);
  }
  listPieces();
  EXPECT_EQ(known(), before);
}

}  // namespace
