// The base of what a layout program knows of a board: boards, their layers and vias, components, heat sinks, cans,
// potting. Each is an assembly of the geometry that stands for it in the model, with the values of the design beside.
// It lies on a side of the board around it, turned by quarters about the board's normal.
//
// A class derives from EDAObject and lists its fields once for its record and once for its data set.
#pragma once

#include <functional>
#include <initializer_list>

#include "data/Exchange.h"
#include "datasets/BoardDesignEnums.h"
#include "datasets/LocationDataSet.h"
#include "model/PRJAssembly.h"

// The direction in which an object's own z axis points, seen from its parent.
namespace BoardSide {
enum : int { top, bottom, lowY, highY, lowX, highX };
}

class EDAAssembly : public PRJAssembly {
 public:
  EDAAssembly() = default;
  explicit EDAAssembly(const EntityRecord& record) : PRJAssembly(record) {}
  explicit EDAAssembly(const ObjectRecord& record) : PRJAssembly(record) {}
  explicit EDAAssembly(const PRJAssembly& other) : PRJAssembly(other) {}  // with copies of its content

  uint32_t rotationCode = 0;  // the quarter turns of the design, 0 to 3; whoever changes it turns the object

  bool canResizeInDirection(int) const override { return false; }
  // Its plain content, but not the design objects in it, which know for themselves.
  bool isLightweightForChild(const PRJTransfObj& child) const override;
  bool offersAttribute(uint32_t type, int face = 0) const override;
  // The geometry that models it, down to the next objects of the design, and the attributes of all that.
  void appendEditedAlong(std::vector<PRJEntity*>& list) override;
  // Takes the content of another one, which stays where it is, and its material. Afterwards it is lightweight.
  virtual void takeChildrenFrom(EDAAssembly& source);

  // --- Placement, in the parent's frame

  virtual int getSide() const;  // a BoardSide
  // Onto the top or the bottom of the board, with the same rotation code. The middle of its content keeps x and y.
  virtual void setSide(int side) { placeOnSide(side); }
  // Turns the object by the difference of two rotation codes, as seen from the side on which it lies.
  void changeRotation(uint32_t from, uint32_t to);
  // Lays it flat on a side, or leans it against an edge. Only what stands on boards is placed, and where there is one.
  void placeOnSide(int side);
  PRJComposite* getReferenceBoard() const;  // that an object stands on: a board, or for a heat sink a component
  // The box of what counts as the object itself, in its own frame; `without` is left out.
  ZYNDoubleBox getContentBox(const PRJTransfObj* without = nullptr) const { return contentBoxOf(*this, without); }
  static bool isContentChild(uint32_t ownerType, uint32_t childType);
  void shiftDescendants(const Vector3D& by);  // against the vector, inside plain assemblies each child by itself
  struct BoxCentre {
    Vector3D centre;
    int axis;  // of a flat box
  };
  BoxCentre getBoxCentreInParent();

 protected:
  // What a changed rotation does to the object.
  enum class Turning { noted, notedWhenMoved, done };
  // The rows of rotation and side. An edit that also moves the object leaves it on its side.
  void exchangePlacement(zyndata::Exchange& x, const zyndata::LocationDataSet& set, Turning turning,
                         zyndata::EDARotationEnum& rotation, zyndata::EDASideEnum* side = nullptr);
  // Another object of the design, as a field that undo brings back to the last bit.
  static auto placeOf(PRJTransfObj& object) {
    return zyndata::Access{[&object] { return zyndata::Place{object.getRelativeTransform()}; },
                           [&object](const zyndata::Place& place) { object.setRelativeTransform(place.transform); }};
  }
  // The steps of an edit, each of which builds on those before it and answers whether it changed anything. Undo takes
  // them in reverse, and redo as they were.
  static void takeInOrder(zyndata::GeometryDataSet& next, zyndata::GeometryDataSet& previous,
                          std::initializer_list<std::function<bool()>> steps);

  // What hangs on the object under the name of one of its pieces. In a smart assembly that is a copy, which has another
  // serial than the design knows.
  Interface::IProperty* findMaterialOf(AttachFace piece, const ZYNSerial& known,
                                       const zyndata::AttributeResolver* resolver) const;
  // The serial of that one; without any the one that the design knows.
  ZYNSerial getMaterialSerial(AttachFace piece, const ZYNSerial& known) const;

  void layFlat(int side);
  void moveToSurface(int side, double distance);  // of the reference board

 private:
  static ZYNDoubleBox contentBoxOf(const PRJComposite& host, const PRJTransfObj* without);
  Vector3D getContentCentre() { return toParentPoint(getContentBox().centre()); }
  ZYNDoubleBox getReferenceBox();
};
