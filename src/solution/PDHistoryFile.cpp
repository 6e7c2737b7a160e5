/*
 * Appends records to a result file and cuts back what a failed one left. openRecords sets form_,
 * appendRecord writes through writer_, and closeRecords ends the run and reports on it. After a
 * failure writer_ is dropped but form_ stays, so goOn opens the file again for the next record.
 */
#include "solution/PDHistoryFile.h"

bool PDHistoryFile::goOn() {
  if (writer_) return true;
  if (!build() || !openAppend()) return false;
  writer_.emplace(ResultWriter::goOn(*getFileObject(), *form_));
  if (writer_->ok()) return true;
  writer_.reset();
  getFileObject()->close();
  return false;
}

bool PDHistoryFile::openRecords(const RecordForm& form) {
  closeRecords();
  form_ = form;
  complete_ = true;
  if (!isReadOnly() && goOn()) return true;
  form_.reset();
  return false;
}

bool PDHistoryFile::addWhole(const std::function<bool()>& write) {
  OSFile& file = *getFileObject();
  // Marks where the last whole record ends: if 1000 bytes grow to 1040 and the step fails, the
  // file is cut back to 1000.
  const std::int64_t before = file.getSize();
  if (write() && file.write("", 0)) return true;
  file.close();
  if (file.open(FileMode::readUpdate)) {
    file.truncate(before);
    file.close();
  }
  return false;
}

bool PDHistoryFile::appendRecord(const std::function<void(ResultWriter&)>& write) {
  const bool arrived = form_ && goOn() && addWhole([&] {
                         write(*writer_);
                         return writer_->ok();
                       });
  if (!arrived) writer_.reset();
  complete_ = complete_ && arrived;
  return arrived;
}

bool PDHistoryFile::closeRecords() {
  if (!form_) return false;
  form_.reset();
  // Without a writer the file is already closed, so this has to come before the reset.
  const bool closed = !writer_ || getFileObject()->close();
  writer_.reset();
  return closed && complete_;
}

bool PDHistoryFile::appendOne(const RecordForm& form, const std::function<void(ResultWriter&)>& write) {
  if (!openRecords(form)) return false;
  appendRecord(write);
  return closeRecords();
}

void PDHistoryFile::closeFiles() {
  form_.reset();
  writer_.reset();
  PDFile::closeFiles();
}
