// What an object has made of an edit: what was asked for, against what it holds afterwards. Whoever asked is told of
// the difference, and of a value that counts only once another setting is changed.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "data/DataSet.h"

// Limited: what was asked for is none that the object can have, so it stays as it was, which is no refusal.
enum class EditResult { refused, limited, taken };

// Of an object or of a page of settings. It is made before the edit is applied, which may change what was asked for.
class EditReview {
 public:
  using Sheets = std::vector<std::unique_ptr<zyndata::DataSet>>;
  struct Results {
    EditResult worst, best;  // of all settings that were to change
  };

  explicit EditReview(const zyndata::DataSet& asked);

  bool asksForHidden() const;  // whether any change is one of a hidden setting
  // Notes every difference between what was asked for and `now`, in which choices are tried out. `previous` undoes the
  // edit. Of an edit of what is hidden, `inTurn` has all that the object has shown in turn before it, and shows now.
  Results tell(const zyndata::DataSet& previous, zyndata::DataSet& now, const Sheets& inTurn = {}) const;

 private:
  const zyndata::DataSet& asked_;
  std::vector<zyndata::Property*> changed_;
};

// The quick answer for most edits: a data set in which all but the changed settings are switched off, so that an object
// does not load them. It serves one object of the class after the other.
class ReadBack {
 public:
  explicit ReadBack(std::unique_ptr<zyndata::DataSet> set);
  // Whether the object holds what was asked for, in settings that its user sees. False also where the whole data set
  // has to tell. `load` walks the object's list of fields.
  bool holds(const zyndata::DataSet& asked, const std::function<void(zyndata::DataSet&)>& load) const;

 private:
  void switchOn(zyndata::Property& setting, bool on) const;

  std::unique_ptr<zyndata::DataSet> set_;
  std::vector<zyndata::Property*> settings_;
  std::vector<zyndata::Group*> groups_;  // among them
};
