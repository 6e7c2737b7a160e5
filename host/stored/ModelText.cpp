/*
 * Turns the attributes, groups, objects and settings of a project into XML elements and reads them
 * back, either to add them to a project or to restore a whole one. ModelWriter walks through the
 * objects and writes an attribute or group when it is first used; moveInto then puts these before
 * the objects. ModelReader depends on that order: readEntities fills the map from serials to
 * entities, and readObjects, readRoot and readSettings look references up in it. When adding,
 * objects get new serials, equal attributes are shared, and a reader that goes before keep() takes
 * its additions out again.
 */
#include "ModelText.h"

#include <algorithm>
#include <ranges>
#include <sstream>

#include "StoredFile.h"
#include "attributes/PRJThermalP.h"
#include "board/PRJQXNet.h"
#include "board/powermap/power_map_reader.h"
#include "files/OSFile.h"
#include "files/Text.h"
#include "model/AttachmentTable.h"
#include "model/PRJNotes.h"
#include "model/Uses.h"
#include "project/AttributeNames.h"
#include "project/operations/DetachedObject.h"
#include "project/operations/GeometryTypes.h"
#include "records/RecordText.h"
#include "smartparts/electronics/SmartAssembly.h"
#include "zyncoreinterface/InterfaceTypes.h"
#include "zynscript/Command.h"

using zyncoreinterface::noInterfaceType;
using zynscript::XMLError;
using zynscript::XMLNode;

