/*
 * Holds serials with their pairs of numbers in memory, and reads and writes them as a whole.
 * Adding only notes whether the serials are still in order; entries() sorts and merges them when
 * they are next needed. The table by first number and the index are also built on demand, and each
 * addition makes them stale. The const lookups may therefore reorder the list, and the pointers
 * they return hold only until the next addition.
 */
#include "solution/PDSerialMapFile.h"

#include <algorithm>
#include <map>

#include "solution/ResultFile.h"

namespace {

constexpr std::string_view version = "VERSION1";

}  // namespace

void PDSerialMapFile::clear() {
  entries_.clear();
  // An empty list must count as sorted, since the merging in entries() needs at least one entry.
  sorted_ = true;
  hashed_ = indexed_ = false;
}

PDSerialMapFile::Entry& PDSerialMapFile::append(const ZYNSerial& serial) {
  // Comes before the early return, because `add` puts a new pair into the returned entry even when
  // the serial is a known one.
  hashed_ = indexed_ = false;
  if (!entries_.empty() && entries_.back().serial == serial) return entries_.back();
  // Only a repeat of the last serial is caught above. One from further back, as in A, B, A, clears
  // the flag and is merged later.
  sorted_ = sorted_ && (entries_.empty() || entries_.back().serial < serial);
  return entries_.emplace_back(Entry{serial, {}});
}

void PDSerialMapFile::addSerial(const ZYNSerial& serial) { append(serial); }

void PDSerialMapFile::add(const ZYNSerial& serial, std::uint32_t first, std::uint32_t second) {
  append(serial).pairs.emplace_back(first, second);
}

const std::vector<PDSerialMapFile::Entry>& PDSerialMapFile::entries() const {
  if (sorted_) return entries_;
  // The sort is stable, so the pairs of a serial keep the order in which they were added: A(1),
  // B(2), A(3) ends as A(1, 3), B(2).
  std::ranges::stable_sort(entries_, {}, &Entry::serial);
  auto last = entries_.begin();
  // `last` is the last entry kept. Pairs of an equal serial go to its end; another serial moves up
  // behind it, unless it already stands there, which avoids moving an entry onto itself.
  for (auto next = last + 1; next != entries_.end(); ++next) {
    if (next->serial == last->serial) {
      last->pairs.insert(last->pairs.end(), next->pairs.begin(), next->pairs.end());
    } else if (++last != next) {
      *last = std::move(*next);
    }
  }
  entries_.erase(last + 1, entries_.end());
  sorted_ = true;
  return entries_;
}

const PDSerialMapFile::Entry* PDSerialMapFile::entryAt(int position) const {
  // The call of entries() in the condition sorts first, so entries_ can then be used directly.
  return position >= 0 && static_cast<std::size_t>(position) < entries().size()
             ? &entries_[static_cast<std::size_t>(position)]
             : nullptr;
}

const ZYNSerial* PDSerialMapFile::serialAtPosition(int position) const {
  const Entry* const entry = entryAt(position);
  return entry ? &entry->serial : nullptr;
}

const PDSerialMapFile::Pairs* PDSerialMapFile::pairsAtPosition(int position) const {
  const Entry* const entry = entryAt(position);
  return entry ? &entry->pairs : nullptr;
}

const PDSerialMapFile::Pairs* PDSerialMapFile::findPairs(const ZYNSerial& serial) const {
  const auto found = std::ranges::lower_bound(entries(), serial, {}, &Entry::serial);
  return found != entries_.end() && found->serial == serial ? &found->pairs : nullptr;
}

const PDSerialMapFile::Place* PDSerialMapFile::findFirstNumber(std::uint32_t first) const {
  if (!hashed_) {
    byFirstNumber_.clear();
    for (std::size_t i = 0; i < entries().size(); ++i) {
      const Pairs& pairs = entries_[i].pairs;
      // try_emplace keeps the first place found, so a number that several serials share leads to
      // the lowest of them.
      for (std::size_t k = 0; k < pairs.size(); ++k) byFirstNumber_.try_emplace(pairs[k].first, Place{i, k});
    }
    hashed_ = true;
  }
  const auto found = byFirstNumber_.find(first);
  return found == byFirstNumber_.end() ? nullptr : &found->second;
}

const ZYNSerial* PDSerialMapFile::findSerialByFirstNumber(std::uint32_t first) const {
  const Place* const place = findFirstNumber(first);
  return place ? &entries_[place->entry].serial : nullptr;
}

