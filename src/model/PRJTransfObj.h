// The base of everything that has a place in the model: primitives, assemblies, smart parts, board objects, and the
// spaces of the grid generator. An object belongs to the composite that contains it, or to whoever holds its
// `std::unique_ptr`. Its coordinates are metres in its parent's frame; a relative transform leads there from its own
// frame, a cumulative one from there to the global frame. Axes are 1 x, 2 y, 3 z; faces 1 +x, 2 -x, 3 +y, 4 -y, 5 +z,
// 6 -z, 7 the slope, 0 the whole object; sides 1 low, 3 high.
#pragma once

#include <array>
#include <cstdint>
#include <iosfwd>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/SSSBoxCellIterator.h"
#include "base/Transform3D.h"
#include "base/ZYNBox.h"
#include "model/AttachRule.h"
#include "model/GridState.h"
#include "model/IProperty.h"
#include "model/KeyPointCreator.h"
#include "model/PRJEntity.h"
#include "model/PRJGroup.h"
#include "model/records/ObjectRecord.h"

class GridCollector;
class GridConstIF;
class PRJComposite;
class TimeCollector;

namespace zyndata {
class AttachmentDataSet;
class AttachmentProperty;
class AttachmentPropertyGroup;
class AttributeResolver;
class DataChangeRecord;
class DataSet;
class Exchange;
class GridConstraintProperty;
}  // namespace zyndata

// What containers found on one walk over the model: their total power, and whether anything in them has one.
using PowerMemo = std::map<ZYNSerial, std::pair<double, bool>>;
// The global boxes that one grid run has worked out.
using BoxCache = std::unordered_map<const PRJTransfObj*, ZYNDoubleBox>;

class PRJTransfObj : public PRJEntity, public KeyPointCreator {
 public:
  PRJTransfObj();
  explicit PRJTransfObj(const EntityRecord& record);
  explicit PRJTransfObj(const ObjectRecord& record);
  PRJTransfObj(const PRJTransfObj& other);             // same serial; no parent, no grid links
  PRJTransfObj& operator=(const PRJTransfObj& other);  // for objects that stand in no container; keeps its grid links

  virtual std::unique_ptr<PRJTransfObj> clone() const = 0;  // with a serial of its own
  virtual uint32_t getTypeCode() const = 0;
  virtual PRJComposite* asComposite() { return nullptr; }
  bool isComposite() { return asComposite() != nullptr; }
  void accept(ZYNVisitor& visitor) override;
  std::ostream& print(std::ostream& stream) const override;

  ObjectState state;
  GridState grid;
  uint32_t constructionLengthUnit = 0;  // a second display unit, for the classes that have one

  // What the class is and allows.
  virtual bool hasVolume() const { return false; }
  virtual bool canResizeInDirection(int /*direction*/) const { return true; }
  virtual bool canDecompose() const { return false; }
  virtual bool canContainType(uint32_t /*type*/) const { return false; }
  virtual bool canBeDeactivated() const { return true; }
  virtual bool isLightweight() const { return false; }
  virtual void setLightweight(bool) {}
  virtual bool isLightweightForChild(const PRJTransfObj&) const { return isLightweight(); }
  virtual uint32_t getSolidRegionCode() const { return 1; }
  // The object that stands for this one, which a part may have generated.
  virtual PRJTransfObj* getRepresentative() { return this; }
  // Appends all that is below the object, each container before its content.
  virtual void appendDescendants(std::vector<PRJTransfObj*>&) {}

  // The tree.
  PRJComposite* getParent() const { return parent_; }
  uint32_t getSiblingPosition() const;  // 1-based place in the parent, 0 without one
  PRJTransfObj* findAncestorOfType(uint32_t type) const;
  bool hasAncestor(const zynserial& serial) const;
  bool isSelfOrDescendantOf(const PRJTransfObj& ancestor) const;
  // Not deactivated or ignored, nor is any object around it.
  bool isEffectivelyActive() const;
  bool isIgnoredAssembly() const;
  // Names joined by "->", from the nearest assembly, itself included, or else from the root.
  std::string getPathName() const;

