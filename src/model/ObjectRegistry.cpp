/*
 * Keeps the map from serials to the objects of a tree, and beside it the serials in use, and tells
 * watchers what comes, goes or is renamed. add lists an object with its content, or takes back
 * what it had listed when one of them is refused. remove tells the watchers first and forgets the
 * object after that. While isMoving_ is set, objects stay listed and watchers get the calls for a
 * place instead.
 */
#include "model/ObjectRegistry.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <unordered_set>

#include "model/GeometrySearch.h"
#include "model/PRJComposite.h"

namespace {

bool hasPlace(const PRJTransfObj& object) {
  // One infinite or NaN number in the transform is enough for list to refuse the object.
  return std::ranges::all_of(object.getRelativeTransform().toPlainRecord(),
                             [](double number) { return std::isfinite(number); });
}

}  // namespace

// The destructor reaches into the tree again, so the tree has to outlive its watchers.
TreeWatcher::TreeWatcher(ObjectRegistry& tree) : tree_(tree) { tree_.watchers_.push_back(this); }
TreeWatcher::~TreeWatcher() { std::erase(tree_.watchers_, this); }

PRJTransfObj* ObjectRegistry::find(const ZYNSerial& serial) const {
  const auto found = objects_.find(serial);
  return found == objects_.end() ? nullptr : found->second;
}

void ObjectRegistry::takeSerial(PRJEntity& entity, TakenSerial& own) const {
  const bool isKnown = own.isIn(serials_, own.get());
  // A known entity whose present serial is taken gets its former one back, not a new one from the
  // loop below.
  if (isKnown && isTaken(entity.getSerial())) return entity.setSerial(own.get());
  while (isTaken(entity.getSerial())) entity.makeNewSerial();
  own.take(serials_, entity.getSerial());
  if (isKnown) return;
  for (TreeWatcher* const watcher : watchers_) watcher->join(entity);
}

// The address counts, not just the serial: an object refused because another has its serial is not
// listed, so forget leaves the other one alone.
bool ObjectRegistry::isListed(const PRJTransfObj& object) const { return find(object.getSerial()) == &object; }

void ObjectRegistry::giveFreeSerials(PRJTransfObj& object) const {
  // These serials are not entered in the registry here, so the set keeps two objects of the same
  // content from sharing one.
  std::unordered_set<ZYNSerial> given;
  for (PRJTransfObj* const one : withContent(object)) {
    while (isTaken(one->getSerial()) || !given.insert(one->getSerial()).second) one->makeNewSerial();
  }
}

std::vector<TakenSerial> ObjectRegistry::keepSerials(PRJTransfObj& object) const {
  const std::vector<PRJTransfObj*> all = withContent(object);
  std::vector<TakenSerial> kept(all.size());
  for (std::size_t i = 0; i < all.size(); ++i) kept[i].take(serials_, all[i]->getSerial());
  return kept;
}

bool ObjectRegistry::changeSerial(PRJTransfObj& object, const ZYNSerial& serial) {
  if (object.hasSerial(serial)) return true;
  // The new entry comes first, so a refusal leaves all as it was. The object gets the serial last,
  // because its old one is still needed to remove the old entry.
  if (!objects_.try_emplace(serial, &object).second) return false;
  serials_->add(serial);
  objects_.erase(object.getSerial());
  serials_->remove(object.getSerial());
  object.setSerial(serial);
  return true;
}

bool ObjectRegistry::add(PRJTransfObj& object) {
  if (isMoving_ && isListed(object)) return true;
  if (list(object)) return true;
  // list may have stopped halfway through the content; forget takes out what got in and passes
  // over the rest.
  forget(object);
  return false;
}

bool ObjectRegistry::list(PRJTransfObj& object) {
  if (!hasPlace(object) || !objects_.try_emplace(object.getSerial(), &object).second) return false;
  serials_->add(object.getSerial());
  PRJComposite* const composite = object.asComposite();
  if (!composite) return true;
  composite->registry_ = this;
  composite->modelChanged(this);
  return std::ranges::all_of(composite->children_, [this](const auto& child) { return list(*child); });
}

void ObjectRegistry::forget(PRJTransfObj& object) {
  if (!isListed(object)) return;  // nor is anything below it
  objects_.erase(object.getSerial());
  serials_->remove(object.getSerial());
  object.leaveGrid();
  PRJComposite* const composite = object.asComposite();
  if (!composite) return;
  composite->registry_ = nullptr;
  composite->modelChanged(nullptr);
  for (const auto& child : composite->children_) forget(*child);
}

void ObjectRegistry::entered(PRJTransfObj& object) const {
  for (TreeWatcher* const watcher : watchers_) isMoving_ ? watcher->enterPlace(object) : watcher->enter(object);
}

void ObjectRegistry::remove(PRJTransfObj& object) {
  if (!isListed(object)) return;
  // The watchers hear of it while the object can still be found by its serial, the latest watcher
  // first.
  for (TreeWatcher* const watcher : watchers_ | std::views::reverse) {
    isMoving_ ? watcher->leavePlace(object) : watcher->leave(object);
  }
  // add relies on this when the object arrives at its new place.
  if (!isMoving_) forget(object);
}

void ObjectRegistry::attributeLeaves(PRJProperty& attribute) const {
  for (TreeWatcher* const watcher : watchers_ | std::views::reverse) watcher->leaveList(attribute);
}

// What is on its way gets its name there.
void ObjectRegistry::renamed(PRJTransfObj& object) const {
  // An object on the move is still listed, so the missing parent is what shows that it has not
  // arrived.
  if (!isListed(object) || (isMoving_ && !object.getParent())) return;
  for (TreeWatcher* const watcher : watchers_) watcher->rename(object);
}
