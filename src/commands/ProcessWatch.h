// What commands have to know about the application's other processes beyond whether they run. The entity
// "ProcessWatch".
//
// A process reports the end of each command that was sent to it, but not of which. An interrupted script does not wait
// for that report any more, so it is passed over when it comes.
#pragma once

#include <vector>

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

class ProcessWatch final : public zynmisc::Entity, public zyninterface::ActiveProcessHandlerObserver {
 public:
  explicit ProcessWatch(zyninterface::GuiInterfaceManager& gui);  // which outlives it
  ~ProcessWatch() override;

  using AppType = zynscript::AppType;

  // Said when a script begins, and of each command that is sent.
  void forgetStops();
  void expectReport(AppType process);
  // Whether a report that has come is that of the last command.
  bool takeReport();
  // Whether the process has stopped since the script began. Each time that it did counts once.
  bool takeStop(AppType process);

  void processRunning(AppType process) override;
  void processDeactive(AppType process) override;
  void processFailedToStart(AppType) override {}

 private:
  void listen();

  const ZynCmdModelAccess access_;
  std::vector<AppType> stopped_;
  std::vector<AppType> owing_;  // a report, in the order in which the commands were sent
};

// Null for a command that is not bound to a manager.
ProcessWatch* processWatch(const zynscript::Command& command);

}  // namespace zyncmd
