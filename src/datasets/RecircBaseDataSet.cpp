#include "datasets/RecircBaseDataSet.h"

namespace zyndata {

RecircBaseDataSet::RecircBaseDataSet(AttributeResolver* resolver, std::string_view tab)
    : LocationDataSet(resolver), constructionData("constructionData", tab) {
  addProperty(fanCurve.getGraphProperty());
  createGroupAttachmentDataSet();  // devices join aisles and groups of coolers
}

void RecircBaseDataSet::appendFindProperties(FindProperties& list) {
  static constexpr FindRow rows[] = {{"openVolumeFlowRate", 153, findIn<VolRateUnit>},
                                     {"pressureAtStagnation", 155, findIn<PressureUnit>}};
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
