// What identifies a model object outside the model: its serial and its name. Every plain record of an object or an
// attribute begins with it; entities are made from it and describe themselves with it.
#pragma once

#include <algorithm>
#include <string_view>

#include "zynssv/ZYNSerial.h"

struct EntityRecord {
  static constexpr std::size_t maxNameLength = 32;

  zynserial serial{};                 // all zero: the object gets a new one when it is made
  char name[maxNameLength + 1] = {};  // ended by a zero byte

  std::string_view getName() const { return {name, std::find(name, name + maxNameLength, '\0')}; }

  // Longer names are cut; a line feed becomes a blank, since names stand in one line of text files.
  void setName(std::string_view text) {
    text = text.substr(0, std::min(text.find('\0'), maxNameLength));
    std::fill(std::replace_copy(text.begin(), text.end(), name, '\n', ' '), std::end(name), '\0');
  }
};

inline bool isSameEntityRecord(const EntityRecord& a, const EntityRecord& b) {
  return a.serial == b.serial && a.getName() == b.getName();
}

inline bool operator==(const EntityRecord& a, const EntityRecord& b) { return isSameEntityRecord(a, b); }
