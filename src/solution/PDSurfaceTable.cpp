/*
 * Gathers surface values by surface number and ties the numbers to the serials of model objects.
 * Values come from a grid directory if one is selected, otherwise from the table directory, and
 * the serial map tells which serial a number belongs to. Readers fill the table through
 * countNumber, which registers numbers, and the methods that add values; the getters then go from
 * a serial to its numbers and on to their values. Selecting another source or writing with success
 * empties the table.
 */
#include "solution/PDSurfaceTable.h"

#include <algorithm>

#include "solution/PDSolution.h"

PDSurfaceTable::PDSurfaceTable(PDECS* tableDirectory, PDSerialMapFile* serialMap)
    : tableDirectory_(tableDirectory), serialMap_(serialMap) {
  if (serialMap_) serialMap_->read();
}

// An unknown grid leaves the former directory selected, but its map is still read again and the
// table emptied. If none was ever selected, nothing happens.
void PDSurfaceTable::selectGrid(int gridId) {
  PDMsp* const directory = solution_ ? solution_->findMsp(gridId) : nullptr;
  if (directory) gridDirectory_ = directory;
  if (!gridDirectory_) return;
  serialMap_ = gridDirectory_->getSerialMap();
  if (serialMap_) serialMap_->read();
  clear();
}

void PDSurfaceTable::selectTableDirectory() {
  if (!solution_) return;
  // Has to be null, because read and write ask for the grid directory first.
  gridDirectory_ = nullptr;
  tableDirectory_ = &solution_->getTableDirectory();
  serialMap_ = solution_->getMsp(0)->getSerialMap();
  if (serialMap_) serialMap_->read();
  clear();
}

bool PDSurfaceTable::read(unsigned variable, unsigned direction) {
  clear();
  if (gridDirectory_) return gridDirectory_->readSurfaceFile(variable, direction, *this);
  return tableDirectory_ && tableDirectory_->readSurfaceTemperatures(variable, *this);
}

bool PDSurfaceTable::write() {
  const bool written = gridDirectory_ ? gridDirectory_->writeSurfaceFile(*this)
                                      : tableDirectory_ && tableDirectory_->writeSurfaceTemperatures(*this);
  // After a failure the values stay, so that writing can be tried again.
  if (written) clear();
  return written;
}

void PDSurfaceTable::clear() {
  serials_.clear();
  serialNumbers_.clear();
  numbers_.clear();
}

std::optional<std::string_view> PDSurfaceTable::getFileName() {
  if (std::ranges::all_of(numbers_, [](const auto& number) { return number.second.values.empty(); }))
    return std::nullopt;
  // Directions count from 1, so 1 takes fileNames[0]. Any other direction leaves the name as it
  // was.
  if (direction_ >= 1 && direction_ <= std::size(fileNames)) fileName_ = fileNames[direction_ - 1];
  return fileName_;
}

void PDSurfaceTable::record(const ZYNSerial& serial, std::int32_t number) {
  const auto [entry, isNew] = serialNumbers_.try_emplace(serial);
  if (isNew) serials_.push_back(serial);
  std::vector<std::int32_t>& recorded = entry->second;
  std::optional<ZYNSerial>& object = numbers_[number].object;
  // Keeps a number once in each serial's list. If 7 goes to A, then B, then A again, the search
  // finds it in A's list; both lists hold it and A is its object. A number without an object is in
  // no list, so the search is spared.
  const bool isKnown = object == serial || (object && std::ranges::find(recorded, number) != recorded.end());
  if (!isKnown) recorded.push_back(number);
  object = serial;
}

void PDSurfaceTable::addSerialNumber(const ZYNSerial& serial, std::int32_t number) {
  // Gives the number a count, which countNumber relies on when it adds to it.
  setExpectedCount(number, 0);
  record(serial, number);
}

