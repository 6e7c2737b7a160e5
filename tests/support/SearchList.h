// The search list of a data set.
#pragma once

#include <gtest/gtest.h>

#include "data/FindProperties.h"

// How many entries it has. Each has to stand for a setting of the data set, of the same kind.
template <class Set>
std::size_t countSearchable() {
  zyndata::FindProperties list;
  if constexpr (requires { Set::appendFindProperties(list, nullptr); }) {
    Set::appendFindProperties(list, nullptr);
  } else {
    Set::appendFindProperties(list);
  }
  const Set set(nullptr);
  for (const auto& entry : list) {
    const zyndata::Property* const own = set.getProperty(entry->propertyId);
    EXPECT_TRUE(own && own->valueType == entry->valueType) << entry->key.name;
  }
  return list.size();
}
