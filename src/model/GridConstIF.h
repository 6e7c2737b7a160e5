// A grid constraint as the grid generator sees it: how an object's extent along one axis is divided into cells, and how
// wide the inflation regions beside its two faces are. Lengths in metres.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "base/Axis.h"

struct GridConstraintAttributeRecord;
struct ZYNDoubleBox;

class GridConstIF {
 public:
  virtual ~GridConstIF() = default;

  // The attribute's own serial and name stay.
  virtual void setRecord(const GridConstraintAttributeRecord& record) = 0;
  virtual GridConstraintAttributeRecord getRecord() const = 0;
  virtual uint32_t getReservedWord() const = 0;

  virtual bool hasMinimumSize() const = 0;
  virtual float getMinimumSize() const = 0;  // 1e30 without one
  // Either a largest cell size or a least number of cells; the other answers nothing.
  virtual std::optional<float> getMaximumSize() const = 0;
  virtual std::optional<uint32_t> getMinimumNumber() const = 0;

  // The width of a side's inflation region, which may depend on the object's box; 0 without one.
  virtual float getInflation(Side side, int axis, const ZYNDoubleBox& box) const = 0;
  virtual bool hasInflation(Side side, int axis, const ZYNDoubleBox& box) const = 0;
  // Whether there is a smallest size or an inflation.
  virtual bool isConstraining(Side side, int axis, const ZYNDoubleBox& box) const = 0;
  // The cells of a side's inflation region as a constraint of their own.
  virtual std::unique_ptr<GridConstIF> makeInflationConstraint(Side side) const = 0;
};
