/*
 * Stores a whole project as a tree of XML elements and reads it back. writeProject() takes the
 * tree of writeModel(), with head, attributes, groups, geometry and transient solution, and
 * appends the blocks of settings. Reading is split alike: readModel() checks the head through
 * readHead() and fills the project, and readSettings() follows, since settings refer to attributes
 * by serials that must already be in the library. The transient solution goes through one list of
 * fields per record for both directions, so names cannot differ between writing and reading.
 */
#include "ProjectText.h"

#include <algorithm>

#include "HeadlessHost.h"
#include "ModelText.h"
#include "commands/SettingsDataSetCommands.h"
#include "geometry/PRJOverAll.h"
#include "model/PRJNotes.h"

using zyncmd::SettingsBlock;
using zynscript::XMLError;
using zynscript::XMLNode;

namespace {

// Goes into every stored project. readHead() accepts this number and lower ones, so raise it when
// a change would mislead a reader that knows only the old form.
constexpr int version = 1;  // of the format

// The blocks of settings that are kept by their data sets, in the order in which they are read.
namespace settings = zyncmd::settings;
// writeBlocks() stores in this order, and readSettings() follows the order of the stored elements.
// The name of a block is its key in the file: once renamed, projects stored under the old name are
// refused.
constexpr const SettingsBlock* blocks[] = {
    &settings::units,         &settings::userPreferences, &settings::modelConfig,
    &settings::solar,         &settings::visibility,      &settings::concentrations,
    &settings::solverControl, &settings::bciRom,          &settings::thermalNetlist};

std::vector<zyndata::Property*> settingsOf(zyndata::DataSet& set) {
  std::vector<zyndata::Property*> settings;
  set.getProperties(settings);
  return settings;
}

// Sets each block beside the same block of a fresh host, so that writeValues() can tell a
// project's own values from the usual ones. A block that gets no children is not stored, and
// reading then leaves it as the new project has it.
void writeBlocks(XMLNode& parent, zyninterface::GuiInterfaceManager& managers) {
  HeadlessHost usual;
  const auto use = [](Interface::IProperty&) {};  // the project has them all
  for (const SettingsBlock* const block : blocks) {
    zyndata::DataSet *const set = block->get(managers), *const usualSet = block->get(usual);
    // Without both sets there is nothing to compare, so the block is left out.
    if (!set || !usualSet) continue;
    XMLNode element("settings");
    element.addAttribute("name", block->name);
    writeValues(element, valuesOf(settingsOf(*set), use), valuesOf(settingsOf(*usualSet), use));
    if (!element.getChildren().empty()) parent.addChild(std::move(element));
  }
}

// The transient solution, whose sheet edits its time patches together. Each field once for both ways.

template <class Visit>
void fieldsOf(TransientControlRecord& record, Visit visit) {
  // These names are the attributes in the file, and read() throws if one is missing. A renamed or
  // added field therefore makes projects stored before unreadable, unless it is handled there.
  visit("start", record.totalStartTime);
  visit("end", record.totalEndTime);
  visit("time_unit", record.timeUnit);
  visit("period_start", record.periodStartTime);
  visit("period_duration", record.periodDuration);
  visit("keypoint_tolerance", record.keypointTolerance);
}

template <class Visit>
void fieldsOf(PatchValues& record, Visit visit) {
  visit("start", record.start);
  visit("start_unit", record.startUnit);
  visit("end", record.end);
  visit("end_unit", record.endUnit);
  visit("step_type", record.stepType);
  visit("cell_count", record.cellCount);
  visit("maximum_size", record.maximumSize);
  visit("maximum_size_unit", record.maximumSizeUnit);
  visit("distribution", record.distribution);
  visit("power", record.power);
}

// Writes the element even if the project is not transient, because readTransientSolution() throws
// without it.
void writeTransientSolution(XMLNode& parent, Project& project) {
  XMLNode& element = parent.addChild(XMLNode("transient_solution"));
  // Makes a visitor for one element, which adds each field as an attribute. It holds `to` by
  // reference, so it must not outlive that element.
  const auto write = [](XMLNode& to) {
    return [&to](std::string_view name, const auto& field) { to.addAttribute(name, field); };
  };
  element.addAttribute("on", project.modelData.isTransient());
  // A copy, as fieldsOf() takes its record by a reference that is not const.
  TransientControlRecord timing = project.transientControl.getRecord();
  fieldsOf(timing, write(element));
  for (uint32_t i = 0; i < project.timePatches.getNumPatches(); ++i) {
    TimePatchRecord record = project.timePatches.getPatch(static_cast<int>(i))->getRecord();
    XMLNode& patch = element.addChild(XMLNode("time_patch"));
    patch.addAttribute("name", record.identity.getName());
    fieldsOf(record.values, write(patch));
  }
  for (const float time : project.transientSaveTimes.getSaveTimes()) {
    element.addChild(XMLNode("save_time")).addAttribute("time", time);
  }
}

// The type of the record picks the list of fields. A missing or unreadable field throws before the
// caller hands the record to the project, so a half-filled record goes no further.
template <class Record>
void read(const XMLNode& element, Record& record) {
  fieldsOf(record, [&](std::string_view name, auto& field) {
    if (!element.getAttribute(name, field)) throw XMLError(element.line, "no number \"" + std::string(name) + '"');
  });
}

void readTransientSolution(const XMLNode& stored, Project& project) {
  const XMLNode* const element = stored.getChild("transient_solution");
  if (!element) throw XMLError(stored.line, "no transient solution");
  // Stays false if the attribute is missing, which then means a steady solution.
  bool isOn = false;
  element->getAttribute("on", isOn);
  ModelDataRecord model;
  // Fetches the whole record, changes one field and sets it back, so that the other model data
  // keep their values.
  project.modelData.getRecord(model);
  model.transient = isOn;
  project.modelData.setRecord(model);
  TransientControlRecord timing = project.transientControl.getRecord();
  read(*element, timing);
  project.transientControl.setRecord(timing);
  // Adds to the patches that are there, so the project has to start without them. A second reading
  // into it would double them.
  for (const XMLNode* const patch : element->getChildren({"time_patch"})) {
    TimePatchRecord record;
    std::string name;
    patch->getAttribute("name", name);
    record.identity.setName(name);
    read(*patch, record.values);
    project.timePatches.addPatch(std::make_unique<PRJTimePatch>(record));
  }
  for (const XMLNode* const time : element->getChildren({"save_time"})) {
    float seconds = 0;
    if (time->getAttribute("time", seconds)) project.transientSaveTimes.addSaveTime(seconds);
  }
}

}  // namespace

