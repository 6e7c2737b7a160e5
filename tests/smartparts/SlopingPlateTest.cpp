/*
 * Tests the sloping plate in both of its forms: as one thin primitive, and as a thick body filled
 * with cuboids and prisms. The solids are measured against the exact tilted rectangle, and the
 * choice of step against a search repeated here. Other tests resize the plate, undo its settings
 * and follow its finishes, grid constraints and power to the solids. Most plates come from thick()
 * or bySides(), and children() builds the solids that are then looked at.
 */
#include <gmock/gmock.h>

#include "attributes/PRJGridConstraintP.h"
#include "attributes/PRJThermalP.h"
#include "data/DataChangeRecord.h"
#include "datasets/SlopingBlockDataSet.h"
#include "geometry/PRJSlopingPlate.h"
#include "smartparts/GOSlopingPlate.h"
#include "smartparts/PartContents.h"
#include "smartparts/SlopeRealiser.h"
#include "support/FilledSpace.h"
#include "support/ModelObjects.h"
#include "support/SettingsEdits.h"

namespace {

using testing::ElementsAre;
using testing::Optional;
using zyndata::SlopingBlockDataSet;

// Level 0 asks for a plate filled with solids; a default record gives the thin one. The angle is
// in degrees.
SlopingPlateRecord thick(double length, double thickness, double angle, double width = 1) {
  SlopingPlateRecord record;
  record.modelingLevel = 0;
  record.length = length;
  record.thickness = thickness;
  record.angle = angle;
  record.width = width;
  return record;
}

// Makes the two sides decide instead of length and angle, which follow from them: 0 and 2 give an
// angle of 0 and a length of 2.
SlopingPlateRecord bySides(SlopingPlateRecord record, double opposite, double adjacent) {
  record.defineUsing = 1;
  record.opposite = opposite;
  record.adjacent = adjacent;
  return record;
}

// Whether a point lies in the plate, and not just on its border.
bool isInPlate(const SlopingPlateRecord& plate, const Vector3D& p, double margin) {
  // Turns the point back by the angle: along runs up the slope and through runs across the
  // thickness. At 30 degrees the point y 0, z 0.1 has along 0.05 and through 0.087. A positive
  // margin shrinks the plate, a negative one widens it.
  const double sine = std::sin(plate.angle * degree), cosine = std::cos(plate.angle * degree);
  const double along = p.y * cosine + p.z * sine, through = p.z * cosine - p.y * sine;
  return p.x > 0 && p.x < plate.width && along > margin && along < plate.length - margin && through > margin &&
         through < plate.thickness - margin;
}

}  // namespace

TEST(SlopingPlate, ThickItIsFilledWithSolidsAtAnyAngle) {
  // Some plates are thicker than they are long, so that the faces with the steps change places,
  // and the angles lie closely on both sides of 45.
  const struct {
    double length, thickness;
  } plates[] = {{1, 0.1}, {1, 0.37}, {1, 1}, {0.2, 1}, {3, 1}, {1, 0.02}, {1, 3}};
  for (const auto& [length, thickness] : plates) {
    for (const double angle : {0.5, 10., 30., 44.9, 45., 45.1, 60., 77., 89.}) {
      SCOPED_TRACE(std::to_string(length) + " by " + std::to_string(thickness) + " at " + std::to_string(angle));
      const SlopingPlateRecord record = thick(length, thickness, angle, 2);
      GOSlopingPlate plate(record);
      // The width is 2. The right volume and the counts of solids at single points together rule
      // out gaps and overlaps.
      EXPECT_NEAR(volumeOfSolids(plate), 2 * length * thickness, 1e-9);
      const ZYNDoubleBox box = plate.getLocalBoundingBox();
      for (int axis = 0; axis < 3; ++axis) {
        EXPECT_NEAR(plate.computeGlobalBoundingBox().lo[axis], box.lo[axis], 1e-9);
        EXPECT_NEAR(plate.computeGlobalBoundingBox().hi[axis], box.hi[axis], 1e-9);
      }
      // The truth value counts as 0 or 1. Inside the plate there must be exactly one solid and
      // outside none; within 1e-9 of the border either will do.
      lookThrough(plate, box, [&](const Vector3D& p, int count) {
        EXPECT_LE(count, isInPlate(record, p, -1e-9)) << p;
        EXPECT_GE(count, isInPlate(record, p, 1e-9)) << p;
      });
    }
  }
}

