// What a command keeps of an edit: of each thing that it has changed, what differs from before. The manager that made
// it takes it back, and answers the step that does the edit again.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "Account.h"
#include "data/DataChangeRecord.h"
#include "data/DataSet.h"
#include "project/operations/Companions.h"

class Step final : public zyndata::DataSet {
 public:
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  void fillPropertySheet(zyndata::PropertySheet&) override {}

  // Finds things by their serials, and the attributes and groups that hang on them. What is gone is passed over.
  std::unique_ptr<Step> takeBack(const FindEntity& find) const;

  std::vector<std::pair<ZYNSerial, AccountChange>> changes;
  zyndata::DataChangeRecord record;  // of what the edit did
  Companions along;                  // attributes that came with an edit; they have a step of their own
};

// All things that an edit can change, with their accounts from before it. One object serves one edit after the other.
class EditedThings {
 public:
  void start(std::vector<PRJEntity*> things);
  std::unique_ptr<Step> end();  // null: all is as it was

 private:
  std::vector<PRJEntity*> things_;
  std::vector<Account> before_;  // at least as many
  Account now_;
};
