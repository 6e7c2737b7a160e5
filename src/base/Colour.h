// A colour of red, green and blue from 0 to 1, with a number that its owner may attach. As text it is the three
// components, with a blank between them.
#pragma once

#include <istream>
#include <ostream>
#include <tuple>

#include "base/NearlyEqual.h"

class Colour {
 public:
  // Black, also where a component lies outside 0 to 1.
  constexpr Colour() = default;
  constexpr Colour(double red, double green, double blue) { setRGB(red, green, blue); }
  constexpr Colour(int index, double red, double green, double blue) : index_(index) { setRGB(red, green, blue); }

  constexpr double getRed() const { return red_; }
  constexpr double getGreen() const { return green_; }
  constexpr double getBlue() const { return blue_; }
  constexpr int getIndex() const { return index_; }

  // What lies outside 0 to 1, or a negative index, is refused and changes nothing.
  constexpr bool setRGB(double red, double green, double blue) {
    if (!isComponent(red) || !isComponent(green) || !isComponent(blue)) return false;
    red_ = red, green_ = green, blue_ = blue;
    return true;
  }
  bool setRed(double red) { return setComponent(red_, red); }
  bool setGreen(double green) { return setComponent(green_, green); }
  bool setBlue(double blue) { return setComponent(blue_, blue); }
  bool setIndex(int index) {
    if (index < 0) return false;
    index_ = index;
    return true;
  }

  void toFloats(float (&rgb)[3]) const;

  // The index does not count.
  friend bool operator==(const Colour& a, const Colour& b) {
    return allNearlyEqual({{a.red_, b.red_}, {a.green_, b.green_}, {a.blue_, b.blue_}});
  }
  friend bool operator<(const Colour& a, const Colour& b) {
    return std::tie(a.red_, a.green_, a.blue_) < std::tie(b.red_, b.green_, b.blue_);
  }

  friend std::ostream& operator<<(std::ostream& out, const Colour& colour) {
    return out << colour.red_ << ' ' << colour.green_ << ' ' << colour.blue_;
  }
  // Takes the components as they come, without a look at their range; without three numbers the colour stays.
  friend std::istream& operator>>(std::istream& in, Colour& colour) {
    double red, green, blue;
    if (in >> red >> green >> blue) colour.red_ = red, colour.green_ = green, colour.blue_ = blue;
    return in;
  }

 private:
  static constexpr bool isComponent(double value) { return value >= 0 && value <= 1; }
  static bool setComponent(double& component, double value) {
    if (!isComponent(value)) return false;
    component = value;
    return true;
  }

  double red_ = 0, green_ = 0, blue_ = 0;
  int index_ = 1;
};
