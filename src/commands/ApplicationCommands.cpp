/*
 * Closes the main window, switches the beta mode and applies a calibration, each through managers
 * reached by the model access. Quitting is also visible outside its command, through a flag shared
 * by the whole process. The beta command remembers the earlier setting for undo, while the
 * calibration command holds a state from its manager that undo and redo exchange.
 */
#include "commands/ApplicationCommands.h"

#include <atomic>

#include "commands/SwapKept.h"
#include "data/Value.h"
#include "hostdata/UserPreferencesDataSet.h"

template class zynscript::MakerOf<zyncmd::QuitCommand>;
template class zynscript::MakerOf<zyncmd::BetaEnableCommand>;
template class zynscript::MakerOf<zyncmd::CalibrationSetupCommand>;

namespace zyncmd {

using zynscript::append;
using zynscript::SimpleCommandArgument;
using zynscript::XMLNode;

namespace {

constexpr std::string_view qolvisPower = "qolvis_power", duration = "qolvis_duration",
                           initialTemperature = "qolvis_temperature_initial",
                           regenerateTimePatches = "regenerate_time_patches";

// Atomic, so that isQuitting() can be asked from any thread.
std::atomic<bool> quits = false;

}  // namespace

// The flag goes up at construction, so isQuitting() is already true when doAction() closes the
// window.
QuitCommand::QuitCommand() : Command(description_, {}, {.isForProject = false}) { quits = true; }
QuitCommand::~QuitCommand() { quits = false; }
bool QuitCommand::isQuitting() { return quits; }

CommandDoResult QuitCommand::doAction() {
  modelAccess(*this)->getGuiInterfaceManager().getGuiSystemMessageInterfaceManager().closeMainWindow();
  return CommandDoResult::done;
}

// Until doAction() has read the preference, the earlier setting is taken to be the opposite of the
// new one.
BetaEnableCommand::BetaEnableCommand(bool enabled, bool record)
    : Command(description_, {}, {.canBeUndone = record, .shouldBeLogged = record, .isForProject = false}),
      enabled_(enabled),
      wasEnabled_(!enabled) {
  append<SimpleCommandArgument>(arguments, ENABLED, enabled);
}

std::unique_ptr<zynscript::Command> BetaEnableCommand::make(const XMLNode& element) {
  bool enabled;
  return element.getAttribute(ENABLED, enabled) ? std::make_unique<BetaEnableCommand>(enabled, true) : nullptr;
}

CommandDoResult BetaEnableCommand::doAction() {
  auto& manager = modelAccess(*this)->getGuiUserPreferencesInterfaceManager();
  const auto* const preferences = dynamic_cast<const zyndata::UserPreferencesDataSet*>(manager.getDataSet());
  const auto* const beta =
      preferences ? dynamic_cast<const zyndata::Switch*>(preferences->find("Preferences.BetaEnabled")) : nullptr;
  // Has to be read before enable() overwrites the preference. If beta mode is switched on while it
  // is on already, wasEnabled_ becomes true and undo leaves it on.
  if (beta) wasEnabled_ = beta->value;
  enable(enabled_);
  return CommandDoResult::done;
}

// Doing, undoing and redoing all come through here, so the project and the preferences get the
// same value. betaModeChange() comes last, when both have it.
void BetaEnableCommand::enable(bool on) {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  access.getGuiProjectInterfaceManager().setBetaEnabled(on);
  access.getGuiUserPreferencesInterfaceManager().setBetaEnable(on);
  access.getGuiGeometryNodeInterfaceManager().betaModeChange();
}

std::unique_ptr<zynscript::Command> CalibrationSetupCommand::make(const XMLNode& element) {
  double watts, seconds, degrees;
  bool regenerates = true;
  // All three values are looked up before the check below, so one that is missing does not keep
  // the others from being looked up.
  const bool hasPower = element.getAttribute(qolvisPower, watts), hasDuration = element.getAttribute(duration, seconds),
             hasTemperature = element.getAttribute(initialTemperature, degrees);
  {
    // The block limits the optional lookup to this one attribute; true is the value it starts
    // with.
    const zynscript::OptionalLookups optional;
    element.getAttribute(regenerateTimePatches, regenerates);
  }
  if (!hasPower || !hasDuration || !hasTemperature) return nullptr;
  return std::make_unique<CalibrationSetupCommand>(watts, seconds, degrees, regenerates);
}

// The constructors keep the values in message_ and pass on an empty argument list, so the
// arguments are filled in from the message here.
void CalibrationSetupCommand::initialize() {
  if (madeFromArguments) return;
  append<SimpleCommandArgument>(arguments, qolvisPower, message_.getQolVisPower());
  append<SimpleCommandArgument>(arguments, duration, message_.getQolVisDuration());
  append<SimpleCommandArgument>(arguments, initialTemperature, message_.getQolVisTemperatureInitial());
  append<SimpleCommandArgument>(arguments, regenerateTimePatches, message_.getRegenerateTimePatches());
}

CommandDoResult CalibrationSetupCommand::doAction() {
  auto& manager = modelAccess(*this)->getGuiCalibrationSetupInterfaceManager();
  if (manager.doCalibrationSetup(message_, held_)) return CommandDoResult::done;
  // Drops whatever a failed calibration left, so that holdsUndoData() answers false.
  held_.reset();
  return CommandDoResult::failed;
}

// Undo and redo are the same exchange: the held state goes to the manager, and fresh is the place
// for the state that the next swap needs.
bool CalibrationSetupCommand::performSwap() {
  return swapKept(held_, [this](const auto& held, auto& fresh) {
    return modelAccess(*this)->getGuiCalibrationSetupInterfaceManager().undoCalibrationSetup(held, fresh);
  });
}

}  // namespace zyncmd
