/*
 * Keeps the records of a run on disk and mirrors part of them in memory: the variable list, the
 * status, the monitor points and their records. The mask file comes first, since its list fixes
 * the record lengths of residuals and monitor; hold() takes a list over, and writeMask() starts
 * the dependent files anew. Stamps tell whether a file has changed since it was read, because the
 * solver may write meanwhile. monitorLock_ guards the points and is not recursive, so the helpers
 * that need it expect it held.
 */
#include "solution/PDHistory.h"

#include <limits>

#include "files/NumberScan.h"
#include "solution/StatusFile.h"

namespace {

constexpr RecordForm pointForm{.recordSize = 20};

// The word at the head of the file is no record, and an incomplete record at the end is dropped by
// the division: 54 bytes at 20 a record leave 50, which is 2.
std::uint32_t countRecords(const PDFile& file, const RecordForm& form) {
  const std::int64_t bytes = OSFile(file.getPath()).getSize() - static_cast<std::int64_t>(wordSize);
  return bytes > 0 ? static_cast<std::uint32_t>(static_cast<std::uint64_t>(bytes) / form.recordSize) : 0;
}

}  // namespace

bool PDHistory::build() {
  if (!getParent()) JointChange::settle(getPath());  // else it was settled with the solution
  PDDirectory::build();
  lockFile_.build();
  readStatus();
  return isBuilt();
}

// Drops what memory holds of the files and deletes nothing on disk. The caller must not hold
// monitorLock_, which is taken here.
void PDHistory::forget() {
  monitor_.closeFiles();
  status_ = {};
  list_.reset();
  penultimateTemperatures_.clear();
  controllers_.clear();
  const std::lock_guard guard(monitorLock_);
  forgetMonitorPoints();
}

bool PDHistory::purgeResults() {
  return changing([this] {
    forget();
    bool isPurged = false;
    {
      JointChange change(getHome());
      removeFiles(change);
      isPurged = change.finish();
    }
    isPurged = isPurged || removeFiles();  // on a full disk, too, since it is them who fill it
    writeStatus();
    return isPurged;
  });
}

bool PDHistory::copyFromHistory(const std::string& path) {
  if (!copyFromPath(path)) return false;
  forget();
  readStatus();
  return true;
}

bool PDHistory::writeStatus() {
  return changing([this] {
    OSFile file(statusFile_.getPath());
    // Without news and with a stamp that differs, writing would put old values over newer ones, so
    // the file is read instead. That counts as success.
    if (!hasNews_ && file.exists() && file.getStamp() != statusStamp_) {
      readStatus();  // the solver has written it meanwhile
      return true;
    }
    if (!exists() || !file.open(FileMode::write, true)) return false;
    countEntries();
    file.printfNoFlush(" Variables:%d %d\n", status_.activeVariableCount, status_.variableCount);
    file.printfNoFlush(" Monitor:%d \n", status_.monitorPointCount);
    file.printfNoFlush(" Iterations:%d %d %d %d \n", status_.iterationsA, status_.iterationsB, status_.iterationsC,
                       status_.iterationsD);
    file.printfNoFlush(" Time:%17.8e %17.8e\n", static_cast<double>(status_.timeA), static_cast<double>(status_.timeB));
    file.printfNoFlush(" Entries:%u %u \n", status_.monitorEntryCount, status_.residualEntryCount);
    for (const auto& [point, value] : penultimateTemperatures_) {
      file.printfNoFlush(" Penultimate monitor temperature:%s %17.8e \n", point.makeString().c_str(),
                         static_cast<double>(value));
    }
    if (!file.close()) return false;
    // Taken after close(), as buffered text written later would change the stamp and make our own
    // file look like the work of another.
    statusStamp_ = file.getStamp();
    hasNews_ = false;
    return true;
  });
}

void PDHistory::readStatus() {
  statusStamp_ = OSFile(statusFile_.getPath()).getStamp();
  if (hasStatus()) penultimateTemperatures_.clear();  // they can be of the run before
  readStatusFrom(statusFile_.getPath());
  // readStatusFrom() marks its values as news, which suits the status of another directory; read
  // from our own file they are none.
  hasNews_ = false;
}

