#include "datasets/PartEnums.h"

namespace zyndata {

std::vector<ValueList> DirectionFromOriginEnum::lists() {
  static constexpr EnumRow plain[] = {{"x", 1}, {"y", 2}, {"z", 3}};
  return {without({}), makeValueList(plain)};
}

unsigned EnclosureWallModelLevelEnum::indexFromModelValue(int code) const {
  const unsigned index = CodedEnum::indexFromModelValue(code);
  return index < getValueList().size() ? index : otherIndex;
}

std::vector<ValueList> RotateAxisEnum::lists() {
  std::vector<ValueList> lists(4, without({}));
  for (int axis = 1; axis <= 3; ++axis) lists[axis].erase(lists[axis].begin() + axis);
  return lists;
}

}  // namespace zyndata
