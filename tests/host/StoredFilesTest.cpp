// What is stored stays readable: `stored/` has a file of each kind, as it is written. Where a field is renamed, its
// reader gets a line, and these files stay as they are.
#include <gtest/gtest.h>

#include <set>

#include "StoredProjects.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJSurfaceP.h"
#include "attributes/PRJThermalP.h"
#include "host/stored/ProjectText.h"
#include "smartparts/GOCylinder.h"

namespace {

// ZYNTESTFILES has to be set when the tests run, for a path cannot be made from the null that
// getenv gives otherwise.
std::filesystem::path pathOf(const std::string& file) {
  return std::filesystem::path(getenv("ZYNTESTFILES")) / "stored" / file;
}

TEST(StoredFiles, OfProjectsAreWrittenBackAsTheyWere) {
  const std::string stored = readTextFile(pathOf("project.xml"));
  const zynscript::XMLNode element = zynscript::readXML(stored);
  HeadlessHost host(element);
  // The writer takes the head apart from the project, so it is read from the same element. The
  // comparison is of the whole text: order, spacing and the form of numbers count too.
  EXPECT_EQ(zynscript::writeXML(writeProject(readHead(element), host.project)), stored);
}

// A second record, or one where none is, would be lost.
TEST(StoredFiles, AreRefusedWithAnElementThatNobodyReads) {
  const std::string stored = readTextFile(pathOf("project.xml"));
  std::set<std::string> names;
  for (std::size_t at = 0; (at = stored.find('<', at)) != stored.npos; ++at) {
    // The name ends at the first space or bracket: "<record />" gives "record", and a closing tag
    // gives a name that begins with a slash.
    const std::string name = stored.substr(at + 1, stored.find_first_of(" >", at) - at - 1);
    // A closing tag is passed over before it gets into the set, and a name that is in it already
    // gives false. So each name is tried once, at its first element.
    if (name.starts_with('/') || !names.insert(name).second) continue;
    // Each try starts from the stored text, so there is one foreign element at a time and the
    // message can only be about that.
    std::string changed = stored;
    const std::size_t end = stored.find('>', at);
    if (stored[end - 1] == '/') {
      // An element without content has to be opened first: "<a />" becomes "<a ><record /></a>".
      changed.replace(end - 1, 2, "><record /></" + name + '>');
    } else {
      changed.insert(end + 1, "<record />");
    }
    try {
      const HeadlessHost host(zynscript::readXML(changed));
      // Getting here means that the host took the changed text. The failure is not fatal, so the
      // other names still get their turn.
      ADD_FAILURE() << name;
    } catch (const zynscript::XMLError& error) {
      EXPECT_EQ(error.what(), '"' + name + "\" has no use for this \"record\": another release may have written this");
    }
  }
  // Without this the test would also pass if the loop had found next to nothing to try.
  EXPECT_GT(names.size(), 10u);
}

// An ASSERT here leaves only this function, not the test that calls it. Both ways to a lamp,
// import and library, are held to the same values.
void expectLamp(Program& program) {
  const auto* const cylinder = dynamic_cast<const GOCylinder*>(program.find("Cylinder"));
  ASSERT_TRUE(cylinder);
  EXPECT_EQ(cylinder->getRecord().radius, 0.007);
  const auto* const brass = cylinder->getAttributeAs<PRJMaterialP>(AttributeType::material);
  ASSERT_TRUE(brass);
  EXPECT_FLOAT_EQ(brass->getDensity(), 8500);
  // The emissivity is reached through the material, so this also shows that the surface came along
  // with it.
  EXPECT_FLOAT_EQ(brass->getSurfaceFinish()->getEmissivity(), 0.95f);
}

class StoredAssemblies : public testing::Test {
 protected:
  // Gives "" when the script was done, else the reason, as Program::run does. What is read goes
  // below "Root Assembly".
  std::string import(const std::filesystem::path& file = pathOf("assembly.xml")) {
    return program.run("<assembly_import filename=\"" + file.string() +
                       R"(" import_type="V2021.1 PDML"><geometry_name name="Root Assembly"/></assembly_import>)");
  }

