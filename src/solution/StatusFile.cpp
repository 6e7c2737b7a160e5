/*
 * Reads text files that may still be growing, and trims a last line that has no line feed.
 */
#include "solution/StatusFile.h"

#include <algorithm>

#include "files/OSFile.h"

bool readStatusLines(const std::string& path, const std::function<bool(const std::vector<std::string>&)>& take) {
  constexpr int mostReadings = 11;
  for (int i = 0; i < mostReadings; ++i) {
    OSFile file(path);
    // Once `take` has had lines, a file that disappears before the next reading still counts as
    // read.
    if (!file.isRegularFile() || !file.open(FileMode::read, true)) return i > 0;
    std::vector<std::string> lines;
    for (std::string line; file.readLine(line);) lines.push_back(line);
    if (take(lines)) break;
  }
  return true;
}

std::int64_t cutUnfinishedLine(const std::string& path) {
  constexpr std::int64_t blockSize = 1 << 12;
  OSFile file(path);
  if (!file.open(FileMode::readUpdate)) return -1;
  const std::int64_t size = file.getSize();
  std::int64_t end = size;
  // Searches backwards in blocks of 4096 bytes. "ab\ncd" has its line feed at 2, so `end` becomes
  // 3 and "cd" goes. Without any line feed `end` reaches 0 and the file is emptied.
  for (std::string block; end > 0; end -= static_cast<std::int64_t>(block.size())) {
    block.resize(static_cast<std::size_t>(std::min(blockSize, end)));
    const std::int64_t from = end - static_cast<std::int64_t>(block.size());
    if (!file.seek(from) || file.read(block.data(), block.size()) != block.size()) return -1;
    const std::size_t lineFeed = block.rfind('\n');
    if (lineFeed == block.npos) continue;
    end = from + static_cast<std::int64_t>(lineFeed) + 1;
    break;
  }
  return end == size || (file.truncate(end) && file.close()) ? end : -1;
}
