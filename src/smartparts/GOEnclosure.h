// A hollow box of up to six walls, as cases and cabinets are. Each wall is a block with holes, so users cut windows and
// vents into it. The walls stay as long as the enclosure, with their holes, names and serials; a side that is open
// keeps its wall out of the model. The box has its low corner at the enclosure's origin.
#pragma once

#include <optional>

#include "records/EnclosureRecord.h"
#include "smartparts/GOBlockWithHoles.h"

class GOEnclosure : public SmartPart<GOEnclosure, EnclosureRecord, TypeCode::enclosure, &ZYNVisitor::visitGOEnclosure>,
                    public WallOwner {
 public:
  // The message that tells a user of a problem has its number plus 5.
  enum Problem : uint32_t {
    noSizeX = 1,  // then y and z
    noThickness = 4,
    noWallThickness = 5,  // of the first wall, then of the others
    noWalls = 11,
    noRoomInX = 12  // for its walls, then in y and z
  };
  static constexpr AttachRule attachRules[] = {{AttributeType::material, "material", Scope::inheritable},
                                               {AttributeType::thermal, "thermal"},
                                               {AttributeType::radiation, "radiation", Scope::face},
                                               {AttributeType::surfaceExchange, "surfaceexchange", Scope::face}};

  GOEnclosure() { makeWalls(); }
  explicit GOEnclosure(const EntityRecord& identity) : SmartPart(identity) { makeWalls(); }
  explicit GOEnclosure(const EnclosureRecord& record) : SmartPart(record) { makeWalls(); }
  explicit GOEnclosure(const ObjectRecord& object, const EnclosureRecord& record = {}) : SmartPart(object, record) {
    makeWalls();
  }
  GOEnclosure(const GOEnclosure& other) = default;  // its walls have serials of their own
  GOEnclosure& operator=(const GOEnclosure& other);

  bool setFromRecord(const EnclosureRecord& record);  // false: it has problems with it, and the user was told
  std::vector<uint32_t> validate() const override;
  bool checkParameters() const;  // tells the user of the first problem
  bool checkAndBuild();

  // The walls, by their index in the record.
  static uint32_t validWallIndex(uint32_t index) { return index < 6 ? index : 0; }
  GOBlockWithHoles& getWall(uint32_t index) const;
  uint32_t wallIndexOfSerial(const zynserial& serial) const;  // 0 when it has no such wall
  bool isWallPresent(const PRJTransfObj& object) const;
  bool isWallThin(const EnclosureWallRecord& wall) const;
  double wallBuildThickness(const EnclosureWallRecord& wall) const;
  double wallExtentThickness(const EnclosureWallRecord& wall) const;  // by which it adds to the space inside
  struct WallSum {
    double thickness = 0;  // thin walls count, too
    int count = 0;
  };
  WallSum sumWallThickness(int axis) const;  // of the walls that are there

  Vector3D getOuterSize() const;
  bool resize(const Vector3D& size) override;
  void adjustGlobalSize(const Vector3D& size, int mode) override;  // makes the walls thinner when there is no room
  Pieces decompose() override;

  bool hasVolume() const override { return true; }
  bool canDecompose() const override { return true; }
  const Children& primitives() const override { return userChildren(); }
  uint32_t countPrimitives() override;
  std::unique_ptr<PRJTransfObj> removeChild(const zynserial& serial) override;  // from inside its walls
  ZYNDoubleBox getLocalBoundingBox() override;

  void getFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& group) override;
  void fillDataSet(zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  struct SizeLimits {
    Vector3D minimumSize;
    double maximumThickness;
  };
  std::optional<SizeLimits> getExternalSizeLimits() const;  // none while the size is that of the space inside
  // For the sheets of others, which show the size of the enclosure.
  void fillSizeFields(zyndata::GenObjSizeDataSet& set) const;
  void applySizeUnit(zyndata::GenObjSizeDataSet& next, zyndata::GenObjSizeDataSet& previous,
                     zyndata::DataChangeRecord& record);

  bool isOpen(const GOBlockWithHoles& wall) const override { return !isWallPresent(wall) || !isValid(); }
  BlockWithHolesRecord describeWall(const GOBlockWithHoles& wall) const override;
  void wallChanged() override;
  void exchangeWall(const GOBlockWithHoles& wall, zyndata::Exchange& x, zyndata::HoledCuboidDataSet& set) override;
  void showWall(const GOBlockWithHoles& wall, zyndata::HoledCuboidDataSet& set) override;

 private:
  void makeWalls();
  void fitWalls();
  void makePrimitives() override;
  void handDownHeat() override;
  bool showsFaces() const override { return false; }
  void writeReferences(EnclosureRecord& record) const override;
  uint32_t countWalls() const;  // that are there, also while it cannot be built
  std::optional<std::size_t> indexOf(const PRJTransfObj& wall) const;
};
