// The base of the smart parts: fans, heat sinks, boards and their like. A part is a handful of values that stands in
// the model through the primitives it makes from them. They are made when somebody reads them, and made anew after a
// change; the part owns them, and all that hangs on the part reaches them. What users put into a part are its
// `userChildren`, as in any composite.
//
// A change is one of the part's own values, which ends in `rebuildLater`, or of anything else that the last build has
// read, which nobody has to tell it (model/ChangeNumber.h). Only a finished grid keeps pointers to primitives. For
// that, those whose class is the same again stay the objects that they were; all others are replaced.
//
// A part with a record derives from SmartPart, which shows what a new one has to write.
#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "data/Exchange.h"
#include "model/PRJAssembly.h"

inline constexpr uint8_t notOnFaces = 0xFE;  // of an AttachRule: requests hang it on the whole part, never on a face

class GOGenericObject : public PRJComposite {
 public:
  // --- What a part writes

  // One code for each thing that is wrong with its values. A part with problems makes no primitives.
  virtual std::vector<uint32_t> validate() const { return {}; }
  // Takes a size along its own axes, whose signs do not matter. False: refused, and nothing has changed.
  virtual bool resize(const Vector3D& /*size*/) { return false; }
  // The same by the size of its box, for a part that `resize` measures by something else.
  virtual bool resizeBox(const Vector3D& size) { return resize(size); }
  // How many primitives it has or would make; 0 while it has problems. A part that knows answers without making them.
  virtual uint32_t countPrimitives() { return build() ? static_cast<uint32_t>(primitives().size()) : 0; }
  // Writes the values that follow from an attribute of the part into a data set that is being edited.
  virtual void refreshDataSet(zyndata::DataSet&) {}

  // What takes the place of the part when it is taken apart; without an assembly, it cannot be. The attributes belong
  // to the caller and hang on the content of the assembly, which has to go first.
  struct Pieces {
    std::vector<std::unique_ptr<Interface::IProperty>> attributes;
    std::unique_ptr<PRJAssembly> assembly;
  };
  virtual Pieces decompose() { return {}; }

  // --- All that follows has an answer that fits most parts.

  GOGenericObject();
  explicit GOGenericObject(const EntityRecord& record);
  explicit GOGenericObject(const ObjectRecord& record);
  GOGenericObject(const GOGenericObject& other);             // with copies of what users put in
  GOGenericObject& operator=(const GOGenericObject& other);  // which are added to what is here

  uint32_t getTypeCode() const override { return TypeCode::anyPart; }
  bool canContainType(uint32_t) const override { return false; }
  void accept(ZYNVisitor& visitor) override { walkPrimitives(visitor); }
  // Shows the part and its primitives. Visitors that want them call this while they visit the part.
  void walkPrimitives(ZYNVisitor& visitor);
  std::ostream& print(std::ostream& stream) const override;
  void setName(const char* name) override;

  // Whether every part takes attributes of the type, if only for its primitives.
  static bool isHeldForPrimitives(uint32_t attributeType);

  // The primitives

  bool isValid() const { return validate().empty(); }
  bool isBuilt() const { return stage_ == Stage::built && !inputs_.haveChanged(); }
  // Makes the primitives unless they are up to date. False: it cannot, and has none. Whoever asks parts from several
  // threads builds them before.
  bool build();
  void rebuildLater();  // after a change of its own values
  virtual void deletePrimitives();
  // As they stand. A part whose pieces stay from build to build answers with a list of its own.
  virtual const Children& primitives() const { return primitives_; }
  const Children& children() override;  // up to date; none when it cannot build
  bool hasNoChildren() override { return countPrimitives() == 0; }
  uint32_t getNumberOfChildren() override { return countPrimitives(); }

  PRJTransfObj* findBySerial(const zynserial& serial) override;
  uint32_t collectChildrenOfType(std::deque<PRJTransfObj*>& found, uint32_t type) override;  // also inside the content
  void appendDescendants(std::vector<PRJTransfObj*>& list) override;  // the primitives, then what users put in
  void propagateTransform() override;

  // The serial that the primitives carry: of the outermost part that they belong to.
  const ZYNSerial& getOwnerSerial() const { return ownerSerial_ ? *ownerSerial_ : getSerial(); }
  void setOwnerSerial(const ZYNSerial& serial);  // by the part that made this one

  // Attributes and groups, which reach the primitives at once. What a primitive was built with comes first.

  bool attachAttribute(Interface::IProperty& attribute, int face = 0) override;
  bool detachAttribute(uint32_t type, int face = 0) override;
  void setInherited(uint32_t type, Interface::IProperty* attribute, int face = 0) override;
  void propagateInheritedMaterial() override;
  void join(PRJGroup& group) override;
  void leave(GroupKind kind) override;
  void setInheritedGroup(GroupKind kind, PRJGroup* group) override;

  // Size, boxes and grid

  void setRelativeSize(const Vector3D& size, int mode) override;
  void setGlobalSize(const Vector3D& size, int mode) override { takeGlobalSize(size, mode); }
  bool takeGlobalSize(const Vector3D& size, int mode) override;
  // The boxes are those of the primitives. A class that knows its own asks `isValid` first: a part with problems has
  // none. One that the running product does not build has a box.
  bool hasThinFlags() const override;
  // A part that the grid takes as one object follows the space of its own grid.
  Interface::IProperty* getOwnerGridConstraint(int axis, uint32_t mode) const override;
  void reassignChildrenToGridSpace();  // for programs; in gridding/ObjectNesting.cpp

