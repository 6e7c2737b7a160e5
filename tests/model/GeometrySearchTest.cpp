/*
 * Checks the searches through a model tree by type, name, state and free condition. Small trees
 * are built with the add helper, and the names of the found objects are compared in order, a
 * parent coming before its content. The searches append to the list they are given, so tests clear
 * it where a new result is wanted. They differ in what they pass over: switched-off branches, the
 * primitives of parts, or objects with a certain availability.
 */
#include <gmock/gmock.h>

#include "data/TypeCode.h"
#include "model/GeometrySearch.h"
#include "model/PRJAssembly.h"
#include "support/ModelObjects.h"
#include "support/SlabStack.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

template <class Found>
std::vector<std::string> namesOf(const Found& found) {
  std::vector<std::string> names;
  for (const PRJTransfObj* object : found) names.emplace_back(object->getName());
  return names;
}

// Returns the new object, so calls can be nested to build a branch. The name is set after
// construction and replaces one given to the constructor.
template <class Object = TestBlock, class... Arguments>
Object& add(PRJComposite& parent, const char* name, Arguments... arguments) {
  Object& object = *parent.addChild(std::make_unique<Object>(arguments...));
  object.setName(name);
  return object;
}

// What a smart assembly does: it stands for a fan.
class FanAssembly : public PRJAssembly {
 public:
  uint32_t getTypeCode() const override { return TypeCode::smartAssembly; }
  uint32_t getRepresentedType() const override { return TypeCode::fan; }
};

class GeometrySearchTest : public testing::Test {
 protected:
  FoundObjects found;
  PRJAssembly root;
};

TEST_F(GeometrySearchTest, CollectsByTypeAndByWhatAnAssemblyStandsFor) {
  add(add<FanAssembly>(root, "Made fan"), "Inner fan", "", TypeCode::fan);
  add(root, "Fan", "", TypeCode::fan);
  collectByType(found, root, TypeCode::fan);
  EXPECT_THAT(namesOf(found), ElementsAre("Made fan", "Inner fan", "Fan"));
  // The limit counts what the list already holds: with three in it, one more is added.
  collectByType(found, root, TypeCode::fan, 4);
  EXPECT_EQ(found.size(), 4u);
  // The search stops when the list has exactly the wanted length. It starts at 4 here and passes
  // 5, 6 and 7 without meeting 1, so all three are added.
  collectByType(found, root, TypeCode::fan, 1);  // never has one again
  EXPECT_EQ(found.size(), 7u);
  found.clear();
  // The assembly is found by its own type as well as by the one it stands for.
  collectByType(found, root, TypeCode::smartAssembly);
  EXPECT_THAT(namesOf(found), ElementsAre("Made fan"));
}

TEST_F(GeometrySearchTest, LeavesOutWhatTakesNoPart) {
  auto &off = add<PRJAssembly>(root, "Off"), &ignored = add<PRJAssembly>(root, "Ignored"),
       &on = add<PRJAssembly>(root, "On");
  off.state.deactivated = 1;
  ignored.setAvailabilityMask(ignoredGeometry);
  // The block in each assembly bears the name of the assembly, so a name in the result tells which
  // branch was searched.
  for (PRJAssembly* const each : {&off, &ignored, &on}) add(*each, each->getName());
  add(on, "Foreign").setAvailabilityMask(emAnalysis);
  add(root, "Also foreign").setAvailabilityMask(emAnalysis);
  collectActiveByType(found, root, TypeCode::solidCuboid);
  // Switching off or ignoring an assembly leaves out its content too, though the blocks inside
  // have no such mark themselves.
  EXPECT_THAT(namesOf(found), ElementsAre("On", "Foreign", "Also foreign"));

  std::vector<PRJTransfObj*> matching;
  collectMatching(
      root, [](const PRJTransfObj& object) { return object.hasName("On"); }, matching);
  EXPECT_THAT(namesOf(matching), ElementsAre("On", "On"));

  found.clear();
  collectByTypeFiltered(found, root, TypeCode::solidCuboid, 0, true, true);
  // Both foreign blocks have the same mask, and what differs is their place: the one inside an
  // assembly is listed, the one right under the root is not.
  EXPECT_THAT(namesOf(found), ElementsAre("On", "Foreign"));
}

TEST_F(GeometrySearchTest, LooksIntoPartsWhereItIsWanted) {
  auto& part = add<SlabStack>(root, "Stack");
  const uint32_t primitives = part.getNumberOfChildren();
  ASSERT_GT(primitives, 0u);
  const uint32_t type = part.children().front()->getTypeCode();
  collectByType(found, root, type);
  // A plain search by type stops at the part and does not list its primitives.
  EXPECT_THAT(found, IsEmpty());
  collectByTypeFiltered(found, root, type, 0, false, false);
  EXPECT_EQ(found.size(), primitives);
  found.clear();
  findByName(found, root, {.pattern = "", .substring = true});
  EXPECT_THAT(namesOf(found), ElementsAre("Stack"));
  const auto& own = add(part, "Own");
  // What was added to a part by hand is found by name, unlike the primitives it builds itself.
  EXPECT_EQ(findDescendantByName(root, "Own"), &own);
}

TEST_F(GeometrySearchTest, FiltersByNameTypeAndState) {
  auto& inlet = add(add<PRJAssembly>(root, "Box"), "Inlet FAN", "", TypeCode::fan);
  inlet.state.localizedGrid = 1;
  add(root, "FAN", "", TypeCode::rack);
  add(root, "Fan 1");
  add(root, "Region", "", TypeCode::regionCuboid);
  const struct {
    NameFilter filter;
    std::vector<std::string> names;
  } cases[] = {{{.pattern = "fan", .substring = true, .caseInsensitive = true}, {"Inlet FAN", "FAN", "Fan 1"}},
               {{.pattern = "fan", .caseInsensitive = true}, {"FAN"}},
               {{.pattern = "fan"}, {}},
               {{.pattern = "", .substring = true, .type = 20}, {"Inlet FAN", "FAN"}},
               {{.pattern = "Region", .type = TypeCode::regionRectangle}, {"Region"}},
               {{.pattern = "", .substring = true, .localized = true}, {"Inlet FAN"}},
               {{.pattern = "", .substring = true, .collapsed = true}, {}},
               {{.pattern = "FAN                              "}, {}}};
  for (const auto& [filter, names] : cases) {
    SCOPED_TRACE(filter.pattern);
    found.clear();
    findByName(found, root, filter);
    EXPECT_EQ(namesOf(found), names);
  }
  EXPECT_EQ(findDescendantByName(root, "Inlet FAN"), &inlet);
  EXPECT_EQ(findDescendantByName(root, "Outlet"), nullptr);
  // The one region is neither switched off nor collapsed, and it is no fluid region.
  EXPECT_TRUE(hasActiveRegion(root) && hasUncollapsedRegion(root));
  EXPECT_FALSE(hasFluidRegion(root));
}

}  // namespace
