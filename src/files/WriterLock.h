// A lock on a file that is being made tells others that its writer is still at work. It ends with the process.
#pragma once

#include <string>

enum class WriterLock { taken, refused, unknown };  // unknown: the file system has no locks

WriterLock lockForWriter(int descriptor);

// Whether the open file is still the one at the path: between opening and locking somebody else may have removed it.
bool isStillAt(const std::string& path, int descriptor);
