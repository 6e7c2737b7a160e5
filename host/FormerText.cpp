/*
 * Reads elements whose fields are written in words and whose rows are elements of their own, by
 * bringing them into the names and tables that the record and value readers take. Transients,
 * controls and sources are rebuilt as a new element by renewed. Attributes and objects can also be
 * read through a data set, by readFormerValues, and the project's times and settings have a
 * function each. Values read through data sets are applied as an undo would be.
 */
#include "FormerText.h"

#include <algorithm>
#include <cctype>

#include "RecordElements.h"
#include "commands/SettingsDataSetCommands.h"
#include "data/DataChangeRecord.h"
#include "datasets/AttributeDataSet.h"
#include "project/operations/GeometryTypes.h"

using zyncmd::SettingsBlock;
using zyndata::LocationDataSet;
using zyndata::Property;
using zynscript::XMLError;
using zynscript::XMLNode;

namespace {

// Records, whose fields were written in words: "time_unit" for `timeUnit`, or under a name of their own.

constexpr struct {
  std::string_view word, field;
} names[] = {{"lowest_temperature", "minTemperature"}, {"highest_temperature", "maxTemperature"}};

// Names from the list above go first, so "lowest_temperature" becomes "minTemperature". Otherwise
// each underscore goes and the letter after it is raised: "per_volume_unit" becomes
// "perVolumeUnit".
std::string fieldOf(std::string_view word) {
  const auto* const known = std::ranges::find_if(names, [word](const auto& name) { return name.word == word; });
  if (known != std::end(names)) return std::string(known->field);
  std::string field;
  for (std::size_t i = 0; i < word.size(); ++i) {
    // An underscore at the very end has no letter to raise and is kept.
    const bool isNext = word[i] == '_' && i + 1 < word.size();
    field += isNext ? static_cast<char>(std::toupper(word[++i])) : word[i];
  }
  return field;
}

XMLNode rowOf(const XMLNode& element, std::string_view inside = "") {
  XMLNode row("row");
  for (const auto& [word, text, isUTF8] : element.getAttributes()) {
    // These two keep their word and get no prefix. With "values." as prefix, "start_time" becomes
    // "values.startTime", but "name" stays "name".
    const bool isIdentity = word == "name" || word == "transient";
    row.addAttribute(isIdentity ? word : std::string(inside) + fieldOf(word), text);
  }
  return row;
}

XMLNode& addTable(XMLNode& element, std::string_view name) {
  XMLNode& table = element.addChild(XMLNode("table"));
  table.addAttribute("name", name);
  return table;
}

void addCurve(XMLNode& element, const XMLNode& stored, std::string_view word, std::string_view name) {
  const XMLNode* const curve = stored.getChild(word);
  // A curve that was not stored gives no table at all, rather than an empty one.
  if (!curve) return;
  XMLNode& table = addTable(element, name);
  for (const XMLNode* const point : curve->getChildren({"point"})) table.addChild(rowOf(*point));
}

void addTransient(XMLNode& element, const XMLNode& stored) {
  addCurve(element, stored, "over_time", "overTime");
  addCurve(element, stored, "rising_temperature", "risingTemperature");
  addCurve(element, stored, "falling_temperature", "fallingTemperature");
  // Unlike the curves, this table is added even when there are no functions.
  XMLNode& functions = addTable(element, "functions");
  for (const XMLNode* const function : stored.getChildren({"function"})) functions.addChild(rowOf(*function));
}

void addControl(XMLNode& element, const XMLNode& stored) {
  // One walk fills both tables, so they are built apart and added when complete. The points inside
  // a frequency become rows of the second table and repeat its key, which is what ties them to it:
  // a curve of two points under key 3 gives two rows with key 3.
  XMLNode frequencies("table"), powers("table");
  frequencies.addAttribute("name", "frequencies");
  powers.addAttribute("name", "powers");
  for (const XMLNode* const frequency : stored.getChildren({"frequency_entry"})) {
    frequencies.addChild(rowOf(*frequency));
    std::string key;
    frequency->getAttribute("key", key);
    const XMLNode* const curve = frequency->getChild("power");
    // Such a frequency has its row already and merely gets no powers.
    if (!curve) continue;
    for (const XMLNode* const point : curve->getChildren({"point"})) {
      std::string x, y;
      point->getAttribute("x", x);
      point->getAttribute("y", y);
      XMLNode& power = powers.addChild(XMLNode("row"));
      power.addAttribute("key", key);
      power.addAttribute("temperature", x);
      power.addAttribute("power", y);
    }
  }
  element.addChild(std::move(frequencies));
  element.addChild(std::move(powers));
}

// Amounts, such as "per_volume" and "per_volume_unit", are structs.
void addSource(XMLNode& element, const XMLNode& stored) {
  constexpr std::string_view amounts[] = {"perVolume",  "perArea",           "total",
                                          "fixedValue", "linearCoefficient", "linearValue"};
  XMLNode& options = addTable(element, "options");
  for (const XMLNode* const source : stored.getChildren({"source"})) {
    XMLNode& row = options.addChild(XMLNode("row"));
    for (const auto& [word, text, isUTF8] : source->getAttributes()) {
      const std::string field = fieldOf(word);
      // A field that is just the name of an amount is its value, and one that goes on after the
      // name is its unit: "per_volume" becomes "settings.perVolume.value" and "per_volume_unit"
      // becomes "settings.perVolume.unit". Fields that begin with none of the names keep their
      // own, as in "settings." and the field.
      const auto* const amount =
          std::ranges::find_if(amounts, [&](std::string_view name) { return field.starts_with(name); });
      const std::string inside = amount == std::end(amounts)      ? field
                                 : field.size() == amount->size() ? field + ".value"
                                                                  : std::string(*amount) + ".unit";
      // The transient belongs to the row itself and not to the settings in it.
      row.addAttribute(word == "transient" ? word : "settings." + inside, text);
    }
  }
  addCurve(element, stored, "power", "power");
}

// Settings

// Those that were written as such. The others stand elsewhere in the element, or follow from these.
std::vector<Property*> settingsOf(LocationDataSet& set) {
  std::vector<Property*> settings,
      others{&set.exactPlace, &set.name, &set.collapse, &set.size, &set.position, &set.transparency};
  for (int axis = 0; axis < 3; ++axis) others.insert(others.end(), {&set.size[axis], &set.position[axis]});
  // These calls add to the list, which keeps the settings named above.
  set.getAttachmentDataSet().getProperties(others);
  set.getNoteDataSet().getProperties(others);
  if (auto* const groups = set.getGroupAttachmentDataSet()) groups->getProperties(others);
  // Needed by the binary search below, which would otherwise miss some and let a name or a
  // position through.
  std::ranges::sort(others);
  set.getProperties(settings);
  std::erase_if(settings, [&](Property* setting) { return std::ranges::binary_search(others, setting); });
  return settings;
}

std::vector<Property*> settingsOf(zyndata::AttributeDataSet& set) {
  std::vector<Property*> settings;
  set.getProperties(settings);
  const Property* const others[] = {&set.name, &set.getNoteDataSet().note};
  std::erase_if(settings,
                [&](const Property* setting) { return std::ranges::find(others, setting) != std::end(others); });
  return settings;
}

std::vector<Property*> settingsOf(zyndata::DataSet& set) {
  std::vector<Property*> settings;
  set.getProperties(settings);
  return settings;
}

template <class Holder, class MakeDataSet>
bool readInto(const XMLNode& element, Holder& holder, MakeDataSet makeDataSet, const FileEntities& entities,
              bool isLast) {
  const auto next = makeDataSet(), previous = makeDataSet();
  // Starts from what the holder has, so that settings the element does not mention keep their
  // values.
  holder.fillDataSet(*next);
  // The overload of settingsOf follows from the type of the data set: objects and attributes each
  // leave out their own settings.
  const bool isDone = readValues(element, settingsOf(*next), entities, isLast);
  next->holdsPrevious = true;
  zyndata::DataChangeRecord record;
  // Applied even when not everything could be read, so that another call can build on it. The undo
  // data that this fills is dropped.
  holder.applyDataSet(*next, *previous, record);
  return isDone;
}

// The blocks of the project's settings, in the order in which they are read.
namespace settings = zyncmd::settings;
// A name that is not among these blocks makes readFormerSettings throw.
constexpr const SettingsBlock* blocks[] = {
    &settings::units,         &settings::userPreferences, &settings::modelConfig,
    &settings::solar,         &settings::visibility,      &settings::concentrations,
    &settings::solverControl, &settings::bciRom,          &settings::thermalNetlist};

}  // namespace

