// How scripts name the nodes of the application: the way from command arguments to geometry and attributes, and back.
//
// A name that fits no node, or several, adds nothing to a list of nodes and leaves a note.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "zyninterface/GuiInterfaceManager.h"
#include "zynmisc/Entity.h"
#include "zynscript/CommandArguments.h"

namespace zynscriptmodel {

using zyncoreinterface::GuiInterface;
using zyncoreinterface::KeptData;
using zyncoreinterface::Nodes;
using zynscript::CommandArguments;

// Nodes that a command is about, while it waits for its turn. Some may have gone by then.
class ChosenNodes {
 public:
  ChosenNodes() = default;
  explicit ChosenNodes(const Nodes& nodes);
  explicit ChosenNodes(const GuiInterface* node);  // null: none

  bool isEmpty() const { return nodes_.empty(); }
  std::size_t getCount() const { return nodes_.size(); }
  // Appends those that are there, and notes who is not. False: all of them have gone, and nothing takes their place.
  bool find(zyninterface::GuiNodeInterfaceManager& manager, Nodes& found) const;
  GuiInterface* findFirst(zyninterface::GuiNodeInterfaceManager& manager) const;

 private:
  struct Node {
    zynguinodes::GuiNodeId id;
    std::string name;
  };
  std::vector<Node> nodes_;
};

// What was selected, and in which project, when a window handed a command in.
struct Selection {
  ChosenNodes geometry, attributes, libraries;
  zynguinodes::GuiNodeId project;
};

// The entity "ScriptModelAccess". The managers outlive it.
//
// What it answers as selected is what was selected when the command was handed in, as far as it is still there. To an
// element of a script that is the present selection.
class ScriptModelAccess : public zynmisc::Entity {
 public:
  explicit ScriptModelAccess(zyninterface::GuiInterfaceManager& gui) : Entity("ScriptModelAccess"), gui_(gui) {}

  zyninterface::GuiInterfaceManager& getGuiInterfaceManager() const { return gui_; }
  zyninterface::GuiGeometryNodeInterfaceManager& getGeometryManagerInterface() const {
    return gui_.getGuiGeometryNodeInterfaceManager();
  }
  zyninterface::GuiAttributeInterfaceManager& getAttributeManagerInterface() const {
    return gui_.getGuiAttributeInterfaceManager();
  }

  Nodes getSelectedGeometryNodes() const;
  Nodes getSelectedAttributes() const;
  // The first that was selected, and no other in its place; null when it is gone, or nothing was selected.
  GuiInterface* getFirstSelectedGeometryNode() const;
  GuiInterface* getFirstSelectedAttribute() const;
  GuiInterface* getFirstSelectedLibraryEntry() const;
  std::size_t countSelectedGeometryNodes() const;  // those that are gone included

  Selection getSelection() const;
  void showSelection(const Selection* selection);   // until the next call; null: the present one
  bool isProjectOpen() const;                       // the one in which the selection was made
  bool isSelectionGone() const { return isGone_; }  // all that a command has asked for since `showSelection`
  zyninterface::GuiGeometryNodeInterface* getDefaultTarget() const {
    return getGeometryManagerInterface().getDefaultTarget();
  }
  bool setGeometryData(const KeptData& data, KeptData& previous) const {
    return getGeometryManagerInterface().setData(data, previous);
  }
  zyninterface::SolverMessageHandler* getSolverMessageHandler() const {
    return zyninterface::GuiMessageHandler::getSolverMessageHandler();
  }
  ScriptQuestionManager* getScriptQuestionManager() const { return gui_.getScriptQuestionManager(); }

 private:
  zyninterface::GuiLibraryInterfaceManager& libraries() const { return gui_.getGuiLibraryInterfaceManager(); }
  zynguinodes::GuiNodeId getProject() const;
  using Chosen = ChosenNodes Selection::*;
  Nodes getSelected(Chosen kind, zyninterface::GuiNodeInterfaceManager& manager) const;
  GuiInterface* getFirst(Chosen kind, zyninterface::GuiNodeInterfaceManager& manager, const Nodes& present) const;

