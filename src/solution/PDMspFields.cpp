// The fields of a grid directory.

#include <cmath>

#include "solution/PDMsp.h"
#include "solution/ResultFile.h"
#include "solution/ResultMapping.h"

namespace {

constexpr std::uint32_t speed = 19, velocities[] = {2, 3, 4};

// 0 where they are more than any file holds.
std::uint64_t countValues(const PDMsp::Extents& extents) {
  // 2^61 values of 4 bytes are 2^63 bytes, so the size that `open` works out from the count still
  // fits into 64 bits. Dividing before each multiplication keeps the count itself from
  // overflowing.
  constexpr std::uint64_t most = std::uint64_t{1} << 61;
  std::uint64_t count = 1;
  for (const std::size_t extent : extents) {
    if (extent > 0 && count > most / extent) return 0;
    count *= extent;
  }
  return count;
}

// A field of which two planes are in memory.
class Planes {
 public:
  // Members are initialised in the order of their declaration, so file_ is already set when the
  // size of current_ is chosen. Without a file no memory is taken.
  Planes(std::optional<ResultReader> file, std::size_t size) : file_(std::move(file)), current_(file_ ? size : 0) {}

  // The swap turns the current plane into the one below and hands its old buffer over to be
  // overwritten. Each call moves on by exactly one plane; before the second call `below` has only
  // zeros to give.
  bool next() {
    previous_.resize(current_.size());
    previous_.swap(current_);
    return file_ && file_->words(current_.data(), current_.size()) == current_.size();
  }
  double at(std::size_t position) const { return static_cast<double>(current_[position]); }
  double below(std::size_t position) const { return static_cast<double>(previous_[position]); }

 private:
  std::optional<ResultReader> file_;
  std::vector<float> current_, previous_;
};

// The nearest cell of the other grid for each of this one's, both from 0.
std::vector<std::size_t> matchCells(const PRJGrid& grid, const PRJGrid& other, int direction) {
  std::vector<std::size_t> matches;
  for (const int cell : findCellsOf(grid, other, direction)) {
    // Cells beyond the other grid take its outermost one: of 10 cells, 0 becomes 1 and then
    // position 0, while 12 becomes 10 and then position 9.
    matches.push_back(static_cast<std::size_t>(std::clamp(cell, 1, other.getNumCells(direction)) - 1));
  }
  return matches;
}

}  // namespace

// --- Arrays of a directory

std::optional<ResultReader> PDMsp::open(const ArrayPlace& place) {
  // The size is 0 both for an empty extent and for too many values, and neither is opened.
  // Otherwise the length must match exactly: 10 x 10 x 10 cells need 4000 bytes, so a file of
  // another grid's size or one written in part is turned down.
  const std::uint64_t size = countValues(place.extents) * sizeof(float);
  if (size == 0 || !place.exists()) return std::nullopt;
  auto file = ResultReader::open(place.getPath());
  return file && file->bytesLeft() == size ? std::move(file) : std::nullopt;
}

std::optional<PSDField> PDMsp::read(const ArrayPlace& place) {
  auto file = open(place);
  if (!file) return std::nullopt;
  std::optional<PSDField> field(std::in_place, place.extents[0], place.extents[1], place.extents[2]);
  if (file->words(field->data(), field->size()) != field->size()) field.reset();
  return field;
}

// A field of the wrong extents is refused before the change is touched. Once the replacement has
// begun, a failure to open or close gives up the joint change and not just this array.
bool PDMsp::write(JointChange& change, const ArrayPlace& place, const PSDField& field) {
  const PDMsp::Extents extents = {field.getExtent(0), field.getExtent(1), field.getExtent(2)};
  if (!place.exists() || field.size() == 0 || extents != place.extents) return false;
  OSFile file(change.replace(place.getPath()));
  const bool isOpen = file.open(FileMode::write);
  if (isOpen) ResultWriter(file).words(field.data(), field.size());
  if (isOpen && file.close()) return true;
  change.giveUp();
  return false;
}

// --- Single fields

PDMsp::ArrayPlace PDMsp::placeOfField(SnapShot which, std::uint32_t code) const {
  const char* const name = SolverVariables::getName(code);
  return {getSnapShot(which), name && code != 0 ? name : "", getExtents()};
}

std::string PDMsp::getFieldDirectory(SnapShot which) const {
  const PDDirectory* const directory = getSnapShot(which);
  return directory ? directory->getPath() : std::string();
}

std::optional<PSDField> PDMsp::readField(SnapShot which, std::uint32_t code) const {
  return read(placeOfField(which, code));
}

