// An opening of a room or of a recirculation device: a flat grille through which air enters or leaves. It makes one
// primitive, the face of the opening. The base of the supply and the extract.
#pragma once

#include <string>

#include "geometry/PRJRectangle.h"
#include "records/SupplyOpeningRecord.h"
#include "smartparts/GOGenericObject.h"

class GORectangle : public GOGenericObject {
 public:
  enum Problem : uint32_t { noSize = 1 };
  using GOGenericObject::GOGenericObject;
  GORectangle() = default;

  // Along its own axes, of which the third is the normal. The grille has the first two extents.
  const Vector3D& getSize() const { return size_; }
  void setSizeVector(const Vector3D& size);
  void setSize(float x, float y, float z) { setSizeVector({x, y, z}); }
  bool hasValidSize() const;
  uint32_t getSizeUnit() const { return sizeUnit_; }
  void setSizeUnit(uint32_t unit) { sizeUnit_ = unit; }

  // As it stands now. Null until somebody has built the opening.
  PRJRectangle* getRectanglePrimitive();
  bool buildOpening() { return build(); }
  bool isParentActive() const { return !getParent() || getParent()->state.deactivated != 1; }

  // Older records say along which axis the normal lies. That is a turn, so what is written says z.
  uint32_t getPlaneAxis() const { return 3; }
  void orientToAxis(uint32_t axis);
  void getRectangleRecord(OpeningRecord& record) const;
  void setFromRectangleRecord(const OpeningRecord& record);  // also moves the opening there

  std::vector<uint32_t> validate() const override;
  bool resize(const Vector3D& size) override;
  // The last active opening of its kind has to stay in a recirculation device.
  bool canBeDeactivated() const override;
  ZYNDoubleBox getLocalBoundingBox() override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;  // its size, which the record rounds

 protected:
  // Of a record that is read into an opening which stands somewhere already.
  void takeRecord(const OpeningRecord& record);
  void startFromRecord(const OpeningRecord& record, bool isPlaced);

  bool canBuild() const override { return true; }  // without a size the grille is one metre wide
  std::string faceName() const { return std::string(getName()) + "Primitive"; }
  void shapeFace(PRJRectangle& face) const;

 private:
  Vector3D size_;
  uint32_t sizeUnit_ = 0;
};