namespace {

constexpr int deepest = 1900;  // what is nested deeper is not read as XML

std::string quoted(const PRJEntity& entity) { return '"' + std::string(entity.getName()) + '"'; }

// Ends the writing by an exception, so callers go on without a check. The reason is appended as it
// stands and brings its own punctuation.
[[noreturn]] void refuseToWrite(const PRJEntity& entity, const std::string& reason) {
  throw XMLError(0, quoted(entity) + " cannot be written" + reason);
}

// Identity

void writeIdentity(XMLNode& element, const PRJEntity& entity, const ZYNSerial& serial) {
  // The serial is handed in because that of an attribute or group can differ from the entity's
  // own, see isFirst.
  element.addAttribute("serial", serial.makeString());
  element.addAttribute("name", entity.getName());
  const PRJNotes* const notes = entity.getNotes();
  if (notes && !std::string_view(notes->getText()).empty()) element.addAttribute("notes", notes->getText());
}

// Throws instead of returning an invalid serial, so callers can use the result as a key at once.
ZYNSerial serialIn(const XMLNode& element) {
  const ZYNSerial serial(textIn(element, "serial"));
  if (serial.isInvalid()) refuse(element, "no serial");
  return serial;
}

// Without the attribute the entity keeps the notes it has.
void readNotes(const XMLNode& element, PRJEntity& entity) {
  std::string notes;
  if (element.getAttribute("notes", notes)) entity.setNotes(std::make_unique<PRJNotes>(notes));
}

void readNameAndNotes(const XMLNode& element, PRJEntity& entity) {
  entity.setName(textIn(element, "name").c_str());
  readNotes(element, entity);
}

// Types stand there as in scripts, or as their numbers where scripts have no text for them.

std::string typeText(std::string_view name, uint32_t code) {
  return name.empty() ? zynscript::textOf(code) : std::string(name);
}

// The text is tried as a name first and then as a number, as typeText writes both. type stays null
// for a text that is neither and for one without a geometry type, so one check covers both cases.
const GeometryType& typeIn(const XMLNode& element) {
  const std::string text = textIn(element, "type");
  const unsigned interfaceType = zyncoreinterface::getGuiGeometryNodeInterfaceType(text);
  uint32_t code;
  const GeometryType* type = nullptr;
  if (interfaceType != noInterfaceType) {
    type = geometryTypeOfInterface(interfaceType);
  } else if (zynscript::readValue(text, code)) {
    type = geometryTypeOf(code);
  }
  if (!type) refuseUnknown(element, "there is no geometry of the type \"" + text + '"');
  return *type;
}

// Attachments

template <class Key>
Key keyIn(const XMLNode& element, std::string_view name) {
  const std::string text = textIn(element, name);
  // Compares with the same text that writeAttachments puts out. A key whose text changes is no
  // longer found in files written before.
  const auto* const found =
      std::ranges::find(allKeys<Key>, text, [](const Key& key) { return std::string_view(key.text()); });
  if (found == allKeys<Key>.end()) refuseUnknown(element, "nothing hangs at \"" + text + '"');
  return *found;
}

// Places

std::string textOf(const Transform3D::PlainRecord& transform) {
  std::string text;
  for (const double number : transform) {
    text.append(text.empty() ? "" : " ").append(zynscript::textOf(number));
  }
  return text;
}

// Needs as many numbers as the record holds. Words are converted by readValue, the counterpart of
// the textOf that wrote them, and not by the number format of the stream.
Transform3D::PlainRecord transformIn(const XMLNode& element) {
  Transform3D::PlainRecord record;
  std::istringstream text(textIn(element, "transform"));
  for (double& number : record) {
    std::string word;
    if (!(text >> word) || !zynscript::readValue(word, number)) refuse(element, "no place in space");
  }
  return record;
}

bool isCollapse(int to, int direction) { return to >= 0 && to <= 3 && direction >= 1 && direction <= 3; }

void writePlace(XMLNode& element, const PRJTransfObj& object) {
  const auto [transform, to, direction] = placeOf(object);
  element.addAttribute("transform", textOf(transform));
  // The pair 0 and 1 goes without saying. A pair outside the ranges of isCollapse is left out too,
  // since readPlace would refuse it.
  if ((to == 0 && direction == 1) || !isCollapse(to, direction)) return;
  element.addAttribute("collapsed_to", to);
  element.addAttribute("collapse_direction", direction);
}

void readPlace(const XMLNode& element, PRJTransfObj& object) {
  StoredPlace place = placeOf(object);
  place.transform = transformIn(element);
  // The joined texts are empty only if both are, so one attribute without the other gets in here
  // and is refused. With neither, the object keeps the collapse it has.
  if (!(textIn(element, "collapsed_to") + textIn(element, "collapse_direction")).empty()) {
    int to = 0, direction = 1;
    const bool isWhole =
        element.getAttribute("collapsed_to", to) && element.getAttribute("collapse_direction", direction);
    if (!isWhole || !isCollapse(to, direction)) refuse(element, "no such collapse");
    place.collapsedTo = to, place.collapseDirection = direction;
  }
  setPlace(object, place);
}

// The power map of a net, which has a file of its own while the project is open.

void writeMap(XMLNode& element, const PRJQXNet& net) {
  // A net without a map gets no child, and makeObject then makes it like other types.
  if (!net.getNet()) return;
  XMLNode& map = element.addChild(XMLNode("power_map"));
  map.addAttribute("file", net.getFileName());
  map.addAttribute("text", net.getNet()->getText());
}

void writeMapFile(const XMLNode& map, const std::string& path) {
  const std::string text = textIn(map, "text");
  OSFile file(path);
  if (!file.open(FileMode::write) || !file.writeNoFlush(text.data(), text.size()) || !file.close()) {
    refuse(map, "there is no room for the power map");
  }
}

std::unique_ptr<PRJTransfObj> readNet(const XMLNode& map, const ObjectRecord& object, const std::string& directory) {
  refuseUnread(map, {});
  // The name in the file is no more than a proposal for makeFreeFileName. The map has to be on
  // disk before the net is made, because the net receives the file name and the directory but not
  // the text.
  QXNetRecord net{object.identity};
  putText(net.fileName, PRJQXNet::makeFreeFileName(directory, textIn(map, "file")));
  writeMapFile(map, PRJQXNet::findFile(directory, std::string(::textIn(net.fileName))));
  try {
    return std::make_unique<PRJQXNet>(object, net, directory);
  } catch (const qx::QXPMReadException& error) {
    refuse(map, error.what());
  }
}

// Values

// All that is stored of an attribute but its identity.
std::string contentOf(PRJProperty& attribute) {
  // Serves the comparison in findSame and does not go into a file. References stand as the serials
  // that the record holds, so two attributes are alike only if they name the same entities, not
  // merely similar ones.
  XMLNode element("content");
  RecordWriter writer(element, [](const EntityRecord& identity) { return ZYNSerial(identity.serial); });
  exchangeValues(attribute, writer);
  for (const auto& [kind, face, entity] : attribute.attachments().getOwn()) {
    element.addAttribute(std::string(kind.text()) + '.' + face.text(), entity->getSerial().makeString());
  }
  return zynscript::writeXML(element);
}

}  // namespace

// Writing

void ModelWriter::addUsed(PRJEntity& entity) {
  // Just these two kinds have elements that a serial could point at; anything else ends the
  // writing.
  if (auto* const attribute = dynamic_cast<PRJProperty*>(&entity)) return add(*attribute);
  if (const auto* const group = dynamic_cast<const PRJGroup*>(&entity)) return add(*group);
  refuseToWrite(entity, "");
}

