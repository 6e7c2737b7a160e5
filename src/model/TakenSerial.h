// Which serials a project has in use, and who takes one. An object in the tree does, an attribute or a group that has
// joined the project, and whoever keeps one of these for undo: nothing new gets its serial meanwhile.
#pragma once

#include <memory>
#include <unordered_map>

#include "zynssv/ZYNSerial.h"

// A serial that nobody uses any more is free, and its owner gone for good. So each use of a serial, from the first that
// takes it to the last, has a number of its own: who remembers that never takes the next owner for this one.
class SerialsInUse {
 public:
  bool contains(const ZYNSerial& serial) const;
  void add(const ZYNSerial& serial) { ++uses_[serial].owners; }
  void remove(const ZYNSerial& serial);
  void change(const ZYNSerial& from, const ZYNSerial& to);  // of an owner, who keeps the number
  unsigned numberOf(const ZYNSerial& serial);               // also of who has changed it since; 0: there is none
  ZYNSerial serialOf(unsigned number) const;                // an invalid one: its owner is gone for good

 private:
  struct Use {
    unsigned owners = 0, number = 0;
  };
  std::unordered_map<ZYNSerial, Use> uses_;
  std::unordered_map<unsigned, ZYNSerial> serials_;  // by number
};

class TakenSerial {
 public:
  TakenSerial() = default;
  TakenSerial(const TakenSerial&) {}  // a copy has joined none
  TakenSerial& operator=(const TakenSerial&) { return *this; }
  ~TakenSerial() { release(); }

  const ZYNSerial& get() const { return serial_; }
  unsigned number() const {  // 0: it has taken none
    if (number_ == 0 && all_) number_ = all_->numberOf(serial_);
    return number_;
  }
  bool isIn(const std::shared_ptr<SerialsInUse>& all, const ZYNSerial& serial) const {
    return all_ == all && serial_ == serial;
  }
  void take(const std::shared_ptr<SerialsInUse>& all, const ZYNSerial& serial) {
    if (all_ == all) {
      all_->change(serial_, serial);
    } else {
      release();
      all_ = all;
      number_ = 0;
      all_->add(serial);
    }
    serial_ = serial;
  }

 private:
  void release() {
    if (all_) all_->remove(serial_);
  }

  std::shared_ptr<SerialsInUse> all_;  // of a project, which may end before
  ZYNSerial serial_;
  mutable unsigned number_ = 0;  // once somebody has asked for it
};
