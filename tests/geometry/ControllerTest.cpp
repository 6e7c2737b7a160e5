/*
 * Checks how a controller derives its starting frequency from the table of the control attached to
 * it, and how a heat pipe keeps its values and passes on a material. The controller's choice is
 * followed through edited rows, exchanged controls and a removed source. Edits run through data
 * sets: fillDataSet reads the object into a set, applyDataSet writes a changed set back and puts
 * the former values into a second one, and applying that second set is the undo.
 */
#include <gmock/gmock.h>

#include "attributes/PRJControlP.h"
#include "data/DataChangeRecord.h"
#include "datasets/ControlAttributeDataSet.h"
#include "datasets/ControllerDataSet.h"
#include "geometry/PRJController.h"
#include "geometry/PRJHeatPipe.h"
#include "geometry/PRJMonitorPoint.h"
#include "geometry/PRJSolidCuboid.h"
#include "geometry/PRJSourceCuboid.h"
#include "hostdata/HeatPipeDataSet.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"

namespace {

using testing::ElementsAre;
using zyndata::ControllerDataSet;

TEST(PRJController, StartsAtAFrequencyOfItsSourcesControl) {
  ControlAttributeRecord record;
  PRJControlP control(initControlRecord(record, "CPU"));
  FakeResolver resolver;
  resolver.addAttribute(AttributeType::control, "CPU", &control);
  resolver.results.frequency = 2e9;
  for (const double hertz : {1e9, 2e9, 3e9}) control.addDefaultFrequency()->setFrequency(hertz);

  PRJController controller;
  ControllerDataSet empty(&resolver);
  controller.fillDataSet(empty);
  EXPECT_TRUE(empty.startingFrequency.getValueList().empty());
  EXPECT_EQ(empty.startingFrequency.visibility, zyndata::Visibility::readOnly);
  EXPECT_EQ(controller.getStartingFrequency(), 0);
  // The control is refused while the controller has no source among its children; the same call
  // succeeds below once one has been added.
  EXPECT_FALSE(controller.attachAttribute(control));

  controller.addChild(std::make_unique<PRJMonitorPoint>());
  controller.addChild(std::make_unique<PRJSourceCuboid>());
  EXPECT_TRUE(controller.attachAttribute(control));
  EXPECT_THAT(controller.getFrequencyTexts(), ElementsAre("1GHz", "2GHz", "3GHz"));
  ControllerDataSet set(&resolver), previous(&resolver), again(&resolver);
  controller.fillDataSet(set);
  // The resolver reports 2e9 as the solved frequency, which is the second row of the table and so
  // index 1.
  EXPECT_EQ(set.solveCurrentFrequency.value, 1u);
  EXPECT_EQ(set.controlAttachment.getAttachment(), &control);
  set.startingFrequency.setValue(2);
  set.frequencySwitchingCriteria.setValue(1);
  zyndata::DataChangeRecord changes;
  controller.applyDataSet(set, previous, changes);
  EXPECT_EQ(controller.getStartingFrequency(), 3e9);
  EXPECT_TRUE(controller.isAllMonitorPoints() && changes.has(zyndata::Change::parameter));
  // Undo: previous holds the values from before the first apply, and again receives the ones now
  // replaced. A sum of 0 then shows in one check that both the index and the criterion are back at
  // their start.
  controller.applyDataSet(previous, again, changes);
  EXPECT_EQ(controller.getStartingFrequencyIndex() + controller.getSwitchingCriterion(), 0u);
  // An index beyond the three rows falls back to the first frequency, whereas a search for a
  // frequency that is not in the table yields no index.
  EXPECT_EQ(controller.getFrequency(7), 1e9);
  EXPECT_EQ(controller.findFrequencyIndex(4e9), std::nullopt);

  // A clone is an entity of its own but points to the same control, which must therefore outlive
  // both.
  const auto copy = controller.clone();
  EXPECT_TRUE(copy->isOtherEntity(controller));
  EXPECT_EQ(dynamic_cast<PRJController&>(*copy).getControlAttribute(), &control);
  EXPECT_EQ(controller.getMonitorPointSerials().size(), 1u);
  TestAttribute material(AttributeType::material);
  EXPECT_FALSE(controller.attachAttribute(material));
}

TEST(PRJController, StaysWithItsFrequencyWhateverRowsComeAndGo) {
  ControlAttributeRecord record;
  PRJControlP control(initControlRecord(record, "CPU")), other(initControlRecord(record, "GPU")),
      few(initControlRecord(record, "RAM"));
  for (const double hertz : {1e9, 2e9, 3e9}) control.addDefaultFrequency()->setFrequency(hertz);
  for (const double hertz : {5e9, 6e9}) other.addDefaultFrequency()->setFrequency(hertz);
  PRJController controller;
  controller.setStartingFrequencyIndex(1);  // which counts until there is a control
  EXPECT_EQ(controller.getStartingFrequencyIndex(), 1u);
  controller.addChild(std::make_unique<PRJSourceCuboid>());
  controller.attachAttribute(control);
  EXPECT_EQ(controller.getStartingFrequency(), 2e9);

  // Runs one edit of the control's table through the data sets and returns the set with the former
  // rows, which the caller keeps for the undo.
  const auto edit = [&](auto change) {
    zyndata::ControlAttributeDataSet set(nullptr);
    auto previous = std::make_unique<zyndata::ControlAttributeDataSet>(nullptr);
    control.fillDataSet(set);
    change(set.frequencyTable);
    zyndata::DataChangeRecord changes;
    control.applyDataSet(set, *previous, changes);
    return previous;
  };
  const auto undo = [&](zyndata::DataSet& previous) {
    zyndata::ControlAttributeDataSet again(nullptr);
    zyndata::DataChangeRecord changes;
    control.applyDataSet(previous, again, changes);
  };
  // Without 1e9 the rows are 2e9 and 3e9, so the chosen 2e9 moves from index 1 to index 0. The
  // record has to carry the moved index too.
  const auto first = edit([](auto& table) { table.deleteRow(0); });
  EXPECT_EQ(controller.getStartingFrequency(), 2e9);
  EXPECT_EQ(controller.getRecord().startingFrequencyIndex, 0u);
  const auto second = edit([](auto& table) { table.deleteRow(0); });
  EXPECT_EQ(controller.getStartingFrequency(), 3e9);  // the first, while the chosen one is gone
  // The undo runs in reverse order, since each set holds the rows as they were just before its own
  // edit. With 2e9 back in the table the controller returns to it, so the choice outlasts the
  // removal of its row.
  undo(*second);
  undo(*first);
  EXPECT_EQ(controller.getStartingFrequencyIndex(), 1u);

  // Between two controls the choice is carried over by position: index 1 is 6e9 here and 2e9 again
  // after the return.
  controller.attachAttribute(other);
  EXPECT_EQ(controller.getStartingFrequency(), 6e9);
  controller.attachAttribute(control);
  EXPECT_EQ(controller.getStartingFrequency(), 2e9);

  // There is no index 1 in a table of one row, so the first row is taken. The row added later at
  // index 1 must not pull the controller away from 7e9.
  few.addDefaultFrequency()->setFrequency(7e9);
  controller.attachAttribute(few);
  few.addDefaultFrequency()->setFrequency(8e9);
  EXPECT_EQ(controller.getStartingFrequency(), 7e9);
}

TEST(PRJController, StartsWithAnotherSourceWhereItDidWithTheFormerOne) {
  ControlAttributeRecord record;
  PRJControlP control(initControlRecord(record, "CPU")), other(initControlRecord(record, "GPU"));
  for (PRJControlP* const one : {&control, &other}) {
    for (const double hertz : {1e9, 2e9, 3e9}) one->addDefaultFrequency()->setFrequency(hertz);
  }
  PRJController controller;
  PRJTransfObj* const source = controller.addChild(std::make_unique<PRJSourceCuboid>());
  controller.attachAttribute(control);
  controller.setStartingFrequencyIndex(2);
  // The chosen 3e9 moves from index 2 to index 1. That index is what survives the removal of the
  // source and picks 2e9 from the full table of the next control.
  control.removeFrequency(control.getFrequencyAt(0)->getKey());
  const std::unique_ptr<PRJTransfObj> taken = controller.removeChild(*source);
  EXPECT_EQ(controller.getStartingFrequencyIndex(), 1u);
  controller.addChild(std::make_unique<PRJSourceCuboid>());
  controller.attachAttribute(other);
  EXPECT_EQ(controller.getStartingFrequency(), 2e9);
}

TEST(PRJHeatPipe, KeepsItsValuesAndLetsMaterialsThrough) {
  TestAttribute copper(AttributeType::material);
  PRJAssembly board;
  board.attachAttribute(copper);
  PRJHeatPipe& pipe = *board.addChild(std::make_unique<PRJHeatPipe>());
  const PRJSolidCuboid& block = *pipe.addChild(std::make_unique<PRJSolidCuboid>());
  // The material of the board reaches the block through the pipe, although the pipe takes none
  // itself.
  EXPECT_EQ(block.getAttribute(AttributeType::material), &copper);
  EXPECT_FALSE(pipe.canAttachAttribute(AttributeType::material));

  zyndata::HeatPipeDataSet set(nullptr), previous(nullptr), again(nullptr);
  pipe.fillDataSet(set);
  EXPECT_FALSE(set.size.valid || set.getAttachmentDataSet().material.valid);
  set.maximumHeatFlow.setValue(30);
  set.resistanceUnit.setValue(2);
  zyndata::DataChangeRecord changes;
  pipe.applyDataSet(set, previous, changes);
  // This is a copy, so the undo below leaves it alone and a second pipe can still be built from
  // the edited values.
  const HeatPipeRecord record = pipe.getRecord();
  EXPECT_EQ(record.secondValue, 30);
  EXPECT_EQ(record.firstUnit, 2u);
  EXPECT_TRUE(record.identity == pipe.getIdentity());
  pipe.applyDataSet(previous, again, changes);
  EXPECT_EQ(pipe.getRecord().secondValue, 1);
  EXPECT_EQ(PRJHeatPipe(record).getRecord().firstUnit, 2u);
}

}  // namespace
