// The points of a chart's curves, in the units that it names: on the command's element those of the edited curve, and
// further curves by their names. Curves that it does not give stay. An element with nothing in it empties the edited
// curve, and a name without points the curve of that name.
//
//   <curve_modify_attribute property_name="transientTemperatureChart" x_unit="K">
//     <attribute_name name="Cooling"/>
//     <curve_point x="300" y="0.5"/>
//     <specified_curve curve_name="decreasingCurve"><curve_point x="300" y="0.4"/></specified_curve>
//     <new_value property_name="enableHysteresis" new_value="true"/>
//   </curve_modify_attribute>
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "commands/ZynCmdModelAccess.h"
#include "data/GraphProperty.h"

namespace zyncmd {

class CurveModifyCommandArgument final : public zynscript::CommandArgument {
 public:
  using Setting = zyndata::GraphProperty;

  explicit CurveModifyCommandArgument(const Setting& chart);  // of the curves that are selected there
  explicit CurveModifyCommandArgument(const zynscript::XMLNode& command);

  void provideXMLForLog(zynscript::XMLNode& command) const override;
  // Of a curve that has limits, the points beyond them are left out, and a note says so.
  bool applyTo(SelectionDependantState& settings) const;

 private:
  struct Curve {
    std::optional<std::string> name;  // none: the one that is edited
    std::vector<zyndata::ShownPoint> points;
  };
  bool replaceCurve(zyndata::GraphCurve* curve, const Curve& wanted) const;  // if not, a note says why
  bool applyRelated(const Setting& chart) const;

  std::string propertyName_, xUnit_, yUnit_;
  std::vector<Curve> curves_;
  zynscript::CommandArguments related_;  // what else belongs to the chart, such as hysteresis
};

}  // namespace zyncmd
