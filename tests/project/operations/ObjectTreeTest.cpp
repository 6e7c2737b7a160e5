/*
 * Drives the edits that ObjectTree makes to a project's object tree and compares four things after
 * them: the returned value, the status left in project.state, the marks, and what the observer was
 * told. Objects are named to the tree mostly by serial, so the registry behind findEntity has to
 * stay in step with the tree. Tests that look at marks clear them after the set-up, so that only
 * the request under test counts. A refused request returns 0 or null and must leave the tree as it
 * was. The last test mixes requests at random and then compares tree, registry and groups.
 */
#include <random>

#include "attributes/PRJThermalP.h"
#include "geometry/PRJMonitorPoint.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJOverAll.h"
#include "model/GeometrySearch.h"
#include "project/operations/ObjectTree.h"
#include "support/ModelMessages.h"
#include "support/RecordedModel.h"
#include "support/SlabStack.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A part that users can take apart.
class Sink : public SlabStack {
 public:
  using SlabStack::SlabStack;
  uint32_t getTypeCode() const override { return TypeCode::heatSink; }
  bool canDecompose() const override { return true; }
};

class ObjectTreeTest : public RecordedModel {
 protected:
  // Goes to project.groups directly and not through the tree, so that a test starts from a known
  // membership. The group is of the kind blockCorrection.
  PRJGroup* joinAisle(PRJTransfObj& object, const char* name) {
    EntityRecord identity;
    identity.setName(name);
    PRJGroup* const group = project.groups.add(GroupKind::blockCorrection, identity);
    project.groups.set(object, GroupKind::blockCorrection, group);
    return group;
  }
  // Returns 1 for a move made and 0 for a refusal. Positions count from 1, and one past the end is
  // accepted.
  int move(const PRJTransfObj& object, const PRJTransfObj& parent, uint32_t position) {
    return tree.reparentObject(object.getSerial(), parent.getSerial(), position, true);
  }

  ObjectTree tree{project};
};

TEST_F(ObjectTreeTest, DeletesAnObjectWithAllThatDependsOnIt) {
  PRJTransfObj& assembly = *create(TypeCode::assembly, "Case");
  PRJTransfObj& probe = *create(TypeCode::monitorPoint, "Probe", &assembly);
  PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block", &assembly);
  PRJTransfObj& other = *create(TypeCode::solidCuboid, "Other");
  joinAisle(block, "Of the case");
  joinAisle(other, "Of the other");
  // Gives the solver something that hangs on the probe, which has to go before the object itself
  // is reported as removed.
  project.solver.setTemperatureMonitorValue(probe, 80);
  // Copied now, because the references to the assembly and the probe must not be used once the
  // objects are deleted.
  const zynserial serial = assembly.getSerial(), probeSerial = probe.getSerial();
  clearMarks();
  // The 1 means success and is no count: the probe and the block go along with the assembly.
  EXPECT_EQ(tree.deleteObject(serial), 1);
  EXPECT_EQ(marks(), "mgs0");
  EXPECT_THAT(observer.take(), ElementsAre("monitor removed", "object removed Case"));
  EXPECT_FALSE(project.findEntity(probeSerial));
  // Two groups were made. The one of the block went with its last member, the one of Other stays.
  EXPECT_EQ(project.groups.list(GroupKind::blockCorrection).size(), 1u);
  EXPECT_THAT(content(root()), ElementsAre("Other"));

  clearMarks();
  const zynserial domain = project.getThermalDomain()->getSerial();
  // Four serials that deleteObject does not accept: one already deleted, the root, an empty one
  // and the thermal domain. All give the same status and leave no mark.
  for (const zynserial& kept : {serial, zynserial(root().getSerial()), zynserial(), domain}) {
    EXPECT_EQ(tree.deleteObject(kept), 0);
    EXPECT_EQ(project.state.status, ProjectStatus::missing);
  }
  EXPECT_EQ(marks(), "");
  // The root has a status of its own here, whereas deleteObject reports it as missing.
  EXPECT_FALSE(tree.removeObject(root().getSerial()));
  EXPECT_EQ(project.state.status, ProjectStatus::rootAssembly);
  // Taking an object out and destroying it in two steps succeeds too, but the observer hears
  // nothing of it, unlike with deleteObject.
  EXPECT_EQ(tree.deleteObjectTree(tree.removeObject(other.getSerial())), 1);
  EXPECT_THAT(observer.take(), IsEmpty());
  EXPECT_EQ(tree.deleteObjectTree(nullptr), 0);
}

