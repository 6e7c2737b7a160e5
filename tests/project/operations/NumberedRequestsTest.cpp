/*
 * Sends numbered requests as raw bytes, the way a host would, and checks the answer, the status
 * and the marks on the project. A family of codes has its own entry point, and the helpers of the
 * fixture wrap four of them. A request is a chain of values, with the first in first, the second
 * in rest.first and the third in rest.rest.first. Requests that make something write the new
 * serial back into the same bytes, so a test reads it from its own record and uses it in the next
 * request.
 */
#include <algorithm>
#include <cmath>
#include <functional>
#include <set>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJTransientP.h"
#include "geometry/PRJOverAll.h"
#include "model/PRJNotes.h"
#include "project/operations/AttributeAssignment.h"
#include "project/operations/AttributeItems.h"
#include "project/operations/NumberedRequests.h"
#include "project/operations/PartTypes.h"
#include "records/ControlAttributeRecord.h"
#include "records/ProjectRecord.h"
#include "smartparts/GOFan.h"
#include "smartparts/GORack.h"
#include "smartparts/electronics/SmartAssembly.h"
#include "support/RecordedModel.h"

namespace {

using testing::ElementsAre;

class NumberedRequestsTest : public RecordedModel {
 protected:
  // bytesOf gives a view of the record and not a copy, so what the request writes back appears in
  // the caller's variable. A temporary also works, as it lives until the call is over, but its
  // answer is lost.
  template <class Record>
  int onObjects(uint32_t code, Record&& record) {
    return requests.objectRecordOperation(code, NumberedRequests::bytesOf(record));
  }
  template <class Record>
  int onAttributes(uint32_t code, Record&& record) {
    return requests.attributeRecordOperation(code, NumberedRequests::bytesOf(record));
  }
  template <class Record>
  int onSettings(uint32_t code, Record&& record) {
    return requests.settingsRecordOperation(code, NumberedRequests::bytesOf(record));
  }
  template <class Record>
  int onLists(uint32_t code, Record&& record) {
    return requests.listRecordOperation(code, NumberedRequests::bytesOf(record));
  }
  // A serial and the text behind it, without an end mark.
  int notes(uint32_t code, const zynserial& owner, std::string_view text) {
    // The buffer is exactly as long as serial and text together, so the receiver has to take the
    // length of the text from the record.
    std::vector<std::byte> record(sizeof owner + text.size());
    std::memcpy(record.data(), &owner, sizeof owner);
    std::memcpy(record.data() + sizeof owner, text.data(), text.size());
    return requests.listRecordOperation(code, record);
  }

