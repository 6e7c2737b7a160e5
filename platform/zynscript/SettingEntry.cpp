/*
 * Enters text into settings of any kind and, where a text is refused, words the reason for the
 * user. The kind is found by casting, and numbers are read strictly before the setting sees them.
 * The explaining half starts from the same setting: it gathers the choices or the range, converts
 * limits to the unit that the user gave, and looks for a rule that stood in the way. Its results
 * leave as notes, and the setting itself is not changed by them.
 */
#include "zynscript/SettingEntry.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <optional>

#include "data/ActionValue.h"
#include "data/ClickToEditProperty.h"
#include "data/ListedChoice.h"
#include "data/NumericValue.h"
#include "data/Units.h"
#include "files/NumberText.h"
#include "zynscript/Command.h"

namespace zynscript {

using zyndata::NumericValue;
using zyndata::Property;
using zyndata::UnitEnum;
using zyndata::Value;

// Entering

const UnitEnum* unitOf(const Property& property) {
  // The pointer belongs to the setting's limits, so it must not outlive the setting. Null for
  // every number that is not a double, and for a double without a unit.
  const auto* number = dynamic_cast<const NumericValue<double>*>(&property);
  return number && number->limits.unit ? &number->limits.unit->getUnit() : nullptr;
}

namespace {

bool enterNumber(Value<double>& setting, std::string_view text, std::string_view symbol) {
  double number;
  // Text that is no number is turned away here, before the setting is touched.
  if (!readValue(text, number)) return false;
  if (symbol.empty()) return setting.setValueFromString(text);  // times are then in the base unit
  const UnitEnum* shown = unitOf(setting);
  if (!shown) return false;
  const auto& units = shown->getValueList();
  const auto unit = std::ranges::find(units, symbol, &zyndata::EnumValueEntry::name);
  if (unit == units.end()) return false;
  const auto given = static_cast<unsigned>(unit - units.begin());
  // `setValue` expects the number in the unit shown, so one given in that unit needs no
  // conversion.
  if (given == shown->getUnitIndex()) return setting.setValue(number);

  double held;
  // Goes over the base unit, entry 0. With millimetres shown and 1 inch given, `held` is 0.0254
  // and `number` then becomes 25.4, which is what `setValue` gets.
  if (zyndata::convertUnits(shown->getUnitCategory(), static_cast<int>(given), 0, number, held) != 0) return false;
  number = held;
  if (shown->fromSI(number) != 0 || !setting.setValue(number)) return false;
  // The way to the shown unit and back can cost the last digits. If the stored value is equal to
  // `held` but for rounding, `held` itself is kept.
  if (zyndata::equalNumbers(setting.value, held)) setting.value = held;  // without the way over the unit shown
  return true;
}

template <class T>
bool enterNumber(Value<T>& setting, std::string_view text) {
  T number;
  return readValue(text, number) && setting.setValue(number);
}

}  // namespace

bool enter(Property& setting, const std::string& text, unsigned count, std::string_view unit) {
  if (auto* number = dynamic_cast<Value<double>*>(&setting)) return enterNumber(*number, text, unit);
  if (auto* number = dynamic_cast<Value<int>*>(&setting)) return enterNumber(*number, text);
  auto* number = dynamic_cast<NumericValue<unsigned>*>(&setting);
  // An action also holds an unsigned number, but it is entered as text with its count, like the
  // remaining kinds.
  if (number && setting.valueType != zyndata::ValueType::action) return enterNumber(*number, text);
  return setting.setValueFromString(text, count);
}

// Why not

namespace {

// Some limits are held in single precision: 0.1, not 0.10000000149011612.
template <class T>
std::string textOfLimit(T limit) {
  const std::string text = toString(limit);
  const auto inSinglePrecision = [](double value) { return static_cast<float>(value); };
  const std::optional<double> shown = leadingDouble(text);
  // Both sides are compared as floats: a limit of 0.10000000149011612 and the text 0.1 give the
  // same float, so the short text will do. If they differ, the short text has lost something and
  // the full one is used.
  const bool isSame = shown && inSinglePrecision(*shown) == inSinglePrecision(static_cast<double>(limit));
  return isSame ? text : textOf(limit);
}

// What a number can be, in the unit in which it was given: "a number above 0 m". Nothing for any other setting.
template <class T>
std::string rangeOf(const Property& setting, const std::string& given) {
  const auto* const number = dynamic_cast<const NumericValue<T>*>(&setting);
  if (!number) return {};
  const auto& limits = number->limits;
  const UnitEnum* const own = unitOf(setting);
  // A copy is switched to the given unit, so that the setting goes on showing its own.
  const std::unique_ptr<Property> unit = own ? own->clone() : nullptr;
  std::string symbol;
  if (unit) {
    if (!given.empty()) unit->setValueFromString(given);
    unit->getValueString(symbol);
  }
  std::string range = std::is_integral_v<T> ? "a whole number" : "a number";
  const auto add = [&](T limit, zyndata::LimitKind kind, const char* strict, const char* inclusive) {
    constexpr double farthest = 1e15;
    // Limits this far out say nothing useful to a user and are left out, as if there were none.
    // The comparison is made in the base unit, before conversion.
    if (kind == zyndata::LimitKind::none || std::abs(static_cast<double>(limit)) >= farthest) return;
    double shown = static_cast<double>(limit);
    // A strict lower limit of 0.001 m, asked for in mm, becomes " above 1 mm". Whole numbers never
    // have a unit here, so the cast back to `T` does not cut them.
    if (unit) static_cast<const UnitEnum&>(*unit).fromSI(shown);
    range += (kind == zyndata::LimitKind::strict ? strict : inclusive) + textOfLimit(static_cast<T>(shown)) +
             (symbol.empty() ? "" : ' ' + symbol);
  };
  add(limits.lower, limits.lowerKind, " above ", " from ");
  add(limits.upper, limits.upperKind, " below ", " up to ");
  return range;
}

// The rule of other settings that keeps a number from being taken. Empty when there is none, or more is wrong with it.
template <class T>
std::string ruleAgainst(const Property& setting, const std::string& text, const std::string& unit) {
  const auto* const number = dynamic_cast<const NumericValue<T>*>(&setting);
  if (!number) return {};
  const std::string_view above = number->limits.upperText.words, below = number->limits.lowerText.words;
  // Tries the entry on a copy from which only the limits that carry words are lifted. If the copy
  // takes the number, one of those limits was the obstacle; if not, something else is wrong as
  // well.
  NumericValue<T> free = *number;
  if (!above.empty()) free.limits.upperKind = zyndata::LimitKind::none;
  if (!below.empty()) free.limits.lowerKind = zyndata::LimitKind::none;
  if (!enter(free, text, 0, unit)) return {};
  // With a strict upper limit of 5, an entry of 5 is already too high, hence the comparison
  // includes equality.
  return std::string(free.value >= number->limits.upper ? above : below);
}

// Why an entry of a choice is not on offer at present; empty when it is, or nobody says.
std::string reasonAgainst(const Property& setting, std::string_view name) {
  const auto* const choice = dynamic_cast<const zyndata::EnumValue*>(&setting);
  if (!choice) return {};
  const auto& entries = choice->getValueList();
  const auto entry = std::ranges::find(entries, name, &zyndata::EnumValueEntry::name);
  // An unknown name gets no reason here, since the list of choices already answers it.
  if (entry == entries.end() || entry->available) return {};
  const std::string reason(entry->unavailableReason.words);
  return entry->extraCode == 0 ? reason : reason + ' ' + textOf(entry->extraValue);
}

void noteImpossible(const std::string& what, const std::string& text, const std::vector<std::string>& possible,
                    const std::string& reason = {}) {
  // Gives, for example, "Width" cannot be "-1 m", followed by what is possible and then by the
  // reason, each only if there is one.
  note(what + " cannot be \"" + text + '"' + (possible.empty() ? "" : ", only " + listChoices(text, possible)) +
       (reason.empty() ? "" : ": " + reason));
}

}  // namespace

std::vector<std::string> choicesOf(const Property& setting) {
  std::vector<std::string> names;
  const auto addAvailable = [&](const auto& entries) {
    for (const auto& entry : entries) {
      if (entry.available) names.emplace_back(entry.name);
    }
  };
  // `getChoices` also reports the current choice, which is of no use here.
  std::uint64_t chosen;
  if (const auto* choice = dynamic_cast<const zyndata::EnumValue*>(&setting)) addAvailable(choice->getValueList());
  if (const auto* action = dynamic_cast<const zyndata::ActionValue*>(&setting)) addAvailable(action->getActionList());
  if (const auto* listed = dynamic_cast<const zyndata::AbstractNameChoiceProperty*>(&setting)) {
    listed->getChoices(chosen, names);
  }
  // Replaces whatever was gathered before, so that a switch offers just these two words.
  if (dynamic_cast<const zyndata::Switch*>(&setting)) names = {"true", "false"};
  return names;
}

// A false answer has always left a note with the cause, so callers need not add one.
bool canChange(const Property& setting, const std::string& name) {
  const bool isReadOnly = setting.visibility == zyndata::Visibility::readOnly || setting.isShownOnly;
  if (const auto* const entry = dynamic_cast<const zyndata::ClickToEditProperty*>(&setting);
      entry && !entry->getEditorOption()) {  // a chart or the like, without a value beside its editor
    note('"' + name + "\" has no single value");
    return false;
  }
  if (setting.valid && !isReadOnly) return true;
  const std::string reason(setting.isShownOnly ? "it only shows a value" : setting.readOnlyReason.words);
  // The reason is given only for a setting that applies; for one that does not, the note ends
  // there.
  note('"' + name + (setting.valid ? "\" cannot be changed" : "\" does not apply here") +
       (setting.valid && !reason.empty() ? ": " + reason : ""));
  return false;
}

// Expects a text that was already refused and does not check this: for an acceptable number it
// could still name a rule.
void noteRefusal(const Property& setting, const std::string& name, const std::string& text, const std::string& unit) {
  if (const UnitEnum* const own = unit.empty() ? nullptr : unitOf(setting)) {
    const std::vector<std::string> units = choicesOf(*own);
    // A wrong unit is reported alone, since nothing can be said about the number until its unit is
    // known.
    if (std::ranges::find(units, unit) == units.end()) {
      return noteImpossible("the unit of \"" + name + '"', unit, units);
    }
  }
  std::vector<std::string> possible = choicesOf(setting);
  // A setting holds one type of number, so at most one of the two calls gives text, and the other
  // adds nothing. The same goes for the rules below.
  const std::string range = rangeOf<double>(setting, unit) + rangeOf<int>(setting, unit);
  if (!range.empty()) possible = {range};
  noteImpossible(
      '"' + name + '"', unit.empty() ? text : text + ' ' + unit, possible,
      reasonAgainst(setting, text) + ruleAgainst<double>(setting, text, unit) + ruleAgainst<int>(setting, text, unit));
}

}  // namespace zynscript
