/*
 * Runs a script from reading to exit code. The file is checked and parsed before anything is
 * printed, then its commands run while an observer shows each one and keeps the failure, and at
 * the end come the model, the grid if wanted, the reason of a failure and the log. Output and
 * errors can share one file, so the output is flushed before an error is written. A log takes the
 * place of an existing file only if that is empty or begins with the mark of a log.
 */
#include "ScriptRunner.h"

#include <array>
#include <fstream>
#include <iomanip>
#include <optional>
#include <ostream>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "GridText.h"
#include "Messages.h"
#include "SettingsText.h"
#include "TreeText.h"
#include "base/ModelMessageSink.h"
#include "commands/CommandManager.h"
#include "files/Text.h"
#include "grid/PRJGrid.h"
#include "host/HostApplication.h"
#include "host/HostSolution.h"
#include "host/findings/Heat.h"
#include "host/findings/PartProblems.h"
#include "host/findings/Printable.h"
#include "host/stored/SnapshotFiles.h"

namespace {

using zynscript::Outcome;
using zynscript::toUTF8;
using zynscript::XMLError;
using zynscript::XMLNode;

// From each child it follows the last child down to the innermost element and prints the name of
// that one. Of a path with an assembly around a block, the block is shown.
void printNames(std::ostream& out, const XMLNode& element) {
  for (const XMLNode& child : element.getChildren()) {
    const XMLNode* last = &child;
    while (!last->getChildren().empty()) last = &last->getChildren().back();
    std::string name;
    if (last->getAttribute("name", name)) out << ' ' << printable(name);
  }
}

void printModel(std::ostream& out, HeadlessHost& open) {
  Project& project = open.project;
  // Worked out once, for both the tree and the domain.
  const Heat heat(*project.geometricModel.getRootAssembly());
  printTree(out, project, heat);
  printDomain(out, project, heat);
  printGroups(out, project);
  // The new host is a temporary that lives until the call returns, so its project can serve as the
  // unchanged one.
  printAttributes(out, project, HeadlessHost().project);
  printSettings(out, open);
}

// Shows each command, and keeps where the script ended and why.
class Progress final : public zynscript::CommandObserver {
 public:
  Progress(std::ostream& out, Messages& messages) : out_(out), messages_(messages) {}

  bool refusesUnknownWords() const override { return true; }

  void commandStarts(const XMLNode* element) override {
    if (!element) return;
    out_ << std::setw(4) << element->line << "  " << printable(element->getName());
    for (const auto& [name, text, isUTF8] : element->getAttributes())
      out_ << ' ' << printable(name) << "=\"" << (isUTF8 ? printableUTF8(text) : printable(text)) << '"';
    printNames(out_, *element);
    // The flush puts the command on the screen before its work begins, which can take long.
    out_ << std::endl;
  }

  // The notes of a command that was done become warnings below it. For any other outcome they are
  // joined into the reason, which run() prints after the model, and a later failure would replace
  // an earlier one.
  void commandEnded(const XMLNode* element, Outcome outcome, const std::vector<std::string>& notes) override {
    if (outcome == Outcome::done) {
      for (const std::string& note : notes) messages_.printLine(ModelMessageSink::warning, printable(note));
      return;
    }
    // Indexed by the value of the outcome, so the order must follow that enumeration. The first
    // entry is for success, which has returned above.
    constexpr std::string_view plain[] = {"",
                                          "it could not be done",
                                          "there is nothing to act on",
                                          "nothing takes the change",
                                          "there is no such command",
                                          "something is missing"};
    std::string reason;
    for (const std::string& note : notes) reason.append(reason.empty() ? "" : "; ").append(printable(note));
    if (reason.empty()) reason = plain[static_cast<std::size_t>(outcome)];
    failure_ = {element ? element->line : 0, (element ? printable(element->getName()) + ": " : "") + reason};
  }

  struct Failure {
    unsigned line;
    std::string text;
  };
  const std::optional<Failure>& getFailure() const { return failure_; }

