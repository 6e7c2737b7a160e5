/*
 * Finds the objects in a component's thermal model that carry its powers, and reads or changes
 * each power where it is kept. collectModelObjects chooses the objects by model code, and
 * findPowers turns them into PowerPlace values, by junction for a network part and by object
 * otherwise. A PowerPlace holds a plain pointer to its carrier and finds out at each call whether
 * that is a network part, a die, a source or something with a thermal attribute. setPower may swap
 * an attribute, and exchangeAttribute can hang the one named in `replaced` back.
 */
#include "board/ComponentPower.h"

#include <algorithm>
#include <boost/algorithm/string/predicate.hpp>

#include "attributes/PRJSourceP.h"
#include "attributes/PRJThermalP.h"
#include "board/EDAComponent.h"
#include "data/AttributeResolver.h"
#include "data/TypeSet.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkNode.h"
#include "smartparts/GODie.h"
#include "smartparts/electronics/GONetwork.h"

using zyndata::PropertyId;

namespace {

// Counting goes on from the explicit value, so measured is 4 and cylindrical 5; 2 has no name
// here.
enum Model : uint32_t { simple, twoResistor, detailed = 3, measured, cylindrical };  // by their codes

// Searches depth first in the order of the children, so a match deep inside an earlier assembly
// wins over a later direct child.
PRJTransfObj* findFirstOfTypes(const PRJComposite& container, const TypeSet& types) {
  for (const auto& child : container.userChildren()) {
    if (types.contains(child->getTypeCode())) return child.get();
    if (child->getTypeCode() != TypeCode::assembly) continue;
    if (PRJTransfObj* const found = findFirstOfTypes(*child->asComposite(), types)) return found;
  }
  return nullptr;
}

// The blocks of a detailed package

bool isDieBlock(const PRJTransfObj& object) {  // one that carries power
  // What counts is that the attribute exists, not its value: a cuboid whose thermal attribute
  // holds 0 W is still a die block.
  const uint32_t type = object.getTypeCode();
  return type == TypeCode::die || (type == TypeCode::solidCuboid && getThermalAttribute(object)) ||
         (type == TypeCode::sourceCuboid && object.getAttribute(AttributeType::source));
}

struct DieBlock {
  PRJTransfObj* object = nullptr;  // null: there is none
  bool isPowered = false;
};

// The first powered direct child ends the search. Failing that, the first cuboid comes back with
// isPowered false, so that a package without power still offers a place for one.
DieBlock findPoweredBlock(const PRJComposite& assembly) {
  DieBlock plain;
  for (const auto& child : assembly.userChildren()) {
    if (isDieBlock(*child)) return {child.get(), true};
    const bool isBlock =
        child->getTypeCode() == TypeCode::solidCuboid || child->getTypeCode() == TypeCode::sourceCuboid;
    if (isBlock && !plain.object) plain.object = child.get();
  }
  return plain;
}

// A single die, or a stacked pair with the upper one first.
ModelObjects findNamedDieBlocks(const PRJComposite& package) {
  PRJTransfObj* top = nullptr;
  for (const auto& child : package.userChildren()) {
    if (child->getTypeCode() != TypeCode::assembly) continue;
    const std::string_view name = child->getName();
    // A lower die counts only once `top` is set. With Bot_die first, or Top_die alone, the list
    // stays empty and findDetailedBlocks turns to collectPoweredBlocks.
    const bool isTop = name == "Top_die" && !top, isBottom = name == "Bot_die";
    if (name != "Die" && !isTop && !isBottom) continue;
    PRJTransfObj* const block = findPoweredBlock(*child->asComposite()).object;
    if (!block) continue;
    if (name == "Die") return {block};
    if (isTop) top = block;
    if (isBottom && top) return {top, block};
  }
  return {};
}

// Without named dies: all blocks with a power, or else the first one.
ModelObjects collectPoweredBlocks(const PRJComposite& package) {
  ModelObjects powered;
  PRJTransfObj* plain = nullptr;
  for (const auto& child : package.userChildren()) {
    const DieBlock block = child->getTypeCode() == TypeCode::assembly ? findPoweredBlock(*child->asComposite())
                                                                      : DieBlock{child.get(), isDieBlock(*child)};
    if (block.isPowered) {
      powered.push_back(block.object);
    } else if (!plain && child->getTypeCode() == TypeCode::assembly) {
      // Stays null for an assembly without a cuboid, so the next assembly is tried. A cuboid
      // directly in the package is taken only when it is powered.
      plain = block.object;
    }
  }
  if (powered.empty() && plain) powered.push_back(plain);
  return powered;
}

ModelObjects findDetailedBlocks(const EDAComponent& component) {
  const auto isAssembly = [](const PRJTransfObj& object) { return object.getTypeCode() == TypeCode::assembly; };
  for (const auto& child : component.userChildren()) {
    if (!isAssembly(*child)) continue;
    const PRJComposite& package = *child->asComposite();
    // A package is recognised by its first child, which must be an assembly itself.
    if (package.userChildren().empty() || !isAssembly(*package.userChildren().front())) continue;
    ModelObjects blocks = findNamedDieBlocks(package);
    if (blocks.empty()) blocks = collectPoweredBlocks(package);
    if (!blocks.empty()) return blocks;
  }
  return {};
}

// Attributes

PRJTransfObj* findFirstPoweredNode(const PRJComposite& network) {
  for (const auto& child : network.userChildren()) {
    if (child->getTypeCode() == TypeCode::networkNode && getThermalAttribute(*child)) return child.get();
  }
  return nullptr;
}

void copyValues(const PRJThermalP& from, PRJThermalP& to) {
  ThermalAttributeRecord record;
  to.setFromRecord(from.toRecord(record), from.getTransient());
}

void copyValues(const PRJSourceP& from, PRJSourceP& to) {
  for (const auto& [variable, option] : from.getOptions()) to.setOption(option);
}

// The attribute of that class if it belongs to the object alone, or else a copy that replaces it.
template <class Attribute>
Attribute* takeOwn(PRJTransfObj& object, Attribute* present, zyndata::AttributeResolver* resolver,
                   std::optional<PropertyId>& replaced) {
  constexpr uint32_t type = Attribute::attributeType;
  // With a use count of 1 the change reaches no other object. Without a resolver no copy can be
  // made, and a shared or missing attribute ends in null with the object unchanged.
  if (present && present->getUseCount() <= 1 && !present->isBuiltIn()) return present;
  auto* const made = dynamic_cast<Attribute*>(resolver ? resolver->createAttribute(type) : nullptr);
  if (!made) return nullptr;
  if (present) copyValues(*present, *made);
  replaced = PropertyId(resolver, type);
  // Takes what hangs there now and not `present`: a source without a total is null to
  // getTotalPowerSource, yet it has to be restorable. After notifyAttachmentChange it would be too
  // late.
  replaced->setAttribute(object.getAttribute(type));
  object.notifyAttachmentChange(made, type, resolver, 0);
  return made;
}

}  // namespace

