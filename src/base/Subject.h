// Somebody who is watched by others. He doesn't own them, and those who go detach themselves before.
#pragma once

#include <functional>

#include "base/Observers.h"

class Subject;

class Observer {
 public:
  virtual void update(Subject& subject) = 0;

 protected:
  ~Observer() = default;
};

class Subject {
 public:
  void attach(Observer& observer) { observers_.add(observer); }  // once, however often it is asked for
  void detach(Observer& observer) { observers_.remove(observer); }
  bool isAttached(const Observer& observer) const { return observers_.contains(observer); }
  void notify() { observers_.tell(&Observer::update, std::ref(*this)); }  // those who are attached now, in their order

 protected:
  Subject() = default;
  ~Subject() = default;

 private:
  Observers<Observer> observers_;
};
