#include "HostSolution.h"

#include <algorithm>
#include <filesystem>

#include "files/DirectorySearch.h"
#include "files/Paths.h"
#include "files/Trees.h"
#include "solution/PDLockFile.h"
#include "solution/PDMsp.h"
#include "zynscript/Command.h"

namespace fs = std::filesystem;
using zynscript::note;
using zynscript::shownPath;

namespace {

constexpr std::string_view placeFile = "solution", ownerFile = "project", dataDirectory = "DataSets";

bool writeLine(const std::string& path, const std::string& line) {
  OSFile file(path);
  return file.open(FileMode::write, true) && file.putString(line + '\n') && file.close();
}

// Empty where there is none.
std::string readLine(const std::string& path) {
  OSFile file(path);
  std::string line;
  if (file.isRegularFile() && file.open(FileMode::read, true)) file.readLine(line);
  return line == "\n" ? "" : line;
}

bool areSame(const std::string& a, const std::string& b) {
  std::error_code missing;
  return a == b || fs::equivalent(a, b, missing);
}

bool isInside(const std::string& path, const std::string& directory) {
  return (fs::path(path).lexically_normal().string() + '/').starts_with(directory + '/');
}

// The project that a place for results belongs to. Older places do not say it, but have its name.
std::string findOwner(const std::string& place, const std::string& project) {
  const std::string owner = readLine(joinPath(place, ownerFile));
  return owner.empty() ? joinPath(splitPath(project).directory, splitPath(place).name) : owner;
}

}  // namespace

HostSolution::HostSolution(std::string projectDirectory) : project_(std::move(projectDirectory)), root_(project_) {
  const std::string named = joinPath(project_, placeFile), place = readLine(named);
  if (place.empty() || areSame(place, project_)) return;
  const std::string owner = findOwner(place, project_);
  if (!areSame(owner, project_) && areSame(readLine(joinPath(owner, placeFile)), place)) {
    note("the results in " + shownPath(place) + " belong to " + shownPath(owner) +
         "; this copy of it keeps its own in its directory");
    OSFile(named).remove();
    return;
  }
  root_ = place;
  const std::string mark = joinPath(place, ownerFile);
  if (OSFile(place).isDirectory() && readLine(mark) != project_) writeLine(mark, project_);  // it was moved by hand
}

bool HostSolution::exists() const { return OSFile(getPath()).isDirectory(); }

bool HostSolution::hasFields() {
  PDSolution* const solution = exists() ? open() : nullptr;
  return solution && std::ranges::any_of(solution->getMsps(), [](const PDMsp* grid) {
           std::error_code none;  // it was never written
           const fs::directory_iterator fields(grid->getFieldDirectory(SnapShot::end), none);
           return fields != fs::directory_iterator();
         });
}

PDSolution* HostSolution::open() {
  if (solution_) return solution_.get();
  const std::string path = getPath(), place = joinPath(root_, dataDirectory);
  std::error_code failure;
  fs::create_directories(place, failure);
  if (failure) {
    note("there is no room for results in " + shownPath(place));
    return nullptr;
  }
  auto solution = std::make_unique<PDSolution>(path);
  try {
    if (solution->build()) solution_ = std::move(solution);
  } catch (const PDError& error) {
    note(shownPath(error.what() + error.getDetail()));
  }
  return solution_.get();
}

bool HostSolution::isInUse() {
  PDSolution* const solution = exists() ? open() : nullptr;
  if (!solution || !solution->isInUse()) return false;
  note("the solver is at work on the results");
  return true;
}

bool HostSolution::copyTo(const std::string& place, bool isMoved) {
  PDSolution* const from = open();
  OSFile* const held = from ? from->lockSolution() : nullptr;
  if (!held) return false;
  JointChange::settle(from->getPath());
  const std::string data = joinPath(root_, dataDirectory);
  const bool isCopied = isMoved ? linkTree(data, place) : OSFile(data).copyTo(place, Existing::merge);
  from->unlockSolution(held);
  if (!isCopied) note("the results cannot be copied");
  return isCopied;
}

bool HostSolution::change(JointChange& change, const std::string* directory, HostSolution* source) {
  if (directory && directory->empty()) {
    note("a place for results needs a name");
    return false;
  }
  nextRoot_ = directory ? (fs::absolute(*directory) / fs::path(project_).filename()).string() : root_;
  const bool isMoved = nextRoot_ != root_;
  if (!isMoved && source == this) return true;
  if (isInUse() || (source && source != this && source->isInUse())) return false;
  const std::string data = joinPath(nextRoot_, dataDirectory);
  if (isMoved && (OSFile(data).exists() || isInside(nextRoot_, joinPath(root_, dataDirectory)))) {
    note("there are results already in " + shownPath(nextRoot_));
    return false;
  }
  if (!source || !source->exists()) {
    change.remove(data);
  } else {
    const std::string place = change.replace(data);
    if (!source->copyTo(place, source == this)) return false;
    if (!isMoved && OSFile(data).exists() && !keepFiles(PDLockFile::fileName, data, place)) return false;
  }
  if (!isMoved) return true;
  leave(change);
  const std::string named = joinPath(project_, placeFile);
  if (nextRoot_ == project_) {
    change.remove(named);
    return true;
  }
  return writeLine(change.replace(named), nextRoot_) &&
         writeLine(change.replace(joinPath(nextRoot_, ownerFile)), project_);
}

// Takes the results away, and their place with them unless there is something else.
void HostSolution::leave(JointChange& change) const {
  if (root_ != project_) {
    DirectorySearch search(root_);
    bool isOurs = !isInside(nextRoot_, root_);
    for (auto name = search.first(); name; name = search.next()) {
      isOurs = isOurs && (*name == "." || *name == ".." || *name == dataDirectory || *name == ownerFile);
    }
    if (isOurs) return change.remove(root_);
    change.remove(joinPath(root_, ownerFile));
  }
  change.remove(joinPath(root_, dataDirectory));
}

bool HostSolution::remove(JointChange& change) {
  if (isInUse()) return false;
  solution_.reset();
  leave(change);
  return true;
}

void HostSolution::follow() {
  if (nextRoot_.empty()) return;
  root_ = nextRoot_;
  solution_.reset();
}
