// Those who want to be told something. They may come and go while they are told.
#pragma once

#include <algorithm>
#include <cstddef>
#include <vector>

template <class Observer>
class Observers {
 public:
  void add(Observer& observer) {
    if (!contains(observer)) all_.push_back(&observer);
  }
  // Harmless for one that was never added.
  void remove(Observer& observer) {
    std::replace(all_.begin(), all_.end(), &observer, static_cast<Observer*>(nullptr));
    if (telling_ == 0) std::erase(all_, nullptr);
  }
  bool contains(const Observer& observer) const { return std::find(all_.begin(), all_.end(), &observer) != all_.end(); }
  template <class... Parameters, class... Arguments>
  void tell(void (Observer::*notice)(Parameters...), const Arguments&... arguments) {
    ++telling_;
    const std::size_t present = all_.size();
    for (std::size_t i = 0; i < present; ++i) {
      if (all_[i]) (all_[i]->*notice)(arguments...);
    }
    if (--telling_ == 0) std::erase(all_, nullptr);
  }

 private:
  std::vector<Observer*> all_;  // null: gone while they were told
  int telling_ = 0;
};
