#include "model/TakenSerial.h"

#include <atomic>
#include <utility>

bool SerialsInUse::contains(const ZYNSerial& serial) const { return uses_.contains(serial); }

void SerialsInUse::remove(const ZYNSerial& serial) {
  const auto use = uses_.find(serial);
  if (--use->second.owners > 0) return;
  serials_.erase(use->second.number);
  uses_.erase(use);
}

void SerialsInUse::change(const ZYNSerial& from, const ZYNSerial& to) {
  add(to);
  unsigned &former = uses_.find(from)->second.number, &number = uses_.find(to)->second.number;
  if (former != 0 && number == 0) serials_[number = std::exchange(former, 0)] = to;
  remove(from);
}

unsigned SerialsInUse::numberOf(const ZYNSerial& serial) {
  static std::atomic<unsigned> last = 0;  // no other project has them
  const auto use = uses_.find(serial);
  if (use == uses_.end()) return 0;
  unsigned& number = use->second.number;
  if (number == 0) serials_.emplace(number = ++last, serial);  // not before somebody asks
  return number;
}

ZYNSerial SerialsInUse::serialOf(unsigned number) const {
  const auto serial = serials_.find(number);
  return serial == serials_.end() ? ZYNSerial() : serial->second;
}
