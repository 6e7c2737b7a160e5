/*
 * Manages the frequencies of a control, which it owns in a map ordered by key; rows, lists and
 * exported columns follow that order. New frequencies go through one insertion that refuses a key
 * already in use. Records hold frequencies and their powers as two tables joined by the key. The
 * checks instead sort by frequency and compare neighbours, so they do not depend on the order of
 * keys.
 */
#include "attributes/PRJControlP.h"

#include <algorithm>
#include <cstring>

#include "base/ModelMessageSink.h"
#include "base/NearlyEqual.h"
#include "datasets/ControlAttributeDataSet.h"
#include "files/NumberText.h"
#include "files/OSFile.h"
#include "records/FiniteRecord.h"
#include "records/RecordExchange.h"

using zyndata::ControlEntry;

// Frequencies are rebuilt from entries, not shared, since each one points back to its control. The
// serials are cleared so that the copies do not carry those of the originals.
PRJControlP::PRJControlP(const PRJControlP& other) : RecordAttribute(other) {
  for (ControlEntry& entry : other.listEntries()) {
    entry.identity.serial = {};
    addEntry(entry);
  }
}

void PRJControlP::accept(ZYNVisitor& visitor) {
  visitor.visitPRJControlP(*this);
  for (const auto& [key, frequency] : frequencies_) frequency->accept(visitor);
  visitor.leavePRJControlP(*this);
}

bool PRJControlP::isEqual(const PRJControlP& other) const {
  // Pairs the frequencies by their place in key order. The keys themselves do not count: keys 1
  // and 2 can equal keys 1 and 3.
  return std::ranges::equal(frequencies_, other.frequencies_,
                            [](const auto& a, const auto& b) { return a.second->isEqual(*b.second); });
}

std::vector<PRJControlFrequencyP*> PRJControlP::getFrequencies() const {
  std::vector<PRJControlFrequencyP*> list;
  list.reserve(frequencies_.size());
  for (const auto& [key, frequency] : frequencies_) list.push_back(frequency.get());
  return list;
}

std::vector<PRJControlFrequencyP*> PRJControlP::getFrequenciesByValue() const {
  std::vector<PRJControlFrequencyP*> list = getFrequencies();
  // Frequencies of equal value stay in key order, which keeps the result the same from call to
  // call.
  std::ranges::stable_sort(list, {}, &PRJControlFrequencyP::getFrequency);
  return list;
}

PRJControlFrequencyP* PRJControlP::getFrequencyByKey(uint32_t key) const {
  const auto found = frequencies_.find(key);
  return found == frequencies_.end() ? nullptr : found->second.get();
}

PRJControlFrequencyP* PRJControlP::getFrequencyAt(std::size_t row) const {
  if (row >= frequencies_.size()) return nullptr;
  return std::next(frequencies_.begin(), static_cast<std::ptrdiff_t>(row))->second.get();
}

// The row counts in key order, as getFrequencyAt expects it. Of several nearly equal frequencies
// the one with the lowest key is found.
std::optional<PRJControlP::FoundFrequency> PRJControlP::findFrequency(double hertz) const {
  std::size_t row = 0;
  for (const auto& [key, frequency] : frequencies_) {
    if (nearlyEqual(frequency->getFrequency(), hertz)) return FoundFrequency{row, frequency.get()};
    ++row;
  }
  return std::nullopt;
}

// Follows the highest key and fills no gaps: 1, 2 and 5 give 6. Once 5 is removed, the next key is
// 3.
uint32_t PRJControlP::getNextKey() const { return frequencies_.empty() ? 1 : frequencies_.rbegin()->first + 1; }

PRJControlFrequencyP* PRJControlP::addFrequency(const ControlFrequencyAttributeRecord& record) {
  // Has to be asked before the insertion, after which the new frequency would find its own serial.
  const bool isOfAnother = std::ranges::any_of(
      frequencies_, [&](const auto& entry) { return entry.second->hasSerial(record.identity.serial); });
  PRJControlFrequencyP* const frequency = insert(record);
  if (frequency && isOfAnother) frequency->makeNewSerial();  // by which controllers know it
  return frequency;
}

PRJControlFrequencyP* PRJControlP::insert(const ControlFrequencyAttributeRecord& record) {
  // A key in use leaves the present frequency untouched and yields null. For a new key the place
  // is made first and filled right after.
  const auto [place, isNew] = frequencies_.try_emplace(record.key);
  if (!isNew) return nullptr;
  place->second = std::make_unique<PRJControlFrequencyP>(*this, record);
  return place->second.get();
}

