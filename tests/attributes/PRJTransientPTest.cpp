/*
 * Works on a transient directly, without a data set: its curves, monitor point, record, dump and
 * visit. Points are kept in order of time or temperature, and the first one given at a place wins.
 * Time points, unlike temperature points, survive a new record.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "attributes/AttributeValues.h"
#include "attributes/PRJTransientP.h"
#include "support/ModelMessages.h"
#include "support/RecordingVisitor.h"

namespace {

std::vector<float> timesOf(const PRJTransientP& transient) {
  std::vector<float> times;
  for (const CurvePoint& point : transient.getTimePoints()) times.push_back(point.x);
  return times;
}

TEST(PRJTransientP, KeepsTimesInOrderAndRefusesThoseItHas) {
  ModelMessages messages;
  PRJTransientP transient = makeTransient("100%s");
  // 0 and 1e-8 both stay although they lie closer together than 5 and the 5.0000005 refused below,
  // so nearness is judged by the size of the times and not by a fixed distance.
  for (const float time : {10.f, 0.f, 5.f, 1e-8f}) transient.addTimePoint(time, 1);
  EXPECT_EQ(timesOf(transient), (std::vector<float>{0, 1e-8f, 5, 10}));
  EXPECT_TRUE(messages.all.empty());

  transient.addTimePoint(5.0000005f, 2);
  // The name holds "%s" and must come out unchanged, so it may not be used as a format string.
  EXPECT_EQ(messages.all, (std::vector<ModelMessage>{{19000, 1, 20, " <5> <100%s>"}}));
  // Without a handler the point is still refused, and nothing may depend on someone receiving the
  // message.
  ModelMessageSink::setHandler(nullptr);
  transient.addTimePoint(10, 2);
  EXPECT_EQ(timesOf(transient).size(), 4u);
  EXPECT_EQ(transient.findTimePoint(5), (CurvePoint{5, 1}));
}

TEST(PRJTransientP, KeepsTheFirstPointAtATemperature) {
  PRJTransientP transient = makeTransient("Fan");
  for (const CurvePoint point : {CurvePoint{30, 3}, {20, 1}, {20, 2}}) {
    transient.addRisePoint(point.x, point.y);
    transient.addFallPoint(point.x, point.y);
  }
  EXPECT_EQ(transient.getRisePointAt(0), (CurvePoint{20, 1}));
  EXPECT_EQ(transient.findRisePoint(30), (CurvePoint{30, 3}));
  // An index past the end answers a default point.
  EXPECT_EQ(transient.getRisePointAt(2), CurvePoint());

  PRJTransientP other = makeTransient("Other");
  other.copyCurveFrom(transient, PRJTransientP::risingTemperature);
  transient.removeCurvePoint(20, PRJTransientP::fallingTemperature);
  transient.removeCurvePointAt(1, PRJTransientP::risingTemperature);
  // Only (20, 1) is left by now, so index 1 is past the end and nothing is removed.
  transient.removeCurvePointAt(1, PRJTransientP::risingTemperature);
  // The curve number 2 leaves the rising point at 20 in place.
  transient.removeCurvePoint(20, 2);
  EXPECT_EQ(transient.getFallPointAt(0), (CurvePoint{30, 3}));
  EXPECT_EQ(transient.getRisePointAt(0), (CurvePoint{20, 1}));
  EXPECT_EQ(transient.getRisePointAt(1), CurvePoint());
  EXPECT_EQ(other.getRisePointAt(1), (CurvePoint{30, 3}));
}

TEST(PRJTransientP, NamesItsMonitorPointWhileItFollowsTheTemperature) {
  PRJTransientP transient = makeTransient("Fan");
  const PRJTransientP point = makeTransient("Outlet"), other = makeTransient("Inlet");  // any entity does
  transient.setMonitorPoint(&point);
  EXPECT_EQ(transient.getMonitorPoint(), ZYNSerial());  // by time alone
  transient.setActivation(1);
  // Null does not clear the point. Only clearMonitorPointIf with the very entity does, as the
  // checks below show.
  transient.setMonitorPoint(nullptr);
  EXPECT_FALSE(transient.clearMonitorPointIf(nullptr));
  EXPECT_FALSE(transient.clearMonitorPointIf(&other));
  EXPECT_EQ(transient.getMonitorPoint(), point.getSerial());
  EXPECT_TRUE(transient.clearMonitorPointIf(&point));
  EXPECT_EQ(transient.getMonitorPoint(), ZYNSerial());
}

TEST(PRJTransientP, TakesARecordAndKeepsItsTimeProfile) {
  PRJTransientP transient = makeTransient("Pulse");
  transient.addTimePoint(0, 1);
  transient.addRisePoint(20, 1);
  TransientAttributeRecord record;
  record.availabilityMask = 0x17D542;
  record.periodic = 1;
  record.overlap = 1;
  record.unused[51] = 7;
  transient.setFromRecord(record);
  // The record still holds the 7 set above, so a 0 shows that toRecord writes over this field too.
  EXPECT_EQ(transient.toRecord(record).unused[51], 0);
  EXPECT_STREQ(transient.getName(), "Pulse");
  EXPECT_EQ(transient.getAvailabilityMask(), 0u);
  EXPECT_EQ(timesOf(transient).size(), 1u);
  EXPECT_EQ(transient.getRisePointAt(0), CurvePoint());
  // The name is the same, but the record and the time point differ.
  EXPECT_FALSE(transient.isEqual(makeTransient("Pulse")));
  EXPECT_TRUE(transient.isEqual(*transient.copy()));

  transient.addTimePoint(10, 0.5f);
  std::ostringstream text;
  transient.dump(text);
  EXPECT_EQ(text.str(), "PRJProperty={\"Pulse\"," + transient.getSerial().makeString() +
                            "}\nfPeriodic=True\nfOverlap=1\nfTFList[0]\nfTransPList[2]={ [0]={0 1} [1]={10 0.5}}\n");
  RecordingVisitor visitor;
  transient.accept(visitor);
  EXPECT_EQ(visitor.calls, (std::vector<std::string>{"visitPRJTransientP", "leavePRJTransientP"}));
}

}  // namespace
