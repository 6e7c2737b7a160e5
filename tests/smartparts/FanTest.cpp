/*
 * Checks how a fan part turns its record into child primitives, which records it refuses, and how
 * it answers edits, attribute changes and resizing. The helpers build a record, some with a
 * rotation beside it, and the tests read the children, boxes, heat or record of the fan made from
 * it. Edits go through a FanDataSet that is filled from the fan, changed and applied. Applying one
 * hands back a step that undoes it, and applying that step yields the one that does it again, so
 * undo and redo chain in the order in which the steps were returned.
 */
#include <gmock/gmock.h>

#include <cmath>
#include <functional>
#include <numbers>

#include "attributes/PRJSourceP.h"
#include "attributes/PRJTransientP.h"
#include "attributes/PartEdits.h"
#include "datasets/FanDataSet.h"
#include "geometry/PRJFanPrimRectangle.h"
#include "smartparts/GOFan.h"
#include "smartparts/GOHoledCuboid.h"
#include "smartparts/PartContents.h"
#include "support/FakeResolver.h"
#include "support/ModelMessages.h"
#include "support/ModelObjects.h"
#include "support/ObjectEdits.h"

using testing::ElementsAre;
using zyndata::FanDataSet;

namespace {

// 20 cm wide, with a hub of 5 cm and 10 W, switched on.
FanRecord axial(uint32_t model) {
  FanRecord record;
  initFanRecord(record, "Fan", nullptr, {0.2, 0.2, 0.05});
  record.fanModel = model;
  record.hubDiameter = 0.05;
  record.inputPower = 10;
  record.powerOn = 1;
  return record;
}

// A rectangular fan keeps its sides in the fields of the diameters: hubDiameter is the x side and
// outerDiameter the y side. So rectangular(0.2, 0.1) is 0.2 by 0.1, although the same numbers on a
// round fan would mean a hub wider than the fan.
FanRecord rectangular(double x, double y) {
  FanRecord record = axial(GOFan::simple2D);
  record.fanType = 1;
  record.hubDiameter = x;
  record.outerDiameter = y;
  return record;
}

// Axes count from 1 here: a turn about 1 lifts the y side towards z, and 3 is z itself.
ObjectRecord turned(uint32_t axis, double degrees) {
  ObjectRecord object;
  object.rotation = {axis, degrees};
  return object;
}

// Of the primitive that gives off the fan's heat.
double heatOf(GOFan& fan) {
  // Starts at -1 so that a child that writes no power can be told from one that reports 0. The fan
  // must have its heat source as first child, which a turned fan does not have.
  double power = -1;
  fan.children().front()->getTotalPower(power);
  return power;
}

// Compares within 1e-9, as the corners come from sums and roots. It does not look at the valid
// flag of the box, so an empty box needs a check of its own.
void expectBox(const ZYNDoubleBox& box, const Vector3D& low, const Vector3D& high) {
  for (int i = 0; i < 3; ++i) {
    EXPECT_NEAR(box.lo[i], low[i], 1e-9) << "axis " << i;
    EXPECT_NEAR(box.hi[i], high[i], 1e-9) << "axis " << i;
  }
}

}  // namespace

TEST(GOFan, StandsInTheModelAsItsFaceAndItsHeat) {
  GOFan flat(axial(GOFan::simple2D));
  EXPECT_THAT(namesOf(flat.children()), ElementsAre("FanPower", "FanPrimitive"));
  // The two flat pieces lie on top of each other at z = 0; the depth of 0.05 in the record does
  // not show in this model.
  EXPECT_EQ(flat.countPrimitives(), 2u);
  expectBox(flat.children()[0]->getGlobalBox(), {0, 0, 0}, {0.2, 0.2, 0});
  expectBox(flat.children()[1]->getGlobalBox(), {0, 0, 0}, {0.2, 0.2, 0});
  EXPECT_EQ(heatOf(flat), 10);
  const auto& face = dynamic_cast<const PRJFanPrimRectangle&>(*flat.children()[1]);
  EXPECT_EQ(face.getFanAttribute(), flat.getFanAttribute());

  GOFan withHub(axial(GOFan::hub2D));
  // The flat hub is a square that leaves as much of the square face open as the ring of the round
  // fan has. The face is 0.04, the ring pi / 4 * (0.2² - 0.05²) = 0.02945, so the hub covers
  // 0.01055, which is a side of about 0.1027 and a margin of about 0.0486 all round.
  const double side = std::sqrt(0.04 - std::numbers::pi / 4 * (0.04 - 0.0025)), margin = (0.2 - side) / 2;
  ASSERT_THAT(namesOf(withHub.children()), ElementsAre("FanPower", "FanPrimitive", "Hub"));
  expectBox(withHub.children()[2]->getGlobalBox(), {margin, margin, 0}, {margin + side, margin + side, 0});
  FanRecord record = axial(GOFan::hub2D);
  // Without a hub diameter the child "Hub" falls away, yet countPrimitives still says 3. The count
  // may thus be larger than the number of children.
  record.hubDiameter = 0;
  EXPECT_TRUE(withHub.setFromRecord(record));
  EXPECT_EQ(withHub.children().size(), 2u);
  EXPECT_EQ(withHub.countPrimitives(), 3u);
}

