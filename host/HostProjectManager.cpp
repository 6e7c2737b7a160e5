/*
 * Opens, saves, deletes and exports projects, each stored in a directory with one model file. A
 * stored project is reached through a Place, which holds its lock and its results; that of the
 * open project is kept in place_, and replacing or resetting it lets go of the former lock.
 * Changes to stored files are gathered in a JointChange and count once it is finished; only then
 * does the solution follow them. The open model, place_ and category_ are replaced after the steps
 * that can fail, so that a refusal leaves them alone.
 */
#include "HostProjectManager.h"

#include <algorithm>
#include <filesystem>
#include <optional>

#include "HostApplication.h"
#include "HostSolution.h"
#include "LostTies.h"
#include "base/CutText.h"
#include "files/DirectorySearch.h"
#include "files/JointChange.h"
#include "files/Paths.h"
#include "files/Text.h"
#include "files/ZYNUserConfig.h"
#include "host/stored/ModelText.h"
#include "host/stored/StoredFile.h"
#include "model/PRJNotes.h"
#include "project/ProjectSaveData.h"
#include "records/ProjectRecord.h"
#include "solution/PDDirectory.h"
#include "solution/PDLockFile.h"
#include "zynmisc/projectNameUtils.h"

using zynscript::note;
using zynscript::XMLNode;

namespace {

// The blank at the start of titleMark keeps it from matching the end of a longer attribute name,
// such as subtitle.
constexpr std::string_view projectFile = "project.xml", titleMark = " title=\"";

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

// Empty, with a note, where the user has no place for data. What killed programs have left there is settled.
std::string directoryOf(const std::string& name) {
  if (const auto data = ZYNUserConfig::instance().getDataDirectory()) {
    const std::string projects = joinPath(*data, "projects");
    JointChange::settleAllIn(projects);
    return joinPath(projects, zynscript::toUTF8(name));
  }
  note("there is no directory for projects");
  return {};
}

// The names of the other stored projects, for a user who has asked for one that there is not.
std::string listProjectsBeside(const std::string& name, const std::string& path) {
  std::vector<std::string> names;
  std::error_code none;  // there may be no directory yet
  // With an error code the iterator of a missing directory is at its end at once, so there are no
  // names and the result is an empty text. An entry counts only when it holds a regular model
  // file.
  for (const auto& entry : std::filesystem::directory_iterator(std::filesystem::path(path).parent_path(), none)) {
    const auto known = zynscript::fromUTF8(entry.path().filename().string());
    if (known && std::filesystem::is_regular_file(entry.path() / projectFile, none)) names.push_back(*known);
  }
  std::ranges::sort(names);
  return names.empty() ? "" : ", only " + listChoices(name, std::move(names), {}, 100);
}

// Something that is no project stands there, and would go with one.
bool isOfUser(const std::string& path) {
  // A missing path, an empty folder and a folder with a model file all give false, so a project
  // may be stored there.
  return OSFile(path).isDirectory() && !DirectorySearch(path).isEmpty() &&
         !OSFile(joinPath(path, projectFile)).exists();
}

// None where there is no project yet, or none that can be read.
std::optional<std::string> titleAt(const std::string& file) {
  try {
    // A project without a title gives an empty text, not none. saveElsewhere tells the two apart:
    // with none there is no former project to compare with.
    return readHeadOf(file).title;
  } catch (const zynscript::XMLError&) {
    return std::nullopt;
  }
}

// A stored project without what stands first, its serial and its name: the former release has stored neither.
std::string_view sinceTitle(std::string_view stored) {
  // Where there is no title, find gives npos, and the minimum turns that into the length. The
  // result is then empty, where substr alone would throw.
  return stored.substr(std::min(stored.find(titleMark), stored.size()));
}

// What is stored there, but for the serials: a script that runs again gives others to the same things.
std::string modelAt(const std::string& file) {
  std::string text;
  noteErrorsOf(file, [&] { return text = readText(file), true; });
  text.erase(0, text.find('\n'));  // the line of the title and the notes
  constexpr std::size_t serialLength = 32;
  std::string model;
  // Each round takes the whole run of hex digits at i. A run of exactly 32 is dropped, and the
  // character behind it waits for the next round; any other run is kept together with that
  // character. So "ref=", 32 digits and ";12" become "ref=;12". At the end of the text append
  // takes only what is left.
  for (std::size_t i = 0; i < text.size();) {
    const std::size_t digits = std::min(text.find_first_not_of("0123456789abcdef", i), text.size()) - i;
    if (digits != serialLength) model.append(text, i, digits + 1);
    i += digits + (digits != serialLength);
  }
  return model;
}

std::string_view explain(PDLockFile::Refusal refusal) {
  // These texts begin with a blank because they are put right behind a quoted name. The last one
  // serves for every refusal but the two named before it.
  return refusal == PDLockFile::Refusal::held           ? " is open in another program"
         : refusal == PDLockFile::Refusal::notPermitted ? " can only be read: its folder may not be written"
                                                        : " cannot be locked by its file \"access.lck\"";
}

}  // namespace

