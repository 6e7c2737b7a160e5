/*
 * Checks that the material settings can be found by their ids and that the optical ones appear
 * only where they apply.
 */
#include <gtest/gtest.h>

#include "hostdata/MaterialDataSet.h"
#include "support/SheetLayout.h"

namespace {

using zyndata::MaterialDataSet;
using zyndata::Visibility;

TEST(MaterialDataSet, FindsEachOfItsSettingsByItsId) {
  MaterialDataSet set(nullptr);
  std::vector<zyndata::Property*> settings;
  set.getProperties(settings);
  // The note belongs to a data set nested in this one, so it is left out of the lookup by id.
  std::erase(settings, &set.getNoteDataSet().note);
  for (zyndata::Property* const setting : settings) {
    EXPECT_EQ(set.getProperty(setting->propertyId), setting) << setting->key.name;
  }
  // The first 60 characters end in the middle of a name; only the start of the layout is compared.
  EXPECT_EQ(layoutOf(set).front().substr(0, 60), "attributeData_Material: name thermalConductivityType inputMe");
}

TEST(MaterialDataSet, ShowsHowLightPassesByTheChosenModel) {
  const struct {
    bool transparent;
    unsigned model;
    bool refraction, transmittance;
  } cases[] = {{false, 0, false, false}, {true, 0, true, false}, {true, 1, false, true}};
  for (const auto& [transparent, model, refraction, transmittance] : cases) {
    // A new set for each case, so no visibility is left over from the one before.
    MaterialDataSet set(nullptr);
    set.transparent.initValue(transparent);
    set.transparencyModel.initValue(model);
    set.updateVisibility();
    EXPECT_EQ(set.transparencyModel.visibility == Visibility::shown, transparent);
    // Model 0 shows the absorption coefficient and model 1 the transmittance; an opaque material
    // shows neither.
    EXPECT_EQ(set.absorptionCoefficient.visibility == Visibility::shown, refraction);
    EXPECT_EQ(set.transmittance.visibility == Visibility::shown, transmittance);
  }
}

}  // namespace