ZYNSerial PDSerialMapFile::serialForFirstNumber(std::uint32_t first) const {
  const ZYNSerial* const serial = findSerialByFirstNumber(first);
  return serial ? *serial : ZYNSerial();
}

// Tries the place in the table first, and the serial's own pairs when the number led to another
// serial. With A(5, 7) and B(5, 9) the table leads from 5 to A, so for B the 9 comes from the
// search. 0 means not found, but may also be a stored number.
std::uint32_t PDSerialMapFile::secondNumberFor(const ZYNSerial& serial, std::uint32_t first) const {
  const Place* const place = findFirstNumber(first);
  if (!place) return 0;
  if (const Entry& entry = entries_[place->entry]; entry.serial == serial) return entry.pairs[place->pair].second;
  const Pairs* const pairs = findPairs(serial);  // which shares the number with another one
  if (!pairs) return 0;
  const auto found = std::ranges::find(*pairs, first, &Pair::first);
  return found == pairs->end() ? 0 : found->second;
}

const std::vector<ZYNSerial>& PDSerialMapFile::index() const {
  if (indexed_) return index_;
  std::map<std::int32_t, ZYNSerial> byNumber;
  // Serials without pairs are numbered from here on in the order of the serials, which puts them
  // behind smaller first numbers.
  std::int32_t withoutPairs = 9999999;
  for (const Entry& entry : entries()) {
    const std::int32_t number =
        entry.pairs.empty() ? withoutPairs++ : static_cast<std::int32_t>(entry.pairs.front().first);
    // Where two entries have the same number the later serial replaces the earlier, so the index
    // can be shorter than the list. The numbers are compared as signed ones: those from 2^31 on
    // come first.
    byNumber.insert_or_assign(number, entry.serial);
  }
  index_.clear();
  for (const auto& [number, serial] : byNumber) index_.push_back(serial);
  indexed_ = true;
  return index_;
}

std::size_t PDSerialMapFile::getIndexSize() const { return index().size(); }

ZYNSerial PDSerialMapFile::serialAtIndex(int i) const {
  return i >= 0 && static_cast<std::size_t>(i) < index().size() ? index_[static_cast<std::size_t>(i)] : ZYNSerial();
}

bool PDSerialMapFile::write() {
  if (isReadOnly() || !isBuilt() || !resetFileObject() || !getFileObject()->open(FileMode::write)) return false;
  OSFile& file = *getFileObject();
  ResultWriter writer(file, version);
  std::int32_t count = 0;
  // Counts pairs and not entries, as the serial is repeated for each pair. An entry without pairs
  // leaves no trace in the file and is gone after reading.
  for (const Entry& entry : entries()) count += static_cast<std::int32_t>(entry.pairs.size());
  writer.word(&count);
  for (const Entry& entry : entries_) {
    for (const Pair& pair : entry.pairs) {
      writer.serial(entry.serial, WordOrder::forwards);
      writer.word(&pair.first);
      writer.word(&pair.second);
    }
  }
  return file.close();
}

bool PDSerialMapFile::readRecords(ResultReader& reader, bool hasSecondNumber) {
  std::int32_t count;
  if (!reader.word(&count)) return false;
  // 16 bytes of serial and 4 for each number. A count that the rest of the file can't hold is
  // refused before anything is added: 100 bytes have room for 4 records of 24.
  const std::uint64_t recordSize = hasSecondNumber ? 24 : 20;
  if (count > 0 && static_cast<std::uint64_t>(count) > reader.bytesLeft() / recordSize) return false;
  for (std::int32_t i = 0; i < count; ++i) {
    ZYNSerial serial;
    std::uint32_t numbers[2] = {};
    const std::size_t numberCount = hasSecondNumber ? 2 : 1;
    if (!reader.serial(serial, WordOrder::forwards) || reader.words(numbers, numberCount) != numberCount) return false;
    // In the form without a second number that one stays 0. Serials that repeat in succession come
    // together in one entry again.
    add(serial, numbers[0], numbers[1]);
  }
  return true;
}

bool PDSerialMapFile::read() {
  // The list is emptied first and again after a failure, so it holds either the whole file or
  // nothing.
  clear();
  if (!isBuilt() || !isReadable()) return false;
  bool done = false;
  if (auto reader = ResultReader::open(getPath(), version)) {
    done = readRecords(*reader, true);
  } else if (!ResultReader::open(getPath(), "VERSION")) {  // no later version, but the form before there were any
    reader = ResultReader::open(getPath());
    done = reader && readRecords(*reader, false);
  }
  if (!done) clear();
  return done;
}
