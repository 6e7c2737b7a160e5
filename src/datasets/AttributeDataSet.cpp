/*
 * Lays out and collects what attributes share, with the name first so that derived sets can append
 * after it.
 */
#include "datasets/AttributeDataSet.h"

namespace zyndata {

AttributeDataSet::AttributeDataSet(std::string_view tab, AttributeResolver* resolver)
    : DataSet(resolver), attributeData("attributeData", tab, 0) {}

void AttributeDataSet::fillPropertySheet(PropertySheet& sheet) {
  attributeData.clearMembers();
  attributeData.members.push_back(&name);  // valid or not
  sheet.addGroup(attributeData);
  notes_.fillPropertySheet(sheet);
}

void AttributeDataSet::getProperties(std::vector<Property*>& properties) const {
  DataSet::getProperties(properties);
  // The notes are a data set of their own, so their properties are added separately.
  notes_.getProperties(properties);
}

}  // namespace zyndata
