// What a solid is made of: its density and specific heat, how it conducts heat and current, what it does to light and
// fields, and how it melts. It can carry a surface finish, which all faces without one of their own then have.
//
// It conducts heat the same way in all directions, by x, y and z, or in a plane and across it (`ConductivityType`).
// Each of these six components has a constant and a table over the temperature; the record says which of the two
// counts.
#pragma once

#include <array>
#include <cstddef>
#include <iosfwd>
#include <optional>

#include "attributes/OrderedCurve.h"
#include "attributes/OwnedAttributes.h"
#include "attributes/PRJDebyeP.h"
#include "attributes/RecordAttribute.h"
#include "records/MaterialAttributeRecord.h"
#include "records/ValueRecord.h"

class PRJSurfaceP;
namespace zyndata {
class CurveDataSet;
class MaterialDataSet;
struct EDABoardMaterialProperties;
}  // namespace zyndata

class PRJMaterialP : public RecordAttribute<PRJMaterialP, MaterialAttributeRecord, AttributeType::material,
                                            &ZYNVisitor::visitPRJMaterialP> {
 public:
  enum Component : uint32_t { isotropic, alongX, alongY, alongZ, inPlane, normal, components };

  // The finish is the one given, whatever the record names. Records of the older form are converted.
  explicit PRJMaterialP(const MaterialAttributeRecord& record, PRJSurfaceP* finish = nullptr);
  // Keeps the tables, unless an old record brings one, and the Debye terms; takes the mask.
  void setFromRecord(const MaterialAttributeRecord& record, PRJSurfaceP* finish = nullptr);
  static uint32_t startMask(const MaterialAttributeRecord& record);
  // Also with the line through a table of two points, as the older form has it.
  MaterialAttributeRecord& toLegacyRecord(MaterialAttributeRecord& record) const;

  // The same values, and equal finishes where both have one. Units, fields, tables and Debye terms do not count.
  bool isEqual(const PRJMaterialP& other) const;

  void accept(ZYNVisitor& visitor) override;
  std::ostream& print(std::ostream& stream) const override;

  void fillDataSet(zyndata::DataSet& set) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  void fillCurveDataSet(Component component, zyndata::CurveDataSet& chart) const;
  // In the sheet of a board that is made of it. The values are only shown; the material takes their units, and answers
  // whether one was changed.
  void fillMaterialSummary(zyndata::EDABoardMaterialProperties& summary) const;
  bool applyMaterialSummaryUnits(const zyndata::EDABoardMaterialProperties& next,
                                 zyndata::EDABoardMaterialProperties& previous);

  PRJSurfaceP* getSurfaceFinish() const;
  float getDensity() const { return data.density; }
  float getSpecificHeat() const { return data.specificHeat; }
  uint32_t getSpecificHeatUnit() const { return data.specificHeatUnit; }
  const PhaseChangeRecord& getPhaseChange() const { return data.phaseChange; }

  bool isTransparent() const { return data.transparent != 0; }
  uint32_t getTransparencyModel() const { return data.transparencyModel; }
  float getAbsorptionCoefficient() const { return data.absorptionCoefficient; }
  float getRefractiveIndex() const { return data.refractiveIndex; }
  float getTransmittance() const { return data.transmittance; }
  float getReflectance() const { return data.reflectance; }

  // Thermal conductivity, in W/(m K) at degrees Celsius. A direction is 1 for x, 2 for y, and any other for z.
  float getConductivityAt(int direction, float temperature) const;
  bool isTemperatureDependent() const { return !isConstantConductivity(); }
  ValueRecord getConductivityRecord() const;
  void setConductivityFromRecord(const MaterialAttributeRecord& record);  // type and tables stay
  // Whether it is plain enough for a part to work with: 0 one constant, 1 isotropic with a table of two points, 2 any
  // constants.
  bool isSimpleConductivity(uint32_t kind) const;

  bool isIsotropic() const { return data.conductivityType == ConductivityType::isotropic; }
  bool isOrthotropic() const { return data.conductivityType == ConductivityType::orthotropic; }
  bool isBiaxial() const { return data.conductivityType == ConductivityType::biaxial; }
  bool isConstantConductivity() const;
  bool isConstantIsotropic() const { return isIsotropic() && isConstantConductivity(); }
  bool hasValidConductivity() const { return !isConstantIsotropic() || data.conductivity >= 0; }
  Component getComponentForDirection(int direction) const;
  bool isComponentConstant(uint32_t component) const;

  // The tables, by component; there are none outside 0 to 5, and what is set there goes nowhere.
  const OrderedCurve& getCurve(uint32_t component) const;
  OrderedCurve getConductivityCurve(int direction) const;  // of a constant: one point at 0 degrees
  float evaluateCurve(uint32_t component, float temperature) const { return getCurve(component).valueAt(temperature); }
  std::size_t getCurvePointCount(uint32_t component) const { return getCurve(component).size(); }
  CurvePoint getCurvePoint(uint32_t component, std::size_t i) const { return getCurve(component).at(i); }
  void setCurve(uint32_t component, const OrderedCurve& curve);
  void addCurvePoint(uint32_t component, CurvePoint point);
  void addCurvePointIfNew(uint32_t component, CurvePoint point);  // unless there is one at that temperature
  void removeCurvePoint(uint32_t component, std::size_t i);       // throws std::range_error when there is none
  void seedCurve(uint32_t component, float conductivity);         // the same at 0 and at 100 degrees
  void clearConductivityCurves();
  static bool isCurveEqual(const OrderedCurve& a, const OrderedCurve& b);
  uint32_t getCurveTemperatureUnit() const { return data.curveTemperatureUnit; }

  // The older form of a record knows a constant, a line over the temperature and constants by direction.
  struct Line {
    float value, slope, reference;  // at the reference temperature; per degree
  };
  bool hasLegacyForm() const { return getLegacyConductivityKind().has_value(); }
  bool hasLegacyIsotropicForm(uint32_t conductivityType) const;
  std::optional<uint32_t> getLegacyConductivityKind() const;
  std::optional<Line> getLinearCoefficients() const;  // of an isotropic table of two points, in use or not
  static Line linearFromPoints(CurvePoint a, CurvePoint b);
  // From -273.15 to 1500 degrees, or to where the line reaches 0.
  static std::array<CurvePoint, 2> legacyLinearToPoints(const Line& line);
  // Nothing happens to a record of the present form.
  static void convertLegacyConductivity(MaterialAttributeRecord& record, OrderedCurve& isotropicCurve);

  // Current and fields. Four values are that for all directions and those along x, y and z.
  std::array<float, 4> getElectricConductivity() const;
  std::array<float, 4> getMagneticConductivity() const;
  float getResistivityAt(float temperature) const;
  bool isResistivityReferenceInRange() const;
  bool isResistivityValid() const;  // above 0 at all temperatures
  bool isResistivityInRange() const { return !isResistivityOutOfRange(); }
  bool isResistivityOutOfRange() const;
  uint32_t getResistivityTemperatureUnit() const { return data.resistivityTemperatureUnit; }

  PRJDebyeP* getDebyeTerm(int i) const;                                             // null when there is none
  DebyeAttributeRecord& getDebyeRecord(int i, DebyeAttributeRecord& record) const;  // which then stays as it was
  bool hasDebyeTerm(const DebyeAttributeRecord& record) const;                      // of the same values
  void addDebyeTerm(DebyeAttributeRecord& record);                                  // gives the record its serial
  bool removeDebyeTerm(const ZYNSerial& serial) { return debyeTerms_.remove(serial) != nullptr; }

 protected:
  void writeReferences(MaterialAttributeRecord& record) const override;

 private:
  void takeRecord(const MaterialAttributeRecord& record, PRJSurfaceP* finish);
  float& constantOf(Component component);
  float constantOf(Component component) const { return const_cast<PRJMaterialP*>(this)->constantOf(component); }
  OrderedCurve* findCurve(uint32_t component);  // to change it

  void exchangeConductivity(zyndata::Exchange& x, zyndata::MaterialDataSet& set);
  void exchangeComponent(zyndata::Exchange& x, zyndata::MaterialDataSet& set, Component component);
  void exchangeResistivity(zyndata::Exchange& x, zyndata::MaterialDataSet& set);
  void exchangeTransparency(zyndata::Exchange& x, zyndata::MaterialDataSet& set);
  void exchangePhaseChange(zyndata::Exchange& x, zyndata::MaterialDataSet& set);

  std::array<OrderedCurve, components> curves_;  // conductivity over the temperature
  OwnedAttributes<PRJDebyeP> debyeTerms_;
};
