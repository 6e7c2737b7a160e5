#include "zynscript/Command.h"

#include <algorithm>
#include <map>
#include <utility>

#include "zynscript/CommandManagerBase.h"

namespace zynscript {
namespace {

// Makers make themselves known before they can be asked for their names, so the names are collected when first needed.
struct Makers {
  std::vector<const CommandMaker*> all;
  std::map<std::string, const CommandMaker*, std::less<>> byName;
};

Makers& knownMakers() {
  static Makers makers;
  return makers;
}

const auto& makersByName() {
  Makers& makers = knownMakers();
  if (makers.byName.empty()) {
    for (const CommandMaker* maker : makers.all) makers.byName.emplace(maker->getName(), maker);
  }
  return makers.byName;
}

}  // namespace

Command::Command(std::string_view name, CommandArguments arguments, CommandFlags flags)
    : arguments(std::move(arguments)), flags(flags), name_(name) {}

Command::~Command() = default;

XMLNode Command::provideNodeForLog() const {
  XMLNode element(name_);
  for (const auto& argument : arguments) argument->provideXMLForLog(element);
  return element;
}

zynmisc::Entity* Command::getEntity(std::string_view name) const {
  return manager_ ? manager_->getEntity(name) : nullptr;
}

bool Command::hasToWait() const { return manager_ && !manager_->isIdle(); }

void Command::flagAsPendingCommand() {
  if (manager_ && manager_->current_.command.get() == this) manager_->current_.isPending = true;
}

void Command::pendingCommandFinished(CommandDoResult result) {
  if (manager_ && manager_->current_.command.get() == this) manager_->pendingCommandFinished(result);
}

Event::Event(std::string_view name) : Command(name, {}, {.canBeUndone = false, .isForProject = false}) {}

CommandDoResult Event::doAction() {
  if (isZynScript_) flagAsPendingCommand();
  return CommandDoResult::done;
}

CommandMaker::CommandMaker() {
  knownMakers().all.push_back(this);
  knownMakers().byName.clear();
}

CommandMaker::~CommandMaker() {
  std::erase(knownMakers().all, this);
  knownMakers().byName.clear();
}

const CommandMaker* CommandMaker::find(std::string_view name) {
  const auto found = makersByName().find(name);
  return found == makersByName().end() ? nullptr : found->second;
}

std::vector<std::string> CommandMaker::getNames() {
  std::vector<std::string> names;
  for (const CommandMaker* maker : knownMakers().all) names.push_back(maker->getName());
  std::ranges::sort(names);
  return names;
}

}  // namespace zynscript
