/*
 * Runs the part that recirculation devices share: finding their openings, building and switching
 * off their primitives, and moving settings to and from data sets and records. The openings are
 * children that make their own faces, while the device itself holds the recirculation primitive
 * and perhaps a thermostat point. Work on faces therefore first collects the openings and then
 * asks each for its face. Faces are brought up to date only when the device has been built, so
 * asking for them does not build it.
 */
#include "smartparts/GORecircDevBase.h"

#include <algorithm>

#include "data/DataChangeRecord.h"
#include "datasets/RecircBaseDataSet.h"
#include "geometry/PRJMonitorPoint.h"
#include "records/RecordExchange.h"
#include "smartparts/GOExtractRectangle.h"
#include "smartparts/GOSupplyRectangle.h"
#include "smartparts/PartChart.h"

using zyndata::Change;
using zyndata::RecircBaseDataSet;

namespace {

template <class Opening>
Opening* firstOf(const PRJComposite::Children& children) {
  // Takes the children in their order and does not look at their state, so a deactivated opening
  // can be the first.
  for (const auto& child : children) {
    if (auto* const opening = dynamic_cast<Opening*>(child.get())) return opening;
  }
  return nullptr;
}

}  // namespace

// Openings

uint32_t GORecircDevBase::countOpeningsOfType(uint32_t type) const {
  return static_cast<uint32_t>(std::ranges::count_if(userChildren(), [type](const auto& child) {
    // With two supplies of which one is deactivated, the count for supplies is 1, though
    // collecting them gives both.
    return child->getTypeCode() == type && child->state.deactivated != 1;
  }));
}

void GORecircDevBase::collectOpenings(std::deque<GORectangle*>& list) const {
  // Appends to the list without clearing it, so a caller can gather from several devices.
  for (const auto& child : userChildren()) {
    if (auto* const opening = dynamic_cast<GORectangle*>(child.get())) list.push_back(opening);
  }
}

void GORecircDevBase::collectOpeningsOfType(std::deque<GORectangle*>& list, uint32_t type) const {
  std::deque<GORectangle*> all;
  collectOpenings(all);
  std::ranges::copy_if(all, std::back_inserter(list), [type](auto* opening) { return opening->getTypeCode() == type; });
}

GOSupplyRectangle* GORecircDevBase::getFirstSupplyOpening() const { return firstOf<GOSupplyRectangle>(userChildren()); }

GOExtractRectangle* GORecircDevBase::getFirstExtractOpening() const {
  return firstOf<GOExtractRectangle>(userChildren());
}

void GORecircDevBase::buildOpenings() {
  std::deque<GORectangle*> openings;
  collectOpenings(openings);
  for (GORectangle* const opening : openings) opening->buildOpening();
}

// An opening that came after the build has no face yet.
template <class Accepts>
void GORecircDevBase::collectFaces(std::deque<PRJRectangle*>& list, Accepts accepts) {
  // If the device has no primitives nothing is built here, and openings that have none either give
  // null below and are left out.
  if (!primitives().empty()) buildOpenings();
  std::deque<GORectangle*> openings;
  collectOpenings(openings);
  for (GORectangle* const opening : openings) {
    PRJRectangle* const face = accepts(*opening) ? opening->getRectanglePrimitive() : nullptr;
    if (face) list.push_back(face);
  }
}

void GORecircDevBase::collectOpeningPrimitives(std::deque<PRJRectangle*>& list) {
  collectFaces(list, [](const GORectangle&) { return true; });
}

void GORecircDevBase::collectOpeningPrimitivesOfType(std::deque<PRJRectangle*>& list, uint32_t type) {
  collectFaces(list, [type](const GORectangle& opening) { return opening.getTypeCode() == type; });
}

std::vector<uint32_t> GORecircDevBase::validate() const {
  std::deque<GORectangle*> openings;
  collectOpenings(openings);
  // Without openings this holds as well, so an empty device is valid and its box has to cope with
  // that.
  const bool isSound = std::ranges::all_of(openings, &GORectangle::hasValidSize);
  return isSound ? std::vector<uint32_t>() : std::vector<uint32_t>{openingWithoutSize};
}

// Primitives

void GORecircDevBase::makePrimitives() {
  // The recirculation primitive has to be added first, because getRecircPrimitive looks only at
  // the front of the list.
  add(createPrimitive());
  if (getRecircAttribute().hasThermostat()) add<PRJMonitorPoint>("Thermostat", thermostatLocation_);
  buildOpenings();
}

