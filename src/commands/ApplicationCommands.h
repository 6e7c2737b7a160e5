// Commands that concern the application rather than the project: quitting, its beta mode, and the calibration by a
// measurement of the thermal transient tester.
#pragma once

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

class QuitCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "quit";

  QuitCommand();
  ~QuitCommand() override;
  static std::unique_ptr<Command> make(const zynscript::XMLNode&) { return std::make_unique<QuitCommand>(); }

  CommandDoResult doAction() override;

  // From the making of such a command until one is deleted.
  static bool isQuitting();
};

class BetaEnableCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "beta_enable", ENABLED = "enabled";

  BetaEnableCommand(bool enabled, bool record);  // recorded: it can be undone, and stands in the log
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  CommandDoResult doAction() override;
  bool undoAction() override { return enable(wasEnabled_), true; }
  bool redoAction() override { return enable(enabled_), true; }

 private:
  void enable(bool on);

  bool enabled_, wasEnabled_;
};

class CalibrationSetupCommand final : public zynscript::Command {
 public:
  static constexpr std::string_view description_ = "adjust_calibration_parameters";

  explicit CalibrationSetupCommand(const zyninterface::CalibrationSetupMessage& message)
      : Command(description_, {}, {.shouldBeLogged = false}), message_(message) {}
  CalibrationSetupCommand(double power, double duration, double temperatureInitial, bool regenerateTimePatches)
      : CalibrationSetupCommand(
            zyninterface::CalibrationSetupMessage(power, duration, temperatureInitial, regenerateTimePatches)) {}
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;
  bool undoAction() override { return performSwap(); }
  bool redoAction() override { return performSwap(); }
  bool holdsUndoData() const override { return held_ != nullptr; }

 private:
  bool performSwap();

  zyninterface::CalibrationSetupMessage message_;
  zyninterface::HeldCalibration held_;  // the state to go back to; none before the manager has given one
};

}  // namespace zyncmd
