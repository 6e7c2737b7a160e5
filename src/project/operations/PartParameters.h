// Changes for programs the lists and single values that parts keep beside their records: curves of fans and cooling
// units, nodes and links of networks, sources of dies. An object of another class is left alone; the status tells only
// where it says so.
#pragma once

#include <span>

#include "data/CurvePoint.h"
#include "datasets/NodeIdLink.h"
#include "geometry/NetworkTables.h"
#include "project/operations/ProjectOperations.h"
#include "smartparts/GODie.h"

class PartParameters : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;

  // Fans, and the fans of recirculation devices
  int addFanCurvePoint(const zynserial& fan, CurvePoint point);
  int clearFanCurve(const zynserial& fan);                                    // these two of fans alone
  int setFanCurve(const zynserial& fan, std::span<const CurvePoint> points);  // points at other x stay
  int addCRACCapacityPoint(const zynserial& coolingUnit, CurvePoint point);
  // Values that the solver has found. The serial is that of the fan, or of the extract of a device. A value that has
  // not changed marks nothing.
  int setOperatingPressure(const zynserial& serial, float pressure);
  int setCRACUnitValue(const zynserial& opening, float power);  // that the unit was asked for

  // Dies
  int addDieSource(const zynserial& die, const DieSourceRow& source);
  int addDieValue(const zynserial& die, double power);                     // of the next cell
  int clearDieSources(const zynserial& die);                               // of either kind
  int setDieValues(const zynserial& die, std::span<const double> powers);  // of the kind that is in force

  // Networks of packages
  int addNetworkLink(const zynserial& package, const NetworkLinkSpec& link);  // in place of one between the same nodes
  int setNetworkLinkValue(const zynserial& package, const NetworkLinkSpec& link);
  int removeNetworkLink(const zynserial& package, const NetworkLinkSpec& link);
  int setNetworkNode(const zynserial& package, const NetworkJunctionSpec& junction);
  int replaceNetworkNode(const zynserial& package, const NetworkJunctionSpec& junction);
  int removeNetworkNodeAt(const zynserial& package, uint32_t position);
  // What tells packages apart: 0 the type, 1 the style of its top, 2 the model. 0 for any other object or word.
  uint32_t getNetworkPartWord(const zynserial& package, std::size_t word) const;

  // Networks in the tree
  int setNetworkNodeValue(const zynserial& node, uint32_t mode, double value);  // mode 1 has one, any other none
  int addNetworkAssemblyNodePair(const zynserial& network, const NodeIdLink& pair);
  int setNetworkAssemblyFirstOption(const zynserial& network, uint32_t value);   // the unit of capacitances
  int setNetworkAssemblySecondOption(const zynserial& network, uint32_t value);  // and of resistances

 private:
  template <class Part>
  int replaceValue(Part& part, float present, float value, void (Part::*set)(float));
};