// A record names it.
PRJProperty* ModelWriter::findNamed(const ZYNSerial& serial) const {
  // around_ holds the assemblies that elementOf is inside of, outermost first. Backwards, the
  // nearest one wins, and the library of the project comes last.
  for (const SmartAssembly* const assembly : around_ | std::views::reverse) {
    if (PRJProperty* const named = assembly->findAttributeBySerial(serial)) return named;
  }
  return project_.attributeLibrary.find(serial);
}

// Gives a writer that turns the serial in a record into the one used in the file, and on the way
// adds the attribute that is named. What the holder uses is asked first and findNamed second. A
// serial that leads nowhere gives no value. The writer holds on to this ModelWriter and must not
// outlive it.
RecordWriter ModelWriter::writerInto(XMLNode& element, PRJEntity& holder) {
  std::unordered_map<ZYNSerial, PRJProperty*> uses;  // which may belong to another project
  for (PRJEntity* const used : usesOf(holder)) {
    if (auto* const attribute = dynamic_cast<PRJProperty*>(used)) uses.emplace(attribute->getSerial(), attribute);
  }
  return {element, [this, uses = std::move(uses)](const EntityRecord& identity) -> std::optional<ZYNSerial> {
            const auto used = uses.find(identity.serial);
            PRJProperty* const named = used == uses.end() ? findNamed(identity.serial) : used->second;
            if (!named) return std::nullopt;
            add(*named);
            return written_.at(named);
          }};
}

// True on the first call for an entity, which also settles its serial in the file. Entities of two
// projects may share one: the second then gets its last word raised by one until the serial is
// free. The entity is noted before its element is made, so attributes that name each other do not
// lead to endless recursion, and written_.at() finds a serial after add().
bool ModelWriter::isFirst(const PRJEntity& entity) {
  if (written_.contains(&entity)) return false;
  zynserial serial = entity.getSerial();
  while (!serials_.insert(serial).second) ++serial.words[3];  // the same one each time
  written_.emplace(&entity, serial);
  return true;
}

void ModelWriter::add(PRJProperty& attribute) {
  // elementOf may itself add the attributes that this one names, and this element is appended
  // after it returns. So what is named comes first, as readAttachments needs it.
  if (isFirst(attribute)) entities_.push_back(elementOf(attribute));
}

void ModelWriter::add(const PRJGroup& group) {
  if (!isFirst(group)) return;
  XMLNode& element = entities_.emplace_back("group");
  const auto kind = static_cast<uint32_t>(group.getKind());
  element.addAttribute("type", typeText(zyncoreinterface::getGuiGroupInterfaceTypeName(kind), kind));
  writeIdentity(element, group, written_.at(&group));
}

// A built-in attribute is written with its identity alone, because the reader takes it by name
// from the library of the project. For others the attachments and values follow, and both can add
// further entities.
XMLNode ModelWriter::elementOf(PRJProperty& attribute) {
  const uint32_t code = attribute.getTypeCode();
  const AttributeClass* const type = findAttributeClass(code);
  if (!type) refuseToWrite(attribute, "");
  XMLNode element("attribute");
  element.addAttribute("type", typeText(zyncoreinterface::getGuiAttributeInterfaceTypeName(code), code));
  writeIdentity(element, attribute, written_.at(&attribute));
  if (attribute.isBuiltIn()) return element;
  writeAttachments(element, attribute);
  RecordWriter writer = writerInto(element, attribute);
  exchangeValues(attribute, writer);
  return element;
}

void ModelWriter::writeAttachments(XMLNode& element, const PRJEntity& holder) {
  for (const auto& [kind, face, entity] : listAttached(holder)) {
    // Has to come before the look into written_, which has no entry for an entity that was not
    // added.
    addUsed(*entity);
    XMLNode& child = element.addChild(XMLNode("attachment"));
    child.addAttribute("kind", kind.text());
    child.addAttribute("face", face.text());
    child.addAttribute("entity", written_.at(entity).makeString());
  }
}

void ModelWriter::add(PRJTransfObj& object) { objects_.push_back(elementOf(object, "object", 0)); }

// readRoot finds the element again by this name, so both need the same one.
void ModelWriter::addRoot(PRJTransfObj& object, std::string_view name) {
  objects_.push_back(elementOf(object, name, 0));
}

void ModelWriter::addSettings() {
  XMLNode element("settings");
  // Attributes that the settings name land in entities_, and so before this element once moveInto
  // has run.
  RecordWriter writer = writerInto(element, project_);
  project_.exchangeRecords(writer);
  objects_.push_back(std::move(element));
}

