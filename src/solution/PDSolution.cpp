/*
 * Keeps the object tree of a solution in step with its directory: the constructor lays out the
 * parts, build brings them up and then takes in grid directories that the base or the disk has.
 * Grid directories are children of the tree and also entries of msps_, so adding or forgetting one
 * touches both. Steps that change the whole run through changingAll, which holds the locks
 * meanwhile, and many of them then visit the grid directories until one fails. A scenario leaves
 * history, lock and grid files to root(); it pulls new grids through followBase, while followGrids
 * pushes changes down to open scenarios.
 */
#include "solution/PDSolution.h"

#include <filesystem>
#include <set>
#include <unordered_set>

#include "files/DirectorySearch.h"
#include "files/JointChange.h"
#include "files/NumberText.h"
#include "files/Paths.h"
#include "files/Trees.h"
#include "files/Unfinished.h"
#include "grid/GridTreeFile.h"

namespace {

// Searches the tree below the directory, not the directory itself. Name and kind must both match,
// so a file does not pass for a directory of the same name; a mismatch still goes on into the
// inner directory.
bool hasNode(const PDDirectory& directory, const std::string& name, bool isDirectory) {
  return std::ranges::any_of(directory.children(), [&](const PDNode* part) {
    const auto* const inner = dynamic_cast<const PDDirectory*>(part);
    return (part->getName() == name && isDirectory == (inner != nullptr)) ||
           (inner && hasNode(*inner, name, isDirectory));
  });
}

// Of those that the solver solves.
bool hasField(const std::string& directory) {
  for (int id = 1; id <= SolverVariables::getMaxId(); ++id) {
    const bool isSolved = SolverVariables::hasFlagById(id, SolverVariables::variableControlBit);
    if (isSolved && OSFile(joinPath(directory, SolverVariables::getNameById(id))).isRegularFile()) return true;
  }
  return false;
}

}  // namespace

PDSolution::PDSolution(std::string_view path, bool readOnly, PDSolution* base)
    : PDDirectory(path, readOnly), base_(base) {
  // The root's directory is entered here and not in build, so getMsp(0) can be used on a solution
  // that was never built.
  msps_[0] = &add<PDMsp>(0, readOnly, base_);
  if (!base_) {
    history_ = &add<PDHistory>("history");
    historyBackup_ = &add<PDHistoryBackup>();
    userVars_ = &add<PDUserVars>();
  }
  tables_ = &add<PDECS>();
  if (!base_) {
    timeSteps_ = &add<PDTransGridFile>();
    exchange_ = &add<PDExchange>();
  }
  temp_ = &add<PDDirectory>("PDTemp");
  // A scenario stops here. The pointers set below stay null in it, which is why the shared parts
  // are reached through root(). Being listed lets the base pass on grid changes and name its
  // scenarios.
  if (base_) {
    base_->scenarios_.push_back(this);
    isListed_ = true;
    return;
  }
  gridFile_ = &add<PDGridFile>();
  connectivity_ = &add<PDFile>("connectivity", true);
  lockFile_ = &add<PDLockFile>();
  lockFile_->setReadOnly(false);
}

PDSolution::~PDSolution() {
  // A base that goes first clears isListed_ in its scenarios, so base_ is not touched after its
  // end.
  if (isListed_) std::erase(base_->scenarios_, this);
  for (PDSolution* const scenario : scenarios_) scenario->isListed_ = false;
}

void PDSolution::setReadOnly(bool readOnly) {
  PDDirectory::setReadOnly(readOnly);
  if (lockFile_) lockFile_->setReadOnly(false);  // readers tell the solver of themselves, too
}

PDSolution& PDSolution::root() {
  PDSolution* solution = this;
  while (solution->base_) solution = solution->base_;
  return *solution;
}

bool PDSolution::build() {
  const bool isMade = create();
  // Settled before the parts are built, so that they meet the directory as it is afterwards.
  // Scenarios and readers leave this to others.
  if (!base_ && !isReadOnly()) JointChange::settle(getPath());
  if (lockFile_) lockFile_->prepare();
  // The lock file was prepared above and is left out. The steps that can add or remove children
  // come after this loop, since they would change the list it walks through.
  for (PDNode* const part : children()) {
    if (part != lockFile_) part->build();
  }
  followBase();
  takeMspsFromDisk();
  removeLeftOvers();
  current_ = getMsp(0);
  setBuilt(isMade);
  return isMade;
}

