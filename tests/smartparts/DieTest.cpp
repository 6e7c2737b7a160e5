// Dies: where their heat is, and what it adds up to.
#include <gmock/gmock.h>

#include "attributes/PRJMaterialP.h"
#include "data/DataChangeRecord.h"
#include "datasets/DieDataSet.h"
#include "datasets/EDAComponentDataSet.h"
#include "geometry/PRJSourceCuboid.h"
#include "smartparts/GODie.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"
#include "support/SettingsEdits.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using zyndata::DieDataSet;

// Dissipation type 0 spreads one power over the top. Type 1 uses sources: rows with their own
// rectangles for source type 0, a grid of columns and rows for source type 1. The die is 4 mm
// square and 0.2 mm thick.
DieRecord dieOf(uint32_t dissipationType, uint32_t sourceType, uint32_t columns = 2, uint32_t rows = 2) {
  DieRecord record;
  record.identity.setName("Chip");
  record.size = {0.004, 0.004, 0.0002};
  record.dissipationType = dissipationType;
  record.sourceType = sourceType;
  record.numberInX = columns;
  record.numberInY = rows;
  return record;
}

// "name at x, y size w x d: power", in millimetres and watts.
std::vector<std::string> sourcesOf(GODie& die) {
  std::vector<std::string> sources;
  for (const auto& child : die.children()) {
    const auto* const heat = child->getAttributeAs<PRJSourceP>(AttributeType::source);
    if (!heat) continue;
    double power = 0;
    heat->getTotalPower(power);
    const ZYNDoubleBox box = child->getBoxInParent();
    char text[200];
    std::snprintf(text, sizeof text, "%s at %g, %g size %g x %g: %g", child->getName(), 1e3 * box.lo[0],
                  1e3 * box.lo[1], 1e3 * box.size().x, 1e3 * box.size().y, power);
    sources.emplace_back(text);
    EXPECT_EQ(box.lo[2], box.hi[2]);
  }
  return sources;
}

// Sums what the sources in the model give off, without computeTotalPower(), so that one can be
// held against the other.
double modelPower(GODie& die) {
  double sum = 0;
  for (const auto& child : die.children()) {
    double power = 0;
    const auto* const heat = child->getAttributeAs<PRJSourceP>(AttributeType::source);
    if (heat && heat->getTotalPower(power)) sum += power;
  }
  return sum;
}

std::unique_ptr<DieDataSet> sheetOf(GODie& die, zyndata::AttributeResolver* resolver = nullptr) {
  auto set = std::make_unique<DieDataSet>(resolver);
  die.fillDataSet(*set);
  return set;
}

}  // namespace

TEST(Die, SpreadsItsPowerOverItsTop) {
  GODie die(dieOf(0, 0));
  EXPECT_THAT(sourcesOf(die), ElementsAre("Uniform Dissipation at 0, 0 size 4 x 4: 1e-30"));
  EXPECT_STREQ(die.children().front()->getName(), "Chip");
  EXPECT_EQ(die.countPrimitives(), 2u);
  const PRJTransfObj* const plate = die.children().back().get();
  // A new power changes the plate in place: the pointer taken before still names the last child.
  // The total has float precision, so it is compared with 0.1f and would differ from the double
  // 0.1.
  die.setUniformPower(0.1);
  EXPECT_THAT(sourcesOf(die), ElementsAre("Uniform Dissipation at 0, 0 size 4 x 4: 0.1"));
  EXPECT_EQ(die.children().back().get(), plate);
  EXPECT_EQ(die.computeTotalPower(), 0.1f);
}

TEST(Die, HasACellForEachPowerThatMakesSense) {
  GODie die(dieOf(1, 1));
  die.clearTotalCoverageCells();
  // Cells are filled row by row from the highest y, along x first. The powers -1 and NaN get no
  // source, and the fifth has no cell in a 2 x 2 grid. Names keep the number of the cell, so
  // Source1 and Source3 remain, with 1 + 3 = 4.
  die.appendTotalCoveragePowers(std::vector<double>{1, -1, 3, std::nan(""), 5});
  EXPECT_THAT(sourcesOf(die), ElementsAre("Source1 at 0, 2 size 2 x 2: 1", "Source3 at 0, 0 size 2 x 2: 3"));
  EXPECT_EQ(die.computeTotalPower(), 4);
  die.setFromRecord(dieOf(1, 1, 0, 2));
  EXPECT_THAT(sourcesOf(die), IsEmpty());
  // The product is 2^62, which wraps to 0 in 32 bits, so a check on a wrapped product would take
  // this grid for an empty one.
  die.setFromRecord(dieOf(1, 1, 1u << 31, 1u << 31));
  EXPECT_THAT(die.validate(), ElementsAre(GODie::tooManySources));
}

