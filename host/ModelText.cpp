/*
 * Writes attributes, groups and geometry as XML elements and makes them again from such elements.
 * `ModelWriter` collects what an object uses before the object itself, and `moveInto` puts the
 * entities ahead of the objects; `ModelReader` relies on that order, as it refuses a reference to
 * an entity that has not been read yet. So `readEntities` comes first, then `readObjects` or
 * `readRoot`. With `Purpose::restore` the serials of the text are kept, while with `Purpose::add`
 * objects get new ones and equal attributes of the project are used again. A reader that adds
 * takes its attributes and groups out again when it is destroyed, unless `keep` was called.
 */
#include "ModelText.h"

#include <algorithm>
#include <ranges>
#include <sstream>

#include "AttributePieces.h"
#include "model/operations/DetachedObject.h"
#include "StoredFile.h"
#include "attributes/PRJThermalP.h"
#include "board/PRJQXNet.h"
#include "board/powermap/power_map_reader.h"
#include "data/DataChangeRecord.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/LocationDataSet.h"
#include "files/OSFile.h"
#include "model/PRJNotes.h"
#include "model/operations/GeometryTypes.h"
#include "model/records/RecordText.h"
#include "smartparts/electronics/SmartAssembly.h"
#include "zyncoreinterface/InterfaceTypes.h"

using zyncoreinterface::noInterfaceType;
using zyndata::LocationDataSet;
using zyndata::Property;
using zynscript::XMLError;
using zynscript::XMLNode;

