// The file "connectivity" of a solution says which grid lies in which, and whose each of them is. The lines of the
// grids stand in files of their own. The solver writes the file too, perhaps with the cells of each grid behind its
// record (`CellConnectivity.h`).
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "files/OSFile.h"
#include "zynssv/ZYNSerial.h"

class PRJGrid;

struct GridTreeRecord {
  int id = 0, parent = 0;       // the root is 0, and so is its parent
  ZYNSerial source;             // of the object whose grid it is
  std::array<bool, 6> flags{};  // whether it has lines beyond its faces: low x, high x, low y, to high z
};

struct GridTreeFile {
  std::vector<GridTreeRecord> records;  // as they stand in the file, each id once
  bool isWhole = false;                 // there is a root, and nothing could not be read
  bool isSingleGrid = false;            // one grid stands for the tree, the solution's own

  static GridTreeFile read(const std::string& path);  // as far as it goes
  const GridTreeRecord* find(int id) const;

  // The old file stays until the new one is complete.
  static bool write(const std::string& path, const PRJGrid& root);
  static bool writeEmpty(const std::string& path);  // of a solution that has only a root
};

// Record by record.
class GridTreeReader {
 public:
  explicit GridTreeReader(const std::string& path) : file_(path) {
    if (file_.isRegularFile()) file_.open(FileMode::read, true);  // a pipe may never have a writer
  }

  std::optional<GridTreeRecord> nextGrid();    // nothing at the end, and for a record that is not whole
  bool hasEnded() const { return hasEnded_; }  // with the line that says so
  bool isSingleGrid() const { return isSingleGrid_; }

 protected:
  bool nextLine(std::string& line) { return file_.readLine(line); }
  bool isVersion11() const { return isVersion11_; }

 private:
  OSFile file_;
  bool hasEnded_ = false, isSingleGrid_ = false, isVersion11_ = false;
};

// How both files begin, and what says whose a grid is in both.
inline constexpr std::string_view connectivityHeader =
    "# EMBEDDED GRID CONNECTIVITY 1.0\n# grids, each with the one that it lies in\n\n";
std::string connectivityTextOf(const PRJGrid& grid);
