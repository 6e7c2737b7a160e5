/*
 * Works out how much heat each object of a tree gives off, and keeps it in watts by object.
 * `measure` goes through the content first and then lets `measureWhole` decide whether the
 * object's own power replaces that sum, is added to it or is missing. Where it replaces the sum,
 * `shareOut` corrects the values of the pieces, so that parts and pieces agree. On the way, names
 * are gathered of what heats by temperature and of what changes over time.
 */
#include "Heat.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <vector>

#include "PartProblems.h"
#include "attributes/PRJControlP.h"
#include "attributes/PRJSourceP.h"
#include "attributes/PRJThermalP.h"
#include "data/NumericValue.h"
#include "data/TypeSet.h"
#include "geometry/OuterSurface.h"
#include "model/GeometrySearch.h"
#include "smartparts/GORecircDev.h"
#include "smartparts/electronics/GOComponent.h"
#include "smartparts/electronics/GOPCB.h"

namespace {

// They give off what their content does. A net and a node are one thing with several places.
constexpr TypeSet sumsOfContent = (containers | typesOf(TypeKind::smartAssembly) | TypeSet{TypeCode::enclosure}) -
                                  TypeSet{TypeCode::net, TypeCode::networkNode};

// Also keeps `shareOut` from dividing by a content that is next to nothing.
bool isNoHeat(double watts) { return std::abs(watts) < 1e-20; }  // as of the sources of a die without power

// Those of a body that give off its heat, or the body itself.
std::vector<PRJTransfObj*> solidsOf(PRJTransfObj& body) {
  if (!body.asComposite()) return {&body};
  std::vector<PRJTransfObj*> solids = allContentOf(body);
  // The list can end up empty, and its order matters: areas are matched to it by index.
  std::erase_if(solids, [](PRJTransfObj* piece) {
    return piece->state.deactivated == 1 || !piece->attachments().hasKind("thermal");
  });
  return solids;
}

// What leaves through the surface; null for any other thermal behaviour.
const Interface::IProperty* heatFlowOf(const PRJTransfObj& object) {
  const Interface::IProperty* const thermal = object.getAttribute(AttributeType::thermal);
  if (!thermal || !object.offersAttribute(AttributeType::thermal) || thermal->getPower() == 0) return nullptr;
  const uint32_t model = thermal->getThermalModel();
  return model == ThermalModel::powerPerArea || model == ThermalModel::totalPower ? thermal : nullptr;
}

void add(Heat::Names& names, const PRJEntity* heater) {
  if (heater) names.emplace(heater->getName());
}

// Not so one that stands for a cooling unit, which takes out the heat of others.
bool changesTemperature(const PRJRecircDevP& air) {
  enum : uint32_t { byDifference = 0, byExchanger = 2 };
  const uint32_t type = air.getThermalType();
  return type == byExchanger || (type == byDifference && air.getTemperatureRise() != 0);
}

// What heats an object that knows no power; null: nothing. In a controller nothing but the control counts.
const PRJEntity* heaterOf(const PRJTransfObj& object) {
  // The object must have a parent. The order of the checks below decides which one is named if
  // several apply: a fixed temperature on the surface comes before a source.
  if (object.getParent()->getTypeCode() == TypeCode::controller) {
    return object.getAttributeAs<PRJControlP>(AttributeType::control);
  }
  if (const auto* const device = dynamic_cast<const GORecircDev*>(&object)) {
    return changesTemperature(device->getRecircAttribute()) ? device : nullptr;
  }
  const auto* const thermal = object.getAttributeAs<PRJThermalP>(AttributeType::thermal);
  const bool isKept = thermal && thermal->getThermalModel() == ThermalModel::temperature;
  if (isKept && object.offersAttribute(AttributeType::thermal)) return thermal;
  const auto* const source = object.getAttributeAs<PRJSourceP>(AttributeType::source);
  return source && source->isSourceActive(PRJSourceP::temperature) ? source : nullptr;
}

}  // namespace

double Heat::of(const PRJTransfObj& object) const {
  // An object that was not measured answers 0, just as one without heat.
  const auto known = watts_.find(&object);
  return known == watts_.end() ? 0 : known->second;
}

double Heat::spreadOf(const PRJTransfObj& component) const {
  const auto known = spread_.find(&component);
  return known == spread_.end() ? 0 : known->second;
}

