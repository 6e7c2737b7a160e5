// The filter of a flow resistance or a recirculation device: for each species the share of it that stays behind. The
// sheet shows that of the species which is chosen.
#pragma once

#include <array>
#include <boost/container/static_vector.hpp>
#include <string_view>

#include "data/NumericValue.h"
#include "data/PropertySheet.h"
#include "datasets/ConcentrationProperty.h"

namespace zyndata {

inline constexpr std::array<std::string_view, ConcentrationProperty::count> speciesNames = {
    "C1", "C2", "C3", "C4", "C5", "C6", "C7", "C8", "C9", "C10", "C11", "C12", "C13", "C14", "C15"};

struct SpeciesFilter {
  // The switch stands under the first id, the choice of a species under the next, then the percentages.
  SpeciesFilter(DataSet& owner, unsigned firstId, std::string_view switchKey, std::string_view percentageKey);
  SpeciesFilter(const SpeciesFilter&) = delete;
  SpeciesFilter& operator=(const SpeciesFilter&) = delete;

  Switch active;
  ConcentrationProperty concentrationName;
  boost::container::static_vector<Number, ConcentrationProperty::count> percentages;  // by species
  bool isOffered = false;  // the attribute says so when the model has species to choose from

  bool updateVisibility(const AttributeResolver* resolver);  // answers whether it is in force
  void appendTo(LogicalGroup& group);
};

}  // namespace zyndata
