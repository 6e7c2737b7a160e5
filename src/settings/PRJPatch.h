// A patch lays out the lines between two places by a rule: a number of cells or their largest size, spread evenly or by
// a power law. Grid patches lie along a direction of the model, time patches along the time of a transient solution.
#pragma once

#include <array>
#include <optional>
#include <string_view>

#include "model/PRJEntity.h"
#include "records/PatchRecord.h"
#include "settings/PatchRule.h"

class PRJPatch : public PRJEntity {
 public:
  float getStart() const { return values_.start; }
  float getEnd() const { return values_.end; }
  // One of the two: a patch asks for a number of cells, or for a largest size.
  std::optional<uint32_t> getNumCells() const;
  std::optional<float> getMaxSize() const;
  PatchRule getRule() const;  // a uniform patch has the power 1

  // The same lines, whatever names, units and direction.
  bool equals(const PRJPatch& other) const;

 protected:
  PRJPatch(const EntityRecord& identity, const PatchValues& values) : PRJEntity(identity), values_(values) {}

  // The labels of the first five values and what else stands before the power.
  struct Labels {
    std::string_view title;
    std::array<std::string_view, 5> values;
  };
  std::ostream& printValues(std::ostream& stream, const Labels& labels, std::optional<uint32_t> direction = {}) const;

  PatchValues values_;
};
