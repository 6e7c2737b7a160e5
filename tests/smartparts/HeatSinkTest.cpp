// Heat sinks: where their fins stand, what is wrong with their values, what they are made of, and how they are edited.
#include <gmock/gmock.h>

#include <functional>
#include <numbers>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJResistanceP.h"
#include "attributes/PRJSurfExchP.h"
#include "attributes/PRJSurfaceP.h"
#include "attributes/PRJThermalP.h"
#include "data/DataChangeRecord.h"
#include "hostdata/HeatSinkDataSet.h"
#include "model/GridCollector.h"
#include "model/GridConstIF.h"
#include "smartparts/GOCylinder.h"
#include "smartparts/GOHeatSink.h"
#include "smartparts/PartContents.h"
#include "support/FakeResolver.h"
#include "support/ModelMessages.h"
#include "support/SettingsEdits.h"
#include "support/SheetLayout.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using zyndata::HeatSinkDataSet;
using Edit = std::function<void(HeatSinkRecord&)>;

// A base of 100 by 60 mm with four plates between those at its ends.
HeatSinkRecord plates(const Edit& edit = {}) {
  // With the two at its ends the sink has six fins, and with the base seven children. The end fins
  // have their own settings but are not marked as special, so they look like the inner ones unless
  // an edit changes that.
  HeatSinkRecord record;
  record.baseLength = 0.1, record.baseWidth = 0.06, record.baseThickness = 0.005;
  record.finCount = 4;
  record.fins.finHeight = 0.03, record.fins.finThickness = 0.002;
  record.fins.grooveDepth = 0.002, record.fins.grooveWidth = 0.003;
  record.sharedEndFins = 0;
  // All three sets are filled alike, so a test may switch to shared or separate end fins without
  // setting them up.
  for (EndFinSettings* end : {&record.leftEndFin, &record.rightEndFin, &record.bothEndFins}) {
    *end = {
        .height = 0.02, .thickness = 0.003, .tipThickness = 0.001, .bracketWidth = 0.008, .bracketThickness = 0.002};
  }
  if (edit) edit(record);
  // Has to come after the edit, since the mean thicknesses follow from thickness, tip and shape,
  // which the edit may have changed.
  record.updateMeanThicknesses();
  return record;
}

// Six rows of four pins.
HeatSinkRecord pins(const Edit& edit = {}) {
  // Runs the caller's edit inside the one for plates, so the mean thicknesses are still worked out
  // last. Six rows of four and the base give 25 children.
  return plates([&](HeatSinkRecord& record) {
    record.heatSinkType = 1;
    record.pinRowCount = 6;
    record.fins.pinDepth = 0.004;
    record.fins.pinDiameter = 0.005, record.fins.pinTipDiameter = 0.003;
    if (edit) edit(record);
  });
}

PRJTransfObj& childOf(PRJComposite& part, std::string_view name) {
  for (const auto& child : part.children()) {
    if (child->getName() == name) return *child;
  }
  // Throws when there is no such child, so a wrong name fails the test instead of handing out a
  // dangling reference.
  throw std::out_of_range(std::string(name));
}

struct BondedSink : testing::Test {
  // The materials are declared before the sink, because they must outlive it.
  PRJMaterialP glue = makeMaterial("Glue", 2), copper = makeMaterial("Copper", 400);
  GOHeatSink sink{plates([](HeatSinkRecord& record) { record.fins.fabrication = 1; }), &glue, &copper};
};

}  // namespace

// Layout

TEST(HeatSinkLayout, KeepsAllFinsApartAndOnTheBase) {
  // These three lists are combined into 4 * 4 * 4 = 64 sinks: lanes in the middle, shapes of the
  // fins, and arrangements.
  const Edit lanes[] = {[](HeatSinkRecord&) {}, [](HeatSinkRecord& r) { r.centreGapY = 0.007; },
                        [](HeatSinkRecord& r) { r.centreGapX = 0.009; },
                        [](HeatSinkRecord& r) { r.centreGapX = 0.009, r.centreGapY = 0.007; }};
  const Edit shapes[] = {[](HeatSinkRecord&) {}, [](HeatSinkRecord& r) { r.fins.finStyle = 1, r.leftEndFin.style = 1; },
                         [](HeatSinkRecord& r) { r.fins.pinShape = 1, r.sharedEndFins = 1; },
                         [](HeatSinkRecord& r) { r.fins.pinShape = r.fins.finStyle = r.rightEndFinSpecial = 1; }};
  const Edit arrays[] = {[](HeatSinkRecord&) {}, [](HeatSinkRecord& r) { r.finCount = 0, r.finSetbackLowX = 0.01; },
                         [](HeatSinkRecord& r) { r.heatSinkType = 1, r.pinRowCount = 6; },
                         [](HeatSinkRecord& r) { r.heatSinkType = r.pinArrangement = 1, r.pinRowCount = 4; }};
  // The index is split into three digits. For i = 27 the lane is 27 % 4 = 3, the shape 27 / 4 % 4
  // = 2 and the array 27 / 16 = 1. A failure names i, which leads back to the combination.
  for (std::size_t i = 0; i < std::size(lanes) * std::size(shapes) * std::size(arrays); ++i) {
    SCOPED_TRACE(i);
    const HeatSinkRecord record = pins([&](HeatSinkRecord& r) {
      // Starts from pins to have their sizes in the record, then goes back to plates; the third
      // list may choose pins again, so it has to be applied last.
      r.heatSinkType = 0;
      lanes[i % 4](r), shapes[i / 4 % 4](r), arrays[i / 16](r);
    });
    // The layout is only checked for records that the sink accepts.
    ASSERT_THAT(GOHeatSink(record).validate(), IsEmpty());
    const HeatSinkLayout layout(record);
    EXPECT_EQ(layout.fins.size(), record.countFins());
    constexpr double rounding = 1e-12;
    // lowY starts above any place on the base of 0.06 and highY at its edge, so the fins
    // themselves set both.
    double lowY = 1, highY = 0;
    for (const auto& a : layout.fins) {
      EXPECT_TRUE(a.at.x >= 0 && a.at.x + a.size.x <= record.baseLength + rounding);
      lowY = std::min(lowY, a.at.y), highY = std::max(highY, a.at.y + a.size.y);
      for (const auto& b : layout.fins) {
        const auto overlaps = [&](int axis) {
          return a.at[axis] + a.size[axis] > b.at[axis] + rounding && b.at[axis] + b.size[axis] > a.at[axis] + rounding;
        };
        // Two fins collide only if they overlap in x and y at once. Fins that touch within the
        // rounding do not count, and a fin is not compared with itself.
        EXPECT_FALSE(&a != &b && overlaps(0) && overlaps(1));
      }
    }
    // The outermost fins end flush with both sides of the base, with a lane or without.
    EXPECT_NEAR(lowY, 0, rounding);
    EXPECT_NEAR(highY, record.baseWidth, rounding);
    for (const auto& [axis, start, end, before, after] : layout.gaps) {
      // Gaps name their axis from 1. For axis 1 this gives along = 0 and other = 1, for axis 2 the
      // reverse. A gap runs from the far side of one fin to the near side of the next, and both
      // must stand on the same line across it.
      const int along = axis - 1, other = 2 - axis;
      const auto &from = layout.fins[before], &to = layout.fins[after];
      EXPECT_NEAR(start, from.at[along] + from.size[along], rounding);
      EXPECT_NEAR(end, to.at[along], rounding);
      EXPECT_NEAR(from.at[other], to.at[other], rounding);
      EXPECT_GT(end, start);
    }
  }
}

