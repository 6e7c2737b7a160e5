// How whoever was built from others notices that they have changed.
#include <gtest/gtest.h>

#include <functional>
#include <memory>

#include "data/DataChangeRecord.h"
#include "model/ChangeNumber.h"
#include "model/PRJAssembly.h"
#include "support/ModelObjects.h"

namespace {

// A reader with one block under a root and an attribute that is not attached yet.
struct Readers : testing::Test {
  PRJAssembly root;
  TestBlock& block = *root.addChild(std::make_unique<TestBlock>("Block"));
  std::unique_ptr<TestAttribute> material = std::make_unique<TestAttribute>(AttributeType::material);
  Inputs inputs;

  // While the Reading lives, what is asked of the model is noted in the inputs; it ends before the
  // caller changes anything.
  void read(const std::function<void()>& look) {
    const Reading reading(inputs);
    look();
  }
};

TEST_F(Readers, NoticeAChangeOfWhatTheyHaveReadAndOfNothingElse) {
  const auto attribute = [this] { block.getAttribute(AttributeType::material); };
  const auto parent = [this] { block.getParent(); };
  const auto content = [this] { root.userChildren(); };
  const auto rename = [](PRJEntity& entity) { return [&entity] { entity.setName("Other"); }; };
  const auto attach = [this] { block.attachAttribute(*material); };
  std::unique_ptr<PRJTransfObj> taken;
  // Keeps the removed block alive until the test ends.
  const auto leave = [&] { taken = root.removeChild(block); };
  const struct {
    const char* what;
    std::function<void()> look, change;
    // The cases build on each other and must stay in this order: the first attaches the material,
    // the second repeats that without effect, the third renames it, and the last takes the block
    // out.
    bool isNoticed;
  } cases[] = {{"an attribute that was not there yet", attribute, attach, true},
               {"the same again", attribute, attach, false},
               {"the name of an attribute", attribute, rename(material->entity()), true},
               {"the name of a parent", parent, rename(root), true},
               {"the name of a child", content, rename(block), true},
               {"a name that was not asked for", attribute, rename(root), false},
               {"that it is somewhere else", parent, leave, true}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.what);
    read(one.look);
    EXPECT_FALSE(inputs.haveChanged());
    one.change();
    EXPECT_EQ(inputs.haveChanged(), one.isNoticed);
  }
}

TEST_F(Readers, NeedNothingThatIsGone) {
  block.attachAttribute(*material);
  read([this] { block.getAttribute(AttributeType::material); });
  block.detachAttribute(AttributeType::material);
  material.reset();
  // The attribute no longer exists, so the answer has to come without looking at it.
  EXPECT_TRUE(inputs.haveChanged());
}

TEST_F(Readers, KnowWhatTheyChangeThemselves) {
  read([this] {
    block.getParent();
    // The parent was read just before, yet a change made during the reading itself does not count
    // as news.
    root.setName("By the build");
  });
  EXPECT_FALSE(inputs.haveChanged());
}

TEST_F(Readers, RelyOnAllThatThoseReadWhomTheyAsk) {
  Inputs inner;
  read([&] {
    // The inner reading notes for itself and for the outer one around it.
    const Reading reading(inner);
    block.getParent();
  });
  root.setName("Other");
  EXPECT_TRUE(inputs.haveChanged());

  // Passes on what the inner one had read, without asking the model again.
  read([&] { inner.readAgain(); });
  root.setName("Another");
  EXPECT_TRUE(inputs.haveChanged());
  read([this] {
    // A Reading without inputs shields the outer one, which therefore misses the rename below.
    const Reading nobody;
    block.getParent();
  });
  root.setName("Last");
  EXPECT_FALSE(inputs.haveChanged());
}

}  // namespace
