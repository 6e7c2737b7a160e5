/*
 * Carries out the commands that edit the geometry of a project: new values, modifying items,
 * attached attributes and the inflation of grid constraints. Former values go into the caller's
 * list of replaced data. Attributes that come into being during an edit are entered there as a
 * step of their own, which takeBack moves out of the project or back into it. What watches an edit
 * has to be set up before it: Newcomers to see what is made, CellsOfDomain to know the former
 * extent, and the length of the list to know where the edit began.
 */
#include "HostGeometryManager.h"

#include <algorithm>
#include <map>

#include "HostResolver.h"
#include "HostSettings.h"
#include "attributes/PRJFluidP.h"
#include "attributes/PRJGridConstraintP.h"
#include "base/NearlyEqual.h"
#include "commands/NodeNotes.h"
#include "data/ChosenUnits.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "data/Lengths.h"
#include "datasets/LocationDataSet.h"
#include "datasets/SystemGridSteps.h"
#include "files/ProductConfig.h"
#include "geometry/PRJOverAll.h"
#include "project/AttributeNames.h"
#include "project/operations/GeometryTypes.h"
#include "smartparts/GOGenericObject.h"
#include "zynscript/Command.h"

using zyndata::LocationDataSet;
using zynguinodes::GuiNodeId;
using zynscript::note;

namespace {

// The largest cells of the grid are kept as a part of the domain, so they change with it.
class CellsOfDomain {
 public:
  explicit CellsOfDomain(Project& project) : project_(project), before_(domainExtentOf(project)) {}

  // The sizes are percentages of the domain. At 5 percent, a domain that grows from 0.2 to 0.4
  // along x takes the largest cell from 0.01 to 0.02, and the new size is told.
  void tellChange() const {
    const Vector3D now = domainExtentOf(project_);
    std::vector<std::string> sizes;
    for (int i = 0; i < 3; ++i) {
      const GridSmoothRecord::Direction& cells = project_.thermalGridSmooth.getRecordData().directions[i];
      // The limit must be in use and smaller than the default one.
      const bool isChosen = cells.minNoMaxSize != 0 && cells.maximumSize < GridSmoothRecord::Direction().maximumSize;
      // A size that equals a step of one of the presets is taken as coming from the preset, and
      // gets no note.
      const bool isOfPreset = std::ranges::any_of(zyndata::gridPresets, [&](const zyndata::GridPreset& preset) {
        return nearlyEqual(zyndata::maximumSizeSteps[preset.maximumSize], cells.maximumSize);
      });
      if (!isChosen || isOfPreset || nearlyEqual(now[i], before_[i])) continue;
      sizes.push_back(shownLength(cells.maximumSize * now[i] / 100, project_) + ' ' + lengthUnitOf(project_) +
                      " along " + "xyz"[i]);
    }
    if (!sizes.empty()) note("the largest cells of the grid change with the domain, to " + listNames(sizes));
  }

 private:
  Project& project_;
  // Read at construction, so the object must exist before the edit begins.
  const Vector3D before_;
};

}  // namespace

HostGeometryManager::HostGeometryManager(Project& project, HostNodes& nodes)
    : TreeWatcher(project.objects), project_(project), root_(*project.geometricModel.getRootAssembly()), nodes_(nodes) {
  // The selection begins with the root assembly, so it is not empty in a new manager.
  selection_ = {nodes_.nodeOf(root_)};
}

HostGeometryManager::~HostGeometryManager() = default;

HostGeometryManager::Nodes HostGeometryManager::getRootNodes() {
  return {nodes_.nodeOf(root_), nodes_.nodeOf(*project_.getThermalDomain())};
}

void HostGeometryManager::leave(PRJTransfObj& object) {
  // A leaving assembly takes its content along, so selected descendants have to go from the
  // selection too.
  const auto isLeaving = [&](Node* node) { return objectOf(*node).isSelfOrDescendantOf(object); };
  if (std::erase_if(selection_, isLeaving) > 0) isStateCurrent_ = false;
}

