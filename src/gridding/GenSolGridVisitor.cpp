/*
 * Walks the objects of a model once per pass and prepares them for gridding. Depending on the pass
 * it records objects in the root, gives them localized or inflation spaces, switches off localized
 * grids whose box is flat, or resets their grid state at the end. The overrides for compound
 * objects decide whether an object counts as a whole, goes in by its primitives, or both. The
 * spaces are clipped to the domain and made by the run; the object keeps a pointer to its own.
 */
#include "gridding/GenSolGridVisitor.h"

#include <algorithm>
#include <array>
#include <string>
#include <tuple>

#include "attributes/PRJPCBPrimitiveP.h"
#include "base/ModelMessageSink.h"
#include "gridding/GridRun.h"
#include "gridding/RootLines.h"
#include "gridding/SnapshotTree.h"
#include "gridding/SpaceInsertion.h"
#include "model/GridConstIF.h"

GenSolGridVisitor::GenSolGridVisitor(GridRun& run, Pass pass)
    : run_(run), pass_(pass), modelHasLocalizedGrids_(run.input.root && run.input.root->hasLocalizedGrid()) {}

// Each entry of the list expands to the GRID_VISIT_ macro that its `spaces` argument selects; the
// constraints and what follows are ignored here.
#define GRID_OBJECT(Class, spaces, constraints, ...) GRID_VISIT_##spaces(GenSolGridVisitor, Class)
#include "gridding/GridObjects.def"

void GenSolGridVisitor::record(PRJTransfObj& object) {
  std::vector<PRJTransfObj*>& objects = run_.root->objects;
  // Only an immediate repeat is dropped. The same object is recorded again if another one came in
  // between.
  const bool isNew = objects.empty() || objects.back() != &object;  // a part may come as a whole and by its primitives
  const bool records = pass_ == recording || pass_ == recordingOnly || pass_ == tagging;
  if (records && isNew) objects.push_back(&object);
}

void GenSolGridVisitor::visitPRJTransfObj(PRJTransfObj& object) {
  if (pass_ == slotWidths) return;
  if (pass_ == switchingOff) return switchOffIfFlat(object);
  GridState& grid = object.grid;
  if (pass_ == finishing) {
    // The copy is collected before the bounds and thin flags are overwritten.
    if (run_.snapshots) run_.snapshots->collectCopy("boxes", object);
    grid.bounds.fill({1e30f, 1e30f});
    grid.thinFlags = 0;
    return;
  }
  // Pointers from an earlier pass are cleared first, so an object that gets no space this time
  // does not keep an old one.
  grid.localizedSpace = grid.inflationSpace = nullptr;
  if (pass_ != recordingOnly) {
    if (object.state.localizedGrid != 0) offerLocalizedSpace(object);
    // Read after the offer, which sets `localizationFailed`. An object whose localized space could
    // not be inserted falls back to an inflation space if its constraints need one.
    const bool isLocalized = object.state.localizedGrid != 0 && object.state.localizationFailed == 0;
    if (!isLocalized && needsInflationSpace(object)) addInflationSpace(object);
  }
  record(object);
}

void GenSolGridVisitor::visitPRJComposite(PRJComposite& composite) {
  AxisConstraints constraints{};
  const bool isConstrained = composite.collectGridConstraints(constraints);
  // In a model with localized grids a constraint alone makes the composite count as a whole.
  // Elsewhere it must also need an inflation space; otherwise it is merely recorded.
  if (composite.state.localizedGrid != 0 || (isConstrained && modelHasLocalizedGrids_) ||
      needsInflationSpace(composite)) {
    composite.grid.givesKeyPoints = true;
    visitWhole(composite);
  } else if (isConstrained) {
    composite.grid.givesKeyPoints = false;  // its content has the faces
    record(composite);
  }
}

// A region is a place for attributes and has no faces of its own.
void GenSolGridVisitor::visitPRJRegionCuboid(PRJRegionCuboid& cuboid) {
  AxisConstraints constraints{};
  if (cuboid.state.localizedGrid != 0 || cuboid.collectGridConstraints(constraints)) visitWhole(cuboid);
}

// Its fins also ask for cells. With a constraint or a grid of its own it is recorded as a container.
void GenSolGridVisitor::visitGOHeatSink(GOHeatSink& sink) {
  AxisConstraints constraints{};
  if (sink.isValid() && sink.state.localizedGrid == 0 && !sink.collectGridConstraints(constraints)) {
    sink.grid.givesKeyPoints = true;
    visitWhole(sink);
  }
  sink.walkPrimitives(*this);
}

