/*
 * Keeps a perforated plate's sizes, pitches and holes consistent with one another, and shows the
 * settings that its resistance model needs. Plate takes a snapshot of the values and answers what
 * fits; the update methods turn the answers into limits and barred choices. Limits are set before
 * visibility, and no value is corrected here, only its limits.
 */
#include "datasets/PerforatedPlateDataSet.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace zyndata {

namespace {

// The area of a hole by the square of its size: square, round and hexagonal.
constexpr double squareArea = 1, roundArea = std::numbers::pi / 4, hexagonalArea = 2.598076211353316;

// The plate as its rules see it, in metres. A pitch of 0 was never given: a plate with a loss coefficient has none.
struct Plate {
  explicit Plate(const PerforatedPlateDataSet& set)
      : sizes{set.sizeXPerf.value, set.sizeYPerf.value},
        pitches{set.pitchX0.value, set.pitchY0.value},
        hole(set.sideLength.value) {}

  bool isSmallerThanItsPattern() const {
    return std::max(hole, pitches[0]) > sizes[0] || std::max(hole, pitches[1]) > sizes[1];
  }
  // One hole takes up area times its size squared and has to fit in the cell of the two pitches.
  // Hexagons of 3 mm at pitches of 5 by 5 mm take 23.4 of 25 square mm and fit; at 4 mm they take
  // 41.6 and do not. Without both pitches there is no cell to exceed.
  bool takesHole(double area) const {
    const double cell = pitches[0] * pitches[1];
    return !(cell > 0) || area * hole * hole / cell <= 1;
  }
  // The smallest of the plate's sizes, the given pitches and the size at which a hole fills its
  // cell. At pitches of 10 by 10 mm, a hexagon stops at the square root of 100 / 2.598, about 6.2
  // mm, while a round hole would reach 11.3 and is held to 10 by the pitch.
  double largestHole(double area) const {
    double largest = std::min(sizes[0], sizes[1]);
    for (double pitch : pitches) largest = pitch > 0 ? std::min(largest, pitch) : largest;
    const double cell = pitches[0] * pitches[1];
    return cell > 0 ? std::min(largest, std::sqrt(cell / area)) : largest;
  }
  // The same cell rule solved for one pitch, with the other held. A hexagon of 4 mm with 5 mm
  // across needs 41.6 / 5, about 8.3 mm; without a pitch across, the hole's own size is the bound.
  double smallestPitch(int axis, double area) const {
    const double across = pitches[1 - axis];
    return across > 0 ? std::max(hole, area * hole * hole / across) : hole;
  }

  double sizes[2], pitches[2], hole;
};

void setSmallest(Number& number, double smallest, const Reason& text = {}) {
  // A bound of 0 is strict, since a length of 0 makes no plate or pitch; a positive bound may
  // itself be reached.
  number.limits.setMinimum(smallest, smallest > 0 ? LimitKind::inclusive : LimitKind::strict, text);
}

}  // namespace

PerforatedPlateDataSet::PerforatedPlateDataSet(AttributeResolver* resolver) : Cloned(resolver) {
  freeAreaRatioCalculated.showOnly();
  createGroupAttachmentDataSet();
}

PerforatedPlateDataSet::~PerforatedPlateDataSet() = default;

void PerforatedPlateDataSet::updateVisibility() {
  updateLimitsAndOptions();
  // Whatever depends on a setting that is not valid keeps its present visibility.
  if (resistanceModel.valid) showResistance();
  if (straightenFlow.valid) show(straightenFlow.value, straightenedSide);
}

void PerforatedPlateDataSet::updateLimitsAndOptions() {
  const Plate plate(*this);
  const bool automatic = resistanceModel.isAutomatic(), tooSmall = plate.isSmallerThanItsPattern();
  if (resistanceModel.valid) {
    if (coverage.valid) {
      // The pattern bounds the plate's sizes just where the free area is calculated from the
      // holes; otherwise they need only be above 0.
      const bool byHoles = automatic && coverage.isCalculated();
      setSmallest(sizeXPerf, byHoles ? std::max(plate.pitches[0], plate.hole) : 0);
      setSmallest(sizeYPerf, byHoles ? std::max(plate.pitches[1], plate.hole) : 0);
      if (automatic) coverage.setCalculateDisabled(tooSmall);
    }
    // Automatic is barred only while another model is chosen, so this never rules out the model in
    // force.
    resistanceModel.setAutomaticDisabled(!automatic && tooSmall && coverage.isCalculated());
  }
  updateHoleAndPitchLimits();

  const bool takesHexagons = plate.takesHole(hexagonalArea);
  // A hexagon covers more than a square of the same size, so where squares do not fit, hexagons do
  // not either. Round holes of 6 mm at pitches of 5 by 7 mm show this: a square would need 36 of
  // 35 square mm.
  if (holeType.isRound() && !plate.takesHole(squareArea)) {
    holeType.setDisabledHoleTypes(2);
  } else {
    // Passes 1 if hexagons do not fit and 0 if nothing is barred. With hexagons already chosen it
    // is 0, so the present choice stays open.
    holeType.setDisabledHoleTypes((holeType.isRound() || holeType.isSquare()) && !takesHexagons);
  }
}