TEST(GOFan, ThatIsDeepHasABody) {
  TestAttribute metal(AttributeType::material), foam(AttributeType::material);
  TestAttribute obstacle(AttributeType::resistance);
  // Relies on "Resistance" being the last child, as the list of names below requires.
  const auto resistanceOf = [](GOFan& fan) { return fan.children().back()->getAttribute(AttributeType::resistance); };
  const double ring = std::numbers::pi / 4 * (0.04 - 0.0025);
  // The facets and the form of the hub differ between these models, but the names, their order and
  // the boxes have to be the same.
  for (const uint32_t model : {GOFan::deep4Facets, GOFan::deep8Facets, GOFan::deep12FacetsSquareHub}) {
    FanRecord record = axial(model);
    // With 1 the face stands at the far end, z = 0.05, and the resistance at z = 0. With 0, set
    // further down, the two change places.
    record.primitiveLocation = 1;
    // The fourth argument is the material of the cowl and the fifth that of the hub, which the
    // checks on parts[2] and parts[3] tell apart.
    GOFan fan(ObjectRecord(), record, nullptr, &metal, &foam);
    const auto& parts = fan.children();
    ASSERT_THAT(namesOf(parts), ElementsAre("FanPower", "FanPrimitive", "Cowl", "Hub", "Resistance"));
    expectBox(fan.getGlobalBox(), {0, 0, 0}, {0.2, 0.2, 0.05});
    expectBox(parts[0]->getGlobalBox(), {0, 0, 0}, {0.2, 0.2, 0});
    expectBox(parts[1]->getGlobalBox(), {0, 0, 0.05}, {0.2, 0.2, 0.05});
    expectBox(parts[2]->getGlobalBox(), {0, 0, 0}, {0.2, 0.2, 0.05});
    expectBox(parts[4]->getGlobalBox(), {0, 0, 0}, {0.2, 0.2, 0});

    const double open = dynamic_cast<const GOHoledCuboid&>(*parts[2]).getOpenArea();
    // The cast gives null when the hub is not a cylinder; its cross-section is then taken as a
    // square. Either way the opening of the cowl less the hub must leave the ring of the real fan,
    // about 0.02945, however coarse the facets are.
    const auto* const round = dynamic_cast<const GOCylinder*>(parts[3].get());
    const double hub = round ? std::numbers::pi * std::pow(round->getRecord().radius, 2)
                             : std::pow(parts[3]->getRelativeExtentSize().x, 2);
    EXPECT_NEAR(open - hub, ring, 1e-12);
    EXPECT_EQ(parts[2]->getAttribute(AttributeType::material), &metal);
    EXPECT_EQ(parts[3]->getAttribute(AttributeType::material), &foam);
    double power = 0;
    EXPECT_TRUE(parts[3]->getTotalPower(power));
    EXPECT_EQ(power, 10);
    // In a deep fan the hub reports the power too. Switched off it still answers true, but with 0,
    // unlike the fan itself, which answers false.
    edit<FanDataSet>(fan, [](FanDataSet& set) { set.powerOn.setValue(false); });
    EXPECT_TRUE(fan.children()[3]->getTotalPower(power));
    EXPECT_EQ(power, 0);

    edit<FanDataSet>(fan, [](FanDataSet& set) { set.primitiveLocation.setStoredValue(0); });
    expectBox(fan.children()[1]->getGlobalBox(), {0, 0, 0}, {0.2, 0.2, 0});
    expectBox(fan.children()[4]->getGlobalBox(), {0, 0, 0.05}, {0.2, 0.2, 0.05});
    GOFan other(axial(model));
    EXPECT_TRUE(resistanceOf(fan) && resistanceOf(fan) != resistanceOf(other));  // they may be in two threads
    fan.setResistance(&obstacle);
    EXPECT_EQ(resistanceOf(fan), &obstacle);
    EXPECT_EQ(fan.countPrimitives(), 35u);
  }
  FanRecord record = axial(GOFan::deep12FacetsSquareHub);
  // A deep fan keeps its hub as fourth child even at diameter 0, with no extent, whereas the flat
  // model with a hub drops it. Positions in the list of children therefore hold for deep fans
  // without a hub as well.
  record.hubDiameter = 0;
  GOFan open(record);
  EXPECT_EQ(open.children()[3]->getRelativeExtentSize().x, 0);
}

