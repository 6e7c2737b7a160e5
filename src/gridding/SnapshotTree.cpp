/*
 * Builds a tree of assemblies and cuboids that shows the stages of a grid run. Objects enter it
 * through `add`, which settles the name, hands the object to its parent and notes it, so that
 * later calls find assemblies by name. `setRoot` has to come first, since without a root there is
 * no parent and nothing is added. Methods for cut boxes, spaces, grids and records are composed of
 * those for single objects. A level that is off yields null; as a parent, null means no cuboid,
 * but the root for `addAssemblyUnder` and `addBoxObject`.
 */
#include "gridding/SnapshotTree.h"

#include <algorithm>
#include <map>

#include "geometry/PRJSolidCuboid.h"
#include "grid/PRJGrid.h"
#include "gridding/GridRun.h"
#include "gridding/ObjectNesting.h"
#include "model/PRJAssembly.h"

namespace {

// The size of the box becomes the scaling and its lower corner the shift: a box from 1 to 3 along
// an axis has the scale 2 and the shift 1 there.
ObjectRecord recordOf(const ZYNDoubleBox& box, const ObjectState& state = {}) {
  ObjectRecord record;
  record.state = state;
  record.collapseDirection = 1;
  record.transform = Transform3D::makeScaling(box.size()) * Transform3D::makeTranslation(box.lowerCorner());
  return record;
}

// What is as large as its content or its values say has no size in its transform.
ObjectRecord recordOfCopy(PRJTransfObj& object) {
  return dynamic_cast<PRJCuboid*>(&object) ? object.getObjectRecord(true)
                                           : recordOf(object.computeGlobalBoundingBox(), object.state);
}

// The first state that applies decides, so partly covered goes before covered. Neither gives an
// empty text.
const char* stateOf(const CompositeCutBox& pieces) {
  return pieces.hasState(CompositeCutBox::partlyCovered) ? "p"
         : pieces.hasState(CompositeCutBox::allCovered)  ? "c"
                                                         : "";
}

// Where spaces may overlap, a bar and the letters of the state follow the name, and the bar stays
// even without letters. The ending is cut out afterwards, from the middle of the text:
// `A:GRIDSPACE` that is partly covered and was cut becomes `A:GRIDSPACE|pP` and then `A|pP`.
std::string labelOf(const GridSpace& space) {
  std::string label = space.getName();
  if (space.run.rules.mayOverlap) {
    label.append("|").append(stateOf(space.pieces));
    label.append(space.cut == GridSpace::wasCut ? "P" : "").append(space.isFlat() ? "Co" : "");
  }
  constexpr std::string_view ending = ":GRIDSPACE";
  if (const std::size_t place = label.find(ending); place != label.npos) label.erase(place, ending.size());
  return label;
}

// Returns a view of one of its arguments, so what is passed in has to outlive the result.
std::string_view orElse(std::string_view name, std::string_view otherwise) { return name.empty() ? otherwise : name; }

}  // namespace

// --- The names

void SnapshotTree::setRoot(PRJComposite* root) {
  // Names of the tree before are dropped, since they point to its composites, but the counters run
  // on. With null as root, later calls find no parent and add nothing.
  root_ = root;
  assemblies_.clear();
  names_.clear();
  if (root) note(*root);
}

// Enters the name for the composites above the object up to the top, and for a composite also
// under itself. So `names_` tells whether a name is taken anywhere below a composite, not just
// among its children. Of several composites with one name, the first stays the one that is found.
void SnapshotTree::note(PRJTransfObj& object) {
  const std::string name = object.getPathName();
  PRJComposite* const composite = object.asComposite();
  if (composite) assemblies_.try_emplace(name, composite);
  for (const PRJComposite* at = composite ? composite : object.getParent(); at; at = at->getParent()) {
    names_.insert({at, name});
  }
}

// An empty name means the root, an unknown one gives null. Callers that want something else for an
// unknown name use `findOrRoot`, which falls back to the root, or `provide`, which adds the
// assembly.
PRJComposite* SnapshotTree::findParent(std::string_view name) const {
  if (name.empty()) return root_;
  const auto found = assemblies_.find(std::string(name));
  return found == assemblies_.end() ? nullptr : found->second;
}

