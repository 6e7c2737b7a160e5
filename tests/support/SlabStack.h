// A small smart part: a box that is cut along x into slabs, of which the second is three times as thick as the first,
// the third five times, and so on.
#pragma once

#include <cmath>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "datasets/GenObjSizeDataSet.h"
#include "geometry/PRJSolidCuboid.h"
#include "smartparts/SmartPart.h"

// Defines a part in three layers: a record with its values, a data set through which they are
// edited, and the part that builds cuboids from the record. Edits arrive through exchange and new
// sizes through resize, validate names what is wrong with a record, and makePrimitives cuts the
// slabs. Volume is derived, so change the size and let derive work it out.
struct SlabStackRecord {
  EntityRecord identity;
  Vector3D size{1, 1, 1};  // metres
  uint32_t count = 2;
  double volume = 1;  // follows from the size
};

class SlabStackDataSet : public zyndata::Cloned<SlabStackDataSet, zyndata::GenObjSizeDataSet> {
 public:
  explicit SlabStackDataSet(zyndata::AttributeResolver* resolver = nullptr) : Cloned(resolver, "slabs") {}

  zyndata::Count count{*this, 900, "slabCount"};
  zyndata::AttachmentProperty filling{*this, 901, "slabFilling", AttributeType::material};
};

class SlabStack : public SmartPart<SlabStack, SlabStackRecord, 20, &ZYNVisitor::visitGOGenericObject> {
 public:
  enum Problem : uint32_t { noSlabs = 1, noSize = 2 };
  static constexpr AttachRule attachRules[] = {{AttributeType::material, "material", Scope::inheritable},
                                               {AttributeType::surface, "surfacefinish", Scope::finish},
                                               {AttributeType::thermal, "thermal"}};
  using SmartPart::SmartPart;

  bool canContainType(uint32_t) const override { return true; }
  static void derive(SlabStackRecord& record) { record.volume = record.size.x * record.size.y * record.size.z; }

  std::vector<uint32_t> validate() const override {
    std::vector<uint32_t> problems;
    if (record_.count == 0) problems.push_back(noSlabs);
    // Written as a negation so that a volume that is not a number is also reported.
    if (!(record_.volume > 0)) problems.push_back(noSize);
    return problems;
  }
  bool resize(const Vector3D& size) override {
    SlabStackRecord wanted = record_;
    wanted.size = {std::abs(size.x), std::abs(size.y), std::abs(size.z)};
    // A width beyond largest is turned into a count of zero, which validate reports as noSlabs.
    if (wanted.size.x > largest) wanted.count = 0;
    return tryRecord(wanted);
  }
  void exchange(zyndata::Exchange& x, zyndata::DataSet& all) override {
    if (auto* const set = dynamic_cast<SlabStackDataSet*>(&all)) {
      x(set->ownSize, record_.size, zyndata::Change::geometry);
      x(set->count, record_.count, zyndata::Change::parameter);
      exchangePiece(x, set->filling, "material", "fill");
    }
    SmartPart::exchange(x, all);
  }
  void accept(ZYNVisitor& visitor) override { walkPrimitives(visitor); }
  Pieces decompose() override { return copyPrimitives(); }

  static constexpr double largest = 1000;  // metres along x
  int builds = 0;
  bool sharesHeat = true;
  // Runs last in each build, when the slabs exist, and gets them in order along x.
  std::function<void(SlabStack&, std::vector<PRJSolidCuboid*>&)> furnish;  // what else a build does
  using SmartPart::generate;
  template <class T, class... Arguments>
  T& addPart(Arguments&&... arguments) {
    return add<T>(std::forward<Arguments>(arguments)...);
  }

 private:
  void makePrimitives() override {
    ++builds;
    std::vector<PRJSolidCuboid*> slabs;
    // The first n odd numbers add up to n squared, so the thinnest slab is the width divided by
    // count squared. The cast makes the product a double, which keeps a large count from
    // overflowing.
    const double unit = record_.size.x / (static_cast<double>(record_.count) * record_.count);
    for (uint32_t i = 0; i < record_.count; ++i) {
      // Slab i starts at i squared units and is 2i + 1 units thick, so each begins where the last
      // one ends. With a width of 9 and a count of 3 the unit is 1, the corners are 0, 1 and 4,
      // and the thicknesses 1, 3 and 5.
      const Vector3D corner{unit * i * i, 0, 0}, size{unit * (2 * i + 1), record_.size.y, record_.size.z};
      slabs.push_back(&add<PRJSolidCuboid>("Slab", corner, size));
    }
    if (furnish) furnish(*this, slabs);
  }
  void handDownHeat() override { sharesHeat ? shareHeat() : SmartPart::handDownHeat(); }
};
