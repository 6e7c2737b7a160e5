/*
 * Decides where the results of a project lie and whether they may be changed, and copies, moves or
 * removes them. They lie in the project's directory or elsewhere; in the second case a file in the
 * project names the place, and a mark in the place names the project. The constructor reads both
 * and settles on a root, from which open() makes the solution when it is first needed. change()
 * prepares another root within a JointChange and remembers it in nextRoot_, and follow() then
 * switches to it. The functions at the end calculate a grid and write it into such a solution.
 */
#include "HostSolution.h"

#include <fcntl.h>
#include <sys/stat.h>

#include <algorithm>
#include <filesystem>
#include <map>

#include "base/ModelMessageSink.h"
#include "files/DirectorySearch.h"
#include "files/Paths.h"
#include "files/Trees.h"
#include "files/Unfinished.h"
#include "grid/PRJGrid.h"
#include "host/findings/GridLosses.h"
#include "project/Project.h"
#include "project/operations/ProjectGrid.h"
#include "solution/PDLockFile.h"
#include "solution/SolutionGrids.h"
#include "zynscript/Command.h"

namespace fs = std::filesystem;
using zynscript::note;
using zynscript::shownPath;

namespace {

// The first lies in the project's directory and holds the path of a root elsewhere. The second
// lies in that root and holds the mark. The third lies under the root in either case.
constexpr std::string_view placeFile = "solution", ownerFile = "project", dataDirectory = "DataSets";

// Closing counts, too, since a failed write may show only then.
bool writeLines(const std::string& path, const std::string& lines) {
  OSFile file(path);
  return file.open(FileMode::write, true) && file.putString(lines + '\n') && file.close();
}

// Empty where there is none.
std::string readLine(const std::string& path) {
  OSFile file(path);
  std::string line;
  if (file.isRegularFile() && file.open(FileMode::read, true)) file.readLine(line);
  return line == "\n" ? "" : line;
}

// Equal text needs no look at the disk. Otherwise two spellings or a link to the same directory
// count as the same, and a path that cannot be looked up gives false, not an exception.
bool areSame(const std::string& a, const std::string& b) {
  std::error_code missing;
  return a == b || fs::equivalent(a, b, missing);
}

// The added slashes make whole names count: /data/run2/ does not start with /data/run/. A
// directory is inside itself. Links are resolved first, and the end of a path need not exist yet.
bool isInside(const std::string& path, const std::string& directory) {
  std::error_code missing;
  return (fs::weakly_canonical(path, missing).string() + '/')
      .starts_with(fs::weakly_canonical(directory, missing).string() + '/');
}

bool isLink(const std::string& path) {
  std::error_code missing;
  return fs::is_symlink(path, missing);
}

// Of a directory with all that is in it, the first thing that is neither file nor directory. Behind a link can be
// anything, and a pipe would be waited for. Empty without any.
std::string findStranger(const std::string& directory) {
  // Asked first, because the iterator would follow a link that it is given as its start.
  if (isLink(directory)) return directory;
  std::error_code unreadable;
  constexpr auto readable = fs::directory_options::skip_permission_denied;
  for (fs::recursive_directory_iterator entry(directory, readable, unreadable), end; entry != end;
       entry.increment(unreadable)) {
    // These two look through a link at its target, so is_symlink is asked as well; a link to an
    // ordinary file would pass otherwise.
    const bool isKnown = entry->is_regular_file(unreadable) || entry->is_directory(unreadable);
    if (entry->is_symlink(unreadable) || !isKnown) return entry->path().string();
  }
  return {};
}

// Also behind a link to a disk that is away.
bool hasResults(const std::string& place) {
  const std::string data = joinPath(place, dataDirectory), solution = joinPath(data, "BaseSolution");
  return OSFile(solution).isDirectory() || isLink(solution) || (isLink(data) && !OSFile(data).exists());
}

// Whether a place has the results of a project and nothing else.
bool hasNothingElse(const std::string& place) {
  // leave() takes the whole place away on the strength of this, so a single unknown name has to
  // give false.
  DirectorySearch search(place);
  for (auto name = search.first(); name; name = search.next()) {
    const bool isOurs = *name == "." || *name == ".." || *name == dataDirectory || *name == ownerFile;
    if (!isOurs && !Unfinished::isName(*name)) return false;
  }
  return true;
}

// Stays when the directory is renamed. Its place in the file system alone could be another one's by now, so its birth
// counts, too, where the system knows it.
std::string numberOf(const std::string& directory) {
  // Gives inode, seconds and nanoseconds, such as "4711 1700000000 25". Where the birth is unknown
  // it ends in "0 0", and where statx fails it is empty.
  struct statx status {};
  if (statx(AT_FDCWD, directory.c_str(), 0, STATX_INO | STATX_BTIME, &status) != 0) return "";
  const auto born = status.stx_mask & STATX_BTIME ? status.stx_btime : statx_timestamp{};
  return std::to_string(status.stx_ino) + ' ' + std::to_string(born.tv_sec) + ' ' + std::to_string(born.tv_nsec);
}

// Not every machine knows the birth of what it reaches through a network.
bool areOfOne(const std::string& a, const std::string& b) {
  // For "4711 0 0" and "4711 1700000000 25" the place is "4711 ", and the first equals unborn, so
  // they match. Two known births that differ do not match, even with the same inode. The blank
  // kept in the place stops 471 from matching 4711.
  const std::string place = a.substr(0, a.find(' ') + 1), unborn = place + "0 0";
  return a == b || (b.starts_with(place) && (a == unborn || b == unborn));
}

void post(unsigned severity, const std::string& text) {
  ModelMessageSink::post(ModelMessageSink::files, severity, ModelMessageSink::wholeText, text.c_str());
}

std::string explainRefusal(PDSolution& solution) {
  if (solution.isReadOnly()) return "The results in " + solution.getPath() + " are only read: the grid is not kept.";
  const std::string place = solution.getLastError().text;  // before somebody else is asked for
  return solution.isInUse() ? "The solver is at work on the project's results: the grid is not kept."
                            : "The grid cannot be written to " + (place.empty() ? solution.getPath() : place);
}

}  // namespace

