// The settings of a controller: the control of the source within it, the frequency at which it starts and the rule by
// which it changes frequency.
#pragma once

#include <map>

#include "data/FindProperties.h"
#include "data/UndoValue.h"
#include "datasets/ControlEnums.h"
#include "datasets/LocationDataSet.h"

namespace zyndata {

// The frequency at which a controller starts: one of its control's, by serial. Each control that it has had since the
// last choice keeps its own. The position counts for a new one.
struct StartingFrequency {
  unsigned position = 0;
  std::map<ZYNSerial, ZYNSerial> chosen{};  // by control

  friend bool operator==(const StartingFrequency&, const StartingFrequency&) = default;
};

class ControllerDataSet : public Cloned<ControllerDataSet, LocationDataSet> {
 public:
  explicit ControllerDataSet(AttributeResolver* resolver);
  ~ControllerDataSet() override;

  AttachmentProperty controlAttachment{*this, 147, "controlAttachment", AttributeType::control};
  ControlFrequencyEnum startingFrequency{*this, 148, "startingFrequency"};
  ControlFrequencyEnum solveCurrentFrequency{*this, 149, "solveCurrentFrequency"};  // only shown
  FrequencySwitchingCriteriaEnum frequencySwitchingCriteria{*this, 150};
  UndoValue<StartingFrequency> start{*this, 151, "start"};

  void setAttachment(const Interface::IProperty* attribute) override;  // a control; nothing else
  // Without a source there is nothing to control, and the settings can only be read. Called last in a fill.
  void setSourceWithinController(bool within);

  void fillPropertySheet(PropertySheet& sheet) override;
  // `amongAll`: the frequencies of all controls, not of one controller's own.
  static void appendFindProperties(FindProperties& list, AttributeResolver* resolver, bool amongAll);

 private:
  LogicalGroup constructionData_{"constructionData", "Controller"};
};

}  // namespace zyndata
