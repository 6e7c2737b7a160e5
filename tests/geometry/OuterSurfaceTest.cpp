/*
 * Checks the areas that getOuterAreas gives for solids standing apart and touching. The fixture
 * hangs each solid under one body and notes it in order of adding, so the expected areas must
 * follow that order. They are compared as built, after a turn, and after a mirroring on top of it.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "geometry/OuterSurface.h"
#include "geometry/PRJSlopingPlate.h"
#include "geometry/PRJSolidCuboid.h"
#include "geometry/PRJSolidInvertedTet.h"
#include "geometry/PRJSolidPrism.h"
#include "geometry/PRJSolidTet.h"
#include "model/PRJAssembly.h"

namespace {

class OuterSurface : public testing::Test {
 protected:
  template <class Solid>
  Solid& add(const Vector3D& position, const Vector3D& size) {
    solids_.push_back(body_.addChild(std::make_unique<Solid>(EntityRecord{}, position, size)));
    return static_cast<Solid&>(*solids_.back());
  }
  // However the body stands.
  void expectAreas(const std::vector<double>& areas) {
    const testing::Matcher<std::vector<double>> expected = testing::Pointwise(testing::DoubleNear(1e-9), areas);
    EXPECT_THAT(getOuterAreas(solids_), expected);
    body_.rotateAboutLine({1, 2, 3}, {0, 1, 0}, 50);
    EXPECT_THAT(getOuterAreas(solids_), expected);
    body_.mirror({1, 1, 0}, {});
    EXPECT_THAT(getOuterAreas(solids_), expected);
  }

 private:
  PRJAssembly body_;
  std::vector<PRJTransfObj*> solids_;
};

TEST_F(OuterSurface, IsThatOfEachShape) {
  const Vector3D size{2, 4, 6};
  add<PRJSolidCuboid>({0, 0, 0}, size);
  add<PRJSolidPrism>({10, 0, 0}, size);
  add<PRJSolidTet>({20, 0, 0}, size);
  add<PRJSolidInvertedTet>({30, 0, 0}, size);
  add<PRJSlopingPlate>({40, 0, 0}, size);
  add<PRJSolidCuboid>({50, 0, 0}, size).setCollapse(2, 3);
  // The tetrahedron has 4 + 6 + 12 at its right angles and 14 on the slant. The inverted one is
  // the cuboid without that corner: 88 - 22 + 14 = 80. A plate counts one side.
  expectAreas({88, 44 + 12 * std::sqrt(5), 36, 80, 2 * std::hypot(4, 6), 8});
}

TEST_F(OuterSurface, LacksWhatIsShared) {
  add<PRJSolidCuboid>({0, 0, 0}, {1, 1, 1});
  add<PRJSolidCuboid>({1, 0.5, 0}, {1, 1, 1});                  // half of a face
  add<PRJSolidPrism>({0, 0, 1}, {1, 1, 1});                     // its triangle
  add<PRJSolidCuboid>({0, 0, 0}, {1, 1, 1}).setCollapse(1, 3);  // a plate on it hides nothing
  // What two solids share is taken from both of them.
  expectAreas({6 - 0.5 - 0.5, 6 - 0.5, 3 + std::sqrt(2) - 0.5, 1});
}

}  // namespace