void PDHistory::readStatusFrom(const std::string& path) {
  hasNews_ = true;
  const auto takePenultimate = [this](std::string_view line) {
    constexpr std::string_view label = "Penultimate monitor temperature:";
    const std::size_t at = line.find(label);
    if (at == line.npos) return;
    line.remove_prefix(at + label.size());
    const ZYNSerial point(takeWord(line));
    if (float value = 0; takeResult(line, value)) setPenultimateTemperature(point, value);
  };
  // The callback answers whether a Time line was there, which writeStatus() puts after the counts
  // read here. An Entries line matches no label: those counts are worked out again below.
  readStatusLines(path, [&](const std::vector<std::string>& lines) {
    bool hasTime = false;
    Status& to = status_;
    for (const std::string& line : lines) {
      if (scanLabelled(line, "Time:", to.timeA, to.timeB)) {
        hasTime = true;
      } else if (!scanLabelled(line, "Iterations:", to.iterationsA, to.iterationsB, to.iterationsC, to.iterationsD) &&
                 !scanLabelled(line, "Variables:", to.activeVariableCount, to.variableCount) &&
                 !scanLabelled(line, "Monitor:", to.monitorPointCount)) {
        takePenultimate(line);
      }
    }
    return hasTime;
  });
  // The mask and the points file have the last word: they overwrite the counts just read. Without
  // a readable mask the variable counts of the status stay.
  hold(readMask());
  {
    const std::lock_guard guard(monitorLock_);
    refreshMonitorPoints();
    status_.monitorPointCount = static_cast<std::int32_t>(pointNumbers_.size());
  }
  countEntries();
}

// The status can be older than the files.
void PDHistory::countEntries() {
  const std::uint32_t points = static_cast<std::uint32_t>(std::max(status_.monitorPointCount, 0));
  const std::uint32_t atLeast = static_cast<std::uint32_t>(std::max(status_.iterationsC, 0));
  // Seven monitor records of 3 points make 2 complete entries. iterationsC raises that when it is
  // higher, and stands alone without a list, as the record length is then unknown.
  status_.monitorEntryCount =
      std::max(atLeast, list_ && points > 0 ? countRecords(monitor_, getMonitorForm()) / points : 0);
  status_.residualEntryCount = std::max(atLeast, list_ ? countRecords(residuals_, getResidualForm()) : 0);
}

// --- Recorded variables

RecordForm PDHistory::getResidualForm() const { return {(PSDIteration::wordCount + list_->count()) * wordSize}; }
RecordForm PDHistory::getMonitorForm() const { return {PDMonitorFile::getWordCount(*list_) * wordSize}; }

void PDHistory::hold(SharedVariableList list) {
  // A list with the same slots changes nothing, so the present one and the open records stay.
  // Another one can change the record length, and records still open would go on in the old
  // layout.
  if (!list || !list_ || !list->sameSlots(*list_)) {
    monitor_.closeRecords();  // other variables, other records
    list_ = std::move(list);
  }
  if (!list_) return;
  const auto count = static_cast<std::int32_t>(list_->count());
  status_.variableCount = status_.activeVariableCount = count;
  // A slot of 0 holds no variable: 12 slots with two zeros give 12 in all, 10 of them active.
  for (std::size_t slot = 0; slot < list_->count(); ++slot) status_.activeVariableCount -= list_->get(slot) == 0;
}

SharedVariableList PDHistory::readMask() const {
  auto reader = ResultReader::open(mask_.getPath());
  // One word is one slot, so 48 bytes after the head give 12 slots; a remainder means that the
  // file is incomplete.
  if (!reader || reader->bytesLeft() == 0 || reader->bytesLeft() % wordSize != 0) return nullptr;
  const auto list = std::make_shared<PSDVariableList>(reader->bytesLeft() / wordSize);
  return readRecord(*reader, *list) ? list : nullptr;
}