TEST(GOFan, ThatIsTurnedIsItsFaceAlone) {
  GOFan fan(turned(1, 30), rectangular(0.2, 0.1));
  EXPECT_THAT(namesOf(fan.children()), ElementsAre("FanPrimitive"));
  EXPECT_EQ(fan.countPrimitives(), 1u);
  // The y side of 0.1 is turned by 30 degrees about x: it reaches 0.1 * sin 30 = 0.05 in z and 0.1
  // * cos 30 = 0.0866 in y. The x side of 0.2 is not affected.
  const double rise = 0.05, run = 0.05 * std::sqrt(3);
  expectBox(fan.computeGlobalBoundingBox(), {0, 0, 0}, {0.2, run, rise});
  expectBox(fan.getGlobalExtent(), {0, 0, 0}, {0.2, run, rise});
  // The local box and the size in the object record are those before the turn.
  expectBox(fan.getLocalBoundingBox(), {0, 0, 0}, {0.2, 0.1, 0});
  EXPECT_EQ(fan.getObjectRecord(true).size.y, 0.1);

  GOFan copy(fan);
  expectBox(copy.computeGlobalBoundingBox(), {0, 0, 0}, {0.2, run, rise});
  copy.setRotation({1, 0});
  // A copy takes the rotation along. Once the angle is 0 and the children are made anew, the heat
  // source is back beside the face.
  copy.rebuildLater();
  EXPECT_EQ(copy.countPrimitives(), 2u);
  EXPECT_EQ(copy.children().size(), 2u);
  EXPECT_FALSE(copy.isDecomposableForGrid());
}

TEST(GOFan, SaysWhatIsWrongWithIt) {
  using Change = std::function<void(FanRecord&)>;
  const Change nothing = [](FanRecord&) {};
  // Each case changes a good record and lists the expected problem numbers in their order. Limits
  // show in pairs: in model 5 with a diameter of 1 a hub of 0.9 gives problem 8 and one of 0.7
  // passes. In model 0 an oversized hub passes until the derating factor is 0, when both 6 and 10
  // appear. A hub exactly as wide as the fan is already a problem in model 1.
  const struct {
    FanRecord record;
    Change change;
    std::vector<uint32_t> problems;
  } cases[] = {{axial(0), [](auto& r) { r.hubDiameter = 3; }, {}},
               {axial(0), [](auto& r) { r.hubDiameter = 3, r.deratingFactor = 0; }, {6, 10}},
               {axial(1), [](auto& r) { r.hubDiameter = 0.2; }, {6}},
               {axial(1), [](auto& r) { r.hubDiameter = -1, r.outerDiameter = 0, r.depth = 0; }, {4, 5}},
               {axial(3), [](auto& r) { r.depth = std::nan(""); }, {7}},
               {axial(5), [](auto& r) { r.outerDiameter = 1, r.hubDiameter = 0.9; }, {8}},
               {axial(5), [](auto& r) { r.outerDiameter = 1, r.hubDiameter = 0.7; }, {}},
               {axial(0), [](auto& r) { r.spreadAngle = 10; }, {}},
               {axial(0), [](auto& r) { r.spreadAngle = 90.01f; }, {9}},
               {rectangular(0, -1), nothing, {2, 3}},
               {rectangular(0.1, 0.2), [](auto& r) { r.spreadAngle = 0, r.inputPower = -1; }, {11}}};
  // Taken by value, since change writes to the record and the table is const.
  for (auto [record, change, problems] : cases) {
    change(record);
    EXPECT_EQ(GOFan(record).validate(), problems) << testing::PrintToString(problems);
  }
  // A fan without a record has problem 1 alone, makes no children and leaves the caller's power as
  // it was, here 7.
  GOFan none;
  double power = 7;
  EXPECT_THAT(none.validate(), ElementsAre(1));
  EXPECT_FALSE(none.getTotalPower(power));
  EXPECT_TRUE(none.children().empty());
  EXPECT_FALSE(none.getLocalBoundingBox().valid);
  EXPECT_EQ(power, 7);
}

TEST(GOFan, GivesOffNoHeatWhileItIsOffOrHasFailed) {
  GOFan fan(axial(GOFan::simple2D));
  // Taken before the edits so that the last check can show the very same object surviving all of
  // them, not just one of equal kind.
  const PRJTransfObj* const source = fan.children().front().get();
  double power = 0;
  // Power goes with the cube of the speed: 10 * 0.5³ = 1.25. Only the total of the fan is derated,
  // not what its heat source holds.
  edit<FanDataSet>(fan, [](FanDataSet& set) { set.deratingFactor.setValue(0.5); });
  EXPECT_TRUE(fan.getTotalPower(power));
  EXPECT_DOUBLE_EQ(power, 1.25);
  EXPECT_EQ(heatOf(fan), 10);  // at nominal speed
  edit<FanDataSet>(fan, [](FanDataSet& set) { set.power.setValue(4); });
  EXPECT_EQ(heatOf(fan), 4);
  // The step is kept to show that undoing the failure brings back the 4 W of the edit before, not
  // the 10 W of the record.
  const auto undo = edit<FanDataSet>(fan, [](FanDataSet& set) { set.fanFailed.setValue(true); });
  EXPECT_FALSE(fan.getTotalPower(power));
  EXPECT_EQ(heatOf(fan), 0);
  applyTo(fan, *undo);
  EXPECT_EQ(heatOf(fan), 4);
  edit<FanDataSet>(fan, [](FanDataSet& set) { set.powerOn.setValue(false); });
  EXPECT_FALSE(fan.getTotalPower(power));
  EXPECT_EQ(heatOf(fan), 0);
  EXPECT_EQ(fan.children().front().get(), source);  // a finished grid refers to it
}

