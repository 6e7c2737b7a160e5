/*
 * Keeps the settings of one span of time consistent and moves them between patches. Values arrive
 * by copyFrom or, for edited settings alone, by applyModifiedValuesFrom, and both end in
 * updateDependentProperties, which derives limits and visibility from them. Code that sets values
 * directly has to call it afterwards. Copying and merging pair settings by their place in
 * settings().
 */
#include "datasets/TransientTimePatch.h"

#include <tuple>

namespace zyndata {

TransientTimePatch::TransientTimePatch(TransientOverallDataSet& overall) : overall_(overall) {
  name.setPattern(R"([\w\W]{1,32})");
}

void TransientTimePatch::updateDependentProperties() {
  const bool isTransient = overall_.transientSolution.value;
  // Makes all eight settings shown, so the calls of show at the end must come after it.
  setEditable(isTransient);
  if (!isTransient) return;

  // Each bound is the other's strict limit, so a patch cannot be entered with no length.
  start.limits.setMaximum(end.value, LimitKind::strict);
  end.limits.setMinimum(start.value, LimitKind::strict);

  const bool byCount = stepsType.value <= 1;  // additional steps, or a minimum number of them
  if (byCount) {
    // The kind doubles as the lower limit: kind 1 raises 0 steps to 1, kind 0 allows none.
    const int fewest = static_cast<int>(stepsType.value);
    steps.limits.setMinimum(fewest, LimitKind::inclusive);
    // Where the selected patches differ, each raises its own.
    if (fewest > 0 && steps.value < fewest && steps.state != ValueState::mixed) steps.setValue(fewest);
  } else {
    const double length = end.value - start.value;
    if (length > 0) {
      // Mirrors the limit of 10000 steps: a patch of 20 s takes no step below 0.002 s. Without a
      // positive length, the step need only be above 0.
      stepSize.limits.setMinimum(length / 10000, LimitKind::inclusive);
    } else {
      stepSize.limits.setMinimum(0, LimitKind::strict);
    }
    distributionType.resetState();
    // Steps of a given size have no distribution; the 0 also keeps index hidden below.
    distributionType.initValue(0);
  }
  show(byCount, steps, distributionType);
  show(!byCount, stepSize);
  show(distributionType.value != 0, index);
}

void TransientTimePatch::resetAllStates() {
  for (Property* const setting : settings()) setting->resetState();
}

void TransientTimePatch::setEditable(bool editable) {
  for (Property* const setting : settings()) setting->visibility = editable ? Visibility::shown : Visibility::readOnly;
}

namespace {

void load(Property& setting, const Property& from) {
  setting.copyValue(from);
  setting.state = ValueState::loaded;
}

}  // namespace

void TransientTimePatch::copyFrom(TransientTimePatch& source) {
  const auto theirs = source.settings();
  for (std::size_t i = 0; i < theirs.size(); ++i) load(*settings()[i], *theirs[i]);
  updateDependentProperties();
}

bool TransientTimePatch::merge(TransientTimePatch& other) {
  const auto theirs = other.settings();
  bool agree = false;
  // The merge stands before the "or" so that it runs for every setting, even after one has agreed.
  for (std::size_t i = 0; i < theirs.size(); ++i) agree = settings()[i]->merge(*theirs[i]) || agree;
  return agree;
}

void TransientTimePatch::applyModifiedValuesFrom(TransientTimePatch& editor) {
  const auto edited = editor.settings();
  for (std::size_t i = 0; i < edited.size(); ++i) {
    if (edited[i]->isModified()) load(*settings()[i], *edited[i]);
  }
  updateDependentProperties();
}

void TransientTimePatch::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, group_, stepsType, steps, stepSize, distributionType, index);
}

void TransientTimePatch::setForceChangedAll(bool on) {
  for (Property* const setting :
       std::initializer_list<Property*>{&stepsType, &steps, &stepSize, &distributionType, &index}) {
    setting->setForceChanged(on);
  }
}

bool TransientTimePatch::isBefore(const TransientTimePatch& a, const TransientTimePatch& b) {
  return std::tie(a.start.value, a.end.value, a.name.value) < std::tie(b.start.value, b.end.value, b.name.value);
}

}  // namespace zyndata
