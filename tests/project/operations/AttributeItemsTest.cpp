/*
 * Tests the editing of what attributes contain: source options, time functions, control
 * frequencies, curve points and owned terms. Each call names its attribute by serial, must find
 * one of the right class and then changes the item. The return value tells whether the call did
 * its work, and the project status gives details that the value alone does not show. Adding an
 * item that already exists has a different effect from one kind to another, which the tests pin
 * down.
 */
#include <cstring>

#include "attributes/PRJCircuitP.h"
#include "attributes/PRJControlP.h"
#include "attributes/PRJFluidP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJResistanceP.h"
#include "attributes/PRJSourceP.h"
#include "attributes/PRJSurfExchP.h"
#include "attributes/PRJTransientP.h"
#include "project/operations/AttributeItems.h"
#include "support/RecordedModel.h"

namespace {

class AttributeItemsTest : public RecordedModel {
 protected:
  // All attributes here get the same name, so the tests tell them apart by serial. The library
  // owns them, which keeps the returned references valid for the whole test.
  template <class Attribute, class Record>
  Attribute& add(Record& (*init)(Record&, const char*, const UnitSettings*)) {
    Record record;
    return *project.attributeLibrary.add(std::make_unique<Attribute>(init(record, "Attribute", nullptr)));
  }

