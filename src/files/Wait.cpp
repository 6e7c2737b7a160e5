/*
 * Sends every pause to one replaceable function shared by the whole process or, while none is set,
 * to the system's sleep.
 */
#include "files/Wait.h"

#include <chrono>
#include <thread>
#include <utility>

namespace {

std::function<void(unsigned)> replacement;

}  // namespace

void sleepMilliseconds(unsigned milliseconds) {
  if (replacement) return replacement(milliseconds);
  std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

void setSleeper(std::function<void(unsigned)> sleeper) { replacement = std::move(sleeper); }
