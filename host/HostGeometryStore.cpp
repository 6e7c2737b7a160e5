// How the geometry manager brings in what was stored as text, and stores it.
#include "HostGeometryManager.h"
#include "HostLibraries.h"
#include "HostResolver.h"
#include "LostTies.h"
#include "commands/NodeUtilities.h"
#include "host/stored/ModelText.h"
#include "host/stored/StoredFile.h"
#include "zynscript/Command.h"

using zynscript::note;
using zynscript::XMLNode;

// The element is read anew for each target, so that every target gets objects and attributes of
// its own. All reading is done before the first object is placed; a domain among the objects ends
// the whole command while the tree is still as it was.
bool HostGeometryManager::pasteStored(const XMLNode& stored, const Nodes& targets, Ids& created, int row) {
  ModelReader reader(project_, ModelReader::Purpose::add);
  std::vector<Copies> copies(targets.size());
  std::vector<std::set<unsigned>> along;  // with each
  for (Copies& ofTarget : copies) {       // each with the attributes that name an object in it, such as a monitor point
    Newcomers came(project_);
    reader.readEntities(stored);
    for (auto& object : reader.readObjects(stored)) {
      if (object->getTypeCode() == TypeCode::overallDomain) {  // as older exports have it
        note(quoted(*object) + " is the domain of another project, and holds no geometry");
        return false;
      }
      ofTarget.emplace_back(std::move(object), project_);
    }
    along.push_back(std::move(came.numbers));
  }
  const std::size_t first = created.size();
  if (!paste(std::move(copies), targets, created, row)) return false;
  // Reached only when `paste` has succeeded. Where it refuses, or a domain was found, the reader
  // goes out of scope without `keep`.
  reader.keep();
  reader.tellNewNames();
  // All targets get equally many copies, listed target by target. With 2 targets and 3 stored
  // objects, 6 ids are new and `ofEach` is 3: the first three go with `along[0]`, the next three
  // with `along[1]`.
  const std::size_t ofEach = (created.size() - first) / targets.size();
  for (std::size_t i = first; i < created.size(); ++i) cameWith(created[i], along[(i - first) / ofEach]);
  return true;
}

bool HostGeometryManager::importAssembly(const Nodes& targets, const std::string& file, const std::string& type,
                                         Ids& created, Ids&) {
  // Another format gives false before the file is opened. The ids of attributes stay unfilled,
  // since `pasteStored` ties those to the new nodes.
  return isOwnFormat(type) &&
         noteErrorsOf(file, [&] { return pasteStored(readStored(file, "assembly"), targets, created); });
}

zyninterface::GuiGeometryNodeInterface* HostGeometryManager::transfer(zyncoreinterface::GuiInterface& target,
                                                                      zyninterface::GuiLibraryEntryInterface& entry,
                                                                      int row, Ids&) {
  Ids created;
  // An entry may hold several objects. All of them are placed, but only the node of the first is
  // handed back.
  const bool isDone =
      noteErrorsOf(entry.getNodeName(), [&] { return pasteStored(storedIn(entry), {&target}, created, row); });
  return isDone && !created.empty() ? nodes_.find(created.front()) : nullptr;
}

bool HostGeometryManager::saveToLibrary(const Nodes& nodes, zyninterface::GuiLibraryInterface& library) {
  Nodes topmost;
  zyncmd::filterTopmostNodes(nodes, topmost);
  std::vector<NewEntry> entries;
  WithoutMaterial without;
  const bool isDone = noteErrorsOf("", [&] {
    for (auto* const node : topmost) {
      PRJTransfObj& object = objectOf(*node);
      // Entries are only collected in this loop, so one fixed object among the nodes means that
      // none reaches the library.
      if (isFixed(object, "kept in a library")) return false;
      ModelWriter writer(project_);
      writer.add(object);
      NewEntry& entry = entries.emplace_back(NewEntry{EntryKind::geometry, node->getNodeName()});
      writer.moveInto(entry.stored);
      const std::string material = materialFromAround(object);
      if (!material.empty()) without[material].push_back(quoted(object));
    }
    return addToLibrary(library, std::move(entries));
  });
  if (isDone) tellWithoutMaterial(without);
  return isDone;
}
