/*
 * Puts stored texts back into the properties of a data set. readValues() finds the property for
 * each stored element and passes it to setCurve(), setTable() or set(), and setTable() uses set()
 * again for its cells. A false result travels up and means that another try may succeed after
 * other settings have changed, while refuse() ends the reading with an error. The caller is
 * expected to read again with `isLast` after a false.
 */
#include "SettingValues.h"

#include <algorithm>

#include "HeldValues.h"
#include "StoredFile.h"
#include "data/AttachmentProperty.h"
#include "data/DynamicEnumProperty.h"
#include "data/GraphProperty.h"
#include "data/NodeNameProperty.h"
#include "data/StringNodeNameProperty.h"
#include "data/TableProperty.h"
#include "datasets/VariableControlTypeEnum.h"
#include "model/IProperty.h"

using namespace zyndata;
using zynscript::XMLNode;

namespace {

constexpr std::string_view propertyName = "property_name", groupName = "group_name", countName = "count",
                           newValue = "new_value";

// Reading

template <class T>
T numberIn(const XMLNode& element, std::string_view text) {
  T number;
  if (!zynscript::readValue(text, number)) refuse(element, '"' + std::string(text) + "\" is no such number");
  return number;
}

// By its name, or by a number where that stood for another entry. What another product offers is chosen last: by then
// it is not offered any more.
bool setChoice(EnumValue& choice, const std::string& text, bool isLast) {
  constexpr unsigned mostLists = 8;
  unsigned position, number;
  const bool isNumber = zynscript::readValue(text, number);
  // Here the number is a key and not a position in a list, so the search through the lists below
  // is passed by.
  if (isNumber && dynamic_cast<VariableControlTypeEnum*>(&choice)) {  // the key of a variable, whether or not solved
    const bool isKnown = VariableControlTypeEnum::reverseMapValue(static_cast<int>(number)) != 0;
    if (isKnown) choice.setStoredValue(number);
    return isKnown;
  }
  // The name goes before the position: with the entries "2", "4" and "8", the text "1" gives the
  // second by position, but "2" gives the first by name.
  const auto isListed = [&] {
    if (choice.parseValue(position, text)) return true;
    position = number;
    return isNumber && number < choice.getValueList().size();
  };
  // Kept because the search below changes the selector. On success it stays at the list that has
  // the entry, as the position counts within that list; on failure it is put back.
  const unsigned own = choice.selector;
  bool isKnown = isListed();
  // Tries the lists 0 to 7 in the last pass only, and stops at the first that knows the text.
  for (unsigned list = 0; isLast && !isKnown && list < mostLists; ++list) {
    choice.selector = list;
    isKnown = isListed();
  }
  if (isKnown) choice.setStoredValue(position);
  if (!isKnown) choice.selector = own;
  return isKnown;
}

// Only a choice can be refused for now.
bool set(Property& setting, const XMLNode& element, const std::string& text, const FileEntities& entities,
         bool isLast) {
  // The first cast that succeeds decides, so a derived class has to be asked before its base. The
  // general conversion from text comes last, for what no branch above has taken.
  if (auto* const number = dynamic_cast<Value<double>*>(&setting)) {
    number->setStoredValue(numberIn<double>(element, text));
  } else if (auto* const choice = dynamic_cast<DynamicEnumProperty*>(&setting)) {
    choice->setStoredValue(numberIn<unsigned>(element, text));
  } else if (auto* const choice = dynamic_cast<EnumValue*>(&setting)) {
    return setChoice(*choice, text, isLast);
  } else if (auto* const attachment = dynamic_cast<AttachmentProperty*>(&setting)) {
    // An empty text stands for no attribute and clears the attachment. A serial that is not found
    // is an error instead, so that a lost reference does not pass for none.
    Interface::IProperty* const attribute = text.empty() ? nullptr : entities.findAttribute(ZYNSerial(text));
    if (!attribute && !text.empty()) refuse(element, "there is no attribute " + text);
    attachment->setAttachment(attribute, false);
  } else if (auto* const node = dynamic_cast<NodeNameProperty*>(&setting)) {
    node->setNodeReference(entities.findObject(ZYNSerial(text)), node->getNodeReference().getResolver());
  } else if (auto* const node = dynamic_cast<StringNodeNameProperty*>(&setting)) {
    keep(*node, numberIn<std::uint64_t>(element, text));
  } else if (auto* const whole = dynamic_cast<Value<int>*>(&setting)) {
    whole->setStoredValue(numberIn<int>(element, text));
  } else if (setting.setStoredValueFromString(text)) {
    setting.markModified();
  } else {
    refuse(element, '"' + std::string(setting.key.name) + "\" cannot be \"" + text + '"');
  }
  return true;
}

void setCurve(GraphProperty& graph, const XMLNode& element) {
  // All points are read before the curve is cleared, so a bad point throws while the old curve is
  // still whole.
  std::vector<std::pair<double, double>> points;
  for (const XMLNode* const point : element.getChildren({"point"})) {
    auto& [x, y] = points.emplace_back();
    if (!point->getAttribute("x", x) || !point->getAttribute("y", y)) refuse(*point, "a point needs x and y");
  }
  GraphCurve* curve = graph.getSelectedCurve();
  if (!curve) curve = &graph.selectCurve("specifiedCurve", {3, 1});
  curve->clearPoints();
  curve->appendPoints(points);
  curve->sortPoints();
  graph.setModified();
}

// False: the table has another shape for now. Some follow from other settings.
bool setTable(TableProperty& table, const XMLNode& element, const FileEntities& entities) {
  const std::vector<const XMLNode*> rows = element.getChildren({"row"});
  if (rows.size() > TableProperty::largestTable) refuse(element, "a table of too many rows");
  const TableRow* const first = table.getRow(0);
  // An empty table has no row to measure, so its column definitions give the width.
  const std::size_t columns = first ? first->size() : table.getColumns().size();
  const auto fits = [columns](const XMLNode* row) { return row->getChildren({"cell"}).size() == columns; };
  const bool hasRoom = !table.isRowCountFixed() || rows.size() == table.getNumberOfRows();
  // Checks the shape of all rows before the first change, so a table that returns false is left as
  // it was. After that, surplus rows go from the end: 5 rows become 2 by deleting 4, 3 and 2.
  if (!hasRoom || !std::ranges::all_of(rows, fits)) return false;
  while (table.getNumberOfRows() > rows.size()) table.deleteRow(table.getNumberOfRows() - 1);
  for (std::size_t i = 0; i < rows.size(); ++i) {
    const bool isNew = i >= table.getNumberOfRows();
    const TableRow& row = isNew ? table.appendRow() : *table.getRow(i);
    const std::vector<const XMLNode*> cells = rows[i]->getChildren({"cell"});
    for (std::size_t column = 0; column < row.size(); ++column) {
      std::string text;
      // Resets the cell first, so one stored without a value does not keep what the reused row
      // held.
      row[column]->resetState();
      if (!cells[column]->getAttribute(newValue, text)) continue;
      // Cells are read as in the last pass, so a choice that fits none of the lists is refused at
      // once.
      if (!set(*row[column], *cells[column], text, entities, true))
        refuse(*cells[column], "there is no \"" + text + '"');
    }
    if (!isNew) table.modifyRow(i);
  }
  return true;
}

}  // namespace

