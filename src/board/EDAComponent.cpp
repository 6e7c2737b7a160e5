/*
 * Moves settings between a component, the object that stands for it in the model and a data set.
 * fillDataSet takes the first model object as the body and lets it add its own settings.
 * applyDataSet hands takeInOrder four steps: the fields of the component, the body, the powers and
 * the power unit. The later steps look the model up anew, since the first may choose another one.
 * What a step replaces is stored in `previous`, from which the change can be undone.
 */
#include "board/EDAComponent.h"

#include <algorithm>

#include "base/ModelMessageSink.h"
#include "board/ComponentPower.h"
#include "board/ShownSettings.h"
#include "datasets/EDAComponentDataSet.h"
#include "datasets/EDAComponentIF.h"

using zyndata::Change;
using zyndata::EDAComponentDataSet;

namespace {

// Such as for a block that is kept at a temperature.
void tellUnlessEqual(double wanted, const PowerPlace& place) {
  // Compared as float because 0.1 as a double differs from 0.1 rounded to float; a difference by
  // that rounding alone gives no warning.
  if (static_cast<float>(wanted) == static_cast<float>(place.getPower())) return;
  const std::string text = "The power of \"" + place.getName() + "\" cannot be set here";
  ModelMessageSink::post(ModelMessageSink::general, ModelMessageSink::warning, ModelMessageSink::wholeText,
                         text.c_str());
}

}  // namespace

void EDAComponent::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<EDAComponentDataSet*>(&all);
  if (set) {
    const ModelObjects model = collectModelObjects(*this);
    set->ownSize.setForceChanged(true);
    load(set->ownSize, getRelativeExtentSize());
    set->componentMaterial.initAttachment(getMaterial(), false);
    set->powerUnit.initValue(getModelPowerUnit(model));
    set->initJunctionPowerTable(getJunctionPowers(*this));
    if (!model.empty()) {
      set->bodyType = model.front()->getTypeCode();
      auto* const body = dynamic_cast<zyndata::EDAComponentIF*>(model.front());
      if (body) body->fillEDAComponentData(*set);
    }
  }
  EDAObject::fillDataSet(all);
  if (set) showOnly(set->ownSize, set->radius, set->lengthZo);
}

void EDAComponent::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<EDAComponentDataSet*>(&next);
  auto* const old = dynamic_cast<EDAComponentDataSet*>(&previous);
  if (now && old) {
    if (exchangeAttachment(now->componentMaterial, old->componentMaterial, now->holdsPrevious)) {
      record.addChangedAttribute(AttributeType::material);
    }
    const auto applyDesign = [&] {  // with the choice of another model, which takes what follows
      const uint32_t before = modelCode;
      EDAObject::applyDataSet(next, previous, record);
      // True stands for another model code alone, not for other fields that changed.
      return modelCode != before;
    };
    takeInOrder(*now, *old,
                {applyDesign, [&] { return applyBody(*now, *old, record); },
                 [&] { return applyPowers(*now, *old, record); }, [&] { return applyPowerUnit(*now, *old, record); }});
  } else {
    EDAObject::applyDataSet(next, previous, record);
  }
  isIgnored = getAvailabilityMask() == ignoredGeometry;
}

void EDAComponent::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<EDAComponentDataSet*>(&all)) {
    x(set->temperatureUnit, temperatureUnit, Change::parameter);
    x(set->tcMax, caseTemperatureLimit, Change::parameter);
    x(set->tjMax, junctionTemperatureLimit, Change::parameter);
    x(set->packageName, eda::entered(packageName, "packageName"), Change::parameter);
    x(set->partNumber, eda::entered(partNumber, "partNumber"), Change::parameter);
    x(set->referenceDesignator, eda::entered(referenceDesignator, "referenceDesignator"), Change::parameter);
    x(set->solveFixedT, solvesFixedTemperature, Change::parameter);
    x(set->edaComponentType,
      zyndata::Access{
          [this] {
            // Whether the model is powered is worked out at each read and has no field here, so a
            // choice stores the code and drops that flag.
            const bool isPowered = isModelPowered(collectModelObjects(*this));
            return zyndata::ComponentModel{static_cast<int>(modelCode), isPowered};
          },
          [this](const zyndata::ComponentModel& chosen) { modelCode = static_cast<uint32_t>(chosen.code); }},
      Change::parameter);
    exchangePlacement(x, *set, Turning::done, set->zRotation, &set->boardSide);
  }
  EDAObject::exchange(x, all);
}

