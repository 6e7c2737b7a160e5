// Printed circuit boards and the components on them.
#include <gmock/gmock.h>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJPCBPrimitiveP.h"
#include "attributes/PRJRadiationP.h"
#include "attributes/PRJSurfaceP.h"
#include "attributes/PRJThermalP.h"
#include "data/DataChangeRecord.h"
#include "datasets/PCBComponentDataSet.h"
#include "datasets/PCBDataSet.h"
#include "geometry/PRJPCBPrimitiveCuboid.h"
#include "geometry/PRJSourceCuboid.h"
#include "model/ObjectRegistry.h"
#include "smartparts/PartContents.h"
#include "smartparts/electronics/GOComponent.h"
#include "smartparts/electronics/GOPCB.h"
#include "support/FakeResolver.h"
#include "support/ModelMessages.h"
#include "support/ObjectEdits.h"
#include "support/SettingsEdits.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using zyndata::PCBComponentDataSet;
using zyndata::PCBDataSet;

// Density and conductivity are what the mixtures are worked out from; the specific heat is the
// same for every layer.
PRJMaterialP makeLayer(const char* name, float density, float conductivity) {
  MaterialAttributeRecord record;
  initMaterialRecord(record, name);
  record.density = density;
  record.specificHeat = 1000;
  record.conductivityType = ConductivityType::isotropic;
  record.conductivity = conductivity;
  return PRJMaterialP(record);
}

// The materials are members of the fixture, so they outlive the boards that the test bodies create
// and that refer to them.
struct Boards : testing::Test {
  PRJMaterialP resin = makeLayer("Resin", 1000, 0.5f), copper = makeLayer("Copper", 9000, 400);
  PCBRecord record;

  // A board of 0.1 by 0.1 by 0.002 m has a volume of 2e-5 m3, which the masses below build on.
  Boards() {
    record.length = record.width = 0.1f;
    record.thickness = 0.002f;
  }
  // What the composition means depends on the mode: a percentage of copper, a mass in kg or a
  // share of heat.
  void conduct(uint32_t mode, float composition) {
    record.mode = mode;
    record.composition = composition;
  }
  // Side 0 is the top and side 1 the bottom. The board takes ownership, so the reference holds
  // only while the component stays on it. A refused component would be a null pointer dereferenced
  // here.
  GOComponent& addComponent(GOPCB& board, uint32_t side, bool isDiscrete, bool isSolid = false) {
    ComponentRecord component;
    component.sideOfBoard = side;
    component.discrete = isDiscrete;
    component.solid = isSolid;
    component.lengthX = 0.02f;
    component.widthY = 0.01f;
    component.heightZ = 0.005f;
    component.power = 2;
    return *static_cast<GOComponent*>(
        board.addChild(std::make_unique<GOComponent>(component, isSolid ? &resin : nullptr)));
  }
  // What the sources and solids of the board and its components give off.
  static double modelPower(GOPCB& board) {
    // The heat of a component may sit in a primitive of its own or in one of the board, depending
    // on how it is modelled. Adding up both places must give the same sum in either case.
    double sum = 0;
    const auto add = [&sum](const PRJTransfObj& primitive) {
      double power = 0;
      const auto* const source = primitive.getAttributeAs<PRJSourceP>(AttributeType::source);
      const auto* const thermal = primitive.getAttributeAs<PRJThermalP>(AttributeType::thermal);
      if (source && source->getTotalPower(power)) sum += power;
      if (thermal) sum += thermal->getPower();
    };
    for (const auto& child : board.children()) add(*child);
    for (const auto& part : board.userChildren()) {
      for (const auto& child : part->asComposite()->children()) add(*child);
    }
    return sum;
  }
};

