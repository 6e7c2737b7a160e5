/*
 * Checks the count of arguments, runs one script against the standard streams and hands on the
 * runner's exit code. Wrong usage and output that cannot be written both end with the code for
 * unreadable.
 */
#include <cstdlib>
#include <iostream>

#include "ScriptRunner.h"

int main(int count, char** arguments) {
  if (count < 2 || count > 3) {
    std::cerr << "Usage: run SCRIPT [LOG]\n"
                 "Runs the commands of SCRIPT on a new project and prints what stands at the end.\n"
                 "LOG receives the command log, which is itself a script.\n";
    return ScriptRunner::unreadable;
  }
  setenv("ZYNPRODUCTCONFIG", HOST_PRODUCT_CONFIG, 0);  // unless the user has set it
  const int result = ScriptRunner(std::cout, std::cerr).run(arguments[1], count > 2 ? arguments[2] : "");
  // Text may still wait in the buffer, so a full disk can show as late as this flush; without the
  // test the run would report success.
  if (std::cout.flush()) return result;
  std::cerr << "The output cannot be written.\n";
  return ScriptRunner::unreadable;
}
