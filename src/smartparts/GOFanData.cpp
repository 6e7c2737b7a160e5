// How a fan shows its values in a data set and takes them back.
#include "attributes/PRJTransientP.h"
#include "base/ModelMessageSink.h"
#include "data/DataChangeRecord.h"
#include "datasets/FanDataSet.h"
#include "smartparts/GOFan.h"
#include "smartparts/PartChart.h"

using zyndata::Access;
using zyndata::Change;
using zyndata::FanDataSet;
using zyndata::LocationDataSet;

namespace {

// What no setting asks for: an axial fan makes a hub smaller that is as wide as itself, as the sides of a fan can be
// that was rectangular before.
struct ShrunkHub {
  bool isDue;
  double diameter;
};
void load(const ShrunkHub&, double) {}
void keep(const ShrunkHub&, double) {}
bool take(const ShrunkHub& hub, double& diameter) {
  if (hub.isDue) diameter = hub.diameter;
  return hub.isDue;
}

// Nor for this: a turned fan gives off no heat, and blows straight. So one that has its power on or blows at an angle,
// and only now is rectangular or does so, gives up its turn.
struct GivenUpTurn {
  bool isDue;
};
void load(const GivenUpTurn&, uint32_t) {}
void keep(const GivenUpTurn&, uint32_t) {}
bool take(const GivenUpTurn& turn, uint32_t& axis) {
  if (turn.isDue) axis = 0;
  return turn.isDue;
}

}  // namespace

void GOFan::offerSettings(LocationDataSet& set) const {
  Primitive::offerSettings(set);
  zyndata::AttachmentDataSet& attachments = set.getAttachmentDataSet();
  attachments.offer(productFacts(attachments.getAttributeResolver()).mainProduct, {AttributeType::resistance});
  attachments.offer(air_ && dynamic_cast<const FanDataSet*>(&set), {AttributeType::transient});
}

void GOFan::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<FanDataSet*>(&all)) {
    setChartPart(set->curve, *this, {getSerial()}, TypeCode::fanPrimRectangle);
    set->baseMaterial.initAttachment(getBaseMaterial(), false);  // for who gives all values to another fan
  }
  Primitive::fillDataSet(all);
}

void GOFan::refreshDataSet(zyndata::DataSet& set) {
  if (air_) air_->fillCurveDataSet(set);
}

void GOFan::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<FanDataSet*>(&all)) {
    const auto turnAbout = [this](uint32_t axis) { return setRotation({axis, getRotation().degrees}), true; };
    const auto getAxis = [this] { return getRotation().axis; };
    const auto heatsFlat = [this] { return isRectangular() && air_->isPowerOn(); };
    const auto blowsAside = [this] { return isRectangular() && air_->getFlowDirection() != 0; };
    const bool heatedFlat = heatsFlat(), blewAside = blowsAside();
    x(set->fanRotatedAbout,
      Access{getAxis,
             [&](uint32_t axis) {
               uint32_t direction = air_ ? air_->getFlowDirection() : 0;
               if (direction != 0) set->flowType.getModifiedModelValue(direction);  // which is taken next
               return (axis == 0 || direction == 0 || set->holdsPrevious) && turnAbout(axis);
             }},
      Change::geometry);
    x(set->exactAxis, Access{getAxis, turnAbout}, Change::geometry);
    if (air_) air_->exchange(x, *set, *this);
    exchangeDiameters(x, *set);
    exchangeShape(x, *set);
    const bool isNew = (heatsFlat() && !heatedFlat) || (blowsAside() && !blewAside);
    GivenUpTurn turn{isNew && getAxis() != 0 && !set->holdsPrevious};
    x(turn, Access{getAxis, turnAbout}, Change::geometry);
  }
  Primitive::exchange(x, all);
}

// Two lengths, each under the name that it has in a round fan and in a rectangular one.
void GOFan::exchangeDiameters(zyndata::Exchange& x, FanDataSet& set) {
  const bool isUndo = set.holdsPrevious;
  const auto hubFits = [&](double hub, double outer) {
    uint32_t model = shape_.model;
    set.fanModel.getModifiedModelValue(model);  // which is taken next
    return hasSquareHub() && model < deep8FacetsSquareHub ? hub < outer : hubFitsOuter(hub, outer);
  };
  const auto exchangeLength = [&](zyndata::Number& diameter, zyndata::Number& side, double& length, auto fits) {
    for (const bool isSide : {false, true}) {
      x(isSide ? side : diameter,
        Access{[&] { return length; },
               [&](double next) {
                 const bool isRefused = isSide != isRectangular() || !fits(next);
                 if (isRefused && !isUndo) return false;
                 length = next;
                 return true;
               }},
        Change::geometry);
    }
  };
  exchangeLength(set.hubDiameter, set.lengthX0, shape_.hub, [&](double hub) {
    double outer = shape_.outer;
    set.outerDiameter.getModifiedValue(outer);  // which is taken next
    return hubFits(hub, outer);
  });
  exchangeLength(set.outerDiameter, set.lengthY0, shape_.outer,
                 [&](double outer) { return hubFits(shape_.hub, outer); });

  ShrunkHub shrunk{!isUndo && !isRectangular() && shape_.outer <= shape_.hub, shape_.outer / 2};
  x(shrunk,
    Access{[&] { return shape_.hub; },
           [&](double hub) {
             constexpr unsigned hubMadeSmaller = 1;
             shape_.hub = hub;
             ModelMessageSink::post(ModelMessageSink::smartParts, ModelMessageSink::warning, hubMadeSmaller);
           }},
    Change::geometry);
}

void GOFan::exchangeShape(zyndata::Exchange& x, FanDataSet& set) {
  x(set.fanDepth, shape_.depth, Change::geometry);
  x(set.constructionLengthUnit, shape_.lengthUnit, Change::parameter);
  x(set.angleUnit, constructionLengthUnit, Change::parameter);
  const auto canHaveHub = [this](uint32_t model) { return model < deep8FacetsSquareHub || squareHubFits(); };
  x(set.fanModel, zyndata::Checked{shape_.model, canHaveHub}, Change::geometry);
  x(set.fanAngle,
    Access{[this] { return getRotation().degrees; },
           [this](double degrees) {
             setRotation({getRotation().axis, degrees});
           }},
    Change::geometry);
  x(set.primitiveLocation, shape_.isAtFront, Change::geometry);
}

// The sheet shows the hub's material, and gives the cowl the same. Where that had another one, undo brings it back.
void GOFan::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  Interface::IProperty* const base = getBaseMaterial();
  Primitive::applyDataSet(next, previous, record);
  const auto* const own = dynamic_cast<const FanDataSet*>(&next);
  Interface::IProperty* former = nullptr;
  if (own && own->baseMaterial.getModifiedAttachment(former)) setMaterial("base", former);
  if (auto* const kept = dynamic_cast<FanDataSet*>(&previous);
      kept && (kept->getAttachmentDataSet().material.isModified() || getBaseMaterial() != base)) {
    kept->baseMaterial.setAttachment(base, false);
  }
}
