// How the geometry manager copies what there is: through the clipboard, in patterns, and moved or turned.
#include <algorithm>
#include <ranges>

#include "HostGeometryManager.h"
#include "LostTies.h"
#include "commands/NodeUtilities.h"
#include "data/TypeCode.h"
#include "datasets/PatternDataSet.h"
#include "model/GeometrySearch.h"
#include "project/operations/GeometryTypes.h"
#include "smartparts/electronics/SmartAssembly.h"
#include "zynscript/Command.h"

using zynguinodes::GuiNodeId;
using zynscript::note;

namespace {

// A hole stays in the depth of its block, and a component on its board, wherever a copy of it should stand.
bool isSamePlace(const PRJTransfObj& original, const PRJTransfObj& copy) {
  // The copy stands under the same parent as the original, so equal relative transforms mean that
  // the move had no effect on it.
  return copy.getRelativeTransform() == original.getRelativeTransform();
}

void noteSamePlace(const std::vector<std::string>& copies) {
  if (copies.empty()) return;
  note(listNames(copies) + (copies.size() == 1 ? " stands" : " stand") + " in the same place as the original");
}

}  // namespace

// A smart assembly gives each of its copies attributes of their own, in place of those that hang on its content.
void HostGeometryManager::noteOwnAttributes(PRJTransfObj& original, const char* who) {
  const auto isCopied = [this](const auto& attached) {  // and was one that users can change
    const PRJProperty* const attribute = project_.attributeLibrary.find(attached.entity->getSerial());
    return attribute && attribute == attached.entity && !attribute->isBuiltIn();
  };
  const auto hasAttributes = [&](PRJTransfObj* object) {
    return std::ranges::any_of(attachmentHoldersOf(*object), [&](const PRJEntity* holder) {
      return std::ranges::any_of(holder->attachments().getOwn(), isCopied);
    });
  };
  // One note for each original is enough, so the search ends at the first smart assembly that
  // qualifies.
  for (PRJTransfObj* const object : withContent(original)) {
    const bool isSmart = object->getTypeCode() == TypeCode::smartAssembly;
    // The list begins with the object itself. It is dropped because just the attributes on the
    // content are replaced, and those on the assembly are not.
    if (!isSmart || std::ranges::none_of(withContent(*object) | std::views::drop(1), hasAttributes)) continue;
    note(who + quoted(*object) + " has attributes of its own: changes of the present ones do not reach it");
    return;
  }
}

// When an assembly and a block inside it are both chosen, the block already comes with the
// assembly and would otherwise be copied twice. The clones are detached, so later edits of the
// originals do not reach them.
HostGeometryManager::Copies HostGeometryManager::copiesOf(const Nodes& nodes) {
  Nodes topmost;
  zyncmd::filterTopmostNodes(nodes, topmost);
  Copies copies;
  for (auto* node : topmost) copies.emplace_back(objectOf(*node).clone(), project_);
  return copies;
}

// Both checks come before the clipboard is touched, so what was copied earlier survives their
// refusal. Ids without a node are passed over.
bool HostGeometryManager::cutNodes(const Ids& ids, DataSets& removed) {
  if (!canTakeOut(ids)) return false;
  Nodes nodes;
  for (const GuiNodeId id : ids) {
    if (auto* const node = nodes_.find(id)) nodes.push_back(node);
  }
  if (!canCopy(nodes)) return false;
  clipboard_ = copiesOf(nodes);
  // Has to be read while the nodes are still in the model, since deleting them takes away their
  // surroundings.
  takenFrom_ = placesOf(nodes);
  return deleteNodes(ids, &removed);
}

// Stops at the first node that cannot be copied. An empty list passes, which leaves the clipboard
// empty, and a later paste then says that nothing was copied.
bool HostGeometryManager::canCopy(const Nodes& nodes) {
  return std::ranges::all_of(nodes, [this](auto* node) {
    PRJTransfObj& object = objectOf(*node);
    const bool hasCopies = object.getTypeCode() != TypeCode::initialSubDomain;  // which the project alone makes
    if (!hasCopies) note(quoted(object) + " cannot be copied");
    if (!hasCopies || isFixed(object, "copied")) return false;
    noteOwnAttributes(object);
    return true;
  });
}

