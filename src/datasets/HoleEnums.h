// The choices of holes and cut-outs.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

struct HoleReplaceWithEnum : CodedEnum<HoleReplaceWithEnum> {  // what takes the hole's place
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"openSpace", 0}, {"material", 1}, {"resistance", 2}};

  bool isOpenSpace() const { return value == 0; }
  bool isMaterial() const { return value == 1; }
  bool isResistance() const { return value == 2; }
};

struct HoleModelLevelEnum : CodedEnum<HoleModelLevelEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"thick", 0}, {"thin", 1}, {"blockSet", 2}};

  bool isThick() const { return value == 0; }
  bool isThin() const { return value == 1; }
  bool isBlockSet() const { return value == 2; }
};

struct HolePositionEnum : CodedEnum<HolePositionEnum> {  // of the block along the hole's depth
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"lowFace", 1}, {"midFace", 2}, {"highFace", 3}};
};

struct BoundaryEnum : CodedEnum<BoundaryEnum> {  // of a cut-out's face
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "faces";
  static constexpr EnumRow rows[] = {{"open", 0}, {"symmetry", 1}};
};

}  // namespace zyndata
