/*
 * Tests the settings of a fan through their cycle: an object fills a data set, an edit goes into
 * the set, and applying it changes the object and yields a second set that undoes the change.
 * TestFan plays the object, and its exchange function names the fields for both directions.
 * Choices and limits depend on one another, so updateVisibility has to run after a change before
 * visibility or reasons are read; the helper shown does this itself. The curve tests add charts
 * whose points come from the specified curve or from the solver's results.
 */
#include <gmock/gmock.h>

#include "attributes/OrderedCurve.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/CapacityCurveDataSet.h"
#include "datasets/FanDataSet.h"
#include "files/ProductConfig.h"
#include "support/FakeResolver.h"
#include "support/ModelMessages.h"
#include "support/ModelObjects.h"
#include "support/SettingText.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

using namespace zyndata;
using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;
using testing::Not;
using testing::Pair;

namespace {

// Picks the fan's settings by an id from 147 to 199. Read-only settings don't count as shown.
std::vector<std::string_view> shown(FanDataSet& fan) {
  fan.updateVisibility();
  std::vector<Property*> all;
  fan.getProperties(all);
  std::vector<std::string_view> keys;
  for (const Property* setting : all) {
    if (setting->propertyId >= 147 && setting->propertyId < 200 && setting->visibility == Visibility::shown) {
      keys.push_back(setting->key.name);
    }
  }
  return keys;
}

// An empty result means that the entry can be chosen. The entry is a position and must lie within
// the list; it isn't a model value.
std::string_view reasonOf(const EnumValue& choice, unsigned entry) {
  const EnumValueEntry& value = choice.getValueList()[entry];
  return value.available ? "" : value.unavailableReason;
}

// The rows that a fan's own list will have.
struct TestFan : TestBlock {
  // hubDiameter and lengthX0 exchange the same number, first, because a shape shows it under one
  // name or the other. An edit under one name is read back under the other.
  void exchange(Exchange& x, DataSet& all) override {
    if (auto* const set = dynamic_cast<FanDataSet*>(&all)) {
      x(set->fanType, type, Change::parameter);
      x(set->hubDiameter, first, Change::geometry);
      x(set->lengthX0, first, Change::geometry);
      x(set->flowSpecification, flow, Change::parameter);
      x(set->deratingFactor, derating, Change::parameter);
      x(set->curve, curve, Change::parameter);
    }
    // The base exchange also runs for a set of another type, for which the fan's own rows are
    // skipped.
    TestBlock::exchange(x, all);
  }
  std::unique_ptr<FanDataSet> sheet(AttributeResolver* resolver = nullptr) {
    auto set = std::make_unique<FanDataSet>(resolver);
    fillDataSet(*set);
    return set;
  }
  // Applies next to the fan and returns the set that undoes it: previous starts empty and receives
  // the old values. The call needs a record, but its content isn't looked at.
  std::unique_ptr<FanDataSet> take(FanDataSet& next) {
    auto previous = std::make_unique<FanDataSet>(nullptr);
    DataChangeRecord record;
    applyDataSet(next, *previous, record);
    return previous;
  }
  int type = 0, flow = 0;
  double first = 0.04, derating = 1;
  OrderedCurve curve;
};

}  // namespace

TEST(FanDataSet, ShowsItsSizesUnderTheNamesOfItsShape) {
  TestFan fan;
  const auto axial = fan.sheet();
  axial->fanModel.initFromModelValue(2);
  EXPECT_THAT(shown(*axial), IsSupersetOf({"hubDiameter", "outerDiameter", "fanDepth", "fanModel"}));
  EXPECT_THAT(shown(*axial), Not(Contains("lengthX0")));
  axial->fanType.setValue(1);
  // The fan was of type 0 before this call, so undo can carry that type back at the end of the
  // test.
  const auto undo = fan.take(*axial);

  const auto rectangular = fan.sheet();
  EXPECT_THAT(shown(*rectangular), IsSupersetOf({"lengthX0", "lengthY0", "fanRotatedAbout"}));
  EXPECT_THAT(shown(*rectangular), Not(testing::AnyOf(Contains("hubDiameter"), Contains("fanAngle"))));
  EXPECT_EQ(rectangular->lengthX0.value, 0.04);
  rectangular->lengthX0.setValue(0.05);
  fan.take(*rectangular);
  EXPECT_EQ(fan.sheet()->hubDiameter.value, 0.05);
  fan.take(*undo);
  EXPECT_EQ(fan.type, 0);
}

