#include "model/TakenSerial.h"

#include <atomic>

// A serial that its owner has changed stays here without owners, and with his number.

bool SerialsInUse::contains(const ZYNSerial& serial) const {
  const auto use = uses_.find(serial);
  return use != uses_.end() && use->second.owners > 0;
}

void SerialsInUse::remove(const ZYNSerial& serial) {
  const auto use = uses_.find(serial);
  if (--use->second.owners > 0) return;
  if (serialOf(use->second.number) == serial) serials_.erase(use->second.number);
  uses_.erase(use);
}

void SerialsInUse::change(const ZYNSerial& from, const ZYNSerial& to) {
  const unsigned number = numberOf(from);
  add(to);
  uses_[to].number = number;
  serials_[number] = to;
  --uses_[from].owners;
}

unsigned SerialsInUse::numberOf(const ZYNSerial& serial) {
  static std::atomic<unsigned> last = 0;  // no other project has them
  const auto use = uses_.find(serial);
  if (use == uses_.end()) return 0;
  auto& [owners, number] = use->second;
  const bool isOfOwner = number != 0 && serialOf(number) == serial;
  if (owners > 0 && !isOfOwner) serials_.emplace(number = ++last, serial);  // not before somebody asks
  return number;
}

ZYNSerial SerialsInUse::serialOf(unsigned number) const {
  const auto serial = serials_.find(number);
  return serial == serials_.end() ? ZYNSerial() : serial->second;
}
