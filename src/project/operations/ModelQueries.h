// Questions about the model as a whole, and what tidies it.
#pragma once

#include "model/GeometrySearch.h"
#include "project/operations/ProjectOperations.h"

class PRJMaterialP;

class ModelQueries : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;

  // Appends the objects of a type. Initial sub-domains are sought in the System assembly, all others in the model.
  void collectObjectsOfType(FoundObjects& found, uint32_t type) const;
  // Those that the filter accepts, in place of what was in the list: of the whole model, or below a container. How many
  // there are.
  std::size_t collectObjects(FoundObjects& found, const NameFilter& filter) const;
  std::size_t collectObjects(FoundObjects& found, const NameFilter& filter, const zynserial& parent) const;

  int32_t getHighestWirePointNumber() const;                      // 0: there is none
  PRJMaterialP* findMaterialByName(std::string_view name) const;  // null: none has exactly this name
  // Whether the host has newer data for anything. It may rename what it is asked about.
  bool usesExternalSourceData() const;
  // What the solver's step for the cells of networks has left behind, and links of networks that have lost their ends.
  void removeNonCombinedCellRegions();
};