bool PDSurfaceTable::registerNumber(std::int32_t number) {
  const ZYNSerial* const serial = findSerialByNumber(number);
  if (serial) addSerialNumber(*serial, number);
  return serial;
}

void PDSurfaceTable::countNumber(std::int32_t number) {
  const auto known = numbers_.find(number);
  // The first time a number is met it is registered with 0 and then counted as 1. One that the
  // serial map does not know is passed over.
  if ((known == numbers_.end() || !known->second.expected) && !registerNumber(number)) return;
  ++*numbers_[number].expected;
}

void PDSurfaceTable::addValue(std::int32_t number, const Value& value) {
  constexpr std::int32_t usual = 1000, most = 1'000'000;  // room for so many; more may come
  if (variable_ != temperature) return;
  Surface& surface = numbers_[number];
  // Reserved once, before the first value. The clamp keeps a wrong count from claiming memory: -5
  // gives 0, 5,000,000 gives 1,000,000, no count gives 1000.
  if (surface.values.empty())
    surface.values.reserve(static_cast<std::size_t>(std::clamp(surface.expected.value_or(usual), 0, most)));
  surface.values.push_back(value);
  minimum_ = std::min(minimum_, value.value);
  maximum_ = std::max(maximum_, value.value);
}

void PDSurfaceTable::addCellValue(std::int32_t number, std::int32_t i, std::int32_t j, std::int32_t k, float value) {
  if (gridDirectory_) addValue(number, {i, j, k, value});
}

void PDSurfaceTable::addIndexedValue(std::int32_t number, std::int32_t index, float value) {
  if (tableDirectory_) addValue(number, {index, 0, 0, value});
}

// Numbers that were recorded but got no values are left out, so getValueCount can use getValues
// without a test for null.
std::vector<std::int32_t> PDSurfaceTable::getNumbers(const ZYNSerial& serial) const {
  std::vector<std::int32_t> numbers;
  const auto recorded = serialNumbers_.find(serial);
  if (recorded == serialNumbers_.end()) return numbers;
  std::ranges::copy_if(recorded->second, std::back_inserter(numbers),
                       [&](std::int32_t number) { return getValues(serial, number); });
  return numbers;
}

std::size_t PDSurfaceTable::getValueCount(const ZYNSerial& serial) const {
  std::size_t count = 0;
  for (const std::int32_t number : getNumbers(serial)) count += getValues(serial, number)->size();
  return count;
}

const std::vector<PDSurfaceTable::Value>* PDSurfaceTable::getValues(const ZYNSerial& serial,
                                                                    std::int32_t number) const {
  const auto surface = numbers_.find(number);
  const bool known = serialNumbers_.contains(serial) && surface != numbers_.end() && !surface->second.values.empty();
  return known ? &surface->second.values : nullptr;
}

// Counts the pairs in the serial map, whether or not values were read for them; getNumbers can
// therefore give fewer.
std::size_t PDSurfaceTable::getNumberCount(const ZYNSerial& serial) const {
  const auto* const pairs = serialMap_ ? serialMap_->findPairs(serial) : nullptr;
  return pairs ? pairs->size() : 0;
}

// Tells two failures apart: -1 if the serial has no entry in the map, 0 if the position is outside
// its pairs, such as 3 of 3.
std::int32_t PDSurfaceTable::getNumber(const ZYNSerial& serial, int position) const {
  const auto* const pairs = serialMap_ ? serialMap_->findPairs(serial) : nullptr;
  if (!pairs) return -1;
  const bool isThere = position >= 0 && static_cast<std::size_t>(position) < pairs->size();
  return isThere ? static_cast<std::int32_t>((*pairs)[static_cast<std::size_t>(position)].first) : 0;
}

const ZYNSerial* PDSurfaceTable::findSerialByNumber(std::int32_t number) const {
  return serialMap_ ? serialMap_->findSerialByFirstNumber(static_cast<std::uint32_t>(number)) : nullptr;
}
