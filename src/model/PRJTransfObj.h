// The base of everything that has a place in the model: primitives, assemblies, smart parts, board objects, and the
// spaces of the grid generator. An object belongs to the composite that contains it, or to whoever holds its
// `std::unique_ptr`.
//
// A new primitive derives from `Primitive` (geometry/Primitive.h), which writes all that every class has, over a shape
// such as PRJCuboid, which knows its box and how it is resized. It lists the attributes that it can carry, and its own
// values: geometry/PRJRegionCuboid.h is the shortest to copy. What contains other objects derives from PRJComposite. In
// which tables the new class has a row is told in docs/architecture.md.
#pragma once

#include <array>
#include <cstdint>
#include <iosfwd>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/OwnedList.h"
#include "base/SSSAbstSlopeIterator.h"
#include "model/AttributeCarrier.h"
#include "model/GridState.h"
#include "model/KeyPointCreator.h"
#include "model/Placement.h"
#include "records/ObjectRecord.h"

class GridCollector;
class PRJComposite;
class TimeCollector;

namespace zyndata {
class DataSet;
class Exchange;
class LocationDataSet;
}  // namespace zyndata

// What containers found on one walk over the model: their total power, and whether anything in them has one.
using PowerMemo = std::map<ZYNSerial, std::pair<double, bool>>;
// The global boxes that one grid run has worked out.
using BoxCache = std::unordered_map<const PRJTransfObj*, ZYNDoubleBox>;

class PRJTransfObj : public AttributeCarrier, public Placement, public KeyPointCreator, public Listed {
 public:
  // What every class has. `Primitive` writes the first three, the shape the box.
  virtual std::unique_ptr<PRJTransfObj> clone() const = 0;  // with a serial of its own
  virtual uint32_t getTypeCode() const = 0;                 // a TypeCode
  void accept(ZYNVisitor& visitor) override;
  virtual ZYNDoubleBox getLocalBoundingBox() = 0;  // in the object's own frame

  // What most classes have. Sizes are metres along the axes of the parent, or along the global ones; mode 0 keeps the
  // lower corner of the extent box where it is, mode 1 the origin of the object.
  virtual bool hasVolume() const { return false; }
  virtual void setRelativeSize(const Vector3D& /*size*/, int /*mode*/) {}
  virtual void setGlobalSize(const Vector3D& /*size*/, int /*mode*/) {}
  std::ostream& print(std::ostream& stream) const override;

