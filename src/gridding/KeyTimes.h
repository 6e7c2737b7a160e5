// The moments at which something changes during a transient solution. Its time steps have to meet them, or the solver
// jumps over a pulse.
#pragma once

#include <vector>

class PRJGridList;
class PRJTransfObj;
class PRJTransientP;

struct KeyTimes {
  struct Span {
    float start, end;  // seconds
  };

  bool isPeriodic = false;
  bool isProfile = false;    // points over time; otherwise functions, each with its own span
  float start = 0, end = 0;  // of the first repetition of a profile; functions bring their own
  float period = 0;          // of functions; a profile repeats after its end time
  std::vector<Span> functions{};
};

KeyTimes keyTimesOf(const PRJTransientP& transient);

// The object becomes the owner of the new steps. Repetitions go on to the end of the list; where there would be more
// than 100,000, the first one counts alone, and the user is told.
void insertKeyTimes(PRJGridList& steps, PRJTransfObj& object, const KeyTimes& times);
