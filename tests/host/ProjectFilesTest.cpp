// Projects outlast the program that has built them, and no program harms what another one is working on.
#include <gmock/gmock.h>
#include <sys/stat.h>

#include "EveryObject.h"
#include "StoredProjects.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJThermalP.h"
#include "model/PRJNotes.h"
#include "support/OtherProcess.h"

namespace {

// Used by many of the tests below. The name of the block has its second letter as a character
// reference, which the program holds as the single byte FC; that is why find() is asked for
// "Z\xFCrich". The notes have a line break written in the same way. Saving with a category also
// makes the project a definition, from which new projects can begin.
constexpr std::string_view board = R"(
  <create_geometry geometry_type="assembly"/>
  <create_geometry geometry_type="cuboid"><source_geometry name="Assembly"/></create_geometry>
  <modify_geometry property_name="sizeZ" new_value="1.6" unit="mm"><geometry_name name="Block"/></modify_geometry>
  <rename_geometry new_name="Z&#252;rich"><geometry_name name="Block"/></rename_geometry>)",
                           save = R"(<project_save_as project_name="Amplifier" project_title="First try"
                                       project_notes="one&#10;two" project_category="Boards"/>)",
                           load = R"(<project_load project_name="Amplifier"/>)";

// Gives each test a user folder of its own, with the place where the project "Amplifier" is
// stored. The tests let several Program objects stand for programs that run at the same time: a
// project is held by the one that has it open until this ends or turns to another project. Most
// checks compare the printed tree, or the text that run() answers, which is empty on success.
class ProjectFiles : public testing::Test {
 protected:
  UserDirectory user;
  const std::filesystem::path file = user.directory.path / "projects" / "Amplifier" / "project.xml";
};

// A material with a finish, on the object of that name.
void attachMaterial(Program& program, const char* name, const char* material, double density) {
  Project& project = program.project();
  TypedAttributeRecord record = findAttributeClass(AttributeType::material)->makeRecord(material, nullptr);
  // This is a copy of the values, which has to be set back into the record after the change.
  auto values = record.get<MaterialAttributeRecord>();
  values.density = static_cast<float>(density);
  record.set(values);
  project.attributes.createAttribute(record);
  program.find(name)->attachAttribute(*project.attributeLibrary.findByName<PRJMaterialP>(material));
}

TEST_F(ProjectFiles, GoOnWhereTheLastScriptEnded) {
  // Declared outside of the block, since the first program must be gone before the second one can
  // open the project, while its tree and serial are still needed.
  std::string tree, serial;
  {
    Program first;
    ASSERT_EQ(first.run(board), "");
    attachMaterial(first, "Z\xFCrich", "Steel", 7800);
    ASSERT_EQ(first.run(save), "");
    tree = first.tree();
    serial = first.find("Z\xFCrich")->getSerial().makeString();
  }
  Program second;
  ASSERT_EQ(second.run(load), "");
  EXPECT_EQ(second.tree(), tree);
  const PRJTransfObj& block = *second.find("Z\xFCrich");
  EXPECT_EQ(block.getSerial().makeString(), serial);
  const auto* const steel = block.getAttributeAs<PRJMaterialP>(AttributeType::material);
  ASSERT_TRUE(steel);
  // Compares addresses: the block must hang on the material in the library itself. A second one
  // with equal values would no longer follow when the material is edited.
  EXPECT_EQ(steel, second.project().attributeLibrary.findByName<PRJMaterialP>("Steel"));
  EXPECT_FLOAT_EQ(steel->getDensity(), 7800);
  EXPECT_EQ(second.project().projectData.getTitle(), "First try");
  EXPECT_TRUE(second.project().getDomainFluid());
  // Loading builds the whole project, but none of that counts as a change by the user.
  EXPECT_EQ(second.project().state.modified, 0u);

  // It goes on as any other project, and is saved in its place.
  EXPECT_EQ(second.run(R"(<create_geometry geometry_type="cuboid"/><undo/><redo/>
                          <delete_geometry><geometry_name name="Assembly"/></delete_geometry><project_save/>)"),
            "");
  // Reads back what was just saved. The assembly has gone with the renamed block in it, and the
  // new one could take the name "Block", which had been free since the renaming.
  EXPECT_EQ(second.run(load), "");
  EXPECT_EQ(second.tree(), "Root Assembly\n  Block                cuboid     0.1 x 0.1 x 0.1 m at (0, 0, 0)\n");

  // Who saves it again, under any name, need not repeat what it is.
  EXPECT_EQ(second.run("<project_save_as project_name='Amplifier'/>" + std::string(load) +
                       "<project_save_as project_name='Copy'/>"
                       "<project_new project_category='Boards' project_name='Copy'/>"),
            "");
  // Neither save after that has named a title or notes. They came along to the copy, and from
  // there into the project that was begun from it as a definition.
  EXPECT_EQ(second.project().projectData.getTitle(), "First try");
  EXPECT_STREQ(second.project().getNotes()->getText().c_str(), "one\ntwo");
  // What begins with a definition is none itself.
  EXPECT_EQ(second.run("<project_save_as project_name='Radio'/>"), "");
  // "Radio" began with a definition but was saved without a category, so nothing can be begun from
  // it.
  EXPECT_NE(second.run("<project_new project_category='Boards' project_name='Radio'/>"), "");
}

