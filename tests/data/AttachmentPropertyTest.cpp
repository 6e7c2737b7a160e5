/*
 * Checks a setting that points at a material or surface of the project: which choices it offers,
 * how it turns into text and back, and how it behaves when inherited, mixed, reloaded or kept as
 * undo data. The fixture pairs a project of two materials and one surface with an empty property
 * that looks them up there. Tests load or set the attachment, often change the project's list, and
 * then ask the property again, so what it answers must follow the current list. The undo test
 * sends a small object through fill and apply to cover the whole path.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/AttachmentProperty.h"
#include "data/AttributeType.h"
#include "data/Exchange.h"
#include "data/NodeNameProperty.h"
#include "support/FakeResolver.h"

namespace zyndata {
namespace {

using testing::ElementsAre;

struct AttachmentTest : testing::Test {
  // Returns the entries and also writes the current position into the fixture's index, so a test
  // must call this before it looks at index.
  std::vector<std::string> names(const AbstractNameChoiceProperty& setting) {
    std::vector<std::string> all;
    setting.getChoices(index, all);
    return all;
  }

  // Members are initialised in the order they are declared, so project has to stand before the
  // pointers and the property that are built from it.
  FakeResolver project;
  Interface::IProperty* const copper = project.addAttribute(AttributeType::material, "Copper");
  Interface::IProperty* const steel = project.addAttribute(AttributeType::material, "Steel");
  Interface::IProperty* const paint = project.addAttribute(AttributeType::surface, "Paint");
  AttachmentProperty material{1152, "materialAttachment", AttributeType::material, &project};
  std::uint64_t index = 0;
};

TEST_F(AttachmentTest, OffersWhatTheProjectHasNow) {
  EXPECT_THAT(names(material), ElementsAre("noAttachment", "Copper", "Steel"));
  EXPECT_EQ(index, 0u);

  // Steel stands at position 2 behind noAttachment and Copper. The rename and the added FR4 leave
  // it there, so index must come out as 2.
  material.initAttachment(steel, false);
  project.attributes[0].named.name = "Copper (Pure)";
  project.addAttribute(AttributeType::material, "FR4");
  EXPECT_THAT(names(material), ElementsAre("noAttachment", "Copper (Pure)", "Steel", "FR4"));
  EXPECT_EQ(index, 2u);

  // A required attachment drops the noAttachment entry. With steel also gone from the project, the
  // held attribute matches no entry and index becomes noChoice, not some neighbour's position.
  material.attachmentRequired = true;
  std::erase_if(project.attributes, [&](const auto& entry) { return entry.attribute == steel; });
  EXPECT_THAT(names(material), ElementsAre("Copper (Pure)", "FR4"));
  EXPECT_EQ(index, AbstractNameChoiceProperty::noChoice);
}

TEST_F(AttachmentTest, ComesBackFromItsTextAmongEqualNames) {
  Interface::IProperty* const second = project.addAttribute(AttributeType::material, "Copper");
  material.setAttachment(second, false);
  std::string text;
  unsigned occurrence = 0;
  // Equal names are told apart by an occurrence counted from 0, so the second Copper gives 1.
  material.getValueString(text, &occurrence);
  EXPECT_EQ(text, "Copper");
  EXPECT_EQ(occurrence, 1u);

  AttachmentProperty other(0, "material", AttributeType::material, &project);
  EXPECT_TRUE(other.setValueFromString(text, occurrence));
  EXPECT_EQ(other.getAttachment(), second);
  // Two attributes are named Copper, so occurrences 0 and 1 exist and 2 is refused. Paint is
  // refused because it is a surface. Neither refusal disturbs the attachment already set.
  EXPECT_FALSE(other.setValueFromString(text, 2));
  EXPECT_FALSE(other.setValueFromString("Paint"));
  EXPECT_EQ(other.getAttachment(), second);
}

TEST_F(AttachmentTest, ChangesAnInheritedOneToNone) {
  // An inherited attachment adds a bracketed entry at the front, and that one is current. Copper
  // itself is still offered as a choice of its own.
  material.initAttachment(copper, true);
  EXPECT_THAT(names(material), ElementsAre("[Copper]", "noAttachment", "Copper", "Steel"));
  EXPECT_EQ(index, 0u);

  EXPECT_TRUE(material.setValueFromString("noAttachment"));
  // Starts as copper so that the null below proves the call wrote its result: choosing none is a
  // change that hands back null.
  Interface::IProperty* chosen = copper;
  EXPECT_TRUE(material.getModifiedAttachment(chosen));
  EXPECT_EQ(chosen, nullptr);
  EXPECT_FALSE(material.inherited);
}

TEST_F(AttachmentTest, TheInheritedEntryCountsAfterAttributesOfItsName) {
  Interface::IProperty* const bracketed = project.addAttribute(AttributeType::material, "[Copper]");
  AttachmentProperty own(1152, "materialAttachment", AttributeType::material, &project);
  own.setAttachment(bracketed, false);
  std::string text;
  // Starts at 9 so that the 0 below can only have been written by the call.
  unsigned occurrence = 9;
  own.getValueString(text, &occurrence);
  EXPECT_EQ(occurrence, 0u);
  material.initAttachment(copper, true);
  EXPECT_TRUE(material.setValueFromString(text, occurrence));
  EXPECT_EQ(material.getAttachment(), bracketed);

  // The inherited entry now has the same text as the attribute named [Copper]. The attribute keeps
  // occurrence 0 and the inherited entry gets 1, so text saved for the attribute still finds it.
  // Setting occurrence 1 returns to inheriting, which leaves no attachment of its own.
  material.reloadAttachment(copper, true);
  material.getValueString(text, &occurrence);
  EXPECT_EQ(text, "[Copper]");
  EXPECT_EQ(occurrence, 1u);
  EXPECT_TRUE(material.setValueFromString(text, occurrence));
  EXPECT_EQ(material.getAttachment(), nullptr);
}

TEST_F(AttachmentTest, ARefusedChoiceLeavesAMixedSelectionAlone) {
  AttachmentProperty other(1152, "materialAttachment", AttributeType::material, &project);
  material.initAttachment(copper, false);
  other.initAttachment(steel, false);
  EXPECT_FALSE(material.merge(other));
  EXPECT_FALSE(material.getChoices(index, *std::make_unique<std::vector<std::string>>()));

  // The positions are 0 for noAttachment, 1 for Copper and 2 for Steel, so 3 is past the end. The
  // refusal must not count as an edit, or apply would change objects whose attachments differ.
  EXPECT_FALSE(material.setValue(3));
  Interface::IProperty* chosen = nullptr;
  EXPECT_FALSE(material.getModifiedAttachment(chosen));
  EXPECT_TRUE(material.setValue(2));
  EXPECT_TRUE(material.getModifiedAttachment(chosen));
  EXPECT_EQ(chosen, steel);
}

TEST_F(AttachmentTest, TheFirstLoadWinsUnlessItIsAReload) {
  material.initAttachment(copper, false);
  // A second init is ignored once a value is loaded; replacing it takes reloadAttachment.
  material.initAttachment(steel, false);
  EXPECT_EQ(material.getAttachment(), copper);
  material.reloadAttachment(steel, false);
  EXPECT_EQ(material.getAttachment(), steel);
}

struct BlockDataSet : Cloned<BlockDataSet, DataSet> {
  using Cloned::Cloned;
  AttachmentProperty material{*this, 1152, "materialAttachment", AttributeType::material};
  NodeNameProperty monitor{*this, 0, "associateMonitorPoint"};
  void fillPropertySheet(PropertySheet&) override {}
};

struct Block {
  Interface::IProperty* material = nullptr;
  ZYNSerial monitor;
  void exchange(Exchange& x, DataSet& all) {
    // The cast to a reference throws std::bad_cast if the block is handed another kind of data
    // set.
    auto& set = dynamic_cast<BlockDataSet&>(all);
    x(set.material, material);
    x(set.monitor, monitor);
  }
};

// Supplies the Flag type and the mark call that apply needs and drops the marks, since the test
// looks at the block alone.
struct NoRecord {
  using Flag = int;
  void mark(Flag) {}
};

TEST_F(AttachmentTest, UndoDataHoldsAgainWhenItsTargetsAreBack) {
  const ZYNSerial inlet = project.addObject(13, "Inlet");
  Block block{copper, inlet};
  BlockDataSet next(&project);
  fill(block, next);
  next.material.setAttachment(steel, false);
  // An empty reference is a change like any other and must reach the block as an invalid serial.
  next.monitor.setNodeReference({}, &project);
  BlockDataSet undo(&project), redo(&project);
  NoRecord record;
  EXPECT_TRUE(apply(block, next, undo, record));
  EXPECT_EQ(block.material, steel);
  EXPECT_TRUE(block.monitor.isInvalid());

  // While the project's list is empty, the undo data still reports a change but hands back null.
  // It must not forget its target: once the list is restored, the same undo data gives copper
  // again.
  const auto before = project.attributes;
  project.attributes.clear();
  Interface::IProperty* chosen = steel;
  EXPECT_TRUE(undo.material.getModifiedAttachment(chosen));
  EXPECT_EQ(chosen, nullptr);

  project.attributes = before;
  EXPECT_TRUE(apply(block, undo, redo, record));
  EXPECT_EQ(block.material, copper);
  EXPECT_EQ(block.monitor, inlet);
}

TEST_F(AttachmentTest, AnEmptyEntryForTheWholeObjectIsNotMarked) {
  TopLevelAttachmentProperty whole(1154, "surfaceAttachment", AttributeType::surface, &project);
  // Marking has no effect while nothing is attached; after paint is loaded, the same call takes
  // effect.
  whole.markModified();
  EXPECT_FALSE(whole.isModified());
  whole.reloadAttachment(paint, false);
  whole.markModified();
  EXPECT_TRUE(whole.isModified());
}

}  // namespace
}  // namespace zyndata
