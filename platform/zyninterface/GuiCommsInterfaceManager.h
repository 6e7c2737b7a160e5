// The application's other processes: the solver and the companion programs.
#pragma once

#include "zyninterface/MessageHandlers.h"

namespace zyninterface {

class GuiCommsInterfaceManager {
 public:
  virtual ~GuiCommsInterfaceManager();

  // Requests to the solver; true: accepted.
  virtual bool startExchangeFactors() { return false; }
  virtual bool stopExchangeFactors() { return false; }
  virtual bool startSolve() { return false; }
  virtual bool stopSolve() { return false; }
  virtual bool abortSolve() { return false; }
  virtual bool startReInitialiseSolve() { return false; }
  virtual bool startReInitialise() { return false; }
  virtual bool startRevert() { return false; }
  virtual bool startSanityCheck() { return false; }
  virtual void interruptSaveQuit() {}

  // Start a companion program; true: it can be used at once.
  virtual bool startCommandCenter() { return false; }
  virtual bool startEDA() { return false; }
  virtual bool startMCAD() { return false; }

  virtual GuiMessageHandler* getGuiMessageHandler() { return nullptr; }

  // Who receives the commands of other processes; null for nobody.
  void setZynScriptReceiverObserver(zynscript::ZynScriptReceiverObserver* observer) { receiver_ = observer; }
  zynscript::ZynScriptReceiverObserver* getZynScriptReceiverObserver() const { return receiver_; }

 private:
  zynscript::ZynScriptReceiverObserver* receiver_ = nullptr;
};

}  // namespace zyninterface
