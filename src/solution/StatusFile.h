// The small text files in which a directory of a solution says what it holds. The solver writes them too, and can be
// doing so while they are read.
#pragma once

#include <functional>
#include <string>
#include <vector>

// Hands the lines of the file over. While `take` answers that the last one expected is missing the file is read again,
// eleven times in all. False when it cannot be read.
bool readStatusLines(const std::string& path, const std::function<bool(const std::vector<std::string>&)>& take);