// --- Grid directories

// The base can have got other grids. A directory whose grid is gone stays, with its results.
void PDSolution::followBase() {
  if (!base_) return;
  // The bases go first, from the root upwards: a grid new to the root reaches a scenario of a
  // scenario only once the one between them has it.
  base_->followBase();
  for (const PDMsp* const directory : base_->getMsps()) {
    // Called for its effect: findMsp adds the directory here if the base alone has it.
    if (directory->hasGrid()) findMsp(directory->getIndex());
  }
}

PDMsp* PDSolution::getMsp(int gridId) const {
  const auto found = msps_.find(gridId);
  return found == msps_.end() ? nullptr : found->second;
}

// The answer is a copy, so callers may forget directories while they walk through it, as
// followGrids and removeMspExcept do.
std::vector<PDMsp*> PDSolution::getMsps() const {
  const auto directories = msps_ | std::views::values;
  return {directories.begin(), directories.end()};
}

// A known directory is built again, which restores one that is gone from disk. Null for a negative
// id, or when a new directory without a base cannot be built.
PDMsp* PDSolution::getOrCreateMsp(int gridId) {
  if (gridId < 0) return nullptr;
  if (PDMsp* const known = getMsp(gridId)) {
    known->build();
    return known;
  }
  PDMsp& made = add<PDMsp>(gridId, isReadOnly(), base_);
  const bool isBuilt = made.build();
  // Entered before the check, because forgetMsp looks the directory up in the map and erases what
  // it finds.
  msps_[gridId] = &made;
  if (isBuilt || made.getBase()) return &made;
  forgetMsp(made);
  return nullptr;
}

// Goes from cheap to costly: first the map, then the disk, then the bases. When none of them has
// the directory the known object is returned even though nothing is on disk, or null if there is
// none.
PDMsp* PDSolution::findMsp(int gridId) {
  PDMsp* const known = getMsp(gridId);
  if (gridId < 0 || (known && known->exists())) return known;
  const bool isThere = hasSubdirectory("msp", gridId) || (base_ && base_->findMsp(gridId));
  return isThere ? getOrCreateMsp(gridId) : known;
}

PDMsp* PDSolution::nextMsp() {
  if (!current_) return nullptr;
  // Ids may have gaps. With 0, 2 and 5, the step from 2 leads to 5 and the one from 5 to null,
  // where it stays until firstMsp or selectMsp starts anew.
  const auto next = msps_.upper_bound(current_->getIndex());
  return current_ = next == msps_.end() ? nullptr : next->second;
}

void PDSolution::forgetMsp(PDMsp& directory) {
  const auto at = msps_.find(directory.getIndex());
  // Stepping back keeps a running walk whole: of 0, 2 and 5, forgetting the current 2 makes 0
  // current, and nextMsp then goes on to 5. Forgetting the first one leaves no current directory.
  if (current_ == &directory) current_ = at == msps_.begin() ? nullptr : std::prev(at)->second;
  msps_.erase(at);
  takeChild(directory);
}

std::vector<int> PDSolution::listMsps(const std::string& path) {
  std::vector<int> gridIds;
  DirectorySearch search(path, "msp_*");
  for (auto name = search.first(); name; name = search.next()) {
    // The number after "msp_"; without one it becomes -1 and is turned down below. The minimum
    // keeps substr from throwing on a name shorter than four characters.
    const std::int64_t gridId =
        leadingInteger(std::string_view(*name).substr(std::min<std::size_t>(4, name->size()))).value_or(-1);
    // The name is made again from the number and compared, so "msp_12x", which also begins with
    // 12, is no grid directory. The range is checked before the cast to int below.
    const bool isGrid = gridId >= 0 && gridId <= std::numeric_limits<int>::max() &&
                        *name == makeIndexedName("msp", static_cast<unsigned>(gridId)) &&
                        OSFile(joinPath(path, *name)).isDirectory();
    if (isGrid) gridIds.push_back(static_cast<int>(gridId));
  }
  std::ranges::sort(gridIds);
  return gridIds;
}

void PDSolution::takeMspsFromDisk() {
  // For a scenario this is the file of the root. Without it, directories on disk are not taken for
  // grids.
  if (!OSFile(getConnectivityPath()).exists()) return;
  for (const int gridId : listMsps(getPath())) findMsp(gridId);
}