  // Placement in the parent's frame.
  const Transform3D& getRelativeTransform() const { return relative_; }
  const Transform3D& getCumulativeTransform() const { return cumulative_; }
  Transform3D getGlobalTransform() const { return relative_ * cumulative_; }
  void setRelativeTransform(const Transform3D& transform);  // the one place where it changes
  void composeRelativeTransform(const Transform3D& step) { setRelativeTransform(relative_ * step); }
  void applyTransform(const Transform3D& step);
  void resetTransform();
  void translateLocal(const Vector3D& by) { applyTransform(Transform3D::makeTranslation(by)); }
  void scaleLocal(const Vector3D& factors) { applyTransform(Transform3D::makeScaling(factors)); }
  void rotateAboutLine(const Vector3D& direction, const Vector3D& point, double degrees) {
    applyTransform(Transform3D::makeRotation(direction, point, degrees));
  }
  void rotateAboutAxis(char letter, double degrees);
  void mirror(const Vector3D& normal, const Vector3D& point) { applyTransform(Transform3D::makeMirror(normal, point)); }
  void setPosition(const Vector3D& corner);  // of the extent box; does not call `moved`
  void moveOriginTo(const Vector3D& point) { translateLocal(point - getRelativeOrigin()); }

  // The same in global coordinates: the step is carried into the parent's frame.
  void applyGlobalTransform(const Transform3D& step);
  void translate(const Vector3D& by) { applyGlobalTransform(Transform3D::makeTranslation(by)); }
  void scale(const Vector3D& factors) { applyGlobalTransform(Transform3D::makeScaling(factors)); }
  void rotate(const Vector3D& direction, const Vector3D& point, double degrees) {
    applyGlobalTransform(Transform3D::makeRotation(direction, point, degrees));
  }
  void mirrorGlobal(const Vector3D& normal, const Vector3D& point) {
    applyGlobalTransform(Transform3D::makeMirror(normal, point));
  }
  void applyGlobalTransformOf(const PRJTransfObj& other) { applyGlobalTransform(other.getGlobalTransform()); }
  void moveGlobalOriginTo(const Vector3D& point) { translate(point - getGlobalOrigin()); }
  virtual void setGlobalPosition(const Vector3D& corner);

  // Where the parent stands. Whoever changes it lets the object hand it down.
  void setCumulativeTransform(const Transform3D& transform) { cumulative_ = transform; }
  void setCumulativeFromParent(const PRJTransfObj& parent) { cumulative_ = parent.getGlobalTransform(); }
  virtual void propagateTransform() {}  // containers hand it down, sloped shapes renew their plane

  // Size, by the classes that can be resized; the mode chooses the point that stays.
  virtual void setRelativeSize(const Vector3D& /*size*/, int /*mode*/) {}
  virtual void setGlobalSize(const Vector3D& /*size*/, int /*mode*/) {}
  virtual void adjustGlobalSize(const Vector3D& size, int mode) { setGlobalSize(size, mode); }
  // Moves two faces of the global extent box by the distances along their axes.
  struct Face {
    int axis, side;
  };
  virtual void stretchFaces(const Vector3D& distances, Face first, Face second);
  void resizeAndMoveGlobal(const Vector3D& factors, const Vector3D& displacements);  // a factor 0 keeps the size

  // Objects flattened to one of their faces or to their middle.
  virtual bool canCollapse() const { return false; }
  virtual void setCollapse(int /*to*/, int /*direction*/) {}
  virtual void clearCollapse() {}
  virtual int getCollapsedTo() const { return 0; }  // 0 not collapsed, 1 low, 2 middle, 3 high
  virtual int getCollapseDirection() const { return 1; }
  virtual int getGlobalCollapseDirection() const { return 1; }
  virtual bool isCollapsedSideOne() const { return false; }