TEST_F(ObjectTreeTest, MovesAnObjectToAPlaceUnderAnotherParent) {
  PRJTransfObj& one = *create(TypeCode::assembly, "One");
  PRJTransfObj& two = *create(TypeCode::assembly, "Two");
  PRJTransfObj& a = *create(TypeCode::solidCuboid, "A", &one);
  PRJTransfObj& b = *create(TypeCode::solidCuboid, "B", &one);
  clearMarks();
  // A move within one parent: A, B becomes B, A.
  EXPECT_EQ(move(b, one, 1), 1);
  EXPECT_THAT(content(*one.asComposite()), ElementsAre("B", "A"));
  // Two is empty, so position 9 lies past its end and B simply becomes its only child.
  EXPECT_EQ(move(b, two, 9), 1);
  EXPECT_THAT(content(*two.asComposite()), ElementsAre("B"));
  EXPECT_THAT(observer.take(), ElementsAre("object reparented B", "object reparented B"));
  // Two moves were made, yet each mark appears once.
  EXPECT_EQ(marks(), "mgs0");

  clearMarks();
  // One row for each reason to refuse: position 0, a cuboid as parent, an assembly put into
  // itself, the root as the object to move, and the system assembly as parent.
  const struct {
    const PRJTransfObj &object, &parent;
    uint32_t position, status;
  } refused[] = {{a, two, 0, ProjectStatus::positionZero},
                 {a, b, 1, ProjectStatus::cannotContain},
                 {one, one, 1, ProjectStatus::childRefused},
                 {root(), one, 1, ProjectStatus::missing},
                 {a, *project.geometricModel.getSystemAssembly(), 1, ProjectStatus::missing}};
  for (const auto& [object, parent, position, status] : refused) {
    EXPECT_EQ(move(object, parent, position), 0);
    EXPECT_EQ(project.state.status, status);
  }
  // B left for Two earlier, so A alone shows that none of the refused moves took anything out.
  EXPECT_THAT(content(*one.asComposite()), ElementsAre("A"));
  EXPECT_EQ(marks(), "");
}

TEST_F(ObjectTreeTest, BringsBackWhatTheNewParentRefuses) {
  ObjectFactory factory(project);
  ObjectRecord record = recordOf(TypeCode::networkAssembly, "One");
  PRJComposite& one = *factory.createAssembly({}, record)->asComposite();
  record = recordOf(TypeCode::networkAssembly, "Two");
  PRJTransfObj& two = *factory.createAssembly({}, record);
  // Three nodes, with the middle one to be moved, so that a return to the wrong place would show
  // as A, C, B or B, A, C.
  for (const char* const name : {"A", "B", "C"}) {
    record = recordOf(TypeCode::networkNode, name);
    factory.createAssembly(one.getSerial(), record);
  }
  clearMarks();
  EXPECT_EQ(move(*one.findChildByPosition(2), two, 1), 0);  // a node of one network does not go into another
  EXPECT_EQ(project.state.status, ProjectStatus::childRefused);
  EXPECT_THAT(content(one), ElementsAre("A", "B", "C"));
  EXPECT_EQ(marks(), "");
}

TEST_F(ObjectTreeTest, PutsAnObjectOfAnotherTypeInItsPlace) {
  create(TypeCode::solidCuboid, "First");
  PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block");
  create(TypeCode::solidCuboid, "Last");
  joinAisle(block, "Solids");
  // Serial and box are read before the conversion, since block is replaced by the new object and
  // must not be used afterwards.
  const ZYNSerial serial = block.getSerial();
  const ZYNDoubleBox box = block.getGlobalBox();
  observer.take();
  PRJTransfObj* const prism = tree.convertObject(block, TypeCode::solidPrism);
  ASSERT_TRUE(prism);
  // The new object takes over the serial, so whoever kept the serial finds the prism under it.
  EXPECT_EQ(project.findEntity(serial), prism);
  EXPECT_EQ(prism->getSiblingPosition(), 2u);
  EXPECT_EQ(prism->getGlobalBox().size(), box.size());
  EXPECT_STREQ(prism->getGroup(GroupKind::blockCorrection)->getName(), "Solids");
  // Observers see a conversion as a removal followed by an addition under the same name.
  EXPECT_THAT(observer.take(), ElementsAre("object removed Block", "object added Block"));
  EXPECT_FALSE(tree.convertObject(*prism, TypeCode::rack));  // which needs a record of its own
  EXPECT_EQ(project.findEntity(serial), prism);
  EXPECT_THAT(content(root()), ElementsAre("First", "Block", "Last"));
}

