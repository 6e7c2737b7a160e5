#include "commands/ModifyTransientSolutionCommand.h"

#include <span>

#include "base/NearlyEqual.h"

template class zynscript::MakerOf<zyncmd::ModifyTransientSolutionCommand>;

namespace zyncmd {
namespace {

using zyndata::Property;
using zyndata::ValueType;
using zynscript::XMLNode;
using Texts = std::vector<std::optional<std::string>>;
using Attributes = std::span<const std::string_view>;

constexpr std::string_view saveTimeName = "save_time", saveTimeValue = "save_time_value";
// In the order of the settings that they stand for.
constexpr std::string_view overallAttributes[] = {"solution_enabled", "total_start_time",   "total_end_time",
                                                  "period_duration",  "keypoint_tolerance", "time_unit"};
constexpr std::string_view patchAttributes[] = {
    "time_patch_name",         "time_patch_start_time", "time_patch_end_time",       "time_patch_steps_type",
    "time_patch_steps_number", "time_patch_step_size",  "time_patch_step_dist_type", "time_patch_step_dist_index"};

std::array<Property*, std::size(overallAttributes)> settingsOf(zyndata::TransientOverallDataSet& timing) {
  return {&timing.transientSolution, &timing.totalStartTime,    &timing.totalEndTime,
          &timing.periodDuration,    &timing.keypointTolerance, &timing.timeUnit};
}

// What no such setting can be counts as not understood: a word that is none of its choices, or no number.
void expect(const XMLNode& element, std::string_view attribute, const Property& setting) {
  const std::vector<std::string> choices = zynscript::choicesOf(setting);
  if (!choices.empty()) return element.expectOneOf(attribute, choices);
  const bool isNumber = setting.valueType == ValueType::number || setting.valueType == ValueType::integer;
  if (double number; isNumber) element.getAttribute(attribute, number);
}

Texts readTexts(const XMLNode& element, Attributes attributes, std::span<Property* const> settings) {
  Texts texts(attributes.size());
  for (std::size_t i = 0; i < texts.size(); ++i) {
    expect(element, attributes[i], *settings[i]);
    if (std::string text; element.getAttribute(attributes[i], text)) texts[i] = std::move(text);
  }
  return texts;
}

Texts textsOf(std::span<Property* const> settings) {
  Texts texts;
  for (const Property* const setting : settings) {
    std::string& text = texts.emplace_back().emplace();
    const auto* const number = dynamic_cast<const zyndata::Number*>(setting);
    if (number && number->limits.unit)
      text = zynscript::textOf(zynscript::shownExactly(number->value, number->limits.unit->getUnit()));
    else
      setting->getValueString(text);
  }
  return texts;
}

XMLNode elementOf(std::string_view name, Attributes attributes, const Texts& texts) {
  XMLNode element(name);
  for (std::size_t i = 0; i < texts.size(); ++i) {
    if (texts[i]) element.addAttribute(attributes[i], *texts[i]);
  }
  return element;
}

// A number has to be the whole text.
bool enter(Property& setting, const std::string& text) {
  double number;
  const bool isNumber = setting.valueType == ValueType::number;
  return (!isNumber || zynscript::readValue(text, number)) && setting.setValueFromString(text);
}

// The last one first: that is the unit of all times. Whether each has its value.
bool enterTexts(std::span<Property* const> settings, Attributes attributes, const Texts& texts) {
  bool allTaken = true;
  for (std::size_t i = texts.size(); i-- > 0;) {
    const bool isTaken = texts[i] && enter(*settings[i], *texts[i]);
    if (texts[i] && !isTaken) zynscript::note('"' + std::string(attributes[i]) + "\" cannot be \"" + *texts[i] + '"');
    allTaken = allTaken && isTaken;
  }
  return allTaken;
}

void noteGone(const std::string& what, bool wereThere, bool areNamed) {
  if (wereThere && !areNamed) zynscript::note("the " + what + " are gone, since the element names none");
}

}  // namespace

TransientSolutionCommandArgument::TransientSolutionCommandArgument(const XMLNode& command)
    : CommandArgument("transientSolution") {
  const zynscript::OptionalLookups optional;
  zyndata::TransientOverallDataSet timing(nullptr);
  zyndata::TransientTimePatch any(timing);
  if (const XMLNode* const overall = command.getChild("overall")) {
    overall_ = readTexts(*overall, overallAttributes, settingsOf(timing));
  }
  for (const XMLNode* const patch : command.getChildren({"time_patch"})) {
    timePatches_.push_back(readTexts(*patch, patchAttributes, any.settings()));
  }
  for (const XMLNode* const time : command.getChildren({saveTimeName})) {
    expect(*time, saveTimeValue, any.start);
    time->getAttribute(saveTimeValue, saveTimes_.emplace_back());
  }
}

TransientSolutionCommandArgument::TransientSolutionCommandArgument(zyndata::TransientSolutionDataSet& solution)
    : CommandArgument("transientSolution"), overall_(textsOf(settingsOf(solution.getTransientOverallDataSet()))) {
  for (const auto& patch : solution.getTimePatchesDataSet().getTimePatches()) {
    timePatches_.push_back(textsOf(patch->settings()));
  }
  for (const auto& time : solution.getSaveTimesListProperty().getItems()) {
    dynamic_cast<const zyndata::DoubleListPropertyItem&>(*time).getValueProperty().getValueString(
        saveTimes_.emplace_back());
  }
}

void TransientSolutionCommandArgument::applyTo(zyndata::TransientSolutionDataSet& solution) const {
  zyndata::TransientOverallDataSet& timing = solution.getTransientOverallDataSet();
  enterTexts(settingsOf(timing), overallAttributes, overall_);

  zyndata::TransientTimePatchesDataSet& patches = solution.getTimePatchesDataSet();
  noteGone("time patches", !patches.getTimePatches().empty(), !timePatches_.empty());
  patches.deleteTimePatches();
  for (const Texts& texts : timePatches_) {
    zyndata::TransientTimePatch& patch = patches.addTimePatch();
    const bool isComplete = enterTexts(patch.settings(), patchAttributes, texts);
    patch.updateDependentProperties();
    if (!isComplete) {
      fail(110, patch.name.value);  // it stays, with what it has
    } else if (patch.end.value <= patch.start.value) {
      zynscript::note("the time patch \"" + patch.name.value + "\" does not end after its start");
    } else if (!atLeastNearly(patch.start.value, timing.totalStartTime.value) ||
               !atLeastNearly(timing.totalEndTime.value, patch.end.value)) {
      zynscript::note("the time patch \"" + patch.name.value +
                      "\" reaches out of the solution's time: it brings no steps");
    }
  }

  zyndata::SaveTimesListProperty& saveTimes = solution.getSaveTimesListProperty();
  noteGone("save times", !saveTimes.getItems().empty(), !saveTimes_.empty());
  saveTimes.deleteItems();
  for (const std::string& text : saveTimes_) {
    if (double time; !zynscript::readValue(text, time)) {
      zynscript::note('"' + std::string(saveTimeValue) + "\" is no number: \"" + text + '"');
    }
    saveTimes.addSaveTimeFromText(text);
  }
}

void TransientSolutionCommandArgument::provideXMLForLog(XMLNode& command) const {
  if (!overall_.empty()) command.addChild(elementOf("overall", overallAttributes, overall_));
  for (const Texts& patch : timePatches_) command.addChild(elementOf("time_patch", patchAttributes, patch));
  for (const std::string& time : saveTimes_) command.addChild(XMLNode(saveTimeName)).addAttribute(saveTimeValue, time);
}

void ModifyTransientSolutionCommand::describeEdit(DataSet& edited) {
  auto& solution = dynamic_cast<zyndata::TransientSolutionDataSet&>(edited);
  zynscript::append<TransientSolutionCommandArgument>(arguments, solution);
}

CommandDoResult ModifyTransientSolutionCommand::doAction() {
  auto* const solution = dynamic_cast<zyndata::TransientSolutionDataSet*>(getUneditedDataSet());
  if (!solution) return CommandDoResult::done;
  for (const auto& read : arguments) dynamic_cast<const TransientSolutionCommandArgument&>(*read).applyTo(*solution);
  arguments.clear();
  zynscript::append<TransientSolutionCommandArgument>(arguments, *solution);  // all of it, so that the log stands alone
  return apply(*solution) ? CommandDoResult::done : CommandDoResult::failed;
}

std::unique_ptr<zynscript::Command> ModifyTransientSolutionCommand::make(const XMLNode& element) {
  zynscript::CommandArguments arguments;
  zynscript::append<TransientSolutionCommandArgument>(arguments, element);
  return std::make_unique<ModifyTransientSolutionCommand>(std::move(arguments));
}

}  // namespace zyncmd
