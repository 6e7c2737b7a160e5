// Geometry of every type that users can make, each where the first object stands that can contain it.
#pragma once

#include <gtest/gtest.h>

#include <deque>
#include <filesystem>
#include <string>

#include "host/HeadlessHost.h"
#include "project/operations/GeometryTypes.h"
#include "support/ScriptRun.h"
#include "support/TextFile.h"
#include "zyncoreinterface/InterfaceTypes.h"

// Told of each node before the next one is made. What is made from a file comes from one in the directory.
template <class Use>
void makeEveryGeometry(HeadlessHost& host, const std::filesystem::path& directory, Use use) {
  const std::string map = directory / "net.csv";
  writeTextFile(map, "Net VCC\nLayerCount = 1\nLayer: 0,TOP,0,1\nN_x = 1\nN_y = 1\n");
  auto& manager = host.getGuiGeometryNodeInterfaceManager();
  std::deque<const GeometryType*> types;
  for (const GeometryType& type : geometryTypes()) {
    if (type.interfaceType != zyncoreinterface::noInterfaceType) types.push_back(&type);
  }
  for (std::size_t turns = 10 * types.size(); !types.empty(); --turns) {
    const GeometryType& type = *types.front();
    ASSERT_GT(turns, 0u) << type.defaultName;
    types.pop_front();
    std::vector<PRJTransfObj*> places{host.project.geometricModel.getRootAssembly()};
    places.front()->appendDescendants(places);
    zyninterface::ConstructionRecords made;
    for (PRJTransfObj* const place : places) {
      const auto nodes = manager.findByName(place->getName());
      if (!made.empty() || !place->canContainType(type.typeCode) || nodes.empty()) continue;
      manager.createNodes(type.interfaceType, {nodes.front()}, made, type.makeFromFile ? map : "");
    }
    if (made.empty()) {  // what contains it comes later
      types.push_back(&type);
      continue;
    }
    use(*manager.getGuiNodeInterface(made.front()->id));
  }
}

// Gives the board "Board" a body, layers, a connector and another board, which has the same.
inline void makeBoardsOnBoards(zynscript::CommandManagerBase& commands) {
  const auto run = [&](const std::string& element) {
    const ScriptRun made(commands, element);
    EXPECT_EQ(made.last, zynscript::Outcome::done) << made.reason;
  };
  for (const std::string board : {"Outer Board", "Inner Board"}) {
    run("<rename_geometry new_name='" + board + "'><geometry_name name='Board'/></rename_geometry>");
    for (const std::string type : {"block_with_holes", "eda_layer_assembly", "cuboid", "eda_board"}) {
      run("<create_geometry geometry_type='" + type + "'><source_geometry name='" + board + "'/></create_geometry>");
    }
  }
}
