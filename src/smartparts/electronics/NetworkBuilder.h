// Builds the thermal network of a package as a tree of its own: an assembly of nodes, each with the blocks and plates
// that stand for it, and the resistances between them; beside it the leads, or the balls in their underfill. Where a
// grid cannot take the package as it is, this tree stands for it, and it is what a package becomes when it is taken
// apart.
#pragma once

#include <memory>
#include <vector>

#include "geometry/NetworkTables.h"
#include "model/IProperty.h"
#include "model/PRJAssembly.h"
#include "records/CompactComponentRecord.h"
#include "smartparts/electronics/PackageAttributes.h"

constexpr int topFace = 5, bottomFace = 6;  // along z

// In the frame of the package. To replace one, end it first: assigning would free the attributes before the tree.
struct NetworkTree {
  std::vector<std::unique_ptr<Interface::IProperty>> attributes;  // made for the tree, which has to go first
  std::unique_ptr<PRJAssembly> object;                            // null: the package has no such network
};

// The tree has the name of the record. Of each attribute that users have given, the tree carries that one itself.
NetworkTree buildNetworkTree(const CompactComponentRecord& record, const NetworkTables& tables,
                             const PackageAttributes& given);
