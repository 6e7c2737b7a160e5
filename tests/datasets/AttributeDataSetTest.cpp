/*
 * Derives a small data set from AttributeDataSet and checks how its settings are grouped on the
 * sheet, listed and cloned. The base class contributes the name and the notes, and HeaterDataSet
 * adds its own settings to the base's group.
 */
#include <gmock/gmock.h>

#include "data/NumericValue.h"
#include "data/Units.h"
#include "datasets/AttributeDataSet.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::ElementsAre;

namespace {

struct HeaterDataSet : Cloned<HeaterDataSet, AttributeDataSet> {
  HeaterDataSet() : Cloned("Heater") {}

  PowerUnit powerUnit{*this, 2178};
  Number power{*this, 2179, "power", powerUnit};
  Switch enabled{*this, 2180, "enabled"};

  void fillPropertySheet(PropertySheet& sheet) override {
    // The base goes first, which puts the name in front of the settings appended below.
    AttributeDataSet::fillPropertySheet(sheet);
    append(attributeData, enabled, power);
  }
};

}  // namespace

TEST(AttributeDataSet, ShowsItsNameFirstAndItsNotesInAGroupOfTheirOwn) {
  HeaterDataSet heater;
  heater.enabled.setValid(false);
  heater.name.setValid(false);  // is shown all the same
  const auto layout = ElementsAre("attributeData_Heater: name power", "notes_Object: note");
  EXPECT_THAT(layoutOf(heater), layout);
  // Laying out the sheet a second time must not add the entries twice.
  EXPECT_THAT(layoutOf(heater), layout);

  std::vector<Property*> all;
  heater.getProperties(all);
  // The list follows the order of construction and includes what the sheet leaves out, the unit
  // and the invalid switch.
  EXPECT_THAT(
      all, ElementsAre(&heater.name, &heater.powerUnit, &heater.power, &heater.enabled, &heater.getNoteDataSet().note));
}

TEST(AttributeDataSet, IsClonedEmpty) {
  HeaterDataSet heater;
  heater.name.initValue("Coil");
  heater.getNoteDataSet().note.initValue("Left of the fan");
  const auto clone = heater.clone();
  auto& fresh = dynamic_cast<AttributeDataSet&>(*clone);
  EXPECT_FALSE(fresh.name.hasValue());
  EXPECT_FALSE(fresh.getNoteDataSet().note.hasValue());
  // enabled is back on the sheet, since a clone does not take over that it was invalid.
  EXPECT_THAT(layoutOf(fresh), ElementsAre("attributeData_Heater: name enabled power", "notes_Object: note"));
}
