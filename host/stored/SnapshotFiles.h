// Writes the snapshots of grid runs (project/operations/ProjectDebugger.h) while it lives, each as a stored project.
#pragma once

#include "project/operations/ProjectDebugger.h"

class SnapshotFiles final : public Observer {
 public:
  SnapshotFiles() { ProjectDebugger::instance().attach(*this); }
  SnapshotFiles(const SnapshotFiles&) = delete;
  SnapshotFiles& operator=(const SnapshotFiles&) = delete;
  ~SnapshotFiles() { ProjectDebugger::instance().detach(*this); }

  void update(Subject&) override;
};