TEST_F(ProjectFiles, HaveTheTitleThatTheyKeep) {
  Program program;
  // As long as a title can be. The script gives two characters more, and the file must hold the 80
  // without the "y", just as the program itself keeps it.
  const std::string title(80, 'x');
  EXPECT_EQ(program.run("<project_save_as project_name='Amplifier' project_title='" + title + "yz'/>"), "");
  const std::string stored = readTextFile(file);
  EXPECT_NE(stored.find(title), std::string::npos);
  EXPECT_EQ(stored.find(title + 'y'), std::string::npos);
}

// What a new object starts with belongs to its making alone.
TEST_F(ProjectFiles, GiveAnObjectNothingThatItWasStoredWithout) {
  Program program;
  ASSERT_EQ(program.run(R"(<create_geometry geometry_type="die"/><create_geometry geometry_type="heat_sink"/>)"), "");
  // A new die has a material and a new heat sink has a thermal attribute. Both are taken away
  // here, and would come back if loading went the way of creating.
  program.find("Die")->detachAttribute(AttributeType::material);
  program.find("Heat Sink")->detachAttribute(AttributeType::thermal);
  ASSERT_EQ(program.run(save), "");
  ASSERT_EQ(program.run(load), "");
  EXPECT_FALSE(program.find("Die")->getAttribute(AttributeType::material));
  EXPECT_FALSE(program.find("Heat Sink")->getAttribute(AttributeType::thermal));
}