// Except for a detailed package the list holds one object or none. Simple and cylindrical both
// accept a cuboid or a cylinder, whichever comes first.
ModelObjects collectModelObjects(const EDAComponent& component) {
  constexpr TypeSet bodies{TypeCode::solidCuboid, TypeCode::cylinder},
      networks{TypeCode::networkPart, TypeCode::networkAssembly};
  const uint32_t code = component.modelCode;
  if (code == detailed) return findDetailedBlocks(component);
  if (code >= zyndata::ComponentModel::unknown) return {};
  PRJTransfObj* const found = findFirstOfTypes(component, code == simple || code == cylindrical ? bodies : networks);
  return found ? ModelObjects{found} : ModelObjects();
}

PRJThermalP* getThermalAttribute(const PRJTransfObj& object) {
  return object.getAttributeAs<PRJThermalP>(AttributeType::thermal);
}

PRJSourceP* getTotalPowerSource(const PRJTransfObj& object) {
  auto* const source = object.getAttributeAs<PRJSourceP>(AttributeType::source);
  return source && source->hasTotalPower() ? source : nullptr;
}

// Not what a thermal attribute holds: that can be a current, or a power per area.
double getBlockPower(PRJTransfObj& block) {
  double power = 0;
  const bool hasPower = block.getTypeCode() == TypeCode::sourceCuboid
                            ? getTotalPowerSource(block) && getTotalPowerSource(block)->getTotalPower(power)
                            : block.getTotalPower(power);
  return hasPower ? power : 0;
}

