/*
 * Keeps a tree of libraries and entries in memory and brings it in line with one XML file. Changes
 * to the tree pass through `change`, which locks the directory, reads the file again if its stamp
 * differs, runs a step on the tree and writes the whole tree back. Callers may hold nodes of an
 * older tree, so steps take only the serial from such a node and look it up in the current tree.
 * Numbers given out per serial keep node ids the same from one reading to the next. Copy, paste,
 * drop, import and export all use the XML form of a node.
 */
#include "HostLibraries.h"

#include <algorithm>
#include <filesystem>
#include <ranges>

#include "HeadlessHost.h"
#include "data/StringProperty.h"
#include "files/Paths.h"
#include "files/ZYNUserConfig.h"
#include "host/stored/ModelText.h"
#include "host/stored/StoredFile.h"
#include "solution/PDDirectory.h"
#include "solution/PDLockFile.h"
#include "zynmisc/projectNameUtils.h"

using zyninterface::GuiLibraryEntryInterface;
using zyninterface::GuiLibraryInterface;
using zynscript::note;
using zynscript::XMLError;
using zynscript::XMLNode;

namespace {

constexpr std::string_view topName = "User", librariesFile = "libraries.xml", top = "libraries";
constexpr int libraryVersion = 1;  // of the format

// Notes the refusal itself, so callers just return. Names of entries do not come through here.
bool isLibraryNameAccepted(const std::string& name) {
  if (zynmisc::projectNameUtils::isProjectNameValid(name)) return true;
  note("there can be no library \"" + name + '"');
  return false;
}

// What the sheet of a library or an entry shows.
class LibraryDataSet : public zyndata::Cloned<LibraryDataSet, zyndata::DataSet> {
 public:
  zyndata::StringProperty name{*this, 1, "name"};
  void fillPropertySheet(zyndata::PropertySheet& sheet) override { layOut(sheet, group_, name); }

 private:
  zyndata::LogicalGroup group_{"library", "Library"};
};

// What libraries and entries share. The parent is a plain pointer, null for the top, because the
// parent's `content` owns the node. `getParent` is defined further down, where HostLibrary is
// complete and can be converted to GuiNode.
template <class Base>
class LibraryNode : public Base {
 public:
  LibraryNode(HostLibrary* parent, std::string name, const ZYNSerial& serial, unsigned number)
      : name(std::move(name)), serial(serial), parent_(parent), number_(number) {}

  zynguinodes::GuiNodeId getId() const override { return {libraryTree, number_}; }
  std::string getNodeName() const override { return name; }
  zynguinodes::GuiNode* getParent() const override;
  std::vector<zynguinodes::GuiNode*> getChildren() const override { return {}; }

  std::string name;
  // The identity of the node across readings of the file; the name may change, this may not.
  const ZYNSerial serial;

 private:
  static constexpr unsigned libraryTree = 2;

  HostLibrary* parent_;
  unsigned number_;
};

class HostEntry final : public LibraryNode<GuiLibraryEntryInterface> {
 public:
  HostEntry(HostLibrary* parent, std::string name, const ZYNSerial& serial, unsigned number, const XMLNode& stored,
            EntryKind kind)
      : LibraryNode(parent, std::move(name), serial, number), stored(stored), kind_(kind) {}
  Kind getKind() const override { return kind_; }

  // The element as it was read or handed in. Only its children count later: its own serial, name
  // and kind may be out of date, as after a paste with a new serial, and `elementOf` takes those
  // from the node.
  XMLNode stored;

 private:
  EntryKind kind_;
};

}  // namespace

// Owns its children, so erasing one destroys everything below it. Children point back to this
// object, which therefore has to stay where it is; the tree holds libraries by unique_ptr for
// that.
class HostLibrary final : public LibraryNode<GuiLibraryInterface> {
 public:
  using Content = std::vector<std::unique_ptr<GuiLibraryEntryInterface>>;

