// How the geometry manager takes nodes out of the tree, brings them back and moves them.
#include <algorithm>
#include <cmath>
#include <optional>
#include <ranges>
#include <unordered_set>

#include "HostGeometryManager.h"
#include "LostTies.h"
#include "commands/NodeUtilities.h"
#include "files/NumberText.h"
#include "host/findings/Heat.h"
#include "smartparts/GOBlockWithHoles.h"
#include "zynscript/Command.h"

using zynguinodes::GuiNodeId;
using zynscript::note;

namespace {

// What a command keeps of a node that it deleted.
class NodeSnapshot final : public zyndata::DataSet {
 public:
  NodeSnapshot(GuiNodeId id, std::shared_ptr<TakenObject> object) : id(id), object(std::move(object)) {}
  // The copy shares the slot with the original, so both see whether the object is out or back.
  std::unique_ptr<DataSet> clone() const override { return std::make_unique<NodeSnapshot>(id, object); }
  void fillPropertySheet(zyndata::PropertySheet&) override {}

  GuiNodeId id;
  std::shared_ptr<TakenObject> object;
};

// What a command keeps of each node that it moved.
struct FormerStanding {
  // Handed to `changes_.move` again when the record is played back.
  std::shared_ptr<MovedObject> object;
  std::shared_ptr<Companions> made;  // by the move, for all of them; or null
};

constexpr const char *placeIsGone = "the place of deleted geometry is not there any more",
                     *placeOfMovedIsGone = "the place of moved geometry is not there any more";

}  // namespace

// Deleting, and the way back

bool HostGeometryManager::isFixed(const PRJTransfObj& object, const char* what) {
  // Only what stands below the root and is no wall is free. The root itself, walls and whatever
  // lies outside the root get the note.
  if (&object != &root_ && object.isSelfOrDescendantOf(root_) && !isWall(object)) return false;
  note(quoted(object) + " cannot be " + what);
  return true;
}

// What was taken along when its container was undone comes back with that, later than any step that is about it.
bool HostGeometryManager::canReturn(unsigned object) const {
  // An invalid serial means gone for good. An object that is in the project counts even if its
  // number is in `undone_`. One that is out counts only if it is not there: after a deletion it
  // can return by itself, after an undone creation it cannot.
  const ZYNSerial serial = project_.objects.serialOf(object);
  return !serial.isInvalid() && (project_.objects.find(serial) || !undone_.contains(object));
}

// Asked for all nodes before the first is taken out, so that a refusal here leaves the tree
// untouched. Ids that are out for good do not stand in the way of the others.
bool HostGeometryManager::canTakeOut(const Ids& ids) {
  return std::ranges::all_of(ids, [this](GuiNodeId id) {
    if (!canReturn(id)) return true;  // it is out for good
    auto* const node = nodes_.find(id);
    return canChange(node) && !isFixed(*node->getPrjTransfObj(), "deleted");
  });
}

bool HostGeometryManager::deleteNodes(const Ids& ids, DataSets* removed) { return takeOut(ids, removed, true); }

bool HostGeometryManager::undoCreateNodes(const Ids& ids, DataSets& removed) { return takeOut(ids, &removed, false); }

bool HostGeometryManager::undoCreateNodes(const ConstructionRecords& created) {
  Ids ids;
  for (const auto& record : created) ids.push_back(record->id);
  if (!canTakeOut(ids)) return false;
  const KeptSelection selection(*this);
  // The last one made goes first, since it may stand in one that was made before it.
  for (const auto& record : created | std::views::reverse) takeBack(static_cast<CreatedNode&>(*record));
  return true;
}

void HostGeometryManager::takeBack(CreatedNode& created) {
  // Its container has taken it along already, and brings it back as well.
  if (isOutWithAnother(created.id)) return;
  takeOut(created.id, false);
  changes_.returnForm(created.otherBlock);  // it is plain again, unless others have made holes in it
}

