/*
 * Puts single values and lists into parts that are found by serial. Most methods hand `onObject`
 * the class that the object must have and a lambda that makes the change; floating-point numbers
 * that are to be stored are first checked for being finite, and refused with 0. The two methods
 * for values from the solver find their object themselves and go through `replaceValue`, which
 * marks the project as modified only for a real difference. Where links, junctions or die sources
 * go, the observer is told before the change, while the old state can still be read.
 */
#include "project/operations/PartParameters.h"

#include <algorithm>
#include <array>

#include "base/CutText.h"
#include "base/NearlyEqual.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkNode.h"
#include "records/FiniteRecord.h"
#include "smartparts/GOCRACUnit.h"
#include "smartparts/GOExtractRectangle.h"
#include "smartparts/GOFan.h"
#include "smartparts/electronics/GONetwork.h"

namespace {

// Passed to `onObject` as its status throughout, so that an object of another class is no error to
// report. Only the two solver methods fail with `missing`.
constexpr uint32_t silent = ProjectStatus::none;

}  // namespace

// Fans and recirculation devices

int PartParameters::addFanCurvePoint(const zynserial& serial, CurvePoint point) {
  // A fan takes the point as a list of one, with the check that `setFanCurve` makes; anything else
  // is tried as a recirculation device below.
  if (findObject<GOFan>(serial)) return setFanCurve(serial, {&point, 1});
  if (!hasFiniteNumbers(point)) return 0;
  return onObject<GORecircDevBase>(
      serial, [&](auto& device) { device.addFanCurvePoint(point); }, silent);
}

int PartParameters::clearFanCurve(const zynserial& serial) {
  return onObject<GOFan>(
      serial, [](auto& fan) { fan.clearCurve(); }, silent);
}

int PartParameters::setFanCurve(const zynserial& serial, std::span<const CurvePoint> points) {
  // One bad point refuses the whole list before any is added. An empty list passes. The old curve
  // is not cleared here, so a caller that wants only the new points calls `clearFanCurve` first.
  if (!std::ranges::all_of(points, hasFiniteNumbers<CurvePoint>)) return 0;
  return onObject<GOFan>(
      serial, [&](auto& fan) { fan.addCurvePoints(points); }, silent);
}

int PartParameters::addCRACCapacityPoint(const zynserial& serial, CurvePoint point) {
  if (!hasFiniteNumbers(point)) return 0;
  return onObject<GOCRACUnit>(
      serial, [&](auto& unit) { unit.getRecircAttribute().addCapacityPoint(point); }, silent);
}

// Returns 1 both for a value that was stored and for one that was nearly the same already, so the
// result does not tell whether anything was written. If 20 is present and 20 comes again,
// `modified` stays as it was.
template <class Part>
int PartParameters::replaceValue(Part& part, float present, float value, void (Part::*set)(float)) {
  if (!hasFiniteNumbers(value)) return 0;
  if (nearlyEqual(present, value)) return 1;
  // Set by hand, since this path does not go through `onObject`.
  state.modified = 1;
  (part.*set)(value);
  return 1;
}

// The value belongs either to the fan itself or to the device around an extract. Fans are dealt
// with first, because the test of the type code below lets only extracts through.
int PartParameters::setOperatingPressure(const zynserial& serial, float pressure) {
  PRJTransfObj* const object = findObject(serial);
  if (!object) return 0;
  if (auto* const fan = dynamic_cast<GOFan*>(object)) {
    PRJFanP* const air = fan->getFanAttribute();
    // A fan without this attribute has nowhere to keep the pressure; that counts as done, and the
    // number is not even checked.
    return air ? replaceValue(*air, air->getOperatingPressure(), pressure, &PRJFanP::setOperatingPressure) : 1;
  }
  if (object->getTypeCode() != TypeCode::extract) return state.fail(ProjectStatus::missing);
  auto* const device = dynamic_cast<GORecircDevBase*>(object->getParent());
  // An extract that stands in no device gives 0 without a status, unlike an object of the wrong
  // type.
  if (!device) return 0;
  return replaceValue(*device, device->getOperatingPressure(), pressure, &GORecircDevBase::setOperatingPressure);
}

int PartParameters::setCRACUnitValue(const zynserial& serial, float power) {
  PRJTransfObj* const object = findObject(serial);
  if (!object) return 0;
  // A missing parent ends here too, as the cast of null is null. A device that is no cooling unit
  // passes this test and gets 0 below, without a status.
  if (!dynamic_cast<GORecircDevBase*>(object->getParent())) return state.fail(ProjectStatus::missing);
  auto* const unit = dynamic_cast<GOCRACUnit*>(object->getParent());
  if (!unit) return 0;
  PRJCRACUnitP& air = unit->getRecircAttribute();
  return replaceValue(air, air.getRequestedPower(), power, &PRJCRACUnitP::setRequestedPower);
}

// Dies

int PartParameters::addDieSource(const zynserial& serial, const DieSourceRow& source) {
  const std::array numbers{source.xStart, source.xEnd, source.yStart, source.yEnd, source.power};
  if (!hasFiniteNumbers(numbers)) return 0;
  return onObject<GODie>(
      serial,
      [&](auto& die) {
        // The caller's row is const, so the shortened name goes into a copy.
        DieSourceRow kept = source;
        kept.name = cutText(source.name, DieSourceRow::longestName, "the name of a source");
        die.appendDiscreteRow(kept);
      },
      silent);
}

