/*
 * Passes lines to standard output until one process-wide flag, never reset, silences them.
 */
#include "base/DeveloperLines.h"

#include <atomic>
#include <iostream>

namespace {

std::atomic<bool> isKept = false;

}  // namespace

void tellDevelopers(std::string_view lines) {
  if (!isKept) std::cout << lines << std::flush;
}

void keepStandardOutput() { isKept = true; }
