#include "HostGeometryManager.h"

#include <algorithm>
#include <map>
#include <unordered_set>

#include "HostResolver.h"
#include "attributes/PRJFluidP.h"
#include "attributes/PRJGridConstraintP.h"
#include "commands/NodeNotes.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/LocationDataSet.h"
#include "files/ProductConfig.h"
#include "geometry/PRJOverAll.h"
#include "project/operations/GeometryTypes.h"
#include "smartparts/GOGenericObject.h"
#include "zynscript/Command.h"

using zyndata::ChangedSettings;
using zyndata::LocationDataSet;
using zynguinodes::GuiNodeId;
using zynscript::note;

namespace {

// What a command keeps of the domain whose fluid it replaced.
struct DomainFluid final : zyndata::DataSet {
  explicit DomainFluid(const ZYNSerial& fluid) : fluid(fluid) {}
  std::unique_ptr<DataSet> clone() const override { return std::make_unique<DomainFluid>(fluid); }
  void fillPropertySheet(zyndata::PropertySheet&) override {}

  ZYNSerial fluid;  // null: there was none
};

// What a command keeps of the attributes that its change made, such as grid constraints and the typical materials of a
// part: they go with it.
struct MadeAttributes final : zyndata::DataSet {
  MadeAttributes(zyncoreinterface::Ids ids, bool isUndone) : ids(std::move(ids)), isUndone(isUndone) {}
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  void fillPropertySheet(zyndata::PropertySheet&) override {}