// Writes an object with everything below it. Unlike an attribute it does not pass through isFirst:
// its own serial goes out unchanged, so that attributes which name an object still fit.
XMLNode ModelWriter::elementOf(PRJTransfObj& object, std::string_view name, int depth) {
  const GeometryType* const type = geometryTypeOf(object.getTypeCode());
  if (!type) refuseToWrite(object, "");
  // Refused now rather than written to a file that cannot be read back. The topmost object has
  // depth 0, so depth 1900 still passes and 1901 does not.
  if (depth > deepest) refuseToWrite(object, ": it is nested too deeply");
  XMLNode element(name);
  const std::string_view typeName = zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(type->interfaceType);
  element.addAttribute("type", typeText(typeName, type->typeCode));
  writeIdentity(element, object, object.getSerial());
  writePlace(element, object);

  RecordWriter writer = writerInto(element, object);
  exchangeValues(object, writer);
  if (const auto* const net = dynamic_cast<const PRJQXNet*>(&object)) writeMap(element, *net);
  for (const PRJEntity* const holder : attachmentHoldersOf(object)) writeAttachments(element, *holder);

  const auto* const assembly = dynamic_cast<const SmartAssembly*>(&object);
  if (assembly) {
    // The assembly stays on around_ while its attributes and children are written, so that
    // findNamed also finds what it keeps. It has to come off again before the next sibling.
    around_.push_back(assembly);
    for (PRJProperty* const attribute : assembly->getAttributes()) {
      add(*attribute);
      // Tells the reader that the attribute belongs to this assembly and not to the library. The
      // attribute itself stands among the entities.
      element.addChild(XMLNode("keeps")).addAttribute("entity", written_.at(attribute).makeString());
    }
  }
  if (PRJComposite* const composite = object.asComposite()) {
    for (const auto& child : composite->userChildren()) element.addChild(elementOf(*child, "object", depth + 1));
  }
  if (assembly) around_.pop_back();
  return element;
}

// Entities go before objects, as the reader resolves serials from what it has read. written_ stays
// filled, so an entity that was moved out is not written a second time by later calls.
void ModelWriter::moveInto(XMLNode& parent) {
  for (std::vector<XMLNode>* const elements : {&entities_, &objects_}) {
    for (XMLNode& element : *elements) parent.addChild(std::move(element));
    elements->clear();
  }
}

// Reading

ModelReader::ModelReader(Project& project, Purpose purpose)
    : project_(project),
      purpose_(purpose),
      references_{[this](const ZYNSerial& serial) {
                    // find() also notes whether the attribute found is one of unequalled_, which
                    // readAttribute asks about later.
                    PRJEntity* const entity = find(serial);
                    return entity ? entity->asProperty() : nullptr;
                  },
                  [this](const ZYNSerial& serial) {  // what is not in the file may stand in the project
                    // Maps the serial of an object in the file to the one it gets in the project.
                    // When adding, that one is new, so no attribute of the project can name it
                    // yet; hence the mark.
                    const auto known = objects_.find(serial);
                    if (known == objects_.end()) return serial;
                    namesNewcomer_ = true;
                    return known->second;
                  }} {}

// When adding, attributes that no assembly has taken go from last to first, since a later one can
// have an earlier one attached. Then what added_ has noted is taken out of the project, and the
// mark for changes gets its former value back.
ModelReader::~ModelReader() {
  if (purpose_ == Purpose::restore) {  // the whole project goes, and its objects before what hangs on them
    for (auto& attribute : kept_) project_.attributeLibrary.add(std::move(attribute));
    return;
  }
  while (!kept_.empty()) kept_.pop_back();
  const auto modified = project_.state.modified;  // nothing was changed
  Companions(added_.numbers).takeOut(project_);
  project_.state.modified = modified;
}

// To be called when everything has been read well. It empties the set, which leaves the destructor
// no numbers to take out.
std::set<unsigned> ModelReader::keep() { return std::exchange(added_.numbers, {}); }

void ModelReader::tellNewNames() const {
  if (newNames_.empty()) return;
  zynscript::note("names that are taken have changed: " + listNames({newNames_.begin(), newNames_.end()}));
}

// Null for a serial that has not been read. unequalled_ holds the new attributes that name an
// object of the file, directly or through another attribute; whoever names one of them cannot have
// an equal in the project either.
PRJEntity* ModelReader::find(const ZYNSerial& serial) {
  const auto known = entities_.find(serial);
  if (known == entities_.end()) return nullptr;
  namesNewcomer_ |= unequalled_.contains(known->second);
  return known->second;
}

