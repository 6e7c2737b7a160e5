/*
 * Lists a directory once, in the constructor, into a vector of matching names, through which first
 * and next only move an index.
 */
#include "files/DirectorySearch.h"

#include <fnmatch.h>

#include <algorithm>
#include <boost/algorithm/string/replace.hpp>
#include <filesystem>

namespace fs = std::filesystem;

DirectorySearch::DirectorySearch(const std::string& directory, const std::string& pattern) {
  std::string wanted = pattern == "*.*" ? "*" : pattern;
  boost::replace_all(wanted, "[", "[[]");  // stands for itself, as in the names of files
  const auto add = [&](const std::string& name) {
    if (fnmatch(wanted.c_str(), name.c_str(), FNM_NOESCAPE) == 0) names_.push_back(name);
  };
  // For the system a path ends at the first zero byte, so the text before it would name another
  // directory.
  if (directory.find('\0') != std::string::npos) return;
  std::error_code failure;
  fs::directory_iterator entry(directory, failure);
  if (failure) return;
  add(".");
  add("..");
  // The pattern may have let through both dot names, one or neither; sorting starts after them.
  const std::size_t dots = names_.size();
  // A failed increment turns the iterator into the end, which keeps the names found so far.
  for (; entry != fs::directory_iterator(); entry.increment(failure)) add(entry->path().filename());
  std::sort(names_.begin() + dots, names_.end());
}

std::optional<std::string> DirectorySearch::first() {
  next_ = 0;
  return next();
}

std::optional<std::string> DirectorySearch::next() {
  return next_ < names_.size() ? std::optional(names_[next_++]) : std::nullopt;
}

bool DirectorySearch::isEmpty() const {
  return std::ranges::all_of(names_, [](const std::string& name) { return name == "." || name == ".."; });
}
