// What a command made comes and goes whole, also with an application that refuses now and then.
#include <gtest/gtest.h>

#include <random>
#include <set>

#include "commands/CommandManager.h"
#include "commands/MadeNodes.h"
#include "data/Plate.h"
#include "support/ScriptRun.h"
#include "zyninterface/GuiInterfaceManager.h"

namespace {

using zyncoreinterface::DataSets;
using zyncoreinterface::Ids;

// Items that leave nothing but a data set behind, from which they come back.
struct Shelf {
  bool take(const Ids& ids, DataSets* removed) {
    if (refuses()) return false;
    for (const auto& id : ids) {
      if (items.erase(id.number) == 0) continue;
      auto data = std::make_unique<PartDataSet>();
      data->position.setStoredValue(id.number);
      removed->push_back(std::move(data));
    }
    return true;
  }
  bool put(const DataSets& removed) {
    if (refuses()) return false;
    for (const auto& data : removed) {
      items.insert(static_cast<unsigned>(static_cast<const PartDataSet&>(*data).position.value));
    }
    return true;
  }
  bool refuses() { return random && (*random)() % 2 == 0; }

  std::set<unsigned> items{1, 2, 3};
  std::mt19937* random = nullptr;
};

struct GeometryShelf final : zyninterface::GuiGeometryNodeInterfaceManager {
  using GuiGeometryNodeInterfaceManager::createNodes;
  bool deleteNodes(const Ids& ids, DataSets* removed) override { return shelf.take(ids, removed); }
  bool createNodes(const DataSets& removed) override { return shelf.put(removed); }
  Shelf shelf;
};
struct AttributeShelf final : zyninterface::GuiAttributeInterfaceManager {
  bool deleteAttributes(const Ids& ids, DataSets* removed) override { return shelf.take(ids, removed); }
  bool createAttributes(const DataSets& removed) override { return shelf.put(removed); }
  void flushAll(DataSets& removed) override { shelf.take({{5, 1}, {5, 2}}, &removed); }
  Shelf shelf;
};
struct Application final : zyninterface::GuiInterfaceManager {
  GeometryShelf& getGuiGeometryNodeInterfaceManager() override { return geometry; }
  AttributeShelf& getGuiAttributeInterfaceManager() override { return attributes; }
  GeometryShelf geometry;
  AttributeShelf attributes;
};

TEST(MadeNodes, LosesNothingWhenManagersRefuse) {
  Application application;
  const zyncmd::ZynCmdModelAccess access{application};
  std::mt19937 random(1);
  application.geometry.shelf.random = application.attributes.shelf.random = &random;
  zyncmd::MadeNodes made;
  made.nodes = {{1, 2}, {1, 3}};
  made.attributes = {{5, 1}, {5, 2}};
  const std::set<unsigned> all{1, 2, 3};
  for (int round = 0; round < 200; ++round) {
    while (!made.takeOut(access)) continue;
    ASSERT_EQ(application.geometry.shelf.items, std::set<unsigned>{1});
    ASSERT_EQ(application.attributes.shelf.items, std::set<unsigned>{3});
    while (!made.bringBack(access)) continue;
    ASSERT_EQ(application.geometry.shelf.items, all);
    ASSERT_EQ(application.attributes.shelf.items, all);
  }
}

TEST(FlushAttributeCommand, FlushesAnewWhereTheApplicationHasNoOtherWay) {
  Application application;
  zyncmd::CommandManager commands{application};
  for (const auto& [element, left] : {std::pair("<flush_attribute/>", 1u), std::pair("<undo/>", 3u),
                                      std::pair("<redo/>", 1u), std::pair("<undo/>", 3u)}) {
    EXPECT_EQ(ScriptRun(commands, element).last, zynscript::Outcome::done) << element;
    EXPECT_EQ(application.attributes.shelf.items.size(), left) << element;
  }
}

}  // namespace