TEST(SlopingPlate, BlocksComeFirstThenThePrismsOfItsEnds) {
  GOSlopingPlate plate(thick(1, 0.3, 30));
  const std::vector<std::string> names = namesOf(plate);
  const auto blocks = std::ranges::count_if(names, [](const auto& name) { return name.starts_with("Cuboid"); });
  // An assertion, because the names below are looked up by an index counted from the number of
  // blocks.
  ASSERT_GT(blocks, 1);
  EXPECT_EQ(names[blocks - 1], "Cuboid" + std::to_string(blocks - 1));
  EXPECT_EQ(names[blocks], "LowYPrism0");
  EXPECT_EQ(names[blocks + 1], "HighYPrism0");
  EXPECT_EQ(names[blocks + 2], "LowZPrism0");
  EXPECT_EQ(names[blocks + 3], "HighZPrism0");
  // Besides the four ends there are two more solids for each block, so the total is three times
  // the blocks plus four.
  EXPECT_EQ(names.size(), static_cast<std::size_t>(3 * blocks + 4));

  // Where the two long sides meet no common level there are the ends alone.
  GOSlopingPlate diamond(thick(1, 1, 45));
  // At 45 degrees the lower long face climbs from z 0 to 0.707 and the upper one from 0.707 to
  // 1.414, which leaves no height for a block between them.
  EXPECT_THAT(namesOf(diamond), ElementsAre("LowYPrism0", "HighYPrism0", "LowZPrism0", "HighZPrism0"));
}

// The corners of both long faces, compared each with each.
TEST(SlopeRealiser, KeepsTheCornersOfItsStepsApart) {
  for (const double angle : {12., 30., 44., 52., 80.}) {
    for (const double thickness : {0.011, 0.03, 0.08, 0.23, 0.6}) {
      // A steep plate is treated as its mirror image, so 52 degrees is worked out as 38, with y
      // and z exchanged.
      const double flat = angle <= 45 ? angle : 90 - angle;
      // way is the stretch that the steps divide among them, and depth is the distance between the
      // two long faces measured in the same direction.
      const double way = (std::cos(flat * degree) - thickness * std::sin(flat * degree)) * std::tan(flat * degree);
      const double depth = thickness / std::cos(flat * degree);
      const auto gapOf = [&](int steps) {
        const double step = way / steps;
        double gap = 1e15;
        // For a flat plate with a single step this loop does not run at all. The gap stays at
        // 1e15, and one step beats the finer divisions.
        for (int i = angle <= 45 ? 1 : 0; i < steps; ++i) {
          for (int j = 0; j < steps; ++j) {
            const double apart = std::abs(j * step + depth - i * step);
            // Corners at the same level do no harm, so a distance of zero is not counted as a gap.
            if (apart > 1e-12) gap = std::min(gap, apart);
          }
        }
        return gap;
      };
      // With the fewest steps, none is larger than depth. That number and the next two compete for
      // the widest gap. At 30 degrees and 0.08, way is 0.477 and depth 0.092, so 6, 7 and 8 are
      // tried; their gaps are 0.013, 0.024 and 0.027, and 8 wins.
      const int fewest = static_cast<int>(std::ceil(way / depth));
      int best = fewest + 2;
      if (gapOf(fewest + 1) > std::max(gapOf(fewest), gapOf(fewest + 2))) best = fewest + 1;
      if (gapOf(fewest) > std::max(gapOf(fewest + 1), gapOf(fewest + 2))) best = fewest;
      const SlopeRealiser slope(thick(1, thickness, angle));
      EXPECT_NEAR(angle <= 45 ? slope.getStepAlongZ() : slope.getStepAlongY(), way / best, 1e-12)
          << thickness << " at " << angle;
    }
  }
}