// From the back, where it costs least.
bool HostGeometryManager::takeOut(const Ids& ids, DataSets* removed, bool isDeletion) {
  if (!canTakeOut(ids)) return false;
  const KeptSelection selection(*this);
  DataSets taken;
  for (const GuiNodeId id : ids | std::views::reverse) {
    // When a container and its content are both deleted and the container goes first, the content
    // is out with it by now. It needs no snapshot of its own, since that of the container holds
    // it.
    if (isOutWithAnother(id)) continue;
    if (auto object = takeOut(id, isDeletion)) {
      taken.push_back(std::make_unique<NodeSnapshot>(id, std::move(object)));
      continue;
    }
    note(quoted(objectOf(*nodes_.find(id))) + " is needed where it stands");
    // `taken` runs from the back: if 3 and 2 of the ids 1, 2, 3 are out and 1 is refused, it holds
    // 3, 2. Reversed, it brings back 2 and then 3, the opposite of how they went.
    std::ranges::reverse(taken);
    createNodes(taken);
    return false;
  }
  // Told in a loop of its own, after all are out: a refusal halfway would have brought everything
  // back, and no tie would be lost.
  for (const auto& data : taken) {
    if (isDeletion) tellLostTies(project_, *dynamic_cast<NodeSnapshot&>(*data).object);
  }
  if (removed) std::ranges::move(taken | std::views::reverse, std::back_inserter(*removed));
  return true;
}

std::shared_ptr<TakenObject> HostGeometryManager::takeOut(GuiNodeId id, bool isDeletion) {
  // A slot that some command still holds is used again, so that all who keep this node share one
  // state. The map itself does not keep it alive; when no command holds it any more, a new one is
  // made.
  std::shared_ptr<TakenObject> taken = slots_[id].lock();
  if (!taken) taken = std::make_shared<TakenObject>();
  auto* const node = nodes_.find(id);
  if (node && !changes_.take(objectOf(*node), *taken, isDeletion)) return nullptr;
  slots_[id] = taken;
  // There is nothing to take from the tree. Parent 0 without an object is what `letGo` recognizes
  // later as gone for good.
  if (!node) {
    taken->parent = 0;
    taken->copies.takeOut(project_);
  }
  std::vector<unsigned> gone;  // with its content
  for (const TakenSerial& one : taken->serials) gone.push_back(one.number());
  if (isDeletion) {
    // A deletion lifts the mark of an earlier undo, so that `canReturn` holds for these objects
    // again. What had come along with them stays in the project.
    for (const unsigned number : gone) undone_.erase(number);
    return taken;
  }
  undone_.insert(gone.begin(), gone.end());
  // Without a node the slot need not list the object itself, yet its companions are filed under
  // its number.
  if (!node) gone.push_back(id.number);
  for (const unsigned number : gone) taken->along.addThoseOf(number, companions_);
  taken->along.takeOut(project_);
  return taken;
}

HostGeometryManager::KeptSelection::KeptSelection(HostGeometryManager& manager) : manager_(manager) {
  // Ids are kept rather than pointers, since the nodes may be gone when the command ends. The
  // manager's own selection is empty meanwhile.
  for (const auto* node : std::exchange(manager.selection_, {})) ids_.push_back(node->getId());
}

// Runs on every way out of the command, also after a refusal. Ids that have no node by then are
// dropped.
HostGeometryManager::KeptSelection::~KeptSelection() {
  Nodes nodes;
  for (const GuiNodeId id : ids_) {
    if (auto* const node = manager_.nodes_.find(id)) nodes.push_back(node);
  }
  manager_.select(std::move(nodes));
}

bool HostGeometryManager::createNodes(const ConstructionRecords& created, const std::string&) {
  const KeptSelection selection(*this);
  // Counts what is back, and is also the index of the next record. If the third of five fails, it
  // is 2, and the records 1 and 0 are taken back, in that order; the failing one is not.
  std::size_t count = 0;
  while (count < created.size() && bringBack(static_cast<CreatedNode&>(*created[count]))) ++count;
  if (count == created.size()) return true;
  while (count-- > 0) takeBack(static_cast<CreatedNode&>(*created[count]));
  note(placeIsGone);
  return false;
}

