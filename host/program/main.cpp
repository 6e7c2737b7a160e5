/*
 * Turns a command line with a script and an optional log into one run of ScriptRunner and an exit
 * code. The arguments are checked first, then the folder of the product, and the user directory is
 * chosen last, so a wrong call ends before a directory is made here. Results go to standard output
 * and complaints to standard error; the codes of ScriptRunner are also those of the process.
 */
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/EnvironmentSetup.h"
#include "host/print/ScriptRunner.h"

namespace {

// Where projects and libraries are kept, unless the user has set another place.
void chooseUserDirectory() {
  const char* const home = std::getenv("HOME");
  // A value that is already set wins, even an empty one, since getenv gives null just for a
  // variable that does not exist.
  if (!home || std::getenv("ZYNUSERDIR")) return;
  const std::filesystem::path directory = std::filesystem::path(home) / ".zyncmd";
  std::error_code ignored;  // who saves something is told
  std::filesystem::create_directories(directory, ignored);
  setenv("ZYNUSERDIR", directory.c_str(), 0);
}

}  // namespace

int main(int count, char** arguments) {
  std::signal(SIGXFSZ, SIG_IGN);  // past the limit for files a write fails, as on a full disk
  bool asksForHelp = false, showsGrid = false, isUnderstood = true;
  std::vector<std::string> files;
  // Options may stand before, between or after the files. A script whose name starts with a dash
  // needs a path in front, such as ./-a.
  for (const std::string_view argument : std::span(arguments + 1, arguments + count)) {
    if (argument == "--help") {
      asksForHelp = true;
    } else if (argument == "--grid") {
      showsGrid = true;
    } else if (argument.starts_with('-')) {
      isUnderstood = false;
      std::cerr << "There is no option " << argument << ".\n";
    } else {
      files.emplace_back(argument);
    }
  }
  // Help wins over a wrong option: the usage then goes to standard output and the run counts as
  // done.
  if (asksForHelp || !isUnderstood || files.empty() || files.size() > 2) {
    (asksForHelp ? std::cout : std::cerr)
        << "Usage: zyncmd-run [--grid] SCRIPT [LOG]\n"
           "Runs the commands of SCRIPT on a new project and prints what stands at the end.\n"
           "SCRIPT can also be the file of a project, which is then opened.\n"
           "--grid also lays the grid of the model, and prints its lines.\n"
           "LOG receives the command log, which is itself a script. Of the files that are there it replaces only "
           "logs.\n";
    return asksForHelp ? ScriptRunner::everythingDone : ScriptRunner::unreadable;
  }
  const std::filesystem::path config = EnvironmentSetup::instance().getValue(EnvironmentSetup::configDirectory);
  const std::filesystem::path product = config / "product.cfg";
  // An empty config is tested as well, since product would then be a relative path and be looked
  // for in the current directory. With an error code the check gives false instead of throwing.
  if (std::error_code ignored; config.empty() || !std::filesystem::is_regular_file(product, ignored)) {
    std::cerr << "ZYNPRODUCTCONFIG"
              << (config.empty() ? " has to name the folder of a product" : ": there is no file " + product.string())
              << '\n';
    return ScriptRunner::unreadable;
  }
  chooseUserDirectory();
  ScriptRunner runner(std::cout, std::cerr);
  runner.showsGrid = showsGrid;
  // With one file, back() would be the script itself, hence the look at the size.
  const int result = runner.run(files.front(), files.size() > 1 ? files.back() : "");
  // Flushed here because a failure at exit would go unnoticed. Earlier failed writes show here
  // too, and they outweigh the result of the script.
  if (std::cout.flush()) return result;
  std::cerr << "The output cannot be written.\n";
  return ScriptRunner::unreadable;
}
