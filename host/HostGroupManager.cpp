/*
 * Turns a command's request for a group into a project group plus the node that stands for it, one
 * node per group, kept by the manager.
 */
#include "HostGroupManager.h"

#include "zynscript/Command.h"

namespace {

class GroupNode final : public zyninterface::GuiGroupInterface {
 public:
  // Holds only a reference, so the group must outlive its node; name and number are read from it
  // at each call.
  explicit GroupNode(const PRJGroup& group) : group_(group) {}
  zynguinodes::GuiNodeId getId() const override {
    return {static_cast<unsigned>(group_.getKind()), group_.groupNumber};
  }
  std::string getNodeName() const override { return group_.getName(); }
  GuiNode* getParent() const override { return nullptr; }
  std::vector<GuiNode*> getChildren() const override { return {}; }

 private:
  const PRJGroup& group_;
};

}  // namespace

zyninterface::GuiGroupInterface* HostGroupManager::createGuiGroupInterface(zyncoreinterface::GuiGroupInterfaceType type,
                                                                           const std::string& name) {
  // A kind counts as known when it has a type name; the cast below relies on this check.
  const bool isKnown = !zyncoreinterface::getGuiGroupInterfaceTypeName(type).empty();
  EntityRecord identity;
  identity.setName(name);
  const PRJGroup* const group = isKnown ? project_.groups.add(static_cast<GroupKind>(type), identity) : nullptr;
  if (!group) {
    zynscript::note(isKnown ? "a group needs a name" : "there is no such kind of group");
    return nullptr;
  }
  // If the project hands back a group met before, its first node is used again.
  auto& node = nodes_[group];
  if (!node) node = std::make_unique<GroupNode>(*group);
  return node.get();
}
