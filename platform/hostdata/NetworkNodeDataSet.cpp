/*
 * Lays out the capacitance of a node and its switch in a group of their own, ahead of the base's
 * settings.
 */
#include "hostdata/NetworkNodeDataSet.h"

namespace zyndata {

NetworkNodeDataSet::NetworkNodeDataSet(AttributeResolver* resolver) : Cloned(resolver) {}
NetworkNodeDataSet::~NetworkNodeDataSet() = default;

void NetworkNodeDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, hasCapacitance, capacitance);
  LocationDataSet::fillPropertySheet(sheet);
}

}  // namespace zyndata