// Components 1 to 3 are stored at the upper face of each cell along their own axis, so the centre
// gets the mean of the two faces. Other codes come back as they were read.
std::optional<PSDField> PDMsp::readCellCentredField(SnapShot which, std::uint32_t code) const {
  std::optional<PSDField> field = readField(which, code);
  const std::uint32_t component = SolverVariables::getComponent(code);
  if (!field || component < 1 || component > 3) return field;
  const std::size_t axis = component - 1, length = getExtents()[axis];
  // The distance in memory between neighbours along the axis. With 4 x 3 cells in a plane and axis
  // 1 it is 4, so value 9 lies at 9 / 4 % 3 = 2.
  const std::size_t step = axis == 0 ? 1 : axis == 1 ? getNX() : std::size_t{getNX()} * getNY();
  float* const values = field->data();
  // From behind, since each cell asks for the one before it.
  for (std::size_t i = field->size(); i-- > 0;) {
    const std::size_t along = i / step % length;
    if (along == 0) continue;
    // A row of 2, 4, 6 and a last value becomes 2, 3, 5, 6: the first cell keeps its own, and the
    // last takes the face before it, whatever was stored there.
    values[i] = along == length - 1 ? values[i - step] : (values[i - step] + values[i]) * 0.5F;
  }
  return field;
}

std::optional<PSDField> PDMsp::readFieldPlane(SnapShot which, std::uint32_t code, std::size_t plane) const {
  if (plane < 1 || plane > getNZ()) return std::nullopt;
  auto file = open(placeOfField(which, code));
  if (!file) return std::nullopt;
  std::optional<PSDField> field = PSDField::plane(getNX(), getNY(), 3);
  // Planes count from 1. For plane 3 of 100 x 50 cells, 2 x 5000 x 4 = 40000 bytes are passed
  // over.
  const bool isRead = file->skip((plane - 1) * field->size() * sizeof(float)) &&
                      file->words(field->data(), field->size()) == field->size();
  if (!isRead) field.reset();
  return field;
}

bool PDMsp::storeField(JointChange& change, std::uint32_t code, const PSDField& field) {
  // The range follows only after the write has succeeded, so a failed one leaves the former range
  // in place.
  if (!write(change, placeOfField(SnapShot::end, code), field)) return false;
  setRangeOf(code, field);
  return true;
}

void PDMsp::setRangeOf(std::uint32_t code, const PSDField& field) {
  // Where the solver has diverged not every value is a number.
  float lower = std::numeric_limits<float>::max(), upper = -lower;
  // The bounds start crossed over, so the first finite value sets both; this is why the second
  // test is no "else". If they are still crossed at the end there was no finite value, and the
  // range becomes 0 to 0.
  for (std::size_t i = 0; i < field.size(); ++i) {
    const float value = field.data()[i];
    if (!std::isfinite(value)) continue;
    if (value < lower) lower = value;
    if (value > upper) upper = value;
  }
  if (lower > upper) lower = upper = 0;
  setRange(code, lower, upper);
}

void PDMsp::findRanges() {
  // Variables whose field can't be read are left without a range, even if they had one before.
  clearRanges();
  for (int id = 1; id <= SolverVariables::getMaxId(); ++id) {
    const std::uint32_t code = SolverVariables::getCodeById(id);
    if (const auto field = readField(SnapShot::end, code)) setRangeOf(code, *field);
  }
}

bool PDMsp::writeField(SnapShot which, std::uint32_t code, const PSDField& field) {
  return changingFields(which, [&](JointChange& change) {
    // Ranges describe the end snapshot, so a field of the start is written without touching them.
    if (which != SnapShot::start) return storeField(change, code, field);
    return start_ && write(change, placeOfField(which, code), field);
  });
}

bool PDMsp::removeField(SnapShot which, std::uint32_t code) {
  return changingFields(which, [&](JointChange& change) {
    if (!exists() || (which == SnapShot::start && !start_)) return false;
    const ArrayPlace place = placeOfField(which, code);
    // A field that has no place to remove is no failure; its range is dropped all the same.
    if (place.exists()) change.remove(place.getPath());
    if (which != SnapShot::start) dropRange(code);
    return true;
  });
}

// --- Derived and copied ones

bool PDMsp::computeSpeed() {
  // Goes through the three velocities plane by plane, so that only the result is held in full.
  // Each component at a cell's centre is half the sum of its two faces, and the outer faces of the
  // grid count as 0: with 4 and 6 at the upper faces of the first two cells, these get 2 and 5.
  // With a single layer the third velocity may be missing, as both its faces are outer ones.
  return changingFields(SnapShot::end, [this](JointChange& change) {
    const auto [nx, ny, nz] = getExtents();
    const auto planesOf = [&](std::uint32_t code) {
      auto file = open(placeOfField(SnapShot::end, code));
      // An optional that was moved from still has a value, so the order in which the two arguments
      // are evaluated doesn't matter.
      return std::pair(file.has_value(), Planes(std::move(file), nx * ny));
    };
    auto [hasX, x] = planesOf(velocities[0]);
    auto [hasY, y] = planesOf(velocities[1]);
    auto [hasZ, z] = planesOf(velocities[2]);
    if (!hasX || !hasY || (!hasZ && nz > 1)) return false;

    PSDField result(nx, ny, nz);
    float* next = result.data();
    for (std::size_t k = 0; k < nz; ++k) {
      // All components must advance together, once for each k, since `below` means the plane of
      // the step before.
      if (!x.next() || !y.next() || (nz > 1 && !z.next())) return false;
      for (std::size_t j = 0, at = 0; j < ny; ++j) {
        for (std::size_t i = 0; i < nx; ++i, ++at) {
          const double u = (i > 0 ? x.at(at - 1) / 2 : 0) + (i + 1 < nx ? x.at(at) / 2 : 0);
          const double v = (j > 0 ? y.at(at - nx) / 2 : 0) + (j + 1 < ny ? y.at(at) / 2 : 0);
          const double w = (k > 0 ? z.below(at) / 2 : 0) + (k + 1 < nz ? z.at(at) / 2 : 0);
          *next++ = static_cast<float>(std::sqrt(u * u + v * v + w * w));
        }
      }
    }
    return storeField(change, speed, result);
  });
}

