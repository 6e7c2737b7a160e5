// The changes of the project's tree: an object comes in, goes, moves, or makes room for another one of its serial. Each
// marks the project and hands back what a command needs to undo it. What may stand where is asked before; should a
// parent refuse all the same, nothing has changed.
#pragma once

#include <cstddef>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "model/AttachmentTable.h"
#include "project/operations/Companions.h"
#include "project/operations/ProjectOperations.h"
#include "smartparts/GOGenericObject.h"

class PRJProperty;

// The form that a block had before it got holes, or lost its last one, and the way back to that block.
struct FormerBlock {
  unsigned block = 0;     // its number (ObjectRegistry)
  DetachedObject form{};  // none: it has had no other
  explicit operator bool() const { return static_cast<bool>(form); }
};

// An object that was taken out, with the way back to its place.
struct TakenObject {
  unsigned parent = 0;  // its number
  std::size_t row = 0;
  DetachedObject object;                    // none while it stands in the model
  std::vector<TakenSerial> serials;         // of the object and all below it, while it is here
  std::vector<SolverControls::Stop> stops;  // of the solver, at its monitor points
  FormerBlock block;                        // that became a plain one when this, its last hole, was deleted
  Companions copies;                        // of attributes that it used and that its place lacked when it came back
  Companions along;                         // what came into the project with it, and is out as long as it is
};

// By their numbers: each attribute that was hung on an object in place of another one, and that other one.
using ReplacedAttributes = std::map<unsigned, unsigned>;

// How an object stands in its parent. Blocks fit their holes to themselves, and boards their components, so what
// follows from the parent alone is left out, such as the depth of a hole.
struct Standing {
  Transform3D transform;
  int collapsedTo = 0, collapseDirection = 1;
  int holeAxis = 0;  // of the block around a hole
  // Of a component, which a board exchanges.
  float length = 0, width = 0, pitchInX = 0, pitchInY = 0;
  int32_t numberInX = 1, numberInY = 1;
  friend bool operator==(const Standing&, const Standing&) = default;
};

// What a move keeps of an object for the way back: it stands again as `before`, unless others have changed it since
// `after`.
struct MovedObject {
  Standing before, after;
  ReplacedAttributes attributes{};  // when it left the smart assembly that keeps them, or came back there
  FormerBlock block{};              // that was plain, and made way for this hole
};

struct ObjectPlace {
  ZYNSerial object, parent;
  std::optional<std::size_t> row;          // none: the last, under a name that no other child has
  std::shared_ptr<MovedObject> back = {};  // on the way back
};

class TreeChanges : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;

  // Rows count from 0; past the last child it is the last. Null: the parent refuses it.
  PRJTransfObj* insert(std::unique_ptr<PRJTransfObj>& object, PRJComposite& parent, std::size_t row);
  PRJTransfObj* insert(DetachedObject& object, PRJComposite& parent, std::size_t row);

  // False: its parent cannot do without it. The last hole of a block turns that into a plain one, if asked to.
  bool take(PRJTransfObj& object, TakenObject& taken, bool closesBlocks = true);
  PRJTransfObj* bringBack(TakenObject& taken);  // null: its place is gone

  // A hole can be made in a plain block, which makes way for one with holes.
  static bool makesRoomFor(uint32_t type, const PRJTransfObj& parent);
  // A plain block for one with holes, or the other way round, under the same serial and name.
  static std::unique_ptr<PRJTransfObj> otherFormOf(const PRJTransfObj& block);
  // Puts the other form of a block in its place, with all that the block has by now. If `former` has a form that covers
  // the same space and is turned the same way, that one is used again, since it knows its place to the last bit and the
  // direction of its holes. `former` then gets the form that was replaced.
  PRJTransfObj& changeForm(PRJTransfObj& block, FormerBlock& former);
  // Gives the block its former form back, unless it has that by now, or has holes in it.
  void returnForm(FormerBlock& former);

  // Puts the assembly that a part was taken apart into in its place, and the attributes made for it in the library.
  PRJTransfObj* insertPieces(GOGenericObject::Pieces& pieces, const TakenObject& part,
                             std::vector<PRJProperty*>* attributes = nullptr);

  // Takes all objects out, and then puts them in from the last to the first. Answers where they stood before. Where a
  // parent refuses one of them, all stay where they were, and the answer is empty.
  std::vector<ObjectPlace> move(const std::vector<ObjectPlace>& places, Companions& made);

  // An object uses attributes of the library and of the smart assemblies around it. When it has left an assembly, this
  // puts copies in the library in place of the attributes that the assembly keeps, and adds them to `made`. Objects
  // that go to the same place together share `copies`, and so get one copy of each.
  ReplacedAttributes leaveAttributes(PRJTransfObj& object, PropertyCopies& copies, Companions& made);

 private:
  std::vector<ObjectPlace> moveTogether(const std::vector<ObjectPlace>& places, Companions& made);
  void standAgain(PRJTransfObj& object, const Standing& standing);  // unless the holes there go another way by now
  void hangAgain(PRJTransfObj& object, const ReplacedAttributes& attributes);
};
