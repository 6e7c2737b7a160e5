// The box that places a source in the model, or people and their heat. Collapsed to a plate, the source acts on one of
// its sides.
#pragma once

#include "attributes/PRJOccupancyP.h"
#include "attributes/PRJSourceP.h"
#include "geometry/BoardComponentBody.h"
#include "geometry/PRJCuboid.h"
#include "geometry/Primitive.h"

class PRJControlP;
class PRJEMSourceP;

class PRJSourceCuboid
    : public BoardComponentBody<
          Primitive<PRJSourceCuboid, PRJCuboid, TypeCode::sourceCuboid, &ZYNVisitor::visitPRJSourceCuboid>> {
 public:
  static constexpr AttachRule attachRules[] = {{AttributeType::source, "source"},
                                               {AttributeType::emSource, "emsource"},
                                               {AttributeType::occupancy, "occupancy"},
                                               {AttributeType::control, "control"}};
  static uint32_t startMask() { return currentProductMode().analysis; }
  using BoardComponentBody::BoardComponentBody;

  // A source and an occupancy exclude each other when they are chosen; attaching does not ask.
  bool canAttachAttribute(uint32_t type, int face = 0) const override;
  bool attachAttribute(Interface::IProperty& attribute, int face = 0) override;
  bool detachAttribute(uint32_t type, int face = 0) override;
  PRJSourceP* getSource() const { return getAttributeAs<PRJSourceP>(AttributeType::source); }
  PRJOccupancyP* getOccupancy() const { return getAttributeAs<PRJOccupancyP>(AttributeType::occupancy); }
  template <class A = PRJEMSourceP>
  A* getEMSource() const {
    return getAttributeAs<A>(AttributeType::emSource);
  }
  template <class A = PRJControlP>
  A* getControl() const {
    return getAttributeAs<A>(AttributeType::control);
  }

  uint32_t getSide() const { return side_; }
  void setSide(uint32_t side) { side_ = side; }
  bool isCollapsedSideOne() const override { return getCollapsedTo() != 0 && side_ == highSide; }
  bool isInController() const;
  bool hasActivePotentialSource() const;
  bool hasFixedPotentialSource() const;     // that keeps the potential at a value
  bool hasNonFixedPotentialSource() const;  // that does anything else to it
  bool hasPositiveTotalSource() const { return getSource() && getSource()->hasPositiveTotalPower(); }

  // Of the source, with its value per area or volume turned into a total, or of the people. A controller that contains
  // the cuboid has the power in its place.
  bool getTotalPower(double& power, PowerMemo* memo = nullptr) override;
  bool getFixedPower(double& power) override;

  std::ostream& print(std::ostream& stream) const override;
  bool offersAttribute(uint32_t type, int face = 0) const override;
  void offerSettings(zyndata::LocationDataSet& set) const override;
  void fillDataSet(zyndata::DataSet& set) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  void appendEditedAlong(std::vector<PRJEntity*>& list) override;  // the controller around it
  // For the controller, which shows the control of the cuboid that it contains.
  void fillControlAttachment(zyndata::AttachmentProperty& setting);
  void applyControlAttachment(zyndata::AttachmentProperty& next, zyndata::AttachmentProperty& previous,
                              zyndata::DataChangeRecord& record);

 protected:
  void applyAttachment(uint32_t type, zyndata::AttachmentDataSet& next, zyndata::AttachmentDataSet& previous,
                       zyndata::DataChangeRecord& record) override;
  int getRegionSide() const override;  // of a plate, the cells on the source's side hold it

 private:
  static constexpr uint32_t lowSide = 0, highSide = 1;
  void exchangeHeatSources(zyndata::AttachmentDataSet& next, zyndata::AttachmentDataSet& previous,
                           zyndata::DataChangeRecord& record);
  template <class Change>
  bool tellController(uint32_t type, Change change);

  uint32_t side_ = lowSide;
};