TEST(GOFan, HoldsAttributesOnlyWhileItNeedsThem) {
  TestAttribute metal(AttributeType::material), foam(AttributeType::material), obstacle(AttributeType::resistance),
      finish(AttributeType::surface), paint(AttributeType::radiation);
  PRJTransientP day{TransientAttributeRecord()};
  {
    // The inner block ends the life of the fan and its clone, so that the use counts can be read
    // after both are gone.
    GOFan fan(ObjectRecord(), axial(GOFan::hub2D), &day, &metal);
    // A base material given to the constructor is not reported as the attached material. Attaching
    // foam replaces it as base material, and metal ends with no uses.
    EXPECT_EQ(fan.getAttribute(AttributeType::material), nullptr);
    EXPECT_TRUE(fan.attachAttribute(foam, 3));
    EXPECT_EQ(fan.getBaseMaterial(), &foam);
    EXPECT_EQ(fan.getAttribute(AttributeType::material), &foam);
    EXPECT_EQ(fan.getAttributeOrigin(AttributeType::material), AttributeOrigin::object);
    EXPECT_TRUE(fan.attachAttribute(obstacle));
    EXPECT_TRUE(fan.attachAttribute(paint));
    EXPECT_FALSE(fan.attachAttribute(finish));
    EXPECT_FALSE(fan.detachAttribute(AttributeType::surface));
    EXPECT_FALSE(fan.canAttachAttribute(AttributeType::transient) || fan.canAttachAttribute(AttributeType::thermal));
    EXPECT_EQ(fan.children().back()->getAttribute(AttributeType::radiation), &paint);
    // Each new diameter changes the parts, and the counts below would climb if an earlier set of
    // parts left its uses behind. They must still be 1 after a hundred edits, even though a child
    // answers with paint as well.
    for (int i = 0; i < 100; ++i) {
      edit<FanDataSet>(fan, [i](FanDataSet& set) { set.outerDiameter.setValue(0.3 + i); });
      EXPECT_EQ(fan.children().size(), 3u);
    }
    for (const PRJEntity* used : std::initializer_list<PRJEntity*>{&obstacle, &paint, &day}) {
      EXPECT_EQ(used->getUseCount(), 1u);
    }
    const std::unique_ptr<PRJTransfObj> copy = fan.clone();
    // A clone refers to the same transient and counts as a user of its own, so when the fan lets
    // go of day one use remains.
    EXPECT_EQ(dynamic_cast<GOFan&>(*copy).getFanAttribute()->getTransient(), &day);
    EXPECT_EQ(metal.getUseCount(), 0u);
    EXPECT_TRUE(fan.detachAttribute(AttributeType::transient));
    EXPECT_EQ(day.getUseCount(), 1u);
  }
  for (const PRJEntity* used : std::initializer_list<PRJEntity*>{&foam, &obstacle, &paint, &day}) {
    EXPECT_EQ(used->getUseCount(), 0u);
  }
}

TEST(GOFan, GoesThroughItsRecord) {
  TestAttribute metal(AttributeType::material), foam(AttributeType::material);
  metal.setName("Metal"), foam.setName("Foam");
  FanRecord record = axial(GOFan::deep8Facets);
  record.constructionLengthUnit = 2, record.primitiveLocation = 1, record.noise = 60;
  GOFan fan(ObjectRecord(), record, nullptr, &metal, &foam), other;
  fan.setName("Blower");
  // The assignment goes to a fan made without a record, so what is read from it below can only
  // have come from the other one, name and both materials included.
  other = fan;
  for (const GOFan* one : {&fan, &other}) {
    const FanRecord read = one->getRecord();
    EXPECT_EQ(read.identity.getName(), "Blower");
    EXPECT_EQ(read.fanModel, 3u);
    EXPECT_EQ(read.hubDiameter, 0.05);
    EXPECT_EQ(read.depth, 0.05);
    EXPECT_EQ(read.constructionLengthUnit, 2u);
    EXPECT_EQ(read.primitiveLocation, 1u);
    EXPECT_EQ(read.noise, 60);
    EXPECT_EQ(read.baseMaterial.getName(), "Metal");
    EXPECT_EQ(read.hubMaterial.getName(), "Foam");
  }
}

// The sheet

