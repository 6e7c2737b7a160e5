// What the project tells its host about changes. The host overrides what it wants to hear; the project does not own the
// observer, and says nothing when there is none. What is told as "changing" or "removing" is still as it was.
#pragma once

#include <cstdint>

#include "zynssv/ZYNSerial.h"

class PRJProperty;
class PRJTransfObj;
struct NetworkLinkSpec;
namespace zyndata {
class DataChangeRecord;
}

class ProjectObserver {
 public:
  using Record = zyndata::DataChangeRecord;
  enum TimeSettings : int { transientControl = 1, timePatches, saveTimes, ofTheHost };

  virtual ~ProjectObserver() = default;

  // Objects
  virtual void objectAdded(PRJTransfObj& /*object*/) {}
  virtual void objectRemoved(PRJTransfObj& /*object*/) {}  // out of the tree, not deleted yet
  virtual void objectChanging(PRJTransfObj& /*object*/) {}
  virtual void objectModified(PRJTransfObj& /*object*/, const Record& /*changes*/) {}
  virtual void objectDisplayChanged(PRJTransfObj& /*object*/, const Record& /*changes*/) {}
  virtual void objectReparented(PRJTransfObj& /*object*/, PRJTransfObj& /*parent*/) {}
  virtual void objectUpdated(PRJTransfObj& /*object*/) {}
  virtual void objectAttributesChanged(PRJTransfObj& /*object*/, const Record& /*changes*/) {}

  // Network parts and dies
  virtual void networkNodeRemoving(PRJTransfObj& /*network*/, uint32_t /*position*/) {}
  virtual void networkLinkChanging(PRJTransfObj& /*network*/, const NetworkLinkSpec& /*link*/) {}
  virtual void networkChanged(PRJTransfObj& /*network*/) {}
  virtual void dieSourcesClearing(PRJTransfObj& /*die*/) {}

  // Attributes of the library
  virtual void attributeAdded(PRJProperty& /*attribute*/) {}
  virtual void attributeRemoving(PRJProperty& /*attribute*/) {}  // also when it then has to stay
  virtual void attributeRecordChanged(PRJProperty& /*attribute*/, const Record& /*changes*/) {}

  // Settings. The answer of the first two is that of the operation that changed them.
  virtual int modelSettingsChanged() { return 1; }
  virtual int solverControlsChanged() { return 1; }
  virtual void timeSettingsChanged(TimeSettings /*kind*/) {}
  virtual void monitorRemoved(const zynserial& /*monitoredObject*/) {}
  virtual void gridSmoothingChanged() {}
};