TEST_F(ProjectFiles, OfADamagedProjectNothingIsOpened) {
  Program program;
  ASSERT_EQ(program.run(board), "");
  ASSERT_EQ(program.run(save), "");
  // Kept to damage a fresh copy each time, and to put the file right at the end.
  const std::string whole = readTextFile(file), tree = program.tree();
  // Made after saving, so it exists in the open project alone. While it is found, no failed load
  // has replaced that project.
  ASSERT_EQ(program.run(R"(<create_geometry geometry_type="region"/>)"), "");
  // Spoils the first place where `text` stands in the whole file, and gives back the reason for
  // the refusal from the name of the file on. Both texts have to be there: replace() and substr()
  // throw when the search has found nothing, so a load that succeeds with an empty answer ends the
  // test as a failure.
  const auto damaged = [&](const std::string& text, const std::string& by) {
    std::string changed = whole;
    changed.replace(changed.find(text), text.size(), by);
    writeTextFile(file, changed);
    const std::string reason = program.run(load);
    EXPECT_TRUE(program.find("Region"));
    return reason.substr(reason.find("project.xml"));
  };
  // The first twelve characters, up to the colon in front of the line number.
  EXPECT_EQ(damaged("<project", "<progect").substr(0, 12), "project.xml:");
  EXPECT_NE(damaged("type=\"cuboid\"", "type=\"cube\"").find("no geometry of the type \"cube\": another release may"),
            std::string::npos);
  // The file has version 2. An older and a newer one are refused with the same reason.
  for (const std::string version : {"1", "3"}) {
    const std::string reason = damaged("version=\"2\"", "version=\"" + version + "\"");
    EXPECT_NE(reason.find("project.xml:1: another release has written"), std::string::npos) << reason;
  }
  const std::string root = program.project().geometricModel.getRootAssembly()->getSerial().makeString();
  const std::size_t object = whole.find("serial=\"", whole.find("<object"));
  // The 41 characters are one whole attribute: 8 for its name with the opening quote, 32 for the
  // digits of the serial and 1 for the closing quote. It gets the serial of the root assembly,
  // which then exists twice.
  EXPECT_NE(damaged(whole.substr(object, 41), "serial=\"" + root + '"').find("a serial that another one has"),
            std::string::npos);
  EXPECT_NE(damaged("transform=\"", "transform=\"x ").find("no place"), std::string::npos);
  // Each takes what hangs there for an attribute of its own type.
  EXPECT_NE(damaged("<attachment kind=\"fluid\"", "<attachment kind=\"transient\"").find("cannot hang there"),
            std::string::npos);
  // Cut in the middle, as by a copy that was broken off.
  writeTextFile(file, whole.substr(0, whole.size() / 2));
  EXPECT_NE(program.run(load), "");

  // The commands from before the failed loads are still there. The first undo takes back the
  // region, and the next ones lead to the empty project, so nothing of the damaged files has mixed
  // with them.
  EXPECT_TRUE(program.commands.undo());
  EXPECT_EQ(program.tree(), tree);
  while (program.commands.undo()) continue;
  EXPECT_EQ(program.tree(), "Root Assembly\n");
  writeTextFile(file, whole);
  EXPECT_EQ(program.run(load), "");
  EXPECT_FALSE(program.commands.undo());  // that was of the other project
}

// While one program has the project open, another one may not load, overwrite, delete or unlock
// it, nor delete it as a definition. Reading it as a definition is allowed, since that leaves the
// files alone.
TEST_F(ProjectFiles, ArePrivateToTheProgramThatHasThemOpen) {
  // Held by a pointer, so that this program can be ended in the middle of the test.
  auto first = std::make_unique<Program>();
  Program second;
  ASSERT_EQ(first->run(save), "");
  const std::string whole = readTextFile(file);
  for (const std::string_view element :
       {load, save, std::string_view(R"(<project_delete project_name="Amplifier"/>)"),
        std::string_view(R"(<project_unlock project_name="Amplifier"/>)"),
        std::string_view(R"(<project_delete_template project_category="Boards" project_name="Amplifier"/>)")}) {
    EXPECT_EQ(second.run(element), "\"Amplifier\" is open in another program") << element;
  }
  EXPECT_EQ(readTextFile(file), whole);
  // A definition is read without a lock, and the new project has no place of its own.
  EXPECT_EQ(second.run(R"(<project_new project_category="Boards" project_name="Amplifier"/>)"), "");
  // The new project is one of its own, and must not be mistaken for the one that it was made from.
  EXPECT_NE(second.project().getSerial(), first->project().getSerial());
  EXPECT_EQ(second.run("<project_save/>"), "the project has no name yet");
  // The project exists, but in the category "Boards", and is not found under another one.
  EXPECT_NE(second.run(R"(<project_new project_category="Rooms" project_name="Amplifier"/>)"), "");
  first.reset();
  // With the first program gone the same requests are granted.
  EXPECT_EQ(second.run(R"(<project_unlock project_name="Amplifier"/>)"), "");
  EXPECT_EQ(second.run(R"(<project_delete project_name="Amplifier"/>)"), "");
  // The folder goes with the project, and not just the file in it.
  EXPECT_FALSE(std::filesystem::exists(file.parent_path()));
  EXPECT_EQ(second.run(load), "there is no project \"Amplifier\"");
}