  zyncoreinterface::Ids ids;
  bool isUndone;
  zyncoreinterface::DataSets removed;  // nothing when something else uses them by now
};

// What was loaded before a change restores nothing when it is applied. What differs now does so, as a change; of the
// place, that is the exact one.
void markDifferences(LocationDataSet& before, const zyndata::DataSet& now) {
  const auto differs = [](const zyndata::Property& was, const zyndata::Property& is) {
    const auto* const number = dynamic_cast<const zyndata::Value<double>*>(&was);
    const auto* const other = dynamic_cast<const zyndata::Value<double>*>(&is);
    if (number && other) return number->value != other->value;  // to the last bit
    const bool canCompare = was.valueEquals(was);
    return canCompare && !was.valueEquals(is);
  };
  const auto& place = dynamic_cast<const LocationDataSet&>(now).exactPlace.value;
  if (!(before.exactPlace.value == place)) before.exactPlace.setStoredValue(before.exactPlace.value);
  for (int axis = 0; axis < 3; ++axis) before.position[axis].resetState();
  std::vector<zyndata::Property*> were, are;
  before.getProperties(were);
  now.getProperties(are);
  for (std::size_t i = 0; i < were.size(); ++i) {
    if (were[i]->hasValue() && differs(*were[i], *are[i])) were[i]->markModified();
  }
  before.holdsPrevious = true;
}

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

void HostGeometryManager::fillDataSet(Node& node, DataSet& set) { objectOf(node).fillDataSet(set); }

void HostGeometryManager::loadFields(Node& node, DataSet& set) { zyndata::fill(objectOf(node), set); }

void HostGeometryManager::applyDataSet(Node& node, DataSet& next, DataSet& previous) {
  PRJTransfObj& object = objectOf(node);
  zyndata::DataChangeRecord record;
  object.applyDataSet(next, previous, record);
  project_.state.changed(object, record);
  if (record.isAttributeChanged(AttributeType::fluid)) project_.refreshSolvedVariables();  // of a region
}

void HostGeometryManager::restore(Node& node, DataSet& kept, KeptData& replaced) {
  if (const auto* const made = dynamic_cast<const MadeAttributes*>(&kept)) {
    auto back = std::make_unique<MadeAttributes>(made->ids, !made->isUndone);
    made->isUndone ? attributes_->createAttributes(made->removed)
                   : attributes_->deleteAttributes(back->ids, &back->removed);
    replaced.push_back({node.getId(), std::move(back)});
    return;
  }
  const auto* const filling = dynamic_cast<const DomainFluid*>(&kept);
  if (!filling) return NodeValues::restore(node, kept, replaced);
  fillDomain(nodes_.getResolver().findAttribute(filling->fluid, AttributeType::fluid), replaced);
}

HostGeometryManager::AttributeCounts HostGeometryManager::countAttributes() const {
  AttributeCounts counts;
  std::ranges::transform(attributeRules, counts.begin(),
                         [&](const AttributeRule& rule) { return project_.attributeLibrary.list(rule.type).size(); });
  return counts;
}

HostGeometryManager::Ids HostGeometryManager::attributesSince(const AttributeCounts& before) const {
  Ids made;
  for (std::size_t i = 0; i < before.size(); ++i) {
    const AttributeList& list = project_.attributeLibrary.list(attributeRules[i].type);
    for (std::size_t place = before[i]; place < list.size(); ++place) {
      made.push_back({attributeRules[i].type, nodes_.getResolver().getAttributeId(*list.at(place))});
    }
  }
  return made;
}

void HostGeometryManager::keepMadeAttributes(const AttributeCounts& before, KeptData& replaced, std::size_t first) {
  const Ids made = attributesSince(before);
  if (!attributes_ || made.empty()) return;
  // So that undo comes to it after what uses them.
  const auto place = replaced.begin() + static_cast<std::ptrdiff_t>(first);
  replaced.insert(place, {nodes_.nodeOf(root_)->getId(), std::make_unique<MadeAttributes>(made, false)});
}

EditResult HostGeometryManager::edit(const Nodes& nodes, DataSet& next, KeptData& replaced) {
  const AttributeCounts before = countAttributes();
  const std::size_t first = replaced.size();
  const EditResult result = NodeValues::edit(nodes, next, replaced);
  keepMadeAttributes(before, replaced, first);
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
    zyndata::DataChangeRecord record;
    std::unique_ptr<DataSet> before = item.modify(*geometry, record);
    auto* const loaded = before && !before->isModified() ? dynamic_cast<LocationDataSet*>(before.get()) : nullptr;
    if (loaded) markDifferences(*loaded, *geometry->getGeometryDataSet(false));
    if (loaded && !loaded->isModified()) continue;  // it is as it was
    if (record.has(zyndata::Change::name) || record.has(zyndata::Change::geometry)) {
      project_.state.changed(objectOf(*node), record);
    }
    if (before) replaced.push_back({node->getId(), ChangedSettings::of(std::move(before))});
  }
  isStateCurrent_ = false;
  anyTaken ? notes.passOn() : note("none of the geometry can be changed so");
  return anyTaken;
}

// Not through the sheet, which does not offer it: the solver's variables depend on the fluid.
void HostGeometryManager::fillDomain(const Interface::IProperty* fluid, KeptData& replaced) {
  const PRJFluidP* const old = project_.getDomainFluid();
  replaced.push_back({nodes_.nodeOf(*project_.getThermalDomain())->getId(),
                      std::make_unique<DomainFluid>(old ? old->getSerial() : ZYNSerial())});
  fluid ? static_cast<void>(project_.setDomainFluid(fluid->entity().getSerial())) : project_.detachDomainFluid();
  isStateCurrent_ = false;
}

bool HostGeometryManager::attachAttribute(zyncoreinterface::GuiInterface& node,
                                          zyninterface::GuiAttributeInterface* attribute, KeptData& replaced) {
  if (!attribute || !canChange(&node)) return false;
  PRJTransfObj& object = objectOf(node);
  const GuiNodeId id = attribute->getId();
  if (&object == project_.getThermalDomain() && id.type == AttributeType::fluid) {
    fillDomain(nodes_.getResolver().getAttribute(id.type, id.number), replaced);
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
  const AttributeCounts before = countAttributes();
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
                         : std::make_unique<PRJGridConstraintP>(initGridConstraintRecord(record, "Grid Constraint"));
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
    apply(*node, *set, replaced);
  }
  keepMadeAttributes(before, replaced, first);
  return true;
}