XMLNode writeModel(const ProjectHead& head, Project& project, zyndata::AttributeResolver& resolver) {
  XMLNode stored("project");
  stored.addAttribute("version", version);
  stored.addAttribute("title", head.title);
  stored.addAttribute("notes", head.notes);
  stored.addAttribute("category", head.category);

  // Collects everything until moveInto() hands it to `stored`, which is why that call comes after
  // both roots.
  ModelWriter writer(project, resolver);
  // First what others use, so that all attributes of a type keep their order.
  for (const uint32_t type : {AttributeType::surface, AttributeType::transient}) {
    for (PRJProperty* const attribute : project.attributeLibrary.all(type)) writer.add(*attribute);
  }
  for (const AttributeRule& rule : attributeRules) {
    for (PRJProperty* const attribute : project.attributeLibrary.all(rule.type)) writer.add(*attribute);
  }
  // The lists come one kind after another, so they are joined and then sorted by number. Groups 1
  // and 4 of one kind and 2 of the next are stored as 1, 2, 4.
  std::vector<PRJGroup*> groups;
  for (std::size_t kind = 0; kind < std::size(groupKeys); ++kind) {
    std::ranges::copy(project.groups.list(static_cast<GroupKind>(kind)), std::back_inserter(groups));
  }
  std::ranges::sort(groups, {}, &PRJGroup::groupNumber);
  for (const PRJGroup* const group : groups) writer.add(*group);
  writer.addRoot(*project.geometricModel.getRootAssembly(), "root");
  writer.addRoot(*project.getThermalDomain(), "domain");
  writer.moveInto(stored);

  writeTransientSolution(stored, project);
  return stored;
}

