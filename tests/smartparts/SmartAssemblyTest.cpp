// Smart assemblies: whose attributes their content has, when they are copied, taken apart and deleted.
#include <gmock/gmock.h>

#include "attributes/PRJControlP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJSourceP.h"
#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "data/AttributeType.h"
#include "geometry/PRJController.h"
#include "geometry/PRJMonitorPoint.h"
#include "geometry/PRJSolidCuboid.h"
#include "geometry/PRJSourceCuboid.h"
#include "model/GeometrySearch.h"
#include "smartparts/GOCylinder.h"
#include "smartparts/GOFan.h"
#include "smartparts/electronics/SmartAssembly.h"
#include "support/RecordingVisitor.h"

namespace {

using testing::ElementsAre;

// The name goes into the record before the attribute is made from it.
template <class Attribute, class Record>
std::unique_ptr<Attribute> make(const char* name) {
  Record record;
  record.identity.setName(name);
  return std::make_unique<Attribute>(record);
}

Interface::IProperty* thermalOf(const PRJComposite& parent, std::size_t row) {
  return parent.userChildren()[row]->getAttribute(AttributeType::thermal);
}

// Starts from 0, which is also the answer for an object that has no power to tell.
double powerOf(PRJTransfObj& object) {
  double power = 0;
  object.getTotalPower(power);
  return power;
}

// Two blocks share a heat that varies, and a cylinder in an assembly has the material of that.
struct Lamp : testing::Test {
  Lamp() {
    heat->setPower(5);
    heat->attachTransient(profile.get());
    for (const char* name : {"Left", "Right"}) {
      EntityRecord identity;
      identity.setName(name);
      lamp->addChild(std::make_unique<PRJSolidCuboid>(identity, Vector3D(), Vector3D{1, 1, 1}))->attachAttribute(*heat);
    }
    auto* const foot = lamp->addChild(std::make_unique<PRJAssembly>());
    foot->attachAttribute(*steel);
    foot->addChild(std::make_unique<GOCylinder>());
  }
  // clone() returns the base type, so ownership is released and taken up again by a pointer to the
  // real type.
  std::unique_ptr<SmartAssembly> copy() const {
    return std::unique_ptr<SmartAssembly>(dynamic_cast<SmartAssembly*>(lamp->clone().release()));
  }

