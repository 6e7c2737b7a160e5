// One data set is made for every selected object, merged for the sheet, applied, and reduced to undo data.
#include <malloc.h>

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "data/DoubleTriplet.h"
#include "data/Exchange.h"
#include "data/NumericValue.h"
#include "data/Units.h"
#include "datasets/NoteDataSet.h"
#include "support/AtTwoSizes.h"

namespace {

using namespace zyndata;

constexpr int64_t small = 1'000, large = 10'000;

// The type passes itself to its base as the template argument, and rows pairs each name with its
// code.
struct FaceEnum : CodedEnum<FaceEnum> {
  using CodedEnum::CodedEnum;
  static constexpr EnumRow rows[] = {{"none", 0}, {"low", 1}, {"high", 2}};
};

// Takes seven ids in a row from the given one. The faces start ten apart, so they don't collide:
// the first uses 10 to 16 and the next starts at 20.
struct FaceSettings {
  FaceSettings(DataSet& owner, const UnitProxy* unit, unsigned id)
      : width(owner, id, "width", unit, above(0)),
        depth(owner, id + 1, "depth", unit, above(0)),
        height(owner, id + 2, "height", unit),
        power(owner, id + 3, "power"),
        count(owner, id + 4, "count", atLeast(0)),
        side(owner, id + 5, "side"),
        open(owner, id + 6, "open") {}
  Number width, depth, height, power;
  Count count;
  FaceEnum side;
  Switch open;
};

class BoxDataSet : public Cloned<BoxDataSet, DataSet> {  // 100 settings, two triplets and a note
 public:
  using Cloned::Cloned;
  // Must stay ahead of the faces and triplets: members are built in the order they are declared,
  // and those are given the unit while they are built.
  LengthUnit unit{*this, 1};
  Switch hidden{*this, 2, "hidden"};
  FaceSettings faces[14] = {{*this, unit, 10},  {*this, unit, 20},  {*this, unit, 30},  {*this, unit, 40},
                            {*this, unit, 50},  {*this, unit, 60},  {*this, unit, 70},  {*this, unit, 80},
                            {*this, unit, 90},  {*this, unit, 100}, {*this, unit, 110}, {*this, unit, 120},
                            {*this, unit, 130}, {*this, unit, 140}};
  DoubleTriplet size{*this, 150, {"sizeX", "sizeY", "sizeZ"}, unit, above(0)};
  DoubleTriplet position{*this, 154, {"positionX", "positionY", "positionZ"}, unit};
  NoteDataSet notes;
  // The notes are a data set of their own and are not given this one as owner, so their properties
  // are added after those of the base.
  void getProperties(std::vector<Property*>& properties) const override {
    DataSet::getProperties(properties);
    notes.getProperties(properties);
  }
  void fillPropertySheet(PropertySheet&) override {}
};

// Counts the marks it gets, whatever the flag.
struct Record {
  enum class Flag { geometry };
  void mark(Flag) { ++marked; }
  int64_t marked = 0;
};

// The plain values that a BoxDataSet shows, with defaults that make all new boxes equal.
struct Box {
  struct Face {
    float width = 1, depth = 1, height = 1, power = 0;
    int count = 0, side = 0;
    bool open = false;
  };
  unsigned unit = 0;
  bool hidden = false;
  Face faces[14];
  std::array<double, 3> size{1, 1, 1}, position{};
  std::string note;

  // Pairs each setting with its field. The cast is unchecked, so the data set must be a
  // BoxDataSet. Sizes and positions also pass the geometry flag; the other pairs pass none. A new
  // field needs its line here as well as its setting.
  void exchange(Exchange& x, DataSet& all) {
    auto& set = static_cast<BoxDataSet&>(all);
    x(set.unit, unit);
    x(set.hidden, hidden);
    x(set.size, size, Record::Flag::geometry);
    x(set.position, position, Record::Flag::geometry);
    x(set.notes.note, note);
    for (std::size_t face = 0; face < std::size(faces); ++face) {
      x(set.faces[face].width, faces[face].width, Record::Flag::geometry);
      x(set.faces[face].depth, faces[face].depth, Record::Flag::geometry);
      x(set.faces[face].height, faces[face].height, Record::Flag::geometry);
      x(set.faces[face].power, faces[face].power);
      x(set.faces[face].count, faces[face].count);
      x(set.faces[face].side, faces[face].side);
      x(set.faces[face].open, faces[face].open);
    }
  }
};

std::vector<std::unique_ptr<BoxDataSet>> makeFilled(std::vector<Box>& boxes) {
  std::vector<std::unique_ptr<BoxDataSet>> sets;
  // emplace_back returns the pointer just added, so the new set is filled in place. The sets live
  // on the heap and keep their addresses while the vector grows.
  for (Box& box : boxes) fill(box, *sets.emplace_back(std::make_unique<BoxDataSet>()));
  return sets;
}

const AtTwoSizes filling("data sets/make and fill", small, large, [](benchmark::State& state) {
  std::vector<Box> boxes(state.range());
  for (auto _ : state) {
    for (Box& box : boxes) {
      BoxDataSet set;
      fill(box, set);
      benchmark::DoNotOptimize(set);
    }
  }
});

const AtTwoSizes merging("data sets/merge", small, large, [](benchmark::State& state) {
  std::vector<Box> boxes(state.range());
  const auto sets = makeFilled(boxes);
  for (auto _ : state) {
    // The first set is also merged with itself. All boxes hold the same defaults, so no merge
    // starts from differing values.
    for (const auto& set : sets) sets.front()->merge(*set);
  }
});

const AtTwoSizes applying("data sets/apply", small, large, [](benchmark::State& state) {
  std::vector<Box> boxes(state.range());
  // Just three settings are changed with setValue: a width, a switch and one coordinate.
  BoxDataSet next;
  next.faces[3].width.setValue(2);
  next.faces[5].open.setValue(true);
  next.position[1].setValue(3);
  Record record;
  std::size_t held = 0;
  for (auto _ : state) {
    std::vector<std::unique_ptr<DataSet>> undo;
    // Reserved before memory is measured, so the vector's own buffer is not counted as undo data.
    undo.reserve(boxes.size());
    // uordblks counts the bytes in use in malloc's arena and hblkhd those in blocks it maps
    // directly. Large blocks would be missed without the second.
    const std::size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
    for (Box& box : boxes) {
      auto old = next.clone();
      apply(box, next, *old, record);
      undo.push_back(std::move(old));
    }
    // Read while undo still holds its sets; they are freed at the end of the pass. The counter
    // below shows the last pass, divided by the number of boxes.
    held = mallinfo2().uordblks + mallinfo2().hblkhd - before;
  }
  state.counters["bytes kept"] = static_cast<double>(held) / static_cast<double>(state.range());
});

}  // namespace
