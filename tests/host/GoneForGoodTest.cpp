// Programs around the library delete by numbered requests what scripts have made, edited, moved or deleted. Undo and
// redo pass over that and do the rest.
#include <gtest/gtest.h>

#include "HeadlessHost.h"
#include "PlainCommands.h"
#include "ProjectText.h"
#include "commands/CommandManager.h"
#include "project/operations/AttributeAssignment.h"
#include "project/operations/NumberedRequests.h"
#include "support/ScriptRun.h"

namespace {

struct GoneForGood : testing::Test {
  void run(const std::string& elements) {
    const ScriptRun result(commands, elements);
    EXPECT_EQ(result.last, zynscript::Outcome::done) << elements << '\n' << result.reason;
  }
  std::string text() { return zynscript::writeXML(writeProject({}, project)); }
  int undoAll() {
    int steps = 0;
    while (commands.undo()) ++steps;
    return steps;
  }
  int redoAll() {
    int steps = 0;
    while (commands.redo()) ++steps;
    return steps;
  }

  PRJTransfObj* find(const std::string& name) {
    const auto nodes = host.getGuiGeometryNodeInterfaceManager().findByName(name);
    return nodes.empty() ? nullptr : &objectOf(*nodes.front());
  }
  PRJProperty* findAttribute(const char* name) { return AttributeAssignment(project).findAttributeByName(name); }
  int deleteObject(const ZYNSerial& serial) {
    auto request = makeRequest(zynserial(serial));
    return requests.objectRecordOperation(303, NumberedRequests::bytesOf(request));
  }
  int makeObject(const ZYNSerial& parent, ObjectRecord& record) {
    auto request = makeRequest(zynserial(parent), record, uint32_t{0});
    const int answer = requests.objectRecordOperation(301, NumberedRequests::bytesOf(request));
    record = request.rest.first;
    return answer;
  }
  int sendAttribute(uint32_t code, TypedAttributeRecord& record) {
    auto request = makeRequest(zynserial(record.get<EntityRecord>().serial), record, uint32_t{0});
    const int answer = requests.attributeRecordOperation(code, NumberedRequests::bytesOf(request));
    record = request.rest.first;
    return answer;
  }

  HeadlessHost host;
  Project& project = host.project;
  zyncmd::CommandManager commands{host};
  NumberedRequests requests{project};
};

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
const std::string besides = R"(
    <create_geometry geometry_type="assembly"/>
    <copy_geometry><geometry_name name="Block"/></copy_geometry>)";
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

TEST_F(GoneForGood, HoldsUpNoStep) {
  const std::string before = text();
  const auto tryWithout = [&](const std::string& steps, const std::string& command, const std::string& gone) {
    run(steps);
    SCOPED_TRACE(command + " without " + gone);
    ScriptRun(commands, command);
    if (PRJTransfObj* const object = find(gone)) {
      EXPECT_EQ(deleteObject(object->getSerial()), 1);
    } else if (PRJProperty* const attribute = findAttribute(gone.c_str())) {
      TypedAttributeRecord record;
      attribute->fillRecord(record);
      const bool isUsed = attribute->getUseCount() > 0;
      EXPECT_EQ(sendAttribute(403, record), !isUsed);
    }
    const std::string after = text();
    const int count = undoAll();
    EXPECT_EQ(text(), before);
    EXPECT_EQ(redoAll(), count);
    const bool takesOthers = command.starts_with("<flush");  // all that nothing uses by then
    EXPECT_EQ(takesOthers ? after : text(), after);
    EXPECT_EQ(undoAll(), count);
    EXPECT_EQ(text(), before);
    commands.dropCommands();
  };
  for (const std::string& steps : earlierSteps) {
    for (const char* const command : plainCommands) {
      const std::string element = fillIn(command, [](char letter) {
        return letter == '#' ? "Thermal" : letter == '^' ? "Assembly:1" : "Block";
      });
      for (const std::string gone : {"Block", "Assembly", "Hole", "Thermal"}) {
        const bool staysOutside = &steps != earlierSteps && element.starts_with("<promote") && gone == "Assembly";
        if (staysOutside) continue;  // as the next test shows
        tryWithout(steps, element, gone);
        if (HasFailure()) return;
      }
    }
  }
}

// A block that came with an assembly, and has left it since.
TEST_F(GoneForGood, LeavesWhatHasNoWayBackWhereItStands) {
  run(earlierSteps[1] + "<promote_geometry><geometry_name name='Block'/></promote_geometry>");
  EXPECT_EQ(deleteObject(find("Assembly")->getSerial()), 1);
  const std::string after = text();
  const int count = undoAll();
  const std::string before = text();
  double power = 0;
  EXPECT_TRUE(find("Block")->getTotalPower(power));
  EXPECT_EQ(power, 5);
  EXPECT_EQ(redoAll(), count);
  EXPECT_EQ(text(), after);
  EXPECT_EQ(undoAll(), count);
  EXPECT_EQ(text(), before);
}

TEST_F(GoneForGood, LeavesItsSerialToTheNext) {
  run("<create_attribute attribute_type='material'/>");
  TypedAttributeRecord record;
  findAttribute("Material")->fillRecord(record);
  const zynserial serial = record.get<EntityRecord>().serial;
  host.getGuiAttributeInterfaceManager().select(host.getGuiAttributeInterfaceManager().findByName("Material"));
  EXPECT_EQ(sendAttribute(403, record), 1);
  EXPECT_TRUE(host.getGuiAttributeInterfaceManager().getSelection().empty());
  EXPECT_EQ(sendAttribute(401, record), 1);
  EXPECT_EQ(zynserial(record.get<EntityRecord>().serial), serial);
  run("<rename_attribute new_name='Copper'><attribute_name name='Material'/></rename_attribute>");
  EXPECT_TRUE(findAttribute("Copper"));
}

TEST_F(GoneForGood, IsNotWhatUndoCanBringBack) {
  run(R"(<create_geometry geometry_type="assembly"/>
         <create_geometry geometry_type="cuboid"><source_geometry name="Assembly"/></create_geometry>
         <create_geometry geometry_type="cuboid"><source_geometry name="Assembly"/></create_geometry>)");
  const std::string before = text();
  ObjectRecord record = find("Block")->getObjectRecord(false);
  const zynserial serial = record.identity.serial;
  run("<delete_geometry><geometry_name name='Assembly'/></delete_geometry>");
  EXPECT_EQ(makeObject(project.geometricModel.getRootAssembly()->getSerial(), record), 1);
  EXPECT_NE(record.identity.serial, serial);  // which waits for undo
  EXPECT_TRUE(commands.undo());
  EXPECT_EQ(deleteObject(record.identity.serial), 1);
  EXPECT_EQ(text(), before);
}

}  // namespace
