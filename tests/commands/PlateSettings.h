// An application whose settings are those of a plate, and the command that changes them.
#pragma once

#include "commands/AbstractDataSetCommand.h"
#include "data/Plate.h"
#include "zyninterface/GuiInterfaceManager.h"

// One plate's values serve as the settings of both managers.
struct PlateSettings : zyninterface::GuiInterfaceManager,
                       zyninterface::GuiSolutionControlInterfaceManager,
                       zyninterface::GuiModelConfigInterfaceManager {
  // Lets held show the plate from the start.
  PlateSettings() { fill(plate, held); }
  GuiSolutionControlInterfaceManager& getGuiSolutionControlInterfaceManager() override { return *this; }
  GuiModelConfigInterfaceManager& getGuiModelConfigInterfaceManager() override { return *this; }
  // Edits that no command has taken yet must not be overwritten, so held is refreshed only while
  // it is unmodified.
  zyndata::DataSet* getDataSet() override {
    if (!held.isModified()) showPlate();
    return &held;
  }
  // The old values go into previous, from which a command can undo. A refusal touches neither the
  // plate nor previous.
  bool setData(zyndata::DataSet& set, std::unique_ptr<zyndata::DataSet>& previous) override {
    if (refuses) return false;
    auto old = std::make_unique<PlateDataSet>();
    FlagRecord record;
    apply(plate, set, *old, record);
    // The set may be held itself, so this must come after apply; before it, the edits would be
    // lost.
    showPlate();
    previous = std::move(old);
    return true;
  }
  // Clearing the states lets getDataSet refresh held again.
  void showPlate() {
    held.resetAllStates();
    fill(plate, held);
  }

  Plate plate;
  PlateDataSet held;
  // Set by a test to make setData fail.
  bool refuses = false;
};

struct ModifySettings : zyncmd::AbstractDataSetCommand {
  static constexpr std::string_view description_ = "modify_settings";
  explicit ModifySettings(zynscript::CommandArguments read = {})
      : AbstractDataSetCommand(description_, std::move(read)) {}
  // An element without readable arguments gives no command.
  static std::unique_ptr<Command> make(const zynscript::XMLNode& element) {
    zynscript::CommandArguments read;
    zynscript::xmlToArguments(read, element);
    return read.empty() ? nullptr : std::make_unique<ModifySettings>(std::move(read));
  }
  // Asks anew each time, through the access the command has been given.
  auto& manager() const { return modelAccess(*this)->getGuiSolutionControlInterfaceManager(); }
  DataSet* getDataSet() const override { return manager().getDataSet(); }
  bool setData(DataSet& dataSet, std::unique_ptr<DataSet>& previous) override {
    return manager().setData(dataSet, previous);
  }
};
// Being inline, it is one object however many sources include this header.
inline const zynscript::MakerOf<ModifySettings> settingsMaker;