 private:
  std::ostream& out_;
  Messages& messages_;
  std::optional<Failure> failure_;
};

// Of pipes only those that the shell has opened for this program: others may never have a writer, and devices no end.
bool isReadable(const std::filesystem::path& path) {
  std::error_code ignored;
  // Follows links and does not throw; a path that cannot be examined is neither kind of file and
  // so is refused. A pipe at /dev/fd/63 passes, one at /tmp/commands does not.
  const std::filesystem::file_status status = std::filesystem::status(path, ignored);
  return is_regular_file(status) || (is_fifo(status) && path.string().starts_with("/dev/"));
}

std::optional<std::string> readFile(const std::filesystem::path& path) {
  std::ifstream in;
  if (isReadable(path)) in.open(path, std::ios::binary);
  if (!in.is_open()) return std::nullopt;
  std::string text;
  // The last read usually falls short and fails, yet has delivered bytes, hence the second
  // condition. A file of 70000 bytes comes as 65536 and 4464, and the read after that delivers
  // none and ends the loop.
  for (std::array<char, 1 << 16> part; in.read(part.data(), part.size()) || in.gcount() > 0;) {
    text.append(part.data(), static_cast<std::size_t>(in.gcount()));
  }
  if (in.bad()) return std::nullopt;  // it was not read to its end
  return text;
}

// With which every log begins.
constexpr std::string_view logMark = "<!-- A command log. The next one of this name takes its place. -->\n";

// Where there is nothing to lose: also in a device or a pipe.
bool mayBeLog(const std::filesystem::path& path) {
  std::error_code none;
  // Also true for an empty path and for a file that is not there yet.
  if (!std::filesystem::is_regular_file(path, none)) return true;
  std::ifstream in(path, std::ios::binary);
  std::string start(logMark.size(), ' ');
  in.read(start.data(), static_cast<std::streamsize>(start.size()));
  // Cut to what was read, so a file shorter than the mark does not match, unless it is empty. A
  // file that cannot be opened also leaves an empty text, which is why is_open() is asked too.
  start.resize(static_cast<std::size_t>(in.gcount()));
  return in.is_open() && (start.empty() || start == logMark);
}

// A file holds the commands below "script", or a single one, or else a stored project, which is opened. Throws XMLError
// for any other.
XMLNode readScript(const std::filesystem::path& path, HostApplication& host) {
  const std::optional<std::string> text = readFile(path);
  if (!text) throw XMLError(0, "the file cannot be read");
  XMLNode top = zynscript::readXML(*text, true);
  XMLNode script("script");
  if (top.getName() == "project") {
    // The project is now open in the host, and the empty script lets run() go on to print it
    // without any command.
    host.getGuiProjectInterfaceManager().openText(*text);
    return script;
  }
  if (zynscript::CommandManagerBase::isCommand(top.getName())) {
    // Wrapped, so that the caller finds commands below "script" in each case.
    script.addChild(std::move(top));
    return script;
  }
  if (top.getName() != script.getName()) {
    throw XMLError(top.line, '"' + toUTF8(top.getName()) + "\" is neither \"script\" nor a command");
  }
  const zynscript::Lookups lookups;
  for (const XMLNode& command : top.getChildren()) command.takeWhole();
  // Throws at the first unknown word, so one is reported at a time, with the line of the top
  // element.
  for (const std::string& unknown : lookups.findUnknown(top)) throw XMLError(top.line, toUTF8(unknown));
  return top;
}

}  // namespace

