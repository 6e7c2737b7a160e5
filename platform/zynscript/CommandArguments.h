// The kinds of command arguments, and the functions that turn elements and settings into arguments and back. How
// the text of one gets into a setting, and why not, stands in SettingEntry.h.
#pragma once

#include <array>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <utility>
#include <vector>

#include "zynscript/Command.h"
#include "zynscript/NodePath.h"

namespace zyndata {
class AttachmentProperty;
class DataSet;
class Property;
class PropertySheet;
class TableProperty;
class UnitEnum;
}  // namespace zyndata

namespace zynscript {

// One value, written as an attribute of the command's element.
class SimpleCommandArgument : public CommandArgument {
 public:
  // Takes the element's attribute of that name. Without one, the argument has no value and writes nothing. Any text
  // will do: a maker that needs a number asks the element for it as well, so that no other text is passed over.
  SimpleCommandArgument(std::string_view name, const XMLNode& element);
  template <class T>  // text, int, double or bool
  SimpleCommandArgument(std::string_view name, const T& value) : CommandArgument(name), text_(textOf(value)) {}

  bool hasValue() const { return text_.has_value(); }
  std::string getArgumentValue() const { return text_.value_or(std::string()); }
  void provideXMLForLog(XMLNode& command) const override;

 protected:
  explicit SimpleCommandArgument(std::string_view name) : CommandArgument(name) {}  // without a value

  std::optional<std::string> text_;
};

// The path of a file or directory, in UTF-8 and made full: a relative one starts at the folder of the running script.
class FilePathCommandArgument : public SimpleCommandArgument {
 public:
  // With `mustExist`, a path that leads nowhere counts as absent.
  FilePathCommandArgument(std::string_view name, const XMLNode& element, bool mustExist);
  FilePathCommandArgument(std::string_view name, const std::string& path, bool mustExist);

  void provideXMLForLog(XMLNode& command) const override;

 private:
  void makeFull(bool mustExist);
};

// A geometry node, by its path. The argument's name is that of its element, such as "geometry_name".
class NodeNameCommandArgument : public CommandArgument {
 public:
  explicit NodeNameCommandArgument(const XMLNode& child);
  NodeNameCommandArgument(std::string_view name, const zynguinodes::GuiNode* node);  // a null node writes nothing

  void provideXMLForLog(XMLNode& command) const override;

  const NodePath path;
};

// Three numbers, written as a child of the argument's name with the attributes x, y and z.
class TripletCommandArgument : public CommandArgument {
 public:
  explicit TripletCommandArgument(const XMLNode& child);
  TripletCommandArgument(std::string_view name, double x, double y, double z);

  // False when the element lacked one of them.
  bool getValue(std::array<double, 3>& value) const;
  void provideXMLForLog(XMLNode& command) const override;

 private:
  std::optional<std::array<double, 3>> value_;
};

// Asked about every new value before it is applied: a script may call an attribute by another name than it has now.
class NewValuePreProcessorInterface {
 public:
  // May replace the text, and the number of equal names before the one that is meant.
  virtual bool preProcessNewValue(const zyndata::Property& property, std::string& value, unsigned& index) = 0;

 protected:
  ~NewValuePreProcessorInterface() = default;
};

// A setting and its new value:
//   property_name="pitch" group_name="first" new_value="20" unit="mm"
// on the command's own element, or on a child "new_value" of it. `group_name` is the setting's qualifier, `count` tells
// equal names of the chosen thing apart, and `unit` is the one in which the number stands, whatever is shown now. Where
// several pages have a setting of that name, `property_count` says how many stand before the one that is meant.
//
// An attribute that is chosen is named as it is called when the command begins: it may have got another name since a
// window chose it, and a script may call it as it likes.
class NewValueCommandArgument : public CommandArgument {
 public:
  // Keeps the value at once: the data set may be gone when it is logged.
  NewValueCommandArgument(const zyndata::Property& property, std::string_view name);
  ~NewValueCommandArgument() override;
  // Reads the child of that name, or the element itself when it has none. Null when there is no new value.
  static std::unique_ptr<NewValueCommandArgument> constructFromXML(const XMLNode& element, std::string_view name);
  // Reads one of several children "new_value", which is for a cell when it has a row or a column. Never null: no
  // setting takes one that lacks something, so its command fails.
  static std::unique_ptr<NewValueCommandArgument> constructFromChild(const XMLNode& newValue);

