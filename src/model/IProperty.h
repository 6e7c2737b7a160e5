// An attribute as the model sees it: what an object carries in its attachment table, and what geometry and settings can
// ask of it without knowing the attribute classes. `entity` leads to its identity, `PRJEntity::asProperty` back.
#pragma once

#include <cstdint>
#include <memory>

class PRJEntity;
class ZYNVisitor;

namespace Interface {

class IProperty {
 public:
  static constexpr uint32_t ownedByPart = 1000;  // the type code of a smart part's own attributes

  virtual ~IProperty() = default;

  virtual uint32_t getTypeCode() const = 0;
  virtual void accept(ZYNVisitor& visitor) = 0;
  virtual std::unique_ptr<IProperty> clone() const = 0;
  virtual PRJEntity& entity() = 0;
  const PRJEntity& entity() const { return const_cast<IProperty*>(this)->entity(); }

  // What an object asks its thermal attribute. The others answer like a given temperature: no power.
  virtual uint32_t getThermalModel() const { return 1; }
  virtual float getPower() const { return 0; }
  virtual bool getFixedPower(double& /*power*/) const { return false; }
  virtual int getElectricalFlowDirection() const { return 0; }  // 0 the longest, 1 x, 2 y, 3 z
};

}  // namespace Interface
