// What an object adds to the solver's field variables: heat, mass, momentum, species, current. For each variable that
// it acts on there is one option; an object without one leaves the variable alone.
#pragma once

#include <cstdint>
#include <map>

#include "attributes/PRJProperty.h"
#include "attributes/PRJTransientP.h"
#include "model/UseRef.h"
#include "model/records/SourceAttributeRecord.h"

class PRJSourceP : public PRJProperty {
 public:
  static constexpr uint32_t attributeType = AttributeType::source;
  static constexpr uint32_t temperature = 7, electricPotential = 104;  // solver variables
  enum SourceType : uint32_t { perArea, perVolume, total, fixedValue, linear, nonLinear };

  struct Option {
    SourceSettings settings;
    UseRef<PRJTransientP> transient;  // varies the source in time
  };

  // Its name and serial; options are set afterwards.
  explicit PRJSourceP(const SourceAttributeRecord& record);

  uint32_t getTypeCode() const override { return attributeType; }
  void accept(ZYNVisitor& visitor) override;
  std::unique_ptr<Interface::IProperty> clone() const override;

  // Replace the option of the record's variable.
  void setFromRecord(const SourceAttributeRecord& record, PRJTransientP* transient = nullptr);
  void setOption(const Option& option);
  bool removeOption(uint32_t variable) { return options_.erase(static_cast<int32_t>(variable)) > 0; }
  void clearOptions() { options_.clear(); }

  const Option* getOption(uint32_t variable) const;  // null when the source leaves the variable alone
  const std::map<int32_t, Option>& getOptions() const { return options_; }  // by variable
  std::size_t getOptionCount() const { return options_.size(); }
  uint32_t isSourceActive(uint32_t variable) const;
  uint32_t getSourceType(uint32_t variable) const;  // per volume without an option
  float getSourceValue(uint32_t variable) const;    // the one that belongs to its type
  PRJTransientP* getTransient(uint32_t variable) const;

  // Of the heat source: false, and no change, unless it is active and a total.
  bool getTotalPower(double& power) const;
  bool hasPositiveTotalPower() const;

 private:
  std::map<int32_t, Option> options_;
};