  // Data sets

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void offerSettings(zyndata::LocationDataSet& set) const override;
  bool offersAttribute(uint32_t type, int face = 0) const override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void getFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& group) override;
  bool applyFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& next,
                           zyndata::AttachmentPropertyGroup& previous) override;

 protected:
  void walkUserChildren(ZYNVisitor& visitor);  // what users have put in, but deactivated ones where they do not count

  // --- Making primitives

  virtual void makePrimitives() = 0;
  virtual bool canBuild() const { return isValid(); }
  // Tells the user why the part cannot be built. A part that does so calls `checkProblems` after each change of its own
  // values, which answers whether there are none; when something else makes it impossible, the user is told once.
  virtual void tellProblems() const {}
  bool checkProblems();
  // Adds a primitive, from `makePrimitives` alone. What is attached to it there stays, and counts no use. The answer
  // may be the object that stood there before, which has become like this one.
  template <std::derived_from<PRJTransfObj> T>
  T& add(std::unique_ptr<T> primitive) {
    return static_cast<T&>(takePrimitive(std::move(primitive)));
  }
  template <std::derived_from<PRJTransfObj> T, class... Arguments>
  T& add(std::string_view name, Arguments&&... arguments) {
    EntityRecord identity;
    identity.setName(name);
    if (!std::derived_from<T, GOGenericObject>) identity.serial = getOwnerSerial();  // parts have one of their own
    return add(std::make_unique<T>(identity, std::forward<Arguments>(arguments)...));
  }
  // Keeps an attribute that was made for primitives as long as these.
  template <std::derived_from<Interface::IProperty> A>
  A& generate(std::unique_ptr<A> attribute) {
    A& kept = *attribute;
    generated_.push_back(std::move(attribute));
    return kept;
  }

  // --- Handing down

  // Gives the primitives the heat of the part, at each build and when it changes: all of them the same attribute, or
  // with `shareHeat` a fixed power by their volumes.
  virtual void handDownHeat();
  void shareHeat();
  virtual bool handsDown(uint32_t /*type*/) const { return true; }
  // The face of a primitive that lies on a face of the part; -1: none.
  virtual int childFace(const PRJTransfObj& /*child*/, int face) const { return face; }

  // --- For data sets

  virtual bool showsFaces() const { return true; }  // false: its sheet offers each attribute for the whole part
  // The row of an attribute that hangs on a piece of the part, such as "fin" or "base".
  void exchangePiece(zyndata::Exchange& x, zyndata::AttachmentProperty& setting, AttachKind kind, AttachFace piece);
  // Hangs it there, null takes off what does, and tells the resolver of the setting.
  void attachToPiece(const zyndata::AttachmentProperty& setting, Interface::IProperty* chosen, AttachKind kind,
                     AttachFace piece);

  // What makes a part of plain solids: copies of the primitives with all that shows on them. Attributes of the project
  // stay shared; what the part had made for its primitives is copied, nearly equal powers once.
  Pieces copyPrimitives();

  const AttachRule* findAttachRule(uint32_t type) const override;
  AttachFace faceKey(int face) const override;
  bool attachesByFace() const override { return true; }
  Interface::IProperty* getMaterialForContent() const override { return nullptr; }  // users' objects have their own
  bool takeChild(std::unique_ptr<PRJTransfObj>& child, std::optional<std::size_t> place) override;
  void childLeft(PRJTransfObj&) override { contentChanged(); }

 private:
  enum class Stage : uint8_t {
    changed,  // by itself, and nobody has looked since
    checked,  // the same, but it has no problems with its own values
    building,
    built,
    impossible,  // it has problems
  };

  void contentChanged();  // which nobody else builds on
  void makeAnew();
  void setAside();
  PRJTransfObj& takePrimitive(std::unique_ptr<PRJTransfObj> primitive);
  void addKinds();
  Interface::IProperty* getMaterialForPrimitives() const;
  void handDownAll();
  void takeBackAll();
  void handDown(uint32_t type, int face);
  void handDownTo(PRJTransfObj& child, uint32_t type, int face, Interface::IProperty* attribute) const;
  void handDownGroup(GroupKind kind);
  void handDownSerial();
  void passOnHeat();
  void attributeChanged(uint32_t type, int face);
  Interface::IProperty* attachedTo(uint32_t type, int face) const;
  bool takeSize(const Vector3D& size, int mode, bool global);

  std::vector<std::unique_ptr<Interface::IProperty>> generated_, shares_;  // both end after the primitives
  Children primitives_;
  Objects former_;        // those of the last build, until the next one is done: a finished grid refers to them
  Inputs inputs_, heat_;  // what they, and the heat that they have from the part, were made from
  std::optional<ZYNSerial> ownerSerial_;
  ZYNSerial handedSerial_;  // that the primitives have
  Stage stage_ = Stage::changed;
  bool madeParts_ = false;  // there are parts among the primitives
};
