// A pointer to a model object that counts as one use of it. Copied and moved like a pointer; the object belongs to
// somebody else, who keeps it until nobody uses it any more.
#pragma once

#include <utility>

template <class T>
class UseRef {
 public:
  UseRef() = default;
  UseRef(T* target) : target_(target) {
    if (target_) target_->incrementUseCount();
  }
  UseRef(const UseRef& other) : UseRef(other.target_) {}
  UseRef(UseRef&& other) noexcept : target_(std::exchange(other.target_, nullptr)) {}
  UseRef& operator=(UseRef other) noexcept {
    std::swap(target_, other.target_);
    return *this;
  }
  ~UseRef() {
    if (target_) target_->decrementUseCount();
  }

  T* get() const { return target_; }
  T& operator*() const { return *target_; }
  T* operator->() const { return target_; }
  explicit operator bool() const { return target_ != nullptr; }
  friend bool operator==(const UseRef&, const UseRef&) = default;

 private:
  T* target_ = nullptr;
};