// --- Whose results they are

std::optional<HostSolution::Mark> HostSolution::readMark(const std::string& place) {
  // Strict, as a user can have a file of this name, too: exactly two lines, an absolute path and
  // then only digits and blanks. Anything else gives nullopt, and mayTake() then refuses the
  // place.
  OSFile file(joinPath(place, ownerFile));
  Mark mark;
  std::string more;
  const bool isMark = file.isRegularFile() && file.open(FileMode::read, true) && file.readLine(mark.project) &&
                      file.readLine(mark.number) && !file.readLine(more) && mark.project.starts_with('/') &&
                      mark.number.find_first_not_of(" 0123456789") == mark.number.npos;
  return isMark ? std::optional(mark) : std::nullopt;
}

// The path tells nothing: a copy can stand where its original was, and that can be anywhere by now.
std::string HostSolution::findOwner(const std::string& place) const {
  // Tries this project's number first, then the directory that the mark names, then everything
  // beside this project, where a renamed one may stand. Empty means no mark, or one whose project
  // was not found.
  const std::optional<Mark> mark = readMark(place);
  if (!mark) return {};
  if (areOfOne(mark->number, mark_.number)) return project_;
  if (areOfOne(mark->number, numberOf(mark->project))) return mark->project;
  std::error_code missing;
  for (const fs::directory_entry& beside : fs::directory_iterator(splitPath(project_).directory, missing)) {
    if (areOfOne(mark->number, numberOf(beside.path()))) return beside.path();
  }
  return {};
}

bool HostSolution::writeMark(JointChange& change, const std::string& place) const {
  return writeLines(change.replace(joinPath(place, ownerFile)), mark_.project + '\n' + mark_.number);
}

