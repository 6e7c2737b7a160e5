/*
 * Adds to the location settings of a source the side of a plate that it acts on, and a hint at the
 * source attachment where people are offered.
 */
#include "datasets/SourceCuboidDataSet.h"

namespace zyndata {

SourceCuboidDataSet::SourceCuboidDataSet(AttributeResolver* resolver) : Cloned(resolver) {}

SourceCuboidDataSet::~SourceCuboidDataSet() = default;

std::string_view SourceCuboidDataSet::hintFor(const Property& setting) const {
  return hasPeople && setting.key.name == "sourceAttachment" ? "takes the place of the people" : "";
}

void SourceCuboidDataSet::fillPropertySheet(PropertySheet& sheet) {
  LocationDataSet::fillPropertySheet(sheet);
  // The side is pushed straight into the attachments group, so this has to follow the base call
  // that lays that group out.
  if (applySourceTo.valid) getAttachmentDataSet().getAttachmentsGroup().members.push_back(&applySourceTo);
}

void SourceCuboidDataSet::appendFindProperties(FindProperties& list) {
  static constexpr FindRow rows[] = {{"applySourceTo", 147, find<SourceSideEnum>}};
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
