// The temperatures on the surfaces of model objects, of all faces that look in one direction. They come from the
// surface files of a grid directory, or from the table directory; the serial map says which surface numbers belong to
// an object.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "data/SolverVariables.h"
#include "solution/PDSerialMapFile.h"

class PDECS;
class PDMsp;
class PDSolution;

class PDSurfaceTable {
 public:
  static constexpr unsigned temperature = SolverVariable::temperature;  // the one variable whose values are taken
  // Of the surface files, for the directions 1 x high, 2 x low, to 6 z low.
  static constexpr std::string_view fileNames[] = {"TSXhi", "TSXlo", "TSYhi", "TSYlo", "TSZhi", "TSZlo"};

  struct Value {
    std::int32_t i = 0, j = 0, k = 0;  // of a table directory i is the cell's index, and j and k are 0
    float value = 0;
  };

  explicit PDSurfaceTable(PDSolution* solution) : solution_(solution) {}
  PDSurfaceTable(PDECS* tableDirectory, PDSerialMapFile* serialMap);  // reads the map
  void selectGridDirectory(PDMsp* gridDirectory, PDSerialMapFile* serialMap) {
    gridDirectory_ = gridDirectory, serialMap_ = serialMap;
  }

  // Of a table that was made for a solution. Where there is no such grid it stays with the one that it has. After the
  // grids of the solution have been made anew, one is selected again.
  void selectGrid(int gridId);
  void selectTableDirectory();
  // Its temperatures for one direction; the table directory has those of all directions in one file. False when there
  // is no file.
  bool read(unsigned variable, unsigned direction);
  bool write();  // and is empty then; what cannot be written stays

  PDSolution* getSolution() const { return solution_; }
  PDECS* getTableDirectory() const { return tableDirectory_; }

  void setDirection(unsigned direction) { direction_ = direction; }
  void setVariable(unsigned code) { variable_ = code; }
  void clear();  // not the least and the largest value
  // Of the surface file for the direction; nothing as long as there are no values.
  std::optional<std::string_view> getFileName();

  // Surface numbers are recorded for an object once, with the number of values that are to come.
  bool registerNumber(std::int32_t number);  // for the object that the serial map names, if it names one
  void countNumber(std::int32_t number);     // the same, and expects one value more
  void setExpectedCount(std::int32_t number, std::int32_t count) { numbers_[number].expected = count; }
  void addSerialNumber(const ZYNSerial& serial, std::int32_t number);

  void addCellValue(std::int32_t number, std::int32_t i, std::int32_t j, std::int32_t k, float value);
  void addIndexedValue(std::int32_t number, std::int32_t index, float value);

  // Objects in the order in which they were recorded.
  std::size_t getSerialCount() const { return serials_.size(); }
  const ZYNSerial* getSerial(std::size_t position) const {
    return position < serials_.size() ? &serials_[position] : nullptr;
  }
  std::size_t getValueCount(const ZYNSerial& serial) const;
  std::vector<std::int32_t> getNumbers(const ZYNSerial& serial) const;  // those that have values
  const std::vector<Value>* getValues(const ZYNSerial& serial, std::int32_t number) const;

  // As the serial map has them, where a number can stand more than once.
  std::size_t getNumberCount(const ZYNSerial& serial) const;
  std::int32_t getNumber(const ZYNSerial& serial, int position) const;  // -1 for an unknown object, 0 past the end
  const ZYNSerial* findSerialByNumber(std::int32_t number) const;

  float getMinimum(unsigned variable) const { return variable == temperature ? minimum_ : 0; }
  float getMaximum(unsigned variable) const { return variable == temperature ? maximum_ : 0; }

 private:
  struct Surface {
    std::optional<std::int32_t> expected;
    std::optional<ZYNSerial> object;  // the last one that it was recorded for
    std::vector<Value> values;
  };
  void record(const ZYNSerial& serial, std::int32_t number);
  void addValue(std::int32_t number, const Value& value);

  PDSolution* solution_ = nullptr;
  PDMsp* gridDirectory_ = nullptr;
  PDECS* tableDirectory_ = nullptr;
  PDSerialMapFile* serialMap_ = nullptr;
  unsigned direction_ = 0, variable_ = 0;
  float minimum_ = 1e10F, maximum_ = -1e10F;
  std::vector<ZYNSerial> serials_;
  std::unordered_map<ZYNSerial, std::vector<std::int32_t>> serialNumbers_;
  std::unordered_map<std::int32_t, Surface> numbers_;
  std::optional<std::string_view> fileName_;
};