namespace {

constexpr int deepest = 1900;  // what is nested deeper is not read as XML

std::string quoted(const PRJEntity& entity) { return '"' + std::string(entity.getName()) + '"'; }

[[noreturn]] void refuse(const XMLNode& element, const std::string& text) { throw XMLError(element.line, text); }
// There is no line to point to while writing, hence the 0; the message names the entity instead.
[[noreturn]] void refuse(const PRJEntity& entity, const std::string& reason) {
  throw XMLError(0, quoted(entity) + " cannot be written" + reason);
}

std::string textIn(const XMLNode& element, std::string_view name) {
  // An attribute that is missing reads as "", so callers that need one have to refuse the empty
  // text themselves.
  std::string text;
  element.getAttribute(name, text);
  return text;
}

// Identity

void writeIdentity(XMLNode& element, const PRJEntity& entity) {
  element.addAttribute("serial", entity.getSerial().makeString());
  element.addAttribute("name", entity.getName());
  const PRJNotes* const notes = entity.getNotes();
  if (notes && !std::string_view(notes->getText()).empty()) element.addAttribute("notes", notes->getText());
}

ZYNSerial serialIn(const XMLNode& element) {
  const ZYNSerial serial(textIn(element, "serial"));
  if (serial.isInvalid()) refuse(element, "no serial");
  return serial;
}

void readNameAndNotes(const XMLNode& element, PRJEntity& entity) {
  entity.setName(textIn(element, "name").c_str());
  std::string notes;
  if (element.getAttribute("notes", notes)) entity.setNotes(std::make_unique<PRJNotes>(notes));
}

// Types stand there as in scripts, or as their numbers where scripts have no text for them.

std::string typeText(std::string_view name, uint32_t code) {
  return name.empty() ? zynscript::textOf(code) : std::string(name);
}

const GeometryType& typeIn(const XMLNode& element) {
  const std::string text = textIn(element, "type");
  // The name is tried first. Only text that is no known name is read as a number, the form that
  // `typeText` writes for types without a name.
  const unsigned interfaceType = zyncoreinterface::getGuiGeometryNodeInterfaceType(text);
  uint32_t code;
  const GeometryType* type = nullptr;
  if (interfaceType != noInterfaceType) {
    type = geometryTypeOfInterface(interfaceType);
  } else if (zynscript::readValue(text, code)) {
    type = geometryTypeOf(code);
  }
  if (!type) refuse(element, "there is no geometry of the type \"" + text + '"');
  return *type;
}

// Attachments

template <class Key, std::size_t... i>
constexpr std::array<Key, sizeof...(i)> allKeys(std::index_sequence<i...>) {
  if constexpr (std::same_as<Key, AttachKind>) {
    return {AttachKind(attachKinds[i])...};
  } else {
    return {AttachFace(attachFaces[i])...};
  }
}

template <class Key>
Key keyIn(const XMLNode& element, std::string_view name) {
  // All keys are built once, at compile time, from the indices 0 to `Key::count` - 1, and then
  // searched by their text.
  static constexpr auto all = allKeys<Key>(std::make_index_sequence<Key::count>());
  const std::string text = textIn(element, name);
  const auto* const found = std::ranges::find(all, text, [](const Key& key) { return std::string_view(key.text()); });
  if (found == all.end()) refuse(element, "nothing hangs at \"" + text + '"');
  return *found;
}

// Places

std::string textOf(const Transform3D& transform) {
  std::string text;
  // The numbers stand in the order of the plain record with single spaces between them, and
  // `transformIn` reads them back in that same order.
  for (const double number : transform.toPlainRecord()) {
    text.append(text.empty() ? "" : " ").append(zynscript::textOf(number));
  }
  return text;
}

Transform3D transformIn(const XMLNode& element) {
  Transform3D::PlainRecord record;
  std::istringstream text(textIn(element, "transform"));
  for (double& number : record) {
    std::string word;
    // Fails both when the text ends too early and when a word is no number. Words after the last
    // number needed are not looked at.
    if (!(text >> word) || !zynscript::readValue(word, number)) refuse(element, "no place in space");
  }
  return Transform3D::fromPlainRecord(record);
}

void writePlace(XMLNode& element, const zyndata::Place& place) {
  element.addAttribute("transform", textOf(place.transform));
  // Nothing is written for the usual pair of 0 and 1. `placeIn` leaves a field as `Place` sets it
  // up when its attribute is missing, so the two have to agree.
  if (place.collapsedTo == 0 && place.collapseDirection == 1) return;
  element.addAttribute("collapsed_to", place.collapsedTo);
  element.addAttribute("collapse_direction", place.collapseDirection);
}

zyndata::Place placeIn(const XMLNode& element) {
  zyndata::Place place{.transform = transformIn(element)};
  element.getAttribute("collapsed_to", place.collapsedTo);
  element.getAttribute("collapse_direction", place.collapseDirection);
  // The bounds are 0 to 3 for the axis collapsed to and 1 to 3 for the direction, so a direction
  // of 0 is refused.
  const auto isIn = [](int number, int lowest) { return number >= lowest && number <= 3; };
  if (!isIn(place.collapsedTo, 0) || !isIn(place.collapseDirection, 1)) refuse(element, "no such collapse");
  return place;
}

// The power map of a net, which has a file of its own while the project is open.

void writeMap(XMLNode& element, const PRJQXNet& net) {
  if (!net.getNet()) return;
  XMLNode& map = element.addChild(XMLNode("power_map"));
  map.addAttribute("file", net.getFileName());
  try {
    // The content goes into the element itself, so that the text can be read where the file does
    // not exist.
    map.addAttribute("text", readText(net.getFilePath()));
  } catch (const XMLError&) {
    refuse(net, ": the file of its power map is gone");
  }
}

std::unique_ptr<PRJTransfObj> readNet(const XMLNode& map, const ObjectRecord& object, const std::string& directory) {
  QXNetRecord net{object.identity};
  // The name from the text is only a proposal: a free one is made from it, so that the map of
  // another net in the directory is not overwritten.
  putText(net.fileName, PRJQXNet::makeFreeFileName(directory, textIn(map, "file")));
  const std::string text = textIn(map, "text");
  OSFile file(PRJQXNet::findFile(directory, std::string(::textIn(net.fileName))));
  // The file has to be complete and closed before the net below is made from it. `close` is
  // checked too, as a full disk may show only there.
  if (!file.open(FileMode::write) || !file.writeNoFlush(text.data(), text.size()) || !file.close()) {
    refuse(map, "there is no room for the power map");
  }
  try {
    return std::make_unique<PRJQXNet>(object, net, directory);
  } catch (const qx::QXPMReadException& error) {
    refuse(map, error.what());
  }
}

// The settings that are written as such. The others stand elsewhere in the element, or follow from these.

std::vector<Property*> settingsOf(LocationDataSet& set) {
  // Each of these is written by other means: the name and notes by `writeIdentity`, the place by
  // `writePlace`, and the attachments and groups by `writeAttachments`.
  std::vector<Property*> settings,
      others{&set.exactPlace, &set.name, &set.collapse, &set.size, &set.position, &set.transparency};
  for (int axis = 0; axis < 3; ++axis) others.insert(others.end(), {&set.size[axis], &set.position[axis]});
  set.getAttachmentDataSet().getProperties(others);
  set.getNoteDataSet().getProperties(others);
  if (auto* const groups = set.getGroupAttachmentDataSet()) groups->getProperties(others);
  // Sorted by address, which the binary search below needs.
  std::ranges::sort(others);
  set.getProperties(settings);
  std::erase_if(settings, [&](Property* setting) { return std::ranges::binary_search(others, setting); });
  return settings;
}

std::vector<Property*> settingsOf(zyndata::AttributeDataSet& set) {
  std::vector<Property*> settings;
  set.getProperties(settings);
  // `writeIdentity` has written these two already.
  const Property* const others[] = {&set.name, &set.getNoteDataSet().note};
  std::erase_if(settings,
                [&](const Property* setting) { return std::ranges::find(others, setting) != std::end(others); });
  return settings;
}

// Gives the values to a new object or attribute, as an undo would: none is refused for what another one was before.
template <class Holder, class MakeDataSet, class Prepare>
void applyValues(const XMLNode& element, Holder& holder, zyndata::AttributeResolver& resolver, MakeDataSet makeDataSet,
                 const FileEntities& entities, Prepare prepare) {
  bool isDone = false;
  // Some values can be read only once others are in effect. The first pass applies what it can; if
  // `readValues` reports that something is left, the second one starts from the holder as it has
  // become and is told that it is the last.
  for (const bool isLast : {false, true}) {
    if (isDone) return;
    const auto next = makeDataSet(&resolver), previous = makeDataSet(&resolver);
    // Filled from the holder first, so that a setting which the element does not name keeps the
    // value it has.
    holder.fillDataSet(*next);
    isDone = readValues(element, settingsOf(*next), entities, isLast);
    // After the values are read and before they are applied, so what the caller sets here takes
    // effect in the same step, such as the place of an object.
    prepare(*next);
    next->holdsPrevious = true;
    zyndata::DataChangeRecord record;
    holder.applyDataSet(*next, *previous, record);
  }
}

// What one product does not offer of a material, such as its resistivity, is kept there for the other one.
auto makeWholeDataSet(const AttributeClass& type, zyndata::AttributeResolver* resolver) {
  auto set = type.makeDataSet(resolver);
  // Other attributes are compared and written with just the settings that are valid for them.
  if (type.type != AttributeType::material) return set;
  for (zyndata::Property* const setting : settingsOf(*set)) setting->setValid(true);
  return set;
}

// For the usual values: what a new object or attribute refers to must not be written along with
// the one at hand.
const std::function<void(Interface::IProperty&)> nothingToUse = [](Interface::IProperty&) {};

}  // namespace

