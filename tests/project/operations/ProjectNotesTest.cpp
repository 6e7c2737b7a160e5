/*
 * Exercises ProjectNotes, which reaches the notes of an owner through the serial of that owner.
 * The first test takes several kinds of owner through the same sequence of reading, setting,
 * appending and replacing. The second parks notes under a serial of their own until the owner has
 * joined the project, and then attaches them.
 */
#include <gtest/gtest.h>

#include "attributes/PRJMaterialP.h"
#include "geometry/PRJSolidCuboid.h"
#include "model/PRJNotes.h"
#include "project/operations/ProjectNotes.h"

namespace {

TEST(ProjectNotes, BelongToTheProjectToObjectsAndToAttributes) {
  Project project(Project::Roots::standard);
  ProjectNotes notes(project);
  PRJAssembly& root = *project.geometricModel.getRootAssembly();
  MaterialAttributeRecord record;
  // The last entry is a default serial. It leads to the root assembly, whose notes are checked
  // after the loop although its own serial is not in this list.
  const zynserial owners[] = {
      project.getSerial(),
      root.addChild(std::make_unique<PRJSolidCuboid>())->getSerial(),
      project.attributeLibrary.add(std::make_unique<PRJMaterialP>(initMaterialRecord(record, "Tin")))->getSerial(),
      {}};
  for (const zynserial& owner : owners) {
    std::string text = "before";
    // The serial starts with a value because a failed getNotesSerial has to clear it, whereas a
    // failed getNotesText leaves the text as it was.
    zynserial first{{1}}, second;
    EXPECT_EQ(notes.getNotesText(owner, text), 0);
    EXPECT_EQ(text, "before");
    EXPECT_EQ(notes.getNotesSerial(owner, first), 0);
    EXPECT_EQ(first, zynserial());
    EXPECT_EQ(notes.setNotesText(owner, "ab"), 1);
    EXPECT_EQ(notes.getNotesSerial(owner, first), 1);
    EXPECT_EQ(notes.appendNotesText(owner, "xy"), 1);
    EXPECT_EQ(notes.getNotesText(owner, text), 1);
    EXPECT_EQ(text, "abxy");
    // Setting a text again keeps the notes and their serial; attachNewNotes puts others in their
    // place.
    EXPECT_EQ(notes.setNotesText(owner, "new"), 1);
    notes.getNotesSerial(owner, second);
    EXPECT_EQ(second, first);
    EXPECT_EQ(notes.attachNewNotes(owner, "other"), 1);
    notes.getNotesSerial(owner, second);
    EXPECT_NE(second, first);
  }
  EXPECT_EQ(root.getNotes()->getText(), "other");
  EXPECT_EQ(notes.setNotesText({{7}}, "lost"), 0);
  EXPECT_TRUE(project.parkedNotes.empty());
}

TEST(ProjectNotes, WaitForAnOwnerThatIsNotThereYet) {
  Project project(Project::Roots::standard);
  ProjectNotes notes(project);
  EntityRecord record, taken;
  record.setName("Of a block");
  EXPECT_EQ(notes.createParkedNotes(record, "later"), 1);
  taken.serial = record.serial;
  EXPECT_EQ(notes.createParkedNotes(taken, "of a taken serial"), 0);
  std::string text;
  EXPECT_EQ(notes.getParkedNotesText(record.serial, text), 1);
  EXPECT_EQ(text, "later");

  auto block = std::make_unique<PRJSolidCuboid>();
  const zynserial owner = block->getSerial();
  // The block is not in the project yet, so this fails, and the notes must stay parked for the
  // second try. Once attached they are used up, and a further attempt for the project finds
  // nothing.
  EXPECT_EQ(notes.attachParkedNotes(owner, record.serial), 0);
  const PRJSolidCuboid& added = *project.geometricModel.getRootAssembly()->addChild(std::move(block));
  EXPECT_EQ(notes.attachParkedNotes(owner, record.serial), 1);
  EXPECT_EQ(added.getNotes()->getText(), "later");
  EXPECT_EQ(notes.attachParkedNotes(project.getSerial(), record.serial), 0);
  EXPECT_FALSE(project.getNotes());
  notes.createParkedNotes(taken, "never fetched");
}

}  // namespace