// The other process lives on with what was open, or closes it and ends, like any program.
TEST_F(ProjectFiles, StayWithAProgramThatForks) {
  Program second;
  // In the first round the child lives on while the parent closes the project, in the second one
  // the child closes its copy and ends while the parent still works. Neither may decide for the
  // other.
  for (const bool endsFirst : {false, true}) {
    SCOPED_TRACE(endsFirst);
    auto first = std::make_unique<Program>();
    ASSERT_EQ(first->run(save), "");
    const std::filesystem::path files = first->project().projectDirectory;  // such as those of nets
    auto process = std::make_unique<OtherProcess>([&] {
      // A program that is made in the child must not share the folder for its working files with
      // that of the parent.
      const std::filesystem::path own = Program().project().projectDirectory;
      // Destroys the copy that the child got by the fork. This must neither release the lock of
      // the parent nor delete its files, which is checked below.
      if (endsFirst) first.reset();
      return !own.empty() && own.parent_path() != files.parent_path();
    });
    EXPECT_TRUE(process->succeeded);
    // In this round the child is to be gone before the lock is tried.
    if (endsFirst) process.reset();
    EXPECT_EQ(second.run(load), "\"Amplifier\" is open in another program");
    EXPECT_TRUE(std::filesystem::exists(files));
    first.reset();
    // In the first round the child still exists and has inherited what was open. Closing the
    // project in the parent has to be enough to set it free.
    EXPECT_EQ(second.run(load), "");
    // Lets go of "Amplifier", so that a new first program can save it in the next round.
    EXPECT_EQ(second.run(R"(<project_new project_category="" project_name=""/>)"), "");
  }
}

TEST_F(ProjectFiles, CanBeReadWhereNobodyMayWrite) {
  namespace fs = std::filesystem;
  const fs::path folder = file.parent_path(), lock = folder / "access.lck";
  // Takes the right to write from the folder as well as from the lock file, or gives it back. Both
  // are needed: in a folder that may be written the files could be replaced by others.
  const auto allowWriting = [&](bool isAllowed) {
    const auto way = isAllowed ? fs::perm_options::add : fs::perm_options::remove;
    for (const fs::path& each : {folder, lock}) fs::permissions(each, fs::perms::owner_write, way);
  };
  auto first = std::make_unique<Program>();
  ASSERT_EQ(first->run(board), "");
  ASSERT_EQ(first->run(save), "");
  const std::string tree = first->tree();
  // The rights are changed when nobody has the project open, so the next program meets it as a
  // stranger would.
  first.reset();
  allowWriting(false);
  Program program;
  EXPECT_EQ(program.run(load), "");
  EXPECT_EQ(program.tree(), tree);
  // Moving the results changes what the project says about itself, and is refused like saving.
  const std::string change = "<change_solution_directory directory_path=\"" + user.directory.path.string() + "\"/>";
  for (const std::string_view element : {std::string_view("<project_save/>"), save, std::string_view(change)}) {
    EXPECT_EQ(program.run(element), "\"Amplifier\" can only be read: its folder may not be written");
  }
  // What was read may be saved under another name. The program has "Copy" open from here on, and
  // deleting the first project is refused for the rights and not because it is in use.
  EXPECT_EQ(program.run(R"(<project_save_as project_name="Copy"/>)"), "");
  EXPECT_EQ(program.run(R"(<project_delete project_name="Amplifier"/>)"),
            "\"Amplifier\" can only be read: its folder may not be written");
  // The folder must be writable again for the test to exchange the lock file.
  allowWriting(true);
  const fs::path nothing = user.directory.path / "nothing";
  // Three things that are no plain file stand in place of the lock: a folder, a link to a file
  // that does not exist, and a pipe, at which a simple open could wait without end.
  const std::function<void()> strangers[] = {[&] { fs::create_directory(lock); },
                                             [&] { fs::create_symlink(nothing, lock); },
                                             [&] { ASSERT_EQ(mkfifo(lock.c_str(), 0600), 0); }};
  for (const std::function<void()>& put : strangers) {
    // Removes the lock file in the first round, and what the round before has put there in the
    // next ones.
    fs::remove(lock);
    put();
    EXPECT_EQ(program.run(load), "\"Amplifier\" cannot be locked by its file \"access.lck\"");
  }
  // Opening the lock through the link would have created this file somewhere else.
  EXPECT_FALSE(fs::exists(nothing));
}

