// Widen the grid around geometry, or take that back. How, is the manager's business; the two commands differ in what
// they ask it for.
#pragma once

#include "commands/ArgumentNames.h"
#include "commands/SwapKept.h"
#include "commands/ZynCmdModelAccess.h"
#include "data/DataSet.h"

namespace zyncmd {

struct GridInflation {
  using Manager = zyninterface::GuiGeometryNodeInterfaceManager;
  using KeptData = zyncoreinterface::KeptData;

  std::string_view name;
  bool (Manager::*apply)(Nodes&, zyndata::InflateDataSet&, KeptData&);
  bool (Manager::*swap)(const KeptData&, KeptData&);
};
inline constexpr GridInflation inflate{"inflate_grid", &GridInflation::Manager::inflateGrid,
                                       &GridInflation::Manager::undoInflateGrid},
    deflate{"deflate_grid", &GridInflation::Manager::deflateGrid, &GridInflation::Manager::undoDeflateGrid};

class GridInflationCommand : public zynscript::Command {
 public:
  void initialize() override;
  CommandDoResult doAction() override;
  bool undoAction() override;
  bool redoAction() override { return undoAction(); }
  bool holdsUndoData() const override { return !previousData_.empty(); }

 protected:
  GridInflationCommand(const GridInflation& inflation, zynscript::CommandArguments arguments)
      : Command(inflation.name, std::move(arguments)), inflation_(inflation) {}

 private:
  const GridInflation& inflation_;
  Nodes nodes_;  // until the command is done
  GridInflation::KeptData previousData_;
};

template <const GridInflation& inflation>
class GridInflationCommandOf : public GridInflationCommand {
 public:
  static constexpr std::string_view description_ = inflation.name;

  // Without arguments, on what is selected.
  explicit GridInflationCommandOf(zynscript::CommandArguments arguments = {})
      : GridInflationCommand(inflation, std::move(arguments)) {}
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element) {
    return makeForNodesOrSelection<GridInflationCommandOf>(element);
  }
};

class InflateGridCommand final : public GridInflationCommandOf<inflate> {
  using GridInflationCommandOf::GridInflationCommandOf;
};
class DeflateGridCommand final : public GridInflationCommandOf<deflate> {
  using GridInflationCommandOf::GridInflationCommandOf;
};

}  // namespace zyncmd