TEST(GOFan, TakesEverySettingAndGivesItBack) {
  // One round and one rectangular fan, as some settings apply to only one of the two.
  for (const FanRecord& record : {axial(GOFan::deep4Facets), rectangular(0.2, 0.1)}) {
    GOFan fan(record);
    int changes = 0;
    const auto read = [&] { return editsOf<FanDataSet>(fan).read(); };
    const int taken = countUndoneEdits([] { return std::make_unique<FanDataSet>(nullptr); },
                                       [&](FanDataSet& set) { fan.fillDataSet(set); },
                                       [&](FanDataSet& next, FanDataSet& previous) {
                                         // Compares the whole sheet before and after, so changes
                                         // counts the edits that had a visible effect and not the
                                         // calls.
                                         const auto before = read();
                                         zyndata::DataChangeRecord changed;
                                         fan.applyDataSet(next, previous, changed);
                                         changes += read() != before;
                                       },
                                       read, changes);
    // Guards against a run that passes because hardly any setting was taken.
    EXPECT_GT(taken, 40);
  }
}

TEST(GOFan, ChangesBothDiametersInOneEdit) {
  GOFan fan(axial(GOFan::hub2D));
  const auto diameters = [&] { return std::pair(fan.getRecord().hubDiameter, fan.getRecord().outerDiameter); };
  // The values start from 0.05 and 0.2 each time, as every case ends undone. A hub of 0.3 with a
  // diameter of 0.4 fits only if the diameter is taken first, and 0.02 with 0.04 only if the hub
  // is. Both have to be judged together, and a value that does not fit is left out while the other
  // may stay.
  const struct {
    double hub, outer;
    std::pair<double, double> result;
  } cases[] = {{0.3, 0.4, {0.3, 0.4}},
               {0.02, 0.04, {0.02, 0.04}},
               {0.3, 0.2, {0.05, 0.2}},     // the hub does not fit
               {0.05, 0.04, {0.05, 0.2}}};  // nor does the present one
  for (const auto& [hub, outer, result] : cases) {
    const auto undo = edit<FanDataSet>(fan, [&](FanDataSet& set) {
      // Only a value that differs from the present one is stored, so the last two cases hold one
      // changed field each.
      if (outer != 0.2) set.outerDiameter.setStoredValue(outer);
      if (hub != 0.05) set.hubDiameter.setStoredValue(hub);
    });
    EXPECT_EQ(diameters(), result);
    const auto redo = applyTo(fan, *undo);
    EXPECT_EQ(diameters(), std::pair(0.05, 0.2));
    // Does the edit again and undoes it with the step that this returns.
    applyTo(fan, *applyTo(fan, *redo));
    EXPECT_EQ(diameters(), std::pair(0.05, 0.2));
  }
  edit<FanDataSet>(fan, [](FanDataSet& set) { set.lengthX0.setStoredValue(0.1); });  // of a rectangular one
  EXPECT_EQ(diameters(), std::pair(0.05, 0.2));
  edit<FanDataSet>(fan, [](FanDataSet& set) {
    // A hub of 0.18 in a fan of 0.2 is too wide for a square hub, so the choice of model is turned
    // down and the fan keeps its own.
    set.hubDiameter.setStoredValue(0.18);
    set.fanModel.setStoredFromModelValue(GOFan::deep8FacetsSquareHub);
  });
  EXPECT_EQ(fan.getRecord().fanModel, GOFan::hub2D);
}

TEST(GOFan, TakesWhatAnotherChoiceOfTheSameEditAllows) {
  GOFan deep(axial(GOFan::deep8FacetsSquareHub));
  // The hub would be refused under the present model and is allowed by the one chosen in the same
  // edit, so the model has to count first.
  edit<FanDataSet>(deep, [](FanDataSet& set) {
    set.hubDiameter.setStoredValue(0.18);  // too large for a square one
    set.fanModel.setStoredFromModelValue(GOFan::deep8Facets);
  });
  EXPECT_EQ(deep.getRecord().hubDiameter, 0.18);

  FanRecord record = axial(GOFan::simple2D);
  record.powerOn = 0;
  record.flowDirection = 3;  // a swirl, which no rectangular fan makes
  GOFan fan(record);
  edit<FanDataSet>(fan, [](FanDataSet& set) {
    set.fanType.setStoredFromModelValue(1);
    set.flowType.setStoredFromModelValue(1);
  });
  EXPECT_TRUE(fan.isRectangular());
  // The turn comes with the flow type going back to 0. A fan with flow direction 1 does not take a
  // new axis, as the slanted one in a later test shows.
  edit<FanDataSet>(fan, [](FanDataSet& set) {
    set.fanRotatedAbout.setStoredValue(1);
    set.flowType.setStoredFromModelValue(0);
  });
  EXPECT_EQ(fan.getRotation().axis, 1u);
}

