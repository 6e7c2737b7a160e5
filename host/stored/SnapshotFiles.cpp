/*
 * Writes the project that ProjectDebugger offers as its snapshot target whenever that notifies,
 * and posts an error message when this fails.
 */
#include "SnapshotFiles.h"

#include "ProjectText.h"
#include "StoredFile.h"
#include "base/ModelMessageSink.h"

namespace {

void report(const std::string& path, const std::string& reason) {
  const std::string text = "The snapshot \"" + path + "\" cannot be written" + reason;
  ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, ModelMessageSink::wholeText, text.c_str());
}

}  // namespace

void SnapshotFiles::update(Subject&) {
  const auto [project, path] = ProjectDebugger::instance().getSnapshotTarget();
  if (!project) return;
  try {
    const ProjectHead head{project->projectData.getTitle(), "", ""};
    // The project becomes an element before writeStored is entered, so one that cannot be written
    // throws while the file is still untouched.
    if (!writeStored(path, writeProject(head, *project))) report(path, "");
  } catch (const zynscript::XMLError& error) {
    report(path, std::string(": ") + error.what());
  }
}
