#include "HostGeometryManager.h"

#include <algorithm>
#include <map>

#include "HostResolver.h"
#include "attributes/PRJFluidP.h"
#include "attributes/PRJGridConstraintP.h"
#include "commands/NodeNotes.h"
#include "data/ChosenUnits.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/LocationDataSet.h"
#include "files/ProductConfig.h"
#include "geometry/PRJOverAll.h"
#include "project/operations/GeometryTypes.h"
#include "smartparts/GOGenericObject.h"
#include "zynscript/Command.h"

using zyndata::LocationDataSet;
using zynguinodes::GuiNodeId;
using zynscript::note;

namespace {

// What a command keeps of what came along with its edit.
struct MadeAlong final : zyndata::DataSet {
  explicit MadeAlong(Companions companions) : companions(std::move(companions)) {}
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  void fillPropertySheet(zyndata::PropertySheet&) override {}

  Companions companions;
};

}  // namespace

HostGeometryManager::HostGeometryManager(Project& project, HostNodes& nodes,
                                         zyninterface::GuiAttributeInterfaceManager* attributes)
    : TreeWatcher(project.objects),
      project_(project),
      root_(*project.geometricModel.getRootAssembly()),
      nodes_(nodes),
      attributes_(attributes) {
  selection_ = {nodes_.nodeOf(root_)};
}

HostGeometryManager::~HostGeometryManager() = default;

HostGeometryManager::Nodes HostGeometryManager::getRootNodes() {
  return {nodes_.nodeOf(root_), nodes_.nodeOf(*project_.getThermalDomain())};
}

void HostGeometryManager::leave(PRJTransfObj& object) {
  const auto isLeaving = [&](Node* node) { return objectOf(*node).isSelfOrDescendantOf(object); };
  if (std::erase_if(selection_, isLeaving) > 0) isStateCurrent_ = false;
}

// Values

uint32_t HostGeometryManager::getTypeCode(const Node& node) const {
  return objectOf(const_cast<Node&>(node)).getTypeCode();
}

bool HostGeometryManager::canChange(const Node* node) {
  auto* const geometry = node ? const_cast<Node*>(node)->asGeometry() : nullptr;
  if (!geometry) note("the geometry is not there any more");
  if (geometry && geometry->isReadOnly()) note('"' + geometry->getNodeName() + "\" cannot be changed");
  return geometry && !geometry->isReadOnly();
}

std::unique_ptr<zyndata::DataSet> HostGeometryManager::makeDataSet(const Node& node, bool isOwn) {
  if (isOwn) return geometryTypeOf(getTypeCode(node))->makeDataSet(&nodes_.getResolver());
  return std::make_unique<LocationDataSet>(&nodes_.getResolver());
}

void HostGeometryManager::fillDataSet(Node& node, DataSet& set) {
  objectOf(node).fillDataSet(set);
  zyndata::loadUnits(set, project_.getUnitSettings());  // that no field holds, as in board designs
}

void HostGeometryManager::loadFields(Node& node, DataSet& set) { zyndata::fill(objectOf(node), set); }

void HostGeometryManager::applyDataSet(Node& node, DataSet& next, DataSet& previous, Record& record) {
  objectOf(node).applyDataSet(next, previous, record);
}

std::vector<PRJEntity*> HostGeometryManager::thingsOf(Node& node) {
  std::vector<PRJEntity*> things{&objectOf(node)};
  objectOf(node).appendEditedAlong(things);
  return things;
}

FindEntity HostGeometryManager::finderAt(Node& node) {
  return [this, &object = objectOf(node)](const ZYNSerial& serial) {
    return nodes_.getResolver().findEntity(serial, &object);
  };
}

// The solver's variables depend on the fluids in the model, and that of a flat region does not count.
void HostGeometryManager::changed(Node& node, const std::string&, const Record& record) {
  PRJTransfObj& object = objectOf(node);
  project_.state.changed(object, record);
  const bool isFluidRegion =
      object.getTypeCode() == TypeCode::regionCuboid && object.getAttribute(AttributeType::fluid);
  if (isFluidRegion || record.isAttached(AttributeType::fluid)) project_.refreshSolvedVariables();
}

