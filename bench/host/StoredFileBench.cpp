// What is saved and opened costs as much for each block, however many there are. A library is one file, so an entry
// costs what reading and writing that costs.
#include <cstdlib>
#include <filesystem>

#include "attributes/PRJThermalP.h"
#include "commands/CommandManager.h"
#include "host/HostApplication.h"
#include "host/stored/ModelText.h"
#include "project/AttributeNames.h"
#include "support/AtTwoSizes.h"
#include "support/ScriptRun.h"
#include "support/TemporaryDirectory.h"

namespace {

constexpr int64_t small = 1'000, large = 10'000;

struct Program {
  explicit Program(int64_t blocks) {
    // Set before the first open() below. The variable belongs to the whole process and is
    // overwritten, so with two programs, as in importing, the one built last decides it.
    setenv("ZYNUSERDIR", directory.path.c_str(), 1);
    run("<create_geometry geometry_type='cuboid'/><copy_geometry><geometry_name name='Block'/></copy_geometry>");
    auto& geometry = host.open().getGuiGeometryNodeInterfaceManager();
    // The block made by the script is the first, so 1,000 blocks need 999 pastes, all into the
    // default target. With one block there is nothing to paste.
    const zyncoreinterface::Nodes targets(static_cast<std::size_t>(blocks - 1), geometry.getDefaultTarget());
    zyncoreinterface::Ids made;
    if (blocks > 1) geometry.pasteNodes(targets, made);
  }
  void run(std::string_view elements) {
    // Ends the process, so a script that failed never passes for a fast one.
    if (ScriptRun(commands, elements).last != zynscript::Outcome::done) std::abort();
  }

  TemporaryDirectory directory;
  HostApplication host;
  zyncmd::CommandManager commands{host};
};

const AtTwoSizes saving("files/save blocks", small, large, [](benchmark::State& state) {
  Program program(state.range());
  for (auto _ : state) program.run("<project_save_as project_name='Board'/>");
});

const AtTwoSizes exporting("files/export blocks", small, large, [](benchmark::State& state) {
  Program program(state.range());
  const std::string file = program.directory.path / "part.pdml";
  const std::string element = "<assembly_export filename='" + file +
                              "' export_type='V2021.1 PDML'><geometry_name name='Root Assembly'/></assembly_export>";
  for (auto _ : state) program.run(element);
});

const AtTwoSizes opening("files/open blocks", small, large, [](benchmark::State& state) {
  Program program(state.range());
  // Saved ahead of the loop, for each load needs a project of that name.
  program.run("<project_save_as project_name='Board'/>");
  for (auto _ : state) program.run("<project_load project_name='Board'/>");
});

// The project has others of the same names.
const AtTwoSizes importing("files/import attributes", small, large, [](benchmark::State& state) {
  Program first(state.range()), second(1);
  // The middle that both scripts share. With "export" put on each side it begins as export_type
  // and closes as assembly_export, and with "import" likewise.
  const std::string type = "_type='V2021.1 PDML' filename='" + (first.directory.path / "part.pdml").string() +
                           "'><geometry_name name='Root Assembly'/></assembly_";
  const auto addHeat = [&](Program& program, float watts) {
    ThermalAttributeRecord record;
    initThermalRecord(record, "Thermal").totalPower = watts;
    return addNew(program.host.open().project.attributeLibrary, std::make_unique<PRJThermalP>(record));
  };
  float watts = 0;
  for (const auto& block : first.host.open().project.geometricModel.getRootAssembly()->userChildren()) {
    // Powers count up from 1 in the first project and down from -1 in the second, so attributes
    // may share names but none has the same power. A float holds such whole numbers exactly.
    block->attachAttribute(*addHeat(first, ++watts));
    addHeat(second, -watts);
  }
  first.run("<assembly_export export" + type + "export>");
  // The undo takes the import back, so the second project does not grow from round to round.
  for (auto _ : state) second.run("<assembly_import import" + type + "import><undo/>");
});

const AtTwoSizes library("files/save and load an entry among others", small, large, [](benchmark::State& state) {
  Program program(1);
  auto& libraries = program.host.getGuiLibraryInterfaceManager();
  auto& geometry = program.host.open().getGuiGeometryNodeInterfaceManager();
  const auto top = [&libraries] {
    return dynamic_cast<zyninterface::GuiLibraryInterface*>(libraries.getRootLibrary().front());
  };
  // Writes the block out once; the library then gets as many copies of that entry as the size
  // says, without a command for each.
  ModelWriter writer(program.host.open().project);
  writer.add(*geometry.findByName("Block").front()->asGeometry()->getPrjTransfObj());
  NewEntry entry{EntryKind::geometry, "Block"};
  writer.moveInto(entry.stored);
  libraries.add(*top(), std::vector<NewEntry>(static_cast<std::size_t>(state.range()), entry));
  // Of the two commands before it, the single undo takes back the load, so loaded blocks do not
  // pile up in the project.
  for (auto _ : state) {
    program.run(
        "<save_to_library><library_name><library name='User'/></library_name><geometry_name name='Block'/>"
        "</save_to_library><load_from_library><library_name><library name='User'><library name='Block'/></library>"
        "</library_name></load_from_library><undo/>");
  }
});

}  // namespace
