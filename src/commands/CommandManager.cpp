#include "commands/CommandManager.h"

#include <memory>
#include <utility>

namespace zyncmd {

using zyninterface::GuiInterfaceManager;

namespace {

template <class Entity, class... From>
Entity& add(zynscript::CommandManagerBase& manager, From&&... from) {
  auto entity = std::make_unique<Entity>(std::forward<From>(from)...);
  Entity& added = *entity;
  manager.addEntity(std::move(entity));
  return added;
}

template <class Part>
void addTool(zynscript::CommandManagerBase& manager, const char* name, GuiInterfaceManager& gui,
             Part* (GuiInterfaceManager::*getter)()) {
  add<ToolCommandAccess<Part>>(manager, name, gui, getter);
}

}  // namespace

CommandManager::CommandManager(GuiInterfaceManager& gui)
    : access_(add<ZynCmdModelAccess>(*this, gui)), messageObserver_(*this, access_), runningPath_(*this) {
  scriptIds_.setModelAccess(&access_);
  addTool(*this, "ProfilesCommandAccess", gui, &GuiInterfaceManager::getProfilesInterfaceLayer);
  addTool(*this, "ZynGdaCommandAccess", gui, &GuiInterfaceManager::getGuiZynGdaManager);
  addTool(*this, "ZynTablesCommandAccess", gui, &GuiInterfaceManager::getGuiTablesInterfaceManager);
  addTool(*this, "FindCommandAccess", gui, &GuiInterfaceManager::getGuiCommonFindInterfaceManager);
  addTool(*this, "ResultsCommandAccess", gui, &GuiInterfaceManager::getGuiResultsManager);
}

// Commands ask for all of this while they are deleted.
CommandManager::~CommandManager() { endCommands(); }

void CommandManager::invalidateBuffer() {
  CommandManagerBase::invalidateBuffer();
  scriptIds_.clear();
}

zyninterface::GuiCommsInterfaceManager& CommandManager::getGuiCommsInterfaceManager() const {
  return access_.getGuiCommsInterfaceManager();
}

zynscriptmodel::ScriptQuestionManager* CommandManager::getScriptQuestionManager() const {
  return access_.getScriptQuestionManager();
}

}  // namespace zyncmd