std::vector<std::string> PDSolution::listScenarios() const {
  // Canonical paths in a set: a scenario reached by several links or routes counts once, and the
  // result is sorted. Paths that cannot be resolved are left out.
  std::set<std::filesystem::path> paths;
  const auto add = [&](const std::string& path) {
    std::error_code missing;
    const std::filesystem::path place = std::filesystem::canonical(path, missing);
    if (!missing && OSFile(path).isDirectory()) paths.insert(place);
  };
  for (const PDSolution* const scenario : scenarios_) {
    add(scenario->getPath());
    for (const std::string& path : scenario->listScenarios()) add(path);
  }
  // Looks at the parent directory: for P/BaseSolution/X the scenarios are sought as P/Scenario_*,
  // whether they are open or not.
  const PathParts parts = splitPath(std::filesystem::path(getPath()).parent_path().string());
  if (parts.name == "BaseSolution") {
    DirectorySearch search(parts.directory, "Scenario_*");
    for (auto name = search.first(); name; name = search.next()) add(joinPath(parts.directory, *name));
  }
  return {paths.begin(), paths.end()};
}

// Directories whose grid is still there follow the disk. Of the others a scenario keeps the
// directory and reads its status again, while a solution without a base forgets the object.
void PDSolution::followGrids(const PRJGrid& written) {
  std::unordered_set<int> gridIds;
  for (const PRJGrid& grid : grids(written)) gridIds.insert(grid.gridId);
  for (PDMsp* const directory : getMsps()) {
    if (gridIds.contains(directory->getIndex())) {
      directory->followDisk(&written);
    } else if (base_) {
      directory->readStatus();  // there is none any more
    } else {
      forgetMsp(*directory);
    }
  }
  if (base_) {
    followBase();
  } else {
    for (const int gridId : gridIds) getOrCreateMsp(gridId);
  }
  // The scenarios come last, because their followBase copies the list of grids that this solution
  // has just brought up to date.
  for (PDSolution* const scenario : scenarios_) scenario->followGrids(written);
}

// Files whose writers were killed.
void PDSolution::removeLeftOverFiles() {
  // The solution's own directory and those of its children are searched, each without its
  // subdirectories.
  std::vector<std::string> directories{getPath()};
  for (const PDDirectory* const part : children<PDDirectory>()) directories.push_back(part->getPath());
  for (const std::string& directory : directories) {
    DirectorySearch search(directory);
    for (auto name = search.first(); name; name = search.next()) {
      if (Unfinished::isName(*name)) Unfinished::removeAbandoned(joinPath(directory, *name));
    }
  }
}

// Of grids that are gone, too. Somebody who is at work here may be adding one, and is not waited for.
void PDSolution::removeLeftOvers() {
  if (isReadOnly()) return;
  const Locks locks(*this, 0);
  if (!locks) return;
  removeLeftOverFiles();
  if (base_) return;
  const GridTreeFile tree = GridTreeFile::read(getConnectivityPath());
  // A tree that was read in part lacks ids, and the directories of those grids would be deleted
  // below with their results.
  if (!tree.isWhole) return;
  std::vector<int> gridIds;
  for (const GridTreeRecord& record : tree.records) gridIds.push_back(record.id);
  removeMspExcept(gridIds);
}

bool PDSolution::removeMspExcept(const std::vector<int>& gridIds) {
  return changingAll([&] {
    const std::unordered_set<int> kept(gridIds.begin(), gridIds.end());
    for (PDMsp* const directory : getMsps()) {
      // The root's directory stays even when 0 is not among the ids: {2} keeps 0 and 2.
      if (directory->getIndex() == 0 || kept.contains(directory->getIndex())) continue;
      directory->remove();
      forgetMsp(*directory);
    }
    return true;
  });
}

bool PDSolution::deleteGridDomain(int gridId) {
  return changingAll([&] {
    // findMsp also brings in a directory that is on disk only, so that it can be removed. One that
    // is not there counts as deleted, while the root grid is refused.
    PDMsp* const directory = findMsp(gridId);
    if (!directory) return true;
    if (gridId == 0) return false;
    directory->remove();
    forgetMsp(*directory);
    return true;
  });
}

// A negative id means the solution itself. An unknown grid gives an empty string, and is not
// looked for on disk.
std::string PDSolution::getTempPath(int gridId) {
  if (gridId < 0) return temp_->getPath();
  const PDMsp* const directory = getMsp(gridId);
  return directory ? directory->getTempPath() : std::string();
}

// --- Status