  // Writes the value on the command's own element.
  void setSingleXMLNodeMode() { isOnCommand_ = true; }
  void provideXMLForLog(XMLNode& command) const override;

  // Sees to it that the setting from which the argument was made, which is one of these, is found among them again.
  void tellApart(const std::vector<zyndata::Property*>& settings);
  zyndata::Property* findIn(const std::vector<zyndata::Property*>& settings) const;  // or null

  void noteNotIn(zyndata::DataSet& dataSet) const;  // what there is in place of a setting that `findIn` has not found

  void setText(std::string text) { value_ = std::move(text); }

  const std::string& getPropertyName() const { return property_; }
  bool isFor(const zyndata::Property& property) const;
  // Changes the setting as a user would. False: it does not apply or refuses the value, and is as it was.
  virtual bool applyTo(zyndata::Property& property) const;

  static void setPreProcessorInterface(NewValuePreProcessorInterface* preProcessor);
  static NewValuePreProcessorInterface* getPreProcessorInterface();

 protected:
  explicit NewValueCommandArgument(std::string_view name);
  // `element` has the attributes shown above. False: it lacks one that is needed.
  virtual bool read(const XMLNode& element);
  virtual void write(XMLNode& element) const;
  template <class Argument>
  static std::unique_ptr<Argument> readFrom(const XMLNode& element, std::string_view name);

  std::string property_, group_;
  std::optional<unsigned> place_;                // among those of its name; none: the one that a user means first
  const zyndata::Property* madeFrom_ = nullptr;  // only compared, since it may be gone

 private:
  void noteNamesake(zyndata::Property* choice) const;
  bool noteFewerNamed(zyndata::Property* choice) const;      // false: that is not why the choice is refused
  bool nameChosen(const zyndata::Property& property) const;  // false, with a note: it is gone

  mutable std::string value_;
  std::string unit_;
  mutable unsigned count_ = 0;
  mutable bool isCounted_ = false;  // else a script means the first one of a name, and may not know of others
  mutable bool isNamed_ = false;
  mutable std::map<std::type_index, std::string> absences_;    // what was noted of the data sets of a class
  std::unique_ptr<const zyndata::AttachmentProperty> chosen_;  // by a window
  bool isOnCommand_ = false;
};

// The rows of a table as a window has shown them to an edit that waits, each as the texts that it holds.
using ShownRows = std::optional<std::vector<std::string>>;

// The new value of one cell of a table, with its place; both count from 0:
//   property_name="resistanceTable" new_value="20" unit="K/W" row="2" column="1"
class NewTableValueCommandArgument : public NewValueCommandArgument {
 public:
  // A place outside the table gives an argument that no table takes.
  NewTableValueCommandArgument(const zyndata::TableProperty& table, int row, int column);
  static std::unique_ptr<NewTableValueCommandArgument> constructFromXML(const XMLNode& element,
                                                                        std::string_view name = "new_value");

  // Changes the cell, and records the change of its row in the table.
  bool applyTo(zyndata::Property& table) const override;
  bool findAgain(const std::vector<zyndata::Property*>& settings) override;

 protected:
  bool read(const XMLNode& element) override;
  void write(XMLNode& element) const override;

 private:
  friend class NewValueCommandArgument;
  using NewValueCommandArgument::NewValueCommandArgument;

  int row_ = 0, column_ = 0;
  ShownRows shownRows_;
};

// The row that a window has changed in a table of that name, as an attribute of the command's element.
class RowCommandArgument : public SimpleCommandArgument {
 public:
  RowCommandArgument(std::string_view name, std::string_view table, int row)
      : SimpleCommandArgument(name, row), table_(table), row_(row) {}
  bool findAgain(const std::vector<zyndata::Property*>& settings) override;