double Heat::measure(PRJTransfObj& object) {
  // Returns without an entry, and the content is not visited either.
  if (object.state.deactivated == 1 || object.getAvailabilityMask() == ignoredGeometry) return 0;
  const bool isImpossible = cannotBeBuilt(object);
  double watts = 0;
  for (PRJTransfObj* const child : allContentOf(object)) {
    // Of an object that cannot be built, neither its own power nor its simple pieces count, but
    // content that has content of its own still does.
    const bool standsAlone = child->asComposite() && !child->asComposite()->hasNoChildren();
    if (!isImpossible || standsAlone) watts += measure(*child);
  }
  // Must follow the loop: sharing out rescales what was stored for the children.
  if (!isImpossible) watts = measureWhole(object, watts);
  // Ends here so that a transient is not named where there is no heat to change.
  if (isNoHeat(watts)) return watts_[&object] = 0;
  const auto* const thermal = object.getAttributeAs<PRJThermalP>(AttributeType::thermal);
  const auto* const source = object.getAttributeAs<PRJSourceP>(AttributeType::source);
  if (thermal) add(overTime_, thermal->getTransient());
  if (source) add(overTime_, source->getTransient(PRJSourceP::temperature));
  return watts_[&object] = watts;
}

double Heat::measureWhole(PRJTransfObj& object, double content) {
  const uint32_t type = object.getTypeCode();
  double own = 0;
  // Here the own power comes on top of the content; for the types further down it takes its place.
  if (type == TypeCode::enclosure) return object.getTotalPower(own) ? own + content : content;
  if (sumsOfContent.contains(type)) return content;

  const Interface::IProperty* const flow = heatFlowOf(object);
  if (flow && flow->getThermalModel() == ThermalModel::powerPerArea) {
    const std::vector<double> areas = getOuterAreas(solidsOf(object));
    // With 200 per area and outer areas of 0.004 and 0.006, this gives 2 W.
    own = flow->getPower() * std::accumulate(areas.begin(), areas.end(), 0.);
  } else if (!object.getTotalPower(own)) {
    add(byTemperature_, heaterOf(object));
    // With no power known, the content's heat is passed on, and what may heat the object is noted
    // by name.
    return content;
  }
  const auto* const board = dynamic_cast<const GOPCB*>(object.getParent());
  if (const auto* const component = dynamic_cast<const GOComponent*>(&object); component && board) {
    const double spread = component->getPowerToBoardSide(0) + component->getPowerToBoardSide(1);
    // What goes to the two sides of the board is kept in `spread_` and taken off here: 5 W with 2
    // W to the sides leave 3 W. Nearly equal numbers give a plain 0, not a remainder from
    // rounding.
    own = zyndata::equalNumbers(own, spread) ? 0 : own - spread;
    spread_[&object] = spread;
  }
  if (isNoHeat(own)) return content;
  if (object.asComposite()) shareOut(object, own, content);
  // Replaces the content and is not added to it: pieces with 3 W in a part of 5 W make 5 W, not 8
  // W.
  return own;
}

// A heat flow by the surface that each piece shows, all else by what they have.
void Heat::shareOut(PRJTransfObj& part, double watts, double content) {
  if (heatFlowOf(part)) {
    const std::vector<PRJTransfObj*> solids = solidsOf(part);
    const std::vector<double> areas = getOuterAreas(solids);
    const double sum = std::accumulate(areas.begin(), areas.end(), 0.);
    // 6 W on areas of 1 and 2 give 2 W and 4 W. Without any area nothing is shared out, which also
    // avoids a division by zero.
    for (std::size_t i = 0; i < solids.size() && sum > 0; ++i) watts_[solids[i]] = watts * areas[i] / sum;
  } else if (!isNoHeat(content)) {
    // Keeps the proportions between the pieces: for 5 W in place of 3 W, each is multiplied by 5 /
    // 3.
    for (PRJTransfObj* const piece : allContentOf(part)) scale(*piece, watts / content);
  } else {
    // No piece has heat to go by, so one of them gets all of it.
    const std::vector<PRJTransfObj*> pieces = allContentOf(part);
    const auto first = std::ranges::find_if(  // which stands for the whole part
        pieces, [](const PRJTransfObj* piece) { return piece->getTypeCode() != TypeCode::monitorPoint; });
    if (first != pieces.end()) watts_[*first] = watts;
  }
}

void Heat::scale(PRJTransfObj& object, double factor) {
  const auto known = watts_.find(&object);
  // A piece without heat ends the descent, and what is below it stays as it is.
  if (known == watts_.end() || known->second == 0) return;
  known->second *= factor;
  for (PRJTransfObj* const child : allContentOf(object)) scale(*child, factor);
}

double Heat::outside(PRJTransfObj& object, const ZYNDoubleBox& domain) const {
  const ZYNDoubleBox box = object.computeGlobalBoundingBox();
  const bool isPoint = box.size() == Vector3D();  // as what stands for a rack: its heat is where the rack is
  // An object wholly outside counts with its whole heat, and its content is not asked again, which
  // would count it twice. Otherwise the sum comes from those further down that are outside.
  if (!isPoint && isOutside(box, domain)) return of(object);
  double watts = 0;
  for (PRJTransfObj* const child : allContentOf(object)) watts += outside(*child, domain);
  return watts;
}
