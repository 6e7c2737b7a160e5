// Whatever joins the tree can be stored and opened again, and has its one node, whoever put it there.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>

#include "EveryObject.h"
#include "commands/CommandManager.h"
#include "geometry/PRJOverAll.h"
#include "host/HeadlessHost.h"
#include "host/stored/ProjectText.h"
#include "project/operations/NumberedRequests.h"
#include "project/operations/ObjectFactory.h"
#include "project/operations/ObjectTree.h"
#include "project/operations/PartTypes.h"
#include "support/ScriptRun.h"

namespace {

// Fills a record with the defaults of the type and has the object made from it. The object belongs
// to the caller and is not in the tree yet.
std::unique_ptr<PRJTransfObj> makeObject(const GeometryType& type) {
  ObjectRecord record;
  return type.make(initGeometryRecord(record, type.typeCode, type.defaultName));
}

// The two checks look at the project from different sides: one stores it and opens it again, the
// other compares the nodes with the objects. The tests change the project by several ways and then
// call them.
struct TreeGate : testing::Test {
  HeadlessHost host;
  Project& project = host.project;
  HostGeometryManager& geometry = host.getGuiGeometryNodeInterfaceManager();
  PRJAssembly& root = *project.geometricModel.getRootAssembly();

  // The project opened again has to give exactly the same text when it is stored once more, so a
  // setting that is read but altered is noticed too. Text that cannot be read fails with the
  // reason and the text itself.
  void expectToOpenAgain() {
    const std::string text = zynscript::writeXML(writeProject({}, project));
    try {
      HeadlessHost again(zynscript::readXML(text));
      EXPECT_EQ(zynscript::writeXML(writeProject({}, again.project)), text);
    } catch (const zynscript::XMLError& error) {
      FAIL() << error.what() << '\n' << text;
    }
  }
  // A node comes before its children, which is the order that the comparison with withContent()
  // relies on. The assertion leaves only the current call.
  void appendNodes(zynguinodes::GuiNode* node, std::vector<PRJTransfObj*>& objects) {
    ASSERT_TRUE(node);
    objects.push_back(dynamic_cast<zyninterface::GuiGeometryNodeInterface&>(*node).getPrjTransfObj());
    for (auto* const child : node->getChildren()) appendNodes(child, objects);
  }
  void expectANodeForEachObject() {
    const auto roots = geometry.getRootNodes();
    std::vector<PRJTransfObj*> shown;
    appendNodes(roots.front(), shown);
    // Comparing the lists in order finds a missing node, a second node for an object and a wrong
    // row alike.
    ASSERT_EQ(shown, withContent(root));
    const PRJTransfObj* const domain = project.getThermalDomain();
    ASSERT_EQ(roots.back()->asGeometry()->getPrjTransfObj(), domain);
    ASSERT_EQ(roots.back()->getNodeName(), "System");
    for (PRJTransfObj* const object : shown) {
      // Several objects may share a name, so the search can return more than one node, of which
      // exactly one has to stand for this object.
      const auto named = geometry.findByName(object->getName());
      ASSERT_EQ(std::ranges::count(named, object, [](auto* node) { return node->asGeometry()->getPrjTransfObj(); }), 1)
          << object->getName();
    }
    // A node that is still selected after its object has left the tree would be found here.
    for (auto* const node : geometry.getSelection()) {
      ASSERT_TRUE(&objectOf(*node) == domain || std::ranges::count(shown, &objectOf(*node)));
    }
  }
};

TEST_F(TreeGate, TakesOfEveryTypeOnlyWhatOpensAgain) {
  std::vector<PRJComposite*> places;
  makeEveryObject(project, root, [&](PRJTransfObj& made) {
    if (made.asComposite()) places.push_back(made.asComposite());
  });
  places.push_back(&root);
  // A serial that is already in use in the project.
  const ZYNSerial taken = places.front()->getSerial();
  std::size_t count = 0;
  for (PRJComposite* const place : places) {
    for (const GeometryType& type : geometryTypes()) {
      SCOPED_TRACE(std::string(type.defaultName) + " in " + place->getName());
      std::unique_ptr<PRJTransfObj> object = makeObject(type);
      const ZYNSerial own = object->getSerial();
      object->setSerial(taken);
      // After a refusal `object` is used again, so addChild() has to leave it with the caller
      // unless it takes it. The next attempts depend on that.
      EXPECT_FALSE(place->addChild(std::move(object)));
      object->setSerial(own);
      // One coordinate that is not a number is enough for a refusal, even with a serial of its
      // own.
      object->setRelativeTransform(Transform3D::makeTranslation({0, NAN, 0}));
      EXPECT_FALSE(place->addChild(std::move(object)));
      object->setRelativeTransform({});
      const bool isTaken = place->addChild(std::move(object));
      // A place may refuse only a type that it says it cannot contain. Now that serial and
      // position are in order, nothing else excuses a refusal.
      EXPECT_TRUE(isTaken || !place->canContainType(type.typeCode));
      count += isTaken;
    }
  }
  // Keeps the test from passing when nearly everything is refused.
  EXPECT_GT(count, 3 * std::size(geometryTypes()));
  expectANodeForEachObject();
  for (auto* const node : geometry.getRootNodes().front()->getChildren()) {  // or says that it cannot be copied
    geometry.copyNodes({dynamic_cast<zyninterface::GuiGeometryNodeInterface*>(node)});
  }
  expectToOpenAgain();
}

TEST_F(TreeGate, KeepsTheNodesThroughRequestsAndScriptsInTurn) {
  zyncmd::CommandManager commands{host};
  // The same seed gives the same steps, so a failure can be repeated. Another sequence comes from
  // the random seed given to the test program.
  std::mt19937 random(7u + static_cast<unsigned>(GTEST_FLAG_GET(random_seed)));
  NumberedRequests requests(project);
  const auto send = [&](uint32_t code, auto request) {
    return requests.objectRecordOperation(code, NumberedRequests::bytesOf(request));
  };
  makeEveryObject(project, root, [](PRJTransfObj&) {});
  // The list is made anew at each call, because the step before may have removed objects. It
  // starts with the root, so it is not empty.
  const auto any = [&]() -> PRJTransfObj& {
    const std::vector<PRJTransfObj*> all = withContent(root);
    return *all[random() % all.size()];
  };
  // Names the object by its whole path, since names alone may be shared. Going upwards, each
  // parent is put in front, so a block in an assembly gives root, assembly, block, followed by
  // three ends. The outcome is ignored: a refusal is as good as a change, as long as the tree
  // stays sound.
  const auto element = [&](std::string_view command, const char* rest) {
    std::string path, end;
    for (const PRJTransfObj* one = &any(); one; one = one->getParent()) {
      path.insert(0, "<node name=\"" + std::string(one->getName()) + "\">");
      end += "</node>";
    }
    ScriptRun(commands, std::string(command) + path + end + rest);
  };
  for (int step = 0; step < 1500; ++step) {
    const GeometryType& type = geometryTypes()[random() % geometryTypes().size()];
    // Both may be the same object, so requests that relate an object to itself occur as well.
    const zynserial object = any().getSerial(), other = any().getSerial();
    const auto what = random() % 17;
    SCOPED_TRACE(std::to_string(step) + ": " + std::to_string(what) + ' ' + type.defaultName);
    ObjectRecord record;
    initGeometryRecord(record, type.typeCode, type.defaultName);
    // The nodes have to match the objects whether this check is on or off.
    project.checkDuplicateSerials = random() % 2 == 0;
    if (what == 0 || what == 1) {
      // The part is remembered before the request that makes an object of this type is sent.
      if (const PartType* const part = findPartType(type.typeCode))
        project.rememberedPart = part->makeRecord("", nullptr);
      if (what == 1) record.identity.serial = other;
      send(301, makeRequest(object, record, uint32_t{1}));
    }
    if (what == 2) send(302, makeRequest(object, other, uint32_t(random() % 4 + 1)));
    if (what == 3 && random() % 2 == 0) send(303, makeRequest(object));
    if (what == 4) {
      record = project.objects.find(object)->getObjectRecord(false);
      // With three names to choose from, equal names soon occur.
      record.identity.setName("Renamed " + std::to_string(random() % 3));
      send(304, makeRequest(object, record, uint32_t{0}));
    }
    // Runs from -3 to 5, so negative values are tried too.
    if (what == 5) send(307, makeRequest(object, int32_t(random() % 9) - 3, HoleRecord{}));
    if (what == 6) ObjectTree(project).decomposeObject(object, record);
    if (what == 7)
      element("<create_geometry geometry_type=\"hole\"><source_geometry>", "</source_geometry></create_geometry>");
    if (what == 8) element("<delete_geometry><geometry_name>", "</geometry_name></delete_geometry>");
    if (what == 9) element("<copy_geometry><geometry_name>", "</geometry_name></copy_geometry>");
    if (what == 10) element("<paste_geometry><geometry_name>", "</geometry_name></paste_geometry>");
    if (what == 11) element("<decompose_geometry><geometry_name>", "</geometry_name></decompose_geometry>");
    if (what == 12) geometry.select({geometry.findByName(any().getName()).front()});
    // The commands on the stack may be older than changes made by requests in between, and undoing
    // or redoing them must still leave nodes and objects in step.
    if (what == 13) random() % 2 == 0 ? commands.undo() : commands.redo();
    if (what >= 14) {  // the domain, another one in its place, or an initial sub-domain
      PRJTransfObj& domain = *project.getThermalDomain();
      record = domain.getObjectRecord(false);
      const uint32_t masks[] = {0, thermalAnalysis, emAnalysis, allAnalysesMask, ignoredGeometry, unsetInRecords};
      record.availabilityMask = masks[random() % std::size(masks)];
      if (what == 14) send(304, makeRequest(domain.getSerial(), record, uint32_t{0}));
      // This comes after request 304, which therefore goes out with the domain's own serial, while
      // the two requests below may carry that of an object in the tree.
      if (random() % 2 == 0) record.identity.serial = other;
      auto request = makeRequest(record);
      if (what == 15) requests.settingsRecordOperation(616, NumberedRequests::bytesOf(request));
      if (what == 16) requests.listRecordOperation(705, NumberedRequests::bytesOf(request));
    }
    // An assertion inside the check ends only the check, so this is what stops the test at the
    // first step that breaks the tree.
    ASSERT_NO_FATAL_FAILURE(expectANodeForEachObject());
    // The project is stored and opened again at steps 0, 100 and so on up to 1400, fifteen times
    // in all.
    if (step % 100 != 0) continue;
    ASSERT_NO_FATAL_FAILURE(expectToOpenAgain());
  }
}

}  // namespace