void GORecircDevBase::deletePrimitives() {
  GOGenericObject::deletePrimitives();
  std::deque<GORectangle*> openings;
  collectOpenings(openings);
  // Each opening keeps its face among its own primitives, so it has to delete it itself.
  for (GORectangle* const opening : openings) opening->deletePrimitives();
}

PRJRecircDev* GORecircDevBase::getRecircPrimitive() const {
  return primitives().empty() ? nullptr : dynamic_cast<PRJRecircDev*>(primitives().front().get());
}

void GORecircDevBase::deactivatePrimitives() {
  if (PRJRecircDev* const primitive = getRecircPrimitive()) primitive->state.deactivated = 1;
  std::deque<PRJRectangle*> faces;
  collectOpeningPrimitives(faces);
  for (PRJRectangle* const face : faces) face->state.deactivated = 1;
}

bool GORecircDevBase::deactivateOpening(PRJRectangle& face) {
  // Marked before the search below, which would otherwise find this face still active and never
  // report the last one.
  face.state.deactivated = 1;
  std::deque<PRJRectangle*> faces;
  // The face and the opening that made it have different type codes, so the one is translated into
  // the other. With supplies A and B active, switching off A finds B and answers false. Switching
  // off B then finds none, and the extracts go off too.
  collectOpeningPrimitivesOfType(
      faces, face.getTypeCode() == TypeCode::supplyRectangle ? TypeCode::supply : TypeCode::extract);
  if (std::ranges::any_of(faces, [](auto* one) { return one->state.deactivated != 1; })) return false;
  deactivatePrimitives();
  return true;
}

void GORecircDevBase::accept(ZYNVisitor& visitor) {
  visitor.visitGORecircDevBase(*this);
  if (visitor.visitsSmartPartChildren()) walkUserChildren(visitor);
  visitor.leaveGORecircDevBase(*this);
}

// Boxes

ZYNDoubleBox GORecircDevBase::getLocalBoundingBox() {
  if (!isValid()) return {};
  const ZYNDoubleBox box = boxOf(userChildren());
  // A valid device without openings still gets a box, a point at its origin, while an invalid one
  // gets the default box above.
  return box.valid ? box : ZYNDoubleBox(0, 0, 0, 0, 0, 0, false, 3);
}

void GORecircDevBase::resetInflationBox(BoxCache& cache) {
  GOGenericObject::resetInflationBox(cache);
  // The device's box is made from its openings, so their cached boxes have to go together with its
  // own.
  for (const auto& opening : userChildren()) opening->resetInflationBox(cache);
}

// Data sets and records

void GORecircDevBase::ownChart(zyndata::DeviceCurveDataSet& chart) {
  std::deque<GORectangle*> extracts;
  collectOpeningsOfType(extracts, TypeCode::extract);
  std::vector<ZYNSerial> serials;
  // Deactivated extracts are listed too, since collecting does not look at the state.
  for (const GORectangle* const extract : extracts) serials.push_back(extract->getSerial());
  setChartPart(chart, *this, std::move(serials), TypeCode::extract);
}

void GORecircDevBase::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<RecircBaseDataSet*>(&all)) ownChart(set->fanCurve);
  GOGenericObject::fillDataSet(all);
}

void GORecircDevBase::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  getRecircAttribute().exchange(x, all);
  if (auto* const set = dynamic_cast<RecircBaseDataSet*>(&all)) {
    // The thermostat is a point among the primitives, so moving it counts as a change of geometry,
    // whereas its unit is a mere parameter.
    for (int i = 0; i < 3; ++i) x(set->thermostatLocation[i], thermostatLocation_[i], Change::geometry);
    x(set->sensorLengthUnit, sensorLengthUnit_, Change::parameter);
  }
  GOGenericObject::exchange(x, all);
}

void GORecircDevBase::takePlace(const RecirculationRecord& record) {
  const auto& [x, y, z] = record.thermostatLocation;
  thermostatLocation_ = {x, y, z};
  sensorLengthUnit_ = record.sensorLengthUnit;
}

void GORecircDevBase::writePlace(RecirculationRecord& record) const {
  record.identity = getIdentity();
  record.sensorLengthUnit = sensorLengthUnit_;
  // The record holds single precision, so a coordinate of 0.1 comes back from it as about
  // 0.1000000015.
  for (int i = 0; i < 3; ++i) record.thermostatLocation[i] = static_cast<float>(thermostatLocation_[i]);
}

void GORecircDevBase::exchangeRecords(RecordExchange& x) {
  x("thermostatLocation", thermostatLocation_);
  getRecircAttribute().exchangeRecords(x);
}
