// What a command made, for its undo and redo: the nodes go and come back under the same ids. Attributes that came along
// with them go after them and come back before them.
#pragma once

#include "commands/ZynCmdModelAccess.h"

namespace zyncmd {

struct MadeNodes {
  zyncoreinterface::Ids nodes, attributes;

  // False: a manager refuses, and everything is as it was.
  bool takeOut(const ZynCmdModelAccess& access);    // undo
  bool bringBack(const ZynCmdModelAccess& access);  // redo

 private:
  zyncoreinterface::DataSets removedNodes_, removedAttributes_;  // stay until the next undo has new ones
};

}  // namespace zyncmd