  zyninterface::GuiInterfaceManager& gui_;
  const Selection* shown_ = nullptr;
  mutable bool isGone_ = false;
};

// Knows attributes by the names that the running script gave them.
class AttributeNameFromIdInterface {
 public:
  virtual zyninterface::GuiAttributeInterface* getAttributeFromId(const std::string& name) = 0;

 protected:
  ~AttributeNameFromIdInterface() = default;
};

// An attribute by type and name: <attribute_name type="thermal" name="Hot" count="1"/>, where `count` says how many of
// that type and name stand before it. Without a type, it is the only attribute of that name. The log has the type and
// the name with which it was found, in place of what a script calls it.
class AttributeNameCommandArgument : public zynscript::CommandArgument {
 public:
  explicit AttributeNameCommandArgument(const zynscript::XMLNode& child);
  AttributeNameCommandArgument(const zyninterface::GuiAttributeInterface& attribute,
                               zyninterface::GuiAttributeInterfaceManager& manager);

  zyninterface::GuiAttributeInterface* getGuiAttributeInterface(
      zyninterface::GuiAttributeInterfaceManager& manager) const;
  void provideXMLForLog(zynscript::XMLNode& command) const override;

  static void setAttributeNameFromIdInterface(AttributeNameFromIdInterface* names);
  static AttributeNameFromIdInterface* getAttributeNameFromIdInterface();

 private:
  struct Name {
    std::string type, name;
    unsigned count = 0;
    bool isCounted = false;  // else a script means the first one, and may not know of others
  };
  static Name nameOf(const zyninterface::GuiAttributeInterface& attribute,
                     zyninterface::GuiAttributeInterfaceManager& manager);
  zyninterface::GuiAttributeInterface* find(zyninterface::GuiAttributeInterfaceManager& manager) const;

  Name name_;
  mutable std::optional<Name> found_;
};

// Tells a script's user which attribute he has named by its id, where he can have meant another one of this name: of
// the same type, or of any where he names none.
void noteNamesakeOf(const GuiInterface& made, const std::string& id,
                    zyninterface::GuiAttributeInterfaceManager& manager, bool isTypeNamed = true);
// How many attributes of its type and name stand before this one.
unsigned countNamesakesBefore(const GuiInterface& attribute, zyninterface::GuiAttributeInterfaceManager& manager);

// The geometry node that the argument names; null for an argument that names none.
GuiInterface* getGuiInterface(const zynscript::CommandArgument& argument, const ScriptModelAccess* access);
void geometryCommandArgumentsToNodes(const CommandArguments& arguments, Nodes& nodes, const ScriptModelAccess* access);
void attributeCommandArgumentsToNodes(const CommandArguments& arguments, Nodes& nodes, const ScriptModelAccess* access);
void attributeNodesToCommandArguments(const Nodes& attributes, CommandArguments& arguments,
                                      const ScriptModelAccess* access);
bool attributeXMLToCommandArguments(const zynscript::XMLNode& element, CommandArguments& arguments);

// Made from arguments, a command gets the nodes that they name. Made by the application, it acts on the nodes it has,
// or else on those selected, and gets an argument for each.
void initializeFindableNodeCommand(bool madeFromArguments, CommandArguments& arguments, Nodes& nodes,
                                   const ScriptModelAccess* access);
void initializeFindableAttributeCommand(bool madeFromArguments, CommandArguments& arguments, Nodes& attributes,
                                        const ScriptModelAccess* access);

// The solver has come to rest. Who has set it to work says whether that is to stand in the log.
class SolveIdleEvent {
 public:
  static void setShouldLogNextEvent(bool on);
  static bool shouldLogNextEvent();
};

}  // namespace zynscriptmodel
