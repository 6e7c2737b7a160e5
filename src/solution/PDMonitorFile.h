// The file "monitor": what was recorded at the monitor points, of all points in the order of time. It is kept in memory
// by point, and while it grows only what is new is read.
#pragma once

#include <map>

#include "solution/HistoryRecords.h"
#include "solution/PDHistoryFile.h"

class PDMonitorFile : public PDHistoryFile {
 public:
  PDMonitorFile() : PDHistoryFile("monitor") {}

  static std::size_t getWordCount(const PSDVariableList& list) { return 1 + PSDIteration::wordCount + list.count(); }

  // The whole records that the file has by now, with a value for each slot of the list. False when it has none yet.
  bool load(const SharedVariableList& list);
  bool reload(const SharedVariableList& list);  // all of them anew
  bool isStale() const;
  void clear();

  // Of what was loaded.
  const PSDResidualHistory* findHistory(std::uint32_t point) const;  // null for a point without records
  std::uint32_t getLargestPoint() const { return histories_.empty() ? 0 : histories_.rbegin()->first; }
  std::vector<PSDMonitor> getRecords(std::uint32_t point) const;
  std::vector<PSDMonitor> getAllRecords() const;  // point after point

 private:
  bool goesOn(ResultReader& reader, const FileStamp& now, const PSDVariableList& list) const;

  SharedVariableList list_;
  FileStamp stamp_;
  std::map<std::uint32_t, PSDResidualHistory> histories_;
  std::uint64_t count_ = 0;          // of all records
  std::vector<std::uint32_t> last_;  // the last of them, as it stands in the file
};
