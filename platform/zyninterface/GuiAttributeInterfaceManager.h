// The project's attributes: materials, sources, thermal models and the like. The type in an attribute's id is its
// AttributeType.
#pragma once

#include <string>

#include "zyncoreinterface/InterfaceTypes.h"
#include "zyninterface/GuiNodeInterfaceManager.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace zyninterface {

using zyncoreinterface::GuiAttributeInterfaceType;

class GuiCompositeNodeInterface;
class GuiLibraryEntryInterface;
class GuiLibraryInterface;

class GuiAttributeInterface : public GuiInterface {};

class GuiAttributeInterfaceManager : public GuiNodeInterfaceManager {
 public:
  virtual Nodes getAttributes(GuiAttributeInterfaceType type) { return {}; }  // in a stable order, as `findByName`
  Nodes getRootNodes() override;                                              // all of them

  virtual GuiAttributeInterface* createAttribute(GuiAttributeInterfaceType type, bool flag) { return nullptr; }
  virtual GuiAttributeInterface* copyAttribute(GuiAttributeInterface& attribute) { return nullptr; }
  // Again, under the id that it had.
  virtual bool createAttribute(GuiNodeId id) { return false; }
  virtual bool copyAttribute(GuiNodeId source, GuiNodeId copy) { return false; }
  virtual bool deleteAttribute(GuiNodeId id) { return false; }

  // With a list, appends one data set an attribute, from which `createAttributes` makes it again, perhaps with others
  // that went at the same time.
  virtual bool deleteAttributes(const Ids& ids, DataSets* removed) { return false; }
  virtual bool createAttributes(const DataSets& removed) { return false; }
  // Takes back that a command made them. What something uses by now stays, and a note says so.
  virtual bool undoCreateAttributes(const Ids& ids, DataSets& removed) { return deleteAttributes(ids, &removed); }
  // Deletes what nothing uses.
  virtual void flush(GuiAttributeInterfaceType type, DataSets& removed) {}
  virtual void flushAll(DataSets& removed) {}
  // What has come back, and no more. False: the manager cannot tell that from others.
  virtual bool flushAgain(const DataSets& removed) { return false; }

  // The project's attribute for an entry of a library, made when there is none.
  virtual GuiAttributeInterface* transfer(GuiLibraryEntryInterface& entry, bool& isNew) { return nullptr; }
  virtual bool saveToLibrary(GuiAttributeInterface& attribute, GuiLibraryInterface& library) { return false; }
  // The same for many; each is tried. Whether all were saved.
  virtual bool saveAllToLibrary(const Nodes& attributes, GuiLibraryInterface& library) {
    bool all = true;
    for (auto* const node : attributes) {
      auto* const attribute = dynamic_cast<GuiAttributeInterface*>(node);
      all = attribute && saveToLibrary(*attribute, library) && all;
    }
    return all;
  }

  // Whether an export can hold them: those of the project, or of one composite, which may be null.
  virtual bool areAttributesBackwardsCompatible(bool flag) { return false; }
  virtual bool areAttributesBackwardsCompatible(GuiCompositeNodeInterface* composite, bool flag) { return false; }
};

}  // namespace zyninterface

#pragma GCC diagnostic pop
