// A file of the history directory. It grows record by record, for the length of a run or for one record, and others
// read it meanwhile: its readers have files of their own.
#pragma once

#include <functional>
#include <optional>

#include "solution/PDFile.h"
#include "solution/ResultFile.h"

class PDHistoryFile : public PDFile {
 public:
  explicit PDHistoryFile(std::string_view name) : PDFile(name) {}

  // Begins the file where it is missing.
  bool openRecords(const RecordForm& form);
  bool hasOpenRecords() const { return form_.has_value(); }
  // Can be read by others at once. A record that does not arrive whole leaves the file as it was, and later ones can
  // still arrive.
  bool appendRecord(const std::function<void(ResultWriter&)>& write);
  bool closeRecords();  // whether all of them have arrived

  bool appendOne(const RecordForm& form, const std::function<void(ResultWriter&)>& write);
  void closeFiles() override;  // ends the appending, too

 protected:
  // Runs a step that writes to the file, which is open for append. The file closes when that fails.
  bool addWhole(const std::function<bool()>& write);

 private:
  bool goOn();

  std::optional<RecordForm> form_;
  std::optional<ResultWriter> writer_;
  bool complete_ = true;
};
