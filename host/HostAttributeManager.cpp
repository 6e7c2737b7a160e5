/*
 * Lists, edits, creates, copies and deletes the attributes of a project for commands, and
 * exchanges them with libraries. An attribute is found by its number, and its node is made on
 * first request and kept until the attribute leaves the list. Attributes that are taken out in one
 * call form one group, together with what came from a library for them. Each data set handed to
 * the command points to that same group, so undo and redo move it as a whole: createAttributes
 * brings groups back, and flushAgain takes them out again.
 */
#include "HostAttributeManager.h"

#include <ranges>
#include <unordered_set>

#include "AttributeUsers.h"
#include "HostLibraries.h"
#include "data/DataChangeRecord.h"
#include "datasets/AttributeDataSet.h"
#include "host/stored/AttributeCsv.h"
#include "host/stored/ModelText.h"
#include "host/stored/StoredFile.h"
#include "model/Uses.h"
#include "project/AttributeNames.h"
#include "project/operations/Companions.h"
#include "zynscript/Command.h"

using zynguinodes::GuiNodeId;

namespace {

// Attributes form a flat list, so a node has neither parent nor children. It refers to its
// attribute without owning it, and leaveList must therefore drop the node when the attribute goes.
class AttributeNode final : public zyninterface::GuiAttributeInterface {
 public:
  AttributeNode(PRJProperty& attribute, GuiNodeId id, HostResolver& resolver)
      : attribute_(attribute), id_(id), resolver_(resolver) {}
  GuiNodeId getId() const override { return id_; }
  std::string getNodeName() const override { return attribute_.getName(); }
  GuiNode* getParent() const override { return nullptr; }
  std::vector<GuiNode*> getChildren() const override { return {}; }
  bool exportToCSV(const std::string& file) override { return exportAttribute(attribute_, resolver_, file); }

 private:
  PRJProperty& attribute_;
  GuiNodeId id_;
  HostResolver& resolver_;
};

// What a command keeps of each attribute that it deleted: all that went together.
struct DeletedAttribute final : zyndata::DataSet {
  explicit DeletedAttribute(std::shared_ptr<Companions> all) : all(std::move(all)) {}
  // The set just carries the shared group through a command's list, so it offers neither a copy
  // nor properties.
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  void fillPropertySheet(zyndata::PropertySheet&) override {}

  std::shared_ptr<Companions> all;
};

// What attributes of different types share.
struct SharedDataSet final : zyndata::Cloned<SharedDataSet, zyndata::AttributeDataSet> {
  SharedDataSet() : Cloned("Attribute") {}
};

}  // namespace

// Nodes

zyninterface::GuiAttributeInterface& HostAttributeManager::nodeOf(PRJProperty& attribute) {
  // The same attribute yields the same node as long as it stays in the list. The selection depends
  // on that, since it compares nodes by their address.
  const unsigned number = numberOf(attribute);
  auto& node = nodes_[number];
  if (!node) node = std::make_unique<AttributeNode>(attribute, GuiNodeId{attribute.getTypeCode(), number}, resolver_);
  return *node;
}

// The selection has to let go of the node before nodes_ destroys it, or it would keep a dangling
// pointer. An attribute that nobody has asked for has no node, and then there is nothing more to
// do.
void HostAttributeManager::leaveList(PRJProperty& attribute) {
  isStateCurrent_ = false;
  const auto node = nodes_.find(numberOf(attribute));
  if (node == nodes_.end()) return;
  std::erase(selection_, node->second.get());
  nodes_.erase(node);
}

HostAttributeManager::Nodes HostAttributeManager::getRootNodes() {
  Nodes nodes;
  for (const AttributeRule& rule : attributeRules) {
    for (PRJProperty* const attribute : project_.attributeLibrary.all(rule.type)) nodes.push_back(&nodeOf(*attribute));
  }
  return nodes;
}

// Several attributes can share a name, at least across types, so the search runs through every
// type and gathers all matches in the order of attributeRules.
HostAttributeManager::Nodes HostAttributeManager::findByName(const std::string& name) {
  Nodes nodes;
  for (const AttributeRule& rule : attributeRules) {
    project_.attributeLibrary.list(rule.type).findByName(name, [&](PRJProperty& attribute) {
      nodes.push_back(&nodeOf(attribute));
      return false;  // the next one
    });
  }
  return nodes;
}

HostAttributeManager::Nodes HostAttributeManager::getAttributes(Type type) {
  Nodes nodes;
  for (PRJProperty* const attribute : project_.attributeLibrary.all(type)) nodes.push_back(&nodeOf(*attribute));
  return nodes;
}

