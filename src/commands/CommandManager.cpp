/*
 * Connects the command machinery of the base class to the application. The constructor hands
 * entities for the model, the other processes and the tool parts to the base class, and the
 * observer and the script names work on the first of these. A situation is a copy of the
 * selection, taken by getSituation and put back by showSituation.
 */
#include "commands/CommandManager.h"

#include <memory>
#include <utility>

namespace zyncmd {

using zyninterface::GuiInterfaceManager;

namespace {

// The reference is taken before the move, since the pointer is empty afterwards. It holds for as
// long as the manager keeps the entity.
template <class Entity, class... From>
Entity& add(zynscript::CommandManagerBase& manager, From&&... from) {
  auto entity = std::make_unique<Entity>(std::forward<From>(from)...);
  Entity& added = *entity;
  manager.addEntity(std::move(entity));
  return added;
}

// Part is deduced from the getter, which is stored and not called here, so a part that appears
// later is still found.
template <class Part>
void addTool(zynscript::CommandManagerBase& manager, const char* name, GuiInterfaceManager& gui,
             Part* (GuiInterfaceManager::*getter)()) {
  add<ToolCommandAccess<Part>>(manager, name, gui, getter);
}

}  // namespace

// The observer takes references to the first two entities, so these have to be declared, and
// thereby initialized, before it.
CommandManager::CommandManager(GuiInterfaceManager& gui)
    : access_(add<ZynCmdModelAccess>(*this, gui)),
      processes_(add<ProcessWatch>(*this, gui)),
      messageObserver_(*this, access_, processes_),
      runningPath_(*this) {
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
  processes_.forgetStops();
}

struct CommandManager::Selected final : Situation {
  explicit Selected(const ZynCmdModelAccess& access) : selection(access.getSelection()) {}
  zynscriptmodel::Selection selection;
};

std::unique_ptr<CommandManager::Situation> CommandManager::getSituation() const {
  return std::make_unique<Selected>(access_);
}

// The cast relies on the situation coming from getSituation. Null is passed on as null.
void CommandManager::showSituation(const Situation* situation) {
  const auto* const selected = static_cast<const Selected*>(situation);
  access_.showSelection(selected ? &selected->selection : nullptr);
}

// A command that is not for a project skips the project check, but a selection that is gone stops
// it too.
bool CommandManager::isStillPossible(const zynscript::Command& command) const {
  if (!command.isForProject() || access_.isProjectOpen()) return !access_.isSelectionGone();
  zynscript::note("another project is open now");
  return false;
}

zyninterface::GuiCommsInterfaceManager& CommandManager::getGuiCommsInterfaceManager() const {
  return access_.getGuiCommsInterfaceManager();
}

zynscriptmodel::ScriptQuestionManager* CommandManager::getScriptQuestionManager() const {
  return access_.getScriptQuestionManager();
}

}  // namespace zyncmd
