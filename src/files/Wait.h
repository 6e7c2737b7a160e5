#pragma once

#include <functional>

// Blocks the calling thread.
void sleepMilliseconds(unsigned milliseconds);

// What waits from now on, in place of the system; given none, the system again. Tests record pauses with it.
void setSleeper(std::function<void(unsigned milliseconds)> sleeper);
