// The common part of the data sets of sized parts, such as dies, enclosures and boards: on a tab of its own, the size
// that the part is built with, beside the size of the place that it takes. Data sets of parts derive from it and add
// their settings, with ids from 152 upward, before and after the size:
//
//   void EnclosureDataSet::fillPropertySheet(PropertySheet& sheet) {
//     layOutSized(sheet, sizeDefinition, ownSize, modelingLevel, wallThickness);
//   }
#pragma once

#include <concepts>
#include <initializer_list>
#include <memory>
#include <string_view>

#include "data/FindProperties.h"
#include "datasets/LocationDataSet.h"

namespace zyndata {

class GenObjSizeDataSet : public LocationDataSet {
 public:
  GenObjSizeDataSet(AttributeResolver* resolver, std::string_view tab);  // the tab is a literal

  LengthUnit sizeLengthUnit{*this, 151, "sizeLengthUnit"};
  DoubleTriplet ownSize{*this, 147, {"sizeX0", "sizeY0", "sizeZ0"}, sizeLengthUnit, ofWhole(above(0)), atMost(1e15)};

  std::unique_ptr<DataSet> clone() const override = 0;
  void fillPropertySheet(PropertySheet& sheet) override { layOutSized(sheet, ownSize); }

  static void appendFindProperties(FindProperties& list);  // of the size alone

 protected:
  // The whole sheet: place, construction settings as named here, further groups, attachments and notes.
  template <std::derived_from<Property>... P>
  void layOutSized(PropertySheet& sheet, P&... settings) {
    layOutConstruction(sheet, {&settings...});
  }
  // For groups that follow the construction settings.
  virtual void addSubGroups(PropertySheet&) {}

  LogicalGroup constructionData;

 private:
  void layOutConstruction(PropertySheet&, std::initializer_list<Property*> settings);
};

}  // namespace zyndata
