// What an object has made of an edit: what was asked for, against what it holds afterwards. Whoever asked is told of
// the difference, and of a value that counts only once another setting is changed.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "data/DataSet.h"

// Limited: what was asked for is none that the object can have, so it stays as it was, which is no refusal.
enum class EditResult { refused, limited, taken };

// Data sets of the object's own class.
struct EditReview {
  const zyndata::DataSet& asked;     // with the values of before, and the changes
  const zyndata::DataSet& previous;  // what undoes the edit
  zyndata::DataSet& now;             // in which choices are tried out
  // For an edit of what is hidden: all that the object has shown in turn before it, and shows now.
  const std::vector<std::unique_ptr<zyndata::DataSet>>& inTurn;

  // Notes every difference. What was taken in part is taken.
  EditResult tell() const;
};

// Notes what a new value changes less than users may expect, where the data set that has the setting says so.
bool tellHint(const zyndata::Property& changed, const zyndata::DataSet& owner);
bool changesHidden(const zyndata::DataSet& asked);  // whether any change is one of a hidden setting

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