  NumberedRequests requests{project};
};

TEST_F(NumberedRequestsTest, BuildAModelFromNothing) {
  // Built without roots, unlike the project of the fixture, so that the requests have to supply
  // them.
  Project fresh;
  NumberedRequests host(fresh);
  const auto create = [&host](const zynserial& parent, const ObjectRecord& object) {
    auto record = makeRequest(parent, object, uint32_t{0});
    EXPECT_EQ(host.objectRecordOperation(301, NumberedRequests::bytesOf(record)), 1);
    return record.rest.first.identity.serial;
  };
  // In an empty project the order decides: the first assembly without a parent becomes the system
  // assembly, the second the root. From the third on, such objects go below the root, as "Board"
  // does.
  const zynserial system = create({}, recordOf(TypeCode::assembly, "System"));
  const zynserial root = create({}, recordOf(TypeCode::assembly, "Root Assembly"));
  EXPECT_EQ(fresh.geometricModel.getSystemAssembly()->getSerial(), ZYNSerial(system));
  EXPECT_EQ(fresh.geometricModel.getRootAssembly()->getSerial(), ZYNSerial(root));
  const zynserial board = create({}, recordOf(TypeCode::assembly, "Board"));
  const zynserial chip = create(board, recordOf(TypeCode::solidCuboid, "Chip"));
  create(board, recordOf(TypeCode::solidCuboid, "Coil"));

  MaterialAttributeRecord material;
  TypedAttributeRecord typed;
  typed.type = AttributeType::material;
  typed.set(initMaterialRecord(material, "Copper"));
  auto added = makeRequest(zynserial(), typed, uint32_t{0});
  EXPECT_EQ(host.attributeRecordOperation(401, NumberedRequests::bytesOf(added)), 1);
  // The new attribute is named by the identity that came back in the request, since its serial was
  // not known before.
  AssignmentRecord assigned{chip, added.rest.first.get<EntityRecord>(), AttributeType::material};
  EXPECT_EQ(host.attributeRecordOperation(404, NumberedRequests::bytesOf(assigned)), 1);

  GravityRecord gravity{.gravityOption = 2};
  EXPECT_EQ(host.settingsRecordOperation(612, NumberedRequests::bytesOf(gravity)), 1);
  // Sent as 2 and then 1, but kept in ascending order.
  for (float time : {2.f, 1.f}) EXPECT_EQ(host.listRecordOperation(715, NumberedRequests::bytesOf(time)), 1);
  EXPECT_THAT(fresh.transientSaveTimes.getSaveTimes(), ElementsAre(1, 2));
  PRJTransfObj* const found = fresh.findEntity(chip);
  ASSERT_TRUE(found);
  // The path leaves out the root assembly.
  EXPECT_EQ(found->getPathName(), "Board->Chip");
  EXPECT_STREQ(found->getAttribute(AttributeType::material)->entity().getName(), "Copper");
  EXPECT_EQ(fresh.gravity.getRecord(gravity).gravityOption, 2);
  // The sum is 3 when the three flags stand at 1.
  EXPECT_EQ(fresh.state.modified + fresh.state.gridOutOfDate + fresh.state.solutionOutOfDate, 3u);
}

TEST_F(NumberedRequestsTest, GiveWhatComesAgainASerialOfItsOwn) {
  Project fresh;
  std::set<ZYNSerial> serials;
  ObjectRecord record = recordOf(TypeCode::assembly, "Root");
  // A transform that is not a number is refused. The same request passes once the transform has
  // been reset.
  record.transform = Transform3D::makeUniformScale(NAN);
  auto root = makeRequest(zynserial(), record, uint32_t{0});
  EXPECT_EQ(NumberedRequests(fresh).objectRecordOperation(301, NumberedRequests::bytesOf(root)), 0);
  root.rest.first.transform = {};
  // The second turn sends the serial that the first one wrote back. It is taken by then, so the
  // new object gets another, which again replaces the one in the record.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(NumberedRequests(fresh).objectRecordOperation(301, NumberedRequests::bytesOf(root)), 1);
    serials.insert(ZYNSerial(root.rest.first.identity.serial));
  }
  // The first assembly became the system assembly and the second the root, so the root's serial is
  // among those collected.
  EXPECT_TRUE(serials.contains(fresh.geometricModel.getRootAssembly()->getSerial()));
  ObjectRecord subDomain = recordOf(TypeCode::initialSubDomain, "Warm");
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(onLists(705, subDomain), 1);
    serials.insert(ZYNSerial(subDomain.identity.serial));
  }
  // With this check switched off, a repeated block must still get a serial of its own and be found
  // by it.
  project.checkDuplicateSerials = false;
  auto block = makeRequest(zynserial(), recordOf(TypeCode::solidCuboid, "Block"), uint32_t{0});
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(onObjects(301, block), 1);
    serials.insert(ZYNSerial(block.rest.first.identity.serial));
    EXPECT_TRUE(project.objects.find(block.rest.first.identity.serial));
  }
  // Three kinds of object, made twice each, give 2 + 2 + 2 different serials.
  EXPECT_EQ(serials.size(), 6u);
  subDomain.transform = record.transform;
  EXPECT_EQ(onLists(705, subDomain), 0);
}