bool HostGeometryManager::letGo(TakenObject& taken) {
  // Two cases: the object is kept, but what it stood in cannot return, or the object was gone
  // already when it was to be taken out. Only the first is news to the user, so only that gets a
  // note.
  const bool isPlaceGone = taken.object && !canReturn(taken.parent);
  const bool wasGone = !taken.object && taken.parent == 0;
  if (!isPlaceGone && !wasGone) return false;
  if (isPlaceGone) note(placeIsGone);
  // Has to come before the reset, which drops the list of what came along.
  taken.along.bringBack(project_);  // others may use it
  taken = {};
  return true;
}

// A block has room for holes again, also when this one is gone: steps that follow were made in such a block.
bool HostGeometryManager::bringBack(CreatedNode& created) {
  const bool isGone = letGo(*created.object);
  changes_.returnForm(created.otherBlock);
  // What is gone for good counts as done, so that the command goes on with its other nodes.
  return isGone || bringBack(*created.object);
}

bool HostGeometryManager::createNodes(const DataSets& removed) {
  const KeptSelection selection(*this);
  std::vector<const NodeSnapshot*> returned;
  for (const auto& data : removed) {
    const auto& snapshot = dynamic_cast<const NodeSnapshot&>(*data);
    // Passed over and not listed in `returned`, so the way back below does not touch it.
    if (letGo(*snapshot.object)) continue;
    if (bringBack(*snapshot.object)) {
      returned.push_back(&snapshot);
      continue;
    }
    note(placeIsGone);
    // All or nothing: those that came back in this call go out again, the last one first.
    for (const NodeSnapshot* const one : returned | std::views::reverse) takeOut(one->id, true);
    return false;
  }
  for (const NodeSnapshot* const one : returned) one->object->block = {};
  return true;
}

bool HostGeometryManager::bringBack(TakenObject& taken) {
  isStateCurrent_ = false;
  return changes_.bringBack(taken);
}

bool HostGeometryManager::decomposeNode(zyncoreinterface::GuiInterface& node, DataSets& source, GuiNodeId& result,
                                        Ids&) {
  // Geometry of another class and a part that yields no assembly end in the same note.
  auto* const part = dynamic_cast<GOGenericObject*>(&objectOf(node));
  GOGenericObject::Pieces pieces = part ? part->decompose() : GOGenericObject::Pieces();
  if (!pieces.assembly) {
    note(quoted(objectOf(node)) + " cannot be taken apart");
    return false;
  }
  const PRJComposite& parent = *part->getParent();
  if (!parent.canContainType(pieces.assembly->getTypeCode())) {  // as a board, which takes components alone
    note(quoted(parent) + " cannot contain the pieces of " + quoted(*part));
    return false;
  }
  const GuiNodeId id = node.getId();
  if (!canTakeOut({id})) return false;
  if (part->getTypeCode() == TypeCode::smartAssembly) {
    for (const auto& child : part->userChildren()) noteOwnAttributes(*child, "");  // of which a copy stays
  }
  const KeptSelection selection(*this);
  // Name and heat are read while the part still stands in the tree, as the messages below need
  // them after it has been taken out.
  const std::string name = quoted(*part);
  const double watts = Heat(*part).of(*part);
  std::shared_ptr<TakenObject> taken = takeOut(id, true);
  // Set up after the part is out and before the pieces come in, so that it covers what comes with
  // the pieces.
  Newcomers came(project_);
  PRJTransfObj& assembly = *changes_.insertPieces(pieces, *taken);
  const double left = Heat(assembly).of(assembly);
  constexpr double rounding = 1e-4;  // each piece has its heat in single precision
  // The margin grows with the heat. At 100 W it is 0.01 W, so 99.995 W passes silently and 99.98 W
  // is told. A part without heat has no margin.
  if (std::abs(left - watts) > rounding * std::abs(watts)) {
    note(name + " gave off " + shownNumber(watts) + " W, and its pieces " + shownNumber(left) + " W");
  }
  tellLostTies(project_, *taken);
  result = idOf(assembly);
  cameWith(result, came.numbers);
  // Kept like a deletion, so `createNodes` can bring the undivided part back from it.
  source.push_back(std::make_unique<NodeSnapshot>(id, std::move(taken)));
  return true;
}

