// The nodes of the geometry tree: one for each object that users make, and one for the domain. They are found by id, by
// object and by name without a walk over the model. A node goes when its object leaves the model, in whatever way, and
// is made again under the same id when it returns.
#pragma once

#include <boost/icl/interval_set.hpp>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "HostResolver.h"
#include "model/GeometrySearch.h"
#include "model/PRJComposite.h"
#include "project/Project.h"
#include "zyninterface/GuiGeometryNodeInterfaceManager.h"

class HostNodes final : public TreeWatcher {
 public:
  using Node = zyninterface::GuiGeometryNodeInterface;
  using Id = zynguinodes::GuiNodeId;

  HostNodes(Project& project, HostResolver& resolver);

  // An object that goes to another place of the tree keeps its node.
  void enter(PRJTransfObj& object) override;
  void leave(PRJTransfObj& object) override;
  void enterPlace(PRJTransfObj& object) override;
  void leavePlace(PRJTransfObj& object) override;
  void rename(PRJTransfObj& object) override;

  Node* find(Id id) const;
  Node* nodeOf(const PRJTransfObj& object) const;
  zyncoreinterface::Nodes findByName(const std::string& name) const;
  // Gives an object that is to join the parent the first free number where a child has its name: "Block:2".
  void makeNameFree(PRJTransfObj& object, const PRJComposite& parent) const;
  // How many siblings of its name stand before the object; and the child with so many before it, or null.
  unsigned countNamesakesBefore(const PRJTransfObj& object) const;
  Node* findChild(const PRJTransfObj& parent, const std::string& name, unsigned namesakesBefore) const;
  HostResolver& getResolver() const { return resolver_; }

 private:
  struct Entry {
    std::unique_ptr<Node> node;
    unsigned parent = 0;  // its number; 0 for the two at the top
    std::string name;
  };
  template <class Kept>  // for each name and, below it, for each parent: boards have many components, each with parts
                         // of the same names
  using ByNameAndParent = std::unordered_map<std::string, std::map<unsigned, Kept>>;
  using Siblings = std::vector<Node*>;  // in the order in which they stand
  using Numbers = boost::icl::interval_set<int, std::less, boost::icl::right_open_interval<int>>;

  void enterOne(PRJTransfObj& object);
  void leaveOne(PRJTransfObj& object);
  void noteName(unsigned number, const char* name);
  void forgetName(unsigned number);
  unsigned numberOf(const PRJTransfObj* object) const;  // 0: it has no node
  const Siblings& childrenNamed(const PRJTransfObj* parent, const std::string& name) const;
  int firstFreeNumber(const PRJComposite& parent, const std::string& base) const;

  HostResolver& resolver_;
  const ObjectRegistry& objects_;
  std::unordered_map<unsigned, Entry> entries_;  // by the number of the object
  ByNameAndParent<Siblings> byName_;
  ByNameAndParent<Numbers> usedNumbers_;  // behind the names as "Block:12"
};

PRJTransfObj& objectOf(zyncoreinterface::GuiInterface& node);  // of the geometry tree
std::string quoted(const PRJTransfObj& object);                // its name, for a note
