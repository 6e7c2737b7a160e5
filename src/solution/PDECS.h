// The table directory of a solution, "ECS", in which the application and the solver exchange the cells of the model
// with their temperatures. The rows of the text tables are written and read one by one between `openTable` and
// `closeTable`; what each number means is agreed between the two. Who works here holds the directory's lock.
#pragma once

#include <array>
#include <functional>
#include <optional>
#include <span>

#include "base/Vector3D.h"
#include "solution/PDDirectory.h"
#include "solution/PDLockFile.h"
#include "solution/PDSurfaceTable.h"

class PRJAmbientP;
class PRJEntity;

class PDECS : public PDDirectory {
 public:
  enum class Table { internalFaces, boundaryFaces, cells, vertices, volumeProperties, surfaceData, ambients, summary };
  enum class ValueFile { startTemperature, endTemperature, startConductivity, endConductivity };
  using Summary = std::array<std::int32_t, 8>;
  using Name = std::optional<std::string>;

  explicit PDECS(bool readOnly = false);

  bool build() override;
  void setReadOnly(bool readOnly) override;
  bool purgeResults() override;
  bool isLocked(int tries) override { return lockFile_.isLocked(tries); }
  OSFile* lock() { return lockFile_.lock(); }
  void unlock(OSFile* file) { lockFile_.unlock(file); }
  PDLockFile& getLockFile() { return lockFile_; }

  // --- Tables

  // For reading, for append, or for writing, which replaces the old table once the new one is closed.
  bool openTable(Table table, FileMode mode);
  bool closeTable(Table table);  // whether all has been written

  const Summary& getSummary() const { return summary_; }
  bool writeSummary(const Summary& summary);
  bool readSummary();
  bool removeTextTables();

  // Each of these writes a row, and answers whether it could, or reads the next one as far as its fields go. What is
  // missing keeps its value; at the end of the table they answer false.
  bool writeInternalFace(const std::array<std::int32_t, 2>& numbers, const std::array<double, 3>& values,
                         const Vector3D& vector, const std::array<double, 2>& more);
  bool readInternalFace(std::array<std::int32_t, 2>& numbers, std::array<double, 3>& values, Vector3D& vector,
                        std::array<double, 2>& more);
  bool writeBoundaryFace(const std::array<std::int32_t, 5>& numbers, const std::array<double, 2>& values,
                         const Vector3D& vector, const std::array<std::int32_t, 3>& more, bool flag,
                         const PRJEntity* object);
  bool readBoundaryFace(std::array<std::int32_t, 5>& numbers, std::array<double, 2>& values, Vector3D& vector,
                        std::array<std::int32_t, 3>& more, bool& flag, ZYNSerial& object);
  bool writeCell(std::int32_t index, const std::vector<std::int32_t>& list, double value,
                 const std::array<std::int32_t, 4>& numbers);
  bool readCell(std::int32_t& index, std::vector<std::int32_t>& list, double& value,
                std::array<std::int32_t, 4>& numbers);
  bool readCellValues(std::int32_t& index, double& value, std::array<std::int32_t, 4>& numbers);
  bool writeVertex(std::int32_t index, const Vector3D& point);
  bool readVertex(std::int32_t& index, Vector3D& point);
  bool writeVolumeProperty(std::int32_t index, const ZYNSerial& object, const std::array<std::int32_t, 2>& numbers,
                           const std::array<double, 3>& values, std::int32_t number,
                           const std::array<double, 3>& moreValues, std::int32_t lastNumber, const Name& name,
                           const ZYNSerial& other);
  bool readVolumeProperty(std::int32_t& index, ZYNSerial& object, std::array<std::int32_t, 2>& numbers,
                          std::array<double, 3>& values, std::int32_t& number, std::array<double, 3>& moreValues,
                          std::int32_t& lastNumber, Name& name, ZYNSerial& other);
  bool writeSurfaceData(std::int32_t index, const std::array<double, 6>& values, bool flag, std::int32_t number);
  bool readSurfaceData(std::int32_t& index, std::array<double, 6>& values, bool& flag, std::int32_t& number);
  // Temperature, radiant temperature and heat transfer coefficient. Without an ambient there is no row.
  bool writeAmbient(std::int32_t index, const PRJAmbientP* ambient, const Name& name1, const Name& name2);
  bool readAmbient(std::int32_t& index, std::array<double, 3>& values, Name& name1, Name& name2);

  // --- Values. The first number of the summary says how many a filled file holds.

  // There have to be as many in the file as are asked for; `count` tells how many there are. A short file gives what it
  // has, and false.
  bool readValueFile(ValueFile file, std::span<float> values, std::int32_t* count = nullptr) const;
  bool writeValueFile(ValueFile file, std::span<const float> values);
  bool fillValueFile(ValueFile file, float value);
  bool copyValueFile(ValueFile from, ValueFile to, std::int32_t count);
  // Both files, unless the summary counts none.
  bool fillTemperatures(float value);
  bool fillConductivities(float value);
  bool copyEndToStart();  // each of the two, where the end is there and complete
  bool removeValueTables();

  bool readSurfaceTemperatures(unsigned variable, PDSurfaceTable& table) const;  // of the temperature alone
  bool writeSurfaceTemperatures(const PDSurfaceTable& table);

 private:
  using WriteValues = std::function<void(class ResultWriter&)>;

  template <class... Fields>
  bool writeRow(Table table, const Fields&... fields);
  template <class... Fields>
  bool readRow(Table table, Fields&&... fields);
  bool writeText(Table table, std::string_view text);
  bool readLine(Table table, std::string& line);
  std::string pathOf(ValueFile file) const;
  bool writeValues(ValueFile file, std::int32_t count, const WriteValues& write);
  bool remove(std::span<const std::string_view> names);

  PDLockFile& lockFile_ = add<PDLockFile>();
  std::array<PDFile*, 8> tables_{};
  Summary summary_{};
};