// One power

PowerPlace::PowerPlace(PRJTransfObj& model, std::uint64_t junction)
    : junction(junction),
      carrier_(model.getTypeCode() == TypeCode::networkAssembly ? findFirstPoweredNode(*model.asComposite()) : &model) {
}

std::string PowerPlace::getName() const { return carrier_ ? carrier_->getName() : ""; }

PowerPlace::PowerPlace(GONetwork& part, int32_t junction)
    : junction(static_cast<std::uint64_t>(junction)), carrier_(&part), partJunction_(junction) {}

double PowerPlace::getPower() const {
  if (const auto* const part = dynamic_cast<const GONetwork*>(carrier_)) {
    const auto& junctions = part->getJunctions();
    const auto found = std::ranges::find(junctions, partJunction_, &NetworkJunctionSpec::junctionId);
    return found == junctions.end() ? 0 : found->power;
  }
  return carrier_ ? getBlockPower(*carrier_) : 0;
}

bool PowerPlace::setPower(double watts, zyndata::AttributeResolver* resolver, std::optional<PropertyId>& replaced) {
  // Compared exactly, so that an unchanged value makes no copy and sends no notice.
  if (!carrier_ || watts == getPower()) return false;
  const auto tell = [&](PRJEntity& changed) {
    if (resolver) resolver->notifyChanged(changed);
    return true;
  };
  if (auto* const part = dynamic_cast<GONetwork*>(carrier_)) {
    const double before = getPower();
    part->setJunctionPower(partJunction_, watts);
    if (resolver) part->reportJunctionPowers(*resolver);
    // Reading back shows whether the part took the value: if it read 2 before and still reads 2
    // after a request for 5, the answer is false.
    return getPower() != before;
  }
  if (auto* const die = dynamic_cast<GODie*>(carrier_)) {
    const double before = getPower();
    die->setUniformPower(watts);
    return getPower() != before && tell(*die);
  }
  if (carrier_->getTypeCode() == TypeCode::sourceCuboid) {
    PRJSourceP* const present = getTotalPowerSource(*carrier_);
    PRJSourceP* const source = takeOwn(*carrier_, present, resolver, replaced);
    if (!source) return false;
    // A source that had a total, or the copy of it, only gets a new number; a freshly made one has
    // none yet and is set up by setHeat.
    present ? source->setTotalPower(watts) : setHeat(*source, watts);
    return tell(*source);
  }
  PRJThermalP* const present = getThermalAttribute(*carrier_);
  const uint32_t model = present ? present->getThermalModel() : ThermalModel::conduction;
  // Any other model refuses the edit, and does so before takeOwn could hang a copy for nothing. No
  // attribute counts as conduction, so the object can get its first one here.
  const bool hasPower = model == ThermalModel::conduction || model == ThermalModel::totalPower;
  PRJThermalP* const thermal = hasPower ? takeOwn(*carrier_, present, resolver, replaced) : nullptr;
  if (!thermal) return false;
  thermal->setPower(watts);
  return tell(*thermal);
}

