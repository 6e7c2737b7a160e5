// The nodes of the geometry tree: one for each model object, found by id, by object, by serial and by name without a
// walk over the model. A node goes when its object leaves the model, and is made again under the same id when it
// returns.
#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>

#include "model/PRJComposite.h"
#include "zyninterface/GuiGeometryNodeInterfaceManager.h"

class HostNodes {
 public:
  using Node = zyninterface::GuiGeometryNodeInterface;
  using Id = zynguinodes::GuiNodeId;

  explicit HostNodes(zyndata::AttributeResolver& resolver) : resolver_(resolver) {}
  HostNodes(const HostNodes&) = delete;
  HostNodes& operator=(const HostNodes&) = delete;

  // The object and all below it.
  void enter(PRJTransfObj& object);
  void leave(PRJTransfObj& object);
  void rename(PRJTransfObj& object);  // after its name has changed

  Node* find(Id id) const;
  Node* nodeOf(const PRJTransfObj& object) const;
  PRJTransfObj* findObject(const ZYNSerial& serial) const;
  zyncoreinterface::Nodes findByName(const std::string& name) const;
  bool hasChildNamed(const PRJComposite& parent, const std::string& name) const;
  // How many siblings of its name stand before the object; and the child with so many before it, or null.
  unsigned countNamesakesBefore(const PRJTransfObj& object) const;
  Node* findChild(const PRJTransfObj& parent, const std::string& name, unsigned namesakesBefore) const;
  zyndata::AttributeResolver& getResolver() const { return resolver_; }

 private:
  struct Entry {
    std::unique_ptr<Node> node;
    unsigned parent = 0;  // its number; 0 for the root
    std::string name;
  };
  using Numbers = std::set<unsigned>;
  void enterOne(PRJTransfObj& object);
  void leaveOne(const PRJTransfObj& object);
  void noteName(unsigned number, const char* name);
  void forgetName(unsigned number);
  const Entry* entryOf(const ZYNSerial& serial) const;
  const Numbers& childrenNamed(const PRJTransfObj* parent, const std::string& name) const;

  zyndata::AttributeResolver& resolver_;
  std::unordered_map<ZYNSerial, unsigned> numbers_;  // once and for good
  std::unordered_map<unsigned, Entry> entries_;
  // Under each name by the parent: boards have many components, each with parts of the same names.
  std::unordered_map<std::string, std::map<unsigned, Numbers>> byName_;
};

// The object, then all that users have below it. Primitives of smart parts are not listed: the next change replaces
// them, so they have no node either.
std::vector<PRJTransfObj*> withContent(PRJTransfObj& object);
