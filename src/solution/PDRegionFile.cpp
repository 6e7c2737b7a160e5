/*
 * Reads and extends the temperatures of regions, which may be stored as text or in an older binary
 * form, with one or two values. Reading first looks at the beginning of the file to choose between
 * readLines and readWords. Appending writes text only: a file in the current form loses an
 * unfinished last line, and any other is first written anew from the records that could be read.
 */
#include "solution/PDRegionFile.h"

#include <algorithm>
#include <bit>

#include "files/NumberScan.h"
#include "solution/StatusFile.h"

namespace {

constexpr std::string_view header = "version:2.0\n", headerStart = "version:";
constexpr std::size_t serialWords = 4;

unsigned versionOf(std::string_view head) {
  return head.find(headerStart) != head.npos && head.find("2.0") != head.npos ? 2 : 1;
}

// In the older binary form, behind the marker.
std::string readBinaryHead(ResultReader& reader) {
  std::uint32_t words[header.size() / 4];
  const std::size_t count = reader.words(words, std::size(words));
  // The reader has turned the bytes of each word as if it were a number, so the text must be
  // turned back.
  if (reader.isSwapped()) swapWords(words, count);  // it is a text
  return {reinterpret_cast<const char*>(words), count * 4};
}

bool writeLine(OSFile& file, const RegionTemperatureRecord& record) {
  return file.printfNoFlush("%32s%13.4e%13.4e%13.4e\n", record.serial.makeString().c_str(),
                            static_cast<double>(record.time), static_cast<double>(record.value1),
                            static_cast<double>(record.value2));
}

bool writeLines(OSFile& file, const std::vector<RegionTemperatureRecord>& records) {
  return std::ranges::all_of(records, [&](const auto& record) { return writeLine(file, record); });
}

}  // namespace

std::string PDRegionFile::readHead() const {
  OSFile file(getPath());
  std::string head(header.size(), '\0');
  // Shortened to what was read, so a missing file gives an empty text.
  head.resize(file.open(FileMode::read) ? file.read(head.data(), head.size()) : 0);
  return head;
}

// A beginning that was cut counts as one.
bool PDRegionFile::isInText() const {
  const std::string head = readHead();
  // Every text starts with an empty one, so a missing or empty file counts as text, and so does a
  // cut "versi".
  return head.starts_with(headerStart) || header.starts_with(head);
}

unsigned PDRegionFile::getVersion() const {
  if (isInText()) {
    const std::string head = readHead();
    return header.starts_with(head) ? 2 : versionOf(head);
  }
  auto reader = ResultReader::open(getPath());
  return reader ? versionOf(readBinaryHead(*reader)) : 2;
}

bool PDRegionFile::readLines(unsigned version, std::vector<RegionTemperatureRecord>& records) const {
  OSFile file(getPath());
  std::string line;
  if (!file.open(FileMode::read, true)) return false;
  while (file.readLine(line)) {
    // The records before the unfinished line stay in the list, though the answer is false.
    if (file.isEndOfFile()) return false;  // it is still being written, or was never finished
    if (line.find(headerStart) != line.npos) continue;
    RegionTemperatureRecord& record = records.emplace_back();
    std::string_view rest = line;
    record.serial = ZYNSerial(takeWord(rest));
    // Stops at the first number that can't be read, and the rest stay 0. In version 1 the second
    // value is not asked for.
    static_cast<void>(takeResult(rest, record.time) && takeResult(rest, record.value1) && version == 2 &&
                      takeResult(rest, record.value2));
  }
  return true;
}

bool PDRegionFile::readWords(unsigned version, std::vector<RegionTemperatureRecord>& records) const {
  auto reader = ResultReader::open(getPath());
  if (!reader) return false;
  // The version text stands before the records and must be read past first.
  if (version == 2) readBinaryHead(*reader);
  // Four words of serial, the time and one value for each version: 6 words in version 1, 7 in
  // version 2.
  reader->records(serialWords + 1 + version, [&](const std::uint32_t* words) {
    records.push_back({ZYNSerial(zynserial{{words[0], words[1], words[2], words[3]}}),
                       std::bit_cast<float>(words[serialWords]), std::bit_cast<float>(words[serialWords + 1]),
                       version == 2 ? std::bit_cast<float>(words[serialWords + 2]) : 0});
  });
  // Bytes left over are a record that was cut.
  return reader->bytesLeft() == 0;
}

bool PDRegionFile::read(const ZYNSerial* region, std::vector<RegionTemperatureRecord>& records) const {
  records.clear();
  if (!exists()) return false;
  const bool whole = isInText() ? readLines(getVersion(), records) : readWords(getVersion(), records);
  // Leaving out other regions doesn't change the answer, which is about the whole file.
  if (region) std::erase_if(records, [&](const auto& record) { return record.serial != *region; });
  return whole;
}

// Begins the file, or brings an older one to the current form, in one step.
bool PDRegionFile::renew() {
  // Opening for writing empties the file, so one whose records can't be read is left alone.
  if (exists() && !isReadable()) return false;
  std::vector<RegionTemperatureRecord> records;
  // Must come before the opening below. The result is not needed: of a file with a cut end, the
  // whole records are kept.
  read(nullptr, records);
  OSFile file(getPath());
  return file.open(FileMode::write) && file.writeNoFlush(header.data(), header.size()) && writeLines(file, records) &&
         file.close();
}

bool PDRegionFile::append(const std::vector<RegionTemperatureRecord>& records) {
  if (records.empty()) return true;
  if (isReadOnly()) return false;
  const bool isCurrent =
      OSFile(getPath()).getSize() >= static_cast<std::int64_t>(header.size()) && isInText() && getVersion() == 2;
  // A length of 0 leads to renew, also when cutting leaves nothing; a negative one is a failure.
  const std::int64_t length = isCurrent ? cutUnfinishedLine(getPath()) : 0;
  if (length < 0 || (length == 0 && !renew()) || !build() || !openAppend()) return false;
  OSFile& file = *getFileObject();
  return addWhole([&] { return writeLines(file, records); }) && file.close();
}