// Writing

void ModelWriter::addUsed(PRJEntity& entity) {
  // Attributes and groups can be written as entities. Anything else that is used makes the writing
  // fail, rather than leave a reference to nothing.
  if (auto* const attribute = dynamic_cast<PRJProperty*>(&entity)) return add(*attribute);
  if (const auto* const group = dynamic_cast<const PRJGroup*>(&entity)) return add(*group);
  refuse(entity, "");
}

void ModelWriter::add(PRJProperty& attribute) {
  // `elementOf` runs before the element is appended, and adds whatever the attribute uses on its
  // way, so those stand first in the list. The attribute is marked beforehand: it is written once,
  // however many use it.
  if (written_.insert(&attribute).second) entities_.push_back(elementOf(attribute));
}

void ModelWriter::add(const PRJGroup& group) {
  if (!written_.insert(&group).second) return;
  // The reference stays good because nothing else is added to `entities_` before the element is
  // complete.
  XMLNode& element = entities_.emplace_back("group");
  const auto kind = static_cast<uint32_t>(group.getKind());
  element.addAttribute("type", typeText(zyncoreinterface::getGuiGroupInterfaceTypeName(kind), kind));
  writeIdentity(element, group);
}

XMLNode ModelWriter::elementOf(PRJProperty& attribute) {
  const uint32_t code = attribute.getTypeCode();
  const AttributeClass* const type = findAttributeClass(code);
  if (!type) refuse(attribute, "");
  XMLNode element("attribute");
  element.addAttribute("type", typeText(zyncoreinterface::getGuiAttributeInterfaceTypeName(code), code));
  writeIdentity(element, attribute);
  // Its identity is enough, as `readAttribute` finds it by its name in the project that reads.
  if (attribute.isBuiltIn()) return element;

  const auto use = [this](Interface::IProperty& used) { addUsed(used.entity()); };
  writeAttachments(element, attribute);
  // If `writePieces` has written the attribute, its settings are not written as values as well.
  // `makeAttribute` makes the same distinction with `readPieces`.
  if (!writePieces(element, attribute, use)) {
    const auto set = makeWholeDataSet(*type, &resolver_), usual = makeWholeDataSet(*type, &resolver_);
    attribute.fillDataSet(*set);
    const bool dependsOnProduct = code == AttributeType::fluid || code == AttributeType::ambient;
    // Fluids and ambients can start out differently in another product. `usual` stays unfilled for
    // them, so that no value is measured against the defaults of this one.
    if (!dependsOnProduct) type->make(type->makeRecord("", nullptr), {})->fillDataSet(*usual);
    writeValues(element, valuesOf(settingsOf(*set), use), valuesOf(settingsOf(*usual), nothingToUse));
  }
  checkReadable(attribute, element);
  return element;
}

