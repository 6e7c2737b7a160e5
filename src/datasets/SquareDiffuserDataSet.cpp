/*
 * Lays out the diffuser's own settings ahead of those of its location, and lists the ones that can
 * be searched for.
 */
#include "datasets/SquareDiffuserDataSet.h"

namespace zyndata {

void SquareDiffuserDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, lengthX0, widthY0, thicknessZ0, activeJets_, x0High, y0High, x0Low, y0Low,
         volumeFlowRate, jetAngle, ambientConditions);
  LocationDataSet::fillPropertySheet(sheet);
}

void SquareDiffuserDataSet::appendFindProperties(FindProperties& list, AttributeResolver* resolver) {
  // Ids repeat those of the class's members, but keys may differ: 151 is jetX0High here and x0High
  // there.
  static constexpr FindRow rows[] = {
      {"lengthX0", 148, findIn<LengthUnit>},    {"widthY0", 149, findIn<LengthUnit>},
      {"thicknessZ0", 150, findIn<LengthUnit>}, {"jetX0High", 151, find<Switch>},
      {"jetY0High", 152, find<Switch>},         {"jetX0Low", 153, find<Switch>},
      {"jetY0Low", 154, find<Switch>},          {"volumeFlowRate", 156, findIn<VolRateUnit>},
      {"jetAngle", 158, findIn<AngleUnit>},
  };
  zyndata::appendFindProperties(list, rows);
  // Needs the resolver, which is known only at run time, so it cannot be a constant row.
  list.push_back(std::make_unique<AttachmentProperty>(159, "ambientConditions", AttributeType::ambient, resolver));
}

}  // namespace zyndata
