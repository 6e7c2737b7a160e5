/*
 * Takes the listed nodes and attributes out of the project and brings them back, as two halves
 * that have to succeed together. Nodes go out before attributes and come back after them; when the
 * second half fails, the first is reversed. Each half records whether its objects are out, with
 * the data sets that create them again.
 */
#include "commands/MadeNodes.h"

#include <utility>

#include "commands/SwapKept.h"

namespace zyncmd {

bool MadeNodes::takeOut(const ZynCmdModelAccess& access) {
  return takeOutNodes(access) && doWhole([&] { return takeOutAttributes(access); }, [&] { bringBackNodes(access); });
}

bool MadeNodes::bringBack(const ZynCmdModelAccess& access) {
  return bringBackAttributes(access) &&
         doWhole([&] { return bringBackNodes(access); }, [&] { takeOutAttributes(access); });
}

// One half: what is where it shall be already counts as done.

bool MadeNodes::takeOutNodes(const ZynCmdModelAccess& access) {
  if (nodes.empty() || keptNodes_.isOut) return true;
  // Local until the removal succeeds, so a failed try leaves the data sets of an earlier undo as
  // they were.
  zyncoreinterface::DataSets removed;
  auto& manager = access.getGuiGeometryNodeInterfaceManager();
  const auto takeOut = [&] {
    return isDeletion_ ? manager.deleteNodes(nodes, &removed) : manager.undoCreateNodes(nodes, removed);
  };
  if (!doOrTakeBack(takeOut, [&] { return removed.empty() || manager.createNodes(removed); })) return false;
  keptNodes_ = {true, std::move(removed)};
  return true;
}

bool MadeNodes::takeOutAttributes(const ZynCmdModelAccess& access) {
  if (attributes.empty() || keptAttributes_.isOut) return true;
  zyncoreinterface::DataSets removed;
  auto& manager = access.getGuiAttributeInterfaceManager();
  const auto takeOut = [&] {
    return isDeletion_ ? manager.deleteAttributes(attributes, &removed)
                       : manager.undoCreateAttributes(attributes, removed);
  };
  if (!doOrTakeBack(takeOut, [&] { return removed.empty() || manager.createAttributes(removed); })) return false;
  keptAttributes_ = {true, std::move(removed)};
  return true;
}

bool MadeNodes::bringBackNodes(const ZynCmdModelAccess& access) {
  if (!keptNodes_.isOut) return true;
  // Stays true when the manager refuses, so a later call tries again instead of counting the nodes
  // as back.
  keptNodes_.isOut = !access.getGuiGeometryNodeInterfaceManager().createNodes(keptNodes_.removed);
  return !keptNodes_.isOut;
}

bool MadeNodes::bringBackAttributes(const ZynCmdModelAccess& access) {
  if (!keptAttributes_.isOut) return true;
  keptAttributes_.isOut = !access.getGuiAttributeInterfaceManager().createAttributes(keptAttributes_.removed);
  return !keptAttributes_.isOut;
}

}  // namespace zyncmd