// The number alone decides; the type in the id is not compared.
zyncoreinterface::GuiInterface* HostAttributeManager::getGuiNodeInterface(GuiNodeId id) {
  PRJProperty* const attribute = resolver_.findByNumber(id.number);
  return attribute ? &nodeOf(*attribute) : nullptr;
}

// An object that is out but may come back still has a serial under its number. An invalid serial
// means that it is gone for good.
bool HostAttributeManager::canReturn(GuiNodeId id) const { return !project_.objects.serialOf(id.number).isInvalid(); }

// Values

bool HostAttributeManager::canChange(const Node* node) {
  if (!node) zynscript::note("the attribute is not there any more");
  // This also answers for null: the test stops before attributeOf would dereference the node, and
  // the pointer itself turns into false. For an attribute that is not built in it turns into true.
  if (!node || !attributeOf(*node).isBuiltIn()) return node;
  zynscript::note('"' + node->getNodeName() + "\" cannot be changed");
  return false;
}

// The shared set serves a selection of mixed types. For the own set, the type of the node must be
// one that findAttributeClass knows, since its result is used unchecked.
std::unique_ptr<zyndata::DataSet> HostAttributeManager::makeDataSet(const Node& node, bool isOwn) {
  if (!isOwn) return std::make_unique<SharedDataSet>();
  return findAttributeClass(getTypeCode(node))->makeDataSet(&resolver_);
}

void HostAttributeManager::changed(Node& node, const std::string&, const Record&) {
  const PRJProperty& attribute = attributeOf(node);
  const uint32_t type = attribute.getTypeCode();
  project_.state.attributeChanged(type, &attribute);
  const bool decidesOnVariables = type == AttributeType::fluid || type == AttributeType::material;
  // An attribute without users has no effect on the model, so the variables need no refresh for
  // it.
  if (decidesOnVariables && attribute.getUseCount() > 0) project_.refreshSolvedVariables();
}

// Coming and going

zyninterface::GuiAttributeInterface* HostAttributeManager::createAttribute(Type type, bool) {
  // The resolver returns an interface and not the attribute itself, so the way to the node leads
  // through the number.
  const Interface::IProperty* const made = resolver_.createAttribute(type);
  return made ? &nodeOf(*resolver_.findByNumber(resolver_.getAttributeId(*made))) : nullptr;
}

zyninterface::GuiAttributeInterface* HostAttributeManager::copyAttribute(
    zyninterface::GuiAttributeInterface& attribute) {
  // Chosen before the copy joins the library, so that the copy cannot take the name away from
  // itself.
  const std::string name = makeFreeName(project_.attributeLibrary, attribute.getNodeName());
  PRJProperty* const copy = project_.attributes.addAttributeCopy(attributeOf(attribute));
  if (copy) copy->setName(name.c_str());
  return copy ? &nodeOf(*copy) : nullptr;
}

bool HostAttributeManager::find(const zyncoreinterface::Ids& ids, std::vector<PRJProperty*>& found) const {
  std::unordered_set<const PRJProperty*> seen;
  for (const GuiNodeId id : ids) {
    PRJProperty* const attribute = resolver_.findByNumber(id.number);
    // On this failure the list may already hold the attributes found before. Both callers drop it.
    if (!attribute && canReturn(id)) {
      zynscript::note("no such attribute");
      return false;
    }
    // An id given twice must count once: deleteAttributes would otherwise add up the uses made by
    // that attribute twice.
    if (attribute && seen.insert(attribute).second) found.push_back(attribute);
  }
  return true;
}

// An attribute may go if all its uses come from others that go too. Take a transient used by a
// thermal attribute and by a block: its use count is 2. Deleting it with the thermal attribute
// finds 1 use in the group, and 2 against 1 refuses the whole call. Without the block it is 1
// against 1, and both go.
bool HostAttributeManager::deleteAttributes(const zyncoreinterface::Ids& ids, zyncoreinterface::DataSets* removed) {
  std::vector<PRJProperty*> going;
  if (!find(ids, going)) return false;
  std::unordered_map<const PRJEntity*, unsigned> usesAmongThem;  // such as that of a transient by a thermal attribute
  for (PRJProperty* const attribute : going) {
    for (const PRJEntity* const used : usesOf(*attribute)) ++usesAmongThem[used];
  }
  for (const PRJProperty* attribute : going) {
    // An attribute that no other in the group uses gets 0 here from the map, so it passes just
    // when its use count is 0 as well.
    if (attribute->getUseCount() == usesAmongThem[attribute]) continue;
    zynscript::note('"' + std::string(attribute->getName()) + "\" is in use" +
                    listAttributeUsers(project_, *attribute, going));
    return false;
  }
  takeOut(going, removed);
  return true;
}