// Finds out beforehand which attributes belong to assemblies, at whatever depth these stand,
// because the attributes are read before the objects. max_size() stands for not read yet, as no
// index reaches it; readAttribute puts the real index there.
void ModelReader::noteKept(const XMLNode& parent) {
  for (const XMLNode& child : parent.getChildren()) {
    if (child.getName() == "keeps") keptAt_.emplace(ZYNSerial(textIn(child, "entity")), kept_.max_size());
    noteKept(child);
  }
}

void ModelReader::readKept(const XMLNode& element, SmartAssembly& assembly) {
  for (const XMLNode* const child : element.getChildren({"keeps"})) {
    const auto known = keptAt_.find(ZYNSerial(textIn(*child, "entity")));
    // Fails for an attribute that was not read and for one that an earlier assembly has taken, as
    // the move below leaves a null pointer in kept_.
    const bool isThere = known != keptAt_.end() && known->second < kept_.size() && kept_[known->second];
    if (!isThere) refuse(*child, "nothing of that serial stands before");
    assembly.addAttribute(std::move(kept_[known->second]));
  }
}

void ModelReader::readEntities(const XMLNode& parent) {
  // Serials count within one parent, so nothing of an earlier one may be found. kept_, added_ and
  // newNames_ go on. The two calls below have to come before the loop, in which readAttribute asks
  // for both results.
  entities_.clear(), objects_.clear(), unequalled_.clear(), keptAt_.clear(), readNow_.clear(), namesakes_.clear();
  noteKept(parent);
  noteSerials(parent);  // of objects that attributes name, such as a monitor point
  for (const XMLNode* const element : parent.getChildren({"attribute", "group"})) {
    const bool isNew = !entities_.contains(serialIn(*element));
    if (!isNew) refuse(*element, "a serial that another one has");
    element->getName() == "group" ? readGroup(*element) : readAttribute(*element);
  }
}

void ModelReader::readGroup(const XMLNode& element) {
  refuseUnread(element, {});
  const std::string text = textIn(element, "type");
  unsigned kind = zyncoreinterface::getGuiGroupInterfaceType(text);
  if (kind == noInterfaceType) zynscript::readValue(text, kind);
  // The number may come straight from the file, so the range is checked before it is cast and used
  // as a kind.
  if (kind >= std::size(groupKeys)) refuseUnknown(element, "there are no groups of the kind \"" + text + '"');
  EntityRecord identity;
  identity.setName(textIn(element, "name"));
  const auto groupKind = static_cast<GroupKind>(kind);
  // Users see aisles and join them by name. Those in which parts are corrected together belong to their board.
  const bool isOfParts = groupKind == GroupKind::blockCorrection && purpose_ == Purpose::add;
  // Has to be asked before the group is added. An existing group is joined and keeps its own
  // notes.
  const bool isNew = isOfParts || !project_.groups.find(groupKind, identity.getName());
  // When adding, the serial in the file is just the key in entities_ and does not reach the group.
  if (purpose_ == Purpose::restore) identity.serial = serialIn(element);
  if (identity.getName().empty()) refuse(element, "a group needs a name");
  PRJGroup* const group =
      isOfParts ? &project_.groups.addAnother(groupKind, identity) : project_.groups.add(groupKind, identity);
  if (isNew) readNotes(element, *group);
  entities_[serialIn(element)] = group;
}

// Makes the attribute with its values and attachments but leaves it out of the library. The caller
// owns it and can compare it first, and drop it if the project has an equal one. References are
// resolved on the way, which may raise namesNewcomer_.
std::unique_ptr<PRJProperty> ModelReader::makeAttribute(const XMLNode& element) {
  const std::string text = textIn(element, "type");
  const AttributeClass* const type = findAttributeClass(zyncoreinterface::getGuiAttributeInterfaceType(text));
  if (!type) refuseUnknown(element, "there are no attributes of the type \"" + text + '"');
  RecordReader reader(element, references_);
  const TypedAttributeRecord record = readRecord(*type, reader);
  std::unique_ptr<PRJProperty> made = type->make(record, reader.finder());
  setValues(*made, record, reader);  // also what a new one does not have, such as a colour that is none
  reader.finish({"attachment"});
  readNameAndNotes(element, *made);
  readAttachments(element, *made);
  return made;
}

