// Joins owners that may use each other's things, such as the libraries of two projects of which one has handed its
// attributes to the other. An owner that ends asks here which other one is left to keep what is still in use.
//
//   Successors<AttributeLibrary> successors_{*this};   // a member; joins those of the other library
#pragma once

#include <utility>

template <class Owner>
class Successors {
 public:
  explicit Successors(Owner& owner) : owner_(owner) {}
  Successors(const Successors&) = delete;
  Successors& operator=(const Successors&) = delete;
  ~Successors() {
    Successors* before = this;
    while (before->next_ != this) before = before->next_;
    before->next_ = next_;
  }

  void join(Successors& other) {
    for (const Successors* known = next_; known != &other; known = known->next_) {
      if (known == this) return std::swap(next_, other.next_);  // makes one ring of two
    }
  }
  Owner* next() const { return next_ == this ? nullptr : &next_->owner_; }  // null: nobody else is left

 private:
  Owner& owner_;
  Successors* next_ = this;  // in a ring of all that are left
};
