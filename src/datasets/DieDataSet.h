// The settings of a die: its size, its material and its power, which is spread evenly or comes from sources on its
// base.
#pragma once

#include <functional>
#include <vector>

#include "data/AttachmentProperty.h"
#include "data/AttributeType.h"
#include "data/SplitterProperty.h"
#include "datasets/DieDiscreteSourceProperty.h"
#include "datasets/DieSourceProperty.h"
#include "datasets/DieTotalCoverageSourceProperty.h"
#include "datasets/GenObjSizeDataSet.h"
#include "datasets/PartEnums.h"
#include "datasets/PowerScalableDataSet.h"

namespace zyndata {

class DieDataSet : public Cloned<DieDataSet, GenObjSizeDataSet>, public PowerScalableDataSet {
 public:
  explicit DieDataSet(AttributeResolver* resolver);
  ~DieDataSet() override;

  PowerUnit powerUnit{*this, 152};
  AttachmentProperty dieMaterial{*this, 153, "dieMaterial", AttributeType::material};
  DiePowerDissipationTypeEnum powerDissipationType{*this, 154, "powerDissipationType"};
  Number powerUniform{*this, 155, "powerUniform", powerUnit, atLeast(0)};
  Number powerNonUniform{*this, 156, "powerNonUniform", powerUnit, atLeast(0)};  // the sum of the sources
  SplitterProperty nonUniformSource{"nonUniformSource"};
  DieNonUniformDissipationSourceTypeEnum sourceType{*this, 158, "sourceType"};
  Count numberInX0Direction{*this, 161, "numberInX0Direction", above(0)};  // the divisions of the power grid
  Count numberInY0Direction{*this, 162, "numberInY0Direction", above(0)};
  DieDiscreteSourceProperty discreteSources{*this, 159, "sourceDefinitionDiscreteTable", powerUnit, sizeLengthUnit};
  DieTotalCoverageSourceProperty powerGrid{
      *this, 160, "sourceDefinitionTotalTable", powerUnit, numberInX0Direction, numberInY0Direction};
  DieSourceProperty sourceDefinitionDiscrete{*this, 262, "sourceDefinitionDiscrete", discreteSources};
  DieSourceProperty sourceDefinitionTotal{*this, 263, "sourceDefinitionTotal", powerGrid};

  // How the data set reaches its die. Both find it by its serial, for a user may have deleted it: then the one loads
  // nothing and the other marks nothing.
  using Refill = std::function<void(DieDataSet&)>;
  // Marks each source that does not fit the die, by its x start, x end, y start and y end; true when all fit.
  using SourceCheck = std::function<bool(const std::vector<std::array<double, 4>>& sources, std::vector<unsigned>&)>;
  void setOwner(Refill refill, SourceCheck check);

  void update() override;
  // Whether the rows of an imported file are sources of the chosen type. Says which one is not.
  bool validate() override;
  std::size_t getInvalidSourceRow() const { return invalidSourceRow_; }  // of the last file, from 1; 0: none
  bool collectProblemIds(std::vector<unsigned>& codeOfEachRow) override;

  void updateVisibility() override;
  bool merge(const DataSet& other) override;
  void scalePower(double factor) override;  // the uniform one or the sources, whichever is in force
  void fillPropertySheet(PropertySheet& sheet) override;

 private:
  bool isRowOfSources(const std::vector<std::string>& row) const;
  bool isRowOfPowers(const std::vector<std::string>& row) const;

  Refill refill_;
  SourceCheck check_;
  std::size_t invalidSourceRow_ = 0;
};

}  // namespace zyndata
