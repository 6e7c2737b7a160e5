#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "board/powermap/net.h"

namespace {

constexpr double inch = 0.0254;

void addPower(qx::net& net, std::size_t layer) { net.getLayer(layer)->setCells({{0, 0, 1.0}}, 1, 1); }

}  // namespace

TEST(Net, DepthsBecomeHeightsAndEmptySlotsDisappear) {
  qx::net net("n");
  net.normalise();
  EXPECT_EQ(net.getTotalHeight(), 0);
  EXPECT_EQ(net.getMinLayerGap(), 100);

  net.setLayerCount(4);
  net.setLayer(0, "top", 0, 1);
  net.setLayer(2, "bottom", 1, 2);
  EXPECT_FALSE(net.setLayer(4, "none", 0, 1));
  EXPECT_FALSE(net.addVia(0, 1, 0, 0, 1, 0, 0));
  addPower(net, 0);
  net.normalise();
  ASSERT_EQ(net.getLayers().size(), 2u);
  EXPECT_EQ(net.getLayers()[0]->getName(), "bottom");
  EXPECT_FLOAT_EQ(net.getLayers()[0]->z(), 0);
  EXPECT_FLOAT_EQ(net.getLayers()[1]->z(), 2 * inch);
  EXPECT_FLOAT_EQ(net.getTotalHeight(), 3 * inch);
  EXPECT_EQ(net.getPowerLayer(0)->getName(), "top");
  EXPECT_EQ(net.getPowerLayer(1), nullptr);
}

TEST(Net, SmallestGapIsBetweenPowerLayersOrTheThinnestOne) {
  const struct {
    std::vector<std::pair<float, float>> layers;  // position and thickness
    double gap;
  } cases[] = {
      {{{0, 3}, {4, 3}, {9, 3}}, 1},
      {{{0, 3}, {4, 0.5}, {9, 3}}, 0.5},
      {{{2, 3}}, 2},
      // Touching layers, apart by rounding alone.
      {{{0, 0.0007f}, {0.0007f, 0.0041f}, {0.0048f, 0.0013f}, {0.0061f, 0.0059f}, {0.012f, 0.0007f}}, 0.0007},
  };
  for (const auto& [layers, gap] : cases) {
    qx::net net("n");
    net.setLayerCount(layers.size());
    for (std::size_t i = 0; i < layers.size(); ++i) {
      net.setLayer(i, "", layers[i].first, layers[i].second);
      addPower(net, i);
    }
    net.normalise();
    EXPECT_FLOAT_EQ(net.getMinLayerGap(), gap * inch);
  }
}

TEST(Via, BoxReachesFromPowerLayerToPowerLayerWithTheRoundAreaAsSection) {
  qx::net net("n");
  net.setLayerCount(3);
  net.setLayer(0, "top", 0, 1);
  net.setLayer(1, "core", 1, 4);
  net.setLayer(2, "bottom", 5, 2);
  net.addVia(2, 0, 10, 20, 0.5, 0, 0.125);
  net.addVia(0, 1, 10, 20, 0.5, 0, 0);
  net.setLayer(2, "bottom", 5, 3);  // the vias go to the layer as it is defined last
  addPower(net, 0);
  addPower(net, 2);
  net.normalise();
  net.computeViaBoxes();

  const qx::via& through = net.getVias()[0];
  EXPECT_EQ(&through.getStartLayer(), net.getPowerLayer(0));
  const auto& [lower, upper] = through.getBox();
  EXPECT_NEAR(lower[2], 3 * inch, 1e-7);
  EXPECT_NEAR(upper[2], 7 * inch, 1e-7);
  EXPECT_NEAR((lower[1] + upper[1]) / 2, 20 * inch, 1e-7);
  EXPECT_NEAR((upper[0] - lower[0]) * (upper[1] - lower[1]) / through.getOuterArea(), 1, 1e-6);
  const auto hole = through.getHoleBox();
  EXPECT_NEAR(std::pow(hole.upper[0] - hole.lower[0], 2) / through.getHoleArea(), 1, 1e-6);
  EXPECT_NEAR(through.getOuterArea() / through.getHoleArea(), 4, 1e-6);

  const auto [low, high] = net.getVias()[1].getZRange();
  EXPECT_NEAR(low, 5 * inch, 1e-7);  // the middle of the core
  EXPECT_NEAR(high, 7 * inch, 1e-7);
}

TEST(Via, PlatingUpToTheRadiusAndBeyondFillsIt) {
  const qx::layer layer("a", 0, 1);
  for (const float plating : {0.01f, 0.02f, 5.0f}) {
    const qx::via via(layer, layer, 0, 0, 0.02f, 0, plating);
    EXPECT_TRUE(via.isFilled());
    EXPECT_NEAR(via.getPlating(), 0.000254 - 1e-9, 1e-11);
    EXPECT_NEAR(via.getHoleArea(), std::numbers::pi * 1e-18, 1e-20);
  }
  EXPECT_FALSE(qx::via(layer, layer, 0, 0, 0.02f, 0, 0.0099f).isFilled());
}

TEST(Via, WireframeIsBuiltOnceFromTheFootprint) {
  const qx::layer top("a", 0, 0), bottom("b", 1, 0);
  qx::via via(top, bottom, 0, 0, static_cast<float>(0.01 / inch), 0, 0);
  EXPECT_TRUE(via.getShape().ensureWireframe(via));
  EXPECT_TRUE(via.getShape().ensureWireframe(via));
  const auto& footprint = via.getShape().getFootprintPoints();
  const auto& wireframe = via.getShape().getWireframePoints();
  ASSERT_EQ(footprint.size(), 4u);
  ASSERT_EQ(wireframe.size(), 16u);
  EXPECT_FLOAT_EQ(footprint[0].x, -0.0044311348f);
  EXPECT_FLOAT_EQ(footprint[2].y, 0.0044311348f);
  for (std::size_t i = 1; i < wireframe.size(); ++i) {
    const auto &a = wireframe[i - 1], &b = wireframe[i];
    EXPECT_EQ((a.x != b.x) + (a.y != b.y) + (a.z != b.z), 1) << "point " << i << " does not follow an edge";
  }
  via.getShape().buildFootprint(via);
  EXPECT_EQ(footprint.size(), 8u);
}

TEST(Layer, WallsStandOnTheEdgesOfTheOutlines) {
  qx::net net("n");
  net.setLayerCount(1);
  net.setLayer(0, "a", 0, 1);
  net.setGrid(5, 5, 1, 2, 3, 3);
  qx::face_map faces;
  faces.resize(3, 3);
  faces.markCell(1, 2);
  net.getLayer(0)->traceOutlines(faces);
  net.buildWallPolygons();
  net.buildWallPolygons();
  const auto& walls = net.getLayer(0)->getWallPolygons();
  ASSERT_EQ(walls.size(), 1u);
  ASSERT_EQ(walls[0].size(), 20u);
  const float x = 2 * 0.0254f, y = 2 * 0.0254f, nextX = 3 * 0.0254f, high = 0.0254f;
  const std::vector<qx::point3> first(walls[0].begin(), walls[0].begin() + 5);
  EXPECT_EQ(first, (std::vector<qx::point3>{{x, y, 0}, {nextX, y, 0}, {nextX, y, high}, {x, y, high}, {x, y, 0}}));
}
