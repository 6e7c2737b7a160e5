// The one object by which the application starts this library. It runs, logs, undoes and redoes commands, and holds
// what they need to reach the application and other processes.
#pragma once

#include "commands/CommandMessageObserver.h"
#include "commands/ProcessWatch.h"
#include "commands/ScriptIdManager.h"
#include "commands/ZynCmdModelAccess.h"
#include "zynscript/CommandManagerBase.h"

namespace zyncmd {

class CommandManager : public zynscript::CommandManagerBase {
 public:
  // The application outlives the manager.
  explicit CommandManager(zyninterface::GuiInterfaceManager& gui);
  ~CommandManager() override;

  // Forgets the names that the last script gave to what it made, and which processes have stopped since it began.
  void invalidateBuffer() override;

  zyninterface::GuiCommsInterfaceManager& getGuiCommsInterfaceManager() const;
  zynscriptmodel::ScriptQuestionManager* getScriptQuestionManager() const;

 private:
  struct Selected;

  void takesTurn() override { scriptIds_.takeOver(); }
  void reportRefusedStep(const zynscript::Command& command) override { fail(7, command.getDescription()); }
  std::unique_ptr<Situation> getSituation() const override;
  void showSituation(const Situation* situation) override;
  bool isStillPossible(const zynscript::Command& command) const override;

  ZynCmdModelAccess& access_;  // this and the next are entities
  ProcessWatch& processes_;
  ScriptIdManager scriptIds_;
  CommandMessageObserver messageObserver_;
  zynscript::CurrentRunningPathTransmitter runningPath_;
};

// An entity by which a tool library reaches its own part of the application; null where the application has none.
template <class Part>
class ToolCommandAccess : public zynmisc::Entity {
 public:
  using Getter = Part* (zyninterface::GuiInterfaceManager::*)();

  ToolCommandAccess(std::string name, zyninterface::GuiInterfaceManager& gui, Getter getter)
      : Entity(std::move(name)), gui_(gui), getter_(getter) {}

  Part* get() const { return (gui_.*getter_)(); }

 private:
  zyninterface::GuiInterfaceManager& gui_;
  Getter getter_;
};
using ZynCmdProfilesAccess = ToolCommandAccess<zyninterface::ProfilesInterfaceLayer>;

}  // namespace zyncmd