// The object that stands for the component shows some of its own settings among those of the component.
bool EDAComponent::applyBody(EDAComponentDataSet& next, EDAComponentDataSet& previous,
                             zyndata::DataChangeRecord& record) {
  const ModelObjects model = collectModelObjects(*this);
  auto* const body = model.empty() ? nullptr : dynamic_cast<zyndata::EDAComponentIF*>(model.front());
  if (!body) return false;
  // A separate record shows what the body alone changed. If that reaches no further than the
  // display it is passed on as a unit, otherwise as a parameter, and a change of geometry is
  // marked on top. Without a flag nothing is passed on and the body is not notified.
  zyndata::DataChangeRecord changes;
  body->applyEDAComponentData(next, previous, changes);
  if (!changes.hasFlag18Or0Or1()) return false;
  changes.getReach() == zyndata::Reach::display ? record.markUnit() : record.mark(Change::parameter);
  if (changes.has(Change::geometry)) record.mark(Change::geometry);
  if (next.getAttributeResolver()) next.getAttributeResolver()->notifyChanged(*model.front());
  return true;
}

// The rows start as the present powers and take in what the table changes; a place whose junction
// has no row, or a row equal to its power, is left alone. With a power of 2 and a row of 3,
// setPower is called and may report the attribute it replaced, which then goes to `previous`. Such
// a kept attribute comes before the row, because undo has to bring back the attribute itself and
// not just its number.
bool EDAComponent::applyPowers(EDAComponentDataSet& next, EDAComponentDataSet& previous,
                               zyndata::DataChangeRecord& record) {
  const std::vector<IndexedValue> before = getJunctionPowers(*this);
  std::vector<IndexedValue> rows = before;
  const auto& hadOther = next.replacedAttributes;
  if (!zyndata::take(next.junctionPowerTable, rows) && !hadOther.isModified()) return false;
  zyndata::AttributeResolver* const resolver = next.getAttributeResolver();
  std::map<uint64_t, zyndata::PropertyId> replaced;
  bool anyChanged = false;
  std::vector<PowerPlace> places = findPowers(*this);
  // Several may share an attribute, which then has the last power: undo takes that one back first.
  if (next.runsBackwards) std::ranges::reverse(places);
  for (PowerPlace& place : places) {
    const auto row = std::ranges::find(rows, place.junction, &IndexedValue::index);
    std::optional<zyndata::PropertyId> attribute;
    if (const auto kept = hadOther.value.find(place.junction); kept != hadOther.value.end()) {
      attribute = place.exchangeAttribute(kept->second, resolver);
    } else if (row == rows.end() || row->value == place.getPower()) {
      continue;
    } else if (!place.setPower(row->value, resolver, attribute)) {
      tellUnlessEqual(row->value, place);
      continue;
    }
    if (attribute) replaced.emplace(place.junction, *attribute);
    anyChanged = true;
  }
  // The powers are read again instead of being copied from the rows, since a place may have
  // refused its value.
  zyndata::keep(previous.junctionPowerTable, before, getJunctionPowers(*this));
  if (!replaced.empty()) previous.replacedAttributes.setStoredValue(std::move(replaced));
  if (anyChanged) {
    record.mark(Change::power, Change::parameter);
    // Flips with each change: a forward change leaves an undo that runs backwards, and that undo
    // leaves a redo that runs forwards again.
    previous.runsBackwards = !next.runsBackwards;
  }
  return anyChanged;
}

bool EDAComponent::applyPowerUnit(const EDAComponentDataSet& next, EDAComponentDataSet& previous,
                                  zyndata::DataChangeRecord& record) {
  unsigned unit;
  const ModelObjects model = collectModelObjects(*this);
  // `unit` has no value until this succeeds. The old unit must be stored before setModelPowerUnit
  // replaces it.
  if (!next.powerUnit.getModifiedValue(unit)) return false;
  previous.powerUnit.setStoredValue(getModelPowerUnit(model));
  setModelPowerUnit(model, unit, next.getAttributeResolver());
  record.markUnit();
  return true;
}