uint32_t PowerPlace::getUnit() const {
  if (!carrier_) return 0;
  if (const auto* const part = dynamic_cast<const GONetwork*>(carrier_)) return part->getPowerUnit();
  if (const auto* const die = dynamic_cast<const GODie*>(carrier_)) return die->getPowerUnit();
  if (const PRJSourceP* const source = getTotalPowerSource(*carrier_)) return source->getTotalPowerUnit();
  const PRJThermalP* const thermal = getThermalAttribute(*carrier_);
  return thermal ? thermal->getTotalPowerUnit() : 0;
}

// Sets the unit in the attribute itself without a copy, unlike setPower, so objects that share the
// attribute change along. A built-in thermal attribute is left as it is.
void PowerPlace::setUnit(uint32_t unit, zyndata::AttributeResolver* resolver) {
  if (!carrier_) return;
  PRJEntity* changed = nullptr;
  if (auto* const part = dynamic_cast<GONetwork*>(carrier_)) {
    part->setPowerUnit(unit), changed = part;
  } else if (auto* const die = dynamic_cast<GODie*>(carrier_)) {
    die->setPowerUnit(unit), changed = die;
  } else if (PRJSourceP* const source = getTotalPowerSource(*carrier_)) {
    source->setTotalPowerUnit(unit), changed = source;
  } else if (PRJThermalP* const thermal = getThermalAttribute(*carrier_); thermal && !thermal->isBuiltIn()) {
    thermal->setTotalPowerUnit(unit), changed = thermal;
  }
  if (changed && resolver) resolver->notifyChanged(*changed);
}

// Needs a place that exists, as the carrier is used without a test. Passing the answer to a second
// call restores the state before the first.
PropertyId PowerPlace::exchangeAttribute(const PropertyId& attribute, zyndata::AttributeResolver* resolver) {
  const uint32_t type = attribute.getTypeCode();
  PropertyId before(resolver, type);
  before.setAttribute(carrier_->getAttribute(type));
  carrier_->notifyAttachmentChange(attribute.getAttribute(), type, resolver, 0);
  return before;
}

// All powers of a component

std::vector<PowerPlace> findPowers(const EDAComponent& component) {
  std::vector<PowerPlace> places;
  for (PRJTransfObj* const object : collectModelObjects(component)) {
    if (auto* const part = dynamic_cast<GONetwork*>(object)) {
      if (component.modelCode == measured) continue;  // which is a network of nodes
      for (const auto& [junction, power] : part->getJunctions()) places.emplace_back(*part, junction);
      // Sheets call this junction 1 whatever its number in the part. If that is 7, getPower and
      // setPower still look for 7, because partJunction_ keeps it.
      if (component.modelCode == twoResistor && !places.empty()) places.front().junction = 1;
    } else if (const PowerPlace place(*object, places.size() + 1); place.exists()) {
      // Numbered by the places found so far: two dies become 1 and 2, and a node network without a
      // powered node is left out.
      places.push_back(place);
    }
  }
  return places;
}

std::vector<IndexedValue> getJunctionPowers(const EDAComponent& component) {
  std::vector<IndexedValue> powers;
  for (const PowerPlace& place : findPowers(component)) powers.push_back({place.junction, place.getPower()});
  return powers;
}

bool isModelPowered(const ModelObjects& model) {
  return !model.empty() && !nearlyZero(PowerPlace(*model.front()).getPower());
}

uint32_t getModelPowerUnit(const ModelObjects& model) {
  return model.empty() ? 0 : PowerPlace(*model.front()).getUnit();
}

void setModelPowerUnit(const ModelObjects& model, uint32_t unit, zyndata::AttributeResolver* resolver) {
  if (!model.empty()) PowerPlace(*model.front()).setUnit(unit, resolver);
}

// The classic locale makes the answer independent of the user's language settings. An empty text
// is found in every name.
bool nameContainsIgnoreCase(const PRJTransfObj& object, std::string_view text) {
  return boost::algorithm::icontains(std::string_view(object.getName()), text, std::locale::classic());
}
