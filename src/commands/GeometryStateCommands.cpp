#include "commands/GeometryStateCommands.h"

#include "base/ModelMessageSink.h"
#include "files/Text.h"

template class zynscript::MakerOf<zyncmd::ActivateGeometryCommand>;
template class zynscript::MakerOf<zyncmd::DeactivateGeometryCommand>;
template class zynscript::MakerOf<zyncmd::HideGeometryCommand>;
template class zynscript::MakerOf<zyncmd::RevealGeometryCommand>;
template class zynscript::MakerOf<zyncmd::LocalizeGridGeometryCommand>;

namespace zyncmd {
namespace {

bool canChange(const zyndata::Switch& setting) {
  return setting.valid && setting.visibility != zyndata::Visibility::readOnly;
}

}  // namespace

CommandDoResult GeometrySwitchCommand::doAction() {
  const bool isToggled = !state_.value;
  if (isToggled) state_.value = isOffInAny();
  reportsRefusal = false;
  const CommandDoResult result = NodeChangingCommand::doAction();
  if (isToggled && madeFromArguments) tellWhatWasDone();
  return result;
}

bool GeometrySwitchCommand::makeTheChange(SelectionDependantState& values) {
  zyndata::Switch* const setting = settingIn(values);
  if (setting && !canChange(*setting) && setting->value != state_.value) {
    zynscript::note("keeps its setting \"" + std::string(setting->key.name) + '"');
    return false;
  }
  if (setting) setting->setStoredValue(*state_.value);
  return setting != nullptr;
}

// Of the nodes that can have it at all; true also when there are none.
bool GeometrySwitchCommand::isOffInAny() const {
  SelectionDependantState values;
  bool isOnInSome = false;
  for (GuiInterface* const node : editedNodes) {
    showValues(*node, values);
    const zyndata::Switch* const setting = settingIn(values);
    if (!setting || !canChange(*setting)) continue;
    if (!setting->value) return true;
    isOnInSome = true;
  }
  return !isOnInSome;
}

void GeometrySwitchCommand::tellWhatWasDone() const {
  auto& manager = GeometryKind::manager(*modelAccess(*this));
  std::vector<std::string> changed;
  for (const auto& [id, replaced] : previousData) {
    if (const auto* const node = manager.getGuiNodeInterface(id)) changed.push_back('"' + node->getNodeName() + '"');
  }
  if (changed.empty()) return;
  const std::string names = listNames(changed) + ": ";
  if (!*state_.value) return zynscript::note(names + std::string(state_.whenOff));
  ModelMessageSink::post(ModelMessageSink::general, ModelMessageSink::information, ModelMessageSink::wholeText,
                         (names + std::string(state_.whenOn)).c_str());  // as the name of the command says
}

zyndata::Switch* GeometrySwitchCommand::settingIn(const SelectionDependantState& values) const {
  auto* const set = dynamic_cast<zyndata::LocationDataSet*>(values.getDataSet());
  return set ? &(set->*state_.setting) : nullptr;
}

}  // namespace zyncmd