void HostGeometryManager::takeBack(Node& node, DataSet& kept, KeptData& replaced) {
  if (auto* const made = dynamic_cast<MadeAlong*>(&kept)) {
    made->companions.areOut ? bringBack(made->companions) : takeOut(made->companions);
    replaced.push_back({node.getId(), std::make_unique<MadeAlong>(std::move(made->companions))});
    return;
  }
  const std::size_t first = replaced.size();
  NodeValues::takeBack(node, kept, replaced);
  if (dynamic_cast<const Step&>(kept).record.getChangedAttributes().empty()) return;
  PropertyCopies copies;
  keepMadeAttributes(copiesFor(objectOf(node), copies), replaced, first);  // where others have moved it since
}

HostGeometryManager::Ids HostGeometryManager::attributesSince(const AttributeCounts& before) const {
  Ids made;
  if (before == project_.attributeLibrary.count()) return made;
  for (std::size_t i = 0; i < before.size(); ++i) {
    const AttributeList& list = project_.attributeLibrary.list(attributeRules[i].type);
    for (std::size_t place = before[i]; place < list.size(); ++place) {
      made.push_back({attributeRules[i].type, nodes_.getResolver().getAttributeId(*list.at(place))});
    }
  }
  return made;
}

void HostGeometryManager::beginWithChosenUnits(const Ids& made) {
  HostResolver& attributes = nodes_.getResolver();
  for (const GuiNodeId& id : made) attributes.beginWithChosenUnits(*attributes.findByNumber(id.number));
}

void HostGeometryManager::keepMadeAttributes(const Ids& made, KeptData& replaced, std::size_t first) {
  if (!attributes_ || made.empty()) return;
  if (replaced.size() == first) return static_cast<void>(attributes_->deleteAttributes(made, nullptr));
  // So that undo comes to it after what uses them.
  const auto place = replaced.begin() + static_cast<std::ptrdiff_t>(first);
  replaced.insert(place, {nodes_.nodeOf(root_)->getId(), std::make_unique<MadeAlong>(Companions{made})});
}

EditResult HostGeometryManager::edit(const Nodes& nodes, DataSet& next, KeptData& replaced) {
  const AttributeCounts before = project_.attributeLibrary.count();
  const std::size_t first = replaced.size();
  const EditResult result = NodeValues::edit(nodes, next, replaced);
  const Ids made = attributesSince(before);
  beginWithChosenUnits(made);  // the typical materials of parts
  keepMadeAttributes(made, replaced, first);
  return result;
}

bool HostGeometryManager::modifyNodes(const Nodes& nodes, zyninterface::ModifyItem& item, KeptData& replaced) {
  bool anyTaken = false;
  zyncmd::NodeNotes notes;
  for (auto* node : nodes) {
    auto* const geometry = node ? node->asGeometry() : nullptr;
    const bool canBeMade = geometry && notes.of(node->getNodeName(), [&] {
      const bool can = item.canModify(*geometry);
      if (!can) note("cannot be changed so");
      return can;
    });
    if (!canBeMade) continue;
    anyTaken = true;
    bool isMarked = false;
    change(
        *node, replaced,
        [&](Record& record) {
          item.modify(*geometry, record);
          isMarked = record.hasAny();
        },
        [&] { return isMarked; });
  }
  anyTaken ? notes.passOn() : note("none of the geometry can be changed so");
  return anyTaken;
}

