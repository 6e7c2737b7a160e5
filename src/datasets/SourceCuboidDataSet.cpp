#include "datasets/SourceCuboidDataSet.h"

namespace zyndata {

SourceCuboidDataSet::SourceCuboidDataSet(AttributeResolver* resolver) : Cloned(resolver) {}

SourceCuboidDataSet::~SourceCuboidDataSet() = default;

void SourceCuboidDataSet::fillPropertySheet(PropertySheet& sheet) {
  LocationDataSet::fillPropertySheet(sheet);
  if (applySourceTo.valid) getAttachmentDataSet().getAttachmentsGroup().members.push_back(&applySourceTo);
}

void SourceCuboidDataSet::appendFindProperties(FindProperties& list) {
  static constexpr FindRow rows[] = {{"applySourceTo", 147, find<SourceSideEnum>}};
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