TEST_F(Boards, MixTheirMaterials) {
  record.layerCount = 1;
  record.layerThickness[0] = 0.001f;
  record.layerCoverage.fill(50);
  // A quarter of copper gives 0.75 * 1000 + 0.25 * 9000 = 3000 kg/m3, which is 0.06 kg for this
  // board. In the plane the materials conduct side by side: 0.75 * 0.5 + 0.25 * 400 = 100.375.
  // Across it they stand in series: 1 / (0.75 / 0.5 + 0.25 / 400) = 0.666389. By layers, a
  // half-covered layer conducts 0.5 * 400 = 200 with its gaps left out, hence 100.25 and 0.997506.
  const struct {
    uint32_t mode;
    float composition, density, inPlane, normal;
  } cases[] = {{BoardMode::byPercentage, 0, 1000, 0.5f, 0.5f},
               {BoardMode::byPercentage, 100, 9000, 400, 400},
               {BoardMode::byPercentage, 25, 3000, 100.375f, 0.666389f},
               {BoardMode::byMass, 0.06f, 3000, 100.375f, 0.666389f},
               {BoardMode::byLayers, 0, 3000, 100.25f, 0.997506f}};
  for (const auto& one : cases) {
    conduct(one.mode, one.composition);
    GOPCB board(record, &resin, &copper);
    ASSERT_THAT(board.validate(), IsEmpty());
    ASSERT_THAT(namesOf(board), ElementsAre("ConductingBoard"));
    EXPECT_STREQ(board.getBoardMaterial()->getName(), "BoardMaterial");
    EXPECT_FLOAT_EQ(board.getBoardMaterial()->getDensity(), one.density);
    EXPECT_NEAR(board.getInPlaneConductivity(), one.inPlane, 1e-4 * one.inPlane);
    EXPECT_NEAR(board.getNormalConductivity(), one.normal, 1e-4 * one.normal);
    // A length of 0 makes the board impossible to build, and it must then answer 0 rather than the
    // value from before. The length is put back for the next round.
    record.length = 0;
    board.setFromRecord(record, &resin, &copper, nullptr);
    EXPECT_EQ(board.getNormalConductivity(), 0) << "of a board that cannot be built";
    record.length = 0.1f;
  }
  // The record still holds the layers of the last case. Its composition was given as 0 and is
  // worked out from them: half the thickness times half the coverage is 25 %.
  EXPECT_NEAR(GOPCB(record, &resin, &copper).getRecord().composition, 25, 1e-5);
}

TEST_F(Boards, SayWhatIsWrongWithThem) {
  // Twin is as dense as the resin, so no mass can tell how much of each there is. Layered reads
  // its conductivity from a curve: without copper the board accepts it, with 40 % it does not.
  PRJMaterialP twin = makeLayer("Twin", 1000, 3), layered = makeLayer("Layered", 2000, 3);
  layered.seedCurve(PRJMaterialP::isotropic, 2);
  MaterialAttributeRecord odd;
  layered.toRecord(odd).fromCurve[0] = 1;
  layered.setFromRecord(odd);
  // 0.5 kg would mean 25000 kg/m3, more than either material has, so it fails both ways round with
  // different problems. Three layers of 0.001 are thicker than the board of 0.002. Having 0 layers
  // counts as the same problem as having 33.
  const struct {
    uint32_t mode;
    float composition;
    uint32_t layers;
    PRJMaterialP *dielectric, *conductor;
    std::vector<uint32_t> problems;
    std::vector<unsigned> messages;
  } cases[] = {{0, 100, 0, nullptr, nullptr, {}, {}},     {0, 101, 0, nullptr, nullptr, {13}, {}},
               {1, 0, 0, &layered, nullptr, {}, {}},      {1, 40, 0, nullptr, nullptr, {15, 18}, {}},
               {1, 40, 0, &layered, &copper, {16}, {21}}, {2, 0.03f, 0, &resin, &twin, {21}, {23}},
               {2, 0.5f, 0, &resin, &copper, {22}, {22}}, {2, 0.5f, 0, &copper, &resin, {23}, {22}},
               {3, 0, 33, &resin, &copper, {25}, {}},     {3, 0, 0, &resin, &copper, {25}, {}},
               {3, 0, 3, &resin, &copper, {24}, {24}}};
  record.layerThickness.fill(0.001f);
  record.layerCoverage.fill(100);
  for (const auto& one : cases) {
    SCOPED_TRACE(one.problems.empty() ? 0 : one.problems.front());
    conduct(one.mode, one.composition);
    record.layerCount = one.layers;
    // Has to exist before the board does, to receive what the board reports while it is being
    // made.
    ModelMessages messages;
    const GOPCB board(record, one.dielectric, one.conductor);
    EXPECT_EQ(board.validate(), one.problems);
    EXPECT_EQ(messages.all.size(), one.messages.size());
  }
}

