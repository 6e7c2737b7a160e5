/*
 * Builds one group of each kind from the same record and checks that a clone keeps kind, number
 * and name but starts with its own serial and no uses, and that a visitor meets it under the
 * operation of its class.
 */
#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "model/PRJGroup.h"
#include "support/RecordingVisitor.h"

namespace {

// The comma fold runs from left to right, so the groups stand in the order of the template
// arguments.
template <class... Groups>
std::vector<std::unique_ptr<PRJGroup>> makeEach(const EntityRecord& record, uint32_t number) {
  std::vector<std::unique_ptr<PRJGroup>> groups;
  (groups.push_back(std::make_unique<Groups>(record, number)), ...);
  return groups;
}

TEST(PRJGroup, IsClonedAndMetAsItsOwnKind) {
  EntityRecord record;
  record.setName("Row 7");
  // This order has to match GroupKind and groupKeys, since the loop index serves for both.
  const auto groups =
      makeEach<PRJHotAisle, PRJColdAisle, PRJHotAisleSub, PRJColdAisleSub, PRJCRACGroup, PRJBlockCorrection>(record, 7);
  RecordingVisitor visitor;
  for (std::size_t kind = 0; kind < groups.size(); ++kind) {
    PRJEntity member;
    member.attachments().addKey(groupKeys[kind]);
    member.attachments().attach(groups[kind].get(), groupKeys[kind], "object");
    EXPECT_EQ(groups[kind]->getUseCount(), 1u);

    const std::unique_ptr<PRJGroup> clone = groups[kind]->clone();
    EXPECT_EQ(clone->getKind(), GroupKind(kind));
    EXPECT_EQ(clone->groupNumber, 7u);
    EXPECT_STREQ(clone->getName(), "Row 7");
    EXPECT_EQ(clone->getUseCount(), 0u);
    EXPECT_TRUE(clone->isOtherEntity(*groups[kind]));
    clone->setAvailabilityMask(ignoredGeometry);
    clone->accept(visitor);
  }
  EXPECT_EQ(visitor.calls,
            (std::vector<std::string>{"visitPRJHotAisle", "visitPRJColdAisle", "visitPRJHotAisleSub",
                                      "visitPRJColdAisleSub", "visitPRJCRACGroup", "visitPRJBlockCorrection"}));

  // Overrides nothing, so accept has to get by with the operations that ZYNVisitor supplies.
  class Bystander : public ZYNVisitor {
  } bystander;
  for (const auto& group : groups) group->accept(bystander);
}

}  // namespace
