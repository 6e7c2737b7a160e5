// Gives some nodes names that tell them apart: in the order of the tree, the first of each base name keeps that name,
// the others get a number behind it. Names of other nodes do not matter.
#pragma once

#include <string>
#include <unordered_map>
#include <unordered_set>

#include "commands/NodeChangingCommand.h"

namespace zyncmd {

class CreateUniqueNamesGeometryCommand final : public AbstractGeometryChangingCommand, public zyninterface::ModifyItem {
 public:
  static constexpr std::string_view description_ = "create_unique_names_geometry";

  CreateUniqueNamesGeometryCommand() : NodeChangingCommand(description_) {}  // what is selected
  explicit CreateUniqueNamesGeometryCommand(CommandArguments arguments);
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

  void initialize() override;
  CommandDoResult doAction() override;

  bool canModify(zyninterface::GuiGeometryNodeInterface& node) const override { return !node.isReadOnly(); }
  std::unique_ptr<DataSet> modify(zyninterface::GuiGeometryNodeInterface& node,
                                  zyndata::DataChangeRecord& record) override;

 private:
  std::string nextName(const std::string& base);

  // Both of the action alone.
  std::unordered_map<std::string, int> lastNumbers_;  // by base name
  std::unordered_set<std::string> given_;
};

}  // namespace zyncmd
