// The functions over time of which a transient attribute is made. Each counts within its own range, belongs to one
// transient and has one of seven shapes. A shape lists its parameters and answers its formula; records, settings,
// comparison and dump walk the list.
#pragma once

#include <iosfwd>
#include <memory>
#include <optional>
#include <span>
#include <string_view>

#include "attributes/RecordAttribute.h"
#include "records/SubFunctionAttributeRecord.h"

constexpr float largestMultiplier = 1e15f;  // a function that runs off stays there

namespace zyndata {
enum class SubFunctionParameter : unsigned;
}

class PRJTransientSubFunction
    : public RecordAttribute<PRJTransientSubFunction, SubFunctionAttributeRecord, AttributeType::transientSubFunction,
                             &ZYNVisitor::visitPRJTransientSubFunction> {
 public:
  using Record = SubFunctionAttributeRecord;
  struct Parameter {
    std::string_view label;  // in the dump
    float Record::*value;
    uint32_t Record::*dumpedUnit;  // null: the dump shows none
    zyndata::SubFunctionParameter setting;
  };

  using RecordAttribute::RecordAttribute;
  static uint32_t startMask(const Record&) { return availabilityUnset; }

  // Of the same shape, under a new serial.
  std::unique_ptr<PRJTransientSubFunction> copy() const {
    return std::unique_ptr<PRJTransientSubFunction>(static_cast<PRJTransientSubFunction*>(clone().release()));
  }
  void setFromRecord(const Record& record);  // its name, too; the shape stays
  std::ostream& print(std::ostream& stream) const override;

  uint32_t getKind() const { return data.kind; }
  float getTStart() const { return data.start; }
  float getTEnd() const { return data.end; }
  float getBaseLine() const { return data.baseLine; }
  float getZeroTime() const { return data.zeroTime; }
  void setTStart(float time) { data.start = time; }
  void setTEnd(float time) { data.end = time; }

  bool isInRange(float time) const;  // the start is not, but for the transient's own
  virtual float evaluate(float /*time*/) const { return 0; }
  // The same function with the same values; units do not count.
  bool isEqual(const PRJTransientSubFunction& other) const;

  // As the settings have them. A parameter that the shape lacks is empty, and takes nothing.
  std::optional<float> getParameter(zyndata::SubFunctionParameter setting) const;
  bool setParameter(zyndata::SubFunctionParameter setting, float value);
  bool hasRate() const { return data.kind < 3; }  // its coefficient is one per time
  uint32_t getRateUnit() const { return hasRate() ? data.coefficientUnit : 0; }
  void setRateUnit(uint32_t unit) { data.coefficientUnit = unit; }

 protected:
  virtual std::span<const Parameter> getParameters() const { return {}; }

 private:
  float Record::*findField(zyndata::SubFunctionParameter setting) const;
};

// Null for a kind that there is not, and for a range that is no number. The serial is the record's, if it has one.
std::unique_ptr<PRJTransientSubFunction> makeSubFunction(const SubFunctionAttributeRecord& record);

// To what a multiplier can be: 1e15 either way.
float clampTransientValue(float value);

template <class Self, uint32_t Kind, auto Visit>
class Shape : public PRJTransientSubFunction {
 public:
  explicit Shape(const Record& record) : PRJTransientSubFunction(record) { data.kind = Kind; }

  void accept(ZYNVisitor& visitor) override { (visitor.*Visit)(static_cast<Self&>(*this)); }
  std::unique_ptr<Interface::IProperty> clone() const override {
    auto copy = std::make_unique<Self>(static_cast<const Self&>(*this));
    copy->makeNewSerial();
    return copy;
  }
  float evaluate(float time) const override { return clampTransientValue(static_cast<const Self&>(*this).at(time)); }

 protected:
  std::span<const Parameter> getParameters() const override { return Self::parameters; }
};

class PRJLinearTF : public Shape<PRJLinearTF, 0, &ZYNVisitor::visitPRJLinearTF> {
 public:
  using Shape::Shape;
  static const Parameter parameters[1];
  float at(float time) const;
};

class PRJPowerTF : public Shape<PRJPowerTF, 1, &ZYNVisitor::visitPRJPowerTF> {
 public:
  using Shape::Shape;
  static const Parameter parameters[2];
  float at(float time) const;
};

class PRJExponentialTF : public Shape<PRJExponentialTF, 2, &ZYNVisitor::visitPRJExponentialTF> {
 public:
  using Shape::Shape;
  static const Parameter parameters[2];
  float at(float time) const;
};

class PRJSinusoidalTF : public Shape<PRJSinusoidalTF, 3, &ZYNVisitor::visitPRJSinusoidalTF> {
 public:
  using Shape::Shape;
  static const Parameter parameters[2];
  float at(float time) const;
};

class PRJGaussianTF : public Shape<PRJGaussianTF, 4, &ZYNVisitor::visitPRJGaussianTF> {
 public:
  using Shape::Shape;
  static const Parameter parameters[3];
  float at(float time) const;
};

class PRJPulseTrainTF : public Shape<PRJPulseTrainTF, 5, &ZYNVisitor::visitPRJPulseTrainTF> {
 public:
  using Shape::Shape;
  static const Parameter parameters[4];
  float at(float time) const;
};

class PRJDoubleExponentialTF : public Shape<PRJDoubleExponentialTF, 6, &ZYNVisitor::visitPRJDoubleExponentialTF> {
 public:
  using Shape::Shape;
  static const Parameter parameters[3];
  float at(float time) const;
};
