// How the system grid divides one direction, within the settings of the grid: by the largest cells or by a least number
// of them, never below a smallest size, and how gently cells grow.
#pragma once

#include <string_view>

#include "data/BoundedDoubleValue.h"
#include "datasets/GridEnums.h"

namespace zyndata {

struct SystemGridAxisData {
  // The axis is "x", "y" or "z" and tells its settings from those of the others.
  SystemGridAxisData(DataSet& owner, unsigned firstId, std::string_view axis, const UnitProxy* length);

  GridSpecEnum minNoMaxSize;
  BoundedDoubleValue minimumSize, minimumNumber, maximumSize, smoothingValue;

  // Of the solution domain, in m: the sliders of both sizes go by it.
  void setExtent(double extent);
  // Each size also limits the other, by what they are now.
  void updateSizeLimits();
  // For sizes that are to hold along the other axis, too.
  void limitSizesAlso(const SystemGridAxisData& other);

  // Marks as mixed what differs between the two, whether or not it is shown.
  void merge(SystemGridAxisData& other);
  void setVisible(bool visible, bool smoothingOn);
  void refreshSpecVisibility(bool visible);  // of the largest size and the least number alone
};

}  // namespace zyndata
