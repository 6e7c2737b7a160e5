/*
 * Renames nodes in one pass so that no two of them share a name. After initialize has sorted them
 * and dropped repeats, doAction hands them to the node manager, and modify handles one node at a
 * time, asking nextName for the new name and returning the old one. The counters and the names
 * given last only for the pass.
 */
#include "commands/CreateUniqueNamesGeometryCommand.h"

#include <algorithm>

#include "data/DataChangeRecord.h"
#include "datasets/LocationDataSet.h"
#include "model/ChildNaming.h"
#include "model/PRJTransfObj.h"

template class zynscript::MakerOf<zyncmd::CreateUniqueNamesGeometryCommand>;

namespace zyncmd {

CreateUniqueNamesGeometryCommand::CreateUniqueNamesGeometryCommand(CommandArguments arguments)
    : NodeChangingCommand(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> CreateUniqueNamesGeometryCommand::make(const zynscript::XMLNode& element) {
  return makeForNodes<CreateUniqueNamesGeometryCommand>(element);
}

void CreateUniqueNamesGeometryCommand::initialize() {
  findNodes();
  std::ranges::stable_sort(editedNodes, zynguinodes::OrderByNodeTree);
  // Only neighbours are dropped by unique, so it relies on the sort to bring equal nodes together.
  const auto [again, end] = std::ranges::unique(editedNodes);  // named twice
  editedNodes.erase(again, end);
}

CommandDoResult CreateUniqueNamesGeometryCommand::doAction() {
  if (editedNodes.empty()) return CommandDoResult::nothingToActOn;
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  const bool done = manager.modifyNodes(editedNodes, *this, previousData);
  editedNodes.clear();
  lastNumbers_.clear();
  given_.clear();
  return endAs(done ? CommandDoResult::done : CommandDoResult::failed);
}

std::unique_ptr<DataSet> CreateUniqueNamesGeometryCommand::modify(zyninterface::GuiGeometryNodeInterface& node,
                                                                  zyndata::DataChangeRecord& record) {
  const std::string present = node.getNodeName(), name = nextName(std::string(splitNameIndex(present).base));
  // The unchanged name is already in given_, so no later node can get it.
  if (name == present) return nullptr;
  auto before = std::make_unique<zyndata::LocationDataSet>(nullptr);
  before->name.setStoredValue(present);
  before->holdsPrevious = true;
  record.mark(zyndata::Change::name);
  const std::string_view type = zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(node.getNodeType());
  if (type == "monitor_point" || type == "network") record.mark(zyndata::Change::nodeName);
  node.getPrjTransfObj()->setName(name.c_str());
  return before;
}

// A name that was given already, as to "Rack:1:3" after two of the name "Rack", is passed over.
std::string CreateUniqueNamesGeometryCommand::nextName(const std::string& base) {
  // Three nodes named Rack become Rack, Rack:1 and Rack:2. If Rack:1:3 follows the first two, its
  // base Rack:1 is new here but already given, so it becomes Rack:1:1.
  const auto [last, isFirst] = lastNumbers_.try_emplace(base, 0);
  std::string name = base;
  while ((!isFirst && name == base) || !given_.insert(name).second) {
    const std::string number = ':' + std::to_string(++last->second);
    // The base is cut to leave room for the number, such as three characters for :10. Should two
    // cut names agree, given_ makes the loop count on.
    name = base.substr(0, EntityRecord::maxNameLength - number.size()) + number;
  }
  return name;
}

}  // namespace zyncmd
