#include <gtest/gtest.h>

#include "data/DataChangeRecord.h"
#include "datasets/SourceCuboidDataSet.h"
#include "geometry/PRJSourceCuboid.h"
#include "model/GeomGridInterface.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"
#include "support/SheetLayout.h"

namespace {

PRJSourceP heatSource(PRJSourceP::SourceType type, float value) {
  SourceAttributeRecord record;
  initSourceRecord(record, "Heat");
  SourceSettings& settings = record.settings;
  settings.variable = PRJSourceP::temperature;
  settings.sourceType = type;
  settings.active = 1;
  for (auto* amount : {&settings.perArea, &settings.perVolume, &settings.total, &settings.fixedValue}) {
    amount->value = value;
  }
  PRJSourceP source(record);
  source.setFromRecord(record);
  return source;
}

TEST(PRJSourceCuboid, TurnsItsSourceIntoAPower) {
  const struct {
    PRJSourceP::SourceType type;
    bool isPlate, answers;
    double power;
  } cases[] = {{PRJSourceP::perArea, true, true, 60},
               {PRJSourceP::perVolume, true, true, 0},
               {PRJSourceP::perVolume, false, true, 240},
               {PRJSourceP::total, false, true, 10},
               {PRJSourceP::fixedValue, false, false, 10}};
  for (const auto& [type, isPlate, answers, expected] : cases) {
    PRJSourceP source = heatSource(type, 10);
    PRJSourceCuboid cuboid(EntityRecord{}, {0, 0, 0}, {2, 3, 4});
    if (isPlate) cuboid.setCollapse(1, 3);
    double power = -1;
    EXPECT_FALSE(cuboid.getTotalPower(power));
    cuboid.attachAttribute(source);
    EXPECT_EQ(cuboid.getTotalPower(power), answers);
    EXPECT_EQ(power, expected);
    EXPECT_EQ(cuboid.getFixedPower(power), type == PRJSourceP::total);
    EXPECT_EQ(cuboid.hasPositiveTotalSource(), type == PRJSourceP::total);
    cuboid.rotateAboutLine({1, 2, 0}, {}, 45);
    EXPECT_EQ(cuboid.getTotalPower(power), answers);
    EXPECT_NEAR(power, expected, 1e-10);
  }
}

TEST(PRJSourceCuboid, HasAttributesForTheWholeBox) {
  OccupancyAttributeRecord record;
  record.occupancyLevel = 12;
  record.activityOption = 1;
  PRJOccupancyP people(record);
  TestAttribute control(AttributeType::control);
  PRJSourceP source = heatSource(PRJSourceP::total, 1);
  PRJSourceCuboid cuboid;
  cuboid.attachAttribute(people, 3);
  cuboid.attachAttribute(control);
  EXPECT_FALSE(cuboid.canAttachAttribute(AttributeType::source) || cuboid.canAttachAttribute(AttributeType::material));
  EXPECT_TRUE(cuboid.canAttachAttribute(AttributeType::occupancy) && cuboid.canAttachAttribute(AttributeType::control));
  EXPECT_EQ(cuboid.getAttributeOrigin(AttributeType::control, 4), 3);
  EXPECT_EQ(cuboid.getAttributeOnGlobalFace(AttributeType::control, 1), nullptr);
  double power = 0;
  EXPECT_TRUE(cuboid.getTotalPower(power));
  EXPECT_EQ(power, 960);
  EXPECT_TRUE(cuboid.attachAttribute(source));
  EXPECT_EQ(cuboid.getOccupancy(), &people);
}

TEST(PRJSourceCuboid, ActsOnOneSideOfAPlate) {
  struct Grid : GeomGridInterface {
    int getNumCells(int) const override { return 1; }
    double getLinePosition(int line, int) const override { return line; }
    GeomGridInterface* findSubgridHoldingObject(const ZYNDoubleBox&, int side) override { return asked = side, this; }
    std::vector<GeomGridInterface*> collectSubgridsHoldingObject(const ZYNDoubleBox&, int) override { return {}; }
    ZYNDoubleBox getObjectCellExtent(const ZYNDoubleBox& box) override { return box; }
    int asked = -1;
  } grid;
  PRJSourceCuboid cuboid;
  cuboid.grid.holder = &grid;
  cuboid.setCollapse(1, 3);
  const struct {
    uint32_t side;
    bool isSideOne;
    int region;
  } cases[] = {{0, false, 1}, {1, true, 3}, {5, false, 0}};
  for (const auto& [side, isSideOne, region] : cases) {
    cuboid.setSide(side);
    EXPECT_EQ(cuboid.isCollapsedSideOne(), isSideOne);
    cuboid.findRegionObject();
    EXPECT_EQ(grid.asked, region);
  }
  cuboid.setSide(1);
  cuboid.mirror({0, 0, 1}, {});
  cuboid.findRegionObject();
  EXPECT_EQ(grid.asked, 1);

  zyndata::SourceCuboidDataSet plate(nullptr), box(nullptr), undo(nullptr);
  cuboid.fillDataSet(plate);
  EXPECT_EQ(plate.applySourceTo.visibility, zyndata::Visibility::shown);
  EXPECT_TRUE(layoutOf(plate)[1].ends_with(" applySourceTo"));
  plate.applySourceTo.setValue(0);
  zyndata::DataChangeRecord record;
  cuboid.applyDataSet(plate, undo, record);
  EXPECT_EQ(cuboid.getSide(), 0u);
  cuboid.applyDataSet(undo, plate, record);
  EXPECT_EQ(cuboid.getSide(), 1u);
  cuboid.clearCollapse();
  cuboid.fillDataSet(box);
  EXPECT_EQ(box.applySourceTo.visibility, zyndata::Visibility::hidden);
}

TEST(PRJSourceCuboid, ChoosingASourceTakesThePeopleAwayUntilUndone) {
  FakeResolver resolver;
  PRJOccupancyP people{OccupancyAttributeRecord{}};
  PRJSourceP source = heatSource(PRJSourceP::total, 1);
  TestAttribute control(AttributeType::control);
  resolver.addAttribute(AttributeType::occupancy, "People", &people);
  resolver.addAttribute(AttributeType::source, "Heat", &source);
  resolver.addAttribute(AttributeType::control, "Control", &control);
  PRJSourceCuboid cuboid;
  cuboid.attachAttribute(people);

  auto data = std::make_unique<zyndata::SourceCuboidDataSet>(&resolver);
  cuboid.fillDataSet(*data);
  EXPECT_EQ(data->getAttachmentDataSet().source.visibility, zyndata::Visibility::hidden);
  EXPECT_EQ(data->hintFor(data->getAttachmentDataSet().source), "takes the place of the people");
  data->getAttachmentDataSet().source.setAttachment(&source, false);
  data->control.setAttachment(&control, false);
  for (int step = 0; step < 4; ++step) {  // done, undone, redone, undone
    auto replaced = std::make_unique<zyndata::SourceCuboidDataSet>(&resolver);
    zyndata::DataChangeRecord record;
    cuboid.applyDataSet(*data, *replaced, record);
    const bool isDone = step % 2 == 0;
    EXPECT_EQ(cuboid.getSource(), isDone ? &source : nullptr) << step;
    EXPECT_EQ(cuboid.getOccupancy(), isDone ? nullptr : &people) << step;
    EXPECT_EQ(cuboid.getControl<TestAttribute>(), isDone ? &control : nullptr) << step;
    EXPECT_TRUE(record.has(zyndata::Change::power));
    data = std::move(replaced);
  }
}

TEST(PRJSourceCuboid, GetsItsPeopleBackInAProductThatDoesNotOfferThem) {
  FakeResolver resolver;
  resolver.productFacts.withholdsOptionalEntries = true;
  PRJOccupancyP people{OccupancyAttributeRecord{}};
  PRJSourceP source = heatSource(PRJSourceP::total, 1);
  resolver.addAttribute(AttributeType::occupancy, "People", &people);
  resolver.addAttribute(AttributeType::source, "Heat", &source);
  PRJSourceCuboid cuboid;
  cuboid.attachAttribute(people);
  zyndata::SourceCuboidDataSet next(&resolver), previous(&resolver), again(&resolver);
  cuboid.fillDataSet(next);
  EXPECT_FALSE(next.getAttachmentDataSet().occupancy.valid);
  next.getAttachmentDataSet().source.setAttachment(&source, false);
  zyndata::DataChangeRecord record;
  cuboid.applyDataSet(next, previous, record);
  EXPECT_EQ(cuboid.getOccupancy(), nullptr);

  cuboid.applyDataSet(previous, again, record);
  EXPECT_EQ(cuboid.getOccupancy(), &people);
  EXPECT_EQ(cuboid.getSource(), nullptr);
}

}  // namespace