TEST_F(ProjectFiles, AreFilesOfTheirOwn) {
  const std::filesystem::path other = user.directory.path / "other";
  Program program;
  ASSERT_EQ(program.run(save), "");
  // One letter is missing, and the answer offers the name that does exist.
  EXPECT_EQ(program.run(R"(<project_load project_name="Amplifer"/>)"),
            "there is no project \"Amplifer\", only Amplifier");
  std::filesystem::rename(file, other);
  const std::string text = readTextFile(other);
  // The project file is now a link to a file elsewhere. Saving has to put a new file in place of
  // the link, and leave alone the one to which it leads.
  std::filesystem::create_symlink(other, file);
  ASSERT_EQ(program.run(std::string(board) + "<project_save/>"), "");
  EXPECT_EQ(readTextFile(other), text);
  EXPECT_FALSE(std::filesystem::is_symlink(file));
  // A folder with something else in it would go with the project.
  writeTextFile(user.directory.path / "projects" / "Notes" / "letter", "dear");
  // The folder exists but holds only a letter. It is refused, since as a project it could later be
  // deleted with all that is in it.
  EXPECT_NE(program.run(R"(<project_save_as project_name="Notes"/>)").find("no project"), std::string::npos);

  std::filesystem::remove(file);
  ASSERT_EQ(mkfifo(file.c_str(), 0600), 0);  // nobody waits for its other end
  EXPECT_EQ(program.run("<project_save/>"), "\"Amplifier\" cannot be stored");
  // The reason begins with the path, so the user can see which file is meant.
  EXPECT_EQ(program.run(load).find(file.string()), 0u);
  std::ostringstream out, errors;
  EXPECT_EQ(ScriptRunner(out, errors).run(file), ScriptRunner::unreadable);
  // This device gives bytes without end, and has to be refused instead of being read until the
  // memory is full.
  EXPECT_EQ(ScriptRunner(out, errors).run("/dev/zero"), ScriptRunner::unreadable);
}

TEST_F(ProjectFiles, StandNowhereElse) {
  Program program;
  // Lies just where "../Amplifier" would lead from the folder of the projects. It must survive
  // each of the requests.
  writeTextFile(user.directory.path / "Amplifier" / "project.xml", "mine");
  for (const char* const element :
       {R"(<project_load project_name="../Amplifier"/>)", R"(<project_delete project_name="../Amplifier"/>)",
        R"(<project_save_as project_name="../Amplifier"/>)", R"(<project_unlock project_name=".."/>)",
        R"(<project_delete_template project_category="" project_name="../Amplifier"/>)",
        R"(<project_save_as project_name="A" project_category="../B"/>)"}) {
    EXPECT_NE(program.run(element), "") << element;
  }
  EXPECT_EQ(readTextFile(user.directory.path / "Amplifier" / "project.xml"), "mine");
  // The names are refused before anything is written, so not even the folder for projects has been
  // made.
  EXPECT_FALSE(std::filesystem::exists(user.directory.path / "projects"));
}

TEST_F(ProjectFiles, HoldAssembliesForOtherProjects) {
  const std::string path = (user.directory.path / "part.xml").string();
  const std::string exportIt = "<assembly_export filename=\"" + path +
                               R"(" export_type="V2021.1 PDML"><geometry_name name="Assembly"/></assembly_export>)",
                    importIt =
                        "<assembly_import filename=\"" + path +
                        R"(" import_type="V2021.1 PDML"><geometry_name name="Root Assembly"/></assembly_import>)";
  Program first, second;
  ASSERT_EQ(first.run(board), "");
  attachMaterial(first, "Z\xFCrich", "Steel", 7800);
  ASSERT_EQ(first.run(exportIt), "");
  // The same name but a density of 1, so the imported steel cannot be this one and has to get
  // another name.
  attachMaterial(second, "Root Assembly", "Steel", 1);  // of the name alone
  const std::string before = second.tree();
  const std::size_t materials = second.project().attributeLibrary.all<PRJMaterialP>().size();
  ASSERT_EQ(second.run(importIt), "");
  std::string imported = first.tree();
  // The expected tree is that of the first program with ":1" put behind "Steel". insert() changes
  // `imported` and gives it back, so the comparison sees the changed text.
  EXPECT_EQ(second.tree(), imported.insert(imported.find("Steel") + 5, ":1"));  // which was free
  ASSERT_EQ(second.run(importIt), "");  // with its own attributes, which are there by now
  EXPECT_TRUE(second.find("Assembly:1"));
  // Two imports have added one material: the second one found the same steel there already, and
  // used it.
  EXPECT_EQ(second.project().attributeLibrary.all<PRJMaterialP>().size(), materials + 1);
  EXPECT_TRUE(second.project().attributeLibrary.findByName<PRJMaterialP>("Steel:1"));
  while (second.commands.undo()) continue;
  EXPECT_EQ(second.tree(), before);
  // The undo has to take back the attributes as well, and not just the objects that came with
  // them.
  EXPECT_EQ(second.project().attributeLibrary.all<PRJMaterialP>().size(), materials);
  while (second.commands.redo()) continue;
  EXPECT_TRUE(second.find("Assembly:1"));
  // The file is not of the type that is named here, and must be refused instead of being read as
  // what it really is.
  EXPECT_NE(second.run("<assembly_import filename=\"" + path + R"(" import_type="ECXML"><geometry_name
                       name="Root Assembly"/></assembly_import>)"),
            "");
}