TEST_F(ObjectTreeTest, TakesAPartApartInItsPlace) {
  const ModelMessages messages;
  create(TypeCode::solidCuboid, "First");
  auto made = std::make_unique<Sink>();
  made->setName("Sink");
  ThermalAttributeRecord thermal;
  initThermalRecord(thermal, "10 W").totalPower = 10;
  auto* const heat = project.attributeLibrary.add(std::make_unique<PRJThermalP>(thermal));
  made->attachAttribute(*heat);
  Sink& sink = *root().addChild(std::move(made));
  create(TypeCode::solidCuboid, "Last");
  clearMarks();
  // Comes back with the identity of the assembly that replaces the part; its serial is the way to
  // find it below.
  ObjectRecord record;
  std::vector<PRJProperty*> attributes;
  EXPECT_EQ(tree.decomposeObject(sink.getSerial(), record, &attributes), 1);
  EXPECT_THAT(content(root()), ElementsAre("First", "Sink", "Last"));
  PRJTransfObj* const assembly = project.findEntity(record.identity.serial);
  ASSERT_TRUE(assembly);
  EXPECT_EQ(assembly->getTypeCode(), uint32_t{TypeCode::assembly});
  EXPECT_FALSE(attributes.empty());
  // The attributes handed back must still be in the library and in use, although the part that
  // carried the heat is gone.
  for (PRJProperty* const attribute : attributes) {
    EXPECT_EQ(project.attributeLibrary.find(attribute->getSerial()), attribute);
    EXPECT_GT(attribute->getUseCount(), 0u);
  }
  EXPECT_THAT(observer.take(), ElementsAre("object removed Sink", "object reparented Sink"));
  EXPECT_THAT(messages.all, ElementsAre(ModelMessage{1000, 2, 13, "Sink"}));
  EXPECT_EQ(marks(), "mgs0");
  // The result is a plain assembly, which cannot be taken apart a second time.
  EXPECT_EQ(tree.decomposeObject(record.identity.serial, record), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::unsupportedGeometry);

  // With a count of 0 the part still says that it can be decomposed, but the attempt fails. It
  // must then stay under the root.
  SlabStackRecord none;
  none.count = 0;
  Sink& broken = *root().addChild(std::make_unique<Sink>(none));
  EXPECT_EQ(tree.decomposeObject(broken.getSerial(), record), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::notDecomposed);
  EXPECT_EQ(broken.getParent(), &root());
}

TEST_F(ObjectTreeTest, PutsObjectsIntoTheGroupsOfTheirKind) {
  const PRJTransfObj& block = *create(TypeCode::solidCuboid, "Block");
  EntityRecord group;
  group.setName("Solids");
  EXPECT_EQ(tree.setObjectBlockCorrection(block.getSerial(), group), 1);
  EXPECT_STREQ(block.getGroup(GroupKind::blockCorrection)->getName(), "Solids");
  // An empty record takes the object out of its group, and that counts as success.
  EXPECT_EQ(tree.setObjectBlockCorrection(block.getSerial(), {}), 1);
  EXPECT_FALSE(block.getGroup(GroupKind::blockCorrection));
  // The group record is the same as before; it is the cuboid that does not fit this kind of group.
  EXPECT_EQ(tree.setObjectHotAisle(block.getSerial(), group), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::notOfGroupKind);
}

// Whatever a host asks for, in whatever order, tree, registry and groups agree.
TEST_F(ObjectTreeTest, StaysWholeAfterThousandsOfRequests) {
  // A fixed seed repeats the same requests in each run, so a failure can be reproduced.
  std::mt19937 random(7);
  // Gives 0 to n - 1; n must not be 0.
  const auto below = [&random](std::size_t n) { return static_cast<uint32_t>(random() % n); };
  constexpr uint32_t types[] = {TypeCode::assembly,     TypeCode::solidCuboid,  TypeCode::solidPrism,
                                TypeCode::monitorPoint, TypeCode::sourceCuboid, TypeCode::networkNode,
                                TypeCode::supply};
  ObjectFactory factory(project);
  std::size_t taken = 0;
  for (int i = 0; i < 4000; ++i) {
    // Collected anew in each round, because the request before may have deleted or replaced
    // objects.
    const std::vector<PRJTransfObj*> all = withContent(root());
    PRJTransfObj &object = *all[below(all.size())], &other = *all[below(all.size())];
    const uint32_t type = types[below(std::size(types))];
    // The first 1000 rounds only create, so that the tree grows. After that, of six equally likely
    // numbers two create, one moves, one converts and two delete.
    switch (below(i < 1000 ? 2 : 6)) {
      case 0:
      case 1: {
        ObjectRecord record = recordOf(type, "Object");
        // Only nine names, Group 0 to Group 8, so that many objects ask for the same group.
        record.groups[static_cast<std::size_t>(GroupKind::blockCorrection)].setName("Group " +
                                                                                    std::to_string(below(9)));
        if (type == TypeCode::assembly) {
          taken += factory.createAssembly(object.getSerial(), record) != nullptr;
        } else {
          taken += factory.createObject(object.getSerial(), record) != nullptr;
        }
        break;
      }
      case 2:
        // Positions run from 0 to 4, so some moves are refused for position 0 alone.
        taken += move(object, other, below(5));
        break;
      case 3:
        taken += tree.convertObject(object, type) != nullptr;
        break;
      default:
        // Deletes only above 50 objects, since one deletion can take a whole branch and later
        // rounds need something to work on.
        if (all.size() > 50) taken += tree.deleteObject(object.getSerial());
    }
  }
  // Refusals are welcome, but if nearly all requests were refused the comparisons below would
  // prove little.
  EXPECT_GT(taken, 500u);
  std::map<PRJGroup*, uint32_t> members;
  for (PRJTransfObj* const object : withContent(root())) {
    EXPECT_EQ(project.findEntity(object->getSerial()), object);
    if (PRJGroup* const group = object->getGroup(GroupKind::blockCorrection)) ++members[group];
  }
  for (PRJGroup* const group : project.groups.list(GroupKind::blockCorrection)) {
    // A group that no object names gets 0 from the map, so its use count would have to be 0 as
    // well.
    EXPECT_EQ(group->getUseCount(), members[group]);
  }
}

}  // namespace
