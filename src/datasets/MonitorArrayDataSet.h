// A monitor array shows no settings but those that every object has. Its own values are here for programs that undo or
// store by them.
#pragma once

#include "datasets/LocationDataSet.h"

namespace zyndata {

class MonitorArrayDataSet : public Cloned<MonitorArrayDataSet, LocationDataSet> {
 public:
  explicit MonitorArrayDataSet(AttributeResolver* resolver) : Cloned(resolver) {}

  Number sizes[3]{{*this, 147, "UNSEEN_STRING"}, {*this, 148, "UNSEEN_STRING"}, {*this, 149, "UNSEEN_STRING"}};
  Number counts[3]{{*this, 150, "UNSEEN_STRING"}, {*this, 151, "UNSEEN_STRING"}, {*this, 152, "UNSEEN_STRING"}};
  Number distribution{*this, 153, "UNSEEN_STRING"}, useCounts{*this, 154, "UNSEEN_STRING"};
};

}  // namespace zyndata