void PDSolution::readStatusOf(int gridId) {
  if (PDMsp* const directory = findMsp(gridId)) directory->readStatus();
  getHistory().readStatus();
  getHistoryBackup().readStatus();
}

// Stops at the first failure: without the grid directory, or if its status cannot be written, the
// histories are not written either.
bool PDSolution::writeStatusOf(int gridId) {
  PDMsp* const directory = findMsp(gridId);
  return directory && directory->writeStatus() && getHistory().writeStatus() && getHistoryBackup().writeStatus();
}

void PDSolution::readAllStatus() {
  for (PDMsp* const directory : getMsps()) directory->readStatus();
  getHistory().readStatus();
  getHistoryBackup().readStatus();
}

bool PDSolution::commitAllStatus() {
  return forEachMsp([](PDMsp* directory) { return directory->writeStatus(); }) && getHistory().commitVariableList() &&
         getHistoryBackup().commitVariableList();
}

bool PDSolution::hasRange(std::uint32_t code, int gridId) const {
  double lower, upper;
  const PDMsp* const directory = getMsp(gridId);
  return directory && directory->getRange(code, lower, upper);
}

// --- Results

bool PDSolution::purgeResults() {
  return changingAll(
      [this] { return std::ranges::all_of(children(), [](PDNode* part) { return part->purgeResults(); }); });
}

bool PDSolution::clearDirectory(std::string_view name) {
  return changingAll([&] { return forEachMsp([&](PDMsp* directory) { return directory->purgeChild(name); }); });
}

bool PDSolution::purgeSnapShotAll(SnapShot which) {
  return changingAll([&] { return forEachMsp([&](PDMsp* directory) { return directory->purgeSnapShot(which); }); });
}

bool PDSolution::removeFieldAll(std::uint32_t code, SnapShot which) {
  return changingAll(
      [&] { return code != 0 && forEachMsp([&](PDMsp* directory) { return directory->removeField(which, code); }); });
}

bool PDSolution::computeSpeedAll() {
  return changingAll([&] { return forEachGrid([](PDMsp* directory) { return directory->computeSpeed(); }); });
}

bool PDSolution::copySnapShotAll(SnapShot from, SnapShot to, PDSolution* source) {
  return changingAll([&] {
    // A source that is a scenario first takes in the grids of its base, since getMsp below does
    // not look for them. A grid without a match in the source ends the copying with false.
    if (source) source->followBase();
    return forEachGrid([&](PDMsp* directory) {
      const PDMsp* const other = source ? source->getMsp(directory->getIndex()) : directory;
      return other && directory->copySnapShot(from, to, other);
    });
  });
}

bool PDSolution::backupHistory() {
  return changingAll([this] {
    // The backup needs a status, because restoreHistory refuses one without it; so it is written
    // here first if the history has none.
    return (getHistory().hasStatus() || getHistory().writeStatus()) &&
           getHistoryBackup().copyFromHistory(getHistory().getPath());
  });
}

bool PDSolution::restoreHistory() {
  return changingAll(
      [this] { return getHistoryBackup().hasStatus() && getHistory().copyFromHistory(getHistoryBackup().getPath()); });
}

// --- Locks

// In the order in which they are taken.
std::array<PDLockFile*, 3> PDSolution::getLockFiles() {
  return {root().lockFile_, &getHistory().getLockFile(), &tables_->getLockFile()};
}

PDSolution::Locks::Locks(PDSolution& solution, int retries) {
  for (PDLockFile* const file : solution.getLockFiles()) {
    // After the first refusal the remaining files are not tried. Locks already taken stay in the
    // list until this object ends, though it counts as not held.
    held_ = held_ && locks_.emplace_back(*file, retries);
  }
  // Done under the locks and before the caller's step, which thus does not begin on top of a
  // half-made change.
  if (held_) JointChange::settle(solution.root().getPath());
}

bool PDSolution::isInUse() {
  return std::ranges::any_of(getLockFiles(), [](PDLockFile* file) { return file->isWritable() && file->isLocked(0); });
}

bool PDSolution::isLocked(int tries) {
  // Handed on to the base because history_ and lockFile_ are null in a scenario.
  if (base_) return base_->isLocked(tries);
  return history_->isLocked(tries) || tables_->isLocked(tries) || lockFile_->isLocked(tries);
}

// --- The whole

