#include "HostProjectManager.h"

#include <filesystem>

#include "HostApplication.h"
#include "HostSolution.h"
#include "ModelText.h"
#include "StoredFile.h"
#include "files/OldFiles.h"
#include "files/Paths.h"
#include "files/ZYNUserConfig.h"
#include "model/PRJNotes.h"
#include "model/project/ProjectSaveData.h"
#include "solution/PDDirectory.h"
#include "solution/PDLockFile.h"
#include "zynmisc/projectNameUtils.h"

using zynscript::note;
using zynscript::XMLNode;

namespace {

constexpr std::string_view fileName = "project.xml";

std::string quoted(const std::string& name) { return '"' + name + '"'; }

bool isNameAccepted(const std::string& name) {
  if (zynmisc::projectNameUtils::isProjectNameValid(name)) return true;
  note("there can be no project " + quoted(name));
  return false;
}

// An empty one is none.
bool isCategoryAccepted(const std::string& category) {
  if (category.empty() || zynmisc::projectNameUtils::isProjectNameValid(category)) return true;
  note("there can be no category " + quoted(category));
  return false;
}

// Empty, with a note, where the user has no place for data.
std::string directoryOf(const std::string& name) {
  const auto data = ZYNUserConfig::instance().getDataDirectory();
  if (data) return joinPath(joinPath(*data, "projects"), zynscript::toUTF8(name));
  note("there is no directory for projects");
  return {};
}

}  // namespace

// The directory of one stored project, locked as long as this lives.
class HostProjectManager::Place {
 public:
  // Null, with a note: another program has it, or it cannot be made.
  static std::unique_ptr<Place> lock(const std::string& name, const std::string& path) {
    auto place = std::make_unique<Place>(name, path);
    if (!place->lock_.build() || !place->directory_.exists()) {
      note(quoted(name) + " cannot be stored");
      return nullptr;
    }
    place->held_ = place->lock_.lock(0);
    if (place->held_) return place;
    note(quoted(name) + " is open in another program");
    return nullptr;
  }

  Place(const std::string& name, const std::string& path)
      : name(name), solution(path), directory_(path), lock_(directory_.add<PDLockFile>()) {}
  ~Place() { lock_.unlock(held_); }

  std::string getFile() const { return joinPath(directory_.getPath(), fileName); }
  bool remove() {
    try {
      return solution.remove() && directory_.remove();
    } catch (const PDError& error) {
      note(quoted(name) + ": " + error.what());
      return false;
    }
  }

  const std::string name;
  HostSolution solution;

 private:
  PDDirectory directory_;
  PDLockFile& lock_;
  OSFile* held_ = nullptr;
};

HostProjectManager::HostProjectManager(HostApplication& application) : application_(application) {}
HostProjectManager::~HostProjectManager() = default;

zyndata::AttributeResolver* HostProjectManager::getAttributeNotifier() {
  return application_.open().getGuiProjectInterfaceManager().getAttributeNotifier();
}

// Null, with a note, unless there is a project of that name that no other program has.
std::unique_ptr<HostProjectManager::Place> HostProjectManager::lockStored(const std::string& name) {
  if (!isNameAccepted(name)) return nullptr;
  const std::string path = directoryOf(name);
  if (path.empty()) return nullptr;
  if (!OSFile(joinPath(path, fileName)).isRegularFile()) {
    note("there is no project " + quoted(name));
    return nullptr;
  }
  return Place::lock(name, path);
}

// In place of the open project, which keeps its own place.
bool HostProjectManager::openFile(const std::string& file, const std::string* category) {
  return noteErrorsOf(file, [&] {
    const XMLNode stored = readStored(file, "project");
    const ProjectHead head = readHead(stored);
    if (category && head.category != *category) {
      note("this is no definition of the category " + quoted(*category));
      return false;
    }
    application_.open(std::make_unique<HeadlessHost>(stored));
    category_ = head.category;
    return true;
  });
}

bool HostProjectManager::loadProject(const std::string& name) {
  if (place_ && place_->name == name) return openFile(place_->getFile());  // the lock is ours already
  auto place = lockStored(name);
  if (!place || !openFile(place->getFile())) return false;
  place_ = std::move(place);
  return true;
}

bool HostProjectManager::deleteProject(const std::string& name) {
  if (place_ && place_->name == name) {
    note(quoted(name) + " is open");
    return false;
  }
  const auto place = lockStored(name);
  return place && place->remove();
}

bool HostProjectManager::unlockProject(const std::string& name) {
  return (place_ && place_->name == name) || lockStored(name) != nullptr;
}

ProjectHead HostProjectManager::headOfOpen() const {
  const Project& project = application_.open().project;
  const PRJNotes* const notes = project.getNotes();
  return {project.projectData.getTitle(), notes ? notes->getText() : "", category_};
}

