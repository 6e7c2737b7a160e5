// The settings that every attribute has, whatever its type: its name and its notes. Data sets of attributes derive from
// it and add their own settings to the group in which the name stands first:
//
//   class RadiationDataSet : public Cloned<RadiationDataSet, AttributeDataSet> {
//    public:
//     RadiationDataSet() : Cloned("Radiation") {}
//     RadiationTypeEnum type{*this, 2178};
//     void fillPropertySheet(PropertySheet& sheet) override {
//       AttributeDataSet::fillPropertySheet(sheet);
//       append(attributeData, type);
//     }
//   };
#pragma once

#include <string_view>
#include <vector>

#include "data/StringProperty.h"
#include "datasets/NoteDataSet.h"

namespace zyndata {

class AttributeDataSet : public DataSet {
 public:
  // The tab is a literal. The resolver is for settings that refer to other attributes.
  explicit AttributeDataSet(std::string_view tab, AttributeResolver* resolver = nullptr);

  StringProperty name{*this, 2177, "name"};

  NoteDataSet& getNoteDataSet() { return notes_; }

  void fillPropertySheet(PropertySheet& sheet) override;
  void getProperties(std::vector<Property*>& properties) const override;

 protected:
  LogicalGroup attributeData;

 private:
  NoteDataSet notes_;
};

}  // namespace zyndata