  // The values of the class, each against its setting, as data/Exchange.h explains; those of the base come last.
  virtual void exchange(zyndata::Exchange& x, zyndata::DataSet& set);
  // Switches off the settings that the object does not offer, before any is read; those of attributes follow the table
  // of the class. A class that offers less or more overrides it, and calls that of its base first.
  virtual void offerSettings(zyndata::LocationDataSet& set) const;
  // Show those values and take changed ones; `previous` gets what was there before, and so undoes the change. A class
  // overrides them for steps that are no values.
  virtual void fillDataSet(zyndata::DataSet& set);
  virtual void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record);
  // Appends what an edit of the object can change besides: others that share its values, and attributes that show some
  // of them. Undo brings these back, too, so it is never the whole content.
  virtual void appendEditedAlong(std::vector<PRJEntity*>& /*list*/) {}

  // --- All that follows has an answer that fits most classes.

  PRJTransfObj() = default;
  explicit PRJTransfObj(const EntityRecord& record) : AttributeCarrier(record) {}
  explicit PRJTransfObj(const ObjectRecord& record);
  PRJTransfObj(const PRJTransfObj& other);             // same serial; no parent, no grid links
  PRJTransfObj& operator=(const PRJTransfObj& other);  // for objects that stand in no container; keeps its grid links
  ~PRJTransfObj() override { leaveGrid(); }
  void setName(const char* name) override;  // and tells the model, if it stands there

  ObjectState state;
  GridState grid;
  uint32_t constructionLengthUnit = 0;  // a second display unit, for the classes that have one

  // --- What the class is and allows

  virtual PRJComposite* asComposite() { return nullptr; }
  PRJTransfObj* asObject() final { return this; }
  virtual bool canResizeInDirection(int /*direction*/) const { return true; }
  virtual bool canDecompose() const { return false; }
  virtual bool canContainType(uint32_t /*type*/) const { return false; }
  virtual bool canBeDeactivated() const { return true; }
  virtual bool isLightweight() const { return false; }
  virtual void setLightweight(bool) {}
  virtual bool isLightweightForChild(const PRJTransfObj&) const { return isLightweight(); }
  // How the solver treats a solid, by its material and thermal attribute: 10, 11 or 21, and 0 for a thermal model that
  // is not known (SolidBody.h has the table). What is no solid answers 1.
  virtual uint32_t getSolidRegionCode() const { return 1; }
  virtual uint32_t getRepresentedType() const { return getTypeCode(); }  // what a smart assembly stands for
  // The object that stands for this one, which a part may have generated.
  virtual PRJTransfObj* getRepresentative() { return this; }
  bool isComposite() { return asComposite() != nullptr; }
  bool canHaveGridConstraint() const override;

  // Takes all that another object of its class is, and keeps what the grid has noted on this one. False: it is of
  // another class, and nothing has changed.
  virtual bool becomeLike(const PRJTransfObj& /*other*/) { return false; }

  // --- The tree

  // Appends all that is below the object, each container before its content.
  virtual void appendDescendants(std::vector<PRJTransfObj*>&) {}
  PRJComposite* getParent() const {
    if (ChangeNumber::isRead()) countParentAsRead();
    return parent_;
  }
  uint32_t getSiblingPosition() const;  // 1-based place in the parent, 0 without one and for what a part has made
  PRJTransfObj* findAncestorOfType(uint32_t type) const;
  bool hasAncestor(const zynserial& serial) const;
  bool isSelfOrDescendantOf(const PRJTransfObj& ancestor) const;
  // Not deactivated or ignored, nor is any object around it.
  bool isEffectivelyActive() const;
  bool isIgnoredAssembly() const;
  // Names joined by "->", from the nearest assembly, itself included, or else from the root.
  std::string getPathName() const;

  // --- Moving. What is not called global is meant in the parent's frame.

  virtual void setGlobalPosition(const Vector3D& corner);  // of the extent box
  virtual void propagateTransform() {}                     // containers hand it down
  void setRelativeTransform(const Transform3D& transform);
  void composeRelativeTransform(const Transform3D& step) { setRelativeTransform(getRelativeTransform() * step); }

  // These call `moved` as well.
  void setPosition(const Vector3D& corner);  // of the extent box
  void applyTransform(const Transform3D& step);
  void resetTransform();
  void translateLocal(const Vector3D& by) { applyTransform(Transform3D::makeTranslation(by)); }
  void scaleLocal(const Vector3D& factors) { applyTransform(Transform3D::makeScaling(factors)); }
  void rotateAboutLine(const Vector3D& direction, const Vector3D& point, double degrees) {
    applyTransform(Transform3D::makeRotation(direction, point, degrees));
  }
  void rotateAboutAxis(char letter, double degrees);
  void mirror(const Vector3D& normal, const Vector3D& point) { applyTransform(Transform3D::makeMirror(normal, point)); }
  void moveOriginTo(const Vector3D& point);

  // And these in global coordinates.
  void applyGlobalTransform(const Transform3D& step);
  void applyGlobalTransformOf(const PRJTransfObj& other) { applyGlobalTransform(other.getGlobalTransform()); }
  void translate(const Vector3D& by);
  void scale(const Vector3D& factors) { applyGlobalTransform(Transform3D::makeScaling(factors)); }
  void rotate(const Vector3D& direction, const Vector3D& point, double degrees) {
    applyGlobalTransform(Transform3D::makeRotation(direction, point, degrees));
  }
  void mirrorGlobal(const Vector3D& normal, const Vector3D& point) {
    applyGlobalTransform(Transform3D::makeMirror(normal, point));
  }
  void moveGlobalOriginTo(const Vector3D& point);

  // --- Resizing, by the classes that can be resized

  bool canTilt() const;           // it is a plate, with an axis in its plane to be tilted about
  ZYNDoubleBox getBoxToResize();  // the one around a plate that can tilt, else the global extent box
  virtual void adjustGlobalSize(const Vector3D& size, int mode) { setGlobalSize(size, mode); }
  // As `setGlobalSize`. False: the object refused the size, and stands as it did.
  virtual bool takeGlobalSize(const Vector3D& size, int mode) { return setGlobalSize(size, mode), true; }
  // Moves two faces of the box by the distances along their axes.
  struct Face {
    int axis;
    Side side;
  };
  void stretchFaces(const Vector3D& distances, Face first, Face second);
  void resizeAndMoveGlobal(const Vector3D& factors, const Vector3D& displacements);  // a factor 0 keeps the size
  void resizeTo(const Vector3D& size) { setRelativeSize(size, 1); }

  // --- Collapsing: an object flattened to a plate, at one of its faces or in its middle, that can be turned

  virtual bool canCollapse() const { return false; }
  virtual void setCollapse(int /*to*/, int /*direction*/) {}
  virtual void clearCollapse() {}
  virtual int getCollapsedTo() const { return 0; }  // 0 not collapsed, 1 low, 2 middle, 3 high
  virtual int getCollapseDirection() const { return 1; }
  virtual int getGlobalCollapseDirection() const { return 1; }
  // Whether it is a plate whose source acts on the high side. Nothing in the library asks.
  virtual bool isCollapsedSideOne() const { return false; }
  virtual void addRotation(double /*degrees*/) {}          // told to objects that keep an angle of their own
  virtual Transform3D getEffectiveGlobalRotation() const;  // with the turn of the plate
  Vector3D toEffectiveGlobalDirection(const Vector3D& v) const {
    return getEffectiveGlobalRotation().rotationOnly().transformDirection(v);
  }
  const AxisTurn& getRotation() const { return rotation_; }
  void setRotation(const AxisTurn& turn) { rotation_ = orientation_ = turn; }
  Transform3D getOrientation() const;

  // --- Boxes. They are not const, since a smart part first builds its primitives. The global ones differ in what they
  // take in; monitor points never count.
  //
  //                             a cuboid collapsed to a plate   an assembly
  //   getGlobalBox              the plate                       its whole content
  //   computeGlobalBoundingBox  the plate                       its content in the running product
  //   getGlobalBounds           the plate                       its content in the running product, with inflations
  //   computeGlobalExtentBox    the whole cuboid                its whole content
  //   getGlobalExtent           the whole cuboid                its content in the running product
  //
  // Sizes and positions refer to `computeGlobalExtentBox`, the widths of inflations to `getGlobalExtent`.

  ZYNDoubleBox getGlobalBox() { return toGlobalBox(getLocalBoundingBox()); }
  virtual ZYNDoubleBox computeGlobalExtentBox() { return getGlobalBox(); }
  virtual ZYNDoubleBox computeGlobalBoundingBox() { return getGlobalBox(); }
  virtual ZYNDoubleBox getGlobalExtent() { return computeGlobalExtentBox(); }
  virtual ZYNDoubleBox getGlobalBounds() { return computeGlobalBoundingBox(); }
  virtual ZYNDoubleBox getCachedGlobalBox(BoxCache& cache);  // computeGlobalBoundingBox, worked out once
  virtual void clearCachedGeometry() {}

  // In the parent's frame: of the plate, and of the whole cuboid.
  ZYNDoubleBox getBoxInParent() { return getLocalBoundingBox().transformed(getRelativeTransform()); }
  virtual ZYNDoubleBox getRelativeExtentBox() { return getLocalExtentBox().transformed(getRelativeTransform()); }
  virtual ZYNDoubleBox getLocalExtentBox() { return getLocalBoundingBox(); }  // the same in the object's own frame

  virtual Vector3D getRelativeOrigin() const { return toParentPoint({}); }
  virtual Vector3D getRelativeExtentSize() { return getRelativeExtentBox().size(); }
  Vector3D getGlobalOrigin() const { return parentToGlobalPoint(getRelativeOrigin()); }
  Vector3D getRelativeSize() { return getBoxInParent().size(); }
  Vector3D getGlobalSize() { return getBoxInParent().transformed(getCumulativeTransform()).size(); }
  Vector3D getGlobalExtentSize() { return computeGlobalExtentBox().size(); }
  struct Frame {
    Transform3D::Rows matrix;  // its columns are the object's axes
    Vector3D origin;
  };
  Frame getRelativeOrientationMatrix();  // right-handed also for a mirrored object, and spans the same box

  // --- The grid. Its generator asks for boxes in global metres; dimension 0 to 2 stands for a plane, 3 for space.

  virtual bool hasLocalizedGrid() { return state.localizedGrid != 0; }
  virtual bool isDecomposableForGrid() const { return true; }
  virtual bool hasThinFlags() const { return grid.thinFlags != 0; }
  virtual bool hasThinFlag(uint32_t flags) const { return (grid.thinFlags & flags) == flags; }
  // Either collector may be missing. Without a constraint the object hands over its box, otherwise its constraints.
  virtual void addToGridCollector(GridCollector* boxes, TimeCollector* times);
  virtual void addGridConstraintsToCollector(GridCollector* boxes);
  virtual void applyGridConstraintsToSpace(GridSpace&) {}
  // For programs: the cell sizes that a part wants between its pieces, by global axis; false where it names none.
  virtual bool getGridRefinementData(Vector3D& /*sizes*/) { return false; }
  Origin getKeyPointOrigin() const override { return {getSerial(), getSourceSerial(), getName()}; }
  void addKeyPoints(float position, int axis, std::optional<Side> side) override;
  void markThin(int axis, std::optional<Side> side, float distance) override;

  void leaveGrid();  // the finished one that holds it
  // The innermost finished grid that holds the object, and all that hold it together.
  GeomGridInterface* findRegionObject();
  std::vector<GeomGridInterface*> collectRegionObjects();
  bool isHeldByGrid(const GeomGridInterface& held);
  // The cells of the object within a range, and those that its slope cuts; null when it has none.
  virtual std::unique_ptr<SSSBoxCellIterator> createCellIterator(const ZYNIntBox& range, GeomGridInterface& grid);
  virtual std::unique_ptr<SSSAbstSlopeIterator> createSlopeCellIterator(const ZYNIntBox&, GeomGridInterface&) {
    return nullptr;
  }

  struct InflationBox {
    ZYNDoubleBox box;     // not valid when it has no volume
    bool usable = false;  // has an extent in the dimension
  };
  // Starts it as the object's own box. A run hands its cache to the whole model.
  virtual void resetInflationBox(BoxCache& cache);
  void resetInflationBox() {
    BoxCache cache;
    resetInflationBox(cache);
  }
  virtual InflationBox getInflationBoxForDimension(int dimension) { return getInflationBox(dimension); }
  virtual ZYNDoubleBox getInflatedBox();  // getGlobalBounds, widened by the object's grid constraints
  InflationBox getInflationBox(int dimension) const;
  InflationBox getEffectiveInflationBox(int dimension) const;  // of the space that stands in for it, if any
  std::optional<ZYNDoubleBox> getReferenceGapBox(Side side, int axisIndex);  // between the object and that space
  double getGridConstraintValue(Side side, int globalAxis, const ZYNDoubleBox& box) const;
  // The constraint that holds along a global axis. Reversed: the object's low side is the global high side.
  struct DirectedConstraint {
    GridConstIF* constraint = nullptr;
    bool reversed = false;
  };
  DirectedConstraint constraintAlong(int globalAxis) const;

  // --- Heat, in watts. False when the object has none; `power` is then left alone, or 0.

  virtual bool getTotalPower(double& power, PowerMemo* memo = nullptr);
  virtual bool getFixedPower(double& power);
  // Turns a power per area into a power, where there is an area.
  virtual bool applyAreaFactor(double& power) { return power = 0, false; }
  // Tells the receiver of every junction of a compact network and its power.
  virtual void forEachNetworkValue(zyndata::AttributeResolver&) {}

  // --- Attributes, records and display

  virtual Interface::IProperty* getAttributeOnGlobalFace(uint32_t type, int face) const;
  virtual void fillObjectRecord(ObjectRecord& record, bool global);
  ObjectRecord getObjectRecord(bool global);
  double getEffectiveTransparency() const;  // its own, or that of the nearest ancestor with a value

 protected:
  virtual void moved() {}  // holes and board components fit themselves to their host again
  // Of a flat object, the global side whose cells hold it: 1 low, 3 high, 0 either.
  virtual int getRegionSide() const { return 0; }
  bool isDeactivated() const final { return state.deactivated == 1; }

 private:
  friend PRJComposite;
  void countParentAsRead() const;  // and that it is the parent

  AxisTurn rotation_, orientation_;  // of a copy, the second alone
  PRJComposite* parent_ = nullptr;
};
