/*
 * Checks reading and writing of item trees in a text form and a binary form. Reading returns a
 * tree with two separate verdicts: ok tells whether reading could go on in an orderly way, and
 * damaged tells whether something was wrong or left over. Faults are reported as messages, which a
 * ModelMessages object collects while it exists, so it is created before the call under test.
 * Whatever was read before a fault is kept. A save that fails must leave the earlier file in
 * place.
 */
#include <gmock/gmock.h>

#include "files/CompositeFile.h"
#include "support/ModelMessages.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr CompositeForm bothForms[] = {CompositeForm::text, CompositeForm::binary};
// The layout that the writer produces: two blanks per level, one item per line, and quotes only
// where a text needs them.
constexpr const char* exampleText =
    "Composite UserConfig\n"
    "{\n"
    "  Composite Preferences\n"
    "  {\n"
    "    Attribute CoordType 1\n"
    "    Attribute Title \"two words\"\n"
    "  }\n"
    "}\n";

// Checks the category and severity that all these messages share, and returns the rest as number
// and text for a short comparison.
std::vector<std::string> textsOf(const ModelMessages& messages) {
  std::vector<std::string> texts;
  for (const ModelMessage& message : messages.all) {
    EXPECT_EQ(message.category, 4000u);
    EXPECT_EQ(message.severity, 1u);
    texts.push_back(std::to_string(message.number) + " " + message.text.value_or(""));
  }
  return texts;
}

// Writes the tree back as text, so that trees can be compared as strings. A missing tree gives an
// empty text, while "no form" would mean that the tree cannot be written.
std::string again(const CompositeFile& file) {
  return makeCompositeText(file.root.get(), CompositeForm::text).value_or("no form");
}

}  // namespace

TEST(CompositeFile, TextWrittenByHandGetsTheUsualLayout) {
  // The case of the keywords, quotes around a simple name, tabs and line ends make no difference
  // to the tree, and the writer restores its own layout.
  const std::string byHand =
      "composite UserConfig { COMPOSITE \"Preferences\"\r\n\t{ attribute CoordType 1 Attribute Title \"two words\" } }";
  // Only line ends may follow the last bracket. Anything else marks the file as damaged, yet the
  // tree is complete and no message is sent.
  for (const std::string behind : {"", "\n\n", " }\n", " what follows is not read", " \""}) {
    const ModelMessages messages;
    const CompositeFile file = readCompositeText(byHand + behind, CompositeForm::text);
    EXPECT_TRUE(file.ok);
    EXPECT_EQ(file.damaged, behind.find_first_not_of('\n') != behind.npos) << behind;
    EXPECT_EQ(again(file), exampleText);
    EXPECT_THAT(messages.all, IsEmpty());
  }
  EXPECT_EQ(again(readCompositeText(exampleText, CompositeForm::text)), exampleText);
}

TEST(CompositeFile, EveryTextSurvivesBothForms) {
  COComposite root;
  root.setName("a name");
  // Each text serves as both name and value. Empty texts, blanks, keywords and brackets would be
  // misread if written bare; a quote without a blank can still be written.
  for (const char* text : {"", "two words", "a\tb", "line\nend", "attribute", "COMPOSITE", "{", "}", "a\"b", "plain"}) {
    COItem& child = root.addChild(COItem::makeItem(COItem::attribute));
    child.setName(text);
    dynamic_cast<COAttribute&>(child).setValue(text);
  }
  for (const CompositeForm form : bothForms) {
    const CompositeFile file = readCompositeText(makeCompositeText(&root, form).value(), form);
    EXPECT_TRUE(file.ok);
    EXPECT_FALSE(file.damaged);
    ASSERT_TRUE(file.root);
    EXPECT_EQ(file.root->getName(), "a name");
    ASSERT_EQ(file.root->getChildCount(), root.getChildCount());
    for (int i = 1; i <= root.getChildCount(); ++i) {
      const auto& read = dynamic_cast<const COAttribute&>(*file.root->getChild(i));
      EXPECT_EQ(read.getName(), root.getChild(i)->getName());
      EXPECT_EQ(read.getValue(), root.getChild(i)->getName());
    }
  }
}

TEST(CompositeFile, FaultsAreReportedAndWhatWasReadStays) {
  // Built with an explicit length, because a string made from a literal would end at the zero
  // character.
  const std::string nul(1, '\0');
  // An attribute without a value keeps "Undefined". A stray x in Q ends Q and then P as well, so b
  // is lost and each of the two levels sends two messages. Faults in the grammar leave ok true,
  // while a zero character makes it false. A lone closing bracket is damage without a message.
  const struct {
    std::string text;
    bool ok;
    std::string tree;
    std::vector<std::string> messages;
  } cases[] = {
      {"nonsense", true, "", {"6 unexpected token"}},
      {"}", true, "", {}},
      {"Composite P { Attribute a\n}", true, "Composite P\n{\n  Attribute a Undefined\n}\n", {"6 expected string"}},
      {"Composite P { Composite Q { Attribute a 1 x } Attribute b 2 }",
       true,
       "Composite P\n{\n  Composite Q\n  {\n    Attribute a 1\n  }\n}\n",
       {"6 unexpected token", "6 expected attribute or right bracket", "6 unexpected token",
        "6 expected attribute or right bracket"}},
      {"Composite P { Attribute a \"1 }",
       true,
       "Composite P\n{\n  Attribute a Undefined\n}\n",
       {"6 expected string", "6 expected attribute or right bracket"}},
      {"Composite P { Attribute a 1" + nul + " }",
       false,
       "Composite P\n{\n  Attribute a Undefined\n}\n",
       {"6 expected string", "6 unexpected token", "6 expected attribute or right bracket"}},
  };
  for (const auto& c : cases) {
    const ModelMessages messages;
    const CompositeFile file = readCompositeText(c.text, CompositeForm::text);
    EXPECT_EQ(file.ok, c.ok) << c.text;
    EXPECT_TRUE(file.damaged) << c.text;
    EXPECT_EQ(again(file), c.tree);
    EXPECT_EQ(textsOf(messages), c.messages) << c.text;
  }
}

