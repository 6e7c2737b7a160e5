/*
 * Checks how SurfObjCheckVisitor finds what a flat plate or a block lies on. A visitor is built
 * for one object and a tolerance, is sent through the whole geometric model, and then holds the
 * container, cut-out or domain it met; getFaceOn tells the face for such a result. A new visitor
 * is built for each position, after the plate has been moved.
 */
#include <gtest/gtest.h>

#include "geometry/PRJCutOut.h"
#include "geometry/PRJOverAll.h"
#include "geometry/PRJSolidCuboid.h"
#include "project/Project.h"
#include "project/operations/SurfObjCheckVisitor.h"

namespace {

template <class Object>
Object& add(PRJComposite& parent, const Vector3D& corner, const Vector3D& size) {
  Object& object = *parent.addChild(std::make_unique<Object>());
  object.setGlobalSize(size, 1);
  object.setGlobalPosition(corner);
  return object;
}

TEST(SurfObjCheckVisitor, TellsWhatAPlateLiesOn) {
  Project project(Project::Roots::standard);
  PRJAssembly& root = *project.geometricModel.getRootAssembly();
  PRJOverAll& domain = *project.getThermalDomain();
  domain.setGlobalSize({1, 1, 1}, 1);
  domain.setGlobalPosition({});
  // All three reach up to 0.5, where the plate will lie. The third is switched off below and must
  // not be reported.
  PRJSolidCuboid &outer = add<PRJSolidCuboid>(root, {0, 0, 0}, {0.5, 0.5, 0.5}),
                 &inner = add<PRJSolidCuboid>(root, {0, 0, 0}, {0.4, 0.4, 0.5}),
                 &off = add<PRJSolidCuboid>(root, {0, 0, 0}, {0.5, 0.5, 0.5});
  off.state.deactivated = 1;

  PRJSolidCuboid& plate = add<PRJSolidCuboid>(root, {0.1, 0.1, 0.5}, {0.2, 0.2, 0.1});
  plate.setCollapse(1, 3);
  SurfObjCheckVisitor onTop(plate, 1e-6);
  project.geometricModel.accept(onTop);
  // The plate covers 0.1 to 0.3 in both directions and so lies on outer and inner alike. The
  // visitor names inner, but the face on outer can still be asked for.
  EXPECT_EQ(onTop.container, &inner);
  EXPECT_EQ(onTop.getFaceOn(onTop.container), 5);
  EXPECT_EQ(onTop.getFaceOn(&outer), 5);
  EXPECT_EQ(onTop.domain, nullptr);
  EXPECT_EQ(onTop.getFaceOn(nullptr), 0);

  // From 0.6 on the plate is clear of the cuboids, which end at 0.5, and rests on the bottom of
  // the domain.
  plate.setGlobalPosition({0.6, 0.6, 0});
  SurfObjCheckVisitor onGround(plate, 1e-6);
  project.geometricModel.accept(onGround);
  EXPECT_EQ(onGround.container, nullptr);
  EXPECT_EQ(onGround.domain, &domain);
  EXPECT_EQ(onGround.getFaceOn(onGround.domain), 6);

  PRJCutOut& cutOut = add<PRJCutOut>(root, {0.5, 0.5, 0}, {0.5, 0.5, 0.1});
  SurfObjCheckVisitor onCutOut(plate, 1e-6), solid(inner, 1e-6);
  project.geometricModel.accept(onCutOut);
  EXPECT_EQ(onCutOut.cutOut, &cutOut);
  project.geometricModel.accept(solid);
  EXPECT_EQ(solid.container, &outer);
  EXPECT_EQ(solid.domain, nullptr);
}

}  // namespace