TEST_F(Boards, GiveOffThePowerOfTheirComponents) {
  for (const uint32_t mode : {BoardMode::nonConducting, BoardMode::byPercentage}) {
    conduct(mode, 40);
    GOPCB board(record, &resin, &copper);
    // Four components of 2 W, one of each way to be modelled: two spread by the board, one flat
    // and one solid. The total is 8 W however the board itself conducts.
    addComponent(board, 0, false);
    addComponent(board, 1, false);
    GOComponent& flat = addComponent(board, 0, true);
    GOComponent& block = addComponent(board, 1, true, true);
    EXPECT_EQ(board.getTotalComponentPower(), 8);
    EXPECT_NEAR(modelPower(board), 8, 1e-6);
    PCBComponentDataSet next(nullptr), old(nullptr), redo(nullptr);
    flat.fillDataSet(next);
    // The flat source becomes heat spread by the board and rises from 2 to 3 W, so 9 W shows that
    // the heat moved without being lost or counted twice.
    next.modelingOption.setStoredFromModelValue(0);
    next.power.setStoredValue(3);
    zyndata::DataChangeRecord changes;
    flat.applyDataSet(next, old, changes);
    EXPECT_NEAR(modelPower(board), 9, 1e-6);
    flat.applyDataSet(old, redo, changes);
    EXPECT_NEAR(modelPower(board), 8, 1e-6);
    // The flag is set directly, which tells the board nothing; rebuildLater makes it count its
    // components again.
    block.state.deactivated = 1;
    board.rebuildLater();
    EXPECT_EQ(board.getTotalComponentPower(), 6);
  }
}

TEST_F(Boards, CarryTheirComponentsOnTheirSurface) {
  conduct(BoardMode::byPercentage, 40);
  GOPCB board(record, &resin, &copper);
  GOComponent& top = addComponent(board, 0, true, true);
  GOComponent& bottom = addComponent(board, 1, true, true);
  // The low end of the box: a component on top starts at the thickness of the board, and one below
  // hangs down by its own height, 0.005.
  const auto heightOf = [](GOComponent& component) { return component.getBoxInParent().lo[2]; };
  EXPECT_FLOAT_EQ(static_cast<float>(heightOf(top)), 0.002f);
  EXPECT_FLOAT_EQ(static_cast<float>(heightOf(bottom)), -0.005f);

  // The 1 in z has no effect, because a discrete component stays on the surface.
  top.translate({0.03, 0.04, 1});
  EXPECT_FLOAT_EQ(static_cast<float>(heightOf(top)), 0.002f);
  // A quarter turn shows as exchanged side lengths in the record.
  top.rotateAboutAxis('z', 90);
  EXPECT_FLOAT_EQ(top.getRecord().lengthX, 0.01f);
  EXPECT_FLOAT_EQ(top.getRecord().widthY, 0.02f);
  const Vector3D middle = top.getBoxInParent().centre();
  // After turns that are no multiple of 90 degrees, the sides must still be exactly 0.01 and 0.02,
  // in either order, with the middle where it was.
  for (const double degrees : {30, 45, -40}) {  // from elsewhere: it stands square to its board
    top.rotateAboutLine({0, 0, 1}, middle, degrees);
    const ComponentRecord now = top.getRecord();
    EXPECT_EQ(std::min(now.lengthX, now.widthY), 0.01f);
    EXPECT_EQ(std::max(now.lengthX, now.widthY), 0.02f);
    for (int i = 0; i < 3; ++i) EXPECT_NEAR(top.getBoxInParent().centre()[i], middle[i], 1e-7);
  }
  const ComponentRecord moved = top.getRecord();
  PCBComponentDataSet next(nullptr), old(nullptr);
  top.fillDataSet(next);
  next.power.setStoredValue(7);
  zyndata::DataChangeRecord changes;
  // Changing the power alone must not shift the component, so the position is compared exactly.
  top.applyDataSet(next, old, changes);
  EXPECT_EQ(top.getRecord().positionX, moved.positionX);
  GOComponent copy(top.getRecord(), &resin);
  EXPECT_EQ(copy.getRecord().positionY, moved.positionY);

  // A thicker board lifts the components on top of it.
  record.thickness = 0.003f;
  board.setFromRecord(record, &resin, &copper, nullptr);
  EXPECT_FLOAT_EQ(static_cast<float>(heightOf(top)), 0.003f);
  // A plain source is no component, and the board refuses it as a child.
  EXPECT_FALSE(board.addChild(std::make_unique<PRJSourceCuboid>()));
}

