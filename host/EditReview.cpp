/*
 * Holds what was asked of an object against what it had before and what it has now, and notes
 * where the two ends differ. Review flattens the three data sets into lists, pairs their settings
 * by findCounterpart and gives each modified one a result, of which the highest stands for the
 * whole edit. ReadBack is the shorter way: it loads only the changed settings from the object and
 * answers yes or no, without a note.
 */
#include "EditReview.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "HeldValues.h"
#include "data/AttachmentProperty.h"
#include "data/DynamicEnumProperty.h"
#include "data/GraphProperty.h"
#include "data/ListedChoice.h"
#include "data/NumericValue.h"
#include "data/StringNodeNameProperty.h"
#include "data/TableProperty.h"
#include "data/Units.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/EditHints.h"
#include "datasets/LocationDataSet.h"
#include "zynscript/Command.h"

using zyndata::DataSet;
using zyndata::EnumValue;
using zyndata::Property;
using zyndata::TableProperty;
using zyndata::Visibility;

namespace {

using Text = SettingValue::Text;

// Single precision, in which much of the model is held, makes no difference.
bool isSame(double a, double b) { return zyndata::equalNumbers(static_cast<float>(a), static_cast<float>(b)); }

// Two missing texts are the same, one missing text is not. Texts that differ must both read as
// numbers: "1.0" and "1" are the same, "1" and "abc" are not.
bool isSame(const Text& a, const Text& b) {
  double x, y;
  return a == b || (a && b && zynscript::readValue(*a, x) && zynscript::readValue(*b, y) && isSame(x, y));
}

// These have no single value that could stand in a message, and valueEquals is not asked about
// them.
bool isContent(const Property& setting) {
  return setting.valueType == zyndata::ValueType::table || dynamic_cast<const zyndata::GraphProperty*>(&setting);
}

// Where there is none, some charts show the origin.
bool haveSamePoints(SettingValue a, SettingValue b) {
  // Both charts are copies, so the added point does not reach the settings. An empty chart equals
  // one that has only the point 0, 0, but not one that goes on to a second point.
  for (SettingValue* const chart : {&a, &b}) {
    if (chart->points.empty()) chart->points.emplace_back();
  }
  return std::ranges::equal(a.points, b.points, [](const auto& p, const auto& q) {
    return isSame(p.first, q.first) && isSame(p.second, q.second);
  });
}

// A table without content may show an empty row, and the first one that a user adds takes its place.
bool isReplacingEmptyRow(const TableProperty& asked, const TableProperty& now) {
  const auto isEmpty = [](const zyndata::Cell& cell) { return !cell->hasValue(); };
  // What the one remaining row holds does not matter, only that both rows asked for are without
  // values.
  return asked.getNumberOfRows() == 2 && now.getNumberOfRows() == 1 && std::ranges::all_of(*asked.getRow(0), isEmpty) &&
         std::ranges::all_of(*asked.getRow(1), isEmpty);
}

// Single values, tables by their cells, charts by their points.
bool isSame(const Property& a, const Property& b) {
  // The order of the arguments counts: an empty cell in a matches whatever b has, but not the
  // other way round. What was asked for, or held before, has to come first.
  const auto* const table = dynamic_cast<const TableProperty*>(&a);
  if (const auto* const other = dynamic_cast<const TableProperty*>(&b); table && other) {
    const auto isSameCell = [](const zyndata::Cell& cell, const zyndata::Cell& there) {
      return !cell->hasValue() || isSame(*cell, *there);  // a new row gets its first values
    };
    if (isReplacingEmptyRow(*table, *other)) return true;
    if (table->getNumberOfRows() != other->getNumberOfRows()) return false;
    for (std::size_t i = 0; i < table->getNumberOfRows(); ++i) {
      if (table->sharesUnseenRow(i, *other)) continue;
      if (!std::ranges::equal(*table->getRow(i), *other->getRow(i), isSameCell)) return false;
    }
    return true;
  }
  // The same entry can move within such a list, so these choices are left to the comparison of
  // texts below, or to the node index.
  const bool isPlace = dynamic_cast<const zyndata::AbstractNameChoiceProperty*>(&a) &&  // in a list that changes
                       !dynamic_cast<const zyndata::AttachmentProperty*>(&a);
  // Equality is final here, a difference is not: the texts are compared below as well, so that 0.1
  // as asked equals the 0.1 that went through single precision.
  if (!isContent(a) && !isPlace && a.valueEquals(b)) return true;
  if (const auto* const junction = dynamic_cast<const zyndata::StringNodeNameProperty*>(&a)) {
    const auto* const other = dynamic_cast<const zyndata::StringNodeNameProperty*>(&b);
    return other && junction->getNodeIndex() == other->getNodeIndex();
  }
  const SettingValue one = valueOf(a), other = valueOf(b);
  return one.kind == SettingValue::Kind::curve ? haveSamePoints(one, other) : isSame(one.text, other.text);
}

std::string quoted(const Property& setting) { return '"' + std::string(setting.key.name) + '"'; }

// A data set of neither kind is left alone. A hidden setting stays hidden there, so decidesOn
// finds no choice that would show it.
void updateVisibility(DataSet& set) {
  if (auto* const location = dynamic_cast<zyndata::LocationDataSet*>(&set)) location->updateVisibility();
  if (auto* const attribute = dynamic_cast<zyndata::AttributeDataSet*>(&set)) attribute->updateVisibility();
}

// Whether the hidden setting would be shown if the choice had another value.
template <class T>
bool decidesOn(const Property& hidden, zyndata::Value<T>& choice, const std::vector<T>& values, DataSet& set) {
  // The values are tried in the data set itself, because visibility follows from what it holds.
  // Value and visibility are both put back before the return, whether or not a value was found.
  const T present = choice.value;
  const bool decides = std::ranges::any_of(values, [&](const T& value) {
    choice.value = value;
    updateVisibility(set);
    return hidden.visibility != Visibility::hidden;
  });
  choice.value = present;
  updateVisibility(set);
  return decides;
}

bool decidesOn(const Property& hidden, Property& choice, DataSet& set) {
  // A choice that users cannot see or that has no value is no explanation for them.
  if (!choice.valid || !choice.hasValue() || choice.visibility != Visibility::shown) return false;
  if (auto* const one = dynamic_cast<zyndata::Switch*>(&choice)) return decidesOn(hidden, *one, {!one->value}, set);
  auto* const one = dynamic_cast<EnumValue*>(&choice);
  if (!one || one->valueType == zyndata::ValueType::unit) return false;
  // With four values, 1 being the present one and 3 not available, 0 and 2 are tried.
  std::vector<unsigned> others;
  for (unsigned i = 0; i < one->getValueList().size(); ++i) {
    if (i != one->value && one->getValueList()[i].available) others.push_back(i);
  }
  return decidesOn(hidden, *one, others, set);
}

std::string_view hintFor(const Property& setting, const DataSet& owner) {
  const auto* const hints = dynamic_cast<const zyndata::EditHints*>(&owner);
  return hints ? hints->hintFor(setting) : "";
}

class Review {
 public:
  explicit Review(const EditReview& edit) : edit_(edit), now_(edit.now) {
    edit.asked.getProperties(asked_);
    edit.previous.getProperties(were_);
    edit.now.getProperties(are_);
  }