// Residuals and monitor records are laid out by the mask: they go with the old one.
bool PDHistory::writeMask(const PSDVariableList& list) {
  if (!exists()) return false;
  JointChange change(getHome());
  OSFile mask(change.replace(mask_.getPath()));
  if (!mask.open(FileMode::write)) return false;
  ResultWriter writer(mask);
  if (!writeRecord(writer, list) || !mask.close()) return false;
  // Held from here to the end, so that no other thread refreshes the points between the removal of
  // the files and the clearing of memory.
  const std::lock_guard guard(monitorLock_);
  const std::initializer_list<PDHistoryFile*> others = {&residuals_, &monitor_, &points_};
  for (const PDHistoryFile* const file : others) change.remove(file->getPath());
  if (!change.finish()) return false;
  // Reached only when the change went through: after a failure the points in memory still fit the
  // old files.
  for (PDHistoryFile* const file : others) file->closeFiles();
  forgetMonitorPoints();
  status_.monitorPointCount = 0;
  hasNews_ = true;
  return true;
}

bool PDHistory::setVariableList(const PSDVariableList* list) {
  if (!list) {
    hold(nullptr);
    return true;
  }
  return changing([&] {
    auto copy = std::make_shared<const PSDVariableList>(*list);
    // Written first and held only on success, so that memory does not run ahead of the mask.
    if (!writeMask(*copy)) return false;
    hold(std::move(copy));
    countEntries();
    return true;
  });
}

bool PDHistory::commitVariableList() {
  return changing([this] {
    bool isCommitted = true;
    if (list_) {
      const SharedVariableList written = readMask();
      // A mask that exists but cannot be read is no reason to write: that would discard the
      // residuals and monitor records laid out by it. It makes the answer false instead.
      const bool isAnother = !mask_.exists() || (written && !written->sameSlots(*list_));
      isCommitted = isAnother ? writeMask(*list_) : written != nullptr;
    }
    // writeStatus() stands first so that it runs even when the list could not be committed.
    return writeStatus() && isCommitted;
  });
}

bool PDHistory::writeVariableList() {
  return changing([this] { return list_ && writeMask(*list_); });
}

bool PDHistory::readVariableList() {
  SharedVariableList list = readMask();
  if (!list) return false;
  hold(std::move(list));
  return true;
}

bool PDHistory::variableListMatchesFile() const {
  const SharedVariableList written = readMask();
  return list_ && written && written->sameSlots(*list_);
}

std::vector<std::uint32_t> PDHistory::listVariables(bool flagged) const {
  std::vector<std::uint32_t> codes;
  for (int id = 1; list_ && id <= SolverVariables::getMaxId(); ++id) {
    const std::uint32_t code = SolverVariables::getCodeById(id);
    if (flagged && !SolverVariables::hasFlagById(id, SolverVariables::variableControlBit)) continue;
    if (std::size_t slot; list_->find(code, slot)) codes.push_back(code);
  }
  return codes;
}

// --- Residuals

bool PDHistory::appendResidual(const PSDArray& values, const PSDIteration& iteration) {
  return changing([&] {
    return list_ && residuals_.appendOne(getResidualForm(), [&](ResultWriter& file) {
      PSDCell cell(list_);
      cell.copyValues(values);
      writeRecord(file, iteration);
      file.words(cell.data(), cell.size());
    });
  });
}

std::optional<PSDResidualHistory> PDHistory::readResidualHistory() const {
  if (!list_) return std::nullopt;
  auto reader = ResultReader::open(residuals_.getPath());
  if (!reader) return std::nullopt;
  PSDResidualHistory history(list_);
  history.readAll(*reader);
  return history;
}

std::optional<PSDCell> PDHistory::findResidual(const PSDIteration& iteration) const {
  const std::optional<PSDResidualHistory> history = readResidualHistory();
  for (std::size_t i = 0; history && i < history->getCount(); ++i) {
    if (history->makeIteration(i) == iteration) return history->makeCell(i);
  }
  return std::nullopt;
}

