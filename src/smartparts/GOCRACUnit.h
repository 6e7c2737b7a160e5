// A cooling unit of a computer room, alone or in a group of them.
#pragma once

#include "attributes/PRJCRACUnitP.h"
#include "hostdata/CoolerDataSet.h"
#include "smartparts/GORecircDevBase.h"

// Adds what a cooling unit has beyond RecircDevice: it passes questions about its group on to the
// attribute, which holds the rules, and gives its capacity curve to ownChart() before the base
// class fills in the settings.
class GOCRACUnit : public RecircDevice<GOCRACUnit, PRJCRACUnitP, CRACUnitRecord, TypeCode::coolingUnit,
                                       &ZYNVisitor::visitGOCRACUnit, &ZYNVisitor::leaveGOCRACUnit> {
 public:
  static constexpr const char* primitiveName = "CRACUnitPrimitive";
  using RecircDevice::RecircDevice;

  // As the attribute answers them.
  bool isGroupCompatible(const GOCRACUnit& other) const {
    return getRecircAttribute().isGroupCompatible(other.getRecircAttribute());
  }
  bool getCRACGroupIdentity(EntityRecord& group) const { return getRecircAttribute().getCRACGroupIdentity(group); }
  bool isGroupSettingValid() const { return getRecircAttribute().isGroupSettingValid(); }

  void fillDataSet(zyndata::DataSet& all) override {
    // Other kinds of data set fail the cast and go straight to the base class.
    if (auto* const set = dynamic_cast<zyndata::CoolerDataSet*>(&all)) ownChart(set->capacityCurve);
    RecircDevice::fillDataSet(all);
  }
};