PRJComposite* SnapshotTree::findOrRoot(std::string_view name) const {
  PRJComposite* const found = findParent(name);
  return found ? found : root_;
}

PRJComposite* SnapshotTree::provide(std::string_view name) {
  PRJComposite* const found = findParent(name);
  return found ? found : addAssembly(name);
}

// --- Single objects

template <class Object>
Object* SnapshotTree::add(ObjectRecord record, PRJComposite* parent, std::string name, Naming naming, Counter counter) {
  // This is what lets callers pass on the null of an assembly that was not made: what should go
  // into it is left out.
  if (!parent) return nullptr;
  int& count = counts_[counter];
  // The count covers what was added with the same counter, whatever its name. A first `cut` at
  // count 0 keeps its name; if two others follow, the next `cut` comes at count 3 and is called
  // `cut_3`. Numbers may therefore have gaps.
  if (naming == numbered && names_.contains({parent, name})) name += '_' + std::to_string(count);
  ++count;
  // A record taken from an object of the model brings the identity of that object along; the copy
  // starts with a fresh one that has just the name.
  record.identity = {};
  record.identity.setName(name);
  Object* const added = parent->adoptChild(std::make_unique<Object>(record), true);
  // Noted after it has its parent, because `note` walks up from there.
  if (added) note(*added);
  return added;
}

PRJSolidCuboid* SnapshotTree::addBoxCuboid(const ZYNDoubleBox& box, PRJComposite* parent, std::string_view name,
                                           int level) {
  if (!isLevelOn(level)) return nullptr;
  return add<PRJSolidCuboid>(recordOf(box), parent, std::string(orElse(name, "bbox")),
                             name.empty() ? asNamed : numbered, boxCuboid);
}

PRJSolidCuboid* SnapshotTree::addLocalizedBoxCuboid(const ZYNDoubleBox& box, PRJComposite* parent,
                                                    std::string_view name, int level) {
  PRJSolidCuboid* const cuboid = addBoxCuboid(box, parent, name, level);
  // Set on the finished cuboid, which is null if the level is off or there is no parent.
  if (cuboid) cuboid->state.localizedGrid = 1;
  return cuboid;
}

PRJSolidCuboid* SnapshotTree::addBoxCuboidByName(const ZYNDoubleBox& box, std::string_view parent,
                                                 std::string_view name, int level) {
  // An unknown parent means the root here, whereas the copies of objects below are left out in
  // that case.
  return addBoxCuboid(box, findOrRoot(parent), name, level);
}

PRJSolidCuboid* SnapshotTree::addLocalizedBoxCuboidByName(const ZYNDoubleBox& box, std::string_view parent,
                                                          std::string_view name, int level) {
  return addLocalizedBoxCuboid(box, findOrRoot(parent), name, level);
}

PRJSolidCuboid* SnapshotTree::addObjectCopy(PRJTransfObj& object, std::string_view parent, std::string_view name,
                                            int level) {
  if (!isLevelOn(level)) return nullptr;
  // Needs a parent that exists already, or an empty name for the root. `collectCopy` provides it
  // first.
  return add<PRJSolidCuboid>(recordOfCopy(object), findParent(parent),
                             name.empty() ? object.getPathName() : std::string(name), numbered, objectCopy);
}

PRJSolidCuboid* SnapshotTree::addInflatedObjectCopy(PRJTransfObj& object, std::string_view parent,
                                                    std::string_view name, int level) {
  if (!isLevelOn(level)) return nullptr;
  // Even a cuboid is shown by its inflated box here, not by its own transform, but it keeps its
  // state.
  return add<PRJSolidCuboid>(recordOf(object.getInflatedBox(), object.state), findParent(parent),
                             name.empty() ? object.getPathName() : std::string(name), numbered, inflatedCopy);
}

std::string SnapshotTree::dumpName(const PRJTransfObj& object, int level) const {
  return isLevelOn(level) ? object.getPathName() : std::string();
}

