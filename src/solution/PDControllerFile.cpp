/*
 * Appends queued controller records to the history file and, on loading, indexes the file by
 * serial and then by type. A stamp kept with the index shows whether the file has changed since,
 * so `ensureLoaded` reads again only when the two differ or nothing was loaded. Queued records do
 * not enter the index before a later load.
 */
#include "solution/PDControllerFile.h"

#include <bit>
#include <utility>

bool PDControllerFile::write() {
  // Emptying the queue before the append means that a failed append does not repeat these records
  // next time.
  const std::vector<ControllerValues> records = std::exchange(pending_, {});
  return !records.empty() && appendOne(form, [&](ResultWriter& file) {
    for (const ControllerValues& record : records) {
      file.serial(record.serial, WordOrder::forwards);
      file.word(&record.type);
      for (const double value : record.values) {
        const float narrow = static_cast<float>(value);
        file.word(&narrow);
      }
    }
  });
}

void PDControllerFile::clear() {
  loaded_.clear();
  stamp_.reset();
}

bool PDControllerFile::isStale() const { return !stamp_ || OSFile(getPath()).getStamp() != *stamp_; }

bool PDControllerFile::load() {
  clear();
  // Taken before reading, so that a record appended meanwhile leaves the index stale rather than
  // seemingly current.
  const FileStamp now = OSFile(getPath()).getStamp();
  auto reader = ResultReader::open(getPath());
  std::uint32_t version;
  if (!reader || !reader->word(&version)) return false;
  // A record of 36 bytes is nine words: four of the serial, one of the type and four floats.
  reader->records(form.recordSize / 4, [&](const std::uint32_t* words) {
    ControllerValues record{zynserial{{words[0], words[1], words[2], words[3]}}, words[4], {}};
    for (std::size_t i = 0; i < record.values.size(); ++i) record.values[i] = std::bit_cast<float>(words[5 + i]);
    loaded_[record.serial].insert_or_assign(record.type, record);
  });
  stamp_ = now;
  return true;
}

const PDControllerFile::ByType& PDControllerFile::collectRecords(const ZYNSerial& serial) const {
  static const ByType none;
  const auto found = loaded_.find(serial);
  return found == loaded_.end() ? none : found->second;
}

const ControllerValues* PDControllerFile::findRecord(const ZYNSerial& serial, std::uint32_t type) const {
  const ByType& records = collectRecords(serial);
  const auto found = records.find(type);
  return found == records.end() ? nullptr : &found->second;
}
