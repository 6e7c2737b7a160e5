// A chart that users edit: named curves over two axes, and what is drawn beside them. A data set holds it, and is told
// of each change (`DataSet::refresh`), to compute what depends on the curves.
#pragma once

#include <map>
#include <optional>

#include "data/CSVImportProperty.h"
#include "data/ClickToEditProperty.h"
#include "data/GraphCurve.h"
#include "data/Units.h"

namespace zyndata {

class GraphAxis {
 public:
  GraphAxis(std::string_view name, const UnitProxy* unit = nullptr) : name_(name), unit_(unit) {}

  std::string_view getName() const { return name_; }
  const UnitProxy* getUnitProxy() const { return unit_; }
  UnitEnum* getUnit() const { return unit_ ? &unit_->getUnit() : nullptr; }  // null for plain numbers

 private:
  std::string_view name_;  // a key
  const UnitProxy* unit_;
};

class GraphProperty : public ClickToEditProperty {
 public:
  template <class T>
  using Keyed = std::map<int, std::vector<std::unique_ptr<T>>>;

  GraphProperty(unsigned id, std::string_view name) : ClickToEditProperty(id, name), title_(name) {
    setEditorOption(false);
  }

  void setDataSet(DataSet& owner) { dataSet_ = &owner; }
  void setModified();  // the model is to take the curves

  // To be set before the first curve is made.
  void setXAxis(GraphAxis axis) { xAxis_ = axis; }
  void setYAxis(GraphAxis axis) { yAxis_ = axis; }
  const GraphAxis* getXAxis() const { return xAxis_ ? &*xAxis_ : nullptr; }
  const GraphAxis* getYAxis() const { return yAxis_ ? &*yAxis_ : nullptr; }
  const UnitProxy* getXUnitProxy() const { return xAxis_ ? xAxis_->getUnitProxy() : nullptr; }
  const UnitProxy* getYUnitProxy() const { return yAxis_ ? yAxis_->getUnitProxy() : nullptr; }
  UnitEnum* getXAxisUnit() const { return xAxis_ ? xAxis_->getUnit() : nullptr; }
  UnitEnum* getYAxisUnit() const { return yAxis_ ? yAxis_->getUnit() : nullptr; }

  // A name stands for one curve: the one that is there already keeps its style. Nothing takes a selection back, and
  // the first selected curve is the one that is edited.
  GraphCurve* findCurve(std::string_view name) const;
  GraphCurve& addCurve(std::string_view name, CurveStyle style);
  GraphCurve& selectCurve(std::string_view name, CurveStyle style);
  void removeCurve(std::string_view name);
  const std::vector<std::unique_ptr<GraphCurve>>& getCurves() const { return curves_; }
  std::vector<GraphCurve*> getSelectedCurves() const;
  GraphCurve* getSelectedCurve() const;
  bool getChangedCurve(GraphCurve*& curve) const;  // null when none is selected

  // Markers, and points and settings that the data set files under keys of its own.
  void addPoint(std::unique_ptr<Number> x, std::unique_ptr<Number> y);
  void clearPoints() { points_.clear(); }
  const GraphCurve::Points& getPoints() const { return points_; }
  void addKeyedPoint(std::unique_ptr<Number> x, std::unique_ptr<Number> y, int key);
  void addKeyedProperty(std::unique_ptr<Property> property, int key);
  void clearKeyedProperties() { keyedProperties_.clear(); }
  const Keyed<GraphPoint>& getKeyedPoints() const { return keyedPoints_; }
  const Keyed<Property>& getKeyedProperties() const { return keyedProperties_; }
  void clearAll();  // and the curves

  const std::string& getTitle() const { return title_; }
  void setTitle(std::string_view title) { title_ = title; }
  unsigned getGraphType() const { return graphType_; }
  void setGraphType(unsigned type) { graphType_ = type; }
  void getHelpTopic(unsigned& flag, std::string& topic) const;

  // For the chart's editor.
  bool getFirstCurveOption() const { return firstCurveOption_; }
  void setFirstCurveOption(bool on) { firstCurveOption_ = on; }
  bool getSecondCurveOption() const { return secondCurveOption_; }
  void setSecondCurveOption(bool on) { secondCurveOption_ = on; }
  bool getThirdCurveOption() const { return thirdCurveOption_; }
  void setThirdCurveOption(bool on) { thirdCurveOption_ = on; }
  bool areCurvesEdited() const { return curvesEdited_; }
  void setCurvesEdited();  // applied whether or not anything changed

  // Replaces the curve's points by the first two numbers of each row, in the units shown. The data set's `validate` is
  // asked first and finds the rows in `getCsvRows`, short ones among them.
  bool importCsv(const std::string& fileName, GraphCurve& curve);
  const CsvImportReader::NumberTable& getCsvRows() const { return csvRows_; }

  // For charts with curves that depend on each other; the editor calls them.
  virtual void onCurvesChanged() {}
  virtual bool isCurveEditable(std::string& /*reason*/) { return true; }

  void collectRelatedProperties(std::vector<Property*>& related) const override;  // in place of the list

 private:
  bool hasPointInEveryRow() const;

  DataSet* dataSet_ = nullptr;
  std::string title_;
  std::optional<GraphAxis> xAxis_, yAxis_;
  std::vector<std::unique_ptr<GraphCurve>> curves_;
  GraphCurve::Points points_;
  Keyed<GraphPoint> keyedPoints_;
  Keyed<Property> keyedProperties_;
  bool firstCurveOption_ = false, secondCurveOption_ = true, thirdCurveOption_ = false, curvesEdited_ = false;
  unsigned graphType_ = 0;
  CSVImportProperty csvImport_{0};
  CsvImportReader::NumberTable csvRows_;  // empty but during an import
};

}  // namespace zyndata
