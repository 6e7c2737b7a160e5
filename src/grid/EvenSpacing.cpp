/*
 * Answers questions about summed grid points by jumping over stretches of equal steps.
 * `forEachStretch` finds these stretches and starts each from the last position of the one before,
 * so that the rounding of the plain sum is repeated. The last point, the widest cell and the cell
 * at a position are all found by visitors that it calls, and a visitor can end the walk early.
 */
#include "grid/EvenSpacing.h"

#include <bit>
#include <cmath>
#include <cstdint>

namespace {

// Points that follow each other at the same distance.
struct Stretch {
  int index;  // of the first, counted from 1
  float first;
  double step = 0;
  int count = 1;

  float at(int i) const { return static_cast<float>(first + i * step); }
  float last() const { return at(count - 1); }
};

// Dropping the 23 bits of the fraction leaves equal results for values between the same powers of
// two, such as 1.5 and 1.9.
std::uint32_t signAndExponent(float value) { return std::bit_cast<std::uint32_t>(value) >> 23; }

// Where the numbers above a value begin to be spaced otherwise.
float endOfBinade(float value) { return std::bit_cast<float>((signAndExponent(value) + (value > 0)) << 23); }

}  // namespace

// Until `visit` answers false.
template <class Visit>
void EvenSpacing::forEachStretch(Visit visit) const {
  constexpr int tooFew = 8;  // to look for equal steps
  float position = lower_;
  for (int i = 1; i <= count_;) {
    Stretch stretch{i, position + step_};
    const int left = count_ - i + 1;
    if (left > tooFew) {
      // Halves are rounded to even, so that only the second step is like all that follow.
      const float second = stretch.first + step_, third = second + step_;
      // Equal steps can be counted on only while the points stay in one binade, so both the range
      // and the two steps are checked. Otherwise the stretch is a single point.
      if (signAndExponent(stretch.first) == signAndExponent(third) && second - stretch.first == third - second) {
        stretch.step = second - stretch.first;
        const double room = static_cast<double>(endOfBinade(third)) - stretch.first;
        // From 1.5 in steps of 0.125 the room up to 2 is 0.5, which gives four points, 1.5 to
        // 1.875; 2 starts the next stretch. If the steps are rounded away to zero, the comparison
        // fails, nothing is divided, and all points left are taken.
        stretch.count = room < left * stretch.step ? static_cast<int>(std::ceil(room / stretch.step)) : left;
      }
    }
    if (!visit(stretch)) return;
    position = stretch.last();
    i += stretch.count;
  }
}

float EvenSpacing::getLast() const {
  float last = lower_;
  forEachStretch([&](const Stretch& stretch) {
    last = stretch.last();
    return true;
  });
  return last;
}

EvenSpacing::Cell EvenSpacing::widest() const {
  Cell widest{lower_, upper_};
  float position = lower_;
  forEachStretch([&](const Stretch& stretch) {
    // The cell between two stretches may have a width of its own. Within a stretch all steps are
    // equal, so its first cell stands for the rest.
    const Cell before{position, stretch.first, stretch.index - 1};
    if (stretch.index == 1 || before.width() > widest.width()) widest = before;
    if (stretch.count > 1 && static_cast<float>(stretch.step) > widest.width()) {
      widest = {stretch.first, stretch.at(1), stretch.index};
    }
    position = stretch.last();
    return true;
  });
  // The cell up to the upper line follows the last point and is not seen by the visitor. Without
  // points it is the whole interval.
  const Cell last{position, upper_, count_};
  return count_ == 0 || last.width() > widest.width() ? last : widest;
}

EvenSpacing::Cell EvenSpacing::findCell(float position) const {
  Cell found{lower_, upper_};
  forEachStretch([&](const Stretch& stretch) {
    // The cell found so far is the right one and just needs its upper end.
    if (stretch.first > position) {
      found.upper = stretch.first;
      return false;
    }
    const float last = stretch.last();
    // Whole steps up to the position: for 1.7 in a stretch from 1.5 by 0.125 this is 1, so the
    // cell is 1.625 to 1.75. A zero step never divides, as `last` is then not above the position.
    const int passed = last > position
                           ? static_cast<int>((static_cast<double>(position) - stretch.first) / stretch.step)
                           : stretch.count - 1;
    found = {stretch.at(passed), last > position ? stretch.at(passed + 1) : upper_, stretch.index + passed};
    return !(last > position);
  });
  return found;
}
