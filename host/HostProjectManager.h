// The projects of an application without windows. Each is a directory of its name below the user's data, with one file
// for the whole model; it is locked while it is open, so that no second program changes it. A definition is a project
// that was saved under its category.
#pragma once

#include <memory>
#include <string>

#include "host/stored/ProjectText.h"
#include "zyninterface/GuiProjectInterfaceManager.h"

class HostApplication;
class JointChange;
class PDSolution;

class HostProjectManager final : public zyninterface::GuiProjectInterfaceManager {
 public:
  explicit HostProjectManager(HostApplication& application);
  ~HostProjectManager() override;

  // Every refusal says why, and leaves the open project and all stored ones as they are.
  bool loadProject(const std::string& name) override;
  bool deleteProject(const std::string& name) override;
  bool unlockProject(const std::string& name) override;  // there is nothing to do: a lock ends with its program
  bool saveProject() override;
  bool saveAsProject(const ProjectSaveData& settings) override;
  bool changeSolutionDirectory(const std::string& path) override;
  bool isStored() const { return place_ != nullptr; }  // the open project, whatever has changed in it since
  bool isAsStored();                                   // and nothing has changed since, but for what was undone
  PDSolution* getSolution();                           // of the open project; null before it was saved, or with a note

  bool loadProjectDefinition(const std::string& category, const std::string& name) override;  // no name: an empty one
  bool deleteProjectDefinition(const std::string& category, const std::string& name) override;
  bool setDefaultProjectDefinition(const std::string& category, const std::string& name) override;
  // A category is there as long as a project names it, and the stored projects are read anew each time.
  bool createCategory(const std::string& name) override;
  void catalog() override {}

  bool openText(const std::string& text, const std::string* category = nullptr);  // throws XMLError
  bool importProject(const std::string& file, const std::string& type) override;
  bool exportProject(const std::string& file, const std::string& type, bool& pending, bool& logNextIdle) override;
  bool exportAssembly(const std::string& file, const std::string& type, zyninterface::GuiGeometryNodeInterface* node,
                      bool& pending) override;

  zyndata::AttributeResolver* getAttributeNotifier() override;

 private:
  class Place;

  std::unique_ptr<Place> lockStored(const std::string& name, bool isOnlyRead = false);
  bool mayChangeOpen() const;                                                     // else with a note
  bool openFile(const std::string& file, const std::string* category = nullptr);  // one of the category, if any
  // `shown` is the path that the user knows, where the file is moved there later.
  bool write(const std::string& file, const ProjectHead& head, const std::string& shown = {});
  ProjectHead headOfOpen() const;
  static bool finish(JointChange& change, const std::string& name);  // else with a note
  // The open project, over itself with its results, or under another name. No directory: that which it has.
  bool saveInPlace(const ProjectHead& head, const std::string* directory);
  bool saveElsewhere(const std::string& name, const ProjectHead& head, const std::string* directory, bool takesResults);

  HostApplication& application_;
  std::unique_ptr<Place> place_;  // of the open project; null before it was saved
  std::string category_;
};
