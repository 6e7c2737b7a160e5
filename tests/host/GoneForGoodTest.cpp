// Programs around the library delete by numbered requests what scripts have made, edited, moved or deleted. Undo and
// redo pass over that and do the rest.
#include <gtest/gtest.h>

#include <functional>

#include "PlainCommands.h"
#include "commands/CommandManager.h"
#include "host/HeadlessHost.h"
#include "host/stored/ProjectText.h"
#include "project/operations/AttributeAssignment.h"
#include "project/operations/NumberedRequests.h"
#include "project/operations/ObjectRecords.h"
#include "records/ComponentRecord.h"
#include "records/CylinderRecord.h"
#include "support/ScriptRun.h"

namespace {

// Runs scripted steps as commands that can be undone, then makes, changes or deletes objects and
// attributes by numbered requests that leave no step behind, and checks that undo and redo still
// pass over the whole history. Session holds one headless project with both ways into it, so what
// one way does the other finds. A test runs its steps, sends a request, takes text(), and walks
// the history with undoAll() and redoAll(). Equal counts show that no step got stuck, and equal
// texts that each walk ends in the same state.
struct Session {
  // For steps that have to work: the test fails unless the last outcome is done. A command that
  // may be refused goes through ScriptRun directly, as in HoldsUpNoStep.
  void run(const std::string& elements) {
    const ScriptRun result(commands, elements);
    EXPECT_EQ(result.last, zynscript::Outcome::done) << elements << '\n' << result.reason;
  }
  // Two states of the project are compared as one string, so a difference that writeProject leaves
  // out goes unnoticed here.
  std::string text() { return zynscript::writeXML(writeProject({}, project)); }
  // Goes back until undo() answers false and returns how many steps that took. A step that refused
  // to be undone would end the loop early, which is why callers compare the count with that of
  // redoAll().
  int undoAll() {
    int steps = 0;
    while (commands.undo()) ++steps;
    return steps;
  }
  // The counterpart of undoAll(). It finds steps only as long as no new command has run since the
  // undo.
  int redoAll() {
    int steps = 0;
    while (commands.redo()) ++steps;
    return steps;
  }

  // Gives the first of the objects with this name, or null if there is none. Callers that use the
  // result at once rely on their steps having made such an object.
  PRJTransfObj* find(const std::string& name) {
    const auto nodes = host.getGuiGeometryNodeInterfaceManager().findByName(name);
    return nodes.empty() ? nullptr : &objectOf(*nodes.front());
  }
  PRJProperty* findAttribute(const char* name) { return AttributeAssignment(project).findAttributeByName(name); }
  // Request 303 takes only the serial. The answer is 1 when the object was deleted.
  int deleteObject(const ZYNSerial& serial) {
    auto request = makeRequest(zynserial(serial));
    return requests.objectRecordOperation(303, NumberedRequests::bytesOf(request));
  }
  // Request 304 finds the object by the serial inside the record, so a record is best taken from
  // the object itself and then edited. Unlike makeObject(), this does not hand back what the
  // request holds afterwards.
  int changeObject(const ObjectRecord& record) {
    auto request = makeRequest(zynserial(record.identity.serial), record, uint32_t{0});
    return requests.objectRecordOperation(304, NumberedRequests::bytesOf(request));
  }
  // Request 301 writes its result into the bytes it was given, so the record is copied back from
  // the request. After the call record.identity.serial is the serial the new object really got,
  // which may differ from the one asked for.
  int makeObject(const ZYNSerial& parent, ObjectRecord& record) {
    auto request = makeRequest(zynserial(parent), record, uint32_t{0});
    const int answer = requests.objectRecordOperation(301, NumberedRequests::bytesOf(request));
    record = request.rest.first;
    return answer;
  }
  // Serves both 401, which makes an attribute, and 403, which deletes one. The record is copied
  // back as in makeObject(), so the caller can read the serial that was given.
  int sendAttribute(uint32_t code, TypedAttributeRecord& record) {
    auto request = makeRequest(zynserial(record.get<EntityRecord>().serial), record, uint32_t{0});
    const int answer = requests.attributeRecordOperation(code, NumberedRequests::bytesOf(request));
    record = request.rest.first;
    return answer;
  }