  HostLibrary(HostLibraryManager& manager, HostLibrary* parent, std::string name, const ZYNSerial& serial,
              unsigned number)
      : LibraryNode(parent, std::move(name), serial, number), manager(manager) {}

  std::vector<zynguinodes::GuiNode*> getChildren() const override {
    std::vector<zynguinodes::GuiNode*> children;
    for (const auto& one : content) children.push_back(one.get());
    return children;
  }

  // Reads a library or an entry to the end of this one. With new serials it is another one than that which was written.
  void read(const XMLNode& element, bool hasNewSerials);
  void readContent(const XMLNode& element, bool hasNewSerials);

  // Gives numbers to new nodes, and lets `addToLibrary` get from a bare library to its manager.
  HostLibraryManager& manager;
  Content content;
};

namespace {

template <class Base>
zynguinodes::GuiNode* LibraryNode<Base>::getParent() const {
  return parent_;
}

// The node must be a HostLibrary or a HostEntry; with another type the cast to a reference throws
// std::bad_cast.
const ZYNSerial& serialOf(const GuiLibraryEntryInterface& node) {
  const auto* const library = dynamic_cast<const HostLibrary*>(&node);
  return library ? library->serial : dynamic_cast<const HostEntry&>(node).serial;
}

// Refers to the name inside the node, so that assigning to the result renames it.
std::string& nameOf(GuiLibraryEntryInterface& node) {
  auto* const library = dynamic_cast<HostLibrary*>(&node);
  return library ? library->name : dynamic_cast<HostEntry&>(node).name;
}

// Declared ahead because `writeContent` and `elementOf` call each other to go down the tree.
XMLNode elementOf(const GuiLibraryEntryInterface& node);

void writeContent(XMLNode& element, const HostLibrary& library) {
  for (const auto& one : library.content) element.addChild(elementOf(*one));
}

XMLNode elementOf(const GuiLibraryEntryInterface& node) {
  const auto* const library = dynamic_cast<const HostLibrary*>(&node);
  XMLNode element(library ? "library" : "entry");
  element.addAttribute("serial", serialOf(node).makeString());
  element.addAttribute("name", node.getNodeName());
  if (library) {
    writeContent(element, *library);
  } else {
    element.addAttribute("kind", node.getKind() == EntryKind::geometry ? "geometry" : "attribute");
    // Just the children are copied, since the attributes above already come from the node's
    // present state.
    for (const XMLNode& child : storedIn(node).getChildren()) element.addChild(child);
  }
  return element;
}

// Null when it is not there.
GuiLibraryEntryInterface* find(HostLibrary& library, const ZYNSerial& serial) {
  if (library.serial == serial) return &library;
  // Depth first: a child is compared before its own content is searched.
  for (const auto& one : library.content) {
    if (serialOf(*one) == serial) return one.get();
    auto* const inner = dynamic_cast<HostLibrary*>(one.get());
    if (auto* const found = inner ? find(*inner, serial) : nullptr) return found;
  }
  return nullptr;
}

// Uses nothing but the serial and, for the note, the name of the given node, which may belong to
// an older tree. An entry found under that serial gives null too.
HostLibrary* findLibrary(HostLibrary& tree, const GuiLibraryEntryInterface& library) {
  auto* const found = dynamic_cast<HostLibrary*>(find(tree, serialOf(library)));
  if (!found) note("there is no library \"" + library.getNodeName() + "\" any more");
  return found;
}

// Takes the serial by value, so it may come from the very node that is destroyed here. Only the
// top has no parent, which is how it is told from a missing node.
bool remove(HostLibrary& tree, ZYNSerial serial) {
  auto* const node = find(tree, serial);
  auto* const parent = node ? dynamic_cast<HostLibrary*>(node->getParent()) : nullptr;
  if (!parent) {
    note(node ? "the top library stays" : "the entry is not there any more");
    return false;
  }
  std::erase_if(parent->content, [node](const auto& one) { return one.get() == node; });
  return true;
}

// Starts at the node itself, so a node is in itself. With A in the top and B in A, B is in A but A
// is not in B. Moves ask this to avoid putting a library below itself.
bool isIn(const zynguinodes::GuiNode* node, const ZYNSerial& serial) {
  for (; node; node = node->getParent()) {
    if (serialOf(dynamic_cast<const GuiLibraryEntryInterface&>(*node)) == serial) return true;
  }
  return false;
}

// The object of an entry is called as the entry is.
XMLNode renamed(const XMLNode& stored, std::string_view name) {
  XMLNode element(stored.getName());
  // The last child is taken to be the object; those before it are copied unchanged. Without
  // children this is null and the loop does nothing.
  const XMLNode* const last = stored.getChildren().empty() ? nullptr : &stored.getChildren().back();
  for (const auto& attribute : stored.getAttributes()) element.addAttribute(attribute.name, attribute.text);
  for (const XMLNode& child : stored.getChildren()) {
    if (&child != last) {
      element.addChild(child);
      continue;
    }
    XMLNode& object = element.addChild(XMLNode(child.getName()));
    // Replaces a "name" that is there but adds none. Objects further inside keep their names.
    for (const auto& [key, text, isUTF8] : child.getAttributes()) object.addAttribute(key, key == "name" ? name : text);
    for (const XMLNode& inner : child.getChildren()) object.addChild(inner);
  }
  return element;
}

// Throws XMLError where an entry holds something else than it should.
void checkEntries(const HostLibrary& library, HeadlessHost& scratch) {
  for (const auto& one : library.content) {
    if (const auto* const inner = dynamic_cast<const HostLibrary*>(one.get())) {
      checkEntries(*inner, scratch);
      continue;
    }
    // A new reader for each entry, so `getLastAttribute` cannot answer with what an earlier entry
    // brought. The project they read into is shared by the whole check.
    ModelReader reader(scratch.project, ModelReader::Purpose::add);
    reader.readEntities(storedIn(*one));
    const bool hasObjects = !reader.readObjects(storedIn(*one)).empty();
    const bool isWhole = one->getKind() == EntryKind::geometry ? hasObjects : reader.getLastAttribute() != nullptr;
    if (!isWhole) throw XMLError(storedIn(*one).line, "an entry with nothing in it");
  }
}

// The directory of the libraries, locked while this lives.
class LockedPlace {
 public:
  // Members are initialised in the order they are declared, so `held_` has to stay last: `lock()`
  // already uses `lock_`, which needs `directory_`.
  explicit LockedPlace(const std::string& path)
      : directory_(path), lock_(directory_.add<PDLockFile>()), held_(lock()) {}
  ~LockedPlace() { lock_.unlock(held_); }
  explicit operator bool() const { return held_; }

