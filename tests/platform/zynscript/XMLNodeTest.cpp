/*
 * Tests that an XMLNode survives being written as text and read again, and that what cannot be
 * read or was not asked for is reported. Texts are held in Windows-1252, while paths are held in
 * UTF-8. A Lookups object records what is asked of the elements after its creation, and from that
 * it finds missing and unknown words.
 */
#include <gtest/gtest.h>

#include <cfloat>
#include <cmath>

#include "zynscript/XMLNode.h"

using namespace zynscript;

TEST(XMLNode, WhatIsWrittenComesBackAsItWas) {
  // The first text is split after \xB0, since the "C" would otherwise be read as one more
  // hexadecimal digit of the escape.
  const std::string texts[] = {
      "25 \xB0"
      "C \x96 \x80",  // 25 °C – € in Windows-1252
      "say \"a\" & 'b' <c>", "two\nlines\tand a tab", "", "  "};
  const double numbers[] = {0.1, 1.0 / 3, -0.0, DBL_MIN, DBL_MAX, 1e22, 0.0016};
  XMLNode element("command");
  for (const std::string& text : texts) element.addChild(XMLNode("text", text)).addAttribute("value", text);
  for (const double number : numbers) element.addChild(XMLNode("number")).addAttribute("value", number);

  // An XML reader turns bare line breaks in an attribute into blanks, so these must be written as
  // character references to come back.
  element.addAttribute("notes", "from\r\nWindows");

  const XMLNode read = readXML(writeXML(element));
  std::string notes;
  EXPECT_TRUE(read.getAttribute("notes", notes));
  EXPECT_EQ(notes, "from\r\nWindows");
  std::size_t at = 0;
  for (const std::string& text : texts) {
    const XMLNode& child = read.getChildren()[at++];
    std::string value;
    EXPECT_TRUE(child.getAttribute("value", value));
    EXPECT_EQ(value, text);
    EXPECT_EQ(child.getText(), text);
  }
  for (const double number : numbers) {
    double value = 7;
    EXPECT_TRUE(read.getChildren()[at++].getAttribute("value", value));
    EXPECT_EQ(value, number);
    // -0.0 equals 0.0, so the comparison above would not notice a lost sign.
    EXPECT_EQ(std::signbit(value), std::signbit(number));
  }
}

TEST(XMLNode, WhatIsNoValueLeavesTheCallersAlone) {
  for (const char* text : {"nan", "inf", "-infinity", "1e999", "12,5", "12 mm", "", " 1"}) {
    XMLNode element("e");
    element.addAttribute("a", text);
    double number = 3;
    int count = 4;
    bool on = true;
    EXPECT_FALSE(element.getAttribute("a", number)) << text;
    EXPECT_FALSE(element.getAttribute("a", count)) << text;
    EXPECT_FALSE(element.getAttribute("a", on)) << text;
    EXPECT_TRUE(number == 3 && count == 4 && on) << text;
  }
}

TEST(XMLNode, WhatNobodyAskedForIsUnknown) {
  const XMLNode element = readXML(
      "<move by='far' of='x'> <to name='a' nam='b'/> <to name='c'/> <at> <x/> </at> <at/> <kept> <x/> </kept> </move>");
  const Lookups lookups;
  int distance = 0;
  std::string name;
  // "far" is no number, so the lookup fails and is reported as a wrong value rather than as a
  // missing one.
  element.getAttribute("by", distance);
  for (const XMLNode* to : element.getChildren({"to", "near"})) to->getAttribute("name", name);
  // One element "at" is taken, so the second is reported, and so is the x inside the first, which
  // nobody asked for.
  element.getChild("at");
  {
    // In this scope "in" may be absent: it is not reported as missing, yet it is named among the
    // known attributes.
    const OptionalLookups optional;
    element.getAttribute("in", name);
  }
  element.getAttribute("on", name);
  element.getChild("kept")->takeWhole();
  EXPECT_EQ(lookups.getMissing(), std::vector<std::string>{"no attribute \"on\""});
  EXPECT_EQ(
      lookups.findUnknown(element),
      (std::vector<std::string>{
          R"(attribute "by" cannot be "far")",
          R"("move" has no use for the attribute "of", a second element "at", only for "by", "in", "on", )"
          R"(<to>, <near>, <at>, <kept>)",
          R"("to" has no use for the attribute "nam", only for "name")", R"("at" has no use for the element "x")"}));
}