// Choices exclude each other in both directions: a rectangular fan rules out swirl, and swirl
// rules out the rectangular shape. Rotation and angled flow do the same to each other.
TEST(FanDataSet, SaysWhyAChoiceIsRuledOut) {
  FanDataSet fan(nullptr);
  fan.fanType.initFromModelValue(1);
  fan.updateVisibility();
  EXPECT_EQ(reasonOf(fan.flowType, 2), "swirlRectangular");
  EXPECT_EQ(reasonOf(fan.flowType, 1), "");
  fan.fanRotatedAbout.initFromModelValue(2);
  EXPECT_THAT(shown(fan), Contains("fanAngle"));
  EXPECT_EQ(reasonOf(fan.flowType, 1), "angledRotatedAbout");
  // In this state powerOn can be seen but not edited. Further down it is switched on, and the
  // power settings appear with it.
  EXPECT_EQ(fan.powerOn.visibility, Visibility::readOnly);

  fan.fanType.setValue(0);
  fan.flowType.initFromModelValue(3);
  fan.powerOn.setValue(true);
  EXPECT_THAT(shown(fan), IsSupersetOf({"powerOn", "power", "deratedPower", "swirlModel", "swirlSpeed"}));
  EXPECT_THAT(reasonOf(fan.fanType, 1), testing::StartsWith("rectangularSwirl"));
  EXPECT_EQ(reasonOf(fan.fanRotatedAbout, 1), "rotatedAboutAngled");
  EXPECT_EQ(reasonOf(fan.fanRotatedAbout, 0), "");
}

TEST(FanDataSet, FitsSquareHubsIntoTheOuterCircle) {
  FanDataSet fan(nullptr);
  fan.fanModel.initFromModelValue(1);
  fan.hubDiameter.initValue(0.1);
  fan.outerDiameter.initValue(0.12);
  fan.updateVisibility();
  // A square with the area of a round hub of diameter d has the diagonal d * sqrt(pi / 2). For 0.1
  // that is 0.1253, more than the outer 0.12, so the entry is ruled out; an outer diameter of 0.2
  // leaves room for it.
  EXPECT_EQ(reasonOf(fan.fanModel, 5), "fanSquareHub");
  // A round hub has to stay below the outer diameter; being equal is refused.
  EXPECT_FALSE(fan.hubDiameter.setValue(0.12));
  fan.outerDiameter.setStoredValue(0.2);
  fan.updateVisibility();
  EXPECT_EQ(reasonOf(fan.fanModel, 5), "");
  fan.fanModel.setValue(5);
  fan.updateVisibility();
  // With the square hub chosen the limit becomes 0.2 * sqrt(2 / pi) = 0.15958, which lies between
  // these two values.
  EXPECT_FALSE(fan.hubDiameter.setValue(0.1597));
  EXPECT_TRUE(fan.hubDiameter.setValue(0.1595));
}

TEST(FanSwirlModelEnum, KeepsTheModelOfTheOtherProduct) {
  const bool main = productConfig().isQuorvaneProduct();
  // The model values 2 and 3 belong to one product each, so 5 - own is the other one's.
  const int own = main ? 2 : 3, others = 5 - own;
  FanSwirlModelEnum swirl(178);
  swirl.setStoredFromModelValue(others);  // as undo data
  EXPECT_EQ(swirl.getStoredModelValue(), others);
  // swirl.value serves as a position here, so the other product's model must have an entry in the
  // list, present but marked unavailable.
  EXPECT_EQ(reasonOf(swirl, swirl.value), main ? "solvairOnly" : "quorvaneOnly");
  swirl.setStoredFromModelValue(own);
  EXPECT_EQ(swirl.getValueList().size(), 2u);
  EXPECT_EQ(swirl.getStoredModelValue(), own);
}

TEST(FanCurveDataSet, FollowsTheSpecifiedCurveInOneStep) {
  TestFan fan;
  fan.flow = 2, fan.derating = 0.5;
  fan.curve.assign(std::vector<CurvePoint>{{0, 100}, {2, 0}});
  const auto set = fan.sheet();
  EXPECT_THAT(shown(*set), Contains("fanChart"));
  const GraphProperty& chart = set->curve.getGraphProperty();
  // Derating by 0.5 scales the flow by the factor and the pressure by its square: (0, 100) becomes
  // (0, 25) and (2, 0) becomes (1, 0).
  EXPECT_THAT(pointsOf(*chart.findCurve("deratedCurve")), ElementsAre(Pair(0, 25), Pair(1, 0)));
  const std::vector<ShownPoint> edited = {{0, 200}, {4, 0}};
  // The chart was fetched before this edit, and its derated curve must follow without another
  // fill: 200 * 0.25 = 50 and 4 * 0.5 = 2.
  ASSERT_TRUE(set->curve.ensureCurve().replacePoints(edited));
  EXPECT_THAT(pointsOf(*chart.findCurve("deratedCurve")), ElementsAre(Pair(0, 50), Pair(2, 0)));

  const auto undo = fan.take(*set);
  EXPECT_EQ(fan.curve.at(1).x, 4);
  fan.take(*undo);
  EXPECT_EQ(fan.curve.at(1).x, 2);
  fan.derating = 1;
  // A factor of 1 would just repeat the specified curve, so there is no derated one.
  EXPECT_EQ(fan.sheet()->curve.getGraphProperty().findCurve("deratedCurve"), nullptr);
}

