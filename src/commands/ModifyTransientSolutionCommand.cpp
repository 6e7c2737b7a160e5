/*
 * Turns the settings of a transient solution into texts and back, for a command that replaces the
 * overall settings, the time patches and the save times in one step. Attribute names, texts and
 * settings run in parallel, so an index means the same value in all three. An edit in a window
 * passes through describeEdit() and findAgain(), a script through make(). doAction() then enters
 * the texts into the data set, writes the arguments anew from the result and applies it.
 */
#include "commands/ModifyTransientSolutionCommand.h"

#include <algorithm>
#include <map>
#include <span>

#include "base/NearlyEqual.h"
#include "zynscript/SettingEntry.h"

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
// Has to keep the order of the patch's settings(), since reading, writing and entering pair the
// two by index alone.
constexpr std::string_view patchAttributes[] = {
    "time_patch_name",         "time_patch_start_time", "time_patch_end_time",       "time_patch_steps_type",
    "time_patch_steps_number", "time_patch_step_size",  "time_patch_step_dist_type", "time_patch_step_dist_index"};

// The time unit has to stay last: enterTexts() goes backwards, so the unit is set before the times
// that are given in it.
std::array<Property*, std::size(overallAttributes)> settingsOf(zyndata::TransientOverallDataSet& timing) {
  return {&timing.transientSolution, &timing.totalStartTime,    &timing.totalEndTime,
          &timing.periodDuration,    &timing.keypointTolerance, &timing.timeUnit};
}

// What no such setting can be counts as not understood: a word that is none of its choices, or no number.
void expect(const XMLNode& element, std::string_view attribute, const Property& setting) {
  const std::vector<std::string> choices = zynscript::choicesOf(setting);
  if (!choices.empty()) return element.expectOneOf(attribute, choices);
  // The number itself is dropped; the typed read is there for the element to notice a text that
  // does not fit.
  if (double number; setting.valueType == ValueType::number) element.getAttribute(attribute, number);
  if (int count; setting.valueType == ValueType::integer) element.getAttribute(attribute, count);
}

Texts readTexts(const XMLNode& element, Attributes attributes, std::span<Property* const> settings) {
  Texts texts(attributes.size());
  for (std::size_t i = 0; i < texts.size(); ++i) {
    expect(element, attributes[i], *settings[i]);
    // An attribute that is not there leaves nullopt, which is not the same as an empty text:
    // elementOf() skips it and enterTexts() counts it as not taken.
    if (std::string text; element.getAttribute(attributes[i], text)) texts[i] = std::move(text);
  }
  return texts;
}

