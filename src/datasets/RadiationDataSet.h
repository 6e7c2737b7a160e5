// The settings of a radiation attribute: whether a surface exchanges radiation, and how finely it is divided for that.
#pragma once

#include "data/CodedEnum.h"
#include "data/FindProperties.h"
#include "data/NumericValue.h"
#include "data/Units.h"
#include "datasets/AttributeDataSet.h"

namespace zyndata {

// The value held is the position of a row, not its code; here the two happen to be equal.
struct RadiationTypeEnum : CodedEnum<RadiationTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "surface";
  static constexpr EnumRow rows[] = {{"nonRadiating", 0}, {"singleRadiating", 1}, {"subDividedRadiating", 2}};

  // Compares with the row "subDividedRadiating", so a row inserted ahead of it would change the
  // answer although its code stayed 2.
  bool isSubdivided() const { return value == 2; }
};

class RadiationDataSet : public Cloned<RadiationDataSet, AttributeDataSet> {
 public:
  RadiationDataSet();
  ~RadiationDataSet() override;

  RadiationTypeEnum surface{*this, 2178};
  // Declared ahead of the tolerance, in spite of its higher id, because the number takes the unit
  // when it is built.
  LengthUnit lengthUnit{*this, 2180};
  Number subdividedSurfaceTolerance{*this, 2179, "subdivedSurfaceTolerance", lengthUnit, above(0)};
  AreaUnit areaUnit{*this, 2182};
  Number minimumAreaConsidered{*this, 2181, "minimumAreaConsidered", areaUnit, atLeast(0)};

  void fillPropertySheet(PropertySheet& sheet) override;
  // Only the tolerance depends on the choice; minimumAreaConsidered is not touched here.
  void updateVisibility() override { subdividedSurfaceTolerance.setVisible(surface.isSubdivided()); }

  static void appendFindProperties(FindProperties& list);
};

}  // namespace zyndata
