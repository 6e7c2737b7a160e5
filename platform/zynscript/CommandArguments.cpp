/*
 * Carries the values of commands between edited data sets, argument objects and XML elements.
 * `dataSetToArguments` makes arguments from modified settings and the XML functions make them from
 * a script or log; `applyNewValues` then looks up each setting by name, group and place and enters
 * the text. For a command that has to wait, `findAgain` runs twice: first it keeps the table rows
 * as shown, later it follows a row that has moved. What cannot be used is told through `note`,
 * along with a false, null or empty result.
 */
#include "zynscript/CommandArguments.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <tuple>
#include <typeinfo>

#include "data/AttachmentProperty.h"
#include "data/DataSet.h"
#include "data/ListedChoice.h"
#include "data/NodeNameProperty.h"
#include "data/NumericValue.h"
#include "data/PropertyGroup.h"
#include "data/PropertySheet.h"
#include "data/TableProperty.h"
#include "data/Units.h"
#include "zynscript/CommandManagerBase.h"
#include "zynscript/SettingEntry.h"

namespace zynscript {

using zyndata::AttachmentProperty;
using zyndata::DataSet;
using zyndata::NumericValue;
using zyndata::Property;
using zyndata::PropertySheet;
using zyndata::TableProperty;
using zyndata::UnitEnum;
using zyndata::Value;

namespace {

constexpr std::string_view propertyCount = "property_count";

// Each thread has its own, so setting it on one thread has no effect on values applied on another.
// Nothing here deletes it.
thread_local NewValuePreProcessorInterface* newValuePreProcessor = nullptr;

// Turns a held number into the one shown that gives exactly the held one when it is entered again. False: there is
// none, and the number is as it was.
bool showExactly(double& number, const UnitEnum& unit) {
  double shown = number;
  if (unit.fromSI(shown) != 0) return false;
  // Rounding on the way out and back can miss the held number by the last bit, so the direct
  // neighbours of the shown number are tried too. Only an exact match is accepted.
  for (double entered : {shown, std::nextafter(shown, -HUGE_VAL), std::nextafter(shown, HUGE_VAL)}) {
    double held = entered;
    if (unit.toSI(held) != 0 || held != number) continue;
    number = entered;
    return true;
  }
  return false;
}

// Of several settings that fit, the one that applies to the object, then the one that the user sees. Of those out of
// sight it is the one that is the user's to give. Null when none fits.
template <class Fits>
Property* findSetting(const std::vector<Property*>& settings, Fits fits) {
  // Tuples compare from the left and false comes before true, so the lowest rank is the best. A
  // valid, visible setting starts with (false, false), a valid hidden one with (false, true), and
  // an invalid one with true, which loses to both.
  const auto rank = [](const Property& setting) {
    const bool isHidden = setting.visibility == zyndata::Visibility::hidden;
    return std::tuple(!setting.valid, isHidden, setting.forceChanged);
  };
  Property* best = nullptr;
  for (Property* setting : settings) {
    // The strict comparison keeps the earlier of two equals, so the order of the list decides
    // between them.
    if (fits(*setting) && (!best || rank(*setting) < rank(*best))) best = setting;
  }
  return best;
}

// A node is known by its serial: its text would be searched among those of all nodes.
std::string heldIn(const Property& cell) {
  std::string text;
  const auto* const choice = dynamic_cast<const zyndata::NodeNameProperty*>(&cell);
  const ZYNSerial node = choice ? choice->getNodeReference().getSerial() : ZYNSerial();
  if (!node.isInvalid()) text = node.makeString();
  if (!choice && cell.hasValue()) cell.getStoredValueString(text);
  return text;
}

std::vector<std::string> textsOfRows(const TableProperty& table) {
  std::vector<std::string> rows;
  // Reading ends at the first blank row or at the end of the table, so blank rows do not count as
  // content.
  for (std::size_t i = 0; const zyndata::TableRow* const cells = table.isBlank(i) ? nullptr : table.getRow(i); ++i) {
    std::string& row = rows.emplace_back(table.getRowKey(i));
    if (!row.empty()) continue;
    // Without a key, the cells stand for the row, each closed by a line break: "Fan" and "3" give
    // "Fan\n3\n", while an empty first cell gives "\n3\n", which starts with the break.
    for (const zyndata::Cell& cell : *cells) row += heldIn(*cell) + '\n';
  }
  return rows;
}

// Whether a row that changed is now like another one that did, or has lost what it was about. What was entered in a row
// leaves it in its place, and a new one stands last.
bool haveMoved(const std::vector<std::string>& shown, const std::vector<std::string>& now) {
  const auto hasChanged = [&](std::size_t i) { return i >= shown.size() || shown[i] != now[i]; };
  const auto isOpen = [](const std::string& row) { return row.starts_with('\n'); };  // its first cell says nothing
  // Fewer rows mean that one was removed. The return also keeps the loop below within `now`, which
  // it reads at each place of `shown`.
  if (now.size() < shown.size()) return true;
  std::set<std::string_view> former;
  for (std::size_t i = 0; i < shown.size(); ++i) {
    if (!hasChanged(i)) continue;
    if (isOpen(now[i]) && !isOpen(shown[i])) return true;
    former.insert(shown[i]);
  }
  for (std::size_t i = 0; i < now.size(); ++i) {
    if (hasChanged(i) && former.contains(now[i])) return true;
  }
  return false;
}

// Keeps the rows when they are shown. Later the number becomes that of the same row, which has to be the only one like
// it if any have moved.
bool findRowAgain(const Property* setting, ShownRows& shown, int& number) {
  const auto* const table = dynamic_cast<const TableProperty*>(setting);
  if (!table) return true;  // it is missed when the change is made
  const std::vector<std::string> now = textsOfRows(*table);
  // The first call takes the snapshot and then compares it with itself, so it succeeds and leaves
  // the number alone.
  if (!shown) shown = now;
  // A negative number becomes a very large one here and leaves by the size check below, as does a
  // row beyond those that were shown. Both keep their number.
  const auto place = static_cast<std::size_t>(number);
  const bool areKnown = !table->getRowKey(0).empty();  // then they do not change
  // With keys, any difference leads to the search; without them, edits in place are accepted and
  // just a move does.
  if (place >= shown->size() || (areKnown ? now == *shown : !haveMoved(*shown, now))) return true;
  const std::string& row = (*shown)[place];
  // The row must be the only one of its text both then and now, or it could be mistaken for its
  // twin. With A, B, C shown, number 2 and B, C now, C is unique in both and the number becomes 1.
  if (std::ranges::count(*shown, row) == 1 && std::ranges::count(now, row) == 1) {
    number = static_cast<int>(std::ranges::find(now, row) - now.begin());
    return true;
  }
  noteChangedSince('"' + std::string(table->key.name) + '"');
  return false;
}

// Null when the table has no such cell.
Property* findCell(const TableProperty& table, int row, int column) {
  // A negative row is caught before the cast, which would turn it into a huge index.
  const zyndata::TableRow* cells = row < 0 ? nullptr : table.getRow(static_cast<std::size_t>(row));
  const bool exists = cells && column >= 0 && static_cast<std::size_t>(column) < cells->size();
  return exists ? (*cells)[static_cast<std::size_t>(column)].get() : nullptr;
}

// Gives the base constructor of the cell argument a property to read even when there is no such
// cell.
const Property& cellOrTable(const TableProperty& table, int row, int column) {
  if (const Property* cell = findCell(table, row, column)) return *cell;
  return table;
}

void appendChangedCells(CommandArguments& arguments, const TableProperty& table) {
  for (int row = 0; const zyndata::TableRow* cells = table.getRow(static_cast<std::size_t>(row)); ++row) {
    for (int column = 0; column < static_cast<int>(cells->size()); ++column) {
      // Each modified cell becomes an argument of its own, so untouched cells are neither logged
      // nor written again later.
      if (!(*cells)[static_cast<std::size_t>(column)]->isModified()) continue;
      append<NewTableValueCommandArgument>(arguments, table, row, column);
    }
  }
}

// What a message can call it; nothing for one that users know by no name.
std::string nameForUsers(const Property& setting) {
  // Keys that end in "STRING" are the ones taken as unknown to users; the empty text keeps them
  // out of the lists of choices.
  return setting.key.name.ends_with("STRING") ? std::string() : std::string(setting.key.name);
}

// Tells which settings there are in place of one that is not, or in which groups those of its name stand. What is out
// of sight, since it has no effect at present, is named when it is likely to be meant.
void noteNoSetting(const std::string& name, const std::string& group, DataSet& dataSet) {
  std::vector<Property*> settings = settingsOf(dataSet);
  // Settings that do not apply, or are there just to be looked at, cannot be what the user should
  // have written.
  std::erase_if(settings, [](const Property* one) { return !one->valid || one->isShownOnly; });
  std::vector<std::string> known, groups;
  for (const Property* const setting : settings) {
    if (setting->key.name == name) groups.emplace_back(setting->key.qualifier);
    const std::string text = nameForUsers(*setting);
    const bool isOffered = setting->visibility == zyndata::Visibility::shown || isLike(name, text);
    // A hidden setting is offered if its name resembles the one given. The search keeps a name
    // that stands in several groups from being listed twice.
    if (isOffered && !text.empty() && std::ranges::find(known, text) == known.end()) known.push_back(text);
  }
  // The name exists, so the group was wrong. If all settings of that name have an empty group, the
  // note says to leave `group_name` out; otherwise it lists the groups.
  if (!groups.empty()) {
    const bool needsNone = std::ranges::all_of(groups, &std::string::empty);
    return note('"' + name + (needsNone ? "\" needs no group_name" : "\" needs one of these as its group_name: ") +
                (needsNone ? "" : listChoices(group, std::move(groups))));
  }
  noteUnknown("there is no setting", name, std::move(known), [&](const std::string& likely) {
    // The names offered were all taken from `settings`, so the search finds one. For a number with
    // a unit the choices described are its units.
    const Property& setting = **std::ranges::find(settings, likely, [](const Property* one) { return one->key.name; });
    const UnitEnum* const unit = unitOf(setting);
    return listNames(choicesOf(unit ? *unit : setting));
  });
}

}  // namespace

SimpleCommandArgument::SimpleCommandArgument(std::string_view name, const XMLNode& element) : CommandArgument(name) {
  std::string text;
  // A missing attribute leaves `text_` without a value, which is not the same as an empty text:
  // the log writes the empty one and leaves out the missing one.
  if (element.getAttribute(name, text)) text_ = std::move(text);
}

void SimpleCommandArgument::provideXMLForLog(XMLNode& command) const {
  if (text_) command.addAttribute(getNameString(), *text_);
}

FilePathCommandArgument::FilePathCommandArgument(std::string_view name, const XMLNode& element, bool mustExist)
    : SimpleCommandArgument(name) {
  if (std::string path; element.getPath(name, path)) text_ = std::move(path);
  makeFull(mustExist);
}

FilePathCommandArgument::FilePathCommandArgument(std::string_view name, const std::string& path, bool mustExist)
    : SimpleCommandArgument(name, path) {
  makeFull(mustExist);
}

void FilePathCommandArgument::makeFull(bool mustExist) {
  // An empty path stays empty. Joined to the script folder it would turn into the folder itself.
  if (!text_ || text_->empty()) return;
  // Joining with `/` drops the folder when the text is an absolute path. From the folder "/jobs",
  // "../parts/a.txt" becomes "/parts/a.txt", while "/data/a.txt" stays as it is.
  const std::filesystem::path full = std::filesystem::absolute(getScriptFolder() / *text_).lexically_normal();
  std::error_code ignored;
  // The overload with an error code does not throw when the file system reports an error; it
  // answers false, and the file counts as missing.
  if (mustExist && !std::filesystem::exists(full, ignored)) {
    note("there is no file \"" + shownPath(full.string()) + '"');
    // Without a value the argument counts as not given, and nothing is written to the log for it.
    text_.reset();
  } else {
    text_ = full.string();
  }
}

void FilePathCommandArgument::provideXMLForLog(XMLNode& command) const {
  if (text_) command.addPath(getNameString(), *text_);
}

NodeNameCommandArgument::NodeNameCommandArgument(const XMLNode& child)
    : CommandArgument(child.getName()), path(child, "node") {}

NodeNameCommandArgument::NodeNameCommandArgument(std::string_view name, const zynguinodes::GuiNode* node)
    : CommandArgument(name), path(node) {}

void NodeNameCommandArgument::provideXMLForLog(XMLNode& command) const {
  // A path that names no node leaves no child in the element, not an empty one.
  if (!path.isEmpty()) path.write(command.addChild(XMLNode(getNameString())), "node");
}

TripletCommandArgument::TripletCommandArgument(const XMLNode& child) : CommandArgument(child.getName()) {
  std::array<double, 3> value{};
  // The three are read before they are judged, and the value is set with all of them or not at
  // all: x and y without z give a note and no value.
  const bool hasX = child.getAttribute("x", value[0]), hasY = child.getAttribute("y", value[1]);
  if (child.getAttribute("z", value[2]) && hasX && hasY)
    value_ = value;
  else
    note('"' + getNameString() + "\" needs the numbers x, y and z");
}

TripletCommandArgument::TripletCommandArgument(std::string_view name, double x, double y, double z)
    : CommandArgument(name), value_{{x, y, z}} {}

// Leaves the caller's `value` as it was when there is none, so a default put there beforehand
// survives.
bool TripletCommandArgument::getValue(std::array<double, 3>& value) const {
  if (value_) value = *value_;
  return value_.has_value();
}

void TripletCommandArgument::provideXMLForLog(XMLNode& command) const {
  if (!value_) return;
  XMLNode& child = command.addChild(XMLNode(getNameString()));
  child.addAttribute("x", (*value_)[0]);
  child.addAttribute("y", (*value_)[1]);
  child.addAttribute("z", (*value_)[2]);
}

NewValueCommandArgument::NewValueCommandArgument(const Property& property, std::string_view name)
    : CommandArgument(name), property_(property.key.name), group_(property.key.qualifier), madeFrom_(&property) {
  // A number is handled apart from other kinds, because it has to be written in a unit and so that
  // reading it back gives the same number.
  const auto* number = dynamic_cast<const Value<double>*>(&property);
  if (!number) {
    property.getValueString(value_, &count_);
    const auto* const attachment = dynamic_cast<const AttachmentProperty*>(&property);
    if (attachment && attachment->getAttachment() && !attachment->inherited) {
      // Keeps a copy of the chosen attachment itself, since its name may change before the command
      // has its turn. `nameChosen` then asks the copy for the current name.
      chosen_ = std::make_unique<AttachmentProperty>(*attachment);
    }
    return;
  }
  double value = number->value;
  const UnitEnum* const unit = unitOf(property);
  if (unit && unit->state == zyndata::ValueState::mixed) {  // each object takes the number in its own
    value = shownExactly(value, *unit);
  } else if (unit) {
    const auto& units = unit->getValueList();
    // If some shown number gives back exactly the held one, it is written in the setting's own
    // unit. If not, `value` is still the held number and goes with the first unit of the list.
    const unsigned index = showExactly(value, *unit) ? unit->getUnitIndex() : 0;
    if (index < units.size()) unit_ = units[index].name;
  }
  value_ = textOf(value);  // to the last digit
}

NewValueCommandArgument::NewValueCommandArgument(std::string_view name) : CommandArgument(name) {}

NewValueCommandArgument::~NewValueCommandArgument() = default;

template <class Argument>
std::unique_ptr<Argument> NewValueCommandArgument::readFrom(const XMLNode& element, std::string_view name) {
  const XMLNode* source;
  {
    const OptionalLookups optional;
    // The values may stand in a child of this name or on the element itself. The block ends the
    // optional lookups before `read` asks for the attributes that are required.
    source = element.getChild(name);
  }
  std::unique_ptr<Argument> argument(new Argument(name));
  return argument->read(source ? *source : element) ? std::move(argument) : nullptr;
}

std::unique_ptr<NewValueCommandArgument> NewValueCommandArgument::constructFromXML(const XMLNode& element,
                                                                                   std::string_view name) {
  return readFrom<NewValueCommandArgument>(element, name);
}

// Does not return null: an incomplete element still gives an argument, so that the command can
// fail on it instead of passing over it.
std::unique_ptr<NewValueCommandArgument> NewValueCommandArgument::constructFromChild(const XMLNode& newValue) {
  const OptionalLookups optional;
  std::string text;
  // Either of the two marks the element as meant for a table cell, so that one given without the
  // other is noted as missing.
  const bool isForCell = newValue.getAttribute("row", text) || newValue.getAttribute("column", text);
  std::unique_ptr<NewValueCommandArgument> argument;
  if (isForCell)
    argument.reset(new NewTableValueCommandArgument(newValue.getName()));
  else
    argument.reset(new NewValueCommandArgument(newValue.getName()));
  if (argument->read(newValue)) return argument;

  constexpr std::string_view needed[] = {"property_name", "new_value", "row", "column"};
  // The table is ordered so that the first two names apply to any setting and all four to a cell.
  // Each missing one gets its own note.
  for (const std::string_view name : std::span(needed).first(isForCell ? 4 : 2)) {
    if (!newValue.getAttribute(name, text)) note("no attribute \"" + std::string(name) + '"');
  }
  // Replaced by a fresh argument with an empty property name. `applyNewValues` takes that as
  // incomplete and fails without a second note.
  argument.reset(new NewValueCommandArgument(newValue.getName()));
  return argument;
}

bool NewValueCommandArgument::read(const XMLNode& element) {
  {
    const OptionalLookups optional;
    element.getAttribute("group_name", group_);
    element.getAttribute("unit", unit_);
    // Remembers that a count was given, even a count of 0: whoever gives one knows that several
    // choices share the name.
    isCounted_ = element.getAttribute("count", count_);
    if (unsigned place; element.getAttribute(propertyCount, place)) place_ = place;
  }
  // Read into a variable first, so that `new_value` is looked up even when the property name is
  // missing.
  const bool hasProperty = element.getAttribute("property_name", property_);
  return element.getAttribute("new_value", value_) && hasProperty;
}

void NewValueCommandArgument::provideXMLForLog(XMLNode& command) const {
  // The values go where they are expected on reading: on the command's own element, or in a child
  // with the argument's name.
  write(isOnCommand_ ? command : command.addChild(XMLNode(getNameString())));
}

void NewValueCommandArgument::write(XMLNode& element) const {
  element.addAttribute("property_name", property_);
  if (!group_.empty()) element.addAttribute("group_name", group_);
  if (place_) element.addAttribute(propertyCount, *place_);
  element.addAttribute("new_value", value_);
  if (!unit_.empty()) element.addAttribute("unit", unit_);
  if (count_ > 0) element.addAttribute("count", count_);
}

bool NewValueCommandArgument::isFor(const Property& property) const {
  return property.key.name == property_ && property.key.qualifier == group_;
}

// A place is needed only when the ordinary lookup would find a different setting. It is the number
// of settings of the same name and group that stand before the one meant: the second of three gets
// place 1.
void NewValueCommandArgument::tellApart(const std::vector<Property*>& settings) {
  if (!madeFrom_ || findIn(settings) == madeFrom_) return;
  unsigned before = 0;
  for (const Property* const setting : settings) {
    if (setting == madeFrom_) place_ = before;
    if (isFor(*setting)) ++before;
  }
}

Property* NewValueCommandArgument::findIn(const std::vector<Property*>& settings) const {
  const auto isNamed = [this](const Property& property) { return isFor(property); };
  if (!place_) return findSetting(settings, isNamed);
  unsigned before = 0;
  // The name is tested first, so `before` counts matching settings alone. With place 1, the first
  // match is passed over and the second is taken.
  const auto isMeant = [&](const Property* setting) { return isNamed(*setting) && before++ == *place_; };
  const auto found = std::ranges::find_if(settings, isMeant);
  return found == settings.end() ? nullptr : *found;
}

void NewValueCommandArgument::noteNotIn(DataSet& dataSet) const {
  // The text is built once for each type of data set and then repeated, since a command may apply
  // the same argument to many of them.
  std::string& text = absences_[typeid(dataSet)];
  if (text.empty()) {
    // Catches the note that `noteNoSetting` makes, so that its text can be kept. It has to be gone
    // again before `note` is called below, or the text would end up here.
    const NotesApart made;
    noteNoSetting(property_, group_, dataSet);
    text = made.texts.front();
  }
  note(text);
}

// Once for all data sets to which the command applies it.
bool NewValueCommandArgument::nameChosen(const Property& property) const {
  // Marked as done before the work, so later data sets get the text that was settled for the first
  // one.
  if (std::exchange(isNamed_, true)) return true;
  if (!chosen_) {
    const std::string given = value_;
    if (newValuePreProcessor) newValuePreProcessor->preProcessNewValue(property, value_, count_);
    // A value that the preprocessor has rewritten counts as exact, so `noteNamesake` does not warn
    // about others of the same name.
    isCounted_ = isCounted_ || count_ > 0 || value_ != given;  // an id means one alone
  } else if (chosen_->getAttachment()) {
    chosen_->getValueString(value_, &count_);
  } else {
    note('"' + value_ + "\" is not there any more");
    // Taken back, so the next data set is refused as well and does not get the outdated name.
    isNamed_ = false;
  }
  return isNamed_;
}

bool NewValueCommandArgument::applyTo(Property& property) const {
  // The checks come before anything is written, so a refusal here leaves the setting as it was.
  if (!canChange(property, property_) || !nameChosen(property)) return false;
  const std::unique_ptr<Property> before = property.clone();
  // The value is copied explicitly and the outcome remembered: restoring from a clone that did not
  // take the value would put a wrong one into the setting.
  const bool isKept = before && before->copyValue(property);  // some kinds are cloned without their value
  if (enter(property, value_, count_, unit_)) {
    noteNamesake(before.get());
    return true;
  }
  // A failed entry may have changed part of the setting, so the former value is put back.
  if (isKept) property.copyValue(*before);
  // The more exact reason goes first; the general refusal is noted only if too few choices of the
  // name was not the cause. A null clone is fine here, as the cast in the helper then gives null.
  if (!noteFewerNamed(before.get())) noteRefusal(property, property_, value_, unit_);
  return false;
}

// Of several choices of one name it is the first, which the user may not know. A window has shown them all.
void NewValueCommandArgument::noteNamesake(Property* choice) const {
  if (madeFrom_ || isCounted_ || !dynamic_cast<zyndata::AbstractNameChoiceProperty*>(choice)) return;
  // Places count from 0, so if place 1 is accepted there are at least two of that name. The trial
  // is made on the clone and does not touch the real setting.
  if (choice->setValueFromString(value_, 1)) noteFirstOfSeveral(value_);
}

bool NewValueCommandArgument::noteFewerNamed(Property* choice) const {
  if (!isCounted_ || !dynamic_cast<zyndata::AbstractNameChoiceProperty*>(choice)) return false;
  // Counts the choices by trying places from 0 on. With two of the name and a count of 3, places 0
  // and 1 are accepted and 2 is not, which leaves 2.
  unsigned there = 0;
  while (there <= count_ && choice->setValueFromString(value_, there)) ++there;
  // With none there, the name itself is unknown; with more than `count_` there, the wanted one
  // exists. In both cases the entry failed for another reason.
  if (there == 0 || there > count_) return false;
  zynscript::noteFewerNamed(value_, there);
  return true;
}

void NewValueCommandArgument::setPreProcessorInterface(NewValuePreProcessorInterface* preProcessor) {
  // Holds for the calling thread until it is set again; null turns the preprocessing off.
  newValuePreProcessor = preProcessor;
}

NewValuePreProcessorInterface* NewValueCommandArgument::getPreProcessorInterface() { return newValuePreProcessor; }

NewTableValueCommandArgument::NewTableValueCommandArgument(const TableProperty& table, int row, int column)
    : NewValueCommandArgument(cellOrTable(table, row, column), "new_value"), row_(row), column_(column) {
  // The base has read value and unit from the cell, but the cell is found through its table. So
  // the name, the group and the setting that `tellApart` looks for are replaced by the table's.
  property_ = table.key.name;
  group_ = table.key.qualifier;
  madeFrom_ = &table;
}

std::unique_ptr<NewTableValueCommandArgument> NewTableValueCommandArgument::constructFromXML(const XMLNode& element,
                                                                                             std::string_view name) {
  return readFrom<NewTableValueCommandArgument>(element, name);
}

bool NewTableValueCommandArgument::read(const XMLNode& element) {
  // Both are read before the base reads the rest, so one missing attribute does not keep the
  // others from being looked up.
  const bool hasRow = element.getAttribute("row", row_), hasColumn = element.getAttribute("column", column_);
  return NewValueCommandArgument::read(element) && hasRow && hasColumn;
}

void NewTableValueCommandArgument::write(XMLNode& element) const {
  NewValueCommandArgument::write(element);
  element.addAttribute("row", row_);
  element.addAttribute("column", column_);
}

bool NewTableValueCommandArgument::applyTo(Property& property) const {
  auto* table = dynamic_cast<TableProperty*>(&property);
  Property* cell = table ? findCell(*table, row_, column_) : nullptr;
  if (!cell || !table->valid) {
    std::string columns;
    // Builds the hint for the note, with columns numbered from 0 as the script gives them: ": it
    // has 4 rows with 0 Time, 1 Power". For a setting that is no table it stays empty.
    for (int column = 0; table && column < static_cast<int>(table->getColumns().size()); ++column) {
      const std::string name(table->getColumns()[static_cast<std::size_t>(column)].getName());
      columns.append(column == 0 ? ": it has " + std::to_string(table->getNumberOfRows()) + " rows with " : ", ");
      columns.append(textOf(column)).append(" " + name);
    }
    note('"' + property_ + "\" has no cell in row " + textOf(row_) + ", column " + textOf(column_) + columns);
    return false;
  }
  // The table has to allow the change as well as the cell, and is asked first.
  if (!canChange(*table, property_) || !NewValueCommandArgument::applyTo(*cell)) return false;
  // Told after the cell has taken the value, so a refused one does not mark the row.
  table->modifyRow(static_cast<std::size_t>(row_));
  return true;
}

bool NewTableValueCommandArgument::findAgain(const std::vector<Property*>& settings) {
  return findRowAgain(findIn(settings), shownRows_, row_);
}

bool RowCommandArgument::findAgain(const std::vector<Property*>& settings) {
  const auto isMeant = [this](const Property& setting) { return setting.key.name == table_; };
  const bool isFound = findRowAgain(findSetting(settings, isMeant), shownRows_, row_);
  // The number is held as text for the log, so the text has to follow when the row has moved.
  text_ = textOf(row_);
  return isFound;
}

bool findAgain(const CommandArguments& arguments, const std::vector<Property*>& settings) {
  // Stops at the first argument that is lost, so the user gets one note and not one for each.
  return std::ranges::all_of(arguments, [&](const auto& argument) { return argument->findAgain(settings); });
}

void noteChangedSince(const std::string& what) { note(what + " changed while this edit had to wait: make it again"); }

const SimpleCommandArgument* findArgument(const CommandArguments& arguments, std::string_view name) {
  for (const auto& argument : arguments) {
    if (argument->getNameString() != name) continue;
    const auto* simple = dynamic_cast<const SimpleCommandArgument*>(argument.get());
    // An argument of the right name but without a value is passed over, and the search goes on to
    // the next of that name.
    if (simple && simple->hasValue()) return simple;
  }
  return nullptr;
}

bool readArgument(const CommandArguments& arguments, std::string_view name, std::array<double, 3>& value) {
  for (const auto& argument : arguments) {
    const auto* const triplet = dynamic_cast<const TripletCommandArgument*>(argument.get());
    // The first triplet of the name decides, even when it was incomplete and has no value.
    if (triplet && triplet->getNameString() == name) return triplet->getValue(value);
  }
  return false;
}

void xmlToArguments(CommandArguments& arguments, const XMLNode& element) {
  for (const XMLNode* child : element.getChildren({"new_value"})) {
    arguments.push_back(NewValueCommandArgument::constructFromChild(*child));
  }
}

bool geometryXMLToCommandArguments(const XMLNode& element, CommandArguments& arguments) {
  const auto names = element.getChildren({"geometry_name", "source_geometry", "new_parent"});
  for (const XMLNode* const name : names) append<NodeNameCommandArgument>(arguments, *name);
  // False tells that the element names no geometry at all.
  // `geometryXMLOrSelectionToCommandArguments` relies on this to look further.
  return !names.empty();
}

bool tripletXMLToCommandArguments(const XMLNode& element, std::string_view name, CommandArguments& arguments) {
  std::unique_ptr<TripletCommandArgument> last;
  // Of several the last one counts, but each is constructed, so each incomplete one is noted. An
  // incomplete last one is still handed on, and `readArgument` then answers false for it.
  for (const XMLNode* child : element.getChildren({name})) last = std::make_unique<TripletCommandArgument>(*child);
  if (!last) return false;
  arguments.push_back(std::move(last));
  return true;
}

bool geometryXMLOrSelectionToCommandArguments(const XMLNode& element, CommandArguments& arguments) {
  // An element without any children means the selection. One with other children but no geometry
  // is refused, because something was named that does not fit.
  return geometryXMLToCommandArguments(element, arguments) || element.getChildren().empty();
}

// A table is split into its modified cells, while any other property is taken whole, whether
// modified or not. Callers that want just the changes filter beforehand, as `dataSetToArguments`
// does.
void propertiesToArguments(CommandArguments& arguments, const std::vector<Property*>& properties) {
  for (const Property* property : properties) {
    if (const auto* table = dynamic_cast<const TableProperty*>(property)) {
      appendChangedCells(arguments, *table);
    } else {
      append<NewValueCommandArgument>(arguments, *property, "new_value");
    }
  }
}

std::vector<Property*> settingsOf(DataSet& dataSet) {
  std::vector<Property*> settings;
  dataSet.getProperties(settings);
  PropertySheet sheet;
  dataSet.fillPropertySheet(sheet);
  // A sorted copy serves the search, while `settings` keeps its order: the places that `tellApart`
  // counts depend on it. Settings found on the sheet alone come after the data set's own.
  std::vector<Property*> known = settings;
  std::ranges::sort(known);
  for (Property* setting : settingsOn(&sheet)) {
    if (!std::ranges::binary_search(known, setting)) settings.push_back(setting);
  }
  return settings;
}

bool dataSetToArguments(CommandArguments& arguments, DataSet& dataSet) {
  const std::vector<Property*> settings = settingsOf(dataSet);
  bool isChanged = false;
  for (Property* const setting : settings) {
    if (!setting->isModified()) continue;
    // Set even when a modified table yields no cell, so the result says whether something was
    // edited and not whether arguments were added.
    isChanged = true;
    const std::size_t first = arguments.size();
    propertiesToArguments(arguments, {setting});
    for (std::size_t i = first; i < arguments.size(); ++i) {
      // The cast holds because `propertiesToArguments` appends nothing but new-value arguments,
      // and the loop starts at the first one it added.
      static_cast<NewValueCommandArgument&>(*arguments[i]).tellApart(settings);
    }
  }
  return isChanged;
}

bool argumentsTodataSet(const CommandArguments& arguments, DataSet& dataSet) {
  return applyNewValues(newValuesAmong(arguments), dataSet);
}

// The pointers still belong to `arguments`, which has to outlive the list.
NewValues newValuesAmong(const CommandArguments& arguments) {
  NewValues newValues;
  for (const auto& argument : arguments) {
    const auto* const newValue = dynamic_cast<const NewValueCommandArgument*>(argument.get());
    if (newValue) newValues.push_back(newValue);
  }
  return newValues;
}

// Goes on after a refusal, so each value that does not fit gets its note in one run. True means
// that all were taken, which includes an empty list.
bool applyNewValues(const NewValues& newValues, DataSet& dataSet) {
  std::vector<Property*> settings;
  dataSet.getProperties(settings);
  bool allTaken = true, anyTaken = false;
  const auto apply = [&](const NewValueCommandArgument& newValue, Property& setting) {
    const bool isTaken = newValue.applyTo(setting);
    allTaken = allTaken && isTaken, anyTaken = anyTaken || isTaken;
  };
  std::vector<std::pair<const NewValueCommandArgument*, Property*>> readOnly;
  for (const auto* newValue : newValues) {
    Property* setting = newValue->findIn(settings);
    if (!setting || !setting->valid) {  // it may stand on the sheet alone, or what came before has let it apply
      // Collected anew, because entering a value can make other settings apply. The longer list
      // then serves the values that follow too.
      settings = settingsOf(dataSet);
      setting = newValue->findIn(settings);
    }
    if (setting && !setting->valid) setting = nullptr;
    if (setting && setting->visibility == zyndata::Visibility::readOnly) {
      // Put off until the others are in, since one of them may be what makes this setting
      // editable.
      readOnly.emplace_back(newValue, setting);
    } else if (setting) {
      apply(*newValue, *setting);
    } else {
      allTaken = false;
      // Fails like an unknown setting, but without a second note.
      const bool isIncomplete = newValue->getPropertyName().empty();  // which was noted when it was read
      if (!isIncomplete) newValue->noteNotIn(dataSet);
    }
  }
  for (const auto& [newValue, setting] : readOnly) {
    if (anyTaken) setting->visibility = zyndata::Visibility::shown;  // by what the others have changed, it may be
    apply(*newValue, *setting);
  }
  return allTaken;
}

double shownExactly(double held, const UnitEnum& unit) {
  double shown = held;
  // A failed `showExactly` leaves the number as it was, so the plain conversion starts from the
  // held one.
  if (!showExactly(shown, unit)) unit.fromSI(shown);
  return shown;
}

// Looks at the name alone: of settings in several groups, `findSetting` picks the best by its
// ranking.
Property* getPropertyFromName(const PropertySheet* sheet, std::string_view name) {
  return findSetting(settingsOn(sheet), [name](const Property& setting) { return setting.key.name == name; });
}

std::vector<Property*> settingsOn(const PropertySheet* sheet) {
  std::vector<Property*> settings;
  // A null sheet gives an empty list, so the lookups built on this find nothing and need no test
  // of their own.
  if (!sheet) return settings;
  std::vector<zyndata::LogicalGroup*> groups;
  sheet->getGroups(groups);
  for (const auto* group : groups) group->collectMembers(settings);
  return settings;
}

Property* findOnSheet(const PropertySheet* sheet, std::string_view name, const std::string& kind, IsOfKind isOfKind) {
  Property* const found = getPropertyFromName(sheet, name);
  // A setting of the right name but another kind counts as not found, and the note lists the names
  // of the kind that was asked for.
  if (found && isOfKind(*found)) return found;
  std::vector<std::string> known;
  for (const Property* const setting : settingsOn(sheet)) {
    if (isOfKind(*setting)) known.emplace_back(setting->key.name);
  }
  // Sorted first, because `unique` drops equal names only where they are neighbours.
  std::ranges::sort(known);
  known.erase(std::unique(known.begin(), known.end()), known.end());
  noteUnknown("no " + kind + " is named", name, std::move(known));
  return nullptr;
}

}  // namespace zynscript
