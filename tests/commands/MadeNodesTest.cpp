// What a command made comes and goes whole, also with an application that refuses now and then, or throws.
#include <gtest/gtest.h>

#include <random>
#include <set>

#include "commands/AttributeCommands.h"
#include "commands/CommandManager.h"
#include "commands/MadeNodes.h"
#include "commands/SwapKept.h"
#include "data/Plate.h"
#include "support/FakeApplication.h"
#include "support/ModelMessages.h"
#include "support/ScriptRun.h"
#include "zyninterface/GuiInterfaceManager.h"

namespace {

using zyncoreinterface::DataSets;
using zyncoreinterface::Ids;
using zyncoreinterface::Nodes;

// Items that leave nothing but a data set behind, from which they come back.
struct Shelf {
  // Being static, this one count runs across the shelves of nodes and attributes alike. At -1 it
  // only moves further from zero. Set to n, it lets n ids through and throws at the next, which
  // leaves it at -1 again, so a second try works without a reset.
  static inline int worksFor = -1;  // so many items, and then it throws once

  // Lists an item in removed before it looks at the lock, so a locked shelf answers false with a
  // filled list and nothing erased. A throw at the second id leaves the first item erased, and its
  // data set in removed is then all there is to bring it back from. An id whose number is not held
  // is passed over and is no failure.
  bool take(const Ids& ids, DataSets* removed) {
    if (refuses()) return false;
    for (const auto& id : ids) {
      // The count falls before the shelf looks for the number, so ids it does not hold count as
      // well.
      if (worksFor-- == 0) throw std::runtime_error("broken");
      if (!items.contains(id.number)) continue;
      auto data = std::make_unique<PartDataSet>();
      // The number is all that is kept of an item; put reads it from the same property.
      data->position.setStoredValue(id.number);
      removed->push_back(std::move(data));
      if (!isLocked) items.erase(id.number);
    }
    return !isLocked;
  }
  // Inserts without asking whether the number is there already, so what is brought back twice
  // shows up twice. It leaves worksFor alone, so a rollback that runs after a throw in take is not
  // broken off by a second one.
  bool put(const DataSets& removed) {
    if (refuses()) return false;
    for (const auto& data : removed) {
      items.insert(static_cast<unsigned>(static_cast<const PartDataSet&>(*data).position.value));
    }
    return true;
  }
  // Both callers ask this before they touch anything, so a refusal of this kind leaves the items
  // and the list as they were. Without a generator the answer is no.
  bool refuses() { return random && (*random)() % 2 == 0; }