TEST(HeatSinkLayout, PutsTheRowsOfStaggeredPinsBetweenEachOther) {
  const HeatSinkRecord record =
      pins([](HeatSinkRecord& r) { r.pinArrangement = 1, r.pinRowCount = 4, r.finCount = 5; });
  const HeatSinkLayout layout(record);
  std::vector<int> rows;
  // A pin in column 1 starts a new row and the others add to the last one. The first pin must be
  // in column 1, or rows.back() would have nothing to refer to. The cast gives both branches the
  // type void.
  for (const auto& pin : layout.fins) pin.column == 1 ? rows.push_back(1) : void(++rows.back());
  // Four full rows of five with three rows of four between them, 32 pins in all.
  EXPECT_THAT(rows, ElementsAre(5, 4, 5, 4, 5, 4, 5));
  // Pin 5 is the first of the second row. It is shifted by half a pitch, where the pitch is a gap
  // and a thickness.
  EXPECT_NEAR(layout.fins[5].at.y, (record.getFinGapY() + record.fins.meanFinThickness) / 2, 1e-15);
  EXPECT_EQ(std::ranges::count(layout.gaps, 1, &HeatSinkLayout::Gap::axis), 5);
  EXPECT_EQ(std::ranges::count(layout.gaps, 2, &HeatSinkLayout::Gap::axis), 7);
}

TEST(HeatSink, NamesItsFinsInTheirOrder) {
  GOHeatSink sink(plates([](HeatSinkRecord& r) {
    r.finCount = 2;
    r.firstFinOffset = 0.01;
    r.leftEndFinSpecial = r.leftEndFin.bracket = 1;
  }));
  // The numbers count every fin, those at the ends included. The left one is special and has a
  // name of its own, so counting goes on at 2, and the right one, which is not, becomes number 4.
  // The bracket takes no number.
  EXPECT_THAT(namesOf(sink),
              ElementsAre("HSLeftBracket", "HSLeftFin", "HSInnerFin 2", "HSInnerFin 3", "HSInnerFin 4", "HSBase"));
  EXPECT_EQ(sink.countPrimitives(), 6u);
  // The bracket lies outside the fin: the fin starts at y = 0.01 and the bracket is 0.008 wide, so
  // it begins at 0.002. Its top is level with the fin at 0.005 + 0.02 = 0.025, and with a
  // thickness of 0.002 it begins at z = 0.023.
  EXPECT_TRUE(childOf(sink, "HSLeftBracket").getBoxInParent().equals(ZYNDoubleBox(0, 0.1, 0.002, 0.01, 0.023, 0.025)));
  EXPECT_TRUE(childOf(sink, "HSLeftFin").getBoxInParent().equals(ZYNDoubleBox(0, 0.1, 0.01, 0.013, 0.005, 0.025)));
  EXPECT_TRUE(sink.getBase()->getBoxInParent().equals(ZYNDoubleBox(0, 0.1, 0, 0.06, 0, 0.005)));

  GOHeatSink fresh;
  EXPECT_THAT(fresh.validate(), IsEmpty());
  EXPECT_EQ(fresh.countPrimitives(), 3u);
  EXPECT_EQ(fresh.getRecord().getFinGapY(), 1);
}

