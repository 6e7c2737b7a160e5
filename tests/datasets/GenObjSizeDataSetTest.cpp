/*
 * Tests the base for objects that have a size, by way of a small derived drawer set. The sheet
 * runs from location over the settings around the size and the derived class's own group to
 * attachments and notes. fillPropertySheet and addSubGroups are the two places where the derived
 * class adds its part. The size has a length unit apart from the general one.
 */
#include <gmock/gmock.h>

#include "datasets/GenObjSizeDataSet.h"
#include "support/FakeResolver.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

struct DrawerDataSet : Cloned<DrawerDataSet, GenObjSizeDataSet> {
  explicit DrawerDataSet(AttributeResolver* resolver) : Cloned(resolver, "Drawer") {}

  Switch open{*this, 152, "open"};
  Number wallThickness{*this, 153, "wallThickness", sizeLengthUnit, above(0)};
  Count handles{*this, 154, "handles"};
  LogicalGroup fittings{"fittings", "Drawer"};

  // The place in this call decides whether a setting stands before or after the size.
  void fillPropertySheet(PropertySheet& sheet) override { layOutSized(sheet, open, ownSize, wallThickness); }
  void addSubGroups(PropertySheet& sheet) override { layOut(sheet, fittings, handles); }
};

}  // namespace

TEST(GenObjSizeDataSet, ShowsThePlaceThenItsOwnSettingsAroundTheSize) {
  DrawerDataSet drawer(nullptr);
  const auto layout =
      ElementsAre(StartsWith("location_Object: name"), "constructionData_Drawer: open UNSEEN_STRING wallThickness",
                  "fittings_Drawer: handles", StartsWith("attachments_Object"), "notes_Object: note");
  EXPECT_THAT(layoutOf(drawer), layout);
  // Laying out a second time must not double the entries.
  EXPECT_THAT(layoutOf(drawer), layout);
  drawer.ownSize.setValid(false);
  EXPECT_EQ(layoutOf(drawer)[1], "constructionData_Drawer: open wallThickness");
}

TEST(GenObjSizeDataSet, SizeIsAboveZeroAndShownInAUnitOfItsOwn) {
  FakeResolver resolver;
  DrawerDataSet drawer(&resolver);
  // Zero is excluded, while the upper limit of 1e15 is itself accepted.
  for (double refused : {0.0, -1.0, 2e15}) EXPECT_FALSE(drawer.ownSize[0].setValue(refused));
  EXPECT_TRUE(drawer.ownSize[0].setValue(1e15));
  load(drawer.ownSize, std::array{0.4, 0.3, 0.1});
  ASSERT_TRUE(drawer.sizeLengthUnit.setValueFromString("cm"));
  double shown = 0;
  // The unit changes what is shown, not what is kept: 0.3 stays 0.3 and reads as 30 in cm. The
  // general lengthUnit must not follow.
  EXPECT_TRUE(drawer.ownSize[1].getValue(shown));
  EXPECT_DOUBLE_EQ(shown, 30);
  EXPECT_EQ(drawer.ownSize[1].value, 0.3);
  EXPECT_EQ(drawer.lengthUnit.getUnitIndex(), 0u);

  const auto clone = drawer.clone();
  auto& fresh = dynamic_cast<DrawerDataSet&>(*clone);
  // A clone shares the resolver but starts without values.
  EXPECT_FALSE(fresh.ownSize[1].hasValue());
  EXPECT_EQ(fresh.getAttributeResolver(), &resolver);
}

TEST(GenObjSizeDataSet, CanBeSearchedByItsSize) {
  FindProperties list;
  // Two calls add three entries each and nothing is merged, so index 4 is the Y size of the second
  // call.
  GenObjSizeDataSet::appendFindProperties(list);
  GenObjSizeDataSet::appendFindProperties(list);
  ASSERT_EQ(list.size(), 6u);
  EXPECT_EQ(list[4]->key.name, "findSizeY0");
  EXPECT_EQ(list[4]->propertyId, DrawerDataSet(nullptr).ownSize[1].propertyId);
}