 private:
  OSFile* lock() {
    constexpr int retries = 5;
    // Null, and so a false LockedPlace, when the lock file cannot be built or the lock is not
    // obtained.
    return lock_.build() ? lock_.lock(retries) : nullptr;
  }

  PDDirectory directory_;
  PDLockFile& lock_;
  OSFile* held_;
};

// Empty where the user has no place for data.
std::string getDirectory() {
  const auto data = ZYNUserConfig::instance().getDataDirectory();
  return data ? joinPath(*data, "libraries") : std::string();
}

}  // namespace

void HostLibrary::read(const XMLNode& element, bool hasNewSerials) {
  ZYNSerial own(textIn(element, "serial"));
  // An element without a valid serial gets one in either case, as the tree finds its nodes by
  // nothing else.
  if (hasNewSerials || own.isInvalid()) own.makeNewSerial();
  const std::string name = textIn(element, "name");
  const unsigned number = manager.numberOf(own);
  if (element.getName() == "library") {
    if (!zynmisc::projectNameUtils::isProjectNameValid(name)) {
      throw XMLError(element.line, "there can be no library \"" + name + '"');
    }
    auto library = std::make_unique<HostLibrary>(manager, this, name, own, number);
    // Filled before it is attached: if something inside throws, the half-read library is dropped
    // and never gets into `content`.
    library->readContent(element, hasNewSerials);
    content.push_back(std::move(library));
  } else if (element.getName() == "entry") {
    const std::string kind = textIn(element, "kind");
    if (kind != "geometry" && kind != "attribute") throw XMLError(element.line, "no entry is a \"" + kind + '"');
    // `renamed` gives the new name to one object only, so a second one would keep its old name.
    // None at all passes here, as with attributes.
    if (element.getChildren({"object"}).size() > 1) throw XMLError(element.line, "an entry with more than one object");
    content.push_back(std::make_unique<HostEntry>(this, name, own, number, element,
                                                  kind == "geometry" ? EntryKind::geometry : EntryKind::attribute));
  } else {
    throw XMLError(element.line, '"' + element.getName() + "\" stands in no library");
  }
}

