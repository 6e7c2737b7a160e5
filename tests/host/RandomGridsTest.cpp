// Random models with all kinds of parts, and what holds for every grid of them.
#include <gmock/gmock.h>

#include <cmath>
#include <random>
#include <sstream>

#include "attributes/PRJGridConstraintP.h"
#include "attributes/PRJThermalP.h"
#include "geometry/PRJOverAll.h"
#include "grid/BoxOverlap.h"
#include "grid/PRJGrid.h"
#include "host/HeadlessHost.h"
#include "host/print/GridText.h"
#include "host/stored/ProjectText.h"
#include "project/operations/GeometryTypes.h"
#include "project/operations/ObjectPlacement.h"
#include "project/operations/ProjectGrid.h"
#include "support/ModelMessages.h"
#include "support/SettingsEdits.h"
#include "zyncoreinterface/InterfaceTypes.h"

namespace {

class RandomModel {
  std::mt19937 random_;

 public:
  explicit RandomModel(unsigned seed) : random_(seed) {
    PRJOverAll& room = *host.project.geometricModel.getDomain();
    room.setRelativeSize({size, size, size}, 0);
    domain = room.getGlobalBox();
    for (std::size_t count = 1 + any(30); count > 0; --count) addObject();
    host.project.setGriddingVersion(std::array{5u, 6u, 6u, 888u}[any(4)]);
    GridSmoothRecord settings = host.project.thermalGridSmooth.getRecordData();
    settings.automaticGridding = any(3) == 0;
    if (host.project.griddingVersion() < 6) {
      smallestCell *= 2;  // these move some faces twice
    } else if (any(4) == 0) {
      smallestCell = size / 100;
      for (auto& direction : settings.directions) direction.minimumSize = static_cast<float>(0.9 * smallestCell);
    }
    host.project.thermalGridSmooth.setRecord(settings);
    makeTransient();
  }

  HeadlessHost host;
  PRJAssembly& root = *host.project.geometricModel.getRootAssembly();
  double size = any(4) == 0 ? 40 : 4;  // of the room
  double smallestCell = 1e-5;          // faces that are closer may share a line
  ZYNDoubleBox domain;

  std::size_t any(std::size_t count) { return random_() % count; }
  double between(double low, double high) { return std::uniform_real_distribution(low, high)(random_); }

 private:
  // Mostly on a coarse lattice, so that faces meet, or almost meet.
  double anyPlace() {
    const double place = static_cast<double>(any(17)) / 16 * size;
    return any(4) == 0 ? between(0, size) : any(8) == 0 ? place + between(-3e-5, 3e-5) : place;
  }

  void addObject() {
    auto& manager = host.getGuiGeometryNodeInterfaceManager();
    std::vector<PRJTransfObj*> parents{&root};
    root.appendDescendants(parents);
    std::erase_if(parents, [&](auto* parent) { return parent != &root && !isOfUser(*parent); });
    constexpr std::array often{TypeCode::solidCuboid, TypeCode::regionCuboid, TypeCode::fan, TypeCode::smartAssembly};
    const GeometryType& type =
        any(2) == 0 ? *geometryTypeOf(often[any(often.size())]) : geometryTypes()[any(geometryTypes().size())];
    if (type.interfaceType == zyncoreinterface::noInterfaceType || type.makeFromFile) return;
    std::erase_if(parents, [&](auto* parent) { return !parent->canContainType(type.typeCode); });
    if (parents.empty()) return;
    PRJTransfObj& parent = *parents[any(parents.size())];
    zyninterface::ConstructionRecords made;
    for (auto* const node : manager.findByName(parent.getName())) {
      if (&objectOf(*node) == &parent) manager.createNodes(type.interfaceType, {node}, made, "");
    }
    if (made.empty()) return;
    PRJTransfObj& object = objectOf(*manager.getGuiNodeInterface(made.front()->id));
    ObjectPlacement placement(host.project);
    Vector3D extent{anyPlace() / 2, anyPlace() / 2, anyPlace() / 2};
    if (any(8) == 0) extent[any(3)] = 0;
    if (any(4) != 0) placement.resizeObject(object, extent);
    if (any(4) == 0) {
      const RotationRecord turn{{}, static_cast<uint32_t>(1 + any(3)), any(3) == 0 ? 30. : 90. * (1 + any(3))};
      placement.rotateObject(object.getSerial(), turn, false);
    }
    placement.moveObject(object, {anyPlace(), anyPlace(), anyPlace()}, ObjectPlacement::Point::corner);
    if (any(8) == 0) object.setCollapse(static_cast<int>(1 + any(3)), static_cast<int>(1 + any(3)));
    object.state.localizedGrid = any(4) == 0;
    if (any(5) == 0) constrain(object);
    if (any(3) == 0) heat(object);
    while (any(2) == 0) edit(manager, *manager.getGuiNodeInterface(made.front()->id));
  }

