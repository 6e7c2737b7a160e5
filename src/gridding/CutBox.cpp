/*
 * Cuts a box by planes across the axes and grows it again over neighbours that share a whole face
 * with it. A cut copies the box, moves one bound in each part and deals the old neighbours out by
 * where they lie along the cut axis. A join moves one bound outwards and then takes over the
 * neighbours of the box that went in. Neighbour lists are sorted by id, so a box gets its id
 * before it enters one, and the id must not change while it stands there.
 */
#include "gridding/CutBox.h"

#include <algorithm>
#include <utility>

#include "base/NearlyEqual.h"

std::array<CutPlane, 6> getBoxFacePlanes(const ZYNDoubleBox& box) {
  std::array<CutPlane, 6> planes;
  for (int axis = 0; axis < 3; ++axis) {
    planes[axis] = {axis, box.lo[axis], false};
    planes[axis + 3] = {axis, box.hi[axis], true};
  }
  return planes;
}

bool planeCrossesBox(const ZYNDoubleBox& box, const CutPlane& plane) {
  if (plane.axis < 0 || plane.axis > 2) return false;
  const double lo = box.lo[plane.axis], hi = box.hi[plane.axis], at = plane.position;
  // A plane within rounding of a bound does not cross, so no sliver comes off. For x from 0 to 10,
  // a plane at 4 crosses and one at 10 does not.
  return lo < at && at < hi && !nearlyEqual(at, lo) && !nearlyEqual(at, hi);
}

bool coversBox(const ZYNDoubleBox& region, const ZYNDoubleBox& box) {
  return region.equals(box) || region.contains(box);
}

bool CutBox::setMark(unsigned mark) { return std::exchange(mark_, mark) != mark; }

std::unique_ptr<CutBox> CutBox::cutByPlane(const CutPlane& plane, unsigned faceMark) {
  if (!planeCrossesBox(*this, plane)) return nullptr;
  auto piece = std::make_unique<CutBox>(static_cast<const ZYNDoubleBox&>(*this));
  divide(plane, faceMark, *piece);
  shareNeighbours(*piece, plane);
  return piece;
}

// With x from 0 to 10 and an upward plane at 4, this box keeps 0 to 4 and the piece gets 4 to 10;
// `faceMark` goes to face 3 here and to face 0 of the piece. The old marks have to be copied
// first, or they would overwrite the new one.
void CutBox::divide(const CutPlane& plane, unsigned faceMark, CutBox& piece) {
  piece.mark_ = mark_;
  piece.visitFlags_ = visitFlags_;
  piece.faceMarks_ = faceMarks_;
  CutBox& lower = plane.upward ? *this : piece;
  CutBox& upper = plane.upward ? piece : *this;
  lower.hi[plane.axis] = upper.lo[plane.axis] = plane.position;
  lower.setFaceMark(plane.axis + 3, faceMark);
  upper.setFaceMark(plane.axis, faceMark);
}

// Across the other axes the neighbours lie to both parts as they lay to the whole.
void CutBox::shareNeighbours(CutBox& piece, const CutPlane& plane) {
  ensureId();
  piece.ensureId();
  // A neighbour that reaches the plane from either side stays with both parts. With an upward cut
  // at 5, one from 5 to 8 is linked to both, while one from 6 to 8 moves to the piece and is
  // dropped here. The lambda changes the lists of the piece and of the neighbour, not the one
  // being filtered.
  std::erase_if(neighbours_, [&](CutBox* neighbour) {
    const double lo = neighbour->lo[plane.axis], hi = neighbour->hi[plane.axis], at = plane.position;
    const bool meetsLower = lo < at || nearlyEqual(lo, at), meetsUpper = hi > at || nearlyEqual(hi, at);
    if (plane.upward ? meetsUpper : meetsLower) piece.link(*neighbour);
    if (plane.upward ? meetsLower : meetsUpper) return false;
    neighbour->removeNeighbour(*this);
    return true;
  });
  // This inserts into `neighbours_`, so it has to wait until the filtering is over.
  link(piece);
}

std::optional<int> CutBox::findSharedFace(const CutBox& other, bool anyMark) const {
  if (&other == this || mark_ != other.mark_ || (!anyMark && mark_ != open)) return {};
  ZYNDoubleBox contact;
  if (!commonFace(contact, other)) return {};
  const int axis = contact.axis - 1;
  // The bounds across the contact must agree as well, otherwise the union of both would be no box.
  for (const int across : {(axis + 1) % 3, (axis + 2) % 3}) {
    if (!nearlyEqual(lo[across], other.lo[across]) || !nearlyEqual(hi[across], other.hi[across])) return {};
  }
  for (const int face : {axis, axis + 3}) {
    const int facing = oppositeFace(face);
    const bool joinable = faceMarks_[face] == 0 && other.faceMarks_[facing] == 0;
    if (joinable && nearlyEqual(getBound(face), other.getBound(facing))) return face;
  }
  return {};
}

bool CutBox::joinAtSharedFace(const CutBox& other, bool anyMark) {
  const std::optional<int> face = findSharedFace(other, anyMark);
  if (!face || !setBound(*face, other.getBound(*face))) return false;
  // The moved face had no mark, so it takes that of the other box's outer face. On the side faces
  // a mark from either box holds for the grown one.
  for (int i = 0; i < 6; ++i) faceMarks_[i] |= other.faceMarks_[i];
  return true;
}