bool HostGeometryManager::attachAttribute(zyncoreinterface::GuiInterface& node,
                                          zyninterface::GuiAttributeInterface* attribute, KeptData& replaced) {
  if (!attribute || !canChange(&node)) return false;
  PRJTransfObj& object = objectOf(node);
  const GuiNodeId id = attribute->getId();
  if (&object == project_.getThermalDomain() && id.type == AttributeType::fluid) {  // which its sheet does not offer
    change(
        node, replaced,
        [&](Record& record) {
          project_.setDomainFluid(nodes_.getResolver().getAttribute(id.type, id.number)->entity().getSerial());
          record.addChangedAttribute(AttributeType::fluid);
        },
        [] { return true; });
    return true;
  }
  const std::unique_ptr<DataSet> set = node.asGeometry()->getGeometryDataSet(false);
  auto& attachments = dynamic_cast<LocationDataSet&>(*set).getAttachmentDataSet();
  const zyndata::Property* const offered = attachments.settingFor(id.type);
  if (!offered || !offered->valid) {
    const bool hasProduct = productConfig().isAttributeTypeAvailable(static_cast<int>(id.type));
    note(quoted(object) + " takes no " + std::string(zyncoreinterface::getGuiAttributeInterfaceTypeName(id.type)) +
         " attribute" + (hasProduct ? "" : ": this product has none"));
    return false;
  }
  attachments.setAttachment(nodes_.getResolver().getAttribute(id.type, id.number));
  return setData({&node}, *set, replaced);
}

// Grid constraints: each node gets copies of those that it has, with the inflation on or off. What shared a constraint
// shares its copy.

bool HostGeometryManager::inflateGrid(const Nodes& nodes, zyndata::InflateDataSet&, KeptData& replaced) {
  return changeInflation(nodes, replaced, true);
}

bool HostGeometryManager::deflateGrid(const Nodes& nodes, zyndata::InflateDataSet&, KeptData& replaced) {
  return changeInflation(nodes, replaced, false);
}

bool HostGeometryManager::changeInflation(const Nodes& nodes, KeptData& replaced, bool inflates) {
  const AttributeCounts before = project_.attributeLibrary.count();
  const std::size_t first = replaced.size();
  if (!std::ranges::all_of(nodes, [this](const auto* node) { return canChange(node); })) return false;
  for (auto* node : nodes) {
    if (objectOf(*node).canHaveGridConstraint()) continue;
    note(quoted(objectOf(*node)) + " takes no grid constraint");
    return false;
  }
  std::map<const Interface::IProperty*, PRJGridConstraintP*> copies;
  const auto copyOf = [&](const Interface::IProperty* present) -> PRJGridConstraintP* {
    if (!present && !inflates) return nullptr;
    PRJGridConstraintP*& copy = copies[present];
    if (copy) return copy;
    const auto* const original = dynamic_cast<const PRJGridConstraintP*>(present);
    GridConstraintAttributeRecord record;
    auto made = original ? original->copy()
                         : std::make_unique<PRJGridConstraintP>(
                               initGridConstraintRecord(record, "Grid Constraint", &project_.getUnitSettings()));
    made->setName(nodes_.getResolver().makeFreeName(made->getName()).c_str());  // by which scripts find it
    inflates ? made->setDefaultInflation() : made->clearInflation();
    return copy = project_.attributeLibrary.add(std::move(made));
  };
  for (auto* node : nodes) {
    const std::unique_ptr<DataSet> set = node->asGeometry()->getGeometryDataSet(false);
    auto& constraints = dynamic_cast<LocationDataSet&>(*set).getAttachmentDataSet().gridConstraint;
    for (int axis = 1; axis <= 3; ++axis) {
      const auto* const present = objectOf(*node).getGridConstraintAttribute(axis, currentProductMode().analysis);
      if (auto* const copy = copyOf(present)) constraints.setMemberAttachment(axis - 1, copy);
    }
    const std::unique_ptr<DataSet> old = makeDataSet(*node, true);
    change(
        *node, replaced, [&](Record& record) { applyDataSet(*node, *set, *old, record); }, [] { return true; });
  }
  keepMadeAttributes(attributesSince(before), replaced, first);
  return true;
}