  // Another value of some setting, as in a window.
  void edit(HostGeometryManager& manager, zyncoreinterface::GuiInterface& node) {
    zyncoreinterface::SelectionDependantState state;
    manager.getSelectionDependantState({&node}, state);
    std::vector<zyndata::Property*> settings;
    state.getDataSet()->getProperties(settings);
    zyndata::Property& setting = *settings[any(settings.size())];
    zyncoreinterface::KeptData replaced;
    if (setting.valid && changeValue(setting)) manager.setData({&node}, *state.getDataSet(), replaced);
  }
  bool isOfUser(const PRJTransfObj& object) { return host.project.objects.find(object.getSerial()) == &object; }

  void constrain(PRJTransfObj& object) {
    GridConstraintAttributeRecord record;
    record.minimumNumber = static_cast<uint32_t>(1 + any(6));
    for (GridInflationRecord* side : {&record.lowSide, &record.highSide}) {
      side->inflationMode = 1;
      side->size = any(2) == 0 ? 0 : 1.f / 8;
      side->minimumNumber = 1;
    }
    auto& constraint = *host.project.attributeLibrary.add(std::make_unique<PRJGridConstraintP>(record));
    for (int axis = 1; axis <= 3; ++axis) {
      if (any(4) != 0) object.attachGridConstraint(constraint, axis);
    }
  }

  void heat(PRJTransfObj& object) {
    if (!object.canAttachAttribute(AttributeType::thermal, 0)) return;
    TransientAttributeRecord record;
    record.profile = 1;
    AttributeLibrary& library = host.project.attributeLibrary;
    PRJTransientP& pulse = *library.add(std::make_unique<PRJTransientP>(record));
    const float start = static_cast<float>(any(50)), end = start + static_cast<float>(1 + any(40));
    pulse.addTimePoint(start, 0);
    pulse.addTimePoint(end, 1);
    object.attachAttribute(*library.add(std::make_unique<PRJThermalP>(ThermalAttributeRecord(), &pulse)));
  }

  void makeTransient() {
    ModelDataRecord setup;
    host.project.modelData.getRecord(setup);
    setup.transient = 1;
    host.project.modelData.setRecord(setup);
    TransientControlRecord timing;
    timing.totalEndTime = timing.periodDuration = 200;
    host.project.transientControl.setRecord(timing);
  }
};

// Some point of the cross-section of a box, with the coordinate of one face. Nothing where the face lies outside.
std::optional<Vector3D> anyPointOf(RandomModel& model, const ZYNDoubleBox& box, int axis, double face) {
  Vector3D point;
  for (int i = 0; i < 3; ++i) {
    const double low = std::max(i == axis ? face : box.lo[i], model.domain.lo[i]);
    const double high = std::min(i == axis ? face : box.hi[i], model.domain.hi[i]);
    if (low > high) return std::nullopt;
    point[i] = model.between(low, high);
  }
  return point;
}

bool hasLineAt(const PRJGrid& grid, int axis, double position, double tolerance) {
  const PRJGridList& lines = *grid.getGridList(indexToAxis(axis));
  for (int i = 0; i < lines.getNumPoints(); ++i) {
    if (std::abs(lines.getPosition(i) - position) <= tolerance) return true;
  }
  return false;
}

// Whether an innermost grid at a point has a line there; on the border of a grid it is that one or the one around it.
bool hasLineAt(const PRJGrid& grid, int axis, const Vector3D& point, double tolerance) {
  bool isInner = true;
  for (const auto& subgrid : grid.getSubgrids()) {
    const ZYNDoubleBox box = subgrid->getBox();
    double inside = 1;
    for (int i = 0; i < 3; ++i) inside = std::min({inside, point[i] - box.lo[i], box.hi[i] - point[i]});
    if (inside < -tolerance) continue;
    if (hasLineAt(*subgrid, axis, point, tolerance)) return true;
    isInner &= inside < tolerance;
  }
  return isInner && hasLineAt(grid, axis, point[axis], tolerance);
}

// Parts have the faces of their pieces. What users have given a local grid has the ends of that.
bool hasFaces(const Project& project, const PRJTransfObj& object) {
  switch (object.getTypeCode()) {
    case TypeCode::solidCuboid:
    case TypeCode::solidPrism:
    case TypeCode::solidTet:
    case TypeCode::solidInvertedTet:
    case TypeCode::resistanceCuboid:
    case TypeCode::sourceCuboid:
    case TypeCode::networkCuboid:
    case TypeCode::cutOut:
    case TypeCode::slopingPlate:
    case TypeCode::supplyRectangle:
    case TypeCode::extractRectangle:
    case TypeCode::fanPrimRectangle:
    case TypeCode::fixedFlowPrimRectangle:
      return true;
    case TypeCode::monitorPoint:
    case TypeCode::monitorArray:
    case TypeCode::wire:  // these measure, and take no room
    case TypeCode::netLayer:
    case TypeCode::netVias:  // the net counts as a whole
    case TypeCode::hole:
    case TypeCode::board:  // up to version 5 the grid takes it by its pieces, whatever is set
      return false;
    default:
      return object.state.localizedGrid != 0 && project.objects.find(object.getSerial()) == &object;
  }
}

// What the grid of a model lacks.
class Faults {
 public:
  explicit Faults(RandomModel& model) : model_(model) {
    const std::string before = stored();
    const std::vector<PRJTransfObj*> localized = listLocalized();
    const ModelMessages messages;
    const auto grid = calculateGrid(project_);
    checkProject(before, localized, messages);
    BoxCache boxes;
    model.root.resetInflationBox(boxes);  // the run has moved the faces onto lines
    checkFaces(*grid, model.root);
    checkFans(*grid);
    checkTimes(*buildTimeGridList(project_));
    if (textOf(*calculateGrid(project_)) != textOf(*grid)) add("the next run gives another grid");
  }
  std::vector<std::string> all;