// Values

uint32_t HostGeometryManager::getTypeCode(const Node& node) const {
  // The cast serves objectOf, which takes a node that is not const. The type is just read.
  return objectOf(const_cast<Node&>(node)).getTypeCode();
}

bool HostGeometryManager::canChange(const Node* node) {
  // A node that is no geometry is treated like a missing one. The two notes exclude each other, so
  // a refusal has one reason.
  auto* const geometry = node ? const_cast<Node*>(node)->asGeometry() : nullptr;
  if (!geometry) note("the geometry is not there any more");
  if (geometry && geometry->isReadOnly()) note('"' + geometry->getNodeName() + "\" cannot be changed");
  return geometry && !geometry->isReadOnly();
}

// The own set has the settings of the type. The other one is the location set, which the methods
// for attachments below work with too.
std::unique_ptr<zyndata::DataSet> HostGeometryManager::makeDataSet(const Node& node, bool isOwn) {
  if (isOwn) return geometryTypeOf(getTypeCode(node))->makeDataSet(&nodes_.getResolver());
  return std::make_unique<LocationDataSet>(&nodes_.getResolver());
}

void HostGeometryManager::fillDataSet(Node& node, DataSet& set) {
  objectOf(node).fillDataSet(set);
  // Has to follow the filling.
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
  // The finder refers to the object and must not outlive it. The object is passed along so that
  // the search knows for whom it is made.
  return [this, &object = objectOf(node)](const ZYNSerial& serial) {
    return nodes_.getResolver().findEntity(serial, &object);
  };
}

// The solver's variables depend on the fluids in the model, and that of a flat region does not count.
void HostGeometryManager::changed(Node& node, const std::string&, const Record& record) {
  PRJTransfObj& object = objectOf(node);
  project_.state.changed(object, record);
  // For a region with a fluid any change counts, since a new size can make it flat or give it a
  // body. For other objects just a change of the attached fluid matters.
  const bool isFluidRegion =
      object.getTypeCode() == TypeCode::regionCuboid && object.getAttribute(AttributeType::fluid);
  if (isFluidRegion || record.isAttached(AttributeType::fluid)) project_.refreshSolvedVariables();
}

// There are two kinds of steps. One with companions moves attributes in or out and carries no
// values. The other gives the node its former values back, and may in turn make attributes that
// need a step.
void HostGeometryManager::takeBack(Node& node, DataSet& kept, KeptData& replaced) {
  auto& step = dynamic_cast<Step&>(kept);
  const std::size_t first = replaced.size();
  if (!step.along.all.empty()) {
    // The same step serves undo and redo: what is out comes back, and what is in goes out. It is
    // then handed over to the new list, so that the next call turns it round again.
    step.along.areOut() ? step.along.bringBack(project_) : step.along.takeOut(project_);
    return keepAlong(std::move(step.along), replaced, first);
  }
  NodeValues::takeBack(node, kept, replaced);
  // Attributes need care just when the step has changed which ones are attached.
  if (step.record.getChangedAttributes().empty()) return;
  PropertyCopies copies;
  Companions along;
  changes_.leaveAttributes(objectOf(node), copies, along);  // where others have moved it since
  keepAlong(std::move(along), replaced, first);
}

void HostGeometryManager::beginWithChosenUnits(const Newcomers& made) {
  HostResolver& attributes = nodes_.getResolver();
  for (const unsigned number : made.numbers) {
    // Newcomers may include things that are no attributes. Those are not found here and are passed
    // over.
    if (PRJProperty* const attribute = attributes.findByNumber(number)) attributes.beginWithChosenUnits(*attribute);
  }
}

