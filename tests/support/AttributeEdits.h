// Edits an attribute through its data set, as the host does.
#pragma once

#include <functional>
#include <memory>

#include "attributes/PRJProperty.h"
#include "data/DataChangeRecord.h"
#include "data/DataSet.h"

// Gives the data set to the attribute and answers the one that undoes it.
inline std::unique_ptr<zyndata::DataSet> applyTo(PRJProperty& attribute, zyndata::DataSet& next,
                                                 zyndata::DataChangeRecord* changes = nullptr) {
  zyndata::DataChangeRecord record;
  std::unique_ptr<zyndata::DataSet> previous = next.clone();
  attribute.applyDataSet(next, *previous, changes ? *changes : record);
  return previous;
}

template <class Set>
std::unique_ptr<zyndata::DataSet> edit(PRJProperty& attribute, const std::function<void(Set&)>& change,
                                       zyndata::AttributeResolver* resolver = nullptr,
                                       zyndata::DataChangeRecord* changes = nullptr) {
  std::unique_ptr<Set> set;
  if constexpr (requires { Set(resolver); }) {
    set = std::make_unique<Set>(resolver);
  } else {
    set = std::make_unique<Set>();
  }
  attribute.fillDataSet(*set);
  change(*set);
  return applyTo(attribute, *set, changes);
}