 private:
  void add(const std::string& fault) { all.push_back(fault); }
  std::string stored() { return zynscript::writeXML(writeProject({}, project_)); }
  std::string textOf(const PRJGrid& grid) const {
    std::ostringstream text;
    printGrids(text, grid, project_);
    return text.str();
  }
  // What users have made and not ignored.
  std::vector<PRJTransfObj*> takingPart() {
    std::vector<PRJTransfObj*> objects = withContent(model_.root);
    std::erase_if(objects, [](const PRJTransfObj* object) {
      while (object && isAvailableInProduct(object->getAvailabilityMask())) object = object->getParent();
      return object != nullptr;
    });
    return objects;
  }
  std::vector<PRJTransfObj*> listLocalized() {
    std::vector<PRJTransfObj*> objects = withContent(model_.root);
    std::erase_if(objects, [](const PRJTransfObj* object) { return object->state.localizedGrid == 0; });
    return objects;
  }

  // A run switches off the local grids of which it tells, and changes nothing else.
  void checkProject(const std::string& before, std::vector<PRJTransfObj*> localized, const ModelMessages& messages) {
    std::erase_if(localized, [](const PRJTransfObj* object) { return object->state.localizedGrid != 0; });
    for (PRJTransfObj* const object : localized) {
      const std::string start = "Object <" + object->getPathName() + "> produced a collapsed";
      if (std::ranges::none_of(messages.all, [&](const ModelMessage& message) {
            return message.number == 16 && message.text->starts_with(start);
          })) {
        add(object->getPathName() + " has lost its local grid without a word");
      }
      object->state.localizedGrid = 1;
    }
    if (stored() != before) add("the run changes the project");
    for (PRJTransfObj* const object : localized) object->state.localizedGrid = 0;
  }
  void checkTimes(const PRJGridList& steps) {
    for (PRJTransfObj* const object : takingPart()) {
      const auto* const heat = object->getAttributeAs<PRJThermalP>(AttributeType::thermal);
      const PRJTransientP* const pulse = heat && object->isEffectivelyActive() ? heat->getTransient() : nullptr;
      if (!pulse) continue;
      for (const float time : {pulse->getStartTime(), pulse->getEndTime()}) {
        if (!steps.hasKeyPointAt(time)) add(object->getPathName() + " has no step at " + std::to_string(time));
      }
    }
  }
  // With the regions beside it for which it asks for cells. Older versions lose some, and none counts where all lies
  // outside, at a wall of the domain.
  ZYNDoubleBox reachOf(PRJTransfObj& object, const ZYNDoubleBox& box) {
    const ZYNDoubleBox reach = object.getInflatedBox();
    ZYNDoubleBox inside;
    const bool isInside = model_.domain.intersectSolid(inside, reach) && inside.isFlat() == reach.isFlat();
    return isInside && project_.griddingVersion() >= 6 ? reach : box;
  }
  void checkFaces(const PRJGrid& grid, PRJTransfObj& object) {
    const auto* const part = dynamic_cast<const GOGenericObject*>(&object);
    if (!isAvailableInProduct(object.getAvailabilityMask()) || (part && !part->isValid())) return;
    const ZYNDoubleBox box = object.computeGlobalBoundingBox(), reach = reachOf(object, box);
    for (int axis = 0; hasFaces(project_, object) && box.valid && axis < 3; ++axis) {
      for (const double face : {box.lo[axis], box.hi[axis], reach.lo[axis], reach.hi[axis]}) {
        const auto point = anyPointOf(model_, box, axis, face);
        if (!point || hasLineAt(grid, axis, *point, model_.smallestCell)) continue;
        std::ostringstream text;
        text << object.getPathName() << " of type " << object.getTypeCode() << " at " << box << " has no line at "
             << "xyz"[axis] << " = " << face << ", seen at " << *point;
        add(text.str());
      }
    }
    if (PRJComposite* const composite = object.asComposite()) {
      for (const auto& child : composite->children()) checkFaces(grid, *child);
    }
  }
  // Not where it ends on the line that a face of the fan shares.
  bool cuts(const ZYNDoubleBox& grid, ZYNDoubleBox fan) const {
    for (int i = 0; i < 3; ++i) {
      const double margin = std::min(model_.smallestCell, (fan.hi[i] - fan.lo[i]) / 2);
      fan.lo[i] += margin;
      fan.hi[i] -= margin;
    }
    const BoxRelation relation = classifyBoxOverlap(grid, fan, GridRules()).relation;
    return relation == BoxRelation::partial || relation == BoxRelation::inside;
  }
  bool hasFace(const ZYNDoubleBox& fan) const {  // one without moves no air
    const Vector3D size = fan.size();
    return (size[0] > model_.smallestCell) + (size[1] > model_.smallestCell) + (size[2] > model_.smallestCell) >= 2;
  }
  // Where users lay local grids across a fan, these cut it.
  void checkFans(const PRJGrid& grid) {
    std::vector<ZYNDoubleBox> fans, own, whole;
    for (PRJTransfObj* const object : takingPart()) {
      ZYNDoubleBox box;
      const ZYNDoubleBox reach = object->getInflatedBox();
      if (!model_.domain.intersectSolid(box, reach)) continue;
      if (box.isFlat() && !reach.isFlat()) continue;  // it stands outside, at a wall of the domain
      const bool hasGrid = object->state.localizedGrid != 0;
      // Version 888 lays grids into that of a fan: one for each piece of another local grid that it covers.
      const bool isShared = hasGrid && project_.griddingVersion() == 888;
      const bool isFan = object->getTypeCode() == TypeCode::fan && hasFace(object->getGlobalBox());
      if (isFan && !isShared) fans.push_back(box);
      if (hasGrid) own.push_back(box);
      if (!object->isDecomposableForGrid()) whole.push_back(box);
    }
    for (const ZYNDoubleBox& fan : fans) {
      // Version 888 makes no room for cells beside a flat fan, and lets go of both where two such objects overlap.
      const bool isLost = fan.isFlat() || std::ranges::any_of(whole, [&](const ZYNDoubleBox& other) {
                            return classifyBoxOverlap(other, fan, GridRules()).relation == BoxRelation::partial;
                          });
      if (isLost && project_.griddingVersion() == 888) continue;
      if (std::ranges::any_of(own, [&](const ZYNDoubleBox& box) { return cuts(box, fan); })) continue;
      for (const PRJGrid& one : grids(grid)) {
        PRJTransfObj* const owner = project_.objects.find(one.getSourceSerial());
        if (owner && !owner->isDecomposableForGrid()) continue;  // of two that no grid may cut, one has to give way
        if (!cuts(one.getBox(), fan)) continue;
        std::ostringstream text;
        text << "Fan " << fan << " is cut by " << one.getName() << ' ' << one.getBox();
        add(text.str());
      }
    }
  }

  RandomModel& model_;
  Project& project_ = model_.host.project;
};

// For a long run, --gtest_repeat goes on with other models, and --gtest_random_seed begins elsewhere.
TEST(RandomGrids, MissNothingOfTheModel) {
  static unsigned seed = static_cast<unsigned>(GTEST_FLAG_GET(random_seed)) * 1'000'000;
  for (const unsigned end = seed + 20; seed < end; ++seed) {
    RandomModel model(seed);
    EXPECT_THAT(Faults(model).all, testing::IsEmpty())
        << "model " << seed << " in version " << model.host.project.griddingVersion();
  }
}

}  // namespace
