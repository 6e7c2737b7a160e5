// What a grid run works on, as geometry: its stages stand as solid blocks in assemblies of a project of their own, for
// whoever develops the generator. `GridRun::snapshots` is null unless "PROJECT_DEBUG_PDML" is set, so a stage leaves
// its snapshot with one line:
//
//   if (run.snapshots) run.snapshots->addStage("nest_subspaces", *run.root);
//
// Every object lies where the original lies in the room, whatever has moved the assembly above it. Nothing of the run
// and of its model is changed. A tree whose detail is below the level of a call adds nothing and answers null; level 0
// is always on.
//
// An object has a full name (`PRJTransfObj::getPathName`), that of an assembly being its own. By that name assemblies
// are found as parents, the first one that was made; an empty name stands for the root. A `numbered` name that is taken
// at or below the parent gets a number behind it. Names are cut to 32 characters.
#pragma once

#include <array>
#include <cstddef>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <utility>

#include "base/ZYNBox.h"
#include "gridding/CompositeCutBox.h"
#include "gridding/RefinementRecord.h"
#include "records/ObjectRecord.h"

class GridLayer;
class GridSpace;
class PRJAssembly;
class PRJComposite;
class PRJGrid;
class PRJSolidCuboid;
class PRJTransfObj;
struct SettledCut;

class SnapshotTree {
 public:
  enum Naming { asNamed, numbered };

  explicit SnapshotTree(std::optional<int> detail) : detail_(detail) {}  // none: no level is on
  SnapshotTree(const SnapshotTree&) = delete;
  SnapshotTree& operator=(const SnapshotTree&) = delete;
  virtual ~SnapshotTree() = default;

  // Where objects are added from now on; null: nowhere. Numbers go on.
  void setRoot(PRJComposite* root);
  bool isLevelOn(int level) const { return detail_ && (level == 0 || level <= *detail_); }
  // Keeps the tree as it stands, in a file with this name and a number.
  virtual void writeSnapshot(std::string_view /*name*/, int /*level*/ = 1) {}

  // --- Whole stages, at level 1. Each makes a numbered assembly, below the named one. That is made if it is missing.

  PRJAssembly* addStage(std::string_view name, const GridSpace& root, std::string_view parent = {});  // and its content
  PRJAssembly* addSpaces(std::string_view name, std::span<GridSpace* const> spaces, std::string_view parent = {});
  // A copy of the object in that assembly, which all such copies share.
  PRJSolidCuboid* collectCopy(std::string_view assembly, PRJTransfObj& object);

  // --- Stages that show more than spaces, at level 1

  // Objects as they are widened by their grid constraints, each in an assembly for the space that limits its lines.
  void addConstrainedObjects(std::span<PRJTransfObj* const> objects);
  // The cutter and the target before the cut, in "ol" or "ol_slicing" of "overlap_calc". Only their pieces that meet an
  // overlap are shown, and the overlaps. `code` is what SpaceOverlap found.
  using Overlaps = std::span<const CompositeCutBox::RegionCutRecord>;
  void addOverlaps(const GridSpace& cutter, const GridSpace& target, Overlaps overlaps, unsigned code, bool slices);
  // An overlap in which the target has no piece. At level 0.
  void addMissedOverlap(const GridSpace& cutter, const GridSpace& target, const ZYNDoubleBox& overlap);
  // Two spaces that still overlap, in "partial_overlap" of "last_resort".
  void addPartialOverlap(const GridSpace& first, const GridSpace& second);
  // Objects and spaces, with the levels that they ask for in their names.
  void addRecords(std::string_view name, const RefinementRecords& records, PRJComposite* parent);
  // Spaces of what cannot be cut, in "NON_DECOMPOSE_REPROCESS" of "overlap_calc".
  void addUncuttables(std::string_view name, std::span<GridSpace* const> spaces);
  // A layer of automatic gridding, below "cluster_layers".
  struct Layer {
    PRJComposite *whole = nullptr, *invalid = nullptr, *cuts = nullptr;
  };
  Layer addLayer();
  void addCut(const SettledCut& cut, const Layer& layer);  // the piece, named by the finder and what the box was like
  void addRecords(const GridLayer& layer);                 // what it has resolved, and what not yet
  // The finished grids, at level 0.
  void addGrids(std::string_view name, const PRJGrid& root);

  // --- Single objects

