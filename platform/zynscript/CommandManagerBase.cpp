#include "zynscript/CommandManagerBase.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "base/ModelMessageSink.h"

namespace zynscript {
namespace {

thread_local std::vector<std::string>* openNotes = nullptr;
thread_local std::filesystem::path scriptFolder;

CurrentRunningPathTransmitter::Sender& pathSender() {
  static CurrentRunningPathTransmitter::Sender sender;
  return sender;
}

bool noteUnknownWords(const Lookups& lookups, const XMLNode& element) {
  const std::vector<std::string> unknown = lookups.findUnknown(element);
  std::ranges::for_each(unknown, note);
  return !unknown.empty();
}

// Null, with notes that say why and an outcome, when nothing is to be done.
std::unique_ptr<Command> make(const CommandMaker& maker, const XMLNode& element, bool refusesUnknownWords,
                              Outcome& outcome) {
  const Lookups lookups;
  auto command = maker.make(element);
  if (command && !refusesUnknownWords) return command;
  outcome = command ? Outcome::unknownWords : Outcome::incompleteElement;
  if (!command) std::ranges::for_each(lookups.getMissing(), note);
  return noteUnknownWords(lookups, element) ? nullptr : std::move(command);
}

// What no command and no observer takes.
void tellUser(ModelMessageSink::Severity severity, const std::string& text) {
  ModelMessageSink::post(ModelMessageSink::general, severity, ModelMessageSink::wholeText, text.c_str());
}

}  // namespace

void note(std::string text) {
  if (openNotes)
    openNotes->push_back(std::move(text));
  else
    tellUser(ModelMessageSink::warning, text);
}

void noteFirstOfSeveral(const std::string& name) {
  std::string text = '"' + name + "\" names several: count=\"1\" means the next one";
  const bool isKnown = openNotes && std::ranges::find(*openNotes, text) != openNotes->end();
  if (!isKnown) note(std::move(text));  // a command can name thousands of objects in it
}

void noteFewerNamed(const std::string& name, std::size_t there) {
  note('"' + name + "\" names only " + std::to_string(there) + ", counted from 0");
}

void noteUnknown(const std::string& what, std::string_view name, std::vector<std::string> known,
                 const std::function<std::string(const std::string& choice)>& describe) {
  const std::string choices = listChoices(name, std::move(known), describe);
  note(what + " \"" + std::string(name) + '"' + (choices.empty() ? "" : ", only " + choices));
}

NotesApart::NotesApart() : outer_(std::exchange(openNotes, &texts)) {}

NotesApart::~NotesApart() { openNotes = outer_; }

const std::filesystem::path& getScriptFolder() { return scriptFolder; }

CurrentRunningPathTransmitter::CurrentRunningPathTransmitter(CommandManagerBase& manager) : manager_(manager) {
  manager_.setCurrentRunningPathObserver(this);
}

CurrentRunningPathTransmitter::~CurrentRunningPathTransmitter() { manager_.setCurrentRunningPathObserver(nullptr); }

void CurrentRunningPathTransmitter::transmit(const std::filesystem::path& script) const {
  if (pathSender()) pathSender()(script);
}

void CurrentRunningPathTransmitter::setSender(Sender sender) { pathSender() = std::move(sender); }

const CommandManagerBase::Direction CommandManagerBase::back{"undo", &CommandManagerBase::undo_,
                                                             &CommandManagerBase::redo_, &Command::undoAction};
const CommandManagerBase::Direction CommandManagerBase::forth{"redo", &CommandManagerBase::redo_,
                                                              &CommandManagerBase::undo_, &Command::redoAction};

CommandManagerBase::~CommandManagerBase() { endCommands(); }

void CommandManagerBase::addEntity(std::unique_ptr<zynmisc::Entity> entity) { entities_.push_back(std::move(entity)); }

zynmisc::Entity* CommandManagerBase::getEntity(std::string_view name) const {
  for (const auto& entity : entities_) {
    if (entity->getName() == name) return entity.get();
  }
  return nullptr;
}

void CommandManagerBase::registerCommand(std::unique_ptr<Command> command, CommandObserver* observer) {
  if (!command || hasEnded_) return;
  deleteLate();
  command->manager_ = this;
  Task task{std::move(command), std::nullopt, observer, getSituation()};
  {
    NotesApart notes;
    task.command->settle();
    task.notes = std::move(notes.texts);
  }
  waiting_.push_back(std::move(task));
  goOn();
}

bool CommandManagerBase::isCommand(std::string_view name) {
  return name == back.name || name == forth.name || CommandMaker::find(name);
}

void CommandManagerBase::runScript(XMLNode script, std::filesystem::path file, CommandObserver& observer) {
  if (hasEnded_) return;
  deleteLate();
  waiting_.push_back({nullptr, Script{std::move(script), std::move(file)}, &observer});
  goOn();
}

void CommandManagerBase::interruptScript() {
  if (waiting_.empty() || !waiting_.front().script) return;
  waiting_.front().script->dropRest();
  if (isBusy_ || !current_.element) return;
  notes_.emplace_back("the script was interrupted");
  pendingCommandFinished(CommandDoResult::failed);
}

const Command* CommandManagerBase::getPendingCommand() const {
  return current_.isPending ? current_.command.get() : nullptr;
}

void CommandManagerBase::pendingCommandFinished(CommandDoResult result) {
  if (!current_.isPending) return;
  if (isBusy_) {
    current_.reported = result;
    return;
  }
  runAlone([&] { finish(result); });
  goOn();
}

bool CommandManagerBase::undo() { return stepWhenIdle(back); }

bool CommandManagerBase::redo() { return stepWhenIdle(forth); }

void CommandManagerBase::dropCommands() {
  ++drops_;
  for (Kept& kept : std::exchange(undo_, {})) drop(std::move(kept.command));
  dropRedo();
}

void CommandManagerBase::endCommands() {
  hasEnded_ = true;
  dropCommands();
  current_ = {};
  if (!waiting_.empty() && waiting_.front().script) endScript();
  waiting_.clear();
  late_.clear();
  if (openNotes == &notes_) openNotes = nullptr;
}

template <class Work>
void CommandManagerBase::runAlone(Work work) {
  isBusy_ = true;
  try {
    takesTurn();
    work();
  } catch (...) {
    isBusy_ = false;
    giveUp();
    throw;
  }
  isBusy_ = false;
}

// What was done stays, and can be undone. What waits behind the script goes on with the next call.
void CommandManagerBase::giveUp() {
  if (openNotes == &notes_) openNotes = nullptr;
  showSituation(nullptr);
  Current unfinished = std::exchange(current_, {});
  if (unfinished.isPending) unfinished.command->stopWaiting();
  if (unfinished.command && unfinished.command->holdsUndoData() && unfinished.command->canBeUndone()) {
    dropRedo();
    undo_.push_back({std::move(unfinished.command), false});
  }
  if (!waiting_.empty() && waiting_.front().script && waiting_.front().script->hasStarted) endScript();
}

// Runs what waits, unless somebody does so already or a command is pending: then it goes on from there.
void CommandManagerBase::goOn() {
  if (!isIdle()) return;
  runAlone([this] {
    while (!waiting_.empty() && !current_.command) takeTask();
  });
}

// An observer may let another manager work in this thread: what the thread knows of this one is set after that.
void CommandManagerBase::takeTask() {
  notes_.clear();
  if (waiting_.front().script) return takeElement(waiting_.front());
  Task task = std::move(waiting_.front());
  waiting_.pop_front();
  notes_ = std::move(task.notes);
  if (task.observer) task.observer->commandStarts(nullptr);
  takesTurn();
  openNotes = &notes_;
  run(std::move(task.command), nullptr, task.observer, task.situation.get());
}

void CommandManagerBase::takeElement(Task& task) {
  Script& script = *task.script;
  if (script.next >= script.root.getChildren().size()) return endScript();
  if (!script.hasStarted) startScript(script);
  const XMLNode& element = script.root.getChildren()[script.next++];
  task.observer->commandStarts(&element);
  takesTurn();
  openNotes = &notes_;
  scriptFolder = script.file.parent_path();
  const bool isStrict = task.observer->refusesUnknownWords();

  for (const Direction& direction : {back, forth}) {
    if (element.getName() != direction.name) continue;
    if (isStrict && noteUnknownWords(Lookups(), element)) {
      return end(&element, task.observer, Outcome::unknownWords);
    }
    const Outcome outcome = step(direction);
    if (outcome == Outcome::nothingToActOn) note("there is nothing to " + element.getName());
    return end(&element, task.observer, outcome);
  }
  const CommandMaker* maker = CommandMaker::find(element.getName());
  if (!maker) {
    std::vector<std::string> known = CommandMaker::getNames();
    for (const Direction& direction : {back, forth}) known.emplace_back(direction.name);
    noteUnknown("there is no command", element.getName(), std::move(known));
    return end(&element, task.observer, Outcome::unknownCommand);
  }
  Outcome outcome{};
  auto command = make(*maker, element, isStrict, outcome);
  if (!command) return end(&element, task.observer, outcome);
  command->flags.refusesUnknownWords = isStrict;
  run(std::move(command), &element, task.observer);
}

void CommandManagerBase::startScript(Script& script) {
  script.hasStarted = true;
  invalidateBuffer();
  std::error_code none;  // a script need not come from a file
  script.file = std::filesystem::absolute(script.file, none);
  if (pathObserver_) pathObserver_->transmit(script.file);
}

void CommandManagerBase::endScript() {
  const bool hasStarted = waiting_.front().script->hasStarted;
  waiting_.pop_front();
  if (!hasStarted) return;
  scriptFolder.clear();
  if (pathObserver_) pathObserver_->transmit({});
}

void CommandManagerBase::run(std::unique_ptr<Command> command, const XMLNode* element, CommandObserver* observer,
                             const Situation* situation) {
  command->manager_ = this;
  current_ = {std::move(command), element, observer, false, std::nullopt};
  showSituation(situation);
  const CommandDoResult result = tryToDo(*current_.command);
  showSituation(nullptr);
  if (result != CommandDoResult::done || !current_.isPending)
    finish(result);
  else if (current_.reported)
    finish(*current_.reported);
}

CommandDoResult CommandManagerBase::tryToDo(Command& command) {
  if (!isStillPossible(command)) return CommandDoResult::failed;
  command.initialize();
  return isStillPossible(command) ? command.doAction() : CommandDoResult::failed;
}

void CommandManagerBase::finish(CommandDoResult result) {
  Current ended = std::exchange(current_, {});
  const Command& command = *ended.command;
  if (ended.isPending) ended.command->stopWaiting();
  const bool isDone = result == CommandDoResult::done;
  const bool holdsUndoData = isDone || (result == CommandDoResult::failed && command.holdsUndoData());
  const bool isLogged = holdsUndoData && command.shouldBeLogged();
  const std::optional<XMLNode> logged = isLogged && log_ ? std::optional(command.provideNodeForLog()) : std::nullopt;
  if (isDone && command.commandClearsStack()) dropCommands();

  ended.command->wasPending_ = ended.isPending;
  if (holdsUndoData && command.canBeUndone()) {
    dropRedo();
    undo_.push_back({std::move(ended.command), isLogged});
  } else {
    drop(std::move(ended.command));
  }
  if (logged) log_(*logged);
  end(ended.element, ended.observer, static_cast<Outcome>(result));
}

// Tells the observer. A script ends here when its command was not done, unless it may hold changes without effect.
void CommandManagerBase::end(const XMLNode* element, CommandObserver* observer, Outcome outcome) {
  const auto notes = std::exchange(notes_, {});
  openNotes = nullptr;
  if (!observer) {
    const auto severity = outcome == Outcome::done ? ModelMessageSink::warning : ModelMessageSink::error;
    for (const std::string& text : notes) tellUser(severity, text);
    return;
  }
  observer->commandEnded(element, outcome, notes);
  if (!element || outcome == Outcome::done) return;
  if (outcome != Outcome::notTaken || observer->refusesUnknownWords()) waiting_.front().script->dropRest();
}

Outcome CommandManagerBase::step(const Direction& direction) {
  Stack& from = this->*direction.from;
  if (from.empty()) return Outcome::nothingToActOn;
  Kept kept = std::move(from.back());
  from.pop_back();
  const Command& command = *kept.command;
  const bool isLogged = kept.isLogged;
  const std::size_t drops = drops_;
  bool stepped = false;
  try {
    stepped = (kept.command.get()->*direction.action)();
  } catch (...) {  // it can be tried again
    if (drops == drops_) from.push_back(std::move(kept));
    throw;
  }
  const bool isKept = drops == drops_;
  if (isKept) (stepped ? this->*direction.to : from).push_back(std::move(kept));
  if (!stepped) reportRefusedStep(command);
  if (stepped && isLogged && log_) log_(XMLNode(direction.name));
  if (!isKept) drop(std::move(kept.command));
  return stepped ? Outcome::done : Outcome::failed;
}

bool CommandManagerBase::stepWhenIdle(const Direction& direction) {
  if (!isIdle()) return false;
  deleteLate();
  bool stepped = false;
  runAlone([&] { stepped = step(direction) == Outcome::done; });
  goOn();
  return stepped;
}

void CommandManagerBase::dropRedo() {
  for (Kept& kept : std::exchange(redo_, {}) | std::views::reverse) drop(std::move(kept.command));
}

void CommandManagerBase::deleteLate() {
  if (isIdle()) std::exchange(late_, {}).clear();
}

void CommandManagerBase::drop(std::unique_ptr<Command> command) {
  if (command->wasPending_) late_.push_back(std::move(command));
}

}  // namespace zynscript
