// A printed circuit board with its components. It conducts as one block of what its dielectric and its conductor give
// together, or not at all: then it is a thin plate. The heat of components without geometry of their own is spread over
// its two sides.
//
// A component asks its board whether it conducts, and the board asks its components for their heat and their height.
#pragma once

#include <array>

#include "attributes/PRJMaterialP.h"
#include "model/ShownInTurn.h"
#include "model/UseRef.h"
#include "records/PCBRecord.h"
#include "records/RecordExchange.h"
#include "smartparts/SmartPart.h"

class GOComponent;
namespace zyndata {
class AttachmentProperty;
class PCBDataSet;
}  // namespace zyndata

class GOPCB : public SmartPart<GOPCB, PCBRecord, TypeCode::board, &ZYNVisitor::visitGOPCB>, public ShownInTurn {
 public:
  enum Problem : uint32_t {
    badComponent = 1,
    noLength = 8,
    noWidth,
    negativeTopRoughness,
    negativeBottomRoughness,
    negativePercentage,
    percentageAbove100,
    noThickness,
    noDielectric,
    unplainDielectric,
    noConductor = 18,
    unplainConductor,
    equalDensities = 21,
    tooLightOrHeavy,  // for a conductor that is the heavier material
    tooLightOrHeavyReversed,
    tooMuchConductor,
    wrongLayerCount
  };
  static constexpr AttachRule attachRules[] = {{AttributeType::thermal, "thermal"},
                                               {AttributeType::radiation, "radiation", Scope::face, notOnFaces}};

  GOPCB() = default;
  explicit GOPCB(const EntityRecord& identity) : SmartPart(identity) {}
  explicit GOPCB(const PCBRecord& record, PRJMaterialP* dielectric = nullptr, PRJMaterialP* conductor = nullptr,
                 PRJMaterialP* emc = nullptr);
  explicit GOPCB(const ObjectRecord& object, const PCBRecord& record = {}, PRJMaterialP* dielectric = nullptr,
                 PRJMaterialP* conductor = nullptr, PRJMaterialP* emc = nullptr);
  static void derive(PCBRecord& record);

  // The materials are those given, whatever the record names. Answers whether the board is valid.
  bool setFromRecord(const PCBRecord& record, PRJMaterialP* dielectric, PRJMaterialP* conductor, PRJMaterialP* emc);

  bool isConducting() const { return record_.mode != BoardMode::nonConducting; }
  double getPercentToAir() const { return isConducting() ? 0 : record_.composition; }
  double getThickness() const { return record_.thickness; }
  Interface::IProperty* getDielectricMaterial() const { return findMaterial("dielectric"); }
  Interface::IProperty* getConductorMaterial() const { return findMaterial("conductor"); }
  // As a library has it now; false without a link, or without a host that keeps such libraries.
  bool updateLibraryLink() { return false; }

  // Of the active components. Side 0 is the top, any other the bottom.
  double getMeanComponentHeight(uint32_t side) const;
  // The height of the surface on which its components lie: of a board that does not conduct, their own mean height.
  double getSurfaceHeight(uint32_t side) const;
  double getPercentageCoverage(uint32_t side) const;
  double getTotalComponentPower() const;
  const PRJMaterialP* getBoardMaterial() const;  // null where there is none
  float getInPlaneConductivity() const;
  float getNormalConductivity() const;

  std::vector<uint32_t> validate() const override;
  bool resize(const Vector3D& size) override;
  Pieces decompose() override;

  void accept(ZYNVisitor& visitor) override;  // the board, then its components
  // Without the spread heat, unless the grid has lines for the components.
  void acceptPrimitives(ZYNVisitor& visitor);
  bool hasVolume() const override { return isConducting(); }
  bool canDecompose() const override { return isConducting(); }
  bool canContainType(uint32_t type) const override { return type == TypeCode::component; }
  bool attachAttribute(Interface::IProperty& attribute, int face = 0) override;
  bool detachAttribute(uint32_t type, int face = 0) override;

  ZYNDoubleBox getLocalBoundingBox() override;
  ZYNDoubleBox computeGlobalBoundingBox() override { return getGlobalBox(); }
  ZYNDoubleBox getCachedGlobalBox(BoxCache& cache) override { return PRJTransfObj::getCachedGlobalBox(cache); }
  ZYNDoubleBox getGlobalBounds() override;
  InflationBox getInflationBoxForDimension(int dimension) override;
  using PRJTransfObj::resetInflationBox;
  void resetInflationBox(BoxCache& cache) override;
  bool getTotalPower(double& power, PowerMemo* memo = nullptr) override;

  bool offersAttribute(uint32_t type, int face = 0) const override;
  void fillDataSet(zyndata::DataSet& set) override;
  void showEach(const std::function<void()>& look) override;  // conducting layer
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override { x("shownLayer", shownLayer_); }
  void replaceUses(const ReplaceUse& replace) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void getFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& group) override;

 protected:
  void makePrimitives() override;
  void tellProblems() const override;
  bool showsFaces() const override { return false; }
  bool handsDown(uint32_t type) const override { return type != AttributeType::material; }
  void writeReferences(PCBRecord& record) const override;
  bool takeChild(std::unique_ptr<PRJTransfObj>& child, std::optional<std::size_t> place) override;
  void childLeft(PRJTransfObj& child) override;

 private:
  template <class Value>
  double sum(uint32_t side, Value value) const;  // over the active components on it
  std::vector<GOComponent*> getComponents() const;
  Interface::IProperty* findMaterial(AttachFace piece) const;
  void setMaterial(AttachFace piece, Interface::IProperty* material);

  void addBlock();
  void addPlate();
  void addSpreadHeat(uint32_t side);

  void exchangeLayers(zyndata::Exchange& x, zyndata::PCBDataSet& set);
  void settleMaterials(zyndata::PCBDataSet& next, zyndata::PCBDataSet& previous, uint32_t modeBefore);
  void chooseMaterial(AttachFace piece, Interface::IProperty* material, zyndata::AttachmentProperty& previous);

  UseRef<PRJMaterialP> emc_;  // for the host alone
  // Every component asks for them, so they are kept with what they follow from.
  mutable std::array<double, 2> meanHeights_{};
  mutable Inputs heightsFrom_;
  uint32_t shownLayer_ = 1;  // in the sheet, from 1
};
