// A small model object and its data set, as the real ones are written.
#pragma once

#include <set>
#include <string>

#include "data/Exchange.h"
#include "data/NumericValue.h"
#include "data/StringProperty.h"
#include "data/Units.h"

struct HoleTypeEnum : zyndata::CodedEnum<HoleTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "holeType";
  // The model stores the codes 10, 20 and 40, not the positions of the rows.
  static constexpr zyndata::EnumRow rows[] = {{"square", 10}, {"round", 20}, {"hexagonal", 40}};
  static std::vector<zyndata::ValueList> lists() {
    // The first list offers the three shapes. The second disables row 2, the hexagonal one, and
    // gives the reason to show.
    return {without({}), without({{2, {"perfPlateDisableHex", "such holes would overlap"}}})};
  }
};

class PartDataSet : public zyndata::Cloned<PartDataSet, zyndata::DataSet> {
 public:
  using Cloned::Cloned;
  // Passing the data set to a member's constructor ties the two together, so a new property needs
  // it as well.
  zyndata::StringProperty name{*this, 128, "name"};
  zyndata::Number position{*this, 141, "positionX"};
  zyndata::LogicalGroup location{"location", "Object"};
  void fillPropertySheet(zyndata::PropertySheet& sheet) override { layOut(sheet, location, name, position); }
};

// Being a PartDataSet too, it passes both casts in Plate::exchange and so receives the general
// values as well as its own.
class PlateDataSet : public zyndata::Cloned<PlateDataSet, PartDataSet> {
 public:
  explicit PlateDataSet(zyndata::AttributeResolver* resolver = nullptr) : Cloned(resolver) {}
  // Must stay above holeSize, whose initialiser takes it.
  zyndata::LengthUnit holeUnit{*this, 150, "holeLengthUnit"};
  zyndata::Number holeSize{*this, 151, "holeSize", holeUnit, zyndata::above(0)};
  HoleTypeEnum holeType{*this, 152};
  zyndata::Number transparency{*this, 134, "transparency"}, specifiedTransparency{*this, 135, "specifiedTransparency"};
  zyndata::Number cellSize{*this, 160, "cellSize"}, smallestCell{*this, 161, "smallestCell"};
  zyndata::Switch thick{*this, 162, "thick"};
  zyndata::Count rows{*this, 163, "rows", zyndata::atLeast(1), zyndata::atMost(100)};
  zyndata::LogicalGroup construction{"constructionData", "Plate"};
  void fillPropertySheet(zyndata::PropertySheet& sheet) override {
    layOut(sheet, construction, holeSize, holeType);
    // The base is called last so that the plate's own group comes before the location group.
    PartDataSet::fillPropertySheet(sheet);
  }
};

enum class Flag : unsigned char { geometry, name, parameter, display };
struct FlagRecord {
  using Flag = ::Flag;
  // A set, so marking the same flag twice leaves one entry.
  std::set<Flag> marked;
  void mark(Flag flag) { marked.insert(flag); }
};

struct Plate {
  std::string name = "Plate";
  double position = 0;
  float holeSize = 0.005f, transparency = 0.25f;
  int holeType = 10, rows = 3;
  unsigned unit = 0, thick = 0;
  double cellSize = 0.1, smallestCell = 0.01;

  // Pairs each property with its field and names the flags that go with it. A PlateDataSet runs
  // through both blocks, a plain PartDataSet through the second, and another data set is left
  // alone. A new field needs its line here to take part.
  void exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
    using zyndata::Access, zyndata::Checked;
    if (auto* set = dynamic_cast<PlateDataSet*>(&all)) {
      x(set->holeUnit, unit, Flag::parameter);
      x(set->holeSize, holeSize, Flag::geometry, Flag::parameter);
      // Code 40, the hexagonal shape, passes only while the plate is thick. The check reads the
      // plate's own field when it is called.
      x(set->holeType, Checked{holeType, [&](int type) { return type != 40 || thick; }}, Flag::parameter);
      x(set->thick, thick, Flag::parameter);
      // Two properties share this one field.
      x(set->transparency, transparency, Flag::display);
      x(set->specifiedTransparency, transparency, Flag::display);
      // Goes through the setter instead of the field, so that a size the plate refuses is reported
      // by its return value.
      x(set->cellSize, Access{[&] { return cellSize; }, [&](double size) { return setCellSize(size); }},
        Flag::geometry);
      x(set->smallestCell, Access{[&] { return smallestCell; }, [&](double size) { return setSmallestCell(size); }},
        Flag::geometry);
      x(set->rows, rows, Flag::geometry);
    }
    auto* set = dynamic_cast<PartDataSet*>(&all);
    if (!set) return;
    x(set->name, Access{[&] { return name; }, [&](const std::string& next) { return rename(next); }}, Flag::name);
    x(set->position, position, Flag::geometry);
  }
  bool rename(const std::string& next) {
    // An empty name is refused and the old one kept.
    if (next.empty()) return false;
    name = next;
    return true;
  }
  bool setCellSize(double size) {
    // With the smallest cell at 0.01, a size of 0.005 is refused, while 0.01 itself is accepted.
    if (size < smallestCell) return false;
    cellSize = size;
    return true;
  }
  bool setSmallestCell(double size) {
    smallestCell = size;
    // Keeps cellSize from falling below smallestCell: raising the smallest to 0.2 lifts a cell
    // size of 0.1 to 0.2. This setter does not refuse.
    if (cellSize < size) cellSize = size;
    return true;
  }
  bool operator==(const Plate&) const = default;
};