TEST(HeatSink, MakesRoundPinsOfCylinders) {
  // Each round pin is a part with solids of its own, so the sink lists 24 cylinders and the base,
  // while the nine solids count as children of the pin.
  GOHeatSink sink(pins([](HeatSinkRecord& r) { r.fins.pinShape = 1, r.fins.pinSegments = 1; }));
  ASSERT_EQ(sink.children().size(), 25u);
  auto& pin = dynamic_cast<GOCylinder&>(*sink.children()[0]);
  EXPECT_STREQ(pin.getName(), "HSInnerFin 1");
  // Half of the pin diameter of 0.005; the box stands on the base, from z = 0.005 up by the height
  // of 0.03.
  EXPECT_EQ(pin.getRecord().radius, 0.0025);
  EXPECT_TRUE(pin.getBoxInParent().equals(ZYNDoubleBox(0, 0.005, 0, 0.005, 0.005, 0.035)));
  EXPECT_EQ(pin.children().size(), 9u);
}

// Checks

TEST(HeatSink, SaysWhatIsWrongWithItsValues) {
  const auto lot = std::numeric_limits<int32_t>::max();
  // Problems are compared in order. Six fins of 0.01 fill the base of 0.06 and leave no gap, hence
  // 1; six pins of 0.02 need 0.12 on a base of 0.1, hence 32. Setbacks of 0.05 on both sides use
  // up the whole length. A lane needs an even number of fins or rows. In the last case the product
  // of the counts goes far beyond 32 bits and must end as problem 0 without any fins being made.
  const struct {
    HeatSinkRecord record;
    std::vector<uint32_t> problems;
  } cases[] = {
      {plates([](auto& r) { r.fins.finThickness = 0.01; }), {1}},
      {plates([](auto& r) { r.fins.fabrication = 1; }), {2}},
      {plates([](auto& r) { r.fins.fabrication = 1, r.fins.grooveDepth = 0; }), {2, 16}},
      {plates([](auto& r) { r.fins.fabrication = 1, r.fins.grooveDepth = 0.005, r.fins.grooveWidth = 0; }),
       {2, 16, 17}},
      {plates([](auto& r) { r.fins.finStyle = 1, r.fins.finTipThickness = 0.0021; }), {14}},
      {pins([](auto& r) { r.fins.finStyle = r.fins.pinShape = 1, r.fins.pinTipDiameter = 0.006; }), {14}},
      {plates([](auto& r) {
         // The bracket may be as thick as base and fin together, 0.005 + 0.02 = 0.025, so 0.026 is
         // too much; the tip of 0.004 is wider than the foot of 0.003.
         r.sharedEndFins = r.bothEndFins.bracket = r.bothEndFins.style = 1;
         r.bothEndFins.bracketThickness = 0.026, r.bothEndFins.tipThickness = 0.004;
       }),
       {30, 20, 31, 26}},
      {pins([](auto& r) { r.fins.pinDepth = 0.02; }), {32}},
      {pins([](auto& r) { r.pinArrangement = 1, r.fins.pinDepth = 0.012, r.fins.finThickness = 0.012; }), {32}},
      {pins([](auto& r) { r.finCount = 3, r.centreGapY = 0.01; }), {33, 34}},
      {pins([](auto& r) { r.finCount = 1; }), {35}},
      {pins([](auto& r) { r.pinRowCount = 3, r.centreGapX = 0.01; }), {36, 37}},
      {pins([](auto& r) { r.pinRowCount = 1; }), {38}},
      {pins([](auto& r) { r.centreGapX = 0.1; }), {32, 41}},
      {plates([](auto& r) { r.centreGapY = 0.06; }), {1, 42}},
      {plates([](auto& r) { r.finSetbackHighX = r.finSetbackLowX = 0.05; }), {43}},
      {plates([](auto& r) { r.finCount = -1; }), {0}},
      {plates([](auto& r) { r.fins.finHeight = -0.001; }), {0}},
      {pins([=](auto& r) { r.pinRowCount = r.finCount = lot, r.fins.pinDepth = r.fins.finThickness = 0; }), {0}},
  };
  for (const auto& [record, problems] : cases) {
    GOHeatSink sink(record);
    EXPECT_EQ(sink.validate(), problems);
    // A sink with problems is empty in every respect, with no children, no primitives and no box.
    // A good record afterwards must bring back all seven children.
    EXPECT_THAT(sink.children(), IsEmpty());
    EXPECT_EQ(sink.countPrimitives(), 0u);
    EXPECT_FALSE(sink.getLocalBoundingBox().valid);
    sink.setFromRecord(plates());
    EXPECT_EQ(sink.children().size(), 7u);
  }
}

TEST(HeatSink, LetsRoundStaggeredPinsComeCloserThanSquareOnes) {
  // Takes the number of steps of a round pin and its diameter. With 0 steps the pin is checked
  // like a square, and with 1000 it comes close to a circle.
  const auto problemsOf = [](int steps, double diameter) {
    return GOHeatSink(pins([=](HeatSinkRecord& r) {
             r.baseLength = r.baseWidth = 1, r.pinRowCount = r.finCount = 5, r.pinArrangement = 1;
             r.fins.pinShape = 1, r.fins.pinSegments = steps, r.fins.pinDiameter = diameter;
           }))
        .validate();
  };
  // Pitch (1 - d) / 4: squares touch at d = 1/9, circles where the diagonal is one diameter.
  const double circles = 1 / (1 + 4 * std::numbers::sqrt2);
  EXPECT_THAT(problemsOf(0, 0.11), IsEmpty());
  EXPECT_THAT(problemsOf(0, 0.112), ElementsAre(32));
  EXPECT_THAT(problemsOf(1000, circles - 0.001), IsEmpty());
  EXPECT_THAT(problemsOf(1000, circles + 0.001), ElementsAre(32));
}