TEST(SlopingPlate, ThinItIsOneSlopingPrimitive) {
  GOSlopingPlate plate;
  ASSERT_THAT(namesOf(plate), ElementsAre("SlopingPlatePrimitive"));
  // The size is that of the box around a length of 1 at 45 degrees, hence the root of one half
  // along y and z.
  EXPECT_EQ(plate.children()[0]->getRelativeSize(), (Vector3D{1, std::sqrt(0.5), std::sqrt(0.5)}));
  EXPECT_FALSE(plate.canDecompose());
  EXPECT_EQ(plate.decompose().assembly, nullptr);
  EXPECT_FALSE(plate.lowerFaceGlobalBox().valid);
  SlopingPlateRecord record = plate.getRecord();
  record.thickness = 0.25;
  // The plate is built already, so the new thickness has to show in the primitive that children()
  // gives afterwards.
  plate.setFromRecord(record);
  EXPECT_EQ(dynamic_cast<PRJSlopingPlate&>(*plate.children()[0]).thickness, 0.25);
  EXPECT_EQ(plate.getEffectiveGlobalRotation().transformDirection({0, 1, 0}),
            (Vector3D{0, std::sqrt(0.5), std::sqrt(0.5)}));
}

TEST(SlopingPlate, SaysWhatIsWrongWithItsValues) {
  SlopingPlateRecord thin;
  thin.width = 0;
  // validate() lists the problems together and does not stop at the first one.
  EXPECT_THAT(GOSlopingPlate(bySides(thin, 0, 0)).validate(), ElementsAre(1, 2, 3));
  EXPECT_THAT(GOSlopingPlate(thick(0, 0, 90, 0)).validate(), ElementsAre(1, 2, 3, 5));
  EXPECT_THAT(GOSlopingPlate(thick(1, 1e-12, 45)).validate(), ElementsAre(6));
  const SlopingPlateRecord flat = GOSlopingPlate(bySides({}, 0, 2)).getRecord();
  EXPECT_EQ(flat.angle, 0);
  EXPECT_EQ(flat.length, 2);
  // With no thickness there is nothing to fill, so the plate has neither solids nor a box.
  GOSlopingPlate wrong(thick(1, 0, 30));
  EXPECT_TRUE(wrong.children().empty());
  EXPECT_FALSE(wrong.getLocalBoundingBox().valid);
}

TEST(SlopingPlate, FillsANewBoxOrStaysAsItIs) {
  // A thick plate takes a box if some angle and length fill it. The box of depth 0.05 is too
  // shallow for a thickness of 0.1: the angle could be 30 degrees at most and the length 0.05,
  // which never rises to 0.8.
  const struct {
    SlopingPlateRecord plate;
    Vector3D size;
    bool isTaken;
  } cases[] = {{{}, {2, 3, 4}, true},
               {bySides({}, 1, 1), {2, 3, 4}, true},
               {{}, {1, 0, 1}, false},
               {thick(1, 0.1, 30), {2, 0.5, 0.8}, true},
               {thick(1, 0.1, 30), {2, 50, 0.11}, true},
               {thick(1, 0.1, 80), {1, 0.3, 0.3}, true},
               {thick(0.2, 1, 70), {1, 1.01, 0.53}, true},
               {thick(0.88, 0.01, 60), {1, 0.001, 0.88}, false},
               {thick(1, 0.1, 30), {1, 0.05, 0.8}, false},
               {thick(1, 0.5, 30), {2, 0.3, 0.3}, false},
               {thick(1, 0.1, 30), {0, 0.5, 0.8}, false}};
  for (const auto& [record, size, isTaken] : cases) {
    SCOPED_TRACE(size);
    GOSlopingPlate plate(record);
    // Built beforehand, so that isBuilt() can tell the outcomes apart: a new size throws the
    // solids away, a refused one keeps them.
    plate.children();
    const ZYNDoubleBox before = plate.getGlobalBox();
    const SlopingPlateRecord values = plate.getRecord();
    EXPECT_EQ(plate.resize(size), isTaken);
    const ZYNDoubleBox after = plate.getGlobalBox();
    for (int axis = 0; axis < 3; ++axis) {
      // The low corner of the box stays where it was. A tilted thick plate reaches below its own
      // origin along y, so a new slope has to move the origin as well.
      EXPECT_NEAR(after.lo[axis], before.lo[axis], 1e-12);
      EXPECT_NEAR(after.size()[axis], (isTaken ? size : before.size())[axis], 1e-9);
    }
    EXPECT_EQ(plate.isBuilt(), !isTaken);
    if (isTaken) continue;
    // Compared without tolerance: a refusal must not leave a rounded or half-changed slope behind.
    EXPECT_EQ(plate.getRecord().angle, values.angle);
    EXPECT_EQ(plate.getRecord().length, values.length);
  }

  // Wider alone, it keeps its slope to the last bit.
  GOSlopingPlate plate(thick(1, 0.1, 33));
  // The 0 at the end names the x axis, so the zeros for y and z are not taken as sizes.
  plate.setGlobalSize({5, 0, 0}, 0);
  EXPECT_EQ(plate.getRecord().width, 5);
  EXPECT_EQ(plate.getRecord().angle, 33);
  EXPECT_EQ(plate.getRecord().length, 1);

  // One that is given by its sides turns and keeps its length.
  GOSlopingPlate sided(bySides(thick(1, 0.1, 0), 0.6, 0.8));
  // The sides 0.6 and 0.8 make a length of 1 at about 36.9 degrees, and a box as deep as it is
  // high turns that to 45.
  EXPECT_TRUE(sided.resize({1, 0.5, 0.5}));
  EXPECT_NEAR(sided.getRecord().angle, 45, 1e-9);
  EXPECT_NEAR(sided.getRecord().length, 1, 1e-12);
}

