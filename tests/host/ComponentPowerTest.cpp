// The power of a component of an imported board, wherever it stands, read and changed in the component's sheet.
#include <gmock/gmock.h>

#include "attributes/PRJSourceP.h"
#include "attributes/PRJThermalP.h"
#include "board/ComponentPower.h"
#include "board/EDAComponent.h"
#include "datasets/EDAComponentDataSet.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkNode.h"
#include "geometry/PRJSolidCuboid.h"
#include "geometry/PRJSourceCuboid.h"
#include "host/HeadlessHost.h"
#include "host/stored/ProjectText.h"
#include "smartparts/GODie.h"
#include "smartparts/electronics/GONetwork.h"
#include "support/ModelMessages.h"
#include "support/ObjectEdits.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using zyndata::EDAComponentDataSet;

// The model decides where in the component the power is looked for: the same parts can give other
// powers, or none, under another code.
constexpr int simple = 0, twoResistor = 1, delphi = 2, detailed = 3, measured = 4;
// The unit in which a sheet shows and takes numbers. The powers themselves are in watts: 1500
// typed with this unit is 1.5.
constexpr unsigned milliwatts = 5;

// The host comes first, as the resolver and the component are taken from it when the members are
// set up. The root assembly owns the component, and its parts are added by the helpers.
class ComponentPower : public testing::Test {
 protected:
  HeadlessHost host;
  zyndata::AttributeResolver* const resolver = host.getGuiProjectInterfaceManager().getAttributeNotifier();
  EDAComponent& component = *host.project.geometricModel.getRootAssembly()->addChild(std::make_unique<EDAComponent>());

  template <class Object>
  Object& add(PRJComposite& into, const char* name = "") {
    EntityRecord identity;
    identity.setName(name);
    return *into.addChild(std::make_unique<Object>(identity));
  }
  // The power is given in watts whatever the unit: the unit tells just how it is shown. The
  // library owns the attribute, so it can be attached to several objects.
  PRJThermalP& addThermal(const char* name, float watts) {
    ThermalAttributeRecord record;
    initThermalRecord(record, name).totalPower = watts;
    record.totalPowerUnit = milliwatts;
    return *host.project.attributeLibrary.add(std::make_unique<PRJThermalP>(record));
  }
  void model(int code) { component.modelCode = static_cast<uint32_t>(code); }
  std::vector<double> powers() {
    std::vector<double> list;
    for (const IndexedValue& power : getJunctionPowers(component)) list.push_back(power.value);
    return list;
  }
  // Opens the sheet of the component, lets the caller change it and applies it. The answer is a
  // sheet that undoes this; back applies it and answers the one that redoes it.
  template <class Edit>
  std::unique_ptr<EDAComponentDataSet> change(Edit change) {
    return edit<EDAComponentDataSet>(component, change, resolver);
  }
  std::unique_ptr<EDAComponentDataSet> back(EDAComponentDataSet& undo) { return applyTo(component, undo, resolver); }
  // A failed ASSERT leaves this function alone and not the test that called it. The number is read
  // in the unit the sheet has at that moment, and the row is reported as modified after its cell
  // is set.
  static void type(EDAComponentDataSet& set, const char* power, std::size_t row = 0) {
    ASSERT_LT(row, set.junctionPowerTable.getNumberOfRows());
    ASSERT_TRUE((*set.junctionPowerTable.getRow(row))[1]->setValueFromString(power));
    set.junctionPowerTable.modifyRow(row);
  }
};

}  // namespace

TEST_F(ComponentPower, ChangesNoOtherComponent) {
  model(simple);
  auto& block = add<PRJSolidCuboid>(add<PRJAssembly>(component));
  // Stands outside the component and shares the attribute, so a change made in place would reach
  // it too.
  PRJSolidCuboid other;
  PRJThermalP& shared = addThermal("Hot", 2);
  block.attachAttribute(shared);
  other.attachAttribute(shared);
  EXPECT_THAT(powers(), ElementsAre(2));
  const auto undo = change([](EDAComponentDataSet& set) {
    EXPECT_EQ(set.powerUnit.value, milliwatts);
    type(set, "1500");
  });
  // The block got an attribute of its own with 1.5, and the shared one still has its 2 watts.
  EXPECT_THAT(powers(), ElementsAre(1.5));
  EXPECT_EQ(shared.getPower(), 2);
  auto& own = dynamic_cast<PRJThermalP&>(*block.getAttribute(AttributeType::thermal));
  EXPECT_EQ(own.getTotalPowerUnit(), milliwatts);
  // Undo goes back to the very same shared attribute, and redo to the very same own one, which
  // therefore has to live on while it is undone.
  const auto redo = back(*undo);
  EXPECT_EQ(block.getAttribute(AttributeType::thermal), &shared);
  back(*redo);
  EXPECT_EQ(block.getAttribute(AttributeType::thermal), &own);
  EXPECT_THAT(powers(), ElementsAre(1.5));
  change([](EDAComponentDataSet& set) { type(set, "700"); });  // it has it for itself by now
  EXPECT_EQ(block.getAttribute(AttributeType::thermal), &own);
  // Compared with a float, as 0.7 has no exact binary form and the power is kept with that
  // precision; 1.5 above is exact in both.
  EXPECT_THAT(powers(), ElementsAre(0.7f));
}