TEST(HeatSink, IsResizedByItsBaseAndItsInnerFins) {
  GOHeatSink sink(plates([](HeatSinkRecord& r) {
    r.leftEndFinSpecial = r.rightEndFinSpecial = r.leftEndFin.bracket = r.rightEndFin.bracket = 1;
    r.leftEndFin.height = 0.04;
  }));
  // The brackets stick out by 0.008 on either side of the base, and the left fin of 0.04 is the
  // highest part, 0.045 with the base.
  EXPECT_TRUE(sink.getLocalBoundingBox().equals(ZYNDoubleBox(0, 0.1, -0.008, 0.068, 0, 0.045)));
  // The sign of a side is ignored. The brackets keep their width, so a total of 0.096 leaves 0.096
  // - 2 * 0.008 = 0.08 for the base. The height of 0.045 is what the sink already has, so the
  // inner fins stay at 0.03.
  EXPECT_TRUE(sink.resize({0.2, -0.096, 0.045}));
  const HeatSinkRecord wide = sink.getRecord();
  EXPECT_EQ(wide.baseLength, 0.2);
  EXPECT_DOUBLE_EQ(wide.baseWidth, 0.08);
  EXPECT_EQ(wide.fins.finHeight, 0.03);
  // The first is lower than the base is thick, and the second leaves only 0.004 between the
  // brackets. Both must leave the record as it was.
  for (const Vector3D& size : {Vector3D{0.2, 0.096, 0.004}, Vector3D{0.2, 0.02, 0.045}}) {
    EXPECT_FALSE(sink.resize(size));
    EXPECT_EQ(sink.getRecord(), wide);
  }
  // A new height goes to the inner fins: 0.055 less the base of 0.005 gives 0.05.
  EXPECT_TRUE(sink.resize({0.2, 0.096, 0.055}));
  EXPECT_DOUBLE_EQ(sink.getRecord().fins.finHeight, 0.05);
}

TEST(HeatSink, IsAsLargeAsItsBlockInTheCompactModel) {
  GOHeatSink sink(plates([](HeatSinkRecord& r) {
    r.modelingMethod = r.leftEndFinSpecial = r.leftEndFin.bracket = 1;
    r.leftEndFin.height = 0.04;
  }));
  // The compact model is a block on the base. A higher end fin and its bracket do not count, so
  // the box ends at 0.005 + 0.03, and the whole width goes to the base when it is resized.
  EXPECT_TRUE(sink.getLocalBoundingBox().equals(ZYNDoubleBox(0, 0.1, 0, 0.06, 0, 0.035)));
  EXPECT_TRUE(sink.resize({0.1, 0.08, 0.045}));
  EXPECT_DOUBLE_EQ(sink.getRecord().baseWidth, 0.08);
  EXPECT_DOUBLE_EQ(sink.getRecord().fins.finHeight, 0.04);
}

TEST(HeatSink, HasABaseInProportionWhenItIsFitted) {
  GOHeatSink sink(plates());
  sink.adjustGlobalSize({0.2, 0.06, 0.1}, 0);
  // Fitting makes the base 0.05 of its width thick, 0.05 * 0.06 = 0.003, and the fins take the
  // rest of the height, 0.1 - 0.003 = 0.097. A plain resize keeps the thickness.
  EXPECT_DOUBLE_EQ(sink.getRecord().baseThickness, 0.003);
  EXPECT_DOUBLE_EQ(sink.getRecord().fins.finHeight, 0.097);
  const HeatSinkRecord before = sink.getRecord();
  sink.adjustGlobalSize({0.2, 0.005, 0.1}, 0);  // too narrow for its fins
  EXPECT_EQ(sink.getRecord(), before);
  // Sides of 0 are left as they are, so only the length changes.
  sink.adjustGlobalSize({0.3, 0, 0}, 0);
  EXPECT_DOUBLE_EQ(sink.getRecord().baseThickness, 0.003);
  EXPECT_EQ(sink.getRecord().baseLength, 0.3);

  GOHeatSink turned(plates());
  // At 45 degrees width and length both add to the extent in y, so the base has to be worked out
  // from the box, and its thickness still goes with its own width.
  turned.rotateAboutLine({0, 0, 1}, {}, 45);
  turned.adjustGlobalSize({0.2, 0.2, 0.1}, 0);
  EXPECT_NEAR(turned.getRecord().baseThickness, 0.05 * turned.getRecord().baseWidth, 1e-9);
  EXPECT_NEAR(turned.computeGlobalExtentBox().size().y, 0.2, 1e-9);
}

// The grid

namespace {

// For each region the direction, the extent along it and the least number of cells.
struct CellRegions final : GridCollector {
  void insertPoint(const Vector3D&) override {}
  bool addBoxFaces(const ZYNDoubleBox&, KeyPointCreator*) override { return false; }
  void applyBoxConstraints(const ZYNDoubleBox& box, const std::array<GridConstIF*, 3>& constraints,
                           GridSpace*) override {
    // Axes without a constraint are passed over, and a constraint without a least number is noted
    // as 0.
    for (std::size_t i = 0; i < 3; ++i) {
      if (!constraints[i]) continue;
      regions.emplace_back(i, box.lo[i], box.hi[i], constraints[i]->getMinimumNumber().value_or(0));
      // Once false it stays false. Each region has to be flat, at the top of the base, where z =
      // 0.005.
      areOnBase = areOnBase && nearlyEqual(box.lo[2], 0.005) && nearlyEqual(box.hi[2], 0.005);
    }
  }