TEST(Die, NamesSourcesThatDoNotFit) {
  const double tiny = 1e-6;
  // The answer of validateSourceTable() is 0 for a good table, 1 for an overlap and 2 for a
  // rectangle that leaves the die or has no extent. An edge 4e-12 m past the die still passes. The
  // problems come from validate(), which looks at the rows the die holds and accepts a reversed
  // rectangle.
  const struct {
    std::vector<PlaneRectangle> sources;
    uint32_t answer;
    std::vector<unsigned> flags;
    std::vector<uint32_t> problems;
  } cases[] = {
      {{}, 0, {}, {}},
      {{{0, 0.002, 0, 0.004}, {0.002, 0.004 * (1 + 1e-9), 0, 0.004}}, 0, {0, 0}, {}},  // they touch
      {{{0, tiny, 0, tiny}, {tiny / 2, tiny, 0, tiny}, {0.001, 0.002, 0, tiny}}, 1, {1, 1, 0}, {5}},
      {{{0, 0.001, 0, 0.001}, {0.003, 0.005, 0, 0.001}}, 2, {0, 1}, {4, 5}},
      {{{0.001, 0.001, 0, 0.001}}, 2, {1}, {4, 5}},
      {{{0.002, 0.001, 0, 0.001}}, 2, {1}, {}},  // wrong in the table alone
  };
  for (const auto& one : cases) {
    GODie die(dieOf(1, 0));
    die.clearDiscreteRows();
    for (const auto& [xStart, xEnd, yStart, yEnd] : one.sources) {
      die.appendDiscreteRow({xStart, xEnd, yStart, yEnd, 1, "Core"});
    }
    // Filled with 7 so that a row the check passes over would show: each flag has to be written,
    // good rows as 0. There must be a flag for each row; an empty vector throws.
    std::vector<unsigned> flags(one.sources.size(), 7);
    EXPECT_EQ(die.validateSourceTable(one.sources, flags), one.answer);
    EXPECT_EQ(flags, one.flags);
    EXPECT_EQ(die.validate(), one.problems);
  }
  std::vector<unsigned> none;
  EXPECT_THROW(GODie().validateSourceTable(cases[4].sources, none), std::out_of_range);
}

TEST(Die, KeepsModelAndReportedPowerTogether) {
  GODie die(dieOf(1, 0)), other(dieOf(1, 0));
  die.clearDiscreteRows();
  die.appendDiscreteRow({0, 0.001, 0, 0.001, 1.25, "Core"});
  die.appendDiscreteRow({0.002, 0.003, 0, 0.001, 2.5, std::string(60, 'n')});
  EXPECT_EQ(die.getDiscreteRows().back().name.size(), 39u);
  const auto expectPower = [&](double power) {
    EXPECT_EQ(die.computeTotalPower(), power);
    EXPECT_FLOAT_EQ(modelPower(die), power);
  };
  expectPower(3.75);
  die.scalePower(2);
  expectPower(7.5);
  die.setDiscretePowers(std::vector<double>{1, 2});
  expectPower(3);
  // One power does not match two rows, so nothing changes.
  die.setDiscretePowers(std::vector<double>{9});
  expectPower(3);
  other.setDiscretePowers(std::vector<double>{6});
  // Rows are copied as far as both dies have them: the first takes 6, the second keeps its 2,
  // which makes 8.
  die.copyPowersFrom(other);
  expectPower(8);

  // This sheet switches from rows to a grid of 3 x 1 cells with 1 + 2 + 4 = 7. Each applyDataSet()
  // stores what it replaces in its second sheet, so old brings back the rows and the 2 x 2 cells,
  // and redo, filled by that step, the new grid.
  const auto next = sheetOf(die), old = std::make_unique<DieDataSet>(nullptr),
             redo = std::make_unique<DieDataSet>(nullptr);
  next->sourceType.setStoredValue(1);
  next->numberInX0Direction.setStoredValue(3);
  next->numberInY0Direction.setStoredValue(1);
  next->powerGrid.setPowerValues({1, 2, 4}, 3, 1);
  next->powerGrid.setModified();
  zyndata::DataChangeRecord record;
  die.applyDataSet(*next, *old, record);
  expectPower(7);
  EXPECT_EQ(die.children().size(), 4u);
  die.applyDataSet(*old, *redo, record);
  expectPower(8);
  EXPECT_EQ(die.getTotalCoverageCells().size(), 4u);
  die.applyDataSet(*redo, *old, record);
  expectPower(7);
}