  EditResult tell() const {
    std::optional<EditResult> result;
    for (std::size_t i = 0; i < asked_.size(); ++i) {
      // An empty optional is below every result, so the first one replaces it. By the order of the
      // enumeration, one setting that was taken outweighs others that were refused; without any
      // modified setting the edit is taken.
      if (asked_[i]->isModified()) result = std::max(result, std::optional(tell(i)));
    }
    return result.value_or(EditResult::taken);
  }

 private:
  using Settings = std::vector<Property*>;

  // Looks in settings for the partner of the setting at place i of the other list. There may be
  // none, and callers check for null.
  static Property* counterpart(const Settings& settings, const Settings& of, std::size_t i) {
    return findCounterpart(*of[i], settings, i);
  }
  bool hasChanged(std::size_t i) const {
    // The place is one in the list of what the object holds now, not in the list of what was
    // asked. A setting that the undo data does not mark as modified has not changed.
    const Property* const was = counterpart(were_, are_, i);
    return was && was->isModified() && !isSame(*was, *are_[i]);
  }

  // The rows that a table has lost or got are kept beside it.
  bool hasOtherRows(const Property& setting) const {
    // The undo data may mark another setting than the table itself, so any mark counts as a change
    // of the table.
    return setting.valueType == zyndata::ValueType::table && std::ranges::any_of(were_, &Property::isModified);
  }