PRJAssembly* SnapshotTree::addAssembly(std::string_view name, std::string_view parent, Naming naming, int level) {
  if (!isLevelOn(level)) return nullptr;
  // An unknown parent name gives null and no assembly, unlike a null pointer in
  // `addAssemblyUnder`.
  return add<PRJAssembly>({}, findParent(parent), std::string(name), naming, assembly);
}

// Null as parent means the root. Whoever passes on an assembly that may not have been made has to
// check it first, or the content lands at the top of the tree.
PRJAssembly* SnapshotTree::addAssemblyUnder(std::string_view name, PRJComposite* parent, Naming naming, int level) {
  if (!isLevelOn(level)) return nullptr;
  return add<PRJAssembly>({}, parent ? parent : root_, std::string(name), naming, assemblyUnder);
}

// Works like `addAssemblyUnder` but has a counter of its own, so the numbers of the two do not
// affect each other.
PRJAssembly* SnapshotTree::addBoxObject(std::string_view name, PRJComposite* parent, Naming naming, int level) {
  if (!isLevelOn(level)) return nullptr;
  return add<PRJAssembly>({}, parent ? parent : root_, std::string(name), naming, boxObject);
}

// --- Structures

PRJTransfObj* SnapshotTree::addCompositeCutBox(const CompositeCutBox& composite, std::string_view parent,
                                               std::string_view name, int level) {
  return addPieces(composite, parent, name, level, [](const CutBox&) { return true; });
}

// A composite that is not split is drawn as one box, without asking `isShown` and without the
// given name. Otherwise the pieces that pass the test go into an assembly, which is there even if
// none passes.
PRJTransfObj* SnapshotTree::addPieces(const CompositeCutBox& composite, std::string_view parent, std::string_view name,
                                      int level, const std::function<bool(const CutBox&)>& isShown) {
  if (!isLevelOn(level)) return nullptr;
  if (!composite.isSplit()) {
    const bool isCovered = composite.allHaveMark(CutBox::covered);
    return addBoxCuboidByName(composite, parent, isCovered ? "composite_CutBox_overlapped" : "composite_CutBox", level);
  }
  PRJAssembly* const whole = addAssembly(orElse(name, "composite_CutBox"), parent, namingAt(level));
  for (const auto& piece : composite.getCutBoxes()) {
    if (!isShown(*piece)) continue;
    addBoxCuboid(*piece, whole, piece->hasAnyMarkBit(CutBox::covered) ? "atom_overlapped" : "atom", level);
  }
  return whole;
}

// An unsplit composite is drawn if the mark holds for the whole of it. Of a split one, a piece
// needs just one bit in common: with the mark 6, pieces marked 2 or 4 both appear.
PRJTransfObj* SnapshotTree::addMarkedCompositeCutBox(const CompositeCutBox& composite, unsigned mark,
                                                     std::string_view parent, std::string_view name, int level) {
  if (!isLevelOn(level)) return nullptr;
  const std::string_view given = orElse(name, "composite_CutBox");
  if (!composite.isSplit()) {
    return composite.allHaveMark(mark) ? addBoxCuboidByName(composite, parent, given, level) : nullptr;
  }
  PRJAssembly* const whole = addAssembly(given, parent, namingAt(level));
  for (const auto& piece : composite.getCutBoxes()) {
    if (piece->hasAnyMarkBit(mark)) addBoxCuboid(*piece, whole, given, level);
  }
  return whole;
}

PRJTransfObj* SnapshotTree::addAtomicCompositeCutBox(const CompositeCutBox& composite, std::string_view parent,
                                                     std::string_view name, int level) {
  if (!isLevelOn(level)) return nullptr;
  if (!composite.isSplit()) {
    return addLocalizedBoxCuboidByName(composite, parent, orElse(name, "composite_CutBox"), level);
  }
  PRJAssembly* const whole = addAssembly(orElse(name, "CompositeCutBox"), parent, namingAt(level));
  for (const auto& piece : composite.getCutBoxes()) {
    // The mark becomes part of the name, so a piece with the mark 5 is `atomic_box_5`, with a
    // number behind it if that is taken.
    addLocalizedBoxCuboid(*piece, whole, "atomic_box_" + std::to_string(piece->getMark()), level);
  }
  return whole;
}