// The board spreads its heat, and so leaves it as it was put: turned, and above the board.
TEST_F(Boards, LeaveAComponentAsItWasWhenItsGeometryIsUndone) {
  conduct(BoardMode::byPercentage, 40);
  GOPCB board(record, &resin, &copper);
  GOComponent& component = addComponent(board, 0, false);
  component.rotateAboutAxis('z', 90);
  component.translateLocal({0, 0, 1});
  // The side lengths belong to the state because placing a discrete component on its board
  // exchanges them after a quarter turn; restoring the transform alone would not be enough.
  const auto state = [&component] {
    const ComponentRecord now = component.getRecord();
    return std::tuple(now.discrete, now.lengthX, now.widthY, component.getRelativeTransform().toPlainRecord());
  };
  const auto before = state();
  // Each call fills its second sheet with what it replaced, and the next call applies that one:
  // edit, undo, redo, undo.
  PCBComponentDataSet next(nullptr), old(nullptr), redo(nullptr), again(nullptr);
  component.fillDataSet(next);
  // Makes the component discrete, which sets it square on the board. That loses its turn and its
  // height, so the undo has to take them from the old sheet.
  next.modelingOption.setStoredFromModelValue(1);
  zyndata::DataChangeRecord changes;
  component.applyDataSet(next, old, changes);
  const auto after = state();
  EXPECT_FLOAT_EQ(component.getRecord().lengthX, 0.01f);
  component.applyDataSet(old, redo, changes);
  EXPECT_EQ(state(), before);
  component.applyDataSet(redo, again, changes);
  EXPECT_EQ(state(), after);
  component.applyDataSet(again, next, changes);
  EXPECT_EQ(state(), before);
}

TEST_F(Boards, KnowHowHighTheirComponentsStand) {
  conduct(BoardMode::nonConducting, 40);
  record.keypointComponentHeight = 1;
  GOPCB board(record);
  // Ten components of 0.02 by 0.01 cover 0.002 of 0.01 m2, or 20 %. Their volume of 1e-5 m3 spread
  // over the board is 0.001 high. Every second one is discrete, and both kinds count.
  for (int i = 0; i < 10; ++i) addComponent(board, 0, i % 2 == 0);
  EXPECT_NEAR(board.getMeanComponentHeight(0), 0.001, 1e-9);
  EXPECT_NEAR(board.getPercentageCoverage(0), 20, 1e-5);
  EXPECT_EQ(board.getMeanComponentHeight(1), 0);
  const auto& plate = dynamic_cast<const PRJPCBPrimitiveCuboid&>(*board.children().front());
  EXPECT_FLOAT_EQ(plate.getPCBPrimitive()->getComponentHeight(0), 0.001f);
  // Both sides are marked, although side 1 carries nothing.
  EXPECT_TRUE(plate.hasComponentSide(0) && plate.hasComponentSide(1));
  // The first component is a discrete one. It starts at the mean height of 0.001 here, and not at
  // the thickness of 0.002.
  EXPECT_NEAR(board.userChildren().front()->getBoxInParent().lo[2], 0.001, 1e-9);
  ASSERT_TRUE(board.resize({0.1, 0.1, 0.004}));  // a height that is that of the components
  EXPECT_FLOAT_EQ(board.getRecord().thickness, 0.002f);
}

TEST_F(Boards, ComeBackWithARepairedComponent) {
  conduct(BoardMode::byPercentage, 40);
  GOPCB board(record, &resin, &copper);
  GOComponent& block = addComponent(board, 0, true, true);
  EXPECT_TRUE(board.isValid());
  // The missing material makes the component invalid, and through it the board. Attaching another
  // one to the component has to reach the board as well, which is not touched directly.
  block.detachAttribute(AttributeType::material);
  EXPECT_THAT(block.validate(), ElementsAre(GOComponent::noMaterial));
  EXPECT_THAT(board.validate(), ElementsAre(GOPCB::badComponent));
  block.attachAttribute(copper);
  EXPECT_TRUE(board.isValid());
  EXPECT_EQ(board.children().size(), 1u);
}

TEST_F(Boards, ShowAConductivityThatStandsInATable) {
  MaterialAttributeRecord values;
  // The flag makes the table count instead of the plain conductivity of 0.5. Both points hold 2,
  // so the result does not depend on the temperature, and with no copper both directions give 2.
  resin.toRecord(values).fromCurve[PRJMaterialP::isotropic] = 1;
  resin.setFromRecord(values);
  for (const float temperature : {0.f, 100.f}) resin.addCurvePoint(PRJMaterialP::isotropic, {temperature, 2});
  conduct(BoardMode::byPercentage, 0);
  GOPCB board(record, &resin, &copper);
  EXPECT_EQ(board.getInPlaneConductivity(), 2);
  EXPECT_EQ(board.getNormalConductivity(), 2);
}