bool HostProjectManager::write(const std::string& file, const ProjectHead& head) {
  HeadlessHost& open = application_.open();
  return noteErrorsOf(file, [&] { return writeStored(file, writeProject(head, open.project, open)); });
}

bool HostProjectManager::saveProject() {
  if (!place_) {
    note("the project has no name yet");
    return false;
  }
  if (!write(place_->getFile(), headOfOpen())) return false;
  application_.open().project.state.modified = 0;
  return true;
}

bool HostProjectManager::saveAsProject(const ProjectSaveData& settings) {
  const std::string& name = settings.getProjectName();
  if (!isNameAccepted(name) || !isCategoryAccepted(settings.getProjectCategory())) return false;
  std::unique_ptr<Place> place;
  const bool isSame = place_ && place_->name == name;
  bool isNew = false;
  if (!isSame) {
    const std::string path = directoryOf(name);
    std::error_code ignored;  // what is missing shows when the lock is made
    isNew = !path.empty() && std::filesystem::create_directories(path, ignored);
    place = path.empty() ? nullptr : Place::lock(name, path);
    if (!place) return false;
  }
  const ProjectHead head{settings.getProjectTitle(), settings.getProjectNotes(), settings.getProjectCategory()};
  Place& target = isSame ? *place_ : *place;
  OldFiles before;
  const bool isKept = before.keep(target.getFile());
  if (!isKept) note(quoted(name) + " cannot be stored");
  if (!isKept || !write(target.getFile(), head)) {
    if (isNew) place->remove();
    return false;
  }
  // A project that is saved over itself keeps its results.
  HostSolution* const results = place_ && settings.isSaveWithResults() ? &place_->solution : nullptr;
  if ((!settings.isSaveToCategory() && !target.solution.moveTo(settings.getSolutionDirectory())) ||
      (!isSame && !target.solution.replaceBy(results))) {
    if (isNew) {
      place->remove();
    } else {
      before.putBack();
    }
    return false;
  }
  if (place) place_ = std::move(place);
  category_ = head.category;
  Project& project = application_.open().project;
  project.projectData.setTitle(head.title);
  project.setNotes(head.notes.empty() ? nullptr : std::make_unique<PRJNotes>(head.notes));
  project.state.modified = 0;
  return true;
}

bool HostProjectManager::changeSolutionDirectory(const std::string& path) {
  if (place_) return place_->solution.moveTo(path);
  note("the project has no name yet");
  return false;
}

PDSolution* HostProjectManager::getSolution() { return place_ ? place_->solution.open() : nullptr; }

bool HostProjectManager::loadProjectDefinition(const std::string& category, const std::string& name) {
  if (!isCategoryAccepted(category)) return false;
  if (name.empty()) {
    application_.open(std::make_unique<HeadlessHost>());
    place_.reset();
    category_ = category;
    return true;
  }
  if (!isNameAccepted(name)) return false;
  const std::string path = directoryOf(name);
  if (path.empty() || !openFile(joinPath(path, fileName), &category)) return false;
  place_.reset();
  return true;
}

bool HostProjectManager::deleteProjectDefinition(const std::string& category, const std::string& name) {
  if (!isCategoryAccepted(category) || !isNameAccepted(name)) return false;
  const std::string file = joinPath(directoryOf(name), fileName);
  const bool isDefinition = noteErrorsOf(file, [&] {
    if (readHead(readStored(file, "project")).category == category) return true;
    note("there is no such definition in the category " + quoted(category));
    return false;
  });
  return isDefinition && deleteProject(name);
}

bool HostProjectManager::setDefaultProjectDefinition(const std::string&, const std::string&) {
  note("new projects are empty here unless their definition is named");
  return false;
}

bool HostProjectManager::createCategory(const std::string& name) {
  if (name.empty()) note("a category needs a name");
  return !name.empty() && isCategoryAccepted(name);
}

bool HostProjectManager::importProject(const std::string& file, const std::string& type) {
  if (!isOwnFormat(type) || !openFile(file)) return false;
  place_.reset();
  return true;
}

bool HostProjectManager::exportProject(const std::string& file, const std::string& type, bool&, bool&) {
  return isOwnFormat(type) && write(file, headOfOpen());
}

bool HostProjectManager::exportAssembly(const std::string& file, const std::string& type,
                                        zyninterface::GuiGeometryNodeInterface* node, bool&) {
  if (!isOwnFormat(type)) return false;
  if (!node) {
    note("there is nothing to export");
    return false;
  }
  return noteErrorsOf(file, [&] {
    ModelWriter writer(application_.open().project, *getAttributeNotifier());
    writer.add(*node->getPrjTransfObj());
    XMLNode assembly("assembly");
    writer.moveInto(assembly);
    return writeStored(file, assembly);
  });
}
