// The commands that switch one state of geometry. Each is a row: its name in scripts, the setting and its new value.
#pragma once

#include <optional>

#include "commands/NodeChangingCommand.h"
#include "datasets/LocationDataSet.h"

namespace zyncmd {

struct StateSwitch {
  std::string_view name;
  zyndata::Switch zyndata::LocationDataSet::*setting;
  std::optional<bool> value;  // none: on, unless it is on in all nodes
  std::string_view whenOn = {}, whenOff = {};  // what tells a script's user then which of both was done
};

class GeometrySwitchCommand : public AbstractGeometryChangingCommand {
 public:
  CommandDoResult doAction() override;
  void setShouldBeLogged(bool on) { flags.shouldBeLogged = on; }

 protected:
  explicit GeometrySwitchCommand(const StateSwitch& state) : NodeChangingCommand(state.name), state_(state) {}
  GeometrySwitchCommand(const StateSwitch& state, const Nodes& nodes)
      : NodeChangingCommand(state.name, nodes), state_(state) {}
  GeometrySwitchCommand(const StateSwitch& state, CommandArguments arguments)
      : NodeChangingCommand(state.name, std::move(arguments)), state_(state) {}

  bool makeTheChange(SelectionDependantState& values) override;

 private:
  bool isOffInAny() const;
  void tellWhatWasDone() const;
  zyndata::Switch* settingIn(const SelectionDependantState& values) const;  // null when there is none

  StateSwitch state_;
};

template <const StateSwitch& state>
class GeometryStateCommand : public GeometrySwitchCommand {
 public:
  static constexpr std::string_view description_ = state.name;

  GeometryStateCommand() : GeometrySwitchCommand(state) {}  // on what is selected
  explicit GeometryStateCommand(const Nodes& nodes) : GeometrySwitchCommand(state, nodes) {}
  explicit GeometryStateCommand(CommandArguments arguments) : GeometrySwitchCommand(state, std::move(arguments)) {}

  static std::unique_ptr<Command> make(const zynscript::XMLNode& element) {
    return makeForNodes<GeometryStateCommand>(element);
  }
};

inline constexpr StateSwitch activate{"activate_geometry", &zyndata::LocationDataSet::deActivate, false},
    deactivate{"deactivate_geometry", &zyndata::LocationDataSet::deActivate, true},
    hide{"hide_geometry", &zyndata::LocationDataSet::hide, true},
    reveal{"reveal_geometry", &zyndata::LocationDataSet::hide, false},
    localizeGrid{"localize_grid_geometry", &zyndata::LocationDataSet::localizeGrid, std::nullopt,
                 "now with a grid of its own", "no longer with a grid of its own"};

class ActivateGeometryCommand final : public GeometryStateCommand<activate> {
  using GeometryStateCommand::GeometryStateCommand;
};
class DeactivateGeometryCommand final : public GeometryStateCommand<deactivate> {
  using GeometryStateCommand::GeometryStateCommand;
};
class HideGeometryCommand final : public GeometryStateCommand<hide> {
  using GeometryStateCommand::GeometryStateCommand;
};
class RevealGeometryCommand final : public GeometryStateCommand<reveal> {
  using GeometryStateCommand::GeometryStateCommand;
};
class LocalizeGridGeometryCommand final : public GeometryStateCommand<localizeGrid> {
  using GeometryStateCommand::GeometryStateCommand;
};

// Without a form in scripts, and never logged. What is selected does not matter to it.
class LightweightCommand final : public GeometrySwitchCommand {
 public:
  LightweightCommand(const Nodes& nodes, bool lightweight)
      : GeometrySwitchCommand({"UNSET", &zyndata::LocationDataSet::lightweight, lightweight}, nodes),
        hasNodes_(!nodes.empty()) {
    setShouldBeLogged(false);
  }
  void initialize() override {
    if (hasNodes_) GeometrySwitchCommand::initialize();
  }

 private:
  bool hasNodes_;
};

}  // namespace zyncmd