bool PDHistory::truncateResidualsAt(float time) {
  return changing([&] {
    const std::optional<PSDResidualHistory> history = readResidualHistory();
    if (!history) return false;
    PSDIteration first;
    first.setIteration(1);
    first.setTime(time);
    // Counts the records before the first iteration of the step. With the match at index 25,
    // records 0 to 24 stay and the file is cut to one head word plus 25 records; without a match
    // kept reaches the count and the file is not touched.
    std::size_t kept = 0;
    while (kept < history->getCount() && history->makeIteration(kept) != first) ++kept;

    OSFile file(residuals_.getPath());
    const std::size_t length = wordSize + kept * getResidualForm().recordSize;
    const bool isCut = kept < history->getCount() && file.open(FileMode::readUpdate) &&
                       file.truncate(static_cast<std::int64_t>(length)) && file.close();
    if (isCut) {
      const std::uint32_t last = kept > 0 ? history->makeIteration(kept - 1)->getIteration() : 0;
      // countEntries() takes iterationsC as a lower bound, so the old value would bring the
      // dropped records back into the count.
      status_.iterationsC = static_cast<std::int32_t>(last);
      hasNews_ = true;
    }
    status_.residualEntryCount = countRecords(residuals_, getResidualForm());
    return isCut;
  });
}

// --- Monitor points

void PDHistory::forgetMonitorPoints() {
  pointSerials_.clear();
  pointNumbers_.clear();
  largestPoint_ = 0;
  // An empty stamp equals no stamp of a file, so the next refresh reads the points again.
  pointStamp_.reset();
  monitor_.clear();
}

void PDHistory::refreshMonitorPoints() {
  // Taken before reading: if the file grows meanwhile, its newer stamp makes the next call read it
  // again.
  const FileStamp now = OSFile(points_.getPath()).getStamp();
  if (pointStamp_ == now) return;
  pointSerials_.clear();
  pointNumbers_.clear();
  largestPoint_ = 0;
  if (auto reader = ResultReader::open(points_.getPath())) {
    reader->records(pointForm.recordSize / wordSize, [this](const std::uint32_t* words) {
      const ZYNSerial serial(zynserial{{words[1], words[2], words[3], words[4]}});
      const auto number = static_cast<std::int32_t>(words[0]);
      pointSerials_.push_back(serial);
      // For a serial that occurs twice the later number wins, while pointSerials_ keeps both
      // places.
      pointNumbers_.insert_or_assign(serial, number);
      largestPoint_ = std::max(largestPoint_, number);
    });
  }
  pointStamp_ = now;
}

// Each run of the solver writes the mask anew. Its monitor file can get the old one's place on the disk, and hold the
// same record where the old one ended.
void PDHistory::loadMonitor() {
  const FileStamp now = OSFile(mask_.getPath()).getStamp();
  if (now != maskStamp_) monitor_.clear();
  maskStamp_ = now;
  monitor_.load(list_);
}

std::int32_t PDHistory::numberOf(const ZYNSerial& point) {
  refreshMonitorPoints();
  const auto found = pointNumbers_.find(point);
  return found == pointNumbers_.end() ? -1 : found->second;
}

// Records can have outlived the registration of their point: nobody else gets its number.
std::int32_t PDHistory::registerMonitorPoint(const ZYNSerial& point) {
  loadMonitor();
  // With 3 the largest registered number and 5 the largest in the records, the new point gets 6.
  // The caller has to refresh the points first, or largestPoint_ could be behind the file.
  const std::uint32_t number = std::max(monitor_.getLargestPoint(), static_cast<std::uint32_t>(largestPoint_)) + 1;
  // number - 1 is compared so that the test also holds when the addition has wrapped to 0. A
  // number past the int32 range would turn negative, which stands for an unknown point.
  const bool isRegistered =
      number - 1 < std::numeric_limits<std::int32_t>::max() && points_.appendOne(pointForm, [&](ResultWriter& file) {
        file.word(&number);
        file.serial(point, WordOrder::forwards);
      });
  if (!isRegistered) return -1;
  pointSerials_.push_back(point);
  pointNumbers_[point] = largestPoint_ = static_cast<std::int32_t>(number);
  // The new record is in memory already; with this stamp the next refresh does not read the file
  // again for it.
  pointStamp_ = OSFile(points_.getPath()).getStamp();
  ++status_.monitorPointCount;
  return largestPoint_;
}

std::int32_t PDHistory::findMonitorPoint(const ZYNSerial& point) {
  const std::lock_guard guard(monitorLock_);
  return numberOf(point);
}

bool PDHistory::reloadMonitorPoints() {
  const std::lock_guard guard(monitorLock_);
  pointStamp_.reset();
  refreshMonitorPoints();
  return points_.isReadable();
}

