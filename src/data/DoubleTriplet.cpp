#include "data/DoubleTriplet.h"

#include "data/DataSet.h"

namespace zyndata {
namespace {

DataSet& entered(DataSet& owner, unsigned id, Property& triplet) {
  owner.registerProperty(id, triplet);
  return owner;
}

}  // namespace

DoubleTriplet::DoubleTriplet(DataSet& owner, unsigned id, const std::array<std::string_view, 3>& names,
                             const UnitProxy* unit, Limit first, Limit second)
    : Group("UNSEEN_STRING"),
      components_{Number{entered(owner, id, *this), id + 1, names[0], unit, first, second},
                  Number{owner, id + 2, names[1], unit, first, second},
                  Number{owner, id + 3, names[2], unit, first, second}} {
  for (Number& component : components_) members.push_back(&component);
}

void DoubleTriplet::setValid(bool on) {
  Group::setValid(on);
  for (Number& component : components_) component.setValid(on);
}

void DoubleTriplet::setForceChanged(bool on) {
  Group::setForceChanged(on);
  for (Number& component : components_) component.setForceChanged(on);
}

void DoubleTriplet::showOnly() {
  Group::showOnly();
  for (Number& component : components_) component.showOnly();
}

void DoubleTriplet::setMinimum(double limit, LimitKind kind) {
  for (Number& component : components_) component.limits.setMinimum(limit, kind);
}

void DoubleTriplet::setMaximum(double limit, LimitKind kind) {
  for (Number& component : components_) component.limits.setMaximum(limit, kind);
}

void DoubleTriplet::assignValues(const DoubleTriplet& other) {
  if (this == &other) return;
  for (int axis = 0; axis < 3; ++axis) components_[axis].initValue(other[axis].value);
}

}  // namespace zyndata