TEST(SlopeRealiser, FindsTheAngleAtWhichAPlateFillsABox) {
  for (const double length : {0.01, 0.3, 1., 7.}) {
    for (const double angle : {1., 20., 30., 44., 46., 63., 89.}) {
      const double sine = std::sin(angle * degree), cosine = std::cos(angle * degree);
      constexpr double thickness = 0.1;
      // The depth and height of the box around a tilted rectangle; the solver has to find the way
      // back from these to the angle.
      const double run = length * cosine + thickness * sine, rise = length * sine + thickness * cosine;
      EXPECT_THAT(solveSlopeAngle(run, rise, thickness, angle), Optional(testing::DoubleNear(angle, 1e-7)))
          << length << " at " << angle;
    }
  }
  // Ten degrees is merely where the search begins. With equal sides the answer is 45, because any
  // other would need a length equal to the thickness, and such a plate is at most 0.14 deep.
  EXPECT_THAT(solveSlopeAngle(0.5, 0.5, 0.1, 10), Optional(testing::DoubleNear(45, 1e-9)));
  EXPECT_EQ(solveSlopeAngle(0, 0, 0.1, 45), std::nullopt);
}

TEST(SlopingPlate, SettingsAreUndoneAndRedone) {
  // One plate given by length and angle, one by its sides and one thin, since an edit acts on
  // different values in each.
  for (const SlopingPlateRecord& record :
       {thick(1, 0.1, 33), bySides(thick(1, 0.1, 0), 0.3, 0.7), SlopingPlateRecord()}) {
    GOSlopingPlate plate(record);
    int told = 0;
    const auto make = [] { return std::make_unique<SlopingBlockDataSet>(nullptr); };
    const auto apply = [&](SlopingBlockDataSet& next, SlopingBlockDataSet& previous) {
      zyndata::DataChangeRecord changes;
      plate.applyDataSet(next, previous, changes);
      told += changes.hasFlag18Or0Or1();
    };
    const auto read = [&] {
      // Gathers what an edit may change into one value that can be compared. Asking for children()
      // also builds the plate after each edit, so the number of solids is checked too.
      const SlopingPlateRecord now = plate.getRecord();
      const Vector3D at = plate.getRelativeOrigin();
      return std::tuple(now.width, now.length, now.thickness, now.lengthUnit, now.angle, now.angleUnit,
                        now.modelingLevel, now.opposite, now.adjacent, now.defineUsing, plate.children().size(), at.x,
                        at.y, at.z, std::string(plate.getName()), plate.state.deactivated, plate.state.localizedGrid,
                        plate.state.lengthUnit);
    };
    // The lower limit makes sure that a fair number of edits was really tried.
    EXPECT_GE(countUndoneEdits(
                  make, [&](SlopingBlockDataSet& set) { plate.fillDataSet(set); }, apply, read, told),
              8);
  }
}