// By which the next board finds them. Some have the name of their finish.
TEST_F(ProjectFiles, BringTypicalMaterialsUnderTheirNames) {
  const std::string path = (user.directory.path / "board.xml").string(),
                    type = R"(_type="V2021.1 PDML"><geometry_name name=)";
  // Makes a conducting board, for which the program picks the materials itself. `end` closes the
  // value and names the board, and serves both edits. The name has to be the one that the new
  // board will get.
  const auto makeBoard = [](const std::string& name) {
    const std::string end = "'><geometry_name name='" + name + "'/></modify_geometry>";
    return "<create_geometry geometry_type='pcb'><source_geometry name='Root Assembly'/></create_geometry>"
           "<modify_geometry property_name='modelingLevel' new_value='conducting" +
           end + "<modify_geometry property_name='conductorByVolume' new_value='10" + end;
  };
  Program first, second;
  ASSERT_EQ(first.run(makeBoard("PCB") + "<assembly_export filename='" + path + "' export" + type +
                      "'PCB'/></assembly_export>"),
            "");
  ASSERT_EQ(
      second.run("<assembly_import filename='" + path + "' import" + type + "'Root Assembly'/></assembly_import>"), "");
  const auto materials = [&] { return second.project().attributeLibrary.all<PRJMaterialP>().size(); };
  EXPECT_TRUE(second.project().attributeLibrary.findByName<PRJMaterialP>("FR4"));
  const std::size_t before = materials();
  // The imported board is called "PCB", so this one becomes "PCB:1". It has to find its materials
  // by their names: had the import renamed them, the board would bring a second set, and the count
  // below would rise.
  ASSERT_EQ(second.run(makeBoard("PCB:1")), "");
  EXPECT_EQ(materials(), before);
}

TEST_F(ProjectFiles, HoldNoDomainAsAnAssembly) {
  const std::string path = (user.directory.path / "part.xml").string(),
                    type = R"(_type="V2021.1 PDML"><geometry_name )";
  Program program;
  EXPECT_EQ(
      program.run("<assembly_export filename=\"" + path + "\" export" + type + R"(name="System"/></assembly_export>)"),
      "\"System\" holds no geometry: export \"Root Assembly\"");
  // Written by hand, because the export above refuses to make such a file.
  writeTextFile(path, R"(<assembly><object type="10" serial="f5a9dea54545eab392e79e4bc70638d3" name="System"
                         transform="1 0 0 0 1 0 0 0 1 1 0 0 0"><record availabilityMask="1"/></object></assembly>)");
  EXPECT_EQ(program.run("<assembly_import filename=\"" + path + "\" import" + type +
                        R"(name="Root Assembly"/></assembly_import>)"),
            "\"System\" is the domain of another project, and holds no geometry");
  // A refused import leaves the tree of a new program.
  EXPECT_EQ(program.tree(), Program().tree());
}

// Blocks whose heat varies with the temperature at the monitor point beside them.
std::size_t countThermostats(Program& program) {
  return static_cast<std::size_t>(std::ranges::count_if(objectsOf(program.project()), [&](const PRJTransfObj* object) {
    const auto* const heat = object->getAttributeAs<PRJThermalP>(AttributeType::thermal);
    const PRJTransientP* const transient = heat ? heat->getTransient() : nullptr;
    const auto* const point = transient ? program.project().objects.find(transient->getMonitorPoint()) : nullptr;
    return point && point->getParent() == object->getParent();
  }));
}

