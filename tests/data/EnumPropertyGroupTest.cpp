/*
 * Checks a group of equal choices, one for each face, with a selector that stands for them
 * together. Members are loaded first and the selector is then derived from them: it shows their
 * value if they agree and is mixed if they don't. Merging two sets works face by face, so a single
 * face can be changed for several objects.
 */
#include <gtest/gtest.h>

#include "data/CodedEnum.h"
#include "data/PropertyGroup.h"

namespace {

using namespace zyndata;

struct BoundaryEnum : CodedEnum<BoundaryEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"open", 0}, {"symmetry", 1}};
};
constexpr std::string_view faceNames[] = {"xHigh", "xLow", "yHigh"};

class FacesDataSet : public Cloned<FacesDataSet, DataSet> {
 public:
  FacesDataSet() = default;
  EnumPropertyGroup<BoundaryEnum> boundary{*this, 160, "faces", faceNames};
  void fillPropertySheet(PropertySheet&) override {}
  void fill(std::array<int, 3> codes) {
    for (int face = 0; face < 3; ++face) boundary.members[face].initFromModelValue(codes[face]);
    // Has to follow the loading, as it works out uniform, the selector's state and followsSelector
    // from what the members now hold.
    boundary.updateFromMembers();
  }
};

TEST(EnumPropertyGroup, ShowsWhatAllMembersHold) {
  const struct {
    std::array<int, 3> codes;
    bool uniform;
    ValueState selector;
  } cases[] = {{{1, 1, 1}, true, ValueState::loaded}, {{1, 0, 1}, false, ValueState::mixed}};
  for (const auto& [codes, uniform, selector] : cases) {
    FacesDataSet set;
    set.fill(codes);
    EXPECT_EQ(set.boundary.uniform, uniform);
    EXPECT_EQ(set.boundary.selector.state, selector);
    EXPECT_EQ(set.boundary.members[2].followsSelector, uniform);
  }
  FacesDataSet none;
  // With no valid member left there is none to disagree, so the group counts as uniform even with
  // the codes 1, 0, 1. The selector is mixed all the same.
  for (BoundaryEnum& member : none.boundary.members) member.setValid(false);
  none.fill({1, 0, 1});
  EXPECT_TRUE(none.boundary.uniform);
  EXPECT_EQ(none.boundary.selector.state, ValueState::mixed);
}

TEST(EnumPropertyGroup, ChangesOneFaceOfTwoObjects) {
  FacesDataSet first, second;
  first.fill({1, 0, 1});
  second.fill({1, 1, 0});
  // The first face is 1 in both sets and stays loaded; the other two differ and become mixed.
  first.merge(second);
  std::vector<Property*> members;
  first.boundary.getMemberProperties(members);
  ASSERT_EQ(members.size(), 3u);
  EXPECT_EQ(members[1]->state, ValueState::mixed);
  EXPECT_TRUE(members[1]->setValueFromString("symmetry"));
  int code = -1;
  EXPECT_TRUE(first.boundary.members[1].getModifiedModelValue(code));
  EXPECT_EQ(code, 1);
  // Neither the face that agreed nor the one left mixed hands back a code, so applying the set
  // would change just the face that was edited.
  EXPECT_FALSE(first.boundary.members[0].getModifiedModelValue(code));
  EXPECT_FALSE(first.boundary.members[2].getModifiedModelValue(code));
}

}  // namespace