  // The order of these four matters: project refers into host, and commands and requests are built
  // from the two above them. Members are destroyed in reverse, so the host goes last.
  HeadlessHost host;
  Project& project = host.project;
  zyncmd::CommandManager commands{host};
  NumberedRequests requests{project};
};
struct GoneForGood : testing::Test, Session {};

// A heated block with a hole, in an assembly. It had another heat before.
const std::string block = R"(
    <create_geometry geometry_type="cuboid"><source_geometry name="Assembly"/></create_geometry>
    <create_attribute attribute_type="thermal"/>
    <modify_geometry_attachment><geometry_name name="Block"/><attribute_name name="Thermal"/>
    </modify_geometry_attachment>
    <create_attribute attribute_type="thermal"/>
    <modify_attribute property_name="totalPower" new_value="5"><attribute_name name="Thermal:1"/></modify_attribute>
    <modify_geometry_attachment><geometry_name name="Block"/><attribute_name name="Thermal:1"/>
    </modify_geometry_attachment>
    <create_geometry geometry_type="hole"><source_geometry name="Block"/></create_geometry>
    <resize_by_delta_geometry><geometry_name name="Block"/><size_delta x="0.5" y="0" z="0"/>
    <translation x="0" y="0" z="1"/></resize_by_delta_geometry>)";
// The empty assembly is a second place for commands that need one, found as Assembly:1. The copy
// gives commands that paste something to work with.
const std::string besides = R"(
    <create_geometry geometry_type="assembly"/>
    <copy_geometry><geometry_name name="Block"/></copy_geometry>)";
// Two histories that end with the same names, so that the same commands fit both. The second
// builds the block in a smart assembly, pastes a copy, deletes the original and gives the copy its
// name. Its Block and heat therefore came into being by a paste and not by steps of their own.
const std::string earlierSteps[] = {R"(<create_geometry geometry_type="assembly"/>)" + block + besides,
                                    // The assembly keeps the heat for itself.
                                    R"(<create_geometry geometry_type="smart_assembly"/>
       <rename_geometry new_name="Assembly"><geometry_name name="Smart Assembly"/></rename_geometry>)" +
                                        block + R"(
       <copy_geometry><geometry_name name="Assembly"/></copy_geometry>
       <paste_geometry><geometry_name name="Root Assembly"/></paste_geometry>
       <delete_geometry><geometry_name name="Assembly"/></delete_geometry>
       <rename_geometry new_name="Assembly"><geometry_name name="Assembly:1"/></rename_geometry>)" +
                                        besides};

// Tries each plain command after both histories, and each time deletes one of four things by
// request before going back. The session is shared by all combinations, so each has to leave the
// project as empty as it was found.
TEST_F(GoneForGood, HoldsUpNoStep) {
  const std::string before = text();
  const auto tryWithout = [&](const std::string& steps, const std::string& command, const std::string& gone) {
    run(steps);
    SCOPED_TRACE(command + " without " + gone);
    // The outcome is not checked, since a command may be refused for these objects. The history
    // has to hold in that case too.
    ScriptRun(commands, command);
    // Objects are looked up before attributes. If the command has itself deleted or renamed the
    // thing, neither is found, nothing more is deleted, and the walk through the history is still
    // checked.
    if (PRJTransfObj* const object = find(gone)) {
      EXPECT_EQ(deleteObject(object->getSerial()), 1);
    } else if (PRJProperty* const attribute = findAttribute(gone.c_str())) {
      TypedAttributeRecord record;
      attribute->fillRecord(record);
      // An attribute in use has to be refused with 0, an unused one deleted with 1. Thermal lost
      // its use when Block got Thermal:1, but the command just run may have attached it again.
      const bool isUsed = attribute->getUseCount() > 0;
      EXPECT_EQ(sendAttribute(403, record), !isUsed);
    }
    // Taken after the deletion, because redo has to end in the state without the deleted thing and
    // not in the one the command left.
    const std::string after = text();
    const int count = undoAll();
    EXPECT_EQ(text(), before);
    EXPECT_EQ(redoAll(), count);
    EXPECT_EQ(text(), after);
    EXPECT_EQ(undoAll(), count);
    EXPECT_EQ(text(), before);
    // Empties the history, or the steps of this combination would be counted again in the next.
    commands.dropCommands();
  };
  for (const std::string& steps : earlierSteps) {
    for (const char* const command : plainCommands) {
      // Fills the placeholders of a command: # becomes the unused heat, ^ the second assembly, and
      // other letters the block.
      const std::string element = fillIn(command, [](char letter) {
        return letter == '#' ? "Thermal" : letter == '^' ? "Assembly:1" : "Block";
      });
      for (const std::string gone : {"Block", "Assembly", "Hole", "Thermal"}) {
        // An array compared with a pointer stands for its first element, so this is true only for
        // the second history. There a promoted Block is outside Assembly when that is deleted, and
        // undo does not lead back to the empty project.
        const bool staysOutside = &steps != earlierSteps && element.starts_with("<promote") && gone == "Assembly";
        if (staysOutside) continue;  // as the next test shows
        tryWithout(steps, element, gone);
        // What a failed combination leaves in the shared session would make the following ones
        // fail as well, so the first failure ends the test.
        if (HasFailure()) return;
      }
    }
  }
}