// The value of first is the length of the list before the edit. If it was 2 and the edit added
// entries 2 and 3, the companions become entry 2 and the values move to 3 and 4.
void HostGeometryManager::keepAlong(Companions along, KeptData& replaced, std::size_t first) {
  if (along.all.empty()) return;
  auto step = std::make_unique<Step>();
  step->along = std::move(along);
  // So that undo comes to it after what uses them.
  const auto place = replaced.begin() + static_cast<std::ptrdiff_t>(first);
  // The step belongs to no single node, so it goes under the root, which is there in any case. For
  // such a step takeBack does not look at the node.
  replaced.insert(place, {nodes_.nodeOf(root_)->getId(), std::move(step)});
}

EditResult HostGeometryManager::edit(const Nodes& nodes, DataSet& next, KeptData& replaced) {
  Newcomers made(project_);  // the typical materials of parts
  const CellsOfDomain cells(project_);
  const std::size_t first = replaced.size();
  const EditResult result = NodeValues::edit(nodes, next, replaced);
  cells.tellChange();
  beginWithChosenUnits(made);
  Companions along(made.numbers);
  // An unchanged list means that the edit left nothing to undo, so what it made on the way is
  // taken out again. Otherwise it is kept for undo.
  replaced.size() == first ? along.takeOut(project_) : keepAlong(std::move(along), replaced, first);
  return result;
}

// On return the list holds just the nodes that were really changed. The result is true as soon as
// one node could be changed, even if the item then left it as it was.
bool HostGeometryManager::modifyNodes(Nodes& nodes, zyninterface::ModifyItem& item, KeptData& replaced) {
  bool canAny = false;
  const CellsOfDomain cells(project_);
  zyncmd::NodeNotes notes;
  // The loop runs over the former list, which the exchange has taken out, so nodes can be filled
  // anew meanwhile.
  for (auto* node : std::exchange(nodes, {})) {
    auto* const geometry = node ? node->asGeometry() : nullptr;
    const bool canBeMade = geometry && notes.of(node->getNodeName(), [&] {
      const bool can = item.canModify(*geometry);
      if (!can) note("cannot be changed so");
      return can;
    });
    if (!canBeMade) continue;
    canAny = true;
    bool isMarked = false;
    change(
        *node, replaced,
        [&](Record& record) {
          item.modify(*geometry, record);
          // Read by the second function below, which tells whether the node has changed, and by
          // the line after the call.
          isMarked = record.hasAny();
        },
        [&] { return isMarked; });
    if (isMarked) nodes.push_back(node);
  }
  // When no node could be changed, one note replaces the separate ones.
  canAny ? notes.passOn() : note("none of the geometry can be changed so");
  cells.tellChange();
  return canAny;
}

// A missing attribute or a node that cannot be changed ends it here. The fluid of the thermal
// domain has a way of its own, and the rest goes through the ordinary edit of a location set.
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
          // The project sets the fluid past the data set, so nothing else enters it in the record.
          // Without this line takeBack would not see that an attribute has changed.
          record.addChangedAttribute(AttributeType::fluid);
        },
        [] { return true; });
    return true;
  }
  const std::unique_ptr<DataSet> set = node.asGeometry()->getGeometryDataSet(false);
  auto& attachments = dynamic_cast<LocationDataSet&>(*set).getAttachmentDataSet();
  const zyndata::Property* const offered = attachments.settingFor(id.type);
  // A setting may exist for the type and still not be valid for this object. The note tells apart
  // an object that does not take the attribute and a product that has none of the kind.
  if (!offered || !offered->valid) {
    const bool hasProduct = productConfig().isAttributeTypeAvailable(static_cast<int>(id.type));
    note(quoted(object) + " takes no " + std::string(zyncoreinterface::getGuiAttributeInterfaceTypeName(id.type)) +
         " attribute" + (hasProduct ? "" : ": this product has none"));
    return false;
  }
  // The set holds the present values, and just this attachment differs when it is applied.
  attachments.setAttachment(nodes_.getResolver().getAttribute(id.type, id.number));
  return setData({&node}, *set, replaced);
}

// Grid constraints: each node gets copies of those that it has, with the inflation on or off. What shared a constraint
// shares its copy. One that is so already stays, with the sizes that users gave it.

