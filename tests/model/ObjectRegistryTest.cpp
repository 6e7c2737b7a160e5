#include <gtest/gtest.h>

#include "model/ObjectRegistry.h"
#include "model/PRJAssembly.h"
#include "support/ModelObjects.h"

namespace {

TEST(ObjectRegistry, ListsWhatStandsInTheModel) {
  ObjectRegistry registry;
  {
    PRJAssembly root;
    PRJTransfObj* const early = root.addChild(std::make_unique<TestBlock>());
    root.setRegistry(&registry);
    EXPECT_EQ(registry.find(root.getSerial()), &root);
    EXPECT_EQ(registry.find(early->getSerial()), early);

    auto rack = std::make_unique<PRJAssembly>();
    PRJTransfObj* const board = rack->addChild(std::make_unique<TestBlock>());
    EXPECT_EQ(registry.find(board->getSerial()), nullptr);
    PRJAssembly* const added = root.addChild(std::move(rack));
    EXPECT_EQ(registry.find(board->getSerial()), board);
    PRJTransfObj* const late = added->addChild(std::make_unique<TestBlock>());
    EXPECT_EQ(registry.find(late->getSerial()), late);

    const std::unique_ptr<PRJTransfObj> removed = root.removeChild(*added);
    for (const PRJTransfObj* const gone : {removed.get(), board, late}) {
      EXPECT_EQ(registry.find(gone->getSerial()), nullptr);
    }
    added->addChild(std::make_unique<TestBlock>());
    root.addChild(std::make_unique<PRJAssembly>())->addChild(std::make_unique<TestBlock>());
  }
  EXPECT_TRUE(registry.empty());
}

TEST(ObjectRegistry, DropsTheVeryObjectWhereTwoHaveOneSerial) {
  ObjectRegistry registry;
  PRJAssembly root;
  root.setRegistry(&registry);
  PRJTransfObj* const first = root.addChild(std::make_unique<TestBlock>());
  auto twin = std::make_unique<TestBlock>();
  twin->setSerial(first->getSerial());
  PRJTransfObj* const second = root.addChild(std::move(twin));
  EXPECT_EQ(registry.find(first->getSerial()), first);
  const std::unique_ptr<PRJTransfObj> removed = root.removeChild(*first);
  EXPECT_EQ(registry.find(first->getSerial()), second);
  second->makeNewSerial();
  root.removeChild(*second);
  EXPECT_EQ(registry.find(removed->getSerial()), nullptr);
  root.setRegistry(nullptr);
  EXPECT_TRUE(registry.empty());
}

}  // namespace
