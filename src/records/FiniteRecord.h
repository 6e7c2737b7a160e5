// Numbers that nothing can work with destroy what takes them, so that records with such are refused.
#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

#include "records/RecordFields.h"

// Whether all numbers of the record are finite in single precision, which objects, attributes and the grid keep.
inline bool isFinite(const RecordLayout& layout, const void* record) {
  return std::ranges::all_of(layout.fields, [&](const RecordLayout::Field& field) {
    const RecordLayout::Value value = layout.get(field, record);
    const auto* const exact = std::get_if<double>(&value);
    const auto* const number = std::get_if<float>(&value);
    return exact ? std::abs(*exact) <= std::numeric_limits<float>::max() : !number || std::isfinite(*number);
  });
}

// Also of a point of a curve, a row of a table or an array.
template <class Record>
bool hasFiniteNumbers(const Record& record) {
  return isFinite(RecordLayout::of<Record>(), &record);
}
