// What marks a part of space in place of a body: a mean flow can be wanted for it, and the grid takes no lines from it.
#pragma once

#include <cstdint>
#include <ostream>

#include "base/ZYNBox.h"
#include "records/ObjectRecord.h"
#include "records/RecordExchange.h"

class GridCollector;
class TimeCollector;

template <class Base>
class Region : public Base {
 public:
  using Base::Base;
  Region() = default;
  Region(const ObjectRecord& record, uint32_t meanFlow) : Base(record), meanFlow_(meanFlow) {}

  void setMeanFlow(uint32_t meanFlow) { meanFlow_ = meanFlow; }

  std::ostream& print(std::ostream& stream) const override {
    return Base::print(stream) << "fMeanFlow - " << static_cast<int32_t>(meanFlow_) << '\n';
  }
  void addToGridCollector(GridCollector*, TimeCollector*) override {}
  void exchangeRecords(RecordExchange& x) override { x("meanFlow", meanFlow_); }

 protected:
  void fitTo(const ZYNDoubleBox& globalBox) {
    this->setGlobalSize(globalBox.size(), 1);
    this->setGlobalPosition(globalBox.lowerCorner());
  }

 private:
  uint32_t meanFlow_ = 0;  // 1: a region that the user made
};