// A stored project finds everything by serial alone.
TEST_F(NumberedRequestsTest, GiveEachThingASerialThatNobodyElseHas) {
  using Make = std::function<EntityRecord(EntityRecord wanted)>;
  // Returns a function that makes an attribute of the given type under the wanted identity and
  // hands back the identity it really got. The other makers follow the same contract, so the loop
  // below can treat them alike.
  const auto attribute = [this](uint32_t type) -> Make {
    return [this, type](const EntityRecord& wanted) {
      TypedAttributeRecord record = findAttributeClass(type)->makeRecord("", nullptr);
      record.set(wanted);
      auto request = makeRequest(zynserial(), record, uint32_t{0});
      EXPECT_EQ(onAttributes(401, request), 1);
      return request.rest.first.get<EntityRecord>();
    };
  };
  // The circuit maker needs a smart assembly to put its circuits into.
  SmartAssembly& lamp = *root().addChild(std::make_unique<SmartAssembly>());
  std::vector<Make> makers{attribute(AttributeType::material), attribute(AttributeType::surface),
                           [&](EntityRecord group) {
                             EXPECT_EQ(onObjects(308, group), 1);
                             return group;
                           },
                           [&](const EntityRecord& kept) {
                             CircuitAttributeRecord record;
                             record.identity = kept;
                             EXPECT_EQ(AttributeItems(project).createCircuitFromRecord(record, lamp.getSerial()), 1);
                             return record.identity;
                           },
                           [&](const EntityRecord& object) {
                             auto request = makeRequest(zynserial(), recordOf(TypeCode::solidCuboid, ""), uint32_t{0});
                             request.rest.first.identity = object;
                             EXPECT_EQ(onObjects(301, request), 1);
                             return request.rest.first.identity;
                           }};
  std::set<ZYNSerial> serials;
  for (uint32_t turn = 1; turn <= makers.size(); ++turn) {  // each is the first once
    EntityRecord wanted{{{turn, 2, 3, 4}}};
    wanted.setName(std::to_string(turn));
    // The same wanted serial goes to the five makers in turn. The first gets it and the other four
    // have to get new ones, so five turns give 5 * 5 = 25 serials.
    for (const Make& make : makers) serials.insert(ZYNSerial(make(wanted).serial));
    EXPECT_TRUE(serials.contains(ZYNSerial(wanted.serial)));
    // After as many turns as there are makers the list is back in its first order, so makers[0]
    // below is the one for materials again.
    std::ranges::rotate(makers, makers.begin() + 1);
  }
  EXPECT_EQ(serials.size(), makers.size() * makers.size());

  // An assembly that undo may bring back has its attributes still.
  const PRJProperty& kept = **lamp.getAttributes().begin();
  EntityRecord wanted = kept.getIdentity();
  wanted.setName("Later");
  // Copied, because the attribute behind the reference is destroyed together with the assembly
  // further down.
  const zynserial serial = wanted.serial;
  // The assembly is out of the tree but lives on in this pointer, so the serial of its attribute
  // still counts as taken.
  std::unique_ptr<PRJTransfObj> outside = root().removeChild(lamp);
  EXPECT_NE(makers[0](wanted).serial, serial);
  // Destroying the assembly releases the serial, and the next request for it is granted.
  outside.reset();
  wanted.setName("Last");
  EXPECT_EQ(makers[0](wanted).serial, serial);
}

TEST_F(NumberedRequestsTest, MakePartsFromTheRecordThatWasRememberedLast) {
  PartRecord part = findPartType(TypeCode::rack)->makeRecord("", nullptr);
  auto values = part.get<RackRecord>();
  values.heat.power = 700;
  // get returned a copy, so the changed values have to be put back into the part.
  part.set(values);
  auto rack = makeRequest(zynserial(), recordOf(TypeCode::rack, "Rack"), uint32_t{0});
  // A rack needs part values, and no part has been remembered yet.
  EXPECT_EQ(onObjects(301, rack), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::missingPartRecord);
  EXPECT_EQ(onObjects(306, part), 1);
  // The remembered part is not used up: both racks get the power of 700 from a single request 306.
  for (const char* const name : {"One", "Two"}) {
    rack = makeRequest(zynserial(), recordOf(TypeCode::rack, name), uint32_t{0});
    EXPECT_EQ(onObjects(301, rack), 1);
    EXPECT_EQ(dynamic_cast<GORack&>(*project.findEntity(rack.rest.first.identity.serial)).getRecord().heat.power, 700);
  }
  // What is remembered belongs to one project and is not there in another.
  Project other(Project::Roots::standard);
  rack = makeRequest(zynserial(), recordOf(TypeCode::rack, "Three"), uint32_t{0});
  EXPECT_EQ(NumberedRequests(other).objectRecordOperation(301, NumberedRequests::bytesOf(rack)), 0);
}

TEST_F(NumberedRequestsTest, RefuseCodesThatThereAreNot) {
  const struct {
    int (NumberedRequests::*operation)(uint32_t, NumberedRequests::Bytes);
    std::vector<uint32_t> codes;
    uint32_t status;
    const char* marks;
  } families[] = {
      {&NumberedRequests::objectRecordOperation, {0, 300, 337, 601}, ProjectStatus::unknownObjectRequest, "ms"},
      {&NumberedRequests::settingsRecordOperation,
       {600, 610, 624, 625, 627},
       ProjectStatus::unknownSettingsRequest,
       "m"},
      {&NumberedRequests::listRecordOperation, {700, 704, 722, 724, 9999}, ProjectStatus::unknownGroupRequest, "m"}};
  // Large enough that the code, and not the length of the record, is the reason for refusing.
  std::vector<std::byte> record(4096);
  for (const auto& [operation, codes, status, expected] : families) {
    for (const uint32_t code : codes) {
      clearMarks();
      EXPECT_EQ((requests.*operation)(code, record), 0) << code;
      EXPECT_EQ(project.state.status, status);
      // Even a refused code marks the project, and in the object family the solution too. A record
      // that is too short leaves no marks, as the next test shows.
      EXPECT_EQ(marks(), expected);
    }
  }
  // Kept out of the table because this family answers with a status about the attribute and not
  // about the request.
  EXPECT_EQ(requests.attributeRecordOperation(406, record), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::unsupportedAttribute);
}