TEST(CompositeFile, BinaryFormIsFixed) {
  COComposite root;
  root.setName("P");
  root.create("a");
  root.set("a", 1);
  const std::string bytes = makeCompositeText(&root, CompositeForm::binary).value();
  // Numbers take four bytes with the highest first; the values used here fit into the last one.
  const auto number = [](char last) { return std::string(3, '\0') + last; };
  // The bytes follow the text form piece by piece: 0, 5, 1 and 4 stand where it has Composite, the
  // left bracket, Attribute and the right bracket. Each text is a 2, its length and its
  // characters, every one combined with 0x5a by exclusive or.
  EXPECT_EQ(bytes, number(0) + number(2) + number(1) + char('P' ^ 0x5a) + number(5) + number(1) + number(2) +
                       number(1) + char('a' ^ 0x5a) + number(2) + number(1) + char('1' ^ 0x5a) + number(4));

  const ModelMessages messages;
  // The cut at 8 ends after a whole number and leaves ok true. At 12 the length promises one
  // character that does not come, and at 15 only two bytes of the next number remain. P is kept in
  // all three.
  for (const auto& [end, ok] : {std::pair(8, true), std::pair(12, false), std::pair(15, false)}) {  // cut in P's name
    const CompositeFile cut = readCompositeText(bytes.substr(0, end), CompositeForm::binary);
    EXPECT_EQ(cut.ok, ok) << end;
    EXPECT_TRUE(cut.damaged && cut.root);
  }
  EXPECT_FALSE(readCompositeText(number(6), CompositeForm::binary).ok);
  // Four bytes of 0xff claim a text far longer than the data, so the length must be refused.
  EXPECT_FALSE(readCompositeText(number(0) + number(2) + std::string(4, '\xff'), CompositeForm::binary).ok);
}

TEST(CompositeFile, NestingHasALimit) {
  const ModelMessages messages;
  // The loops below open one composite more than levels, since the root itself does not count as a
  // level. At the limit everything is read; with 100000 levels reading stops at the same depth,
  // and that many descendants remain.
  for (const int levels : {COItem::maxDepth, 100000}) {
    std::string text;
    for (int i = 0; i <= levels; ++i) text += "Composite a { ";
    for (int i = 0; i <= levels; ++i) text += "} ";
    const CompositeFile file = readCompositeText(text, CompositeForm::text);
    EXPECT_EQ(file.ok, levels == COItem::maxDepth);
    EXPECT_EQ(file.damaged, levels != COItem::maxDepth);
    EXPECT_EQ(file.root->descendants().size(), std::size_t{COItem::maxDepth});
  }
}

TEST(CompositeFile, SavesReplaceTheFileOrLeaveIt) {
  const TemporaryDirectory folder;
  const std::string path = folder.path / "user.cfg", missing = folder.path / "missing/user.cfg";
  const CompositeFile example = readCompositeText(exampleText, CompositeForm::text);
  {
    const ModelMessages messages;
    // A file that does not exist yet is not ok, but it sends no message.
    EXPECT_FALSE(readCompositeFile(path, CompositeForm::text).ok);
    for (const CompositeForm form : bothForms) {
      // The second round replaces the text file with a binary one at the same path.
      EXPECT_TRUE(writeCompositeFile(example.root.get(), path, form));
      EXPECT_EQ(again(readCompositeFile(path, form)), exampleText);
    }
    EXPECT_THAT(messages.all, IsEmpty());
  }
  // The loop left the binary form behind, so the text is written again for the comparison at the
  // end.
  EXPECT_TRUE(writeCompositeFile(example.root.get(), path, CompositeForm::text));
  const ModelMessages messages;
  // Fails for want of a folder and is reported with number 10, unlike the two trees below that
  // their form cannot hold, which give number 7.
  EXPECT_FALSE(writeCompositeFile(example.root.get(), missing, CompositeForm::text));
  // Blanks call for quotes around the value, and the text form cannot hold another quote inside
  // them.
  example.root->set("Preferences.Title", "a \"quoted\" word");
  EXPECT_FALSE(writeCompositeFile(example.root.get(), path, CompositeForm::text));
  // A text of 256 characters is too long for the binary form.
  example.root->set("Preferences.Title", std::string(256, 'x'));
  EXPECT_FALSE(writeCompositeFile(example.root.get(), path, CompositeForm::binary));
  EXPECT_THAT(textsOf(messages), ElementsAre("10 user.cfg", "7 user.cfg", "7 user.cfg"));
  // Two failed saves were aimed at this file, and its text must be the one written before them.
  EXPECT_EQ(readTextFile(path), exampleText);
}
