// A command is one change of the project, or one request to the application. The windows make it with typed values, a
// script or the command log from an XML element; either way it is bound to a command manager, initialised, done, logged
// with its arguments, and then undone and redone as often as the user likes.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "files/Text.h"
#include "zynmisc/Entity.h"
#include "zynscript/XMLNode.h"

namespace zyndata {
class Property;
}

namespace zynscript {

class CommandManagerBase;

// `notTaken`: all could be done but that nothing takes the change; notes say why.
enum class CommandDoResult { done, failed, nothingToActOn, notTaken };

// One named value of a command. What it writes into the command's element, it reads back from there.
class CommandArgument {
 public:
  explicit CommandArgument(std::string_view name) : name_(name) {}
  CommandArgument(const CommandArgument&) = delete;
  CommandArgument& operator=(const CommandArgument&) = delete;
  virtual ~CommandArgument() = default;

  const std::string& getNameString() const { return name_; }
  virtual void provideXMLForLog(XMLNode& command) const = 0;
  // Of a command that has to wait: called with the settings that its window shows then, and with those that it would
  // show when its turn comes. False, with a note: what the user chose there is not to be found any more.
  virtual bool findAgain(const std::vector<zyndata::Property*>& /*settings*/) { return true; }

 private:
  std::string name_;
};
using CommandArguments = std::vector<std::unique_ptr<CommandArgument>>;

struct CommandFlags {
  bool canBeUndone = true;
  bool clearsStack = false;  // once it is done, nothing before it can be undone
  bool shouldBeLogged = true;
  bool mayTakeAWhile = false;
  bool isForProject = true;  // asked for while one project is open, it is not done in another
  // As the observer of its script does. Then a command that cannot take all of its values changes nothing.
  bool refusesUnknownWords = false;
};

class Command {
 public:
  explicit Command(std::string_view name, CommandArguments arguments = {}, CommandFlags flags = {});
  Command(const Command&) = delete;
  Command& operator=(const Command&) = delete;
  virtual ~Command();

  // Called when a window hands the command in. Its turn may come much later, so the values that it is to set go from
  // the window's data set into its arguments here.
  virtual void settle() {}
  // Finds what the arguments name, or writes the arguments for what the windows gave.
  virtual void initialize() {}
  virtual CommandDoResult doAction() = 0;
  // False: refused, and nothing has changed. The step can be tried again.
  virtual bool undoAction() { return true; }
  virtual bool redoAction() { return true; }
  // Called when a pending command is over, also when it did not report that itself. What it hears later does not count.
  virtual void stopWaiting() {}
  // Asked after a failure: did it change something all the same? Its arguments then describe what was done, and nothing
  // else, so that the log does that again.
  virtual bool holdsUndoData() const { return false; }
  // The element that makes this command again: its name, and what each argument writes.
  virtual XMLNode provideNodeForLog() const;

  const std::string& getDescription() const { return name_; }
  bool canBeUndone() const { return flags.canBeUndone; }
  bool commandClearsStack() const { return flags.clearsStack; }
  bool shouldBeLogged() const { return flags.shouldBeLogged; }
  bool mayTakeAWhile() const { return flags.mayTakeAWhile; }
  bool isForProject() const { return flags.isForProject; }

  // What the manager holds under this name; null before the command is bound to one.
  zynmisc::Entity* getEntity(std::string_view name) const;

 protected:
  // Asked in `settle`: whether other commands come first.
  bool hasToWait() const;
  // Called while it is done: the command goes on after `doAction` has answered "done", until it reports its end.
  void flagAsPendingCommand();
  // Ignored unless this is the command that the manager waits for.
  void pendingCommandFinished(CommandDoResult result);

  CommandArguments arguments;
  const bool madeFromArguments;  // it means what these name; if not, what is selected
  CommandFlags flags;

 private:
  friend class CommandManagerBase;

  std::string name_;
  CommandManagerBase* manager_ = nullptr;
  bool wasPending_ = false;  // an operation of its own may still be reporting its end
};

// Something that happens by itself. A script waits at it; one made by the application only stands in the log.
class Event : public Command {
 public:
  explicit Event(std::string_view name);

  CommandDoResult doAction() override;
  // Said of an event that a script holds.
  void flagAsZynScript() { isZynScript_ = true; }

 protected:
  bool isZynScript() const { return isZynScript_; }
  void onEventSatisfied() { pendingCommandFinished(CommandDoResult::done); }

 private:
  bool isZynScript_ = false;
};

// Makes the commands of one name from their elements. Static makers are known from the time the library is loaded.
class CommandMaker {
 public:
  CommandMaker();
  CommandMaker(const CommandMaker&) = delete;
  CommandMaker& operator=(const CommandMaker&) = delete;
  virtual ~CommandMaker();

  // Null when the element lacks something. A maker does not act, and reads all that it knows before it answers: the
  // rest of the element is then what its writer got wrong, and the command is not done.
  virtual std::unique_ptr<Command> make(const XMLNode& element) const = 0;
  virtual std::string getName() const = 0;

  static const CommandMaker* find(std::string_view name);
  static std::vector<std::string> getNames();
};

// The maker of a class with a `description_`, its script name, and a static `make(const XMLNode&)`:
//   template class zynscript::MakerOf<zyncmd::QuitCommand>;
template <class C>
class MakerOf final : public CommandMaker {
 public:
  std::unique_ptr<Command> make(const XMLNode& element) const override { return C::make(element); }
  std::string getName() const override { return std::string(C::description_); }

 private:
  static const MakerOf known_;
};
template <class C>
const MakerOf<C> MakerOf<C>::known_;

// Tells whoever runs the script why a text of it could not be used. It comes with the outcome of the current command;
// without a command, or without an observer of it, it goes to the model's message sink.
void note(std::string text);
void noteFirstOfSeveral(const std::string& name);  // who names them so means the first
void noteFewerNamed(const std::string& name, std::size_t there);  // than the count that he gives
// What is noted while this lives comes here, and not to the command.
class NotesApart {
 public:
  NotesApart();
  NotesApart(const NotesApart&) = delete;
  NotesApart& operator=(const NotesApart&) = delete;
  ~NotesApart();

  std::vector<std::string> texts;

 private:
  std::vector<std::string>* outer_;
};
// The same for a name that nothing has, after words such as "there is no command": with what there is (`listChoices`).
void noteUnknown(const std::string& what, std::string_view name, std::vector<std::string> known,
                 const std::function<std::string(const std::string& choice)>& describe = {});
// And for a text that is none of a table's.
template <class Rows>
void noteNoneOf(const Rows& rows, std::string_view text) {
  note('"' + std::string(text) + "\" is none of " + listChoices(text, textsOf(rows)));
}

}  // namespace zynscript