PRJControlFrequencyP* PRJControlP::addDefaultFrequency() {
  ControlFrequencyAttributeRecord record;
  record.key = getNextKey();
  record.identity.setName("Frequency" + std::to_string(record.key));
  return insert(record);
}

PRJControlFrequencyP* PRJControlP::addEntry(const ControlEntry& entry) {
  ControlFrequencyAttributeRecord record;
  record.identity = entry.identity;
  record.key = entry.key;
  record.frequency = entry.frequency;
  record.minTemperature = entry.low;
  record.maxTemperature = entry.high;
  PRJControlFrequencyP* const frequency = insert(record);
  // Skipped when the key was taken, so the frequency that has it does not receive the points of
  // this entry.
  if (frequency) frequency->appendTable(entry.curve);
  return frequency;
}

std::vector<ControlEntry> PRJControlP::listEntries() const {
  std::vector<ControlEntry> entries;
  entries.reserve(frequencies_.size());
  for (const auto& [key, frequency] : frequencies_) entries.push_back(frequency->toEntry());
  return entries;
}

void PRJControlP::exchangeRecords(RecordExchange& x) {
  x(
      "frequencies",
      [this] {
        std::vector<ControlFrequencyAttributeRecord> rows;
        for (const auto& [key, frequency] : frequencies_) frequency->toRecord(rows.emplace_back());
        return rows;
      },
      [this](const std::vector<ControlFrequencyAttributeRecord>& rows) {
        // Reading replaces what the control had. A key that occurs twice makes the reading fail at
        // its second row, with the rows before it already in.
        frequencies_.clear();
        return std::ranges::all_of(rows, [this](const auto& row) { return insert(row) != nullptr; });
      });
  // Comes after the frequencies, because reading a power looks up its frequency by key. A
  // frequency without points writes no rows here.
  x(
      "powers",
      [this] {
        std::vector<ControlPowerRecord> rows;
        for (const auto& [key, frequency] : frequencies_) {
          for (const auto& [temperature, power] : frequency->getTable().points()) {
            rows.push_back({key, temperature, power});
          }
        }
        return rows;
      },
      [this](const std::vector<ControlPowerRecord>& rows) {
        // Collects the points by key first, so that each frequency takes its table in one go and
        // in the order of the rows.
        std::map<uint32_t, std::vector<CurvePoint>> tables;
        for (const auto& [key, temperature, power] : rows) tables[key].push_back({temperature, power});
        for (const auto& [key, points] : tables) {
          PRJControlFrequencyP* const frequency = getFrequencyByKey(key);
          // Powers of a key that no frequency has make the reading fail.
          if (!frequency) return false;
          frequency->appendTable(points);
        }
        return true;
      });
  x.ofSheet("selectedFrequency", selectedKey_);
}

bool PRJControlP::addFrequencyPoints(std::span<const std::byte> bytes) {
  ControlFrequencyPointsRecord record;
  if (bytes.size() < sizeof record) return false;
  // Copied out instead of cast, as the bytes need not be aligned for the record.
  std::memcpy(&record, bytes.data(), sizeof record);
  bytes = bytes.subspan(sizeof record);
  PRJControlFrequencyP* const frequency = getFrequencyByKey(record.key);
  // Dividing the remaining size avoids the overflow that multiplying a large count could bring.
  // With 8 bytes to a point, 20 bytes allow a count of 2; bytes left over are ignored.
  if (!frequency || record.count > bytes.size() / sizeof(CurvePoint)) return false;
  std::vector<CurvePoint> points(record.count);
  if (!points.empty()) std::memcpy(points.data(), bytes.data(), points.size() * sizeof(CurvePoint));
  // One number that is not finite refuses the whole batch before any point is added.
  if (!std::ranges::all_of(points, hasFiniteNumbers<CurvePoint>)) return false;
  frequency->addPoints(points);
  return true;
}

