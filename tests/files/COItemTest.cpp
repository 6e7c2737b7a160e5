/*
 * Checks a tree of named items in which composites hold children and attributes hold a text. Paths
 * with dots create, find, set and read items, and the typed setters and getters convert to and
 * from the stored text. A failed call must leave both the tree and the caller's variable as they
 * were.
 */
#include <gmock/gmock.h>

#include <ranges>

#include "files/COItem.h"
#include "support/DecimalComma.h"

using testing::ElementsAre;

namespace {

std::vector<std::string> namesOf(const std::vector<COItem*>& items) {
  std::vector<std::string> names;
  for (const COItem* item : items) names.push_back(item->getPath());
  return names;
}

}  // namespace

TEST(COItem, CreateMakesOnlyWhatIsMissing) {
  COComposite root;
  root.setName("Top");
  // The composites A and B are made on the way to E and used again for D.
  EXPECT_TRUE(root.create("A.B.E") && root.create("A.B.D") && root.create("X"));
  // X is an attribute and cannot take children, so the path ends there.
  EXPECT_FALSE(root.create("X.Y.Z"));
  // Parents come before their children, and siblings stay in the order they were made, E before D.
  EXPECT_THAT(namesOf(root.descendants()), ElementsAre("Top.A", "Top.A.B", "Top.A.B.E", "Top.A.B.D", "Top.X"));
  // A dot at the end of a path does not count: the item is found with it or without it.
  EXPECT_TRUE(root.create("A.Max. temp.") && root.set("A.Max. temp.", true) && root.exists("A.Max. temp"));
  // Children are numbered from 1, so with two of them both 0 and 3 give null.
  EXPECT_EQ(root.getChild(2)->getName(), "X");
  EXPECT_EQ(root.getChild(0), nullptr);
  EXPECT_EQ(root.getChild(3), nullptr);
  EXPECT_EQ((*std::views::reverse(root.children()).begin())->getName(), "X");

  // The path has as many names as the depth allows. One more in front makes it too long, and it
  // must be refused before b is made.
  std::string deep = "a";
  for (int i = 1; i < COItem::maxDepth; ++i) deep += ".a";
  EXPECT_FALSE(root.create("b." + deep) || root.exists("b"));
  EXPECT_TRUE(root.create(deep));
}

TEST(COItem, LookupTakesTheFirstMatchDepthFirst) {
  COComposite root;
  const auto add = [](COComposite& parent, int kind, const char* name) -> COItem& {
    COItem& item = parent.addChild(COItem::makeItem(kind));
    item.setName(name);
    return item;
  };
  add(root, COItem::composite, "A");
  COItem& inSecond = add(dynamic_cast<COComposite&>(add(root, COItem::composite, "A")), COItem::attribute, "B");
  COItem& dotted = add(root, COItem::attribute, "A.C");
  EXPECT_EQ(root.find("A"), root.getChild(1));
  // The first A has no B, so the search goes on to the second A instead of giving up.
  EXPECT_EQ(root.find("A.B"), &inSecond);
  // A name may itself contain a dot and is then found by its whole text.
  EXPECT_EQ(root.find("A.C"), &dotted);
  EXPECT_EQ(root.find("a"), nullptr);
  EXPECT_EQ(root.find("B"), nullptr);

  // Removal hands the item to the caller, which keeps the reference valid for the second attempt;
  // that one finds nothing to remove.
  const std::unique_ptr<COItem> removed = root.removeChild(dotted);
  EXPECT_EQ(removed.get(), &dotted);
  EXPECT_EQ(removed->getParent(), nullptr);
  EXPECT_EQ(root.removeChild(dotted), nullptr);
}

TEST(COItem, ValuesAreTexts) {
  // Puts a decimal comma in force for the whole test; numbers must be written with a point all the
  // same.
  const DecimalComma locale;
  COComposite root;
  root.create("A.v");
  const auto after = [&](const auto& value) {
    EXPECT_TRUE(root.set("A.v", value));
    std::string text;
    EXPECT_TRUE(root.getString("A.v", text));
    return text;
  };
  // A float is written with 8 significant digits and a double with 16, zeros at the end included.
  EXPECT_EQ(after(0.1f), "0.10000000");
  EXPECT_EQ(after(-2.5), "-2.500000000000000");
  EXPECT_EQ(after(1e-05), "1.000000000000000e-05");
  EXPECT_EQ(after(std::int16_t{-1}), "-1");
  EXPECT_EQ(after(true), "True");

  bool truth = false;
  EXPECT_TRUE(root.getBool("A.v", truth) && truth);
  // Only the exact spelling "True" means true. Other text is read successfully as false.
  after("TRUE");
  EXPECT_TRUE(root.getBool("A.v", truth) && !truth);
  std::int16_t narrow = 0;
  std::int32_t whole = 0;
  double number = 7;
  // Reading stops at the blank and ignores the unit. The short keeps the low 16 bits, 70000 -
  // 65536 = 4464.
  after("70000 m");
  EXPECT_TRUE(root.getShort("A.v", narrow) && root.getInt("A.v", whole));
  EXPECT_EQ(narrow, 4464);
  EXPECT_EQ(whole, 70000);
  // Text without a number reads as 0, and the call still succeeds, unlike those below.
  after("abc");
  EXPECT_TRUE(root.getDouble("A.v", number));
  EXPECT_EQ(number, 0);

  number = 7;
  // A composite, a missing item and a path below an attribute all fail, and the 7 must survive.
  EXPECT_FALSE(root.getDouble("A", number) || root.getDouble("A.w", number) || root.setDouble("A.v.x", 1));
  EXPECT_EQ(number, 7);
  EXPECT_EQ(COAttribute().getValue(), "Undefined");
  EXPECT_EQ(COItem::makeItem(2), nullptr);
}
