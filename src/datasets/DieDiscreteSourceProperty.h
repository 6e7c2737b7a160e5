// The power of a die as a list of named rectangles, each with its own power.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "data/RowDifference.h"
#include "data/Units.h"
#include "datasets/DieSourceTable.h"

namespace zyndata {

// A source as the model holds it, in metres and watts.
struct DieDiscreteSourceRecord {
  static constexpr std::size_t longestName = 32;

  double xStart = 0, xEnd = 0, yStart = 0, yEnd = 0, power = 0;
  std::string name;
  bool operator==(const DieDiscreteSourceRecord&) const = default;
};
inline int keyOf(const DieDiscreteSourceRecord&) { return 0; }  // several may have one name

class DieDiscreteSourceProperty : public DieSourceTable {
 public:
  // The units are members of the same data set.
  DieDiscreteSourceProperty(DataSet& owner, unsigned id, std::string_view name, UnitEnum& powerUnit,
                            UnitEnum& lengthUnit);

  UnitEnum& getPowerUnit() const { return powerUnit_; }
  UnitEnum& getLengthUnit() const { return lengthUnit_; }

  void setSources(const std::vector<DieDiscreteSourceRecord>& sources);
  bool getChangedSources(std::vector<DieDiscreteSourceRecord>& sources) const;  // false: not changed
  void fillSourceRecords(std::vector<DieDiscreteSourceRecord>& sources) const;
  std::vector<std::array<double, 4>> getSourceRectangles() const;  // x start, x end, y start, y end
  void scalePower(double factor);

  // A new source gets a name that no other has, lies at 0 and is selected.
  TableRow& addRow(std::size_t position) override;
  void initializeNewRow(TableRow& row) const;
  std::string makeDefaultSourceName() const;

  // Asks the data set which sources do not fit the die; true when all do.
  bool collectSourceProblems();
  const std::vector<unsigned>& getProblemFlags() const { return problemFlags_; }  // one a row; 0: it fits

  ChangedRows<DieDiscreteSourceRecord> changedRows;  // of undo data alone

 private:
  std::size_t countColumns(const CsvRows&) const override { return getColumns().size(); }
  void replaceRows(const CsvRows& rows) override;

  UnitEnum& powerUnit_;
  UnitEnum& lengthUnit_;
  std::vector<unsigned> problemFlags_{0};
};

// A row of the die's exchange list.
void load(DieDiscreteSourceProperty& setting, const std::vector<DieDiscreteSourceRecord>& sources);
void keep(DieDiscreteSourceProperty& setting, const std::vector<DieDiscreteSourceRecord>& before,
          const std::vector<DieDiscreteSourceRecord>& now);
bool take(const DieDiscreteSourceProperty& setting, std::vector<DieDiscreteSourceRecord>& sources);

}  // namespace zyndata
