// What users do to the places of objects: sizes that were asked for, and the way back through every step.
#include <gtest/gtest.h>

#include <random>

#include "data/DataChangeRecord.h"
#include "datasets/LocationDataSet.h"
#include "geometry/PRJSolidCuboid.h"
#include "model/PRJAssembly.h"

namespace {

using zyndata::LocationDataSet;

// Equal seeds repeat a run with the same standard library. Every draw moves the one engine on, so
// an added or reordered call changes the values after it.
class Random {
 public:
  explicit Random(unsigned seed) : engine_(seed) {}
  int below(int count) { return std::uniform_int_distribution(0, count - 1)(engine_); }
  // Lengths from a tenth of a micrometre to a hundred metres.
  double length() { return std::pow(10, std::uniform_real_distribution(-7., 2.)(engine_)); }
  double coordinate() { return below(2) ? length() : -length(); }
  Vector3D lengths() { return {length(), length(), length()}; }
  Vector3D point() { return {coordinate(), coordinate(), coordinate()}; }
  // Half of the angles are multiples of 45 from 0 to 315, the others lie between 0.3 and 359.3 and
  // are never such a multiple.
  double degrees() { return below(2) ? 45. * below(8) : below(360) + 0.3; }

 private:
  std::mt19937 engine_;
};

// The box around all eight corners of a cuboid.
Vector3D extentOf(const Transform3D& place) {
  Vector3D low = place.transformPoint({}), high = low;
  for (int corner = 1; corner < 8; ++corner) {
    // The bits of corner pick a corner of the unit cube: 5 is binary 101 and stands for (1, 0, 1).
    // Corner 0 has already set both bounds.
    const Vector3D point = place.transformPoint({corner & 1 ? 1. : 0., corner & 2 ? 1. : 0., corner & 4 ? 1. : 0.});
    for (int i = 0; i < 3; ++i) low[i] = std::min(low[i], point[i]), high[i] = std::max(high[i], point[i]);
  }
  return high - low;
}

TEST(PRJCuboid, TurnedOnesTakeTheSizeThatIsAskedFor) {
  PRJSolidCuboid plate(EntityRecord{}, {0, 0, 0}, {0.01, 0.01, 0.001});
  plate.rotateAboutLine({0, 0, 1}, {}, 45);
  const Vector3D before = plate.getRelativeExtentSize();
  // Scaling along its own edges could not do this: edges a and b at 45 degrees give (a + b) /
  // sqrt(2) along both axes, but 0.02 is asked along x and about 0.01414 along y.
  plate.setRelativeSize({0.02, before.y, before.z}, 0);
  EXPECT_EQ(extentOf(plate.getRelativeTransform()), (Vector3D{0.02, before.y, before.z}));

  PRJSolidCuboid film(EntityRecord{}, {0, 0, 0}, {1, 1, 1e-9}), flat(EntityRecord{}, {0, 0, 0}, {1, 1, 0});
  for (PRJSolidCuboid* const one : {&film, &flat}) {
    one->rotateAboutAxis('x', 90);  // which leaves a rounding error along y
    one->setRelativeSize({1, 0.5, 1}, 0);
  }
  // The film has a real thickness along y, which grows from 1e-9 to 0.5. The flat one has none,
  // and its rounding error must not be blown up to 0.5.
  EXPECT_EQ(film.getRelativeExtentSize(), (Vector3D{1, 0.5, 1}));
  EXPECT_EQ(flat.getRelativeExtentSize(), (Vector3D{1, 0, 1}));
}

TEST(PRJCuboid, NeverBecomesLargerThanWasAskedFor) {
  Random random(32);
  for (int round = 0; round < 2000; ++round) {
    PRJAssembly outer, *const inner = outer.addChild(std::make_unique<PRJAssembly>());
    auto* const block = inner->addChild(std::make_unique<PRJSolidCuboid>(EntityRecord{}, Vector3D{}, random.lengths()));
    for (PRJTransfObj* object :
         {static_cast<PRJTransfObj*>(&outer), static_cast<PRJTransfObj*>(inner), static_cast<PRJTransfObj*>(block)}) {
      object->rotateAboutLine(random.point(), {}, random.degrees());
    }
    const bool global = random.below(2);
    const auto size = [&] { return extentOf(global ? block->getGlobalTransform() : block->getRelativeTransform()); };
    const Vector3D before = size();
    Vector3D asked = random.lengths();
    const int passedOver = random.below(4);  // or none
    // A zero asks for nothing along its axis. Drawing 3 leaves all three sizes as they are.
    if (passedOver < 3) asked[passedOver] = 0;
    global ? block->setGlobalSize(asked, round % 2) : block->setRelativeSize(asked, round % 2);
    const Vector3D after = size();
    // Lengths run from 1e-7 to 100, so the tolerance grows with them: two diagonals of 100 allow
    // 2e-11.
    const double rounding = 1e-13 * (before.length() + after.length());  // of the turns
    for (int i = 0; i < 3; ++i) {
      const auto is = [&](double expected) { return std::abs(after[i] - expected) <= rounding; };
      // Each extent is either the old one or the one asked for; the axis passed over may only keep
      // its old one.
      EXPECT_TRUE(is(before[i]) || (i != passedOver && is(asked[i]))) << round << ": " << before << asked << after;
    }
  }
}

// Two assemblies, one in the other, with blocks in both. Every step changes some of the objects and is kept as the host
// keeps it.
class Model {
 public:
  explicit Model(unsigned seed) : random_(seed) {
    auto* const inner = root_.addChild(std::make_unique<PRJAssembly>());
    objects_ = {&root_, inner};
    for (PRJComposite* const parent : {static_cast<PRJComposite*>(&root_), static_cast<PRJComposite*>(inner)}) {
      for (int i = 0; i < 2; ++i) {
        objects_.push_back(
            parent->addChild(std::make_unique<PRJSolidCuboid>(EntityRecord{}, random_.point(), random_.lengths())));
      }
    }
  }