bool HostSolution::renewMark(JointChange& change) const {
  // The mark holds the path as well as the number, so it is stale once the project has been
  // renamed. When nothing is due, that counts as success.
  const bool isDue = isOwn_ && root_ != project_ && OSFile(root_).isWritable() && readMark(root_) != mark_;
  if (!isDue || writeMark(change, root_)) return true;
  note("no results can be kept in " + shownPath(root_));
  return false;
}

bool HostSolution::mayTake(const std::string& place) const {
  const auto refuse = [&](const std::string& reason) {
    note("no results can be kept in " + shownPath(place) + ": " + reason);
    return false;
  };
  std::error_code missing;
  // Climbs from the place towards the root of the file system and stops at this project, below
  // which results may lie. A project or a DataSets with results on the way up means that the new
  // ones would end up inside somebody else's data.
  fs::path around = fs::weakly_canonical(place, missing);
  for (; around.has_relative_path() && !areSame(around, project_); around = around.parent_path()) {
    const bool isProject = OSFile((around / "project.xml").string()).exists() &&
                           OSFile((around / PDLockFile::fileName).string()).exists(),
               hasResults = around.filename() == dataDirectory && OSFile((around / "BaseSolution").string()).exists();
    if (isProject || hasResults) return refuse("this is the folder of another project");
  }
  if (OSFile(joinPath(place, ownerFile)).exists() && !readMark(place))
    return refuse("its file \"project\" is none of ours");
  if (OSFile(joinPath(place, dataDirectory)).exists() && !hasResults(place))
    return refuse("its folder \"DataSets\" is none of ours");
  // No known owner is no obstacle here, since change() asks only about a place that the user has
  // named.
  const std::string owner = findOwner(place);
  return owner.empty() || owner == project_ || refuse("they would belong to " + shownPath(owner));
}

// --- The solution

HostSolution::HostSolution(std::string projectDirectory, const std::string& madeAt, bool isLocked)
    : project_(std::move(projectDirectory)), mark_{project_, numberOf(madeAt)}, isLocked_(isLocked) {
  // A copied project brings this file along, while the mark in the place still has the number of
  // the original. The owner found is then the original, and the copy turns to its own directory.
  // If no owner is found, the place is used, but only for reading.
  const std::string named = joinPath(project_, placeFile), place = readLine(named);
  const bool isElsewhere = !place.empty() && !areSame(place, project_);
  const std::string owner = isElsewhere ? findOwner(place) : project_;
  if (owner.empty() || owner == project_) {
    takePlace(isElsewhere ? place : project_, !owner.empty());
    return;
  }
  note("the results in " + shownPath(place) + " belong to " + shownPath(owner) +
       "; this copy of it keeps its own in its directory");
  // Without the lock the file stays, and the same note comes at the next opening.
  if (isLocked_) OSFile(named).remove();
  takePlace(project_, true);
}

// With a note where results can only be read. Unless it is known, they may be another project's.
void HostSolution::takePlace(const std::string& root, bool isKnown) {
  root_ = root;
  // Otherwise open() would go on handing out the solution of the former place.
  solution_.reset();
  const std::string reason = isKnown ? whyOnlyRead(root_) : "they may be those of another project";
  isOwn_ = reason.empty() && isLocked_;
  // A project without the lock can only read anyway, so it gets a note only when the owner is
  // unknown.
  if (reason.empty() || (!isLocked_ && isKnown)) return;
  note(isLost() ? "there are no results any more in " + shownPath(root_) +
                      "; change_solution_directory takes the place where they are now, or where new ones go"
                : "the results in " + shownPath(root_) + " are read, but not changed: " + reason +
                      ". With another path, change_solution_directory takes a copy there" +
                      (isKnown ? "" : "; with that one, it makes them this project's"));
}

