// The user's libraries: a tree below the one top library "User", in one file that outlasts the programs. Its entries
// are geometry and attributes as text (ModelText.h).
//
// Several programs may change the file. A change is made under a lock, on what the disk has then, and nodes are found
// there again by their serials.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "files/OSFile.h"
#include "zyninterface/GuiLibraryInterfaceManager.h"
#include "zynscript/XMLNode.h"
#include "zynssv/ZYNSerial.h"

using EntryKind = zyninterface::GuiLibraryEntryInterface::Kind;

struct NewEntry {
  EntryKind kind;
  std::string name;
  zynscript::XMLNode stored = zynscript::XMLNode("entry");  // what it brings into a project is directly in it
};

// For the managers of geometry and attributes.
const zynscript::XMLNode& storedIn(const zyninterface::GuiLibraryEntryInterface& entry);
bool addToLibrary(zyninterface::GuiLibraryInterface& library, std::vector<NewEntry> entries);  // all or none

class HostLibrary;

class HostLibraryManager final : public zyninterface::GuiLibraryInterfaceManager {
 public:
  using Entry = zyninterface::GuiLibraryEntryInterface;
  using Library = zyninterface::GuiLibraryInterface;
  using Nodes = zyncoreinterface::Nodes;
  using KeptData = zyncoreinterface::KeptData;

  HostLibraryManager();
  ~HostLibraryManager() override;

  const Nodes& getRootLibrary() override;
  zyncoreinterface::GuiInterface* getGuiNodeInterface(zynguinodes::GuiNodeId id) override;

  // The names of libraries and entries.
  void getSelectionDependantState(const Nodes& nodes, zyncoreinterface::SelectionDependantState& state) override;
  bool setData(const Nodes& nodes, zyndata::DataSet& dataSet, KeptData& replaced) override;
  bool setData(const KeptData& kept, KeptData& replaced) override;

  // What was copied or cut waits here. An entry that was cut goes when it has been pasted.
  bool copyLibraryEntry(Entry& entry) override;
  bool cutLibraryEntry(Entry& entry) override;
  bool pasteLibraryEntry(Entry& target) override;
  bool deleteLibraryEntry(Entry& entry) override;
  bool dropLibraryEntry(Entry& newParent, Entry& entry) override;
  void refreshLibraryEntry(Entry& entry) override;

  bool createLibrary(Entry* parent, const std::string& name, const std::string& directory) override;
  // What `exportLibrary` has written, into the library.
  bool import(Library& library, const std::string& file, const std::string& type) override;
  bool exportLibrary(Library& library, const std::string& file) override;

  bool add(const Library& library, std::vector<NewEntry> entries);

 private:
  friend HostLibrary;

  using Step = std::function<bool(HostLibrary& top)>;
  bool change(const Step& step);  // a step that answers false or throws XMLError has changed nothing
  void readTree();                // throws XMLError for a damaged file
  void forgetTree();
  unsigned numberOf(const ZYNSerial& serial);

  std::unique_ptr<HostLibrary> top_;                  // null before it is asked for
  FileStamp stamp_;                                   // of the file that it came from
  Nodes roots_;                                       // the top
  std::vector<std::unique_ptr<HostLibrary>> before_;  // trees whose nodes a command may hold until it asks again
  std::unordered_map<ZYNSerial, unsigned> numbers_;   // once and for good
  std::unique_ptr<zynscript::XMLNode> clipboard_;
  ZYNSerial cut_;  // null: it was copied
};