// Children read before a bad one stay in `content` when this throws, so callers must discard the
// tree: `readTree` builds it aside, and `change` forgets it.
void HostLibrary::readContent(const XMLNode& element, bool hasNewSerials) {
  for (const XMLNode& child : element.getChildren()) read(child, hasNewSerials);
}

// Only for entries; a library makes the cast throw std::bad_cast.
const XMLNode& storedIn(const GuiLibraryEntryInterface& entry) { return dynamic_cast<const HostEntry&>(entry).stored; }

bool addToLibrary(GuiLibraryInterface& library, std::vector<NewEntry> entries) {
  return dynamic_cast<HostLibrary&>(library).manager.add(library, std::move(entries));
}

// Constructor and destructor stand here because the header only declares HostLibrary, and
// unique_ptr needs the complete type to destroy it.
HostLibraryManager::HostLibraryManager() = default;
HostLibraryManager::~HostLibraryManager() = default;

// A serial met before keeps its number; a new one gets the size of the map plus one, so 1 in an
// empty map and then 2. Nothing may be erased from the map, or a number could be given out twice.
unsigned HostLibraryManager::numberOf(const ZYNSerial& serial) {
  return numbers_.try_emplace(serial, static_cast<unsigned>(numbers_.size() + 1)).first->second;
}

void HostLibraryManager::readTree() {
  // The top is not in the file, so it has a fixed serial by which nodes of any reading find it
  // again.
  constexpr zynserial ofTop{{1, 0, 0, 0}};
  const std::string path = joinPath(getDirectory(), librariesFile);
  // Taken before reading: if the file is replaced in between, the stamp is too old and the next
  // change reads again, instead of missing the newer content.
  const FileStamp stamp = OSFile(path).getStamp();
  auto tree = std::make_unique<HostLibrary>(*this, nullptr, std::string(topName), ofTop, numberOf(ofTop));
  // No file yet means an empty top library, not an error. When reading throws, the members below
  // are still untouched and the earlier tree stays.
  if (OSFile(path).exists()) tree->readContent(readStored(path, top), false);
  forgetTree();
  top_ = std::move(tree);
  roots_ = {top_.get()};
  stamp_ = stamp;
}

void HostLibraryManager::forgetTree() {
  if (top_) before_.push_back(std::move(top_));
  roots_.clear();
}

// A damaged file shows no libraries, and no change replaces it.
const HostLibraryManager::Nodes& HostLibraryManager::getRootLibrary() {
  // Here the trees set aside are destroyed, and with them the nodes that callers got from those
  // trees.
  before_.clear();
  if (!top_) noteErrorsOf(joinPath(getDirectory(), librariesFile), [this] { return readTree(), true; });
  return roots_;
}

zyncoreinterface::GuiInterface* HostLibraryManager::getGuiNodeInterface(zynguinodes::GuiNodeId id) {
  const auto known = std::ranges::find(numbers_, id.number, &decltype(numbers_)::value_type::second);
  // `getRootLibrary` is asked first because it reads the tree if need be; only when it is not
  // empty may `top_` be dereferenced.
  return known == numbers_.end() || getRootLibrary().empty() ? nullptr : find(*top_, known->first);
}

