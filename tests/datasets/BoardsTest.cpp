/*
 * Checks which settings the board, component and layer data sets put on their sheets, and which
 * values they accept. The tests set the deciding values first, then call updateVisibility(), which
 * works out visibility and limits from them, and then compare the list of names shown or try new
 * values. Further tests cover merging two boards, the names offered in the junction table, layer
 * offsets and the number of searchable settings.
 */
#include <gmock/gmock.h>

#include "data/StringNodeNameProperty.h"
#include "data/TypeCode.h"
#include "datasets/EDABoardDataSet.h"
#include "datasets/EDAComponentDataSet.h"
#include "datasets/EDALayerAssemblyDataSet.h"
#include "datasets/PCBComponentDataSet.h"
#include "datasets/PCBDataSet.h"
#include "support/FakeResolver.h"
#include "support/SearchList.h"
#include "support/SettingText.h"
#include "support/SheetLayout.h"

using namespace zyndata;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// Returns the names a cell offers for choice. A cell of another type makes the cast throw, which
// fails the test; the index is required by the call but not used.
std::vector<std::string> offered(const Property& cell) {
  std::uint64_t index;
  std::vector<std::string> names;
  dynamic_cast<const StringNodeNameProperty&>(cell).getChoices(index, names);
  return names;
}

}  // namespace

TEST(PCBDataSet, ShowsWhatTheKindOfBoardNeeds) {
  FakeResolver resolver;
  PCBDataSet board(&resolver);
  PCBConstructionData& construction = board.construction;
  construction.modelingLevel.initFromModelValue(3);
  construction.materialComposition.initFromModelValue(3);
  construction.numberOfConductingLayers.initValue(4);
  // Layers are counted from 1 here, so layer 3 is layers[2] below.
  construction.defineConductingLayer.initValue(3);
  construction.layers[2].thickness.initValue(35e-6);
  construction.conductorMaterial.initAttachment(resolver.addAttribute(AttributeType::material, "Copper"), false);
  // Visibility is brought up to date on each call, as changing a setting does not do that by
  // itself. at(0) throws if no group is shown.
  const auto shown = [&] {
    board.updateVisibility();
    return groupsShownOn(board, "PCB").at(0);
  };
  const std::string byLayers =
      "constructionData: lengthX0 widthY0 thicknessZ0 modelingLevel materialComposition numberOfConductingLayers "
      "defineConductingLayer layerThickness layerCoverage dielectricMaterial conductorMaterial";
  EXPECT_EQ(shown(), byLayers);
  EXPECT_EQ(construction.layers[2].thickness.visibility, Visibility::shown);

  construction.modelingLevel.setValueFromString("nonConducting");
  EXPECT_EQ(shown(),
            "constructionData: lengthX0 widthY0 modelingLevel percentageHeatDissipatedDirectlyToAir "
            "topRoughnessHeight bottomRoughnessHeight keypointComponentHeight");
  construction.modelingLevel.setValueFromString("conducting");
  EXPECT_EQ(shown(), byLayers);
  // Switching the kind of board and back only hides settings; the thickness and the attached
  // material are still there.
  EXPECT_EQ(construction.layers[2].thickness.value, 35e-6);
  EXPECT_EQ(textOf(construction.conductorMaterial), "Copper");

  construction.numberOfConductingLayers.setStoredValue(0);
  // Without conducting layers, the settings for a single layer drop out from between these two.
  EXPECT_THAT(shown(), HasSubstr(" numberOfConductingLayers dielectricMaterial"));
  construction.materialComposition.setValueFromString("percentageConductor");
  construction.conductorByVolume.setValue(99.9);
  EXPECT_THAT(shown(), HasSubstr(" conductorByVolume dielectricMaterial conductorMaterial"));
  // At 100 percent conductor no dielectric is left, so its material disappears; at 99.9 it is
  // still needed.
  construction.conductorByVolume.setValue(100);
  EXPECT_THAT(shown(), HasSubstr(" conductorByVolume conductorMaterial"));
}

TEST(PCBDataSet, TakesAMassThatItsMaterialsAllow) {
  PCBDataSet board(nullptr);
  Number& mass = board.construction.boardMass;
  EXPECT_FALSE(mass.setValue(0));
  // The bounds reach the limits of mass through updateVisibility(). Both ends are allowed: 0.018
  // and 0.089 pass, 0.017 and 0.09 do not.
  board.construction.minimumBoardMass = 0.018, board.construction.maximumBoardMass = 0.089;
  board.updateVisibility();
  EXPECT_FALSE(mass.setValue(0.017) || mass.setValue(0.09));
  EXPECT_TRUE(mass.setValue(0.018) && mass.setValue(0.089));
}