int PartParameters::addDieValue(const zynserial& serial, double power) {
  if (!hasFiniteNumbers(power)) return 0;
  // The power comes without a position: the order of the calls decides which cell it belongs to.
  return onObject<GODie>(
      serial, [&](auto& die) { die.appendTotalCoverageCell(power); }, silent);
}

int PartParameters::clearDieSources(const zynserial& serial) {
  return onObject<GODie>(
      serial,
      [&](auto& die) {
        // Told first, while the rows and cells are still there. Both kinds go, whichever the
        // record has in force.
        tell(&ProjectObserver::dieSourcesClearing, die);
        die.clearDiscreteRows();
        die.clearTotalCoverageCells();
      },
      silent);
}

int PartParameters::setDieValues(const zynserial& serial, std::span<const double> powers) {
  if (!std::ranges::all_of(powers, hasFiniteNumbers<double>)) return 0;
  return onObject<GODie>(
      serial,
      [&](auto& die) {
        // The record decides where the powers go: source type 0 takes them as discrete sources, 1
        // as cells. With another source type, or a dissipation type other than 1, the die stays as
        // it is.
        const DieRecord record = die.getRecord();
        if (record.dissipationType != 1) return;
        if (record.sourceType == 0) die.setDiscretePowers(powers);
        if (record.sourceType != 1) return;
        // The powers are appended, so the old cells must go first; otherwise a second call with 4
        // powers would leave 8 cells.
        die.clearTotalCoverageCells();
        die.appendTotalCoveragePowers(powers);
      },
      silent);
}

// Networks of packages

int PartParameters::addNetworkLink(const zynserial& serial, const NetworkLinkSpec& link) {
  if (!hasFiniteNumbers(link)) return 0;
  return onObject<GONetwork>(
      serial,
      [&](auto& package) {
        tell(&ProjectObserver::networkLinkChanging, package, link);
        package.addLink(link);
        tell(&ProjectObserver::networkChanged, package);
      },
      silent);
}

int PartParameters::setNetworkLinkValue(const zynserial& serial, const NetworkLinkSpec& link) {
  if (!hasFiniteNumbers(link)) return 0;
  return onObject<GONetwork>(
      serial,
      [&](auto& package) {
        package.setLinkResistance(link);
        tell(&ProjectObserver::networkChanged, package);
      },
      silent);
}

int PartParameters::removeNetworkLink(const zynserial& serial, const NetworkLinkSpec& link) {
  return onObject<GONetwork>(
      serial,
      [&](auto& package) {
        tell(&ProjectObserver::networkLinkChanging, package, link);
        package.removeLink(link);
        tell(&ProjectObserver::networkChanged, package);
      },
      silent);
}

int PartParameters::setNetworkNode(const zynserial& serial, const NetworkJunctionSpec& junction) {
  if (!hasFiniteNumbers(junction)) return 0;
  return onObject<GONetwork>(
      serial, [&](auto& package) { package.setJunctionPower(junction.junctionId, junction.power); }, silent);
}

int PartParameters::replaceNetworkNode(const zynserial& serial, const NetworkJunctionSpec& junction) {
  if (!hasFiniteNumbers(junction)) return 0;
  return onObject<GONetwork>(
      serial,
      [&](auto& package) {
        package.removeJunction(junction.junctionId);
        package.setJunctionPower(junction.junctionId, junction.power);
      },
      silent);
}

int PartParameters::removeNetworkNodeAt(const zynserial& serial, uint32_t position) {
  return onObject<GONetwork>(
      serial,
      [&](auto& package) {
        // The position counts in the list as it is before the removal, so the observer must hear
        // of it first.
        tell(&ProjectObserver::networkNodeRemoving, package, position);
        package.removeJunctionAt(position);
      },
      silent);
}

uint32_t PartParameters::getNetworkPartWord(const zynserial& serial, std::size_t word) const {
  using Record = CompactComponentRecord;
  constexpr uint32_t Record::*words[] = {&Record::packageType, &Record::topStyle, &Record::modelType};
  const auto* const package = findObject<GONetwork>(serial);
  // The order of the tests matters: no record is read without a package, and no entry beyond the
  // three. Word 1 gives `topStyle`, word 3 gives 0.
  return package && word < std::size(words) ? package->getRecord().*words[word] : 0;
}

// Networks in the tree

int PartParameters::setNetworkNodeValue(const zynserial& serial, uint32_t mode, double value) {
  constexpr uint32_t fixed = 1;
  // The value counts only in mode 1; in any other mode it is ignored, so even a NaN is no reason
  // to refuse.
  if (mode == fixed && !hasFiniteNumbers(value)) return 0;
  // Both branches must be void, so the result of `clearFixedValue` is dropped by the cast.
  return onObject<PRJNetworkNode>(
      serial, [&](auto& node) -> void { mode == fixed ? node.setFixedValue(value) : void(node.clearFixedValue()); },
      silent);
}

int PartParameters::addNetworkAssemblyNodePair(const zynserial& serial, const NodeIdLink& pair) {
  // The only lambda here that returns something: what `addNodePair` answers is handed to
  // `onObject`.
  return onObject<PRJNetworkAssembly>(
      serial, [&](auto& network) { return network.addNodePair(pair); }, silent);
}

int PartParameters::setNetworkAssemblyFirstOption(const zynserial& serial, uint32_t value) {
  return onObject<PRJNetworkAssembly>(
      serial, [&](auto& network) { network.setCapacitanceUnit(value); }, silent);
}

int PartParameters::setNetworkAssemblySecondOption(const zynserial& serial, uint32_t value) {
  return onObject<PRJNetworkAssembly>(
      serial, [&](auto& network) { network.setResistanceUnit(value); }, silent);
}
