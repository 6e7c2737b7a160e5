#include "commands/CurveModifyCommandArgument.h"

#include <algorithm>

#include "commands/ArgumentNames.h"
#include "commands/ModifyContentCommand.h"
#include "commands/NodeUtilities.h"

namespace zyncmd {
namespace {

using zyndata::GraphAxis;
using zyndata::GraphCurve;
using zyndata::Property;
using zynscript::XMLNode;

constexpr std::string_view xUnit = "x_unit", yUnit = "y_unit", curvePoint = "curve_point",
                           specifiedCurve = "specified_curve", curveName = "curve_name", noAxis = " ";

std::string unitOf(const GraphAxis* axis) { return axis ? symbolOf(axis->getUnit()) : std::string(noAxis); }

bool chooseUnitOf(const GraphAxis* axis, std::string_view attribute, const std::string& symbol) {
  return symbol.empty() || symbol == noAxis || !axis || chooseUnit(axis->getUnit(), attribute, symbol);
}

std::vector<zyndata::ShownPoint> readPoints(const XMLNode& element) {
  const std::vector<const XMLNode*> given = element.getChildren({curvePoint});
  noteMissing(given, {{"x", "y"}});
  std::vector<zyndata::ShownPoint> points;
  for (const XMLNode* const point : given) {
    auto& [x, y] = points.emplace_back();
    point->getAttribute("x", x);
    point->getAttribute("y", y);
  }
  return points;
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
  for (const GraphCurve* const curve : chart.getSelectedCurves()) {
    Curve& written = curves_.emplace_back();
    // An empty one is told by its name alone.
    if (curves_.size() > 1 || curve->getPointCount() == 0) written.name = curve->getName();
    for (const auto& point : curve->getPoints()) {
      written.points.emplace_back(point->getDisplayedX(), point->getDisplayedY());
    }
  }
  zynscript::propertiesToArguments(related_, relatedTo(chart));
}

CurveModifyCommandArgument::CurveModifyCommandArgument(const XMLNode& command)
    : CommandArgument(argumentNames::propertyName) {
  command.getAttribute(argumentNames::propertyName, propertyName_);
  const zynscript::OptionalLookups optional;
  command.getAttribute(xUnit, xUnit_);
  command.getAttribute(yUnit, yUnit_);
  std::string name;  // which has no effect on the command's own element
  command.getAttribute(curveName, name);
  curves_.push_back({std::nullopt, readPoints(command)});
  for (const XMLNode* const curve : command.getChildren({specifiedCurve})) {
    name.clear();
    curve->getAttribute(curveName, name);
    curves_.push_back({name, readPoints(*curve)});
  }
  zynscript::xmlToArguments(related_, command);
  // What gives nothing but another curve or a setting leaves the edited one.
  if (curves_.front().points.empty() && (curves_.size() > 1 || !related_.empty())) curves_.erase(curves_.begin());
}

void CurveModifyCommandArgument::provideXMLForLog(XMLNode& command) const {
  command.addAttribute(argumentNames::propertyName, propertyName_);
  command.addAttribute(xUnit, xUnit_);
  command.addAttribute(yUnit, yUnit_);
  for (const Curve& curve : curves_) {
    XMLNode& element = curve.name ? command.addChild(XMLNode(specifiedCurve)) : command;
    if (curve.name) element.addAttribute(curveName, *curve.name);
    for (const auto& [x, y] : curve.points) {
      XMLNode& point = element.addChild(XMLNode(curvePoint));
      point.addAttribute("x", x);
      point.addAttribute("y", y);
    }
  }
  for (const auto& argument : related_) argument->provideXMLForLog(command);
}

bool CurveModifyCommandArgument::applyTo(SelectionDependantState& settings) const {
  auto* const chart = zynscript::findOnSheet<Setting>(settings.getPropertySheet(), propertyName_, "chart");
  if (!chart) return false;
  if (!chooseUnitOf(chart->getXAxis(), xUnit, xUnit_) || !chooseUnitOf(chart->getYAxis(), yUnit, yUnit_)) return false;
  GraphCurve* const edited = chart->getSelectedCurve();
  if (!edited) {
    zynscript::note('"' + propertyName_ + "\" has no curve now");
    return false;
  }
  const auto find = [&](const Curve& given) { return given.name ? chart->findCurve(*given.name) : edited; };
  for (const Curve& given : curves_) {
    if (find(given) == edited && !replaceCurve(edited, given)) return false;
  }
  if (!applyRelated(*chart)) return false;
  chart->onCurvesChanged();  // may start one of the others
  chart->setModified();      // also where a setting is all that is given
  for (const Curve& given : curves_) {
    if (find(given) != edited && !replaceCurve(find(given), given)) return false;
  }
  std::string reason;
  if (chart->isCurveEditable(reason)) return true;
  zynscript::note('"' + propertyName_ + "\" does not take these points: " + reason);
  return false;
}

bool CurveModifyCommandArgument::replaceCurve(GraphCurve* curve, const Curve& wanted) const {
  if (!curve || !curve->isSelected()) {  // the chart works out those by itself
    fail(100, *wanted.name);
    zynscript::note('"' + propertyName_ + "\" has no curve \"" + *wanted.name + '"');
    return false;
  }
  const bool isUnitAlone = !wanted.name && wanted.points.empty() && !(xUnit_.empty() && yUnit_.empty());
  const auto isPoint = [](const auto& point) { return point != std::pair(0., 0.); };  // which some show without any
  const bool hadPoints = std::ranges::any_of(curve->getValues(), isPoint);
  if (!curve->replacePoints(wanted.points)) {
    zynscript::note('"' + propertyName_ + "\" does not take these points");
    return false;
  }
  if (isUnitAlone && hadPoints) {
    zynscript::note('"' + propertyName_ + "\" is empty now: the command gives a unit alone");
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
