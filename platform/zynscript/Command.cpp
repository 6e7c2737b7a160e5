/*
 * Keeps the process-wide list of command makers, and connects a command with the manager it is
 * bound to. Makers enter the list from their constructor and leave it in their destructor, while
 * lookups by name go through a map that is rebuilt after each such change. Commands reach the
 * manager through a pointer that may be null, and their reports count only while they are its
 * current command.
 */
#include "zynscript/Command.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <utility>

#include "zynscript/CommandManagerBase.h"

namespace zynscript {
namespace {

// Makers make themselves known before they can be asked for their names, so the names are collected when first needed.
class Makers {
 public:
  // Runs inside the base constructor, when the derived `getName` cannot be called yet. So the
  // pointer alone is stored, and the emptied map makes the next lookup collect the names again.
  void add(const CommandMaker* maker) {
    const std::lock_guard lock(mutex_);
    all_.push_back(maker);
    byName_.clear();
  }
  void remove(const CommandMaker* maker) {
    const std::lock_guard lock(mutex_);
    std::erase(all_, maker);
    byName_.clear();
  }
  template <class Use>
  auto withNames(Use use) {
    // The lock is held while `use` runs, so `use` must not make, destroy or look up a maker.
    const std::lock_guard lock(mutex_);
    if (byName_.empty()) {
      // `emplace` keeps the entry that is there: of two makers with one name, the one added first
      // is found.
      for (const CommandMaker* maker : all_) byName_.emplace(maker->getName(), maker);
    }
    return use(byName_);
  }

 private:
  std::mutex mutex_;
  std::vector<const CommandMaker*> all_;
  std::map<std::string, const CommandMaker*, std::less<>> byName_;
};

// A local static is built by the first maker that asks for it, whatever the order in which source
// files are initialised. It is complete before that maker is, and so outlives the static makers at
// exit.
Makers& knownMakers() {
  static Makers makers;
  return makers;
}

}  // namespace

// `this->arguments` is the member: the parameter of the same name has been moved from by then. The
// test relies on `arguments` being declared before `madeFromArguments`.
Command::Command(std::string_view name, CommandArguments arguments, CommandFlags flags)
    : arguments(std::move(arguments)), madeFromArguments(!this->arguments.empty()), flags(flags), name_(name) {}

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
  // A command that is not the manager's current one cannot make it wait.
  if (manager_ && manager_->current_.command.get() == this) manager_->current_.isPending = true;
}

void Command::pendingCommandFinished(CommandDoResult result) {
  if (manager_ && manager_->current_.command.get() == this) manager_->pendingCommandFinished(result);
}

Event::Event(std::string_view name) : Command(name, {}, {.canBeUndone = false, .isForProject = false}) {}

// An event held by a script stays pending until `onEventSatisfied` reports its end; one made by
// the application is over at once.
CommandDoResult Event::doAction() {
  if (isZynScript_) flagAsPendingCommand();
  return CommandDoResult::done;
}

CommandMaker::CommandMaker() { knownMakers().add(this); }
CommandMaker::~CommandMaker() { knownMakers().remove(this); }

const CommandMaker* CommandMaker::find(std::string_view name) {
  return knownMakers().withNames([name](const auto& makers) {
    const auto found = makers.find(name);
    return found == makers.end() ? nullptr : found->second;
  });
}

std::vector<std::string> CommandMaker::getNames() {
  return knownMakers().withNames([](const auto& makers) {
    std::vector<std::string> names;
    for (const auto& [name, maker] : makers) names.push_back(name);
    return names;
  });
}

}  // namespace zynscript
