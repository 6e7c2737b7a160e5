// Replaces what stands behind an entry of the sheet: the curves of a chart, the sources of a die. All of it travels in
// one argument, which is a class with
//
//   using Setting = zyndata::GraphProperty;                   // that a window edits
//   explicit CurveModifyCommandArgument(const Setting&);
//   explicit CurveModifyCommandArgument(const XMLNode&);      // the command's own element
//   bool applyTo(SelectionDependantState& values) const;      // of one node; false: it cannot, and a note says why
#pragma once

#include <map>
#include <memory>
#include <string>

#include "commands/NodeChangingCommand.h"
#include "commands/NodeUtilities.h"
#include "data/Units.h"

namespace zyncmd {

template <class Kind, class Argument, const std::string_view& name>
class ModifyContentCommand : public NodeChangingCommand<Kind> {
 public:
  static constexpr std::string_view description_ = name;

  explicit ModifyContentCommand(const typename Argument::Setting& edited)
      : NodeChangingCommand<Kind>(name), setting_(edited.key.name) {
    zynscript::append<Argument>(this->fromSheet, edited);
  }
  explicit ModifyContentCommand(CommandArguments arguments) : NodeChangingCommand<Kind>(name, std::move(arguments)) {}

  static std::unique_ptr<zynscript::Command> make(const zynscript::XMLNode& element) {
    CommandArguments arguments;
    if (!Kind::readNames(element, arguments)) return nullptr;
    zynscript::append<Argument>(arguments, element);
    return std::make_unique<ModifyContentCommand>(std::move(arguments));
  }

 private:
  bool makeTheChange(SelectionDependantState& values) override {
    return dynamic_cast<const Argument&>(*this->arguments.back()).applyTo(values);
  }

  // It replaces the whole content in each node, which has to be the one that stood there, units included. The sheet
  // shows that of one node.
  bool findAgain(const Nodes& nodes) override {
    bool isSame = true;
    for (GuiInterface* const node : nodes) {
      const std::string now = describeContent(*node);
      isSame = shown_.try_emplace(node->getId(), now).first->second == now && isSame;
    }
    if (!isSame) zynscript::noteChangedSince('"' + std::string(setting_) + '"');
    return isSame;
  }
  std::string describeContent(GuiInterface& node) {
    SelectionDependantState values;
    this->showValues(node, values);
    const auto* const setting =
        dynamic_cast<const typename Argument::Setting*>(getPropertyFromSelection(&values, setting_));
    zynscript::XMLNode content(name);
    if (setting) Argument(*setting).provideXMLForLog(content);
    return writeXML(content);
  }

  std::string_view setting_;                             // a key
  std::map<zynguinodes::GuiNodeId, std::string> shown_;  // when the edit had to wait
};

// The symbol of the unit, which stands beside the numbers in the log; empty without one.
std::string symbolOf(const zyndata::UnitEnum* unit);
// False, with a note, when the unit has no such symbol.
bool chooseUnit(zyndata::UnitEnum* unit, std::string_view attribute, const std::string& symbol);

}  // namespace zyncmd
