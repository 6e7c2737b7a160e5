// A heat sink as it stands on a drawing: a base, and on it plate fins or pins. Air flows along its own x axis, the fins
// stand beside each other along y, and z leads up from the base. In detail each fin is a solid; the compact model is a
// porous block that behaves like them.
//
// Bonded fins are of a material of their own and glued into grooves of the base. Both materials hang on the part under
// the names of these pieces.
#pragma once

#include <vector>

#include "records/HeatSinkRecord.h"
#include "smartparts/HeatSinkLayout.h"
#include "smartparts/SmartPart.h"

class PRJMaterialP;
class PRJSurfaceP;
namespace zyndata {
class HeatSinkDataSet;
}  // namespace zyndata

class GOHeatSink : public SmartPart<GOHeatSink, HeatSinkRecord, TypeCode::heatSink, &ZYNVisitor::visitGOHeatSink> {
 public:
  enum Problem : uint32_t {
    impossibleSize = 0,
    noRoomForFins,
    noAdhesive,
    unplainAdhesive,
    thickFinTips = 14,
    wrongGrooves = 16,
    narrowGrooves,
    thickLowEndTip = 20,
    thickHighEndTip = 26,
    thickLowBracket = 30,
    thickHighBracket,
    touchingPins,
    fewPinsForGap,
    oddPinsForGap,
    fewPins,
    fewRowsForGap,
    oddRowsForGap,
    fewRows,
    longGap = 41,
    wideGap,
    noFinLength
  };
  static constexpr AttachRule attachRules[] = {{AttributeType::material, "material", Scope::inheritable},
                                               {AttributeType::thermal, "thermal"},
                                               {AttributeType::radiation, "radiation", Scope::face},
                                               {AttributeType::surfaceExchange, "surfaceexchange", Scope::face}};
  using SmartPart::SmartPart;
  GOHeatSink(const HeatSinkRecord& record, PRJMaterialP* adhesive, PRJMaterialP* finMaterial);
  GOHeatSink(const ObjectRecord& object, const HeatSinkRecord& record, PRJMaterialP* adhesive,
             PRJMaterialP* finMaterial);
  // Without a material the one that is there stays.
  void setFromRecord(const HeatSinkRecord& record, PRJMaterialP* adhesive = nullptr,
                     PRJMaterialP* finMaterial = nullptr);
  static void derive(HeatSinkRecord& record) { record.updateMeanThicknesses(); }

  PRJMaterialP* getAdhesiveMaterial() const;
  PRJMaterialP* getFinMaterial() const;
  int32_t getFinCount() const { return isValid() ? static_cast<int32_t>(record_.countFins()) : 0; }
  bool hasTemperatureDependentPinMaterial() const;  // of round pins

  bool hasVolume() const override { return true; }
  bool canDecompose() const override { return true; }
  Pieces decompose() override { return copyPrimitives(); }
  bool getTotalPower(double&, PowerMemo* = nullptr) override { return false; }
  std::vector<uint32_t> validate() const override;
  uint32_t countPrimitives() override;

  ZYNDoubleBox getLocalBoundingBox() override;
  // The length and the width are those of the base, without brackets that stand over; the height changes the fins.
  bool resize(const Vector3D& size) override;
  void adjustGlobalSize(const Vector3D& size, int mode) override;  // the base becomes 5 % as thick as it is wide

  // For the grid, which has cells between and across the fins of the detailed model. None when it cannot be built.
  struct Gap {
    int axis;
    double start, end;
    PRJTransfObj *before, *after;
  };
  std::vector<Gap> getGaps();
  std::vector<PRJTransfObj*> getFins();
  PRJTransfObj* getBase();
  bool isDecomposableForGrid() const override { return !record_.isCompact(); }
  void addGridConstraintsToCollector(GridCollector* boxes) override;
  void applyGridConstraintsToSpace(GridSpace& space) override;  // in gridding/HeatSinkFins.cpp

  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  bool offersAttribute(uint32_t type, int face = 0) const override;
  void fillDataSet(zyndata::DataSet& set) override;
  // Tells the user which number of pins is wrong, or that the adhesive is.
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void getFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& group) override;

 protected:
  void makePrimitives() override;
  void handDownHeat() override { shareHeat(); }
  bool showsFaces() const override { return false; }
  void writeReferences(HeatSinkRecord& record) const override;

 private:
  void tellProblems() const override;

  void makeFins();
  PRJSurfaceP& makeGlue();
  void makeBlock();

  void exchangeBase(zyndata::Exchange& x, zyndata::HeatSinkDataSet& set);
  void exchangePlates(zyndata::Exchange& x, zyndata::HeatSinkDataSet& set);
  void exchangePins(zyndata::Exchange& x, zyndata::HeatSinkDataSet& set);
  void fitBrackets(const zyndata::HeatSinkDataSet& set);
  void chooseBondMaterials(zyndata::HeatSinkDataSet& set);

  std::vector<HeatSinkLayout::Gap> gaps_;  // of the primitives
};
