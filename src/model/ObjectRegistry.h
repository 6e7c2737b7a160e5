// What stands in the project's model, by serial: an object is here from the moment it joins the tree until it leaves,
// so that it is found without a walk. The tree's composites keep it so. What a part generates for itself is not listed.
#pragma once

#include <functional>
#include <map>
#include <unordered_map>
#include <utility>

#include "zynssv/ZYNSerial.h"

class PRJTransfObj;

class ObjectRegistry {
 public:
  ObjectRegistry() = default;
  // The function hears when a part has got another shape because something was changed that it follows from.
  explicit ObjectRegistry(std::function<void()> whenShapeChanged) : whenShapeChanged_(std::move(whenShapeChanged)) {}

  PRJTransfObj* find(const ZYNSerial& serial) const;  // of several with one serial the first that came; or null
  bool empty() const { return objects_.empty(); }

  void add(PRJTransfObj& object);
  void remove(const PRJTransfObj& object);  // that very object
  void shapeChanged() const {
    if (whenShapeChanged_) whenShapeChanged_();
  }

 private:
  bool removeUnder(const ZYNSerial& serial, const PRJTransfObj& object);  // false: it is not listed under this one

  std::unordered_map<ZYNSerial, PRJTransfObj*> objects_;
  std::multimap<ZYNSerial, PRJTransfObj*> later_;  // that came with a serial that was there already
  std::function<void()> whenShapeChanged_;
};
