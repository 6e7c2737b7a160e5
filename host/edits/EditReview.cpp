#include "EditReview.h"

#include <algorithm>
#include <functional>
#include <map>
#include <set>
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
#include "datasets/VariableControlTypeEnum.h"
#include "files/Text.h"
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

bool isSame(const Text& a, const Text& b) {
  double x, y;
  return a == b || (a && b && zynscript::readValue(*a, x) && zynscript::readValue(*b, y) && isSame(x, y));
}

bool isContent(const Property& setting) {
  return setting.valueType == zyndata::ValueType::table || dynamic_cast<const zyndata::GraphProperty*>(&setting);
}

// Where there is none, some charts show the origin.
bool haveSamePoints(SettingValue::Points a, SettingValue::Points b) {
  for (SettingValue::Points* const curve : {&a, &b}) {
    if (curve->empty()) curve->emplace_back();
  }
  return std::ranges::equal(
      a, b, [](const auto& p, const auto& q) { return isSame(p.first, q.first) && isSame(p.second, q.second); });
}

// A table without rows may show an empty one. It comes when the last row goes, and the first one added takes its place.
bool differInEmptyRow(const TableProperty& asked, const TableProperty& now) {
  if (now.getNumberOfRows() != 1) return false;
  if (asked.getNumberOfRows() == 0) return now.isBlank(0);
  const auto isEmpty = [](const zyndata::Cell& cell) { return !cell->hasValue(); };
  return asked.getNumberOfRows() == 2 && std::ranges::all_of(*asked.getRow(0), isEmpty) &&
         std::ranges::all_of(*asked.getRow(1), isEmpty);
}

// Single values, tables by their cells, charts by their points.
bool isSame(const Property& a, const Property& b) {
  const auto* const table = dynamic_cast<const TableProperty*>(&a);
  if (const auto* const other = dynamic_cast<const TableProperty*>(&b); table && other) {
    const auto isSameCell = [](const zyndata::Cell& cell, const zyndata::Cell& there) {
      return !cell->hasValue() || isSame(*cell, *there);  // a new row gets its first values
    };
    if (differInEmptyRow(*table, *other)) return true;
    if (table->getNumberOfRows() != other->getNumberOfRows()) return false;
    for (std::size_t i = 0; i < table->getNumberOfRows(); ++i) {
      if (table->sharesUnseenRow(i, *other)) continue;
      if (!std::ranges::equal(*table->getRow(i), *other->getRow(i), isSameCell)) return false;
    }
    return true;
  }
  const bool isPlace = dynamic_cast<const zyndata::AbstractNameChoiceProperty*>(&a) &&  // in a list that changes
                       !dynamic_cast<const zyndata::AttachmentProperty*>(&a);
  if (!isContent(a) && !isPlace && a.valueEquals(b)) return true;
  if (const auto* const junction = dynamic_cast<const zyndata::StringNodeNameProperty*>(&a)) {
    const auto* const other = dynamic_cast<const zyndata::StringNodeNameProperty*>(&b);
    return other && junction->getNodeIndex() == other->getNodeIndex();
  }
  const SettingValue one = valueOf(a), other = valueOf(b);
  return one.kind == SettingValue::Kind::curve ? std::ranges::equal(one.curves, other.curves, haveSamePoints)
                                               : isSame(one.text, other.text);
}

std::string quoted(const Property& setting) { return '"' + std::string(setting.key.name) + '"'; }

std::string_view hintFor(const Property& setting, const DataSet& owner) {
  const auto* const hints = dynamic_cast<const zyndata::EditHints*>(&owner);
  return hints ? hints->hintFor(setting) : "";
}

// What a choice holds with another entry of its list: most hold the place, that of a solver variable holds its key.
unsigned valueWith(const EnumValue& choice, unsigned place) {
  const auto* const variable = dynamic_cast<const zyndata::VariableControlTypeEnum*>(&choice);
  if (!variable) return place;
  zyndata::VariableControlTypeEnum other(*variable);
  other.setStoredValueFromString(variable->getValueList()[place].name);
  return other.value;
}

// A new value changes less than users may expect.
void tellHint(const Property& changed, const DataSet& owner) {
  const std::string_view hint = hintFor(changed, owner);
  if (!hint.empty()) zynscript::note(quoted(changed) + ' ' + std::string(hint));
}

class Review {
 public:
  using Settings = std::vector<Property*>;

  Review(const DataSet& asked, const DataSet& previous, DataSet& now, const EditReview::Sheets& inTurn)
      : sheet_(asked), now_(now), inTurn_(inTurn) {
    asked.getProperties(asked_);
    previous.getProperties(were_);
    now.getProperties(are_);
  }