TEST_F(NumberedRequestsTest, ChangeNothingForARecordThatIsTooShort) {
  GravityRecord gravity{.gravityOption = 2};
  const NumberedRequests::Bytes bytes = NumberedRequests::bytesOf(gravity);
  // One byte short is enough to refuse. The status is that of an unknown code, but the project
  // stays unmarked.
  EXPECT_EQ(requests.settingsRecordOperation(612, bytes.first(bytes.size() - 1)), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::unknownSettingsRequest);
  EXPECT_EQ(marks(), "");
  EXPECT_NE(project.gravity.getRecord(gravity).gravityOption, 2);

  struct {
    ControlFrequencyPointsRecord head;
    CurvePoint point;
  } points;
  // The count has to be compared with the bytes that are there before it is used: one point
  // follows, while 2147483648 are announced.
  points.head.count = 0x80000000;  // more than there are
  EXPECT_EQ(onObjects(334, points), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::unknownObjectRequest);
  EXPECT_EQ(marks(), "");
}

TEST_F(NumberedRequestsTest, ReachItemsOfAttributes) {
  TransientAttributeRecord record;
  const auto& transient =
      *project.attributeLibrary.add(std::make_unique<PRJTransientP>(initTransientRecord(record, "Pulse")));
  const zynserial serial = transient.getSerial();
  EXPECT_EQ(onObjects(319, makeRequest(serial, CurvePoint{1, 2})), 1);
  EXPECT_EQ(onObjects(319, makeRequest(serial, CurvePoint{3, 4})), 1);
  // Removes by time: of the points at 1 and 3, the first goes and one is left.
  EXPECT_EQ(onObjects(320, makeRequest(serial, 1.f)), 1);
  EXPECT_EQ(transient.getNumPoints(PRJTransientP::timeProfile), 1u);
  TypedAttributeRecord typed;
  typed.type = AttributeType::transientSubFunction;
  SubFunctionAttributeRecord function;
  function.end = 5;
  typed.set(function);
  // For an item the leading serial names the attribute that it goes into, while a new material
  // leaves it empty.
  auto added = makeRequest(serial, typed, uint32_t{0});
  clearMarks();
  EXPECT_EQ(onAttributes(401, added), 1);
  EXPECT_EQ(marks(), "mg");                // as after any change of a transient
  EXPECT_EQ(onAttributes(403, added), 1);  // by the serial that it has got
  // The first deletion has used up the serial, so the same request finds nothing the second time.
  EXPECT_EQ(onAttributes(403, added), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::nothingToRemove);
}

TEST_F(NumberedRequestsTest, TakeListsBehindTheirCount) {
  GOFan& fan = *root().addChild(std::make_unique<GOFan>(ObjectRecord(), FanRecord()));
  EXPECT_EQ(onObjects(331, makeRequest(zynserial(fan.getSerial()))), 1);
  // Counted after request 331, so that the difference below comes from request 332 alone.
  const std::size_t before = fan.getFanAttribute()->getCurvePointCount();
  // Lays the points directly behind the count, as the request expects them.
  struct {
    RequestRecord<zynserial, uint32_t> head;
    CurvePoint points[2]{{0.004f, 30}, {0.005f, 20}};
  } curve;
  curve.head = makeRequest(zynserial(fan.getSerial()), uint32_t{2});
  EXPECT_EQ(onObjects(332, curve), 1);
  EXPECT_EQ(fan.getFanAttribute()->getCurvePointCount(), before + 2);
  // Three are announced but two follow, so the list is refused as a whole and nothing is marked.
  curve.head.rest.first = 3;
  clearMarks();
  EXPECT_EQ(onObjects(332, curve), 0);
  EXPECT_EQ(marks(), "");
}

TEST_F(NumberedRequestsTest, SwitchGridLinesOff) {
  // An axis, a count and then as many positions as the count says.
  auto record = makeRequest(uint32_t{1}, uint32_t{1}, 0.25f);
  EXPECT_EQ(requests.keypointRecordOperation(802, NumberedRequests::bytesOf(record)), 1);
  EXPECT_EQ(project.deactivatedKeypoints.getNumKeypoints(1), 1u);
  EXPECT_EQ(project.state.modified, 1u);
  record.rest.first = 2;  // positions, of which one is there
  EXPECT_EQ(requests.keypointRecordOperation(803, NumberedRequests::bytesOf(record)), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::unknownSettingsRequest);
}