  // The turn of a collapsed face.
  const AxisTurn& getRotation() const { return rotation_; }
  void setRotation(const AxisTurn& turn) { rotation_ = orientation_ = turn; }
  virtual void addRotation(double /*degrees*/) {}  // told to objects that keep an angle of their own
  Transform3D getOrientation() const;
  virtual Transform3D getEffectiveGlobalRotation() const;
  Transform3D getRelativeRotation() const { return relative_.normalizedRotation(); }
  Transform3D getCumulativeRotation() const { return cumulative_.normalizedRotation(); }
  Transform3D getGlobalRotation() const { return relative_.rotationOnly() * cumulative_.rotationOnly(); }

  // Mirrored placements, which other programs do not know.
  bool isMirrored() const;
  void flipRelativeColumn(int axis) { relative_.flipColumn(axis); }
  void flipRelativeTranslation(int axis) { relative_.flipTranslation(axis); }
  struct Frame {
    Transform3D::Rows matrix;  // its columns are the object's axes
    Vector3D origin;
  };
  Frame getRelativeOrientationMatrix();  // right-handed, and spans the same box
  int getRelativeAxisMapping() const { return isMirrored() ? 2 : 0; }
  void correctAngleForMirror(AxisTurn& turn) const;
  uint32_t swapSenseForMirror(uint32_t sense) const;

  // Codes, points, directions and boxes between the frames. Codes and directions follow the rotation alone.
  int toGlobalFace(int face) const { return getGlobalRotation().transformFace(face); }
  int toLocalFace(int face) const;
  Transform3D::AxisImage toGlobalAxis(int axis) const { return getGlobalRotation().transformAxis(axis); }
  Transform3D::AxisImage toLocalAxis(int axis) const;
  int toGlobalSide(int axis, int side) const { return getGlobalRotation().transformSide(side, axis); }
  Vector3D toGlobalPoint(const Vector3D& point) const { return parentToGlobalPoint(toParentPoint(point)); }
  Vector3D toLocalPoint(const Vector3D& point) const { return getGlobalTransform().inverse().transformPoint(point); }
  Vector3D toParentPoint(const Vector3D& point) const { return relative_.transformPoint(point); }
  Vector3D parentToGlobalPoint(const Vector3D& point) const { return cumulative_.transformPoint(point); }
  Vector3D toGlobalDirection(const Vector3D& v) const { return getGlobalRotation().transformDirection(v); }
  Vector3D toLocalDirection(const Vector3D& v) const { return getGlobalRotation().inverse().transformDirection(v); }
  Vector3D toParentDirection(const Vector3D& v) const { return relative_.rotationOnly().transformDirection(v); }
  Vector3D parentToGlobalDirection(const Vector3D& v) const { return cumulative_.rotationOnly().transformDirection(v); }
  Vector3D toEffectiveGlobalDirection(const Vector3D& v) const {
    return getEffectiveGlobalRotation().rotationOnly().transformDirection(v);
  }
  ZYNDoubleBox toGlobalBox(const ZYNDoubleBox& box) const { return box.transformed(getGlobalTransform()); }
  ZYNDoubleBox toLocalBox(const ZYNDoubleBox& box) const { return box.transformed(getGlobalTransform().inverse()); }

