// Changes the lists and single values that parts keep beside their records: curves of fans and cooling units, nodes and
// links of networks, sources of dies. An object of another class is left alone; the status tells only where it says so.
#pragma once

#include <span>

#include "data/CurvePoint.h"
#include "datasets/NodeIdLink.h"
#include "model/operations/ProjectOperations.h"

class PartParameters : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;

  // Recirculation devices
  int addFanCurvePoint(const zynserial& device, CurvePoint point);
  int addCRACCapacityPoint(const zynserial& coolingUnit, CurvePoint point);
  // What the solver has found, by the serial of the device's extract. What it is already is not set again, and marks
  // nothing.
  int setOperatingPressure(const zynserial& serial, float pressure);
  int setCRACUnitValue(const zynserial& opening, float power);  // that the unit was asked for

  // Networks in the tree
  int setNetworkNodeValue(const zynserial& node, uint32_t mode, double value);  // mode 1 has one, any other none
  int addNetworkAssemblyNodePair(const zynserial& network, const NodeIdLink& pair);
  int setNetworkAssemblyFirstOption(const zynserial& network, uint32_t value);   // the unit of capacitances
  int setNetworkAssemblySecondOption(const zynserial& network, uint32_t value);  // and of resistances

 private:
  template <class Part>
  int replaceValue(Part& part, float present, float value, void (Part::*set)(float));
};