  AttributeItems items{project};
};

TEST_F(AttributeItemsTest, ChangeTheOptionsOfASource) {
  const PRJSourceP& source = add<PRJSourceP>(initSourceRecord);
  const PRJTransientP& pulse = add<PRJTransientP>(initTransientRecord);
  const zynserial serial = source.getSerial();
  SourceAttributeRecord option;
  option.settings.variable = PRJSourceP::temperature;
  option.settings.total.value = 5;
  option.settings.active = 1;
  option.transient = pulse.getIdentity();
  EXPECT_EQ(items.addSourceOption(serial, option), 1);
  EXPECT_EQ(source.getTransient(PRJSourceP::temperature), &pulse);
  // Comparing returns 1 whenever the option exists, and the status tells whether its content is
  // equal. After the total changes from 5 to 6, the result is still 1 but the status is
  // contentDiffers.
  EXPECT_EQ(items.compareSourceOption(serial, option), 1);
  EXPECT_EQ(project.state.status, ProjectStatus::equalExists);
  option.settings.total.value = 6;
  EXPECT_EQ(items.compareSourceOption(serial, option), 1);
  EXPECT_EQ(project.state.status, ProjectStatus::contentDiffers);
  // An empty identity takes the transient away, so modifying the option must also release the use
  // that the pulse had.
  option.transient = {};
  EXPECT_EQ(items.modifySourceOption(serial, option), 1);
  EXPECT_EQ(source.getSourceValue(PRJSourceP::temperature), 6);
  EXPECT_EQ(pulse.getUseCount(), 0u);
  EXPECT_EQ(items.deleteSourceOption(serial, option), 1);
  clearMarks();
  // A second removal returns 0 without an error status, yet it still sets the mark m.
  EXPECT_EQ(items.deleteSourceOption(serial, option), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::none);
  EXPECT_EQ(marks(), "m");
  // The serial belongs to a transient, not a source, and this is reported as missing.
  EXPECT_EQ(items.addSourceOption(pulse.getSerial(), option), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::missing);
}

TEST_F(AttributeItemsTest, ChangeTheFunctionsOfATransient) {
  const PRJTransientP& transient = add<PRJTransientP>(initTransientRecord);
  const zynserial serial = transient.getSerial();
  SubFunctionAttributeRecord function;
  function.end = 5;
  // Modifying does not create: before the first add there is nothing with this serial to change.
  EXPECT_EQ(items.modifyTransientSubFunction(serial, function), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::missing);
  EXPECT_EQ(items.addTransientSubFunction(serial, function), 1);
  function.end = 8;
  EXPECT_EQ(items.addTransientSubFunction(serial, function), 1);  // in place of the one with its serial
  EXPECT_EQ(transient.getSubFunctions().size(), 1u);
  function.kind = 99;
  // An unknown kind is refused before anything is replaced, so the function with the same serial
  // stays in the list.
  EXPECT_EQ(items.addTransientSubFunction(serial, function), 0);
  EXPECT_EQ(transient.getSubFunctions().size(), 1u);
  function.kind = 0;
  function.end = 9;
  EXPECT_EQ(items.modifyTransientSubFunction(serial, function), 1);
  // The end time of the transient follows its function: the modified end 9 counts, not the 5 or 8
  // given before.
  EXPECT_EQ(transient.getEndTime(), 9);
  EXPECT_EQ(items.deleteTransientSubFunction(serial, function), 1);
  EXPECT_EQ(items.deleteTransientSubFunction(serial, function), 0);
  // Removing a function twice leaves a status, whereas a source option that is already gone leaves
  // none.
  EXPECT_EQ(project.state.status, ProjectStatus::nothingToRemove);
}

TEST_F(AttributeItemsTest, ChangeTheFrequenciesOfAControl) {
  const PRJControlP& control = add<PRJControlP>(initControlRecord);
  const zynserial serial = control.getSerial();
  ControlFrequencyAttributeRecord frequency;
  frequency.key = 3;
  frequency.frequency = 2e9;
  clearMarks();
  // A failed change sets no mark at all, unlike the failed removal of a source option.
  EXPECT_EQ(items.modifyControlFrequency(serial, frequency), 0);
  EXPECT_EQ(marks(), "");
  EXPECT_EQ(items.addControlFrequency(serial, frequency), 1);
  frequency.frequency = 3e9;
  // Adding under a key in use returns 1 but keeps the old entry, so 2e9 stays until modify sets
  // 3e9. A time function, in contrast, is replaced by a second add.
  EXPECT_EQ(items.addControlFrequency(serial, frequency), 1);
  EXPECT_EQ(control.getFrequencyByKey(3)->getFrequency(), 2e9);
  EXPECT_EQ(items.modifyControlFrequency(serial, frequency), 1);
  EXPECT_EQ(control.getFrequencyByKey(3)->getFrequency(), 3e9);

  // The table is one run of bytes, a head followed directly by its points. The head carries the
  // key 3 and the point count 2, which must agree with the bytes that follow.
  std::array<std::byte, sizeof(ControlFrequencyPointsRecord) + 2 * sizeof(CurvePoint)> table;
  const ControlFrequencyPointsRecord head{control.getIdentity(), 3, 2};
  const CurvePoint points[] = {{20, 1}, {90, 2}};
  // Copies bytes and does not cast, because the byte array has no guaranteed alignment for these
  // records.
  std::memcpy(table.data(), &head, sizeof head);
  std::memcpy(table.data() + sizeof head, points, sizeof points);
  EXPECT_EQ(items.addControlFrequencyTablePoints(table), 1);
  EXPECT_EQ(control.getFrequencyByKey(3)->getPointCount(), 2u);
  // Ten bytes are too few even for the head, so the call must refuse before it reads a count from
  // it.
  EXPECT_EQ(items.addControlFrequencyTablePoints(std::span(table).first(10)), 0);
  EXPECT_EQ(items.deleteControlFrequency(serial, frequency), 1);
  EXPECT_FALSE(control.getFrequencyByKey(3));
  // An unknown serial makes the removal return 0 but leaves no error status.
  EXPECT_EQ(items.deleteControlFrequency({{7}}, frequency), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::none);
}

TEST_F(AttributeItemsTest, PutPointsIntoTheCurveOfTheRightAttribute) {
  const PRJTransientP& transient = add<PRJTransientP>(initTransientRecord);
  const zynserial serial = transient.getSerial();
  // Pairs the add and remove calls with the curve they must reach, so one loop covers all three
  // and a call that writes to the wrong curve shows up in the point count.
  const struct {
    int (AttributeItems::*add)(const zynserial&, CurvePoint);
    int (AttributeItems::*remove)(const zynserial&, float);
    int kind;
  } curves[] = {
      {&AttributeItems::addTransientCurvePoint, &AttributeItems::removeTransientCurvePoint, PRJTransientP::timeProfile},
      {&AttributeItems::addTransientTemperaturePoint, &AttributeItems::removeTransientTemperaturePoint,
       PRJTransientP::risingTemperature},
      {&AttributeItems::addTransientSecondTemperaturePoint, &AttributeItems::removeTransientSecondTemperaturePoint,
       PRJTransientP::fallingTemperature}};
  // Made before the loop, since the name add inside it means the bound member pointer and hides
  // the helper of the fixture.
  const zynserial fluid = add<PRJFluidP>(initFluidRecord).getSerial();
  for (const auto& [add, remove, kind] : curves) {
    EXPECT_EQ((items.*add)(serial, {20, 2}), 1);
    EXPECT_EQ((items.*add)(serial, {30, 3}), 1);
    // A point is removed by its first coordinate alone: 20 goes and 30 stays, which leaves one
    // point.
    EXPECT_EQ((items.*remove)(serial, 20), 1);
    EXPECT_EQ(transient.getNumPoints(kind), 1u);
    clearMarks();
    // A fluid has none of these curves. The call must fail with a status and must not mark
    // anything as out of date.
    EXPECT_EQ((items.*add)(fluid, {20, 2}), 0);
    EXPECT_EQ(project.state.status, ProjectStatus::unsupportedAttribute);
    EXPECT_EQ(marks(), "");
  }

  const PRJSurfExchP& exchange = add<PRJSurfExchP>(initSurfaceExchangeRecord);
  const PRJResistanceP& resistance = add<PRJResistanceP>(initResistanceRecord);
  const PRJSourceP& source = add<PRJSourceP>(initSourceRecord);
  const PRJMaterialP& material = add<PRJMaterialP>(initMaterialRecord);
  EXPECT_EQ(items.addSurfaceExchangeCurvePoint(exchange.getSerial(), {1, 2}), 1);
  EXPECT_EQ(items.addResistanceCurvePoint(resistance.getSerial(), {1, 2}), 1);
  EXPECT_EQ(items.addSourceCurvePoint(source.getSerial(), {1, 2}), 1);
  EXPECT_EQ(items.addMaterialCurvePoint(material.getSerial(), PRJMaterialP::normal, {1, 2}), 1);
  // The result is 1 although no curve has the number 77, so the return value confirms the material
  // and not the curve. The sum below stays at 4, one point for each attribute.
  EXPECT_EQ(items.addMaterialCurvePoint(material.getSerial(), 77, {1, 2}), 1);  // which goes nowhere
  EXPECT_EQ(exchange.getCurvePointCount() + resistance.getCurvePointCount() + source.getCurvePointCount() +
                material.getCurvePointCount(PRJMaterialP::normal),
            4u);
}

TEST_F(AttributeItemsTest, GiveAttributesWhatTheyOwn) {
  const PRJMaterialP& material = add<PRJMaterialP>(initMaterialRecord);
  const PRJCircuitP& circuit = add<PRJCircuitP>(initRecord<CircuitAttributeRecord>);
  DebyeAttributeRecord term;
  CircuitElementAttributeRecord element;
  EXPECT_EQ(items.addDebyeTerm(material.getSerial(), term), 1);
  EXPECT_EQ(items.addCircuitElement(circuit.getSerial(), element), 1);
  // The stored item must carry the identity of the record, read after the call, so a caller can
  // use the record to refer to it later.
  EXPECT_EQ(material.getDebyeTerm(0)->getIdentity(), term.identity);
  EXPECT_EQ(circuit.getElement(0)->getIdentity(), element.identity);
  EXPECT_EQ(items.addDebyeTerm(circuit.getSerial(), term), 0);
  // Asking for the wrong class gives a different status by call: adding a term to a circuit
  // reports missing, while the typed search below reports unsupportedAttribute.
  EXPECT_EQ(project.state.status, ProjectStatus::missing);
  EXPECT_EQ(items.findAttributeOfType(material.getSerial(), AttributeType::material), &material);
  EXPECT_FALSE(items.findAttributeOfType(material.getSerial(), AttributeType::fluid));
  EXPECT_EQ(project.state.status, ProjectStatus::unsupportedAttribute);
}

}  // namespace
