#include "commands/CurveModifyCommandArgument.h"

#include <algorithm>

#include "commands/ArgumentNames.h"
#include "commands/ModifyContentCommand.h"
#include "commands/NodeUtilities.h"

namespace zyncmd {
namespace {

using zyndata::GraphAxis;
using zyndata::Property;
using zynscript::XMLNode;

constexpr std::string_view xUnit = "x_unit", yUnit = "y_unit", curvePoint = "curve_point",
                           specifiedCurve = "specified_curve", curveName = "curve_name", noAxis = " ";

std::string unitOf(const GraphAxis* axis) { return axis ? symbolOf(axis->getUnit()) : std::string(noAxis); }

bool chooseUnitOf(const GraphAxis* axis, std::string_view attribute, const std::string& symbol) {
  return symbol.empty() || symbol == noAxis || !axis || chooseUnit(axis->getUnit(), attribute, symbol);
}

std::vector<Property*> relatedTo(const zyndata::GraphProperty& chart) {
  std::vector<Property*> related;
  chart.collectRelatedProperties(related);
  std::erase_if(related, [&](const Property* setting) {
    return setting == chart.getXAxisUnit() || setting == chart.getYAxisUnit();
  });
  return related;
}

}  // namespace

CurveModifyCommandArgument::CurveModifyCommandArgument(const Setting& chart)
    : CommandArgument(argumentNames::propertyName),
      propertyName_(chart.key.name),
      xUnit_(unitOf(chart.getXAxis())),
      yUnit_(unitOf(chart.getYAxis())) {
  for (const zyndata::GraphCurve* const curve : chart.getSelectedCurves()) {
    Curve& written = curves_.emplace_back(Curve{curve->getName(), {}});
    for (const auto& point : curve->getPoints()) {
      written.points.emplace_back(point->getDisplayedX(), point->getDisplayedY());
    }
  }
  if (curves_.empty()) curves_.emplace_back();
  zynscript::propertiesToArguments(related_, relatedTo(chart));
}

CurveModifyCommandArgument::CurveModifyCommandArgument(const XMLNode& command)
    : CommandArgument(argumentNames::propertyName) {
  command.getAttribute(argumentNames::propertyName, propertyName_);
  const zynscript::OptionalLookups optional;
  command.getAttribute(xUnit, xUnit_);
  command.getAttribute(yUnit, yUnit_);
  curves_.push_back(readCurve(command));
  for (const XMLNode* const curve : command.getChildren({specifiedCurve})) curves_.push_back(readCurve(*curve));
  zynscript::xmlToArguments(related_, command);
}

CurveModifyCommandArgument::Curve CurveModifyCommandArgument::readCurve(const XMLNode& element) {
  Curve curve;
  element.getAttribute(curveName, curve.name);
  for (const XMLNode* const point : element.getChildren({curvePoint})) {
    auto& [x, y] = curve.points.emplace_back();
    point->getAttribute("x", x);
    point->getAttribute("y", y);
  }
  return curve;
}

void CurveModifyCommandArgument::provideXMLForLog(XMLNode& command) const {
  command.addAttribute(argumentNames::propertyName, propertyName_);
  command.addAttribute(xUnit, xUnit_);
  command.addAttribute(yUnit, yUnit_);
  const auto addPoints = [](XMLNode& element, const Curve& curve) {
    for (const auto& [x, y] : curve.points) {
      XMLNode& point = element.addChild(XMLNode(curvePoint));
      point.addAttribute("x", x);
      point.addAttribute("y", y);
    }
  };
  addPoints(command, curves_.front());
  for (const Curve& curve : std::span(curves_).subspan(1)) {
    XMLNode& element = command.addChild(XMLNode(specifiedCurve));
    element.addAttribute(curveName, curve.name);
    addPoints(element, curve);
  }
  for (const auto& argument : related_) argument->provideXMLForLog(command);
}

bool CurveModifyCommandArgument::applyTo(SelectionDependantState& settings) const {
  auto* const chart = zynscript::findOnSheet<Setting>(settings.getPropertySheet(), propertyName_, "chart");
  if (!chart) return false;
  if (!chooseUnitOf(chart->getXAxis(), xUnit, xUnit_) || !chooseUnitOf(chart->getYAxis(), yUnit, yUnit_)) return false;
  if (!replaceCurve(chart->getSelectedCurve(), curves_.front()) || !applyRelated(*chart)) return false;
  chart->onCurvesChanged();  // may start one of the others
  for (const Curve& further : std::span(curves_).subspan(1)) {
    if (!chart->findCurve(further.name)) {
      fail(100, further.name);
      zynscript::note('"' + propertyName_ + "\" has no curve \"" + further.name + '"');
      return false;
    }
    if (!replaceCurve(chart->findCurve(further.name), further)) return false;
  }
  std::string reason;
  if (chart->isCurveEditable(reason)) return true;
  zynscript::note('"' + propertyName_ + "\" does not take these points: " + reason);
  return false;
}

bool CurveModifyCommandArgument::replaceCurve(zyndata::GraphCurve* curve, const Curve& wanted) const {
  if (!curve || !curve->replacePoints(wanted.points)) {
    zynscript::note('"' + propertyName_ + (curve ? "\" does not take these points" : "\" has no curve now"));
    return false;
  }
  const std::size_t given = wanted.points.size(), taken = curve->getPointCount();
  if (taken < given) {
    zynscript::note('"' + propertyName_ + "\" takes " + std::to_string(taken) + " of the " + std::to_string(given) +
                    " points: the others are beyond its limits");
  }
  return true;
}

bool CurveModifyCommandArgument::applyRelated(const Setting& chart) const {
  const std::vector<Property*> known = relatedTo(chart);
  return std::ranges::all_of(related_, [&](const auto& argument) {
    const auto& newValue = dynamic_cast<const zynscript::NewValueCommandArgument&>(*argument);
    const auto setting = std::ranges::find_if(known, [&](const Property* one) { return newValue.isFor(*one); });
    if (setting != known.end()) return newValue.applyTo(**setting);
    std::vector<std::string> names;
    for (const Property* const one : known) names.emplace_back(one->key.name);
    zynscript::noteUnknown("the chart has no setting", newValue.getPropertyName(), std::move(names));
    return false;
  });
}

}  // namespace zyncmd
