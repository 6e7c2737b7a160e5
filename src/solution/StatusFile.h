// Text files of a solution. The solver writes them too, and can be doing so while they are read.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

// Hands the lines of the file over. While `take` answers that the last one expected is missing the file is read again,
// eleven times in all. False when it cannot be read.
bool readStatusLines(const std::string& path, const std::function<bool(const std::vector<std::string>&)>& take);

// A file that grows by lines can end with part of one, whose writer was killed: it is cut off. Answers the length that
// is left, or -1 where that cannot be done.
std::int64_t cutUnfinishedLine(const std::string& path);
