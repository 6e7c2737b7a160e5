/*
 * Edits a surface exchange through data sets and checks that its coefficient and its curve survive
 * undo, redo, copying and being shown again. The first test runs a chain of edits whose results
 * are written out as states, then walks it back and forth twice with the sets that applyTo()
 * returns. The second changes the exchange directly and compares it with a copy taken earlier.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "attributes/PRJSurfExchP.h"
#include "datasets/SurfaceExchangeDataSet.h"
#include "support/AttributeEdits.h"
#include "support/FakeResolver.h"

namespace {

using zyndata::SurfaceExchangeDataSet;

SurfaceExchangeAttributeRecord recordOf(const PRJSurfExchP& exchange) {
  SurfaceExchangeAttributeRecord record;
  return exchange.toRecord(record);
}

// Surface and volume have a choice of coefficient type each, and both end up in the one mode of
// the exchange. An undo therefore has to bring back the mode together with the constant flag, the
// coefficient and the points.
TEST(PRJSurfExchP, FindsTheOldCoefficientAfterEachUndo) {
  struct State {
    uint32_t mode, constant;
    float coefficient;
    std::size_t points;
    bool operator==(const State&) const = default;
  };
  // Each state builds on the one before: the 5 of the first step is still expected three steps
  // later, when the type has changed several times.
  const struct {
    std::function<void(SurfaceExchangeDataSet&)> change;
    State after;
  } steps[] = {
      {[](auto& set) { set.surfaceCoefficientType.setValue(1), set.specifiedCoeffValue.setValue(5); }, {1, 1, 5, 0}},
      {[](auto& set) { set.heatTransferMethod.setValue(1), set.volumeCoefficientType.setValue(0); }, {0, 1, 5, 0}},
      {[](auto& set) {
         const CurvePoint points[] = {{2, 20}, {1, 10}};
         // Choosing 1 for the volume clears the constant flag, while the same choice for the
         // surface in the first step left it at 1.
         set.volumeCoefficientType.setValue(1);
         set.curve.store(points);
       },
       {1, 0, 5, 2}},
      {[](auto& set) { set.surfaceCoefficientType.setValue(0); }, {0, 0, 5, 2}},
      {[](auto& set) { set.constantCoeffValue.setValue(6), set.specifiedCoeffValue.setValue(7); }, {0, 0, 7, 2}}};
  SurfaceExchangeAttributeRecord record;
  PRJSurfExchP exchange(initSurfaceExchangeRecord(record, "Fins"));
  const auto stateOf = [&] {
    return State{exchange.getHTCMode(), recordOf(exchange).constantCoefficient, exchange.getHTC(),
                 exchange.getCurvePointCount()};
  };
  std::vector<State> states{stateOf()};
  std::vector<std::unique_ptr<zyndata::DataSet>> undo;
  for (const auto& [change, after] : steps) {
    undo.push_back(edit<SurfaceExchangeDataSet>(exchange, change));
    states.push_back(stateOf());
    EXPECT_EQ(states.back(), after) << undo.size();
  }
  for (int round = 0; round < 2; ++round) {  // undo and redo
    for (std::size_t i = undo.size(); i-- > 0;) {
      undo[i] = applyTo(exchange, *undo[i]);
      EXPECT_EQ(stateOf(), states[i]) << i;
    }
    for (std::size_t i = 0; i < undo.size(); ++i) {
      undo[i] = applyTo(exchange, *undo[i]);
      EXPECT_EQ(stateOf(), states[i + 1]) << i;
    }
  }
}

TEST(PRJSurfExchP, IsCopiedWithItsProfileAndShowsItAgain) {
  SurfaceExchangeAttributeRecord record;
  initSurfaceExchangeRecord(record, "Fins");
  record.resistanceUnit = 1;
  record.speedUnit = 3;
  record.heatTransferMethod = 2;
  PRJSurfExchP exchange(record);
  for (const CurvePoint point : {CurvePoint{1, 5}, {2, 8}, {2, 10}}) exchange.addCurvePoint(point);
  // A new point goes before an older one with the same x, so {2, 10} comes at index 1 and {2, 8}
  // after it.
  EXPECT_EQ(exchange.getCurvePoint(1), (CurvePoint{2, 10}));
  const auto copy = exchange.copy();
  // An index past the end is ignored and does not throw. The next call removes both points at x =
  // 2, which leaves one of three.
  exchange.removeCurvePointAt(7);
  exchange.removeCurvePointsAtX(2);
  EXPECT_EQ(exchange.getCurvePointCount(), 1u);
  EXPECT_EQ(copy->getCurvePointCount(), 3u);
  // The copy has three points and the exchange one, yet they are equal: isEqual() does not look at
  // the points.
  EXPECT_TRUE(copy->isOtherEntity(exchange) && copy->isEqual(exchange));
  EXPECT_EQ(recordOf(*copy).speedUnit, 3u);
  record.htc = 0.001f;
  EXPECT_FALSE(copy->isEqual(PRJSurfExchP(record)));

  FakeResolver resolver;
  resolver.addAttribute(AttributeType::surfaceExchange, "Fins", &exchange);
  edit<SurfaceExchangeDataSet>(
      exchange,
      [&](SurfaceExchangeDataSet& set) {
        EXPECT_EQ(set.resistanceUnit.value, 1u);
        exchange.addCurvePoint({4, 9});
        // The set was filled before the point was added, so it has to read the curve again to show
        // two.
        set.curve.update();
        EXPECT_EQ(set.curve.ensureCurve().getPointCount(), 2u);
      },
      &resolver);
  // The edit set no field, so the method must come through unchanged.
  EXPECT_EQ(recordOf(exchange).heatTransferMethod, 2u);
  std::ostringstream text;
  exchange.print(text);
  EXPECT_NE(text.str().find("\n                 HTCMode = 0\n"), std::string::npos);
}

}  // namespace
