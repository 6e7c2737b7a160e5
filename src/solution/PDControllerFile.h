// The file "controller": what controllers recorded. Of what one of them recorded under a type only the last counts.
#pragma once

#include <map>
#include <unordered_map>

#include "solution/PDHistoryFile.h"
#include "zynssv/ZYNSerial.h"

struct ControllerValues {
  ZYNSerial serial;  // of the object that it belongs to
  std::uint32_t type = 0;
  std::array<double, 4> values{};  // the file holds them in single precision
};

class PDControllerFile : public PDHistoryFile {
 public:
  using ByType = std::map<std::uint32_t, ControllerValues>;

  static constexpr RecordForm form{.recordSize = 36, .version = 1};

  PDControllerFile() : PDHistoryFile("controller") {}

  // Records wait here until they are written, and are then gone, whether they have arrived or not.
  void addRecord(const ControllerValues& record) { pending_.push_back(record); }
  bool write();  // false as well when there were none

  bool ensureLoaded() { return !isStale() || load(); }
  bool load();
  bool isStale() const;
  void clear();

  // Of what was loaded.
  bool hasRecords() const { return !loaded_.empty(); }
  const ControllerValues* findRecord(const ZYNSerial& serial, std::uint32_t type) const;
  const ByType& collectRecords(const ZYNSerial& serial) const;

 private:
  std::vector<ControllerValues> pending_;
  std::unordered_map<ZYNSerial, ByType> loaded_;
  std::optional<FileStamp> stamp_;  // of what was loaded
};