  EditReview::Results tell(const Settings& changed) {
    EditReview::Results results{EditResult::taken, changed.empty() ? EditResult::taken : EditResult::refused};
    for (const Property* const setting : changed) {
      const EditResult result = tell(static_cast<std::size_t>(std::ranges::find(asked_, setting) - asked_.begin()));
      results.worst = std::min(results.worst, result);
      if (!isUnitOfChart(*setting, changed)) results.best = std::max(results.best, result);
    }
    for (const auto& [reason, names] : idle_) {
      zynscript::note(listNames({names.begin(), names.end()}) + (names.size() == 1 ? " has" : " have") + " no effect " +
                      reason);
    }
    return results;
  }

 private:
  // The unit that comes with a curve is nothing without it.
  static bool isUnitOfChart(const Property& setting, const Settings& changed) {
    return std::ranges::any_of(changed, [&](const Property* one) {
      const auto* const chart = dynamic_cast<const zyndata::GraphProperty*>(one);
      return chart && (chart->getXAxisUnit() == &setting || chart->getYAxisUnit() == &setting);
    });
  }
  // A data set makes some of its settings when they are needed.
  static Property* counterpart(const Settings& settings, const Settings& of, std::size_t i) {
    return findCounterpart(*of[i], settings, i);
  }
  bool hasChanged(std::size_t i) const {
    const Property* const was = counterpart(were_, are_, i);
    return was && was->isModified() && !isSame(*was, *are_[i]);
  }

  // The rows that a table has lost or got are kept beside it.
  bool hasOtherRows(const Property& setting) const {
    return setting.valueType == zyndata::ValueType::table && std::ranges::any_of(were_, &Property::isModified);
  }

  // Of one setting.
  EditResult tell(std::size_t i) {
    const Property& asked = *asked_[i];
    const Property* const is = counterpart(are_, asked_, i);
    const bool isAction = asked.valueType == zyndata::ValueType::action;  // which stands in the settings that it gives
    if (!is || !is->valid || isAction) return EditResult::taken;
    const auto place = static_cast<std::size_t>(std::ranges::find(are_, is) - are_.begin());
    const bool isHeld = isSame(asked, *is), isTaken = isHeld || hasChanged(place) || hasOtherRows(*is);
    if (isHeld && is->isModified()) return EditResult::taken;  // which was loaded as a change
    const bool counts =
        is->visibility != Visibility::hidden || (isHeld && changesWhatIsShown()) || isShownInTurn(*is) || is->isOfView;
    const bool isTold = !counts && tellWhyIdle(*is, isTaken);
    if (!isTold && !isTaken && !isContent(*is) && !is->hasValue()) {  // such as the steps of a variable not solved
      zynscript::note("there is no use for " + quoted(asked));
    } else if (!isTold && !isHeld) {
      const std::string value = isContent(*is) ? "" : shownValueOf(*is);
      zynscript::note(quoted(asked) + (!isTaken        ? " stays " + (value.empty() ? "as it was" : value)
                                       : value.empty() ? " is taken in part"
                                                       : " has become " + value));
    }
    if (isTaken) tellHint(asked, sheet_);
    return isTaken ? EditResult::taken : isSize(*is) ? EditResult::limited : EditResult::refused;
  }

  // One that is nothing beside the others does not count.
  bool isSize(const Property& setting) const {
    const auto* const location = dynamic_cast<const zyndata::LocationDataSet*>(&now_);
    return location && std::ranges::find(location->size.members, &setting) != location->size.members.end();
  }

