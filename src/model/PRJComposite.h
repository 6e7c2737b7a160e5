// An object that contains others and owns them, in order. It has no shape of its own: its box is that of its content,
// its placement, material and visitors pass through to it. An object is found, taken out and put back by its serial.
//
//   PRJSolidCuboid* block = assembly.addChild(std::make_unique<PRJSolidCuboid>());
#pragma once

#include <concepts>
#include <cstddef>
#include <deque>
#include <memory>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "data/TypeCode.h"
#include "data/TypeSet.h"
#include "model/ChildNaming.h"
#include "model/PRJTransfObj.h"

class ObjectRegistry;

class PRJComposite : public PRJTransfObj, public ChildNaming {
 public:
  PRJComposite();
  explicit PRJComposite(const EntityRecord& record);
  explicit PRJComposite(const ObjectRecord& record);
  PRJComposite(const PRJComposite& other);             // without children
  PRJComposite& operator=(const PRJComposite& other);  // keeps its own children
  ~PRJComposite() override;

  uint32_t getTypeCode() const override { return TypeCode::assembly; }
  PRJComposite* asComposite() override { return this; }
  bool canContainType(uint32_t type) const override;
  void accept(ZYNVisitor& visitor) override;
  std::ostream& print(std::ostream& stream) const override;

  // Each answers the child when it was taken. Refused: null, nothing changed, and the caller still owns it. A composite
  // takes nothing that contains it, and in the project's model only what can be stored there: of a type that it can
  // contain, with a place in space, and under serials that nobody else has.
  template <std::derived_from<PRJTransfObj> T>
  T* addChild(std::unique_ptr<T>&& child) {
    return take(child, std::nullopt);
  }
  template <std::derived_from<PRJTransfObj> T>
  T* insertChild(uint32_t position, std::unique_ptr<T>&& child) {  // an existing position, from 1
    const bool exists = position >= 1 && position <= children_.size();
    return exists ? take(child, position - 1) : nullptr;
  }
  // After the sibling; at the front for null, at the end for one that is no child.
  template <std::derived_from<PRJTransfObj> T>
  T* insertChildAfter(const PRJTransfObj* sibling, std::unique_ptr<T>&& child) {
    return take(child, sibling ? placeAfter(*sibling) : 0);
  }
  // With `keepPlacement` the child stays where it is in global coordinates, and keeps its name.
  template <std::derived_from<PRJTransfObj> T>
  T* adoptChild(std::unique_ptr<T>&& child, bool keepPlacement) {
    if (!keepPlacement || !child) return addChild(std::move(child));
    const Transform3D global = child->getGlobalTransform();
    T* const taken = take(child, children_.size());
    if (taken) placeGlobally(*taken, global);
    return taken;
  }
  using Objects = std::vector<std::unique_ptr<PRJTransfObj>>;
  void addAll(Objects list);  // under the names that they have
  // Takes an object out, anywhere below; it keeps its place in global coordinates. Null when there is none.
  virtual std::unique_ptr<PRJTransfObj> removeChild(const zynserial& serial);
  std::unique_ptr<PRJTransfObj> removeChild(PRJTransfObj& child);  // a direct one
  void releaseChildrenInto(Objects& list);                         // at the end of the list, without a parent

  // What the model holds below it. A smart part answers the primitives that it makes, not what users put into it.
  virtual const Children& children() { return children_; }
  virtual bool hasNoChildren() { return children().empty(); }
  virtual uint32_t getNumberOfChildren() { return static_cast<uint32_t>(children().size()); }
  // What was put in: these objects have names, numbers and nodes, and can be taken out.
  const Children& userChildren() const {
    if (ChangeNumber::isRead()) countChildrenAsRead();
    return children_;
  }
  PRJTransfObj* findChildByType(uint32_t type);
  PRJTransfObj* findChildByPosition(uint32_t position);         // of what was put in, as the searches below
  virtual PRJTransfObj* findBySerial(const zynserial& serial);  // itself, or anywhere below
  virtual PRJTransfObj* findByFullName(std::string_view path);  // the same, by `getPathName`
  virtual uint32_t collectChildrenOfType(std::deque<PRJTransfObj*>& found, uint32_t type);
  void appendDescendants(std::vector<PRJTransfObj*>& list) override;
  // What takes part, without going into the types of `stop`.
  void collectActiveDescendants(const TypeSet& stop, std::vector<PRJTransfObj*>& list);
  bool hasNonMonitorContent();
  struct LevelRange {
    uint32_t lowest, highest;
  };
  std::optional<LevelRange> getChildMarkRange();  // of the grid levels of its active children, if there are any