bool HostGeometryManager::copyNodes(const Nodes& nodes) {
  if (!canCopy(nodes)) return false;
  clipboard_ = copiesOf(nodes);
  takenFrom_ = placesOf(nodes);
  // The originals stay where they are, so a pasted copy is not reported as having moved. Without a
  // box, noteOtherPlaces skips that comparison but still checks the material.
  for (FormerPlace& place : takenFrom_) place.box = {};
  return true;
}

// Each target gets clones of its own, so the clipboard keeps its content and can be pasted again.
bool HostGeometryManager::pasteNodes(const Nodes& targets, Ids& created) {
  const std::size_t first = created.size();
  std::vector<Copies> copies(targets.size());
  for (Copies& ofTarget : copies) {
    for (const DetachedObject& original : clipboard_) ofTarget.push_back(original.clone());
  }
  if (!paste(std::move(copies), targets, created)) return false;
  // The new ids lie target by target, in the order of the clipboard. With 2 objects and 3 targets,
  // 6 ids are added and the groups begin at first, first + 2 and first + 4. Without the check for
  // an empty list the step would be 0 and the loop would not end.
  for (std::size_t i = first; !takenFrom_.empty() && i < created.size(); i += takenFrom_.size()) {  // in each target
    const auto begin = created.begin() + static_cast<std::ptrdiff_t>(i);
    noteOtherPlaces({begin, begin + static_cast<std::ptrdiff_t>(takenFrom_.size())}, takenFrom_);
  }
  return true;
}

// Both lists run in parallel: former[i] describes the place that moved[i] had before.
void HostGeometryManager::noteOtherPlaces(const Ids& moved, const std::vector<FormerPlace>& former) {
  std::vector<std::string> names;
  WithoutMaterial without;
  for (std::size_t i = 0; i < moved.size(); ++i) {
    PRJTransfObj& object = objectOf(*nodes_.find(moved[i]));
    const ZYNDoubleBox box = object.computeGlobalExtentBox();
    const auto& [formerBox, material] = former[i];
    // Extents are compared in global coordinates, so an object under another parent that still
    // fills the same space is not named.
    if (box.valid && formerBox.valid && !box.equals(formerBox)) names.push_back(quoted(object));
    if (!material.empty() && materialFromAround(object) != material) without[material].push_back(quoted(object));
  }
  tellWithoutMaterial(without);
  if (names.empty()) return;
  const bool isOne = names.size() == 1;
  note(listNames(names) +
       (isOne ? " stands elsewhere now: its position counts" : " stand elsewhere now: their positions count") +
       " from " + quoted(*objectOf(*nodes_.find(moved.front())).getParent()));
}

// The name is made free while the copy is still detached, and lost attachments are replaced before
// the object enters the tree. The watch for newcomers starts first, so that it covers what both
// the release and the replacement add to the project.
GuiNodeId HostGeometryManager::insertCopy(DetachedObject copy, PRJComposite& parent, std::size_t row) {
  Newcomers came(project_);
  nodes_.makeNameFree(*copy, parent);
  std::vector<LostAttachment> lost;
  std::unique_ptr<PRJTransfObj> object = copy.release(project_, &lost);
  if (!lost.empty()) replaceLost(*object, parent, lost);
  return insert(object, parent, row, came);
}

// Needs one set of copies for each target, in the same order. No targets means no sets, which ends
// in the note as well.
bool HostGeometryManager::paste(std::vector<Copies> copies, const Nodes& targets, Ids& created, int wantedRow) {
  if (copies.empty() || copies.front().empty()) {
    note("nothing was copied");
    return false;
  }
  // All types are checked before the first insertion, so a refusal leaves the model as it was. The
  // first set speaks for the others, which must hold the same types.
  for (const DetachedObject& copy : copies.front()) {
    if (!canStandAt(targets, (*copy).getTypeCode())) return false;
  }
  // Copies that come to stand under the same parent share one entry through the whole loop.
  std::map<const PRJComposite*, PropertyCopies> attributes;  // by the parent
  for (std::size_t i = 0; i < targets.size(); ++i) {
    std::size_t behind = 0;
    for (DetachedObject& copy : copies[i]) {
      auto [parent, row] = placeAt(objectOf(*targets[i]), (*copy).getTypeCode());
      const bool isInside = parent == &objectOf(*targets[i]);
      if (isInside && wantedRow >= 0) row = static_cast<std::size_t>(wantedRow);
      // Keeps the copies in order where the row is a fixed one. With a wanted row of 2, three
      // copies go to rows 2, 3 and 4; at the same row each would push the one before it aside. A
      // wanted row counts just for copies that go inside the target.
      if (!isInside || wantedRow >= 0) row += behind++;
      const GuiNodeId id = insertCopy(std::move(copy), *parent, row);
      Companions along;
      changes_.leaveAttributes(objectOf(*nodes_.find(id)), attributes[parent], along);
      cameWith(id, std::move(along.all));
      created.push_back(id);
    }
  }
  return true;
}