// Moving

std::vector<HostGeometryManager::FormerPlace> HostGeometryManager::placesOf(const Nodes& nodes) {
  Nodes topmost;
  zyncmd::filterTopmostNodes(nodes, topmost);
  std::vector<FormerPlace> places;
  for (auto* node : topmost) {
    PRJTransfObj& object = objectOf(*node);
    places.push_back({object.computeGlobalExtentBox(), materialFromAround(object)});
  }
  return places;
}

bool HostGeometryManager::moveGeometryNodes(const Nodes& nodes, zyninterface::GuiCompositeNodeInterface& parent,
                                            int row, MoveRecords& moved) {
  Nodes topmost;
  zyncmd::filterTopmostNodes(nodes, topmost);
  if (topmost.empty() || !parent.canAcceptNodes(topmost)) return false;
  const std::size_t last = parent.getPrjTransfObj()->asComposite()->userChildren().size();
  // A negative row and one beyond the end both mean the end. With 5 children, -1 and 9 give 5.
  const std::size_t first = row < 0 ? last : std::min<std::size_t>(static_cast<std::size_t>(row), last);
  MoveRecords places;
  // Listed from the back: A, B and C dropped at row 2 become C to 4, B to 3, A to 2.
  for (std::size_t i = topmost.size(); i-- > 0;) places.push_back({topmost[i]->getId(), parent.getId(), first + i});
  Ids ids;
  for (const auto* node : topmost) ids.push_back(node->getId());
  // Has to be read before the move, which may change both the box and the material from around.
  const std::vector<FormerPlace> former = placesOf(topmost);
  if (!moveGeometryNodes(places, moved)) return false;
  noteOtherPlaces(ids, former);
  return true;
}

bool HostGeometryManager::promoteNode(zyncoreinterface::GuiInterface& node, MoveRecords& moved) {
  PRJComposite* const parent = objectOf(node).getParent();
  PRJComposite* const above = parent ? parent->getParent() : nullptr;
  if (!above) {
    note(quoted(objectOf(node)) + " stands at the top already");
    return false;
  }
  // Sibling positions count from 1 and rows from 0, so the position of the parent is the row right
  // behind it. A parent that is the second child has position 2, and the node goes to row 2.
  return moveGeometryNodes({&node}, compositeNodeOf(*above), static_cast<int>(parent->getSiblingPosition()), moved);
}

bool HostGeometryManager::demoteNode(zyncoreinterface::GuiInterface& node, MoveRecords& moved) {
  const PRJTransfObj& object = objectOf(node);
  // Searches backwards from the nearest sibling: from position 4 it tries 3, 2 and 1. The first
  // that can contain the node takes it at its end.
  for (uint32_t position = object.getSiblingPosition(); position > 1; --position) {
    PRJTransfObj& sibling = *object.getParent()->findChildByPosition(position - 1);
    if (!sibling.asComposite() || !sibling.canContainType(object.getTypeCode())) continue;
    return moveGeometryNodes({&node}, compositeNodeOf(*sibling.asComposite()), -1, moved);
  }
  note("nothing before " + quoted(object) + " can contain it");
  return false;
}

zyninterface::GuiCompositeNodeInterface& HostGeometryManager::compositeNodeOf(const PRJComposite& object) const {
  return dynamic_cast<zyninterface::GuiCompositeNodeInterface&>(*nodes_.nodeOf(object));
}

bool HostGeometryManager::canMove(const MoveRecords& moved) {
  // Filled completely before any target is looked at, since a target must lie outside everything
  // that moves, not just its own node.
  std::unordered_set<const zynguinodes::GuiNode*> moving;
  for (const auto& record : moved) {
    auto* const node = nodes_.find(record.node);
    if (!canChange(node) || isFixed(objectOf(*node), "moved")) return false;
    moving.insert(node);
  }
  std::optional<GuiNodeId> fitting;  // many go to one place
  for (const auto& record : moved) {
    if (record.parent == fitting) continue;
    const zynguinodes::GuiNode* around = nodes_.find(record.parent);
    const bool isThere = around != nullptr;
    while (around && !moving.contains(around)) around = around->getParent();
    // The climb from the target ended at the top without meeting a moving node. Had A been meant
    // for its own child B, it would have stopped at A. That and a missing target get the same
    // note.
    if (isThere && !around) {
      fitting = record.parent;
      continue;
    }
    note(placeOfMovedIsGone);
    return false;
  }
  return true;
}

