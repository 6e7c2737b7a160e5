/*
 * Keeps the monitor records in memory by point and reads on from where the last load ended. goesOn
 * decides by the slots, the file's identity and the last record whether the loaded part still
 * stands; otherwise load clears everything and starts again. findHistory and the getters answer
 * from memory alone, so load must run first.
 */
#include "solution/PDMonitorFile.h"

void PDMonitorFile::clear() {
  list_.reset();
  stamp_ = {};
  histories_.clear();
  count_ = 0;
  last_.clear();
}

bool PDMonitorFile::isStale() const { return !list_ || OSFile(getPath()).getStamp() != stamp_; }

// Whether this is the loaded file, perhaps longer by now. Leaves the reader behind the last loaded record.
bool PDMonitorFile::goesOn(ResultReader& reader, const FileStamp& now, const PSDVariableList& list) const {
  if (!list_ || !list_->sameSlots(list) || now.device != stamp_.device || now.number != stamp_.number) return false;
  if (count_ == 0) return true;
  std::vector<std::uint32_t> found(last_.size());
  // With 3 records of 10 words loaded, 80 bytes are skipped and the third record is compared word
  // by word. A file that was rewritten in place or cut shorter is noticed here.
  return reader.skip((count_ - 1) * last_.size() * sizeof(std::uint32_t)) &&
         reader.words(found.data(), found.size()) == found.size() && found == last_;
}

bool PDMonitorFile::load(const SharedVariableList& list) {
  const FileStamp now = OSFile(getPath()).getStamp();  // what is written from here on is read the next time
  if (list_ && list_->sameSlots(*list) && now == stamp_) return true;
  auto reader = ResultReader::open(getPath());
  if (!reader || !goesOn(*reader, now, *list)) {
    clear();
    // goesOn may have moved the reader, so reading from the first record needs a new one.
    reader = ResultReader::open(getPath());
    if (!reader) return false;
    list_ = list;
  }
  const std::size_t wordCount = getWordCount(*list);
  reader->records(wordCount, [&](const std::uint32_t* words) {
    histories_.try_emplace(words[0], list_).first->second.append(words + 1);
    last_.assign(words, words + wordCount);
    ++count_;
  });
  stamp_ = now;
  return true;
}

bool PDMonitorFile::reload(const SharedVariableList& list) {
  clear();
  return load(list);
}

const PSDResidualHistory* PDMonitorFile::findHistory(std::uint32_t point) const {
  const auto found = histories_.find(point);
  return found == histories_.end() ? nullptr : &found->second;
}

std::vector<PSDMonitor> PDMonitorFile::getRecords(std::uint32_t point) const {
  std::vector<PSDMonitor> records;
  const PSDResidualHistory* const history = findHistory(point);
  for (std::size_t i = 0; history && i < history->getCount(); ++i) {
    PSDMonitor& record = records.emplace_back(history->getVariableList());
    record.setPointNumber(point);
    record.setIterationRecord(*history->makeIteration(i));
    record.copyValues(*history->makeCell(i));
  }
  return records;
}

std::vector<PSDMonitor> PDMonitorFile::getAllRecords() const {
  std::vector<PSDMonitor> records;
  // The map is sorted by point, so the order of time holds only within a point.
  for (const auto& [point, history] : histories_) std::ranges::move(getRecords(point), std::back_inserter(records));
  return records;
}