std::optional<XMLNode> renewed(const XMLNode& stored, const AttributeClass& type) {
  void (*const addRows)(XMLNode&, const XMLNode&) = type.type == AttributeType::transient ? addTransient
                                                    : type.type == AttributeType::control ? addControl
                                                    : type.type == AttributeType::source  ? addSource
                                                                                          : nullptr;
  // Types without rows of their own are not rebuilt, and the caller gets nothing.
  if (!addRows) return std::nullopt;
  XMLNode element(stored.getName());
  // Keeps the place in the stored text for messages about the new element.
  element.line = stored.line;
  XMLNode& record = element.addChild(XMLNode("record"));
  for (const auto& [word, text, isUTF8] : stored.getAttributes()) {
    constexpr std::string_view own[] = {"type", "serial", "name", "notes"};
    // What identifies the attribute is left out of the record, and the new element does not carry
    // it elsewhere either.
    if (std::ranges::find(own, word) == std::end(own)) record.addAttribute(fieldOf(word), text);
  }
  // The mask is that of a newly made attribute of the type, which serves only for this and is
  // dropped.
  const auto asNew = type.make(type.makeRecord("", nullptr), {});
  record.addAttribute("availabilityMask", asNew->getAvailabilityMask());
  addRows(element, stored);
  return element;
}

