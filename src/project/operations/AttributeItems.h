// Changes one item of an attribute in the library for programs: the option of a source, a function of a transient, a
// frequency of a control, a point of a curve. Records that make something get its serial. The attribute is found by its
// type and serial in the library; where a request names a smart assembly as its owner, among the attributes of that
// assembly alone.
#pragma once

#include <cstddef>
#include <span>

#include "data/CurvePoint.h"
#include "project/operations/ProjectOperations.h"
#include "records/ControlAttributeRecord.h"
#include "records/DebyeAttributeRecord.h"
#include "records/ElectromagneticAttributeRecords.h"
#include "records/SourceAttributeRecord.h"
#include "records/SubFunctionAttributeRecord.h"

class SmartAssembly;

class AttributeItems : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;

  // The option of the record's solver variable takes the place of the one that is there.
  int addSourceOption(const zynserial& source, const SourceAttributeRecord& option, const zynserial& owner = {});
  int modifySourceOption(const zynserial& source, const SourceAttributeRecord& option);
  int deleteSourceOption(const zynserial& source, const SourceAttributeRecord& option);
  // Whether the source acts on that variable; the status says whether as the record has it. Marks nothing.
  int compareSourceOption(const zynserial& source, const SourceAttributeRecord& option,
                          const zynserial& owner = {}) const;

  // The function takes the place of the one that has its serial, if there is one.
  int addTransientSubFunction(const zynserial& transient, SubFunctionAttributeRecord& function,
                              const zynserial& owner = {});
  int modifyTransientSubFunction(const zynserial& transient, const SubFunctionAttributeRecord& function);
  int deleteTransientSubFunction(const zynserial& transient, const SubFunctionAttributeRecord& function);

  // A control knows its frequencies by their keys. When one whose key it has is added, the old one stays.
  int addControlFrequency(const zynserial& control, const ControlFrequencyAttributeRecord& frequency);
  int modifyControlFrequency(const zynserial& control, const ControlFrequencyAttributeRecord& frequency);
  int deleteControlFrequency(const zynserial& control, const ControlFrequencyAttributeRecord& frequency);
  // A ControlFrequencyPointsRecord with its points.
  int addControlFrequencyTablePoints(std::span<const std::byte> record);

  int addSurfaceExchangeCurvePoint(const zynserial& attribute, CurvePoint point);
  int addResistanceCurvePoint(const zynserial& attribute, CurvePoint point);
  int addSourceCurvePoint(const zynserial& attribute, CurvePoint point);
  int addMaterialCurvePoint(const zynserial& material, uint32_t curve, CurvePoint point);  // a PRJMaterialP::Component
  // Of a transient over time, and over a rising and a falling temperature.
  int addTransientCurvePoint(const zynserial& transient, CurvePoint point);
  int removeTransientCurvePoint(const zynserial& transient, float time);
  int addTransientTemperaturePoint(const zynserial& transient, CurvePoint point);
  int removeTransientTemperaturePoint(const zynserial& transient, float temperature);
  int addTransientSecondTemperaturePoint(const zynserial& transient, CurvePoint point);
  int removeTransientSecondTemperaturePoint(const zynserial& transient, float temperature);

  int addCircuitElement(const zynserial& circuit, CircuitElementAttributeRecord& element, const zynserial& owner = {});
  int addDebyeTerm(const zynserial& material, DebyeAttributeRecord& term, const zynserial& owner = {});

  // A smart assembly always gets a new attribute; the library only where it has none of that serial.
  int createCircuitFromRecord(CircuitAttributeRecord& record, const zynserial& owner = {});
  int createFieldComponentFromRecord(FieldComponentAttributeRecord& record, const zynserial& owner = {});

  PRJProperty* findAttributeOfType(const zynserial& serial, uint32_t type) const;  // null: the status says so

 private:
  template <class Attribute>
  Attribute* find(const zynserial& attribute, const zynserial& owner) const;
  template <class Attribute, class Change>
  int onAttributeOf(const zynserial& owner, const zynserial& attribute, Change change) const;
  template <class Attribute, class Record>
  int create(Record& record, const zynserial& owner);
  SmartAssembly* findOwner(const zynserial& owner) const;                                    // null: the library
  PRJTransientP* findTransient(const EntityRecord& identity, const zynserial& owner) const;  // or else in the library
  int removePoint(const zynserial& transient, float x, int curveKind);
};
