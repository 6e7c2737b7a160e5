// The power of a die as a grid that covers it: a column for each division in X, a row for each in Y, and in each cell
// the power of that division.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "data/RowDifference.h"
#include "data/Units.h"
#include "datasets/DieSourceTable.h"

namespace zyndata {

// The grid as the model has it: watts, row by row.
struct DiePowerGrid {
  std::vector<double> powers;
  std::size_t columns = 0, rows = 0;

  bool operator==(const DiePowerGrid&) const = default;
};

// What has changed in a grid, for undo.
struct DiePowerChange {
  RowDifference<double> powers;
  std::size_t columns = 0, rows = 0;  // before
};

class DieTotalCoverageSourceProperty : public DieSourceTable {
 public:
  // The unit and the two counts are members of the same data set. An import sets the counts; else whoever changes one
  // changes the table too.
  DieTotalCoverageSourceProperty(DataSet& owner, unsigned id, std::string_view name, UnitEnum& powerUnit,
                                 Count& numberInX, Count& numberInY);

  UnitEnum& getPowerUnit() const { return powerUnit_; }
  Count& getNumberInX() const { return numberInX_; }
  Count& getNumberInY() const { return numberInY_; }

  // Values that do not fill the grid exactly make no row.
  void setPowerValues(const std::vector<double>& values, std::size_t columns, std::size_t rows);
  bool getPowerValues(std::vector<double>& values) const;  // false: not changed
  void scalePower(double factor);
  // One row of it. False, with the row as it was: it has another number of cells.
  static bool fillRowFromValues(std::span<const double> values, TableRow& row);
  static void zeroRow(TableRow& row);

  TableRow& addRow(std::size_t position) override;  // of zeros

  // Change the number of divisions. What remains keeps its place, what is new has no power.
  void growColumns(std::size_t count);
  void shrinkColumns(std::size_t count);
  void growRows(std::size_t count);
  void shrinkRows(std::size_t count);

  void clearTable();
  // For rows still to be made. False, with the table as it was: more than `largestTable`.
  bool addColumns(std::size_t count);

  UndoValue<DiePowerChange> changedPowers;

 private:
  std::size_t countColumns(const CsvRows& rows) const override;
  void replaceRows(const CsvRows& rows) override;

  UnitEnum& powerUnit_;
  Count& numberInX_;
  Count& numberInY_;
};

// A row of the die's exchange list.
void load(DieTotalCoverageSourceProperty& setting, const DiePowerGrid& grid);
void keep(DieTotalCoverageSourceProperty& setting, const DiePowerGrid& before, const DiePowerGrid& now);
bool take(const DieTotalCoverageSourceProperty& setting, DiePowerGrid& grid);

}  // namespace zyndata
