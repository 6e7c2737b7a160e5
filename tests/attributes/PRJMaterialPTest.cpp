/*
 * Checks a material's conductivity, resistivity, electromagnetic losses, surface finish, Debye
 * terms, equality, text dump and conversion from and to older records. The tests start from
 * makeRecord, turn the record into a material and read it back through getters, recordOf or
 * valuesOf. Conductivity comes either from constants or from six temperature tables, with the
 * record's type and its fromCurve flags choosing between them. Edits run through MaterialDataSet,
 * where edit returns the set that undoes the change and applyTo returns the inverse of the set it
 * applies. A FakeResolver supplies the attributes that a data set looks up and logs notices of
 * attachment.
 */
#include <gtest/gtest.h>

#include <sstream>
#include <stdexcept>

#include "attributes/AttributeValues.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJSurfaceP.h"
#include "datasets/EDABoardDataSet.h"
#include "hostdata/MaterialDataSet.h"
#include "support/AttributeEdits.h"
#include "support/FakeResolver.h"
#include "support/RecordingVisitor.h"
#include "support/SettingText.h"

namespace {

using zyndata::MaterialDataSet;

// The constant 4 and the directional 1, 2 and 3 all differ, so a result shows which field it was
// read from.
MaterialAttributeRecord makeRecord(uint32_t type = ConductivityType::isotropic) {
  MaterialAttributeRecord record;
  initMaterialRecord(record, "Steel");
  record.conductivityType = type;
  record.conductivity = 4;
  record.directional = {1, 2, 3};
  return record;
}

MaterialAttributeRecord recordOf(const PRJMaterialP& material) {
  MaterialAttributeRecord record;
  return material.toRecord(record);
}

// The initialiser hands back a reference to the record it filled, which lets the emissivity
// replace its default in the same statement.
PRJSurfaceP makeFinish(const char* name, float emissivity = 1) {
  SurfaceAttributeRecord record;
  initSurfaceRecord(record, name).emissivity = emissivity;
  return PRJSurfaceP(record);
}

// All that a material shows, as text.
std::vector<std::string> valuesOf(PRJMaterialP& material, zyndata::AttributeResolver* resolver) {
  // Text is compared because isEqual overlooks some fields, such as the density unit. Undo has to
  // restore those as well.
  MaterialDataSet set(resolver);
  material.fillDataSet(set);
  std::vector<zyndata::Property*> settings;
  set.getProperties(settings);
  std::vector<std::string> values;
  for (const zyndata::Property* setting : settings) {
    setting->getStoredValueString(values.emplace_back());
    values.back().insert(0, std::string(setting->key.name) + ' ');
  }
  // The tables are read from the material itself, so points in a table that the present type
  // doesn't use are compared too.
  for (uint32_t i = 0; i < 6; ++i) {
    std::ostringstream points;
    for (const CurvePoint& point : material.getCurve(i).points()) points << point << ", ";
    values.push_back(points.str());
  }
  return values;
}

TEST(PRJMaterialP, ConductsByDirectionAndTemperature) {
  // Table 0 serves all directions of type 0, tables 1 to 3 serve one direction each of type 1, and
  // for type 2 table 4 covers directions 1 and 2 while table 5 covers direction 3. A table that
  // belongs to another type has no effect, as in the first case, which stays at 4. The line
  // through (0, 10) and (100, 20) gives 15 at 50 and runs on past its last point to 30 at 200.
  const struct {
    uint32_t type, component;  // which component has a table from (0, 10) to (100, 20)
    std::array<float, 3> at50, at200;
  } cases[] = {{0, 1, {4, 4, 4}, {4, 4, 4}},     {0, 0, {15, 15, 15}, {30, 30, 30}}, {1, 0, {1, 2, 3}, {1, 2, 3}},
               {1, 2, {1, 15, 3}, {1, 30, 3}},   {1, 3, {1, 2, 15}, {1, 2, 30}},     {2, 1, {1, 1, 3}, {1, 1, 3}},
               {2, 4, {15, 15, 3}, {30, 30, 3}}, {2, 5, {1, 1, 15}, {1, 1, 30}}};
  for (const auto& [type, component, at50, at200] : cases) {
    SCOPED_TRACE(testing::Message() << type << ' ' << component);
    MaterialAttributeRecord record = makeRecord(type);
    record.fromCurve[component] = 1;
    PRJMaterialP material(record);
    // Added in falling order of temperature on purpose: the results hold only if the table sorts
    // its points.
    material.addCurvePoint(component, {100, 20});
    material.addCurvePoint(component, {0, 10});
    for (int direction = 1; direction <= 3; ++direction) {
      EXPECT_EQ(material.getConductivityAt(direction, 50), at50[direction - 1]);
      EXPECT_EQ(material.getConductivityAt(direction, 200), at200[direction - 1]);
      EXPECT_EQ(material.getConductivityCurve(direction).valueAt(50), at50[direction - 1]);
    }
    // The expected flags are derived from the table of cases: equal values at 50 and 200 mean that
    // no table is at work. A legacy form exists for constants of these types and for an isotropic
    // table, but not for a table of a single direction.
    EXPECT_EQ(material.isTemperatureDependent(), at50 != at200);
    EXPECT_EQ(material.isSimpleConductivity(0), type == 0 && at50 == at200);
    EXPECT_EQ(material.isSimpleConductivity(1), type == 0 && component == 0);
    EXPECT_EQ(material.isSimpleConductivity(2), at50 == at200);
    EXPECT_EQ(material.hasLegacyForm(), at50 == at200 || type == 0);
  }
}

TEST(PRJMaterialP, HasSixTablesAndNoMore) {
  PRJMaterialP material(makeRecord());
  // Component 5 is the last valid one, 6 is the first beyond it, and 4000000000 would turn
  // negative if it were taken for a signed 32-bit number.
  for (const uint32_t component : {5u, 6u, 4000000000u}) {
    // Seeding with 7 places points at 0 and 100. Adding (100, 8) puts it in front of the seeded
    // point at the same temperature, and addCurvePointIfNew then drops (100, 9) because 100 is
    // already there. For components 6 and above the three calls do nothing and the curve reads as
    // empty.
    material.seedCurve(component, 7);
    material.addCurvePoint(component, {100, 8});
    material.addCurvePointIfNew(component, {100, 9});
    EXPECT_EQ(pointsOf(material.getCurve(component)),
              component < 6 ? (std::vector<CurvePoint>{{0, 7}, {100, 8}, {100, 7}}) : std::vector<CurvePoint>());
  }
  // A component out of range is ignored, whereas a point index out of range in a valid table
  // throws. Table 5 holds three points, so index 3 is the first invalid one.
  material.removeCurvePoint(6, 0);
  EXPECT_THROW(material.removeCurvePoint(5, 3), std::range_error);
}

TEST(PRJMaterialP, ConductsAsOldRecordsSay) {
  // For a record of legacy type, legacyKind decides the new type. Kinds 0 and 1 become isotropic,
  // with kind 1 giving 46 at temperature 0 rather than the stored 4. Kind 2 becomes biaxial when
  // the first two directional values agree, as in (1, 1, 3), and directional when they differ, as
  // in (1, 2, 3). Kind 7 ends as type 3 and conducts 1, 2, 3.
  const struct {
    uint32_t kind;
    float y;
    uint32_t type;
    std::array<float, 3> at0;
  } cases[] = {
      {0, 2, 0, {4, 4, 4}}, {1, 2, 0, {46, 46, 46}}, {2, 1, 2, {1, 1, 3}}, {2, 2, 1, {1, 2, 3}}, {7, 2, 3, {1, 2, 3}}};
  for (const auto& [kind, y, type, at0] : cases) {
    SCOPED_TRACE(testing::Message() << kind << ' ' << y);
    MaterialAttributeRecord record = makeRecord(ConductivityType::legacy);
    record.legacyKind = kind;
    record.directional[1] = y;
    // The flags are set while the tables are still empty, and the directional constants are
    // expected to hold nonetheless.
    if (kind == 2) record.fromCurve = {1, 1, 1, 1, 1, 1};
    // The constructor and setFromRecord are separate ways in and must convert an old record alike.
    // The second material starts out as isotropic, so setFromRecord also has to replace what was
    // there.
    PRJMaterialP made(record), changed(makeRecord());
    changed.setFromRecord(record);
    for (const PRJMaterialP* const material : {&made, &changed}) {
      EXPECT_EQ(recordOf(*material).conductivityType, type);
      // Writing the converted material and reading it again must not convert it a second time.
      EXPECT_EQ(recordOf(PRJMaterialP(recordOf(*material))).conductivityType, type);
      for (int direction = 1; direction <= 3; ++direction) {
        EXPECT_NEAR(material->getConductivityAt(direction, 0), at0[direction - 1], 1e-4);
      }
    }
  }
}

// An old line is value + slope * (x - reference), turned into two end points. The falling one
// starts at 157.723 and reaches zero at 100 + 1 / 0.42 = 102.381, where it is cut off so that
// conductivity doesn't go negative. The rising one crosses zero at 0 - 1 / 0.5 = -2 and ends at
// 1500 with 1 + 0.5 * 1500 = 751.
TEST(PRJMaterialP, EndsAnOldLineWhereItReachesZero) {
  const auto falling = PRJMaterialP::legacyLinearToPoints({.value = 1, .slope = -0.42f, .reference = 100});
  EXPECT_NEAR(falling[0].y, 157.723, 1e-3);
  EXPECT_NEAR(falling[1].x, 102.381, 1e-3);
  EXPECT_EQ(falling[1].y, 0);
  const auto rising = PRJMaterialP::legacyLinearToPoints({.value = 1, .slope = 0.5f, .reference = 0});
  EXPECT_EQ(rising[0], (CurvePoint{-2, 0}));
  EXPECT_EQ(rising[1], (CurvePoint{1500, 751}));
}

TEST(PRJMaterialP, WritesAnOldLineOnlyForATableInUse) {
  for (const uint32_t inUse : {0u, 1u}) {
    MaterialAttributeRecord record = makeRecord();
    record.fromCurve[0] = inUse;
    PRJMaterialP material(record);
    const CurvePoint points[] = {{20, 10}, {120, 30}};
    for (const CurvePoint& point : points) material.addCurvePoint(0, point);

    // The ordinary record names the kind but keeps the constant 4 and a coefficient of 0. The line
    // itself goes only into the legacy record.
    EXPECT_EQ(recordOf(material).legacyKind, inUse);
    EXPECT_EQ(recordOf(material).conductivity, 4);
    EXPECT_EQ(recordOf(material).legacyCoefficient, 0);
    // With the table in use, its first point supplies value 10 and reference 20, and the slope is
    // (30 - 10) / (120 - 20) = 0.2. Otherwise the constant stays and the line's fields are 0.
    material.toLegacyRecord(record);
    EXPECT_EQ(record.conductivity, inUse ? 10 : 4);
    EXPECT_EQ(record.legacyCoefficient, inUse ? 0.2f : 0);
    EXPECT_EQ(record.legacyReference, inUse ? 20 : 0);
  }
}

TEST(PRJMaterialP, UndoesAndRepeatsEveryEdit) {
  PRJSurfaceP paint = makeFinish("Paint");
  FakeResolver resolver;
  resolver.productFacts.mainProduct = true;
  resolver.addAttribute(AttributeType::surface, "Paint", &paint);
  // Switching a component to a table seeds two points from its constant, at 0 and 100, unless the
  // same edit stores a chart. Settings of components that the resulting type doesn't use are
  // dropped. The in-plane component 4 writes both of the first two directional values, but turning
  // on its table leaves the second at 2. When one edit changes the type and a value, the new type
  // decides whether that value counts. A conductivity entered in another unit is converted, so 1
  // in unit 1 is stored as more than 1.7.
  const struct {
    uint32_t type;
    std::function<void(MaterialDataSet&)> change;
    std::function<bool(const PRJMaterialP&)> isDone;
  } cases[] = {
      {0, [](auto& set) { set.conductivity.directions[0].inputMethod.setValue(1); },
       [](auto& m) {
         return pointsOf(m.getCurve(0)) == std::vector<CurvePoint>{{0, 4}, {100, 4}};
       }},
      {0,
       [](auto& set) {
         set.conductivity.directions[0].inputMethod.setValue(1);
         set.conductivity.directions[0].chart.store(std::vector<CurvePoint>{{9, 5}, {0, 8}});
       },
       [](auto& m) { return m.getConductivityAt(1, 0) == 8; }},
      {0, [](auto& set) { set.conductivity.directions[1].chart.store({}); },
       [](auto& m) { return m.getCurvePointCount(1) == 1; }},
      {1, [](auto& set) { set.conductivity.directions[1].inputMethod.setValue(1); },
       [](auto& m) { return m.getCurvePointCount(1) == 2 && m.getConductivityAt(1, 50) == 1; }},
      {1, [](auto& set) { set.conductivity.directions[4].conductivity.setValue(7); },
       [](auto& m) { return m.getConductivityAt(1, 0) == 1; }},
      {2, [](auto& set) { set.conductivity.directions[4].conductivity.setValue(7); },
       [](auto& m) {
         return m.getConductivityRecord().directional == std::array<float, 3>{7, 7, 3};
       }},
      {2, [](auto& set) { set.conductivity.directions[4].inputMethod.setValue(1); },
       [](auto& m) { return m.getConductivityRecord().directional[1] == 2 && m.getCurvePointCount(4) == 2; }},
      {0, [](auto& set) { set.conductivity.type.setValue(2), set.conductivity.directions[5].conductivity.setValue(7); },
       [](auto& m) { return m.isBiaxial() && m.getConductivityAt(3, 0) == 7; }},
      {2, [](auto& set) { set.conductivity.type.setValue(0), set.conductivity.directions[5].conductivity.setValue(7); },
       [](auto& m) { return m.isIsotropic() && m.getConductivityRecord().directional[2] == 3; }},
      {0, [](auto& set) { set.conductivityUnit.setValue(1), set.conductivity.directions[0].conductivity.setValue(1); },
       [](auto& m) { return recordOf(m).conductivityUnit == 1 && m.getConductivityAt(1, 0) > 1.7f; }},
      {0, [](auto& set) { set.resistivity.electricalResistivity.setValue(1), set.resistivity.resistivity.setValue(2); },
       [](auto& m) { return m.getResistivityAt(0) == 2; }},
      {0, [](auto& set) { set.phaseChange.phaseChangeEnabled.setValue(true), set.phaseChange.latentHeat.setValue(9); },
       [](auto& m) { return m.getPhaseChange().isEnabled() && m.getPhaseChange().latentHeat == 9; }},
      {0, [](auto& set) { set.density.setValue(8), set.specificHeat.setValue(9); },
       [](auto& m) { return m.getDensity() == 8 && m.getSpecificHeat() == 9; }},
      {0, [&](auto& set) { set.surfaceFinish.setAttachment(&paint, false); },
       [&](auto& m) { return m.getSurfaceFinish() == &paint; }}};
  for (const auto& [type, change, isDone] : cases) {
    SCOPED_TRACE(&change - &cases[0].change);
    PRJMaterialP material(makeRecord(type));
    // Gives table 1 content that an edit can overwrite. Turning that table on in type 1 replaces
    // the point with two seeded ones, and undo has to bring (5, 6) back.
    material.addCurvePoint(1, {5, 6});
    const auto original = valuesOf(material, &resolver);
    // The returned set holds the state before the change. Applying it yields the set for redo, so
    // both directions are compared against text taken earlier.
    const auto previous = edit<MaterialDataSet>(material, change, &resolver);
    EXPECT_TRUE(isDone(material));
    const auto edited = valuesOf(material, &resolver);

    const auto next = applyTo(material, *previous);
    EXPECT_EQ(valuesOf(material, &resolver), original);
    applyTo(material, *next);
    EXPECT_EQ(valuesOf(material, &resolver), edited);
  }
}

// A change of the refractive index marks the coefficients; changes of density and of the
// absorption unit leave that mark unset.
TEST(PRJMaterialP, MarksWhatLightSeesOfIt) {
  const struct {
    std::function<void(MaterialDataSet&)> change;
    bool marked;
  } cases[] = {{[](auto& set) { set.refractiveIndex.setValue(1.5); }, true},
               {[](auto& set) { set.absorptionUnit.setValue(1), set.density.setValue(3); }, false}};
  for (const auto& [change, marked] : cases) {
    PRJMaterialP material(makeRecord());
    zyndata::DataChangeRecord changes;
    edit<MaterialDataSet>(material, change, nullptr, &changes);
    EXPECT_EQ(changes.has(zyndata::Change::coefficients), marked);
  }
}

TEST(PRJMaterialP, UsesItsFinishAndTellsOfAnother) {
  // The finishes are declared before the material and so destroyed after it, which keeps the
  // pointer it holds valid for its whole life.
  PRJSurfaceP paint = makeFinish("Paint"), polish = makeFinish("Polish");
  FakeResolver resolver;
  resolver.addAttribute(AttributeType::surface, "Paint", &paint);
  resolver.addAttribute(AttributeType::surface, "Polish", &polish);
  PRJMaterialP material(makeRecord(), &paint);
  EXPECT_EQ(paint.getUseCount(), 1u);
  EXPECT_TRUE(recordOf(material).surfaceFinish == paint.getIdentity());

  // Replacing the finish moves the use count along with it: paint falls from 1 to 0 as polish
  // takes its place. Undo finds paint again through the resolver.
  const auto previous = edit<MaterialDataSet>(
      material, [&](MaterialDataSet& set) { set.surfaceFinish.setAttachment(&polish, false); }, &resolver);
  EXPECT_EQ(material.getSurfaceFinish(), &polish);
  EXPECT_EQ(paint.getUseCount(), 0u);
  applyTo(material, *previous);
  EXPECT_EQ(material.getSurfaceFinish(), &paint);
  edit<MaterialDataSet>(
      material, [](MaterialDataSet& set) { set.surfaceFinish.setAttachment(nullptr, false); }, &resolver);
  EXPECT_TRUE(recordOf(material).surfaceFinish == EntityRecord());

  PRJEntity* const owner = &material;
  Interface::IProperty *const first = &paint, *const second = &polish;
  // Constructing the material with a finish sends no notice. Replacing one finish by another sends
  // a single notice of attachment and none of detachment; only clearing the finish reports a
  // detachment, which carries the attribute type but no attribute.
  EXPECT_EQ(resolver.notices, (std::vector<FakeResolver::Notice>{
                                  {.operation = "notifyAttached", .owner = owner, .attribute = second},
                                  {.operation = "notifyAttached", .owner = owner, .attribute = first},
                                  {.operation = "notifyDetached", .owner = owner, .type = AttributeType::surface}}));
}

TEST(PRJMaterialP, LeavesChartsThatCanBeShownWithoutIt) {
  FakeResolver resolver;
  // Held by pointer so that it can be destroyed in the middle of the test while the data set lives
  // on.
  auto material = std::make_unique<PRJMaterialP>(makeRecord());
  resolver.addAttribute(AttributeType::material, "Steel", material.get());
  MaterialDataSet set(&resolver);
  material->fillDataSet(set);
  zyndata::CurveDataSet& chart = set.conductivity.directions[2].chart;
  // Seeding happens after the data set was filled, so the two points can only reach the chart
  // through update.
  material->seedCurve(2, 5);
  chart.update();
  EXPECT_EQ(chart.ensureCurve().getPointCount(), 2u);

  // The resolver is emptied first, as it would otherwise go on handing out a pointer to the
  // destroyed material. The next update finds no material and must keep the points it has.
  resolver.attributes.clear();
  material.reset();
  chart.update();
  EXPECT_EQ(chart.ensureCurve().getPointCount(), 2u);
  EXPECT_TRUE(set.conductivityUnit.hasValue() && set.curveTemperatureUnit.hasValue());
}

TEST(PRJMaterialP, ShowsABoardTheConductivityOfItsTable) {
  MaterialAttributeRecord record = makeRecord();
  // PRJMaterialP::isotropic is an index into the tables and flags, while
  // ConductivityType::isotropic is the type in the record. With the flag set, the summary shows
  // the table's 10 at temperature 0 and not the constant 4.
  record.fromCurve[PRJMaterialP::isotropic] = 1;
  PRJMaterialP material(record);
  material.addCurvePoint(PRJMaterialP::isotropic, {0, 10});
  material.addCurvePoint(PRJMaterialP::isotropic, {100, 20});
  zyndata::EDABoardDataSet board(nullptr);
  material.fillMaterialSummary(board.material);
  EXPECT_EQ(board.material.inPlaneConductivity.value, 10);
  EXPECT_EQ(board.material.normalConductivity.value, 10);
}

TEST(PRJMaterialP, ShowsItselfInTheSheetOfABoard) {
  // An isotropic material shows its single value twice. A biaxial one shows the first directional
  // value in plane and the third along the normal.
  const struct {
    uint32_t type;
    double inPlane, normal;
  } cases[] = {{ConductivityType::isotropic, 4, 4}, {ConductivityType::biaxial, 1, 3}};
  for (const auto& [type, inPlane, normal] : cases) {
    PRJMaterialP material(makeRecord(type));
    zyndata::EDABoardDataSet board(nullptr), old(nullptr);
    material.fillMaterialSummary(board.material);
    EXPECT_EQ(board.material.inPlaneConductivity.value, inPlane);
    EXPECT_EQ(board.material.normalConductivity.value, normal);
    // The result tells whether any unit differs between the two summaries. The sets differ in
    // values here, since only one was filled from the material, and that doesn't count.
    EXPECT_FALSE(material.applyMaterialSummaryUnits(board.material, old.material));

    // Asserted because the checks below mean nothing if the summary refuses the new settings.
    ASSERT_TRUE(board.material.densityUnit.setValueFromString("g/cm^3") && board.material.density.setValue(3));
    EXPECT_TRUE(material.applyMaterialSummaryUnits(board.material, old.material));
    EXPECT_EQ(recordOf(material).densityUnit, 1u);
    // Only the unit is taken over; the density of 3 entered beside it is ignored. Swapping the two
    // arguments undoes the change of unit.
    EXPECT_EQ(recordOf(material).density, makeRecord().density);
    EXPECT_TRUE(material.applyMaterialSummaryUnits(old.material, board.material));
    EXPECT_EQ(recordOf(material).densityUnit, 0u);
  }
}

TEST(PRJMaterialP, IsEqualByItsValuesAndFinish) {
  PRJSurfaceP dull = makeFinish("Dull", 0.9f), bright = makeFinish("Bright", 0.1f);
  // A missing finish on one side matches any finish, but two finishes that differ make the
  // materials unequal. Density is compared with a tolerance, whereas tiny differences in
  // reflectance and latent heat count. Units, impedance and the melt temperature band are left out
  // of the comparison.
  const struct {
    std::function<void(MaterialAttributeRecord&)> change;
    PRJSurfaceP* finish;
    bool equal;
  } cases[] = {{[](auto& r) { r.densityUnit = 1, r.electromagnetic.impedance = 5; }, nullptr, true},
               {[](auto& r) { r.density = 1.0000001f; }, &dull, true},
               {[](auto&) {}, &bright, false},
               {[](auto& r) { r.reflectance = 1e-9f; }, &dull, false},
               {[](auto& r) { r.fromCurve[3] = 1; }, &dull, false},
               {[](auto& r) { r.resistivity.resistivityTlow = 1; }, &dull, false},
               {[](auto& r) { r.phaseChange.latentHeat += 1e-10; }, &dull, false},
               {[](auto& r) { r.phaseChange.meltTemperatureBand = 1; }, &dull, true}};
  const PRJMaterialP material(makeRecord(), &dull);
  for (const auto& [change, finish, equal] : cases) {
    MaterialAttributeRecord record = makeRecord();
    change(record);
    EXPECT_EQ(material.isEqual(PRJMaterialP(record, finish)), equal) << &change - &cases[0].change;
  }
}

TEST(PRJMaterialP, OwnsItsDebyeTerms) {
  PRJMaterialP material(makeRecord());
  DebyeAttributeRecord record;
  record.value3 = 5;
  EXPECT_FALSE(material.hasDebyeTerm(record));
  material.addDebyeTerm(record);
  EXPECT_TRUE(material.getDebyeTerm(0)->hasSerial(record.identity.serial));
  // Terms are matched by value: a different unit still matches, while a value1 off by one float
  // step does not.
  record.value1Unit = 2;
  EXPECT_TRUE(material.hasDebyeTerm(record));
  record.value1 = 1.0000001f;
  EXPECT_FALSE(material.hasDebyeTerm(record));
  // Index 1 is past the only term and leaves the record as it was, with unit 2. Index 0 overwrites
  // the record with the stored term, which also puts value1 back, so the checks on the copy below
  // depend on this order.
  EXPECT_EQ(material.getDebyeRecord(1, record).value1Unit, 2u);
  EXPECT_EQ(material.getDebyeRecord(0, record).value1Unit, 0u);
  EXPECT_EQ(material.getDebyeTerm(-1), nullptr);

  // The copy owns its own terms, so removing the term from the original leaves the copy's in
  // place. Removal goes by serial and reports false once the term is gone.
  const auto copy = material.copy();
  EXPECT_TRUE(copy->hasDebyeTerm(record));
  EXPECT_TRUE(copy->isOtherEntity(material));
  EXPECT_TRUE(material.removeDebyeTerm(record.identity.serial));
  EXPECT_FALSE(material.removeDebyeTerm(record.identity.serial));

  // Mode 2 descends into the terms, between the visit of the material and leaveEntity; mode 1
  // stops at the material.
  for (const uint32_t mode : {1u, 2u}) {
    RecordingVisitor visitor;
    visitor.traversalMode = mode;
    copy->accept(visitor);
    EXPECT_EQ(visitor.calls, mode == 1
                                 ? (std::vector<std::string>{"visitPRJMaterialP", "leaveEntity"})
                                 : (std::vector<std::string>{"visitPRJMaterialP", "visitPRJDebyeP", "leaveEntity"}));
  }
}

TEST(PRJMaterialP, DerivesFieldConductivitiesFromLosses) {
  MaterialAttributeRecord record = makeRecord();
  // A reference into the record, so the later changes of mode and anisotropy reach the materials
  // built from it.
  ElectromagneticRecord& em = record.electromagnetic;
  em.electricConductivity = {1, 2, 3, 4};
  em.electricLossTangent = {0.02f, 0.1f, 0.1f, 0.1f};
  em.relativePermittivity = {4, 1, 2, 3};
  em.electricLossFrequency = 1e9f;
  EXPECT_EQ(PRJMaterialP(record).getElectricConductivity(), em.electricConductivity);
  // Mode 1 derives conductivity as loss tangent * permittivity * a factor that is 0.0556325 at
  // this frequency: 0.02 * 4 * 0.0556325 = 4.4506e-3. Element 0 is the isotropic value and 1 to 3
  // are the directions. Elements outside the chosen form hold the bare loss tangent, such as 0.1
  // for isotropic[2]. The magnetic values stay as stored, because only the electric mode was set.
  em.electricConductivityMode = 1;
  const auto isotropic = PRJMaterialP(record).getElectricConductivity();
  EXPECT_NEAR(isotropic[0], 4.4506e-3, 1e-7);
  EXPECT_EQ(isotropic[2], 0.1f);
  em.electricAnisotropic = 1;
  const auto directional = PRJMaterialP(record).getElectricConductivity();
  EXPECT_EQ(directional[0], 0.02f);
  EXPECT_NEAR(directional[3], 0.1 * 3 * 0.0556325, 1e-6);
  EXPECT_EQ(PRJMaterialP(record).getMagneticConductivity(), em.magneticConductivity);
}

TEST(PRJMaterialP, ResistsCurrentWithinItsRange) {
  // Kind 1 is resistivity * (1 + coefficient * (t - reference)) with the temperature held within
  // its limits. The third case gives 1 + 0.01 * 30 = 1.3 at 50, and at 150 it stops at 100 for 1 +
  // 0.01 * 80 = 1.8. The last case is invalid although its value and reference are in range, since
  // at -100 the line gives 1 - 0.1 * 120 = -11. Kind 0 ignores the reference temperature, so 120
  // does no harm in the first case.
  const struct {
    ResistivityRecord resistivity;
    float at50, at150;
    bool referenceInRange, valid, inRange;
  } cases[] = {{{.resistivity = 1e11f, .resistivityTref = 120}, 1e11f, 1e11f, true, true, false},
               {{.resistivity = 0}, 0, 0, true, false, false},
               {{.resistivityKind = 1,
                 .resistivity = 1,
                 .resistivityCoeff = 0.01f,
                 .resistivityTref = 20,
                 .resistivityThigh = 100},
                1.3f,
                1.8f,
                true,
                true,
                true},
               {{.resistivityKind = 1, .resistivity = 1, .resistivityTref = 120, .resistivityThigh = 100},
                1,
                1,
                false,
                false,
                true},
               {{.resistivityKind = 1,
                 .resistivity = 1,
                 .resistivityCoeff = 0.1f,
                 .resistivityTref = 20,
                 .resistivityTlow = -100,
                 .resistivityThigh = 100},
                4,
                9,
                true,
                false,
                true}};
  for (const auto& [resistivity, at50, at150, referenceInRange, valid, inRange] : cases) {
    SCOPED_TRACE(&resistivity - &cases[0].resistivity);
    MaterialAttributeRecord record = makeRecord();
    record.resistivity = resistivity;
    const PRJMaterialP material(record);
    EXPECT_FLOAT_EQ(material.getResistivityAt(50), at50);
    EXPECT_FLOAT_EQ(material.getResistivityAt(150), at150);
    EXPECT_EQ(material.isResistivityReferenceInRange(), referenceInRange);
    EXPECT_EQ(material.isResistivityValid(), valid);
    EXPECT_EQ(material.isResistivityInRange(), inRange);
  }
}

TEST(PRJMaterialP, IsDumpedAsItConducts) {
  const std::string rule = std::string(40, '-') + '\n',
                    density =
                        "                     DensityValue = 1.000000e+00 Unit = 0\n"
                        "                SpecificHeatValue = 1.000000e+00 Unit = 0\n";
  // A constant isotropic value has its own line, but once its table is in use that line is left
  // out. The biaxial form prints two units and two values, the first and third directional ones.
  const struct {
    uint32_t type, fromCurve;
    std::string conductivity;
  } cases[] = {
      {0, 0,
       "                Conductivity"
       "Value = 4.000000e+00 Unit = 0\n"},
      {0, 1, ""},
      {1, 0, "        Conductivity: Unit = 0 0 0\n        Values = (1.000000e+00, 2.000000e+00, 3.000000e+00) \n"},
      {2, 0, "        Conductivity: Unit = 0 0\n        Values = (1.000000e+00, 3.000000e+00) \n"}};
  for (const auto& [type, fromCurve, conductivity] : cases) {
    MaterialAttributeRecord record = makeRecord(type);
    record.fromCurve[0] = fromCurve;
    record.transparent = record.transparencyModel = 1;
    std::ostringstream text;
    PRJMaterialP(record).print(text);
    // Only the end of the dump is compared, which leaves the heading before the first rule free to
    // vary.
    EXPECT_TRUE(text.str().ends_with(
        rule + rule + "    Surface: \n\n" + density + "      ConductivityType: " + std::to_string(type) + '\n' +
        conductivity + "        Transparency model 1,  Transmittance = 1.000000e+00 Reflectance 0.000000e+00\n" + rule))
        << text.str();
  }
}

}  // namespace
