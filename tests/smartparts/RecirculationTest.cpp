/*
 * Tests openings by themselves and then the racks, coolers and generic devices that hold them.
 * put() and makeDevice() set up a device with an extract at z 0 and a supply at z 1, and the tests
 * change it through data sets, direct setters or moved children. edit() and applyTo() hand back
 * the set that reverses the change, so a test can go back and forth. A device makes its primitive
 * when children() or build() is called; until then getRecircPrimitive() is null.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "attributes/PRJAmbientP.h"
#include "datasets/OpeningDataSet.h"
#include "datasets/RecirculationDataSet.h"
#include "geometry/PRJMonitorPoint.h"
#include "hostdata/RackDataSet.h"
#include "model/PRJAssembly.h"
#include "smartparts/GOCRACUnit.h"
#include "smartparts/GOExtractRectangle.h"
#include "smartparts/GORack.h"
#include "smartparts/GORecircDev.h"
#include "smartparts/GOSupplyRectangle.h"
#include "smartparts/PartContents.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"
#include "support/ObjectEdits.h"
#include "support/RecordingVisitor.h"

using testing::ElementsAre;
using zyndata::LocationDataSet;

namespace {

// Hands the new opening over to the composite and returns a reference to it. The composite owns
// the opening, so the reference lasts as long as the opening stays there or is moved on to another
// parent.
template <class Opening>
Opening& put(PRJComposite& into, const Vector3D& size, const Vector3D& position = {}) {
  Opening& opening = *into.addChild(std::make_unique<Opening>(ObjectRecord()));
  opening.setName(opening.getTypeCode() == TypeCode::supply ? "Supply" : "Extract");
  opening.setSizeVector(size);
  opening.setPosition(position);
  return opening;
}

// A rack or another device of 1 by 2 metres that blows out one metre behind where it draws in.
template <class Device>
std::unique_ptr<Device> makeDevice() {
  // The extract goes in first and the supply last, and tests count on that order when they take
  // userChildren().back() for the supply. The whole device spans 0..1 by 0..2 by 0..1.
  auto device = std::make_unique<Device>(ObjectRecord());
  device->setName("Device");
  put<GOExtractRectangle>(*device, {1, 2, 0});
  put<GOSupplyRectangle>(*device, {1, 2, 0}, {0, 0, 1});
  return device;
}

}  // namespace

// Openings

TEST(Opening, IsAGrilleOfItsSizeAndFollowsItsSheet) {
  GOSupplyRectangle supply{ObjectRecord()};
  supply.setName("Vent");
  EXPECT_THAT(namesOf(supply.children()), ElementsAre("VentPrimitive"));
  // A new opening is 1 by 1, so a width of 2 gives an area of 2, and the free area ratio must
  // arrive in the attribute that the primitive shares with the opening.
  const auto undo = edit<zyndata::SupplyDataSet>(supply, [](zyndata::SupplyDataSet& set) {
    EXPECT_FALSE(set.size.valid);
    set.sizeX0.setValue(2);
    set.freeAreaRatio.setValue(0.5);
  });
  EXPECT_EQ(supply.getSupplyAttribute()->getFreeAreaRatio(), 0.5f);
  EXPECT_EQ(supply.getRectanglePrimitive()->getArea(), 2);
  EXPECT_EQ(static_cast<PRJSupplyRectangle*>(supply.getRectanglePrimitive())->getSupplyAttribute(),
            supply.getSupplyAttribute());
  // Applying the undo set yields the redo set, so the width goes from 2 to 1 and back to 2.
  const auto redo = applyTo(supply, *undo);
  EXPECT_EQ(supply.getSize(), (Vector3D{1, 1, 0}));
  applyTo(supply, *redo);
  EXPECT_EQ(supply.getSize(), (Vector3D{2, 1, 0}));

  // Negative lengths count by their magnitude, so -2 and -3 become 2 and 3. A zero width is
  // refused and leaves the former size as it was.
  EXPECT_TRUE(supply.resize({-2, -3, 4}));
  EXPECT_FALSE(supply.resize({0, 3, 4}));
  EXPECT_EQ(supply.getSize(), (Vector3D{2, 3, 4}));
  // A width of 1e-15 is reported as problem 1.
  supply.setSizeVector({1e-15, 1, 1});
  EXPECT_THAT(supply.validate(), ElementsAre(1));
  EXPECT_EQ(supply.getRectanglePrimitive()->getArea(), 1);  // it builds all the same
}

TEST(Opening, GoesThroughItsRecordWithoutTurningAgain) {
  SupplyOpeningRecord record;
  // An opening is flat, so the depth of 4 in the record is dropped. Plane axis 1 turns the opening
  // so that its own z direction points to -x in the parent.
  record.planeAxis = 1, record.size = {2, 3, 4}, record.flow.turbKE = 7;
  const GOSupplyRectangle supply(ObjectRecord(), record);
  EXPECT_EQ(supply.getSize().z, 0);
  EXPECT_EQ(supply.toParentDirection({0, 0, 1}), (Vector3D{-1, 0, 0}));
  // The copy is already turned when it gets the record. If the turn were made a second time, the
  // point {1, 2, 3} would land in another place than it does for the original.
  GOSupplyRectangle copy(supply);
  copy.setFromRecord(supply.getRecord());
  EXPECT_EQ(copy.getRelativeTransform().transformPoint({1, 2, 3}), supply.toParentPoint({1, 2, 3}));
  EXPECT_EQ(copy.getRecord().flow.turbKE, 7);

  // An opening without a record can be built and edited too, and the record that comes afterwards
  // must still reach the attribute that is there by then.
  GOSupplyRectangle bare;
  EXPECT_TRUE(bare.build());
  edit<zyndata::SupplyDataSet>(bare, [](zyndata::SupplyDataSet& set) { set.sizeY0.setValue(3); });
  bare.setFromRecord(record);
  EXPECT_EQ(bare.getSupplyAttribute()->getTurbulenceValue(5), 7);
}

// Devices

TEST(RecircDevice, SaysWhatItsOpeningsAreAfterAnyEdit) {
  const auto rack = makeDevice<GORack>();
  // Neither asking for the primitive nor collecting the faces builds the rack; children() below
  // does.
  EXPECT_EQ(rack->getRecircPrimitive(), nullptr);
  std::deque<PRJRectangle*> faces;
  rack->collectOpeningPrimitives(faces);
  EXPECT_TRUE(faces.empty());
  EXPECT_THAT(namesOf(rack->children()), ElementsAre("RackPrimitive"));
  // This reference is read again after each edit, so the rack has to update its primitive in
  // place. A rebuild that replaced it would leave the reference dangling.
  const PRJRecircDev& primitive = *rack->getRecircPrimitive();
  EXPECT_EQ(primitive.getTotalSupplyArea(), 2);

  // The supply of 3 by 2 has an area of 6. The box spans both openings, from the extract at z 0 to
  // the supply at z 1.
  rack->getFirstSupplyOpening()->setSize(3, 2, 0);
  EXPECT_EQ(primitive.getTotalSupplyArea(), 6);
  EXPECT_EQ(rack->getLocalBoundingBox().size(), (Vector3D{3, 2, 1}));
  // One more square metre makes 6 + 1 = 7, and the primitive finds the new face by its identity.
  GOSupplyRectangle& second = put<GOSupplyRectangle>(*rack, {1, 1, 0}, {5, 0, 1});
  EXPECT_EQ(primitive.getTotalSupplyArea(), 7);
  EXPECT_EQ(primitive.countSupplies(), 2u);
  EXPECT_EQ(primitive.findSupply(second.getRectanglePrimitive()->getIdentity()), second.getRectanglePrimitive());
  // Switched off, the second supply leaves the area and the count, but not the box, which still
  // reaches to 5 + 1 = 6 along x.
  edit<zyndata::SupplyDataSet>(second, [](zyndata::SupplyDataSet& set) { set.deActivate.setValue(true); });
  EXPECT_EQ(primitive.getTotalSupplyArea(), 6);
  EXPECT_EQ(primitive.countSupplies(), 1u);
  EXPECT_EQ(rack->getLocalBoundingBox().hi[0], 6);
}

TEST(RecircDevice, BuildsAsSoonAsItsOpeningsHaveASize) {
  const auto device = makeDevice<GORecircDev>();
  // Without a width for its extract the device is invalid and makes no primitive.
  device->getFirstExtractOpening()->setSize(0, 1, 0);
  EXPECT_THAT(device->validate(), ElementsAre(1));
  // The copy is made while the device is invalid. Its openings must report to the copy and not to
  // the original, so both go through the same steps: no primitive, one, none again.
  const auto copy = std::unique_ptr<PRJTransfObj>(device->clone());
  for (PRJTransfObj* const one : {static_cast<PRJTransfObj*>(device.get()), copy.get()}) {
    auto& part = dynamic_cast<GORecircDevBase&>(*one);
    EXPECT_EQ(part.countPrimitives(), 0u);
    part.getFirstExtractOpening()->setSize(1, 1, 0);
    EXPECT_EQ(part.countPrimitives(), 1u);
    part.getFirstExtractOpening()->setSize(1, 0, 0);
    EXPECT_EQ(part.countPrimitives(), 0u);
  }
  // The loop has left the extract without a height, so the dump says that the device is
  // inconsistent.
  std::ostringstream text;
  device->print(text);
  EXPECT_EQ(text.str(), "GOGenericObject Inconsistent\n");
}

TEST(RecircDevice, LendsAGenericOneItsBoxAndDump) {
  const auto device = makeDevice<GORecircDev>();
  const auto rack = makeDevice<GORack>();
  device->build(), rack->build();
  // The generic device passes the box of its openings, 2 high, to its primitive. The rack does
  // not, and the box of its primitive stays at 0.
  EXPECT_EQ(device->getRecircPrimitive()->getLocalBoundingBox().hi[1], 2);
  EXPECT_EQ(rack->getRecircPrimitive()->getLocalBoundingBox().hi[1], 0);
  // The addresses are compared: the primitive uses the attribute of the device itself, not a copy
  // of it.
  EXPECT_EQ(device->getRecircPrimitive()->getRecircDevAttribute(), &device->getRecircAttribute());
  std::ostringstream text;
  device->getRecircPrimitive()->print(text);
  // The dump names the attribute first, then the extract and then the supply.
  const std::size_t extract = text.str().find("Extract - \n"), supply = text.str().find("Supply - \n");
  EXPECT_LT(text.str().find("Attached PRJRecircDevP - \n"), extract);
  EXPECT_LT(extract, supply);

  // A rack without openings counts as valid and has a box of no size, rather than no box.
  GORack empty{ObjectRecord()};
  EXPECT_TRUE(empty.isValid());
  EXPECT_TRUE(empty.getLocalBoundingBox().valid);
  EXPECT_EQ(empty.getLocalBoundingBox().size(), Vector3D());
  PRJRecircDev alone;
  EXPECT_EQ(alone.countExtracts() + alone.getTotalExtractArea(), 0);
  EXPECT_EQ(alone.findExtract({}), nullptr);
  // The first value becomes the common one and later values are compared with it. After 4, a 5 is
  // refused and 4 is still accepted, but the disagreement is remembered, so there is no common
  // value any more.
  EXPECT_TRUE(alone.checkCommonValue(4) && alone.checkCommonValue(4));
  EXPECT_FALSE(alone.checkCommonValue(5));
  EXPECT_TRUE(alone.checkCommonValue(4));
  EXPECT_FALSE(alone.hasCommonValue());
}

TEST(RecircDevice, KeepsTheLastActiveOpeningOfEachKind) {
  const auto rack = makeDevice<GORack>();
  GOSupplyRectangle& first = *rack->getFirstSupplyOpening();
  EXPECT_FALSE(first.canBeDeactivated());
  // With a second supply there is one left to blow, so the first may be switched off. Once it is,
  // the second becomes the last active one and has to stay.
  GOSupplyRectangle& second = put<GOSupplyRectangle>(*rack, {1, 1, 0});
  EXPECT_TRUE(first.canBeDeactivated());
  first.state.deactivated = 1;
  EXPECT_FALSE(second.canBeDeactivated());
  edit<zyndata::SupplyDataSet>(first, [](zyndata::SupplyDataSet& set) { set.deActivate.setValue(true); });
  EXPECT_EQ(first.state.deactivated, 1u);  // as it was
  first.state.deactivated = 0;

  // deactivateOpening() is given a face of the primitive, so the rack must be built first.
  rack->build();
  // The result tells whether the whole device went off. Without the first supply the second still
  // works, hence false; without the second none is left, hence true, and the primitive and the
  // extract go off along with it.
  EXPECT_FALSE(rack->deactivateOpening(*first.getRectanglePrimitive()));
  EXPECT_EQ(rack->getRecircPrimitive()->state.deactivated, 0u);
  EXPECT_TRUE(rack->deactivateOpening(*second.getRectanglePrimitive()));
  EXPECT_EQ(rack->getRecircPrimitive()->state.deactivated, 1u);
  EXPECT_EQ(rack->getFirstExtractOpening()->getRectanglePrimitive()->state.deactivated, 1u);

  // In a plain assembly an opening is not tied to a partner, so even a single one may be switched
  // off.
  PRJAssembly room;
  EXPECT_TRUE(put<GOSupplyRectangle>(room, {1, 1, 0}).canBeDeactivated());
}

TEST(RecircDevice, LetsOpeningsMoveToOthers) {
  const auto rack = makeDevice<GORack>();
  GORack other{ObjectRecord()};
  PRJAssembly room;
  // Both racks are built before the move, so each has a primitive and a box that must follow when
  // an opening leaves or arrives.
  rack->build(), other.build();
  GOSupplyRectangle& supply = *rack->getFirstSupplyOpening();
  // removeChild() gives up ownership and addChild() takes it over. The opening itself is not
  // copied, so the reference to it stays good.
  other.addChild(rack->removeChild(supply));
  // The extract alone is left, flat at z 0, while the other rack starts at z 1, where the supply
  // sits.
  EXPECT_EQ(rack->getLocalBoundingBox().hi[2], 0);
  EXPECT_TRUE(rack->getLocalBoundingBox().planar);
  EXPECT_EQ(other.getLocalBoundingBox().lo[2], 1);
  EXPECT_EQ(other.getRecircPrimitive()->getTotalSupplyArea(), 2);
  // Whether it may be switched off depends on the present parent: it is the last supply of the
  // rack, but free in the room.
  EXPECT_FALSE(supply.canBeDeactivated());
  room.addChild(other.removeChild(supply));
  EXPECT_TRUE(supply.canBeDeactivated());
  EXPECT_EQ(other.countPrimitives(), 1u);
  EXPECT_FALSE(other.canContainType(34) || other.canContainType(37));
}

TEST(RecircDevice, CopiesItsThermostatAndOutlivesTheOther) {
  auto device = makeDevice<GORecircDev>();
  const auto undo = edit<zyndata::RecirculationDataSet>(*device, [](zyndata::RecirculationDataSet& set) {
    set.thermostatTransientSolutionOnly.setValue(true);
    set.thermostatLocation[2].setValue(0.3);
  });
  // The thermostat is built next to the primitive and is not a user child, so the copy below has
  // two user children, the openings.
  EXPECT_THAT(namesOf(device->children()), ElementsAre("RecircDevPrimitive", "Thermostat"));
  EXPECT_DOUBLE_EQ(device->getRecircPrimitive()->getThermostatPoint()->getRelativeOrigin().z, 0.3);
  auto copy = std::make_unique<GORecircDev>(*device);
  EXPECT_EQ(copy->userChildren().size(), 2u);
  copy->build();
  // The original goes before the copy is read. A thermostat point shared between the two would be
  // dangling here.
  device.reset();
  EXPECT_DOUBLE_EQ(copy->getRecircPrimitive()->getThermostatPoint()->getRelativeOrigin().z, 0.3);
  // The undo set came from the original but fits the copy as well, and takes its thermostat away.
  applyTo(*copy, *undo);
  EXPECT_THAT(namesOf(copy->children()), ElementsAre("RecircDevPrimitive"));

  GORecircDev assigned;
  assigned = *copy;
  EXPECT_EQ(assigned.userChildren().size(), 2u);
  // An assigned device must not lean on its source either, so it is asked for its primitives after
  // that is gone.
  copy.reset();
  EXPECT_EQ(assigned.countPrimitives(), 1u);
}

TEST(RecircDevice, IsShownWithItsOpeningsAndNotBuilt) {
  const auto rack = makeDevice<GORack>();
  // The last child is the supply. Switched off, it is passed over by the visitor, while the
  // extract is still shown.
  rack->userChildren().back()->state.deactivated = 1;
  RecordingVisitor visitor;
  visitor.traversalMode = 1;
  rack->accept(visitor);
  EXPECT_THAT(visitor.calls, ElementsAre("visitGORack", "visitGORecircDevBase", "visitGOExtractRectangle",
                                         "leaveGORecircDevBase", "leaveGORack"));
  EXPECT_FALSE(rack->isBuilt());
}

TEST(GORecircDev, CarriesItsAmbientAndItsFluid) {
  FakeResolver resolver;
  AmbientAttributeRecord outside;
  // The attributes are declared before the device and so are destroyed after it, since the device
  // refers to them while it lives.
  PRJAmbientP ambient(initAmbientRecord(outside, "Outside"));
  TestAttribute fluid(AttributeType::fluid), material(AttributeType::material);
  fluid.setName("Water");
  resolver.addAttribute(AttributeType::ambient, "Outside", &ambient);
  resolver.addAttribute(AttributeType::fluid, "Water", &fluid);

  const auto device = makeDevice<GORecircDev>();
  const auto undo = edit<zyndata::RecirculationDataSet>(
      *device,
      [&](zyndata::RecirculationDataSet& set) {
        set.fluid.setAttachment(&fluid, false);
        set.inflowAmbientConditions.setAttachment(&ambient, false);
        set.thermalProperty.setValueFromString("heatInputExtractionRate");
        set.heatInputExtractionRate.setValue(40);
      },
      &resolver);
  EXPECT_EQ(device->getAmbient(), &ambient);
  EXPECT_EQ(device->getAttribute(AttributeType::fluid, 2), nullptr);
  EXPECT_FALSE(device->attachAttribute(material));
  // Building is needed here, as the primitive and its attribute are read next. The reference is
  // kept to see that the undo reaches them as well.
  device->children();
  const PRJRecircDevP& air = *device->getRecircPrimitive()->getRecircDevAttribute();
  EXPECT_EQ(air.getSecondaryFluid().getName(), "Water");
  double power = 0;
  EXPECT_TRUE(device->getTotalPower(power));
  EXPECT_EQ(power, 40);

  // The record names the ambient by its identity alone, so the object itself is passed beside it
  // when the record is read.
  const RecircDevRecord record = device->getRecord();
  EXPECT_EQ(record.treatment.ambient, ambient.getIdentity());
  GORecircDev read;
  EXPECT_TRUE(read.setFromRecord(record, device->getAmbient()));
  EXPECT_EQ(read.getRecord().treatment.ambient, ambient.getIdentity());
  EXPECT_EQ(read.getRecord().treatment.power, 40);

  // After the undo nothing uses the fluid any more, both names in the built primitive are empty,
  // and the device has no power to tell.
  applyTo(*device, *undo, &resolver);
  EXPECT_EQ(fluid.getUseCount(), 0u);
  EXPECT_EQ(device->getRecord().treatment.fluid.getName(), "");
  EXPECT_TRUE(air.getSecondaryFluid() == EntityRecord() && air.getInflowAmbient() == EntityRecord());
  EXPECT_FALSE(device->getTotalPower(power));
}

TEST(GORack, ShowsItsPowerAndRefillsItsChart) {
  FakeResolver resolver;
  const auto rack = makeDevice<GORack>();
  // The data set looks the rack up through the resolver, so the rack is listed there with its
  // serial.
  resolver.objects.push_back({TypeCode::rack, {rack->getSerial(), "Device", 0}, rack.get()});
  zyndata::RackDataSet set(&resolver);
  rack->fillDataSet(set);
  // The point comes after the set was filled, so the chart shows three points only if update()
  // asks the rack again.
  rack->addFanCurvePoint({9, 0});
  set.fanCurve.update();
  EXPECT_EQ(set.fanCurve.ensureCurve().getPointCount(), 3u);
  double power = 0;
  EXPECT_TRUE(rack->getTotalPower(power));
  EXPECT_EQ(power, 3000);
}

TEST(RecircDevice, JoinsAnAisleTogetherWithOthers) {
  FakeResolver resolver;
  PRJColdAisle aisle;
  PRJCRACGroup coolers;
  resolver.addGroup(1, "Aisle", &aisle);
  resolver.addGroup(4, "Coolers", &coolers);
  GORack rack{ObjectRecord()};
  GOCRACUnit cooler{ObjectRecord()};
  GORecircDev device{ObjectRecord()};
  const std::initializer_list<GORecircDevBase*> all = {&rack, &cooler, &device};

  // One set for three parts: it is filled from the rack, and the sets of the other two are merged
  // into it.
  LocationDataSet next(&resolver);
  rack.fillDataSet(next);
  for (GORecircDevBase* const other :
       {static_cast<GORecircDevBase*>(&cooler), static_cast<GORecircDevBase*>(&device)}) {
    LocationDataSet one(&resolver);
    other->fillDataSet(one);
    next.merge(one);
  }
  // The generic device cannot join a cooler group, so the merged set does not offer one, although
  // the cooler among the three could.
  EXPECT_FALSE(next.getGroupAttachmentDataSet()->isCoolerGroupEnabled());
  next.getGroupAttachmentDataSet()->coldAisle.setGroup(&aisle);
  // Each part gets an undo set of its own. They are applied below in the same order, so that index
  // i belongs to the same part in both lists.
  std::vector<std::unique_ptr<LocationDataSet>> undo;
  for (GORecircDevBase* const one : all) undo.push_back(applyTo(*one, next, &resolver));
  EXPECT_EQ(aisle.getUseCount(), 3u);
  EXPECT_EQ(device.getRecircAttribute().getGroup(GroupKind::coldAisle), aisle.getIdentity());
  // An initializer_list has no index operator, hence std::data.
  for (std::size_t i = 0; i < all.size(); ++i) applyTo(*std::data(all)[i], *undo[i], &resolver);
  EXPECT_EQ(aisle.getUseCount(), 0u);
  EXPECT_EQ(device.getRecircAttribute().getGroup(GroupKind::coldAisle).getName(), "");

  EXPECT_TRUE(cooler.canJoin(GroupKind::cooler));
  EXPECT_FALSE(device.canJoin(GroupKind::cooler));
  cooler.join(coolers);
  EXPECT_FALSE(cooler.isGroupSettingValid());  // with the fixed flow of a new unit, whose set point is at the supply
}