// Each face by an attribute of its own: it shows on the solids whose outer faces lie there.
TEST(SlopingPlate, AFinishOfOneFaceShowsThereAlone) {
  enum { highX = 1, lowX, highY, lowY, highZ, lowZ };
  constexpr const char* tags[] = {"HighY", "LowY", "HighZ", "LowZ"};
  std::vector<TestAttribute> finishes;
  // There is one more finish than faces, so that the number of a face can serve as index. They are
  // all made before the first is attached, as a growing vector would move them.
  for (int face = 0; face <= lowZ; ++face) finishes.emplace_back(AttributeType::surface);
  GOSlopingPlate plate(thick(1, 0.2, 30));
  for (int face = highX; face <= lowZ; ++face) plate.attachAttribute(finishes[face], face);
  const auto finishOf = [](const PRJTransfObj& solid, int face) {
    return solid.getAttribute(AttributeType::surface, face);
  };
  for (const auto& solid : plate.children()) {
    // The solids are turned against the plate: their z axis runs along its width the other way, so
    // their low z face is the high x face of the plate.
    EXPECT_EQ(finishOf(*solid, lowZ), &finishes[highX]);
    EXPECT_EQ(finishOf(*solid, highZ), &finishes[lowX]);
    if (solid->getTypeCode() == TypeCode::solidCuboid) {
      for (const int face : {highX, lowX, highY, lowY}) EXPECT_EQ(finishOf(*solid, face), nullptr);
    }
    // A prism is named after the face of the plate where it lies, and shows that finish on its own
    // face 7.
    for (int face = highY; face <= lowZ; ++face) {
      if (std::string_view(solid->getName()).starts_with(tags[face - highY])) {
        EXPECT_EQ(finishOf(*solid, 7), &finishes[face]) << solid->getName();
      }
    }
  }
  // The solids exist already, so taking the finish away must reach them too.
  plate.detachAttribute(AttributeType::surface, highZ);
  for (const auto& solid : plate.children()) {
    if (!std::string_view(solid->getName()).starts_with("HighZ")) continue;
    EXPECT_EQ(finishOf(*solid, 7), nullptr);
  }
  EXPECT_TRUE(plate.canAttachAttribute(AttributeType::thermal, 3));
  // Face 7 belongs to the prisms; the faces of the plate end at 6.
  EXPECT_FALSE(plate.canAttachAttribute(AttributeType::thermal, 7));
}

// Whatever quarter turn a prism has made, and whichever faces of the plate have the steps.
TEST(SlopingPlate, ItsStepsAskForCells) {
  // On a long thin plate the steps lie on the faces towards z, on a short thick one on those
  // towards y.
  for (const auto& [length, thickness, face] : {std::tuple(1., 0.2, "ZPrism"), std::tuple(0.2, 1., "YPrism")}) {
    GOSlopingPlate plate(thick(length, thickness, 30));
    const SlopeRealiser slope(plate.getRecord());
    for (const auto& solid : plate.children()) {
      const bool isOnALongFace = std::string_view(solid->getName()).find(face) != std::string_view::npos;
      for (const int axis : {2, 3}) {
        const GridConstIF* const constraint = solid->constraintAlong(axis).constraint;
        ASSERT_EQ(constraint != nullptr, isOnALongFace) << solid->getName();
        if (!constraint) continue;
        const double step = axis == 2 ? slope.getStepAlongY() : slope.getStepAlongZ();
        // A third of the step is the largest cell allowed, which asks for at least three cells in
        // each step. The limit is kept as a float, so the expected value is rounded likewise.
        EXPECT_THAT(constraint->getMaximumSize(), Optional(static_cast<float>(step / 3))) << solid->getName();
      }
    }
  }
}

TEST(SlopingPlate, ItsSolidsShareItsPower) {
  ThermalAttributeRecord record;
  initThermalRecord(record, "Power");
  record.totalPower = 10;
  PRJThermalP power(record);
  GOSlopingPlate plate(thick(1, 0.2, 30));
  plate.attachAttribute(power);
  double sum = 0;
  // Each solid answers with its own share, not with the 10 of the attribute, and the shares add up
  // to that again.
  for (const auto& solid : plate.children()) sum += solid->getAttribute(AttributeType::thermal)->getPower();
  EXPECT_NEAR(sum, 10, 1e-5);
  const auto pieces = plate.decompose();
  ASSERT_TRUE(pieces.assembly);
  EXPECT_EQ(pieces.assembly->children().size(), plate.children().size());
  // The pieces hold the same volume as the plate: 1 by 1 by 0.2.
  EXPECT_NEAR(volumeOfSolids(*pieces.assembly), 0.2, 1e-9);
}
