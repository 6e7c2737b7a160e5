// Somebody who is watched by others. He doesn't own them, and those who go detach themselves before.
#pragma once

#include <algorithm>
#include <vector>

class Subject;

class Observer {
 public:
  virtual void update(Subject& subject) = 0;

 protected:
  ~Observer() = default;
};

class Subject {
 public:
  void attach(Observer& observer) {  // once, however often it is asked for
    if (!isAttached(observer)) observers_.push_back(&observer);
  }
  void detach(Observer& observer) { std::erase(observers_, &observer); }
  bool isAttached(const Observer& observer) const { return std::ranges::count(observers_, &observer) != 0; }

  // Tells those who are attached now, in their order. Who leaves meanwhile hears nothing.
  void notify() {
    for (Observer* const observer : std::vector(observers_)) {
      if (isAttached(*observer)) observer->update(*this);
    }
  }

 protected:
  Subject() = default;
  ~Subject() = default;

 private:
  std::vector<Observer*> observers_;
};