// A space without children is a plain cuboid. Otherwise an assembly takes the box of the space
// itself and then its children, down through the tree.
PRJTransfObj* SnapshotTree::addGridSpaceBox(const GridSpace& space, PRJComposite* parent, int level) {
  if (!isLevelOn(level)) return nullptr;
  const std::string label = labelOf(space);
  if (space.children.empty()) return addBoxCuboid(space.box, parent, label, level);
  PRJAssembly* const whole = addAssemblyUnder(label, parent, namingAt(level));
  addBoxCuboid(space.box, whole, label, level);
  // Without this check the children would go to the root, because `addAssemblyUnder` takes null
  // for it.
  if (whole) {
    for (const GridSpace* child : space.children) addGridSpaceBox(*child, whole, level);
  }
  return whole;
}

// Shows the objects of this one space by their global boxes. The children follow as boxes, without
// the objects in them.
PRJAssembly* SnapshotTree::addGridSpaceWithObjects(const GridSpace& space, PRJComposite* parent, int level) {
  if (!isLevelOn(level)) return nullptr;
  PRJAssembly* const whole = addAssemblyUnder(labelOf(space), parent, namingAt(level));
  if (!whole) return nullptr;
  for (PRJTransfObj* object : space.objects) addBoxCuboid(object->getGlobalBox(), whole, object->getName(), level);
  for (const GridSpace* child : space.children) addGridSpaceBox(*child, whole, level);
  return whole;
}

PRJTransfObj* SnapshotTree::addGridTree(const PRJGrid& grid, PRJComposite* parent, int level) {
  if (!isLevelOn(level)) return nullptr;
  // The id keeps grids of the same name apart: `A` with the id 7 becomes `A|7`. In an assembly,
  // the box of the grid itself has the name alone.
  const std::string label = grid.getName() + ('|' + std::to_string(grid.gridId));
  if (grid.getSubgrids().empty()) return addLocalizedBoxCuboid(grid.getBox(), parent, label, level);
  PRJAssembly* const whole = addAssemblyUnder(label, parent, namingAt(level));
  addLocalizedBoxCuboid(grid.getBox(), whole, grid.getName(), level);
  // As with spaces, null would send the subgrids to the root.
  if (whole) {
    for (const auto& subgrid : grid.getSubgrids()) addGridTree(*subgrid, whole, level);
  }
  return whole;
}

void SnapshotTree::addAbuttingGrids(std::span<GridSpace* const> spaces, int level) {
  if (!isLevelOn(level)) return;
  constexpr std::string_view all = "abutting_grids";
  addAssembly(all, {}, namingAt(level));
  // A space that is a neighbour of several others is drawn again in the group of each.
  for (const GridSpace* space : spaces) {
    PRJAssembly* const group = addAssembly(space->getName(), all, numbered);
    addBoxCuboid(space->box, group, space->getName(), level);
    for (const GridSpace* neighbour : space->neighbours)
      addBoxCuboid(neighbour->box, group, neighbour->getName(), level);
  }
}

// --- Stages

PRJAssembly* SnapshotTree::addStage(std::string_view name, const GridSpace& root, std::string_view parent) {
  // Numbered, so that a stage which is recorded repeatedly leaves one assembly per call. The
  // parent is created if it is not there yet.
  if (!isLevelOn(1)) return nullptr;
  PRJAssembly* const stage = addBoxObject(name, provide(parent), numbered);
  addGridSpaceBox(root, stage);
  return stage;
}

// Draws the listed spaces side by side, without their children, unlike `addStage`.
PRJAssembly* SnapshotTree::addSpaces(std::string_view name, std::span<GridSpace* const> spaces,
                                     std::string_view parent) {
  if (!isLevelOn(1)) return nullptr;
  PRJAssembly* const stage = addBoxObject(name, provide(parent), numbered);
  for (const GridSpace* space : spaces) addBoxCuboid(space->box, stage, space->getName());
  return stage;
}

PRJSolidCuboid* SnapshotTree::collectCopy(std::string_view assembly, PRJTransfObj& object) {
  if (!isLevelOn(1)) return nullptr;
  // Comes first because `addObjectCopy` adds nothing under a name that it cannot find.
  provide(assembly);
  return addObjectCopy(object, assembly, object.getName());
}

