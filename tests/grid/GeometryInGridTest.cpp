#include <gmock/gmock.h>

#include "geometry/PRJResistanceCuboid.h"
#include "grid/PRJGrid.h"
#include "grid/PRJKeyPointList.h"
#include "support/GridLineSupport.h"
#include "support/HoleyWall.h"

namespace {

using testing::ElementsAre;
using testing::FloatEq;

TEST(PRJHole, GivesANarrowSlotACellOfItsOwn) {
  const struct {
    double width;
    std::vector<float> lines;  // between -0.01 and 0.01
    bool getsOne;
  } cases[] = {{0.0003, {}, true}, {0.0003, {0.0001f}, false}, {0.0003, {-0.0005f}, false}, {0.0005, {}, false}};
  for (const auto& [width, lines, getsOne] : cases) {
    HoleyWall wall({1, 1, 1}, 3);
    HoleRecord record;
    record.planePosition = {0, -width / 2};
    record.planeSize = {0.01, width};
    record.holeKind = 1;
    PRJHole& slot = wall.addHole(record);
    PRJKeyPointList list(ZYNDoubleBox(-0.01, 0.01, -0.01, 0.01, -0.01, 0.01), {1e-9f, 1e-9f, 1e-9f});
    for (const float line : lines) list.getGridList(2).insert(line, {.isKeyPoint = true});
    const std::vector<float> before = positionsOf(list.getGridList(2));
    slot.addSlotWidthKeyPoints(list, 0.001f);
    if (getsOne) {
      EXPECT_THAT(positionsOf(list.getGridList(2)),
                  ElementsAre(-0.01f, FloatEq(-0.000499f), FloatEq(0.000499f), 0.01f));
    } else {
      EXPECT_EQ(positionsOf(list.getGridList(2)), before) << width;
    }
    EXPECT_EQ(list.getNumPoints(1), 2);
  }
}

TEST(PRJResistanceCuboid, NamesTheCellsThatItCovers) {
  const PRJGridList lines(std::vector<float>{0, 1, 2, 3}, 1);
  const PRJGrid grid(PRJKeyPointList(lines, lines, lines));
  PRJResistanceCuboid resistance(EntityRecord{}, {0, 1, 0}, {2, 1, 3});
  EXPECT_EQ(resistance.getCellIndexBox(grid), ZYNIntBox(1, 2, 2, 2, 1, 3, 0, 3));
  resistance.translate({1, 0, 0});
  EXPECT_EQ(resistance.getCellIndexBox(grid), ZYNIntBox(2, 3, 2, 2, 1, 3, 0, 3));
}

}  // namespace