bool PRJControlP::exportTable(const std::string& path) const {
  const std::vector<PRJControlFrequencyP*> list = getFrequencies();
  std::string text;
  // Each frequency takes two columns. The text given for it holds one comma and a second is added
  // here, so every line has to keep to that or the columns shift.
  const auto addLine = [&](auto textOf) {
    for (const PRJControlFrequencyP* frequency : list) text += textOf(*frequency) + ',';
    text += '\n';
  };
  addLine([](auto& frequency) { return toString(frequency.getFrequency()) + ','; });
  addLine([](auto& frequency) { return "Min Temperature," + toString(frequency.getMinTemperature()); });
  addLine([](auto& frequency) { return "Max Temperature," + toString(frequency.getMaxTemperature()); });
  addLine([](auto&) { return std::string("Temperature,Power"); });
  std::size_t rows = 0;
  // The longest curve sets the number of rows; shorter ones go on with empty cells. Curves of 3
  // and 2 points give 3 rows, the last with an empty pair for the second.
  for (const PRJControlFrequencyP* frequency : list) rows = std::max(rows, frequency->getPointCount());
  for (std::size_t row = 0; row < rows; ++row) {
    addLine([row](auto& frequency) {
      const CurvePoint* const point = frequency.getPoint(row);
      return point ? toString(double(point->x)) + ',' + toString(double(point->y)) : ",";
    });
  }

  OSFile file(path);
  // An existing path that is not a regular file is refused before it is opened. Closing counts as
  // part of the writing, so a failure there is reported too.
  const bool isWritten = (!file.exists() || file.isRegularFile()) && file.open(FileMode::write, true) &&
                         file.putString(text) && file.close();
  if (!isWritten) {
    const std::string message = "The table of '" + std::string(getName()) + "' cannot be written to " + path;
    ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, ModelMessageSink::wholeText,
                           message.c_str());
  }
  return isWritten;
}

namespace {

// Whether the rule holds for every frequency and the next higher one.
template <class Rule>
bool holdsBetweenNeighbours(const std::vector<PRJControlFrequencyP*>& ascending, Rule rule) {
  // Looks for the first pair that breaks the rule. With no frequency or just one there is no pair,
  // and the rule holds.
  return std::ranges::adjacent_find(ascending, [&](auto* lower, auto* higher) { return !rule(*lower, *higher); }) ==
         ascending.end();
}

}  // namespace

bool PRJControlP::checkCurvesRiseWithFrequency() const {
  return holdsBetweenNeighbours(getFrequenciesByValue(), [](auto& lower, auto& higher) {
    return std::ranges::none_of(lower.getTable().points(), [&](const CurvePoint& point) {
      // Compared at the points of the lower curve, and only where the higher one reaches. At 50
      // degrees, 20 W below 30 W passes, while 20 W against 20 W does not.
      const std::optional<double> power = higher.getPowerWithinRange(point.x);
      return power && point.y >= *power;
    });
  });
}

bool PRJControlP::checkLowLimitsFallWithFrequency() const {
  return holdsBetweenNeighbours(getFrequenciesByValue(), [](auto& lower, auto& higher) {
    // The higher frequency has to start lower, and its range must still reach the start of the
    // lower one. Limits of 40 to 90 below 20 to 70 pass, as 20 < 40 and 40 < 70.
    return higher.getMinTemperature() < lower.getMinTemperature() &&
           lower.getMinTemperature() < higher.getMaxTemperature();
  });
}

bool PRJControlP::checkHighLimitsFallWithFrequency() const {
  return holdsBetweenNeighbours(getFrequenciesByValue(), [](auto& lower, auto& higher) {
    // The same limits pass here as well, as 70 < 90 and 20 < 90. Equal upper limits do not.
    return higher.getMaxTemperature() < lower.getMaxTemperature() &&
           higher.getMinTemperature() < lower.getMaxTemperature();
  });
}

bool PRJControlP::checkCurvesCoverLimits() const {
  return std::ranges::all_of(frequencies_, [](const auto& entry) {
    const PRJControlFrequencyP& frequency = *entry.second;
    const auto points = frequency.getTable().points();
    // Fewer than two points leave nothing to cover and pass. A limit exactly on an outermost point
    // is covered.
    return !frequency.hasCurve() ||
           (points.front().x <= frequency.getMinTemperature() && frequency.getMaxTemperature() <= points.back().x);
  });
}

std::optional<double> PRJControlP::getPowerAt(double hertz, double temperature) const {
  const std::optional<FoundFrequency> found = findFrequency(hertz);
  // No power means an unknown frequency or one without points. Outside its points the power of the
  // nearest end is held.
  return found ? found->frequency->getPowerAt(temperature) : std::nullopt;
}
