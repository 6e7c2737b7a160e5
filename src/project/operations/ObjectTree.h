// Deletes, moves, replaces and takes apart for programs what stands in the project's tree, by serial; commands go by
// TreeChanges.h. Only what users have put into the Root Assembly can go; a refused change leaves the tree as it was.
// Groups that nobody is in any more are deleted with the last object of theirs. A block that loses its last hole
// becomes a plain one, unless it is a wall.
#pragma once

#include <memory>
#include <vector>

#include "project/operations/ProjectOperations.h"

class PRJProperty;

class ObjectTree : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;

  int deleteObject(const zynserial& serial);
  // Takes the object out and hands it over. What is not wanted any more goes through `deleteObjectTree`.
  std::unique_ptr<PRJTransfObj> removeObject(const zynserial& serial);
  int deleteObjectTree(std::unique_ptr<PRJTransfObj> object);

  // Under another parent, or to another place under its own. Positions count from 1; past the last it is the last.
  int reparentObject(const zynserial& serial, const zynserial& parent, uint32_t position, bool notify);

  // Puts an object of another type in the place of this one, which is deleted. It has the serial, the name and what the
  // ObjectRecord holds; between blocks with and without holes it has all that both can have. Null, and nothing has
  // changed: such an object cannot be made, or not stand there. Without `tellsAdded` the caller tells the observer.
  PRJTransfObj* convertObject(PRJTransfObj& object, uint32_t typeCode, bool tellsAdded = true);

  // Puts an assembly of plain objects in the place of a part, and describes it in the record. The attributes that were
  // made for it are in the library then, and at the end of the list.
  int decomposeObject(const zynserial& serial, ObjectRecord& record, std::vector<PRJProperty*>* attributes = nullptr);

  // As `ProjectGroups::add` finds it; without a group the object leaves the one that it is in.
  int setObjectBlockCorrection(const zynserial& serial, const EntityRecord& group);
  int setObjectHotAisle(const zynserial& serial, const EntityRecord& group);

 private:
  PRJTransfObj* findRemovable(const zynserial& serial) const;
  std::unique_ptr<PRJTransfObj> takeOut(PRJTransfObj& object);
  PRJTransfObj* replace(PRJTransfObj& object, std::unique_ptr<PRJTransfObj>& next);
  int setGroup(const zynserial& serial, GroupKind kind, const EntityRecord& group);
};
