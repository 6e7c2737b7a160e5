// What an edit changed, so that the host can refresh exactly that: its tree, graphics, grid or solution state. Objects
// and attributes mark it while they apply a data set; the host reads it afterwards. One record serves one edit.
//
// It also tells how far the edit reaches. That follows from what each single change marks, so its marks come together:
//
//   record.mark(Change::name);                      // only what users see
//   record.mark(Change::geometry, Change::holes);   // the grid
//   record.mark(Change::parameter);                 // the grid: it does not say that it stays
#pragma once

#include <bitset>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <optional>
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

enum class Reach : uint8_t { display, solution, grid };  // each with those before it

class DataChangeRecord {
 public:
  using Flag = Change;

  // All marks of one change.
  void mark(std::same_as<Change> auto... changes) { markRow({static_cast<uint64_t>(changes)...}, false, {}); }
  // The same for a row in the list of an object (data/Exchange.h). A unit changes only what is shown.
  void markRow(std::initializer_list<uint64_t> changes, bool isUnit, std::optional<uint32_t> attached);
  void markUnit() { markRow({static_cast<uint64_t>(Change::parameter)}, true, {}); }
  bool hasAny() const { return flags_.any() || !attributes_.empty() || !groups_.empty(); }
  bool has(Change change) const { return flags_.test(static_cast<std::size_t>(change)); }

  // How far the edit reaches, but for attributes that were attached or detached: `ProjectState` knows that by their
  // types, whatever else they mark.
  Reach getReach() const { return reach_; }
  bool isAttached(uint32_t type) const { return type < attached_.size() && attached_.test(type); }
  void markAttached(uint32_t type, std::same_as<Change> auto... changes) {
    markRow({static_cast<uint64_t>(changes)...}, false, type);
  }

  // The type of an attribute that was attached or detached, for the host to see; a material also marks flag2 and flag3.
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
  using Flags = std::bitset<27>;
  static Reach reachOf(const Flags& ofOneChange);

  Flags flags_;
  Reach reach_ = Reach::display;
  std::bitset<32> attached_;  // by type; 0 for groups
  std::set<int32_t> attributes_, groups_;
};

}  // namespace zyndata
