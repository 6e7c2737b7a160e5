/*
 * Turns the switched-on sides of a diffuser into fixed flows, driven by a table of four possible
 * jets. Counting, area and building walk that table with the same test, so they agree on which
 * sides exist. The volume flow over the open area gives one speed, kept in a flow record that is
 * reshaped for each jet in turn. Data sets change the record through exchange, and resize leaves
 * the rebuilding for later.
 */
#include "smartparts/GOSquareDiffuser.h"

#include <cmath>
#include <numbers>

#include "attributes/PRJAmbientP.h"
#include "datasets/SquareDiffuserDataSet.h"
#include "smartparts/GOFixedFlow.h"

using zyndata::Change;

// isOn points to a member of the record, so one loop can test the four switches; a nonzero value
// counts as on. A sense of 1 is the far side of the axis, -1 the side at the origin.
struct GOSquareDiffuser::Jet {
  const char* name;
  uint32_t SquareDiffuserRecord::*isOn;
  int index;  // of the axis along which it blows, 0 x, 1 y
  int sense;
};
constexpr GOSquareDiffuser::Jet GOSquareDiffuser::jets[] = {{"X-High Jet", &SquareDiffuserRecord::x0High, 0, 1},
                                                            {"X-Low Jet", &SquareDiffuserRecord::x0Low, 0, -1},
                                                            {"Y-High Jet", &SquareDiffuserRecord::y0High, 1, 1},
                                                            {"Y-Low Jet", &SquareDiffuserRecord::y0Low, 1, -1}};

GOSquareDiffuser::GOSquareDiffuser(const SquareDiffuserRecord& record, PRJAmbientP* ambient) : PartWithAmbient(record) {
  setAttribute(AttributeType::ambient, ambient);
}

GOSquareDiffuser::GOSquareDiffuser(const ObjectRecord& object, const SquareDiffuserRecord& record, PRJAmbientP* ambient)
    : PartWithAmbient(object, record) {
  setAttribute(AttributeType::ambient, ambient);
}

void GOSquareDiffuser::writeReferences(SquareDiffuserRecord& record) const {
  const EntityRecord ambient = getAmbientIdentity();
  record.ambient = ambient.serial;
  // Copying from a string adds no terminator. Clearing the field and copying one character less
  // than it holds keeps the name terminated; a longer name is cut.
  std::fill(std::begin(record.ambientName), std::end(record.ambientName), '\0');
  ambient.getName().copy(record.ambientName, sizeof record.ambientName - 1);
}

uint32_t GOSquareDiffuser::countPrimitives() {
  uint32_t count = 0;
  for (const Jet& jet : jets) count += record_.*jet.isOn != 0;
  return count;
}

bool GOSquareDiffuser::resize(const Vector3D& size) {
  record_.lengthX = static_cast<float>(std::abs(size.x));
  record_.widthY = static_cast<float>(std::abs(size.y));
  record_.thicknessZ = static_cast<float>(std::abs(size.z));
  rebuildLater();
  return true;
}

ZYNDoubleBox GOSquareDiffuser::getLocalBoundingBox() {
  return {0, record_.lengthX, 0, record_.widthY, 0, record_.thicknessZ, false, 3};
}

// With length 0.6, width 0.4 and thickness 0.1, an X-High and a Y-High jet give 0.04 + 0.06 = 0.1.
double GOSquareDiffuser::getOpenArea() const {
  double area = 0;
  for (const Jet& jet : jets) {
    if (record_.*jet.isOn != 0) area += record_.thicknessZ * (jet.index == 0 ? record_.widthY : record_.lengthX);
  }
  return area;
}

void GOSquareDiffuser::makePrimitives() {
  constexpr double noArea = 1e-15, noAngle = 0.001;
  const Vector3D size(record_.lengthX, record_.widthY, record_.thicknessZ);
  const double area = getOpenArea(), angle = record_.jetAngle * std::numbers::pi / 180;
  const bool isAngled = std::abs(record_.jetAngle) > noAngle;
  FixedFlowRecord flow;
  flow.identity.setName(getName());
  flow.flowType = 1;
  // With no open side the speed is 0 instead of a division by zero. A flow of 0.05 over an area of
  // 0.1 gives 0.5.
  flow.flowSpeed = area > noArea ? static_cast<float>(record_.volumeFlowRate / area) : 0;
  flow.flowDirection = isAngled;
  flow.ambient = getAmbientIdentity();

  // A jet is made in the plane of the diffuser and turned to its side.
  for (const auto& [name, isOn, index, sense] : jets) {
    if (record_.*isOn == 0) continue;
    const bool blowsAlongX = index == 0;
    flow.sizeX = static_cast<float>(blowsAlongX ? size.z : size.x);
    flow.sizeY = static_cast<float>(blowsAlongX ? size.y : size.z);
    if (isAngled) {
      // The angle is measured from straight down: 30 degrees on the X-Low side gives x = -0.5 and
      // z = -0.866, and 90 degrees blows level.
      flow.direction = {0, 0, static_cast<float>(-std::cos(angle))};
      flow.direction[static_cast<std::size_t>(index)] = static_cast<float>(sense * std::sin(angle));
    }
    auto jet = std::make_unique<GOFixedFlow>(flow, getAmbient());
    jet->rotateAboutAxis(blowsAlongX ? 'y' : 'x', blowsAlongX ? 90 * sense : -90 * sense);
    Vector3D place;
    // The turn for a high side swings the edge that spans the thickness downwards, so the jet is
    // raised by the thickness as well as moved to the far side. The low sides turn the other way
    // and stay at the origin.
    if (sense > 0) place[index] = size[index], place.z = size.z;
    jet->translateLocal(place);
    jet->setName(name);
    add(std::move(jet));
  }
}

void GOSquareDiffuser::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::SquareDiffuserDataSet*>(&all)) {
    x(set->constructionLengthUnit, record_.lengthUnit, Change::parameter);
    x(set->lengthX0, record_.lengthX, Change::geometry);
    x(set->widthY0, record_.widthY, Change::geometry);
    x(set->thicknessZ0, record_.thicknessZ, Change::geometry);
    x(set->x0High, record_.x0High, Change::geometry);
    x(set->y0High, record_.y0High, Change::geometry);
    x(set->x0Low, record_.x0Low, Change::geometry);
    x(set->y0Low, record_.y0Low, Change::geometry);
    x(set->volRateUnit, record_.volRateUnit, Change::parameter);
    x(set->volumeFlowRate, record_.volumeFlowRate, Change::parameter);
    x(set->angleUnit, record_.angleUnit, Change::parameter);
    x(set->jetAngle, record_.jetAngle, Change::parameter);
    exchangeAmbient(x, set->ambientConditions);
  }
  PartWithAmbient::exchange(x, all);
}
