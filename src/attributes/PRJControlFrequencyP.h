// One frequency of a control: the limits of temperature between which a part runs at it, and the power that it then
// draws, by its temperature. The control makes and owns it. Temperatures are in degrees Celsius, powers in W.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "attributes/OrderedCurve.h"
#include "attributes/RecordAttribute.h"
#include "records/ControlAttributeRecord.h"

class PRJControlP;
namespace zyndata {
class ControlCurvesDataSet;
struct ControlEntry;
class CurveDataSet;
}  // namespace zyndata

class PRJControlFrequencyP
    : public RecordAttribute<PRJControlFrequencyP, ControlFrequencyAttributeRecord, AttributeType::controlFrequency,
                             &ZYNVisitor::visitPRJControlFrequencyP> {
 public:
  PRJControlFrequencyP(const PRJControlP& control, const ControlFrequencyAttributeRecord& record)
      : RecordAttribute(record), control_(&control) {}

  uint32_t getKey() const { return data.key; }
  double getFrequency() const { return data.frequency; }  // Hz
  double getMinTemperature() const { return data.minTemperature; }
  double getMaxTemperature() const { return data.maxTemperature; }
  void setKey(uint32_t key) { data.key = key; }  // of a copy; a control finds its own by the key they came with
  void setFrequency(double frequency) { data.frequency = frequency; }
  void setMinTemperature(double temperature) { data.minTemperature = temperature; }
  void setMaxTemperature(double temperature) { data.maxTemperature = temperature; }

  // The powers by temperature.
  void addPoint(CurvePoint point) { curve_.add(point, SameX::keepOld); }
  void addPoints(std::span<const CurvePoint> points) { curve_.addNew(points); }
  void appendTable(std::span<const CurvePoint> points);  // also what has a temperature that is there
  const OrderedCurve& getTable() const { return curve_; }
  std::size_t getPointCount() const { return curve_.size(); }
  bool hasCurve() const { return curve_.size() > 1; }
  const CurvePoint* getPoint(std::size_t index) const;   // null past the end
  const CurvePoint* findPoint(float temperature) const;  // null where there is none

  // On the lines between the points. Beyond them the power stays that of the outermost point, or there is none.
  std::optional<double> getPowerAt(double temperature) const;
  std::optional<double> getPowerWithinRange(double temperature) const;
  bool isWithinRange(double temperature) const;  // always, where there is no curve
  // The same over any table, which begins at 0 W and 0 degrees.
  static std::optional<double> interpolateTable(const OrderedCurve& table, double temperature);
  static double interpolate(CurvePoint a, CurvePoint b, double temperature);

  std::string getFrequencyLabel() const;  // in the unit that the control shows, as 2.5GHz
  bool isEqual(const PRJControlFrequencyP& other) const;
  zyndata::ControlEntry toEntry() const;
  bool takeEntry(const zyndata::ControlEntry& entry);  // whether its row is another one now

  // In the sheet of the control, as the frequency that is selected.
  void fillDataSet(zyndata::DataSet& set) override;
  void resetCurveDataSet(zyndata::CurveDataSet& chart) const;
  void addToSummaryCurves(zyndata::ControlCurvesDataSet& summary) const;

 private:
  OrderedCurve curve_;
  const PRJControlP* control_;
};
