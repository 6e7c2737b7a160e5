// Notices about the application's other processes, and who is told of them.
#pragma once

#include "base/Observers.h"
#include "zynscript/ProcessMessages.h"

class PRJTransfObj;

namespace zyninterface {

using zynscript::AppType;

// The protected, non-virtual destructor keeps other code from deleting an observer through this
// interface. The three notices share one signature, which lets `tell` take whichever is meant as a
// member pointer.
class ActiveProcessHandlerObserver {
 public:
  virtual void processRunning(AppType) = 0;
  virtual void processDeactive(AppType) = 0;
  virtual void processFailedToStart(AppType) = 0;

 protected:
  ~ActiveProcessHandlerObserver() = default;
};

// Knows which processes run. The host tells its observers through `tell`.
class ActiveProcessHandler {
 public:
  virtual ~ActiveProcessHandler() = default;

  // Unless the host overrides this, every process counts as not running.
  virtual bool isProcessActive(AppType) const { return false; }

  void registerObserver(ActiveProcessHandlerObserver& observer) { observers_.add(observer); }
  void unregisterObserver(ActiveProcessHandlerObserver& observer) { observers_.remove(observer); }
  // The caller picks the notice by pointer, for instance
  // `tell(&ActiveProcessHandlerObserver::processDeactive, process)`, and the list is given both.
  void tell(void (ActiveProcessHandlerObserver::*notice)(AppType), AppType process) {
    observers_.tell(notice, process);
  }

 private:
  Observers<ActiveProcessHandlerObserver> observers_;
};

// Both values are given explicitly, so adding or reordering other entries leaves these two as they
// are.
enum class PCMessType : unsigned { exportEnded = 509, commandCenterReady = 510 };

class ProjectControlMessageObserver {
 public:
  virtual void projectControlMessage(PCMessType) = 0;

 protected:
  ~ProjectControlMessageObserver() = default;
};

class ProjectControlMessageHandler {
 public:
  virtual ~ProjectControlMessageHandler() = default;

  // Does nothing unless overridden, so a host that takes no boards needs no code for it.
  virtual void sendEDABoardToZynEDA(PRJTransfObj* /*board*/) {}

  void registerProjectControlMessageObserver(ProjectControlMessageObserver& observer) { observers_.add(observer); }
  void unregisterProjectControlMessageObserver(ProjectControlMessageObserver& observer) { observers_.remove(observer); }
  // There is one notice here, so the caller gives just the message, and what happened is told
  // apart by its value.
  void tell(PCMessType message) { observers_.tell(&ProjectControlMessageObserver::projectControlMessage, message); }

 private:
  Observers<ProjectControlMessageObserver> observers_;
};

class SolverMessageHandler;  // the host's

class GuiMessageHandler {
 public:
  virtual ~GuiMessageHandler() = default;

  // Null unless the host overrides it, so a caller has to test the pointer before using it. The
  // same holds for the next one.
  virtual ActiveProcessHandler* getActiveProcessHandler() { return nullptr; }
  virtual ProjectControlMessageHandler* getProjectControlMessageHandler() { return nullptr; }

  // One for the whole application; null until the host has set it.
  static SolverMessageHandler* getSolverMessageHandler();
  static void setSolverMessageHandler(SolverMessageHandler* handler);
};

}  // namespace zyninterface