  // Boxes. Not const, since a smart part first builds its primitives.
  virtual ZYNDoubleBox getLocalBoundingBox() = 0;
  ZYNDoubleBox getBoxInParent() { return getLocalBoundingBox().transformed(relative_); }
  ZYNDoubleBox getGlobalBox() { return toGlobalBox(getLocalBoundingBox()); }
  virtual ZYNDoubleBox getRelativeExtentBox() { return getBoxInParent(); }       // before it was collapsed
  virtual ZYNDoubleBox computeGlobalExtentBox() { return getGlobalBox(); }       // the same
  virtual ZYNDoubleBox computeGlobalBoundingBox() { return getGlobalBox(); }     // of what takes part
  virtual ZYNDoubleBox getGlobalExtent() { return computeGlobalExtentBox(); }    // what inflations refer to
  virtual ZYNDoubleBox getGlobalBounds() { return computeGlobalBoundingBox(); }  // with what belongs to it
  virtual ZYNDoubleBox getCachedGlobalBox(BoxCache& cache);
  virtual void clearCachedGeometry() {}
  virtual Vector3D getRelativeOrigin() const { return toParentPoint({}); }
  Vector3D getGlobalOrigin() const { return parentToGlobalPoint(getRelativeOrigin()); }
  Vector3D getRelativeSize() { return getBoxInParent().size(); }
  Vector3D getGlobalSize() { return getBoxInParent().transformed(cumulative_).size(); }
  virtual Vector3D getRelativeExtentSize() { return getRelativeExtentBox().size(); }
  Vector3D getGlobalExtentSize() { return computeGlobalExtentBox().size(); }
  Vector3D getUnscaledExtentSize();  // in the object's own scale

  // The cells of the object within a range, and those that its slope cuts; null when it has none.
  virtual std::unique_ptr<SSSBoxCellIterator> createCellIterator(const ZYNIntBox& range, GeomGridInterface& grid);
  virtual std::unique_ptr<SSSBoxCellIterator> createSlopeCellIterator(const ZYNIntBox&, GeomGridInterface&) {
    return nullptr;
  }

  // Attributes by type and face, as the class's table of rules has them; what it does not list is refused.
  virtual bool canAttachAttribute(uint32_t type, int face = 0) const;
  virtual bool attachAttribute(Interface::IProperty& attribute, int face = 0);
  virtual bool detachAttribute(uint32_t type, int face = 0);
  virtual Interface::IProperty* getAttribute(uint32_t type, int face = 0) const;
  virtual int getAttributeOrigin(uint32_t type, int face = 0) const;  // an AttributeOrigin
  virtual Interface::IProperty* getAttributeOnGlobalFace(uint32_t type, int face) const;
  // Attaches, or detaches for null.
  void setAttribute(uint32_t type, Interface::IProperty* attribute, int face = 0) {
    attribute ? attachAttribute(*attribute, face) : detachAttribute(type, face);
  }
  template <class A>  // the attribute's own class; null when it is another one
  A* getAttributeAs(uint32_t type, int face = 0) const {
    return dynamic_cast<A*>(getAttribute(type, face));
  }
  struct Attachment {
    Interface::IProperty* attribute;
    bool inherited;  // a material that the parent hands down
  };
  Attachment getAttachmentFor(uint32_t type) const;  // of the whole object
  bool collectFaceAttributes(uint32_t type, std::map<int, Interface::IProperty*>& byFace) const;
  bool hasAttributeOfType(uint32_t type) const;
  virtual void setInheritedMaterial(Interface::IProperty* material);
  virtual void propagateInheritedMaterial() {}

  // Groups.
  virtual bool canJoin(GroupKind kind) const { return attachments().hasKind(keyOf(kind)); }
  virtual void join(PRJGroup& group) { attachments().attach(&group, keyOf(group.getKind()), "object"); }
  virtual void leave(GroupKind kind) { attachments().detach(keyOf(kind), "object"); }
  PRJGroup* getGroup(GroupKind kind) const;
  // Whether it may be in a cold and in a hot aisle at once.
  virtual bool allowsColdAndHotAisle() const { return false; }
  virtual bool allowsColdAndHotAisleSub() const { return false; }

