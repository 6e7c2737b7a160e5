/*
 * Derives from the record of a heat sink the attributes of a porous block that stands in for its
 * fins. The open shares of the cross-section, helped by the gaps, become friction coefficients for
 * each direction and losses at the faces, while the fin perimeter gives the wetted area for heat
 * exchange. The functions only read the record and share no state, so they can be called in any
 * order. The base length and width are divisors and must not be zero.
 */
#include "smartparts/CompactHeatSink.h"

#include <numbers>

namespace {

// The share of the cross-section that is open between the fins, to air along x and along y. A lane in the middle takes
// the place of one gap.
double openAcrossY(const HeatSinkRecord& sink) {
  // Ten plates with gaps of 2 on a width of 50 leave 2 * 11 / 50 = 0.44 open, and ten pins 2 * 9 /
  // 50 = 0.36. A lane of 5 in place of one gap adds 3 to the open width.
  const double gap = sink.getFinGapY(), more = sink.hasLaneAlongY() ? sink.centreGapY - gap : 0;
  return (gap * (sink.finCount + (sink.hasPins() ? -1. : 1.)) + more) / sink.baseWidth;
}
double openAcrossX(const HeatSinkRecord& sink) {
  const double gap = sink.getPinGapX(), more = sink.hasLaneAlongX() ? sink.centreGapX - gap : 0;
  return (gap * (sink.pinRowCount - 1.) + more) / sink.baseLength;
}

// The friction of laminar flow falls with the Reynolds number, that of turbulent flow with its power 0.3.
ResistanceDirectionData channels(double openShare, double gap) {
  // The hydraulic diameter of a slot between parallel plates is twice its gap. A gap of 0.004
  // gives 0.008, and so the coefficients 9500 and 25. The gap must not be zero, as both are
  // divided by it.
  const double hydraulicDiameter = 2 * gap;
  return {.freeAreaRatio = static_cast<float>(openShare),
          .lengthScale = static_cast<float>(hydraulicDiameter),
          .coeffA = static_cast<float>(76 / hydraulicDiameter),
          .coeffB = static_cast<float>(0.2 / hydraulicDiameter),
          .powerIndex = 0.3f};
}

ResistanceAttributeRecord startRecord(const char* name) {
  ResistanceAttributeRecord record;
  initResistanceRecord(record, name);
  record.angleVector = {1, 0, 0};
  record.transparent = 1;
  return record;
}

}  // namespace

SurfaceExchangeAttributeRecord heatExchangeOf(const HeatSinkRecord& sink) {
  const double length = sink.baseLength, width = sink.baseWidth, height = sink.fins.finHeight;
  const double thickness = sink.fins.meanFinThickness, gap = sink.getFinGapY();
  // Fins of plate kind run along the whole base, so their long side is the base length. Ten plates
  // 0.001 thick on a length of 0.1 have 10 * 2 * 0.101 = 2.02.
  const double perimeter = sink.hasRoundPins() ? std::numbers::pi * thickness
                                               : 2 * ((sink.hasPins() ? sink.fins.pinDepth : length) + thickness);
  double wettedArea = perimeter * static_cast<double>(sink.countFins());  // of a metre of height
  // The base is spread over the height to fit the area per metre: 0.1 by 0.1 under fins of 0.05
  // adds 0.2. Without a height it is left out, since it would be divided by zero.
  if (!nearlyZero(height)) wettedArea += length * width / height;

  SurfaceExchangeAttributeRecord record;
  initSurfaceExchangeRecord(record, "HeatSink");
  record.htcMode = 1;
  record.heatTransferMethod = 2;
  record.extentOfHeatTransferDelta = static_cast<float>(height);
  record.wettedAreaVolumeTransferRatio = static_cast<float>(wettedArea / (length * width));
  record.auxiliaryValue = static_cast<float>(sink.hasPins() ? gap + sink.getPinGapX() : 2 * gap);  // hydraulic diameter
  record.constantCoefficient = 0;
  return record;
}

ResistanceAttributeRecord finResistanceOf(const HeatSinkRecord& sink) {
  ResistanceAttributeRecord record = startRecord("Fin Resistance");
  record.resistanceModel = 1;
  record.lossCoefficientMode = 2;
  record.resistanceModelType = 1;
  auto& [x, y, z] = record.directions;
  x = channels(openAcrossY(sink), sink.getFinGapY());
  if (sink.hasPins()) {
    // The names are references into the record, so assigning to them fills it. Among pins air also
    // passes along y, and z shares that resistance; between plates z shares the one along x.
    y = z = channels(openAcrossX(sink), sink.getPinGapX());
  } else {
    y = {.freeAreaRatio = 0, .powerIndex = 1};  // closed
    z = x;
  }
  return record;
}

// A planar resistance has the coefficients that a volume has along z.
std::array<ResistanceAttributeRecord, 3> entryExitLossesOf(const HeatSinkRecord& sink) {
  // Half open gives closed = 0.75, and the coefficient below becomes 0.5 * (0.315 + 0.5625) =
  // 0.43875. The three losses share this coefficient and differ only in their free area.
  const double closed = 1 - openAcrossY(sink) * openAcrossY(sink);
  ResistanceAttributeRecord record = startRecord("EntryExit Loss");
  auto& [x, y, z] = record.directions;
  x = y = {.freeAreaRatio = 0, .coeffA = 1, .powerIndex = 1};
  z = {.freeAreaRatio = 1, .coeffA = static_cast<float>(0.5 * (0.42 * closed + closed * closed)), .powerIndex = 1};

  std::array<ResistanceAttributeRecord, 3> losses{record, record, record};
  const double width = sink.fins.meanFinThickness, pin = sink.getPinDepth() * width;
  const double covered =
      (sink.hasRoundPins() ? pin * std::numbers::pi / 4 : pin) * static_cast<double>(sink.countFins());
  // CompactFace::loss is the index here, so the order must match that table: 0 for the x faces, 1
  // for the top, 2 for the y faces. The top is open where no fin covers the base.
  losses[1].directions[2].freeAreaRatio = static_cast<float>(1 - covered / (sink.baseLength * sink.baseWidth));
  losses[2].directions[2].freeAreaRatio = static_cast<float>(openAcrossX(sink));
  return losses;
}