// A block that came with an assembly, and has left it since.
TEST_F(GoneForGood, LeavesWhatHasNoWayBackWhereItStands) {
  // Promotion takes Block out of the pasted assembly. Deleting that assembly then leaves undo no
  // place to put Block back into.
  run(earlierSteps[1] + "<promote_geometry><geometry_name name='Block'/></promote_geometry>");
  EXPECT_EQ(deleteObject(find("Assembly")->getSerial()), 1);
  const std::string after = text();
  const int count = undoAll();
  // Taken after the first walk back and not from an empty project: Block is still there, with the
  // power of 5 it had. From here on the walks have to repeat themselves exactly.
  const std::string before = text();
  double power = 0;
  EXPECT_TRUE(find("Block")->getTotalPower(power));
  EXPECT_EQ(power, 5);
  EXPECT_EQ(redoAll(), count);
  EXPECT_EQ(text(), after);
  EXPECT_EQ(undoAll(), count);
  EXPECT_EQ(text(), before);
}

// The four helpers from here on build one command each, so a case can be put together with + and
// its steps counted by reading.
std::string inside(const std::string& type, const std::string& parent) {
  return "<create_geometry geometry_type='" + type + "'><source_geometry name='" + parent + "'/></create_geometry>";
}
// Attaches the attribute to the object.
std::string hang(const std::string& attribute, const std::string& object) {
  return "<modify_geometry_attachment><geometry_name name='" + object + "'/><attribute_name name='" + attribute +
         "'/></modify_geometry_attachment>";
}
// For commands that need no more than the name of one object, such as copy, paste, delete and
// promote.
std::string named(const std::string& command, const std::string& object) {
  return '<' + command + "><geometry_name name='" + object + "'/></" + command + '>';
}
// Puts the object in the first row under its new parent.
std::string moveTo(const std::string& parent, const std::string& object) {
  return "<move_geometry_node row='0'><geometry_name name='" + object + "'/><new_parent name='" + parent +
         "'/></move_geometry_node>";
}
// What other programs have changed since is what undo and redo find, and leave as it is.
TEST(StepsBesideOthers, GoBackAndForth) {
  // Names in the cases follow from these: the first cuboid is found as Block, a second hole as
  // Hole:1, a pasted smart assembly as Smart Assembly:1.
  const std::string block = "<create_geometry geometry_type='cuboid'/>",
                    assembly = "<create_geometry geometry_type='assembly'/>",
                    smart = "<create_geometry geometry_type='smart_assembly'/>",
                    thermal = "<create_attribute attribute_type='thermal'/>",
                    material = "<create_attribute attribute_type='material'/>",
                    die = "<create_geometry geometry_type='die'/>";
  const std::string heat =
      "<modify_attribute property_name='totalPower' new_value='5'>"
      "<attribute_name name='Thermal'/></modify_attribute>";
  // Eight commands but seven steps, as copying leaves nothing to undo. With one deletion more, a
  // case below therefore counts 8.
  const std::string copied =  // its block uses what only the copied assembly keeps
      smart + inside("assembly", "Smart Assembly") + inside("cuboid", "Assembly") + thermal + hang("Thermal", "Block") +
      named("copy_geometry", "Smart Assembly") + named("paste_geometry", "Root Assembly") +
      named("delete_geometry", "Smart Assembly");
  const std::string holeLost = block + inside("hole", "Block") + named("delete_geometry", "Hole"),
                    blockLost = assembly + inside("cuboid", "Assembly") + named("delete_geometry", "Block");
  // The helpers from here to raise are the requests of other programs. Those that take a name
  // return a function which keeps only the pointer, so the name has to be a literal or live as
  // long.
  const auto remove = [](const char* name) {
    return [name](Session& session) { EXPECT_EQ(session.deleteObject(session.find(name)->getSerial()), 1); };
  };
  const auto rename = [](Session& session) {
    ObjectRecord record = session.find("Block")->getObjectRecord(false);
    record.identity.setName("Renamed");
    EXPECT_EQ(session.changeObject(record), 1);
  };
  // The sizes differ from each other, so a mix-up of axes would show in the comparison with (3, 4,
  // 5).
  const auto enlarge = [](Session& session) {
    ObjectRecord record = session.find("Block")->getObjectRecord(false);
    record.size = {3, 4, 5};
    EXPECT_EQ(session.changeObject(record), 1);
  };
  // A quarter turn about axis 3 takes axis 1 of the block to global axis 2. The check after the
  // request makes sure that the turn took place, so that finding it again after undo means
  // something.
  const auto turn = [](Session& session) {
    ObjectRecord record = session.find("Block")->getObjectRecord(false);
    record.transform = record.transform * Transform3D::makeRotation(3, 90);
    EXPECT_EQ(session.changeObject(record), 1);
    EXPECT_EQ(session.find("Block")->toGlobalAxis(1).axis, 2);
  };
  // Undo brings Block back just long enough to take its record and delete it by request. Redo of
  // the deletion must still succeed with nothing to delete, and only then is a block made from the
  // old record. The deletion in moreSteps is thus the third step, after making and deleting.
  const auto makeAgain = [](Session& session) {
    EXPECT_TRUE(session.commands.undo());
    ObjectRecord record = session.find("Block")->getObjectRecord(false);
    session.deleteObject(record.identity.serial);
    EXPECT_TRUE(session.commands.redo());  // of a deletion, which finds nothing
    EXPECT_EQ(session.makeObject(session.project.geometricModel.getRootAssembly()->getSerial(), record), 1);
  };
  // The power lies in the part record and not in the object record, so this goes through request
  // 305. The component is taken out of the part record, changed and put back, since get() here
  // yields a copy.
  const auto heatComponent = [](Session& session) {
    PartRecord record;
    ObjectRecords(session.project).getSmartPartRecord(record, *session.find("Component"));
    auto component = record.get<ComponentRecord>();
    component.power = 7;
    record.set(component);
    auto request = makeRequest(zynserial(component.identity.serial), record);
    EXPECT_EQ(session.requests.objectRecordOperation(305, NumberedRequests::bytesOf(request)), 1);
  };
  // Gives the serial of a deleted object to an attribute. Steps that remember the serial then meet
  // something that is no object at all. The deletion has to come first, as the serial is taken
  // until then.
  const auto passOnToMaterial = [](const char* name) {
    return [name](Session& session) {
      TypedAttributeRecord record;
      session.findAttribute("Material")->fillRecord(record);
      auto identity = record.get<EntityRecord>();
      identity.serial = session.find(name)->getSerial();
      identity.setName("Copper");
      record.set(identity);
      EXPECT_EQ(session.deleteObject(identity.serial), 1);
      EXPECT_EQ(session.sendAttribute(401, record), 1);
      EXPECT_EQ(record.get<EntityRecord>().serial, identity.serial);
    };
  };
  // Like passOnToMaterial, but the serial goes to an object of another type, which a lookup by
  // serial does find.
  const auto passOnToCylinder = [](const char* name) {
    return [name](Session& session) {
      ObjectRecord record = session.find(name)->getObjectRecord(false);
      // Kept apart, because makeObject() overwrites the record with the answer and the last check
      // would otherwise compare the serial with itself.
      const zynserial serial = record.identity.serial;
      record.typeCode = TypeCode::cylinder;
      record.identity.setName("Cylinder");
      EXPECT_EQ(session.deleteObject(serial), 1);
      // The part data have to match the type code in the record, and have to be there before the
      // object is made.
      session.project.rememberedPart = {TypeCode::cylinder, CylinderRecord()};
      EXPECT_EQ(session.makeObject(session.project.geometricModel.getRootAssembly()->getSerial(), record), 1);
      EXPECT_EQ(record.identity.serial, serial);
    };
  };
  // With the die gone its typical material and surface are unused and can be removed. Each removal
  // has to take at least one, or the case would not test that the next die makes them again.
  const auto removeDie = [](Session& session) {
    session.deleteObject(session.find("Die")->getSerial());
    for (const uint32_t type : {AttributeType::material, AttributeType::surface}) {
      EXPECT_GT(session.project.attributeLibrary.removeUnused(type), 0u);
    }
  };
  // Moves Assembly from the pasted smart assembly to the root, so the deleted Block that undo puts
  // back into it is no longer inside the smart assembly.
  const auto raise = [](Session& session) {
    auto request = makeRequest(zynserial(session.find("Assembly")->getSerial()),
                               zynserial(session.project.geometricModel.getRootAssembly()->getSerial()), uint32_t{1});
    EXPECT_EQ(session.requests.objectRecordOperation(302, NumberedRequests::bytesOf(request)), 1);
  };
  // Each case runs steps, sends its request, and may run moreSteps on top. The count covers steps
  // and moreSteps but not the request. For the flush these are block, heat, attachment, material,
  // flush and the new power, 6 in all. Once Block is gone nothing uses Thermal, yet the flush done
  // again must leave it for the step that sets its power.
  const struct {
    const char* name;
    int count;  // of the steps that can be undone
    std::string steps;
    std::function<void(Session&)> request;
    std::string moreSteps = {};
    // Left out where the repeated walks are check enough. An empty function counts as passed.
    std::function<bool(Session&)> stays = nullptr;  // what the request has changed, once the last step is undone
  } cases[] = {
      {"a block is plain when its hole comes back", 5,
       block + inside("hole", "Block") + inside("hole", "Block") + smart + moveTo("Smart Assembly", "Hole"),
       remove("Hole:1")},
      {"a block without its hole is renamed", 3, holeLost, rename, "",
       [](Session& session) { return session.find("Renamed") && session.find("Hole"); }},
      {"a block without its hole is turned", 3, holeLost, turn, "",
       [](Session& session) { return session.find("Hole") && session.find("Block")->toGlobalAxis(1).axis == 2; }},
      {"a moved block is larger by now", 3, assembly + block + moveTo("Assembly", "Block"), enlarge, "",
       [](Session& session) {
         // Undo has to take back the move alone: Block is out of Assembly again but keeps the size
         // from the request.
         return !session.find("Block")->hasAncestor(session.find("Assembly")->getSerial()) &&
                session.find("Block")->getGlobalExtentSize() == Vector3D(3, 4, 5);
       }},
      {"a hole is as deep as its block has become", 5,
       block + inside("hole", "Block") + smart + moveTo("Smart Assembly", "Hole") + moveTo("Block", "Hole"), enlarge,
       "", [](Session& session) { return nearlyEqual(session.find("Hole")->getGlobalExtentSize().z, 0.1); }},
      {"a component on another board gets a power", 5,
       "<create_geometry geometry_type='pcb'/><rename_geometry new_name='Other'><geometry_name name='PCB'/>"
       "</rename_geometry><create_geometry geometry_type='pcb'/>" +
           inside("component", "Other") + moveTo("PCB", "Component"),
       heatComponent, "",
       [](Session& session) {
         // The power of 7 came after the move. Undoing the move has to return the component to
         // Other and leave the power as it is.
         double power = 0;
         return session.find("Component")->getTotalPower(power) && power == 7 &&
                session.find("Component")->getParent() == session.find("Other");
       }},
      {"a block is made again under its serial", 3, block + named("delete_geometry", "Block"), makeAgain,
       named("delete_geometry", "Block")},
      {"an attribute gets the serial of a block", 3, material + block + assembly, passOnToMaterial("Block")},
      {"an attribute gets the serial of the assembly around a deleted block", 4, material + blockLost,
       passOnToMaterial("Assembly")},
      {"a cylinder gets the serial of the assembly around a deleted block", 3, blockLost, passOnToCylinder("Assembly")},
      {"an attribute gets the serial of a block with a hole", 3, material + block + inside("hole", "Block"),
       passOnToMaterial("Block")},
      {"a cylinder gets the serial of a block with a hole", 2, block + inside("hole", "Block"),
       passOnToCylinder("Block")},
      {"a cylinder gets the serial of a block that has lost its hole", 3, holeLost, passOnToCylinder("Block")},
      {"a cylinder gets the serial of a block whose hole was moved", 4,
       block + inside("hole", "Block") + smart + moveTo("Smart Assembly", "Hole"), passOnToCylinder("Block")},
      {"typical materials are made again", 3,
       die + "<modify_attribute property_name='emissivity' new_value='0.3'>"
             "<attribute_name name='Polished Plate Aluminium'/></modify_attribute>",
       removeDie, die},
      {"a flush would take more by now", 6,
       block + thermal + hang("Thermal", "Block") + material + "<flush_attribute/>" + heat, remove("Block")},
      {"what is left of a rotation cannot be turned", 4,
       block +
           "<create_geometry geometry_type='controller'/><rotate_geometry axis='x_axis' direction='clockwise'>"
           "<geometry_name name='Block'/><geometry_name name='Controller'/></rotate_geometry>" +
           assembly,
       remove("Block")},
      {"an object comes back outside its smart assembly", 8, copied + named("delete_geometry", "Block"), raise},
      {"an attribute comes back whose smart assembly is gone", 11,
       copied + hang("Non-conducting", "Block") + named("promote_geometry", "Block") +
           named("promote_geometry", "Block"),
       remove("Smart Assembly:1"), heat}};
  for (const auto& [name, count, steps, request, moreSteps, stays] : cases) {
    SCOPED_TRACE(name);
    Session session;
    session.run(steps);
    request(session);
    if (!moreSteps.empty()) session.run(moreSteps);
    const std::string after = session.text();
    // One step is undone by itself, as stays looks at the state right after it. The remaining
    // count - 1 steps follow.
    EXPECT_TRUE(session.commands.undo());
    EXPECT_TRUE(!stays || stays(session));
    EXPECT_EQ(session.undoAll(), count - 1);
    // This need not be an empty project, since what the request made or changed may remain. It
    // only has to be the same after each round.
    const std::string before = session.text();
    // The second round shows that the first has not changed the steps themselves.
    for (int round = 0; round < 2; ++round) {
      EXPECT_EQ(session.redoAll(), count);
      EXPECT_EQ(session.text(), after);
      EXPECT_EQ(session.undoAll(), count);
      EXPECT_EQ(session.text(), before);
    }
  }
}

