// A box that is cut into pieces by planes across the axes, and that grows again where a piece shares a whole face with
// it. Every piece knows its neighbours, the boxes of the same region that it touches. Whoever cuts owns the new piece;
// a CompositeCutBox keeps the pieces of one region together. Cutting, joining and linking belong to one thread.
//
// The six faces have the indices 0 to 5: low x, y, z, then high x, y, z.
#pragma once

#include <tbb/scalable_allocator.h>

#include <array>
#include <cstddef>
#include <deque>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "base/Vector3D.h"
#include "base/ZYNBox.h"

// A plane across one axis. What lies behind it stays in the box that is cut; what lies in front becomes the new piece.
struct CutPlane {
  int axis;  // 0 x, 1 y, 2 z
  double position;
  bool upward = true;  // in front is above
};

// The planes of the six faces, looking outwards: a box that is cut by all of them ends as what it shares with `box`.
std::array<CutPlane, 6> getBoxFacePlanes(const ZYNDoubleBox& box);

// Whether the plane leaves something of the box on both sides.
bool planeCrossesBox(const ZYNDoubleBox& box, const CutPlane& plane);

// Whether `box` is the region or lies inside it.
bool coversBox(const ZYNDoubleBox& region, const ZYNDoubleBox& box);

class CutBox : public ZYNDoubleBox {
 public:
  enum Mark : unsigned { open = 1, covered = 2 };  // other marks are kept as they are
  // Bits. A face with any of them is not joined away; a lasting one keeps its mark.
  enum FaceMark : unsigned { joinable = 0, frozen = 1, lasting = 2 };
  enum VisitFlag : unsigned { idle = 1, queued = 2, done = 4 };

  explicit CutBox(const ZYNDoubleBox& box) : ZYNDoubleBox(box) {}
  CutBox(const CutBox&) = delete;
  CutBox& operator=(const CutBox&) = delete;
  virtual ~CutBox() = default;
  // Tasks make boxes and free them side by side. With the usual allocator they would wait for one another.
  static void* operator new(std::size_t size) { return tbb::scalable_allocator<std::byte>().allocate(size); }
  static void operator delete(void* box) { scalable_free(box); }

  unsigned getMark() const { return mark_; }
  bool hasMark(unsigned mark) const { return mark_ == mark; }
  bool hasAnyMarkBit(unsigned bits) const { return (mark_ & bits) != 0; }
  bool setMark(unsigned mark);  // whether it is a new one

  // The new piece, or null where the plane does not cross the box. `faceMark` is for the two faces that the cut makes.
  virtual std::unique_ptr<CutBox> cutByPlane(const CutPlane& plane, unsigned faceMark);

  // The face on which both boxes lie with the same bounds. Marked faces are not shared. The boxes must be open, or with
  // `anyMark` have the same mark.
  virtual std::optional<int> findSharedFace(const CutBox& other, bool anyMark) const;
  // Grows over the other box, which is left as it was for its owner to take away.
  virtual bool joinAtSharedFace(const CutBox& other, bool anyMark);
  // Joins neighbours until none fits any more. They are `done` then, without neighbours, and appended to `absorbed`.
  bool absorbNeighbours(std::vector<CutBox*>& absorbed, bool anyMark);
  void adoptNeighbours(CutBox& absorbed);

  // Cuts the queued boxes and, spreading from each that was cut, their neighbours.
  static void cutAndSpread(std::deque<CutBox*>& queue, std::vector<std::unique_ptr<CutBox>>& pieces,
                           const CutPlane& plane, unsigned faceMark);

  bool covers(const ZYNDoubleBox& box) const { return coversBox(*this, box); }
  bool touches(const CutBox& other) const;

  // Neighbours are ordered by id, so that the same cuts give the same joins, run after run.
  using Neighbours = std::vector<CutBox*, tbb::scalable_allocator<CutBox*>>;
  const Neighbours& getNeighbours() const { return neighbours_; }
  bool addNeighbour(CutBox& box);  // on this side only; whether it is a new one
  void setNeighbours(Neighbours boxes) { neighbours_ = std::move(boxes); }  // all of them, by id
  void removeNeighbour(const CutBox& box);
  bool link(CutBox& box);  // as neighbours of each other
  void unlink(CutBox& box);
  bool linkIfTouching(CutBox& box);
  void detachFromNeighbours();  // before it is deleted while they stay
  bool isNeighbour(const CutBox& box) const;
  bool isMutualNeighbour(const CutBox& box) const { return isNeighbour(box) && box.isNeighbour(*this); }

  // Ids are issued in the order of the first cut or link; -1 before that.
  int getId() const { return id_; }
  void ensureId();
  void setId(int id) { id_ = id; }  // one that was issued for it
  static int nextId();
  static void resetIds();  // for a new decomposition

  static constexpr int oppositeFace(int face) { return (face + 3) % 6; }
  unsigned getFaceMark(int face) const { return faceMarks_[face]; }
  void setFaceMark(int face, unsigned mark);
  void freezeFaces();
  double getBound(int face) const { return face < 3 ? lo[face] : hi[face - 3]; }
  bool setBound(int face, double position);                // whether it is a new one
  std::array<Vector3D, 4> getFaceCorners(int face) const;  // counter-clockwise, seen from outside
  double getFaceArea(int face) const { return area(face % 3 + 1); }
  Vector3D getFaceNormal(int face) const;  // outwards, of length 1; zero for a face without area

  void addVisitFlags(unsigned flags) { visitFlags_ |= flags; }
  bool hasVisitFlag(unsigned flags) const { return (visitFlags_ & flags) != 0; }
  void resetVisitFlags() { visitFlags_ = idle; }

 protected:
  // Gives the part in front of a crossing plane to `piece`, a new box, with everything that both have in common but
  // the neighbours.
  void divide(const CutPlane& plane, unsigned faceMark, CutBox& piece);
  void shareNeighbours(CutBox& piece, const CutPlane& plane);

 private:
  bool overlaps(const CutBox& other) const;  // in volume

  std::array<unsigned, 6> faceMarks_{};
  Neighbours neighbours_;
  unsigned visitFlags_ = idle;
  unsigned mark_ = open;
  int id_ = -1;
};