TEST_F(ComponentPower, GoesOnSharingItsAttributeInAnotherUnit) {
  model(simple);
  auto& block = add<PRJSolidCuboid>(component);
  PRJSolidCuboid other;
  PRJThermalP& shared = addThermal("Hot", 2);
  block.attachAttribute(shared);
  other.attachAttribute(shared);
  // A unit alone changes no power, so there is no need to part from the other user: the shared
  // attribute is changed in place, and undo sets its unit back.
  auto undo = change([](EDAComponentDataSet& set) { set.powerUnit.setStoredValue(0); });
  for (int round = 0; round < 2; ++round) {
    EXPECT_EQ(getThermalAttribute(block), &shared);
    EXPECT_EQ(shared.getTotalPowerUnit(), 0u);
    EXPECT_THAT(powers(), ElementsAre(2));
    const auto redo = back(*undo);
    EXPECT_EQ(shared.getTotalPowerUnit(), milliwatts);
    undo = back(*redo);
  }
}

TEST_F(ComponentPower, StaysWhereItIsInAStoredProject) {
  model(simple);
  add<PRJSolidCuboid>(component).attachAttribute(addThermal("Hot", 0.1f));
  auto& other = add<PRJSolidCuboid>(*host.project.geometricModel.getRootAssembly(), "Other");
  other.attachAttribute(*host.project.attributeLibrary.findByName<PRJThermalP>("Hot"));
  // Written and read again, the block in the component and the one outside must still use one
  // attribute. Had reading the power given the component its own, the count would be less than 2.
  HeadlessHost again(zynscript::readXML(zynscript::writeXML(writeProject({}, host.project))));
  EXPECT_EQ(again.project.attributeLibrary.findByName<PRJThermalP>("Hot")->getUseCount(), 2u);
}

TEST_F(ComponentPower, StandsInSourcesAndDiesOfAPackage) {
  model(detailed);
  auto& package = add<PRJAssembly>(component, "Package");
  auto& lower = add<PRJAssembly>(package, "Bot_die");
  auto& bottom = add<GODie>(lower, "Silicon");
  bottom.setUniformPower(0.5);
  // A part without power gives no row: the list below has one entry, not two.
  add<PRJSolidCuboid>(add<PRJAssembly>(package, "Lid"), "Metal");
  EXPECT_THAT(powers(), ElementsAre(0.5));
  auto& upper = add<PRJAssembly>(package, "Top_die");
  auto& top = add<PRJSourceCuboid>(upper, "Heat");
  top.attachAttribute(*host.project.attributeLibrary.add(makeHeatSource("Chip", 3)));
  EXPECT_THAT(powers(), ElementsAre(0.5, 3));  // found by their powers, not by their names
  // The order of the powers is that of the parts in the package. With the upper die moved ahead
  // its 3 comes first, and row 0 in the sheet below is that die.
  auto moved = package.removeChild(upper);
  package.insertChild(1, std::move(moved));
  EXPECT_THAT(powers(), ElementsAre(3, 0.5));

  // Both numbers are typed while the unit is still watts, so 4 remains 4 watts when the unit
  // changes afterwards.
  const auto undo = change([](EDAComponentDataSet& set) {
    type(set, "4");
    type(set, "0.25", 1);
    set.powerUnit.setStoredValue(milliwatts);
  });
  EXPECT_THAT(powers(), ElementsAre(4, 0.25));
  EXPECT_EQ(getModelPowerUnit(collectModelObjects(component)), milliwatts);
  const auto redo = back(*undo);
  EXPECT_THAT(powers(), ElementsAre(3, 0.5));
  EXPECT_EQ(getModelPowerUnit(collectModelObjects(component)), 0u);
  back(*redo);
  EXPECT_THAT(powers(), ElementsAre(4, 0.25));
}

TEST_F(ComponentPower, ComesBackToDiesThatSharedIt) {
  model(detailed);
  auto& package = add<PRJAssembly>(component, "Package");
  // Here the sharing is within the component. Each row must get its own value without touching the
  // other, and undo has to bring both back to the one attribute.
  PRJThermalP& shared = addThermal("Heat", 2);
  for (const char* const die : {"Bot_die", "Top_die"}) {
    add<PRJSolidCuboid>(add<PRJAssembly>(package, die), "Silicon").attachAttribute(shared);
  }
  ASSERT_THAT(powers(), ElementsAre(2, 2));
  const auto undo = change([](EDAComponentDataSet& set) {
    type(set, "5000");
    type(set, "7000", 1);
  });
  EXPECT_THAT(powers(), ElementsAre(5, 7));
  const auto redo = back(*undo);
  EXPECT_THAT(powers(), ElementsAre(2, 2));
  back(*redo);
  EXPECT_THAT(powers(), ElementsAre(5, 7));
}

