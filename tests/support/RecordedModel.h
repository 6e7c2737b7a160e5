// A project that is changed by records, as its host does it, with an observer that notes what it hears.
#pragma once

#include <gmock/gmock.h>

#include <string>

#include "data/TypeCode.h"
#include "project/Project.h"
#include "project/operations/ObjectFactory.h"
#include "support/RecordingObserver.h"

class RecordedModel : public testing::Test {
 protected:
  RecordedModel() {
    project.state.observer = &observer;
    clearMarks();
  }

  static ObjectRecord recordOf(uint32_t type, const char* name) {
    ObjectRecord record;
    return initGeometryRecord(record, type, name);
  }
  // Under the Root Assembly when no parent is given. Null: refused.
  PRJTransfObj* create(uint32_t type, const char* name, const PRJTransfObj* parent = nullptr) {
    ObjectRecord record = recordOf(type, name);
    const zynserial serial = parent ? zynserial(parent->getSerial()) : zynserial();
    ObjectFactory factory(project);
    return type == TypeCode::assembly ? factory.createAssembly(serial, record) : factory.createObject(serial, record);
  }

  void clearMarks() {
    project.state.modified = project.state.gridOutOfDate = project.state.solutionOutOfDate = 0;
    project.state.solutionState = 3;
    project.state.status = ProjectStatus::none;
    observer.take();
  }
  // What has been put out of date since: modified, grid, solution, or its state lowered to a number.
  std::string marks() const {
    const ProjectState& state = project.state;
    return std::string(state.modified ? "m" : "") + (state.gridOutOfDate ? "g" : "") +
           (state.solutionOutOfDate ? "s" : "") + (state.solutionState < 3 ? std::to_string(state.solutionState) : "");
  }
  PRJAssembly& root() { return *project.geometricModel.getRootAssembly(); }
  std::vector<std::string> content(const PRJComposite& composite) const {
    std::vector<std::string> names;
    for (const auto& child : composite.userChildren()) names.emplace_back(child->getName());
    return names;
  }

  Project project{Project::Roots::standard};
  RecordingObserver observer;
};