  // Settings that stand for one value take turns in being shown, and one of them can be a row of a table, which has no
  // mark of its own.
  bool changesWhatIsShown() const {
    for (std::size_t i = 0; i < are_.size(); ++i) {
      const bool isUnit = are_[i]->valueType == zyndata::ValueType::unit;  // in which a value is given
      if (isUnit || !are_[i]->valid || are_[i]->visibility == Visibility::hidden) continue;
      const Property* const before = counterpart(asked_, are_, i);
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
    return std::ranges::any_of(inTurn_, isShown);
  }

  // Whether `look` finds something with any other value that the choice can have. All is as before afterwards.
  template <class Look>
  bool findWithOtherValue(Property& choice, Look look) const {
    if (!choice.valid || !choice.hasValue() || choice.visibility != Visibility::shown) return false;
    std::vector<zyndata::ValueState> states;
    for (const Property* const one : are_) states.push_back(one->state);
    // Also what is withheld now: who asks for that is told why.
    const auto tryIn = [&](auto& setting, std::size_t count, auto valueAt) {
      const auto value = setting.value;
      bool isFound = false;
      for (unsigned i = 0; i < count && !isFound; ++i) {
        if (valueAt(i) == value) continue;
        setting.value = valueAt(i);
        now_.updateVisibility();
        isFound = look();
        for (std::size_t j = 0; j < are_.size(); ++j) are_[j]->state = states[j];
      }
      setting.value = value;
      now_.updateVisibility();
      return isFound;
    };
    if (auto* const one = dynamic_cast<zyndata::Switch*>(&choice)) {
      return tryIn(*one, 2, [](unsigned i) { return i == 1; });
    }
    auto* const one = dynamic_cast<EnumValue*>(&choice);
    if (!one || one->valueType == zyndata::ValueType::unit) return false;
    return tryIn(*one, one->getValueList().size(), [one](unsigned i) { return valueWith(*one, i); });
  }

  // The choice that keeps the setting from counting: with another value it shows the setting, or a further choice that
  // does. That is the reason where the first one only tells what is on show. Null: there is none, since an attribute is
  // needed, or the like.
  const Property* findReason(const Property& hidden) const {
    const auto shows = [&](Property* choice) {
      return findWithOtherValue(*choice, [&] { return hidden.visibility != Visibility::hidden; });
    };
    if (const auto one = std::ranges::find_if(are_, shows); one != are_.end()) return *one;
    Settings closed;
    std::ranges::copy_if(are_, std::back_inserter(closed),
                         [](const Property* one) { return one->visibility == Visibility::hidden; });
    for (Property* const choice : are_) {
      const Property* reason = nullptr;
      findWithOtherValue(*choice, [&] {
        const auto further = std::ranges::find_if(closed, shows);
        if (further != closed.end()) reason = choice->isOfView ? *further : choice;
        return reason != nullptr;
      });
      if (reason) return reason;
    }
    return nullptr;
  }

  // False: it counts, though it is not on show, or nothing is known of what the object has not even kept.
  bool tellWhyIdle(const Property& hidden, bool isTaken) {
    const Property* const choice = findReason(hidden);
    const bool countsOutOfSight = choice && choice->isOfView && (isTaken || !hidden.hasValue());
    if (countsOutOfSight || (!choice && !isTaken)) return false;
    const std::string reason = choice ? "while " + std::string(choice->key.name) + " is " + shownValueOf(*choice)
                                      : "with the other settings as they are";
    idle_[reason].insert(quoted(hidden));
    return true;
  }

  const DataSet& sheet_;
  DataSet& now_;
  const EditReview::Sheets& inTurn_;
  Settings asked_, were_, are_;
  std::map<std::string, std::set<std::string>> idle_;  // the settings without effect, by the reason
};

}  // namespace

EditReview::EditReview(const DataSet& asked) : asked_(asked) {
  asked.getProperties(changed_);
  std::erase_if(changed_, [](const Property* one) { return !one->isModified(); });
}

bool EditReview::asksForHidden() const {
  return std::ranges::any_of(changed_, [](const Property* one) { return one->visibility == Visibility::hidden; });
}

EditReview::Results EditReview::tell(const DataSet& previous, DataSet& now, const Sheets& inTurn) const {
  return Review(asked_, previous, now, inTurn).tell(changed_);
}

namespace {

// A value that its row alone loads.
bool isPlain(const Property& setting) {
  using enum zyndata::ValueType;
  constexpr zyndata::ValueType plain[] = {text, yesNo, integer, number, enumeration, unit};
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
    if (std::ranges::find(group->members, &setting) != group->members.end()) group->valid = on;
  }
}

bool ReadBack::holds(const DataSet& asked, const std::function<void(DataSet&)>& load) const {
  std::vector<Property*> wanted;
  asked.getProperties(wanted);
  std::vector<std::pair<const Property*, Property*>> changed;
  for (std::size_t i = 0; i < wanted.size(); ++i) {
    if (!wanted[i]->isModified()) continue;
    const bool isThere = i < settings_.size() && isSameSetting(*wanted[i], *settings_[i]);
    if (!hintFor(*wanted[i], asked).empty()) return false;
    if (!isThere || !isPlain(*wanted[i]) || wanted[i]->visibility != Visibility::shown) return false;
    changed.emplace_back(wanted[i], settings_[i]);
  }
  for (const auto& [setting, back] : changed) back->resetState(), switchOn(*back, true);
  load(*set_);
  const bool areHeld = std::ranges::all_of(changed, [](const auto& pair) {
    const auto& [setting, back] = pair;
    return back->valid && back->hasValue() && back->valueEquals(*setting);
  });
  for (const auto& [setting, back] : changed) switchOn(*back, false);
  return areHeld;
}
