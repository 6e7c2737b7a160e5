/*
 * Checks how a part joins, changes and leaves aisles, both directly and through a location sheet.
 * The fixture fills a sheet from the part, lets the test change its groups and applies it, which
 * returns the previous memberships as an undo step. The resolver's notices and the change record
 * show what was told to others, and they are emptied before each sheet is applied. Hot and cold
 * aisles exclude each other unless the part says otherwise.
 */
#include <gmock/gmock.h>

#include "data/DataChangeRecord.h"
#include "datasets/LocationDataSet.h"
#include "geometry/Primitive.h"
#include "smartparts/GOGenericObject.h"
#include "support/FakeResolver.h"

using testing::ElementsAre;
using zyndata::GroupAttachmentDataSet;
using zyndata::LocationDataSet;

namespace {

// A part without primitives that can join aisles.
class Vent : public Primitive<Vent, GOGenericObject, 20, &ZYNVisitor::visitGOGenericObject> {
 public:
  // Only the aisle groups are listed, which is why the sheet does not offer a cooler group.
  static constexpr AttachRule attachRules[] = {
      {0, "hotaisle"}, {0, "coldaisle"}, {0, "hotaislesub"}, {0, "coldaislesub"}};
  bool mayBeInBoth = false;
  std::string builtIn;  // the cold aisle

  bool allowsColdAndHotAisle() const override { return mayBeInBoth; }
  bool allowsColdAndHotAisleSub() const override { return mayBeInBoth; }

 private:
  // Adds no primitives but notes the name of the aisle at the time of building, so a test can see
  // whether a change of membership or name reached the part. Without an aisle the name is empty.
  void makePrimitives() override {
    const PRJGroup* const aisle = getGroup(GroupKind::coldAisle);
    builtIn = aisle ? aisle->getName() : "";
  }
};

// The vent is declared after the groups and so is destroyed before them, while those it belongs to
// still exist.
struct GroupMembership : testing::Test {
  FakeResolver resolver;
  PRJHotAisle hot;
  PRJColdAisle cold, otherCold;
  PRJColdAisleSub coldSub;
  Vent vent;
  zyndata::DataChangeRecord record;

  GroupMembership() {
    for (PRJGroup* const group : std::initializer_list<PRJGroup*>{&hot, &cold, &otherCold, &coldSub}) {
      // Registers each group under the number of its kind; the same numbers appear among the
      // changed groups, 1 for the cold aisle and 3 for its sub aisle.
      resolver.addGroup(static_cast<unsigned>(group->getKind()), "Aisle", group);
    }
  }
  std::unique_ptr<LocationDataSet> apply(LocationDataSet& next) {
    auto previous = std::make_unique<LocationDataSet>(&resolver);
    record = {};
    resolver.notices.clear();
    vent.applyDataSet(next, *previous, record);
    return previous;
  }
  template <class Edit>
  std::unique_ptr<LocationDataSet> edit(Edit edit) {
    LocationDataSet next(&resolver);
    // Filled first, so that groups which a test does not touch keep their present value.
    vent.fillDataSet(next);
    edit(*next.getGroupAttachmentDataSet());
    return apply(next);
  }
  std::vector<std::string_view> told() const {
    std::vector<std::string_view> operations;
    for (const auto& notice : resolver.notices) operations.push_back(notice.operation);
    return operations;
  }
};

}  // namespace

TEST_F(GroupMembership, ChangesInTheSheetAndComesBack) {
  vent.join(cold);
  const auto undo = edit([&](GroupAttachmentDataSet& groups) {
    EXPECT_FALSE(groups.isCoolerGroupEnabled());
    groups.coldAisle.setGroup(&otherCold);
    // Storing the value that is already there must cause neither a notice nor an entry in the
    // record.
    groups.hotAisleSub.setGroup(nullptr);  // as it is
  });
  EXPECT_EQ(vent.getGroup(GroupKind::coldAisle), &otherCold);
  EXPECT_EQ(cold.getUseCount(), 0u);
  EXPECT_THAT(told(), ElementsAre("removeGroupMember", "addGroupMember"));
  EXPECT_THAT(record.getChangedGroups(), ElementsAre(1));

  const auto redo = apply(*undo);
  EXPECT_EQ(vent.getGroup(GroupKind::coldAisle), &cold);
  apply(*redo);
  EXPECT_EQ(vent.getGroup(GroupKind::coldAisle), &otherCold);
}

TEST_F(GroupMembership, CountsUnderItsPresentNameWhenThePartIsBuilt) {
  // The comma builds the part before its name is read. Nothing else asks for a rebuild here, so
  // joining, renaming and leaving have to be noticed by build itself.
  const auto nameNow = [this] { return vent.build(), vent.builtIn; };
  EXPECT_EQ(nameNow(), "");
  cold.setName("First");
  vent.join(cold);
  EXPECT_EQ(nameNow(), "First");
  cold.setName("Second");
  EXPECT_EQ(nameNow(), "Second");
  vent.leave(GroupKind::coldAisle);
  EXPECT_EQ(nameNow(), "");
}

TEST_F(GroupMembership, IsInOneKindOfAisleUnlessThePartAllowsBoth) {
  vent.join(cold);
  vent.join(coldSub);
  const auto joinHot = [&](GroupAttachmentDataSet& groups) { groups.hotAisle.setGroup(&hot); };
  const auto undo = edit(joinHot);
  EXPECT_EQ(vent.getGroup(GroupKind::hotAisle), &hot);
  EXPECT_EQ(vent.getGroup(GroupKind::coldAisle), nullptr);
  EXPECT_EQ(vent.getGroup(GroupKind::coldAisleSub), nullptr);
  // The new aisle is announced before the two that had to go. One choice in the sheet thus changes
  // three groups, and a single undo restores them.
  EXPECT_THAT(told(), ElementsAre("addGroupMember", "removeGroupMember", "removeGroupMember"));
  EXPECT_THAT(record.getChangedGroups(), ElementsAre(0, 1, 3));
  const auto redo = apply(*undo);
  EXPECT_EQ(vent.getGroup(GroupKind::hotAisle), nullptr);
  EXPECT_EQ(vent.getGroup(GroupKind::coldAisle), &cold);
  EXPECT_EQ(vent.getGroup(GroupKind::coldAisleSub), &coldSub);
  // Redo and undo in one line, which leaves the vent in both cold aisles for the next part of the
  // test.
  apply(*apply(*redo));

  vent.mayBeInBoth = true;
  edit(joinHot);
  EXPECT_EQ(vent.getGroup(GroupKind::hotAisle), &hot);
  EXPECT_EQ(vent.getGroup(GroupKind::coldAisle), &cold);
}
