#include "data/NodeResistancesProperty.h"

#include "data/DataSet.h"

namespace zyndata {

NodeResistancesProperty::NodeResistancesProperty(unsigned id) : Property(id, "UNSEENSTRING", ValueType::list) {}

NodeResistancesProperty::NodeResistancesProperty(DataSet& owner, unsigned id) : NodeResistancesProperty(id) {
  owner.addProperty(*this);
}

void NodeResistancesProperty::setStoredResistances(std::vector<NodeResistance> previous) {
  resistances_ = std::move(previous);
  state = ValueState::changed;
}

const std::vector<NodeResistance>* NodeResistancesProperty::getModifiedResistances() const {
  return state == ValueState::changed ? &resistances_ : nullptr;
}

std::unique_ptr<Property> NodeResistancesProperty::clone() const {
  auto copy = std::make_unique<NodeResistancesProperty>(*this);
  copy->clearResistances();
  return copy;
}

bool NodeResistancesProperty::merge(const Property&) {
  setValid(false);
  return false;
}

}  // namespace zyndata