// Nothing of an attribute is lost unnoticed.
void ModelWriter::checkReadable(const PRJProperty& attribute, const XMLNode& element) {
  // The element is read back at once and compared. `makeAttribute` is called directly, so the
  // trial attribute never gets into the library, and the reader has nothing to hand over at its
  // end.
  ModelReader reader(project_, resolver_, ModelReader::Purpose::restore);
  reader.knowsProject_ = true;
  for (const auto& attached : attribute.attachments().getOwn()) {
    // Groups are not found through the attribute library, so everything attached is made known
    // under its serial.
    reader.entities_[attached.entity->getSerial()] = attached.entity;
  }
  const std::unique_ptr<PRJProperty> read = reader.makeAttribute(element);
  if (!isSameContent(*read, attribute)) refuse(attribute, " with all that it holds");
}

void ModelWriter::writeAttachments(XMLNode& element, const PRJEntity& holder) {
  for (const auto& [kind, face, entity] : holder.attachments().getOwn()) {
    if (Interface::IProperty* const attribute = entity->asProperty()) {
      if (attribute->getTypeCode() == PRJProperty::ownedByPart) continue;  // which the part makes again
    }
    // Before the holder's own element is appended to its list, so that the entity stands ahead of
    // it.
    addUsed(*entity);
    XMLNode& child = element.addChild(XMLNode("attachment"));
    child.addAttribute("kind", kind.text());
    child.addAttribute("face", face.text());
    child.addAttribute("entity", entity->getSerial().makeString());
  }
}

const SettingValues& ModelWriter::usualValuesOf(const GeometryType& type) {
  // One new object of each type is enough: its values are kept by type code for all later objects
  // of that type.
  const auto [known, isNew] = usual_.try_emplace(type.typeCode);
  if (isNew) {
    ObjectRecord record;
    const auto object = type.make(initGeometryRecord(record, type.typeCode, ""));
    const auto set = type.makeDataSet(&resolver_);
    object->fillDataSet(*set);
    known->second = valuesOf(settingsOf(*set), nothingToUse);
  }
  return known->second;
}

void ModelWriter::add(PRJTransfObj& object) {
  const GeometryType* const type = geometryTypeOf(object.getTypeCode());
  if (!type) refuse(object, "");
  objects_.push_back(elementOf(object, "object", usualValuesOf(*type), 0));
}

void ModelWriter::addRoot(PRJTransfObj& object, std::string_view name) {
  // Without usual values to compare with: `readRoot` fills an object that is already there, and
  // whose settings need not be those of a new one.
  objects_.push_back(elementOf(object, name, {}, 0));
}