  std::vector<std::tuple<std::size_t, double, double, uint32_t>> regions;
  bool areOnBase = true;
};

}  // namespace

TEST(HeatSink, AsksForCellsInEachGap) {
  GOHeatSink sink(plates([](HeatSinkRecord& r) { r.gapCellCount = 3; }));
  CellRegions found;
  sink.addGridConstraintsToCollector(&found);
  EXPECT_TRUE(found.areOnBase);
  // Six fins leave five gaps. Their thicknesses take 6 * 0.002 = 0.012 of the width of 0.06, so
  // each gap is 0.048 / 5 = 0.0096 wide and the first begins behind the left fin.
  ASSERT_EQ(found.regions.size(), 5u);
  const auto [direction, low, high, cells] = found.regions[0];
  EXPECT_EQ(direction, 1u);
  EXPECT_DOUBLE_EQ(low, 0.002);
  EXPECT_DOUBLE_EQ(high, 0.002 + 0.048 / 5);
  EXPECT_EQ(cells, 3u);

  // Neither a sink that asks for no cells, nor one with problems, nor a call without collector may
  // add a region, so the number stays at five.
  sink.setFromRecord(plates());
  sink.addGridConstraintsToCollector(&found);
  sink.setFromRecord(plates([](HeatSinkRecord& r) { r.finCount = -1, r.gapCellCount = 3; }));
  sink.addGridConstraintsToCollector(&found);
  sink.addGridConstraintsToCollector(nullptr);
  EXPECT_EQ(found.regions.size(), 5u);
  EXPECT_TRUE(sink.isDecomposableForGrid());
}

// Bonded fins

TEST_F(BondedSink, StandsOnGlue) {
  EXPECT_THAT(sink.validate(), IsEmpty());
  PRJTransfObj& fin = childOf(sink, "HSInnerFin 3");
  EXPECT_EQ(fin.getAttribute(AttributeType::material), &copper);
  // Face 6 is the underside of the fin, the one on the base, and 5 the opposite one, which gets no
  // contact resistance.
  const auto* contact = fin.getAttributeAs<PRJSurfaceP>(AttributeType::surface, 6);
  ASSERT_TRUE(contact);
  EXPECT_STREQ(contact->getName(), "Contact Resistance");
  // The groove of 0.003 leaves 0.001 for glue beside the fin of 0.002, and the last factor is the
  // conductivity of the glue. The result is 0.000125.
  EXPECT_FLOAT_EQ(contact->getRSurfSolid(), 0.002 * 0.001 / (4 * 0.002 * 2));
  EXPECT_EQ(fin.getAttribute(AttributeType::surface, 5), nullptr);
  // The fin material belongs to the fins alone; the base does not take it over.
  EXPECT_EQ(sink.getBase()->getAttribute(AttributeType::material), nullptr);
  EXPECT_EQ(sink.getRecord().adhesive, glue.getIdentity());

  // Round pins hand it on to the solids that they are made of.
  HeatSinkRecord round = pins([](HeatSinkRecord& r) { r.fins.fabrication = r.fins.pinShape = 1; });
  // The groove has to be wider than the pin of 0.005, or the sink would not be valid.
  round.fins.grooveWidth = 0.006;
  sink.setFromRecord(round);
  ASSERT_TRUE(sink.isValid());
  const auto& solid = sink.children()[0]->asComposite()->children()[0];
  EXPECT_EQ(solid->getAttribute(AttributeType::material), &copper);
  EXPECT_TRUE(solid->getAttribute(AttributeType::surface, 6));
}

TEST_F(BondedSink, NeedsAnAdhesiveThatConductsThePlainWay) {
  // Each round has one fault only: an isotropic material that does not conduct, or one that
  // conducts with 2 but is orthotropic.
  for (const float conductivity : {0.f, 2.f}) {
    MaterialAttributeRecord record;
    initMaterialRecord(record, "Other");
    record.conductivityType = conductivity > 0 ? ConductivityType::orthotropic : ConductivityType::isotropic;
    record.conductivity = conductivity;
    PRJMaterialP other(record);
    sink.setFromRecord(sink.getRecord(), &other);
    EXPECT_THAT(sink.validate(), ElementsAre(3));
    // Puts the glue back before other goes out of scope, since the sink refers to it until then.
    sink.setFromRecord(sink.getRecord(), &glue);
    EXPECT_TRUE(sink.isValid());
  }
}

TEST_F(BondedSink, LeavesNoAttributeBehindHoweverOftenItsModelChanges) {
  // Has the parts made first, so that the count taken next includes the uses by the fins.
  sink.children();
  const uint32_t uses = copper.getUseCount();
  for (int i = 0; i < 100; ++i) {
    HeatSinkRecord record = sink.getRecord();
    // Switches between the compact model with five children and the full one with seven. Each
    // switch throws parts away, and the count of copper must not move.
    record.modelingMethod = i % 2 == 0;
    sink.setFromRecord(record);
    EXPECT_EQ(sink.children().size(), i % 2 == 0 ? 5u : 7u);
    EXPECT_EQ(copper.getUseCount(), uses);
  }
}

