// Where the objects of a board design stand: on which side of their board, and how they are turned there.
#include <cmath>
#include <cstdlib>

#include "board/EDABoard.h"

namespace {

constexpr Vector3D alongX{1, 0, 0}, alongY{0, 1, 0}, alongZ{0, 0, 1};

// A group keeps its own transform and its content is moved instead, so that nothing is shifted
// twice. The move is by the opposite of the vector.
void shiftContent(const PRJComposite& container, const Vector3D& by) {
  for (const auto& child : container.userChildren()) {
    if (child->getTypeCode() == TypeCode::assembly) {
      shiftContent(*child->asComposite(), by);
    } else {
      child->translateLocal(-by);
    }
  }
}

// Its body is the largest of its first blocks, with those of the same size as its layers: a chip on them is smaller. A
// plain block beside the body of a mounted board is the connector.
ZYNDoubleBox bodyBoxOf(const EDABoard& board) {
  const bool hasConnector = board.isMounted() && board.getBoardBlock();
  ZYNDoubleBox body;
  for (const auto& child : board.userChildren()) {
    const uint32_t type = child->getTypeCode();
    if (EDAAssembly::isContentChild(TypeCode::designBoard, type) && !(hasConnector && type == TypeCode::solidCuboid)) {
      const ZYNDoubleBox box = child->getBoxInParent();
      // An equal block widens the body, a larger one replaces it and a smaller one is passed over:
      // values of 4, 10 and 2 for area(3) leave the box with 10.
      if (!body.valid || nearlyEqual(box.area(3), body.area(3))) {
        uniteBoxes(body, box);
      } else if (box.area(3) > body.area(3)) {
        body = box;
      }
    } else if (body.valid) {
      // The blocks of the body thus have to stand together, before any other child that follows
      // them.
      break;  // thousands of components may follow
    }
  }
  return body;
}

}  // namespace

bool EDAAssembly::isContentChild(uint32_t ownerType, uint32_t childType) {
  constexpr TypeSet besideComponent{TypeCode::thermalVia, TypeCode::designHeatSink, TypeCode::regionCuboid,
                                    TypeCode::monitorPoint};
  if (ownerType == TypeCode::designBoard) {
    return childType == TypeCode::blockWithHoles || childType == TypeCode::solidCuboid;  // which it is without holes
  }
  return ownerType != TypeCode::designComponent || !besideComponent.contains(childType);
}

// For a board the child to leave out is not looked at, since bodyBoxOf picks the blocks itself.
// Without content the box stays invalid.
ZYNDoubleBox EDAAssembly::contentBoxOf(const PRJComposite& host, const PRJTransfObj* without) {
  const uint32_t type = host.getTypeCode();
  if (type == TypeCode::designBoard) return bodyBoxOf(dynamic_cast<const EDABoard&>(host));
  ZYNDoubleBox box;
  for (const auto& child : host.userChildren()) {
    if (child.get() != without && isContentChild(type, child->getTypeCode())) uniteBoxes(box, child->getBoxInParent());
  }
  return box;
}

int EDAAssembly::getSide() const {
  const Vector3D up = toParentDirection(alongZ);
  int main = 0;
  for (const int axis : {1, 2}) {
    // Strictly greater, so that a tie stays with the earlier axis. An up direction of (0, -0.9,
    // 0.4) picks axis 1 and, being negative, lowY.
    if (std::abs(up[axis]) > std::abs(up[main])) main = axis;
  }
  constexpr struct {
    int low, high;
  } sides[] = {
      {BoardSide::lowX, BoardSide::highX}, {BoardSide::lowY, BoardSide::highY}, {BoardSide::bottom, BoardSide::top}};
  return up[main] < 0 ? sides[main].low : sides[main].high;
}

void EDAAssembly::changeRotation(uint32_t from, uint32_t to) {
  // Signed, as a turn back is negative: from 3 to 1 gives -2, a turn by -180 degrees about the
  // centre of the content, which stays in place.
  const int quarters = static_cast<int>(to) - static_cast<int>(from);
  if (quarters == 0 || std::abs(quarters) > 3) return;
  rotateAboutLine(toParentDirection(alongZ), getContentCentre(), 90 * quarters);
}

