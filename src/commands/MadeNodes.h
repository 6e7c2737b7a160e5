// What a command made, for its undo and redo: the nodes go and come back under the same ids. Attributes that came along
// with them go after them and come back before them.
#pragma once

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

struct MadeNodes {
  MadeNodes() = default;
  // A node that is outside the model now, with what its deletion handed back.
  MadeNodes(zynguinodes::GuiNodeId node, zyncoreinterface::DataSets removed)
      : nodes{node}, removedNodes_(std::move(removed)) {}

  zyncoreinterface::Ids nodes, attributes;

  // False: a manager refuses, and everything is as it was.
  bool takeOut(const ZynCmdModelAccess& access);    // undo
  bool bringBack(const ZynCmdModelAccess& access);  // redo

 private:
  zyncoreinterface::DataSets removedNodes_, removedAttributes_;  // stay until the next undo has new ones
};

}  // namespace zyncmd
