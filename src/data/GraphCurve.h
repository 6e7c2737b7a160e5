// A named curve of a chart. Its points stand in ascending x, those of equal x in the order in which they came. The
// model fills it in SI units; users change it in the units that the axes show, and each such step tells the chart once.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "data/NumericValue.h"

namespace zyndata {

class GraphProperty;

// Beside a curve, as a marker, a point may lack one of its two numbers.
class GraphPoint {
 public:
  GraphPoint(std::unique_ptr<Number> x, std::unique_ptr<Number> y) : x_(std::move(x)), y_(std::move(y)) {}

  Number* getXProperty() const { return x_.get(); }
  Number* getYProperty() const { return y_.get(); }
  bool hasX() const { return x_ != nullptr; }
  bool hasY() const { return y_ != nullptr; }
  std::string_view getXName() const { return x_ ? x_->key.name : std::string_view(); }
  std::string_view getYName() const { return y_ ? y_->key.name : std::string_view(); }

  // In SI units; 0 for a number that is missing.
  double getX() const { return x_ ? x_->value : 0; }
  double getY() const { return y_ ? y_->value : 0; }

  // In the shown units. A number without a value shows what it stores.
  double getDisplayedX() const { return displayed(x_.get()); }
  double getDisplayedY() const { return displayed(y_.get()); }
  bool setX(double x) { return x_ && x_->setValue(x); }
  bool setY(double y) { return y_ && y_->setValue(y); }
  bool set(double x, double y);  // both or neither

  static bool lessByX(const GraphPoint& a, const GraphPoint& b) { return a.getX() < b.getX(); }

 private:
  static double displayed(const Number* number);

  std::unique_ptr<Number> x_, y_;
};

// How the chart draws a curve: two codes that only the host reads.
struct CurveStyle {
  unsigned kind = 0, tag = 0;
};

using ShownPoint = std::pair<double, double>;  // x and y in the units of the axes

class GraphCurve {
 public:
  using Points = std::vector<std::unique_ptr<GraphPoint>>;

  GraphCurve(std::string_view name, CurveStyle style, GraphProperty& owner);

  const std::string& getName() const { return name_; }
  void setName(std::string_view name) { name_ = name; }
  bool isShown() const { return shown_; }
  void setShown(bool on) { shown_ = on; }
  bool isSelected() const { return selected_; }
  void select() { selected_ = true; }
  unsigned getKind() const { return style_.kind; }
  unsigned getTag() const { return style_.tag; }

  const Points& getPoints() const { return editable(); }
  std::size_t getPointCount() const { return points_.size() + values_.size(); }
  GraphPoint* getPoint(std::size_t index) const { return index < getPointCount() ? editable()[index].get() : nullptr; }
  std::vector<std::pair<double, double>> getValues() const;  // in SI units, for whoever edits no point

  // For the model, in SI units. None of these tells the chart, and those that append do not sort.
  GraphPoint& createPoint();
  GraphPoint& appendPoint(double x, double y);
  void appendPoints(std::span<const std::pair<double, double>> points);
  GraphPoint& addPoint(double x, double y);  // at its place
  void sortPoints();
  void clearPoints() { points_.clear(), values_.clear(); }

  // For users, in the shown units. What is refused changes nothing and answers false.
  bool insertPoint(double x, double y);
  bool removePoint(std::size_t index);
  bool modifyPoint(std::size_t index, double x, double y);
  // Where the limits follow the points, the list's ends become the curve's, and of the others those stay that lie
  // between them; else all that the ranges accept. One step, however long the list.
  bool replacePoints(std::span<const ShownPoint> points);

  // The ranges of new points follow the ends of the curve, as a falling one has them: no user leaves them but by moving
  // an end.
  bool getLimitsFollowPoints() const { return limitsFollowPoints_; }
  void setLimitsFollowPoints(bool on) { limitsFollowPoints_ = on; }
  void updateLimitsFromPoints();
  void resetSecondYLimits();

  ValueLimits<double>& getXRange() { return xRange_; }
  ValueLimits<double>& getYRange() { return yRange_; }
  ValueLimits<double>& getSecondXLimits() { return secondXLimits_; }
  ValueLimits<double>& getSecondYLimits() { return secondYLimits_; }
  bool isXInRange(double shown) const { return xRange_.accepts(shown); }
  bool isYInRange(double shown) const { return yRange_.accepts(shown); }

 private:
  std::unique_ptr<GraphPoint> makePoint() const;
  Points& editable() const;  // made of the values
  bool isInRange(const ShownPoint& point) const { return isXInRange(point.first) && isYInRange(point.second); }
  void updateSecondLimits();

  std::string name_;
  GraphProperty& owner_;
  CurveStyle style_;
  bool shown_ = true, selected_ = false, limitsFollowPoints_ = true;
  // A curve may have 100,000 points, and the two settings of a point take some 300 bytes. What is appended together
  // stays plain values until somebody asks for the points. Either list is empty.
  mutable Points points_;
  mutable std::vector<std::pair<double, double>> values_;
  ValueLimits<double> xRange_, yRange_, secondXLimits_, secondYLimits_;
};

}  // namespace zyndata
