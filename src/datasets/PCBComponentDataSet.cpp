/*
 * Keeps the settings of a board component consistent and lays them out. Each update of the
 * visibility also renews the limits of length, pitch and number along both axes, from the values
 * they have at that moment. The sheet takes the component's own group first and the general
 * location settings after it. For finding components, the material is listed apart from the plain
 * rows.
 */
#include "datasets/PCBComponentDataSet.h"

#include <limits>

#include "base/NearlyEqual.h"

namespace zyndata {
namespace {

// One direction of the pattern. The references lead to the data set's own fields, so limits set
// through them stay there after this short-lived bundle is gone. Each rule is the reason given for
// the limit on the field it is named after.
struct PatternAxis {
  Number &length, &pitch;
  Count& number;
  Reason lengthRule, pitchRule, numberRule;
};

// Ties the three fields of an axis so that neighbours do not overlap. With length 2, pitch 3 and
// number 4, the length may grow to 3, the pitch may shrink to 2, and the number has no upper
// limit. With length 2, pitch 0 and number 1, length and pitch are free of each other, but the
// number may not exceed 1 until the pitch reaches 2.
void limit(const PatternAxis& axis) {
  if (axis.number.value >= 2) {
    axis.length.limits.setMaximum(axis.pitch.value, LimitKind::inclusive, axis.lengthRule);
    axis.pitch.limits.setMinimum(axis.length.value, LimitKind::inclusive, axis.pitchRule);
  } else {
    // A single component has no neighbour, so the limits of an earlier pattern have to be replaced
    // here, or they would go on binding length and pitch.
    axis.length.limits.setMaximum(std::numeric_limits<float>::max(), LimitKind::strict, {"maximumNumericLimit", ""});
    axis.pitch.limits.setMinimum(0, LimitKind::inclusive);
  }
  // Compares with a tolerance, so that a pitch equal to the length but for rounding still permits
  // a pattern.
  if (atLeastNearly(axis.pitch.value, axis.length.value)) {
    // Removes the upper limit alone; the minimum of 1 from the field's declaration remains.
    axis.number.limits.upperKind = LimitKind::none;
  } else {
    axis.number.limits.setMaximum(1, LimitKind::inclusive, axis.numberRule);
  }
}

}  // namespace

PCBComponentDataSet::PCBComponentDataSet(AttributeResolver* resolver) : Cloned(resolver) {
  componentMaterial.attachmentRequired = true;
}

PCBComponentDataSet::~PCBComponentDataSet() = default;

void PCBComponentDataSet::updateVisibility() {
  const bool solid = modelingOption.isSolidComponent();
  // The material and the three resistances go opposite ways to no one: they show together for a
  // solid component and hide together otherwise.
  show(solid, componentMaterial, junctionBoardResistance, junctionCaseTopResistance, junctionSidesResistance);
  show(!modelingOption.isApplyOverBoard(), lumpComponents);
  // The braces fill PatternAxis in the order of its members: length, pitch, number, then their
  // rules in the same order.
  limit({lengthX0,
         pitchInX0,
         numberInX0,
         {"componentLengthXConstrainedByPatternPitchX", "first make pitchInX0 larger"},
         {"componentPatternPitchXConstrainedByLengthX", "first make lengthX0 smaller"},
         {"componentPatternNumberXConstrainedByPatternPitchX", "first make pitchInX0 at least lengthX0"}});
  limit({widthY0,
         pitchInY0,
         numberInY0,
         {"componentWidthYConstrainedByPatternPitchY", "first make pitchInY0 larger"},
         {"componentPatternPitchYConstrainedByWidthY", "first make widthY0 smaller"},
         {"componentPatternNumberYConstrainedByPatternPitchY", "first make pitchInY0 at least widthY0"}});
}

void PCBComponentDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, power, lengthX0, widthY0, heightZ0, sideOfBoard, splitter_, modelingOption,
         componentMaterial, junctionBoardResistance, junctionCaseTopResistance, junctionSidesResistance, pattern_,
         numberInX0, numberInY0, pitchInX0, pitchInY0, lumpComponents);
  LocationDataSet::fillPropertySheet(sheet);
}

// Lists the rows in the order of their ids, with the material, 157, between the two tables. It
// needs the resolver at run time and so cannot stand in a constexpr table.
void PCBComponentDataSet::appendFindProperties(FindProperties& list, AttributeResolver* resolver) {
  static constexpr FindRow before[] = {
      {"power", 150, findIn<PowerUnit>},
      {"lengthX0", 151, findIn<LengthUnit>},
      {"widthY0", 152, findIn<LengthUnit>},
      {"heightZ0", 153, findIn<LengthUnit>},
      {"sideOfBoard", 154, find<PCBCompSideOfBoardEnum>},
      {"modelingOption", 156, find<PCBCompModelingOptionEnum>},
  };
  static constexpr FindRow behind[] = {
      {"junctionBoardResistance", 158, findIn<ResistanceUnit>},
      {"junctionCaseTopResistance", 159, findIn<ResistanceUnit>},
      {"junctionSidesResistance", 160, findIn<ResistanceUnit>},
      {"verboseNumberInX0", 162, find<Count>},
      {"verboseNumberInY0", 163, find<Count>},
      {"verbosePitchInX0", 164, findIn<LengthUnit>},
      {"verbosePitchInY0", 165, findIn<LengthUnit>},
  };
  zyndata::appendFindProperties(list, before);
  list.push_back(std::make_unique<AttachmentProperty>(157, "componentMaterial", AttributeType::material, resolver));
  zyndata::appendFindProperties(list, behind);
}

}  // namespace zyndata