XMLNode ModelWriter::elementOf(PRJTransfObj& object, std::string_view name, const SettingValues& usual, int depth) {
  const GeometryType* const type = geometryTypeOf(object.getTypeCode());
  if (!type) refuse(object, "");
  // Counted from 0 at the top, so an object at depth 1900 is still written and one at 1901 is
  // refused.
  if (depth > deepest) refuse(object, ": it is nested too deeply");
  XMLNode element(name);
  const std::string_view typeName = zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(type->interfaceType);
  element.addAttribute("type", typeText(typeName, type->typeCode));
  writeIdentity(element, object);
  const auto set = type->makeDataSet(&resolver_);
  object.fillDataSet(*set);
  writePlace(element, set->exactPlace.value);
  if (const auto* const net = dynamic_cast<const PRJQXNet*>(&object)) writeMap(element, *net);
  const auto use = [this](Interface::IProperty& used) { addUsed(used.entity()); };
  writeValues(element, valuesOf(settingsOf(*set), use), usual);
  for (const PRJEntity* const holder : attachmentHoldersOf(object)) writeAttachments(element, *holder);
  if (const auto* const assembly = dynamic_cast<const SmartAssembly*>(&object)) {
    if (const uint32_t type = assembly->getRepresentedType()) element.addAttribute("stands_for", type);
    // These belong to the assembly and not to the library. They are written among the entities
    // like any other, and "keeps" tells the reader who is to own them.
    for (PRJProperty* const attribute : assembly->getAttributes()) {
      add(*attribute);
      element.addChild(XMLNode("keeps")).addAttribute("entity", attribute->getSerial().makeString());
    }
  }
  if (PRJComposite* const composite = object.asComposite()) {
    for (const auto& child : composite->userChildren()) {
      const GeometryType* const childType = geometryTypeOf(child->getTypeCode());
      if (!childType) refuse(*child, "");
      // Each child is compared with the usual values of its own type, not with those that were
      // passed for its parent.
      element.addChild(elementOf(*child, "object", usualValuesOf(*childType), depth + 1));
    }
  }
  return element;
}

void ModelWriter::moveInto(XMLNode& parent) {
  // The entities go first, since the reader looks up what an object uses while it reads the
  // object. `written_` is not emptied, so a later `add` does not write the same entity again.
  for (std::vector<XMLNode>* const elements : {&entities_, &objects_}) {
    for (XMLNode& element : *elements) parent.addChild(std::move(element));
    elements->clear();
  }
}

// Reading

ModelReader::ModelReader(Project& project, zyndata::AttributeResolver& resolver, Purpose purpose)
    : project_(project), resolver_(resolver), purpose_(purpose) {}

ModelReader::~ModelReader() {
  if (purpose_ == Purpose::restore) {  // the whole project goes, and its objects before what hangs on them
    for (auto& attribute : kept_) project_.attributeLibrary.add(std::move(attribute));
    return;
  }
  while (!kept_.empty()) kept_.pop_back();
  // Backwards, because an attribute can use those that were read before it. The groups follow
  // last, as they may hang on any of the attributes.
  for (PRJProperty* const attribute : addedAttributes_ | std::views::reverse) {
    project_.attributeLibrary.remove(*attribute);
  }
  for (PRJGroup* const group : addedGroups_) project_.groups.remove(*group);
}

std::vector<PRJProperty*> ModelReader::keep() {
  // With both lists empty, the destructor finds nothing to take back. The caller gets the
  // attributes that were new to the project; one that was used again is not among them.
  addedGroups_.clear();
  return std::exchange(addedAttributes_, {});
}

PRJEntity* ModelReader::find(const ZYNSerial& serial) const {
  const auto known = entities_.find(serial);
  // What was read from the text goes before the project, whose attributes may have the same serial
  // for something else.
  if (known != entities_.end()) return known->second;
  return knowsProject_ ? project_.attributeLibrary.find(serial) : nullptr;
}

FileEntities ModelReader::references() const {
  // Both functions hold `this`, so they are good only as long as the reader.
  return {[this](const ZYNSerial& serial) {
            PRJEntity* const entity = find(serial);
            return entity ? entity->asProperty() : nullptr;
          },
          [this](const ZYNSerial& serial) {  // what is not in the file may stand in the project
            const auto known = objects_.find(serial);
            return known == objects_.end() ? serial : known->second;
          }};
}

void ModelReader::noteKept(const XMLNode& parent) {
  for (const XMLNode& child : parent.getChildren()) {
    // `kept_.max_size()` stands for "not read yet": no index can reach it. `readAttribute` puts
    // the true index in its place.
    if (child.getName() == "keeps") keptAt_.emplace(ZYNSerial(textIn(child, "entity")), kept_.max_size());
    noteKept(child);
  }
}

