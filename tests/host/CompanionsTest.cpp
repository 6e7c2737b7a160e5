// What comes along with a step goes and returns with it, unless something else uses it by then, and never holds it up.
#include <gtest/gtest.h>

#include "StoredProjects.h"
#include "attributes/PRJGridConstraintP.h"
#include "geometry/PRJSolidCuboid.h"
#include "host/stored/ProjectText.h"
#include "model/GeometrySearch.h"
#include "project/operations/Companions.h"
#include "project/operations/GeometryTypes.h"
#include "zyncoreinterface/InterfaceTypes.h"

namespace {

// The place is given by name, so it must exist by the time the element is run: create("cuboid",
// "Smart Assembly") has to follow the element that makes the assembly.
std::string create(std::string_view type, const std::string& place) {
  return "<create_geometry geometry_type='" + std::string(type) + "'><source_geometry name='" + place +
         "'/></create_geometry>";
}
std::string actOn(const std::string& command, const std::string& object) {
  return '<' + command + "><geometry_name name='" + object + "'/></" + command + '>';
}

// Geometry of each type that needs no file, wherever it can stand.
void createAll(Program& program) {
  // Types still to be made. A type that finds no place now may fit into something made later, so
  // rounds over the list go on as long as the last one made at least one. A round without success
  // ends it, also when types are left.
  std::vector<const GeometryType*> types;
  for (const GeometryType& type : geometryTypes()) {
    if (type.interfaceType != zyncoreinterface::noInterfaceType && !type.makeFromFile) types.push_back(&type);
  }
  const auto isMade = [&](const GeometryType* type) {
    PRJTransfObj& root = *program.project().geometricModel.getRootAssembly();
    // Tries the composites that accept the type until a command gives no reason against it. It
    // returns straight after a success, so the list of places is not walked on once the model has
    // changed.
    for (PRJTransfObj* const place : withContent(root)) {
      if (!place->asComposite() || !place->canContainType(type->typeCode)) continue;
      const auto name = zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(type->interfaceType);
      if (program.run(create(name, place->getName())).empty()) return true;
    }
    return false;
  };
  while (std::erase_if(types, isMade) > 0) continue;
  // The name after the arrows is evaluated just when the check fails, and then the list has a
  // first entry.
  EXPECT_TRUE(types.empty()) << types.front()->defaultName;
}

// Makes a chain: the block uses "Thermal", which uses "Transient". A step that brings a copy of
// the block's attribute thus has more than one companion to bring. The order matters, as each
// element names what those before it have made.
const std::string heatedSmartAssembly =
    create("smart_assembly", "Root Assembly") + create("cuboid", "Smart Assembly") +
    "<create_attribute attribute_type='transient'/><create_attribute attribute_type='thermal'/>"
    "<modify_attribute property_name='transientAttribute' new_value='Transient'><attribute_name name='Thermal'/>"
    "</modify_attribute><modify_geometry_attachment><geometry_name name='Block'/><attribute_name name='Thermal'/>"
    "</modify_geometry_attachment>";
// Its copy keeps what its block uses for itself.
const std::string copiedSmartAssembly = heatedSmartAssembly + actOn("copy_geometry", "Smart Assembly") +
                                        actOn("paste_geometry", "Root Assembly") +
                                        actOn("delete_geometry", "Smart Assembly") + "<flush_attribute/>";

// What is in before is carried out ahead of the count of newcomers; run and step are what is
// looked at. All of them go through commands, so undo takes back the whole of it.
struct Way {
  const char* name;
  std::string before, step;
  void (*run)(Program&) = nullptr;  // before the step
};

TEST(Companions, StayAsLongAsOthersUseThem) {
  const UserDirectory user;
  // The text of file also closes the tag, so it must come last among the attributes. The two
  // halves of library leave room for a node between them.
  const std::string file = " filename='" + (user.directory.path / "part.xml").string() + "'>",
                    library = "<library_name><library name='User'>", endOfLibrary = "</library></library_name>";
  {
    // Leaves a file and library entries in the user's directory for the ways below, which each
    // begin with a program of their own. The block ends this program before they start.
    Program first;
    ASSERT_EQ(first.run(create("die", "Root Assembly") + heatedSmartAssembly +
                        "<move_geometry_node row='0'><geometry_name name='Die'/><new_parent name='Smart Assembly'/>"
                        "</move_geometry_node><assembly_export export_type='V2021.1 PDML'" +
                        file + "<geometry_name name='Smart Assembly'/></assembly_export><save_to_library>" + library +
                        endOfLibrary + "<geometry_name name='Smart Assembly'/></save_to_library><save_to_library>" +
                        library + endOfLibrary + "<attribute_name name='Thermal'/></save_to_library>"),
              "");
  }
  const Way ways[] = {
      {"new geometry", "", "", createAll},
      {"a new attribute", "", "<create_attribute attribute_type='thermal'/>"},
      {"a copy outside a smart assembly", copiedSmartAssembly + actOn("copy_geometry", "Block"),
       actOn("paste_geometry", "Root Assembly")},
      {"a move out of a smart assembly", copiedSmartAssembly, actOn("promote_geometry", "Block")},
      {"a smart assembly taken apart", copiedSmartAssembly, actOn("decompose_geometry", "Smart Assembly:1")},
      {"a network taken apart", create("network", "Root Assembly"), actOn("decompose_geometry", "Compact Component")},
      {"grid constraints", create("cuboid", "Root Assembly"), actOn("inflate_grid", "Block")},
      {"an import", create("assembly", "Root Assembly"),
       "<assembly_import import_type='V2021.1 PDML'" + file +
           "<geometry_name name='Root Assembly'/><geometry_name name='Assembly'/></assembly_import>"},
      {"geometry of a library", create("assembly", "Root Assembly"),
       "<load_from_library>" + library + "<library name='Smart Assembly'/>" + endOfLibrary +
           "<geometry_name name='Root Assembly'/><geometry_name name='Assembly'/></load_from_library>"},
      {"an attribute of a library", create("cuboid", "Root Assembly"),
       "<load_from_library>" + library + "<library name='Thermal'/>" + endOfLibrary +
           "<geometry_name name='Block'/></load_from_library>"},
  };
  for (const auto& [name, before, step, run] : ways) {
    SCOPED_TRACE(name);
    Program program;
    Project& project = program.project();
    const auto text = [&] { return zynscript::writeXML(writeProject({}, project)); };
    const auto repeat = [&](bool (zynscript::CommandManagerBase::*next)()) {
      // Goes on until there is nothing more to undo or redo and answers how many steps that were,
      // so both directions can be compared.
      int count = 0;
      while ((program.commands.*next)()) ++count;
      return count;
    };
    const std::string empty = text();
    ASSERT_EQ(program.run(before), "");
    // Stands after the preparation and before the step, so that it notes what the step brings and
    // not what was there already.
    Newcomers came(project);
    if (run) run(program);
    ASSERT_EQ(program.run(step), "");
    const std::set<unsigned> all = came.numbers;
    EXPECT_FALSE(all.empty());

    // These users are put into the model directly and not by a command, so undo does not know them
    // and leaves them standing. Each newcomer gets a cuboid of its own, which uses it in the
    // manner of its kind: by joining a group, or by attaching a constraint or an attribute.
    PRJComposite& others = *project.geometricModel.getRootAssembly()->addChild(std::make_unique<PRJAssembly>());
    std::vector<unsigned> used;
    for (const unsigned number : all) {
      // A number may have no thing by now, for something that came and went within the step; its
      // cuboid then uses nothing.
      PRJEntity* const thing = findThing(project, number);
      const auto uses = thing ? thing->getUseCount() : 0;
      PRJTransfObj& other = *others.addChild(std::make_unique<PRJSolidCuboid>(ObjectRecord()));
      if (auto* const group = dynamic_cast<PRJGroup*>(thing)) {
        other.join(*group);
      } else if (auto* const constraint = dynamic_cast<PRJGridConstraintP*>(thing)) {
        other.attachGridConstraint(*constraint, 1);
      } else if (thing) {
        other.attachAttribute(*thing->asProperty());
      }
      // Just those whose count really rose are expected to outlast the undo.
      if (thing && thing->getUseCount() > uses) used.push_back(number);
    }
    const std::string after = text();
    const int count = repeat(&zynscript::CommandManagerBase::undo);
    const std::string undone = text();
    // Twice, because the first redo meets companions that stayed behind for others. It must
    // neither fail nor double them, and the second round shows that the steps still fit
    // afterwards.
    for (int round = 0; round < 2; ++round) {
      EXPECT_EQ(repeat(&zynscript::CommandManagerBase::redo), count);
      EXPECT_EQ(text(), after);
      EXPECT_EQ(repeat(&zynscript::CommandManagerBase::undo), count);
      EXPECT_EQ(text(), undone);
    }
    EXPECT_FALSE(used.empty());
    for (const unsigned number : used) EXPECT_TRUE(findThing(project, number));
    EXPECT_EQ(project.geometricModel.getRootAssembly()->userChildren().size(), 1u);  // the assembly of the others

    // The assembly is given up and its cuboids with it, which ends their uses. Undo is what takes
    // companions away, so the steps are redone and undone once more; now nothing holds them and
    // the text is that of the empty project.
    others.getParent()->removeChild(others);
    repeat(&zynscript::CommandManagerBase::redo);
    EXPECT_EQ(repeat(&zynscript::CommandManagerBase::undo), count);
    EXPECT_EQ(text(), empty);
    // Until here the undone steps could be redone and may need what they brought. Once they are
    // dropped, no number of a newcomer may stand for a thing any longer.
    program.commands.dropCommands();
    for (const unsigned number : all) EXPECT_TRUE(project.objects.serialOf(number).isInvalid());
  }
}

}  // namespace