// Empty where they can be changed.
std::string HostSolution::whyOnlyRead(const std::string& root) {
  // The first reason found is the one given, from the whole tree down to the single lock file. A
  // lock file that does not exist is no obstacle.
  const std::string data = joinPath(root, dataDirectory), stranger = findStranger(data);
  if (!stranger.empty()) return shownPath(stranger) + (isLink(stranger) ? " is a link" : " is no file");
  const OSFile place(OSFile(data).exists() ? data : root);  // a new project has none yet
  if (place.exists() && !place.isWritable()) return "their folder may not be written";
  const OSFile lock(joinPath(PDNode::makeSolutionPath(root, 0), PDLockFile::fileName));
  return !lock.exists() || lock.isWritable() ? "" : shownPath(lock.getFullPath()) + " may not be written";
}

// As after the projects were restored elsewhere, or while a disk is away.
bool HostSolution::isLost() const { return root_ != project_ && !OSFile(root_).isDirectory(); }

bool HostSolution::exists() const {
  // Without its locks it would have to be made first.
  const auto hasLock = [&](const char* part) {
    return OSFile(joinPath(joinPath(getPath(), part), PDLockFile::fileName)).getSize() > 0;
  };
  // Own results need only the directory. Those that are only read need both locks, at the top and
  // in ECS, and neither may be empty.
  return OSFile(getPath()).isDirectory() && (isOwn_ || (hasLock("") && hasLock("ECS")));
}

bool HostSolution::hasFields() {
  // False also for results that are only read, whatever fields they have.
  PDSolution* const solution = isOwn_ && exists() ? open() : nullptr;
  return solution && countFields(*solution) > 0;
}

PDSolution* HostSolution::open() {
  // Opened once and kept until takePlace() or remove() resets it. A failure leaves solution_
  // empty, so the next call tries again.
  if (solution_) return solution_.get();
  const std::string path = getPath(), place = joinPath(root_, dataDirectory);
  std::error_code failure;
  // Directories are made only for own results; where they are only read, nothing is created, and a
  // place without any ends below.
  if (isOwn_) fs::create_directories(place, failure);
  if (failure || (!isOwn_ && !exists())) {
    note((isOwn_ ? "there is no room for results in " : "there are no results in ") + shownPath(place));
    return nullptr;
  }
  auto solution = std::make_unique<PDSolution>(path, !isOwn_);
  try {
    const bool isBuilt = solution->build();
    if (isBuilt) solution_ = std::move(solution);
    if (!isBuilt) note("no results can be kept in " + shownPath(path));
  } catch (const PDError& error) {
    note(shownPath(error.what() + error.getDetail()));
  }
  return solution_.get();
}

bool HostSolution::isInUse() {
  // exists() is asked first, since open() could create directories just to answer the question.
  PDSolution* const solution = exists() ? open() : nullptr;
  if (!solution || !solution->isInUse()) return false;
  note("the solver is at work on the results");
  return true;
}

bool HostSolution::copyTo(const std::string& place, bool isMoved) {
  PDSolution* const from = exists() ? open() : nullptr;  // without locks nobody is at work there
  OSFile* const held = from ? from->lockSolution() : nullptr;
  // Without the lock there are two refusals: the solver is at work, or there are results that
  // could not be opened. In other cases the copy goes on without a lock.
  if (!held && (from ? from->isInUse() : exists())) return false;  // else nobody can write there
  if (isOwn_) JointChange::settle(getPath());
  const std::string data = joinPath(root_, dataDirectory);
  std::string failed;
  if (!isMoved) {
    failed = copyThroughLinks(data, place, PDSolution::isResult);
  } else if (!linkTree(data, place)) {
    failed = data;
  }
  // Before the outcome is looked at, so that a failed copy gives the lock back, too.
  if (from) from->unlockSolution(held);
  if (!failed.empty()) {
    std::error_code missing;
    const bool mayFollow = !isLink(failed) || PDSolution::isResult(failed, fs::weakly_canonical(failed, missing));
    note("the results cannot be copied: " + shownPath(failed) + (mayFollow ? "" : " leads to no result of its name"));
  }
  return failed.empty();
}

