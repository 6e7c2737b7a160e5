/*
 * Shows the flow settings that fit the chosen way of giving the flow, and opens the construction
 * group with them. The choice comes from the derived class through getFlowType(), so showFlow()
 * and layOutFlow() must not be called from this constructor, when that part does not exist yet.
 */
#include "datasets/RecircBaseDataSet.h"

namespace zyndata {

RecircBaseDataSet::RecircBaseDataSet(AttributeResolver* resolver, std::string_view tab)
    : LocationDataSet(resolver), constructionData("constructionData", tab) {
  addProperty(fanCurve.getGraphProperty());
  createGroupAttachmentDataSet();  // devices join aisles and groups of coolers
}

void RecircBaseDataSet::showFlow() {
  enum : unsigned { fixedVolume, fixedVelocity, linearCurve, nonLinearCurve };  // the model's codes
  // Asks for the code, not the row, because each kind of device orders its rows as it likes.
  const unsigned flow = getFlowType().getStoredModelValue();
  const bool byCurve = flow == nonLinearCurve;  // its ends are shown as the two values
  // A fixed velocity hides both numbers, a fixed volume shows this one alone, and either curve
  // shows both.
  volumeFlowRate.setVisible(flow == fixedVolume || flow == linearCurve || byCurve);
  pressure.setVisible(flow == linearCurve || byCurve);
  fanCurve.show(byCurve);
  // Set on each call, so that leaving the nonlinear curve also takes the mark off both numbers
  // again.
  volumeFlowRate.setForceChanged(byCurve);
  pressure.setForceChanged(byCurve);
}

void RecircBaseDataSet::layOutFlow(PropertySheet& sheet) {
  layOut(sheet, constructionData, getFlowType(), volumeFlowRate, pressure);
  fanCurve.addToGroup(constructionData);
}

void RecircBaseDataSet::appendFindProperties(FindProperties& list) {
  static constexpr FindRow rows[] = {{"openVolumeFlowRate", 153, findIn<VolRateUnit>},
                                     {"pressureAtStagnation", 155, findIn<PressureUnit>}};
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