// What is gone for good is passed over, as is what has lost its place: their records go back and forth as they are.
bool HostGeometryManager::moveGeometryNodes(const MoveRecords& records, MoveRecords& back) {
  const auto standingIn = [](const auto& record) { return std::any_cast<FormerStanding>(&record.standing); };
  // A first move has records without a former standing, and the cast gives null for them. The last
  // record will do, since one move shares its companions among all, and records that were passed
  // over stand in front.
  const auto* const last = records.empty() ? nullptr : standingIn(records.back());
  std::shared_ptr<Companions> made = last ? last->made : nullptr;
  MoveRecords moved;
  for (const auto& record : records) {
    const bool isThere = canReturn(record.node), hasPlace = canReturn(record.parent);
    (isThere && hasPlace ? moved : back).push_back(record);
    if (!isThere || hasPlace) continue;
    note(placeOfMovedIsGone);
    for (const auto& [copy, original] : standingIn(record)->object->attributes) {
      cameWith(record.node, {copy});  // since it cannot go with the move any more
    }
  }
  if (!canMove(moved)) return false;
  const KeptSelection selection(*this);
  // Parent and position together tell whether an object has moved. They are noted before the move
  // and compared after it.
  const auto standsAt = [](const PRJTransfObj* object) {
    return std::pair(object->getParent(), object->getSiblingPosition());
  };
  std::vector<const PRJTransfObj*> objects;
  std::vector<decltype(standsAt(nullptr))> present;
  std::vector<ObjectPlace> places;
  objects.reserve(moved.size()), present.reserve(moved.size()), places.reserve(moved.size());
  for (const auto& record : moved) {
    present.push_back(standsAt(objects.emplace_back(&objectOf(*nodes_.find(record.node)))));
    const PRJTransfObj& parent = objectOf(*nodes_.find(record.parent));
    const auto* const former = standingIn(record);
    places.push_back({objects.back()->getSerial(), parent.getSerial(), record.row, former ? former->object : nullptr});
  }
  // Companions that are out mean that the move was undone and is now made again. They have to be
  // in the project before the objects move.
  const bool wasUndone = made && made->areOut();
  if (wasUndone) made->bringBack(project_);
  // Put back if every object ends up where it stood, so that a drop on its own place does not
  // count as a change.
  const ProjectState state = project_.state;
  Companions copies;
  const std::vector<ObjectPlace> before = changes_.move(places, copies);
  // `move` hands back one former place for each object moved; fewer than asked for means that it
  // failed.
  const bool isDone = before.size() == moved.size();
  const bool isSame = isDone && std::ranges::equal(objects, present, {}, standsAt);
  if (isSame) project_.state = state;
  // Companions belong in the project just while the move stands. Made again with success, they
  // stay; if that fails, they go out again. An undo that succeeds takes them out, and one that
  // fails leaves them in.
  if (made && wasUndone != isDone) made->takeOut(project_);
  if (isSame) return true;
  if (!made && !copies.all.empty()) made = std::make_shared<Companions>();
  if (made) made->all.merge(copies.all);
  back.reserve(back.size() + before.size());
  for (std::size_t i = 0; i < before.size(); ++i) {
    const auto& [serial, parent, row, object] = before[i];
    // Saves the search for the parent's node. The first round has to search in any case, since
    // `back` may end with a record that was passed over.
    const bool isSameParent = i > 0 && parent == before[i - 1].parent;  // many come from one
    const GuiNodeId around = isSameParent ? back.back().parent : idOf(*project_.objects.find(parent));
    back.push_back({moved[i].node, around, *row, FormerStanding{object, made}});
  }
  isStateCurrent_ = false;
  if (!isDone) note("it cannot be moved there");
  return isDone;
}
