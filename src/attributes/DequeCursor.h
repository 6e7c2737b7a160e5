// For programs: walks a queue of pointers until it is through or meets a null one: while (T* next = cursor.next()) ...
// The queue may not change meanwhile.
#pragma once

#include <cstddef>
#include <deque>

template <class T>
class DequeCursor {
 public:
  explicit DequeCursor(const std::deque<T*>& deque) : deque_(deque) {}

  T* next() { return position_ < deque_.size() ? deque_[position_++] : nullptr; }

 private:
  const std::deque<T*>& deque_;
  std::size_t position_ = 0;
};
