// Result data in memory: arrays of numbers over the cells of a grid, as they stand in the result files of a solution.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/NearlyEqual.h"
#include "base/ZYNBox.h"
#include "files/OSFile.h"

namespace RWReplace {

// The first index varies fastest.
template <class T>
class MathArray {
 public:
  MathArray(std::size_t nx, std::size_t ny, std::size_t nz) : extents_{nx, ny, nz}, store_(nx * ny * nz) {}

  std::size_t getExtent(int index) const { return extents_[static_cast<std::size_t>(index)]; }
  T& operator()(std::size_t i, std::size_t j = 0, std::size_t k = 0) { return store_[position(i, j, k)]; }
  const T& operator()(std::size_t i, std::size_t j = 0, std::size_t k = 0) const { return store_[position(i, j, k)]; }
  T* data() { return store_.data(); }
  const T* data() const { return store_.data(); }
  std::size_t size() const { return store_.size(); }
  void fill(T value) { std::ranges::fill(store_, value); }

 private:
  std::size_t position(std::size_t i, std::size_t j, std::size_t k) const {
    return i + extents_[0] * (j + extents_[1] * k);
  }

  std::array<std::size_t, 3> extents_;
  std::vector<T> store_;
};

}  // namespace RWReplace

class PSDArray : public RWReplace::MathArray<float> {
 public:
  explicit PSDArray(std::size_t nx = 1, std::size_t ny = 1, std::size_t nz = 1) : MathArray(nx, ny, nz) {}

  void copyValues(const PSDArray& source);  // as many as both have

  // The form is that of the open file: words as they stand in memory, or lines of eight numbers with the last index
  // running fastest. The marker of the byte order belongs to the file's owner; the swapped forms are binary alone. All
  // answer whether everything arrived; what a short file lacks keeps its value.
  bool write(OSFile& file) const;
  bool writeSwapped(OSFile& file) const;
  bool read(OSFile& file);
  bool readSwapped(OSFile& file);
  // From a binary file of equal records behind a marker. They are counted from 1.
  bool readRecord(OSFile& file, std::int64_t record);
  bool readRecordSwapped(OSFile& file, std::int64_t record);

 private:
  template <class Visit>
  bool visitInTextOrder(Visit&& visit) const;  // until it answers false
  bool readWords(OSFile& file, bool swapped);
  bool seekRecord(OSFile& file, std::int64_t record) const;
};

// Over the cells of a grid, or over one plane of them. With a mask it tells which cells count.
class PSDField : public PSDArray {
 public:
  PSDField() = default;
  PSDField(std::size_t count, unsigned tag) : PSDArray(count), tag_(tag) {}
  PSDField(std::size_t nx, std::size_t ny, std::size_t nz) : PSDArray(nx, ny, nz) {}
  static PSDField plane(std::size_t nx, std::size_t ny, unsigned axis);  // normal to 1 x, 2 y, 3 z

  unsigned getAxis() const { return axis_; }
  unsigned getTag() const { return tag_; }  // a number of the owner's
  void setTag(unsigned tag) { tag_ = tag; }

  // Cells are counted from 1 in the box, and its bounds belong to it.
  void fillBox(float value, const ZYNBox<int>& box);

  void setMask(std::size_t i, std::size_t j, std::size_t k, unsigned char value);  // at first all others become 0
  bool maskAllows(std::size_t i, std::size_t j, std::size_t k) const {
    return mask_.size() == 0 || mask_(i, j, k) != 0;
  }

 private:
  unsigned axis_ = 3, tag_ = 0;
  RWReplace::MathArray<unsigned char> mask_{0, 0, 0};
};

// The fields that have been read from a directory, by file. What is in it stays where it is.
class PSDFieldCache {
 public:
  PSDField* find(std::string_view name, std::string_view directory);
  // Answers the field that is kept: one that is there already stays.
  PSDField& insert(std::string_view name, std::string_view directory, PSDField&& field);

 private:
  std::map<std::string, PSDField, std::less<>> fields_;
};

// The bounds of one solver variable.
struct PSDVariableRange {
  unsigned code = 0;
  double upper = 0, lower = 0;

  bool getRange(unsigned variable, double& from, double& to) const {
    if (variable != code) return false;
    from = lower, to = upper;
    return true;
  }
  bool nearlyEquals(const PSDVariableRange& other) const {
    return code == other.code && allNearlyEqual({{lower, other.lower}, {upper, other.upper}});
  }
  friend bool operator==(const PSDVariableRange& a, const PSDVariableRange& b) { return a.code == b.code; }
};