std::string HostSolution::chooseRoot(const std::string* directory, bool keepsResults) const {
  // Without a named directory, results stay where they are if they are own or are to be kept;
  // otherwise the project's directory takes the new ones.
  if (!directory) return isOwn_ || keepsResults ? root_ : project_;
  if (!isOwn_ && areSame(*directory, root_)) return root_;
  // The added empty name and parent_path() drop a slash at the end: /disk and /disk/ both give
  // /disk. For the project /work/car the root becomes /disk/car. Only when the old root is lost,
  // and the named directory itself holds a solution, is it taken as it stands.
  const fs::path named = (fs::absolute(*directory) / "").parent_path();
  const bool isPlace = isLost() && OSFile(PDNode::makeSolutionPath(named.string(), 0)).isDirectory();
  return (isPlace ? named : named / fs::path(project_).filename()).string();
}

// Either the place that was only read becomes this project's, or the user has moved the results there himself.
bool HostSolution::hasOwnAt(const std::string& place) const {
  // When this is true, change() copies nothing and only writes down the place. A DataSets that is
  // a link never qualifies.
  if (!OSFile(joinPath(place, dataDirectory)).isDirectory() || isLink(joinPath(place, dataDirectory))) return false;
  if (place == root_) return whyOnlyRead(place).empty();  // else a copy takes their place
  if (isLost()) return true;
  return !exists() && place != project_ && findOwner(place) == project_;
}

// Prepares the files within the JointChange; root_ stays as it is until follow(). The source tells
// where results come from: this object keeps its own, another one is copied from, and null starts
// without any.
bool HostSolution::change(JointChange& change, const std::string* directory, HostSolution* source) {
  if (directory && directory->empty()) {
    note("a place for results needs a name");
    return false;
  }
  for (HostSolution* const each : {this, source}) {  // there can be links since they were opened
    // Taking the same root again turns isOwn_ off if something now speaks against changes there.
    if (each && each->isOwn_ && !whyOnlyRead(each->root_).empty()) each->takePlace(each->root_, true);
  }
  nextRoot_ = chooseRoot(directory, source == this);
  // Both paths are stored as one line each, the root in the project's file and the project in the
  // mark, so neither may contain a break.
  if (directory && nextRoot_ != project_ && (nextRoot_ + project_).find_first_of("\r\n") != nextRoot_.npos) {
    note("no results can be kept in " + shownPath(nextRoot_) + ": no path with a line break is found again");
    return false;
  }
  const bool isMoved = nextRoot_ != root_;
  if (!isMoved && source == this && (isOwn_ || !directory)) {
    // Place and results stay. An empty nextRoot_ tells follow() to do nothing, and at most the
    // mark is written anew.
    nextRoot_.clear();
    return renewMark(change);
  }
  if (isInUse() || (source && source != this && source->isInUse())) return false;
  if (directory && !mayTake(nextRoot_)) return false;
  if (source == this && hasOwnAt(nextRoot_)) return choosePlace(change);
  const std::string data = joinPath(nextRoot_, dataDirectory);
  const bool isThere = OSFile(data).exists();
  // A move must not land on results that are there already, nor inside the DataSets that is being
  // left, since leave() would take the new copy away with it. Without a named directory, the
  // DataSets in the project's directory is replaced.
  if (isMoved && ((directory && isThere) || isInside(nextRoot_, joinPath(root_, dataDirectory)))) {
    note("there are results already in " + shownPath(nextRoot_));
    return false;
  }
  if (!source || !hasResults(source->root_)) {
    change.remove(data);
  } else {
    const std::string place = change.replace(data);
    if (!source->copyTo(place, source == this && isOwn_)) return false;
    if (!isMoved && isThere && !isLink(data) && !keepFiles(PDLockFile::fileName, data, place)) return false;
  }
  if (!isMoved && isOwn_) return renewMark(change);
  // Results that were only read stay where they are; only own ones are cleared from their former
  // place.
  if (isOwn_) leave(change);
  return choosePlace(change);
}