bool PDMsp::canMapFieldsFrom(const PDMsp& other) const {
  // Compares how many ranges there are, not which codes they belong to. Without ranges of its own
  // this directory takes any.
  return getRanges().empty() || getRanges().size() == other.getRanges().size();
}

bool PDMsp::mapFieldsFrom(PDMsp& other) {
  return changingFields(SnapShot::end, [&](JointChange& change) {
    const std::unique_ptr<PRJGrid> grid = readGridCopy(), source = other.readGridCopy();
    const std::vector<std::uint32_t> codes = other.getRangeVariables();
    if (!grid || !source || !canMapFieldsFrom(other)) return false;
    // The matches depend only on the grids, so they are found once, for each axis on its own, and
    // serve all the variables.
    const std::vector<std::size_t> x = matchCells(*grid, *source, 1), y = matchCells(*grid, *source, 2),
                                   z = matchCells(*grid, *source, 3);
    for (const std::uint32_t code : codes) {
      const std::optional<PSDField> from = other.readField(SnapShot::end, code);
      // A field that the other directory can't supply is passed over, while one that can't be
      // stored here ends the mapping.
      if (!from) continue;
      PSDField to(x.size(), y.size(), z.size());
      float* next = to.data();
      for (const std::size_t k : z) {
        for (const std::size_t j : y) {
          for (const std::size_t i : x) *next++ = (*from)(i, j, k);
        }
      }
      if (!storeField(change, code, to)) return false;
    }
    return true;
  });
}

bool PDMsp::copyField(JointChange& change, SnapShot from, SnapShot to, std::uint32_t code, const PDMsp& source) {
  const std::optional<PSDField> field = source.readField(from, code);
  // Values are copied by position, which has a meaning only between equal extents.
  if (!field || source.getExtents() != getExtents()) return false;
  if (to == SnapShot::end) return storeField(change, code, *field);
  return start_ && write(change, placeOfField(to, code), *field);
}

bool PDMsp::copyFieldFile(SnapShot from, SnapShot to, std::uint32_t code, const PDMsp* source) {
  return changingFields(to, [&](JointChange& change) {
    const PDMsp& other = source ? *source : *this;
    return other.hasSnapShot(from) && copyField(change, from, to, code, other);
  });
}

bool PDMsp::copySnapShot(SnapShot from, SnapShot to, const PDMsp* source) {
  const PDMsp& other = source ? *source : *this;
  const PDDirectory *const origin = other.getSnapShot(from), *const destination = to == SnapShot::end ? &end_ : start_;
  // Source and destination are the same directory, so there is nothing to copy; the answer is
  // still false on a read-only node.
  if (origin && destination && origin->getPath() == destination->getPath()) return !isRefused();
  bool allCopied = true;
  const bool changed = changingFields(to, [&](JointChange& change) {
    if (!exists() || !origin || !destination) return false;
    if (!other.hasSnapShot(from) || other.getExtents() != getExtents()) return false;

    std::vector<std::uint32_t> codes = other.getRangeVariables();
    // Ranges are kept for the end snapshot and can't tell which fields the start has, so here the
    // codes are tried by number.
    if (from == SnapShot::start) {
      codes.clear();
      for (int code = 1; code < SolverVariables::getMaxId(); ++code) codes.push_back(static_cast<std::uint32_t>(code));
    }
    for (const std::uint32_t code : codes) {
      // A missing file is passed over for the start, where codes are merely tried. For the end a
      // range promises a field, so one that can't be read counts as a failure. The loop goes on
      // after it, and allCopied carries it to the result.
      const bool isPassedOver = !SolverVariables::hasFlag(code, SolverVariables::initialValueBit) ||
                                (from == SnapShot::start && !open(other.placeOfField(from, code)));
      if (!isPassedOver && !copyField(change, from, to, code, other)) allCopied = false;
    }
    return true;
  });
  return changed && allCopied;
}