// A pin of a heat sink counts as a whole, too.
void GenSolGridVisitor::visitGOCylinder(GOCylinder& cylinder) {
  const bool isPin = cylinder.getParent() && cylinder.getParent()->getTypeCode() == TypeCode::heatSink;
  // A realised pin goes both ways, first as a whole and then by its primitives.
  if (isPin || !cylinder.isRealised()) visitWhole(cylinder);
  if (cylinder.isRealised()) cylinder.walkPrimitives(*this);
}

// A place of its own in the grid, for as long as the run lasts.
void GenSolGridVisitor::addRegion(const PRJTransfObj& object, const char* suffix, const ZYNDoubleBox& box) {
  if (!box.valid) return;
  EntityRecord identity;
  identity.setName(object.getName() + std::string(suffix));
  // `record` stores just the address, so the run takes over the new cuboid first.
  record(run_.keep(std::make_unique<PRJRegionCuboid>(identity, box.lowerCorner(), box.size())));
}

// The air between the components is gridded as far as they reach.
void GenSolGridVisitor::visitPRJPCBPrimitiveCuboid(PRJPCBPrimitiveCuboid& plate) {
  visitWhole(plate);
  const PRJPCBPrimitiveP* const heights = plate.getPCBPrimitive();
  if (!heights || pass_ != recording) return;
  const ZYNDoubleBox box = plate.getGlobalBox();
  std::array<Vector3D, 2> corners{box.upperCorner(), box.lowerCorner()};
  bool isHigher = false;
  for (const int side : {0, 1}) {
    const double height = heights->getComponentHeight(side);
    if (!plate.hasComponentSide(side) || nearlyZero(height)) continue;
    const Vector3D out = plate.toGlobalDirection({0, 0, side == 0 ? 1. : -1.});
    // For a level plate from z = 0 to 2 with components 5 high on side 0 and 3 high on side 1, the
    // corners move to 7 and -3, and the region spans both.
    corners[static_cast<std::size_t>(side)] += out * height;
    isHigher = true;
  }
  Vector3D low, high;
  // On a turned plate the outward direction can push the upper corner below the lower one, so the
  // coordinates are put in order axis by axis.
  for (int i = 0; i < 3; ++i) std::tie(low[i], high[i]) = std::minmax({corners[0][i], corners[1][i]});
  if (isHigher) addRegion(plate, ":COMPONENTHEIGHT", ZYNDoubleBox::fromCorners(low, high));
}

// Its components come by themselves.
void GenSolGridVisitor::visitGOPCB(GOPCB& board) {
  AxisConstraints constraints{};
  board.collectGridConstraints(constraints);
  const bool isLocalized = board.state.localizedGrid != 0 && run_.rules.row().sinceVersion6;
  // A constraint along the third axis makes the board count as a whole even when it needs no
  // inflation space. Constraints along the first two do so only through `needsInflationSpace`.
  const bool countsAsWhole = isLocalized || constraints[2] || needsInflationSpace(board);
  board.grid.givesKeyPoints = countsAsWhole;
  if (countsAsWhole) {
    visitWhole(board);
  } else if (pass_ == recording) {
    record(board);
  }
  board.acceptPrimitives(*this);
}

// A thick plate that the product does not build stands in the grid by the boxes around its two faces.
void GenSolGridVisitor::visitGOSlopingPlate(GOSlopingPlate& plate) {
  if (plate.isRealised()) return plate.walkPrimitives(*this);
  if (pass_ != recording) return;
  addRegion(plate, ":BOX1", plate.lowerFaceGlobalBox());
  addRegion(plate, ":BOX2", plate.upperFaceGlobalBox());
}

void GenSolGridVisitor::visitPRJQXNet(PRJQXNet& net) {
  if (pass_ == recording) return visitWhole(net);
  if (pass_ != finishing) return;
  PRJSolidCuboid& block = net.getRepresentativeCuboid();
  // The net takes its bounds and thin flags from this cuboid, so the cuboid is visited first, and
  // the lines are laid once the net has them.
  visitPRJSolidCuboid(block);
  net.grid.bounds = block.grid.bounds;
  net.grid.thinFlags = block.grid.thinFlags;
  layNetLines(run_, net, netTolerances_);
}