  // Stands before the program, since members are made in this order: ZYNUSERDIR has to name the
  // temporary directory before a host is made. In the end the program goes first.
  UserDirectory user;
  Program program;
};

TEST_F(StoredAssemblies, AndEntriesOfLibrariesAreRead) {
  writeTextFile(user.directory.path / "libraries" / "libraries.xml", readTextFile(pathOf("libraries.xml")));
  EXPECT_EQ(import(), "");
  expectLamp(program);
  // The imported cylinder has to go before the library brings its own: Program::find gives null
  // unless exactly one node has the name.
  EXPECT_TRUE(program.commands.undo());
  EXPECT_EQ(program.run(R"(<load_from_library><library_name><library name="User"><library name="Lamps">
                           <library name="Lamp"/></library></library></library_name></load_from_library>)"),
            "");
  expectLamp(program);
}

// Only one would go again with undo.
TEST_F(StoredAssemblies, AreNoEntryWithAnotherObject) {
  std::string stored = readTextFile(pathOf("libraries.xml"));
  // The second object goes in without a line break, so the lines of the file keep their numbers
  // and the reason can be expected to name the third.
  stored.insert(stored.find("<object"), "<object />");
  const std::filesystem::path file = user.directory.path / "libraries" / "libraries.xml";
  writeTextFile(file, stored);
  EXPECT_NE(program
                .run(R"(<load_from_library><library_name><library name="User"><library name="Lamps">
                           <library name="Lamp"/></library></library></library_name></load_from_library>)")
                .find(":3: an entry with more than one object"),
            std::string::npos)
      << program.reason;
}

TEST_F(StoredAssemblies, InAnotherFormAreRefusedWithTheLine) {
  const std::filesystem::path file = user.directory.path / "other.xml";
  // The break after the first tag puts the attribute on the second line, which is the one that the
  // reason has to name.
  writeTextFile(file,
                "<assembly>\n<attribute type=\"surface\" serial=\"eb4b49c1ac68bb484cde4ae5ef5972d1\" name=\"Black\">"
                "<new_value property_name=\"emissivity\" new_value=\"0.95\"/></attribute></assembly>");
  EXPECT_EQ(import(file), file.string() + ":2: no element \"record\"");
}

TEST_F(StoredAssemblies, BringTheirOwnMaterialsUnlessTheyAreTheSameToTheLastTable) {
  const AttributeList& materials = program.project().attributeLibrary.list(AttributeType::material);
  EXPECT_EQ(import(), "");
  EXPECT_EQ(import(), "");
  EXPECT_EQ(materials.size(), 1u);
  // Now the project's material differs from the one in the file by a single point of a curve. That
  // is enough for the next import to bring a second one.
  dynamic_cast<PRJMaterialP&>(*materials.at(0)).addCurvePoint(PRJMaterialP::isotropic, {20, 110});
  EXPECT_EQ(import(), "");
  EXPECT_EQ(materials.size(), 2u);
}

// What is in an assembly has its material only while it stands there.
TEST_F(StoredAssemblies, GoWithoutTheMaterialOfWhatWasAround) {
  const std::string lid = "<geometry_name name='Lid'/>", file = (user.directory.path / "lid.xml").string(),
                    withoutSteel = "\"Lid\" goes without \"Steel\", the material of what was around";
  const auto exportTo = [&](const std::string& path) {
    return "<assembly_export export_type='V2021.1 PDML' filename='" + path + "'>" + lid + "</assembly_export>";
  };
  // The undo takes the pasted copy away again, so that the next case finds one "Lid" and not two.
  const auto copyTo = [&](const std::string& place) {
    return "<copy_geometry>" + lid + "</copy_geometry><paste_geometry><geometry_name name='" + place +
           "'/></paste_geometry><undo/>";
  };
  // Steel is attached to the assembly alone. The cuboid made in it, first called "Block", has no
  // material of its own.
  ASSERT_EQ(
      program.run("<create_geometry geometry_type='assembly'/><create_attribute attribute_type='material' id='a'/>"
                  "<rename_attribute new_name='Steel'><attribute_name name='a'/></rename_attribute>"
                  "<modify_geometry_attachment><geometry_name name='Assembly'/><attribute_name name='Steel'/>"
                  "</modify_geometry_attachment>"
                  "<create_geometry geometry_type='cuboid'><source_geometry name='Assembly'/></create_geometry>"
                  "<rename_geometry new_name='Lid'><geometry_name name='Block'/></rename_geometry>"),
      "");
  // The order counts. The first case leaves lid.xml as a plain file, so nothing can be written
  // below it in the second. Pasting into "Assembly" loses nothing, as Steel is around there too.
  // Promoting is not undone, so it comes last.
  const std::pair<std::string, std::string> cases[] = {
      {exportTo(file), withoutSteel},
      {exportTo(file + "/lid"), '"' + file + "/lid\" cannot be written"},
      {"<save_to_library><library_name><library name='User'/></library_name>" + lid + "</save_to_library>",
       withoutSteel},
      {copyTo("Root Assembly"), withoutSteel},
      {copyTo("Assembly"), ""},
      {"<promote_geometry>" + lid + "</promote_geometry>", withoutSteel}};
  for (const auto& [element, reason] : cases) {
    program.run(element);
    // What run returns would not do: it is "" for a script that was done, even if something was
    // noted on the way.
    EXPECT_EQ(program.reason, reason) << element;
  }
}

// Two of the same values, and a material with the name of one. So does the project have by the second time.
TEST_F(StoredAssemblies, KeepTheirAttributesApart) {
  const std::string file = (user.directory.path / "part.xml").string(),
                    exported = "<assembly_export export_type='V2021.1 PDML' filename='" + file +
                               "'><geometry_name name='Assembly'/></assembly_export>",
                    thermal = "<create_attribute attribute_type='thermal'/>",
                    block =
                        "<create_geometry geometry_type='cuboid'><source_geometry name='Assembly'/></create_geometry>";
  // The attribute is given as it stands in the element, so a caller can add the type where a name
  // alone fits two kinds.
  const auto attach = [](const std::string& object, const std::string& attribute) {
    return "<modify_geometry_attachment><geometry_name name='" + object + "'/><attribute_name " + attribute +
           "/></modify_geometry_attachment>";
  };
  Program first;
  ASSERT_EQ(
      first.run(thermal + thermal +
                "<create_attribute attribute_type='material'/><rename_attribute "
                "new_name='Thermal'><attribute_name name='Material'/></rename_attribute>"
                "<create_geometry geometry_type='assembly'/>" +
                block + block + attach("Block", "type='material' name='Thermal'") +
                attach("Block", "type='thermal' name='Thermal'") + attach("Block:1", "name='Thermal:1'") + exported),
      "");
  ASSERT_EQ(first.run(exported), "");
  EXPECT_EQ(first.reason, "");  // it was its own file
  // Each import adds one more block for each thermal attribute but no more attributes, so the use
  // count goes from 1 to 2 while the library keeps its size.
  for (const unsigned uses : {1, 2}) {
    EXPECT_EQ(import(file), "");
    EXPECT_EQ(program.reason, "");
    const auto& library = program.project().attributeLibrary;
    EXPECT_EQ(library.all<PRJThermalP>().size(), 2u + 2u);  // two are built in
    for (const char* const name : {"Thermal", "Thermal:1"}) {
      ASSERT_TRUE(library.findByName<PRJThermalP>(name));
      EXPECT_EQ(library.findByName<PRJThermalP>(name)->getUseCount(), uses);
    }
    EXPECT_TRUE(library.findByName<PRJMaterialP>("Thermal"));
    EXPECT_EQ(library.all<PRJMaterialP>().size(), 1u);
  }
}

}  // namespace
