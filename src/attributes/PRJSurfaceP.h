// The finish of a solid's surface: how it resists heat and current, radiates and looks. Faces carry one of their own or
// that of their material.
#pragma once

#include <iosfwd>

#include "attributes/RecordAttribute.h"
#include "base/Colour.h"
#include "records/SurfaceAttributeRecord.h"

class PRJSurfaceP : public RecordAttribute<PRJSurfaceP, SurfaceAttributeRecord, AttributeType::surface,
                                           &ZYNVisitor::visitPRJSurfaceP> {
 public:
  explicit PRJSurfaceP(const SurfaceAttributeRecord& record);
  PRJSurfaceP(const PRJSurfaceP& other) : RecordAttribute(other) { setAvailabilityMask(startMask(data)); }
  PRJSurfaceP& operator=(const PRJSurfaceP&) = default;

  // A colour that is none is black in a new finish; here the old one stays, and so does its number for a negative one.
  void setFromRecord(const SurfaceAttributeRecord& record);

  // Units and the number of the colour do not count.
  bool isEqual(const PRJSurfaceP& other) const;

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  std::ostream& print(std::ostream& stream) const override;

  float getRoughnessHeight() const { return data.roughnessHeight; }
  float getRSurfFluid() const { return data.rSurfFluid; }
  float getRSurfSolid() const { return data.rSurfSolid; }
  void setRSurfSolid(float resistance) {
    data.rSurfSolid = resistance;
    valuesChanged();
  }
  uint32_t getSurfaceResistanceUnit() const { return data.surfaceResistanceUnit; }
  void setSurfaceResistanceUnit(uint32_t unit) { data.surfaceResistanceUnit = unit; }
  float getAreaFactor() const { return data.areaFactor; }
  float getEmissivity() const { return data.emissivity; }
  float getDisplayAbsorptivity() const { return data.displayAbsorptivity; }
  float getDisplayReflectivity() const { return data.displayReflectivity; }
  float getSolarReflectivity() const { return data.solarReflectivity; }
  double getElectricalResistance() const { return data.electricalResistance; }
  Colour getColour() const { return {data.colourIndex, data.red, data.green, data.blue}; }

 private:
  void setColour(const Colour& colour);
};