// The transient attribute names its monitor point, which gets a new identity when the piece is
// brought into another project. The link has to be turned to the new point, by import and from the
// library, for one target and for two at once, and again after undo and redo.
TEST_F(ProjectFiles, AndPiecesFollowTheMonitorPointsThatCameWithThem) {
  const std::string file = "filename=\"" + (user.directory.path / "part.xml").string() + "\">",
                    exportIt = R"(<assembly_export export_type="V2021.1 PDML" )" + file +
                               R"(<geometry_name name="Assembly"/></assembly_export>)",
                    importIt = R"(<assembly_import import_type="V2021.1 PDML" )" + file,
                    loadIt = R"(<load_from_library><library_name><library name="User"><library name="Assembly"/>
                                </library></library_name>)";
  const std::string thermostat = R"(
    <create_geometry geometry_type="cuboid"><source_geometry name="Assembly"/></create_geometry>
    <create_geometry geometry_type="monitor_point"><source_geometry name="Assembly"/></create_geometry>
    <create_attribute attribute_type="transient"/>
    <modify_attribute property_name="activateTemperature" new_value="true"><attribute_name name="Transient"/>
    </modify_attribute>
    <modify_attribute property_name="associateMonitorPoint" new_value="Monitor Point"><attribute_name name="Transient"/>
    </modify_attribute>
    <create_attribute attribute_type="thermal"/>
    <modify_attribute property_name="transientAttribute" new_value="Transient"><attribute_name name="Thermal"/>
    </modify_attribute>
    <modify_geometry property_name="thermalAttachment" new_value="Thermal"><geometry_name name="Block"/>
    </modify_geometry>)";
  // The second manner of building the piece: it is copied, deleted and pasted, so the pasted one
  // hangs on attributes that came by the copy, and its links have been turned once before the
  // export.
  const std::string inSmartAssembly = R"(<create_geometry geometry_type="smart_assembly"/>
    <rename_geometry new_name="Assembly"><geometry_name name="Smart Assembly"/></rename_geometry>)" +
                                      thermostat + R"(
    <copy_geometry><geometry_name name="Assembly"/></copy_geometry>
    <delete_geometry><geometry_name name="Assembly"/></delete_geometry>
    <paste_geometry><geometry_name name="Root Assembly"/></paste_geometry>)";  // and so with attributes of its own
  const std::string root = R"(<geometry_name name="Root Assembly"/>)",
                    both = root + R"(<geometry_name name="Assembly"/>)";
  for (const std::string& steps : {R"(<create_geometry geometry_type="assembly"/>)" + thermostat, inSmartAssembly}) {
    // Both rounds save an "Assembly" to the library. Without this the second would find that of
    // the first.
    std::filesystem::remove_all(user.directory.path / "libraries");
    Program first;
    ASSERT_EQ(first.run(steps + exportIt + R"(<save_to_library><library_name><library name="User"/></library_name>
                                              <geometry_name name="Assembly"/></save_to_library>)"),
              "");
    // With two targets the piece comes in twice, and each copy needs a thermostat with its own
    // monitor point.
    for (const auto& [targets, count] : {std::pair(root, 1u), std::pair(both, 2u)}) {
      for (const std::string& bringIn :
           {importIt + targets + "</assembly_import>", loadIt + targets + "</load_from_library>"}) {
        SCOPED_TRACE(steps.substr(0, 50) + bringIn);
        Program second;
        ASSERT_EQ(second.run(R"(<create_geometry geometry_type="assembly"/>)" + bringIn), "");
        EXPECT_EQ(countThermostats(second), count);
        // Done twice, as a link can survive the first redo and still be lost by the second.
        for (int round = 0; round < 2; ++round) {
          EXPECT_TRUE(second.commands.undo());
          EXPECT_EQ(countThermostats(second), 0u);
          EXPECT_TRUE(second.commands.redo());
          EXPECT_EQ(countThermostats(second), count);
        }
        // The link must also survive being stored, and not just hold in memory.
        ASSERT_EQ(second.run(std::string(save).append(load)), "");
        EXPECT_EQ(countThermostats(second), count);
      }
    }
  }
}