// The next one, in both files.
bool HostSolution::choosePlace(JointChange& change) const {
  const std::string named = joinPath(project_, placeFile);
  // The project's directory needs neither file, so a return to it just removes the one that names
  // the place.
  if (nextRoot_ != project_) return writeLines(change.replace(named), nextRoot_) && writeMark(change, nextRoot_);
  change.remove(named);
  return true;
}

// Takes the results away, and their place with them unless there is something else.
void HostSolution::leave(JointChange& change) const {
  if (root_ != project_) {
    // The next root can lie inside this one, as in a move from /disk/car to /disk/car/new/car.
    // Then, as with foreign files, only the mark and DataSets go.
    const bool isWhole = !isLink(root_) && hasNothingElse(root_) && !isInside(nextRoot_, root_);
    if (isWhole) return change.remove(root_);
    change.remove(joinPath(root_, ownerFile));
  }
  change.remove(joinPath(root_, dataDirectory));
}

// What lies in the project's directory goes with that. Of a link to a project the link goes, and the project stays.
bool HostSolution::remove(JointChange& change) {
  if (isInUse()) return false;
  // Let go before its files are taken away.
  solution_.reset();
  if (isOwn_ && root_ != project_ && !isLink(project_)) leave(change);
  return true;
}

void HostSolution::follow() {
  // Belongs after a change() that succeeded, as nextRoot_ is set there before the later steps can
  // refuse.
  if (!nextRoot_.empty()) takePlace(nextRoot_, true);
}

static bool keepGrid(const PRJGrid& grid, Project& project, PDSolution& solution) {
  const std::size_t fields = countFields(solution);
  // A changed model is an obstacle only if there are fields of the solver; without any, the grid
  // is written even before the model is saved.
  if (fields > 0 && project.state.modified != 0) {
    post(ModelMessageSink::error,
         "The model was changed since it was saved: its results stay, and the grid is not kept. Save it first.");
    return false;
  }
  if (!solution.writeGridsAndSteps(grid, buildTimeGridList(project).get())) {
    post(ModelMessageSink::error, explainRefusal(solution));
    return false;
  }
  project.state.gridKept();
  // With 12 fields before and 9 after, 12 - min(12, 9) = 3 are lost; with 14 after, it is 12 - 12
  // = 0. Without the minimum the unsigned difference would wrap.
  const std::size_t lost = fields - std::min(fields, countFields(solution));
  if (lost > 0) {
    post(ModelMessageSink::information,
         "The new grid has no place for " + std::to_string(lost) + " fields of the solver, which are gone.");
  }
  return true;
}

MadeGrid makeAndKeepGrid(Project& project, PDSolution* solution) {
  MadeGrid made{calculateGrid(project)};
  if (!made.grid) return made;
  for (const std::string& loss : findGridLosses(project, *made.grid)) post(ModelMessageSink::warning, loss);
  // Without a solution, or after a failed write, the caller still gets the calculated grid, with
  // isKept false.
  made.isKept = solution && keepGrid(*made.grid, project, *solution);
  std::unique_ptr<PRJGrid> stored = made.isKept ? solution->readGridCopy() : nullptr;
  // The grid is kept even if it cannot be read back; the calculated one is returned then.
  if (!stored) return made;
  std::map<int, const char*> names;  // which the files do not have
  // These pointers come from the calculated grid, so it has to live until the names are set on the
  // stored one, matched by gridId. That is why it is replaced last.
  for (const PRJGrid& each : grids(*made.grid)) names[each.gridId] = each.getName();
  for (PRJGrid& each : grids(*stored)) each.setName(names[each.gridId]);
  made.grid = std::move(stored);
  return made;
}
