// Visitors that see every object which may ask for finer cells around it: solids, sources, openings and their like, and
// smart parts as a whole beside their primitives. Assemblies only hold others. Which classes count stands in the
// column `refinement` of GridObjects.def.
#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "gridding/GridVisitor.h"
#include "gridding/RefinementRecord.h"

class GridSpaceAdaptive;
class TaggedCells;
struct RefinementStrategy;

class RefinementVisitor : public GridVisitor {
 public:
  explicit RefinementVisitor(const RefinementStrategy& strategy) : strategy_(strategy) {}

  void visitPRJEntity(PRJEntity&) override {}
#define GRID_OBJECT(Class, spaces, constraints, ...) void visit##Class(Class& object) override;
#include "gridding/GridObjects.def"

 protected:
  ~RefinementVisitor() = default;
  bool counts(const PRJTransfObj& object) const;

  const RefinementStrategy& strategy_;
};

// Lists the objects of a model, and works out how fine they want their cells.
class ObjectCollector final : public RefinementVisitor {
 public:
  using RefinementVisitor::RefinementVisitor;
  void visitPRJTransfObj(PRJTransfObj& object) override;

  std::vector<PRJTransfObj*> objects;  // each before what it contains

  // What has no box is left out. An object counts as far as it lies in the smart part around it. Along an axis in which
  // it is flat it asks for nothing, or gets a thickness.
  enum class FlatObjects { stayFlat, getThickness };
  std::vector<RefinementRecord> makeRecords(FlatObjects flat = FlatObjects::stayFlat) const;

 private:
  RefinementRecord makeRecord(PRJTransfObj& object, const RefinementRecord* around, FlatObjects flat) const;
};

// For programs: tags the cells of a layer by a walk over the model. The generator does so by its records, in
// `GeometryTagging`. With a filter only objects count that have all of its tags.
class ObjectTagging final : public RefinementVisitor {
 public:
  ObjectTagging(const GridSpaceAdaptive& layer, TaggedCells& cells, std::uint8_t filter = 0);
  void visitPRJTransfObj(PRJTransfObj& object) override;

 private:
  const GridSpaceAdaptive& layer_;
  TaggedCells& cells_;
  const std::uint8_t filter_;
  std::unordered_map<const PRJTransfObj*, const RefinementRecord*> records_;
};

// Tags the cells that cover a box, and so many more on each side.
void tagCellsAround(const ZYNDoubleBox& box, int haloCells, std::uint8_t tags, TaggedCells& cells);