// The directory of one stored project, locked as long as this lives.
class HostProjectManager::Place {
 public:
  // Null, with a note: another program has it, or it cannot be stored.
  // One that is only read needs no lock where nobody may write.
  static std::unique_ptr<Place> lock(const std::string& name, const std::string& path, bool isOnlyRead = false) {
    return lockAt(name, path, path, isOnlyRead);
  }
  // Of a project that is not there before the change is finished.
  static std::unique_ptr<Place> make(const std::string& name, const std::string& path, JointChange& change) {
    // The lock is taken in the directory that the change hands out for now, while path stays the
    // final one. So getFile and the notes speak of the place where the project will be.
    const std::string made = change.replace(path);
    OSFile(made).makeDirectory();
    return lockAt(name, path, made);
  }

  // directory_ has to be declared before lock_, because lock_ refers to what directory_ makes
  // here.
  Place(const std::string& name, const std::string& path, const std::string& now)
      : name(name), path(path), directory_(now), lock_(directory_.add<PDLockFile>()) {}
  ~Place() { lock_.unlock(held_); }

  std::string getFile() const { return joinPath(path, projectFile); }
  HostSolution& solution() { return *solution_; }
  bool isLocked() const { return held_; }

  const std::string name, path;

 private:
  static std::unique_ptr<Place> lockAt(const std::string& name, const std::string& path, const std::string& now,
                                       bool isOnlyRead = false) {
    auto place = std::make_unique<Place>(name, path, now);
    if (!place->directory_.exists()) {
      note(quoted(name) + " cannot be stored");
      return nullptr;
    }
    place->held_ = place->lock_.lock(0);
    const PDLockFile::Refusal refusal = place->lock_.getRefusal();
    // A caller that only reads gets a Place without a lock where writing is not permitted, but is
    // refused like others when another program holds the project. held_ then stays null, and
    // mayChangeOpen forbids saving in place.
    if (!place->held_ && !(isOnlyRead && refusal == PDLockFile::Refusal::notPermitted)) {
      note(quoted(name) + std::string(explain(refusal)));
      return nullptr;
    }
    // Made last, since the solution is told whether the lock is held. Before this line solution()
    // has nothing to refer to, so a Place has to come from lock or make.
    place->solution_.emplace(path, now, place->isLocked());
    return place;
  }

  PDDirectory directory_;  // where the lock was taken
  PDLockFile& lock_;
  OSFile* held_ = nullptr;
  std::optional<HostSolution> solution_;
};

HostProjectManager::HostProjectManager(HostApplication& application) : application_(application) {}
HostProjectManager::~HostProjectManager() = default;

zyndata::AttributeResolver* HostProjectManager::getAttributeNotifier() {
  // Loading replaces the whole open host, so the notifier is asked for each time and not kept.
  return application_.open().getGuiProjectInterfaceManager().getAttributeNotifier();
}

// Null, with a note, unless there is a project of that name that no other program has.
std::unique_ptr<HostProjectManager::Place> HostProjectManager::lockStored(const std::string& name, bool isOnlyRead) {
  if (!isNameAccepted(name)) return nullptr;
  const std::string path = directoryOf(name);
  if (path.empty()) return nullptr;
  // Looked at before locking, so that a mistyped name is answered with the names there are and not
  // with a refusal of the lock.
  if (!OSFile(joinPath(path, projectFile)).isRegularFile()) {
    note("there is no project " + quoted(name) + listProjectsBeside(name, path));
    return nullptr;
  }
  return Place::lock(name, path, isOnlyRead);
}