  // The number of the next child of that name; 0 when the name is free.
  virtual int nextFreeNameIndex(const PRJTransfObj& child) { return nextFreeNameIndex(child, children_); }
  using ChildNaming::nextFreeNameIndex;

  // The material of the composite is that of its content, unless an object has its own.
  bool attachAttribute(Interface::IProperty& attribute, int face = 0) override;
  bool detachAttribute(uint32_t type, int face = 0) override;
  Interface::IProperty* getMaterial() const { return getAttribute(AttributeType::material); }
  void propagateInheritedMaterial() override;

  ZYNDoubleBox getLocalBoundingBox() override;
  ZYNDoubleBox computeGlobalBoundingBox() override;
  ZYNDoubleBox getGlobalExtent() override { return computeGlobalBoundingBox(); }
  ZYNDoubleBox getCachedGlobalBox(BoxCache& cache) override;
  std::unique_ptr<SSSBoxCellIterator> createCellIterator(const ZYNIntBox&, GeomGridInterface&) override {
    return nullptr;
  }
  void propagateTransform() override;
  void removeMirror();  // of its own placement; its content stays where it is
  using PRJTransfObj::resetInflationBox;
  void resetInflationBox(BoxCache& cache) override;  // of its content, too
  bool hasLocalizedGrid() override;
  void moveChildrenToOwnGridSpace();  // in gridding/ObjectNesting.cpp

  // For the roots of the project's model: lists the object and all that joins it from now on, until it leaves. The
  // registry outlives the object. False: it refuses them.
  bool setRegistry(ObjectRegistry* registry);
  // Adds a child that is no part of the model: nobody is asked or told. It is removed as others are.
  template <std::derived_from<PRJComposite> T>
  T* lend(std::unique_ptr<T>&& guest) {
    ObjectRegistry* const model = std::exchange(registry_, nullptr);
    T* const taken = addChild(std::move(guest));
    registry_ = model;
    return taken;
  }

 protected:
  // What classes override for all ways of adding. Without a place: at the end, under a free name when that is wanted.
  virtual bool takeChild(std::unique_ptr<PRJTransfObj>& child, std::optional<std::size_t> place);

  virtual void childLeft(PRJTransfObj& /*child*/) {}       // after it was taken out
  virtual void modelChanged(ObjectRegistry* /*model*/) {}  // that it stands in from now on; null: in none

  const AttachRule* findAttachRule(uint32_t type) const override;
  virtual Interface::IProperty* getMaterialForContent() const { return getMaterial(); }
  // Makes this the parent of an object: its frame and the material that it inherits follow.
  void settle(PRJTransfObj& child, Interface::IProperty* material);

  static Objects copiesOf(const Children& originals);  // each with a serial of its own

  static bool countsInBox(const PRJTransfObj& child);  // not a monitor point, and in the product
  static ZYNDoubleBox boxOf(const Children& list);
  static ZYNDoubleBox globalBoxOf(const Children& list);
  static ZYNDoubleBox globalBoxOf(const Children& list, BoxCache& cache);
  std::ostream& printWith(std::ostream& stream, const Children& list) const;

  void tellModelOfNewShape();  // by a part whose shape follows from others that have changed

  Children children_;  // what was put in

 private:
  friend PRJTransfObj;
  friend ObjectRegistry;
  void countChildrenAsRead() const;
  bool holds(uint32_t type) const;  // in the model, where operations have asked `canContainType` before

  template <class T>
  T* take(std::unique_ptr<T>& child, std::optional<std::size_t> place) {
    T* const object = child.get();
    std::unique_ptr<PRJTransfObj> offered = std::move(child);
    if (object && takeChild(offered, place)) return object;
    offered.release();
    child.reset(object);
    return nullptr;
  }
  void placeGlobally(PRJTransfObj& child, const Transform3D& global);
  std::size_t placeAfter(const PRJTransfObj& sibling) const;
  std::unique_ptr<PRJTransfObj> takeOut(std::size_t index);

  ObjectRegistry* registry_ = nullptr;  // null outside the project's model
};

// Widens a box by another one; a box that is not valid adds nothing. Flat boxes that lie in one plane stay flat.
void uniteBoxes(ZYNDoubleBox& sum, const ZYNDoubleBox& box);