TEST(XMLNode, ErrorsNameTheirLine) {
  std::string deep = "<a>\n";
  for (int i = 0; i < 100000; ++i) deep += "<b>";
  for (int i = 0; i < 100000; ++i) deep += "</b>";
  const std::pair<std::string, unsigned> cases[] = {
      {"<a>\n<b>\n</a>", 3},
      {"<a>\n\n<b x='\xE2\x86\x92'/></a>", 3},  // an arrow
      {"<a>\n<b x='\xFF'/></a>", 2},            // no UTF-8
      {"<a/>\n<b/>", 2},
      {"", 1},
      {deep + "</a>", 2},
  };
  for (const auto& [text, line] : cases) {
    try {
      readXML(text);
      ADD_FAILURE() << text.substr(0, 40);
    } catch (const XMLError& error) {
      EXPECT_EQ(error.line, line) << text.substr(0, 40);
    }
  }
}

TEST(XMLNode, ALogOfDeepAssembliesIsReadBack) {
  XMLNode log("script");
  XMLNode* last = &log;
  // The root is level 1 and the loop adds levels 2 to 1999, so "last" is on level 2000, which can
  // still be read. The pair added below ends on level 2001.
  for (int level = 2; level < 2000; ++level) last = &last->addChild(XMLNode("node"));
  last->addChild(XMLNode("last"));
  const std::string text = writeXML(log);
  EXPECT_EQ(writeXML(readXML(text)), text);
  last->addChild(XMLNode("node")).addChild(XMLNode("too deep"));
  EXPECT_THROW(readXML(writeXML(log)), XMLError);
}

TEST(XMLNode, ADocumentTypeDeclaresNothing) {
  // The declared entity is not replaced and stays as text, while the predefined amp is decoded.
  const XMLNode read = readXML("<!DOCTYPE a [<!ENTITY x SYSTEM 'file:///etc/passwd'>]>\n<a>&x;&amp;</a>");
  EXPECT_EQ(read.getText(), "&x;&");
  EXPECT_EQ(read.line, 2u);
}

// Files have names of all languages; objects have not.
TEST(XMLNode, AScriptNamesAnyFile) {
  const std::string japanese = "/\xE6\x9D\xBF/\xC3\xBC.xml", latin = "/\xC3\xBC.xml";
  XMLNode element("open");
  element.addPath("a", japanese);
  element.addPath("b", latin);
  element.addPath("c", "/\xFC.xml");  // of a file system that is not in UTF-8
  // With true, characters outside Windows-1252 are let through for getPath; without it the same
  // document is refused, as the last line shows.
  const XMLNode read = readXML(writeXML(element), true);
  std::string path, text = "unchanged";
  EXPECT_TRUE(read.getPath("a", path));
  EXPECT_EQ(path, japanese);
  EXPECT_TRUE(read.getPath("b", path));
  EXPECT_EQ(path, latin);
  EXPECT_TRUE(read.getAttribute("b", text));
  EXPECT_EQ(text, "/\xFC.xml");
  EXPECT_TRUE(read.getPath("c", path));
  EXPECT_EQ(path, latin);
  const Lookups lookups;
  EXPECT_FALSE(read.getAttribute("a", text));
  EXPECT_EQ(lookups.findUnknown(XMLNode("")), std::vector<std::string>{R"(attribute "a" cannot be "/?/)"
                                                                       "\xFC.xml\", only characters of Windows-1252"});
  EXPECT_THROW(readXML(writeXML(element)), XMLError);
}