  // The lamp is declared last and so is destroyed first, while the attributes that its content
  // uses are still there.
  std::unique_ptr<PRJTransientP> profile = make<PRJTransientP, TransientAttributeRecord>("Profile");
  std::unique_ptr<PRJThermalP> heat = make<PRJThermalP, ThermalAttributeRecord>("Heat");
  std::unique_ptr<PRJMaterialP> steel = make<PRJMaterialP, MaterialAttributeRecord>("Steel");
  std::unique_ptr<PRJSourceP> air = make<PRJSourceP, SourceAttributeRecord>("Air");
  std::unique_ptr<SmartAssembly> lamp = std::make_unique<SmartAssembly>();
};

TEST_F(Lamp, CopiesHaveAttributesOfTheirOwn) {
  // So far the content uses attributes from outside, and the lamp has none of its own.
  EXPECT_TRUE(lamp->getAttributes().empty());
  const auto other = copy();
  // Heat, Steel and the Profile that hangs on Heat. Air is attached to nothing and is not copied.
  ASSERT_EQ(other->getAttributes().size(), 3u);
  // The two blocks of the original alone; the copy has let go of the heat from outside.
  EXPECT_EQ(heat->getUseCount(), 2u);
  auto* const own = dynamic_cast<PRJThermalP*>(other->findAttributeByName("Heat", AttributeType::thermal));
  ASSERT_TRUE(own);
  EXPECT_EQ(other->findAttributeByName("Heat", AttributeType::material), nullptr);
  EXPECT_EQ(other->findAttributeBySerial(own->getSerial()), own);
  EXPECT_EQ(other->findAttributeBySerial(heat->getSerial()), nullptr);
  // Both blocks of the copy share one heat, as the originals do, rather than getting one each.
  EXPECT_EQ(thermalOf(*other, 0), own);
  EXPECT_EQ(thermalOf(*other, 1), own);
  EXPECT_EQ(own->getTransient(), other->findAttributeByName("Profile", AttributeType::transient));

  // Two blocks at 7 give 14, while the original stays at two times 5.
  own->setPower(7);
  EXPECT_EQ(powerOf(*other), 14);
  EXPECT_EQ(powerOf(*lamp), 10);

  // What was made with the attributes of before has followed.
  auto& cylinder = *dynamic_cast<PRJAssembly&>(*other->userChildren().back()).userChildren().front()->asComposite();
  EXPECT_EQ(cylinder.children().front()->getAttribute(AttributeType::material),
            other->findAttributeByName("Steel", AttributeType::material));
}

TEST_F(Lamp, CopiesVaryWithTheTemperatureAtTheirOwnMonitorPoint) {
  // The order of the children matters for the rows below: 0 and 1 are the blocks, 2 the foot, 3
  // this inner assembly, 4 the source and 5 the monitor point.
  lamp->addChild(std::make_unique<SmartAssembly>())
      ->addChild(std::make_unique<PRJSolidCuboid>())
      ->attachAttribute(*heat);
  SourceAttributeRecord warm;
  warm.settings.variable = PRJSourceP::temperature;
  air->setFromRecord(warm, profile.get());
  lamp->addChild(std::make_unique<PRJSourceCuboid>())->attachAttribute(*air);
  profile->setActivation(1);
  // The profile remembers the point by its serial. A copied point has a serial of its own, so a
  // copied profile must be turned to that one.
  profile->setMonitorPoint(lamp->addChild(std::make_unique<PRJMonitorPoint>()));
  // From here on the lamp has attributes of its own, and the copies below are made from those.
  lamp->collectAllAttributes();
  const auto expectOwnPoint = [](const PRJComposite& one) {
    const auto& inner = *one.userChildren()[3]->asComposite();
    const auto& source = *one.userChildren()[4]->getAttributeAs<PRJSourceP>(AttributeType::source);
    // The same profile is reached in three ways: from a block, from a block in the inner assembly
    // and from the temperature of the source.
    for (const PRJTransientP* const own : {dynamic_cast<const PRJThermalP&>(*thermalOf(one, 0)).getTransient(),
                                           dynamic_cast<const PRJThermalP&>(*thermalOf(inner, 0)).getTransient(),
                                           source.getTransient(PRJSourceP::temperature)}) {
      EXPECT_EQ(own->getMonitorPoint(), one.userChildren().back()->getSerial());
    }
  };
  expectOwnPoint(*copy());
  SmartAssembly other;
  // The target has a point before the assignment. It is replaced along with the rest, and the
  // profile must name the point that came with the new content.
  other.addChild(std::make_unique<PRJMonitorPoint>());
  other = *lamp;
  EXPECT_EQ(dynamic_cast<PRJThermalP&>(*thermalOf(other, 1)).getTransient()->getMonitorPoint(),
            other.userChildren().back()->getSerial());
  expectOwnPoint(*lamp->decompose().assembly);
  // The lamp is looked at last: copying and taking apart must not have turned its own profile to
  // the point of another.
  expectOwnPoint(*lamp);
}

TEST_F(Lamp, CollectsWhatHangsOnItsContentOnce) {
  lamp->collectAllAttributes();
  EXPECT_EQ(heat->getUseCount() + steel->getUseCount() + profile->getUseCount(), 1u);  // of the profile by the heat
  const Interface::IProperty* const own = thermalOf(*lamp, 0);
  // The heat from outside is attached once more. The lamp has to recognise it and give the block
  // the copy it made before, so the number of attributes stays at three.
  lamp->addChild(std::make_unique<PRJSolidCuboid>())->attachAttribute(*heat);
  lamp->collectAllAttributes();
  EXPECT_EQ(thermalOf(*lamp, 3), own);
  EXPECT_EQ(lamp->getAttributes().size(), 3u);

  // A new attribute in the place of a deleted one is another one.
  auto* const last = lamp->userChildren().back().get();
  *heat = *make<PRJThermalP, ThermalAttributeRecord>("Other Heat");
  // The heat keeps its address but has another identity now. A lamp that went by the address alone
  // would give this block the old copy.
  last->attachAttribute(*heat);
  lamp->collectAllAttributes();
  EXPECT_STREQ(last->getAttribute(AttributeType::thermal)->entity().getName(), "Other Heat");
}

TEST(SmartAssembly, CopiesAControllerWithTheFrequencyThatItStartsAt) {
  ControlAttributeRecord record;
  PRJControlP control(initControlRecord(record, "CPU"));
  for (const double hertz : {1e9, 2e9, 3e9}) control.addDefaultFrequency()->setFrequency(hertz);
  SmartAssembly board;
  PRJController& controller = *board.addChild(std::make_unique<PRJController>());
  controller.addChild(std::make_unique<PRJSourceCuboid>());
  controller.attachAttribute(control);
  // Index 2 is 3e9. Once the 2e9 at index 1 is removed, 3e9 moves down to 1, so a copy that took
  // over the bare index would miss it. The frequency itself has to be carried along.
  controller.setStartingFrequencyIndex(2);
  control.removeFrequency(1);  // which stood before it

  const SmartAssembly copy(board);
  const auto& copied = dynamic_cast<const PRJController&>(*copy.userChildren().front());
  EXPECT_NE(copied.getControlAttribute(), &control);
  EXPECT_EQ(copied.getStartingFrequency(), 3e9);
}

TEST_F(Lamp, OneInsideAnotherKeepsItsContentToItself) {
  SmartAssembly room;
  // The fixture pointer is empty after this, so the lamp is reached through the reference from
  // here on.
  SmartAssembly& inner = *room.addChild(std::move(lamp));
  const SmartAssembly other(room);
  const auto& copied = dynamic_cast<const SmartAssembly&>(*other.userChildren().front());
  // The inner assembly collects for its own content, and the outer one does not collect the same
  // attributes again.
  EXPECT_TRUE(other.getAttributes().empty());
  EXPECT_EQ(copied.getAttributes().size(), 3u);
  EXPECT_EQ(thermalOf(copied, 0), copied.findAttributeByName("Heat", AttributeType::thermal));
  room.collectAllAttributes();
  EXPECT_EQ(inner.getAttributes().size(), 3u);
}

TEST_F(Lamp, TakenApartLeavesItsAttributesToTheGeometry) {
  // Row 3. It gets its heat after the collecting, so this is the one from outside and not the copy
  // of the lamp.
  lamp->addChild(std::make_unique<PRJSolidCuboid>());
  lamp->collectAllAttributes();
  lamp->userChildren().back()->attachAttribute(*heat);  // that of the project stays so
  lamp->setName("Lamp");
  // Twice, because taking the lamp apart must leave it as it was and give the same result again.
  for (int i = 0; i < 2; ++i) {
    const GOGenericObject::Pieces pieces = lamp->decompose();
    ASSERT_TRUE(pieces.assembly);
    EXPECT_STREQ(pieces.assembly->getName(), "Lamp");
    EXPECT_EQ(pieces.attributes.size(), 3u);
    EXPECT_EQ(lamp->getAttributes().size(), 3u);
    const Interface::IProperty* const own = thermalOf(*pieces.assembly, 0);
    EXPECT_NE(own, thermalOf(*lamp, 0));
    EXPECT_EQ(own->getPower(), 5);
    // The pieces bring copies of the attributes with them and own them, and the geometry refers to
    // exactly those.
    EXPECT_TRUE(std::ranges::any_of(pieces.attributes, [&](const auto& one) { return one.get() == own; }));
    // The heat from outside is not copied; the piece goes on using it.
    EXPECT_EQ(thermalOf(*pieces.assembly, 3), heat.get());
  }
}

TEST_F(Lamp, StandsForAnotherTypeAndTakesWhatThatAllows) {
  SmartAssemblyRecord record;
  record.representedType = TypeCode::fan;
  lamp->setFromRecord(record);
  // Standing for a fan, the assembly is found by a search for fans in spite of its own type.
  PRJAssembly root;
  SmartAssembly* const found = root.addChild(std::move(lamp));
  FoundObjects fans;
  collectByType(fans, root, TypeCode::fan);
  EXPECT_THAT(fans, ElementsAre(found));
  // The represented type decides what may go in and be attached: a fan takes a component but no
  // material, a board takes no component.
  EXPECT_TRUE(found->canContainType(TypeCode::component));
  EXPECT_FALSE(found->canAttachAttribute(AttributeType::material));
  EXPECT_FALSE(found->attachAttribute(*steel));
  EXPECT_TRUE(found->computeGlobalExtentBox().valid);
  // Its content does not count as primitives here, though its extent is still known.
  EXPECT_EQ(found->countPrimitives(), 0u);

  record.representedType = TypeCode::board;
  found->setFromRecord(record);
  EXPECT_FALSE(found->canContainType(TypeCode::component));
  EXPECT_EQ(SmartAssembly(*found).getRecord().representedType, TypeCode::board);
}

}  // namespace
