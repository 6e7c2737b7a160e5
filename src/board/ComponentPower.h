// What stands for a component of an imported board in the thermal model, and its powers: of a block or a cylinder, a
// source, a die, or the junctions of a network. They are read and changed where they stand, whatever that is.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/References.h"
#include "datasets/NetworkLink.h"

class EDAComponent;
class GONetwork;
class PRJSourceP;
class PRJThermalP;
class PRJTransfObj;

// The first is the model; only a detailed package has more, its dies.
using ModelObjects = std::vector<PRJTransfObj*>;

// Those that the component's model code asks for, anywhere in its plain assemblies.
ModelObjects collectModelObjects(const EDAComponent& component);

// One power, in watts.
class PowerPlace {
 public:
  // Of the object itself, or of the first node with a thermal attribute in a network of nodes.
  explicit PowerPlace(PRJTransfObj& model, std::uint64_t junction = 1);
  PowerPlace(GONetwork& part, int32_t junction);  // of a junction, by its number in the part

  std::uint64_t junction;  // its number in sheets

  bool exists() const { return carrier_ != nullptr; }
  std::string getName() const;  // of the object that carries it
  double getPower() const;
  // An attribute that others use as well, or that is built in, is replaced by a copy first; `replaced` then names what
  // hung there before, if anything did. False: nothing changed.
  bool setPower(double watts, zyndata::AttributeResolver* resolver, std::optional<zyndata::PropertyId>& replaced);
  uint32_t getUnit() const;
  void setUnit(uint32_t unit, zyndata::AttributeResolver* resolver);
  // Hangs another one there, or none, and answers the one before.
  zyndata::PropertyId exchangeAttribute(const zyndata::PropertyId& attribute, zyndata::AttributeResolver* resolver);

 private:
  PRJTransfObj* carrier_;     // null: the power stands nowhere
  int32_t partJunction_ = 0;  // of a network part
};

std::vector<PowerPlace> findPowers(const EDAComponent& component);  // a row of its table each
std::vector<IndexedValue> getJunctionPowers(const EDAComponent& component);
bool isModelPowered(const ModelObjects& model);         // by its first object
uint32_t getModelPowerUnit(const ModelObjects& model);  // of its first object
void setModelPowerUnit(const ModelObjects& model, uint32_t unit, zyndata::AttributeResolver* resolver);

// The attribute with the power of an object: its thermal attribute, or a source that gives off a total of heat.
PRJThermalP* getThermalAttribute(const PRJTransfObj& object);
PRJSourceP* getTotalPowerSource(const PRJTransfObj& object);
double getBlockPower(PRJTransfObj& block);  // in watts, 0 where there is none

bool nameContainsIgnoreCase(const PRJTransfObj& object, std::string_view text);
