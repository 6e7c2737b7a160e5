// A line between two settings of a sheet's group, with or without a title. It stands in groups alone.
#pragma once

#include "data/Property.h"

namespace zyndata {

class SplitterProperty : public Property {
 public:
  SplitterProperty() : Property(0, "UNUSED_STRING", ValueType::splitter) {}
  explicit SplitterProperty(std::string_view title) : Property(0, title, ValueType::splitter), named_(true) {}

  bool isNamed() const { return named_; }
  bool merge(const Property&) override { return true; }

 private:
  bool named_ = false;
};

}  // namespace zyndata