void ModelReader::readKept(const XMLNode& element, SmartAssembly& assembly) {
  SmartAssemblyRecord record;
  element.getAttribute("stands_for", record.representedType);
  assembly.setFromRecord(record);
  for (const XMLNode* const child : element.getChildren({"keeps"})) {
    const auto known = keptAt_.find(ZYNSerial(textIn(*child, "entity")));
    // Three things are asked: whether the serial was noted, whether its attribute has been read,
    // and whether it is still here. Moving it out below leaves a null, so a second assembly that
    // names the same one is refused.
    const bool isThere = known != keptAt_.end() && known->second < kept_.size() && kept_[known->second];
    if (!isThere) refuse(*child, "nothing of that serial stands before");
    assembly.addAttribute(std::move(kept_[known->second]));
  }
}

void ModelReader::readEntities(const XMLNode& parent) {
  // The attributes come before the assemblies that keep them, so all "keeps" are looked up in
  // advance. Otherwise `readAttribute` would put such attributes into the library.
  noteKept(parent);
  for (const XMLNode* const element : parent.getChildren({"attribute", "group"})) {
    const bool isNew = !entities_.contains(serialIn(*element));
    if (!isNew) refuse(*element, "a serial that another one has");
    element->getName() == "group" ? readGroup(*element) : readAttribute(*element);
  }
}

void ModelReader::readGroup(const XMLNode& element) {
  const std::string text = textIn(element, "type");
  unsigned kind = zyncoreinterface::getGuiGroupInterfaceType(text);
  if (kind == noInterfaceType) zynscript::readValue(text, kind);
  // Also the guard for the cast below and for the comparison of kinds in `readAttachments`, where
  // the kind is an index into `groupKeys`.
  if (kind >= std::size(groupKeys)) refuse(element, "there are no groups of the kind \"" + text + '"');
  EntityRecord identity;
  identity.setName(textIn(element, "name"));
  const auto groupKind = static_cast<GroupKind>(kind);
  // Asked before the group is added: one that the project had already must not be removed by the
  // destructor.
  const bool isNew = !project_.groups.find(groupKind, identity.getName());
  if (purpose_ == Purpose::restore) identity.serial = serialIn(element);
  PRJGroup* const group = project_.groups.add(groupKind, identity);
  if (!group) refuse(element, "a group needs a name");
  if (isNew) addedGroups_.push_back(group);
  // Under the serial in the text, even where the group has another one in the project, because the
  // text refers to it by that.
  entities_[serialIn(element)] = group;
}

std::unique_ptr<PRJProperty> ModelReader::makeAttribute(const XMLNode& element) {
  const std::string text = textIn(element, "type");
  const AttributeClass* const type = findAttributeClass(zyncoreinterface::getGuiAttributeInterfaceType(text));
  if (!type) refuse(element, "there are no attributes of the type \"" + text + '"');
  // Null means that the attribute is not described in pieces. Then a new one of the type is made,
  // and the values are applied to it further down.
  std::unique_ptr<PRJProperty> made = readPieces(element, *type, references());
  const bool isWhole = made != nullptr;
  if (!isWhole) made = type->make(type->makeRecord("", nullptr), {});
  readNameAndNotes(element, *made);
  readAttachments(element, *made);
  const auto makeSet = [type](zyndata::AttributeResolver* resolver) { return makeWholeDataSet(*type, resolver); };
  if (!isWhole) applyValues(element, *made, resolver_, makeSet, references(), [](auto&) {});
  return made;
}

void ModelReader::readAttribute(const XMLNode& element) {
  const ZYNSerial serial = serialIn(element);
  const std::string name = textIn(element, "name");
  // A built-in one is not made again: the one that the project has is used, under the serial of
  // the text.
  if (textIn(element, "type") == "thermal" && PRJThermalP::isBuiltInName(name)) {
    AttributeLibrary& library = project_.attributeLibrary;
    lastAttribute_ = library.findByName<PRJThermalP>(name);
    if (!lastAttribute_) refuse(element, "there is no \"" + name + '"');
    if (purpose_ == Purpose::restore) {  // with its serial, and at its place in the list
      auto builtIn = library.remove(*lastAttribute_);
      builtIn->setSerial(serial);
      library.add(std::move(builtIn));
    }
  } else if (const auto kept = keptAt_.find(serial); kept != keptAt_.end()) {
    // The size before the append is the index that the attribute will get. An index is noted, and
    // not a pointer, since `readKept` moves the owner out of that place.
    kept->second = kept_.size();
    lastAttribute_ = kept_.emplace_back(makeAttribute(element)).get();
    if (purpose_ == Purpose::restore) lastAttribute_->setSerial(serial);
  } else {
    std::unique_ptr<PRJProperty> made = makeAttribute(element);
    const auto isSame = [&](const PRJProperty& other) { return isSameContent(other, *made); };
    const AttributeList& present = project_.attributeLibrary.list(made->getTypeCode());
    // An attribute of the same name and content in the project serves instead, and the one just
    // made is dropped. So adding the same text twice does not double its attributes. A restored
    // project takes each as it is.
    lastAttribute_ = purpose_ == Purpose::add ? present.findByName(made->getName(), isSame) : nullptr;
    if (!lastAttribute_) {
      if (purpose_ == Purpose::restore) made->setSerial(serial);
      lastAttribute_ = project_.attributeLibrary.add(std::move(made));
      addedAttributes_.push_back(lastAttribute_);
    }
  }
  entities_[serial] = lastAttribute_;
}

