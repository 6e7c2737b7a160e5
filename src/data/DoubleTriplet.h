// The x, y and z of one quantity: a size, a position, a direction. The sheet shows them as one entry. They stand in the
// data set under the triplet's id and the next three. In an object's list of fields a triplet is one row, against
// anything with three numbers under [0] to [2].
#pragma once

#include <array>
#include <string_view>

#include "data/NumericValue.h"
#include "data/PropertySheet.h"

namespace zyndata {

class DoubleTriplet : public Group {
 public:
  DoubleTriplet(DataSet& owner, unsigned id, const std::array<std::string_view, 3>& names,
                const UnitProxy* unit = nullptr, Limit = {}, Limit = {});

  Number& operator[](int axis) { return components_[axis]; }
  const Number& operator[](int axis) const { return components_[axis]; }

  // The components too.
  void setValid(bool on) override;
  void setForceChanged(bool on) override;
  void showOnly() override;
  void setMinimum(double limit, LimitKind kind);
  void setMaximum(double limit, LimitKind kind);

  // Loads the other's values; a component that is loaded already keeps its own.
  void assignValues(const DoubleTriplet& other);

 private:
  std::array<Number, 3> components_;
};

template <class V>
void load(DoubleTriplet& triplet, const V& field) {
  for (int axis = 0; axis < 3; ++axis) triplet[axis].initValue(field[axis]);
}
// All three, also when one was changed: the undo of a move restores a place.
template <class V>
void keep(DoubleTriplet& triplet, const V& field) {
  for (int axis = 0; axis < 3; ++axis) triplet[axis].setStoredValue(field[axis]);
}
template <class V>
bool take(const DoubleTriplet& triplet, V& field) {
  bool any = false;
  for (int axis = 0; axis < 3; ++axis) {
    double changed;
    if (!triplet[axis].getModifiedValue(changed)) continue;
    field[axis] = changed;
    any = true;
  }
  return any;
}

}  // namespace zyndata
