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
  float period = 0;
  std::vector<Span> functions{};  // a profile counts as one
};

KeyTimes keyTimesOf(const PRJTransientP& transient);

// The object becomes the owner of the new steps. Repetitions fill the list; where there would be more than 100,000, the
// first one counts alone, and the user is told.
void insertKeyTimes(PRJGridList& steps, PRJTransfObj& object, const KeyTimes& times);
