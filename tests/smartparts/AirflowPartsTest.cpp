// Perforated plates, fixed flows and square diffusers.
#include <gmock/gmock.h>

#include <cmath>

#include "attributes/PRJAmbientP.h"
#include "attributes/PRJResistanceP.h"
#include "attributes/PRJSourceP.h"
#include "data/DataChangeRecord.h"
#include "datasets/FixedFlowDataSet.h"
#include "datasets/PerforatedPlateDataSet.h"
#include "datasets/SquareDiffuserDataSet.h"
#include "geometry/PRJFixedFlowPrimRectangle.h"
#include "geometry/PRJSourceCuboid.h"
#include "smartparts/GOFixedFlow.h"
#include "smartparts/GOPerforatedPlate.h"
#include "smartparts/GOSquareDiffuser.h"
#include "smartparts/PartContents.h"
#include "smartparts/PerforatedPlateLoss.h"
#include "support/FakeResolver.h"
#include "support/ObjectEdits.h"
#include "support/SettingsEdits.h"

namespace {

using testing::ElementsAre;
using zyndata::PerforatedPlateDataSet;

// Parts are handed the address of such an ambient, so a test declares it before the part that
// refers to it.
PRJAmbientP makeAmbient(const char* name) {
  AmbientAttributeRecord record;
  return PRJAmbientP(initRecord(record, name));
}

// Nothing is checked here: the plate must have built a first primitive that carries a resistance,
// or this dereferences a null pointer.
const PRJResistanceP& resistanceOf(GOPerforatedPlate& plate) {
  return *plate.children()[0]->getAttributeAs<PRJResistanceP>(AttributeType::resistance);
}

// Changes every setting of the part's sheet and takes it back; answers how many it takes.
template <class Set, class Part>
int countTaken(Part& part) {
  // Counts the edits after which the part reads differently, so a setting that is accepted without
  // effect adds nothing.
  int told = 0;
  // The names of the primitives come before the settings, so an edit that merely adds or drops a
  // primitive shows too.
  const auto read = [&] {
    Set set(nullptr);
    part.fillDataSet(set);
    std::vector<zyndata::Property*> settings;
    set.getProperties(settings);
    std::vector<std::string> texts = namesOf(part);
    for (const zyndata::Property* const setting : settings) setting->getStoredValueString(texts.emplace_back());
    return texts;
  };
  return countUndoneEdits([] { return std::make_unique<Set>(nullptr); }, [&](Set& set) { part.fillDataSet(set); },
                          [&](Set& next, Set& previous) {
                            const auto before = read();
                            zyndata::DataChangeRecord record;
                            part.applyDataSet(next, previous, record);
                            told += read() != before;
                          },
                          read, told);
}

}  // namespace