// Unlike deleteAttributes this does not check the uses first. It takes out what it can and then
// looks up the ids again: one that is still found was left in place, and that is told.
bool HostAttributeManager::undoCreateAttributes(const zyncoreinterface::Ids& ids, zyncoreinterface::DataSets& removed) {
  std::vector<PRJProperty*> made;
  if (!find(ids, made)) return false;
  takeOut(made, &removed);
  for (const GuiNodeId id : ids) {
    const PRJProperty* const left = resolver_.findByNumber(id.number);
    if (left) zynscript::note('"' + std::string(left->getName()) + "\" stays, since it is in use");
  }
  return true;
}

void HostAttributeManager::takeOut(const std::vector<PRJProperty*>& going, zyncoreinterface::DataSets* removed) {
  // One group for the whole call, shared by as many data sets as there are attributes. Without a
  // list for them, the group lives just until the end of this method.
  const auto taken = std::make_shared<Companions>();
  for (const PRJProperty* const attribute : going) {
    const unsigned number = numberOf(*attribute);
    taken->all.insert(number);
    // What a library brought along for the attribute has to leave with it.
    taken->addThoseOf(number, companions_);
    if (removed) removed->push_back(std::make_unique<DeletedAttribute>(taken));
  }
  taken->takeOut(project_);
}

bool HostAttributeManager::createAttributes(const zyncoreinterface::DataSets& removed) {
  for (const auto& data : removed | std::views::reverse) {  // what went first may use what went after it
    Companions& all = *dynamic_cast<DeletedAttribute&>(*data).all;
    // Of three attributes deleted in one call, the first data set met here brings back all three.
    // The other two find the group in place and pass it over.
    if (all.areOut()) all.bringBack(project_);
  }
  return true;
}

zyninterface::GuiAttributeInterface* HostAttributeManager::transfer(zyninterface::GuiLibraryEntryInterface& entry,
                                                                    bool& isNew) {
  PRJProperty* attribute = nullptr;
  noteErrorsOf(entry.getNodeName(), [&] {
    ModelReader reader(project_, ModelReader::Purpose::add);
    reader.readEntities(storedIn(entry));
    attribute = reader.getLastAttribute();
    isNew = reader.isLastAttributeNew();
    // Kept under the number of the attribute, where takeOut looks for what must leave with it. An
    // attribute that was there before brought nothing, so its record stays as it is.
    if (isNew) companions_[numberOf(*attribute)] = reader.keep();
    reader.tellNewNames();
    return attribute != nullptr;
  });
  if (isNew) project_.state.modified = 1;
  return attribute ? &nodeOf(*attribute) : nullptr;
}

// The libraries are one file, which is written once for all.
bool HostAttributeManager::saveAllToLibrary(const Nodes& attributes, zyninterface::GuiLibraryInterface& library) {
  std::vector<NewEntry> entries;
  for (const auto* const node : attributes) {
    PRJProperty* const attribute = resolver_.findByNumber(node->getId().number);
    noteErrorsOf("", [&] {
      if (!attribute) return false;
      ModelWriter writer(project_);
      writer.add(*attribute);
      // The entry is made after the writer has accepted the attribute, so a failure there leaves
      // no empty entry behind.
      writer.moveInto(entries.emplace_back(NewEntry{EntryKind::attribute, attribute->getName()}).stored);
      return true;
    });
  }
  // Counted before the entries are moved away. If one of three attributes is missing, the other
  // two are still stored, but the result is false.
  const bool areAllStored = entries.size() == attributes.size();
  return !entries.empty() && addToLibrary(library, std::move(entries)) && areAllStored;
}

void HostAttributeManager::appendUnused(Type type, std::vector<PRJProperty*>& unused) const {
  for (PRJProperty* const attribute : project_.attributeLibrary.all(type)) {
    if (attribute->getUseCount() == 0) unused.push_back(attribute);  // the project uses those that are built in
  }
}

void HostAttributeManager::flush(Type type, zyncoreinterface::DataSets& removed) {
  std::vector<PRJProperty*> unused;
  appendUnused(type, unused);
  takeOut(unused, &removed);
}

// The list is complete before anything goes, so attributes of all types leave as one group and
// return as one.
void HostAttributeManager::flushAll(zyncoreinterface::DataSets& removed) {
  std::vector<PRJProperty*> unused;
  for (const AttributeRule& rule : attributeRules) appendUnused(rule.type, unused);
  takeOut(unused, &removed);
}

bool HostAttributeManager::flushAgain(const zyncoreinterface::DataSets& removed) {
  for (const auto& data : removed) {
    Companions& all = *dynamic_cast<DeletedAttribute&>(*data).all;
    // Groups go in the order in which they went the first time, the reverse of the way
    // createAttributes brings them back.
    if (!all.areOut()) all.takeOut(project_);
  }
  return true;
}