TEST(HeatSink, TakenApartIsAnAssemblyWithAttributesOfItsOwn) {
  PRJMaterialP glue = makeMaterial("Glue", 2), copper = makeMaterial("Copper", 400);
  for (const bool isCompact : {false, true}) {
    auto sink = std::make_unique<GOHeatSink>(
        plates([=](HeatSinkRecord& r) { r.fins.fabrication = 1, r.modelingMethod = isCompact; }), &glue, &copper);
    const auto pieces = sink->decompose();
    // The sink goes before its pieces are looked at, so these must hold on their own, together
    // with the attributes handed over beside them.
    sink.reset();
    ASSERT_TRUE(pieces.assembly);
    EXPECT_EQ(pieces.attributes.size(), isCompact ? 3u : 1u);  // exchange, fins, loss; or the glue
    PRJAssembly& parts = *pieces.assembly;
    if (isCompact) {
      EXPECT_STREQ(childOf(parts, "HSBase").getAttributeAs<PRJSurfExchP>(AttributeType::surfaceExchange, 5)->getName(),
                   "HeatSink");
      // The faces share one resistance, which is why the list holds three attributes and not one
      // for each face.
      EXPECT_EQ(childOf(parts, "XLowFace").getAttribute(AttributeType::resistance),
                childOf(parts, "ZHighFace").getAttribute(AttributeType::resistance));
    } else {
      PRJTransfObj& fin = childOf(parts, "HSInnerFin 1");
      EXPECT_EQ(fin.getAttribute(AttributeType::material), &copper);
      // The contact resistance on the fins is the very object in the list, so the list has to live
      // as long as the assembly is used.
      EXPECT_EQ(fin.getAttribute(AttributeType::surface, 6), pieces.attributes[0].get());
    }
  }
}

// Each pin is a part itself, and its solids count with it.
TEST(HeatSink, TakenApartSharesOutTheFlowOverRoundPins) {
  ThermalAttributeRecord record;
  record.thermalModel = ThermalModel::totalPower;
  record.totalPower = 5;
  PRJThermalP flow(record);
  GOHeatSink sink(pins([](HeatSinkRecord& r) { r.fins.pinShape = 1; }));
  sink.attachAttribute(flow);
  const GOGenericObject::Pieces pieces = sink.decompose();
  double sum = 0;
  // Each piece gets a part of the 5 W that is more than 0, the base included, and together they
  // give the whole again. The powers are floats, hence the tolerance.
  for (const auto& piece : pieces.assembly->children()) {
    const float power = piece->getAttribute(AttributeType::thermal)->getPower();
    EXPECT_GT(power, 0);
    sum += power;
  }
  EXPECT_NEAR(sum, 5, 1e-5);
}

// The compact model

TEST(CompactHeatSink, IsAPorousBlock) {
  // The two inner fins and the two at the ends are each 0.01 thick and take 0.04 of the width of
  // 0.1. That leaves 0.6 of it open, in three gaps of 0.02, and the length scale of 0.04 is twice
  // a gap.
  GOHeatSink sink(plates([](HeatSinkRecord& r) {
    r.modelingMethod = 1;
    r.baseWidth = 0.1, r.finCount = 2;
    r.fins.finThickness = 0.01;
  }));
  EXPECT_THAT(namesOf(sink), ElementsAre("HSFins", "XLowFace", "XHighFace", "ZHighFace", "HSBase"));
  EXPECT_EQ(sink.countPrimitives(), 5u);
  const auto resistanceOf = [&](const char* name) {
    return childOf(sink, name).getAttributeAs<PRJResistanceP>(AttributeType::resistance);
  };
  const PRJResistanceP& fins = *resistanceOf("HSFins");
  EXPECT_STREQ(fins.getName(), "Fin Resistance");
  for (const uint32_t direction : {1, 3}) {
    EXPECT_FLOAT_EQ(fins.getFreeAreaRatio(direction), 0.6f);
    EXPECT_FLOAT_EQ(fins.getLengthScale(direction), 0.04f);
    EXPECT_FLOAT_EQ(fins.getCoeffA(direction), 1900);
    EXPECT_FLOAT_EQ(fins.getCoeffB(direction), 5);
  }
  // Air cannot pass through the plates, so the direction across them is closed.
  EXPECT_EQ(fins.getFreeAreaRatio(2), 0);
  const PRJResistanceP& loss = *resistanceOf("XLowFace");
  EXPECT_FLOAT_EQ(loss.getCoeffA(3), 0.3392f);
  // One object serves all three faces, so a change to it would reach each of them.
  EXPECT_EQ(&loss, resistanceOf("XHighFace"));
  EXPECT_EQ(&loss, resistanceOf("ZHighFace"));
  EXPECT_EQ(childOf(sink, "ZHighFace").getCollapseDirection(), 3);

  SurfaceExchangeAttributeRecord exchange;
  const auto topOfBase = [&] {
    return childOf(sink, "HSBase").getAttributeAs<PRJSurfExchP>(AttributeType::surfaceExchange, 5);
  };
  topOfBase()->toRecord(exchange);
  // Wetted area divided by the volume of the block. Each of the four fins has a perimeter of 2 *
  // (0.1 + 0.01) = 0.22 over the height of 0.03. The tops of the fins and the free base add up to
  // the footprint of 0.01, and the volume is 0.01 * 0.03. This gives about 121.3.
  EXPECT_FLOAT_EQ(exchange.wettedAreaVolumeTransferRatio, (0.22 * 4 + 0.01 / 0.03) / 0.01);
  EXPECT_FLOAT_EQ(exchange.auxiliaryValue, 0.04f);

  // What a user attaches to the sink counts on its other faces.
  PRJSurfExchP own{SurfaceExchangeAttributeRecord()};
  // The top of the base, face 5, keeps the exchange that stands for the fins; the attached one is
  // used on the others. Detaching it must not take away the one on top.
  sink.attachAttribute(own);
  EXPECT_STREQ(topOfBase()->getName(), "HeatSink");
  EXPECT_EQ(childOf(sink, "HSBase").getAttribute(AttributeType::surfaceExchange, 1), &own);
  sink.detachAttribute(AttributeType::surfaceExchange);
  EXPECT_STREQ(topOfBase()->getName(), "HeatSink");
}

