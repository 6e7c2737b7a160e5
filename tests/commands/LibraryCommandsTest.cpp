// The commands for libraries: which entries they find, what they hand to the application, and what can be taken back.
#include <gtest/gtest.h>

#include "commands/CommandManager.h"
#include "commands/LibraryTreeCommands.h"
#include "commands/LoadFromLibraryCommand.h"
#include "commands/SaveToLibraryCommand.h"
#include "support/CommittedMessages.h"
#include "support/FakeApplication.h"
#include "support/LongCommand.h"
#include "support/ScriptRun.h"

namespace {

using zyninterface::GuiLibraryEntryInterface;
using zyninterface::GuiLibraryInterface;
using zynscript::Outcome;
using Kind = GuiLibraryEntryInterface::Kind;

// Exercises the commands on libraries against fakes that record what they are asked to do, some as
// text and some as counts. Entries share names on purpose, so a script has to tell them apart by
// name and count. Commands come either from a script or from a window's selection, and what a
// window's command logs is run again as a script. Flags such as refusing, hasIt and gone make a
// fake decline, after which the tests look at the outcome, the messages and what undo takes back.
// This counter numbers the entries as they are built.
unsigned lastEntry = 0;

// One implementation for libraries and for plain entries, which differ in their base alone. Parent
// and children are bare pointers that own nothing, so the Libraries object that holds the entries
// must outlive their use.
template <class Base>
struct Entry : Base {
  Entry(std::string name, zynguinodes::GuiNode* parent, Kind kind = Kind::none)
      : name(std::move(name)), parent(parent), kind(kind) {}
  zynguinodes::GuiNodeId getId() const override { return {3, number}; }
  std::string getNodeName() const override { return name; }
  zynguinodes::GuiNode* getParent() const override { return parent; }
  std::vector<zynguinodes::GuiNode*> getChildren() const override { return children; }
  Kind getKind() const override { return kind; }

  // Taken from the shared counter, so entries with equal names still have different ids.
  const unsigned number = ++lastEntry;
  std::string name;
  zynguinodes::GuiNode* parent;
  Kind kind;
  std::vector<zynguinodes::GuiNode*> children;
};
using Library = Entry<GuiLibraryInterface>;
using Leaf = Entry<GuiLibraryEntryInterface>;

// Two top libraries of one name. The second holds three entries of one name: a geometry, an attribute and one more.
struct Libraries final : zyninterface::GuiLibraryInterfaceManager {
  // Only the second library has children. A path that ends in an entry therefore starts with the
  // count 1, while the count 0 means the empty first library.
  Libraries() { second.children = {&leaves[0], &leaves[1], &leaves[2]}; }
  const zyncoreinterface::Nodes& getRootLibrary() override { return roots; }
  const zyncoreinterface::Nodes& getSelectedLibraries() override { return selected; }
  zyncoreinterface::GuiInterface* getGuiNodeInterface(zynguinodes::GuiNodeId id) override {
    // The base class resolves the id, then the entry marked as gone is reported as null. Its
    // object lives on, so a test can let an entry vanish without destroying it.
    auto* const node = GuiLibraryInterfaceManager::getGuiNodeInterface(id);
    return node == gone ? nullptr : node;
  }
  // Writes one call as text, for example "copy 0;" for the first leaf or "cut first;" for a
  // library. The returned flag becomes the answer of the method that called it.
  bool note(const std::string& call, const GuiLibraryEntryInterface& entry) {
    // The index is the distance from the start of the array, found by address because the names
    // are equal. For a library the search runs to the end and yields 3, but first and second are
    // tested before that number is used.
    const auto leaf = static_cast<std::size_t>(
        std::ranges::find_if(leaves, [&](const Leaf& one) { return &one == &entry; }) - std::begin(leaves));
    calls += call + ' ' + (&entry == &first ? "first" : &entry == &second ? "second" : std::to_string(leaf)) + ';';
    return accepts;
  }
  bool copyLibraryEntry(GuiLibraryEntryInterface& entry) override { return note("copy", entry); }
  bool cutLibraryEntry(GuiLibraryEntryInterface& entry) override { return note("cut", entry); }
  bool deleteLibraryEntry(GuiLibraryEntryInterface& entry) override { return note("delete", entry); }
  bool pasteLibraryEntry(GuiLibraryEntryInterface& entry) override { return note("paste", entry); }
  void refreshLibraryEntry(GuiLibraryEntryInterface& entry) override { note("refresh", entry); }
  bool dropLibraryEntry(GuiLibraryEntryInterface& parent, GuiLibraryEntryInterface& entry) override {
    // The parent is noted first and the entry second, so moving leaf 2 into the first library
    // reads "into first;drop 2;". If the parent is not accepted, the entry is not noted.
    return note("into", parent) && note("drop", entry);
  }
  bool createLibrary(GuiLibraryEntryInterface* parent, const std::string& name, const std::string& directory) override {
    // The parent is dereferenced, so this fake needs one even though the interface passes a
    // pointer.
    return note("create " + name + " at " + directory + " in", *parent);
  }
  bool import(GuiLibraryInterface& library, const std::string& file, const std::string& type) override {
    return note("import " + file + ' ' + type + " to", library);
  }
  bool exportLibrary(GuiLibraryInterface& library, const std::string& file) override {
    return note("export " + file + " of", library);
  }

