/*
 * Reads and writes grid lines as text, for the three axes of a grid or for the time steps of a
 * transient solution. Writing goes through replaceFile, and reading hands the lines to the grid
 * classes. The members that write wrap static functions in changing(), so that a path outside the
 * node can be written by the same code.
 */
#include "solution/PDGridFile.h"

#include "base/Axis.h"
#include "solution/StatusFile.h"

namespace {

template <class Write>
bool replaceFile(const std::string& path, const Write& write) {
  OSFile file(path);
  // The result of close() counts too, since buffered text can still fail to reach the disk there.
  return file.open(FileMode::write, true) && write(file) && file.close();
}

}  // namespace

std::unique_ptr<PRJGrid> PDGridFile::readGrid(int gridId) const {
  OSFile file(getPath());
  if (file.getSize() == 0 || !file.open(FileMode::read, true)) return nullptr;
  auto grid = std::make_unique<PRJGrid>(linesOf(file), GridFilePoints::active, gridId > 0);
  grid->gridId = gridId;
  return grid;
}

bool PDGridFile::writeGrid(const PRJGrid& grid) {
  return changing([&] { return writeGrid(getPath(), grid).has_value(); });
}

std::optional<PDGridFile::Cells> PDGridFile::writeGrid(const std::string& path, const PRJGrid& grid) {
  if (!replaceFile(path, [&](OSFile& file) { return grid.getLines().write(file); })) return std::nullopt;
  Cells cells;
  for (int i = 0; i < 3; ++i) {
    const int lines = grid.getGridList(indexToAxis(i))->countReadable(GridFilePoints::active);
    // Five lines bound four cells; an axis without lines gives 0 instead of -1.
    cells[static_cast<std::size_t>(i)] = static_cast<std::size_t>(std::max(lines - 1, 0));
  }
  return cells;
}

std::unique_ptr<PRJGridList> PDTransGridFile::readTimeGrid() const {
  std::vector<std::string> lines;
  readStatusLines(getPath(), [&](const std::vector<std::string>& found) {
    lines = found;
    return !lines.empty();
  });
  if (lines.empty()) return nullptr;
  std::size_t next = 0;
  const LineSource source = [&](std::string& line) {
    if (next == lines.size()) return false;
    line = lines[next++];
    return true;
  };
  return std::make_unique<PRJGridList>(source, 0, GridFilePoints::active);
}

bool PDTransGridFile::writeTimeGrid(const PRJGridList* steps) {
  return changing([&] { return writeTimeGrid(getPath(), steps); });
}

bool PDTransGridFile::writeTimeGrid(const std::string& path, const PRJGridList* steps) {
  return replaceFile(path, [&](OSFile& file) { return !steps || steps->write(file); });
}

std::uint32_t PDTransGridFile::getStepCount() const {
  const std::unique_ptr<PRJGridList> steps = readTimeGrid();
  return steps ? static_cast<std::uint32_t>(std::max(steps->getNumPoints() - 1, 0)) : 0;
}

std::string PDTransGridFile::formatTimeStamp(std::time_t time) {
  // The length of "09-May 14:07:00": 2 + 1 + 3 + 1 + 8. A shorter text, or the 0 that strftime
  // gives when the text does not fit, becomes "Time unknown".
  constexpr std::size_t shortest = 15;
  std::tm local{};
  char text[256];
  // time() and mktime() return -1 on failure, so it is not taken for a moment in 1969.
  const bool isKnown = time != -1 && localtime_r(&time, &local);
  const std::size_t length = isKnown ? std::strftime(text, sizeof text, "%d-%b %H:%M:%S", &local) : 0;
  return length >= shortest ? std::string(text, length) : "Time unknown";
}