TEST(PCBDataSet, OfSeveralBoardsTellsWhatTheyShare) {
  FakeResolver resolver;
  Interface::IProperty* const laminate = resolver.addAttribute(AttributeType::material, "FR4");
  // Builds boards that share the laminate and differ in thickness alone, so merging them mixes the
  // thickness and keeps the material.
  const auto board = [&](double thickness) {
    auto set = std::make_unique<PCBDataSet>(&resolver);
    set->construction.modelingLevel.initFromModelValue(1);
    set->construction.thicknessZ0.initValue(thickness);
    set->construction.dielectricMaterial.initAttachment(laminate, false);
    set->updateVisibility();
    return set;
  };
  const auto first = board(0.0016);
  first->merge(*board(0.001));
  EXPECT_EQ(first->construction.thicknessZ0.state, ValueState::mixed);
  EXPECT_EQ(textOf(first->construction.dielectricMaterial), "FR4");
}

TEST(PCBComponentDataSet, ShowsWhatItsModelNeeds) {
  const struct {
    const char *option, *last;
  } cases[] = {
      {"applyOverBoard", "modelingOption numberInX0 numberInY0 pitchInX0 pitchInY0"},
      {"discreteFootprint", "modelingOption numberInX0 numberInY0 pitchInX0 pitchInY0 lumpComponents"},
      {"solidComponent",
       "modelingOption componentMaterial junctionBoardResistance junctionCaseTopResistance junctionSidesResistance "
       "numberInX0 numberInY0 pitchInX0 pitchInY0 lumpComponents"},
  };
  // The same component serves all cases, so switching the option also has to hide what the case
  // before had shown.
  PCBComponentDataSet component(nullptr);
  for (const auto& [option, last] : cases) {
    EXPECT_TRUE(component.modelingOption.setValueFromString(option));
    component.updateVisibility();
    EXPECT_THAT(groupsShownOn(component, "PCBComponent"),
                ElementsAre(std::string("constructionData: power lengthX0 widthY0 heightZ0 sideOfBoard ") + last));
  }
}

TEST(PCBComponentDataSet, DoesNotOverlapItselfInAPattern) {
  const struct {
    int number;
    double pitch;  // of a component 5 mm long
    bool longer, closer, more;
  } cases[] = {{1, 0.01, true, true, true},
               {2, 0.01, false, false, true},
               {3, 0.004, false, false, false},
               {1, 0.005 * (1 - 1e-7), true, true, true},
               {1, 0.005 * (1 - 1e-6), true, true, false}};
  for (const auto& [number, pitch, longer, closer, more] : cases) {
    SCOPED_TRACE(pitch);
    PCBComponentDataSet component(nullptr);
    component.widthY0.initValue(0.005);
    component.pitchInY0.initValue(pitch);
    component.numberInY0.initValue(number);
    component.updateVisibility();
    // The limits stay as updateVisibility() left them. In the first case 4 is accepted even though
    // the two calls before it have just set a width of 0.011 and a pitch of 0.0049.
    EXPECT_EQ(component.widthY0.setValue(0.011), longer);
    EXPECT_EQ(component.pitchInY0.setValue(0.0049), closer);
    EXPECT_EQ(component.numberInY0.setValue(4), more);
    // The limits along Y leave the X direction alone.
    EXPECT_TRUE(component.lengthX0.setValue(1) && component.numberInX0.setValue(1));
    if (!more) {
      EXPECT_EQ(component.numberInY0.limits.upperText, "componentPatternNumberYConstrainedByPatternPitchY");
    }
  }
}

TEST(EDAComponentDataSet, ShowsTheSizesOfItsBody) {
  const struct {
    // What is shown depends on both values: with model 0 a cuboid has a componentMaterial, an
    // assembly has none.
    int model;
    unsigned body;
    const char* shown;
  } cases[] = {
      {0, TypeCode::solidCuboid, "UNSEEN_STRING boardSide componentMaterial"},
      {5, TypeCode::cylinder, "radius lengthZo boardSide componentMaterial"},
      {0, TypeCode::assembly, "UNSEEN_STRING boardSide"},
      {1, TypeCode::networkPart,
       "UNSEEN_STRING junctionToCaseResistance junctionToBoardResistance boardSide tcMax tjMax"},
      {4, TypeCode::cylinder, "UNSEEN_STRING boardSide tcMax tjMax"},
  };
  for (const auto& [model, body, shown] : cases) {
    EDAComponentDataSet component(nullptr);
    component.edaComponentType.initFromModelValue(model, false);
    component.bodyType = body;
    component.updateVisibility();
    EXPECT_THAT(groupsShownOn(component, "EDAComponent"),
                ElementsAre(std::string("constructionData: referenceDesignator packageName partNumber powerUnit "
                                        "junctionPowerTable edaComponentType zRotation ") +
                            shown));
    // The overall size stays invalid whatever the body is.
    EXPECT_FALSE(component.size.valid);
  }
}