  Library first{"Top", nullptr}, second{"Top", nullptr};
  // All three are named X, so the count in a path equals the index here. The kinds decide what
  // loading does: 0 is geometry, 1 is an attribute, and 2 has no kind and cannot be loaded.
  Leaf leaves[3] = {{"X", &second, Kind::geometry}, {"X", &second, Kind::attribute}, {"X", &second}};
  zyncoreinterface::Nodes roots{&first, &second}, selected;
  const zyncoreinterface::GuiInterface* gone = nullptr;
  std::string calls;
  bool accepts = true;
};

// An id that a failed transfer lists although nothing was made for it. Asking to delete it fails,
// which would show up as a failed undo if a command had kept the id.
constexpr zynguinodes::GuiNodeId neverMade{2, 99};

struct Attributes final : FakeAttributeManager {
  // The first call makes "Steel" and reports it as new; later calls return the same attribute as
  // not new. Undo depends on this difference, since only a command that made the attribute may
  // delete it.
  zyninterface::GuiAttributeInterface* transfer(GuiLibraryEntryInterface&, bool& isNew) override {
    isNew = attributes.empty();
    return hasIt ? (isNew ? &add(2, "Steel") : attributes.front().get()) : nullptr;
  }
  bool deleteAttributes(const zyncoreinterface::Ids& ids, zyncoreinterface::DataSets*) override {
    if (std::ranges::find(ids, neverMade) != ids.end()) return false;
    return deleted += ids.size(), true;
  }
  bool createAttributes(const zyncoreinterface::DataSets&) override { return ++created, true; }
  bool saveToLibrary(zyninterface::GuiAttributeInterface& attribute, GuiLibraryInterface&) override {
    // The name is noted before the refusal of "B", so saved lists the attempts, not the successes.
    saved += attribute.getNodeName();
    return attribute.getNodeName() != "B";
  }
  bool hasIt = true;
  std::size_t deleted = 0;
  int created = 0;
  std::string saved;
};

struct Geometry final : zyninterface::GuiGeometryNodeInterfaceManager {
  using GuiGeometryNodeInterfaceManager::createNodes;
  using GuiGeometryNodeInterfaceManager::setData;
  zyncoreinterface::Nodes getRootNodes() override { return {&root}; }
  zyninterface::GuiGeometryNodeInterface* getDefaultTarget() override { return &root; }
  zyninterface::GuiGeometryNodeInterface* transfer(zyncoreinterface::GuiInterface& target, GuiLibraryEntryInterface&,
                                                   int row, zyncoreinterface::Ids& attributes) override {
    // Target and row are joined, so "A2 " means row 2 below A and "Root-1 " means row -1 below
    // Root.
    transfers += target.getNodeName() + std::to_string(row) + ' ';
    if (target.getNodeName() != refusing) return &root;
    attributes.push_back(neverMade);  // listed before it finds out
    return nullptr;
  }
  bool attachAttribute(zyncoreinterface::GuiInterface& node, zyninterface::GuiAttributeInterface*,
                       zyncoreinterface::KeptData& replaced) override {
    // The replaced data is recorded even for a node that then refuses. A command has to drop such
    // an entry, or its undo would carry a node that was not changed.
    replaced.push_back({node.getId(), std::make_unique<PlateDataSet>()});
    return node.getNodeName() != refusing;
  }
  bool setData(const zyncoreinterface::KeptData& kept, zyncoreinterface::KeptData& replaced) override {
    for (const auto& entry : kept) {
      // One refusing node makes the whole call fail without counting a swap, so an undo that
      // included such a node would be noticed.
      if (getGuiNodeInterface(entry.id)->getNodeName() == refusing) return false;
      replaced.push_back({entry.id, std::make_unique<PlateDataSet>()});
    }
    return ++swaps, true;
  }
  bool deleteNodes(const zyncoreinterface::Ids& ids, zyncoreinterface::DataSets*) override {
    return deleted += ids.size(), true;
  }
  bool createNodes(const zyncoreinterface::DataSets&) override { return true; }

