/*
 * Reduces a setting to text, curves or rows that can be compared, words it for the user, and finds
 * the same setting in another data set. For comparison, `valueOf` sorts charts and tables from the
 * rest, and both table cells and single values go through `heldTextOf`, which tries one type after
 * another. `shownValueOf` takes a path of its own, with names, rounding and units, so its text
 * suits notes but not comparison.
 */
#include "HeldValues.h"

#include <algorithm>
#include <cmath>

#include "data/AttachmentProperty.h"
#include "data/ColourValue.h"
#include "data/DynamicEnumProperty.h"
#include "data/GraphProperty.h"
#include "data/NodeNameProperty.h"
#include "data/NumericValue.h"
#include "data/StringNodeNameProperty.h"
#include "data/TableProperty.h"
#include "data/Units.h"
#include "datasets/GroupAttachmentDataSet.h"
#include "files/NumberText.h"
#include "model/IProperty.h"
#include "model/PRJEntity.h"
#include "zynscript/XMLNode.h"

using namespace zyndata;
using zynscript::textOf;

namespace {

using Text = SettingValue::Text;

// The code of a choice whose list follows the model.
unsigned codeOf(const DynamicEnumProperty& choice) {
  // A copy is asked, since it must be made valid and marked as modified first, and the setting
  // itself has to keep its state. The current code stands where the copy cannot take the value.
  const std::unique_ptr<Property> copy = choice.clone();
  auto* const held = dynamic_cast<DynamicEnumProperty*>(copy.get());
  unsigned code = choice.getCurrentCode();
  if (!held || !held->copyValue(choice)) return code;
  held->setValid(true);
  held->markModified();
  held->getModifiedValue(code);
  return code;
}

// By name, or by number where the name stands for another entry.
std::string nameOf(const EnumValue& choice) {
  // The name is parsed back to see whether it leads to the same entry. If entries 1 and 3 share a
  // name that parses as 1, entry 3 gives "3" instead. `position` is set by the parsing, so it may
  // be read only after that has succeeded.
  std::string name;
  unsigned position;
  choice.formatValue(choice.value, name);
  return choice.parseValue(position, name) && position == choice.value ? name : textOf(choice.value);
}

// Of a single value.
Text heldTextOf(const Property& setting) {
  // No text means that there is no value, while an empty text below means a reference to nothing.
  // The two compare as different.
  if (!setting.hasValue()) return {};
  if (const auto* const number = dynamic_cast<const Value<double>*>(&setting)) {
    // Infinity and NaN count as no value.
    return std::isfinite(number->value) ? Text(textOf(number->value)) : Text();
  }
  if (const auto* const choice = dynamic_cast<const DynamicEnumProperty*>(&setting)) return textOf(codeOf(*choice));
  if (const auto* const choice = dynamic_cast<const EnumValue*>(&setting)) return nameOf(*choice);
  if (const auto* const attachment = dynamic_cast<const AttachmentProperty*>(&setting)) {
    // An inherited attribute gives the same empty text as none at all, so only the setting's own
    // attachment counts.
    Interface::IProperty* const attribute = attachment->inherited ? nullptr : attachment->getAttachment();
    if (!attribute) return "";
    return attribute->entity().getSerial().makeString();
  }
  if (const auto* const node = dynamic_cast<const NodeNameProperty*>(&setting)) {
    return node->getNodeReference().getSerial().makeString();
  }
  if (const auto* const node = dynamic_cast<const StringNodeNameProperty*>(&setting)) {
    return textOf(node->getNodeIndex());
  }
  if (const auto* const group = dynamic_cast<const CIGroupAttachmentProperty*>(&setting)) {
    const unsigned id = group->getGroupId().getId();
    return id == 0 ? "" : textOf(id);
  }
  std::string text;
  const bool isPlain = dynamic_cast<const Value<bool>*>(&setting) || dynamic_cast<const Value<int>*>(&setting) ||
                       dynamic_cast<const Value<unsigned>*>(&setting) ||
                       dynamic_cast<const Value<std::string>*>(&setting) || dynamic_cast<const ColourValue*>(&setting);
  // Any other type gives no text even if it has a value, so a new type needs a branch here before
  // its values can be told apart.
  if (!isPlain) return {};
  setting.getStoredValueString(text);
  return text;
}

}  // namespace

std::string shownValueOf(const Property& setting) {
  const auto* const choice = dynamic_cast<const EnumValue*>(&setting);
  if (choice) {
    unsigned position = choice->value;
    choice->getValue(position);  // another one where the list leaves out an entry before it
    // With three entries, position 3 is past the end and gives an empty text, which `EditReview`
    // words as "as it was".
    if (position >= choice->getValueList().size()) return "";
  }
  const auto* const attachment = dynamic_cast<const AttachmentProperty*>(&setting);
  const Interface::IProperty* const own = attachment && !attachment->inherited ? attachment->getAttachment() : nullptr;
  if (own) return own->entity().getName();  // which the setting itself looks for among all
  std::string text, unit;
  setting.getValueString(text);
  const auto* const number = dynamic_cast<const zyndata::Number*>(&setting);
  if (double shown; number && number->getValue(shown)) text = shownNumber(shown);  // much is held in single precision
  if (number && number->limits.unit) number->limits.unit->getUnit().getValueString(unit);
  return unit.empty() ? text : text + ' ' + unit;
}

SettingValue valueOf(const Property& setting) {
  SettingValue value{setting.key};
  if (const auto* const graph = dynamic_cast<const GraphProperty*>(&setting)) {
    value.kind = SettingValue::Kind::curve;
    for (const GraphCurve* const curve : graph->getSelectedCurves()) {
      if (curve->isShown()) value.curves.push_back(curve->getValues());
    }
    // Curves are compared in number too, so a chart without any must match one whose single curve
    // is empty.
    if (value.curves.empty()) value.curves.emplace_back();  // a chart makes its curves when it is shown
  } else if (const auto* const table = dynamic_cast<const TableProperty*>(&setting)) {
    value.kind = SettingValue::Kind::table;
    // The null row after the last one ends the loop.
    for (std::size_t i = 0; const TableRow* const row = table->getRow(i); ++i) {
      std::vector<Text>& texts = value.rows.emplace_back();
      for (const Cell& cell : *row) texts.push_back(heldTextOf(*cell));
    }
  } else {
    value.text = heldTextOf(setting);
  }
  return value;
}

bool isSameSetting(const Property& a, const Property& b) {
  return a.propertyId == b.propertyId && a.key.name == b.key.name && a.key.qualifier == b.key.qualifier;
}

Property* findCounterpart(const Property& setting, const std::vector<Property*>& others, std::size_t place) {
  const auto isIt = [&](const Property* one) { return isSameSetting(*one, setting); };
  // `place` is only a guess and may lie past the end: place 5 among four settings goes straight to
  // the search, where the first match wins.
  if (place < others.size() && isIt(others[place])) return others[place];
  const auto found = std::ranges::find_if(others, isIt);
  return found == others.end() ? nullptr : *found;
}
