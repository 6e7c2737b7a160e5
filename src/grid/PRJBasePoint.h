// One line of a line list. A key point stands where an object, a patch or the domain demands it, and stays there. A
// grid point was placed between key points and moves when the lines are spaced anew.
#pragma once

#include <compare>
#include <cstdint>
#include <iosfwd>
#include <string>
#include <string_view>
#include <vector>

#include "zynssv/ZYNSerial.h"

class OSFile;

class PRJBasePoint {
 public:
  enum Kind : std::uint8_t { keyPoint = 1, gridPoint = 2 };
  static constexpr std::size_t longestName = 32;      // the rest of a name is cut off
  static constexpr float samePosition = 1e-6f;        // points closer than this stand at the same place
  static constexpr std::string_view unset = "unset";  // the name of a point that was given none

  // Points are active when they are made. A null serial: no object made the point.
  PRJBasePoint() = default;
  PRJBasePoint(Kind kind, float position, const ZYNSerial& serial = {}, std::string_view name = unset);
  static PRJBasePoint create(float position, std::string_view name = unset) { return {gridPoint, position, {}, name}; }
  static PRJBasePoint createKeyPoint(float position, const ZYNSerial& serial = {}, std::string_view name = unset) {
    return {keyPoint, position, serial, name};
  }

  float getPosition() const { return position_; }  // metres, or seconds on a time axis
  bool setPosition(float position) {               // a key point refuses
    if (isKeyPoint()) return false;
    position_ = position;
    return true;
  }
  PRJBasePoint copyAt(float position) const;  // of either kind
  PRJBasePoint copyOfOwn() const;             // with the object that made it, and none of the further ones

  bool isKeyPoint() const { return kind_ == keyPoint; }
  bool isGridPoint() const { return kind_ == gridPoint; }
  void makeKeyPoint() { kind_ = keyPoint; }
  void makeGridPoint() { kind_ = gridPoint; }

  // As `create` makes it: there is nothing to tell it from others but its position.
  bool isPlain() const {
    return isGridPoint() && active_ && serial_.isInvalid() && extraSerials_.empty() && name_ == unset;
  }

  // An inactive point stays in its list.
  bool isActive() const { return active_; }
  void activate() { active_ = true; }
  void deactivate() { active_ = false; }

  const std::string& getName() const { return name_; }
  void setName(std::string_view name) { name_ = name.substr(0, longestName); }

  // The object that made the point, and further ones whose faces fell onto it.
  const ZYNSerial& getSerial() const { return serial_; }
  void addSerial(const ZYNSerial& serial);
  void removeSerial(const ZYNSerial& serial);
  bool hasSerials() const { return !extraSerials_.empty(); }
  bool containsSerial(const ZYNSerial& serial) const;

  // Points compare by position alone, within `samePosition`.
  friend bool operator==(const PRJBasePoint& a, const PRJBasePoint& b) { return (a <=> b) == 0; }
  friend std::partial_ordering operator<=>(const PRJBasePoint& a, const PRJBasePoint& b);
  bool isSamePoint(const PRJBasePoint& other) const { return *this == other && name_ == other.name_; }

  // One line of a grid file, with its line feed. A line that cannot be read leaves the point as it is.
  std::string toLine() const;
  bool readLine(std::string_view line);
  bool write(OSFile& file) const;
  bool read(OSFile& file);

  std::ostream& print(std::ostream& out) const;

 private:
  float position_ = 0;
  Kind kind_ = gridPoint;
  bool active_ = true;
  ZYNSerial serial_;
  std::string name_{unset};
  // All components of a board may stand on one line. So these are sorted in parts, whose lengths are the powers of two
  // that make up their number: a new one is merged with the short ones at the end.
  std::vector<ZYNSerial> extraSerials_;
};