// --- Spaces

bool GenSolGridVisitor::needsInflationSpace(PRJTransfObj& object) const {
  AxisConstraints constraints{};
  if (!object.collectGridConstraints(constraints)) return false;
  // While tagging, having any constraint is enough; whether it acts on a side is not asked.
  if (pass_ == tagging) return true;
  const bool presentRules = run_.rules.row().sinceVersion6;
  if (presentRules) constraints = constraintsByDirection(object);
  // The widths are a share of the whole extent, which a plate has, too.
  const ZYNDoubleBox box = presentRules ? object.getGlobalExtent() : object.getCachedGlobalBox(run_.boxes);
  for (int i = 0; i < 3; ++i) {
    for (const Side side : {Side::low, Side::high}) {
      if (constraints[i] && constraints[i]->isConstraining(side, indexToAxis(i), box)) return true;
    }
  }
  return false;
}

// A size like (4, 0, 2) is enough to switch the grid off, while an invalid box leaves the setting
// alone. As the setting is cleared here, another visit returns at once and posts no second
// message.
void GenSolGridVisitor::switchOffIfFlat(PRJTransfObj& object) const {
  if (object.state.localizedGrid == 0) return;
  const ZYNDoubleBox inflated = object.getInflatedBox();
  const Vector3D size = inflated.size();
  if (!inflated.valid || !(nearlyZero(size.x) || nearlyZero(size.y) || nearlyZero(size.z))) return;
  object.state.localizedGrid = 0;
  object.state.localizationFailed = 1;
  const std::string text = "Object <" + object.getPathName() +
                           "> produced a collapsed inflation box  or bounding box and so could not generate a "
                           "localized grid. Its localization setting has been turned off.";
  ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, 16, text.c_str());
}

void GenSolGridVisitor::offerLocalizedSpace(PRJTransfObj& object) {
  object.state.localizationFailed = 0;
  const auto box = clipToDomain(object.getInflatedBox());
  // A box outside the domain is not a failure: the flag stays 0, so the caller still sees a
  // localized object and adds no inflation space.
  if (!box) return;
  GridSpace& space = makeSpace(*box, object, GridSpace::localized, ":GRIDSPACE");
  if (insertSpace(space)) {
    object.grid.localizedSpace = &space;
  } else {
    object.state.localizationFailed = 1;
  }
}

void GenSolGridVisitor::addInflationSpace(PRJTransfObj& object) {
  const ZYNDoubleBox inflated = object.getInflatedBox();
  const auto box = inflated.valid ? clipToDomain(inflated) : std::nullopt;
  if (!box) return;
  GridSpace& space = makeSpace(*box, object, GridSpace::auxiliary, ":INFLATIONBOX");
  run_.inflationSpaces.push_back(&space);
  object.grid.inflationSpace = &space;
}

// Nothing for a box outside the domain, or one that only touches it.
std::optional<ZYNDoubleBox> GenSolGridVisitor::clipToDomain(const ZYNDoubleBox& box) const {
  const ZYNDoubleBox& domain = run_.root->box;
  Vector3D low, high;
  for (int i = 0; i < 3; ++i) {
    // In a two-dimensional run the third axis takes the full depth of the domain, whatever the box
    // has there.
    const bool isLayer = run_.input.twoDimensional && i == 2;
    const double from = isLayer ? domain.lo[i] : box.lo[i], to = isLayer ? domain.hi[i] : box.hi[i];
    low[i] = std::max(domain.lo[i], from);
    high[i] = std::min(domain.hi[i], to);
    if (low[i] < high[i]) continue;
    // With a domain from 0 to 10, a box from 10 to 12 touches it and is refused, as is one from 12
    // to 15. A flat box at 4 stays, because it had no thickness before the clipping either.
    if (!nearlyEqual(low[i], high[i]) || !nearlyEqual(from, to)) return std::nullopt;
    high[i] = low[i];
  }
  return ZYNDoubleBox::fromCorners(low, high, false, 3);
}

GridSpace& GenSolGridVisitor::makeSpace(const ZYNDoubleBox& box, PRJTransfObj& creator, GridSpace::Kind kind,
                                        std::string_view suffix) {
  GridSpace& space = run_.makeSpace(box, &creator, kind);
  space.setName(std::string(creator.getName()).append(suffix).c_str());
  return space;
}
