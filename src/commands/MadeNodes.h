// What a command made, or deleted, for its undo and redo: the nodes go and come back under the same ids. Attributes
// that came along with them go after them and come back before them.
#pragma once

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

struct MadeNodes {
  MadeNodes() = default;
  // Nodes that the command has deleted, with what that handed back. They are deleted again, not taken back.
  MadeNodes(zyncoreinterface::Ids deletedNodes, zyncoreinterface::DataSets removed)
      : nodes(std::move(deletedNodes)), keptNodes_{true, std::move(removed)}, isDeletion_(true) {}
  explicit MadeNodes(zyncoreinterface::Ids deletedAttributes)  // while they are there
      : attributes(std::move(deletedAttributes)), isDeletion_(true) {}

  zyncoreinterface::Ids nodes, attributes;

  // False: a manager refuses, and everything is as it was. Where it refuses that too, the next try goes on from there.
  // A new attribute that something uses by now stays when it is taken out.
  bool takeOut(const ZynCmdModelAccess& access);    // undo of what was made
  bool bringBack(const ZynCmdModelAccess& access);  // and redo

 private:
  struct Kept {
    bool isOut = false;
    zyncoreinterface::DataSets removed{};  // stay until the next undo has new ones
  };
  bool takeOutNodes(const ZynCmdModelAccess& access);
  bool takeOutAttributes(const ZynCmdModelAccess& access);
  bool bringBackNodes(const ZynCmdModelAccess& access);
  bool bringBackAttributes(const ZynCmdModelAccess& access);

  Kept keptNodes_, keptAttributes_;
  bool isDeletion_ = false;
};

}  // namespace zyncmd
