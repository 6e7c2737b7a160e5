// Knows the attributes that a running script has made by the names that the script gave them: the application may have
// called them otherwise, and several may share a name. New values and attribute names of scripts are resolved through
// that of the manager whose turn it is in the thread.
#pragma once

#include <map>
#include <string>

#include "commands/ZynCmdModelAccess.h"
#include "zynscript/CommandArguments.h"

namespace zyncmd {

class ScriptIdManager : public zynscript::NewValuePreProcessorInterface,
                        public zynscriptmodel::AttributeNameFromIdInterface {
 public:
  ScriptIdManager();
  ScriptIdManager(const ScriptIdManager&) = delete;
  ScriptIdManager& operator=(const ScriptIdManager&) = delete;
  ~ScriptIdManager();

  void takeOver();
  void setModelAccess(const ZynCmdModelAccess* access) { access_ = access; }

  // Said of an attribute that a command has just made. A later one of the same name takes its place.
  static void setId(const std::string& name, zynguinodes::GuiNodeId id);
  const zynguinodes::GuiNodeId* findId(const std::string& name) const;
  void clear() { ids_.clear(); }

  // Acts on attachments alone: the text becomes the attribute's present name, and the index counts its namesakes before
  // it.
  bool preProcessNewValue(const zyndata::Property& property, std::string& value, unsigned& index) override;
  zyninterface::GuiAttributeInterface* getAttributeFromId(const std::string& name) override;

 private:
  std::map<std::string, zynguinodes::GuiNodeId> ids_;
  const ZynCmdModelAccess* access_ = nullptr;  // none yet, or for as long as this lives
};

}  // namespace zyncmd