void PerforatedPlateDataSet::updateHoleAndPitchLimits() {
  const Plate plate(*this);
  const double area = holeType.isSquare() ? squareArea : holeType.isRound() ? roundArea : hexagonalArea;
  // Side length and diameter get the same range, in place of the fixed one they were declared
  // with.
  for (Number* const size : {&sideLength, &diameter}) {
    size->limits.setMinimum(0, LimitKind::strict);
    size->limits.setMaximum(plate.largestHole(area), LimitKind::inclusive);
  }
  const auto limitPitch = [&](Number& pitch, int axis, const Reason& reason) {
    const double smallest = plate.smallestPitch(axis, area);
    // The reason is given only when the smallest pitch exceeds the plate, so that no pitch can
    // satisfy both limits: the user has to change the holes or the plate first.
    const Reason text = smallest > plate.sizes[axis] ? reason : Reason();
    setSmallest(pitch, smallest, text);
    pitch.limits.setMaximum(plate.sizes[axis], LimitKind::inclusive, text);
  };
  constexpr std::string_view words = "first make the holes smaller or the plate larger";
  limitPitch(pitchX0, 0, {"pitchXPlateDimension", words});
  limitPitch(pitchY0, 1, {"pitchYPlateDimension", words});
}

void PerforatedPlateDataSet::showResistance() {
  const bool automatic = resistanceModel.isAutomatic();
  const bool calculated = automatic && coverage.valid && coverage.isCalculated();
  show(!automatic, lossCoefficientsBasedOn);
  show(automatic, coverage);
  show(resistanceModel.isStandard(), lossCoefficient);
  show(resistanceModel.isAdvanced(), lengthScale, aCoefficient, bCoefficient, index);
  if (automatic) {
    show(!calculated, definedFreeAreaRatio);
  } else if (lossCoefficientsBasedOn.valid) {
    show(lossCoefficientsBasedOn.getStoredModelValue() != 0, definedFreeAreaRatio);  // not the approach velocity
  }
  // Without a valid coverage it is unknown whether the holes count, so their settings are left as
  // they are.
  if (automatic && !coverage.valid) return;

  show(calculated, freeAreaRatioCalculated, pitchX0, pitchY0, holeType);
  // An invalid hole type cannot tell side length from diameter, but when nothing is calculated
  // both are hidden whatever the type.
  if (holeType.valid || !calculated) {
    show(calculated && !holeType.isRound(), sideLength);
    show(calculated && holeType.isRound(), diameter);
  }
  definedFreeAreaRatio.setForceChanged(false);
  freeAreaRatioCalculated.setForceChanged(true);
}

void PerforatedPlateDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, sizeXPerf, sizeYPerf, plateSpecification_, resistanceModel, lossCoefficientsBasedOn,
         coverage, definedFreeAreaRatio, freeAreaRatioCalculated, lossCoefficient, lengthScale, aCoefficient,
         bCoefficient, index, holeType, sideLength, diameter, pitchX0, pitchY0, splitter_, straightenFlow,
         straightenedSide);
  LocationDataSet::fillPropertySheet(sheet);
}

void PerforatedPlateDataSet::appendFindProperties(FindProperties& list) {
  // The first two names differ from those of the members; the ids 147 and 148 tie them to
  // sizeXPerf and sizeYPerf.
  static constexpr FindRow rows[] = {
      {"findSizeX0", 147, findIn<LengthUnit>},
      {"findSizeY0", 148, findIn<LengthUnit>},
      {"resistanceModel", 150, find<PerforatedPlateResistanceTypeEnum>},
      {"holeType", 151, find<PerforatedPlateHoleTypeEnum>},
      {"straightenFlow", 155, find<SourceSideEnum>},
      {"sideLength", 152, findIn<LengthUnit>},
      {"diameter", 153, findIn<LengthUnit>},
      {"coverage", 156, find<PerforatedPlateCoverageOptionEnum>},
      {"pitchX0", 157, findIn<LengthUnit>},
      {"pitchY0", 158, findIn<LengthUnit>},
      {"definedFreeAreaRatio", 159, find<Number>},
      {"lossCoefficientsBasedOn", 161, find<LossCoefficientTypeEnum>},
      {"lossCoefficient", 162, find<Number>},
      {"lengthScale", 163, findIn<LengthUnit>},
      {"aCoefficient", 164, find<Number>},
      {"bCoefficient", 165, find<Number>},
      {"index", 166, find<Number>},
  };
  zyndata::appendFindProperties(list, rows);
}

}  // namespace zyndata
