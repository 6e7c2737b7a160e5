// The libraries that outlast a project, as a tree of libraries and entries.
#pragma once

#include <string>

#include "zyninterface/GuiNodeInterfaceManager.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace zyninterface {

class GuiLibraryEntryInterface : public GuiInterface {
 public:
  enum class Kind : unsigned { none, attribute, geometry };
  virtual Kind getKind() const { return Kind::none; }
};

class GuiLibraryInterface : public GuiLibraryEntryInterface {};  // holds other entries

class GuiLibraryInterfaceManager : public GuiNodeInterfaceManager {
 public:
  virtual const Nodes& getRootLibrary();
  virtual const Nodes& getSelectedLibraries();
  Nodes getRootNodes() override { return getRootLibrary(); }
  const Nodes& getSelection() override { return getSelectedLibraries(); }

  virtual bool copyLibraryEntry(GuiLibraryEntryInterface& entry) { return false; }
  virtual bool cutLibraryEntry(GuiLibraryEntryInterface& entry) { return false; }
  virtual bool deleteLibraryEntry(GuiLibraryEntryInterface& entry) { return false; }
  virtual bool pasteLibraryEntry(GuiLibraryEntryInterface& target) { return false; }
  virtual bool dropLibraryEntry(GuiLibraryEntryInterface& newParent, GuiLibraryEntryInterface& entry) { return false; }
  virtual void refreshLibraryEntry(GuiLibraryEntryInterface& entry) {}

  virtual bool createLibrary(GuiLibraryEntryInterface* parent, const std::string& name, const std::string& directory) {
    return false;
  }
  virtual bool import(GuiLibraryInterface& library, const std::string& file, const std::string& type) { return false; }
  virtual bool exportLibrary(GuiLibraryInterface& library, const std::string& file) { return false; }
};

}  // namespace zyninterface

#pragma GCC diagnostic pop
