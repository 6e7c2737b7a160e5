// The heat that is printed for each object, against what an engineer works out by hand.
#include <gmock/gmock.h>

#include <cmath>
#include <regex>
#include <set>
#include <sstream>

#include "EveryNode.h"
#include "attributes/PRJOccupancyP.h"
#include "commands/CommandManager.h"
#include "files/NumberText.h"
#include "host/print/TreeText.h"
#include "host/stored/ProjectText.h"
#include "support/ScriptRun.h"
#include "support/TemporaryDirectory.h"

namespace {

// Runs scripted edits on a project and compares the watts in its printed tree and domain text with
// figures worked out beforehand. Small helpers build the XML elements, run() carries them out
// through the command manager, and lines(), lineOf() and total() print the project anew and parse
// the text, so what they return is a snapshot that a later edit makes stale. GoogleTest builds a
// new fixture for each test, so attributes and parts from one test are gone in the next. The
// elements refer to nodes and attributes by name, hence both must exist before one is attached to
// the other.
class PrintedHeat : public testing::Test {
 protected:
  // The strings are joined without escaping, so a name or value must not hold an apostrophe or a
  // character that is special in XML, such as & or <.
  static std::string set(const std::string& node, const std::string& setting, const std::string& value) {
    return "<modify_geometry property_name='" + setting + "' new_value='" + value + "'><geometry_name name='" + node +
           "'/></modify_geometry>";
  }
  // The place is looked up by name, so a part that needs a parent, such as a hole, has to come
  // after the element that makes the parent.
  static std::string make(const std::string& type, const std::string& place = "Root Assembly") {
    return "<create_geometry geometry_type='" + type + "'><source_geometry name='" + place + "'/></create_geometry>";
  }
  // A second attribute of the same type takes the place of the first; the size test relies on this
  // when it goes from the total to the area.
  static std::string attach(const std::string& node, const std::string& attribute) {
    return "<modify_geometry_attachment><geometry_name name='" + node + "'/><attribute_name name='" + attribute +
           "'/></modify_geometry_attachment>";
  }
  // A refused script is reported with its reason and its text, but the test goes on, so later
  // failures may only follow from the first one.
  void run(const std::string& elements) {
    const ScriptRun result(commands, elements);
    EXPECT_EQ(result.last, zynscript::Outcome::done) << result.reason << " in " << elements;
  }

  struct Line {
    std::size_t depth;
    std::string text;
    double watts;  // 0: none are printed
  };
  // Takes the printed tree apart line by line, in the printed order: a parent comes before its
  // children, and AddsUp depends on that.
  std::vector<Line> lines() {
    std::ostringstream out;
    printTree(out, host.project);
    std::istringstream in(out.str());
    std::vector<Line> all;
    for (std::string text; std::getline(in, text);) {
      // Two spaces of indentation make one level: "    Hole" starts at column 4 and gets depth 2,
      // while the root assembly starts at 0 and gets depth 0.
      const std::size_t first = text.find_first_not_of(' ');
      std::smatch found;
      // The number needs two spaces before it, and after the W two more or the end of the line.
      // That keeps a lone W inside a name or a remark from being read as a power.
      const bool isHot = std::regex_search(text, found, std::regex("  (-?[0-9.e+-]+) W(?=  |$)"));
      all.push_back({first / 2, text.substr(first), isHot ? leadingDouble(found[1].str()).value() : 0});
    }
    return all;
  }
  // The space after the name keeps "Hole" from matching "Hole:1", but "Block" would still match
  // "Block With Holes". The first match in the printed order wins, so a test must keep such names
  // apart.
  Line lineOf(const std::string& name) {
    for (const Line& line : lines()) {
      if (line.text.starts_with(name + ' ')) return line;
    }
    ADD_FAILURE() << name;
    // The failure is already recorded; the empty line that is returned has 0 W and no text, so the
    // comparisons of the caller fail or pass without meaning.
    return {};
  }
  std::string total() {
    std::ostringstream out;
    printDomain(out, host.project);
    // Cuts off what is printed before the total and keeps the remarks behind it. If the total were
    // not printed at all, find() would give npos and substr() would throw, which fails the test.
    return out.str().substr(out.str().find("Total power  "));
  }

