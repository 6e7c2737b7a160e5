#include "commands/MadeNodes.h"

#include <utility>

namespace zyncmd {

bool MadeNodes::takeOut(const ZynCmdModelAccess& access) {
  if (!takeOutNodes(access)) return false;
  if (takeOutAttributes(access)) return true;
  bringBackNodes(access);
  return false;
}

bool MadeNodes::bringBack(const ZynCmdModelAccess& access) {
  if (!bringBackAttributes(access)) return false;
  if (bringBackNodes(access)) return true;
  takeOutAttributes(access);
  return false;
}

// One half: what is where it shall be already counts as done.

bool MadeNodes::takeOutNodes(const ZynCmdModelAccess& access) {
  if (nodes.empty() || keptNodes_.isOut) return true;
  zyncoreinterface::DataSets removed;
  auto& manager = access.getGuiGeometryNodeInterfaceManager();
  if (!(isDeletion_ ? manager.deleteNodes(nodes, &removed) : manager.undoCreateNodes(nodes, removed))) return false;
  keptNodes_ = {true, std::move(removed)};
  return true;
}

bool MadeNodes::takeOutAttributes(const ZynCmdModelAccess& access) {
  if (attributes.empty() || keptAttributes_.isOut) return true;
  zyncoreinterface::DataSets removed;
  auto& manager = access.getGuiAttributeInterfaceManager();
  const bool isDone =
      isDeletion_ ? manager.deleteAttributes(attributes, &removed) : manager.undoCreateAttributes(attributes, removed);
  if (!isDone) return false;
  keptAttributes_ = {true, std::move(removed)};
  return true;
}

bool MadeNodes::bringBackNodes(const ZynCmdModelAccess& access) {
  if (!keptNodes_.isOut) return true;
  keptNodes_.isOut = !access.getGuiGeometryNodeInterfaceManager().createNodes(keptNodes_.removed);
  return !keptNodes_.isOut;
}

bool MadeNodes::bringBackAttributes(const ZynCmdModelAccess& access) {
  if (!keptAttributes_.isOut) return true;
  keptAttributes_.isOut = !access.getGuiAttributeInterfaceManager().createAttributes(keptAttributes_.removed);
  return !keptAttributes_.isOut;
}

}  // namespace zyncmd