TEST(PerforatedPlate, LosesPressureByTheLawOfItsReynoldsNumber) {
  EXPECT_FLOAT_EQ(computeLossCoefficient(10, 0.5f), 13.2f);
  EXPECT_FLOAT_EQ(computeLossCoefficient(1000, 0.5f), 0.108f + 1.2f * std::pow(1000.f, 0.1f));
  EXPECT_NEAR(computeLossCoefficient(1e6f, 0.5f), 3.9994, 1e-3);
  // The sweep runs from a Reynolds number of 1 to 10^6 in steps of about 0.023 %, so a jump of 15
  // % between neighbours betrays two laws that do not meet. The 1e-5 keeps the strict comparison
  // true where both losses are 0.
  for (const float ratio : {0.01f, 0.05f, 0.33f, 0.5f, 0.97f, 1.f}) {
    float before = computeLossCoefficient(1, ratio);
    for (int i = 1; i <= 60'000; ++i) {
      const float next = computeLossCoefficient(std::pow(10.f, static_cast<float>(i) / 10'000), ratio);
      ASSERT_TRUE(std::isfinite(next));
      ASSERT_LT(std::abs(next - before), 0.15f * std::max(before, next) + 1e-5f) << ratio << ' ' << i;
      before = next;
    }
  }
}

// The free area follows from the holes: pi / 4 * 0.01^2 / 0.02^2 = 0.19635. The length scale is
// the hole size over that ratio, 0.01 / 0.19635 = 0.0509.
TEST(PerforatedPlate, TurnsItsHolesIntoAResistance) {
  PerforatedPlateRecord record;
  record.holeType = 1;
  record.holeSize = 0.01f;
  record.pitchX = record.pitchY = 0.02f;
  GOPerforatedPlate plate(record);
  EXPECT_NEAR(resistanceOf(plate).getFreeAreaRatio(3), 0.19635, 1e-5);
  EXPECT_NEAR(resistanceOf(plate).getLengthScale(1), 0.0509, 1e-4);
  EXPECT_EQ(resistanceOf(plate).getCurvePointCount(), 101u);
  // A plate made from its record alone keeps the ratio it was given, here 1, and uses the derived
  // one in its resistance. The constructor that also takes an ObjectRecord writes the derived
  // ratio into the record.
  EXPECT_EQ(plate.getRecord().freeAreaRatio, 1);
  EXPECT_NEAR(GOPerforatedPlate(ObjectRecord(), record).getRecord().freeAreaRatio, 0.19635, 1e-5);

  // Kept to show that the edit changes the resistance in place: the same primitive goes from a
  // curve of 101 points to the constant 7, and back when the old settings are applied.
  const PRJTransfObj* const primitive = plate.children()[0].get();
  const auto old = edit<PerforatedPlateDataSet>(plate, [](auto& set) {
    set.resistanceModel.setStoredFromModelValue(0);
    set.lossCoefficient.setStoredValue(7);
  });
  EXPECT_EQ(plate.children()[0].get(), primitive);
  EXPECT_TRUE(resistanceOf(plate).getCoeffA(1) == 7 && resistanceOf(plate).getCurvePointCount() == 0);
  applyTo(plate, *old);
  EXPECT_EQ(resistanceOf(plate).getCurvePointCount(), 101u);

  // With coverage 0 the given ratio counts instead of the holes. The resistance gets it limited to
  // 1e-4 at the low end and 1 at the high end, while the record keeps the number as given.
  record.coverage = 0;
  for (const auto& [given, used] : {std::pair(0.f, 1e-4f), {3.f, 1.f}, {0.25f, 0.25f}}) {
    record.freeAreaRatio = given;
    EXPECT_TRUE(plate.setFromRecord(record));
    EXPECT_EQ(resistanceOf(plate).getFreeAreaRatio(1), used);
    EXPECT_EQ(plate.getRecord().freeAreaRatio, given);
  }
  // Holes of size 0 must give a length scale of exactly 0; a NaN would fail this comparison as
  // well.
  record.coverage = 1, record.holeSize = 0;
  plate.setFromRecord(record);
  EXPECT_EQ(resistanceOf(plate).getLengthScale(1), 0);
}

TEST(PerforatedPlate, HasProblemsWithTooManyHoles) {
  // Problem 4 is a hole of 0.03 on a pitch of 0.02, or a pitch of 0; a hole just as wide as its
  // pitch passes. With coverage 0 or resistanceType 0 the same holes are not looked at. Problems 2
  // and 3 are the zero sizes in x and y.
  const struct {
    uint32_t coverage, resistanceType;
    float holeSize, pitch, size;
    std::vector<uint32_t> problems;
  } cases[] = {{1, 2, 0.03f, 0.02f, 1, {4}}, {0, 2, 0.03f, 0.02f, 1, {}}, {1, 0, 0.03f, 0.02f, 1, {}},
               {1, 2, 0, 0, 1, {4}},         {1, 2, 0.01f, 0.01f, 1, {}}, {0, 0, 0.01f, 0.01f, 0, {2, 3}}};
  for (const auto& one : cases) {
    PerforatedPlateRecord record;
    record.coverage = one.coverage;
    record.resistanceType = one.resistanceType;
    record.holeSize = one.holeSize;
    record.pitchX = record.pitchY = one.pitch;
    record.sizeX = record.sizeY = one.size;
    EXPECT_EQ(GOPerforatedPlate(record).validate(), one.problems);
  }
}

// A cell of 0.01 by 0.02 has an area of 0.0002, and so has a regular hexagon with a side of
// 0.0087738266. In float the ratio comes out slightly above 1, and validate has to let that pass.
TEST(PerforatedPlate, TakesTheLargestHolesThatItsSheetAllows) {
  PerforatedPlateRecord record;
  record.holeType = 2;
  record.pitchX = 0.01f;
  record.pitchY = 0.02f;
  record.holeSize = 0.0087738266f;
  EXPECT_GT(record.getFreeAreaRatio(), 1.f);  // by rounding alone
  EXPECT_TRUE(GOPerforatedPlate(record).validate().empty());
}

TEST(PerforatedPlate, FollowsItsHolesUntilSomebodyGivesTheFreeArea) {
  GOPerforatedPlate plate(ObjectRecord{});
  const auto ratio = [&] { return plate.getRecord().freeAreaRatio; };
  EXPECT_FLOAT_EQ(ratio(), 0.25f);
  // The 0.9 is given in the same edit as new hole sizes and has no effect: while coverage is on,
  // the ratio comes from the holes. Only after coverage is set to 0, further down, does 0.9 count.
  const auto old = edit<PerforatedPlateDataSet>(plate, [](auto& set) {
    set.diameter.setStoredValue(0.005);
    set.sideLength.setStoredValue(0.01);
    set.definedFreeAreaRatio.setStoredValue(0.9);
  });
  EXPECT_FLOAT_EQ(ratio(), 0.01f);
  applyTo(plate, *old);
  EXPECT_FLOAT_EQ(ratio(), 0.25f);
  edit<PerforatedPlateDataSet>(plate, [](auto& set) {
    set.coverage.setStoredFromModelValue(0);
    set.definedFreeAreaRatio.setStoredValue(0.9);
  });
  EXPECT_FLOAT_EQ(ratio(), 0.9f);
  EXPECT_GE(countTaken<PerforatedPlateDataSet>(plate), 15);
}

TEST(PerforatedPlate, StraightensTheFlowWithASecondPrimitive) {
  GOPerforatedPlate plate;
  EXPECT_THAT(namesOf(plate), ElementsAre("ResistancePrimitive"));
  edit<PerforatedPlateDataSet>(plate, [](auto& set) { set.straightenFlow.setStoredValue(true); });
  EXPECT_THAT(namesOf(plate), ElementsAre("ResistancePrimitive", "SourcePrimitive"));
  const auto& source = dynamic_cast<const PRJSourceCuboid&>(*plate.children()[1]);
  EXPECT_EQ(source.getSide(), 1u);
  EXPECT_EQ(source.getSource()->getOptionCount(), 2u);
  // The copy has primitives of its own: resetting the original to a default record drops the
  // original's source and leaves the copy with two.
  GOPerforatedPlate copy(plate);
  plate.setFromRecord({});
  EXPECT_THAT(namesOf(plate), ElementsAre("ResistancePrimitive"));
  EXPECT_EQ(copy.children().size(), 2u);
  // A third size of 0 is accepted and does not become the thickness. A zero in x is refused, and
  // the refused call leaves sizeX at 2.
  EXPECT_TRUE(copy.resize({2, 3, 0}));
  EXPECT_EQ(copy.getRecord().thickness, 1);
  EXPECT_FALSE(copy.resize({0, 3, 1}));
  EXPECT_EQ(copy.getRecord().sizeX, 2);
}

TEST(FixedFlow, BlowsThroughItsFace) {
  PRJAmbientP outside = makeAmbient("Outside"), other = makeAmbient("Other");
  FakeResolver resolver;
  resolver.addAttribute(AttributeType::ambient, "Outside", &outside);
  resolver.addAttribute(AttributeType::ambient, "Other", &other);
  FixedFlowRecord record;
  record.flowRate = 0.5f;
  GOFixedFlow flow(record, &outside);
  ASSERT_THAT(namesOf(flow), ElementsAre("FixedFlowPrimitive"));
  // This reference is used again after the resizes, the edits and the detaching, so those must
  // change the primitive in place; replacing it would leave the reference dangling.
  const auto& face = dynamic_cast<const PRJFixedFlowPrimRectangle&>(*flow.children()[0]);
  EXPECT_EQ(face.getFixedFlowAttribute(), flow.getFlow());
  // The sign of a size is dropped and the third size ignored, because the face is flat: {-2, 3, 7}
  // gives a box of 2 by 3 by 0.
  EXPECT_TRUE(flow.resize({-2, 3, 7}));
  EXPECT_FALSE(flow.resize({0, 3, 1}));
  EXPECT_EQ(flow.children()[0]->getBoxInParent().size(), Vector3D(2, 3, 0));
  EXPECT_EQ(flow.getRecord().ambient.getName(), "Outside");
  EXPECT_EQ(flow.getAttribute(AttributeType::ambient, 1), nullptr);

  // The resolver goes along with the edit and its undo, as the sheet refers to the ambient; both
  // ambients were registered above under their names.
  const auto old = edit<zyndata::FixedFlowDataSet>(
      flow, [&](auto& set) { set.ambientConditions.setAttachment(&other, false); }, &resolver);
  EXPECT_TRUE(flow.getAmbient() == &other && flow.getFlow()->getAmbientIdentity().getName() == "Other");
  applyTo(flow, *old, &resolver);
  EXPECT_EQ(flow.getAmbient(), &outside);
  EXPECT_TRUE(flow.detachAttribute(AttributeType::ambient));
  EXPECT_EQ(face.getFixedFlowAttribute()->getAmbientIdentity(), EntityRecord());
  EXPECT_GE((countTaken<zyndata::FixedFlowDataSet>(flow)), 14);
  EXPECT_THAT(GOFixedFlow().validate(), ElementsAre(GOFixedFlow::noFlow));
}

// The four low bits of the counter switch the four sides, so the 16 rounds cover every
// combination, including none.
TEST(SquareDiffuser, DeliversItsFlowThroughItsActiveSides) {
  PRJAmbientP outside = makeAmbient("A name that is as long as it may be");
  for (int sides = 0; sides < 16; ++sides) {
    SquareDiffuserRecord record;
    record.lengthX = 0.6f;
    record.widthY = 0.4f;
    record.thicknessZ = 0.1f;
    record.volumeFlowRate = 0.24f;
    record.x0High = sides & 1;
    record.x0Low = sides & 2;
    record.y0High = sides & 4;
    record.y0Low = sides & 8;
    GOSquareDiffuser diffuser(record, &outside);
    ASSERT_TRUE(diffuser.build());
    EXPECT_EQ(diffuser.countPrimitives(), diffuser.children().size());
    double flow = 0;
    for (const auto& child : diffuser.children()) {
      auto& jet = dynamic_cast<GOFixedFlow&>(*child);
      const ZYNDoubleBox box = jet.getGlobalBox();
      // Speed times area, summed over the jets, must give back the whole 0.24 however many sides
      // share it, and 0 when none is active.
      flow += jet.getFlow()->getFlowSpeed() * jet.getRecord().sizeX * jet.getRecord().sizeY;
      EXPECT_EQ(jet.getAmbient(), &outside);
      // A jet is named after its axis and end, so "High" at index 2 places it on the far face and
      // any other name at 0.
      const int axis = child->getName()[0] == 'X' ? 0 : 1;
      const double face = std::string_view(child->getName()).find("High") == 2 ? diffuser.getGlobalBox().hi[axis] : 0;
      EXPECT_TRUE(std::abs(box.lo[axis] - face) < 1e-9 && std::abs(box.hi[axis] - face) < 1e-9) << child->getName();
      EXPECT_NEAR(box.size()[1 - axis], diffuser.getGlobalBox().size()[1 - axis], 1e-9);
      // The tolerance is wider here because 0.1f differs from 0.1 by about 1.5e-9.
      EXPECT_NEAR(box.size().z, 0.1, 1e-7);
    }
    EXPECT_NEAR(flow, sides == 0 ? 0 : 0.24, 1e-6);
    // The record holds 31 characters of the name and drops the rest.
    EXPECT_STREQ(diffuser.getRecord().ambientName, "A name that is as long as it ma");
  }
}

TEST(SquareDiffuser, MakesNewJetsForNewValues) {
  PRJAmbientP outside = makeAmbient("Outside");
  GOSquareDiffuser diffuser(SquareDiffuserRecord(), &outside);
  // Fetches the first jet anew on each call, since new values bring new jets and a kept reference
  // could dangle.
  const auto speed = [&] { return dynamic_cast<GOFixedFlow&>(*diffuser.children()[0]).getFlow()->getFlowSpeed(); };
  EXPECT_EQ(speed(), 0);
  edit<zyndata::SquareDiffuserDataSet>(diffuser, [](auto& set) { set.volumeFlowRate.setStoredValue(8); });
  EXPECT_EQ(speed(), 2);
  diffuser.detachAttribute(AttributeType::ambient);
  EXPECT_EQ(dynamic_cast<GOFixedFlow&>(*diffuser.children()[0]).getAmbient(), nullptr);
  EXPECT_EQ(diffuser.getRecord().ambient, zynserial());
  EXPECT_GE((countTaken<zyndata::SquareDiffuserDataSet>(diffuser)), 11);
  // Jets of no height have no area to divide the flow by; their speed must then be 0 and not
  // infinite.
  EXPECT_TRUE(diffuser.resize({1, 1, 0}));
  EXPECT_EQ(speed(), 0);
}
