// A hole or a slot through a block (HoleHost.h), which owns it. It has a size and a position across the block; along
// its own axis it always has the depth of the block. Whatever moves, turns or stretches the hole, it fits itself to the
// block again. What takes its place can be open space, a material or a flow resistance. In an assembly it stands as any
// cuboid does.
#pragma once

#include <optional>

#include "geometry/HoleHost.h"
#include "geometry/PRJCuboid.h"
#include "geometry/Primitive.h"
#include "records/HoleRecord.h"

class PRJKeyPointList;
class PRJMaterialP;
class PRJRegionCuboid;
class PRJResistanceP;

class PRJHole : public Primitive<PRJHole, PRJCuboid, TypeCode::hole, &ZYNVisitor::visitPRJHole> {
 public:
  static constexpr AttachRule attachRules[] = {{AttributeType::material, "material"},
                                               {AttributeType::resistance, "resistance"}};
  using Primitive::Primitive;
  PRJHole() = default;
  // The attributes are those that the record names; null where it names none.
  explicit PRJHole(const HoleRecord& record, Interface::IProperty* material = nullptr,
                   Interface::IProperty* resistance = nullptr);
  PRJHole(const ObjectRecord& object, const HoleRecord& record, Interface::IProperty* material = nullptr,
          Interface::IProperty* resistance = nullptr);
  PRJHole(const PRJHole& other);
  PRJHole& operator=(const PRJHole& other);

  HoleRecord getRecord() const;
  // Keeps the serial, and an attribute for which null is given. False: a size or a position is no finite number, and
  // nothing has changed.
  bool setFromRecord(const HoleRecord& record, Interface::IProperty* material, Interface::IProperty* resistance);

  // Where it lies across the block, along the axes of `planeIndices`.
  struct Plane {
    std::array<double, 2> position, size;
  };
  Plane getPlane() const;
  uint32_t getReplaceWith() const { return record_.holeReplaceWith; }  // these as HoleRecord explains them
  uint32_t getModelLevel() const { return record_.holeModelLevel; }
  uint32_t getFacePosition() const { return record_.holePosition; }
  double getThickness() const;  // of what fills it, where that is less deep than the block; else its depth
  uint32_t getHoleKind() const { return record_.holeKind; }

  template <class A = PRJMaterialP>
  A* getMaterial() const {
    return getAttributeAs<A>(AttributeType::material);
  }
  template <class A = PRJResistanceP>
  A* getResistance() const {
    return getAttributeAs<A>(AttributeType::resistance);
  }

  // After the block has changed, which calls it. Size and position across the block stay, also when the holes go
  // another way now.
  void fitToHost();

  // Its own; in a block it is collapsed with that.
  void setCollapse(int to, int direction) override {
    if (!getHost()) Primitive::setCollapse(to, direction);
  }
  void clearCollapse() override { setCollapse(0, getCollapseDirection()); }
  bool canResizeInDirection(int direction) const override;  // along its own axis alone
  PRJTransfObj* getRepresentative() override;               // what the block has made in its place; null: nothing
  void setName(const char* name) override;                  // which is that of the piece in its place, too
  bool attachAttribute(Interface::IProperty& attribute, int face = 0) override;
  bool detachAttribute(uint32_t type, int face = 0) override;

  bool offersAttribute(uint32_t type, int face = 0) const override;  // material and resistance are settings of its own
  void offerSettings(zyndata::LocationDataSet& set) const override;
  void fillDataSet(zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  void propagateTransform() override;
  void showPositionsForHost(zyndata::LocationDataSet& set) const;  // without the one along its axis

  // --- Slots, for the grid. Axes are global ones; a hole that is no slot, or in no block, answers 0 or null.

  bool slotEndLow = false, slotEndHigh = false;  // the grid has to have a line at this end
  void enableBothSlotEnds() { slotEndLow = slotEndHigh = true; }

  bool isSlot() const { return record_.holeKind == 1 || record_.holeKind == 2; }
  int getGlobalHoleAxis() const;
  int getSlotLengthAxis() { return getSlotAxes().length; }
  int getSlotWidthAxis() { return getSlotAxes().width; }
  float getSlotLength() const;
  float getSlotWidth() const;
  float getHostGlobalThickness() const;
  // A region that reaches from one marked end to the other, and across the whole model; null without a marked end. From
  // a single one it reaches 1 m.
  std::unique_ptr<PRJRegionCuboid> createSlotEndPoints();
  // Gives a narrow slot a cell of its own across its width, unless there are lines too near.
  void addSlotWidthKeyPoints(PRJKeyPointList& lines, float cellSize);  // in grid/GeometryInGrid.cpp

 protected:
  void moved() override { fitToHost(); }

 private:
  struct SlotAxes {
    int length = 0, width = 0;
  };
  SlotAxes getSlotAxes();
  HoleHost* getHost() const;  // null: it stands alone
  int getHostAxis() const;    // z without a block
  double getDepth() const;    // along `axis_`
  bool hasOwnThickness() const { return record_.holeModelLevel <= 1; }
  void place(const Plane& plane, double depth);    // along `axis_`
  void reshape(const Plane& plane, double depth);  // which counts where no block has one
  bool setThickness(double thickness);
  // A new one. False: a number is not finite, and it has the values of any other.
  bool startFromRecord(const HoleRecord& record, Interface::IProperty* material, Interface::IProperty* resistance);
  void takeValues(const HoleRecord& record, Interface::IProperty* material, Interface::IProperty* resistance);
  void updateAvailability();
  template <class V>
  auto refitting(V& field);

  // The relative transform alone says where the hole lies and how deep it is: what this has of it is not kept up.
  HoleRecord record_;
  std::optional<double> ownThickness_;  // of what fills it; none: as deep as the hole was before it came into a block
  int axis_ = 3;                        // of the block, along which it was placed
};
