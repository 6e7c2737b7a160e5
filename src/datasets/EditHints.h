#pragma once

#include <string_view>

#include "data/Property.h"

namespace zyndata {

// A data set with settings that change less than users may expect. Who edits one of them is told so.
class EditHints {
 public:
  // What follows the name of the setting; empty for all others.
  virtual std::string_view hintFor(const Property& setting) const = 0;

 protected:
  ~EditHints() = default;
};

}  // namespace zyndata
