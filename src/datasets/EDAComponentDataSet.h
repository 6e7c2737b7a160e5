// The settings of a component of a board design: how its designer knows it, how it stands on its board, and the compact
// model that stands for it. It names the junctions of its own table of powers.
#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <vector>

#include "datasets/BoardDesignEnums.h"
#include "datasets/EditHints.h"
#include "datasets/GenObjSizeDataSet.h"
#include "datasets/JunctionPowerTable.h"

namespace zyndata {

class EDAComponentDataSet : public Cloned<EDAComponentDataSet, GenObjSizeDataSet>,
                            public StringNodeProviderInterface,
                            public EditHints {
 public:
  explicit EDAComponentDataSet(AttributeResolver* resolver);
  ~EDAComponentDataSet() override;

  PowerUnit powerUnit{*this, 154};
  TemperatureUnit temperatureUnit{*this, 155};
  ResistanceUnit resistanceUnit{*this, 169};
  Number tcMax{*this, 152, "tcMax", temperatureUnit};  // of the case, and of the junction
  Number tjMax{*this, 153, "tjMax", temperatureUnit};
  StringProperty packageName{*this, 156, "packageName"};
  StringProperty partNumber{*this, 157, "partNumber"};
  StringProperty referenceDesignator{*this, 158, "referenceDesignator"};
  Switch solveFixedT{*this, 159, "solveFixedT"};
  EDAComponentTypeEnum edaComponentType{*this, 160};
  EDARotationEnum zRotation{*this, 161};
  EDASideEnum boardSide{*this, 162};
  AttachmentProperty componentMaterial{*this, 163, "componentMaterial", AttributeType::material};
  JunctionPowerTable junctionPowerTable{*this, 164, powerUnit};
  Number radius{*this, 165, "radius", sizeLengthUnit};  // these two of a cylindrical body
  Number lengthZo{*this, 166, "lengthZo", sizeLengthUnit, ofWhole()};
  Number junctionToCaseResistance{*this, 167, "junctionToCaseResistance", resistanceUnit, above(0)};
  Number junctionToBoardResistance{*this, 168, "junctionToBoardResistance", resistanceUnit, above(0)};

  unsigned bodyType = 0;       // the TypeCode of the component's body, set before the visibility is updated
  bool isBodyGeneral = false;  // a network with a table of resistances, in which these two do not count

  // By junction: what hung where the power now stands in an attribute of the component's own.
  UndoValue<std::map<std::uint64_t, PropertyId>> replacedAttributes{*this, 170, "replacedAttributes"};

  // There are as many rows as junctions.
  void initJunctionPowerTable(std::span<const IndexedValue> powers);
  // As undo data of one row that was changed or added.
  void setStoredJunctionPowerTable(std::span<const IndexedValue> powers, std::size_t row, bool added);
  void getNodeNames(std::vector<NodeNameEntry>& nodes, std::uint64_t otherNode, unsigned tableId) const override;

  std::string_view hintFor(const Property& setting) const override;
  void updateVisibility() override;
  void fillPropertySheet(PropertySheet& sheet) override;

  static void appendFindProperties(FindProperties& list, AttributeResolver* resolver);
};

}  // namespace zyndata
