// The settings of a compact component: a package of which the solver knows a small thermal network alone. Each part of
// them has a group of its own on the sheet and looks at the others through this data set.
#pragma once

#include "data/Units.h"
#include "datasets/CompactComponentBallsPinsData.h"
#include "datasets/CompactComponentGeometryData.h"
#include "datasets/CompactComponentLeadsData.h"
#include "datasets/CompactComponentModelData.h"
#include "datasets/CompactComponentNetworkData.h"
#include "datasets/EditHints.h"
#include "datasets/LocationDataSet.h"
#include "datasets/PowerScalableDataSet.h"

namespace zyndata {

class CompactComponentDataSet : public Cloned<CompactComponentDataSet, LocationDataSet>,
                                public PowerScalableDataSet,
                                public EditHints {
 public:
  explicit CompactComponentDataSet(AttributeResolver* resolver);
  ~CompactComponentDataSet() override;

  LengthUnit constructionLengthUnit{*this, 149, "constructionLengthUnit"};
  ResistanceUnit resistanceUnit{*this, 150};
  PowerUnit powerUnit{*this, 151};
  AreaUnit areaUnit{*this, 152};

  CompactComponentModelData modelData{*this};
  CompactComponentGeometryData geometryData{*this};
  CompactComponentBallsPinsData ballsPinsData{*this};
  CompactComponentLeadsData leadsData{*this};
  CompactComponentNetworkData networkData{*this};

  // Such a data set gives the object its links as a whole, not change by change.
  bool isCompactAllModified() const { return allModified_; }
  void markAllModified() override;

  void scalePower(double factor) override { modelData.junctionPowerTable.scalePower(factor); }
  std::string_view hintFor(const Property& setting) const override;
  void updateVisibility() override;
  void fillPropertySheet(PropertySheet& sheet) override;

  static void appendFindProperties(FindProperties& list, AttributeResolver* resolver);

 private:
  static constexpr std::string_view tab = "CompactComponent";
  LogicalGroup modelGroup_{"modelData", tab}, geometryGroup_{"geometryData", tab},
      ballsPinsGroup_{"ballsPinsData", tab}, leadsGroup_{"leadsData", tab}, networkGroup_{"networkData", tab};
  bool allModified_ = false;
};

}  // namespace zyndata