TEST_F(ComponentPower, StandsInTheJunctionsOfAPackage) {
  model(delphi);
  CompactComponentRecord record;
  record.modelType = 1;
  auto& part = *component.addChild(std::make_unique<GONetwork>(record));
  // Without its first junction the numbers of junctions no longer agree with the rows: row 0 is
  // junction 1 and row 1 is junction 3. So 750 typed into row 1 goes to junction 3.
  part.removeJunctionAt(0);
  part.setJunctionPower(1, 0.5);
  part.setJunctionPower(3, 2);
  EXPECT_THAT(getJunctionPowers(component), ElementsAre(IndexedValue{1, 0.5}, IndexedValue{3, 2}));
  const auto undo = change([](EDAComponentDataSet& set) {
    // The unit is set before the number is typed, so 750 is read as milliwatts. With the untouched
    // 0.5 that makes a sum of 1.25, which is exact in binary.
    set.powerUnit.setStoredValue(milliwatts);
    type(set, "750", 1);
  });
  double sum = 0;
  EXPECT_TRUE(component.getTotalPower(sum));
  EXPECT_EQ(sum, 1.25);
  EXPECT_EQ(part.getPowerUnit(), milliwatts);
  const auto redo = back(*undo);
  EXPECT_THAT(powers(), ElementsAre(0.5, 2));
  EXPECT_EQ(part.getPowerUnit(), 0u);
  back(*redo);
  EXPECT_THAT(powers(), ElementsAre(0.5, 0.75));
  // The junctions are still there, but this model does not look for its power in such a part.
  model(measured);
  EXPECT_THAT(powers(), IsEmpty());

  // With one junction left, the 0.75 that stood at 3 is given under the number 1 in this model.
  part.removeJunction(1);
  model(twoResistor);
  EXPECT_THAT(getJunctionPowers(component), ElementsAre(IndexedValue{1, 0.75}));
}

TEST_F(ComponentPower, GoesToTheModelThatIsChosenWithIt) {
  model(simple);
  auto& block = add<PRJSolidCuboid>(component, "Block");
  auto& network = add<PRJNetworkAssembly>(component, "Network");
  add<PRJNetworkNode>(network, "Case");
  auto& junction = add<PRJNetworkNode>(network, "Junction");
  block.attachAttribute(addThermal("Of block", 1));
  junction.attachAttribute(addThermal("Of junction", 2));
  // The model is chosen in the same edit as the power, so the number must go to the junction that
  // the new model reads and not to the block that the sheet was opened with. 9000 is typed in
  // milliwatts before the unit changes, which makes 9 watts.
  const auto undo = change([](EDAComponentDataSet& set) {
    set.edaComponentType.setStoredFromModelValue(measured, false);
    type(set, "9000");
    set.powerUnit.setStoredValue(0);
  });
  // The same two sheets are applied in each round, so applying one must not use it up. The block
  // keeps its 1 throughout, and undo gives the junction its 2 watts and its unit back.
  for (int round = 0; round < 2; ++round) {
    EXPECT_EQ(component.modelCode, static_cast<uint32_t>(measured));
    EXPECT_THAT(powers(), ElementsAre(9));
    EXPECT_EQ(getBlockPower(block), 1);
    const auto redo = back(*undo);
    EXPECT_EQ(component.modelCode, static_cast<uint32_t>(simple));
    EXPECT_EQ(getBlockPower(block), 1);
    EXPECT_EQ(getBlockPower(junction), 2);
    EXPECT_EQ(getThermalAttribute(junction)->getTotalPowerUnit(), milliwatts);
    back(*redo);
  }
}

TEST_F(ComponentPower, TellsWhereItCannotBeSet) {
  EXPECT_THAT(powers(), IsEmpty());  // of no known model
  model(twoResistor);
  add<PRJNetworkNode>(add<PRJNetworkAssembly>(component));
  EXPECT_THAT(powers(), IsEmpty());
  model(simple);
  auto& block = add<PRJSolidCuboid>(component, "Stove");
  // A block without an attribute still has a row, with 0, so that a power can be typed for it.
  EXPECT_THAT(powers(), ElementsAre(0));
  PRJThermalP& fixed = addThermal("Fixed", 0);
  ThermalAttributeRecord record;
  // An attribute with a fixed temperature has no power that could be set.
  fixed.toRecord(record).thermalModel = ThermalModel::temperature;
  fixed.setFromRecord(record);
  block.attachAttribute(fixed);
  // Made before the change, to collect what is said during it. The cell takes the number; that it
  // cannot be set is told when the sheet is applied, with the name of the block.
  ModelMessages messages;
  change([](EDAComponentDataSet& set) { type(set, "5"); });
  ASSERT_EQ(messages.all.size(), 1u);
  EXPECT_THAT(messages.all[0].text.value_or(""), testing::HasSubstr("\"Stove\""));
  // With that attribute gone the same number is accepted, and read as watts, since no attribute
  // gives another unit.
  block.detachAttribute(AttributeType::thermal);
  change([](EDAComponentDataSet& set) { type(set, "5"); });
  EXPECT_THAT(powers(), ElementsAre(5));
}
