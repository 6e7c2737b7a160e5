// The commands that replace the power of dies: a list of rectangular sources, or a grid of powers over the whole die.
// Each names the units of its numbers.
#pragma once

#include <string>
#include <vector>

#include "commands/ModifyContentCommand.h"
#include "datasets/DieSourceProperty.h"

namespace zyncmd {

// <discrete_source source_name="Core" x_start="0" x_end="2" y_start="0" y_end="1" power_value="15"/>, one a source
class DieDiscreteSourceModifyCommandArgument final : public zynscript::CommandArgument {
 public:
  using Setting = zyndata::DieSourceProperty;

  explicit DieDiscreteSourceModifyCommandArgument(const Setting& edited);
  explicit DieDiscreteSourceModifyCommandArgument(const zynscript::XMLNode& command);
  void provideXMLForLog(zynscript::XMLNode& command) const override;
  bool applyTo(SelectionDependantState& settings) const;

 private:
  struct Source {
    std::string name;
    std::array<double, 5> numbers{};  // x start, x end, y start, y end, power
  };
  std::string propertyName_, powerUnit_, lengthUnit_;
  std::vector<Source> sources_;
};

// <new_value new_value="1.5"/>, one a division: row by row, each in the order of its columns
class DieTotalCoverageModifyCommandArgument final : public zynscript::CommandArgument {
 public:
  using Setting = zyndata::DieSourceProperty;

  explicit DieTotalCoverageModifyCommandArgument(const Setting& edited);
  explicit DieTotalCoverageModifyCommandArgument(const zynscript::XMLNode& command);
  void provideXMLForLog(zynscript::XMLNode& command) const override;
  bool applyTo(SelectionDependantState& settings) const;

 private:
  std::string propertyName_, powerUnit_;
  int columns_ = 0, rows_ = 0;
  std::vector<double> powers_;
};

inline constexpr std::string_view discreteSources{"modify_die_discrete_source"},
    totalCoverage{"modify_die_total_coverage"};

class DieDiscreteSourceModifyGeometryCommand final
    : public ModifyContentCommand<GeometryKind, DieDiscreteSourceModifyCommandArgument, discreteSources> {
  using ModifyContentCommand::ModifyContentCommand;
};
class DieTotalCoverageModifyGeometryCommand final
    : public ModifyContentCommand<GeometryKind, DieTotalCoverageModifyCommandArgument, totalCoverage> {
  using ModifyContentCommand::ModifyContentCommand;
};

}  // namespace zyncmd
