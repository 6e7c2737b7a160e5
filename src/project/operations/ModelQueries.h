// What programs ask about the model as a whole, and what tidies it.
#pragma once

#include "model/GeometrySearch.h"
#include "project/operations/ProjectOperations.h"

class PRJMaterialP;

class ModelQueries : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;

  // Appends the objects of a type. Initial sub-domains are sought in the System assembly, all others in the model.
  void collectObjectsOfType(FoundObjects& found, uint32_t type) const;
  // Fills the list anew with the objects that the filter accepts, of the whole model or below a container, and answers
  // how many there are.
  std::size_t collectObjects(FoundObjects& found, const NameFilter& filter) const;
  std::size_t collectObjects(FoundObjects& found, const NameFilter& filter, const zynserial& parent) const;

  int32_t getHighestWirePointNumber() const;                      // 0: there is none
  PRJMaterialP* findMaterialByName(std::string_view name) const;  // null: none has exactly this name
  // Whether the host has newer data for anything. It may rename what it is asked about.
  bool usesExternalSourceData() const;
  // Removes the regions that the solver's step for the cells of networks has left behind, and links of networks of
  // which both ends are gone.
  void removeNonCombinedCellRegions();
};
