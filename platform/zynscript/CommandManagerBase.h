// Runs commands and scripts one after the other, keeps them for undo and redo, and writes the log, which is itself a
// script.
//
// No command runs inside another's doing: what is registered there waits its turn, and so does all that comes while a
// command is pending. A command that was pending reports its end from an operation of its own, so it is deleted later.
#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "zynscript/Command.h"

namespace zynscript {

// What became of an element: a command's own result, or why there was no command.
enum class Outcome { done, failed, nothingToActOn, notTaken, unknownCommand, incompleteElement, unknownWords };

// Watches a script or a single command. It outlives what it observes. `element` is null for a command that no script
// made. What it throws reaches whoever called the manager, and ends the script; what was done stays, and can be undone.
class CommandObserver {
 public:
  // Whether an element is refused for what its command does not know, and the script ends where nothing takes a change.
  // So it is with what a user writes; what the application has written, such as the log of another release, may carry
  // more than is read here, and changes without effect.
  virtual bool refusesUnknownWords() const { return false; }
  virtual void commandStarts(const XMLNode* /*element*/) {}
  virtual void commandEnded(const XMLNode* element, Outcome, const std::vector<std::string>& notes) = 0;

 protected:
  ~CommandObserver() = default;
};

// Passes the path of the running script on, for processes that read files beside it; an empty path when it has ended.
class CurrentRunningPathTransmitter {
 public:
  using Sender = std::function<void(const std::filesystem::path&)>;

  explicit CurrentRunningPathTransmitter(CommandManagerBase& manager);
  CurrentRunningPathTransmitter(const CurrentRunningPathTransmitter&) = delete;
  CurrentRunningPathTransmitter& operator=(const CurrentRunningPathTransmitter&) = delete;
  ~CurrentRunningPathTransmitter();

  void transmit(const std::filesystem::path& script) const;
  // The host's way to its other processes.
  static void setSender(Sender sender);

 private:
  CommandManagerBase& manager_;
};

class CommandManagerBase {
 public:
  CommandManagerBase() = default;
  CommandManagerBase(const CommandManagerBase&) = delete;
  CommandManagerBase& operator=(const CommandManagerBase&) = delete;
  virtual ~CommandManagerBase();

  void addEntity(std::unique_ptr<zynmisc::Entity> entity);
  zynmisc::Entity* getEntity(std::string_view name) const;

  // By a window. The command means what is selected, open and entered now, also when it has to wait.
  void registerCommand(std::unique_ptr<Command> command, CommandObserver* observer = nullptr);
  // Whether an element of that name can stand in a script.
  static bool isCommand(std::string_view name);
  // Runs the elements below `script` up to the first that is not done. Returns at its end or at a pending command; the
  // rest then follows when that command reports its end. Relative paths in it start at the folder of `file`.
  void runScript(XMLNode script, std::filesystem::path file, CommandObserver& observer);
  // Drops the rest of the script; a command that it waits for has failed.
  virtual void interruptScript();
  // What one script has left behind for its own later commands does not reach the next script.
  virtual void invalidateBuffer() {}

  const Command* getPendingCommand() const;
  void pendingCommandFinished(CommandDoResult result);

  // False: there is nothing to undo, the step was refused and stays, or a command is running or pending.
  bool undo();
  bool redo();
  // Drops all that is kept for undo and redo, the oldest first; for a host that opens another project.
  void dropCommands();

  void setLog(std::function<void(const XMLNode&)> log) { log_ = std::move(log); }
  void setCurrentRunningPathObserver(CurrentRunningPathTransmitter* observer) { pathObserver_ = observer; }

 protected:
  // Called before anything is done, undone or redone: another manager may have worked in this thread since.
  virtual void takesTurn() {}
  // Tells the user that the application refused to undo or redo a command.
  virtual void reportRefusedStep(const Command&) {}
  // Ends all work and deletes every command, while the parts of a derived manager still stand. No command runs later.
  void endCommands();

  // What a command of a window means without naming it, such as what was selected. A derived manager knows what that
  // is.
  struct Situation {
    virtual ~Situation() = default;
  };
  virtual std::unique_ptr<Situation> getSituation() const { return nullptr; }
  // Until the next call, commands find this one; null: the present one.
  virtual void showSituation(const Situation*) {}
  // Asked before a command is initialised, and again before it is done. False, with a note: what it is about is gone.
  virtual bool isStillPossible(const Command&) const { return true; }

 private:
  friend class Command;

  struct Script {
    XMLNode root;
    std::filesystem::path file;
    std::size_t next = 0;  // the element whose turn it is
    bool hasStarted = false;

    void dropRest() { next = root.getChildren().size(); }
  };
  struct Task {  // a command, or a script with what is left of it
    std::unique_ptr<Command> command;
    std::optional<Script> script;
    CommandObserver* observer;
    std::unique_ptr<Situation> situation{};  // of the command; none for a script, whose elements are read at their turn
    std::vector<std::string> notes{};        // that it got when it was handed in
  };
  struct Current {  // the command that is being done, or whose end is awaited
    std::unique_ptr<Command> command;
    const XMLNode* element = nullptr;
    CommandObserver* observer = nullptr;
    bool isPending = false;
    std::optional<CommandDoResult> reported;  // an end that came before `doAction` had answered
  };
  struct Kept {
    std::unique_ptr<Command> command;
    bool isLogged;
  };
  using Stack = std::vector<Kept>;
  struct Direction {  // a step back or forth
    std::string_view name;
    Stack CommandManagerBase::*from;
    Stack CommandManagerBase::*to;
    bool (Command::*action)();
  };
  static const Direction back, forth;

  template <class Work>
  void runAlone(Work work);
  void giveUp();
  void goOn();
  void takeTask();
  void takeElement(Task& task);
  void startScript(Script& script);
  void endScript();
  void run(std::unique_ptr<Command> command, const XMLNode* element, CommandObserver* observer,
           const Situation* situation = nullptr);
  CommandDoResult tryToDo(Command& command);
  void finish(CommandDoResult result);
  void end(const XMLNode* element, CommandObserver* observer, Outcome outcome);
  Outcome step(const Direction& direction);
  bool stepWhenIdle(const Direction& direction);
  void dropRedo();
  void drop(std::unique_ptr<Command> command);
  void deleteLate();
  bool isIdle() const { return !isBusy_ && !current_.command; }

  std::vector<std::unique_ptr<zynmisc::Entity>> entities_;  // commands ask for them to the last
  std::function<void(const XMLNode&)> log_;
  CurrentRunningPathTransmitter* pathObserver_ = nullptr;
  std::deque<Task> waiting_;
  Current current_;
  Stack undo_, redo_;
  std::vector<std::unique_ptr<Command>> late_;  // were pending: deleted at the next call that finds the manager idle
  std::vector<std::string> notes_;              // of the current command
  std::size_t drops_ = 0;                       // how often `dropCommands` was called
  bool isBusy_ = false;                         // inside the doing, undoing or redoing of a command
  bool hasEnded_ = false;
};

// The folder of the script that is running; empty when there is none.
const std::filesystem::path& getScriptFolder();

}  // namespace zynscript