TEST(CompactHeatSink, LetsAirThroughPinsOnAllSides) {
  GOHeatSink sink(pins([](HeatSinkRecord& r) { r.modelingMethod = 1; }));
  // Unlike plates, pins let air through across the rows, so faces at both ends of y are added.
  EXPECT_THAT(namesOf(sink),
              ElementsAre("HSFins", "XLowFace", "XHighFace", "ZHighFace", "YHighFace", "YLowFace", "HSBase"));
  const auto openAt = [&](const char* name) {
    return childOf(sink, name).getAttributeAs<PRJResistanceP>(AttributeType::resistance)->getFreeAreaRatio(3);
  };
  EXPECT_FLOAT_EQ(openAt("XHighFace"), 1);
  // The 24 pins of 0.002 by 0.004 cover 0.000192 of the base of 0.006, which leaves 0.968 open at
  // the top. Seen along y, six pins of 0.004 cover 0.024 of the length of 0.1, hence 0.76 below.
  EXPECT_FLOAT_EQ(openAt("ZHighFace"), 1 - 24 * 0.002 * 0.004 / 0.006);
  EXPECT_FLOAT_EQ(openAt("YLowFace"), 0.76f);
  EXPECT_EQ(openAt("YHighFace"), openAt("YLowFace"));

  HeatSinkRecord flat;
  flat.modelingMethod = 1;
  SurfaceExchangeAttributeRecord exchange;
  GOHeatSink fresh(flat);
  childOf(fresh, "HSBase").getAttributeAs<PRJSurfExchP>(AttributeType::surfaceExchange, 5)->toRecord(exchange);
  EXPECT_EQ(exchange.wettedAreaVolumeTransferRatio, 4);
}

TEST(CompactHeatSink, IsAsOpenWithALaneInItsMiddle) {
  // A lane only moves the fins closer together. Their number and thickness stay, so the open share
  // must be that without a lane, for plates and pins alike.
  for (const auto make : {plates, pins}) {
    const auto openWith = [=](double lane) {
      GOHeatSink sink(make([=](HeatSinkRecord& r) { r.modelingMethod = 1, r.centreGapX = r.centreGapY = lane; }));
      const auto& fins = *childOf(sink, "HSFins").getAttributeAs<PRJResistanceP>(AttributeType::resistance);
      return std::pair(fins.getFreeAreaRatio(1), fins.getFreeAreaRatio(2));
    };
    const auto [alongX, alongY] = openWith(0.01);
    EXPECT_FLOAT_EQ(alongX, openWith(0).first);
    EXPECT_FLOAT_EQ(alongY, openWith(0).second);
  }
}

// Settings

namespace {

struct EditedSink : testing::Test {
  FakeResolver project;
  GOHeatSink sink{plates()};
  zyndata::DataChangeRecord changes;

  std::unique_ptr<HeatSinkDataSet> apply(HeatSinkDataSet& next) {
    // Applying a sheet writes the former settings into previous, which makes it the step that
    // undoes the edit. The record of changes is emptied first and tells of the last edit alone.
    auto previous = std::make_unique<HeatSinkDataSet>(&project);
    changes = {};
    sink.applyDataSet(next, *previous, changes);
    return previous;
  }
  std::unique_ptr<HeatSinkDataSet> edit(const std::function<void(HeatSinkDataSet&)>& change) {
    HeatSinkDataSet next(&project);
    // The sheet starts with the present settings, so that only what the test changes is different.
    sink.fillDataSet(next);
    change(next);
    return apply(next);
  }
};

}  // namespace

TEST_F(EditedSink, TakesBackEveryChange) {
  // Both types start from the same record with the sizes of pins, so the settings of either are
  // filled with valid values.
  for (const uint32_t type : {0, 1}) {
    sink.setFromRecord(pins([=](HeatSinkRecord& r) { r.heatSinkType = type; }));
    int told = 0;
    const auto make = [this] { return std::make_unique<HeatSinkDataSet>(&project); };
    const auto fill = [this](HeatSinkDataSet& set) { sink.fillDataSet(set); };
    const auto take = [&](HeatSinkDataSet& next, HeatSinkDataSet& previous) {
      changes = {};
      sink.applyDataSet(next, previous, changes);
      // Adds only the edits that the change record reports; together with the values read, this
      // shows whether an edit that took effect was also told.
      told += changes.hasFlag18Or0Or1();
    };
    const auto read = [this] {
      // Read as one tuple, so that an edit counts as undone only if the record, the number of
      // children, the state and the place are all back.
      const HeatSinkRecord record = sink.getRecord();
      return std::tuple(record, sink.children().size(), sink.state.deactivated, sink.state.localizedGrid,
                        sink.state.lengthUnit, sink.getRelativeOrigin().x, sink.getRelativeOrigin().y,
                        sink.getRelativeOrigin().z);
    };
    EXPECT_GE(countUndoneEdits(make, fill, take, read, told), 59);
  }
}

