// What a command that inflates or deflates grids hands to the host: the grid constraints for the object and for each of
// its directions, and entries of the host's own. It lives for that one call and is never shown.
#pragma once

#include <map>
#include <memory>

#include "data/AttachmentPropertyGroup.h"
#include "data/DataSet.h"

namespace zyndata {

class InflateDataSet : public DataSet {
 public:
  struct Entry {
    virtual ~Entry() = default;
  };

  explicit InflateDataSet(AttributeResolver* resolver) : DataSet(resolver), constraint_(resolver) {}
  ~InflateDataSet() override;

  GridConstraintProperty& getGridConstraintProperty() { return constraint_.property; }

  // An entry that was stored under the key before is gone. Entries go in the order of their keys.
  void setEntry(int key, std::unique_ptr<Entry> entry) { entries_[key] = std::move(entry); }
  bool findEntry(int key, Entry*& entry) const;  // false, and null, for a key without one

  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  void fillPropertySheet(PropertySheet&) override {}

 private:
  // Holds the constraint, so that nothing that goes through all settings of this data set finds it.
  struct Constraint : DataSet {
    using DataSet::DataSet;
    std::unique_ptr<DataSet> clone() const override { return nullptr; }
    void fillPropertySheet(PropertySheet&) override {}
    GridConstraintProperty property{*this, 1};
  };

  Constraint constraint_;
  std::map<int, std::unique_ptr<Entry>> entries_;
};

}  // namespace zyndata