TEST(GOFan, ThatBecomesRoundMakesRoomForItself) {
  GOFan fan(rectangular(0.2, 0.1));
  // Has to exist before the edit, since it gathers the messages sent while it lives.
  const ModelMessages messages;
  const auto undo = edit<FanDataSet>(fan, [](FanDataSet& set) { set.fanType.setValue(0); });
  // As a rectangle the fan has an x side of 0.2, which as a hub would not fit into the diameter of
  // 0.1, so the hub becomes 0.05. The user is told once; undo gives the side of 0.2 back, and redo
  // shrinks it again without a second message.
  EXPECT_EQ(fan.getRecord().hubDiameter, 0.05);
  EXPECT_THAT(messages.all, ElementsAre(ModelMessage{19000, 2, 1, std::nullopt}));
  const auto redo = applyTo(fan, *undo);
  EXPECT_EQ(fan.getRecord().hubDiameter, 0.2);
  EXPECT_TRUE(fan.isRectangular());
  applyTo(fan, *redo);
  EXPECT_EQ(fan.getRecord().hubDiameter, 0.05);
  EXPECT_EQ(messages.all.size(), 1u);
}

TEST(GOFan, TurnsAboutItsNewAxisAtOnce) {
  GOFan fan(turned(3, 30), rectangular(0.2, 0.1));
  const auto undo = edit<FanDataSet>(fan, [](FanDataSet& set) {
    EXPECT_EQ(set.fanRotatedAbout.value, 0u);  // the sheet does not know z
    set.fanRotatedAbout.setStoredValue(1);
  });
  // The angle of 30 degrees stays and only the axis changes, so the y side of 0.1 now rises to
  // 0.05. Undo has to bring back axis 3 although the sheet can only show it as 0.
  EXPECT_NEAR(fan.computeGlobalBoundingBox().hi[2], 0.05, 1e-12);
  applyTo(fan, *undo);
  EXPECT_EQ(fan.getRotation().axis, 3u);

  FanRecord angled = rectangular(0.2, 0.1);
  angled.flowDirection = 1;
  GOFan slanted(turned(1, 30), angled);
  // With this flow direction another axis is refused, but giving up the turn is not.
  edit<FanDataSet>(slanted, [](FanDataSet& set) { set.fanRotatedAbout.setStoredValue(2); });
  EXPECT_EQ(slanted.getRotation().axis, 1u);
  edit<FanDataSet>(slanted, [](FanDataSet& set) { set.fanRotatedAbout.setStoredValue(0); });
  EXPECT_EQ(slanted.getRotation().axis, 0u);
}

TEST(GOFan, GivesUpItsTurnForItsHeat) {
  FanRecord record = rectangular(0.2, 0.1);
  record.powerOn = 0;
  GOFan fan(turned(1, 30), record);
  // The fan keeps its rotation while it is round, and it can be switched on then. Made rectangular
  // again it cannot have both, so it drops the turn and keeps the heat; undo finds axis 1 again.
  edit<FanDataSet>(fan, [](FanDataSet& set) { set.fanType.setStoredFromModelValue(0); });
  edit<FanDataSet>(fan, [](FanDataSet& set) { set.powerOn.setValue(true); });
  EXPECT_EQ(heatOf(fan), 10);
  const auto undo = edit<FanDataSet>(fan, [](FanDataSet& set) { set.fanType.setStoredFromModelValue(1); });
  EXPECT_FALSE(fan.isTurned());
  EXPECT_EQ(heatOf(fan), 10);
  const auto redo = applyTo(fan, *undo);
  EXPECT_EQ(fan.getRotation().axis, 1u);
  applyTo(fan, *redo);
  EXPECT_FALSE(fan.isTurned());
}

TEST(GOFan, GivesItsCowlBackTheMaterialOfItsOwn) {
  FakeResolver resolver;
  TestAttribute metal(AttributeType::material), foam(AttributeType::material), glass(AttributeType::material);
  for (TestAttribute* one : {&metal, &foam, &glass}) resolver.addAttribute(AttributeType::material, "Any", one);
  GOFan fan(ObjectRecord(), axial(GOFan::hub2D), nullptr, &metal, &foam);
  // The sheet has one material for the fan, which goes to cowl and hub alike. The step that undoes
  // it must remember two, metal and foam.
  const auto choose = [&](FanDataSet& set) { set.getAttachmentDataSet().material.setAttachment(&glass, false); };
  const auto undo = edit<FanDataSet>(fan, choose, &resolver);
  EXPECT_EQ(fan.getBaseMaterial(), &glass);
  const auto redo = applyTo(fan, *undo, &resolver);
  EXPECT_EQ(fan.getBaseMaterial(), &metal);
  EXPECT_EQ(fan.getHubMaterial(), &foam);
  applyTo(fan, *redo, &resolver);
  EXPECT_EQ(fan.getBaseMaterial(), &glass);
  EXPECT_EQ(fan.getHubMaterial(), &glass);
}

TEST(GOFan, GivesAnotherOneTheMaterialsOfBothItsPieces) {
  FakeResolver resolver;
  TestAttribute metal(AttributeType::material), foam(AttributeType::material);
  for (TestAttribute* one : {&metal, &foam}) resolver.addAttribute(AttributeType::material, "Any", one);
  GOFan fan(ObjectRecord(), axial(GOFan::hub2D), nullptr, &metal, &foam), other(axial(GOFan::hub2D));
  FanDataSet all(&resolver);
  fan.fillDataSet(all);
  // Marks every value as changed, so that all of them are taken by the other fan. The single
  // material of the sheet must not then cover the one of the hub.
  all.markAllModified();
  applyTo(other, all, &resolver);
  EXPECT_EQ(other.getBaseMaterial(), &metal);
  EXPECT_EQ(other.getHubMaterial(), &foam);
}

