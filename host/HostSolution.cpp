#include "HostSolution.h"

#include <filesystem>

#include "files/Paths.h"
#include "zynscript/Command.h"

namespace fs = std::filesystem;
using zynscript::note;

namespace {

bool makeDirectories(const std::string& path) {
  std::error_code failure;
  fs::create_directories(path, failure);
  if (failure) note("there is no room for results in " + path);
  return !failure;
}

bool removeDirectory(const std::string& path) {
  if (!OSFile(path).exists() || OSFile(path).removeTree()) return true;
  note("the results in " + path + " cannot be removed");
  return false;
}

}  // namespace

HostSolution::HostSolution(std::string projectDirectory) : project_(std::move(projectDirectory)), root_(project_) {
  OSFile place(joinPath(project_, "solution"));
  if (std::string root; place.open(FileMode::read, true) && place.readLine(root)) root_ = root;
}

bool HostSolution::exists() const { return OSFile(getPath()).isDirectory(); }

PDSolution* HostSolution::open() {
  if (solution_) return solution_.get();
  const std::string path = getPath();
  if (!makeDirectories(fs::path(path).parent_path().parent_path())) return nullptr;
  auto solution = std::make_unique<PDSolution>(path);
  try {
    if (solution->build()) solution_ = std::move(solution);
  } catch (const PDError& error) {
    note(error.what() + error.getDetail());
  }
  return solution_.get();
}

bool HostSolution::isInUse() {
  PDSolution* const solution = exists() ? open() : nullptr;
  if (!solution || !solution->isLocked(0)) return false;
  note("the solver is at work on the results");
  return true;
}

bool HostSolution::copyTo(const std::string& root) {
  if (isInUse()) return false;
  PDSolution* const from = open();
  OSFile* const held = from ? from->lockSolution() : nullptr;
  if (!held) return false;
  PDDirectory to(PDNode::makeSolutionPath(root, 0));
  const bool isNew = !to.exists();
  bool copied = makeDirectories(to.getPath());
  try {
    copied = copied && to.build() && to.copyFromPath(from->getPath());
  } catch (const PDError& error) {
    note(error.what() + error.getDetail());
    copied = false;
  }
  from->unlockSolution(held);
  if (!copied && isNew) OSFile(to.getPath()).removeTree();
  return copied;
}

bool HostSolution::replaceBy(HostSolution* other) {
  if (isInUse()) return false;
  solution_.reset();
  return other && other->exists() ? other->copyTo(root_) : remove();
}

bool HostSolution::remove() {
  if (isInUse()) return false;
  solution_.reset();
  return removeDirectory(getPath());
}

bool HostSolution::moveTo(const std::string& directory) {
  if (directory.empty()) {
    note("a place for results needs a name");
    return false;
  }
  const std::string root = fs::absolute(directory) / fs::path(project_).filename();
  if (root == root_) return true;
  if (OSFile(PDNode::makeSolutionPath(root, 0)).exists()) {
    note("there are results already in " + root);
    return false;
  }
  if (!makeDirectories(root) || (exists() && !copyTo(root))) return false;
  OSFile place(joinPath(project_, "solution"));
  if (!place.open(FileMode::write, true) || !place.putString(root + '\n') || !place.close()) {
    note("the project cannot be changed");
    removeDirectory(PDNode::makeSolutionPath(root, 0));
    return false;
  }
  remove();
  root_ = root;
  return true;
}
