/*
 * Builds a species filter and decides what the sheet shows of it. The percentages of all species
 * exist and join the group from the start; visibility alone narrows them to the chosen one, while
 * the filter is offered and switched on.
 */
#include "datasets/SpeciesFilter.h"

#include "data/DataSet.h"

namespace zyndata {

SpeciesFilter::SpeciesFilter(DataSet& owner, unsigned firstId, std::string_view switchKey,
                             std::string_view percentageKey)
    : active(owner, firstId, switchKey), concentrationName(owner, firstId + 1, "concentrationName") {
  unsigned id = firstId + 2;
  for (const std::string_view name : speciesNames) {
    // With firstId 100, C1 gets id 102 and C15 id 116. The key is shared, so the number after the
    // C tells them apart.
    percentages.emplace_back(owner, id++, percentageKey, atLeast(0), atMost(100)).key.qualifier = name.substr(1);
  }
}

bool SpeciesFilter::updateVisibility(const AttributeResolver* resolver) {
  const bool offered = isOffered && productFacts(resolver).offersConcentrations;
  const bool filters = offered && active.value;
  active.setVisible(offered);
  concentrationName.setVisible(filters);
  for (unsigned species = 0; species < percentages.size(); ++species) {
    percentages[species].setVisible(filters && species == concentrationName.getCurrentCode());
  }
  return filters;
}

void SpeciesFilter::appendTo(LogicalGroup& group) {
  append(group, active, concentrationName);
  for (Number& percentage : percentages) append(group, percentage);
}

}  // namespace zyndata