// Warns of parts that cannot be built, then makes and prints the grid. Only with isForStored does
// it ask for a solution to keep the grid in, and only then can it answer false.
bool ScriptRunner::printGrid(HostApplication& host, bool isForStored, Messages& messages, const std::string& place) {
  Project& project = host.open().project;
  for (const std::string& part : eachOnce(findImpossible(project))) {
    messages.printLine(ModelMessageSink::warning, part);
  }
  const SnapshotFiles files;
  // Must exist before getSolution() is called, to gather the notes of that call.
  const zynscript::NotesApart reasons;  // for which a project that was saved has no solution
  PDSolution* const solution = isForStored ? host.getGuiProjectInterfaceManager().getSolution() : nullptr;
  for (const std::string& reason : reasons.texts) {
    // Told twice on purpose: among the messages, and in the form with the file's name for those
    // who read the errors alone.
    messages.printLine(ModelMessageSink::error, printable(reason));
    errors() << place << " the grid is not kept: " << printable(reason) << '\n';
  }
  const MadeGrid made = makeAndKeepGrid(project, solution);
  printGrids(out_, *made.grid, project);
  return made.isKept || !isForStored;
}

int ScriptRunner::run(const std::filesystem::path& path, const std::filesystem::path& logPath) {
  const std::string place = path.string() + ':';
  std::error_code none;  // the log need not be there yet
  // Compares the files and not the spellings, so a link to the script is found as well. Without a
  // log, or with one that is not there yet, the call fails and gives false.
  if (std::filesystem::equivalent(path, logPath, none)) {
    errors() << place << " the log would take the place of the script\n";
    return unreadable;
  }
  // Asked before the script is read, so that no work is lost over a log that cannot be kept.
  if (!mayBeLog(logPath)) {
    errors()
        << logPath.string()
        << ": this file is no log of this release, so it stays, and nothing was run. Remove it, or name another one.\n";
    return unreadable;
  }
  HostApplication host;
  std::optional<XMLNode> script;
  try {
    script = readScript(path, host);
  } catch (const XMLError& error) {
    errors() << place << (error.line > 0 ? std::to_string(error.line) + ": " : " ") << printableUTF8(error.what())
             << '\n';
    return unreadable;
  }

  zyncmd::CommandManager commands(host);
  host.whenClosed = [&commands] { commands.interruptScript(); };
  // Gathered in memory while the script runs and written at the end, also when the script has
  // failed.
  XMLNode log("script");
  commands.setLog([&](const XMLNode& element) { log.addChild(element); });
  Messages messages(out_);
  Progress progress(out_, messages);
  commands.runScript(std::move(*script), path, progress);
  // Comes before the failure is looked at, so that one reported by this interruption still counts.
  if (commands.getPendingCommand()) commands.interruptScript();  // there is no process to wait for

  const auto& failure = progress.getFailure();
  HostProjectManager& projects = host.getGuiProjectInterfaceManager();
  // Asked before the grid is made. After a failure the answer is false, so a half-run script does
  // not replace the stored grid.
  const bool isAsStored = showsGrid && !failure && projects.isAsStored();
  printModel(out_, host.open());
  const bool isGridKept = !showsGrid || printGrid(host, isAsStored, messages, place);
  if (showsGrid && projects.isStored() && !isAsStored) {
    messages.printLine(ModelMessageSink::information,
                       std::string("the stored project keeps its grid and results, since ") +
                           (failure ? "the script has failed" : "the model was changed after it was saved"));
  }
  // Stands below the model, where the last lines of the output are.
  if (failure) errors() << place << failure->line << ": " << failure->text << '\n';
  const std::string logText = std::string(logMark) + zynscript::writeXML(log);
  // The order matters: opening the stream empties the file, so it is checked first. The flush
  // brings a failed write into the stream's state, which decides the result.
  const bool isLogKept = logPath.empty() || (mayBeLog(logPath) &&  // the script may have made a file there
                                             std::ofstream(logPath, std::ios::binary) << logText << std::flush);
  if (!isLogKept) {
    errors() << logPath.string() << ": the log cannot be written\n";
    // A lost log outweighs the outcome of the script, even where that has failed.
    return unreadable;
  }
  messages.printCount(errors_);
  // A grid that the stored project could not keep counts like a failed command, though all
  // commands were done.
  return failure || !isGridKept ? elementFailed : everythingDone;
}
