// The names in a directory as they were when the search was made, so that what it lists can be removed on the way:
//
//   DirectorySearch search(directory);
//   for (auto name = search.first(); name; name = search.next()) ...
//
// "." and ".." come first, then the entries sorted by name. A directory that cannot be read has no names.
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

class DirectorySearch {
 public:
  // In the pattern '*' stands for any text and '?' for any character; "*.*" takes every name.
  explicit DirectorySearch(const std::string& directory, const std::string& pattern = "*.*");

  std::optional<std::string> first();
  std::optional<std::string> next();  // nothing at the end
  bool isEmpty() const;               // but for "." and ".."

 private:
  std::vector<std::string> names_;
  std::size_t next_ = 0;
};