  // Of one setting.
  EditResult tell(std::size_t i) const {
    const Property& asked = *asked_[i];
    const Property* const is = counterpart(are_, asked_, i);
    if (!is || !is->valid) return EditResult::taken;
    const auto place = static_cast<std::size_t>(std::ranges::find(are_, is) - are_.begin());
    // Taken means held as asked, or at least changed by the edit. If 2 was there and 5 was asked
    // for, both 5 and 3 are taken, while 2 is not.
    const bool isHeld = isSame(asked, *is), isTaken = isHeld || hasChanged(place) || hasOtherRows(*is);
    const bool counts =
        is->visibility != Visibility::hidden || (isHeld && changesWhatIsShown()) || isShownInTurn(*is) || isOfView(*is);
    // The order of the tests matters, since tellWhyIdle writes a note itself: one that explains
    // why the setting is idle replaces the note on the difference. Where it has no explanation,
    // the difference is noted after all. In the example above, 3 gives "has become 3" and 2 gives
    // "stays 2".
    if ((counts || !tellWhyIdle(*is, isHeld)) && !isHeld) {
      const std::string value = isContent(*is) ? "" : shownValueOf(*is);
      zynscript::note(quoted(asked) + (!isTaken        ? " stays " + (value.empty() ? "as it was" : value)
                                       : value.empty() ? " is taken in part"
                                                       : " has become " + value));
    }
    if (isTaken) tellHint(asked, edit_.asked);
    // A size that stayed as it was is limited, any other setting refused.
    return isTaken ? EditResult::taken : isSize(*is) ? EditResult::limited : EditResult::refused;
  }

  // One that is nothing beside the others does not count.
  bool isSize(const Property& setting) const {
    const auto* const location = dynamic_cast<const zyndata::LocationDataSet*>(&now_);
    return location && std::ranges::find(location->size.members, &setting) != location->size.members.end();
  }

  // How windows draw the object, which they ask for in a menu.
  bool isOfView(const Property& setting) const {
    const auto* const location = dynamic_cast<const zyndata::LocationDataSet*>(&now_);
    return location && &setting == &location->visualizationState;
  }

  // Settings that stand for one value take turns in being shown, and one of them can be a row of a table, which has no
  // mark of its own.
  bool changesWhatIsShown() const {
    for (std::size_t i = 0; i < are_.size(); ++i) {
      if (!are_[i]->valid || are_[i]->visibility == Visibility::hidden) continue;
      const Property* const before = counterpart(asked_, are_, i);
      // Settings that the edit left alone still have their values of before, so they show a change
      // that the undo data does not mark. A mixed state is no one value to compare with.
      const bool wasKnown = before && !before->isModified() && before->state != zyndata::ValueState::mixed;
      if (hasChanged(i) || (wasKnown && !isSame(*before, *are_[i]))) return true;
    }
    return false;
  }

  // Such as a layer of a board that is not on show now.
  bool isShownInTurn(const Property& setting) const {
    const auto isShown = [&](const auto& sheet) {
      Settings shown;
      sheet->getProperties(shown);
      return std::ranges::any_of(shown, [&](const Property* one) {
        return isSameSetting(*one, setting) && one->visibility != Visibility::hidden;
      });
    };
    return std::ranges::any_of(edit_.inTurn, isShown);
  }

