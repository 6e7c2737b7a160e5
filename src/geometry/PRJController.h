// A controller: it runs the source in it at one of the frequencies of the source's control, and changes to another when
// its monitor points call for it. The first source counts; without one, or without a control, there are no frequencies.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "datasets/ControllerDataSet.h"
#include "geometry/SpecialAssembly.h"
#include "records/NetworkRecords.h"

class PRJControlP;
class PRJMonitorPoint;
class PRJSourceCuboid;

class PRJController : public SpecialAssembly<PRJController, TypeCode::controller, &ZYNVisitor::visitPRJController> {
 public:
  static constexpr std::array<AttachRule, 0> attachRules{};
  using SpecialAssembly::SpecialAssembly;
  PRJController(const ObjectRecord& object, const ControllerRecord& record) : SpecialAssembly(object) {
    setFromRecord(record);
  }

  void setFromRecord(const ControllerRecord& record);  // serial and name stay
  ControllerRecord getRecord() const;

  PRJSourceCuboid* getSourceCuboid() const;
  PRJControlP* getControlAttribute() const;
  bool hasControlAttribute() const { return getControlAttribute() != nullptr; }

  // Frequencies are in Hz, and count from 0 in the order of the control.
  // The choice stays with its frequency, and is the first while that is gone. Without a control it is a position.
  uint32_t getStartingFrequencyIndex() const;
  void setStartingFrequencyIndex(uint32_t index);
  double getStartingFrequency() const { return getFrequency(getStartingFrequencyIndex()); }
  void controlChanges() { start_.position = getStartingFrequencyIndex(); }  // the source says so before and after
  void controlChanged();
  double getFrequency(std::size_t index) const;  // the first past the last; 0 where there is none
  std::optional<std::size_t> findFrequencyIndex(double frequency) const;
  std::optional<std::size_t> getCurrentFrequencyIndex(const zyndata::AttributeResolver* resolver) const;  // as solved
  std::vector<std::string> getFrequencyTexts() const;

  uint32_t getSwitchingCriterion() const { return switchingCriterion_; }
  bool isAllMonitorPoints() const { return switchingCriterion_ == 1; }
  std::vector<PRJMonitorPoint*> getMonitorPoints() const;
  std::vector<ZYNSerial> getMonitorPointSerials() const;
  bool hasMonitorPoints() const { return !getMonitorPoints().empty(); }
  bool hasSourceCuboids() const { return getSourceCuboid() != nullptr; }

  // Its attribute is the control of its source.
  bool canAttachAttribute(uint32_t type, int face = 0) const override;
  bool attachAttribute(Interface::IProperty& attribute, int face = 0) override;
  bool detachAttribute(uint32_t type, int face = 0) override;
  Interface::IProperty* getAttribute(uint32_t type, int face = 0) const override;
  bool canContainType(uint32_t type) const override;
  void exchangeRecords(RecordExchange& x) override;
  void appendEditedAlong(std::vector<PRJEntity*>& list) override;  // its source, which has the control
  bool canHaveGridConstraint() const override { return false; }

  // With the data set of controllers alone.
  void fillDataSet(zyndata::DataSet& set) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;

 protected:
  bool takeChild(std::unique_ptr<PRJTransfObj>& child, std::optional<std::size_t> place) override;
  void childLeft(PRJTransfObj& child) override;

 private:
  uint32_t getStartIn(const PRJControlP* control) const;

  zyndata::StartingFrequency start_;
  uint32_t switchingCriterion_ = 0;  // 0 any, 1 all of its monitor points
};
