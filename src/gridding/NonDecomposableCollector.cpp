/*
 * Makes grid spaces for objects that must stay in one piece. A table, read by type code, says
 * which objects count, in which mode, and how their boxes are treated. For each that passes, a
 * `SpaceMaker` first chooses grid constraints, then measures the box anew with them, and at last
 * publishes a space clipped to the domain. The run owns the spaces and constraints; the collector
 * and the objects hold only pointers to them.
 */
#include "gridding/NonDecomposableCollector.h"

#include <algorithm>
#include <array>
#include <memory>
#include <string>

#include "attributes/PRJGridConstraintP.h"
#include "base/NearlyEqual.h"
#include "data/TypeCode.h"
#include "gridding/GridRun.h"
#include "smartparts/GORecircDevBase.h"
#include "smartparts/electronics/SmartAssembly.h"

namespace {

using Constraints = std::array<PRJGridConstraintP*, 3>;  // by axis of the object

// What keeps each class in one piece.
bool always(PRJTransfObj&) { return true; }
bool isOneBlock(PRJTransfObj& sink) { return !sink.isDecomposableForGrid(); }
bool isNoNetworkOfParts(PRJTransfObj& network) { return !network.canDecompose(); }

struct Row {
  uint32_t type;
  // flat: a box without thickness gets one for the clustering, and cells for it.
  // thick, thickEachAxis: cells along its own z axis, or along all three.
  // alwaysThick: cells that follow its thickness.
  enum Rule { flat, thick, thickEachAxis, alwaysThick } rule;
  bool (*staysWhole)(PRJTransfObj&) = always;
  // A switch that is on takes the row out in both modes; null means that no switch applies.
  bool GridSwitches::*switchedOffBy = nullptr;
  bool inClusteringAlone = false;
};
// The search takes the first row with the type of the object, so a second row for the same type
// would have no effect.
constexpr Row rows[] = {{TypeCode::fan, Row::thick, always, &GridSwitches::cutsFans},
                        {TypeCode::networkPart, Row::thickEachAxis, isNoNetworkOfParts, &GridSwitches::cutsPackages},
                        {TypeCode::fixedFlow, Row::alwaysThick},
                        {TypeCode::heatSink, Row::flat, isOneBlock},
                        {TypeCode::slopingPlatePart, Row::flat, always, &GridSwitches::cutsSlopes},
                        {TypeCode::extract, Row::flat, always, nullptr, true},
                        {TypeCode::supply, Row::flat},
                        {TypeCode::extractRectangle, Row::flat},
                        {TypeCode::net, Row::flat}};

// Makes the space of one object.
class SpaceMaker {
 public:
  SpaceMaker(GridRun& run, PRJTransfObj& object, bool clusters)
      : run_(run),
        object_(object),
        clusters_(clusters),
        box_(object.getInflatedBox()),
        diagonal_(box_.size().length()) {}

  // The constraints have to stand before `widen` measures the box with them. A flat rule skips
  // that step, as `thicken` moves the box itself, and outside clustering the inflated box is used
  // as it is.
  GridSpace* make(Row::Rule rule) {
    switch (rule) {
      case Row::flat:
        if (clusters_) thicken();
        break;
      case Row::thickEachAxis:
        for (int axis : {1, 2, 3}) constrain(axis);
        break;
      case Row::thick:
        constrain(3);
        break;
      case Row::alwaysThick: {
        // A thickness of 0.2 gives regions of 0.01. Without any thickness that would come to
        // nothing, so the diagonal takes its place.
        const double thickness = box_.size()[globalIndexOf(3)];
        add(3, sized(startOf(3), share * (nearlyZero(thickness) ? diagonal_ : thickness)));
      }
    }
    if (rule != Row::flat) widen();
    return publish();
  }

 private:
  static constexpr double share = 0.05;
  // The present way to take grids apart needs no cells across a thin object.
  double cellSize() const { return run_.rules.row().cutsTwice ? 0 : share * diagonal_; }
  // Turns an axis of the object, 1 to 3, into an index of the global box, 0 to 2. The two differ
  // when the object is rotated, so a box must not be indexed by the object's axis.
  int globalIndexOf(int axis) const { return axisToIndex(object_.toGlobalAxis(axis).axis); }

