/*
 * Checks that an inflate set owns its entries: a replaced entry is destroyed at once, the others
 * together with the set. The grid constraint has an accessor of its own and must stay out of the
 * listed properties.
 */
#include <gtest/gtest.h>

#include "data/AttributeType.h"
#include "datasets/InflateDataSet.h"
#include "support/FakeResolver.h"

using namespace zyndata;

namespace {

struct Counted : InflateDataSet::Entry {
  // The vector must outlive the entries, because their destructors write to it.
  Counted(std::vector<int>& gone, int number) : gone(gone), number(number) {}
  ~Counted() override { gone.push_back(number); }
  std::vector<int>& gone;
  int number;
};

}  // namespace

TEST(InflateDataSet, OwnsItsEntriesInTheOrderOfTheirKeys) {
  std::vector<int> gone;
  {
    InflateDataSet set(nullptr);
    for (int key : {7, -3, 0}) set.setEntry(key, std::make_unique<Counted>(gone, key));
    // Replaces the entry at key 0, whose destructor then reports 0. The null stored at key 5
    // counts as an entry, so its lookup succeeds with a null pointer, unlike that of key 1.
    set.setEntry(0, std::make_unique<Counted>(gone, 1));
    set.setEntry(5, nullptr);
    EXPECT_EQ(gone, std::vector{0});
    InflateDataSet::Entry* entry = nullptr;
    EXPECT_TRUE(set.findEntry(0, entry));
    EXPECT_EQ(static_cast<Counted*>(entry)->number, 1);
    EXPECT_TRUE(set.findEntry(5, entry));
    EXPECT_EQ(entry, nullptr);
    EXPECT_FALSE(set.findEntry(1, entry));
  }
  // After the replaced 0, the set goes through the keys -3, 0, 5 and 7. The object at key 0 has
  // the number 1, and key 5 has nothing to report.
  EXPECT_EQ(gone, (std::vector{0, -3, 1, 7}));
}

TEST(InflateDataSet, KeepsItsConstraintToItself) {
  FakeResolver project;
  auto* fine = project.addAttribute(AttributeType::gridConstraint, "Fine");
  InflateDataSet set(&project);
  set.getGridConstraintProperty().setAttachment(fine);
  EXPECT_EQ(set.getGridConstraintProperty().getAttachmentProperty().getAttachment(), fine);
  std::vector<Property*> settings;
  set.getProperties(settings);
  EXPECT_TRUE(settings.empty());
}
