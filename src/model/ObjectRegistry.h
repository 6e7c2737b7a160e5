// What stands in the project's model, by serial: an object is here from the moment it joins the tree until it leaves,
// so that it is found without a walk. The composites of the tree ask here before they take an object, and whoever
// follows the tree hears of each that comes, goes, moves or gets another name. What a part generates for itself is not
// listed. The serials of the project's attributes and groups are noted here, too: a new thing gets none that is taken.
#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <utility>
#include <vector>

#include "model/TakenSerial.h"

class ObjectRegistry;
class PRJEntity;
class PRJProperty;
class PRJTransfObj;

// Keeps something in step with the tree as long as it lives, such as the nodes that users see. It is told of an object
// once for all that is below it, in the middle of a change, and so throws nothing.
class TreeWatcher {
 public:
  explicit TreeWatcher(ObjectRegistry& tree);
  TreeWatcher(const TreeWatcher&) = delete;
  TreeWatcher& operator=(const TreeWatcher&) = delete;

  virtual void enter(PRJTransfObj& /*object*/) {}       // it has its parent
  virtual void leave(PRJTransfObj& /*object*/) {}       // and still has it
  virtual void enterPlace(PRJTransfObj& /*object*/) {}  // another one of the same tree
  virtual void leavePlace(PRJTransfObj& /*object*/) {}
  virtual void rename(PRJTransfObj& /*object*/) {}       // it has the new name
  virtual void join(PRJEntity& /*thing*/) {}             // a new attribute or group, which has its serial now
  virtual void leaveList(PRJProperty& /*attribute*/) {}  // of the library or of a smart assembly, and is still there

 protected:
  ~TreeWatcher();

 private:
  ObjectRegistry& tree_;
};

class ObjectRegistry {
 public:
  ObjectRegistry() = default;
  // The function hears when a part has got another shape because something was changed that it follows from.
  explicit ObjectRegistry(std::function<void()> whenShapeChanged) : whenShapeChanged_(std::move(whenShapeChanged)) {}
  ObjectRegistry(const ObjectRegistry&) = delete;
  ObjectRegistry& operator=(const ObjectRegistry&) = delete;

  PRJTransfObj* find(const ZYNSerial& serial) const;  // or null
  bool empty() const { return objects_.empty(); }

  // By an object, an attribute or a group that is there, or that somebody keeps to put it back.
  bool isTaken(const ZYNSerial& serial) const { return serials_->contains(serial); }
  // How undo remembers them: whoever gets a serial after it was free has another number, and who gets another serial
  // keeps his. The serial of a number is invalid once its owner is gone for good.
  unsigned numberOf(const ZYNSerial& serial) const { return serials_->numberOf(serial); }
  ZYNSerial serialOf(unsigned number) const { return serials_->serialOf(number); }
  // For an attribute or a group that joins, or has a new serial. Where that is taken: a free one, or its own again.
  void takeSerial(PRJEntity& entity, TakenSerial& own) const;
  // Gives another serial to all in the object that have one which is taken, or which another one in it has.
  void giveFreeSerials(PRJTransfObj& object) const;
  // Those of an object that is about to leave and of all below it: nothing new gets them while they are kept, so it can
  // come back. The owner of a serial that is free is gone for good.
  std::vector<TakenSerial> keepSerials(PRJTransfObj& object) const;
  // Nobody else gives one to an object that is listed. False: it is taken.
  bool changeSerial(PRJTransfObj& object, const ZYNSerial& serial);

  // As long as it lives, what is taken out is on its way to another place of the tree, and stays listed.
  class Moving {
   public:
    explicit Moving(ObjectRegistry& tree) : tree_(tree) { tree_.isMoving_ = true; }
    Moving(const Moving&) = delete;
    Moving& operator=(const Moving&) = delete;
    ~Moving() { tree_.isMoving_ = false; }

   private:
    ObjectRegistry& tree_;
  };

  // --- For the composites of the tree, and for the lists of attributes

  // Lists the object with all below it, or nothing: a serial is taken, or something has no place in space. What is on
  // its way is listed already.
  bool add(PRJTransfObj& object);
  void entered(PRJTransfObj& object) const;  // it has its parent
  void remove(PRJTransfObj& object);         // which still has it; nothing happens to what is not listed
  void renamed(PRJTransfObj& object) const;
  void attributeLeaves(PRJProperty& attribute) const;
  void shapeChanged() const {
    if (whenShapeChanged_) whenShapeChanged_();
  }

 private:
  friend TreeWatcher;

  bool list(PRJTransfObj& object);
  void forget(PRJTransfObj& object);
  bool isListed(const PRJTransfObj& object) const;

  std::unordered_map<ZYNSerial, PRJTransfObj*> objects_;
  std::shared_ptr<SerialsInUse> serials_ = std::make_shared<SerialsInUse>();
  std::vector<TreeWatcher*> watchers_;  // who came last hears first of what leaves
  std::function<void()> whenShapeChanged_;
  bool isMoving_ = false;
};
