// A generic recirculation device: it heats, cools or cleans the air that it returns. Its ambient says what flows in
// from outside, its fluid what runs through the other side of its heat exchanger.
#pragma once

#include "attributes/PRJRecircDevP.h"
#include "smartparts/GORecircDevBase.h"

class PRJAmbientP;
class PRJFluidP;

class GORecircDev : public RecircDevice<GORecircDev, PRJRecircDevP, RecircDevRecord, TypeCode::recirculationDevice,
                                        &ZYNVisitor::visitGORecircDev, &ZYNVisitor::leaveGORecircDev>,
                    public ShownInTurn {
  static constexpr uint8_t nowhere = 0xFF;  // chosen among the device's own settings alone

 public:
  static constexpr const char* primitiveName = "RecircDevPrimitive";
  static constexpr AttachRule attachRules[] = {{0, "coldaisle"},
                                               {0, "hotaisle"},
                                               {0, "coldaislesub"},
                                               {0, "hotaislesub"},
                                               {AttributeType::ambient, "ambient", Scope::object, nowhere},
                                               {AttributeType::fluid, "fluid", Scope::object, nowhere}};
  using RecircDevice::RecircDevice;

  using RecircDevice::getRecircAttribute;
  PRJRecircDevP& getRecircAttribute() override;

  // The attributes have no face. What is attached here has its name in the device's own attribute, which says so
  // whenever it is handed out.
  bool attachAttribute(Interface::IProperty& attribute, int face = 0) override;
  bool detachAttribute(uint32_t type, int face = 0) override;
  Interface::IProperty* getAttribute(uint32_t type, int face = 0) const override;

  void attachAmbient(Interface::IProperty& ambient) { attachAttribute(ambient); }
  void detachAmbient() { detachAttribute(AttributeType::ambient); }
  template <class A = PRJAmbientP>
  A* getAmbient() const {
    return getAttributeAs<A>(AttributeType::ambient);
  }
  template <class A = PRJFluidP>
  A* getFluid() const {
    return getAttributeAs<A>(AttributeType::fluid);
  }

  Record getRecord() const;
  bool getTotalPower(double& power, PowerMemo* memo = nullptr) override;  // of a device that gives or takes heat
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void showEach(const std::function<void()>& look) override { getRecircAttribute().showEach(look); }

 protected:
  std::unique_ptr<PRJRecircDev> createPrimitive() override;
};