// The one way to alter the tree. The step runs on `top_` itself, not on a copy, so a failure is
// undone by dropping the tree, which is read from the disk again when next needed.
bool HostLibraryManager::change(const Step& step) {
  const std::string directory = getDirectory(), file = joinPath(directory, librariesFile);
  std::error_code ignored;  // what is missing shows when the lock is made
  // Must come before the lock, whose file lies in this directory.
  if (!directory.empty()) std::filesystem::create_directories(directory, ignored);
  const LockedPlace place(directory);
  if (directory.empty() || !place) {
    note("the libraries cannot be changed now");
    return false;
  }
  const bool isChanged = noteErrorsOf(file, [&] {
    // A differing stamp means that the file was written since it was read. The old tree is then
    // set aside, which is why steps must look nodes up in the tree they are given.
    if (!top_ || !(OSFile(file).getStamp() == stamp_)) readTree();
    if (!step(*top_)) return false;
    XMLNode stored(top);
    stored.addAttribute("version", libraryVersion);
    writeContent(stored, *top_);
    return writeStored(file, stored);
  });
  if (isChanged) {
    // Still under the lock, so this is the stamp of what was just written; without it the next
    // change would read the file again for nothing.
    stamp_ = OSFile(file).getStamp();
  } else {
    forgetTree();  // what the step had changed of it is not on the disk
  }
  return isChanged;
}

bool HostLibraryManager::add(const Library& library, std::vector<NewEntry> entries) {
  std::vector<std::string> namesakes;
  const bool isDone = change([&](HostLibrary& tree) {
    HostLibrary* const into = findLibrary(tree, library);
    if (!into) return false;
    for (NewEntry& entry : entries) {
      // Counts what has the name so far, including entries added earlier in this loop. If the
      // library has none and two called "Bolt" come, the first counts 0 and gets no note, the
      // second gets count="1". This must be done before the name is moved away below.
      const auto count =
          std::ranges::count_if(into->content, [&](const auto& one) { return one->getNodeName() == entry.name; });
      if (count > 0) {
        namesakes.push_back("the library has \"" + entry.name + "\" already: the new one is <library name=\"" +
                            entry.name + "\" count=\"" + std::to_string(count) + "\"/>");
      }
      ZYNSerial serial;
      serial.makeNewSerial();
      into->content.push_back(
          std::make_unique<HostEntry>(into, std::move(entry.name), serial, numberOf(serial), entry.stored, entry.kind));
    }
    return true;
  });
  // Held back until the file is written, so no note speaks of an entry that did not get in.
  if (isDone) std::ranges::for_each(namesakes, note);
  return isDone;
}

// Values

void HostLibraryManager::getSelectionDependantState(const Nodes& nodes,
                                                    zyncoreinterface::SelectionDependantState& state) {
  // Stays null when no nodes are given. The first node's set is the base into which the others are
  // merged.
  std::unique_ptr<LibraryDataSet> merged;
  for (const auto* const node : nodes) {
    auto set = std::make_unique<LibraryDataSet>();
    set->name.initValue(node->getNodeName());
    if (merged) {
      merged->merge(*set);
    } else {
      merged = std::move(set);
    }
  }
  state.setDataSet(std::move(merged));
}

