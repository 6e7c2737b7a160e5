// How scripts name the nodes of the application: the way from command arguments to geometry and attributes, and back.
//
// A name that fits no node, or several, adds nothing to a list of nodes and leaves a note.
#pragma once

#include <memory>
#include <string>

#include "zyninterface/GuiInterfaceManager.h"
#include "zynmisc/Entity.h"
#include "zynscript/CommandArguments.h"

namespace zynscriptmodel {

using zyncoreinterface::GuiInterface;
using zyncoreinterface::KeptData;
using zyncoreinterface::Nodes;
using zynscript::CommandArguments;

// The entity "ScriptModelAccess". The managers outlive it.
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

  const Nodes& getSelectedGeometryNodes() const { return getGeometryManagerInterface().getSelection(); }
  const Nodes& getSelectedAttributes() const { return getAttributeManagerInterface().getSelection(); }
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
  zyninterface::GuiInterfaceManager& gui_;
};

// Knows attributes by the names that the running script gave them.
class AttributeNameFromIdInterface {
 public:
  virtual zyninterface::GuiAttributeInterface* getAttributeFromId(const std::string& name) = 0;

 protected:
  ~AttributeNameFromIdInterface() = default;
};

// An attribute by type and name: <attribute_name type="thermal" name="Hot" count="1"/>, where `count` says how many of
// that type and name stand before it. Without a type, it is the only attribute of that name.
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
  std::string type_, name_;
  unsigned count_ = 0;
};

// How many attributes of its type and name stand before this one.
unsigned countNamesakesBefore(const GuiInterface& attribute, zyninterface::GuiAttributeInterfaceManager& manager);

// The geometry node that the argument names; null for an argument that names none.
GuiInterface* getGuiInterface(const zynscript::CommandArgument& argument, const ScriptModelAccess* access);
void geometryCommandArgumentsToNodes(const CommandArguments& arguments, Nodes& nodes, const ScriptModelAccess* access);
void attributeCommandArgumentsToNodes(const CommandArguments& arguments, Nodes& nodes, const ScriptModelAccess* access);
void attributeNodesToCommandArguments(const Nodes& attributes, CommandArguments& arguments,
                                      const ScriptModelAccess* access);
void attributeXMLToCommandArguments(const zynscript::XMLNode& element, CommandArguments& arguments);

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