Texts textsOf(std::span<Property* const> settings) {
  Texts texts;
  for (const Property* const setting : settings) {
    std::string& text = texts.emplace_back().emplace();
    const auto* const number = dynamic_cast<const zyndata::Number*>(setting);
    // Such a number is written in its unit, so the texts of two data sets compare only while both
    // use the same one.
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
  int count;
  if (setting.valueType == ValueType::number && !zynscript::readValue(text, number)) return false;
  if (setting.valueType == ValueType::integer && !zynscript::readValue(text, count)) return false;
  return setting.setValueFromString(text);
}

// The last one first: that is the unit of all times. Whether each has its value. What the setting i refuses can be
// taken by `keep(i)`.
bool enterTexts(std::span<Property* const> settings, Attributes attributes, const Texts& texts, auto keep) {
  bool allTaken = true;
  for (std::size_t i = texts.size(); i-- > 0;) {
    // `keep` is asked only after the setting has refused the text. A missing text makes the result
    // false without a note here; for patches, noteMissing() names it.
    const bool isTaken = texts[i] && (enter(*settings[i], *texts[i]) || keep(i));
    if (texts[i] && !isTaken) zynscript::note('"' + std::string(attributes[i]) + "\" cannot be \"" + *texts[i] + '"');
    allTaken = allTaken && isTaken;
  }
  return allTaken;
}

// However the patch says how many steps it has, there are no more than a user may enter.
void limitSteps(zyndata::TransientTimePatch& patch) {
  constexpr unsigned maximumSize = 2;
  const int most = patch.steps.limits.upper;
  // With a limit of 100 steps, a patch from 0 to 10 gets 0.1 as its smallest step, so a size of
  // 0.05 is raised to 0.1. Patches that give their steps in another way are left alone.
  const double smallest = (patch.end.value - patch.start.value) / most;
  if (patch.stepsType.value != maximumSize || atLeastNearly(patch.stepSize.value, smallest)) return;
  patch.stepSize.setStoredValue(smallest);
  zynscript::note("the time patch \"" + patch.name.value + "\" gets larger steps: there can be " +
                  std::to_string(most) + " at most");
}

// Each patch has to name all of its values, also those that do not count beside the others.
void noteMissing(const zyndata::TransientTimePatch& patch, const Texts& texts) {
  std::vector<std::string> missing;
  for (std::size_t i = 0; i < texts.size(); ++i) {
    if (!texts[i]) missing.emplace_back(patchAttributes[i]);
  }
  if (!missing.empty()) {
    zynscript::note("the time patch \"" + patch.name.value + "\" lacks " + listNames(missing, std::string::npos));
  }
}

void noteGone(const std::string& what, bool wereThere, bool areNamed) {
  if (wereThere && !areNamed) zynscript::note("the " + what + " are gone, since the element names none");
}

bool isDuring(const zyndata::TransientOverallDataSet& timing, double time) {
  // Both ends belong to the solution's time, and a time that misses one by a rounding error still
  // counts as inside.
  return atLeastNearly(time, timing.totalStartTime.value) && atLeastNearly(timing.totalEndTime.value, time);
}

void takePatches(zyndata::TransientSolutionDataSet& solution, const std::vector<Texts>& wanted) {
  zyndata::TransientOverallDataSet& timing = solution.getTransientOverallDataSet();
  zyndata::TransientTimePatchesDataSet& patches = solution.getTimePatchesDataSet();
  noteGone("time patches", !patches.getTimePatches().empty(), !wanted.empty());
  // What stays as it is can be what nobody could enter, such as more steps than a user may have.
  std::map<Texts, std::unique_ptr<zyndata::TransientTimePatch>> before;
  for (const auto& patch : patches.getTimePatches()) {
    // Patches with equal texts share one entry. These have to be copies, because the originals are
    // deleted before the new list is built.
    auto& copy = before[textsOf(patch->settings())];
    copy = std::make_unique<zyndata::TransientTimePatch>(timing);
    copy->copyFrom(*patch);
  }
  patches.deleteTimePatches();
  for (const Texts& texts : wanted) {
    zyndata::TransientTimePatch& patch = patches.addTimePatch();
    const auto same = before.find(texts);
    const bool isSame = same != before.end();
    // A patch whose texts are all unchanged is copied whole, past the checks of enter() and
    // limitSteps().
    if (isSame) patch.copyFrom(*same->second);
    const auto keep = [&](std::size_t i) {
      // Rescues a single refused value if some earlier patch had the same text in the same place.
      // When a patch with more steps than allowed only gets a new name, its number of steps is
      // copied from the old patch instead of being lost.
      const auto known = std::ranges::find_if(before, [&](const auto& other) { return other.first[i] == texts[i]; });
      if (known == before.end()) return false;
      patch.settings()[i]->copyValue(*known->second->settings()[i]);
      return true;
    };
    const bool isComplete = isSame || enterTexts(patch.settings(), patchAttributes, texts, keep);
    patch.updateDependentProperties();
    if (!isSame) limitSteps(patch);
    // Only the first note that applies is given: the times of an incomplete patch are not judged.
    if (!isComplete) {
      fail(110, patch.name.value);  // it stays, with what it has
      noteMissing(patch, texts);
    } else if (patch.end.value <= patch.start.value) {
      zynscript::note("the time patch \"" + patch.name.value + "\" does not end after its start");
    } else if (!isDuring(timing, patch.start.value) || !isDuring(timing, patch.end.value)) {
      zynscript::note("the time patch \"" + patch.name.value +
                      "\" reaches out of the solution's time: it brings no steps");
    }
  }
}

void takeSaveTimes(zyndata::TransientSolutionDataSet& solution, const std::vector<std::string>& wanted) {
  zyndata::SaveTimesListProperty& saveTimes = solution.getSaveTimesListProperty();
  noteGone("save times", !saveTimes.getItems().empty(), !wanted.empty());
  saveTimes.deleteItems();
  for (const std::string& text : wanted) {
    if (double time; !zynscript::readValue(text, time)) {
      zynscript::note('"' + std::string(saveTimeValue) + "\" is no number: \"" + text + '"');
    }
    saveTimes.addSaveTimeFromText(text);
  }
  std::vector<double> times;
  saveTimes.getSaveTimes(times);
  std::vector<std::string> outside;
  for (std::size_t i = 0; i < times.size(); ++i) {
    // Pairs times and texts by index, so it relies on one item for each text, in the order in
    // which they were added.
    if (!isDuring(solution.getTransientOverallDataSet(), times[i])) outside.push_back(wanted[i]);
  }
  if (!outside.empty()) zynscript::note("outside of the solution's time nothing is saved: " + listNames(outside));
}

// A list that the user has not changed is taken as it is now. Else it has to be the one that he has seen.
template <class List>
bool bringListUpToDate(const std::string& what, List& edited, const List& shown, const List& now) {
  // With 1, 2 shown and 1, 2, 3 edited, the edit stands while the list is still 1, 2; if it has
  // become 1, 5 by now, the edit is refused. Even a list that has become equal to the edited one
  // is refused.
  if (edited == shown) {
    edited = now;
  } else if (shown != now) {
    zynscript::noteChangedSince("the list of " + what);
    return false;
  }
  return true;
}

}  // namespace