XMLNode writeProject(const ProjectHead& head, Project& project, zyninterface::GuiInterfaceManager& managers) {
  XMLNode stored = writeModel(head, project, *managers.getGuiProjectInterfaceManager().getAttributeNotifier());
  writeBlocks(stored, managers);
  return stored;
}

// The name of the element and a readable version decide whether this is a project at all. Title,
// notes and category may be missing and are then empty.
ProjectHead readHead(const XMLNode& stored) {
  int written = 0;
  if (stored.getName() != "project" || !stored.getAttribute("version", written)) {
    throw XMLError(stored.line, "this is no project");
  }
  if (written > version) throw XMLError(stored.line, "a later release has written this project");
  ProjectHead head;
  stored.getAttribute("title", head.title);
  stored.getAttribute("notes", head.notes);
  stored.getAttribute("category", head.category);
  return head;
}

void readModel(const XMLNode& stored, Project& project, zyndata::AttributeResolver& resolver) {
  // Comes first, so that a wrong element or a newer version throws before the project is touched.
  const ProjectHead head = readHead(stored);
  project.projectData.setTitle(head.title);
  if (!head.notes.empty()) project.setNotes(std::make_unique<PRJNotes>(head.notes));
  ModelReader reader(project, resolver, ModelReader::Purpose::restore);
  // Attributes and groups have to exist before the geometry that refers to them is read. keep()
  // then closes the work of the reader, once both roots are in.
  reader.readEntities(stored);
  reader.readRoot(stored, "root", *project.geometricModel.getRootAssembly());
  reader.readRoot(stored, "domain", *project.getThermalDomain());
  reader.keep();
  readTransientSolution(stored, project);
  project.refreshSolvedVariables();
}

void readSettings(const XMLNode& stored, Project& project, zyninterface::GuiInterfaceManager& managers) {
  // Attributes are looked up in the library of the project, so readModel() must have run before.
  // Serials of objects are passed on unchanged.
  const FileEntities entities{
      [&](const ZYNSerial& serial) -> Interface::IProperty* { return project.attributeLibrary.find(serial); },
      [](const ZYNSerial& serial) { return serial; }};
  for (const XMLNode* const element : stored.getChildren({"settings"})) {
    std::string name;
    element->getAttribute("name", name);
    const auto* const block = std::ranges::find(blocks, name, &SettingsBlock::name);
    if (block == std::end(blocks)) throw XMLError(element->line, "there are no settings \"" + name + '"');
    bool isDone = false;
    // Two passes at most, as some settings apply only once others are set. The first takes what it
    // can; if something is left, the set is fetched again and read with `isLast`, which turns what
    // still does not fit into an error. If the first took all, `isDone` makes the set null and the
    // loop ends.
    for (const bool isLast : {false, true}) {
      zyndata::DataSet* const set = isDone ? nullptr : (*block)->get(managers);
      if (!set) break;
      isDone = readValues(*element, settingsOf(*set), entities, isLast);
      // As an undo: a value that only follows from another one is not refused. Rows count from those that the sheet
      // shows.
      set->holdsPrevious = !element->getChild("table");
      std::unique_ptr<zyndata::DataSet> previous;
      (*block)->set(managers, *set, previous);
      // The exception holds for the one call of set() above, so it is taken back at once.
      set->holdsPrevious = false;
    }
  }
}