  // A plain set would hide an item that was put back twice.
  std::multiset<unsigned> items{1, 2, 3};
  bool isLocked = false;  // which it finds out once it has listed what it would take
  std::mt19937* random = nullptr;
};

// Lid and Fin carry the numbers 2 and 3, which the shelf holds from the start. Item 1 belongs to
// no node here and shows that the rest is left alone.
struct GeometryShelf final : zyninterface::GuiGeometryNodeInterfaceManager {
  using GuiGeometryNodeInterfaceManager::createNodes;
  Nodes getRootNodes() override { return {&lid, &fin}; }
  bool deleteNodes(const Ids& ids, DataSets* removed) override { return shelf.take(ids, removed); }
  bool createNodes(const DataSets& removed) override { return shelf.put(removed); }
  // Adds item 4 as the result and names attribute 3 as made, then takes the decomposed node off
  // the shelf. Attribute 3 is on its shelf from the beginning, so it is the first undo that
  // removes it.
  bool decomposeNode(zyncoreinterface::GuiInterface& node, DataSets& source, zynguinodes::GuiNodeId& result,
                     Ids& attributes) override {
    shelf.items.insert(4), result = {1, 4}, attributes = {{5, 3}};
    return shelf.take({node.getId()}, &source);
  }
  Shelf shelf;
  PlateNode lid{nullptr, "Lid", 2}, fin{nullptr, "Fin", 3};
};
struct AttributeShelf final : zyninterface::GuiAttributeInterfaceManager {
  bool deleteAttributes(const Ids& ids, DataSets* removed) override { return shelf.take(ids, removed); }
  bool createAttributes(const DataSets& removed) override { return shelf.put(removed); }
  // Takes 1 and 2 and leaves 3, so one attribute remains after a flush.
  void flushAll(DataSets& removed) override { shelf.take({{5, 1}, {5, 2}}, &removed); }
  Shelf shelf;
};
// The getters return the derived types, which an override may do for references, so tests reach
// the shelves without a cast.
struct Application final : zyninterface::GuiInterfaceManager {
  GeometryShelf& getGuiGeometryNodeInterfaceManager() override { return geometry; }
  AttributeShelf& getGuiAttributeInterfaceManager() override { return attributes; }
  GeometryShelf geometry;
  AttributeShelf attributes;
};

// Both shelves refuse about half of all calls, so takeOut and bringBack are often stopped between
// nodes and attributes and have to be repeated until they succeed. A data set lost on the way
// would leave an item missing, and one used twice would double it. Either would show in one of the
// 200 rounds.
TEST(MadeNodes, LosesNothingWhenManagersRefuse) {
  Application application;
  const zyncmd::ZynCmdModelAccess access{application};
  // The fixed seed gives the same refusals in each run, so a failure can be repeated.
  std::mt19937 random(1);
  application.geometry.shelf.random = application.attributes.shelf.random = &random;
  zyncmd::MadeNodes made;
  made.nodes = {{1, 2}, {1, 3}};
  made.attributes = {{5, 1}, {5, 2}};
  const std::multiset<unsigned> all{1, 2, 3};
  for (int round = 0; round < 200; ++round) {
    while (!made.takeOut(access)) continue;
    // Nodes 2 and 3 are out, which leaves 1; attributes 1 and 2 are out, which leaves 3.
    ASSERT_EQ(application.geometry.shelf.items, std::multiset<unsigned>{1});
    ASSERT_EQ(application.attributes.shelf.items, std::multiset<unsigned>{3});
    while (!made.bringBack(access)) continue;
    ASSERT_EQ(application.geometry.shelf.items, all);
    ASSERT_EQ(application.attributes.shelf.items, all);
  }
}

// A locked shelf hands over data sets for items that it keeps. If those were put back as well, the
// nodes would read 1, 2, 2, 3, 3.
TEST(MadeNodes, StayAsTheyAreWhereAManagerRefusesLate) {
  Application application;
  const zyncmd::ZynCmdModelAccess access{application};
  zyncmd::MadeNodes made;
  made.nodes = {{1, 2}, {1, 3}};
  made.attributes = {{5, 1}, {5, 2}};
  // Only one shelf is locked at a time, so the refusal comes once from the nodes and once from the
  // attributes. What the other shelf may already have given up must be back when takeOut returns.
  for (Shelf* const shelf : {&application.geometry.shelf, &application.attributes.shelf}) {
    shelf->isLocked = true;
    EXPECT_FALSE(made.takeOut(access));
    EXPECT_EQ(application.geometry.shelf.items, (std::multiset<unsigned>{1, 2, 3}));
    EXPECT_EQ(application.attributes.shelf.items, (std::multiset<unsigned>{1, 2, 3}));
    shelf->isLocked = false;
  }
}

// The deletion is refused late, then done, then broken off by a throw in the middle of a redo.
// After each failure all three items must be there.
TEST(DeleteGeometryCommand, DeletesAllOrNothing) {
  Application application;
  zyncmd::CommandManager commands{application};
  // A reference, so each check below sees the shelf as it is at that moment.
  const auto& items = application.geometry.shelf.items;
  const std::multiset<unsigned> all{1, 2, 3}, left{1};
  const auto run = [&] {
    return ScriptRun(commands,
                     "<delete_geometry><geometry_name name='Lid'/><geometry_name name='Fin'/></delete_geometry>")
        .last;
  };
  application.geometry.shelf.isLocked = true;
  EXPECT_EQ(run(), zynscript::Outcome::failed);
  EXPECT_EQ(items, all);
  application.geometry.shelf.isLocked = false;
  EXPECT_EQ(run(), zynscript::Outcome::done);
  EXPECT_TRUE(commands.undo());
  // One of the two nodes is taken and the throw comes at the other, so the redo has to put the
  // first one back before it lets the exception out.
  Shelf::worksFor = 1;
  EXPECT_THROW(commands.redo(), std::runtime_error);
  EXPECT_EQ(items, all);
  // The failed redo must leave the command ready to be redone, and the count has run out by now.
  EXPECT_TRUE(commands.redo());
  EXPECT_EQ(items, left);
  EXPECT_TRUE(commands.undo());
  EXPECT_EQ(items, all);
}

// Decomposing Lid turns the nodes 1, 2, 3 into 1, 3, 4, while the attributes stay 1, 2, 3. An undo
// gives up node 4 and attribute 3 and brings node 2 back.
TEST(DecomposeGeometryCommand, GoesBackAndForthAsAWholeWhereAManagerThrows) {
  Application application;
  zyncmd::CommandManager commands{application};
  const auto present = [&] { return std::pair(application.geometry.shelf.items, application.attributes.shelf.items); };
  const auto before = present();
  EXPECT_EQ(ScriptRun(commands, "<decompose_geometry><geometry_name name='Lid'/></decompose_geometry>").last,
            zynscript::Outcome::done);
  const auto after = present();
  // With 0 the undo breaks at the first thing it takes out, with 1 at the second, when one is
  // already gone.
  for (const int items : {0, 1}) {
    Shelf::worksFor = items;
    EXPECT_THROW(commands.undo(), std::runtime_error);
    EXPECT_EQ(present(), after);
    EXPECT_TRUE(commands.undo());
    // The attributes do not return to what they were before the command, as attribute 3 counts as
    // made by it and goes with the undo.
    EXPECT_EQ(present(), std::pair(before.first, std::multiset<unsigned>{1, 2}));
    Shelf::worksFor = 0;
    EXPECT_THROW(commands.redo(), std::runtime_error);
    EXPECT_EQ(present(), std::pair(before.first, std::multiset<unsigned>{1, 2}));
    EXPECT_TRUE(commands.redo());
    EXPECT_EQ(present(), after);
  }
}

// There are four ids to take, two nodes and two attributes, so the counts 0 to 3 place the throw
// at each of them in turn. The shared count carries over from one shelf to the other.
TEST(MadeNodes, LoseNothingWhenAManagerThrows) {
  for (const int items : {0, 1, 2, 3}) {
    Application application;
    const zyncmd::ZynCmdModelAccess access{application};
    zyncmd::MadeNodes made;
    made.nodes = {{1, 2}, {1, 3}};
    made.attributes = {{5, 1}, {5, 2}};
    Shelf::worksFor = items;
    EXPECT_THROW(made.takeOut(access), std::runtime_error);
    const std::multiset<unsigned> all{1, 2, 3};
    EXPECT_EQ(application.geometry.shelf.items, all);
    EXPECT_EQ(application.attributes.shelf.items, all);
    EXPECT_TRUE(made.takeOut(access));
    // One node and one attribute remain, the two that made does not list.
    EXPECT_EQ(application.geometry.shelf.items.size() + application.attributes.shelf.items.size(), 2u);
    EXPECT_TRUE(made.bringBack(access));
    EXPECT_EQ(application.geometry.shelf.items, all);
    EXPECT_EQ(application.attributes.shelf.items, all);
  }
}

// Nodes may live on in the data that a manager hands over for them, and in no other.
TEST(DeleteGeometryCommand, BringsNodesBackFromWhatItWasHandedLast) {
  // Recognises a data set by its address, not by its values, so a copy or an older set is refused.
  struct Lids final : zyninterface::GuiGeometryNodeInterfaceManager {
    using GuiGeometryNodeInterfaceManager::createNodes;
    Nodes getRootNodes() override { return {&lid}; }
    bool deleteNodes(const Ids&, DataSets* removed) override {
      removed->push_back(std::make_unique<PartDataSet>());
      // The list owns the data set and this is only a look at it. The address stays good when the
      // owning pointer is moved to another list.
      holder = removed->back().get();
      return true;
    }
    bool createNodes(const DataSets& removed) override { return removed.back().get() == holder; }
    PlateNode lid{nullptr, "Lid", 1};
    const zyndata::DataSet* holder = nullptr;
  };
  struct : zyninterface::GuiInterfaceManager {
    Lids& getGuiGeometryNodeInterfaceManager() override { return geometry; }
    Lids geometry;
  } application;
  zyncmd::CommandManager commands{application};
  EXPECT_EQ(ScriptRun(commands, "<delete_geometry><geometry_name name='Lid'/></delete_geometry>").last,
            zynscript::Outcome::done);
  // Each redo deletes anew and is handed a new data set. A command that kept the set of its first
  // deletion would fail at the undo of the second round.
  for (int round = 0; round < 3; ++round) {
    EXPECT_TRUE(commands.undo());
    EXPECT_TRUE(commands.redo());
  }
}

// The values kept and the values present change places with each call, so the same call serves for
// undo and redo.
TEST(SwapKept, LosesNothingWhenAManagerThrows) {
  using Values = std::vector<std::pair<std::size_t, int>>;  // by their places
  std::vector<int> present{1, 2, 3};
  Values kept{{0, 10}, {1, 20}, {2, 30}};
  // Two places are changed before the throw, so present reads 10, 20, 3 and replaced holds the old
  // 1 and 2. Those have to go back in, through an apply that no longer throws.
  int worksFor = 2;
  const auto apply = [&](const Values& values, Values& replaced) {
    for (const auto& [place, value] : values) {
      if (worksFor-- == 0) throw std::runtime_error("broken");
      replaced.emplace_back(place, std::exchange(present[place], value));
    }
    return true;
  };
  EXPECT_THROW(zyncmd::swapKept(kept, apply), std::runtime_error);
  EXPECT_EQ(present, (std::vector{1, 2, 3}));
  // This works only if the failed call left kept with 10, 20 and 30.
  EXPECT_TRUE(zyncmd::swapKept(kept, apply));
  EXPECT_EQ(present, (std::vector{10, 20, 30}));
  EXPECT_TRUE(zyncmd::swapKept(kept, apply));
  EXPECT_EQ(present, (std::vector{1, 2, 3}));
}

// Undo and redo run as script elements here. The size goes from 3 to 1 and back, twice.
TEST(FlushAttributeCommand, FlushesAnewWhereTheApplicationHasNoOtherWay) {
  Application application;
  zyncmd::CommandManager commands{application};
  for (const auto& [element, left] : {std::pair("<flush_attribute/>", 1u), std::pair("<undo/>", 3u),
                                      std::pair("<redo/>", 1u), std::pair("<undo/>", 3u)}) {
    EXPECT_EQ(ScriptRun(commands, element).last, zynscript::Outcome::done) << element;
    EXPECT_EQ(application.attributes.shelf.items.size(), left) << element;
  }
}

// Some applications keep their attributes in folders.
TEST(CopyAttributeCommand, CopiesAttributesAlone) {
  struct Folders final : zyninterface::GuiAttributeInterfaceManager {
    zyncoreinterface::Nodes getRootNodes() override { return selection; }
    const zyncoreinterface::Nodes& getSelection() override { return selection; }
    zyninterface::GuiAttributeInterface* copyAttribute(zyninterface::GuiAttributeInterface& one) override {
      return &one;
    }
    PlateNode folder{nullptr, "Metals", 1};
    FakeAttribute steel{{2, 1}, "Steel"};
    zyncoreinterface::Nodes selection{&folder, &steel};
  };
  struct Shown final : zyninterface::GuiInterfaceManager {
    Folders& getGuiAttributeInterfaceManager() override { return folders; }
    Folders folders;
  } application;
  zyncmd::CommandManager commands{application};
  std::string log;
  commands.setLog([&](const zynscript::XMLNode& element) { log += zynscript::writeXML(element); });
  // Has to exist before the command is registered, so that it hears what the command reports.
  const ModelMessages messages;
  commands.registerCommand(std::make_unique<zyncmd::CopyAttributeCommand>());
  ASSERT_EQ(messages.all.size(), 1u);
  EXPECT_EQ(messages.all[0].text, "\"Metals\" is no attribute");
  EXPECT_NE(log.find("Steel"), std::string::npos);
}

}  // namespace
