// What the solver sees of a recirculation device: one primitive for all its openings. It has no shape and keeps no list
// of them, but asks the device that holds it. Only a generic device lends it a box, and its openings to the grid.
#pragma once

#include <deque>
#include <iosfwd>
#include <optional>

#include "geometry/Primitive.h"

class GORecircDevBase;
class PRJExtractRectangle;
class PRJMonitorPoint;
class PRJRecircDevP;
class PRJRectangle;
class PRJSupplyRectangle;

class PRJRecircDev
    : public Primitive<PRJRecircDev, PRJTransfObj, TypeCode::recirculationPrimitive, &ZYNVisitor::visitPRJRecircDev> {
 public:
  static constexpr AttachRule attachRules[] = {{0, "recircdev"}};
  using Primitive::Primitive;

  void setRecircDevAttribute(PRJRecircDevP& settings);
  void removeRecircDevAttribute() { attachments().detach("recircdev", "object"); }
  PRJRecircDevP* getRecircDevAttribute() const;
  PRJMonitorPoint* getThermostatPoint() const;  // of its device; null without a thermostat

  // The active openings, and the area that their faces leave open, in square metres.
  uint32_t countSupplies() const;
  uint32_t countExtracts() const;
  float getTotalSupplyArea() const { return getTotalOpeningArea(TypeCode::supply); }
  float getTotalExtractArea() const { return getTotalOpeningArea(TypeCode::extract); }
  float getTotalOpeningArea(uint32_t openingType) const;
  // Their faces. By serial and name: null when there is none.
  PRJSupplyRectangle* findSupply(const EntityRecord& identity) const;
  PRJExtractRectangle* findExtract(const EntityRecord& identity) const;
  void collectSupplies(std::deque<PRJTransfObj*>& list) const { collectOfType(list, TypeCode::supplyRectangle); }
  void collectExtracts(std::deque<PRJTransfObj*>& list) const { collectOfType(list, TypeCode::extractRectangle); }
  void collectOfType(std::deque<PRJTransfObj*>& list, uint32_t type) const;
  void collectOpeningPrimitives(std::deque<PRJRectangle*>& list) const;  // of a generic device

  // Whether all values that are shown to it, one after the other, are the same.
  bool resetCommonValue() { return commonValue_.reset(), hasCommonValue_ = true; }
  bool checkCommonValue(uint32_t value);
  bool hasCommonValue() const { return hasCommonValue_; }

  void accept(ZYNVisitor& visitor) override;
  bool canContainType(uint32_t type) const override;
  ZYNDoubleBox getLocalBoundingBox() override;
  void addToGridCollector(GridCollector* boxes, TimeCollector* times) override;
  std::ostream& print(std::ostream& stream) const override;

 private:
  GORecircDevBase* device() const;
  GORecircDevBase* genericDevice() const;
  template <class Face>
  Face* find(const EntityRecord& identity, uint32_t type) const;

  std::optional<uint32_t> commonValue_;
  bool hasCommonValue_ = true;
};