static bool isInflated(const PRJGridConstraintP& constraint) {
  const ZYNDoubleBox box{0, 1, 0, 1, 0, 1};  // any with a body
  // Inflation on one side is enough.
  return constraint.hasInflation(Side::low, 1, box) || constraint.hasInflation(Side::high, 1, box);
}

bool HostGeometryManager::inflateGrid(Nodes& nodes, zyndata::InflateDataSet&, KeptData& replaced) {
  return changeInflation(nodes, replaced, true);
}

bool HostGeometryManager::deflateGrid(Nodes& nodes, zyndata::InflateDataSet&, KeptData& replaced) {
  return changeInflation(nodes, replaced, false);
}

// Works in two passes: nodes that take no grid constraint are first removed from the list with a
// note, and the rest then get their copies axis by axis. If no node remains, the result is still
// true.
bool HostGeometryManager::changeInflation(Nodes& nodes, KeptData& replaced, bool inflates) {
  Newcomers made(project_);
  const std::size_t first = replaced.size();
  zyncmd::NodeNotes notes;
  std::erase_if(nodes, [&](auto* node) {
    return notes.of(node->getNodeName(), [&] {
      const bool isOffered = objectOf(*node).offersAttribute(AttributeType::gridConstraint);
      if (!isOffered) note("takes no grid constraint");
      return !isOffered;
    });
  });
  notes.passOn();
  std::map<const Interface::IProperty*, PRJGridConstraintP*> copies;
  const auto copyOf = [&](const Interface::IProperty* present) -> PRJGridConstraintP* {
    const auto* const original = dynamic_cast<const PRJGridConstraintP*>(present);
    // A missing constraint counts as not inflated. Deflating then has nothing to do, while
    // inflating goes on and makes a new constraint.
    if ((original && isInflated(*original)) == inflates) return nullptr;
    // The key is the present constraint, so what shared it finds the copy made before. Null is a
    // key as well: all axes without a constraint share one new one. The reference stays good
    // because a map does not move its entries.
    PRJGridConstraintP*& copy = copies[present];
    if (copy) return copy;
    GridConstraintAttributeRecord record;
    // Hides the outer variable of the same name, which goes on watching what enters the project.
    auto made = original ? original->copy()
                         : std::make_unique<PRJGridConstraintP>(
                               initGridConstraintRecord(record, "Grid Constraint", &project_.getUnitSettings()));
    inflates ? made->setDefaultInflation() : made->clearInflation();
    copy = addNew(project_.attributeLibrary, std::move(made));
    // Reached once for each replaced constraint, since later requests return the stored copy
    // above. A new one has replaced nothing.
    if (original) {
      const std::string former = '"' + std::string(original->getName()) + '"';
      note('"' + std::string(copy->getName()) + "\" has taken the place of " + former + ": changes of " + former +
           " do not reach it");
    }
    return copy;
  };
  for (auto* node : nodes) {
    const std::unique_ptr<DataSet> set = node->asGeometry()->getGeometryDataSet(false);
    auto& constraints = dynamic_cast<LocationDataSet&>(*set).getAttachmentDataSet().gridConstraint;
    for (int axis = 1; axis <= 3; ++axis) {
      // The object counts its axes from 1 and the data set its members from 0, so axis 3 is member
      // 2. An axis without a copy keeps what it has.
      const auto* const present = objectOf(*node).getGridConstraintAttribute(axis, currentProductMode().analysis);
      if (auto* const copy = copyOf(present)) constraints.setMemberAttachment(axis - 1, copy);
    }
    const std::unique_ptr<DataSet> old = makeDataSet(*node, true);
    change(
        *node, replaced, [&](Record& record) { applyDataSet(*node, *set, *old, record); }, [] { return true; });
  }
  // All new constraints form one step ahead of those of the nodes. Undo thus reaches them after
  // the nodes have their former constraints back.
  keepAlong(Companions(made.numbers), replaced, first);
  return true;
}
