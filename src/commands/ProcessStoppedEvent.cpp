/*
 * Holds a script until a process stops, or lets it go on at once if ProcessWatch already knows of
 * an unused stop. A script's event listens from initialize on, before doAction asks, so a stop in
 * between is kept in `isStopped_`. An event that no script made neither listens here nor asks the
 * watch.
 */
#include "commands/ProcessStoppedEvent.h"

#include "commands/ProcessWatch.h"

template class zynscript::MakerOf<zyncmd::ProcessStoppedEvent>;

namespace zyncmd {

ProcessStoppedEvent::ProcessStoppedEvent(AppType process) : PendingCommand(description_), process_(process) {
  std::string name;
  zynscript::stringFromAppType(process, name);
  zynscript::append<zynscript::SimpleCommandArgument>(arguments, typeAttDescription_, name);
}

std::unique_ptr<zynscript::Command> ProcessStoppedEvent::make(const zynscript::XMLNode& element) {
  std::string name;
  AppType process;
  element.expectOneOf(typeAttDescription_, zynscript::getAppTypeNames());
  if (!element.getAttribute(typeAttDescription_, name) || !zynscript::appTypeFromString(name, process)) return nullptr;
  auto event = std::make_unique<ProcessStoppedEvent>(process);
  // Has to come before initialize and doAction, which both go by it.
  event->flagAsZynScript();
  return event;
}

void ProcessStoppedEvent::initialize() {
  if (isZynScript()) isListening_ = listenToProcesses();
}

CommandDoResult ProcessStoppedEvent::doAction() {
  ProcessWatch* const watch = isZynScript() ? processWatch(*this) : nullptr;
  if (isStopped_ || (watch && watch->takeStop(process_))) return CommandDoResult::done;
  if (isZynScript() && !isListening_) {  // nobody would ever end the wait
    zynscript::note("there are no other programs here");
    return CommandDoResult::failed;
  }
  return Event::doAction();
}

void ProcessStoppedEvent::processDeactive(AppType process) {
  if (process != process_) return;
  isStopped_ = true;
  // Uses up the stop if the watch has noted it already, so that a later event for this process
  // does not take it for a new one.
  if (ProcessWatch* const watch = processWatch(*this)) watch->takeStop(process);
  stopListening();
  onEventSatisfied();
}

}  // namespace zyncmd
