// A monitor array shows no settings but those that every object has. Undo data holds its size as well.
#pragma once

#include "datasets/LocationDataSet.h"

namespace zyndata {

class MonitorArrayDataSet : public Cloned<MonitorArrayDataSet, LocationDataSet> {
 public:
  explicit MonitorArrayDataSet(AttributeResolver* resolver) : Cloned(resolver) {}

  Number exactSizes[3]{{*this, 147, "UNSEEN_STRING"}, {*this, 148, "UNSEEN_STRING"}, {*this, 149, "UNSEEN_STRING"}};
};

}  // namespace zyndata
