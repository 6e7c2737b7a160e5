/*
 * Moves arrays between memory and result files, and fills, masks and caches fields. The form of
 * the open file decides the way: binary data goes through in storage order, while text goes
 * through visitInTextOrder, which reading and writing share so that they agree on the order of the
 * numbers and the line ends. The functions for records seek first and then read words.
 */
#include "solution/PSDField.h"

#include "files/NumberScan.h"
#include "solution/ResultFile.h"

namespace {

// An entry in the text, " %13.4e | ", has 1 + 13 + 3 = 17 characters. Reading goes by this width,
// so the format in write and textWidth must change together.
constexpr std::size_t valuesInLine = 8, textWidth = 17;

std::string makeKey(std::string_view name, std::string_view directory) { return std::string(directory).append(name); }

}  // namespace

void PSDArray::copyValues(const PSDArray& source) {
  // Goes by position in storage, not by cell: between arrays of different extents a value can land
  // at other indices.
  std::copy_n(source.data(), std::min(size(), source.size()), data());
}

template <class Visit>
bool PSDArray::visitInTextOrder(Visit&& visit) const {
  std::size_t visited = 0;
  for (std::size_t i = 0; i < getExtent(0); ++i) {
    for (std::size_t j = 0; j < getExtent(1); ++j) {
      for (std::size_t k = 0; k < getExtent(2); ++k) {
        // The flag is true for the 8th, 16th and so on. Ten numbers make one full line and two
        // more without a line end behind them.
        if (!visit(i, j, k, ++visited % valuesInLine == 0)) return false;
      }
    }
  }
  return true;
}

bool PSDArray::write(OSFile& file) const {
  if (file.isBinary()) return file.writeNoFlush(data(), size() * wordSize);
  return visitInTextOrder([&](std::size_t i, std::size_t j, std::size_t k, bool endsLine) {
    return file.printfNoFlush(" %13.4e | ", static_cast<double>((*this)(i, j, k))) &&
           (!endsLine || file.putCharNoFlush('\n'));
  });
}

bool PSDArray::writeSwapped(OSFile& file) const {
  if (!file.isBinary()) return false;
  // The words are turned in a copy, so the array itself keeps its values.
  PSDArray swapped = *this;
  swapWords(swapped.data(), size());
  return swapped.write(file);
}

bool PSDArray::readWords(OSFile& file, bool swapped) {
  if (!file.isBinary()) return false;
  const std::size_t found = file.read(data(), size() * wordSize) / wordSize;
  // Only the words that arrived are turned; the others still hold their old values in memory
  // order.
  if (swapped) swapWords(data(), found);
  return found == size();
}

bool PSDArray::read(OSFile& file) {
  if (file.isBinary()) return readWords(file, false);
  std::string text;
  return visitInTextOrder([&](std::size_t i, std::size_t j, std::size_t k, bool endsLine) {
    if (!file.readString(text, textWidth + 1)) return false;
    (*this)(i, j, k) = static_cast<float>(leadingResult(text).value_or(0));
    // Takes the line end away. Otherwise the next entry would begin with it, and the fixed widths
    // would be off by one from there on.
    if (endsLine) file.getChar();
    return true;
  });
}

bool PSDArray::readSwapped(OSFile& file) { return readWords(file, true); }

bool PSDArray::seekRecord(OSFile& file, std::int64_t record) const {
  const auto recordSize = static_cast<std::int64_t>(size() * wordSize);
  // One word for the marker, then the records before this one. With 100 values a record has 400
  // bytes, and record 3 begins at 4 + 2 * 400 = 804.
  return record >= 1 && file.seek(static_cast<std::int64_t>(wordSize) + (record - 1) * recordSize);
}

bool PSDArray::readRecord(OSFile& file, std::int64_t record) {
  return seekRecord(file, record) && readWords(file, false);
}

bool PSDArray::readRecordSwapped(OSFile& file, std::int64_t record) {
  return seekRecord(file, record) && readWords(file, true);
}

PSDField PSDField::plane(std::size_t nx, std::size_t ny, unsigned axis) {
  PSDField field(nx, ny, 1);
  field.axis_ = axis;
  return field;
}

void PSDField::fillBox(float value, const ZYNBox<int>& box) {
  // The box's axis for each index of the field.
  std::array<int, 3> axes = {0, 1, 2};
  const bool isPlane = getExtent(2) == 1;
  if (isPlane) {
    if (axis_ < 1 || axis_ > 3) return;
    // A plane normal to x has the box's y and z for its two indices, one normal to y has x and z,
    // one normal to z has x and y. The third index has no axis of the box and runs over its single
    // layer.
    axes = {axis_ == 1 ? 1 : 0, axis_ == 3 ? 1 : 2, -1};
  }
  std::array<std::size_t, 3> from{}, to = {1, 1, 1};
  for (std::size_t i = 0; i < 3; ++i) {
    if (axes[i] < 0) continue;
    const auto axis = static_cast<std::size_t>(axes[i]);
    const std::size_t extent = getExtent(static_cast<int>(i));
    const auto low = static_cast<unsigned>(box.lo[axis]), high = static_cast<unsigned>(box.hi[axis]);
    // From bounds counted from 1, both included, to a range from 0 whose end is excluded: 2 to 4
    // becomes 1 to 4, and with an extent of 3 it is cut to 1 to 3.
    from[i] = std::min<std::size_t>(extent, low > 0 ? low - 1 : 0);
    to[i] = std::min<std::size_t>(extent, high);
  }
  for (std::size_t k = from[2]; k < to[2]; ++k) {
    for (std::size_t j = from[1]; j < to[1]; ++j) {
      for (std::size_t i = from[0]; i < to[0]; ++i) (*this)(i, j, k) = value;
    }
  }
}

void PSDField::setMask(std::size_t i, std::size_t j, std::size_t k, unsigned char value) {
  if (mask_.size() == 0) mask_ = {getExtent(0), getExtent(1), getExtent(2)};
  mask_(i, j, k) = value;
}

PSDField* PSDFieldCache::find(std::string_view name, std::string_view directory) {
  const auto found = fields_.find(makeKey(name, directory));
  return found == fields_.end() ? nullptr : &found->second;
}

PSDField& PSDFieldCache::insert(std::string_view name, std::string_view directory, PSDField&& field) {
  // When the key is there already, try_emplace does not move from the field that was passed. Nodes
  // of a map stay in place, so pointers from find outlive later insertions.
  return fields_.try_emplace(makeKey(name, directory), std::move(field)).first->second;
}
