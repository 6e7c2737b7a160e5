// The application's other processes: the solver and the companion programs.
#pragma once

#include "zyninterface/MessageHandlers.h"

namespace zyninterface {

class GuiCommsInterfaceManager {
 public:
  virtual ~GuiCommsInterfaceManager();

  // Requests to the solver; true: accepted. An application without one says so.
  virtual bool startExchangeFactors() { return hasNoSolver(); }
  virtual bool stopExchangeFactors() { return hasNoSolver(); }
  virtual bool startSolve() { return hasNoSolver(); }
  virtual bool stopSolve() { return hasNoSolver(); }
  virtual bool abortSolve() { return hasNoSolver(); }
  virtual bool startReInitialiseSolve() { return hasNoSolver(); }
  virtual bool startReInitialise() { return hasNoSolver(); }
  virtual bool startRevert() { return hasNoSolver(); }
  virtual bool startSanityCheck() { return hasNoSolver(); }
  virtual void interruptSaveQuit() { hasNoSolver(); }

  // Start a companion program; true: it can be used at once.
  virtual bool startCommandCenter() { return false; }
  virtual bool startEDA() { return false; }
  virtual bool startMCAD() { return false; }

  virtual GuiMessageHandler* getGuiMessageHandler() { return nullptr; }

  // Who receives the commands of other processes; null for nobody.
  void setZynScriptReceiverObserver(zynscript::ZynScriptReceiverObserver* observer) { receiver_ = observer; }
  zynscript::ZynScriptReceiverObserver* getZynScriptReceiverObserver() const { return receiver_; }

 private:
  static bool hasNoSolver();  // answers false

  zynscript::ZynScriptReceiverObserver* receiver_ = nullptr;
};

}  // namespace zyninterface
