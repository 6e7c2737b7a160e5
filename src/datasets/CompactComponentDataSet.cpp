#include "datasets/CompactComponentDataSet.h"

namespace zyndata {
namespace {

template <class Part>
void collect(LogicalGroup& group, Part& part) {
  group.clearMembers();
  part.appendTo(group);
}

}  // namespace

CompactComponentDataSet::CompactComponentDataSet(AttributeResolver* resolver) : Cloned(resolver) {}
CompactComponentDataSet::~CompactComponentDataSet() = default;

void CompactComponentDataSet::markAllModified() {
  allModified_ = true;
  LocationDataSet::markAllModified();
}

void CompactComponentDataSet::updateVisibility() {
  // Balls and leads have settings of one name. A script means the one that is shown, so a group that does not apply is
  // hidden with all that is in it.
  collect(ballsPinsGroup_, ballsPinsData);
  collect(leadsGroup_, leadsData);
  show(true, ballsPinsGroup_, leadsGroup_);

  modelData.updatePropertyStates();
  geometryData.updatePropertyStates();
  ballsPinsData.updatePropertyStates();
  leadsData.updatePropertyStates();
  networkData.updatePropertyStates();

  const bool general = modelData.modelType.isGeneral(), peripheral = modelData.packageType.isPeripheral();
  if (!general || peripheral) ballsPinsGroup_.setVisible(false);
  if (!general || !peripheral) leadsGroup_.setVisible(false);
}

void CompactComponentDataSet::fillPropertySheet(PropertySheet& sheet) {
  const auto layOutPart = [&](LogicalGroup& group, auto& part) {
    collect(group, part);
    sheet.addGroup(group);
  };
  layOutPart(modelGroup_, modelData);
  layOutPart(geometryGroup_, geometryData);
  layOutPart(ballsPinsGroup_, ballsPinsData);
  layOutPart(leadsGroup_, leadsData);
  layOutPart(networkGroup_, networkData);
  LocationDataSet::fillPropertySheet(sheet);
}

void CompactComponentDataSet::appendFindProperties(FindProperties& list, AttributeResolver* resolver) {
  CompactComponentModelData::appendFindProperties(list, resolver);
  CompactComponentGeometryData::appendFindProperties(list);
  CompactComponentBallsPinsData::appendFindProperties(list);
}

}  // namespace zyndata