  // Without a name: "bbox". Null without a parent.
  PRJSolidCuboid* addBoxCuboid(const ZYNDoubleBox& box, PRJComposite* parent, std::string_view name = {},
                               int level = 1);
  PRJSolidCuboid* addLocalizedBoxCuboid(const ZYNDoubleBox& box, PRJComposite* parent, std::string_view name = {},
                                        int level = 1);
  // Below the root when there is no such parent.
  PRJSolidCuboid* addBoxCuboidByName(const ZYNDoubleBox& box, std::string_view parent, std::string_view name = {},
                                     int level = 1);
  PRJSolidCuboid* addLocalizedBoxCuboidByName(const ZYNDoubleBox& box, std::string_view parent,
                                              std::string_view name = {}, int level = 1);
  // A cuboid is copied as it stands, of anything else its global box. Without a name: under its full one. Null when
  // there is no such parent.
  PRJSolidCuboid* addObjectCopy(PRJTransfObj& object, std::string_view parent = {}, std::string_view name = {},
                                int level = 1);
  PRJSolidCuboid* addInflatedObjectCopy(PRJTransfObj& object, std::string_view parent = {}, std::string_view name = {},
                                        int level = 1);
  std::string dumpName(const PRJTransfObj& object, int level = 1) const;  // the full one, or empty

  // An assembly is as large as its content. Null when there is no such parent.
  PRJAssembly* addAssembly(std::string_view name, std::string_view parent = {}, Naming naming = asNamed, int level = 1);
  // Below the root without a parent. The two differ in the numbers that they give.
  PRJAssembly* addAssemblyUnder(std::string_view name, PRJComposite* parent, Naming naming = asNamed, int level = 1);
  PRJAssembly* addBoxObject(std::string_view name, PRJComposite* parent, Naming naming = asNamed, int level = 1);

  // --- Structures. They make assemblies of their own at level 1, numbered unless `level` is 0, for what has parts; and
  // answer what they made, an assembly or a single block.

  // The pieces are named by whether something covers them.
  PRJTransfObj* addCompositeCutBox(const CompositeCutBox& composite, std::string_view parent = {},
                                   std::string_view name = {}, int level = 1);
  // Only the pieces that have a bit of the mark.
  PRJTransfObj* addMarkedCompositeCutBox(const CompositeCutBox& composite, unsigned mark, std::string_view parent = {},
                                         std::string_view name = {}, int level = 1);
  // The pieces have their marks in their names.
  PRJTransfObj* addAtomicCompositeCutBox(const CompositeCutBox& composite, std::string_view parent = {},
                                         std::string_view name = {}, int level = 1);
  // A space with all that lies in it. Behind its name: p partly or c wholly covered, P cut or rejected, Co flat.
  PRJTransfObj* addGridSpaceBox(const GridSpace& space, PRJComposite* parent, int level = 1);
  PRJAssembly* addGridSpaceWithObjects(const GridSpace& space, PRJComposite* parent, int level = 1);
  PRJTransfObj* addGridTree(const PRJGrid& grid, PRJComposite* parent, int level = 1);  // with their ids
  // Each with its neighbours.
  void addAbuttingGrids(std::span<GridSpace* const> spaces, int level = 1);

 private:
  // What gives numbers of its own.
  enum Counter { boxCuboid, boxObject, assembly, assemblyUnder, objectCopy, inflatedCopy, counters };
  static Naming namingAt(int level) { return level != 0 ? numbered : asNamed; }

  // All that is added comes this way. The transform of the record is a global one. Null without a parent.
  template <class Object>
  Object* add(ObjectRecord record, PRJComposite* parent, std::string name, Naming naming, Counter counter);
  PRJTransfObj* addPieces(const CompositeCutBox& composite, std::string_view parent, std::string_view name, int level,
                          const std::function<bool(const CutBox&)>& isShown);

  void note(PRJTransfObj& object);
  PRJComposite* findParent(std::string_view name) const;
  PRJComposite* findOrRoot(std::string_view name) const;
  PRJComposite* provide(std::string_view name);  // makes it below the root if it is missing

  // A full name that occurs at or below a composite.
  using NameBelow = std::pair<const PRJComposite*, std::string>;
  struct Hash {
    std::size_t operator()(const NameBelow& name) const {
      return std::hash<std::string>()(name.second) ^ std::hash<const void*>()(name.first);
    }
  };

  std::optional<int> detail_;
  PRJComposite* root_ = nullptr;
  std::array<int, counters> counts_{};
  std::unordered_map<std::string, PRJComposite*> assemblies_;  // the first of each name
  std::unordered_set<NameBelow, Hash> names_;
};
