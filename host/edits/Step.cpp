/*
 * Compares the accounts of things before and after an edit, and keeps what differs by serial, so
 * that it can be given back later.
 */
#include "Step.h"

std::unique_ptr<Step> Step::takeBack(const FindEntity& find) const {
  auto back = std::make_unique<Step>();
  back->record = record;
  for (const auto& [serial, change] : changes) {
    // `giveBack` answers the opposite change, so the new step undoes this one.
    if (PRJEntity* const thing = find(serial)) back->changes.emplace_back(serial, change.giveBack(*thing, find));
  }
  return back;
}

void EditedThings::start(std::vector<PRJEntity*> things) {
  things_ = std::move(things);
  // Grows but does not shrink; accounts beyond the size of `things_` are left over and not read.
  if (before_.size() < things_.size()) before_.resize(things_.size());
  for (std::size_t i = 0; i < things_.size(); ++i) before_[i].take(*things_[i]);
}

std::unique_ptr<Step> EditedThings::end() {
  std::unique_ptr<Step> step;
  for (std::size_t i = 0; i < things_.size(); ++i) {
    now_.take(*things_[i]);
    AccountChange change(before_[i], now_);
    if (change.isEmpty()) continue;
    if (!step) step = std::make_unique<Step>();
    step->changes.emplace_back(things_[i]->getSerial(), std::move(change));
  }
  return step;
}