// The new host is built in full before it replaces the open one, so a text that cannot be read or
// is of another category changes nothing. place_ is not touched here: each caller sets, keeps or
// resets it once this has worked.
bool HostProjectManager::openText(const std::string& text, const std::string* category) {
  const XMLNode stored = zynscript::readXML(text);
  const ProjectHead head = readHead(stored);
  if (category && head.category != *category) {
    note("this is no definition of the category " + quoted(*category));
    return false;
  }
  auto opened = std::make_unique<HeadlessHost>(stored);
  if (category) opened->project.makeNewSerial();  // of a definition many projects are made
  application_.open(std::move(opened));
  category_ = category ? "" : head.category;  // and these are none themselves
  return true;
}

bool HostProjectManager::openFile(const std::string& file, const std::string* category) {
  return noteErrorsOf(file, [&] { return openText(readText(file), category); });
}

bool HostProjectManager::loadProject(const std::string& name) {
  // A second Place would ask for a lock that this one holds. The file is read again, so edits that
  // were not saved are gone.
  if (place_ && place_->name == name) return openFile(place_->getFile());  // the lock is ours already
  // The new lock is taken before anything is opened, and the old one is let go only when place_ is
  // replaced. If opening fails in between, the new Place is dropped and the open project keeps its
  // own.
  auto place = lockStored(name, true);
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
  if (!place) return false;
  JointChange change(place->path);
  // The results may lie outside the directory of the project, so the solution adds its part to the
  // change first. One finish then decides on both.
  if (!place->solution().remove(change)) return false;
  change.remove(place->path);
  if (change.finish()) return true;
  note(quoted(name) + " cannot be deleted");
  return false;
}

bool HostProjectManager::unlockProject(const std::string& name) {
  // The Place from lockStored is a temporary, so its lock is let go before this returns. True
  // means that the project is open here or could be locked a moment ago.
  return (place_ && place_->name == name) || lockStored(name) != nullptr;
}

ProjectHead HostProjectManager::headOfOpen() const {
  const Project& project = application_.open().project;
  const PRJNotes* const notes = project.getNotes();
  // The category is kept by this manager, title and notes by the project. A project without notes
  // gives an empty text.
  return {project.projectData.getTitle(), notes ? notes->getText() : "", category_};
}

bool HostProjectManager::write(const std::string& file, const ProjectHead& head, const std::string& shown) {
  HeadlessHost& open = application_.open();
  // While a change is under way, file is only a passing path, so errors are noted under the shown
  // one if there is one.
  return noteErrorsOf(shown.empty() ? file : shown,
                      [&] { return writeStored(file, writeProject(head, open.project), shown); });
}

// Every edit marks the project, also one that was taken back.
bool HostProjectManager::isAsStored() {
  if (!place_) return false;
  Project& project = application_.open().project;
  // Without a mark nothing is read. With one, the text that a save would write now is compared
  // with the stored file, so an edit that was undone can still give true.
  if (project.state.modified == 0) return true;
  const std::string file = place_->getFile();
  const bool isSame = noteErrorsOf(file, [&] {
    const std::string stored = readText(file), now = zynscript::writeXML(writeProject(headOfOpen(), project));
    // A name in front of the title means that the two texts can be compared in full. Without it
    // only the part from the title on is compared, and the open project must still have the name
    // that a fresh one begins with; otherwise a new name would go unnoticed.
    const bool hasName = stored.find(" name=\"") < stored.find(titleMark);
    if (hasName) return stored == now;
    return sinceTitle(stored) == sinceTitle(now) && project.hasName(Project(Project::Roots::none).getName());
  });
  if (isSame) project.state.changesTakenBack();
  return isSame;
}

// Asked before saving in place and before moving the results. A project that was loaded without a
// lock fails here, but can still be saved under another name, since saveElsewhere does not ask.
bool HostProjectManager::mayChangeOpen() const {
  if (!place_) {
    note("the project has no name yet");
  } else if (!place_->isLocked()) {
    note(quoted(place_->name) + std::string(explain(PDLockFile::Refusal::notPermitted)));
  }
  return place_ && place_->isLocked();
}

bool HostProjectManager::finish(JointChange& change, const std::string& name) {
  if (change.finish()) return true;
  note(quoted(name) + " cannot be stored");
  return false;
}

bool HostProjectManager::saveProject() {
  // The null directory leaves the results where they are. The project hears of the save only after
  // it has worked, so a failed one keeps its marks.
  if (!saveInPlace(headOfOpen(), nullptr)) return false;
  application_.open().project.state.modelStored();
  return true;
}

