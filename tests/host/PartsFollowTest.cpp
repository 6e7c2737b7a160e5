// Whatever a part was built from can change behind its back. Whoever looks at it next finds what a new build would
// give.
#include <gtest/gtest.h>

#include <regex>
#include <sstream>

#include "AnyEdits.h"
#include "attributes/PRJMaterialP.h"
#include "geometry/PRJRegionCuboid.h"
#include "grid/PRJGrid.h"
#include "host/stored/ProjectText.h"
#include "project/operations/ProjectGrid.h"
#include "smartparts/electronics/GONetwork.h"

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

struct PartsFollow : AnyEdits {};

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
