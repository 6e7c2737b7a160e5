/*
 * Holds one point of a line list, writes it as a line of text and reads it back. The further
 * serials are not written. They stand in sorted parts, which adding builds up, searching goes
 * through one by one, and removing replaces by a single order.
 */
#include "grid/PRJBasePoint.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <ostream>

#include "files/OSFile.h"
#include "grid/GridRecordTokenizer.h"

PRJBasePoint::PRJBasePoint(Kind kind, float position, const ZYNSerial& serial, std::string_view name)
    : position_(position), kind_(kind), serial_(serial), name_(name.substr(0, longestName)) {}

PRJBasePoint PRJBasePoint::copyAt(float position) const {
  PRJBasePoint copy = *this;
  copy.position_ = position;
  return copy;
}

PRJBasePoint PRJBasePoint::copyOfOwn() const {
  PRJBasePoint copy(kind_, position_, serial_, name_);
  // The constructor makes every point active, so the state is carried over by hand.
  copy.active_ = active_;
  return copy;
}

void PRJBasePoint::addSerial(const ZYNSerial& serial) {
  constexpr std::size_t few = 32;  // the last ones are sorted one by one
  std::vector<ZYNSerial>& all = extraSerials_;
  all.insert(std::upper_bound(all.end() - all.size() % few, all.end(), serial), serial);
  // Merging goes on while the last two parts are equally long: the 128th serial joins 32 with 32,
  // then 64 with 64, while 96 stay as 64 and 32.
  for (std::size_t part = few; all.size() % (2 * part) == 0; part *= 2) {
    std::inplace_merge(all.end() - 2 * part, all.end() - part, all.end());
  }
}

void PRJBasePoint::removeSerial(const ZYNSerial& serial) {
  std::erase(extraSerials_, serial);
  std::ranges::sort(extraSerials_);
}

bool PRJBasePoint::containsSerial(const ZYNSerial& serial) const {
  auto begin = extraSerials_.begin();
  while (begin != extraSerials_.end()) {
    // The lengths of the parts follow from the number alone: 100 serials are searched as 64, 32
    // and 4.
    const auto end = begin + std::bit_floor(static_cast<std::size_t>(extraSerials_.end() - begin));
    if (std::binary_search(begin, end, serial)) return true;
    begin = end;
  }
  return false;
}

std::partial_ordering operator<=>(const PRJBasePoint& a, const PRJBasePoint& b) {
  // Nearness does not carry over: of points at 0, 0.8 and 1.6 millionths, neighbours are
  // equivalent but the outer two are not.
  if (std::abs(a.position_ - b.position_) <= PRJBasePoint::samePosition) return std::partial_ordering::equivalent;
  return a.position_ <=> b.position_;
}

std::string PRJBasePoint::toLine() const {
  std::string line{isGridPoint() ? 'T' : 'F', isActive() ? 'T' : 'F', ' '};
  line += gridNumberText(position_) + ' ';
  if (isKeyPoint() && !serial_.isInvalid()) line += serial_.makeString() + ' ';
  line += name_;
  std::ranges::replace(line, '\n', ' ');  // what follows the point would be read as another one
  return line + '\n';
}

bool PRJBasePoint::readLine(std::string_view line) {
  const auto read = GridRecordTokenizer().readPointLine(line);
  if (!read) return false;
  position_ = read->position;
  kind_ = read->gridPoint ? gridPoint : keyPoint;
  active_ = read->active;
  // A line without a serial leaves the old one in place.
  if (!read->serial.isInvalid()) serial_ = read->serial;
  setName(read->name);
  return true;
}

bool PRJBasePoint::write(OSFile& file) const { return file.putString(toLine()); }

bool PRJBasePoint::read(OSFile& file) {
  std::string line;
  return file.readLine(line) && readLine(line);
}

std::ostream& PRJBasePoint::print(std::ostream& out) const {
  return out << (isGridPoint() ? "GridPoint = " : "KeyPoint = ") << position_ << ' ' << name_;
}
