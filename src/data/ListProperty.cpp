#include "data/ListProperty.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <set>
#include <unordered_set>

#include "base/NearlyEqual.h"

namespace zyndata {

std::uint32_t ListPropertyItem::nextId() {
  static std::atomic<std::uint32_t> next = 1000;
  return next++;
}

void DoubleListPropertyItem::visitValue(ListPropertyItemVisitor& visitor) const {
  double shown = 0;
  value_.getValue(shown);
  visitor.visitNumber(shown);
}

std::unique_ptr<Property> ListProperty::clone() const { return std::make_unique<ListProperty>(propertyId, key.name); }

bool ListProperty::merge(const Property&) {
  setValid(false);
  return false;
}

void ListProperty::markItems(std::span<const std::uint32_t> ids) {
  const std::unordered_set<std::uint32_t> wanted(ids.begin(), ids.end());
  for (const auto& item : items_) item->setMarked(wanted.contains(item->getId()));
}

void ListProperty::removeMarkedItems() {
  std::erase_if(items_, [](const auto& item) { return item->isMarked(); });
}

namespace {

double timeOf(const std::unique_ptr<ListPropertyItem>& item) {
  return static_cast<const DoubleListPropertyItem&>(*item).getValueProperty().value;
}

// Whether a nearly equal time is among them. Only a neighbour can be, or 0, which equals what is close to it whatever
// lies between.
bool containsNearly(const std::set<double>& times, double time) {
  const auto next = times.lower_bound(time);
  return (next != times.end() && nearlyEqual(*next, time)) ||
         (next != times.begin() && nearlyEqual(*std::prev(next), time)) || (nearlyZero(time) && times.contains(0));
}

}  // namespace

Number& SaveTimesListProperty::appendTime() {
  auto item = std::make_unique<DoubleListPropertyItem>(timeUnit_);
  Number& time = item->getValueProperty();
  appendItem(std::move(item));
  return time;
}

void SaveTimesListProperty::addSaveTime(double time) { appendTime().initValue(time); }

void SaveTimesListProperty::addSaveTimeFromText(std::string_view text) { appendTime().setValueFromString(text); }

void SaveTimesListProperty::addSaveTimeIfNew(double time) {
  if (!containsSaveTime(time)) addSaveTime(time);
}

void SaveTimesListProperty::addSaveTimes(std::span<const double> times) {
  std::set<double> known;
  const auto remember = [&known](double time) {
    if (!std::isnan(time)) known.insert(time);  // it equals nothing, and has no place in an order
  };
  for (const auto& item : getItems()) remember(timeOf(item));
  for (const double time : times) {
    if (!std::isnan(time) && containsNearly(known, time)) continue;
    addSaveTime(time);
    remember(time);
  }
}

bool SaveTimesListProperty::containsSaveTime(double time) const {
  return std::ranges::any_of(getItems(), [time](const auto& item) { return nearlyEqual(timeOf(item), time); });
}

void SaveTimesListProperty::getSaveTimes(std::vector<double>& times) const {
  for (const auto& item : getItems()) times.push_back(timeOf(item));
}

}  // namespace zyndata
