/*
 * Walks the exchange file from front to back: a version mark, two counts, the group sizes, the
 * entry numbers, then the rows. firstGroup reads what precedes the rows into memory; nextGroup and
 * nextEntry then move the positions on together with the reader. An empty groupSizes_ marks a walk
 * that is over, so further calls answer false until firstGroup starts anew.
 */
#include "solution/PDExchange.h"

#include <numeric>

#include "files/Paths.h"

std::optional<ResultReader> PDExchange::openFile() const {
  if (getPath().empty()) return std::nullopt;
  return ResultReader::open(joinPath(getPath(), "exchange"), "Version 1.0");
}

void PDExchange::closeFiles() {
  groupSizes_.clear();
  reader_.reset();
  PDDirectory::closeFiles();
}

bool PDExchange::firstGroup(std::int32_t& size) {
  reader_ = openFile();
  groupSizes_.clear();
  numbers_.clear();
  group_ = entry_ = 0;
  std::int32_t counts[2];  // of groups and of entries
  if (!reader_ || reader_->words(counts, 2) != 2) return false;
  if (counts[0] == 0) size = -1;
  const auto groupCount = static_cast<std::uint64_t>(std::max(counts[0], 0));
  const auto entryCount = static_cast<std::uint64_t>(std::max(counts[1], 0));
  // Checked before the resizes, so that a damaged count cannot ask for more words than the file
  // has left.
  if (groupCount + entryCount > reader_->bytesLeft() / 4) return false;
  groupSizes_.resize(groupCount);
  numbers_.resize(entryCount);
  reader_->words(groupSizes_.data(), groupCount);
  reader_->words(numbers_.data(), entryCount);
  // Sizes 2, 1 and 3 need exactly 6 entries; otherwise entry_ could run past numbers_.
  const bool fits = std::ranges::all_of(groupSizes_, [](std::int32_t count) { return count >= 0; }) &&
                    std::accumulate(groupSizes_.begin(), groupSizes_.end(), std::uint64_t{}) == entryCount;
  if (!fits) groupSizes_.clear();
  return enterGroup(size);
}

bool PDExchange::enterGroup(std::int32_t& size) {
  row_ = 0;
  if (group_ < groupSizes_.size() && groupSizes_[group_] > 0) {
    size = groupSizes_[group_];
    return true;
  }
  groupSizes_.clear();
  reader_.reset();
  return false;
}

bool PDExchange::nextGroup(std::int32_t& size) {
  if (group_ < groupSizes_.size()) {
    // What nobody has asked for is passed over.
    const auto count = static_cast<std::size_t>(groupSizes_[group_++]), left = count - row_;
    entry_ += left;
    // With one of three rows read, 2 * 3 * 4 = 24 bytes are passed over; a group of one has no
    // rows.
    if (count > 1 && !reader_->skip(left * count * 4)) groupSizes_.clear();
  }
  return enterGroup(size);
}

bool PDExchange::nextEntry(std::int32_t& number, std::vector<std::uint32_t>& row) {
  if (group_ >= groupSizes_.size()) return false;
  const auto size = static_cast<std::size_t>(groupSizes_[group_]);
  if (row_ == size) return false;
  // Set before the row is looked at, which is how a group of one still gives its number.
  number = numbers_[entry_];
  ++entry_;
  ++row_;
  if (size < 2) return false;
  if (size <= reader_->bytesLeft() / 4) {
    row.resize(size);
    if (reader_->words(row.data(), size) == size) return true;
  }
  groupSizes_.clear();  // the file is cut: there is nothing more to come
  reader_.reset();
  return false;
}

std::int32_t PDExchange::getEntryCount() const {
  auto reader = openFile();
  std::int32_t counts[2];
  return reader && reader->words(counts, 2) == 2 ? counts[1] : 0;
}
