// What every class of attributes gets from a line that says what it is: its visit, and its copies.
#pragma once

#include <memory>

#include "attributes/PRJProperty.h"
#include "model/ZYNVisitor.h"

template <class Self, auto Visit, class Base = PRJProperty>
class VisitedAttribute : public Base {
 public:
  using Base::Base;

  void accept(ZYNVisitor& visitor) override { (visitor.*Visit)(static_cast<Self&>(*this)); }

  // The same values and attachments under a new serial.
  std::unique_ptr<Self> copy() const {
    auto copy = std::make_unique<Self>(static_cast<const Self&>(*this));
    copy->makeNewSerial();
    return copy;
  }
  std::unique_ptr<Interface::IProperty> clone() const override { return copy(); }
};