TEST(Die, KeepsItsPowersWhenSomebodyAsksForTooManyDivisions) {
  GODie die(dieOf(1, 1));
  die.clearTotalCoverageCells();
  die.appendTotalCoveragePowers(std::vector<double>{1, 2, 3, 4});
  // The first count would mean 4 * 10^9 cells and must not cost the die its table. The second pass
  // asks for 2 columns again and has to find 1 + 2 + 3 + 4 = 10 still there.
  for (const int divisions : {2'000'000'000, 2}) {
    const auto next = sheetOf(die), old = std::make_unique<DieDataSet>(nullptr);
    next->numberInX0Direction.setStoredValue(divisions);
    zyndata::DataChangeRecord record;
    die.applyDataSet(*next, *old, record);
  }
  EXPECT_EQ(die.computeTotalPower(), 10);
}

TEST(Die, TakesEveryEditBack) {
  GODie die(dieOf(0, 0));
  int told = 0;
  // Takes the text of each setting and the names of the children, so an edit counts as told only
  // if one of these changed. The sheet has to outlive the loop, since the properties belong to it.
  const auto read = [&] {
    std::vector<zyndata::Property*> settings;
    const auto set = sheetOf(die);
    set->getProperties(settings);
    std::vector<std::string> texts;
    for (const zyndata::Property* const setting : settings) setting->getStoredValueString(texts.emplace_back());
    for (const auto& child : die.children()) texts.push_back(child->getName());
    return texts;
  };
  const int taken = countUndoneEdits([] { return std::make_unique<DieDataSet>(nullptr); },
                                     [&](DieDataSet& set) { die.fillDataSet(set); },
                                     [&](DieDataSet& next, DieDataSet& previous) {
                                       const auto before = read();
                                       zyndata::DataChangeRecord record;
                                       die.applyDataSet(next, previous, record);
                                       told += read() != before;
                                     },
                                     read, told);
  EXPECT_GE(taken, 9);
}

TEST(Die, TakesNothingOfATableThatWasLoadedAgain) {
  FakeResolver resolver;
  GODie die(dieOf(1, 0));
  // The serial ties the die to the resolver, which lets update() find it and load its table again.
  die.setSerial(resolver.addObject(TypeCode::die, "Chip", &die));
  const auto next = sheetOf(die, &resolver), old = sheetOf(die, &resolver);
  next->powerGrid.setPowerValues({7, 7, 7, 7}, 2, 2);
  next->powerGrid.setModified();
  // Loading again after the edit drops it, so no 7 may reach the die although the grid was marked
  // as modified.
  next->update();
  zyndata::DataChangeRecord record;
  die.applyDataSet(*next, *old, record);
  EXPECT_THAT(die.getTotalCoverageCells(), testing::Not(testing::Contains(7)));
}

TEST(Die, IsOfItsOwnMaterial) {
  MaterialAttributeRecord record;
  PRJMaterialP gallium(initMaterialRecord(record, "Gallium Arsenide"));
  FakeResolver resolver;
  resolver.addAttribute(AttributeType::material, "Gallium Arsenide", &gallium);
  DieRecord none = dieOf(0, 0);
  none.material = {};
  GODie die(none);
  EXPECT_THAT(die.validate(), ElementsAre(GODie::noMaterial));
  const auto next = sheetOf(die, &resolver), old = sheetOf(die, &resolver);
  EXPECT_FALSE(next->getAttachmentDataSet().material.valid);
  next->dieMaterial.setAttachment(&gallium, false);
  zyndata::DataChangeRecord changes;
  die.applyDataSet(*next, *old, changes);
  EXPECT_TRUE(changes.isAttributeChanged(AttributeType::material));
  EXPECT_EQ(die.children().front()->getAttribute(AttributeType::material), &gallium);
  EXPECT_EQ(die.getRecord().material.getName(), "Gallium Arsenide");
  EXPECT_FALSE(die.attachAttribute(*makeHeatSource("Heat", 1)));
  // Copied while the material is attached; undoing the edit on the die must not take it from the
  // copy.
  const std::unique_ptr<PRJTransfObj> copy = die.clone();
  die.applyDataSet(*old, *next, changes);
  EXPECT_EQ(die.getAttachedMaterial(), nullptr);
  EXPECT_EQ(copy->getAttribute(AttributeType::material), &gallium);
}

TEST(Die, IsTakenApartIntoPiecesWithHeatOfTheirOwn) {
  auto die = std::make_unique<GODie>(dieOf(1, 1));
  die->clearTotalCoverageCells();
  die->appendTotalCoveragePowers(std::vector<double>{1, 2, 3, 4});
  TestAttribute silicon(AttributeType::material);
  die->attachAttribute(silicon);
  const GOGenericObject::Pieces pieces = die->decompose();
  // Deleting the die first shows that the pieces stand on their own, with a source attribute for
  // each of the four cells. The material is found on the body, not on the assembly.
  die.reset();
  EXPECT_EQ(pieces.attributes.size(), 4u);
  double power = 0;
  ASSERT_TRUE(pieces.assembly->getTotalPower(power));
  EXPECT_EQ(power, 10);
  ASSERT_EQ(pieces.assembly->children().size(), 5u);
  EXPECT_EQ(pieces.assembly->getAttribute(AttributeType::material), nullptr);
  EXPECT_EQ(pieces.assembly->children()[0]->getAttribute(AttributeType::material), &silicon);
}

TEST(Die, ShowsItsUnitToBoardComponents) {
  GODie die(dieOf(0, 0));
  zyndata::EDAComponentDataSet next(nullptr), old(nullptr);
  zyndata::EDAComponentIF& body = die;
  body.fillEDAComponentData(next);
  EXPECT_EQ(next.sizeLengthUnit.value, 2u);
  zyndata::DataChangeRecord record;
  next.sizeLengthUnit.setStoredValue(0);
  // The unit being replaced, 2, goes into old, ready for an undo.
  body.applyEDAComponentData(next, old, record);
  EXPECT_EQ(die.getRecord().lengthUnit, 0u);
  EXPECT_EQ(old.sizeLengthUnit.value, 2u);
}