  // Grid constraints, one for each axis and analysis. `mode` is an availability mask, of which only the electromagnetic
  // analysis alone makes a difference.
  virtual bool canHaveGridConstraint() const;
  virtual void attachGridConstraint(Interface::IProperty& constraint, int axis);
  virtual void detachGridConstraint(int axis, uint32_t mode);
  void replaceGridConstraint(Interface::IProperty& constraint, int axis);
  // The constraint that a smart part hands to the primitives it makes.
  virtual Interface::IProperty* getOwnerGridConstraint(int /*axis*/, uint32_t /*mode*/) const { return nullptr; }
  Interface::IProperty* getGridConstraintAttribute(int axis, uint32_t mode) const;
  GridConstIF* getGridConstraint(int axis, uint32_t mode) const;
  // For the running product, by axis index; an entry that is there already stays.
  bool collectGridConstraints(std::array<GridConstIF*, 3>& constraints) const;

  // The constraint that holds along a global axis. Reversed: the object's low side is the global high side.
  struct DirectedConstraint {
    GridConstIF* constraint = nullptr;
    bool reversed = false;
  };
  DirectedConstraint constraintAlong(int globalAxis) const;

  // The grid. Its generator asks for boxes in global metres; dimension 0 to 2 stands for a plane, 3 for space.
  Origin getKeyPointOrigin() const override { return {getSerial(), getSourceSerial(), getName()}; }
  void addKeyPoints(float position, int axis, std::optional<int> side) override;
  void markThin(int axis, std::optional<int> side, float distance) override;
  virtual bool hasThinFlags() const { return grid.thinFlags != 0; }
  virtual bool hasThinFlag(uint32_t flags) const { return (grid.thinFlags & flags) == flags; }
  virtual bool hasLocalizedGrid() { return state.localizedGrid != 0; }
  virtual bool isDecomposableForGrid() const { return true; }
  virtual void applyGridConstraintsToSpace(GridSpace&) {}
  virtual uint32_t getGridRefinementData() const { return 0; }
  // Either collector may be missing. Without a constraint the object hands over its box, otherwise its constraints.
  virtual void addToGridCollector(GridCollector* boxes, TimeCollector* times);
  virtual void addGridConstraintsToCollector(GridCollector* boxes);
  // The innermost finished grid that holds the object, and all that hold it together.
  GeomGridInterface* findRegionObject();
  std::vector<GeomGridInterface*> collectRegionObjects();
  bool isHeldByGrid(const GeomGridInterface& held);

  struct InflationBox {
    ZYNDoubleBox box;     // not valid when it has no volume
    bool usable = false;  // has an extent in the dimension
  };
  virtual void resetInflationBox();
  virtual InflationBox getInflationBoxForDimension(int dimension) { return getInflationBox(dimension); }
  InflationBox getInflationBox(int dimension) const;
  InflationBox getEffectiveInflationBox(int dimension) const;  // of the space that stands in for it, if any
  std::optional<ZYNDoubleBox> getReferenceGapBox(int side, int axisIndex);  // between the object and that space
  virtual ZYNDoubleBox getInflatedBox();                                    // widened by its grid constraints
  double getGridConstraintValue(int side, int globalAxis, const ZYNDoubleBox& box) const;

  // Heat, in watts. False when the object has none; `power` is then left alone, or 0.
  virtual bool getTotalPower(double& power, PowerMemo* memo = nullptr);
  virtual bool getFixedPower(double& power);
  // Turns a power per area into a power, where there is an area.
  virtual bool applyAreaFactor(double& power) { return power = 0, false; }