  PlateNode root{nullptr, "Root", 1};
  std::string transfers, refusing;
  std::size_t deleted = 0;
  int swaps = 0;
};

class LibraryCommands : public testing::Test {
 protected:
  struct Application final : zyninterface::GuiInterfaceManager {
    Libraries& getGuiLibraryInterfaceManager() override { return libraries; }
    Attributes& getGuiAttributeInterfaceManager() override { return attributes; }
    Geometry& getGuiGeometryNodeInterfaceManager() override { return geometry; }
    Libraries libraries;
    Attributes attributes;
    Geometry geometry;
  } application;
  // A reference into application, which must therefore be declared before it; the same holds for
  // commands.
  Libraries& libraries = application.libraries;
  zyncmd::CommandManager commands{application};
  std::string log;

  LibraryCommands() {
    // Appends, so several commands add up in one string. Tests that look at a single command clear
    // it first.
    commands.setLog([this](const zynscript::XMLNode& element) { log += zynscript::writeXML(element); });
    application.geometry.root.add("A"), application.geometry.root.add("B");
  }
  Outcome run(const std::string& element) { return ScriptRun(commands, element).last; }
  // Builds the nested element that names an entry. path(1, 0) is the library Top with count 1 and
  // in it X with count 0, that is leaves[0]; without a leaf the library itself is meant. The last
  // argument changes the outer tag for commands that take a second path.
  static std::string path(int top, int leaf = -1, const std::string& name = "library_name") {
    const std::string inner = leaf < 0 ? "" : "<library name=\"X\" count=\"" + std::to_string(leaf) + "\"/>";
    return '<' + name + "><library name=\"Top\" count=\"" + std::to_string(top) + "\">" + inner + "</library></" +
           name + '>';
  }
};

TEST_F(LibraryCommands, FindTheEntryThatTheirLogMeant) {
  for (auto* const entry : {static_cast<GuiLibraryEntryInterface*>(&libraries.second),
                            static_cast<GuiLibraryEntryInterface*>(&libraries.leaves[2])}) {
    log.clear(), libraries.calls.clear();
    libraries.selected = {entry};
    // Made as a window would make it, without arguments, so the entry comes from the selection.
    commands.registerCommand(std::make_unique<zyncmd::DeleteLibraryCommand>());
    const std::string expected = libraries.calls;
    libraries.selected.clear();
    // The selection is empty now, so the entry can come only from the name and count in the log. A
    // copy is passed because the log callback appends to the original string.
    EXPECT_EQ(run(std::string(log)), Outcome::done) << log;
    // The calls were not cleared in between, so the same text has to stand there twice.
    EXPECT_EQ(libraries.calls, expected + expected);
  }
  log.clear();
  commands.registerCommand(std::make_unique<zyncmd::DeleteLibraryCommand>());  // nothing is selected
  // A command that has nothing to work on leaves no element that could be replayed.
  EXPECT_EQ(log, "");
  const CommittedMessages messages;
  // The entries count from 0 to 2, so 3 finds nothing. A path that is there but leads nowhere
  // fails with a message, while an element without a path is incomplete.
  EXPECT_EQ(run("<delete_library>" + path(1, 3) + "</delete_library>"), Outcome::failed);
  EXPECT_EQ(run("<delete_library><library_name/></delete_library>"), Outcome::failed);
  ASSERT_EQ(messages.all.size(), 2u);
  EXPECT_EQ(messages.all[0].errorCode, messenger::getErrorNumber(15000, 1));
  EXPECT_EQ(run("<delete_library/>"), Outcome::incompleteElement);
}

TEST_F(LibraryCommands, HandOnWhatTheyName) {
  // An empty call marks a row that has to fail before the application is asked. Both such rows use
  // a leaf where a library is needed, once to paste into and once as the new parent.
  const struct {
    std::string element, call;
  } rows[] = {
      {"<copy_library>" + path(1, 0) + "</copy_library>", "copy 0;"},
      {"<cut_library>" + path(0) + "</cut_library>", "cut first;"},
      {"<refresh_library>" + path(1, 1) + "</refresh_library>", "refresh 1;"},
      {"<paste_library>" + path(1) + "</paste_library>", "paste second;"},
      {"<paste_library>" + path(1, 1) + "</paste_library>", ""},
      {"<move_library_node>" + path(1, 2) + path(0, -1, "new_parent") + "</move_library_node>", "into first;drop 2;"},
      {"<move_library_node>" + path(1, 2) + path(1, 0, "new_parent") + "</move_library_node>", ""},
      {"<create_library library_name=\"N\" directory=\"D\">" + path(0, -1, "library_parent") + "</create_library>",
       "create N at D in first;"},
      {"<import_library filename=\"/f\" import_type=\"T\">" + path(0) + "</import_library>", "import /f T to first;"},
      {"<export_library filename=\"/f\">" + path(1) + "</export_library>", "export /f of second;"}};
  for (const auto& [element, call] : rows) {
    libraries.calls.clear();
    EXPECT_EQ(run(element), call.empty() ? Outcome::failed : Outcome::done) << element;
    EXPECT_EQ(libraries.calls, call);
  }
  EXPECT_EQ(run("<create_category/>"), Outcome::incompleteElement);
  EXPECT_EQ(run("<catalog/>"), Outcome::done);

  libraries.selected = {&libraries.first};
  log.clear(), libraries.calls.clear();
  // The library given to the command wins over the selected one, which is the first.
  commands.registerCommand(std::make_unique<zyncmd::ImportLibraryCommand>("/f", &libraries.second));
  // No type was given, so the text has two spaces in a row, and the log must leave the attribute
  // out as well.
  EXPECT_EQ(libraries.calls, "import /f  to second;");
  EXPECT_EQ(log.find("import_type"), std::string::npos);
}

TEST_F(LibraryCommands, LoadGeometryBelowEachTargetAndTakeItBack) {
  const std::string targets = R"(<geometry_name name="A"/><geometry_name name="B"/>)";
  EXPECT_EQ(run("<load_from_library>" + path(1, 0) + "</load_from_library>"), Outcome::done);
  EXPECT_EQ(run("<load_from_library row=\"2\">" + targets + path(1, 0) + "</load_from_library>"), Outcome::done);
  // Without a target the default one is used, with row -1 for the missing row. With two targets
  // the geometry is transferred once below each, both with row 2.
  EXPECT_EQ(application.geometry.transfers, "Root-1 A2 B2 ");
  EXPECT_TRUE(commands.undo());
  // Undo takes back the last command alone: two nodes, one for each of its targets.
  EXPECT_EQ(application.geometry.deleted, 2u);
  application.geometry.refusing = "A";
  // A refuses and B takes the geometry, which is enough for the command to be done. The undo that
  // follows succeeds only if the id listed by the refused transfer was dropped.
  EXPECT_EQ(run("<load_from_library>" + targets + path(1, 0) + "</load_from_library>"), Outcome::done);  // below B
  EXPECT_TRUE(commands.undo());
  // Neither the entry without a kind nor a library itself is something to load.
  EXPECT_EQ(run("<load_from_library>" + path(1, 2) + "</load_from_library>"), Outcome::failed);
  EXPECT_EQ(run("<load_from_library>" + path(1) + "</load_from_library>"), Outcome::failed);
}

TEST_F(LibraryCommands, LoadAttributesAndSayWhoDidNotTakeThem) {
  const std::string load = "<load_from_library>" + path(1, 1), end = "</load_from_library>";
  // Without a target the attribute is just brought into the project, and here it is new.
  EXPECT_EQ(run(load + end), Outcome::done);
  EXPECT_EQ(run(load + end), Outcome::failed);  // it is there
  EXPECT_EQ(run(load + R"(<geometry_name name="A"/>)" + end), Outcome::done);
  EXPECT_TRUE(commands.undo());
  EXPECT_EQ(application.geometry.swaps, 1);
  // Undo restores A's data but leaves the attribute, because it was there before this command.
  EXPECT_EQ(application.attributes.deleted, 0u);
  application.geometry.refusing = "B";
  // Unlike with geometry, one refusal among the targets makes the outcome failed. A did get the
  // attribute, though, so there is still something to undo.
  EXPECT_EQ(run(load + R"(<geometry_name name="A"/><geometry_name name="B"/>)" + end), Outcome::failed);
  EXPECT_TRUE(commands.undo());  // of A
  EXPECT_EQ(application.geometry.swaps, 2);
  application.attributes.hasIt = false;
  EXPECT_EQ(run(load + R"(<geometry_name name="A"/>)" + end), Outcome::failed);
  // The two later attachments are already undone and the failed loads left nothing behind, so this
  // reaches the very first load. That one made the attribute, hence the single deletion.
  EXPECT_TRUE(commands.undo());
  EXPECT_EQ(application.attributes.deleted, 1u);
}

TEST_F(LibraryCommands, SaveEachAttributeAndSayWhenOneFailed) {
  for (const char* const name : {"A", "B", "C"}) application.attributes.add(2, name);
  const auto save = [&](const std::string& names) {
    return run("<save_to_library>" + path(0) + names + "</save_to_library>");
  };
  EXPECT_EQ(save(R"(<attribute_name name="A"/><attribute_name name="B"/><attribute_name name="C"/>)"), Outcome::failed);
  // B fails, yet C is still tried after it, and the outcome tells of the failure.
  EXPECT_EQ(application.attributes.saved, "ABC");
  EXPECT_EQ(save(R"(<attribute_name name="A"/>)"), Outcome::done);
  // No attribute has this name, which is a failure; naming none at all makes the element
  // incomplete.
  EXPECT_EQ(save(R"(<attribute_name name="D"/>)"), Outcome::failed);
  EXPECT_EQ(save(""), Outcome::incompleteElement);
  const CommittedMessages messages;
  // The path leads to an entry inside a library, and attributes can be saved to a library only.
  EXPECT_EQ(run("<save_to_library>" + path(1, 0) + R"(<attribute_name name="A"/></save_to_library>)"), Outcome::failed);
  ASSERT_EQ(messages.all.size(), 1u);
  EXPECT_EQ(messages.all[0].errorCode, messenger::getErrorNumber(15000, 107));
}

// What a window gives to a command may be deleted before its turn.
TEST_F(LibraryCommands, TouchNothingThatHasGoneWhileTheyWaited) {
  PlateNode& target = application.geometry.root.add("C");
  // Collects the notes of several commands in one list and insists that none of them ends as done.
  struct Notes final : zynscript::CommandObserver {
    void commandEnded(const zynscript::XMLNode*, Outcome outcome, const std::vector<std::string>& notes) override {
      EXPECT_NE(outcome, Outcome::done);
      all.insert(all.end(), notes.begin(), notes.end());
    }
    std::vector<std::string> all;
  } notes;
  using enum zyncmd::SaveToLibraryCommand::LibraryTypeToSave;
  libraries.selected = {&libraries.leaves[0]};
  // Holds the queue, so the commands registered next wait and things can disappear before they
  // run.
  LongCommand::begin(commands);
  commands.registerCommand(std::make_unique<zyncmd::LoadFromLibraryCommand>(), &notes);
  // The first command was made while leaf 0 was selected and has to stay with it. If it asked for
  // the selection when its turn came, it would find leaf 1, which is still there, and the note
  // would be missing.
  libraries.selected = {&libraries.leaves[1]};
  commands.registerCommand(std::make_unique<zyncmd::LoadFromLibraryCommand>(nullptr, &libraries.leaves[0], 0), &notes);
  commands.registerCommand(std::make_unique<zyncmd::MoveLibraryNodeCommand>(&libraries.leaves[0], &libraries.second),
                           &notes);
  libraries.gone = &libraries.leaves[0];
  LongCommand::end(commands);
  // One note for each of the three commands, whether the entry came from the selection, as an
  // argument or as the node to move.
  EXPECT_EQ(notes.all, std::vector<std::string>(3, "\"X\" is not there any more"));

  notes.all.clear();
  LongCommand::begin(commands);
  commands.registerCommand(std::make_unique<zyncmd::LoadFromLibraryCommand>(&target, &libraries.leaves[1], 0), &notes);
  commands.registerCommand(
      std::make_unique<zyncmd::SaveToLibraryCommand>(saveGeometry, zyncoreinterface::Nodes{&target}, &libraries.first),
      &notes);
  // The node leaves the tree while one command waits to load below it and another to save it.
  application.geometry.root.remove(target);
  LongCommand::end(commands);
  EXPECT_EQ(notes.all, std::vector<std::string>(2, "\"C\" is not there any more"));
  // Neither round reached the application: there was no transfer and no call on a library.
  EXPECT_EQ(application.geometry.transfers + libraries.calls, "");
}

}  // namespace
