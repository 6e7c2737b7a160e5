// How a smart part finds out that something it was built from has changed since: an attribute, the name of a group, the
// object around it. Nobody tells it. What others build on has the number of its last change, a build notes whose
// numbers it relies on, and whoever looks at the part later compares them. So an edit costs the same whether one part
// or 10,000 were built from it, and what was read may be gone by then.
//
//   {
//     const Reading reading(inputs);  // what this thread reads from here on counts
//     ...
//   }
//   if (inputs.haveChanged()) ...
//
// A build gets hold of others through attachments, its parent and what users put into it. These note what they hand
// out; a class that builds writes nothing of this.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <vector>

class Inputs;

class ChangeNumber {
 public:
  ChangeNumber() = default;
  ChangeNumber(const ChangeNumber&) {}  // nobody has read the copy
  ChangeNumber& operator=(const ChangeNumber&) { return increase(), *this; }

  void increase() {
    if (known_) renumber();
  }
  void read() const {
    if (reader_) note();
  }
  static bool isRead() { return reader_ != nullptr; }  // whether anybody notes what is handed out now

 private:
  friend Inputs;
  friend class Reading;

  struct Known {
    uint64_t number = 0;
    uint64_t notedIn = 0;  // the last reading that did
  };
  void renumber();
  void note() const;

  mutable std::shared_ptr<Known> known_;  // since it was first read, with all that rely on it

  static std::atomic<uint64_t> last_;  // of all projects
  static constinit thread_local Inputs* reader_ [[gnu::tls_model("initial-exec")]];
};

// All that was read while somebody was built. What the build itself has changed is no change.
class Inputs {
 public:
  Inputs() = default;
  Inputs(const Inputs&) {}  // a copy has read nothing yet
  Inputs& operator=(const Inputs&) { return *this; }

  bool haveChanged() const;  // also before anything was read
  // For whoever is reading now: what asks a part relies on all that this was built from.
  void readAgain() const;

 private:
  friend ChangeNumber;
  friend class Reading;

  void note(const std::shared_ptr<ChangeNumber::Known>& known);

  std::vector<std::shared_ptr<ChangeNumber::Known>> read_;
  uint64_t reading_ = 0;
  mutable uint64_t highest_ = 0;  // no number was above it when they were last compared
};

// Starts the inputs anew with what the thread reads as long as this lasts. Without inputs, nobody notes it.
class Reading {
 public:
  Reading() : Reading(nullptr) {}
  explicit Reading(Inputs& inputs) : Reading(&inputs) {}
  Reading(const Reading&) = delete;
  Reading& operator=(const Reading&) = delete;
  ~Reading();

 private:
  explicit Reading(Inputs* inputs);

  Inputs* const inputs_;
  Inputs* const around_;
};