// Takes one of three ways: a built-in material is looked up by name, an attribute that an assembly
// keeps waits in kept_ for readKept, and others go to the library or are replaced by an equal one
// that is there. In each case entities_ then leads from the serial in the file to the attribute
// that stands for it.
void ModelReader::readAttribute(const XMLNode& element) {
  const ZYNSerial serial = serialIn(element);
  const std::string name = textIn(element, "name");
  isLastNew_ = false;
  if (textIn(element, "type") == "thermal" && PRJThermalP::isBuiltInName(name)) {
    AttributeLibrary& library = project_.attributeLibrary;
    lastAttribute_ = library.findByName<PRJThermalP>(name);
    if (!lastAttribute_) refuse(element, "there is no \"" + name + '"');
    if (purpose_ == Purpose::restore) {  // with its serial and notes, and at its place in the list
      auto builtIn = library.remove(*lastAttribute_);
      builtIn->setSerial(serial);
      readNotes(element, *builtIn);
      library.add(std::move(builtIn));
    }
  } else if (const auto kept = keptAt_.find(serial); kept != keptAt_.end()) {
    // The index at which the next line puts it: with two attributes in kept_ this is 2. readKept
    // takes it from there.
    kept->second = kept_.size();
    lastAttribute_ = kept_.emplace_back(makeAttribute(element)).get();
    if (purpose_ == Purpose::restore) lastAttribute_->setSerial(serial);
  } else {
    // Lowered right before makeAttribute, whose lookups raise it, so that it speaks of this
    // attribute alone.
    namesNewcomer_ = false;
    std::unique_ptr<PRJProperty> made = makeAttribute(element);
    const std::string wanted = made->getName();
    // The search is spared when the attribute names a newcomer, since nothing in the project can
    // equal it. If an equal one is found, made is dropped at the end of this branch.
    lastAttribute_ = purpose_ == Purpose::add && !namesNewcomer_ ? findSame(*made) : nullptr;
    if (!lastAttribute_) {
      if (purpose_ == Purpose::restore) made->setSerial(serial);
      AttributeLibrary& library = project_.attributeLibrary;
      // A restore takes names as they stand. When adding, a taken name leads to addNew, and the
      // change is told by tellNewNames.
      const bool keepsName = purpose_ == Purpose::restore || isNameFree(*made);
      lastAttribute_ = keepsName ? library.add(std::move(made)) : addNew(library, std::move(made));
      isLastNew_ = true;
      if (namesNewcomer_) unequalled_.insert(lastAttribute_);
    }
    if (wanted != lastAttribute_->getName()) newNames_.insert('"' + wanted + "\" to " + quoted(*lastAttribute_));
  }
  entities_[serial] = lastAttribute_;
  // From now on findSame does not give this attribute to another one of the file, and isNameFree
  // lets other types share its name.
  readNow_.insert(lastAttribute_);
}

// What comes together may share a name, as it did where it was stored, when the types differ. A typical material even
// has to have the name of its finish.
bool ModelReader::isNameFree(const PRJProperty& attribute) const {
  // An attribute of the same type with the name is in the way in any case, one of another type
  // only if it was in the project before this reading and has not been matched by it.
  return std::ranges::none_of(attributeRules, [&](const AttributeRule& rule) {
    const auto isInTheWay = [&](const PRJProperty& other) {
      return rule.type == attribute.getTypeCode() || !readNow_.contains(&other);
    };
    return project_.attributeLibrary.list(rule.type).findByName(attribute.getName(), isInTheWay);
  });
}

// That of the project which would be stored alike, unless it stands for another one of the file by now. One that came
// before may have got a number behind its name.
PRJProperty* ModelReader::findSame(PRJProperty& attribute) {
  const std::string name = attribute.getName();
  // A quick way out: with the name free there is no namesake to compare, and contentOf need not be
  // worked out.
  if (!isNameTaken(project_.attributeLibrary, name)) return nullptr;
  const std::string content = contentOf(attribute);
  const uint32_t type = attribute.getTypeCode();
  // The name itself comes first, then the numbered ones. For each, what namesakes_ remembers is
  // searched before readNext fetches more, and attributes that were taken in the meantime are
  // thrown out.
  for (const bool hasNumber : {false, true}) {
    Namesakes& known = namesakes_[{type, hasNumber, hasNumber ? numberedName(name, 0) : name}];
    do {
      auto [same, end] = known.byContent.equal_range(content);
      while (same != end && readNow_.contains(same->second)) same = known.byContent.erase(same);
      if (same != end) return same->second;
    } while (readNext(known, type, hasNumber ? numberedName(name, known.names + 1) : name, hasNumber));
  }
  return nullptr;
}

// Looks at each attribute of the project once, however many come, and at none behind the one that is found. False:
// there are no more.
bool ModelReader::readNext(Namesakes& known, uint32_t type, const std::string& name, bool hasNumber) {
  if (known.areAll) return false;
  const AttributeLibrary& library = project_.attributeLibrary;
  const std::vector<PRJProperty*> named = library.list(type).findAllByName(name);
  for (PRJProperty* const one : named) {
    if (!readNow_.contains(one)) known.byContent.emplace(contentOf(*one), one);
  }
  ++known.names;
  // The plain name is done after one call. Numbered names go on until one is free: if 1 and 2 are
  // there, the call for 3 finds nothing and the one after it returns false. A number that just
  // another type has does not end the search.
  known.areAll = !hasNumber || (named.empty() && !isNameTaken(library, name));
  return true;
}

