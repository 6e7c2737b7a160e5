// Compares what an edit has asked for with what the object holds afterwards. Notes tell the user where the two differ,
// and which new values have no effect until another setting is changed.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "data/DataSet.h"

// Limited: the object cannot have this size and keeps its old one; this is not an error.
enum class EditResult { refused, limited, taken };

// Reviews the edit of an object or of a page of settings. It is made before the edit is applied, since that may change
// the data set `asked`.
class EditReview {
 public:
  using Sheets = std::vector<std::unique_ptr<zyndata::DataSet>>;
  struct Results {
    EditResult worst, best;  // of all settings that were to change
  };

  explicit EditReview(const zyndata::DataSet& asked);

  bool asksForHidden() const;  // whether any change is one of a hidden setting
  // Notes every difference between what was asked for and `now`, the values after the edit. To find out why a value has
  // no effect, it tries other choices in `now`. `previous` has the values that the edit has replaced. For an edit of
  // hidden settings, `inTurn` has every sheet that the object can show (ShownInTurn.h), from before and after the edit.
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
  // True: the object holds all that was asked for, and its user sees it. False: it does not, or only an `EditReview`
  // can tell. `load` fills the data set from the object's fields.
  bool holds(const zyndata::DataSet& asked, const std::function<void(zyndata::DataSet&)>& load) const;

 private:
  void switchOn(zyndata::Property& setting, bool on) const;

  std::unique_ptr<zyndata::DataSet> set_;
  std::vector<zyndata::Property*> settings_;
  std::vector<zyndata::Group*> groups_;  // among them
};
