// The settings of the project's electromagnetic analysis, one block each of broadband emission, cell combining, output
// lists, model, cylindrical output surface, far field and the two solver controls. The solver and the host know what
// stands in them; here they are kept and handed on. They are visited whichever product runs.
#pragma once

#include <vector>

#include "records/ElectromagneticRecords.h"
#include "settings/SettingsDump.h"
#include "settings/SettingsEntity.h"

template <class Self, class Record, auto Visit>
class ElectromagneticBlock : public SettingsEntity<Self, Record, emAnalysis, Visit> {
 public:
  using SettingsEntity<Self, Record, emAnalysis, Visit>::SettingsEntity;

  std::ostream& print(std::ostream& stream) const override { return dumpSettings(stream, {{Self::title}}, false); }
};

class PRJEMCBroadbandEmission : public ElectromagneticBlock<PRJEMCBroadbandEmission, EMCBroadbandEmissionRecord,
                                                            &ZYNVisitor::visitPRJEMCBroadbandEmission> {
 public:
  using ElectromagneticBlock::ElectromagneticBlock;
  static constexpr const char* title = " EMCBroadbandEmission ";
};

class PRJEMCCellCombining
    : public ElectromagneticBlock<PRJEMCCellCombining, EMCCellCombiningRecord, &ZYNVisitor::visitPRJEMCCellCombining> {
 public:
  using ElectromagneticBlock::ElectromagneticBlock;
  static constexpr const char* title = " EMCCellCombining ";
};

class PRJCylindricalSurface : public ElectromagneticBlock<PRJCylindricalSurface, CylindricalSurfaceRecord,
                                                          &ZYNVisitor::visitPRJCylindricalSurface> {
 public:
  using ElectromagneticBlock::ElectromagneticBlock;
  static constexpr const char* title = " CylindricalSurface ";
};

class PRJFarField : public ElectromagneticBlock<PRJFarField, FarFieldRecord, &ZYNVisitor::visitPRJFarField> {
 public:
  using ElectromagneticBlock::ElectromagneticBlock;
  static constexpr const char* title = " FarField ";
};

class PRJEMCAdvCntl : public ElectromagneticBlock<PRJEMCAdvCntl, EMCAdvCntlRecord, &ZYNVisitor::visitPRJEMCAdvCntl> {
 public:
  using ElectromagneticBlock::ElectromagneticBlock;
  static constexpr const char* title = " EMCAdvCntl ";
};

class PRJEMCSolCntl : public ElectromagneticBlock<PRJEMCSolCntl, EMCSolCntlRecord, &ZYNVisitor::visitPRJEMCSolCntl> {
 public:
  using ElectromagneticBlock::ElectromagneticBlock;
  static constexpr const char* title = " EMCSolCntl ";
};

class PRJEMModelData
    : public SettingsEntity<PRJEMModelData, EMModelDataRecord, emAnalysis, &ZYNVisitor::visitPRJEMModelData> {
 public:
  using SettingsEntity::SettingsEntity;

  uint32_t getAxis() const { return data.axis; }
  uint32_t getDirectionFlag() const { return data.directionFlag; }
  uint32_t getDirectionCode() const { return data.directionCode; }
  Vector3D getDirection() const { return data.getDirection(); }
  uint32_t getWord5() const { return data.word5; }
  uint32_t getWord6() const { return data.word0 == 0 ? data.word6 : 0; }

  // Axes are 1 x, 2 y, 3 z, and 0 where there is none.
  int getDirectionAxis() const;
  int getPerpendicularAxis() const;  // to the axis and the direction, if there is one
  bool isDirectionValid() const;     // one that is given as a vector has to lie in a plane of two axes
};

// Two lists of distinct values in ascending order. Nearly equal values are one.
class PRJEMCOutputLists : public PRJEntity {
 public:
  PRJEMCOutputLists() { setAvailabilityMask(emAnalysis); }

  void addFirstValue(float value) { add(first_, value); }
  void addSecondValue(float value) { add(second_, value); }
  void removeFirstValue(float value) { remove(first_, value); }
  void removeSecondValue(float value) { remove(second_, value); }
  // 0 outside the list.
  float getFirstValue(std::size_t index) const { return index < first_.size() ? first_[index] : 0; }
  float getSecondValue(std::size_t index) const { return index < second_.size() ? second_[index] : 0; }
  void clear() { first_.clear(), second_.clear(); }

  void exchangeRecords(RecordExchange& x) override;
  void accept(ZYNVisitor& visitor) override { visitor.visitPRJEMCOutputLists(*this); }
  std::ostream& print(std::ostream& stream) const override {
    return dumpSettings(stream, {{" EMCOutputLists "}}, false);
  }

  uint32_t firstWord = 3, secondWord = 0;  // for the host alone

 private:
  static void add(std::vector<float>& values, float value);
  static void remove(std::vector<float>& values, float value);

  std::vector<float> first_, second_;
};
