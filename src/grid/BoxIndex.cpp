/*
 * Numbers boxes and looks them up through an R-tree whose entries pair a box with its number. The
 * numbers start at 0 and follow the size of the tree, both when it is built at once and when boxes
 * are added later. A search widens the box asked about, not the stored ones, and sorts the hits
 * because the tree yields them in an order of its own.
 */
#define BOOST_ALLOW_DEPRECATED_HEADERS  // Boost's own use of them
#include "grid/BoxIndex.h"

#include <algorithm>
#include <boost/geometry/geometries/box.hpp>
#include <boost/geometry/geometries/point.hpp>
#include <boost/geometry/index/rtree.hpp>
#include <cmath>
#include <iterator>
#include <utility>

namespace {

namespace geometry = boost::geometry;
using Point = geometry::model::point<double, 3, geometry::cs::cartesian>;
using Box = geometry::model::box<Point>;
using Entry = std::pair<Box, std::size_t>;

Box boxOf(const ZYNDoubleBox& box) { return {{box.lo[0], box.lo[1], box.lo[2]}, {box.hi[0], box.hi[1], box.hi[2]}}; }

// By more than what `nearlyEqual` allows.
ZYNDoubleBox widened(ZYNDoubleBox box) {
  // The first term grows with the bound, about 0.0005 at 1024; the second keeps the margin above
  // zero for a bound of 0.
  const auto margin = [](double bound) { return std::abs(bound) * 0x1p-21 + 0x1p-45; };
  for (int i = 0; i < 3; ++i) {
    box.lo[i] -= margin(box.lo[i]);
    box.hi[i] += margin(box.hi[i]);
  }
  return box;
}

std::vector<Entry> entriesOf(std::span<const ZYNDoubleBox> boxes) {
  std::vector<Entry> entries;
  entries.reserve(boxes.size());
  for (const ZYNDoubleBox& box : boxes) entries.emplace_back(boxOf(box), entries.size());
  return entries;
}

}  // namespace

struct BoxIndex::Tree : geometry::index::rtree<Entry, geometry::index::quadratic<16>> {
  using rtree::rtree;
};

BoxIndex::BoxIndex() : tree_(std::make_unique<Tree>()) {}
// Building from the whole range lets Boost pack the tree instead of inserting entry by entry.
BoxIndex::BoxIndex(std::span<const ZYNDoubleBox> boxes) : tree_(std::make_unique<Tree>(entriesOf(boxes))) {}
// Leaves the source without a tree, so it must be assigned anew before its size is asked, a box is
// added or a search is made.
BoxIndex::BoxIndex(BoxIndex&&) noexcept = default;
BoxIndex& BoxIndex::operator=(BoxIndex&&) noexcept = default;
// Defined here because `std::unique_ptr` needs the complete `Tree` to delete it.
BoxIndex::~BoxIndex() = default;

std::size_t BoxIndex::size() const { return tree_->size(); }

// The size before the insertion is the new number; as nothing is ever removed, numbers stay
// unique.
void BoxIndex::add(const ZYNDoubleBox& box) { tree_->insert({boxOf(box), size()}); }

std::vector<std::size_t> BoxIndex::findMeeting(const ZYNDoubleBox& box) const {
  std::vector<std::size_t> numbers;
  const auto meets = geometry::index::intersects(boxOf(widened(box)));
  for (auto found = tree_->qbegin(meets); found != tree_->qend(); ++found) numbers.push_back(found->second);
  std::ranges::sort(numbers);
  return numbers;
}
