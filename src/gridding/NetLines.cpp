/*
 * Lays lines in the domain's root lists for the layers and vias of a net, then records the lines
 * that the net owns in run.netLines. NetWalk takes places along the net's own axes and turns them
 * into room positions before it inserts them. Its constructor settles the tolerances, which the
 * insertions read and the caller gets back, so it has to finish before the visit starts.
 */
#include "gridding/NetLines.h"

#include <algorithm>
#include <unordered_set>

#include "board/PRJQXNet.h"
#include "board/PRJQXNetLayer.h"
#include "gridding/GridRun.h"
#include "model/GridConstIF.h"
#include "model/ZYNVisitor.h"

namespace {

class NetWalk final : public ZYNVisitor {
 public:
  NetWalk(PRJQXNet& net, PRJKeyPointList& lines, NetTolerances& tolerances)
      : map_(*net.getNet()),
        lines_(lines),
        tolerances_(tolerances),
        corner_(net.getLocalBoundingBox().lowerCorner()),
        toRoom_(net.getGlobalTransform()) {
    AxisConstraints constraints{};
    net.collectGridConstraints(constraints);
    for (int i = 0; i < 3; ++i) {
      axes_[i] = net.toGlobalAxis(indexToAxis(i)).axis;
      // The net's own minimum size replaces what the caller passed in. The default of the room's
      // list steps in if the result is not positive, and the negated test catches NaN as well.
      // Tolerances are counted by the net's axes, the lists by the room's.
      if (constraints[i] && constraints[i]->hasMinimumSize()) tolerances[i] = constraints[i]->getMinimumSize();
      if (!(tolerances[i] > 0)) tolerances[i] = lines.getGridList(axes_[i]).getDefaultTolerance();
    }
  }

  void visitPRJQXNetLayer(PRJQXNetLayer& object) override {
    const qx::layer* const layer = object.getPowerLayer();
    if (!layer) return;
    addLine(object, 2, layer->z());
    addLine(object, 2, layer->z() + layer->thickness());
    std::unordered_set<uint64_t> columns, rows;  // a region has many corners in each
    for (const qx::outline& region : layer->getOutlines()) {
      for (const auto& [x, y] : region.points) {
        // Corners are counted in steps of the map: with an offset of 2, a step of 0.5 and x = 6,
        // the line lies at 5.
        if (columns.insert(x).second) addLine(object, 0, map_.getXOffset() + map_.getDx() * static_cast<float>(x));
        if (rows.insert(y).second) addLine(object, 1, map_.getYOffset() + map_.getDy() * static_cast<float>(y));
      }
    }
  }

  void visitPRJQXNetVias(PRJQXNetVias& object) override {
    for (const qx::via& via : map_.getVias()) {
      const auto [lower, upper] = via.getFootprint();
      const ZYNDoubleBox box =
          ZYNDoubleBox(lower[0], upper[0], lower[1], upper[1], 0, 0, false, 3).transformed(toRoom_);
      // Vias give lines along the two axes of the net's plane alone, which is why the box can be
      // flat in the third.
      for (const int i : {0, 1}) {
        insert(object, i, box.lo[axisToIndex(axes_[i])]);
        insert(object, i, box.hi[axisToIndex(axes_[i])]);
      }
    }
  }

 private:
  // At a place along one of the net's own axes.
  void addLine(PRJTransfObj& creator, int i, double place) {
    // The other two coordinates come from the corner of the net's box. They do not affect the
    // result as long as the net's axes run along those of the room, since a single room coordinate
    // is read.
    Vector3D point = corner_;
    point[i] = place;
    insert(creator, i, toRoom_.transformPoint(point)[axisToIndex(axes_[i])]);
  }
  void insert(PRJTransfObj& creator, int i, double position) {
    lines_.getGridList(axes_[i]).insertKeyPoint(&creator, static_cast<float>(position), tolerances_[i]);
  }

  const qx::net& map_;  // the net keeps it
  PRJKeyPointList& lines_;
  const NetTolerances& tolerances_;
  const Vector3D corner_;
  const Transform3D toRoom_;
  std::array<int, 3> axes_{};  // of the room, by those of the net
};

}  // namespace

void layNetLines(GridRun& run, PRJQXNet& net, NetTolerances& tolerances) {
  if (!net.getNet()) return;
  NetWalk walk(net, run.rootLines, tolerances);
  // The qualified name turns off virtual dispatch, so PRJAssembly's version runs even if the net
  // overrides it.
  net.PRJAssembly::accept(walk);
  // An earlier entry is emptied, so that laying the lines again does not pile them up. The loop
  // then tests each point of the root lists, and so also collects lines that this walk did not
  // insert but that carry a serial of the net.
  GridRun::NetLines& own = run.netLines[&net] = {};
  for (int i = 0; i < 3; ++i) {
    const PRJGridList& list = run.rootLines.getGridList(indexToAxis(i));
    for (int line = 0; line < list.getNumPoints(); ++line) {
      if (ownsPoint(net, list.getPoint(line))) own[i].push_back(&run.makeLine(list.getPoint(line).copyOfOwn()));
    }
  }
}

bool ownsPoint(PRJQXNet& net, const PRJBasePoint& point) {
  return net.findBySerial(point.getSerial()) || point.containsSerial(net.getSerial()) || childOwnsPoint(net, point);
}

// Looks at direct children alone. A point without serials is answered before the children are
// walked.
bool childOwnsPoint(PRJQXNet& net, const PRJBasePoint& point) {
  return point.hasSerials() && std::ranges::any_of(net.children(), [&](const auto& child) {
           return point.containsSerial(child->getSerial());
         });
}
