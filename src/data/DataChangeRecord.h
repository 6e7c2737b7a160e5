// What an edit changed, so that the host can refresh exactly that: its tree, graphics, grid or solution state. Objects
// and attributes mark it while they apply a data set; the host reads it afterwards. One record serves one edit.
#pragma once

#include <bitset>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <set>

namespace zyndata {

// In the order of the host's flags. Numbered ones have a meaning for the host alone.
enum class Change : uint8_t {
  geometry,  // placement, size, collapse, activation, own grid
  name,
  flag2,
  flag3,
  flag4,
  flag5,
  visualization,
  transparency,
  power,
  coefficients,
  gridSmoothing,
  attribute,
  nodeName,  // of a monitor point or a network part
  gridConstraint,
  flag14,
  flag15,
  flag16,
  flag17,
  parameter,  // a value of the class's own, or a length unit
  cylinder,
  display,
  initialValues,
  holes,
  activation,    // of an assembly, a monitor point or a network part
  availability,  // whether the object belongs to the product, or is ignored
  flag25,
  lightweight
};

class DataChangeRecord {
 public:
  using Flag = Change;

  void mark(std::same_as<Change> auto... changes) { (flags_.set(static_cast<std::size_t>(changes)), ...); }
  bool has(Change change) const { return flags_.test(static_cast<std::size_t>(change)); }

  // The type of an attribute that was attached or detached; a material also marks flag2 and flag3.
  void addChangedAttribute(int32_t type);
  // The number of a kind of groups that the object joined or left.
  void addChangedGroup(int32_t group) { groups_.insert(group); }
  void clearSets() { attributes_.clear(), groups_.clear(); }

  const std::set<int32_t>& getChangedAttributes() const { return attributes_; }
  const std::set<int32_t>& getChangedGroups() const { return groups_; }
  bool isAttributeChanged(int32_t type) const { return attributes_.contains(type); }
  bool isGroupChanged(int32_t group) const { return groups_.contains(group); }
  bool isMaterialOrSurfaceChanged() const;

  // What the host asks in one question.
  bool hasFlag0Or13() const { return has(Change::geometry) || has(Change::gridConstraint); }
  bool hasFlag18Or0Or1() const { return has(Change::parameter) || has(Change::geometry) || has(Change::name); }
  bool hasFlag0Or13Or8Or9OrChanges() const {
    return hasFlag0Or13() || has(Change::power) || has(Change::coefficients) || !attributes_.empty() ||
           !groups_.empty();
  }

 private:
  std::bitset<27> flags_;
  std::set<int32_t> attributes_, groups_;
};

}  // namespace zyndata
