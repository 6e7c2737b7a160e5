/*
 * Places a cut-out from a record and keeps the boundary types of its faces, which it prints and
 * exchanges with records and data sets. The types sit in an array for faces 1 to 6 and in one
 * separate value for face 0; `setFaceType` and `getFaceType` choose between the two by face
 * number. Place and size belong to the base.
 */
#include "geometry/PRJCutOut.h"

#include <algorithm>
#include <cmath>
#include <ostream>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "hostdata/CutoutDataSet.h"
#include "records/RecordExchange.h"

namespace {

bool isFinite(const std::array<float, 3>& values) {
  return std::ranges::all_of(values, [](float value) { return std::isfinite(value); });
}

Vector3D toVector(const std::array<float, 3>& values) { return {values[0], values[1], values[2]}; }

}  // namespace

bool PRJCutOut::setFromRecord(const CutOutRecord& record) {
  // Tested before `resetTransform`, so a NaN or an infinity leaves the old place as it was.
  if (!isFinite(record.position) || !isFinite(record.size)) return false;
  resetTransform();
  setRelativeSize(toVector(record.size), 1);
  setPosition(toVector(record.position));
  return true;
}

void PRJCutOut::setFaceType(int face, uint32_t type) {
  if (face >= 1 && face <= 6) {
    faces_[face - 1] = type;
    return;
  }
  // Numbers outside 1 to 6 land here, but only 0 also fills the faces. If 0 is given symmetry and
  // then 3 is given open, face 0 still answers symmetry.
  allFaces_ = type;
  if (face == 0) faces_.fill(type);
}

uint32_t PRJCutOut::getFaceType(int face) const { return face >= 1 && face <= 6 ? faces_[face - 1] : allFaces_; }

std::ostream& PRJCutOut::print(std::ostream& stream) const {
  Primitive::print(stream);
  for (int face = 0; face <= 6; ++face) {
    const uint32_t type = getFaceType(face);
    stream << " side " << face
           << (type == BoundaryType::open       ? " open "
               : type == BoundaryType::symmetry ? " symmetry "
                                                : "")
           << '\n';
  }
  return stream;
}

void PRJCutOut::exchangeRecords(RecordExchange& x) {
  BoundaryRecord boundaries{faces_, allFaces_};
  x("boundaries", boundaries);
  faces_ = boundaries.faces;
  allFaces_ = boundaries.allFaces;
}

void PRJCutOut::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  // The data set holds the six faces alone, so `allFaces_` keeps its value here.
  if (auto* const set = dynamic_cast<zyndata::CutoutDataSet*>(&all)) x(set->boundaries, faces_);
  Primitive::exchange(x, all);
}

void PRJCutOut::offerSettings(zyndata::LocationDataSet& set) const {
  Primitive::offerSettings(set);
  set.collapse.setValid(false);
  set.localizeGrid.setValid(false);
}