TEST(GOFan, GivesBackACowlWithoutMaterialAfterTheValuesOfAnotherFan) {
  FakeResolver resolver;
  TestAttribute metal(AttributeType::material), glass(AttributeType::material);
  for (TestAttribute* one : {&metal, &glass}) resolver.addAttribute(AttributeType::material, "Any", one);
  GOFan fan(ObjectRecord(), axial(GOFan::hub2D), nullptr, nullptr, &metal),
      other(ObjectRecord(), axial(GOFan::hub2D), nullptr, &glass, &glass);
  FanDataSet all(&resolver);
  other.fillDataSet(all);
  all.markAllModified();
  std::unique_ptr<FanDataSet> step = applyTo(fan, all, &resolver);
  // Goes back and forth twice, each time with the step returned by the last call, to show that an
  // absent cowl material is carried as faithfully as a present one.
  for (int round = 0; round < 2; ++round) {
    EXPECT_EQ(fan.getBaseMaterial(), &glass);
    EXPECT_EQ(fan.getHubMaterial(), &glass);
    step = applyTo(fan, *step, &resolver);
    EXPECT_EQ(fan.getBaseMaterial(), nullptr);
    EXPECT_EQ(fan.getHubMaterial(), &metal);
    step = applyTo(fan, *step, &resolver);
  }
}

TEST(GOFan, OffersAResistanceInTheMainProduct) {
  FakeResolver resolver;
  resolver.productFacts.mainProduct = true;
  TestAttribute obstacle(AttributeType::resistance), paint(AttributeType::radiation);
  resolver.addAttribute(AttributeType::resistance, "Grille", &obstacle);
  resolver.addAttribute(AttributeType::radiation, "Paint", &paint);
  GOFan fan(axial(GOFan::deep4Facets));
  zyndata::DataChangeRecord changes;
  const auto undo = edit<FanDataSet>(
      fan,
      [&](FanDataSet& set) {
        zyndata::AttachmentDataSet& offered = set.getAttachmentDataSet();
        EXPECT_TRUE(offered.transient.valid && offered.material.valid && offered.resistance.valid);
        EXPECT_FALSE(offered.thermal.valid || offered.surface.valid || offered.surfaceExchange.valid);
        offered.resistance.setAttachment(&obstacle, false);
        offered.radiation.setAttachment(&paint);
      },
      &resolver, &changes);
  EXPECT_EQ(fan.getResistance<TestAttribute>(), &obstacle);
  EXPECT_EQ(fan.children().back()->getAttribute(AttributeType::resistance), &obstacle);
  EXPECT_TRUE(changes.isAttributeChanged(AttributeType::resistance));
  EXPECT_EQ(fan.getAttribute(AttributeType::radiation), &paint);
  applyTo(fan, *undo, &resolver);
  EXPECT_FALSE(fan.hasResistance());
  EXPECT_EQ(fan.getAttribute(AttributeType::radiation), nullptr);

  // A plain location sheet filled from the same fan does not offer a transient; that comes with
  // the sheet of the fan.
  zyndata::LocationDataSet plain(&resolver);
  fan.fillDataSet(plain);
  EXPECT_FALSE(plain.getAttachmentDataSet().transient.valid);
}

TEST(GOFan, ShowsItsCurveWhereverItStands) {
  FakeResolver resolver;
  GOFan fan(axial(GOFan::simple2D));
  // The serial from the resolver ties the fan to its results, so it is set before the sheet is
  // filled. The one point then shown is the operating point of 0.5 and 120.
  fan.setSerial(resolver.addObject(TypeCode::fan, "Fan", &fan));
  resolver.results.volumeFlow = 0.5, resolver.results.pressure = 120;
  FanDataSet set(&resolver);
  fan.fillDataSet(set);
  EXPECT_EQ(set.curve.getGraphProperty().getPoints().size(), 1u);
  fan.addCurvePoint({0.004f, 30});
  // The curve of a sheet that is already filled takes in the added point when it is updated.
  set.curve.update();
  EXPECT_EQ(set.curve.getGraphProperty().getSelectedCurve()->getValues().size(), 3u);
  fan.clearCurve();
  EXPECT_EQ(fan.getFanAttribute()->getCurvePointCount(), 0u);
}

// Sizes

