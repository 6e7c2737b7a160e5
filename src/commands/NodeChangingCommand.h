// The base of the commands that change the values of existing geometry or attributes through their data set.
//
// A command finds its nodes in `initialize` and makes its change in `makeTheChange`: on the data set that the property
// sheet edits, or on one of its own (`ownDataSet`). The base applies that data set to all nodes, keeps what it
// replaced, and undoes and redoes by handing that back.
#pragma once

#include <memory>
#include <string_view>

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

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

  void initialize() override { findNodes(); }
  CommandDoResult doAction() override;
  bool undoAction() override { return performSwap(); }
  bool redoAction() override { return performSwap(); }
  bool holdsUndoData() const override { return !previousData.empty(); }

 protected:
  // False when the change cannot be made, which is reported. Without nodes to edit, nothing is applied after it.
  virtual bool makeTheChange() { return false; }

  // Made from arguments: the nodes that they name. Otherwise the nodes given, or else those selected, each of which
  // gets an argument for the log.
  void findNodes();
  // Starts a selection state of the command's own, with the present values of the edited nodes. Null when there are
  // none.
  DataSet* ownDataSet();
  bool performSwap();

  Nodes editedNodes;                                        // until the command is done
  KeptData previousData;                                    // what undo or redo restores
  std::unique_ptr<SelectionDependantState> selectionState;  // null: the one that the property sheet edits
  bool madeFromArguments = false;

 private:
  zyncoreinterface::Ids given_;
};

struct GeometryKind {
  static zyninterface::GuiNodeInterfaceManager& manager(const ZynCmdModelAccess& access);
  static constexpr auto findNodes = zynscriptmodel::initializeFindableNodeCommand;
  static constexpr auto readNames = zynscript::geometryXMLToCommandArguments;
};
struct AttributeKind {
  static zyninterface::GuiNodeInterfaceManager& manager(const ZynCmdModelAccess& access);
  static constexpr auto findNodes = zynscriptmodel::initializeFindableAttributeCommand;
  static constexpr auto readNames = zynscriptmodel::attributeXMLToCommandArguments;
};
struct LibraryKind {  // in LibraryNameCommandArgument.cpp
  static zyninterface::GuiNodeInterfaceManager& manager(const ZynCmdModelAccess& access);
  static void findNodes(bool madeFromArguments, CommandArguments& arguments, Nodes& entries,
                        const ZynCmdModelAccess* access);
  static void readNames(const zynscript::XMLNode& element, CommandArguments& arguments);
};

using AbstractGeometryChangingCommand = NodeChangingCommand<GeometryKind>;
using AbstractAttributeChangingCommand = NodeChangingCommand<AttributeKind>;
extern template class NodeChangingCommand<GeometryKind>;
extern template class NodeChangingCommand<AttributeKind>;
extern template class NodeChangingCommand<LibraryKind>;

}  // namespace zyncmd
