#include "geometry/PRJPoint.h"

#include "datasets/LocationDataSet.h"

void PRJPoint::offerSettings(zyndata::LocationDataSet& set) const {
  PRJTransfObj::offerSettings(set);
  set.size.setValid(false);
  set.collapse.setValid(false);
  set.localizeGrid.setValid(false);
}
