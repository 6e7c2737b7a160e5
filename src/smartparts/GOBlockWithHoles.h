// A solid block that rectangular holes go through, all along one of its axes. Users put the holes into it; the block
// makes plain cuboids around them, and in place of a hole that is filled a piece of its material or resistance.
// Collapsed to a plate it keeps its size, as cuboids do.
//
// The walls of an enclosure are such blocks, too. Their size and place follow from the enclosure.
#pragma once

#include <string>
#include <unordered_map>

#include "geometry/HoleHost.h"
#include "geometry/PRJHole.h"
#include "geometry/PRJSolidCuboid.h"
#include "records/BlockWithHolesRecord.h"
#include "smartparts/SmartPart.h"

class GOBlockWithHoles;
struct Section;
namespace zyndata {
class GenObjSizeDataSet;
class HoledCuboidDataSet;
}  // namespace zyndata

// The part whose walls are blocks with holes, as these know it.
class WallOwner {
 public:
  virtual bool isOpen(const GOBlockWithHoles& wall) const = 0;                        // it is kept, but stands nowhere
  virtual BlockWithHolesRecord describeWall(const GOBlockWithHoles& wall) const = 0;  // without its identity
  virtual void wallChanged() = 0;  // all walls take their places again
  // The sheet of a wall, in place of that of a block.
  virtual void exchangeWall(const GOBlockWithHoles& wall, zyndata::Exchange& x, zyndata::HoledCuboidDataSet& set) = 0;
  virtual void showWall(const GOBlockWithHoles& wall, zyndata::HoledCuboidDataSet& set) = 0;  // when it is loaded

 protected:
  ~WallOwner() = default;
};

class GOBlockWithHoles : public SmartPart<GOBlockWithHoles, BlockWithHolesRecord, TypeCode::blockWithHoles,
                                          &ZYNVisitor::visitGOBlockWithHoles>,
                         public HoleHost {
 public:
  enum Problem : uint32_t { noSizeX = 1, noSizeY, noSizeZ };
  static constexpr auto attachRules = refusingOn(notOn(7), PRJSolidCuboid::attachRules);  // but for the finish
  using SmartPart::SmartPart;
  // The block that covers the same space as a solid, under its serial and name. It carries no surface finish.
  explicit GOBlockWithHoles(const PRJSolidCuboid& solid);
  static void derive(BlockWithHolesRecord& record);

  bool setFromRecord(const BlockWithHolesRecord& record);                // false: it has problems with it
  const Vector3D& getBlockPosition() const { return record_.position; }  // the low corner, in its own frame
  bool isEnclosureWall() const { return getWallOwner() != nullptr; }
  bool isOpenSide() const { return getWallOwner() && getWallOwner()->isOpen(*this); }

  // The holes
  PRJHole* addHoleFromRecord(const HoleRecord& record, Interface::IProperty* material,
                             Interface::IProperty* resistance) {
    return addChild(std::make_unique<PRJHole>(record, material, resistance));
  }
  void refitHoles();  // after every change of size or direction
  bool hasHoleWithMaterial() const;
  bool isMaterialHoleFill(const PRJTransfObj& object) const;
  double getSolidVolume(const ZYNDoubleBox& box);  // without the holes; where they overlap, without each
  Vector3D getBlockSize() const override { return getShape().size; }
  bool isBlockCollapsed() const override { return getShape().collapsed == 1; }
  PRJTransfObj* getHoleRepresentative(const PRJHole& hole) override;  // of several pieces the first
  void holeChanged() override { rebuildLater(); }

  std::vector<uint32_t> validate() const override;
  bool resize(const Vector3D& size) override;
  Pieces decompose() override { return isEnclosureWall() ? Pieces() : takeApart(); }
  Pieces takeApart() { return copyPrimitives(); }  // for the enclosure

  void accept(ZYNVisitor& visitor) override;
  bool hasVolume() const override { return !isBlockCollapsed(); }
  bool canDecompose() const override { return !isEnclosureWall(); }
  bool canResizeInDirection(int) const override { return !isEnclosureWall(); }
  bool canContainType(uint32_t type) const override { return type == TypeCode::hole; }
  bool canAttachAttribute(uint32_t type, int face = 0) const override {
    return !isEnclosureWall() && SmartPart::canAttachAttribute(type, face);
  }
  void deletePrimitives() override;

  // The direction is that of the holes, collapsed or not.
  bool canCollapse() const override { return true; }
  void setCollapse(int to, int direction) override;
  void clearCollapse() override { setCollapse(0, getCollapseDirection()); }
  int getCollapsedTo() const override { return static_cast<int>(getShape().collapsedTo); }
  int getCollapseDirection() const override { return static_cast<int>(getShape().holeDirection); }

  ZYNDoubleBox getLocalBoundingBox() override;  // of the plate, when it is collapsed
  ZYNDoubleBox getLocalExtentBox() override { return getFullBox(); }
  ZYNDoubleBox computeGlobalExtentBox() override { return toGlobalBox(getFullBox()); }
  ZYNDoubleBox getGlobalBounds() override;
  InflationBox getInflationBoxForDimension(int dimension) override;
  using PRJTransfObj::resetInflationBox;
  void resetInflationBox(BoxCache& cache) override;  // of the holes, too

  void offerSettings(zyndata::LocationDataSet& set) const override;
  void fillDataSet(zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void appendEditedAlong(std::vector<PRJEntity*>& list) override;  // of a wall its enclosure
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  // For the sheets of others, which show the size of the block.
  void fillSizeData(zyndata::GenObjSizeDataSet& set) const;
  void applySizeLengthUnit(zyndata::GenObjSizeDataSet& next, zyndata::GenObjSizeDataSet& previous,
                           zyndata::DataChangeRecord& record);

 protected:
  const AttachRule* findAttachRule(uint32_t type) const override {
    return type == AttributeType::surface ? nullptr : SmartPart::findAttachRule(type);
  }
  bool takeChild(std::unique_ptr<PRJTransfObj>& child, std::optional<std::size_t> place) override;
  void childLeft(PRJTransfObj& child) override;
  void moved() override;  // a wall goes back
  void writeReferences(BlockWithHolesRecord& record) const override;

 private:
  bool canBuild() const override { return !isOpenSide() && isValid(); }
  void makePrimitives() override;
  void handDownHeat() override { shareHeat(); }
  template <class Solid>
  Solid& addPiece(std::string_view name, const Section& section, const PRJHole* filled);
  void addFill(const PRJHole& hole, const Section& section);
  void markDeactivated(const PRJHole& hole);
  std::string makeSectionName(int counter) const;

  // All of a wall follows from its owner, whatever others say and whenever that was built.
  BlockWithHolesRecord getShape() const { return isEnclosureWall() ? getWallOwner()->describeWall(*this) : record_; }
  WallOwner* getWallOwner() const;
  std::vector<PRJHole*> getHoles() const;
  ZYNDoubleBox getFullBox() const {  // none of an open side
    return canBuild() ? ZYNDoubleBox::fromOriginAndSize(record_.position, record_.size, false, 3) : ZYNDoubleBox();
  }

  std::unordered_map<const PRJHole*, PRJTransfObj*> fills_;  // the first piece of each; goes with the primitives
};

bool isWall(const PRJTransfObj& object);  // of an enclosure, which keeps it