  // Must stay above the command manager, which takes it in its initializer and is destroyed before
  // it.
  HeadlessHost host;
  zyncmd::CommandManager commands{host};
};

// 100 W/m^2 leave through the area that shows, and 10 W are 10 W.
TEST_F(PrintedHeat, IsWhatFollowsFromTheSize) {
  const auto change = [](const std::string& attribute, const std::string& setting, const std::string& value) {
    return "<modify_attribute property_name='" + setting + "' new_value='" + value + "'><attribute_name name='" +
           attribute + "'/></modify_attribute>";
  };
  const auto changeSource = [](const std::string& attribute, const std::string& setting, const std::string& value) {
    return "<modify_attribute group_name='temperature' property_name='" + setting + "' new_value='" + value +
           "'><attribute_name name='" + attribute + "'/></modify_attribute>";
  };
  // Makes four attributes: Total and Area for solids, Source Total and Source Area for sources.
  // The id "new" serves again and again, because it is needed only until the rename that follows
  // directly.
  for (const std::string name : {"Total", "Area"}) {
    run("<create_attribute attribute_type='thermal' id='new'/><rename_attribute new_name='" + name +
        "'><attribute_name name='new'/></rename_attribute><create_attribute attribute_type='source' id='new'/>"
        "<rename_attribute new_name='Source " +
        name + "'><attribute_name name='new'/></rename_attribute>" +
        changeSource("Source " + name, "activate", "true"));
  }
  run(change("Total", "totalPower", "10") + change("Area", "thermalModel", "fixedHeatFlow") +
      change("Area", "powerSpecification", "powerArea") + change("Area", "powerArea", "100") +
      changeSource("Source Total", "totalSource", "10") + changeSource("Source Area", "option", "sourceArea") +
      changeSource("Source Area", "sourceArea", "100"));

  // With a radius of 0.05 m, half a side spans 15 degrees, so a side is 2 * tan(15°) * 0.05, about
  // 0.0268 m. The radius touches the middle of the sides, not the corners.
  const double side = 2 * std::tan(std::acos(-1) / 12) * 0.05;  // of the polygon with twelve sides around a radius
  const struct {
    uint32_t type;
    std::string script;
    double area;  // m^2
  } rows[] = {
      {TypeCode::solidCuboid, make("cuboid"), 0.06},
      {TypeCode::solidCuboid, make("cuboid") + set("Block", "collapse", "y0MidFace"), 0.01},
      {TypeCode::solidPrism, make("prism"), 0.03 + 0.01 * std::sqrt(2)},
      {TypeCode::solidTet, make("tetrahedron"), 0.015 + 0.005 * std::sqrt(3)},
      {TypeCode::solidInvertedTet, make("inverted_tetrahedron"), 0.045 + 0.005 * std::sqrt(3)},
      {TypeCode::cylinder, make("cylinder") + set("Cylinder", "radius", "0.05") + set("Cylinder", "height", "0.3"),
       12 * side * (0.3 + 0.05)},
      {TypeCode::blockWithHoles,
       make("block_with_holes") + make("hole", "Block With Holes") + set("Hole", "positionX", "0.3") +
           set("Hole", "positionY", "0.3"),
       6 - 2 * 0.01 + 4 * 0.1},
      {TypeCode::blockWithHoles,
       make("cuboid") + set("Block", "sizeX", "1") + set("Block", "sizeY", "1") +
           set("Block", "collapse", "z0HighFace") + make("hole", "Block"),
       1 - 0.01},
      {TypeCode::slopingPlatePart, make("sloping_block"), std::sqrt(2)},
      {TypeCode::slopingPlatePart,
       make("sloping_block") + set("Sloping Block", "modelingLevel", "thick") +
           set("Sloping Block", "thicknessZ0", "0.1"),
       2 * (std::sqrt(2) + 0.1 + 0.1 * std::sqrt(2))},
      {TypeCode::enclosure, make("enclosure"), 0},
      {TypeCode::networkNode,
       make("network_assembly") + make("network_node", "Network Assembly") + make("network_cuboid", "Network Node"),
       0.06},
      {TypeCode::sourceCuboid, make("source") + set("Source", "collapse", "z0LowFace"), 0.01},
      {TypeCode::sourceCuboid, make("source"), 0.001}};  // that is its volume
  // The undo loop at the end empties the root assembly again but stops before the attributes,
  // which were made earlier and serve the next row.
  for (const auto& [type, script, area] : rows) {
    SCOPED_TRACE(script);
    run(script);
    // A block that got a hole keeps the name "Block", though its type has another default name.
    // The closing apostrophe in the search keeps "Block With Holes" from matching.
    const std::string name = script.find("name='Block'") != script.npos ? "Block" : geometryTypeOf(type)->defaultName;
    const std::string kind = type == TypeCode::sourceCuboid ? "Source " : "";
    run(attach(name, kind + "Total"));
    EXPECT_EQ(lineOf(name).watts, 10);
    EXPECT_THAT(total(), testing::StartsWith("Total power  10 W"));
    run(attach(name, kind + "Area"));
    // The margin is a hundred-thousandth of the value, to allow for rounding in print. For the
    // enclosure it is 0, so there the power has to be exactly 0.
    EXPECT_NEAR(lineOf(name).watts, 100 * area, 1e-5 * 100 * area);
    EXPECT_EQ(lineOf(name).text.ends_with("  takes no power per area"), area == 0);
    // Comparing doubles for equality works here, as the row holds the same literal. Such a source
    // gives 100 * 0.001 = 0.1 W.
    EXPECT_EQ(lineOf(name).text.ends_with("  counts by its volume, since it is not collapsed"), area == 0.001);
    while (commands.undo() && !host.project.geometricModel.getRootAssembly()->hasNoChildren()) continue;
  }

  // Guards the table above: a type that can carry a thermal or source attribute but has no row
  // fails here, so a new type cannot be forgotten.
  const TemporaryDirectory directory;
  makeEveryGeometry(host, directory.path, [&](zyncoreinterface::GuiInterface& node) {
    const PRJTransfObj& object = objectOf(node);
    const bool isHeated =
        object.offersAttribute(AttributeType::thermal) || object.offersAttribute(AttributeType::source);
    const bool hasRow = std::ranges::any_of(rows, [&](const auto& row) { return row.type == object.getTypeCode(); });
    EXPECT_TRUE(hasRow || !isHeated) << object.getName()
                                     << " has no row here, with the area through which heat leaves it";
  });
}

// Of every part, whichever way it gets its heat; an enclosure has heat of its own.
TEST_F(PrintedHeat, AddsUp) {
  const TemporaryDirectory directory;
  run("<create_attribute attribute_type='thermal'/><modify_attribute property_name='totalPower' new_value='10'>"
      "<attribute_name name='Thermal'/></modify_attribute>");
  makeEveryGeometry(host, directory.path, [&](zyncoreinterface::GuiInterface& node) {
    if (objectOf(node).offersAttribute(AttributeType::thermal)) run(attach(node.getNodeName(), "Thermal"));
  });
  // These parts get power from settings of their own and not only from the attached attribute. The
  // figures differ, so one that is left out or counted twice shows in a sum.
  run(set("Component", "power", "3") + set("Fan", "powerOn", "true") + set("Fan", "power", "8") +
      set("Fan", "deratingFactor", "0.5") + set("Die", "powerUniform", "2") +
      set("Recirculation Device", "thermalProperty", "heatInputExtractionRate") +
      set("Recirculation Device", "heatInputExtractionRate", "7") +
      set("Compact Component", "modelType", "two-ResistorModel") + set("Compact Component", "junctionPower", "5"));
  const std::vector<Line> all = lines();
  double sum = 0;
  // Compares the watts of a line with the sum over its direct children. For depths 0, 1, 2, 2, 1
  // the second line adds up the third and fourth and stops at the fifth, which is no deeper than
  // itself.
  for (std::size_t i = 0; i < all.size(); ++i) {
    double below = 0;
    bool hasContent = false;
    for (std::size_t j = i + 1; j < all.size() && all[j].depth > all[i].depth; ++j) {
      // Deeper lines are already part of the figure of their parent and would count twice.
      if (all[j].depth > all[i].depth + 1) continue;
      below += all[j].watts;
      hasContent = true;
    }
    // The root is not compared with its own line; the sum of its children is kept for the total of
    // the domain.
    if (i == 0) sum = below;
    if (i == 0 || !hasContent || all[i].text.starts_with("Enclosure ")) continue;
    EXPECT_NEAR(below, all[i].watts, 1e-4 * std::abs(below)) << all[i].text;
  }
  EXPECT_THAT(total(), testing::StartsWith("Total power  " + toString(sum) + " W"));
}

// Of every type, by the name of the attribute alone.
TEST_F(PrintedHeat, IsUnknownWhereTheTemperatureIsFixed) {
  const TemporaryDirectory directory;
  run("<create_attribute attribute_type='thermal'/><modify_attribute property_name='thermalModel' "
      "new_value='fixedTemperature'><attribute_name name='Thermal'/></modify_attribute>");
  makeEveryGeometry(host, directory.path, [&](zyncoreinterface::GuiInterface& node) {
    if (!objectOf(node).offersAttribute(AttributeType::thermal)) return;
    run(attach(node.getNodeName(), "Thermal"));
    EXPECT_THAT(total(), testing::EndsWith(" W, without the heat by temperature of Thermal\n")) << node.getNodeName();
    // Takes back the attachment before the next type is made. If it stayed, its remark would still
    // end the text and hide a type that lacks it.
    EXPECT_TRUE(commands.undo());
  });
}

TEST_F(PrintedHeat, OfOthersIsWhatACoolingUnitTakesOut) {
  // Nothing else in this project gives off heat, so there is nothing to take out and the total is
  // a plain 0 W.
  run(make("recirculation_device") + set("Recirculation Device", "thermalProperty", "crac"));
  EXPECT_EQ(total(), "Total power  0 W\n");
}

TEST_F(PrintedHeat, NamesWhatTheGridLacks) {
  // Both parts give off 5 W. The block stays at its default place, and the enclosure, moved to x =
  // 2, lies outside the domain, so half of the 10 W is named.
  run("<create_attribute attribute_type='thermal'/><modify_attribute property_name='totalPower' new_value='5'>"
      "<attribute_name name='Thermal'/></modify_attribute>" +
      make("cuboid") + attach("Block", "Thermal") + make("enclosure") + attach("Enclosure", "Thermal") +
      set("Enclosure", "positionX", "2"));
  EXPECT_EQ(total(), "Total power  10 W, 5 W of it outside the domain\n");
}

TEST_F(PrintedHeat, OfARackIsWhereItsOpeningsAre) {
  // The opening is placed relative to its rack: 2 - 2 = 0 puts it inside the domain although the
  // rack itself is outside. With 0 instead of -2 it goes to x = 2, and the same 6 W count as
  // outside.
  run(make("rack") + set("Rack", "rackPower", "6") + make("extract", "Rack") + set("Rack", "positionX", "2") +
      set("Extract", "positionX", "-2"));
  EXPECT_EQ(total(), "Total power  6 W\n");
  run(set("Extract", "positionX", "0"));
  EXPECT_EQ(total(), "Total power  6 W, 6 W of it outside the domain\n");
}

// Whether it heats the volume of the part or leaves through its surface. An enclosure shares out no power.
TEST_F(PrintedHeat, StaysWhenPartsAreTakenApart) {
  const auto change = [&](const std::string& setting, const std::string& value) {
    run("<modify_attribute property_name='" + setting + "' new_value='" + value +
        "'><attribute_name name='Thermal'/></modify_attribute>");
  };
  run("<create_attribute attribute_type='thermal'/>");
  change("totalPower", "10");
  const TemporaryDirectory directory;
  std::vector<std::string> parts;
  makeEveryGeometry(host, directory.path, [&](zyncoreinterface::GuiInterface& node) {
    PRJTransfObj& object = objectOf(node);
    if (!object.offersAttribute(AttributeType::thermal) || object.getTypeCode() == TypeCode::enclosure) return;
    run(attach(node.getNodeName(), "Thermal"));
    // Comes before canDecompose() is asked, so the answer is that of the thick plate.
    if (object.getTypeCode() == TypeCode::slopingPlatePart) run(set(node.getNodeName(), "modelingLevel", "thick"));
    if (object.canDecompose()) parts.push_back(node.getNodeName());
  });
  // Without this, an empty list would let the loops below pass without testing a part.
  EXPECT_GE(parts.size(), 3u);
  for (const std::string model : {"conduction", "fixedHeatFlow"}) {
    change("thermalModel", model);
    if (model == "fixedHeatFlow") change("powerSpecification", "totalPower");
    for (const std::string& part : parts) {
      const std::string named = "><geometry_name name='" + part + "'/>";
      // Undoing and redoing at once means that the redone pieces are measured, not just those of
      // the first run.
      run("<decompose_geometry" + named + "</decompose_geometry><undo/><redo/>");
      EXPECT_NEAR(lineOf(part).watts, 10, 1e-3) << part;
      // The original is renamed before the paste, so the name of the part then belongs to the copy
      // and lineOf() finds that one.
      run("<copy_geometry" + named + "</copy_geometry><rename_geometry new_name='First'" + named +
          "</rename_geometry><paste_geometry><geometry_name name='Root Assembly'/></paste_geometry>");
      EXPECT_NEAR(lineOf(part).watts, 10, 1e-3) << "copy of " << part;
      // A second host is built from the stored form of the project and has to print the same
      // total, so the shares of the pieces must survive storing.
      HeadlessHost stored(writeProject({}, host.project));
      std::ostringstream out;
      printDomain(out, stored.project);
      EXPECT_THAT(out.str(), testing::HasSubstr(total()));
      // Takes back the paste, the rename and the decomposition, so the part is whole again for the
      // next model.
      run("<undo/><undo/><undo/>");
    }
  }
}

// Equal parts leave equal shares.
TEST_F(PrintedHeat, OfPiecesHasNamesOfItsOwn) {
  run("<create_attribute attribute_type='thermal'/><modify_attribute property_name='totalPower' new_value='10'>"
      "<attribute_name name='Thermal'/></modify_attribute>");
  std::set<std::string> names;
  for (int i = 0; i < 2; ++i) {
    // Renaming the first assembly frees the name "Cylinder", so that the second round addresses
    // its own cylinder.
    run(make("cylinder") + attach("Cylinder", "Thermal") +
        "<decompose_geometry><geometry_name name='Cylinder'/></decompose_geometry>"
        "<rename_geometry new_name='Pieces'><geometry_name name='Cylinder'/></rename_geometry>");
  }
  for (const PRJThermalP* const heat : host.project.attributeLibrary.all<PRJThermalP>()) {
    // insert() reports false for a name that is already there, so two attributes with one name
    // fail, be they from the same cylinder or from both.
    EXPECT_TRUE(names.insert(heat->getName()).second) << heat->getName();
  }
  EXPECT_GT(names.size(), 5u);
}

// What gives off another heat than it says, what an edit takes away, and what changes over time.
TEST_F(PrintedHeat, TellsWhatIsLacking) {
  const auto change = [](const std::string& attribute, const std::string& group, const std::string& setting,
                         const std::string& value) {
    return "<modify_attribute property_name='" + setting + "' new_value='" + value + "' group_name='" + group +
           "'><attribute_name name='" + attribute + "'/></modify_attribute>";
  };
  run("<create_attribute attribute_type='source'/>" + change("Source", "temperature", "activate", "true") +
      change("Source", "temperature", "option", "sourceVolume") +
      change("Source", "temperature", "sourceVolume", "3000") + make("source") +
      set("Source", "collapse", "z0LowFace") + attach("Source", "Source"));
  EXPECT_THAT(lineOf("Source").text, testing::EndsWith("  gives off no heat per volume, since it is collapsed"));

  auto& people = *host.project.attributeLibrary.add(std::make_unique<PRJOccupancyP>(OccupancyAttributeRecord()));
  // The source is the only part so far, hence the front child is the right one; a part made
  // earlier would break this.
  host.project.geometricModel.getRootAssembly()->userChildren().front()->attachAttribute(people);
  EXPECT_THAT(lineOf("Source").text, testing::EndsWith("  the people add no heat to that of Source"));

  run("<create_attribute attribute_type='thermal'/><create_attribute attribute_type='transient'/>" +
      change("Thermal", "", "totalPower", "10") + change("Thermal", "", "transientAttribute", "Transient") +
      make("cuboid") + attach("Block", "Thermal"));
  // The attribute refers to a transient one, but this is not worth a remark until the model itself
  // is solved over time, which the next step turns on.
  EXPECT_EQ(total(), "Total power  10 W\n");
  run("<modify_model_config property_name='transientSolution' new_value='true'/>");
  EXPECT_EQ(total(), "Total power  10 W, without the changes over time by Transient\n");

  run(make("enclosure") + attach("Enclosure", "Thermal"));
  // Run directly and not through run(), since the reason is what is tested here: the enclosure
  // hands no power on to its pieces, so 10 W become 0 W.
  const ScriptRun apart(commands, "<decompose_geometry><geometry_name name='Enclosure'/></decompose_geometry>");
  EXPECT_EQ(apart.reason, "\"Enclosure\" gave off 10 W, and its pieces 0 W");
}

}  // namespace