std::optional<ZYNSerial> PDHistory::getMonitorPointSerial(std::size_t position) {
  const std::lock_guard guard(monitorLock_);
  refreshMonitorPoints();
  return position < pointSerials_.size() ? std::optional(pointSerials_[position]) : std::nullopt;
}

std::vector<std::pair<ZYNSerial, std::int32_t>> PDHistory::getMonitorPoints() {
  const std::lock_guard guard(monitorLock_);
  refreshMonitorPoints();
  return {pointNumbers_.begin(), pointNumbers_.end()};
}

bool PDHistory::openMonitorForAppend() {
  return changing([this] { return list_ && monitor_.openRecords(getMonitorForm()); });
}

bool PDHistory::closeMonitor() { return monitor_.closeRecords(); }

bool PDHistory::appendMonitorRecord(const ZYNSerial& point, const PSDArray& values, const PSDIteration& iteration) {
  return changing([&] {
    const std::lock_guard guard(monitorLock_);
    if (!list_ || !monitor_.hasOpenRecords()) return false;
    std::int32_t number = numberOf(point);
    // A point is registered with its first record. If that fails the record is not written, since
    // it would have no number to tell whose it is.
    if (number < 0) number = registerMonitorPoint(point);
    if (number < 0) return false;
    PSDMonitor record(list_);
    record.setPointNumber(static_cast<std::uint32_t>(number));
    record.setIterationRecord(iteration);
    record.copyValues(values);
    return monitor_.appendRecord([&](ResultWriter& file) { writeRecord(file, record); });
  });
}

std::optional<PSDResidualHistory> PDHistory::getMonitorHistory(const ZYNSerial& point) {
  const std::lock_guard guard(monitorLock_);
  const std::int32_t number = numberOf(point);
  if (!list_ || number < 0) return std::nullopt;
  loadMonitor();
  const PSDResidualHistory* const history = monitor_.findHistory(static_cast<std::uint32_t>(number));
  // A registered point without records gives an empty history, unlike an unknown one. The result
  // is a copy, so it stays valid after the lock is released.
  return history ? *history : PSDResidualHistory(list_);
}

PSDResidualHistory PDHistory::buildMonitorHistory(const std::vector<PSDMonitor>& records) const {
  PSDResidualHistory history(list_);
  for (const PSDMonitor& record : records) history.append(record, record);
  return history;
}

std::optional<float> PDHistory::getPenultimateTemperature(const ZYNSerial& point) const {
  const auto found = penultimateTemperatures_.find(point);
  return found == penultimateTemperatures_.end() ? std::nullopt : std::optional(found->second);
}

// --- Regions and controllers

bool PDHistory::appendRegionTemperatures(const PSDIteration& iteration, const RegionTemperatures& temperatures) {
  return changing([&] {
    std::vector<RegionTemperatureRecord> records;
    for (const auto& [region, values] : temperatures) {
      records.push_back({region, iteration.getTime(), values.first, values.second});
    }
    return regions_.append(records);
  });
}

bool PDHistory::readRegionTemperatures(const ZYNSerial* region, std::vector<RegionTemperatureRecord>& records) const {
  return regions_.read(region, records);
}

bool PDHistory::addControllerRecord(const ControllerValues& record) {
  return changing([&] {
    controllers_.addRecord(record);
    return controllers_.write();
  });
}

std::optional<ControllerValues> PDHistory::findControllerRecord(const ZYNSerial& serial, std::uint32_t type) {
  // Loading comes first, or a record that is so far only in the file would not be found.
  controllers_.ensureLoaded();
  const ControllerValues* const record = controllers_.findRecord(serial, type);
  return record ? std::optional(*record) : std::nullopt;
}

std::optional<double> PDHistory::getControllerValue(const ZYNSerial& serial, std::uint32_t type) {
  const std::optional<ControllerValues> record = findControllerRecord(serial, type);
  // A missing record gives no value rather than 0, which could be a real one.
  return record ? std::optional(record->values[1]) : std::nullopt;
}

bool PDHistory::hasControllerRecords() { return controllers_.ensureLoaded() && controllers_.hasRecords(); }

PDControllerFile::ByType PDHistory::getControllerRecords(const ZYNSerial& serial) {
  controllers_.ensureLoaded();
  return controllers_.collectRecords(serial);
}