  // False where nothing is known, and what is asked for is not even kept.
  bool tellWhyIdle(const Property& hidden, bool isHeld) const {
    // The first choice that would show the setting by itself is named. This tries values in now_,
    // which is as before when the search ends.
    const auto choice = std::ranges::find_if(are_, [&](Property* one) { return decidesOn(hidden, *one, now_); });
    const bool isOne = choice != are_.end();  // more than one may be needed, or an attribute
    // Leaves it to the caller to note the difference. A value that is held but idle gets the
    // general wording instead, as there is no difference to tell.
    if (!isOne && !isHeld) return false;
    zynscript::note(quoted(hidden) + " has no effect " +
                    (isOne ? "while " + std::string((*choice)->key.name) + " is " + shownValueOf(**choice)
                           : "with the other settings as they are"));
    return true;
  }

  const EditReview& edit_;
  DataSet& now_;
  Settings asked_, were_, are_;
};

}  // namespace

EditResult EditReview::tell() const { return Review(*this).tell(); }

bool tellHint(const Property& changed, const DataSet& owner) {
  const std::string_view hint = hintFor(changed, owner);
  if (!hint.empty()) zynscript::note(quoted(changed) + ' ' + std::string(hint));
  return !hint.empty();
}

bool changesHidden(const DataSet& asked) {
  std::vector<Property*> settings;
  asked.getProperties(settings);
  return std::ranges::any_of(
      settings, [](const Property* one) { return one->isModified() && one->visibility == Visibility::hidden; });
}

namespace {

// A value that its row alone loads.
bool isPlain(const Property& setting) {
  using enum zyndata::ValueType;
  constexpr zyndata::ValueType plain[] = {text, yesNo, integer, number, enumeration, unit};
  // The type alone is not enough: a choice with a dynamic list is left to the full comparison.
  return std::ranges::find(plain, setting.valueType) != std::end(plain) &&
         !dynamic_cast<const zyndata::DynamicEnumProperty*>(&setting);
}

}  // namespace

ReadBack::ReadBack(std::unique_ptr<DataSet> set) : set_(std::move(set)) {
  set_->getProperties(settings_);
  for (Property* const setting : settings_) {
    if (auto* const group = dynamic_cast<zyndata::Group*>(setting)) groups_.push_back(group);
    setting->setValid(false);
  }
}

// With the size or position of which it is one component.
void ReadBack::switchOn(Property& setting, bool on) const {
  setting.setValid(on);
  for (zyndata::Group* const group : groups_) {
    // Only the group's own mark is set; its other members stay as they are.
    if (std::ranges::find(group->members, &setting) != group->members.end()) group->valid = on;
  }
}

// Although const, this writes to the data set that the ReadBack owns, so two calls must not
// overlap. It leaves all settings switched off again, as the constructor did, ready for the next
// object.
bool ReadBack::holds(const DataSet& asked, const std::function<void(DataSet&)>& load) const {
  std::vector<Property*> wanted;
  asked.getProperties(wanted);
  std::vector<std::pair<const Property*, Property*>> changed;
  for (std::size_t i = 0; i < wanted.size(); ++i) {
    if (!wanted[i]->isModified()) continue;
    // Settings are paired by their place, which works for data sets of one class that list the
    // same settings. Any other pairing ends in false.
    const bool isThere = i < settings_.size() && isSameSetting(*wanted[i], *settings_[i]);
    // A setting with a hint needs the full way, which is the one that tells it.
    if (!hintFor(*wanted[i], asked).empty()) return false;
    if (!isThere || !isPlain(*wanted[i]) || wanted[i]->visibility != Visibility::shown) return false;
    changed.emplace_back(wanted[i], settings_[i]);
  }
  // The set still has what the last object put there, so the state is reset before the load.
  for (const auto& [setting, back] : changed) back->resetState(), switchOn(*back, true);
  load(*set_);
  const bool areHeld = std::ranges::all_of(changed, [](const auto& pair) {
    const auto& [setting, back] = pair;
    // Compared without the allowance of isSame for single precision. A difference of that kind
    // gives false, which costs no more than the full comparison.
    return back->valid && back->hasValue() && back->valueEquals(*setting);
  });
  // Only after the comparison, which reads the marks that this takes away.
  for (const auto& [setting, back] : changed) switchOn(*back, false);
  return areHeld;
}