TEST(FanCurveDataSet, ShowsWhereTheLastSolutionRanTheFan) {
  FakeResolver resolver;
  VolRateUnit flow;
  PressureUnit pressure;
  FanCurveDataSet curve(&resolver, flow, pressure);
  curve.setSolvedObjects({ZYNSerial(0, 0, 0, 1), ZYNSerial(0, 0, 0, 2)}, 36);
  curve.load({});
  // Without results, load must leave the chart with no solved point.
  EXPECT_TRUE(curve.getGraphProperty().getPoints().empty());
  resolver.results.volumeFlow = 0.5, resolver.results.pressure = 120;
  curve.load({});
  ASSERT_EQ(curve.getGraphProperty().getPoints().size(), 1u);
  // The flows of the two objects add up, 0.5 + 0.5 = 1, while the pressure of 120 isn't summed.
  EXPECT_EQ(curve.getGraphProperty().getPoints()[0]->getX(), 1);
  EXPECT_EQ(curve.getGraphProperty().getPoints()[0]->getY(), 120);

  CapacityCurveDataSet capacity(&resolver, nullptr, nullptr);
  resolver.results.coolerLoad = 7000;
  capacity.setSolvedObjects({ZYNSerial(0, 0, 0, 1)}, 36);
  capacity.load({});
  // A cooler load comes without a flow here, so the point has a y but no x.
  EXPECT_FALSE(capacity.getGraphProperty().getPoints().at(0)->hasX());
  EXPECT_EQ(capacity.getGraphProperty().getPoints()[0]->getY(), 7000);
  EXPECT_THAT(pointsOf(capacity.ensureCurve()), ElementsAre(Pair(0, 0)));
}

TEST(FanCurveDataSet, RefusesAFileThatIsNoFanCurve) {
  const TemporaryDirectory directory;
  // A fan curve starts at flow 0, doesn't step back in flow, and comes down to pressure 0 in its
  // last row and not before. The cases break this at the row named, counted from 1: zero too early
  // in row 2, 0.5 after 0.8 in row 3, a start at 0.1, an end at 5. A single row and rows of one
  // column follow.
  const struct {
    const char* rows;
    std::optional<std::string> badRow;  // none: too few
  } cases[] = {{"0,100\n0.6,0\n1,0\n", "2"}, {"0,100\n0.8,40\n0.5,20\n1,0\n", "3"},
               {"0.1,100\n1,0\n", "1"},      {"0,100\n1,5\n", "2"},
               {"0,100\n", std::nullopt},    {"0\n1\n", "2"}};
  FanCurveDataSet curve(nullptr, nullptr, nullptr);
  GraphCurve& specified = curve.ensureCurve();
  const std::string file = directory.path / "fan.csv";
  // Two rows with the same flow are allowed. The three points read here are the content that the
  // failing imports must leave alone.
  writeTextFile(file, "0,100\n0,80\n1,0\n");
  EXPECT_TRUE(curve.getGraphProperty().importCsv(file, specified));
  for (const auto& [rows, badRow] : cases) {
    // Made anew for each file, so that the count below covers this import alone.
    ModelMessages messages;
    writeTextFile(file, rows);
    EXPECT_FALSE(curve.getGraphProperty().importCsv(file, specified)) << rows;
    ASSERT_EQ(messages.all.size(), 1u) << rows;
    // Message 5 goes with a row number, message 4 with too few rows and no number.
    EXPECT_EQ(messages.all[0], (ModelMessage{18000, 1, badRow ? 5u : 4u, badRow})) << rows;
  }
  EXPECT_EQ(specified.getPointCount(), 3u);
}

TEST(FanDataSet, OffersWhatItsProductHas) {
  FakeResolver resolver;
  resolver.productFacts.mainProduct = true;
  FanDataSet fan(&resolver);
  EXPECT_THAT(shown(fan), Not(testing::AnyOf(Contains("freeAreaRatio"), Contains("primitiveLocation"))));
  FindProperties list;
  FanDataSet::appendFindProperties(list, &resolver);
  // Five fewer than the 31 that the next test gets without a resolver.
  EXPECT_EQ(list.size(), 26u);
}

TEST(FanDataSet, OffersMoreForRooms) {
  FanDataSet fan(nullptr);
  EXPECT_THAT(shown(fan), IsSupersetOf({"freeAreaRatio", "primitiveLocation"}));
  FindProperties list;
  FanDataSet::appendFindProperties(list, nullptr);
  EXPECT_EQ(list.size(), 31u);
}

TEST(FanDataSet, MergesSettingsAndAppliesACurveOnlyWhenEdited) {
  TestFan a, b;
  b.derating = 0.5;
  a.curve.assign(std::vector<CurvePoint>{{0, 100}, {2, 0}});
  const auto both = a.sheet();
  both->merge(*b.sheet());
  EXPECT_EQ(both->deratingFactor.state, ValueState::mixed);
  both->deratingFactor.setValue(0.9);
  a.take(*both), b.take(*both);
  EXPECT_EQ(b.derating, 0.9);
  // The merged set began as a's, curve included. The curve wasn't edited, so applying must not
  // copy a's two points to b.
  EXPECT_EQ(a.curve.points().size(), 2u);
  EXPECT_TRUE(b.curve.points().empty());
}
