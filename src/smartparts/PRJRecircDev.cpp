/*
 * Answers for the openings of a recirculation device by looking up the parent anew on each call,
 * so no stored copy of them can go stale. Counts, areas and searches work under every
 * `GORecircDevBase`, whereas the box, the grid and the printed faces go through `genericDevice`
 * and get nothing from other devices. Apart from that, it holds the attached settings and the
 * state of a running comparison of values.
 */
#include "smartparts/PRJRecircDev.h"

#include <ostream>

#include "attributes/PRJRecircDevP.h"
#include "geometry/PRJExtractRectangle.h"
#include "geometry/PRJMonitorPoint.h"
#include "geometry/PRJSupplyRectangle.h"
#include "smartparts/GORecircDevBase.h"

// Null without a parent or under one of another class, so each caller tests the result first.
GORecircDevBase* PRJRecircDev::device() const { return dynamic_cast<GORecircDevBase*>(getParent()); }

// Goes by the type code and not by the class: a device derived from `GORecircDevBase` with another
// code passes `device` but not this.
GORecircDevBase* PRJRecircDev::genericDevice() const {
  GORecircDevBase* const parent = device();
  return parent && parent->getTypeCode() == TypeCode::recirculationDevice ? parent : nullptr;
}

// Reading and removing the settings use the same two names; a change here has to be made there
// too.
void PRJRecircDev::setRecircDevAttribute(PRJRecircDevP& settings) {
  attachments().attach(&settings, "recircdev", "object");
}

PRJRecircDevP* PRJRecircDev::getRecircDevAttribute() const {
  return dynamic_cast<PRJRecircDevP*>(attachments().find("recircdev", "object"));
}

// The first monitor point among the device's primitives counts as the thermostat; later ones are
// not looked at.
PRJMonitorPoint* PRJRecircDev::getThermostatPoint() const {
  const GORecircDevBase* const parent = device();
  if (!parent) return nullptr;
  for (const auto& child : parent->primitives()) {
    if (auto* const point = dynamic_cast<PRJMonitorPoint*>(child.get())) return point;
  }
  return nullptr;
}

// Openings

uint32_t PRJRecircDev::countSupplies() const { return device() ? device()->countSupplyOpenings() : 0; }

uint32_t PRJRecircDev::countExtracts() const { return device() ? device()->countExtractOpenings() : 0; }

// `openingType` is the code of the opening itself, not that of its face, which `collectOfType`
// takes. Without a device the list stays empty and the area is 0.
float PRJRecircDev::getTotalOpeningArea(uint32_t openingType) const {
  std::deque<PRJRectangle*> faces;
  if (GORecircDevBase* const parent = device()) parent->collectOpeningPrimitivesOfType(faces, openingType);
  float area = 0;
  for (const PRJRectangle* const face : faces) area += face->getArea();
  return area;
}

// The device itself is not built for it, which would put another primitive in the place of this one.
void PRJRecircDev::collectOfType(std::deque<PRJTransfObj*>& list, uint32_t type) const {
  const auto take = [&](PRJTransfObj& object) {
    if (object.getTypeCode() == type) list.push_back(&object);
  };
  // Matches are appended and `list` is not cleared. Under a device, both its primitives and the
  // faces of its openings are tested. Another parent does the search itself, and without a parent
  // nothing is added.
  if (GORecircDevBase* const parent = device()) {
    std::deque<PRJRectangle*> faces;
    parent->collectOpeningPrimitives(faces);
    for (const auto& child : parent->primitives()) take(*child);
    for (PRJRectangle* const face : faces) take(*face);
  } else if (getParent()) {
    getParent()->collectChildrenOfType(list, type);
  }
}

void PRJRecircDev::collectOpeningPrimitives(std::deque<PRJRectangle*>& list) const {
  if (GORecircDevBase* const parent = genericDevice()) parent->collectOpeningPrimitives(list);
}

// Returns the first face with this identity. `type` has to be the code that belongs to `Face`: if
// the cast fails on a match, the result is null and the search does not go on.
template <class Face>
Face* PRJRecircDev::find(const EntityRecord& identity, uint32_t type) const {
  std::deque<PRJTransfObj*> faces;
  collectOfType(faces, type);
  for (PRJTransfObj* const face : faces) {
    if (face->getIdentity() == identity) return dynamic_cast<Face*>(face);
  }
  return nullptr;
}

PRJSupplyRectangle* PRJRecircDev::findSupply(const EntityRecord& identity) const {
  return find<PRJSupplyRectangle>(identity, TypeCode::supplyRectangle);
}

PRJExtractRectangle* PRJRecircDev::findExtract(const EntityRecord& identity) const {
  return find<PRJExtractRectangle>(identity, TypeCode::extractRectangle);
}

// The first value after a reset becomes the one to compare with. Shown 3, 3, 5, 3, it returns
// true, true, false, true, but `hasCommonValue` stays false from the 5 on until
// `resetCommonValue`. Before any value it is true.
bool PRJRecircDev::checkCommonValue(uint32_t value) {
  if (!commonValue_) commonValue_ = value;
  const bool isCommon = value == *commonValue_;
  if (!isCommon) hasCommonValue_ = false;
  return isCommon;
}

// As an object of the model

void PRJRecircDev::accept(ZYNVisitor& visitor) {
  PRJTransfObj::accept(visitor);
  visitor.visitPRJRecircDev(*this);
  visitor.leavePRJRecircDev(*this);
}

bool PRJRecircDev::canContainType(uint32_t type) const {
  return type == TypeCode::monitorPoint || type == TypeCode::extractRectangle || type == TypeCode::supplyRectangle;
}

// Under any other parent, or none, all six bounds are 0.
ZYNDoubleBox PRJRecircDev::getLocalBoundingBox() {
  GORecircDevBase* const parent = genericDevice();
  return parent ? parent->getLocalBoundingBox() : ZYNDoubleBox(0, 0, 0, 0, 0, 0, false, 3);
}

void PRJRecircDev::addToGridCollector(GridCollector* boxes, TimeCollector* times) {
  std::deque<PRJRectangle*> faces;
  collectOpeningPrimitives(faces);
  for (PRJRectangle* const face : faces) face->addToGridCollector(boxes, times);
}

std::ostream& PRJRecircDev::print(std::ostream& stream) const {
  PRJTransfObj::print(stream);
  if (const PRJRecircDevP* const settings = getRecircDevAttribute()) {
    // The cast selects the output operator for `PRJEntity`, whatever the settings class has of its
    // own.
    stream << "Attached PRJRecircDevP - \n" << static_cast<const PRJEntity&>(*settings);
  } else {
    stream << "No Attached PRJRecircDevP\n";
  }
  std::deque<PRJRectangle*> faces;
  collectOpeningPrimitives(faces);
  for (const PRJRectangle* const face : faces) {
    // The label goes into the stream before `print` receives it. Whatever is not an extract
    // rectangle is labelled as a supply.
    face->print(stream << (face->getTypeCode() == TypeCode::extractRectangle ? "Extract - \n" : "Supply - \n"));
  }
  return stream;
}
