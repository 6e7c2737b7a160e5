// Files of a solution that hold grid lines: of one grid, or the time steps of a transient solution.
#pragma once

#include <array>
#include <cstddef>
#include <ctime>
#include <memory>
#include <optional>

#include "grid/PRJGrid.h"
#include "solution/PDFile.h"

class PDGridFile : public PDFile {
 public:
  explicit PDGridFile(std::string_view name = "grid") : PDFile(name, true) {}

  // Without the lines that were switched off. Null where there are none.
  std::unique_ptr<PRJGrid> readGrid(int gridId) const;
  bool writeGrid(const PRJGrid& grid);  // its lines alone; the old ones stay until the new ones are complete
  // Answers how many cells the solver finds there along each axis; none: the lines could not be written.
  using Cells = std::array<std::size_t, 3>;
  static std::optional<Cells> writeGrid(const std::string& path, const PRJGrid& grid);
};

class PDTransGridFile : public PDFile {
 public:
  explicit PDTransGridFile(std::string_view name = "transient") : PDFile(name, true) {}

  std::unique_ptr<PRJGridList> readTimeGrid() const;  // null where there are no steps
  bool writeTimeGrid(const PRJGridList* steps);       // null empties the file
  static bool writeTimeGrid(const std::string& path, const PRJGridList* steps);
  std::uint32_t getStepCount() const;  // in the file

  static std::string formatTimeStamp(std::time_t time);  // "09-May 14:07:00", local
};