// What one product does not offer of a material, such as its resistivity, was kept there for the other one.
bool readFormerValues(const XMLNode& element, PRJProperty& attribute, const AttributeClass& type,
                      zyndata::AttributeResolver& resolver, const FileEntities& entities, bool isLast) {
  const auto makeDataSet = [&] {
    auto set = type.makeDataSet(&resolver);
    if (type.type == AttributeType::material) {
      // Makes every setting of a material valid, so that none is passed over for being switched
      // off. As readInto calls this twice, the set for the undo data is prepared in the same way.
      for (Property* const setting : settingsOf(*set)) setting->setValid(true);
    }
    return set;
  };
  return readInto(element, attribute, makeDataSet, entities, isLast);
}

bool readFormerValues(const XMLNode& element, PRJTransfObj& object, const GeometryType& type,
                      zyndata::AttributeResolver& resolver, const FileEntities& entities, bool isLast) {
  return readInto(
      element, object, [&] { return type.makeDataSet(&resolver); }, entities, isLast);
}

void readFormerTimes(const XMLNode& stored, Project& project) {
  const XMLNode* const element = stored.getChild("transient_solution");
  if (!element) throw XMLError(stored.line, "no transient solution");
  // For numbers that must be there: a missing one ends the reading with the line of the element.
  // The mark "on" is not read this way, and without it the solution counts as off.
  const auto read = [element](std::string_view name, auto& value) {
    if (!element->getAttribute(name, value)) throw XMLError(element->line, "no number \"" + std::string(name) + '"');
  };
  ModelDataRecord model;
  // The record is fetched, changed in one field and set again, so the rest of the model data stays
  // as it is. The timing below is treated alike.
  project.modelData.getRecord(model);
  bool isOn = false;
  element->getAttribute("on", isOn);
  model.transient = isOn;
  project.modelData.setRecord(model);
  TransientControlRecord timing = project.transientControl.getRecord();
  read("start", timing.totalStartTime);
  read("end", timing.totalEndTime);
  read("time_unit", timing.timeUnit);
  read("period_start", timing.periodStartTime);
  read("period_duration", timing.periodDuration);
  read("keypoint_tolerance", timing.keypointTolerance);
  project.transientControl.setRecord(timing);

  // The patches are renamed into a table so that the reader for records can take them, instead of
  // being picked apart here.
  XMLNode patches("patches");
  XMLNode& table = addTable(patches, "timePatches");
  for (const XMLNode* const patch : element->getChildren({"time_patch"})) {
    // The new row takes the line of its patch, so that a message can point to the stored text.
    table.addChild(rowOf(*patch, "values.")).line = patch->line;
  }
  // No attributes are looked up for patches: each search ends in null and serials stay as they
  // are.
  const FileEntities nothing{[](const ZYNSerial&) { return nullptr; }, [](const ZYNSerial& serial) { return serial; }};
  RecordReader reader(patches, nothing);
  std::vector<TimePatchRecord> records;
  reader("timePatches", records);
  for (const TimePatchRecord& record : records) project.timePatches.addPatch(std::make_unique<PRJTimePatch>(record));
  for (const XMLNode* const time : element->getChildren({"save_time"})) {
    float seconds = 0;
    // A save time without a readable number is left out, while the times above are required.
    if (time->getAttribute("time", seconds)) project.transientSaveTimes.addSaveTime(seconds);
  }
}

void readFormerSettings(const XMLNode& stored, Project& project, zyninterface::GuiInterfaceManager& managers) {
  // Serials are taken as stored and looked up among the attributes alone.
  const FileEntities entities{
      [&](const ZYNSerial& serial) -> Interface::IProperty* { return project.attributeLibrary.find(serial); },
      [](const ZYNSerial& serial) { return serial; }};
  for (const XMLNode* const element : stored.getChildren({"settings"})) {
    std::string name;
    element->getAttribute("name", name);
    const auto* const block = std::ranges::find(blocks, name, &SettingsBlock::name);
    if (block == std::end(blocks)) throw XMLError(element->line, "there are no settings \"" + name + '"');
    bool isDone = false;
    // Some values can be read only after others are in place. The first pass applies what it can,
    // the second fetches the data set anew and tells readValues that no other pass follows. If the
    // first was enough, there is no second.
    for (const bool isLast : {false, true}) {
      zyndata::DataSet* const set = isDone ? nullptr : (*block)->get(managers);
      if (!set) break;
      isDone = readValues(*element, settingsOf(*set), entities, isLast);
      // As an undo: a value that only follows from another one is not refused. Rows count from those that the sheet
      // shows.
      set->holdsPrevious = !element->getChild("table");
      std::unique_ptr<zyndata::DataSet> previous;
      (*block)->set(managers, *set, previous);
      // The data set belongs to the managers and is used on, so the mark must not stay on it.
      set->holdsPrevious = false;
    }
  }
}