void ModelReader::readAttachments(const XMLNode& element, PRJEntity& holder) {
  for (const XMLNode* const child : element.getChildren({"attachment"})) {
    refuseUnread(*child, {});
    // Finds only what was read before, which the order of writing provides for. The checks that
    // follow come before attachTo, so nothing is attached that does not fit.
    PRJEntity* const entity = find(ZYNSerial(textIn(*child, "entity")));
    if (!entity) refuse(*child, "nothing of that serial stands before");
    const auto kind = keyIn<AttachKind>(*child, "kind");
    if (!canHangUnder(kind, *entity)) refuse(*child, "this cannot hang there");
    const auto face = keyIn<AttachFace>(*child, "face");
    attachTo(holder, *entity, kind, face);
  }
}

// A record also names the material that a part only has from the assembly around it.
void ModelReader::takeOffUnlisted(const XMLNode& element, PRJEntity& holder) {
  const std::vector<const XMLNode*> stored = element.getChildren({"attachment"});
  for (const auto& [kind, face, entity] : listAttached(holder)) {
    // Kind and face together make the place; the entity is not compared, because readValues
    // attaches the listed ones again right after this.
    const bool isListed = std::ranges::any_of(stored, [&](const XMLNode* child) {
      return textIn(*child, "kind") == kind.text() && textIn(*child, "face") == face.text();
    });
    if (!isListed) detachFrom(holder, kind, face);
  }
}

// Of all objects, since each can name any other one.
void ModelReader::noteSerials(const XMLNode& parent) {
  for (const XMLNode* const element : parent.getChildren({"object"})) {
    const ZYNSerial serial = serialIn(*element);
    // All serials have to be known before the first object is made: makeObject takes its own from
    // here with at(). A restore maps each to itself, an addition to a new one.
    const auto [noted, isNew] = objects_.try_emplace(serial, serial);
    if (!isNew) refuse(*element, "a serial that another one has");
    if (purpose_ == Purpose::add) noted->second.makeNewSerial();
    noteSerials(*element);
  }
}

// Gives the objects to the caller, who has to put them in their place. Each is read into a
// temporary assembly, because settings can need the model around them, and taken off it before the
// next. The destructor of Desk removes that assembly also when an element is refused.
std::vector<std::unique_ptr<PRJTransfObj>> ModelReader::readObjects(const XMLNode& parent) {
  struct Desk {  // in the model, where the settings of one object find others, but not among what users see
    explicit Desk(PRJAssembly& system) : system(system), assembly(*system.addChild(std::make_unique<PRJAssembly>())) {}
    ~Desk() { system.removeChild(assembly); }
    PRJAssembly &system, &assembly;
  } const desk(*project_.geometricModel.getSystemAssembly());
  refuseUnread(parent, {"attribute", "group", "object"});
  std::vector<std::unique_ptr<PRJTransfObj>> objects;
  for (const XMLNode* const element : parent.getChildren({"object"})) {
    readObject(*element, desk.assembly);
    // readObject appends at the end, so the last child is the one just read.
    objects.push_back(desk.assembly.removeChild(*desk.assembly.userChildren().back()));
  }
  return objects;
}

// Fills an object that the project already has, instead of making one. It takes over the serial
// from the file, even when adding, as objects_ maps that serial to itself.
void ModelReader::readRoot(const XMLNode& parent, std::string_view name, PRJTransfObj& object) {
  const XMLNode* const element = parent.getChild(name);
  if (!element) refuse(parent, "no element \"" + std::string(name) + '"');
  const bool isNew = objects_.try_emplace(serialIn(*element), serialIn(*element)).second;
  noteSerials(*element);
  const bool isFree = project_.objects.changeSerial(object, serialIn(*element));
  if (!isNew || !isFree) refuse(*element, "a serial that another one has");
  // The children that are there have to leave before fillObject, as readContent would otherwise
  // take them for parts to be matched with the stored ones. They are destroyed at the end of the
  // method.
  PRJComposite::Objects ofNewProjects;  // such as a domain
  if (PRJComposite* const composite = object.asComposite()) composite->releaseChildrenInto(ofNewProjects);
  readNameAndNotes(*element, object);
  readAttachments(*element, object);
  fillObject(*element, object);
}

