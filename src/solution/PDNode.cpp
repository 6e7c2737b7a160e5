/*
 * Keeps the path of a node in step with its name and its parent, and finds or makes the node on
 * disk. A new name goes through updatePath, which closes the files before it changes the path, so
 * that the file object doesn't outlast the path it was made for. Without a path a node doesn't
 * exist and gets no file object.
 */
#include "solution/PDNode.h"

#include <cstdio>

#include "files/ClassicLocale.h"
#include "files/Paths.h"
#include "solution/PDDirectory.h"

// The path starts as the bare name, because the pure virtual makePath can't be called from a
// constructor.
PDNode::PDNode(std::string_view name, bool readOnly, int index)
    : name_(index < 0 ? std::string(name) : makeIndexedName(name, static_cast<unsigned>(index))),
      path_(name_),
      index_(index),
      readOnly_(readOnly) {}

std::string PDNode::makeIndexedName(std::string_view text, unsigned index) {
  return std::string(text) + "_" + std::to_string(index);
}

std::string PDNode::makeValueName(std::string_view text, float value) {
  // snprintf takes its decimal sign from the locale, and the name on disk must not depend on that.
  const ClassicLocale classic;
  char digits[32];
  std::snprintf(digits, sizeof digits, "_%-.5e", static_cast<double>(value));
  return std::string(text) + digits;
}

std::string PDNode::makeSolutionPath(std::string_view projectDirectory, unsigned scenario) {
  if (projectDirectory.empty()) return {};
  return joinDirectoryPath(joinDirectoryPath(projectDirectory, "DataSets"),
                           scenario == 0 ? "BaseSolution" : makeIndexedName("Scenario", scenario));
}

void PDNode::setName(std::string_view name) {
  name_ = name;
  updatePath();
}

void PDNode::updatePath() {
  const bool placeless = name_.empty() || (parent_ && parent_->getPath().empty());
  std::string path = placeless ? std::string() : makePath(parent_ ? parent_->getPath() : std::string());
  if (path == path_) return;
  closeFiles();
  path_ = std::move(path);
}

bool PDNode::build() {
  // A node that is already there is never created again.
  built_ = exists() || (!readOnly_ && create());
  return built_;
}

OSFile* PDNode::getFileObject() {
  if (!file_) resetFileObject();
  return file_.get();
}

bool PDNode::resetFileObject() {
  file_ = path_.empty() ? nullptr : std::make_unique<OSFile>(path_);
  return file_ != nullptr;
}

bool PDNode::exists() const { return !path_.empty() && OSFile(path_).exists(); }
bool PDNode::isReadable() const { return !path_.empty() && OSFile(path_).isReadable(); }
bool PDNode::isWritable() const { return !path_.empty() && OSFile(path_).isWritable(); }

bool PDNode::isRefused() {
  lastError_ = readOnly_ ? LastError{readOnlyError, name_} : LastError{};
  return readOnly_;
}
