// A model to make grids of: a domain from 0 to 10 metres in each direction, and blocks in it.
#pragma once

#include <memory>

#include "geometry/PRJRegionCuboid.h"
#include "geometry/PRJSolidCuboid.h"
#include "gridding/GridInput.h"
#include "gridding/GridRun.h"
#include "model/PRJAssembly.h"

template <class Cuboid>
std::unique_ptr<Cuboid> makeCuboid(const char* name, const Vector3D& position, const Vector3D& size) {
  EntityRecord identity;
  identity.setName(name);
  return std::make_unique<Cuboid>(identity, position, size);
}

struct GridModel {
  PRJSolidCuboid& addBlock(const char* name, const Vector3D& position, const Vector3D& size) {
    return *root.addChild(makeCuboid<PRJSolidCuboid>(name, position, size));
  }
  GridInput input() {
    GridInput input;
    input.root = &root;
    input.domain = domain.get();
    return input;
  }

  PRJAssembly root;
  std::unique_ptr<PRJTransfObj> domain = makeCuboid<PRJRegionCuboid>("Domain", {0, 0, 0}, {10, 10, 10});
};
