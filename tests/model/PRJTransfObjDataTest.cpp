/*
 * Edits objects the way a property panel would: a data set is filled from the object, some
 * settings are changed, and the set is applied. Applying hands back a second set with the previous
 * values, which is applied in turn to undo the step, while a change record and the resolver's
 * notices tell what happened. The fixture holds the attributes and the resolver that the sets
 * point to. Most edits start from a filled set; a few start from an empty one to send a single
 * setting or one the object does not carry.
 */
#include <gtest/gtest.h>

#include "data/DataChangeRecord.h"
#include "datasets/LocationDataSet.h"
#include "model/PRJAssembly.h"
#include "model/PRJNotes.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"

namespace {

using namespace zyndata;

class ObjectData : public testing::Test {
 protected:
  FakeResolver resolver;
  TestAttribute copper{AttributeType::material}, steel{AttributeType::material}, heat{AttributeType::thermal};
  TestAttribute paint{AttributeType::surface}, gold{AttributeType::surface};
  TestAttribute fine{AttributeType::gridConstraint}, coarse{AttributeType::gridConstraint};
  DataChangeRecord record;

  void SetUp() override {
    for (TestAttribute* attribute : {&copper, &steel, &heat, &paint, &gold, &fine, &coarse}) {
      resolver.addAttribute(attribute->getTypeCode(), "attribute", attribute);
    }
  }
  std::unique_ptr<LocationDataSet> filled(PRJTransfObj& object) {
    auto set = std::make_unique<LocationDataSet>(&resolver);
    object.fillDataSet(*set);
    return set;
  }
  // The returned set undoes the step when it is applied in turn. The record is emptied first, so
  // it describes the latest apply alone.
  std::unique_ptr<LocationDataSet> apply(PRJTransfObj& object, DataSet& next) {
    auto old = std::make_unique<LocationDataSet>(&resolver);
    record = {};
    object.applyDataSet(next, *old, record);
    return old;
  }
  // What the object shows, as text.
  std::string shown(PRJTransfObj& object) {
    std::string all;
    std::vector<Property*> settings;
    const auto set = filled(object);
    set->getProperties(settings);
    for (const Property* setting : settings) {
      if (!setting->valid) continue;
      std::string text;
      setting->getStoredValueString(text);
      // All attributes are registered under one name, so an attachment is shown by its id to tell
      // copper from steel.
      const auto* attachment = dynamic_cast<const AttachmentProperty*>(setting);
      all += std::string(setting->key.name) + '=' +
             (attachment ? std::to_string(attachment->getAttachmentId().getId()) : text) + '\n';
    }
    return all;
  }
  // Undone, redone and undone again, the object shows what it showed before.
  void expectReversible(PRJTransfObj& object, DataSet& edit) {
    const std::string before = shown(object);
    auto undo = apply(object, edit);
    const std::string after = shown(object);
    // An edit without effect would pass all the checks below, so it has to show a difference
    // first.
    EXPECT_NE(before, after);
    auto redo = apply(object, *undo);
    EXPECT_EQ(shown(object), before);
    undo = apply(object, *redo);
    EXPECT_EQ(shown(object), after);
    apply(object, *undo);
    EXPECT_EQ(shown(object), before);
  }
};

TEST_F(ObjectData, SeveralChangesAtOnceAreReversible) {
  TestBlock block;
  block.rotateAboutLine({0, 0, 1}, {1, 1, 0}, 90);
  block.attachAttribute(copper);
  auto edit = filled(block);
  edit->name.setValue("Renamed");
  edit->hide.setValue(true);
  edit->specifiedTransparency.setValue(0.5);
  edit->size[2].setValue(4);
  edit->position[0].setValue(-3);
  edit->getAttachmentDataSet().material.setAttachment(&steel, false);
  edit->getNoteDataSet().note.setValue("Note");
  expectReversible(block, *edit);
  // expectReversible ends with the edit undone, so it is applied once more for the checks on the
  // object and the record.
  apply(block, *edit);
  EXPECT_STREQ(block.getName(), "Renamed");
  EXPECT_EQ(block.getRelativeOrigin().x, -3);
  EXPECT_EQ(block.getRelativeExtentSize().z, 4);
  EXPECT_TRUE(record.has(Change::name) && record.has(Change::geometry) && record.isAttributeChanged(2));
  EXPECT_FALSE(record.has(Change::nodeName) || record.has(Change::power));
}

TEST_F(ObjectData, AnUntouchedEditChangesNothing) {
  TestBlock block;
  block.attachAttribute(copper);
  block.attachAttribute(paint);
  block.attachGridConstraint(fine, 1);
  const auto old = apply(block, *filled(block));
  // Origin 1 is an attribute of its own, 2 one that the face takes from the whole object. Had the
  // untouched edit written the faces one by one, face 3 would answer 1.
  EXPECT_EQ(block.getAttributeOrigin(AttributeType::surface), 1);
  EXPECT_EQ(block.getAttributeOrigin(AttributeType::surface, 3), 2);
  EXPECT_FALSE(record.hasFlag0Or13Or8Or9OrChanges() || record.hasFlag18Or0Or1());
  EXPECT_TRUE(resolver.notices.empty());
  std::vector<Property*> settings;
  old->getProperties(settings);
  for (const Property* setting : settings) EXPECT_FALSE(setting->isModified()) << setting->key.name;
}

TEST_F(ObjectData, ShowsTheTransparencyOfItsSurroundings) {
  PRJAssembly root;
  TestBlock* const block = root.addChild(std::make_unique<TestBlock>());
  EXPECT_EQ(filled(*block)->transparency.value, 0);
  root.state.transparency = 0.4;
  EXPECT_EQ(filled(*block)->transparency.value, 0.4);
  // Here -1 stands for no transparency of its own, so the 0.4 shown comes from root.
  EXPECT_EQ(filled(*block)->specifiedTransparency.value, -1);
  auto edit = filled(*block);
  edit->transparency.setValue(0.7);
  const auto undo = apply(*block, *edit);
  EXPECT_EQ(filled(*block)->transparency.value, 0.7);
  apply(*block, *undo);
  EXPECT_EQ(filled(*block)->transparency.value, 0.4);
}

TEST_F(ObjectData, UndoBringsAMaterialBackThatTheParentHasToo) {
  PRJAssembly root;
  TestBlock* const block = root.addChild(std::make_unique<TestBlock>());
  root.attachAttribute(copper);
  block->attachAttribute(copper);
  auto edit = filled(*block);
  edit->getAttachmentDataSet().material.setAttachment(nullptr, false);
  const auto undo = apply(*block, *edit);
  // Block and parent both have copper, so the attribute itself would tell nothing. Only the origin
  // shows 4 for inherited and, after the undo, 3 for its own.
  EXPECT_EQ(block->getAttributeOrigin(AttributeType::material), 4);
  apply(*block, *undo);
  EXPECT_EQ(block->getAttributeOrigin(AttributeType::material), 3);
}

TEST_F(ObjectData, FacesAreReversible) {
  using Edit = void (*)(AttachmentPropertyGroup&, Interface::IProperty*);
  // Members count from 0 and faces from 1, so member 2 is face 3. Three edits on three starting
  // states make nine round trips.
  const Edit edits[] = {[](AttachmentPropertyGroup& faces, auto* other) { faces.setMemberAttachment(2, other); },
                        [](AttachmentPropertyGroup& faces, auto* other) { faces.setAttachment(other); },
                        [](AttachmentPropertyGroup& faces, auto*) { faces.setAttachment(nullptr); }};
  for (const auto& change : edits) {
    for (int start = 0; start < 3; ++start) {  // all faces, one face, both
      TestBlock block;
      if (start != 1) block.attachAttribute(paint);
      if (start != 0) block.attachAttribute(gold, 1);
      auto edit = filled(block);
      change(edit->getAttachmentDataSet().surface, &gold);
      expectReversible(block, *edit);
    }
  }
}

TEST_F(ObjectData, OneChangedFaceLeavesTheOthersAsTheyWere) {
  TestBlock block;
  block.attachAttribute(paint);
  auto edit = filled(block);
  edit->getAttachmentDataSet().surface.setMemberAttachment(2, &gold);
  apply(block, *edit);
  // Changing one face splits the attribute of the whole: the other faces now hold paint
  // themselves, with origin 1, and face 0, the whole object, holds nothing.
  EXPECT_EQ(block.getAttribute(AttributeType::surface, 3), &gold);
  EXPECT_EQ(block.getAttribute(AttributeType::surface, 1), &paint);
  EXPECT_EQ(block.getAttributeOrigin(AttributeType::surface, 1), 1);
  EXPECT_EQ(block.getAttribute(AttributeType::surface, 0), nullptr);
}

TEST_F(ObjectData, GridConstraintsAreReversible) {
  TestBlock block;
  block.attachGridConstraint(fine, 1);
  block.attachGridConstraint(coarse, 2);
  // Both edits are filled before either is applied, which works because expectReversible leaves
  // the block as it found it.
  auto all = filled(block), one = filled(block);
  all->getAttachmentDataSet().gridConstraint.setAttachment(&coarse);
  one->getAttachmentDataSet().gridConstraint.setMemberAttachment(0, nullptr);
  expectReversible(block, *all);
  expectReversible(block, *one);
  EXPECT_TRUE(record.has(Change::gridConstraint) && record.isAttributeChanged(11));
}

TEST_F(ObjectData, AnAssemblyCanLeaveTheModelAndComeBack) {
  PRJAssembly root;
  PRJAssembly* const board = root.addChild(std::make_unique<PRJAssembly>());
  PRJTransfObj* const block = board->addChild(std::make_unique<TestBlock>());
  // The root, which has no parent, does not offer this setting; the board inside it does.
  EXPECT_FALSE(filled(root)->ignoreGeometry.valid);
  auto edit = filled(*board);
  EXPECT_FALSE(edit->size.valid || edit->getAttachmentDataSet().surface.valid);
  edit->ignoreGeometry.setValue(true);
  edit->lightweight.setValue(true);
  const auto undo = apply(*board, *edit);
  EXPECT_FALSE(block->isEffectivelyActive());
  EXPECT_TRUE(board->isLightweight() && record.has(Change::lightweight) && record.has(Change::availability));
  apply(*board, *undo);
  EXPECT_TRUE(block->isEffectivelyActive());
  EXPECT_FALSE(board->isLightweight());
}

TEST_F(ObjectData, AnAssemblyThatIsNotIgnoredKeepsItsProducts) {
  PRJAssembly root;
  PRJAssembly* const board = root.addChild(std::make_unique<PRJAssembly>());
  board->setAvailabilityMask(electronicsMarket);
  auto edit = filled(*board);
  // Writing false where nothing was ignored must not reset the mask, or the assembly would lose
  // its restriction to electronicsMarket.
  edit->ignoreGeometry.setValue(false);
  apply(*board, *edit);
  EXPECT_EQ(board->getAvailabilityMask(), electronicsMarket);
  EXPECT_FALSE(record.has(Change::geometry));
}

TEST_F(ObjectData, GoesBackToARecordedPlaceWithItsContent) {
  PRJAssembly board;
  PRJTransfObj* const block = board.addChild(std::make_unique<TestBlock>());
  LocationDataSet kept(&resolver);
  // Records the place before the turn. Applying this set later moves the board and its block back,
  // and the set returned then leads forward again.
  kept.setObjectRecord(&board, false);
  board.rotateAboutLine({1, 0, 0}, {0, 1, 0}, 30);
  const Transform3D turned = block->getGlobalTransform();
  const auto redo = apply(board, kept);
  EXPECT_EQ(block->getGlobalTransform(), Transform3D());
  EXPECT_TRUE(record.has(Change::geometry));
  apply(board, *redo);
  EXPECT_EQ(block->getGlobalTransform(), turned);
}

TEST_F(ObjectData, NotesAreMadeWhenThereIsText) {
  TestBlock block;
  auto edit = filled(block);
  edit->getNoteDataSet().note.setValue("");
  apply(block, *edit);
  EXPECT_EQ(block.getNotes(), nullptr);
  edit->getNoteDataSet().note.setValue("First\nsecond");
  const auto undo = apply(block, *edit);
  EXPECT_EQ(block.getNotes()->getText(), "First\nsecond");
  apply(block, *undo);
  // Undo empties the text but leaves the notes object, so getNotes() is not null here as it was
  // after the empty edit.
  EXPECT_EQ(block.getNotes()->getText(), "");
}

TEST_F(ObjectData, ActivationFollowsWhatTheClassAllows) {
  struct Fixed : TestBlock {
    bool canBeDeactivated() const override { return false; }
  } fixed;
  // Set by hand, since the class does not allow it. The edit asks for deactivation, yet the object
  // ends up active, which is recorded as a change of power but not of activation.
  fixed.state.deactivated = 1;
  LocationDataSet edit(&resolver);
  edit.deActivate.setValue(true);
  apply(fixed, edit);
  EXPECT_EQ(fixed.state.deactivated, 0u);
  EXPECT_TRUE(record.has(Change::power));
  EXPECT_FALSE(record.has(Change::activation));
}

TEST_F(ObjectData, TellsTheResolverWhatItAttached) {
  TestBlock block;
  auto edit = filled(block);
  edit->getAttachmentDataSet().material.setAttachment(&copper, false);
  edit->getAttachmentDataSet().thermal.setAttachment(&heat, false);
  apply(block, *edit);
  std::vector<std::string_view> operations;
  for (const auto& notice : resolver.notices) operations.push_back(notice.operation);
  // The material comes before the thermal attribute and has an extra notice of its own between
  // attaching and the general change.
  EXPECT_EQ(operations,
            (std::vector<std::string_view>{"notifyAttached", "notifyMaterialChange", "notifyAttributeChange",
                                           "notifyAttached", "notifyAttributeChange"}));
}

// Face 0 is the whole object, which takes all faces along.
TEST_F(ObjectData, TellsTheResolverWhatIsOnItsFaces) {
  const struct {
    int face;
    TestAttribute* chosen;
    const char* told;
  } edits[] = {{1, &paint, "1+"}, {0, nullptr, "0-"},           {0, nullptr, ""},
               {0, &paint, "0+"}, {1, &gold, "0-1+2+3+4+5+6+"}, {1, nullptr, "1-"}};
  // One block goes through all the edits, each starting from the state the last one left. Clearing
  // the whole takes face 1 along but tells just 0-, and a second clearing tells nothing. Gold on
  // face 1 then splits the whole: 0- and six faces attached.
  TestBlock block;
  for (const auto& [face, chosen, told] : edits) {
    auto edit = filled(block);
    AttachmentPropertyGroup& surface = edit->getAttachmentDataSet().surface;
    face == 0 ? surface.setAttachment(chosen) : surface.setMemberAttachment(face - 1, chosen);
    // Cleared after the set is filled, so that only notices from this apply are heard.
    resolver.notices.clear();
    apply(block, *edit);
    std::string heard;
    for (const auto& notice : resolver.notices) {
      if (notice.operation == "notifyAttached") heard += std::to_string(notice.face) + '+';
      if (notice.operation == "notifyDetached") heard += std::to_string(notice.face) + '-';
    }
    EXPECT_EQ(heard, told);
  }
}

TEST_F(ObjectData, OffersWhatItCarries) {
  struct MonitorPoint : TestBlock {
    MonitorPoint() : TestBlock("Point", TypeCode::monitorPoint) {}
    bool canBeDeactivated() const override { return false; }
  } point;
  TestBlock block;
  const auto set = filled(block), fixed = filled(point);
  AttachmentDataSet& attachments = set->getAttachmentDataSet();
  EXPECT_TRUE(attachments.surface.isMemberValid(5) && attachments.thermal.valid && attachments.gridConstraint.valid);
  // A block has six faces, members 0 to 5, so member 6 does not exist.
  EXPECT_FALSE(attachments.surface.isMemberValid(6) || attachments.surfaceExchange.valid || attachments.source.valid);
  EXPECT_FALSE(fixed->getAttachmentDataSet().gridConstraint.valid);
  EXPECT_EQ(set->deActivate.visibility, Visibility::shown);
  EXPECT_EQ(fixed->deActivate.visibility, Visibility::readOnly);
  // Where two sets disagree on visibility, shown wins over readOnly.
  fixed->merge(*set);
  EXPECT_EQ(fixed->deActivate.visibility, Visibility::shown);
}

TEST_F(ObjectData, ReportsNothingThatItDoesNotCarry) {
  PRJAssembly board;
  // Not filled from the board, so the set can hold attachments that an assembly does not carry.
  // They are dropped without a word to the record or the resolver.
  LocationDataSet edit(&resolver);
  edit.getAttachmentDataSet().thermal.setAttachment(&heat, false);
  edit.getAttachmentDataSet().surface.setAttachment(&paint);
  apply(board, edit);
  EXPECT_TRUE(record.getChangedAttributes().empty() && !record.has(Change::power));
  EXPECT_TRUE(resolver.notices.empty());
}

}  // namespace
