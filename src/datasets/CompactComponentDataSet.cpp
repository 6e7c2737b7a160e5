/*
 * Joins the parts of a compact component, namely model, geometry, balls and pins, leads and
 * network, into one data set with a group for each. Each part appends its own settings and updates
 * its own states, and this class decides which groups apply.
 */
#include "datasets/CompactComponentDataSet.h"

#include <algorithm>
#include <ranges>

namespace zyndata {
namespace {

template <class Part>
void collect(LogicalGroup& group, Part& part) {
  // Cleared first, so that a group can be filled again on each update and layout without doubling
  // its members.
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

std::string_view CompactComponentDataSet::hintFor(const Property& setting) const {
  const auto& junctions = modelData.junctionPowerTable.getFilled();
  const auto isHot = [](const IndexedValue& power) { return power.value != 0; };
  // The first filled entry is passed over: powers of 2 and 0 give no hint, 2 and 1.5 do, unless
  // the model is general.
  const bool losesHeat =
      !modelData.modelType.isGeneral() && std::ranges::any_of(junctions | std::views::drop(1), isHot);
  return &setting == &modelData.modelType && losesHeat ? "keeps the heat of the first junction alone" : "";
}

void CompactComponentDataSet::updateVisibility() {
  // Balls and leads have settings of one name. A script means the one that is shown, so a group that does not apply is
  // hidden with all that is in it.
  collect(ballsPinsGroup_, ballsPinsData);
  collect(leadsGroup_, leadsData);
  // Undoes the hiding of an earlier update before the parts choose what to show.
  show(true, ballsPinsGroup_, leadsGroup_);

  modelData.updatePropertyStates();
  geometryData.updatePropertyStates();
  ballsPinsData.updatePropertyStates();
  leadsData.updatePropertyStates();
  networkData.updatePropertyStates();

  const bool general = modelData.modelType.isGeneral(), peripheral = modelData.packageType.isPeripheral();
  // Hiding comes last, as the parts' own updates could show members again. A general model keeps
  // leads if the package is peripheral and balls if not; other models keep neither.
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
  // The location settings of the base follow the component's own groups.
  LocationDataSet::fillPropertySheet(sheet);
}

void CompactComponentDataSet::appendFindProperties(FindProperties& list, AttributeResolver* resolver) {
  CompactComponentModelData::appendFindProperties(list, resolver);
  CompactComponentGeometryData::appendFindProperties(list);
  CompactComponentBallsPinsData::appendFindProperties(list);
}

}  // namespace zyndata