 private:
  std::string_view table_;  // a key
  int row_;
  ShownRows shownRows_;
};

// append<SimpleCommandArgument>(arguments, "row", 3)
template <class Argument, class... From>
Argument& append(CommandArguments& arguments, From&&... from) {
  return static_cast<Argument&>(*arguments.emplace_back(std::make_unique<Argument>(std::forward<From>(from)...)));
}

// What each of them answers.
bool findAgain(const CommandArguments& arguments, const std::vector<zyndata::Property*>& settings);
// Why an edit that had to wait is refused.
void noteChangedSince(const std::string& what);

// The text of the first simple argument of that name, or null.
const SimpleCommandArgument* findArgument(const CommandArguments& arguments, std::string_view name);

// Reads a text, path, int, double or bool; false, with the value as before, when there is none.
template <class T>
bool readArgument(const CommandArguments& arguments, std::string_view name, T& value) {
  const SimpleCommandArgument* argument = findArgument(arguments, name);
  if (!argument) return false;
  const std::string text = argument->getArgumentValue();
  if (readValue(text, value)) return true;
  note('"' + std::string(name) + "\" cannot be \"" + text + '"');
  return false;
}

// The same for a triplet; false also when a number of it is missing.
bool readArgument(const CommandArguments& arguments, std::string_view name, std::array<double, 3>& value);

// Append one argument for each child "new_value", also for one that is incomplete.
void xmlToArguments(CommandArguments& arguments, const XMLNode& element);
// And for each node that is named as "geometry_name", "source_geometry" or "new_parent". False: none is, so there is
// nothing that the element is about, and it makes no command.
bool geometryXMLToCommandArguments(const XMLNode& element, CommandArguments& arguments);
// The same for a command that acts on the selection where its element has no children.
bool geometryXMLOrSelectionToCommandArguments(const XMLNode& element, CommandArguments& arguments);
// Appends the last child of that name as a triplet. False: there is none.
bool tripletXMLToCommandArguments(const XMLNode& element, std::string_view name, CommandArguments& arguments);
void propertiesToArguments(CommandArguments& arguments, const std::vector<zyndata::Property*>& properties);

// All settings of a data set: its own, and those that stand on its sheet alone.
std::vector<zyndata::Property*> settingsOf(zyndata::DataSet& dataSet);
// Appends a new value for every changed setting, of a table for every changed cell. False: there is none.
bool dataSetToArguments(CommandArguments& arguments, zyndata::DataSet& dataSet);
// Applies the new values in their order, also to settings that are hidden. Those that were only shown come last: what
// the others changed may let the user change them too. False: one was not found, does not apply or was refused; the
// others are applied nevertheless.
bool argumentsTodataSet(const CommandArguments& arguments, zyndata::DataSet& dataSet);
// The same in two steps, for a command with many data sets: its arguments name every node.
using NewValues = std::vector<const NewValueCommandArgument*>;
NewValues newValuesAmong(const CommandArguments& arguments);
bool applyNewValues(const NewValues& newValues, zyndata::DataSet& dataSet);

// A held number in a unit: the one that gives exactly the held one when it is entered, where there is one.
double shownExactly(double held, const zyndata::UnitEnum& unit);

// Null when the sheet has no setting of that name.
zyndata::Property* getPropertyFromName(const zyndata::PropertySheet* sheet, std::string_view name);
std::vector<zyndata::Property*> settingsOn(const zyndata::PropertySheet* sheet);  // null: none

// Of one class of settings, such as tables, which a note calls `kind`. It names those that there are in place of one
// that is not: then the answer is null.
using IsOfKind = bool (*)(const zyndata::Property& setting);
zyndata::Property* findOnSheet(const zyndata::PropertySheet* sheet, std::string_view name, const std::string& kind,
                               IsOfKind isOfKind);
template <class Setting>
Setting* findOnSheet(const zyndata::PropertySheet* sheet, std::string_view name, const std::string& kind) {
  const IsOfKind isOfKind = [](const auto& setting) { return dynamic_cast<const Setting*>(&setting) != nullptr; };
  return dynamic_cast<Setting*>(findOnSheet(sheet, name, kind, isOfKind));
}

}  // namespace zynscript