namespace {

// Appends the old name, if it was another one. False, with a note: the node cannot have the new one.
bool rename(HostLibrary& tree, const ZYNSerial& serial, const std::string& wanted,
            HostLibraryManager::KeptData& replaced) {
  auto* const node = find(tree, serial);
  auto* const entry = dynamic_cast<HostEntry*>(node);
  if (!node || node == &tree) note(node ? "the top library keeps its name" : "the entry is not there any more");
  if (!node || node == &tree || (!entry && !isLibraryNameAccepted(wanted))) return false;
  // An entry's name is cut to the greatest length, whereas a library's has passed the check above
  // and is taken whole.
  const std::string name = entry ? std::string(wanted, 0, EntityRecord::maxNameLength) : wanted;
  // Counts as done, but leaves nothing in `replaced`, since there is nothing to take back.
  if (name == node->getNodeName()) return true;
  auto old = std::make_unique<LibraryDataSet>();
  old->name.setStoredValue(node->getNodeName());
  // Kept by id and not by pointer, because the node may be replaced by a later reading while its
  // number stays.
  replaced.push_back({node->getId(), std::move(old)});
  nameOf(*node) = name;
  if (entry) entry->stored = renamed(entry->stored, entry->name);
  return true;
}

}  // namespace

bool HostLibraryManager::setData(const Nodes& nodes, zyndata::DataSet& dataSet, KeptData& replaced) {
  std::string name;
  const auto* const set = dynamic_cast<const LibraryDataSet*>(&dataSet);
  // False without a note when the sheet is not one of ours or its name was not modified.
  if (!set || !set->name.getModifiedValue(name)) return false;
  // Collected apart, so that `replaced` gets nothing from a change that fails at a later node.
  KeptData old;
  const bool isDone = change([&](HostLibrary& tree) {
    return std::ranges::all_of(
        nodes, [&](const auto* node) { return rename(tree, serialOf(dynamic_cast<const Entry&>(*node)), name, old); });
  });
  if (!isDone) return false;
  std::ranges::move(old, std::back_inserter(replaced));
  for (auto* const node : nodes) {  // which can be of the tree as it was read before
    auto& given = dynamic_cast<Entry&>(*node);
    // The name is taken from the tree, not from the request, as it may have been cut. `find`
    // cannot give null here: every node was found when it was renamed.
    nameOf(given) = find(*top_, serialOf(given))->getNodeName();
  }
  return true;
}

bool HostLibraryManager::setData(const KeptData& kept, KeptData& replaced) {
  KeptData old;
  const bool isDone = change([&](HostLibrary& tree) {
    // Backwards, so that the oldest name wins. If a node went from A to B to C, `kept` has A, B;
    // this sets B, then A. The names replaced are C, B, which the same reversal turns back into C.
    return std::ranges::all_of(kept | std::views::reverse, [&](const auto& entry) {
      const auto* const node = dynamic_cast<const Entry*>(getGuiNodeInterface(entry.id));
      const auto& set = dynamic_cast<const LibraryDataSet&>(*entry.dataSet);
      return !node || rename(tree, serialOf(*node), set.name.value, old);  // one that is gone does not come back
    });
  });
  if (isDone) std::ranges::move(old, std::back_inserter(replaced));
  return isDone;
}

// The tree

bool HostLibraryManager::copyLibraryEntry(Entry& entry) {
  // An XML copy, so later changes to the entry do not reach it.
  clipboard_ = std::make_unique<XMLNode>(elementOf(entry));
  cut_ = {};
  return true;
}

bool HostLibraryManager::cutLibraryEntry(Entry& entry) {
  if (!entry.getParent()) {
    note("the top library stays");
    return false;
  }
  copyLibraryEntry(entry);
  // After the copy, which clears `cut_`. The entry stays in the tree until it is pasted.
  cut_ = serialOf(entry);
  return true;
}

bool HostLibraryManager::pasteLibraryEntry(Entry& target) {
  if (!clipboard_) {
    note("nothing was copied");
    return false;
  }
  const bool wasCut = !cut_.isInvalid();
  const bool isPasted = change([&](HostLibrary& tree) {
    HostLibrary* const into = findLibrary(tree, target);
    if (!into) return false;
    // Has to be ruled out before the removal below, which would destroy `into` along with the cut
    // library.
    if (wasCut && isIn(into, cut_)) {
      note("a library cannot go into itself");
      return false;
    }
    if (const auto* const present = wasCut ? find(tree, cut_) : nullptr) {  // it may have changed since it was cut
      clipboard_ = std::make_unique<XMLNode>(elementOf(*present));
    }
    if (wasCut && !remove(tree, cut_)) return false;
    // An entry that was cut keeps its serials and so its ids. A copy gets new ones, as the
    // original may still be in the tree.
    into->read(*clipboard_, !wasCut);
    return true;
  });
  // Only after success: a paste that failed can be tried again as a move.
  if (isPasted && wasCut) cut_ = {};  // from now on it is a copy
  return isPasted;
}