// Each copy stands behind its original.
bool HostGeometryManager::transformCreateNodes(const Nodes& sources, zyninterface::AbstractCopyCreateItem& item,
                                               Ids& copies) {
  if (!canCopy(sources)) return false;
  std::vector<std::string> inPlace;
  for (auto* source : sources) {
    PRJTransfObj& original = objectOf(*source);
    const GuiNodeId id = insertCopy({original.clone(), project_}, *original.getParent(), original.getSiblingPosition());
    item.applyTransformation(*nodes_.find(id));
    const PRJTransfObj& object = *nodes_.find(id)->getPrjTransfObj();
    // Told after the transformation, so that the state learns of the place where the copy ends up.
    project_.state.changed(object);
    if (isSamePlace(original, object)) inPlace.push_back(quoted(object));
    copies.push_back(id);
  }
  noteSamePlace(inPlace);
  return true;
}

// Both counts include the original: 3 by 2 gives a pattern of 6, for which 5 copies are made. The
// checks all come before the first insertion.
bool HostGeometryManager::patternNode(zyncoreinterface::GuiInterface& node, const zyndata::PatternDataSet& pattern,
                                      Ids& copies) {
  constexpr int64_t mostCopies = 100'000;
  PRJTransfObj& original = objectOf(node);
  if (!canCopy({&node})) return false;
  struct Row {
    int64_t count;
    Vector3D pitch;
  };
  const auto rowOf = [](const zyndata::PatternDataSet::Pattern_Dir& along) {
    const unsigned direction = along.direction.getStoredModelValue();  // positive and negative x, y and z in turn
    Vector3D pitch;
    // Halving the direction gives the axis and its remainder the sign. Direction 3 gives axis 1
    // with remainder 1, so the pitch points along negative y.
    pitch[static_cast<int>(direction / 2)] = direction % 2 == 0 ? along.pitch.value : -along.pitch.value;
    return Row{along.copies.value, pitch};
  };
  const Row first = rowOf(pattern.first), second = rowOf(pattern.second);
  for (const Row& row : {first, second}) {
    // A row of one copy never uses its pitch, so it may be zero.
    if (row.count == 1 || row.pitch != Vector3D()) continue;
    note("without a pitch all copies would stand in one place");
    return false;
  }
  const int64_t count = first.count * second.count;
  if (count == 1 || count > mostCopies) {
    note(count == 1 ? "a pattern needs more than one copy" : "a pattern has at most 100000 copies");
    return false;
  }
  // Taken once, before anything is inserted. Each copy is a clone of this one, so its shift counts
  // from the original and does not add up from copy to copy.
  const DetachedObject copy(original.clone(), project_);
  PRJComposite& parent = *original.getParent();
  std::size_t row = original.getSiblingPosition();
  std::vector<std::string> inPlace;
  // Position 0 is that of the original, so the copies begin at 1.
  for (int64_t i = 1; i < count; ++i) {
    const GuiNodeId id = insertCopy(copy.clone(), parent, row++);
    PRJTransfObj& object = *nodes_.find(id)->getPrjTransfObj();
    // The first direction runs fastest. With 3 along the first, copy 4 has remainder 1 and
    // quotient 1, and so stands one pitch along each direction.
    object.translate(first.pitch * static_cast<double>(i % first.count) +
                     second.pitch * static_cast<double>(i / first.count));
    project_.state.changed(object);
    if (isSamePlace(original, object)) inPlace.push_back(quoted(object));
    copies.push_back(id);
  }
  noteSamePlace(inPlace);
  return true;
}