void ModelReader::readAttachments(const XMLNode& element, PRJEntity& holder) {
  for (const XMLNode* const child : element.getChildren({"attachment"})) {
    PRJEntity* const entity = find(ZYNSerial(textIn(*child, "entity")));
    if (!entity) refuse(*child, "nothing of that serial stands before");
    const auto kind = keyIn<AttachKind>(*child, "kind");
    const auto* const group = dynamic_cast<const PRJGroup*>(entity);
    // `groupKeys` has the key for each kind of group at the index of that kind. A key found at
    // index 2 belongs to groups of kind 2; one not found is for attributes.
    const auto* const key = std::ranges::find(groupKeys, kind);
    const auto groupKind = static_cast<GroupKind>(key - groupKeys);
    // A group must hang at the key of its own kind, and an attribute at none of the groups' keys.
    if (group ? groupKind != group->getKind() : key != std::end(groupKeys)) refuse(*child, "this cannot hang there");
    holder.attachments().attach(entity, kind, keyIn<AttachFace>(*child, "face"));
  }
}

// Of all objects, since each can name any other one.
void ModelReader::noteSerials(const XMLNode& parent) {
  for (const XMLNode* const element : parent.getChildren({"object"})) {
    const ZYNSerial serial = serialIn(*element);
    const auto [noted, isNew] = objects_.try_emplace(serial, serial);
    if (!isNew) refuse(*element, "a serial that another one has");
    // The text may come from this very project, where the old serial is still in use. `references`
    // leads from the old one to the new one.
    if (purpose_ == Purpose::add) noted->second.makeNewSerial();
    noteSerials(*element);
  }
}

void ModelReader::readObjects(const XMLNode& parent, PRJComposite& into) {
  // Before the first object is made: `makeObject` looks its serial up, and the settings of one
  // object can name another that comes later.
  noteSerials(parent);
  for (const XMLNode* const element : parent.getChildren({"object"})) readObject(*element, into);
}

std::vector<std::unique_ptr<PRJTransfObj>> ModelReader::readObjects(const XMLNode& parent) {
  noteSerials(parent);
  PRJAssembly& root = *project_.geometricModel.getRootAssembly();
  struct Desk {  // in the model, where the settings of one object find others
    explicit Desk(PRJAssembly& root) : root(root), assembly(*root.addChild(std::make_unique<PRJAssembly>())) {}
    // Also runs when an element is refused midway, so that neither the desk nor an unfinished
    // object stays in the model.
    ~Desk() { root.removeChild(assembly); }
    PRJAssembly &root, &assembly;
  } const desk(root);
  std::vector<std::unique_ptr<PRJTransfObj>> objects;
  for (const XMLNode* const element : parent.getChildren({"object"})) {
    const GeometryType& type = typeIn(*element);
    if (desk.assembly.canContainType(type.typeCode)) {
      readObject(*element, desk.assembly);
      // `readObject` appends, so the last child is the one just read. It leaves the desk at once
      // and belongs to the result.
      objects.push_back(desk.assembly.removeChild(*desk.assembly.userChildren().back()));
    } else {  // such as an opening, which stands in a device alone
      objects.push_back(makeObject(*element, type));
      fillObject(*element, *objects.back());
    }
  }
  return objects;
}