TEST_F(Boards, FollowTheirMaterials) {
  const auto edit = [](PRJMaterialP& material, float density, float conductivity) {
    MaterialAttributeRecord values;
    material.toRecord(values).density = density;
    values.conductivity = conductivity;
    material.setFromRecord(values);
  };
  conduct(BoardMode::byMass, 0.06f);  // 3000 kg/m3
  int timesOutOfDate = 0;
  // Counts how often the model is reported out of date. The registry is declared before the root,
  // and so outlives the objects registered with it.
  ObjectRegistry model([&timesOutOfDate] { ++timesOutOfDate; });
  PRJAssembly root;
  root.setRegistry(&model);
  GOPCB& board = *root.addChild(std::make_unique<GOPCB>(record, &resin, &copper));
  const PRJTransfObj* const block = board.children().front().get();
  // The mass still means a quarter of copper, so the board conducts 0.75 * 100 + 0.25 * 400 = 175.
  // The new value goes into the existing primitive, and the model stays up to date.
  edit(resin, 1000, 100);
  EXPECT_FLOAT_EQ(board.getInPlaneConductivity(), 175);
  EXPECT_EQ(board.children().front().get(), block);
  EXPECT_EQ(timesOutOfDate, 0);

  ModelMessages messages;
  // Resin of 4000 kg/m3 is denser than the whole board at 3000, so no mixture fits. The board
  // finds out when it is next asked, and then loses its primitive.
  edit(resin, 4000, 100);
  EXPECT_TRUE(messages.all.empty()) << "before anybody has looked";
  EXPECT_TRUE(board.children().empty());
  EXPECT_EQ(board.getInPlaneConductivity(), 0);
  // Two questions were asked of the board that cannot be built, yet the failure is reported once.
  EXPECT_EQ(messages.all, (std::vector<ModelMessage>{{ModelMessageSink::smartParts, ModelMessageSink::error, 22, ""}}));
  EXPECT_EQ(timesOutOfDate, 1);
  // The former density makes the mixture possible again, and the primitive comes back, which
  // counts as a second change of the model.
  edit(resin, 1000, 100);
  EXPECT_EQ(board.children().size(), 1u);
  EXPECT_EQ(timesOutOfDate, 2);
}

TEST_F(Boards, AreBuiltOnceHoweverManyComponentsAreAskedBetween) {
  conduct(BoardMode::byPercentage, 40);
  GOPCB board(record, &resin, &copper);
  for (int i = 0; i < 5; ++i) addComponent(board, i % 2, true, true);
  for (const char* const name : {"First", "Second"}) {
    // Changes a material of the board before each round. The address of the board's material then
    // serves as the sign of a rebuild: asking a component for its primitives must not make a new
    // one.
    resin.setName(name);
    const PRJMaterialP* const made = board.getBoardMaterial();
    for (const auto& component : board.userChildren()) {
      EXPECT_EQ(component->asComposite()->children().size(), 1u);
      EXPECT_EQ(board.getBoardMaterial(), made);
    }
  }
}

TEST_F(Boards, TellTheHostOfANewMixture) {
  conduct(BoardMode::byPercentage, 40);
  GOPCB board(record, &resin, &copper);
  zyndata::DataChangeRecord changes;
  // The settings name no other material here; it is the mixture made by the board that changes
  // from 40 to 50 % copper.
  edit<PCBDataSet>(
      board, [](PCBDataSet& set) { set.construction.conductorByVolume.setStoredValue(50); }, nullptr, &changes);
  EXPECT_TRUE(changes.isAttributeChanged(AttributeType::material));
}

