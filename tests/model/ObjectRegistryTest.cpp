/*
 * Checks the registry that finds the objects of a model by serial. Once a root has a registry,
 * adding and removing branches keeps it up to date, and a branch is taken in whole or not at all.
 * Watchers hear of objects that enter, leave, change place or get a new name. Moving joins a
 * removal and an addition into one change of place, and lent objects stay out of both the registry
 * and the reports.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <string>
#include <utility>

#include "model/ObjectRegistry.h"
#include "model/PRJAssembly.h"
#include "support/ModelObjects.h"

namespace {

TEST(ObjectRegistry, ListsWhatStandsInTheModel) {
  ObjectRegistry registry;
  {
    PRJAssembly root;
    PRJTransfObj* const early = root.addChild(std::make_unique<TestBlock>());
    // Takes in what already stands under the root, such as the early block.
    root.setRegistry(&registry);
    EXPECT_EQ(registry.find(root.getSerial()), &root);
    EXPECT_EQ(registry.find(early->getSerial()), early);

    auto rack = std::make_unique<PRJAssembly>();
    PRJTransfObj* const board = rack->addChild(std::make_unique<TestBlock>());
    // The rack is built outside the model, so its board is unknown until the rack is added, and
    // then the whole branch is listed.
    EXPECT_EQ(registry.find(board->getSerial()), nullptr);
    PRJAssembly* const added = root.addChild(std::move(rack));
    EXPECT_EQ(registry.find(board->getSerial()), board);
    PRJTransfObj* const late = added->addChild(std::make_unique<TestBlock>());
    EXPECT_EQ(registry.find(late->getSerial()), late);

    // Holds the branch, so its objects still exist while the registry no longer knows them.
    const std::unique_ptr<PRJTransfObj> removed = root.removeChild(*added);
    for (const PRJTransfObj* const gone : {removed.get(), board, late}) {
      EXPECT_EQ(registry.find(gone->getSerial()), nullptr);
    }
    // Added to a branch outside the model, this block must not be listed. Were it listed, or the
    // last two not removed along with the root, the registry would not be empty at the end.
    added->addChild(std::make_unique<TestBlock>());
    root.addChild(std::make_unique<PRJAssembly>())->addChild(std::make_unique<TestBlock>());
  }
  EXPECT_TRUE(registry.empty());
}

TEST(ObjectRegistry, RefusesWhatCouldNotBeStoredAndChangesNothing) {
  ObjectRegistry registry;
  PRJAssembly root;
  ASSERT_TRUE(root.setRegistry(&registry));
  PRJTransfObj* const first = root.addChild(std::make_unique<TestBlock>());
  // Each case spoils one block so that its branch is refused, and mends it so that the same branch
  // is accepted.
  const struct {
    const char* name;
    void (*spoil)(PRJTransfObj& object, const ZYNSerial& taken);
    void (*mend)(PRJTransfObj& object);
  } cases[] = {{"serial", [](auto& object, auto& taken) { object.setSerial(taken); },
                [](auto& object) { object.makeNewSerial(); }},
               {"place",
                [](auto& object, auto&) {
                  object.moveOriginTo({0, NAN, 0});
                },
                [](auto& object) { object.setRelativeTransform({}); }}};
  for (const auto& [name, spoil, mend] : cases) {
    SCOPED_TRACE(name);
    auto rack = std::make_unique<PRJAssembly>();
    PRJTransfObj* const sound = rack->addChild(std::make_unique<TestBlock>());
    PRJTransfObj* const bad = rack->addChild(std::make_unique<TestBlock>());
    spoil(*bad, first->getSerial());
    EXPECT_FALSE(root.addChild(std::move(rack)));
    // A refused branch stays with the caller, despite the move.
    ASSERT_TRUE(rack);
    // The sound sibling is not listed either, so nothing remains of the attempt.
    EXPECT_FALSE(registry.find(rack->getSerial()) || registry.find(sound->getSerial()));
    EXPECT_EQ(registry.find(first->getSerial()), first);
    mend(*bad);
    EXPECT_TRUE(root.addChild(std::move(rack)));
    EXPECT_EQ(registry.find(bad->getSerial()), bad);
  }
  auto twins = std::make_unique<PRJAssembly>();
  twins->setSerial(first->getSerial());
  // Both children get the serial of the root, so they clash with the model and with one another;
  // their parent clashes with the first block.
  for (int i = 0; i < 2; ++i) twins->addChild(std::make_unique<TestBlock>())->setSerial(root.getSerial());
  registry.giveFreeSerials(*twins);
  EXPECT_TRUE(root.addChild(std::move(twins)));
  // A serial in use is refused. A free one replaces the old entry, which then finds nothing.
  EXPECT_FALSE(registry.changeSerial(*first, root.getSerial()));
  const ZYNSerial before = first->getSerial();
  ZYNSerial next;
  next.makeNewSerial();
  EXPECT_TRUE(registry.changeSerial(*first, next));
  EXPECT_TRUE(registry.find(next) == first && !registry.find(before));
}

// Notes each event as a line with the name of the object and that of its parent. The parent is
// used unchecked, so an object has to be still in its place when it is reported as leaving.
struct Diary final : TreeWatcher {
  using TreeWatcher::TreeWatcher;
  void enter(PRJTransfObj& object) override { note("enters", object); }
  void leave(PRJTransfObj& object) override { note("leaves", object); }
  void enterPlace(PRJTransfObj& object) override { note("comes to", object); }
  void leavePlace(PRJTransfObj& object) override { note("goes from", object); }
  void rename(PRJTransfObj& object) override { note("is named in", object); }
  void note(const char* event, const PRJTransfObj& object) {
    text.append(object.getName()).append(" ").append(event).append(" ").append(object.getParent()->getName()) += '\n';
  }
  // Empties the diary, so each check sees what happened since the last one.
  std::string take() { return std::exchange(text, {}); }
  std::string text;
};

TEST(ObjectRegistry, TellsItsWatchersWhatHappensToTheTree) {
  ObjectRegistry registry;
  PRJAssembly root;
  root.setName("root");
  root.setRegistry(&registry);
  // Begins to watch after the root is named and registered, so neither is noted.
  Diary diary(registry);
  PRJAssembly* const rack = root.addChild(std::make_unique<PRJAssembly>());
  rack->setName("rack");
  PRJTransfObj* const board = rack->addChild(std::make_unique<TestBlock>("board"));
  // The rack enters before it has a name, hence the blank at the start. The board got its name
  // when it was made, so no naming is told.
  EXPECT_EQ(diary.take(), " enters root\nrack is named in root\nboard enters rack\n");
  {
    // While this lives, the board stays registered even outside the tree, and its new name is not
    // reported on its own but appears when it arrives.
    const ObjectRegistry::Moving moving(registry);
    std::unique_ptr<PRJTransfObj> outside = rack->removeChild(*board);
    EXPECT_EQ(registry.find(outside->getSerial()), board);
    outside->setName("plate");
    root.addChild(std::move(outside));
  }
  EXPECT_EQ(diary.take(), "board goes from rack\nplate comes to root\n");
  auto guest = std::make_unique<PRJAssembly>();
  guest->addChild(std::make_unique<TestBlock>());
  // The guest shares its serial with the board, which would be refused in addChild. Lending takes
  // it, and the serial still finds the board.
  guest->setSerial(board->getSerial());
  PRJAssembly* const lent = root.lend(std::move(guest));
  lent->setName("guest");
  EXPECT_TRUE(root.removeChild(*lent));
  EXPECT_EQ(diary.take(), "");
  EXPECT_EQ(registry.find(board->getSerial()), board);
  // The board has moved to the root by now, so the rack leaves empty and a single line is told.
  root.removeChild(*rack);
  EXPECT_EQ(diary.take(), "rack leaves root\n");
}

}  // namespace