TEST_F(EditedSink, ShowsWhatApplies) {
  HeatSinkDataSet set(&project);
  HeatSinkRecord shared = plates();
  // The sheet has no group for shared end fins. Filling it turns them into a left and a right one
  // with the same values, as the check on the record shows.
  shared.sharedEndFins = 1;
  sink.setFromRecord(shared);
  sink.fillDataSet(set);
  EXPECT_THAT(
      groupsShownOn(set, "HeatSink"),
      ElementsAre("constructionData: heatSinkType modelingMethod baseLength baseWidth baseThickness fabrication",
                  "plateFins: finCount finHeight finStyle finThickness finCentreGap finSetbackLowX "
                  "finSetbackHighX finGapCells finCells",
                  "endFins: firstFinOffset lastFinOffset leftEndFinSpecial rightEndFinSpecial",
                  "leftEndFin: height style thickness bracket", "rightEndFin: height style thickness bracket"));
  EXPECT_EQ(sink.getRecord().leftEndFin, shared.bothEndFins);
  EXPECT_FALSE(set.getAttachmentDataSet().thermal.valid || set.getAttachmentDataSet().surface.valid);
  EXPECT_TRUE(set.getAttachmentDataSet().surfaceExchange.valid && set.getAttachmentDataSet().material.valid);

  HeatSinkDataSet ofPins(&project);
  // With pins the sheet shows groups for pin and array in place of those for fins and their ends,
  // and the list is complete for the compact model too.
  sink.setFromRecord(pins([](HeatSinkRecord& r) { r.fins.pinShape = r.fins.finStyle = r.modelingMethod = 1; }));
  sink.fillDataSet(ofPins);
  EXPECT_THAT(
      groupsShownOn(ofPins, "HeatSink"),
      ElementsAre("constructionData: heatSinkType modelingMethod baseLength baseWidth baseThickness fabrication",
                  "pins: pinHeight pinShape pinStyle pinSteps pinBaseDiameter pinTipDiameter",
                  "pinArray: pinArrangement pinRowCount pinsPerRow pinCentreGapX pinCentreGapY"));
}

TEST_F(EditedSink, KeepsAnImpossibleValueAndTellsOfIt) {
  sink.setFromRecord(pins());
  const ModelMessages messages;
  const auto previous = edit([](HeatSinkDataSet& set) {
    // Three pins in a row cannot leave a lane in their middle, so the edit makes the sink
    // impossible. The values are kept all the same, the two problems are told in order, and the
    // sink has no children until they are put right.
    set.pinsPerRow.setValue(3);
    set.pinCentreGapY.setValue(0.001);
  });
  EXPECT_THAT(messages.all, ElementsAre(ModelMessage{19000, 1, 1, {}}, ModelMessage{19000, 1, 2, {}}));
  EXPECT_EQ(sink.getRecord().finCount, 3);
  EXPECT_THAT(sink.children(), IsEmpty());
  // An edit that does not touch the problem must not tell of it again, and neither must the undo
  // that solves it.
  edit([](HeatSinkDataSet& set) { set.name.setValue("Cooler"); });
  apply(*previous);
  EXPECT_EQ(messages.all.size(), 2u);
  EXPECT_EQ(sink.children().size(), 25u);
}

TEST_F(EditedSink, FitsItsBracketsToAThinnerBase) {
  HeatSinkRecord record = plates([](HeatSinkRecord& r) {
    r.leftEndFinSpecial = r.leftEndFin.bracket = 1;
    // Just the limit: base and fin are 0.005 + 0.02 high. With a base of 0.003 only 0.023 is left,
    // so the bracket is cut to that.
    r.leftEndFin.bracketThickness = 0.025;
  });
  sink.setFromRecord(record);
  const auto previous = edit([](HeatSinkDataSet& set) { set.baseThickness.setValue(0.003); });
  EXPECT_DOUBLE_EQ(sink.getRecord().leftEndFin.bracketThickness, 0.023);
  // The limit rises to 0.024, but the bracket does not grow again by itself. Only undo, which
  // remembers the former value, gives 0.025 back.
  edit([](HeatSinkDataSet& set) { set.baseThickness.setValue(0.004); });
  EXPECT_DOUBLE_EQ(sink.getRecord().leftEndFin.bracketThickness, 0.023);
  apply(*previous);
  EXPECT_EQ(sink.getRecord().leftEndFin.bracketThickness, 0.025);
}

TEST_F(EditedSink, KeepsTheMaterialThatIsChosenWithTheBond) {
  PRJMaterialP glue = makeMaterial("Glue", 2), copper = makeMaterial("Copper", 400);
  project.addAttribute(AttributeType::material, "Glue", &glue);
  project.addAttribute(AttributeType::material, "Copper", &copper);
  // Each step is named after the state it leads back to: this one to the sink without bond, and
  // the one below to the bonded sink.
  const auto unbonded = edit([&](HeatSinkDataSet& set) {
    set.fabrication.setValue(1);
    // Fin material and glue belong to a bonded sink alone, so they can only be taken together with
    // the bond chosen in this edit. Giving up the bond drops both and releases their uses.
    set.finMaterial.setAttachment(&copper, false);
    set.adhesiveMaterial.setAttachment(&glue, false);
  });
  EXPECT_EQ(sink.getFinMaterial(), &copper);
  EXPECT_TRUE(sink.isValid());
  EXPECT_TRUE(changes.isAttributeChanged(AttributeType::material));
  const auto bonded = edit([](HeatSinkDataSet& set) { set.fabrication.setValue(0); });
  EXPECT_EQ(sink.getFinMaterial(), nullptr);
  EXPECT_EQ(glue.getUseCount(), 0u);
  // The step finds the materials again through the resolver, where they were registered above.
  apply(*bonded);
  EXPECT_EQ(sink.getAdhesiveMaterial(), &glue);
  apply(*unbonded);
  EXPECT_EQ(copper.getUseCount(), 0u);
}