// A deletion by request frees the serial at once, as no step holds on to it. The same record can
// then be made again under that serial, and commands find the new attribute by name.
TEST_F(GoneForGood, LeavesItsSerialToTheNext) {
  run("<create_attribute attribute_type='material'/>");
  TypedAttributeRecord record;
  findAttribute("Material")->fillRecord(record);
  const zynserial serial = record.get<EntityRecord>().serial;
  // Selected so that the deletion has something to clear: a selection must not keep an attribute
  // that is gone.
  host.getGuiAttributeInterfaceManager().select(host.getGuiAttributeInterfaceManager().findByName("Material"));
  EXPECT_EQ(sendAttribute(403, record), 1);
  EXPECT_TRUE(host.getGuiAttributeInterfaceManager().getSelection().empty());
  EXPECT_EQ(sendAttribute(401, record), 1);
  EXPECT_EQ(zynserial(record.get<EntityRecord>().serial), serial);
  run("<rename_attribute new_name='Copper'><attribute_name name='Material'/></rename_attribute>");
  EXPECT_TRUE(findAttribute("Copper"));
}

// An undone step keeps its serials taken, as redo may need them, and this includes the material
// that came with the die. They become free when a new command makes redo impossible.
TEST_F(GoneForGood, TakesAlongWhatCameWithIt) {
  run(R"(<create_geometry geometry_type="die"/>)");
  const ZYNSerial silicon = find("Die")->getAttribute(AttributeType::material)->entity().getSerial();
  EXPECT_TRUE(commands.undo());
  EXPECT_TRUE(project.objects.isTaken(silicon));
  run(R"(<create_geometry geometry_type="cuboid"/>)");  // so it can't be done again
  EXPECT_FALSE(project.objects.isTaken(silicon));
}

// The opposite of LeavesItsSerialToTheNext: a block deleted by a command can come back, so its
// serial is refused to others.
TEST_F(GoneForGood, IsNotWhatUndoCanBringBack) {
  run(R"(<create_geometry geometry_type="assembly"/>
         <create_geometry geometry_type="cuboid"><source_geometry name="Assembly"/></create_geometry>
         <create_geometry geometry_type="cuboid"><source_geometry name="Assembly"/></create_geometry>)");
  const std::string before = text();
  ObjectRecord record = find("Block")->getObjectRecord(false);
  const zynserial serial = record.identity.serial;
  run("<delete_geometry><geometry_name name='Assembly'/></delete_geometry>");
  // Afterwards the record holds the new serial, which the deletion below relies on. With the old
  // one it would take the block that undo has brought back.
  EXPECT_EQ(makeObject(project.geometricModel.getRootAssembly()->getSerial(), record), 1);
  EXPECT_NE(record.identity.serial, serial);  // which waits for undo
  EXPECT_TRUE(commands.undo());
  EXPECT_EQ(deleteObject(record.identity.serial), 1);
  EXPECT_EQ(text(), before);
}

}  // namespace
