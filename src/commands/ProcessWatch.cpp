/*
 * Keeps two lists from the notices of the process handler: processes that stopped, and reports
 * still to come. Taking a stop or a report removes it, so the answers depend on how often was
 * asked.
 */
#include "commands/ProcessWatch.h"

#include <algorithm>

namespace zyncmd {
namespace {

constexpr const char* entityName = "ProcessWatch";

}  // namespace

ProcessWatch::ProcessWatch(zyninterface::GuiInterfaceManager& gui) : Entity(entityName), access_(gui) {}

ProcessWatch::~ProcessWatch() {
  if (auto* const processes = access_.getActiveProcessHandler()) processes->unregisterObserver(*this);
}

// The application may not have had the handler before.
void ProcessWatch::listen() {
  if (auto* const processes = access_.getActiveProcessHandler()) processes->registerObserver(*this);
}

void ProcessWatch::forgetStops() {
  listen();
  stopped_.clear();
}

void ProcessWatch::expectReport(AppType process) {
  listen();
  owing_.push_back(process);
}

// After two commands the first report leaves one owing and gives false, the second gives true.
// With nothing owing it is true as well.
bool ProcessWatch::takeReport() {
  if (!owing_.empty()) owing_.erase(owing_.begin());
  return owing_.empty();
}

bool ProcessWatch::takeStop(AppType process) { return std::erase(stopped_, process) > 0; }

// A process that runs again no longer counts as stopped.
void ProcessWatch::processRunning(AppType process) { std::erase(stopped_, process); }

void ProcessWatch::processDeactive(AppType process) {
  // A stopped process sends no more reports, so none of its commands is waited for.
  std::erase(owing_, process);
  if (std::ranges::find(stopped_, process) == stopped_.end()) stopped_.push_back(process);
}

ProcessWatch* processWatch(const zynscript::Command& command) {
  return dynamic_cast<ProcessWatch*>(command.getEntity(entityName));
}

}  // namespace zyncmd
