// A box that is cut out of the solution domain. Each of its faces is a boundary, open or a symmetry plane, and can have
// an ambient of its own, which says what lies beyond it. The domain itself (`PRJOverAll`) is one, too.
#pragma once

#include <array>
#include <cstdint>

#include "geometry/PRJCuboid.h"
#include "geometry/Primitive.h"
#include "records/CutOutRecord.h"

class PRJAmbientP;

namespace BoundaryType {
enum : uint32_t { open, symmetry, third };  // the sheet shows the third as open
}

class PRJCutOut : public Primitive<PRJCutOut, PRJCuboid, TypeCode::cutOut, &ZYNVisitor::visitPRJCutOut> {
 public:
  static constexpr AttachRule attachRules[] = {{AttributeType::ambient, "ambient", Scope::face, notOn(7)}};
  static uint32_t startMask() { return thermalAnalysis; }

  PRJCutOut() = default;
  explicit PRJCutOut(const ObjectRecord& record) : Primitive(record) {}
  // For the thermal analysis, whatever the first one was.
  explicit PRJCutOut(const EntityRecord& record) : Primitive(record) { setAvailabilityMask(startMask()); }
  PRJCutOut(const EntityRecord& record, const Vector3D& position, const Vector3D& size)
      : Primitive(record, position, size) {
    setAvailabilityMask(startMask());
  }
  explicit PRJCutOut(const CutOutRecord& record) : PRJCutOut(record.identity) { PRJCutOut::setFromRecord(record); }
  PRJCutOut(const PRJCutOut& other) : Primitive(other), faces_(other.faces_), allFaces_(other.allFaces_) {
    setAvailabilityMask(startMask());
  }
  PRJCutOut& operator=(const PRJCutOut&) = default;

  // Its place. False: a number of the record is not finite, and nothing has changed.
  bool setFromRecord(const CutOutRecord& record);

  // Faces are those of the cut-out's own axes. Face 0 stands for all: it sets each of them, and answers what all were
  // given last.
  void setFaceOpen(int face) { setFaceType(face, BoundaryType::open); }
  void setFaceSymmetry(int face) { setFaceType(face, BoundaryType::symmetry); }
  void setFaceTypeTwo(int face) { setFaceType(face, BoundaryType::third); }
  uint32_t getFaceType(int face) const;
  uint32_t getGlobalFaceType(int face) const { return getFaceType(toLocalFace(face)); }

  template <class A = PRJAmbientP>
  A* getAmbient(int face) const {
    return getAttributeAs<A>(AttributeType::ambient, face);
  }

  std::ostream& print(std::ostream& stream) const override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  void offerSettings(zyndata::LocationDataSet& set) const override;

 private:
  void setFaceType(int face, uint32_t type);

  std::array<uint32_t, 6> faces_{};  // BoundaryType of the faces 1 to 6
  uint32_t allFaces_ = BoundaryType::open;
};
