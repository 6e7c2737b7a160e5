/*
 * Writes and reads the text file that tells how the grids of a tree are nested. Writing puts one
 * record for each grid between a header and an end mark. The reader goes through the lines,
 * remembers what the header says and hands out one record at a time, and reading a whole file
 * collects these until none follows. Broken records and the end of the file both stop it, so the
 * end mark decides whether the tree counts as whole.
 */
#include "grid/GridTreeFile.h"

#include <algorithm>
#include <unordered_set>

#include "files/NumberScan.h"
#include "grid/PRJGrid.h"

namespace {

constexpr std::string_view endOfGrid = "-1\n# end of grid\n", endOfFile = "# end of file\n";

bool contains(const std::string& line, std::string_view marker) { return line.find(marker) != line.npos; }

bool writeText(const std::string& path, const std::string& text) {
  OSFile file(path);
  // A failed step skips the others, and a failed close also counts as a failed write.
  return file.open(FileMode::write, true) && file.putString(text) && file.close();
}

}  // namespace

std::string connectivityTextOf(const PRJGrid& grid) {
  // A grid without a parent is written with parent 0.
  const int parent = grid.getParent() ? grid.getParent()->gridId : 0;
  std::string text = "# grid id and parent\n" + std::to_string(grid.gridId) + ' ' + std::to_string(parent) + '\n' +
                     grid.sourceSerial.makeString() + "\n# boundary flags\n";
  for (const int direction : {1, 2, 3}) {
    for (const Side side : {Side::low, Side::high}) text += grid.hasBoundary(direction, side) ? "1 " : "0 ";
  }
  return text + '\n';
}

bool GridTreeFile::write(const std::string& path, const PRJGrid& root) {
  std::string text(connectivityHeader);
  for (const PRJGrid& grid : grids(root)) {
    if (&grid != &root) text += '\n';
    text.append(connectivityTextOf(grid)).append(endOfGrid);
  }
  return writeText(path, text.append(endOfFile));
}

bool GridTreeFile::writeEmpty(const std::string& path) {
  std::string text(connectivityHeader);
  // This single record has id 0 and is followed by the end mark, so the file reads back as whole.
  text += "# grid id and parent\n0 0\n" + ZYNSerial().makeString() + "\n# boundary flags\n0 0 0 0 0 0\n";
  return writeText(path, text.append(endOfGrid).append(endOfFile));
}

std::optional<GridTreeRecord> GridTreeReader::nextGrid() {
  std::string line;
  // Lines that match none of the markers are skipped, among them the -1 and the end mark of each
  // grid.
  while (nextLine(line)) {
    if (contains(line, "# EMBEDDED GRID CONNECTIVITY 1.")) {
      isVersion11_ = contains(line, "CONNECTIVITY 1.1");
    } else if (contains(line, "# Single Grid")) {
      int flag = 0;
      isSingleGrid_ = nextLine(line) && scanNumbers(line, flag) == 1 && flag == 1;
    } else if (contains(line, "# end of file")) {
      hasEnded_ = true;
      return std::nullopt;
    } else if (contains(line, "# grid id and parent")) {
      GridTreeRecord record;
      // A broken record returns nothing without setting hasEnded_, which tells it from a proper
      // end.
      if (!nextLine(line) || scanNumbers(line, record.id, record.parent) != 2) return std::nullopt;
      if (!nextLine(line)) return std::nullopt;
      record.source = ZYNSerial(line);
      // The order is the one in which the flags are written: low before high, for x, y and z in
      // turn.
      auto& [lowX, highX, lowY, highY, lowZ, highZ] = record.flags;
      if (!nextLine(line) || !contains(line, "# boundary flags") || !nextLine(line) ||
          scanNumbers(line, lowX, highX, lowY, highY, lowZ, highZ) != 6) {
        return std::nullopt;
      }
      return record;
    }
  }
  return std::nullopt;
}

GridTreeFile GridTreeFile::read(const std::string& path) {
  GridTreeFile tree;
  GridTreeReader reader(path);
  std::unordered_set<int> ids;
  while (const std::optional<GridTreeRecord> record = reader.nextGrid()) {
    // Of records with the same id the first one counts.
    if (ids.insert(record->id).second) tree.records.push_back(*record);
  }
  // A file that stops early, or has no grid with id 0, still gives its records but is not whole.
  tree.isWhole = reader.hasEnded() && ids.contains(0);
  tree.isSingleGrid = reader.isSingleGrid();
  return tree;
}

const GridTreeRecord* GridTreeFile::find(int id) const {
  const auto found = std::ranges::find(records, id, &GridTreeRecord::id);
  return found == records.end() ? nullptr : &*found;
}