// Needs readEntities before it, because the settings can name attributes.
void ModelReader::readSettings(const XMLNode& parent) {
  const XMLNode* const element = parent.getChild("settings");
  if (!element) refuse(parent, "no settings");
  RecordReader reader(*element, references_);
  project_.exchangeRecords(reader);
  reader.finish({});
}

// Makes an object of the type with its serial, name and attachments, while place, values and
// content wait for fillObject, which runs when it is in the model.
std::unique_ptr<PRJTransfObj> ModelReader::makeObject(const XMLNode& element, const GeometryType& type) {
  ObjectRecord record;
  initGeometryRecord(record, type.typeCode, "");
  const XMLNode* const map = type.typeCode == TypeCode::net ? element.getChild("power_map") : nullptr;
  auto object = map ? readNet(*map, record, project_.projectDirectory) : type.make(record);
  object->setSerial(objects_.at(serialIn(element)));
  if (PRJComposite* const composite = object->asComposite()) {
    const std::vector<const XMLNode*> children = element.getChildren({"object"});
    const auto& own = composite->userChildren();
    // Some objects are made with parts of their own. These get the serials of the first stored
    // children by position, the same pairing that readContent uses later.
    for (std::size_t i = 0; i < std::min(own.size(), children.size()); ++i) {
      own[i]->setSerial(objects_.at(serialIn(*children[i])));
    }
  }
  readNameAndNotes(element, *object);
  if (auto* const assembly = dynamic_cast<SmartAssembly*>(object.get())) readKept(element, *assembly);
  for (PRJEntity* const holder : attachmentHoldersOf(*object)) readAttachments(element, *holder);  // each takes its own
  return object;
}

// The new object becomes the last child, so the order in the file is kept. insertAtRow gives null
// where the parent does not take it.
void ModelReader::readObject(const XMLNode& element, PRJComposite& into) {
  PRJTransfObj* const object = insertAtRow(into, into.userChildren().size(), makeObject(element, typeIn(element)));
  if (!object) refuse(element, quoted(into) + " cannot contain this");
  fillObject(element, *object);
}

// An object goes by what is around it, and what is in it by the object. So it is put into its place first, and again
// when it is whole, to the last bit.
void ModelReader::fillObject(const XMLNode& element, PRJTransfObj& object) {
  readPlace(element, object);
  readValues(element, object);
  readContent(element, object);
  readPlace(element, object);
  if (auto* const part = dynamic_cast<GOGenericObject*>(&object)) part->rebuildLater();
}

// The record can bring attachments that the file does not list, so after the values these are
// taken off and the listed ones attached again, although makeObject or the caller has read them
// once.
void ModelReader::readValues(const XMLNode& element, PRJTransfObj& object) {
  RecordReader reader(element, references_);
  exchangeValues(object, reader);
  const bool isNet = dynamic_cast<const PRJQXNet*>(&object), isSmart = dynamic_cast<const SmartAssembly*>(&object);
  // Names the children that are read elsewhere. A power map is expected only at a net, and kept
  // attributes only at a smart assembly.
  reader.finish({"attachment", "object", isNet ? "power_map" : "", isSmart ? "keeps" : ""});
  for (PRJEntity* const holder : attachmentHoldersOf(object)) {
    takeOffUnlisted(element, *holder);
    readAttachments(element, *holder);
  }
}

// Closes the circle from readObject over fillObject back to readObject, one level deeper each
// time. An object without stored children is left as it is, whether or not it can contain some.
void ModelReader::readContent(const XMLNode& element, PRJTransfObj& object) {
  const std::vector<const XMLNode*> children = element.getChildren({"object"});
  if (children.empty()) return;
  PRJComposite* const composite = object.asComposite();
  if (!composite) refuse(element, quoted(object) + " cannot contain anything");
  // Taken before the loop, since readObject adds to the list. With 6 parts of its own and 8 stored
  // children, the first 6 are filled in place and the other 2 are made anew.
  const std::size_t own = composite->userChildren().size();  // such as the walls of an enclosure, which come with it
  for (std::size_t i = 0; i < children.size(); ++i) {
    if (i >= own) {
      readObject(*children[i], *composite);
      continue;
    }
    PRJTransfObj& part = *composite->userChildren()[i];
    // Pairing by position holds only if the types agree; otherwise the values of one kind would be
    // read into another.
    if (typeIn(*children[i]).typeCode != part.getTypeCode()) refuse(*children[i], "no part of " + quoted(object));
    readNameAndNotes(*children[i], part);
    readAttachments(*children[i], part);
    fillObject(*children[i], part);
  }
}
