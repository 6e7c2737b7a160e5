// The notes of a project and of all that is in it, for programs, by the serial of their owner: the project itself, an
// object, or an attribute of the library, in this order. The zero serial names the Root Assembly. Notes that come
// before their owner wait in the project under their own serial, and go with it when nobody fetches them.
//
// Without an owner nothing changes, and the answer is 0.
#pragma once

#include <string>
#include <string_view>

#include "project/operations/ProjectOperations.h"

class PRJNotes;
class PRJProperty;

class ProjectNotes : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;

  PRJNotes* getNotesBySerial(const zynserial& owner) const;  // null: none
  // 0 without notes; the serial is then null, and the text stays as it was.
  int getNotesText(const zynserial& owner, std::string& text) const;
  int getNotesSerial(const zynserial& owner, zynserial& notes) const;

  int attachNewNotes(const zynserial& owner, std::string_view text);  // in place of those that it has
  // The notes that the owner has keep their serial.
  int setNotesText(const zynserial& owner, std::string_view text);
  int appendNotesText(const zynserial& owner, std::string_view text);

  // The record gets the serial and the name of the notes. 0: there are notes of that serial, and they stay.
  int createParkedNotes(EntityRecord& record, std::string_view text);
  int getParkedNotesText(const zynserial& notes, std::string& text) const;
  int attachParkedNotes(const zynserial& owner, const zynserial& notes);

  // The same for an owner that is at hand.
  static int attachNewNotesTo(PRJEntity& owner, std::string_view text);
  static int getNotesTextOf(const PRJEntity& owner, std::string& text);
  static int setNotesTextOf(PRJEntity& owner, std::string_view text);

  PRJProperty* findAttributeBySerial(const zynserial& serial) const { return project.attributeLibrary.find(serial); }

 private:
  PRJEntity* findOwner(const zynserial& serial) const;
  int attach(PRJEntity& owner, std::unique_ptr<PRJNotes> notes);
};
