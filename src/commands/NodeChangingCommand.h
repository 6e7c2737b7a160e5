// The base of the commands that change the values of existing geometry or attributes through their data sets.
//
// A command finds its nodes in `initialize`, and its arguments say what is asked of them. Each node takes the change by
// itself: `makeTheChange` makes it in that node's own values, and the manager lets the node take them. One that refuses
// stays as it is, which is noted with its name, and the log names the others. The base keeps what was replaced, and
// undoes and redoes by handing that back.
#pragma once

#include <string_view>
#include <vector>

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

class LibraryNameCommandArgument;

using zyncoreinterface::GuiInterface;
using zyncoreinterface::KeptData;
using zyndata::DataSet;
using zynscript::CommandArguments;

template <class Kind>
class NodeChangingCommand : public zynscript::Command {
 public:
  explicit NodeChangingCommand(std::string_view name);  // on what is selected, or on nodes that the class finds
  // On those of the given nodes that still exist when the command's turn comes.
  NodeChangingCommand(std::string_view name, const Nodes& nodes);
  NodeChangingCommand(std::string_view name, CommandArguments arguments);  // made from an element

  void settle() override;
  void initialize() override { findNodes(); }
  CommandDoResult doAction() override;
  bool undoAction() override { return performSwap(); }
  bool redoAction() override { return performSwap(); }
  bool holdsUndoData() const override { return !previousData.empty(); }

 protected:
  // In the present values of one node. False: it cannot be made, and a note says why.
  virtual bool makeTheChange(SelectionDependantState& /*values*/) { return false; }
  // Asked when an edit of the sheet has to wait, of the nodes that are selected, and when its turn comes. False, with a
  // note: what the user has edited is another one by now.
  virtual bool findAgain(const Nodes& nodes);
  // Told of the first node that has taken the change, before the command is logged.
  virtual void completeArguments(const GuiInterface& /*changed*/) {}

  // Made from arguments: the nodes that they name. Otherwise the nodes given, or else those selected, each of which
  // gets an argument for the log; what a window asks for follows them.
  void findNodes();
  // Fills the state with the present values of one node, and answers their data set.
  DataSet* showValues(GuiInterface& node, SelectionDependantState& values) const;
  bool performSwap();
  // Ends the command. What has changed nothing is no step to undo.
  CommandDoResult endAs(CommandDoResult result);

  Nodes editedNodes;           // until the command is done
  KeptData previousData;       // what undo or redo restores
  CommandArguments fromSheet;  // what a window asks for that edits the property sheet, until the nodes are found
  bool reportsRefusal = true;  // a change that can be made in no node is a message, too

 private:
  void showSelectionIn(SelectionDependantState* sheet) const;  // null: none is open
  void logOnly(const std::vector<const zynscript::CommandArgument*>& names);

  zynscriptmodel::ChosenNodes given_;
  std::vector<const zynscript::CommandArgument*> names_;  // of the edited nodes, in their order
  bool hasWaited_ = false;
  bool isEditOfSheet_ = false;  // which shows the project again afterwards
};

// A kind of nodes. A command that geometry and attributes both have is one template over the kind, as in
// ModifyPropertyCommand.h. `Name` is the argument that names a node; `find` answers null for any other argument, and
// for a name that fits none. `nameNodes` gives each node an argument, and takes those selected when there are none.
// `readNames` answers false where an element names none: then it makes no command.
struct GeometryKind {
  using Name = zynscript::NodeNameCommandArgument;
  static zyninterface::GuiNodeInterfaceManager& manager(const ZynCmdModelAccess& access);
  static constexpr auto find = zynscriptmodel::getGuiInterface;
  static void nameNodes(Nodes& nodes, CommandArguments& arguments, const ZynCmdModelAccess* access);
  static constexpr auto readNames = zynscript::geometryXMLToCommandArguments;
};
struct AttributeKind {
  using Name = zynscriptmodel::AttributeNameCommandArgument;
  static zyninterface::GuiNodeInterfaceManager& manager(const ZynCmdModelAccess& access);
  static GuiInterface* find(const zynscript::CommandArgument& argument, const ZynCmdModelAccess* access);
  static void nameNodes(Nodes& attributes, CommandArguments& arguments, const ZynCmdModelAccess* access);
  static constexpr auto readNames = zynscriptmodel::attributeXMLToCommandArguments;
};
struct LibraryKind {  // in LibraryNameCommandArgument.cpp
  using Name = LibraryNameCommandArgument;
  static zyninterface::GuiNodeInterfaceManager& manager(const ZynCmdModelAccess& access);
  static GuiInterface* find(const zynscript::CommandArgument& argument, const ZynCmdModelAccess* access);
  static void nameNodes(Nodes& entries, CommandArguments& arguments, const ZynCmdModelAccess* access);
  static bool readNames(const zynscript::XMLNode& element, CommandArguments& arguments);
};

using AbstractGeometryChangingCommand = NodeChangingCommand<GeometryKind>;
using AbstractAttributeChangingCommand = NodeChangingCommand<AttributeKind>;
extern template class NodeChangingCommand<GeometryKind>;
extern template class NodeChangingCommand<AttributeKind>;
extern template class NodeChangingCommand<LibraryKind>;

}  // namespace zyncmd