TEST(EDAComponentDataSet, NamesItsJunctionsAsLongAsItLives) {
  auto component = std::make_unique<EDAComponentDataSet>(nullptr);
  // The last entry is empty and becomes a row without a junction.
  const std::vector<IndexedValue> powers = {{1, 0.5}, {2, 1}, {}};
  component->initJunctionPowerTable(powers);
  const JunctionPowerTable& table = component->junctionPowerTable;
  // A row that has its junction offers only that one, while the empty row offers all three. There
  // is one junction for each row, so three is also the maximum.
  EXPECT_THAT(offered(*(*table.getRow(1))[0]), ElementsAre("Junction 2"));
  EXPECT_THAT(offered(*(*table.getRow(2))[0]), ElementsAre("Junction 1", "Junction 2", "Junction 3"));
  EXPECT_EQ(table.getMaximumNumberOfRows(), 3u);

  component->setStoredJunctionPowerTable(powers, 1, false);
  RowChange change;
  ASSERT_TRUE(table.getLastRowChange(change));
  EXPECT_EQ(change.operation, RowOperation::modified);
  EXPECT_EQ(JunctionPowerTable::getJunctionPower(*change.row), powers[1]);

  // change still holds the row, so its cells outlive the component and must offer nothing instead
  // of asking it for names. table refers into the component and may not be used from here on.
  component.reset();
  EXPECT_THAT(offered(*(*change.row)[0]), IsEmpty());
}

TEST(EDABoardDataSet, ShowsHowItIsMountedOnAnotherBoard) {
  const struct {
    bool mounted;
    const char *mount, *shown;
  } cases[] = {
      {false, "parallel", "modellingLevel UNSEEN_STRING"},
      {true, "parallel", "mountType standoff boardSide zRotation UNSEEN_STRING"},
      {true, "perpendicularYLow",
       "mountType boardOffset connectorHeight connectorWidth boardSide zRotation UNSEEN_STRING connectorMaterial"},
  };
  EDABoardDataSet board(nullptr);
  for (const auto& [mounted, mount, shown] : cases) {
    // The mount type is accepted even while the board is not mounted; it just is not shown.
    EXPECT_TRUE(board.mountType.setValueFromString(mount));
    board.mounted = mounted;
    board.updateVisibility();
    EXPECT_THAT(groupsShownOn(board, "edaBoard"),
                ElementsAre(std::string("constructionData: ") + shown +
                            " conductorMaterial dielectricMaterial inPlaneConductivity normalConductivity density "
                            "specificHeat"));
    // The third coordinate of the position is offered only for a board that stands on its own.
    EXPECT_EQ(board.position[2].visibility == Visibility::shown, !mounted);
  }
  // Hiding the material as a whole takes its settings off the sheet, but they can still be set and
  // found by their id.
  board.material.setVisible(false);
  EXPECT_THAT(groupsShownOn(board, "edaBoard").at(0), Not(HasSubstr("density")));
  EXPECT_FALSE(board.material.inPlaneConductivity.setValue(-1));
  EXPECT_TRUE(board.material.inPlaneConductivity.setValue(0));
  EXPECT_EQ(board.getProperty(170), &board.material.density);
}

TEST(EDALayerAssemblyDataSet, ShowsWhereEachLayerLies) {
  EDALayerAssemblyDataSet layers(nullptr);
  layers.setLayerOffsets(std::vector{0.0, 0.001, 0.002});
  // The second call replaces the three offsets of the first, so two rows remain.
  layers.setLayerOffsets(std::vector{0.0, 0.0005});
  ASSERT_TRUE(layers.layerOffsetLengthUnit.setValueFromString("mm"));
  const TableRow& last = *layers.layerOffsetTable.getRow(layers.layerOffsetTable.getNumberOfRows() - 1);
  // Rows are numbered from 0, so the second one shows 1; its offset of 0.0005 m reads 0.5 in
  // millimetres.
  EXPECT_EQ(textOf(*last[0]), "1");
  EXPECT_EQ(textOf(*last[1]), "0.5");
  EXPECT_EQ(groupsShownOn(layers, "EDALayerAssembly").at(0), "constructionData: equispaced layerOffsetTable");
}

// These counts have to be adjusted whenever a searchable setting is added to one of the sets or
// taken away.
TEST(Boards, CanBeSearched) {
  EXPECT_EQ(countSearchable<PCBDataSet>(), 21u);
  EXPECT_EQ(countSearchable<PCBComponentDataSet>(), 14u);
  EXPECT_EQ(countSearchable<EDAComponentDataSet>(), 16u);
  EXPECT_EQ(countSearchable<EDABoardDataSet>(), 15u);
  EXPECT_EQ(countSearchable<EDALayerAssemblyDataSet>(), 1u);
}