TEST(GOFan, TakesTheSideThatChangesAsItsDiameter) {
  // The side that differs from the present 0.2 becomes the diameter, whichever it is, and its sign
  // is ignored. A side of 0.01 would be smaller than the hub of 0.05, so that size is refused and
  // resize answers false.
  const struct {
    Vector3D size;
    double diameter;
  } cases[] = {{{0.3, 0.2, 0.05}, 0.3}, {{0.2, 0.3, 0.05}, 0.3}, {{-0.3, 0.2, 0.05}, 0.3}, {{0.01, 0.2, 0.05}, 0.2}};
  for (const auto& [size, diameter] : cases) {
    GOFan fan(axial(GOFan::deep8FacetsSquareHub));
    EXPECT_EQ(fan.resize(size), diameter != 0.2);
    EXPECT_EQ(fan.getRecord().outerDiameter, diameter);
    EXPECT_TRUE(fan.isValid());
  }
  GOFan flat(axial(GOFan::simple2D));
  // A size of 0 along z leaves the depth alone. The low x face then moves by -0.1, which makes the
  // fan 0.5 wide, and y follows to 0.5 because the face stays square.
  flat.setGlobalSize({0.4, 0.2, 0}, 0);
  EXPECT_EQ(flat.getRecord().depth, 0.05);
  flat.stretchFaces({-0.1, 0, 0}, {1, Side::low}, {2, Side::low});
  expectBox(flat.getGlobalBox(), {-0.1, 0, 0}, {0.4, 0.5, 0});
}

TEST(GOFan, FitsItsHubToANewSizeOrStaysAsItIs) {
  GOFan fan(axial(GOFan::deep4Facets));
  fan.adjustGlobalSize({0.4, 0.4, 0.1}, 0);
  // The hub becomes 0.8 of the new diameter, 0.8 * 0.4 = 0.32, and does not keep its former
  // quarter.
  EXPECT_DOUBLE_EQ(fan.getRecord().hubDiameter, 0.32);
  EXPECT_EQ(fan.getRecord().outerDiameter, 0.4);
  fan.adjustGlobalSize({0.1, 0.4, 0.4}, 0);  // a hub of 0.32 in a fan of 0.1
  EXPECT_DOUBLE_EQ(fan.getRecord().hubDiameter, 0.32);
  expectBox(fan.getGlobalBox(), {0, 0, 0}, {0.4, 0.4, 0.1});
}

TEST(GOFan, ThatIsTurnedBecomesTheDiagonalOfItsBox) {
  // The same steps with both signs of the angle; with a negative one the face slopes down and its
  // box starts at z = -0.05.
  for (const double sense : {1., -1.}) {
    GOFan fan(turned(1, sense * 30), rectangular(0.3, 0.1));
    fan.setGlobalSize({0.2, 0.1, 0.05}, 0);
    // The y side becomes the diagonal of the box in y and z, about 0.1118, and the angle follows
    // from atan(0.05 / 0.1) = 26.565 degrees. The sign of the turn is kept.
    EXPECT_NEAR(fan.getRecord().outerDiameter, std::hypot(0.1, 0.05), 1e-12);
    EXPECT_NEAR(fan.getRotation().degrees, sense * 26.565, 1e-3);
    const double low = sense > 0 ? 0 : -0.05;
    expectBox(fan.computeGlobalBoundingBox(), {0, 0, low}, {0.2, 0.1, low + 0.05});

    fan.stretchFaces({0, 0.1, 0.02}, {2, Side::high}, {3, Side::high});
    expectBox(fan.computeGlobalBoundingBox(), {0, 0, low}, {0.2, 0.2, low + 0.07});
    fan.stretchFaces({0.05, 0, -0.01}, {1, Side::low}, {3, Side::low});
    expectBox(fan.computeGlobalBoundingBox(), {0.05, 0, low - 0.01}, {0.2, 0.2, low + 0.07});

    const double degrees = fan.getRotation().degrees;
    // The box is 0.15 wide in x, so these moves leave a width of 0 or less. The whole call is
    // refused then, including the valid move of the y face.
    for (const double distance : {0.15, 0.3}) {  // nothing is left, or less
      fan.stretchFaces({distance, 0.1, 0}, {1, Side::low}, {2, Side::high});
      expectBox(fan.computeGlobalBoundingBox(), {0.05, 0, low - 0.01}, {0.2, 0.2, low + 0.07});
      EXPECT_EQ(fan.getRotation().degrees, degrees);
    }
    fan.stretchFaces({1, 0, 0}, {1, Side::low}, {1, Side::high});  // which moves it
    // Both x faces have just moved by 1, to 1.05 and 1.2. Doubling the width of 0.15 from its low
    // end and moving by -1 gives 0.05 to 0.35, and z goes up by 1.
    fan.resizeAndMoveGlobal({2, 1, 1}, {-1, 0, 1});
    expectBox(fan.computeGlobalBoundingBox(), {0.05, 0, low + 0.99}, {0.35, 0.2, low + 1.07});
  }
  GOFan flat(turned(3, 30), rectangular(0.3, 0.1));
  // A face turned about z has no diagonal in a box to follow, so the size is not taken.
  flat.setGlobalSize({1, 1, 1}, 0);
  EXPECT_EQ(flat.getRecord().outerDiameter, 0.1);
}
