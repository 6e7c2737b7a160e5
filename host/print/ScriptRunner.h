// Runs a script on a new project and tells its user, as text, what happens: one line a command, messages below it, the
// tree of what stands at the end, and, where the script ended early, the place and the reason.
#pragma once

#include <filesystem>
#include <iosfwd>
#include <string>

class HostApplication;
class Messages;

class ScriptRunner {
 public:
  enum ExitCode { everythingDone = 0, elementFailed = 1, unreadable = 2 };

  // Reasons go to `errors`, in the form "file:line: text".
  ScriptRunner(std::ostream& out, std::ostream& errors) : out_(out), errors_(errors) {}

  // In place of a script it also takes a stored project, and opens it. With a path for the log, also writes the command
  // log, which is itself a script; a file that is no former log stays there, and nothing is run.
  int run(const std::filesystem::path& script, const std::filesystem::path& log = {});

  bool showsGrid = false;  // of what stands at the end, below the tree

 private:
  // Of what stands at the end. False: the stored project should have it, and cannot keep it.
  bool printGrid(HostApplication& host, bool isForStored, Messages& messages, const std::string& place);
  std::ostream& errors() const { return out_.flush(), errors_; }  // both can go to one file

  std::ostream& out_;
  std::ostream& errors_;
};
