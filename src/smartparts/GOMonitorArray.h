// A box full of monitor points: at the centres of equal cells, or from face to face. It can carry a field component.
#pragma once

#include <vector>

#include "records/MonitorArrayRecord.h"
#include "smartparts/SmartPart.h"

class PRJFieldComponentP;

class GOMonitorArray
    : public SmartPart<GOMonitorArray, MonitorArrayRecord, TypeCode::monitorArray, &ZYNVisitor::visitGOMonitorArray> {
 public:
  enum Problem : uint32_t { tooFewAlongX = 1, tooFewAlongY, tooFewAlongZ, tooManyPoints };
  static constexpr AttachRule attachRules[] = {{AttributeType::fieldComponent, "fieldcomponent"}};
  using SmartPart::SmartPart;

  template <class A = PRJFieldComponentP>
  A* getFieldComponent() const {
    return getAttributeAs<A>(AttributeType::fieldComponent);
  }
  void attachFieldComponent(Interface::IProperty* component) { setAttribute(AttributeType::fieldComponent, component); }
  void detachFieldComponent() { detachAttribute(AttributeType::fieldComponent); }

  std::vector<uint32_t> validate() const override;
  bool resize(const Vector3D& size) override;  // its low corner stays
  uint32_t countPrimitives() override;
  ZYNDoubleBox getLocalBoundingBox() override;
  ZYNDoubleBox getGlobalBounds() override { return getGlobalBox(); }  // although points do not count in assemblies
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;

 protected:
  // Nothing but the field component, and that is not for the points.
  const AttachRule* findAttachRule(uint32_t type) const override { return findOwnRule(type); }

 private:
  // Eight corners and six face centres.
  bool hasFixedPattern() const { return record_.distribution == 1 && record_.useCounts == 0; }
  std::vector<float> placesAlong(int index) const;
  void makePrimitives() override;
};
