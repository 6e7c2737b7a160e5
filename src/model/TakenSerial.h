// The serial of an attribute or a group that has joined a project. Nothing new gets it as long as that one lives, also
// while it waits for undo, or hangs on an object that has left the assembly which kept it.
#pragma once

#include <memory>
#include <unordered_set>

#include "zynssv/ZYNSerial.h"

class TakenSerial {
 public:
  using All = std::unordered_multiset<ZYNSerial>;  // of a project, which may end before

  TakenSerial() = default;
  TakenSerial(const TakenSerial&) {}  // a copy has joined none
  TakenSerial& operator=(const TakenSerial&) { return *this; }
  ~TakenSerial() { release(); }

  const ZYNSerial& get() const { return serial_; }
  bool isIn(const std::shared_ptr<All>& all, const ZYNSerial& serial) const { return all_ == all && serial_ == serial; }
  void take(const std::shared_ptr<All>& all, const ZYNSerial& serial) {
    release();
    all_ = all;
    serial_ = serial;
    all_->insert(serial);
  }

 private:
  void release() {
    if (all_) all_->erase(all_->find(serial_));
  }

  std::shared_ptr<All> all_;
  ZYNSerial serial_;
};
