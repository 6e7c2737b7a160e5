#include "commands/GeometryStateCommands.h"

namespace zyncmd {
namespace {

using zynscript::MakerOf;

const MakerOf<ActivateGeometryCommand> activateMaker;
const MakerOf<DeactivateGeometryCommand> deactivateMaker;
const MakerOf<HideGeometryCommand> hideMaker;
const MakerOf<RevealGeometryCommand> revealMaker;
const MakerOf<LocalizeGridGeometryCommand> localizeGridMaker;

}  // namespace

CommandDoResult GeometrySwitchCommand::doAction() {
  auto* const set = editedNodes.empty() ? nullptr : dynamic_cast<zyndata::LocationDataSet*>(ownDataSet());
  if (set) {
    zyndata::Switch& setting = set->*state_.setting;
    const bool value = state_.value.value_or(!setting.value);
    const bool canChange = setting.valid && setting.visibility != zyndata::Visibility::readOnly;
    if (!canChange && value != setting.value) {
      zynscript::note('"' + editedNodes.front()->getNodeName() + "\" keeps its setting \"" +
                      std::string(setting.key.name) + '"');
    }
    setting.setStoredValue(value);
  }
  return NodeChangingCommand::doAction();
}

}  // namespace zyncmd
