// The file "serialMap" of a grid directory: which surfaces belong to which model object. A surface is a pair of
// numbers, known by its first one.
#pragma once

#include <cstdint>
#include <unordered_map>
#include <utility>
#include <vector>

#include "solution/PDFile.h"
#include "zynssv/ZYNSerial.h"

class PDSerialMapFile : public PDFile {
 public:
  using Pair = std::pair<std::uint32_t, std::uint32_t>;
  using Pairs = std::vector<Pair>;  // in the order in which they were added

  explicit PDSerialMapFile(std::string_view name, bool readOnly = false) : PDFile(name, false, readOnly) {}

  void clear();
  void addSerial(const ZYNSerial& serial);  // without pairs it is not written
  void add(const ZYNSerial& serial, std::uint32_t first, std::uint32_t second);

  // The old file stays until the new one is complete. A file that is not whole leaves the map empty.
  bool write();
  bool read();

  // In the order of the serials. What is not there is null, 0 or the null serial.
  std::size_t getEntryCount() const { return entries().size(); }
  const ZYNSerial* serialAtPosition(int position) const;
  const Pairs* pairsAtPosition(int position) const;
  const Pairs* findPairs(const ZYNSerial& serial) const;
  const ZYNSerial* findSerialByFirstNumber(std::uint32_t first) const;
  ZYNSerial serialForFirstNumber(std::uint32_t first) const;
  std::uint32_t secondNumberFor(const ZYNSerial& serial, std::uint32_t first) const;

  // In the order of the first numbers of their first pairs. Of serials that share one it holds the last; those without
  // pairs come last.
  std::size_t getIndexSize() const;
  ZYNSerial serialAtIndex(int index) const;

 private:
  struct Entry {
    ZYNSerial serial;
    Pairs pairs;
  };
  Entry& append(const ZYNSerial& serial);
  const std::vector<Entry>& entries() const;  // sorted, each serial once
  const Entry* entryAt(int position) const;
  const std::vector<ZYNSerial>& index() const;
  struct Place {
    std::size_t entry, pair;
  };
  const Place* findFirstNumber(std::uint32_t first) const;  // of the first serial that has it
  bool readRecords(class ResultReader& reader, bool hasSecondNumber);

  mutable std::vector<Entry> entries_;
  // Made when they are asked for; every change makes them invalid.
  mutable bool sorted_ = true, hashed_ = false, indexed_ = false;
  mutable std::unordered_map<std::uint32_t, Place> byFirstNumber_;
  mutable std::vector<ZYNSerial> index_;
};
