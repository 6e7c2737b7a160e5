#include "solution/StatusFile.h"

#include "files/OSFile.h"

bool readStatusLines(const std::string& path, const std::function<bool(const std::vector<std::string>&)>& take) {
  constexpr int mostReadings = 11;
  for (int i = 0; i < mostReadings; ++i) {
    OSFile file(path);
    if (!file.isRegularFile() || !file.open(FileMode::read, true)) return i > 0;
    std::vector<std::string> lines;
    for (std::string line; file.readLine(line);) lines.push_back(line);
    if (take(lines)) break;
  }
  return true;
}