TransientSolutionCommandArgument::TransientSolutionCommandArgument(const XMLNode& command)
    : CommandArgument("transientSolution") {
  // Lives through the whole constructor, since each part of the element may be left out.
  const zynscript::OptionalLookups optional;
  // These two only lend their types and choices to the reading; no value is entered into them.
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
    // The entry is added before the attribute is read, so an element without a time still has its
    // place in the list.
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

bool TransientSolutionCommandArgument::bringUpToDate(const TransientSolutionCommandArgument& shown,
                                                     const TransientSolutionCommandArgument& now) {
  // Merged setting by setting: if the user has moved the end from 10 to 20 while the start went
  // from 0 to 1 elsewhere, the result runs from 1 to 20. Where both changed the same setting, the
  // user's text stays.
  for (std::size_t i = 0; i < overall_.size(); ++i) {
    if (overall_[i] == shown.overall_[i]) overall_[i] = now.overall_[i];
  }
  const bool havePatches = bringListUpToDate("time patches", timePatches_, shown.timePatches_, now.timePatches_);
  // The save times are compared before `havePatches` is tested, so both lists are brought up to
  // date and each can give its own note.
  return bringListUpToDate("save times", saveTimes_, shown.saveTimes_, now.saveTimes_) && havePatches;
}

void TransientSolutionCommandArgument::applyTo(zyndata::TransientSolutionDataSet& solution) const {
  zyndata::TransientOverallDataSet& timing = solution.getTransientOverallDataSet();
  // Comes before the patches and save times, which are checked against the start and end that it
  // sets. Without an overall element there are no texts, and the settings stay as they are.
  enterTexts(settingsOf(timing), overallAttributes, overall_, [](std::size_t) { return false; });
  if (timing.transientSolution.value && timing.totalEndTime.value <= timing.totalStartTime.value) {
    zynscript::note("the solution does not end after its start");
  }
  takePatches(solution, timePatches_);
  takeSaveTimes(solution, saveTimes_);
}

void TransientSolutionCommandArgument::provideXMLForLog(XMLNode& command) const {
  if (!overall_.empty()) command.addChild(elementOf("overall", overallAttributes, overall_));
  for (const Texts& patch : timePatches_) command.addChild(elementOf("time_patch", patchAttributes, patch));
  for (const std::string& time : saveTimes_) command.addChild(XMLNode(saveTimeName)).addAttribute(saveTimeValue, time);
}

void ModifyTransientSolutionCommand::describeEdit(DataSet& edited) {
  auto& solution = dynamic_cast<zyndata::TransientSolutionDataSet&>(edited);
  // Remembered for findAgain(), which has to write the page's times in the same unit as these
  // texts.
  unit_ = solution.getTimeUnitProperty().value;
  zynscript::append<TransientSolutionCommandArgument>(arguments, solution);
}

bool ModifyTransientSolutionCommand::findAgain(DataSet& page) {
  auto& solution = dynamic_cast<zyndata::TransientSolutionDataSet&>(page);
  unsigned& unit = solution.getTimeUnitProperty().value;
  // The page borrows the unit of the edit while its texts are made. Otherwise 60 seconds on a page
  // that now shows minutes would read as 1, and look like a change. The unit is put back before
  // anything returns.
  const unsigned unitOfPage = std::exchange(unit, unit_);
  auto now = std::make_unique<TransientSolutionCommandArgument>(solution);
  unit = unitOfPage;
  // The first call finds nothing in shown_ and stores what the page holds; later calls merge the
  // edit with the page as it is by then.
  if (shown_) return dynamic_cast<TransientSolutionCommandArgument&>(*arguments.front()).bringUpToDate(*shown_, *now);
  shown_ = std::move(now);
  // True when the edit left the unit alone; doAction() then keeps the one that the data set has by
  // that time.
  keepsUnit_ = unitOfPage == unit_;
  return true;
}

CommandDoResult ModifyTransientSolutionCommand::doAction() {
  auto* const solution = dynamic_cast<zyndata::TransientSolutionDataSet*>(getUneditedDataSet());
  // Without a solution to change, this fails if there is still a data set, and counts as done if
  // there is none.
  if (!solution) return getDataSet() ? CommandDoResult::failed : CommandDoResult::done;
  // Read before the texts are applied, since they can bring a unit of their own.
  const unsigned unit = solution->getTimeUnitProperty().value;
  for (const auto& read : arguments) dynamic_cast<const TransientSolutionCommandArgument&>(*read).applyTo(*solution);
  // Has to come before the arguments are written anew, so that the log gives its times in the unit
  // that stays.
  if (keepsUnit_) solution->getTimeUnitProperty().setValue(unit);
  arguments.clear();
  zynscript::append<TransientSolutionCommandArgument>(arguments, *solution);  // all of it, so that the log stands alone
  return apply(*solution) ? CommandDoResult::done : CommandDoResult::failed;
}

std::unique_ptr<zynscript::Command> ModifyTransientSolutionCommand::make(const XMLNode& element) {
  zynscript::CommandArguments arguments;
  // An element without children is accepted too: it leaves the overall settings alone and empties
  // both lists.
  zynscript::append<TransientSolutionCommandArgument>(arguments, element);
  return std::make_unique<ModifyTransientSolutionCommand>(std::move(arguments));
}

}  // namespace zyncmd