bool CutBox::absorbNeighbours(std::vector<CutBox*>& absorbed, bool anyMark) {
  const std::size_t before = absorbed.size();
  for (std::size_t next = 0; next < neighbours_.size();) {
    // The reference is to the box, not to the list entry, so it survives the changes that
    // `adoptNeighbours` makes to `neighbours_`.
    CutBox& neighbour = *neighbours_[next++];
    if (!joinAtSharedFace(neighbour, anyMark)) continue;
    adoptNeighbours(neighbour);
    neighbour.addVisitFlags(done);
    absorbed.push_back(&neighbour);
    next = 0;  // a larger box may fit where the smaller one did not
  }
  return absorbed.size() > before;
}

void CutBox::adoptNeighbours(CutBox& absorbed) {
  for (CutBox* neighbour : absorbed.neighbours_) {
    if (neighbour != this && !neighbour->hasVisitFlag(done) && !overlaps(*neighbour)) link(*neighbour);
  }
  absorbed.detachFromNeighbours();
}

// Spreads breadth first. A box that the plane misses becomes `done` without passing the search on,
// so the spreading stops there. The new piece starts with fresh flags and, being linked to the
// box, is queued too; the plane then lies on its bound and leaves it whole. The flags stay set
// afterwards.
void CutBox::cutAndSpread(std::deque<CutBox*>& queue, std::vector<std::unique_ptr<CutBox>>& pieces,
                          const CutPlane& plane, unsigned faceMark) {
  for (; !queue.empty(); queue.pop_front()) {
    CutBox* const box = queue.front();
    if (!box) continue;
    std::unique_ptr<CutBox> piece = box->cutByPlane(plane, faceMark);
    box->addVisitFlags(done);
    if (!piece) continue;
    piece->resetVisitFlags();
    pieces.push_back(std::move(piece));
    for (CutBox* neighbour : box->neighbours_) {
      if (neighbour->hasVisitFlag(queued | done)) continue;
      neighbour->addVisitFlags(queued);
      queue.push_back(neighbour);
    }
  }
}

bool CutBox::touches(const CutBox& other) const {
  ZYNDoubleBox contact;
  return commonFace(contact, other);
}

bool CutBox::overlaps(const CutBox& other) const {
  ZYNDoubleBox shared;
  intersectPartially(shared, other);
  return shared.valid;
}

bool CutBox::addNeighbour(CutBox& box) {
  if (&box == this) return false;
  box.ensureId();
  if (neighbours_.empty() || neighbours_.back()->id_ < box.id_) {
    neighbours_.push_back(&box);
    return true;
  }
  const auto byId = [](const CutBox* a, const CutBox* b) { return a->id_ < b->id_; };
  // Ids can coincide, since each thread counts for itself and the counter wraps. Among equal ids
  // the address decides whether the box is already there.
  const auto [first, last] = std::equal_range(neighbours_.begin(), neighbours_.end(), &box, byId);
  if (std::find(first, last, &box) != last) return false;
  neighbours_.insert(last, &box);
  return true;
}

void CutBox::removeNeighbour(const CutBox& box) { std::erase(neighbours_, &box); }

bool CutBox::link(CutBox& box) {
  addNeighbour(box);
  return box.addNeighbour(*this);
}

void CutBox::unlink(CutBox& box) {
  removeNeighbour(box);
  box.removeNeighbour(*this);
}

bool CutBox::linkIfTouching(CutBox& box) {
  if (!touches(box)) return false;
  link(box);
  return true;
}

void CutBox::detachFromNeighbours() {
  // The own list is emptied first and the loop runs over the old content, so nothing it walks
  // changes underneath it.
  for (CutBox* neighbour : std::exchange(neighbours_, {})) neighbour->removeNeighbour(*this);
}

bool CutBox::isNeighbour(const CutBox& box) const {
  return std::find(neighbours_.begin(), neighbours_.end(), &box) != neighbours_.end();
}

namespace {

thread_local int nextFreeId = 0;  // a run gives them out in the thread that has begun it

}  // namespace

int CutBox::nextId() {
  // The last id given out is 2147483645; the counter then returns to 0 before it could overflow
  // into the negative values that mean "no id".
  constexpr int afterLast = 2147483646;
  if (nextFreeId == afterLast) nextFreeId = 0;
  return nextFreeId++;
}

void CutBox::resetIds() { nextFreeId = 0; }

void CutBox::ensureId() {
  if (id_ < 0) id_ = nextId();
}

void CutBox::setFaceMark(int face, unsigned mark) {
  if (!(faceMarks_[face] & lasting)) faceMarks_[face] = mark;
}

void CutBox::freezeFaces() {
  for (int face = 0; face < 6; ++face) setFaceMark(face, frozen);
}

bool CutBox::setBound(int face, double position) {
  if (face < 0 || face > 5 || nearlyEqual(position, getBound(face))) return false;
  (face < 3 ? lo[face] : hi[face - 3]) = position;
  return true;
}

std::array<Vector3D, 4> CutBox::getFaceCorners(int face) const {
  // One bit an axis, x the lowest: set for the high bound.
  static constexpr int corners[6][4] = {{2, 0, 4, 6}, {4, 0, 1, 5}, {3, 1, 0, 2},
                                        {1, 3, 7, 5}, {7, 3, 2, 6}, {4, 5, 7, 6}};
  std::array<Vector3D, 4> result;
  for (int i = 0; i < 4; ++i) {
    for (int axis = 0; axis < 3; ++axis) result[i][axis] = (corners[face][i] >> axis & 1 ? hi : lo)[axis];
  }
  return result;
}

Vector3D CutBox::getFaceNormal(int face) const {
  Vector3D normal;
  if (getFaceArea(face) > 0) normal[face % 3] = face < 3 ? -1 : 1;
  return normal;
}
