#include "model/TakenSerial.h"

bool SerialsInUse::contains(const ZYNSerial& serial) const {
  const auto use = uses_.find(serial);
  return use != uses_.end() && use->second.owners > 0;
}

void SerialsInUse::remove(const ZYNSerial& serial) {
  const auto use = uses_.find(serial);
  if (--use->second.owners > 0) return;
  serials_.erase(use->second.number);
  uses_.erase(use);
}

unsigned SerialsInUse::numberOf(const ZYNSerial& serial) {
  static unsigned last = 0;  // no other project has them
  unsigned& number = uses_[serial].number;
  if (number == 0) serials_.emplace(number = ++last, serial);
  return number;
}

ZYNSerial SerialsInUse::serialOf(unsigned number) const {
  const auto serial = serials_.find(number);
  return serial == serials_.end() ? ZYNSerial() : serial->second;
}
