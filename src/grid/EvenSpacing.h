// Grid points spaced evenly between two lines. Their positions are summed up in single precision,
//
//   position += (upper - lower) / (count + 1)
//
// and how that rounds is part of the result. Between two powers of two all steps round alike, so that questions about
// the points are answered without going through them.
#pragma once

class EvenSpacing {
 public:
  EvenSpacing(float lower, float upper, int count)
      : lower_(lower), upper_(upper), step_((upper - lower) / static_cast<float>(count + 1)), count_(count) {}

  struct Cell {
    float lower, upper;
    int below = 0;  // how many of the points stand on its lower end or further down

    float width() const { return upper - lower; }
  };
  Cell widest() const;                  // the first of equal ones
  Cell findCell(float position) const;  // the last one that does not begin above the position

  // Calls `take` with each position. Over thousands of points the rounding can add up to whole cells: where the last
  // ones would reach the upper line, each point takes its part of the whole instead.
  template <class Take>
  void forEach(Take take) const {
    const bool fits = count_ == 0 || getLast() < upper_;
    const double exactStep = (static_cast<double>(upper_) - lower_) / (count_ + 1.0);
    float position = lower_;
    for (int i = 1; i <= count_; ++i) {
      position = fits ? position + step_ : static_cast<float>(lower_ + i * exactStep);
      take(position);
    }
  }

 private:
  template <class Visit>
  void forEachStretch(Visit visit) const;
  float getLast() const;

  float lower_, upper_, step_;
  int count_;
};