// What is not given stays. The log has an empty title where none was given, so an empty text takes nothing away.
bool HostProjectManager::saveAsProject(const ProjectSaveData& settings) {
  const std::string& name = settings.getProjectName();
  if (!isNameAccepted(name) || !isCategoryAccepted(settings.getProjectCategory())) return false;
  // The file is written from this copy, not from the title and notes of the project, so those need
  // not change before the save has worked.
  ProjectHead head = headOfOpen();
  const auto take = [](std::string& present, const std::string& given) {
    if (!given.empty()) present = given;
  };
  // One byte of the field in the record is left for the closing zero.
  take(head.title, cutText(settings.getProjectTitle(), sizeof ProjectRecord::title - 1, "the title of a project"));
  take(head.notes, settings.getProjectNotes());
  take(head.category, settings.getProjectCategory());
  // A save to a category passes no directory on, even if the settings name one.
  const std::string* const directory = settings.isSaveToCategory() ? nullptr : &settings.getSolutionDirectory();
  // The name of the open project has to go in place: its lock is already held, and saveElsewhere
  // would ask for it again. Its results stay with it, whatever the settings say about taking them
  // along.
  const bool isSame = place_ && place_->name == name;
  if (!(isSame ? saveInPlace(head, directory) : saveElsewhere(name, head, directory, settings.isSaveWithResults())))
    return false;
  category_ = head.category;
  Project& project = application_.open().project;
  project.projectData.setTitle(head.title);
  project.setNotes(head.notes.empty() ? nullptr : std::make_unique<PRJNotes>(head.notes));
  // Comes after the title and the notes are set, so that setting them does not leave a project
  // that was just saved marked as changed.
  project.state.modelStored();
  return true;
}

bool HostProjectManager::saveInPlace(const ProjectHead& head, const std::string* directory) {
  if (!mayChangeOpen()) return false;
  const std::string file = place_->getFile();
  HostSolution& solution = place_->solution();
  JointChange change(place_->path);
  // The solution is asked only when the model could be written. It is given itself as the source
  // of the results, so they stay with the project.
  const bool isWritten = write(change.replace(file), head, file) && solution.change(change, directory, &solution);
  if (!isWritten || !finish(change, place_->name)) return false;
  // The files are where they belong only after finish, so the solution must not turn to them
  // earlier.
  solution.follow();
  return true;
}

bool HostProjectManager::saveElsewhere(const std::string& name, const ProjectHead& head, const std::string* directory,
                                       bool takesResults) {
  const std::string path = directoryOf(name);
  if (path.empty()) return false;
  std::error_code ignored;  // what is missing shows when the change is made
  std::filesystem::create_directories(splitPath(path).directory, ignored);
  // Asked before locking, because a lock needs a file in the directory, and a folder that is not a
  // project should not get one.
  if (isOfUser(path)) {
    note(quoted(name) + " is a folder of " + zynscript::shownPath(splitPath(path).directory) + ", but no project");
    return false;
  }
  std::unique_ptr<Place> place;
  // A directory that exists is locked where it stands. For a new name place stays null until the
  // change can make the directory.
  if (OSFile(path).exists() && !(place = Place::lock(name, path))) return false;
  JointChange change(path);
  if (!place && OSFile(path).exists()) {
    note(quoted(name) + " is open in another program");  // which has just made it
    return false;
  }
  if (!place && !(place = Place::make(name, path, change))) return false;

  const std::string file = place->getFile();
  HostSolution& solution = place->solution();
  HostSolution* const results = place_ && takesResults ? &place_->solution() : nullptr;
  // Must be asked while place_ is still the former project, as isAsStored compares the model with
  // the file of that one.
  const bool isChanged = results && !isAsStored();  // the results are those of the stored model
  // This and the next two lines look at what the target holds now. After finish its fields, title
  // and model would be those just saved.
  const bool replacesResults = solution.hasFields();
  const std::optional<std::string> replaced = titleAt(file);
  const std::string former = replaced && place_ ? modelAt(file) : "";
  const bool isWritten = write(change.replace(file), head, file) && solution.change(change, directory, results);
  if (!isWritten || !finish(change, name)) return false;
  solution.follow();
  // A script that runs again saves its own.
  if (replaced && (!replaced->empty() || former.empty()) && *replaced != head.title) {
    // The titles decide first: "Pump" saved over "Fan" is told here. A former project with the
    // same title, or with none, is judged by its model in the next branch, provided that it was
    // read.
    note("this was another project " + quoted(name) + ", with the title " + quoted(*replaced));
  } else if (!former.empty() && former != modelAt(file)) {
    note(quoted(name) + " has taken the place of another model of that name");
  }
  if (replacesResults) note("the results that " + quoted(name) + " had are gone");
  if (results && solution.exists() && application_.open().project.state.gridOutOfDate) {
    // An old grid is told in place of old results, never both.
    note("the grid that " + quoted(name) + " takes along is older than its model");
  } else if (isChanged && solution.hasFields()) {
    note("the results that " + quoted(name) + " takes along are older than its model");
  }
  // Lets go of the lock on the former project. The open model stays as it is and from now on
  // belongs to the new name.
  place_ = std::move(place);
  return true;
}

