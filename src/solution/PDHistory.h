// The history directory of a solution: what the solver records while it works, and a status file that sums it up. The
// solver holds the directory's lock for the length of a run; nothing here waits for it, since records are read while
// others are being added. What can be read is told by the files themselves, not by the status.
#pragma once

#include <map>
#include <mutex>

#include "data/SolverVariables.h"
#include "solution/HistoryRecords.h"
#include "solution/PDControllerFile.h"
#include "solution/PDDirectory.h"
#include "solution/PDLockFile.h"
#include "solution/PDMonitorFile.h"
#include "solution/PDRegionFile.h"

class PDHistory : public PDDirectory {
 public:
  // The lines of the status file. Of the iterations the third is the number that the history has reached; the others
  // and the times are carried for the solver.
  struct Status {
    std::int32_t activeVariableCount = 0, variableCount = 0;  // slots with a variable, and all
    std::int32_t monitorPointCount = 0;
    std::int32_t iterationsA = 0, iterationsB = 0, iterationsC = 0, iterationsD = 0;
    float timeA = 0, timeB = 0;
    std::uint32_t monitorEntryCount = 0, residualEntryCount = 0;  // an entry is a record for each monitor point
  };

  explicit PDHistory(std::string_view name, bool readOnly = false) : PDDirectory(name, readOnly) {}

  bool build() override;
  bool purgeResults() override;

  const Status& getStatus() const { return status_; }
  bool writeStatus() override;  // who has nothing new to say leaves what others have written meanwhile
  bool hasStatus() const { return statusFile_.exists(); }
  void readStatus() override;
  void readStatusFrom(const std::string& path);  // of another directory
  // Takes over all of another history. Raises a PDError where that fails; then this one is still complete.
  bool copyFromHistory(const std::string& path);

  bool isLocked(int tries) override { return lockFile_.isLocked(tries); }
  OSFile* lock() { return lockFile_.lock(); }
  void unlock(OSFile* file) { lockFile_.unlock(file); }
  PDLockFile& getLockFile() { return lockFile_; }

  // --- The recorded variables. Another list begins the files of residuals and monitor points anew.

  const SharedVariableList& getVariableList() const { return list_; }  // null where there is none
  bool setVariableList(const PSDVariableList* list);                   // null only forgets the list
  bool commitVariableList();                                           // where the file differs; with the status
  bool writeVariableList();
  bool readVariableList();
  bool variableListMatchesFile() const;
  // In the order of their ids; flagged are those that are solved.
  std::vector<std::uint32_t> getListedVariables() const { return listVariables(false); }
  std::vector<std::uint32_t> getListedFlaggedVariables() const { return listVariables(true); }
  static const char* getVariableName(std::uint32_t code) { return SolverVariables::getName(code); }
  static std::uint32_t getVariableUnitCategory(std::uint32_t code) { return SolverVariables::getUnitCategory(code); }

  // --- Residuals

  bool appendResidual(const PSDArray& values, const PSDIteration& iteration);
  std::optional<PSDResidualHistory> readResidualHistory() const;
  std::optional<PSDCell> findResidual(const PSDIteration& iteration) const;
  bool hasResidualFile() const { return residuals_.isReadable(); }
  // Drops what was recorded from the first iteration of a time step on. False when there is no such record.
  bool truncateResidualsAt(float time);

  // --- Monitor points. They are numbered from 1 as they come.

  std::int32_t findMonitorPoint(const ZYNSerial& point);  // -1 for an unknown one
  bool reloadMonitorPoints();
  std::optional<ZYNSerial> getMonitorPointSerial(std::size_t position);
  std::vector<std::pair<ZYNSerial, std::int32_t>> getMonitorPoints();  // in the order of the serials

  bool openMonitorForAppend();
  bool appendMonitorRecord(const ZYNSerial& point, const PSDArray& values, const PSDIteration& iteration);
  bool closeMonitor();  // whether all records have arrived
  std::optional<PSDResidualHistory> getMonitorHistory(const ZYNSerial& point);
  PSDResidualHistory buildMonitorHistory(const std::vector<PSDMonitor>& records) const;

  void setPenultimateTemperature(const ZYNSerial& point, float value) {
    penultimateTemperatures_[point] = value;
    hasNews_ = true;
  }
  std::optional<float> getPenultimateTemperature(const ZYNSerial& point) const;

  // --- Regions and controllers

  bool appendRegionTemperatures(const PSDIteration& iteration, const RegionTemperatures& temperatures);
  bool readRegionTemperatures(const ZYNSerial* region, std::vector<RegionTemperatureRecord>& records) const;
  bool isRegionFileText() const { return regions_.isInText(); }
  unsigned getRegionFileVersion() const { return regions_.getVersion(); }

  bool addControllerRecord(const ControllerValues& record);
  bool addControllerValue(const ZYNSerial& serial, std::uint32_t type, const std::array<double, 4>& values) {
    return addControllerRecord({serial, type, values});
  }
  std::optional<double> getControllerValue(const ZYNSerial& serial, std::uint32_t type);  // the second one
  bool hasControllerRecords();
  std::optional<ControllerValues> findControllerRecord(const ZYNSerial& serial, std::uint32_t type);
  PDControllerFile::ByType getControllerRecords(const ZYNSerial& serial);

 private:
  std::vector<std::uint32_t> listVariables(bool flagged) const;
  RecordForm getResidualForm() const;
  RecordForm getMonitorForm() const;
  void countEntries();
  void forget();
  SharedVariableList readMask() const;  // null unless all of it can be read
  bool writeMask(const PSDVariableList& list);
  void hold(SharedVariableList list);

  // With the monitor lock held.
  void forgetMonitorPoints();
  void refreshMonitorPoints();
  void loadMonitor();
  std::int32_t numberOf(const ZYNSerial& point);
  std::int32_t registerMonitorPoint(const ZYNSerial& point);

  PDFile& statusFile_ = add<PDFile>("status", true);
  PDLockFile& lockFile_ = add<PDLockFile>();
  PDHistoryFile& points_ = add<PDHistoryFile>("points");
  PDHistoryFile& mask_ = add<PDHistoryFile>("mask");
  PDHistoryFile& residuals_ = add<PDHistoryFile>("residual");
  PDMonitorFile& monitor_ = add<PDMonitorFile>();
  PDRegionFile& regions_ = add<PDRegionFile>();
  PDControllerFile& controllers_ = add<PDControllerFile>();

  Status status_;
  SharedVariableList list_;
  std::map<ZYNSerial, float> penultimateTemperatures_;
  FileStamp statusStamp_;  // of the status file, as it was last read or written
  bool hasNews_ = false;   // that it does not have

  std::mutex monitorLock_;               // of what follows, and of the monitor records in memory
  std::vector<ZYNSerial> pointSerials_;  // in the order of their file
  std::map<ZYNSerial, std::int32_t> pointNumbers_;
  std::int32_t largestPoint_ = 0;
  std::optional<FileStamp> pointStamp_;  // of the file that they were read from
  FileStamp maskStamp_;                  // when the monitor records were read
};

// What tells a backup is its status, which comes with the copy: where there is none it is not given one.
class PDHistoryBackup final : public PDHistory {
 public:
  PDHistoryBackup() : PDHistory("historybackup") {}

  bool writeStatus() override { return !hasStatus() || PDHistory::writeStatus(); }
};
