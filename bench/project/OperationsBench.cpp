// Hosts load and clear models of any size object by object.
#include <vector>

#include "data/TypeCode.h"
#include "project/operations/ObjectFactory.h"
#include "project/operations/ObjectTree.h"
#include "support/AtTwoSizes.h"

namespace {

const AtTwoSizes making("operations/makeAndDelete", 1'000, 10'000, [](benchmark::State& state) {
  Project project(Project::Roots::standard);
  ObjectFactory factory(project);
  ObjectTree tree(project);
  ObjectRecord record;
  for (auto _ : state) {
    // The one record serves the assembly and all blocks, so it is set up anew before each use.
    initGeometryRecord(record, TypeCode::assembly, "Case");
    const zynserial parent = factory.createAssembly({}, record)->getSerial();
    std::vector<zynserial> serials;
    for (int64_t i = 0; i < state.range(); ++i) {
      initGeometryRecord(record, TypeCode::solidCuboid, "Block");
      // Every second block names a group: of 1'000 blocks, 500 do.
      if (i % 2 == 0) record.groups[static_cast<std::size_t>(GroupKind::blockCorrection)].setName("Solids");
      serials.push_back(factory.createObject(parent, record)->getSerial());
    }
    // The blocks go before their parent, and both go within the pass, so the project made outside
    // the loop does not grow from pass to pass.
    for (const zynserial& serial : serials) tree.deleteObject(serial);
    tree.deleteObject(parent);
  }
});

}  // namespace
