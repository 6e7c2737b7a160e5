/*
 * Dates changes by one counter for the whole process, so that a build can tell later whether
 * anything it read has changed. A Reading makes its Inputs the reader of the thread, and read()
 * then passes what is read to Inputs::note. Later haveChanged compares the numbers of what was
 * noted.
 */
#include "model/ChangeNumber.h"

#include <algorithm>

constinit std::atomic<uint64_t> ChangeNumber::last_ = 0;
constinit thread_local Inputs* ChangeNumber::reader_ = nullptr;

void ChangeNumber::renumber() { known_->number = ++last_; }

void ChangeNumber::note() const {
  if (!known_) known_ = std::make_shared<Known>();
  reader_->note(known_);
}

void Inputs::note(const std::shared_ptr<ChangeNumber::Known>& known) {
  // The stamp spares a search of read_ for what this reading has noted already.
  if (known->notedIn == reading_) return;
  known->notedIn = reading_;
  read_.push_back(known);
}

// Asked from several threads at once while a grid is made, when nothing changes.
bool Inputs::haveChanged() const {
  if (reading_ == 0) return true;
  const std::atomic_ref highest(highest_);
  const uint64_t before = highest.load(std::memory_order_relaxed), last = ChangeNumber::last_;
  if (before == last) return false;
  if (std::ranges::any_of(read_, [before](const auto& known) { return known->number > before; })) return true;
  highest.store(last, std::memory_order_relaxed);
  return false;
}

void Inputs::readAgain() const {
  if (!ChangeNumber::reader_) return;
  for (const auto& known : read_) ChangeNumber::reader_->note(known);
}

Reading::Reading(Inputs* inputs) : inputs_(inputs), around_(ChangeNumber::reader_) {
  static std::atomic<uint64_t> readings = 0;
  ChangeNumber::reader_ = inputs;
  if (!inputs) return;
  inputs->read_.clear();
  inputs->reading_ = ++readings;
}

Reading::~Reading() {
  ChangeNumber::reader_ = around_;
  if (!inputs_) return;
  inputs_->highest_ = ChangeNumber::last_;
  // The outer reader is back in place by now, so it takes over what this one read.
  inputs_->readAgain();
}
