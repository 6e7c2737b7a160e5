// Replaces the project's transient solution in one step: its timing, its time patches and its save times. What an
// element leaves out of the timing stays; patches and save times are those of the element alone.
//
//   <modify_transient_solution>
//     <overall time_unit="min" solution_enabled="true" total_end_time="60"/>
//     <time_patch time_patch_name="Start" time_patch_start_time="0" .../>
//     <save_time save_time_value="30"/>
//   </modify_transient_solution>
//
// A window makes it without arguments, once the user has edited the manager's data set. All of that goes along.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "commands/SettingsDataSetCommands.h"
#include "datasets/TransientSolutionDataSet.h"

namespace zyncmd {

// The transient solution as texts, in the time unit that it names.
class TransientSolutionCommandArgument final : public zynscript::CommandArgument {
 public:
  explicit TransientSolutionCommandArgument(const zynscript::XMLNode& command);
  explicit TransientSolutionCommandArgument(zyndata::TransientSolutionDataSet& solution);

  // Of an edit that had to wait, all three in one unit: what the user has not changed becomes as it is now. False, with
  // a note: a list that he has changed is another one by now.
  bool bringUpToDate(const TransientSolutionCommandArgument& shown, const TransientSolutionCommandArgument& now);
  // What does not fit is left out, which the user is told.
  void applyTo(zyndata::TransientSolutionDataSet& solution) const;
  void provideXMLForLog(zynscript::XMLNode& command) const override;

 private:
  using Texts = std::vector<std::optional<std::string>>;  // one for each attribute

  Texts overall_;  // empty: not mentioned
  std::vector<Texts> timePatches_;
  std::vector<std::string> saveTimes_;
};

namespace settings {

inline constexpr SettingsBlock transientSolution{
    "modify_transient_solution",
    [](Managers& all) -> Set* { return all.getGuiTransientSolutionInterfaceManager().getCurrentDataSet(); },
    [](Managers& all, Set& set, Previous& previous) {
      return all.getGuiTransientSolutionInterfaceManager().setData(set, previous);
    }};

}  // namespace settings

class ModifyTransientSolutionCommand final : public SettingsDataSetCommand<settings::transientSolution> {
 public:
  using SettingsDataSetCommand::SettingsDataSetCommand;

  CommandDoResult doAction() override;

  static std::unique_ptr<Command> make(const zynscript::XMLNode& element);

 private:
  void describeEdit(DataSet& edited) override;
  bool findAgain(DataSet& page) override;

  unsigned unit_ = 0;                                        // in which the window has shown the edit
  bool keepsUnit_ = false;                                   // the edit that had to wait is not about the unit
  std::unique_ptr<TransientSolutionCommandArgument> shown_;  // when it had to wait, in the unit of the edit
};

}  // namespace zyncmd
