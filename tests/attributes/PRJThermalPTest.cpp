/*
 * Checks a thermal attribute on its way through records, data sets, copies and printed text, along
 * with the transient it may refer to. Most tests build one with makeThermal(), edit it through a
 * ThermalDataSet and look at the model, the power or the record that results. The set has a
 * thermal model and a power specification that together give the one model number of the
 * attribute. Built-in attributes refuse edits, and the last test covers the variant for a
 * thermoelectric cooler.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "attributes/AttributeValues.h"
#include "attributes/PRJTECThermalP.h"
#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "datasets/ThermalDataSet.h"
#include "model/PRJNotes.h"
#include "support/AttributeEdits.h"
#include "support/EnvironmentVariable.h"
#include "support/FakeResolver.h"
#include "support/RecordingVisitor.h"

namespace {

using zyndata::ThermalDataSet;

ThermalAttributeRecord recordOf(const PRJThermalP& thermal) {
  ThermalAttributeRecord record;
  return thermal.toRecord(record);
}

// Every amount has a value of its own, so a test can tell from the number alone which field an
// answer came from.
PRJThermalP makeThermal(uint32_t model, const char* name = "Chip") {
  ThermalAttributeRecord record;
  initThermalRecord(record, name);
  record.thermalModel = model;
  record.totalPower = 5;
  record.powerPerArea = 6;
  record.temperature = 40;
  record.current = 7;
  record.voltage = 8;
  return PRJThermalP(record);
}

TEST(PRJThermalP, GoesThroughItsRecordAndIsCopiedWithItsTransient) {
  UnitSettings units{};
  units[5] = 2;
  units[57] = 1;
  ThermalAttributeRecord record;
  initThermalRecord(record, "A name that is longer than thirty-two characters", &units);
  // The name is cut after 32 characters.
  EXPECT_EQ(record.identity.getName(), "A name that is longer than thirt");
  EXPECT_EQ(record.secondPowerUnit, 2u);
  EXPECT_EQ(record.totalPowerUnit, 2u);
  EXPECT_EQ(record.currentUnit, 1u);
  record.availabilityMask = 8;

  PRJTransientP transient = makeTransient("Pulse");
  const PRJThermalP thermal(record, &transient), other(record);
  EXPECT_TRUE(thermal.isOtherEntity(other));
  EXPECT_EQ(thermal.getAvailabilityMask(), thermalAnalysis);
  EXPECT_TRUE(recordOf(thermal).transient == transient.getIdentity());
  // A thermal without a transient writes an empty reference, and that alone makes it unequal to
  // the one above.
  EXPECT_TRUE(recordOf(other).transient == EntityRecord());
  EXPECT_FALSE(thermal.isEqual(other));

  // The record carries the identity, so this is the same entity again, whereas the clone below is
  // a new one with equal values. The original record names no transient and still matches, so
  // equalsRecord() does not compare it.
  const PRJThermalP again(recordOf(thermal), &transient);
  EXPECT_TRUE(again.isSameEntity(thermal) && again.isEqual(thermal) && again.equalsRecord(record));
  const std::unique_ptr<Interface::IProperty> copy = thermal.clone();
  EXPECT_TRUE(copy->entity().isOtherEntity(thermal));
  EXPECT_TRUE(dynamic_cast<PRJThermalP&>(*copy).isEqual(thermal));

  TypedAttributeRecord typed;
  thermal.fillRecord(typed);
  EXPECT_EQ(typed.type, AttributeType::thermal);
  EXPECT_TRUE(typed.get<ThermalAttributeRecord>().identity == thermal.getIdentity());
}

TEST(PRJThermalP, CountsAsAUseOfItsTransient) {
  PRJTransientP transient = makeTransient("Pulse");
  {
    ThermalAttributeRecord record;
    PRJThermalP first(record, &transient), second(record, &transient);
    EXPECT_EQ(transient.getUseCount(), 2u);
    // No transient is passed, so the old one is released at once. The other use ends with the
    // scope, when second is destroyed.
    first.setFromRecord(record);
    EXPECT_EQ(first.getTransient(), nullptr);
    EXPECT_EQ(transient.getUseCount(), 1u);
  }
  EXPECT_EQ(transient.getUseCount(), 0u);
}

TEST(PRJThermalP, AnswersThePowerOfItsModel) {
  // Indexed by model: 0 and 2 answer the total power, 3 the power per area and 4 the current,
  // while 1 and 5 have none.
  const float powers[] = {5, 0, 5, 6, 7, 0};
  for (uint32_t model = 0; model < std::size(powers); ++model) {
    const PRJThermalP thermal = makeThermal(model);
    double fixed = -1;
    EXPECT_EQ(thermal.getPower(), powers[model]);
    EXPECT_EQ(thermal.getFixedPower(fixed), model == 0);
    // For the other models the argument is left untouched, so it still holds the -1.
    EXPECT_EQ(fixed, model == 0 ? 5 : -1);
  }
}

TEST(PRJThermalP, UndoesAndRepeatsEveryEdit) {
  PRJTransientP transient = makeTransient("Pulse");
  FakeResolver resolver;
  resolver.addAttribute(AttributeType::transient, "Pulse", &transient);
  // Choice 2 of thermalModel becomes model 3 with powerSpecification 0 and model 2 with
  // powerSpecification 1. With choice 0 the specification makes no difference and the model stays
  // 0.
  const struct {
    uint32_t before;
    std::function<void(ThermalDataSet&)> change;
    uint32_t after;
  } cases[] = {{0, [](ThermalDataSet& set) { set.thermalModel.setValue(2); }, 3},
               {0, [](ThermalDataSet& set) { set.thermalModel.setValue(2), set.powerSpecification.setValue(1); }, 2},
               {0, [](ThermalDataSet& set) { set.powerSpecification.setValue(1); }, 0},
               {2, [](ThermalDataSet& set) { set.thermalModel.setValue(0); }, 0},
               {2, [](ThermalDataSet& set) { set.powerSpecification.setValue(0); }, 3},
               {2, [](ThermalDataSet& set) { set.thermalModel.setValue(1), set.fixedTemperature.setValue(-10); }, 1},
               {4, [](ThermalDataSet& set) { set.current.setValue(3), set.electricalFlowDirection.setValue(2); }, 4},
               {4, [](ThermalDataSet& set) { set.thermalModel.setValue(2), set.heatFlowPower.setValue(9); }, 3},
               {0, [](ThermalDataSet& set) { set.name.setValue("CPU"), set.getNoteDataSet().note.setValue("hot"); }, 0},
               {0, [&](ThermalDataSet& set) { set.transientAttribute.setAttachment(&transient, false); }, 0}};
  for (const auto& [before, change, after] : cases) {
    SCOPED_TRACE(&change - &cases[0].change);
    PRJThermalP thermal = makeThermal(before);
    const ThermalAttributeRecord original = recordOf(thermal);
    const auto previous = edit<ThermalDataSet>(thermal, change, &resolver);
    EXPECT_EQ(thermal.getThermalModel(), after);
    const ThermalAttributeRecord edited = recordOf(thermal);

    const auto next = applyTo(thermal, *previous);
    EXPECT_TRUE(thermal.equalsRecord(original));
    // Identity and transient are compared separately, because equalsRecord() says nothing about
    // the transient.
    EXPECT_TRUE(recordOf(thermal).identity == original.identity && recordOf(thermal).transient == original.transient);
    // The undo of a note may leave an empty note behind instead of none, and both are accepted.
    EXPECT_TRUE(!thermal.getNotes() || thermal.getNotes()->getText().empty());
    applyTo(thermal, *next);
    EXPECT_TRUE(thermal.equalsRecord(edited));
    EXPECT_TRUE(recordOf(thermal).identity == edited.identity && recordOf(thermal).transient == edited.transient);
  }
}

TEST(PRJThermalP, TakesThePowerThatItsModelShows) {
  for (const uint32_t model : {0, 2}) {
    PRJThermalP thermal = makeThermal(0);
    edit<ThermalDataSet>(thermal, [model](ThermalDataSet& set) {
      // Both powers are filled in, but applying the set takes the one that belongs to the chosen
      // model: 3 for conduction and 9 for heat flow.
      set.conductionPower.setValue(3), set.heatFlowPower.setValue(9);
      set.thermalModel.setValue(model), set.powerSpecification.setValue(1);
    });
    EXPECT_EQ(thermal.getPower(), model == 0 ? 3 : 9);
  }
}

TEST(PRJThermalP, TellsTheResolverOfItsTransient) {
  PRJTransientP transient = makeTransient("Pulse");
  FakeResolver resolver;
  resolver.addAttribute(AttributeType::transient, "Pulse", &transient);
  PRJThermalP thermal = makeThermal(0);
  const auto previous = edit<ThermalDataSet>(
      thermal, [&](ThermalDataSet& set) { set.transientAttribute.setAttachment(&transient, false); }, &resolver);
  // The call below reads the attachment to restore from one set and writes the replaced one into
  // another, so it needs a second set of the same kind.
  const std::unique_ptr<zyndata::DataSet> next = previous->clone();
  auto& replaced = dynamic_cast<ThermalDataSet&>(*next).transientAttribute;
  thermal.applyTransientAttachment(dynamic_cast<ThermalDataSet&>(*previous).transientAttribute, replaced);
  EXPECT_EQ(thermal.getTransient(), nullptr);
  // What was attached until now is handed out, so that the step can be repeated.
  EXPECT_EQ(replaced.getAttachment(), &transient);
  PRJEntity* const owner = &thermal;
  Interface::IProperty* const attached = &transient;
  // The edit reports the attachment and the call above the detachment, in this order. A detachment
  // names the type and not the attribute.
  EXPECT_EQ(resolver.notices, (std::vector<FakeResolver::Notice>{
                                  {.operation = "notifyAttached", .owner = owner, .attribute = attached},
                                  {.operation = "notifyDetached", .owner = owner, .type = AttributeType::transient}}));
}

TEST(PRJThermalP, KeepsItsBuiltInOnes) {
  // Serves both built-in names. The set is changed as usual, and it is the attribute that ignores
  // the new name and power when the set is applied.
  const auto change = [](ThermalDataSet& set) {
    EXPECT_TRUE(set.thermalModel.forceChanged);
    set.name.setValue("Mine");
    set.conductionPower.setValue(3);
  };
  for (const char* name : {PRJThermalP::conductingName, PRJThermalP::nonConductingName}) {
    PRJThermalP builtIn = makeThermal(0, name);
    edit<ThermalDataSet>(builtIn, change);
    EXPECT_STREQ(builtIn.getName(), name);
    EXPECT_EQ(builtIn.getPower(), 5);

    PRJThermalP other = makeThermal(0);
    // The built-in names are reserved: an ordinary attribute that asks for one keeps its old name.
    edit<ThermalDataSet>(other, [&](ThermalDataSet& set) { set.name.setValue(name); });
    EXPECT_STREQ(other.getName(), "Chip");
  }
  PRJThermalP other = makeThermal(0);
  // This spelling is not taken for the reserved name, so the renaming goes through.
  edit<ThermalDataSet>(other, [&](ThermalDataSet& set) { set.name.setValue("non-conducting"); });
  EXPECT_STREQ(other.getName(), "non-conducting");
}

TEST(PRJThermalP, ShowsNoJouleHeatingOutsideTheMainProduct) {
  // Both variables are held without a value for the length of the test, as they decide whether
  // model 4 is on offer.
  const EnvironmentVariable config("ZYNPRODUCTCONFIG", std::nullopt), root("ZYN_ROOT", std::nullopt);
  PRJThermalP thermal = makeThermal(4);
  ThermalDataSet set(nullptr);
  thermal.fillDataSet(set);
  // Model 4 cannot be shown here, so the choice stays without a value and the conduction power is
  // on show instead.
  EXPECT_FALSE(set.thermalModel.hasValue());
  EXPECT_EQ(set.conductionPower.visibility, zyndata::Visibility::shown);
}

TEST(PRJThermalP, IsDumpedWithItsValues) {
  PRJThermalP thermal = makeThermal(2);
  thermal.setTotalPowerUnit(3);
  std::ostringstream text;
  text << thermal;
  // The short form is taken first because print() repeats it between two rules, and this spares
  // the test from spelling out the identity.
  const std::string identity = text.str(), rule = std::string(40, '-') + '\n';
  // Empties the stream, or the short form would come before the text that is compared.
  text.str("");
  thermal.print(text);
  EXPECT_EQ(text.str(), '\n' + rule + identity + rule + rule +
                            "         ThermalModel = 2\n"
                            "                PowerPerAreaValue = 6.000000e+00 Unit = 0\n"
                            "                  TotalPowerValue = 5.000000e+00 Unit = 3\n"
                            "                 TemperatureValue = 4.000000e+01 Unit = 0\n"
                            "\n    No Transient\n" +
                            rule);
}

// The side of the cooler serves as its thermal model, here 6. The name in the record gives way to
// that of the conducting built-in one.
TEST(PRJTECThermalP, TellsItsSideAndElseIsTheConductingOne) {
  TECThermalRecord record;
  record.identity.setName("TECThermProp");
  record.side = 6;
  record.voltage = 12;
  PRJTECThermalP cooler(record);
  EXPECT_TRUE(cooler.getTECRecord().identity == cooler.getIdentity());
  EXPECT_STREQ(cooler.getName(), PRJThermalP::conductingName);
  EXPECT_EQ(cooler.getThermalModel(), 6u);
  EXPECT_TRUE(cooler.isBuiltIn());

  const std::unique_ptr<Interface::IProperty> copy = cooler.clone();
  EXPECT_EQ(copy->getThermalModel(), 6u);
  EXPECT_TRUE(copy->entity().isOtherEntity(cooler));
  // The cast to a reference throws if the clone is a plain thermal, so this also proves that the
  // cooler's own record was copied.
  EXPECT_EQ(dynamic_cast<PRJTECThermalP&>(*copy).getTECRecord().voltage, 12);
  RecordingVisitor visitor;
  copy->accept(visitor);
  // Visitors see the cooler as an ordinary thermal and get a single call.
  EXPECT_EQ(visitor.calls, std::vector<std::string>{"visitPRJThermalP"});
}

}  // namespace