PRJComposite* EDAAssembly::getReferenceBoard() const {
  const bool isComponent = getTypeCode() == TypeCode::designComponent;
  const auto carries = [&](const PRJComposite& host) {
    const uint32_t type = host.getTypeCode();
    // A component passes over a component above it and goes on to the board; a heat sink on one
    // stops there.
    return type == TypeCode::designBoard || (type == TypeCode::designComponent && !isComponent);
  };
  PRJComposite* host = getParent();
  while (host && !carries(*host)) host = host->getParent();  // out of the groups in which the object stands
  return host;
}

// In the parent's frame.
ZYNDoubleBox EDAAssembly::getReferenceBox() {
  // There must be a reference board, which placeOnSide tests before it comes here.
  PRJComposite* const host = getReferenceBoard();
  Transform3D toHost;
  for (const PRJComposite* group = getParent(); group != host; group = group->getParent()) {
    toHost *= group->getRelativeTransform();
  }
  // The product leads from the parent up to the host, so its inverse brings the box down into the
  // parent's frame.
  return contentBoxOf(*host, this).transformed(toHost.inverse());
}

// What lies flat keeps its angle, on the other side too. Anything else is laid along the axes of the parent.
void EDAAssembly::layFlat(int side) {
  const Vector3D centre = getContentCentre();
  if (!nearlyEqual(std::abs(toParentDirection(alongZ).z), 1)) {
    const Transform3D straight = getRelativeTransform().rotationOnly().inverse();
    // Applied from left to right: centre to the origin, old rotation undone, quarter turns by
    // rotationCode, back again. A code of 1 gives 90 degrees about z.
    applyTransform(Transform3D::makeTranslation(-centre) * straight *
                   Transform3D::makeRotation(3, 90.0 * rotationCode) * Transform3D::makeTranslation(centre));
  }
  const bool isUpright = toParentDirection(alongZ).z > 0;
  // A half turn about x through the centre swaps up and down without moving the content away.
  if (isUpright != (side == BoardSide::top)) rotateAboutLine(alongX, centre, 180);
}

void EDAAssembly::moveToSurface(int side, double distance) {
  const ZYNDoubleBox own = getContentBox().transformed(getRelativeTransform()), board = getReferenceBox();
  constexpr int z = 2;
  // On top, the low face of the object goes to the surface plus the distance: 1.6 + 0.5 - 2 lifts
  // an object that starts at 2 by 0.1.
  const double up = side == BoardSide::top ? board.hi[z] + distance - own.lo[z] : board.lo[z] - distance - own.hi[z];
  translateLocal({0, 0, up});
}

void EDAAssembly::placeOnSide(int side) {
  constexpr TypeSet placed{TypeCode::designBoard, TypeCode::designComponent, TypeCode::designHeatSink,
                           TypeCode::designCan, TypeCode::pottingCompound};
  if (!placed.contains(getTypeCode()) || !getReferenceBoard()) return;
  if (side == BoardSide::top || side == BoardSide::bottom) {
    // Flat first, because turning changes the box by which the height is measured.
    layFlat(side);
    moveToSurface(side, 0);
    return;
  }
  const ZYNDoubleBox board = getReferenceBox();
  const struct {
    int side;
    Vector3D axis;
    double degrees;
    Vector3D origin;
  } edges[] = {{BoardSide::lowY, alongX, 90, {}},
               {BoardSide::highY, alongX, -90, {0, board.hi[1], 0}},
               {BoardSide::lowX, alongY, -90, {}},
               {BoardSide::highX, alongY, 90, {board.hi[0], 0, 0}}};
  for (const auto& edge : edges) {
    if (edge.side != side) continue;
    // An edge discards the former placement. With board.hi[1] at 80, highY turns by -90 degrees
    // about x and then moves by 80 along y; the turn has to come first, as its line runs through
    // the origin.
    resetTransform();
    rotateAboutLine(edge.axis, {}, edge.degrees);
    translateLocal(edge.origin);
  }
}

void EDAAssembly::shiftDescendants(const Vector3D& by) { shiftContent(*this, by); }

EDAAssembly::BoxCentre EDAAssembly::getBoxCentreInParent() {
  const ZYNDoubleBox box = getBoxInParent();
  return {box.centre(), box.axis};
}