// One number is the share of heat, of copper or the mass of the board: only the setting of its own mode changes it.
TEST_F(Boards, TakeTheShareOfTheirOwnModeAlone) {
  constexpr uint32_t modes[] = {BoardMode::nonConducting, BoardMode::byPercentage, BoardMode::byMass,
                                BoardMode::byLayers};
  // Indexed by mode. The first three are what the edit below enters, and the last is what the
  // layers amount to: 0.0006 of 0.002.
  constexpr float shares[] = {20, 40, 0.06f, 30};
  record.layerCount = 1;
  record.layerThickness[0] = 0.0006f;  // 30 % of the board
  record.layerCoverage.fill(100);
  for (const uint32_t before : modes) {
    for (const uint32_t after : modes) {
      // Starts with 30 in any mode. As a mass that is far too heavy to build a board, but only the
      // record is compared, and it must keep the number.
      conduct(before, 30);
      GOPCB board(record, &resin, &copper);
      const auto expect = [&](uint32_t mode, float share) {
        EXPECT_EQ(board.getRecord().mode, mode);
        EXPECT_NEAR(board.getRecord().composition, share, 1e-5) << "from mode " << before << " to " << after;
      };
      const auto undo = edit<PCBDataSet>(board, [&](PCBDataSet& set) {
        zyndata::PCBConstructionData& c = set.construction;
        // The level separates boards that conduct from those that do not, so it is changed only
        // when the edit crosses that line. The composition setting tells the three conducting
        // modes apart.
        if ((before == BoardMode::nonConducting) != (after == BoardMode::nonConducting)) {
          c.modelingLevel.setStoredFromModelValue(after);
        }
        if (after != BoardMode::nonConducting) c.materialComposition.setStoredFromModelValue(after);
        // All three shares are entered every time, so a setting that reached beyond its own mode
        // would show as a wrong composition.
        c.boardMass.setStoredValue(shares[2]);
        c.percentageHeatDissipatedDirectlyToAir.setStoredValue(shares[0]);
        c.conductorByVolume.setStoredValue(shares[1]);
      });
      expect(after, shares[after]);
      // applyTo answers with the settings it replaced, which serve as the redo.
      const auto redo = applyTo(board, *undo);
      expect(before, 30);
      applyTo(board, *redo);
      expect(after, shares[after]);
    }
  }
}

TEST_F(Boards, ShareTheirRadiationWithComponentsThatHaveNone) {
  RadiationAttributeRecord shiny, dull;
  PRJRadiationP radiation(initRecord(shiny, "Shiny")), own(initRecord(dull, "Dull"));
  conduct(BoardMode::byPercentage, 40);
  GOPCB board(record, &resin, &copper);
  GOComponent& component = addComponent(board, 0, true, true);
  // Looks at the built block rather than at the component, and fetches it anew, since attaching
  // may rebuild it.
  const auto blockHas = [&] { return component.children().front()->getAttribute(AttributeType::radiation, 5); };
  EXPECT_EQ(blockHas(), nullptr);
  // The component had none of its own and takes that of the board, both in its answer and in its
  // block. Its own attribute comes first once attached, and detaching it brings the board's back.
  board.attachAttribute(radiation);
  EXPECT_EQ(blockHas(), &radiation);
  EXPECT_EQ(component.getAttribute(AttributeType::radiation), &radiation);
  component.attachAttribute(own);
  EXPECT_EQ(blockHas(), &own);
  component.detachAttribute(AttributeType::radiation);
  EXPECT_EQ(blockHas(), &radiation);
  // Holding the result keeps the component alive for the last check, where the reference is used
  // again.
  const auto removed = board.removeChild(component);
  EXPECT_EQ(removed->getAttribute(AttributeType::radiation), nullptr);
  EXPECT_EQ(blockHas(), nullptr);
}

TEST_F(Boards, UndoEveryEdit) {
  conduct(BoardMode::byMass, 0.06f);
  record.layerCount = 4;
  record.layerThickness.fill(0.0001f);
  GOPCB board(record, &resin, &copper);
  FakeResolver resolver;  // which the choice of materials needs
  resolver.addAttribute(AttributeType::material, "Resin", &resin);
  resolver.addAttribute(AttributeType::material, "Copper", &copper);
  // The mode and the name of the dielectric are read from the record itself, so an undo that
  // restores just the sheet is noticed.
  const auto read = [&] {
    PCBDataSet set(&resolver);
    board.fillDataSet(set);
    std::vector<zyndata::Property*> settings;
    set.getProperties(settings);
    std::vector<std::string> texts{std::to_string(board.getRecord().mode)};
    for (const zyndata::Property* const setting : settings) setting->getStoredValueString(texts.emplace_back());
    texts.push_back(board.getRecord().dielectric.name);
    return texts;
  };
  int told = 0;
  const int taken = countUndoneEdits([&] { return std::make_unique<PCBDataSet>(&resolver); },
                                     [&](PCBDataSet& set) { board.fillDataSet(set); },
                                     [&](PCBDataSet& next, PCBDataSet& previous) {
                                       // Has to be read before the settings are applied, since the
                                       // count goes by the difference.
                                       const auto before = read();
                                       zyndata::DataChangeRecord changes;
                                       board.applyDataSet(next, previous, changes);
                                       told += read() != before;
                                     },
                                     read, told);
  EXPECT_GE(taken, 70);
}