  const GridConstIF* ownConstraint(int axis) const {
    return object_.getGridConstraint(axis, currentProductMode().analysis);
  }
  // Works on a copy, so the constraint that the user set stays as it is. Whether there is a
  // smallest size follows from the mode, even where the user's record says otherwise.
  GridConstraintAttributeRecord startOf(int axis) const {
    GridConstraintAttributeRecord record;
    if (const GridConstIF* const own = ownConstraint(axis)) {
      record = own->getRecord();
    } else {
      initGridConstraintRecord(record, spaceName().c_str());
    }
    record.hasMinimumSize = clusters_;
    return record;
  }
  // A region of this width with one cell on both sides.
  static GridConstraintAttributeRecord sized(GridConstraintAttributeRecord record, double size) {
    for (GridInflationRecord* const side : {&record.lowSide, &record.highSide}) {
      side->inflationMode = side->cellMode = 1;
      side->size = static_cast<float>(size);
    }
    return record;
  }
  // The run keeps the constraint alive after this maker is gone, as the published space goes on
  // using it. The place in the array is that of the object's axis, not the global one.
  PRJGridConstraintP& add(int axis, const GridConstraintAttributeRecord& record) {
    return *(constraints_[axisToIndex(axis)] = &run_.keep(std::make_unique<PRJGridConstraintP>(record)));
  }
  // What is thin gets room for cells beside it, where the rules give any. All else keeps the regions that the user gave
  // it.
  void constrain(int axis) {
    const int index = globalIndexOf(axis);
    // The inflated box can be thick only because of the user's regions while the object itself is
    // flat. Such an object still gets new regions if `cellSize` is above 0; if it is 0, only a
    // flat inflated box counts and the user's regions stay.
    if (box_.isFlatAlong(index) || (cellSize() > 0 && object_.getGlobalBox().isFlatAlong(index))) {
      add(axis, sized(startOf(axis), cellSize()));
    } else if (!ownConstraint(axis) || PRJGridConstraintP(startOf(axis)).hasNoInflation()) {
      add(axis, startOf(axis)).setDefaultInflation();
    }
  }

  void thicken() {
    // Each flat axis gets thickness, but only the last one gets a constraint. The diagonal was
    // taken before any change, so the order of the axes does not matter to the margin: a box of 3
    // by 4 by 0 has a diagonal of 5 and grows by 0.25 on both sides, to a thickness of 0.5.
    int lastFlat = -1;
    for (int i = 0; i < 3; ++i) {
      if (!box_.isFlatAlong(i)) continue;
      lastFlat = i;
      box_.lo[i] -= share * diagonal_;
      box_.hi[i] += share * diagonal_;
    }
    if (lastFlat < 0) return;
    box_ = ZYNDoubleBox::fromCorners(box_.lowerCorner(), box_.upperCorner(), false, 3);
    const int axis = object_.toLocalAxis(indexToAxis(lastFlat)).axis;
    // Starts from an empty record and not from `startOf`, so a constraint of the user along this
    // axis has no part in it.
    GridConstraintAttributeRecord record;
    initGridConstraintRecord(record, spaceName().c_str()).hasMinimumSize = clusters_;
    add(axis, sized(record, cellSize()));
  }

  // The object's box with the regions of the new constraints, which it reads from its space.
  void widen() {
    if (std::ranges::none_of(constraints_, [](const auto* constraint) { return constraint; })) return;
    // The probe lives only in this method. The object must let go of it before the return, or it
    // would point to a space that no longer exists; `publish` then sets the lasting one.
    GridSpace probe(run_, box_, &object_, GridSpace::localized);
    attachTo(probe);
    object_.grid.localizedSpace = &probe;
    box_ = object_.getInflatedBox();
    object_.grid.localizedSpace = nullptr;
  }

  GridSpace* publish() {
    ZYNDoubleBox inside;
    // An object without a box, or one outside the domain, gets no space, and its `localizedSpace`
    // is not set here.
    if (!box_.valid || !run_.root->box.intersect(inside, box_)) return nullptr;
    GridSpace& space = run_.makeSpace(inside, &object_, GridSpace::localized);
    space.setName(spaceName().c_str());
    attachTo(space);
    object_.grid.localizedSpace = &space;
    // Spaces that were assigned to its axes earlier are kept.
    if (!object_.grid.axisSpaces[0]) object_.grid.axisSpaces.fill(&space);
    return &space;
  }

  void attachTo(GridSpace& space) const {
    for (int i = 0; i < 3; ++i) {
      if (constraints_[i]) space.attachGridConstraint(*constraints_[i], indexToAxis(i));
    }
  }
  std::string spaceName() const { return std::string(object_.getName()) + ":GRIDSPACE"; }

  GridRun& run_;
  PRJTransfObj& object_;
  bool clusters_;
  ZYNDoubleBox box_;
  double diagonal_;
  Constraints constraints_{};
};

}  // namespace

// Returns true whatever it finds, so a refusal here means only that no space is made. An extract,
// for example, yields none for decomposition, but in clustering it gets one, with a thickened box
// if it is flat.
bool NonDecomposableCollector::acceptsChild(PRJTransfObj& object) {
  const auto row = std::ranges::find(rows, object.getTypeCode(), &Row::type);
  if (row == std::end(rows) || object.state.localizedGrid != 0 || !row->staysWhole(object)) return true;
  if (row->inClusteringAlone && mode_ != clustering) return true;
  if (row->switchedOffBy && run_.switches.*row->switchedOffBy) return true;
  if (GridSpace* const space = SpaceMaker(run_, object, mode_ == clustering).make(row->rule)) spaces.push_back(space);
  return true;
}

void NonDecomposableCollector::visitGORecircDevBase(GORecircDevBase& device) {
  for (const auto& opening : device.userChildren()) acceptsChild(*opening);
}

void NonDecomposableCollector::visitSmartAssembly(SmartAssembly& assembly) { assembly.PRJComposite::accept(*this); }
