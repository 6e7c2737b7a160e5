/*
 * Checks that the list of save times stays sorted and free of near duplicates, and that applying
 * an edited list replaces the old one, reports to the listener and leaves an undo list.
 */
#include <gmock/gmock.h>

#include <limits>

#include "data/ListProperty.h"
#include "data/Units.h"
#include "datasets/TransientListener.h"
#include "settings/PRJTransientSaveTimeList.h"

namespace {

using testing::ElementsAre;

TEST(PRJTransientSaveTimeList, KeepsDistinctTimesInOrder) {
  PRJTransientSaveTimeList times;
  const float notANumber = std::numeric_limits<float>::quiet_NaN();
  // 10.000001f counts as 10, while 1e-8f stays apart from 0. Not a number is refused, as it could
  // not be put in order.
  for (const float time : {10.f, 5.f, 20.f, 10.000001f, 0.f, 0.f, 1e-8f, notANumber}) times.addSaveTime(time);
  EXPECT_THAT(times.getSaveTimes(), ElementsAre(0, 1e-8f, 5, 10, 20));
  // The first removes the 10; the other two match nothing.
  for (const float time : {10.000001f, 7.f, notANumber}) times.removeSaveTime(time);
  EXPECT_THAT(times.getSaveTimes(), ElementsAre(0, 1e-8f, 5, 20));
  EXPECT_EQ(times.getSaveTime(3), 20);
  EXPECT_EQ(times.getSaveTime(4), 0);
  EXPECT_EQ(PRJTransientSaveTimeList(times).getAvailabilityMask(), thermalAnalysis);
}

TEST(PRJTransientSaveTimeList, GivesTheOldListBack) {
  struct Listener : zyndata::TransientListener {
    void timeAdded(float time) override { heard.push_back(time); }
    void timeRemoved(float time) override { heard.push_back(-time); }
    std::vector<float> heard;
  } listener;
  const zyndata::TimeUnit unit;
  zyndata::SaveTimesListProperty next(1, "", unit, &listener), previous(1, "", unit, nullptr),
      redo(1, "", unit, nullptr);
  for (const double time : {3, 1, 2, 1}) next.addSaveTime(time);
  PRJTransientSaveTimeList times;
  times.addSaveTime(9);
  times.applyDataSet(next, previous);
  EXPECT_THAT(times.getSaveTimes(), ElementsAre(1, 2, 3));
  // The old time is removed first, then the new ones are reported as they were entered, with the
  // second 1 included although the list keeps one.
  EXPECT_THAT(listener.heard, ElementsAre(-9, 3, 1, 2, 1));
  EXPECT_TRUE(previous.isModified());
  times.applyDataSet(previous, redo);
  EXPECT_THAT(times.getSaveTimes(), ElementsAre(9));
}

}  // namespace