TEST_F(Boards, AreTakenApartWithAttributesOfTheirOwn) {
  conduct(BoardMode::byPercentage, 40);
  auto board = std::make_unique<GOPCB>(record, &resin, &copper);
  // Each side gets a component whose heat the board spreads and a flat discrete one; a solid block
  // follows on top.
  for (const uint32_t side : {0, 1}) {
    addComponent(*board, side, false);
    addComponent(*board, side, true);
  }
  addComponent(*board, 0, true, true);
  const GOGenericObject::Pieces pieces = board->decompose();
  // The board is destroyed before its pieces are looked at, so they may not lean on attributes
  // that it owned.
  board.reset();
  std::vector<PRJTransfObj*> all;
  pieces.assembly->appendDescendants(all);
  // A set of addresses counts different attributes and not their uses: the two flat components
  // have equal power and share one source.
  std::set<const void*> sources;
  for (const PRJTransfObj* const object : all) {
    if (const auto* const source = object->getAttribute(AttributeType::source)) sources.insert(source);
  }
  EXPECT_EQ(sources.size(), 1u);
  EXPECT_EQ(pieces.attributes.size(), 3u);  // the heat of the flat ones, that of the block, and the board's material
}

TEST_F(Boards, ModelTheWayOfTheHeatInABlock) {
  ComponentRecord component;
  // Lumped, the row of three components becomes a single cuboid, which gives off 3 * 5 = 15 W.
  component.discrete = component.solid = component.lumpComponents = 1;
  component.numberInX = 3;
  component.pitchInX = 0.2f;
  component.junctionBoardResistance = 2;
  component.junctionSidesResistance = 1;
  component.power = 5;
  GOComponent block(component, &resin);
  ASSERT_EQ(block.children().size(), 1u);
  const PRJTransfObj& solid = *block.children().front();
  const auto surface = [&](int face) { return solid.getAttributeAs<PRJSurfaceP>(AttributeType::surface, face); };
  SurfaceAttributeRecord record;
  ASSERT_TRUE(surface(6));
  // The resistance of 2 towards the board goes to face 6 as a contact with a solid, and that of 1
  // through the sides to face 3 as one with the fluid. Both are multiplied by the same 3 * 0.5 *
  // 0.1.
  EXPECT_FLOAT_EQ(surface(6)->toRecord(record).rSurfSolid, 2 * 3 * 0.5f * 0.1f);
  EXPECT_FLOAT_EQ(surface(3)->toRecord(record).rSurfFluid, 3 * 0.5f * 0.1f);
  EXPECT_EQ(solid.getAttributeAs<PRJThermalP>(AttributeType::thermal)->getPower(), 15);

  // The product is 2^60, which would wrap round to 0 in 32 bits and look like no components at
  // all.
  component.numberInX = 1 << 30;
  component.numberInY = 1 << 30;
  component.pitchInX = component.pitchInY = 1;
  EXPECT_THAT(GOComponent(component, &resin).validate(), ElementsAre(GOComponent::tooMany));
  // Two components of length 2 at a pitch of 1 overlap; with a single row in y there is nothing to
  // overlap in that direction.
  component.lengthX = 2;
  component.numberInX = 2;
  component.numberInY = 1;
  EXPECT_THAT(GOComponent(component, &resin).validate(), ElementsAre(GOComponent::overlapInX));
  // Angles are added and brought back below a full turn: 350 + 20 = 370 gives 10. The last angle
  // is exactly 1e13 full turns and small enough for a double to hold precisely, so the 10 must
  // survive unchanged.
  block.addRotation(350);
  block.addRotation(20);
  EXPECT_EQ(block.getRotationAngle(), 10);
  block.addRotation(3.6e15);  // turn by turn, this would take hours
  EXPECT_EQ(block.getRotationAngle(), 10);
}

}  // namespace