TEST_F(NumberedRequestsTest, TakeTextsUpToTheEndOfTheRecord) {
  EXPECT_EQ(notes(718, project.getSerial(), "first"), 1);
  // The length is given because the literal has a null inside: 6 characters, the null and 8 more
  // make 15. The stored text ends at the null, and request 719 appends where 718 sets.
  EXPECT_EQ(notes(719, project.getSerial(), std::string_view(", then\0not this", 15)), 1);
  EXPECT_EQ(project.getNotes()->getText(), "first, then");
  ProjectRecord head;  // without a serial
  // Takes the serial away from the project. A request without an owner is still accepted then, but
  // it must not change the project's own notes.
  EXPECT_EQ(onSettings(602, head), 1);
  EXPECT_EQ(notes(719, {}, "of the root"), 1);
  EXPECT_EQ(project.getNotes()->getText(), "first, then");
  // A serial that belongs to nothing is refused.
  EXPECT_EQ(notes(718, {{7}}, "lost"), 0);
  // Long enough to show that the directory is not cut to a buffer of common size.
  std::string directory(5000, 'd');
  EXPECT_EQ(requests.settingsRecordOperation(618, std::as_writable_bytes(std::span(directory))), 1);
  EXPECT_EQ(project.projectDirectory, directory);
}

TEST_F(NumberedRequestsTest, MarkTheProjectUnlessTheCodeSaysOtherwise) {
  ProjectPreferences preferences;
  preferences.coordinateType = 1;
  EXPECT_EQ(onSettings(601, preferences), 1);
  EXPECT_EQ(onSettings(617, UnitSettings{3, 99}), 1);
  // Preferences and units are stored without marking the project as changed.
  EXPECT_EQ(marks(), "");
  EXPECT_TRUE(project.usesGlobalCoordinates());
  EXPECT_EQ(project.getUnitSettings(), UnitSettings{3});  // there is no such unit of mass
  EXPECT_EQ(requests.settingsRecordOperation(626, {}), 1);
  EXPECT_EQ(project.getStateValue(), 2u);
  EXPECT_EQ(marks(), "m");
  // Refused, yet the solution is marked. The "m" is left from the request before, since the marks
  // were not cleared in between.
  EXPECT_EQ(requests.objectRecordOperation(335, {}), 0);
  EXPECT_EQ(marks(), "ms");
  // A block affects grid and solution, while a monitor point leaves the solution alone.
  for (const auto& [type, expected] : {std::pair{TypeCode::solidCuboid, "mgs0"}, {TypeCode::monitorPoint, "mg"}}) {
    // Clears the marks first, so that they stem from one request only. The expected text is copied
    // under its own name because it comes from a structured binding, which cannot be captured like
    // a plain variable everywhere.
    const auto expectMarks = [&, expected = expected](uint32_t code, auto&& record) {
      clearMarks();
      EXPECT_EQ(onObjects(code, record), 1);
      EXPECT_EQ(marks(), expected) << code;
    };
    auto made = makeRequest(zynserial(), recordOf(type, "Thing"), uint32_t{0});
    expectMarks(301, made);
    // Refers into the request just sent, so it already holds the serial that was given to the
    // object.
    ObjectRecord& thing = made.rest.first;
    const zynserial serial = thing.identity.serial;
    expectMarks(302, makeRequest(serial, zynserial(), uint32_t{1}));
    thing.origin.x = 1;
    expectMarks(304, makeRequest(serial, thing, uint32_t{0}));
    expectMarks(303, makeRequest(serial));
  }
}

TEST_F(NumberedRequestsTest, PutADomainInPlaceOfTheOldOne) {
  ObjectRecord domain = recordOf(TypeCode::overallDomain, "Domain");
  EXPECT_EQ(onSettings(616, domain), 1);
  // The new domain is known by the serial in the record, so it really stands where the old one
  // was.
  EXPECT_TRUE(project.getThermalDomain()->hasSerial(domain.identity.serial));
  EXPECT_EQ(marks(), "mgs0");
}

TEST_F(NumberedRequestsTest, FindOrMakeBlockCorrections) {
  EntityRecord group;
  // Without a name there is nothing to find or make.
  EXPECT_EQ(onObjects(308, group), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::noBlockCorrection);
  group.setName("Solids");
  EXPECT_EQ(onObjects(308, group), 1);
  // The second call finds the group that the first one made and adds none, so the list still holds
  // one.
  EXPECT_EQ(onObjects(308, group), 1);
  EXPECT_EQ(project.groups.list(GroupKind::blockCorrection).size(), 1u);
}

}  // namespace
