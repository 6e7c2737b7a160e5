/*
 * Keeps a tree of owned nodes together with the directory on disk that they describe, which it
 * creates, lists, empties, copies and removes. Path updates, the read-only flag and the closing of
 * files pass from a directory down to its children. The copying methods return false for an
 * unbuilt node or an empty path, and otherwise go through one helper that leaves out the lock file
 * and turns failure into an exception.
 */
#include "solution/PDDirectory.h"

#include <filesystem>

#include "files/DirectorySearch.h"
#include "files/Paths.h"
#include "files/Unfinished.h"
#include "files/Wait.h"
#include "solution/PDLockFile.h"

namespace {

void copyDirectory(const std::string& from, const std::string& to) {
  if (OSFile(from).isDirectory() && OSFile(from).copyTo(to, Existing::replace, PDLockFile::fileName)) return;
  // For "a/b/" the first `parent_path` gives "a/b" and the second, on the next line, "a". Whether
  // that one can be written to decides which error is raised.
  const std::filesystem::path old = std::filesystem::path(joinDirectoryPath(to, "")).parent_path();
  if (OSFile(to).exists() && !OSFile(old.parent_path().string()).isWritable()) throw PDECannotDelete(to);
  throw PDECannotCopy(from);
}

}  // namespace

PDDirectory::PDDirectory(std::string_view name, bool readOnly, int index) : PDNode(name, readOnly, index) {
  updatePath();
}

std::string PDDirectory::makePath(const std::string& directory) const {
  return directory.empty() ? joinDirectoryPath(getName(), "") : joinDirectoryPath(directory, getName());
}

void PDDirectory::updatePath() {
  PDNode::updatePath();
  for (const auto& child : children_) child->updatePath();
}

void PDDirectory::setReadOnly(bool readOnly) {
  PDNode::setReadOnly(readOnly);
  for (const auto& child : children_) child->setReadOnly(readOnly);
}

PDNode* PDDirectory::addChild(std::unique_ptr<PDNode> child) {
  if (!child) return nullptr;
  PDNode& node = *children_.emplace_back(std::move(child));
  node.parent_ = this;
  node.updatePath();
  return &node;
}

PDNode* PDDirectory::insertChildFirst(std::unique_ptr<PDNode> child) {
  PDNode* const node = addChild(std::move(child));
  // Moves the node just appended to the front and keeps the order of the rest: A, B, N becomes N,
  // A, B.
  if (node) std::rotate(children_.begin(), children_.end() - 1, children_.end());
  return node;
}

std::unique_ptr<PDNode> PDDirectory::takeChild(const PDNode& child) {
  const auto found = std::ranges::find(children_, &child, &std::unique_ptr<PDNode>::get);
  if (found == children_.end()) return nullptr;
  std::unique_ptr<PDNode> taken = std::move(*found);
  children_.erase(found);
  // The files are closed before the node loses its parent, because its path is recomputed without
  // it.
  taken->closeFiles();
  taken->parent_ = nullptr;
  taken->updatePath();
  return taken;
}

// Destroys the nodes, so pointers obtained from `findChild`, `children` or `add` must not be used
// afterwards.
void PDDirectory::deleteChildren() {
  children_.clear();
  setBuilt(false);
}

PDNode* PDDirectory::findChild(std::string_view name) const {
  const auto found =
      std::ranges::find(children_, name, [](const auto& child) -> std::string_view { return child->getName(); });
  return found == children_.end() ? nullptr : found->get();
}

bool PDDirectory::create() {
  if (exists()) return true;
  if (!isReadOnly()) {
    if (!getFileObject()) throw PDECannotCreate("NULL file");
    getFileObject()->makeDirectory();
    return exists();
  }
  // Checks once a second, so a read-only node gives up after about three seconds.
  constexpr int tries = 3;
  for (int i = 0; i < tries; ++i) {
    sleepMilliseconds(1000);
    if (exists()) return true;
  }
  return false;
}

void PDDirectory::closeFiles() {
  for (const auto& child : children_) child->closeFiles();
  PDNode::closeFiles();
}

bool PDDirectory::hasEntry(std::string_view name, bool& isDirectory) const {
  const OSFile entry(getPath().empty() ? std::string() : joinPath(getPath(), name));
  isDirectory = entry.isDirectory();
  return entry.exists();
}

bool PDDirectory::hasSubdirectory(std::string_view name, int index) const {
  bool isDirectory;
  const bool exists =
      hasEntry(index < 0 ? std::string(name) : makeIndexedName(name, static_cast<unsigned>(index)), isDirectory);
  return exists && isDirectory;
}

std::vector<std::string> PDDirectory::listFiles() const {
  std::vector<std::string> files;
  if (getPath().empty()) return files;
  DirectorySearch search(getPath());
  for (auto name = search.first(); name; name = search.next()) {
    std::string path = joinPath(getPath(), *name);
    // Leaving out the lock file here is what spares it in both forms of `removeFiles`.
    if (*name != PDLockFile::fileName && OSFile(path).isRegularFile()) files.push_back(std::move(path));
  }
  return files;
}

bool PDDirectory::removeFiles() {
  if (getPath().empty()) return false;
  // Stops at the first file that cannot be removed, and the later ones then stay. An unfinished
  // file counts as done whatever `removeAbandoned` achieves.
  return std::ranges::all_of(listFiles(), [](const std::string& path) {
    if (!Unfinished::isName(splitPath(path).name)) return OSFile(path).remove();
    Unfinished::removeAbandoned(path);
    return true;
  });
}

void PDDirectory::removeFiles(JointChange& change) const {
  for (const std::string& file : listFiles()) {
    // Unfinished files are left out of the joint change, unlike in the other form, which hands
    // them to `removeAbandoned`.
    if (!Unfinished::isName(splitPath(file).name)) change.remove(file);
  }
}

bool PDDirectory::remove() {
  constexpr int tries = 3;
  for (int i = 0; i < tries; ++i) {
    // A directory that does not exist counts as removed. Otherwise there are three attempts, each
    // followed by a pause of 100 ms, before the exception.
    if (!exists() || getFileObject()->removeTree()) return true;
    sleepMilliseconds(100);
  }
  throw PDECannotDelete(getName());
}

bool PDDirectory::copyToPath(const std::string& destination, bool asGiven) {
  if (!isBuilt() || getPath().empty() || destination.empty()) return false;
  copyDirectory(getPath(), asGiven ? destination : joinDirectoryPath(destination, getName()));
  return true;
}

bool PDDirectory::copyFrom(const std::string& parentOfSource, bool move) {
  return !parentOfSource.empty() && copyFromPath(joinDirectoryPath(parentOfSource, getName()), move);
}

bool PDDirectory::copyFromPath(const std::string& source, bool move) {
  if (isRefused() || !isBuilt() || getPath().empty()) return false;
  copyDirectory(source, getPath());
  // Reached only when the copy has succeeded, since a failed one throws and leaves the source
  // alone.
  if (move) OSFile(source).removeTree();
  return true;
}