// Objects are grouped by the space that limits them along the first axis, and those without one go
// to `grid_zero`. Parts cut from one space count as that space, so their objects share a group.
void SnapshotTree::addConstrainedObjects(std::span<PRJTransfObj* const> objects) {
  if (!isLevelOn(1)) return;
  PRJAssembly* const stage = addBoxObject("constrainting_grids", nullptr, numbered);
  std::map<std::string, PRJAssembly*> groups;
  for (PRJTransfObj* object : objects) {
    const GridSpace* const space = object->grid.axisSpaces[0];
    const std::string name = space ? findUndivided(*space).getName() : "grid_zero";
    // A reference into the map, so the assembly made for the first object of a group is found
    // again for the next ones.
    PRJAssembly*& group = groups[name];
    if (!group) group = addBoxObject(name, stage);
    addBoxCuboid(object->getInflatedBox(), group, object->getName());
  }
}

void SnapshotTree::addOverlaps(const GridSpace& cutter, const GridSpace& target, Overlaps overlaps, unsigned code,
                               bool slices) {
  if (!isLevelOn(1)) return;
  const std::string_view name = slices ? "ol_slicing" : "ol";
  // Made by the first call and shared by those that follow; slices have an assembly apart from
  // other overlaps.
  if (!findParent(name)) addBoxObject(name, provide("overlap_calc"));
  // A piece is shown if it has a solid part in common with at least one overlap. `shared` is
  // needed for the call alone, its value is not used.
  const auto meetsOverlap = [&](const CutBox& piece) {
    return std::ranges::any_of(overlaps, [&](const auto& overlap) {
      ZYNDoubleBox shared;
      return piece.intersectSolid(shared, overlap.box);
    });
  };
  for (const GridSpace* space : {&cutter, &target}) addPieces(space->pieces, name, space->getName(), 1, meetsOverlap);
  // The code names the kind of case in the tree: overlaps with the code 3 are called
  // `intersect_3`, with a number added for repeats.
  for (const auto& overlap : overlaps) addBoxCuboidByName(overlap.box, name, "intersect_" + std::to_string(code));
}

void SnapshotTree::addMissedOverlap(const GridSpace& cutter, const GridSpace& target, const ZYNDoubleBox& overlap) {
  constexpr std::string_view name = "ol";
  // Asks for level 0, where `addOverlaps` asks for 1. If there is no `ol` yet, the box of the
  // overlap goes to the root.
  addBoxCuboidByName(overlap, name, "INTERSECT_NOT_FOUND", 0);
  for (const GridSpace* space : {&cutter, &target}) addCompositeCutBox(space->pieces, name, space->getName(), 0);
}

void SnapshotTree::addPartialOverlap(const GridSpace& first, const GridSpace& second) {
  if (!isLevelOn(1)) return;
  constexpr std::string_view name = "partial_overlap";
  // The assembly is made once and looked up by name afterwards, so pairs from several calls gather
  // in it. Their pieces are drawn without a filter.
  if (!findParent(name)) addBoxObject(name, provide("last_resort"));
  for (const GridSpace* space : {&first, &second}) addCompositeCutBox(space->pieces, name, space->getName());
}

void SnapshotTree::addRecords(std::string_view name, const RefinementRecords& records, PRJComposite* parent) {
  if (!isLevelOn(1)) return;
  PRJAssembly* const stage = addAssemblyUnder(name, parent, numbered);
  for (const RefinementRecord* record : records) {
    std::string label = record->key->getName();
    // The levels along the three axes follow the name in order: `A` with the levels 2, 0 and 1
    // becomes `A_2_0_1`.
    for (const int level : record->levels) label += '_' + std::to_string(level);
    addBoxCuboid(record->box, stage, label);
  }
}

void SnapshotTree::addGrids(std::string_view name, const PRJGrid& root) {
  // Level 0 has to be given to both calls, so that the assembly and the grids in it appear under
  // the same condition.
  if (isLevelOn(0)) addGridTree(root, addBoxObject(name, nullptr, numbered, 0), 0);
}
