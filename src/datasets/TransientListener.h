// Whom the model tells what applying a transient solution changes. The host owns it.
#pragma once

class PRJTimePatch;
struct EntityRecord;
struct ModelDataRecord;
struct TransientControlRecord;

namespace zyndata {

class TransientListener {
 public:
  virtual void modelDataChanged(const ModelDataRecord&) {}
  virtual void transientControlChanged(const TransientControlRecord&) {}
  virtual void timePatchRemoved(const EntityRecord&) {}
  virtual void timePatchModified(PRJTimePatch&) {}  // each one that stays, changed or not
  virtual void timePatchAdded(PRJTimePatch&) {}
  virtual void timeAdded(float /*seconds*/) {}    // each save time of the new list
  virtual void timeRemoved(float /*seconds*/) {}  // each one that the model had before

 protected:
  ~TransientListener() = default;
};

}  // namespace zyndata