bool HostLibraryManager::deleteLibraryEntry(Entry& entry) {
  return change([&](HostLibrary& tree) { return remove(tree, serialOf(entry)); });
}

bool HostLibraryManager::dropLibraryEntry(Entry& newParent, Entry& entry) {
  return change([&](HostLibrary& tree) {
    HostLibrary* const into = findLibrary(tree, newParent);
    const auto* const present = find(tree, serialOf(entry));
    if (!into) return false;
    if (isIn(into, serialOf(entry))) {
      note("a library cannot go into itself");
      return false;
    }
    // Made before the removal destroys the node. The empty element is never read, because `remove`
    // refuses a node that is not there. Dropped on the parent it already has, an entry goes to the
    // end.
    const XMLNode moved = present ? elementOf(*present) : XMLNode("");
    if (!remove(tree, serialOf(entry))) return false;
    into->read(moved, false);
    return true;
  });
}

// Reads the whole tree whichever entry is given, and even if the stamp is unchanged.
void HostLibraryManager::refreshLibraryEntry(Entry&) {
  noteErrorsOf(joinPath(getDirectory(), librariesFile), [this] { return readTree(), true; });
}

bool HostLibraryManager::createLibrary(Entry* parent, const std::string& name, const std::string& directory) {
  if (!directory.empty()) {
    note("libraries have no directories of their own here");
    return false;
  }
  if (!parent || !isLibraryNameAccepted(name)) return false;
  return change([&](HostLibrary& tree) {
    HostLibrary* const into = findLibrary(tree, *parent);
    if (!into) return false;
    // Only libraries in the same parent compete for a name; an entry may be called the same.
    const bool isTaken = std::ranges::any_of(into->content, [&](const auto& one) {
      return dynamic_cast<const HostLibrary*>(one.get()) && one->getNodeName() == name;
    });
    if (isTaken) {
      note("there is a library \"" + name + "\" already");
      return false;
    }
    XMLNode element("library");
    element.addAttribute("name", name);
    // The element has no serial, so `read` makes one; creating a library thus takes the same path
    // as reading one.
    into->read(element, true);
    return true;
  });
}

bool HostLibraryManager::import(Library& library, const std::string& file, const std::string& type) {
  if (!type.empty() && !isOwnFormat(type)) return false;
  return noteErrorsOf(file, [&] {
    const XMLNode stored = readStored(file, top);
    // A trial outside the tree, with no parent and number 0. Bad structure or an entry with
    // nothing in it throws here, before the lock is taken and the tree is touched.
    HostLibrary imported(*this, nullptr, "", {}, 0);
    imported.readContent(stored, true);
    HeadlessHost scratch;
    checkEntries(imported, scratch);
    return change([&](HostLibrary& tree) {
      HostLibrary* const into = findLibrary(tree, library);
      // Read a second time because the trial's nodes point to the trial as their parent. New
      // serials let the same file be imported repeatedly without clashing.
      if (into) into->readContent(stored, true);
      return into != nullptr;
    });
  });
}

bool HostLibraryManager::exportLibrary(Library& library, const std::string& file) {
  XMLNode stored(top);
  stored.addAttribute("version", libraryVersion);
  // A library below the top is written as one element and comes back as a library inside the
  // target. The top gives only its content, so importing it adds no further "User" level.
  if (library.getParent()) {
    stored.addChild(elementOf(library));
  } else {
    writeContent(stored, dynamic_cast<const HostLibrary&>(library));
  }
  return writeStored(file, stored);
}