void ModelReader::readRoot(const XMLNode& parent, std::string_view name, PRJTransfObj& object) {
  const XMLNode* const element = parent.getChild(name);
  if (!element) refuse(parent, "no element \"" + std::string(name) + '"');
  // Its serial stays as it is for either purpose; only the objects below it are given new ones
  // when adding.
  const bool isNew = objects_.try_emplace(serialIn(*element), serialIn(*element)).second;
  if (!isNew) refuse(*element, "a serial that another one has");
  noteSerials(*element);
  // It is listed under its serial.
  if (PRJComposite* const parent = object.getParent()) {
    auto taken = parent->removeChild(object);
    taken->setSerial(serialIn(*element));
    parent->addChild(std::move(taken));
  } else if (PRJComposite* const top = object.asComposite()) {
    // The top has no parent to be taken out of. It is parted from the registry while its serial
    // changes, and then listed with its content again.
    top->setRegistry(nullptr);
    top->setSerial(serialIn(*element));
    top->setRegistry(&project_.objects);
  }
  readNameAndNotes(*element, object);
  readAttachments(*element, object);
  fillObject(*element, object);
}

std::unique_ptr<PRJTransfObj> ModelReader::makeObject(const XMLNode& element, const GeometryType& type) {
  ObjectRecord record;
  initGeometryRecord(record, type.typeCode, "");
  const XMLNode* const map = type.typeCode == TypeCode::net ? element.getChild("power_map") : nullptr;
  auto object = map ? readNet(*map, record, project_.projectDirectory) : type.make(record);
  // `noteSerials` must have seen the element, or `at` throws.
  object->setSerial(objects_.at(serialIn(element)));
  if (PRJComposite* const composite = object->asComposite()) {
    const std::vector<const XMLNode*> children = element.getChildren({"object"});
    const auto& own = composite->userChildren();
    // Parts that come with the object take the serials of the first children. With 2 parts and 5
    // children, i runs over 0 and 1; the other 3 are made later by `fillObject`. This is done
    // before the object enters the model, which lists objects by serial.
    for (std::size_t i = 0; i < std::min(own.size(), children.size()); ++i) {
      own[i]->setSerial(objects_.at(serialIn(*children[i])));
    }
  }
  readNameAndNotes(element, *object);
  if (auto* const assembly = dynamic_cast<SmartAssembly*>(object.get())) readKept(element, *assembly);
  for (PRJEntity* const holder : attachmentHoldersOf(*object)) readAttachments(element, *holder);  // each takes its own
  return object;
}

void ModelReader::readObject(const XMLNode& element, PRJComposite& into) {
  const GeometryType& type = typeIn(element);
  // An assembly is let off the check: it may hold things that it would not accept now.
  const bool mayBeSmart = into.getTypeCode() == TypeCode::assembly;  // once, and took everything
  if (!mayBeSmart && !into.canContainType(type.typeCode)) refuse(element, quoted(into) + " cannot contain this");
  // Put in first and filled afterwards, so that its settings are applied where it stands and its
  // children enter a parent that is already in the model.
  fillObject(element, *insertAtRow(into, into.userChildren().size(), makeObject(element, type)));
}

void ModelReader::fillObject(const XMLNode& element, PRJTransfObj& object) {
  const GeometryType& type = *geometryTypeOf(object.getTypeCode());
  // Applied from the element each time, so that it can be run again once the content is there.
  const auto apply = [&] {
    applyValues(element, object, resolver_, type.makeDataSet, references(),
                [&](LocationDataSet& set) { set.exactPlace.setStoredValue(placeIn(element)); });
  };
  apply();
  const std::vector<const XMLNode*> children = element.getChildren({"object"});
  if (children.empty()) return;
  PRJComposite* const composite = object.asComposite();
  if (!composite) refuse(element, quoted(object) + " cannot contain anything");
  // Counted before the loop, since `readObject` below adds to the same list. With 2 own parts and
  // 5 children, children 0 and 1 are matched with the parts, and 2 to 4 are read as new objects.
  const std::size_t own = composite->userChildren().size();  // such as the walls of an enclosure, which come with it
  for (std::size_t i = 0; i < children.size(); ++i) {
    if (i >= own) {
      readObject(*children[i], *composite);
      continue;
    }
    PRJTransfObj& part = *composite->userChildren()[i];
    // Own parts are matched by their position alone, so a different type there means that the text
    // does not fit this object.
    if (typeIn(*children[i]).typeCode != part.getTypeCode()) refuse(*children[i], "no part of " + quoted(object));
    readNameAndNotes(*children[i], part);
    readAttachments(*children[i], part);
    fillObject(*children[i], part);
  }
  // At the first call the children were not there yet, so a table that names them could not take
  // effect.
  if (!element.getChildren({"table"}).empty()) apply();  // a table may be about the content
}