bool HostProjectManager::changeSolutionDirectory(const std::string& path) {
  if (!mayChangeOpen()) return false;
  HostSolution& solution = place_->solution();
  JointChange change(place_->path);
  // Here the directory is always passed on, while a save can give null to keep it. The model file
  // is no part of this change, so edits that were not saved stay unsaved.
  if (!solution.change(change, &path, &solution)) return false;
  if (!change.finish()) {
    note("the results cannot be moved");
    return false;
  }
  solution.follow();
  return true;
}

PDSolution* HostProjectManager::getSolution() { return place_ ? place_->solution().open() : nullptr; }

bool HostProjectManager::loadProjectDefinition(const std::string& category, const std::string& name) {
  if (!isCategoryAccepted(category)) return false;
  // Without a name nothing stored is read. The empty project takes the place of the open one, and
  // the former lock and category go with it.
  if (name.empty()) {
    application_.open(std::make_unique<HeadlessHost>());
    place_.reset();
    category_.clear();
    return true;
  }
  if (!isNameAccepted(name)) return false;
  const std::string path = directoryOf(name);
  if (path.empty() || !openFile(joinPath(path, projectFile), &category)) return false;
  // The new project has no directory of its own yet. If the old Place stayed, the next saveProject
  // would write the new model over the project that was open before.
  place_.reset();
  return true;
}

bool HostProjectManager::deleteProjectDefinition(const std::string& category, const std::string& name) {
  if (!isCategoryAccepted(category) || !isNameAccepted(name)) return false;
  const std::string file = joinPath(directoryOf(name), projectFile);
  const bool isDefinition = noteErrorsOf(file, [&] {
    // The head is read without a lock, only to compare the category. deleteProject then takes the
    // lock and refuses if the project is open here.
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
  // Nothing is stored: true only means that a project may be saved under this name.
  return !name.empty() && isCategoryAccepted(name);
}

bool HostProjectManager::importProject(const std::string& file, const std::string& type) {
  if (!isOwnFormat(type) || !openFile(file)) return false;
  // Like a project from a definition, an imported one has to be saved under a name first, but it
  // keeps the category that its file gives.
  place_.reset();
  return true;
}

bool HostProjectManager::exportProject(const std::string& file, const std::string& type, bool&, bool&) {
  // place_ and the marks of the project stay as they are, so an export does not count as a save.
  return isOwnFormat(type) && write(file, headOfOpen());
}

bool HostProjectManager::exportAssembly(const std::string& file, const std::string& type,
                                        zyninterface::GuiGeometryNodeInterface* node, bool&) {
  if (!isOwnFormat(type)) return false;
  if (!node) {
    note("there is nothing to export");
    return false;
  }
  Project& project = application_.open().project;
  PRJTransfObj& object = *node->getPrjTransfObj();
  if (object.getTypeCode() == TypeCode::overallDomain) {
    note(quoted(object.getName()) + " holds no geometry: export " +
         quoted(project.geometricModel.getRootAssembly()->getName()));
    return false;
  }
  const bool isDone = noteErrorsOf(file, [&] {
    ModelWriter writer(project);
    writer.add(object);
    XMLNode assembly("assembly");
    writer.moveInto(assembly);
    return writeStored(file, assembly);
  });
  const std::string material = materialFromAround(object);
  // Told only when the file was written. An empty text means that the object takes no material
  // from around it.
  if (isDone && !material.empty()) tellWithoutMaterial({{material, {quoted(object.getName())}}});
  return isDone;
}
