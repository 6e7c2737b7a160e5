// What an object adds to the solver's field variables: heat, mass, momentum, species, current. For each variable that
// it acts on there is one option; an object without one leaves the variable alone. A heat source that is not linear
// follows the temperature by a curve.
#pragma once

#include <cstdint>
#include <iosfwd>
#include <map>
#include <memory>
#include <span>
#include <vector>

#include "attributes/OrderedCurve.h"
#include "attributes/PRJProperty.h"
#include "attributes/PRJTransientP.h"
#include "data/SolverVariables.h"
#include "model/ShownInTurn.h"
#include "model/UseRef.h"
#include "records/SourceAttributeRecord.h"

namespace zyndata {
class CurveDataSet;
class SourceDataSet;
}  // namespace zyndata

class PRJSourceP : public PRJProperty, public ShownInTurn {
 public:
  static constexpr uint32_t attributeType = AttributeType::source;
  static constexpr uint32_t pressure = SolverVariable::pressure, temperature = SolverVariable::temperature,
                            electricPotential = SolverVariable::potential;
  enum SourceType : uint32_t { perArea, perVolume, total, fixedValue, linear, nonLinear };

  struct Option {
    SourceSettings settings;
    UseRef<PRJTransientP> transient;  // varies the source in time

    bool equalsRecord(const SourceAttributeRecord& record) const;  // units do not count
    std::ostream& print(std::ostream& stream) const;
  };

  // Its name and serial; options are set afterwards.
  explicit PRJSourceP(const SourceAttributeRecord& record);
  PRJSourceP(const SourceAttributeRecord& record, PRJTransientP* transient);  // with the record's option
  PRJSourceP(const PRJSourceP& other);                                        // whose sheet starts anew
  PRJSourceP& operator=(const PRJSourceP&) = default;

  uint32_t getTypeCode() const override { return attributeType; }
  void accept(ZYNVisitor& visitor) override;
  std::unique_ptr<PRJSourceP> copy() const;
  std::unique_ptr<Interface::IProperty> clone() const override { return copy(); }

  // The record carries the option of one variable, or of none. Reading replaces that of the variable; writing without
  // one gives variable 0. `fillRecord` writes the variable that the record names.
  void setFromRecord(const SourceAttributeRecord& record, PRJTransientP* transient = nullptr);
  void resetOptions(const SourceAttributeRecord& record, PRJTransientP* transient);  // that one alone
  SourceAttributeRecord& toRecord(SourceAttributeRecord& record, uint32_t variable) const;
  SourceAttributeRecord& toRecordFromOption(SourceAttributeRecord& record, const Option* option) const;
  void fillRecord(TypedAttributeRecord& typed) const override;
  bool equalsRecord(const SourceAttributeRecord& record) const;  // in the record's variable
  bool isEqual(const PRJSourceP& other) const;                   // in all variables; units and curve do not count

  void setOption(const Option& option);  // replaces that of its variable
  bool removeOption(uint32_t variable) { return options_.erase(static_cast<int32_t>(variable)) > 0; }
  void clearOptions() { options_.clear(); }
  bool activate(uint32_t variable) { return setActive(variable, 1); }  // false without an option
  bool deactivate(uint32_t variable) { return setActive(variable, 0); }

  const Option* getOption(uint32_t variable) const;  // null when the source leaves the variable alone
  const std::map<int32_t, Option>& getOptions() const { return options_; }  // by variable
  std::size_t getOptionCount() const { return options_.size(); }
  uint32_t isSourceActive(uint32_t variable) const;
  uint32_t getSourceType(uint32_t variable) const;      // per volume without an option
  float getSourceValue(uint32_t variable) const;        // the one that belongs to its type
  float getLinearCoefficient(uint32_t variable) const;  // 0 unless it is linear
  uint32_t getApplyTransToCoeff(uint32_t variable) const;
  PRJTransientP* getTransient(uint32_t variable) const;
  void collectTransients(std::vector<PRJTransientP*>& transients) const;
  void collectVariables(std::vector<uint32_t>& variables, bool activeOnly) const;

  // Of the heat source: false, and no change, unless it is active and a total.
  bool getTotalPower(double& power) const;
  bool hasTotalPower() const;
  bool hasPositiveTotalPower() const;
  uint32_t getTotalPowerUnit() const;  // 0 for one that powers do not have
  void setTotalPowerUnit(uint32_t unit);
  void setTotalPower(double power);  // of a total

  // The power of a heat source over the temperature.
  std::size_t getCurvePointCount() const { return curve_.size(); }
  CurvePoint getCurvePoint(std::size_t i) const { return curve_.at(i); }
  float getPowerAtTemperature(float temperature) const { return curve_.valueAt(temperature); }
  void addCurvePoint(CurvePoint point) { curve_.add(point, SameX::keepOld); }
  void insertCurvePoint(CurvePoint point) { curve_.add(point, SameX::putInFront); }
  void removeCurvePoint(float temperature) { curve_.removeAtX(temperature); }
  void removeCurvePointAt(std::size_t i) { curve_.removeAt(i); }  // throws std::range_error when there is none
  void setCurvePoints(std::span<const CurvePoint> points) { curve_.assign(points); }

  // The sheet shows one variable at a time. What has no option is shown as a default one, which comes into being when a
  // user activates it or changes a value of the variable on show.
  void fillDataSet(zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  void replaceUses(const ReplaceUse& replace) override;  // the transients of its options
  void fillCurveDataSet(zyndata::CurveDataSet& chart) const;
  void showEach(const std::function<void()>& look) override;  // active variable
  std::ostream& print(std::ostream& stream) const override;

 private:
  Option* findOption(uint32_t variable) { return const_cast<Option*>(getOption(variable)); }
  bool setActive(uint32_t variable, uint32_t active);
  uint32_t findShownVariable(const zyndata::SourceDataSet& set) const;

  std::map<int32_t, Option> options_;
  OrderedCurve curve_;
  uint32_t shownVariable_ = 0;  // in the sheet, where it is another one than would be shown anyway
};

// What parts that know their power put onto their primitives: a source of nothing but heat, in watts altogether.
std::unique_ptr<PRJSourceP> makeHeatSource(const char* name, double watts);
void setHeat(PRJSourceP& source, double watts);  // makes it such a source, whatever it was
