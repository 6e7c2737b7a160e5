// What has reached the disk outlasts a power cut, and how an old entry gives way to a new one.
#pragma once

#include <string>

struct stat;

// What was written to a file, or changed directly in a directory, is on the disk. Not every directory needs it, and
// what may not be read is left to the system.
bool syncEntry(const std::string& path);
// The same of a directory with everything in it. It takes all of its file system, which is far quicker than each file.
bool syncTree(const std::string& directory);

// The new entry belongs to whom the old one did, as far as this process may decide that, and has its permissions.
bool takeOverFrom(const struct stat& old, int descriptor);
