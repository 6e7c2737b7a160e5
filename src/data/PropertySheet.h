// What the host shows of a data set: groups of settings in order, each on a tab. The data set owns groups and settings;
// it fills the sheet anew each time it is asked, and the sheet holds as long as the data set lives.
#pragma once

#include <boost/container/small_vector.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "data/Property.h"

namespace zyndata {

// Settings that are shown, hidden and reset together. It only refers to them.
class Group : public Property {
 public:
  explicit Group(std::string_view name) : Property(5, name, ValueType::group) {}
  Group(const Group&) = delete;
  Group& operator=(const Group&) = delete;

  void clearMembers();

  void setVisible(bool shown) override;
  void resetState() override;  // the members'
  bool merge(const Property& other) override { return mergePresence(other); }
  void collectRelatedProperties(std::vector<Property*>&) const override;
  void dump() const override;

  boost::container::small_vector<Property*, 3> members;
};

// A group as the sheet shows it. The display kind is the host's: 1 for most groups, 0 for those of attributes.
class LogicalGroup : public Group {
 public:
  explicit LogicalGroup(std::string_view name, std::string_view tabName = {}, unsigned displayKind = 1)
      : Group(name), tabName_(tabName), displayKind_(displayKind) {}

  std::string_view getTabName() const { return tabName_; }
  void setTabName(std::string_view tabName) { tabName_ = tabName; }
  unsigned getDisplayKind() const { return displayKind_; }
  std::string getQualifiedName() const;
  // Appends the members in order, those of an inner group (a size, a position) in its place.
  void collectMembers(std::vector<Property*>&) const;

 private:
  std::string_view tabName_;
  unsigned displayKind_;
};

class PropertySheet {
 public:
  void addGroup(LogicalGroup& group) { groups_.push_back(&group); }
  void insertGroupAtFront(LogicalGroup& group) { groups_.insert(groups_.begin(), &group); }
  void removeFirstGroup() {
    if (!groups_.empty()) groups_.erase(groups_.begin());
  }
  void clear() { groups_.clear(); }
  void getGroups(std::vector<LogicalGroup*>& groups) const { groups = groups_; }

  void setMode(unsigned mode) { mode_ = mode; }
  unsigned getMode() const { return mode_; }
  bool hasMode() const { return mode_ != noMode; }

 private:
  static constexpr unsigned noMode = 0xFFFFFFFF;
  std::vector<LogicalGroup*> groups_;
  unsigned mode_ = noMode;
};

}  // namespace zyndata
