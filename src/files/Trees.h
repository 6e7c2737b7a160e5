// Directories with all that is in them, for who replaces them.
#pragma once

#include <string>
#include <string_view>

// Whether `OSFile::removeTree` may remove it.
bool mayRemoveTree(const std::string& directory);

// A copy of a file or a directory that has the same files, which takes no room: for what is about to leave its place.
// Where they cannot be shared they are copied. The destination is new, and does not wait for the disk.
bool linkTree(const std::string& path, const std::string& destination);

// A copy of a directory for whoever goes on with it: plain files that he may write, also of what links lead to. Answers
// what cannot be copied, empty for nothing: such is a link that may not be followed, one to a directory that it stands
// in, and a second one to the same directory. The destination does not wait for the disk.
using MayFollow = bool (*)(const std::string& link, const std::string& target);
std::string copyThroughLinks(const std::string& directory, const std::string& destination, MayFollow mayFollow);

// All files of this name in a directory become the same files in the one that will replace it, with the locks that are
// held on them. Nobody holds one that may not be written: it stays behind.
bool keepFiles(std::string_view name, const std::string& directory, const std::string& fresh);
