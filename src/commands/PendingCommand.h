// A command that goes on after it was done, until a notice of the application ends it. It listens from `listenTo...` on
// and hears nothing more once it has ended or is deleted. A class overrides the notices that end it:
//
//   void projectControlMessage(PCMessType message) override {
//     if (message == PCMessType::exportEnded) end(CommandDoResult::done);
//   }
#pragma once

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

using zyninterface::PCMessType;
using zynscript::AppType;

template <class Base = zynscript::Command>  // or an event
class PendingCommand : public Base,
                       public zyninterface::ActiveProcessHandlerObserver,
                       public zyninterface::ProjectControlMessageObserver {
 public:
  ~PendingCommand() override { stopListening(); }
  void stopWaiting() override { stopListening(); }

  void processRunning(AppType) override {}
  void processDeactive(AppType) override {}
  void processFailedToStart(AppType) override {}
  void projectControlMessage(PCMessType) override {}

 protected:
  using Base::Base;

  // False where the application has no such handler, so that nothing would ever end the command.
  bool listenToProcesses() {
    auto* const processes = modelAccess(*this)->getActiveProcessHandler();
    if (processes) processes->registerObserver(*this);
    return processes != nullptr;
  }
  bool listenToProjectControl() {
    auto* const control = modelAccess(*this)->getProjectControlMessageHandler();
    if (control) control->registerProjectControlMessageObserver(*this);
    return control != nullptr;
  }
  void stopListening() {
    if (auto* const processes = modelAccess(*this)->getActiveProcessHandler()) processes->unregisterObserver(*this);
    if (auto* const control = modelAccess(*this)->getProjectControlMessageHandler()) {
      control->unregisterProjectControlMessageObserver(*this);
    }
  }
  void end(CommandDoResult result) {
    stopListening();
    this->pendingCommandFinished(result);
  }
};

}  // namespace zyncmd