TEST_F(ProjectFiles, AreSavedAgainOverThoseOfTheFormerRelease) {
  const std::string script = R"(<create_geometry geometry_type="cuboid"/><project_save_as project_name="Q"/>
                                <project_save_as project_name="P"/>)";
  Program first, second;
  ASSERT_EQ(first.run(script), "");
  // Lets go of P, so that the second program may write it.
  first.run(R"(<project_new project_name="" project_category=""/>)");
  const auto file = user.directory.path / "projects" / "P" / "project.xml";
  std::string stored = readTextFile(file);
  // Cuts out everything from the serial up to the title.
  stored.erase(stored.find(" serial="), stored.find(" title=") - stored.find(" serial="));  // as it has left them
  writeTextFile(file, stored);
  ASSERT_EQ(second.run(script), "");
  // Writing over such a project succeeds, and without any remark.
  EXPECT_EQ(second.reason, "");

  // What it has not stored is no change, until a program sets it.
  writeTextFile(file, stored);
  ASSERT_EQ(second.run(R"(<project_load project_name="P"/>)"), "");
  HostProjectManager& projects = second.host.getGuiProjectInterfaceManager();
  // The flag `modified` is set by hand in both rounds, so it cannot decide the answer: the project
  // has to be compared with its file. First just the missing values differ, which is no change;
  // then a name is set, and the project no longer is as stored.
  for (const bool isSet : {false, true}) {
    if (isSet) second.project().setName("Amplifier");
    second.project().state.modified = 1;
    EXPECT_NE(projects.isAsStored(), isSet);
  }
}

TEST_F(ProjectFiles, AndPiecesReturnWithTheirGroupsInOrder) {
  const std::string path = (user.directory.path / "part.xml").string();
  Program first, second;
  ASSERT_EQ(first.run(R"(<create_geometry geometry_type="assembly"/>
                         <create_geometry geometry_type="pcb"><source_geometry name="Assembly"/></create_geometry>
                         <create_geometry geometry_type="pcb"><source_geometry name="Assembly"/></create_geometry>
                         <assembly_export export_type="V2021.1 PDML" filename=")" +
                      path + R"("><geometry_name name="Assembly"/></assembly_export>)"),
            "");
  ASSERT_EQ(second.run(R"(<assembly_import import_type="V2021.1 PDML" filename=")" + path +
                       R"("><geometry_name name="Root Assembly"/></assembly_import>)"),
            "");
  const std::vector<PRJGroup*> groups = second.project().groups.list(GroupKind::blockCorrection);
  // Each of the two boards has brought its own group.
  EXPECT_EQ(groups.size(), 2u);
  EXPECT_TRUE(second.commands.undo() && second.commands.redo());
  // Compares addresses and order: after undo and redo the same groups have to stand in the same
  // places, or whatever refers to them would point elsewhere.
  EXPECT_EQ(second.project().groups.list(GroupKind::blockCorrection), groups);
}

TEST_F(ProjectFiles, AreExchangedWhole) {
  const std::string path = (user.directory.path / "all.xml").string();
  Program first, second;
  const std::string exported = "<project_export filename=\"" + path + "\" export_type=\"V2021.1 PDML\"/>";
  ASSERT_EQ(first.run(board), "");
  // Something that is no project lies at the path of the export.
  writeTextFile(path, "<script/>");
  ASSERT_EQ(first.run(exported), "");
  // run() answers that all is done, while `reason` still holds a remark about the file that was
  // lost. The second export replaces a project, and has nothing to remark.
  EXPECT_THAT(first.reason, testing::HasSubstr("has taken the place of another file"));
  ASSERT_EQ(first.run(exported), "");
  EXPECT_EQ(first.reason, "");
  ASSERT_EQ(second.run("<project_import filename=\"" + path + "\" import_type=\"V2021.1 PDML\"/>"), "");
  EXPECT_EQ(second.tree(), first.tree());
  // The import brings the content but no place among the projects, so the user has to choose a
  // name before saving.
  EXPECT_EQ(second.run("<project_save/>"), "the project has no name yet");
}

}  // namespace