bool readValues(const XMLNode& element, const std::vector<Property*>& settings, const FileEntities& entities,
                bool isLast) {
  bool allTaken = true;
  for (const XMLNode* const child : element.getChildren({newValue, "curve", "table"})) {
    std::string name, group, text;
    int count = 0;
    child->getAttribute(propertyName, name);
    child->getAttribute(groupName, group);
    child->getAttribute(countName, count);
    // Settings may share name and group, and `count` says how many of them to pass over. It goes
    // down only at a match: with 2, the first two matches are skipped and the third is taken.
    // Without the attribute it is 0, which takes the first.
    const auto found = std::ranges::find_if(settings, [&](const Property* setting) {
      return setting->key.name == name && setting->key.qualifier == group && count-- == 0;
    });
    if (found == settings.end()) refuse(*child, "there is no setting \"" + name + '"');
    if (!(*found)->valid) {  // what the others change may let it apply
      allTaken = false;
      continue;
    }
    if (auto* const graph = dynamic_cast<GraphProperty*>(*found)) {
      setCurve(*graph, *child);
    } else if (auto* const table = dynamic_cast<TableProperty*>(*found)) {
      const bool isTaken = setTable(*table, *child, entities);
      // A wrong shape is forgiven in the first pass, where another setting may still change the
      // table.
      if (!isTaken && isLast) refuse(*child, "these are rows of another table");
      allTaken = allTaken && isTaken;
    } else if (!child->getAttribute(newValue, text)) {
      refuse(*child, "\"" + name + "\" has no value");
    } else if (heldTextOf(**found) == text) {
      continue;  // set again it would be a change that nothing takes
    } else if (!set(**found, *child, text, entities, isLast)) {
      if (isLast) refuse(*child, '"' + name + "\" cannot be \"" + text + '"');
      allTaken = false;
    }
  }
  return allTaken;
}