bool PDSolution::importProjectData(const std::string& source, bool move) {
  if (base_ || isRefused()) return false;
  const Locks locks(*this);
  if (!locks) return false;
  const auto has = [&](std::string_view name) { return OSFile(joinPath(source, name)).exists(); };

  getMsp(0)->copyFromDirectory(source);
  if (has("grid") && !gridFile_->copyFrom(joinPath(source, "grid"))) throw PDECannotCopy(joinPath(source, "grid"));
  if (has("history")) history_->copyFromHistory(joinPath(source, "history"));
  if (has("Translator")) temp_->copyFromPath(joinPath(source, "Translator"));
  if (has("uvardata")) {
    const std::string variables = joinPath(source, "uvardata");
    // The one old file is stored under both names.
    for (const std::string_view name : {"uvardata", "userdata"}) {
      if (!OSFile(variables).copyTo(joinPath(userVars_->getPath(), name))) throw PDECannotCopy(variables);
    }
  }
  if (has("catalog")) {
    // Read after the history was copied, as its counts decide whether that copy stays: with
    // neither monitor nor residual entries it is purged.
    history_->readStatusFrom(joinPath(source, "catalog"));
    const PDHistory::Status& status = history_->getStatus();
    if (status.monitorEntryCount == 0 && status.residualEntryCount == 0) history_->purgeResults();
  }
  if (!history_->writeStatus()) throw PDECannotWrite(history_->getPath());
  if (!GridTreeFile::writeEmpty(getConnectivityPath())) throw PDECannotWrite(getConnectivityPath());
  // The grid file and the tree on disk are new, so a tree held in memory would be out of date.
  forgetGrid();
  // The source is removed only from here on; an exception above leaves it complete.
  if (!move) return true;
  for (const std::string_view name :
       {"end", "start", "geometry", "grid", "history", "Translator", "uvardata", "catalog"}) {
    OSFile taken(joinPath(source, name));
    if (taken.exists()) taken.isDirectory() ? taken.removeTree() : taken.remove();
  }
  return true;
}

bool PDSolution::isResult(const std::string& link, const std::string& target) {
  const auto holds = [&](std::string_view part) { return OSFile(joinPath(target, part)).isDirectory(); };
  const bool isGrid = holds("end") && OSFile(joinPath(target, "catalog")).isRegularFile();
  if (holds("BaseSolution") || holds("msp_0") || isGrid || hasField(target)) return true;
  const std::string name = splitPath(target).name;
  const bool isDirectory = OSFile(target).isDirectory();
  // The weakest evidence, a name, counts only if link and target share it. A plain file may be
  // named like a solver variable; otherwise the parts of a fresh PDSolution serve as the list of
  // known names and kinds.
  return name == splitPath(link).name &&
         ((!isDirectory && SolverVariables::getIdByName(name) > 0) || hasNode(PDSolution(""), name, isDirectory));
}

bool PDSolution::copyToRoot(std::string_view oldRoot, std::string_view newRoot) {
  while (oldRoot.ends_with('/')) oldRoot.remove_suffix(1);
  const std::string_view path = getPath();
  // The rest must begin with a slash, so that whole names are compared: the root "/a" fits "/a/p"
  // but not "/ab/p". The slashes at the end of oldRoot were cut off for this.
  if (newRoot.empty() || !path.starts_with(oldRoot) || !path.substr(oldRoot.size()).starts_with('/')) return false;
  const Locks locks(*this);
  // A reader may copy without the locks.
  if (!locks && !isReadOnly()) return false;  // the solver is writing
  const std::string destination = joinDirectoryPath(newRoot, path.substr(oldRoot.size()));
  std::error_code failure;  // then the change cannot be made
  std::filesystem::create_directories(std::filesystem::path(destination).parent_path().parent_path(), failure);
  JointChange change(destination);
  const std::string made = change.replace(destination);
  const bool isOld = OSFile(destination).exists();
  // The new tree first takes on what is at the destination. The loop below then removes whatever
  // bears the name of a solution part, so old results do not mix with the copy.
  if (isOld && !linkTree(destination, made)) return false;  // what is no part of a solution stays
  for (const PDNode* const part : children()) std::filesystem::remove_all(joinPath(made, part->getName()), failure);
  // An existing destination keeps its own lock file. finish comes last, so a failure in an earlier
  // step leaves the change unfinished.
  return copyThroughLinks(std::string(path), made, isResult).empty() &&
         (!isOld || keepFiles(PDLockFile::fileName, destination, made)) && change.finish();
}
