/*
 * Writes and reads the rows that tie cells of a grid to the cells of local grids lying against
 * them. For writing, `meet` matches the lines of both grids along each direction, and `writeFace`
 * walks over a face of the local grid and prints a row for each outer cell there. For reading,
 * `nextCell` goes through the text line by line, takes direction and sense from the headings, and
 * hands out one row per call until the closing "-1".
 */
#include "grid/CellConnectivity.h"

#include <algorithm>

#include "files/NumberScan.h"
#include "grid/PRJGrid.h"

namespace {

// Where a local grid lies among the lines of one direction of the grid around it.
struct Meeting {
  int low, high;            // the grid's lines at its faces
  std::vector<int> within;  // for these and the lines between them, the nearest one of the local grid

  // Valid from `low` to `high` only, as `within` starts at `low`.
  int lineAt(int line) const { return within[static_cast<std::size_t>(line - low)]; }
};

// Gives nothing if a face of the inner grid, or an outer line between its faces, has no matching
// line.
std::optional<Meeting> meet(const PRJGridList& around, const PRJGridList& inner) {
  Meeting meeting{around.findCellIndex(inner.getFirstInteriorPosition()),
                  around.findCellIndex(inner.getLastInteriorPosition()),
                  {}};
  if (meeting.low < 0 || meeting.high < 0) return std::nullopt;
  for (int i = meeting.low; i <= meeting.high; ++i) {
    meeting.within.push_back(inner.findCellIndex(around.getPosition(i)));
  }
  const bool isInside = std::ranges::none_of(meeting.within, [](int line) { return line < 0; });
  return isInside ? std::optional(meeting) : std::nullopt;
}

// The cells around a face of the local grid.
void writeFace(OSFile& file, const std::array<Meeting, 3>& meetings, int subgrid, int direction, bool isHigh) {
  const auto axis = static_cast<std::size_t>(direction);
  // The two directions within the face, in cyclic order: for direction 1 these are 2 and 0.
  const std::size_t second = (axis + 1) % 3, third = (axis + 2) % 3;
  const Meeting& across = meetings[axis];
  std::array<int, 3> cell, first, last;
  cell[axis] = isHigh ? across.high + 1 : across.low;
  // One layer of local cells lies at the face, so first and last are the same. If the local lines
  // there are 0 and 6, it is cell 1 at the low face and cell 6 at the high one.
  first[axis] = last[axis] = isHigh ? across.lineAt(across.high) : across.lineAt(across.low) + 1;
  const auto place = [&](std::size_t along, int line) {
    cell[along] = line;
    first[along] = meetings[along].lineAt(line - 1) + 1;
    last[along] = meetings[along].lineAt(line);
  };
  for (int a = meetings[second].low + 1; a <= meetings[second].high; ++a) {
    place(second, a);
    for (int b = meetings[third].low + 1; b <= meetings[third].high; ++b) {
      place(third, b);
      file.printfNoFlush("cell\n%d %d %d   %d %d %d   %d %d %d %d %d %d\n", cell[0], cell[1], cell[2], subgrid,
                         direction, isHigh, first[0], last[0], first[1], last[1], first[2], last[2]);
    }
  }
}

}  // namespace

bool writeCellConnectivity(const PRJGrid& grid, std::string_view directory) {
  OSFile file(std::string(directory) + "/connectivity_space" + std::to_string(grid.gridId));
  if (!file.open(FileMode::write, true)) return false;
  file.putString(connectivityHeader);
  file.putString(connectivityTextOf(grid));
  for (const auto& subgrid : grid.getSubgrids()) {
    const auto meetAlong = [&](int direction) {
      return meet(*grid.getGridList(direction), *subgrid->getGridList(direction));
    };
    const std::optional<Meeting> x = meetAlong(1), y = meetAlong(2), z = meetAlong(3);
    for (const Side side : {Side::high, Side::low}) {
      const bool isHigh = side == Side::high;
      // The sense runs against the side in the rows: high faces come first, with sense 0 and side
      // 1.
      file.printfNoFlush("# cells : sense = %d\n", !isHigh);
      for (int direction = 0; direction < 3; ++direction) {
        // Boundaries are asked for by directions from 1, while the file counts them from 0.
        if (!subgrid->hasBoundary(direction + 1, side)) continue;
        file.printfNoFlush("# cells : direc = %d\n", direction);
        // Without a match in all three directions the headings still stand, but no rows follow.
        if (x && y && z) writeFace(file, {*x, *y, *z}, subgrid->gridId, direction, isHigh);
      }
    }
  }
  // The "-1" is what makes `nextCell` stop.
  file.putString("-1\n# end of file\n");
  return file.close();
}

bool CellConnectivityReader::nextCell(int& direction, int& sense, CellConnectivityRecord& cell) {
  std::string line;
  while (nextLine(line)) {
    int found = -1;
    if (scanLabelled(line, "# cells : direc =", found)) {
      // A negative number in a heading ends the reading like the end of the rows.
      if (found < 0) return false;
      direction = found;
    } else if (scanLabelled(line, "# cells : sense =", found)) {
      if (found < 0) return false;
      // Kept in the reader as well, because the rows of later calls still stand under this
      // heading.
      sense = lastSense_ = found;
    } else if (line.starts_with("cell")) {
      CellConnectivityRecord& to = cell;
      // The numbers stand on the line after the word "cell", and fewer than twelve end the
      // reading. `cell` is overwritten even by rows that are then passed over.
      if (!nextLine(line) || scanNumbers(line, to.i, to.j, to.k, to.subgrid, to.direction, to.side, to.firstX, to.lastX,
                                         to.firstY, to.lastY, to.firstZ, to.lastZ) != 12) {
        return false;
      }
      // Leaves before the sense is checked and the columns are converted.
      if (isLocked_) return true;
      if (lastSense_ > 1) continue;
      if (isVersion11()) {  // names the face by one number
        // These rows hold the subgrid one column further on, followed by the face number. Each
        // value is moved before its field is overwritten. Face 2 becomes direction 1, side 1, and
        // face 3 becomes direction 1, side 0.
        to.subgrid = to.direction;
        to.direction = to.side / 2;
        to.side = 1 - to.side % 2;
      }
      return true;
    } else if (line.starts_with("-1")) {
      return false;
    }
  }
  return false;
}
