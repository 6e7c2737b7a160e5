// The settings of an occupancy: how many people are in a room, and how active they are.
#pragma once

#include "data/CodedEnum.h"
#include "data/FindProperties.h"
#include "data/NumericValue.h"
#include "data/Units.h"
#include "datasets/AttributeDataSet.h"

namespace zyndata {

// The value is the position of a row, not its code: "specified" stands at position 3 but has code
// 0. Moving or inserting rows therefore changes what isSpecified() tests.
struct ActivityLevelEnum : CodedEnum<ActivityLevelEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "activityLevel";
  static constexpr EnumRow rows[] = {{"low", 1}, {"medium", 2}, {"high", 3}, {"specified", 0}};
  static constexpr std::optional<int> otherCode = 1;

  bool isSpecified() const { return value == 3; }
};

class OccupancyDataSet : public Cloned<OccupancyDataSet, AttributeDataSet> {
 public:
  OccupancyDataSet();
  ~OccupancyDataSet() override;

  // Declared ahead of activityLevelValue, whose constructor takes it: members are built in the
  // order of their declaration.
  PowerUnit powerUnit{*this, 2181};
  Count occupancyLevel{*this, 2178, "occupancyLevel", atLeast(0), atMost(32767)};
  ActivityLevelEnum activityLevel{*this, 2179};
  Number activityLevelValue{*this, 2180, "activityLevelValue", powerUnit, atLeast(0)};  // of each person

  void fillPropertySheet(PropertySheet& sheet) override;
  // The number appears just for "specified"; with low, medium or high it is hidden, though its
  // value is not touched here.
  void updateVisibility() override { activityLevelValue.setVisible(activityLevel.isSpecified()); }

  static void appendFindProperties(FindProperties& list);
};

}  // namespace zyndata