  using Step = std::vector<std::pair<PRJTransfObj*, std::unique_ptr<zyndata::DataSet>>>;

  Step change() {
    Step step;
    // One kind holds for the whole step: 0 to 3 edit through a data set, 4 to 7 move directly.
    // Each object takes part by chance, so a step can be empty.
    const int kind = random_.below(8);
    for (PRJTransfObj* const object : objects_) {
      if (random_.below(2)) step.emplace_back(object, kind < 4 ? edit(*object) : move(*object, kind));
    }
    return step;
  }
  // Answers the step that leads back again.
  Step takeBack(const Step& step) {
    Step back;
    // The last change goes back first, since each data set holds what stood just before its own
    // change. The answer is therefore reversed too, and taking it back runs in the first order
    // again.
    for (auto kept = step.rbegin(); kept != step.rend(); ++kept) {
      back.emplace_back(kept->first, apply(*kept->first, dynamic_cast<LocationDataSet&>(*kept->second)));
    }
    return back;
  }
  // Everything that the steps can change, to the last bit.
  std::string bits() const {
    std::string all;
    for (const PRJTransfObj* const object : objects_) {
      for (const Transform3D& place : {object->getRelativeTransform(), object->getCumulativeTransform()}) {
        // Raw bytes tell 0.0 from -0.0, which == would not.
        all.append(reinterpret_cast<const char*>(&place), sizeof place);
      }
      all += object->getName() + std::to_string(object->getCollapsedTo() * 10 + object->getCollapseDirection());
    }
    return all;
  }

 private:
  std::unique_ptr<zyndata::DataSet> apply(PRJTransfObj& object, LocationDataSet& next) {
    auto old = std::make_unique<LocationDataSet>(nullptr);
    zyndata::DataChangeRecord record;
    object.applyDataSet(next, *old, record);
    return old;
  }
  std::unique_ptr<zyndata::DataSet> edit(PRJTransfObj& object) {
    LocationDataSet set(nullptr);
    // Starting from the present values keeps the fields that are not drawn. In about 9 of 100
    // edits none is, and the set is applied unmodified.
    object.fillDataSet(set);
    if (random_.below(2)) set.position[random_.below(3)].setValue(random_.coordinate());
    if (random_.below(2)) set.size[random_.below(3)].setValue(random_.length());
    if (random_.below(3) == 0) set.collapse.setValue(static_cast<unsigned>(random_.below(10)));
    if (random_.below(3) == 0) set.name.setValue(std::to_string(random_.below(100)));
    if (random_.below(5) == 0) set.markAllModified();
    return apply(object, set);
  }
  std::unique_ptr<zyndata::DataSet> move(PRJTransfObj& object, int kind) {
    LocationDataSet before(nullptr);
    object.fillDataSet(before);
    auto old = std::make_unique<LocationDataSet>(nullptr);
    // The calls below hand back nothing to undo them with, so the exact place is noted beforehand.
    old->exactPlace.setStoredValue(before.exactPlace.value);
    switch (kind) {
      case 4:
        object.rotate(random_.point(), random_.point(), random_.degrees());
        break;
      case 5:
        object.mirrorGlobal(random_.point(), random_.point());
        break;
      case 6:
        object.setGlobalPosition(random_.point());
        break;
      default:
        object.resizeAndMoveGlobal({random_.length(), 0, 1}, random_.point());
    }
    return old;
  }

  Random random_;
  PRJAssembly root_;
  // Points at root_ itself and at objects below it, so a Model must stay where it was built.
  std::vector<PRJTransfObj*> objects_;
};

TEST(PlaceUndo, GivesBackEveryBitOfARandomChain) {
  for (unsigned seed = 0; seed < 20; ++seed) {
    Model model(seed);
    std::vector<Model::Step> steps;
    // states[i] stood before step i and states[i + 1] after it, so there is one more state than
    // there are steps.
    std::vector<std::string> states{model.bits()};
    for (int i = 0; i < 30; ++i) {
      steps.push_back(model.change());
      states.push_back(model.bits());
    }
    for (int round = 0; round < 2; ++round) {
      for (std::size_t i = steps.size(); i-- > 0;) {
        // Each step is replaced by its own inverse, so one slot serves the undo, then the redo,
        // and in the second round the undo of that redo.
        steps[i] = model.takeBack(steps[i]);
        ASSERT_TRUE(model.bits() == states[i]) << "seed " << seed << ", undo of step " << i;
      }
      for (std::size_t i = 0; i < steps.size(); ++i) {
        steps[i] = model.takeBack(steps[i]);
        ASSERT_TRUE(model.bits() == states[i + 1]) << "seed " << seed << ", redo of step " << i;
      }
    }
  }
}

}  // namespace