  // Values, shown and taken by a location data set. Applying gives the previous ones to `previous`, which then undoes
  // the change. A class lists its own values in `exchange` and ends with its base's; it overrides `fillDataSet` to
  // switch off what it does not offer, and `applyDataSet` for steps that are no values.
  virtual void fillDataSet(zyndata::DataSet& set);
  virtual void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record);
  virtual void exchange(zyndata::Exchange& x, zyndata::DataSet& set);
  double getEffectiveTransparency() const;  // its own, or that of the nearest ancestor with a value
  void resizeTo(const Vector3D& size) { setRelativeSize(size, 1); }

  // The attributes alone. What is told to somebody goes to the resolver of the settings.
  void fillAttachmentDataSet(zyndata::AttachmentDataSet& set);
  void applyAttachmentDataSet(zyndata::AttachmentDataSet& next, zyndata::AttachmentDataSet& previous,
                              zyndata::DataChangeRecord& record);
  // Takes a changed attribute of the whole object, whatever data set the setting stands in. True when something
  // changed; the caller marks the record. Choosing the material that is handed down changes nothing, but undo makes it
  // the object's own again.
  bool exchangeAttachment(zyndata::AttachmentProperty& next, zyndata::AttachmentProperty& previous,
                          bool isUndo = false);
  // Attaches, or detaches for null, and tells the resolver. False: the object does not carry that type.
  bool notifyAttachmentChange(Interface::IProperty* attribute, uint32_t type, zyndata::AttributeResolver* resolver,
                              int face);
  // Of all faces at once and of each face.
  virtual void getFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& group);
  virtual bool applyFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& next,
                                   zyndata::AttachmentPropertyGroup& previous);
  void fillGridConstraintProperty(zyndata::GridConstraintProperty& group);
  bool applyGridConstraintProperty(zyndata::GridConstraintProperty& next, zyndata::GridConstraintProperty& previous,
                                   zyndata::DataChangeRecord& record);
  void applyAxisGridConstraint(zyndata::GridConstraintProperty& next, zyndata::GridConstraintProperty& previous,
                               Interface::IProperty* attribute, int axis, bool notify);
  // Objects that have an attribute as a whole where others have it by face.
  void fillAttachmentProperty(uint32_t type, zyndata::AttachmentPropertyGroup& group);
  bool applyAttachmentProperty(uint32_t type, zyndata::AttachmentPropertyGroup& next,
                               zyndata::AttachmentPropertyGroup& previous);
  // Makes the slope's own attribute that of the whole object.
  Interface::IProperty* promoteFaceSevenAttachment(uint32_t type, zyndata::AttachmentPropertyGroup& group);
  // A face's attribute that hangs on the object itself; null where the material brings it, or the parent.
  Interface::IProperty* getOwnAttribute(uint32_t type, int face) const;

  // Tells the receiver of every junction of a compact network and its power.
  virtual void forEachNetworkValue(zyndata::AttributeResolver&) {}

  virtual void fillObjectRecord(ObjectRecord& record, bool global);
  ObjectRecord getObjectRecord(bool global);

 protected:
  // Of a flat object, the global side whose cells hold it: 1 low, 3 high, 0 either.
  virtual int getRegionSide() const { return 0; }
  virtual void moved() {}  // holes and board components fit themselves to their host again

  // The row of a type, in the table of the class or of its bases; null: not carried.
  virtual const AttachRule* findAttachRule(uint32_t /*type*/) const { return nullptr; }
  virtual bool attachesByFace() const { return false; }  // whether any row does
  virtual AttachFace faceKey(int face) const;

  static constexpr AttachKind keyOf(GroupKind kind) { return groupKeys[static_cast<std::size_t>(kind)]; }

 private:
  friend PRJComposite;

  Transform3D relative_, cumulative_;
  AxisTurn rotation_, orientation_;  // of a copy, the second alone
  PRJComposite* parent_ = nullptr;
  mutable uint32_t siblingPosition_ = 0;  // where the parent last saw it
};

// A name as "Block:12": what stands before the number, and the number; -1 and the whole name when there is none.
struct NumberedName {
  std::string_view base;
  int number = -1;
};
NumberedName splitNameIndex(std::string_view name);

// Removes the character from the start (mode 0), the end (1) or both (2). A text of nothing else stays as it is.
std::string_view trimString(std::string_view text, int mode, char character);
