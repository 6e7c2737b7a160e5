// How geometry is repeated: copies at a pitch along one or two axes. The command that makes the pattern holds its own
// and assigns the host's to it; the copy then stands alone, with a unit of its own.
#pragma once

#include <vector>

#include "data/DataSet.h"
#include "data/NumericValue.h"
#include "data/Units.h"
#include "datasets/GravityEnums.h"

namespace zyndata {

class PatternDataSet : public Cloned<PatternDataSet, DataSet> {
 public:
  struct Pattern_Dir {  // its settings share their keys with the other direction's, and have its name as qualifier
    Pattern_Dir(const UnitProxy* lengthUnit, std::string_view name, unsigned axisDirection);
    Pattern_Dir(const Pattern_Dir&) = delete;
    Pattern_Dir& operator=(const Pattern_Dir& other);

    Number pitch;
    Count copies{0, "copies", nullptr, above(0)};  // the original is one of them
    GravityDirectionEnum direction{0, "direction"};
  };

  PatternDataSet() = default;
  // Values, states and limits; each setting keeps its own links.
  PatternDataSet& operator=(const PatternDataSet& other);

  LengthUnit lengthUnit{*this, 6};
  Pattern_Dir first{lengthUnit, "first", 0}, second{lengthUnit, "second", 2};

  // Appends the unit and the settings of each direction that has more than the original.
  void getUsedProperties(std::vector<Property*>& used);
  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  LogicalGroup group_{""};
};

}  // namespace zyndata
