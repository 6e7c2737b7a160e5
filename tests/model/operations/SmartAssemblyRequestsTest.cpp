// Requests about attributes that a smart assembly keeps for itself: they look there or in the library, never in both.
#include "attributes/PRJCircuitP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJSourceP.h"
#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "geometry/PRJSolidCuboid.h"
#include "model/operations/AttributeAssignment.h"
#include "model/operations/AttributeItems.h"
#include "smartparts/electronics/SmartAssembly.h"
#include "support/RecordedModel.h"

namespace {

// Gives the tests a smart assembly below the root and the means to put named attributes into it.
// The root owns the assembly, and the assembly owns what keep adds.
class SmartAssemblyRequests : public RecordedModel {
 protected:
  // Only the name is filled in; the rest of the record keeps its defaults, and the serial is read
  // from the attribute once it has been added.
  template <class Attribute, class Record>
  static std::unique_ptr<Attribute> make(const char* name) {
    Record record;
    record.identity.setName(name);
    return std::make_unique<Attribute>(record);
  }
  template <class Attribute, class Record>
  zynserial keep(const char* name) {
    return lamp.addAttribute(make<Attribute, Record>(name)).getSerial();
  }

  // Members are initialised in the order of declaration, so lamp has to stand before owner, which
  // reads its serial.
  SmartAssembly& lamp = *root().addChild(std::make_unique<SmartAssembly>());
  const zynserial owner = lamp.getSerial();
  AttributeItems items{project};
};

TEST_F(SmartAssemblyRequests, ChangeItemsWhereTheOwnerSays) {
  SourceAttributeRecord option;
  option.settings.variable = PRJSourceP::temperature;
  option.settings.active = 1;
  SubFunctionAttributeRecord function;
  CircuitElementAttributeRecord element;
  DebyeAttributeRecord term;
  const zynserial source = keep<PRJSourceP, SourceAttributeRecord>("Source"),
                  transient = keep<PRJTransientP, TransientAttributeRecord>("Transient"),
                  material = keep<PRJMaterialP, MaterialAttributeRecord>("Material");
  CircuitAttributeRecord wanted;
  EXPECT_EQ(items.createCircuitFromRecord(wanted, owner), 1);
  // Creating the circuit writes the new serial back into the record, and the later requests find
  // it by that.
  const zynserial circuit = wanted.identity.serial;
  EXPECT_TRUE(lamp.findAttributeBySerial(circuit));
  EXPECT_EQ(project.attributeLibrary.list(AttributeType::circuit).size(), 0u);

  // An empty serial means the library. The attributes are kept by the lamp alone, so the same
  // requests succeed with its serial and fail without it.
  for (const zynserial& named : {owner, zynserial()}) {
    const int expected = named == owner;
    clearMarks();
    EXPECT_EQ(items.addSourceOption(source, option, named), expected);
    // Looks for the option that the line above has just added.
    EXPECT_EQ(items.compareSourceOption(source, option, named), expected);
    EXPECT_EQ(items.addTransientSubFunction(transient, function, named), expected);
    EXPECT_EQ(items.addCircuitElement(circuit, element, named), expected);
    EXPECT_EQ(items.addDebyeTerm(material, term, named), expected);
    // The status ends at equalExists even though the requests of that pass were answered with 1,
    // so it is not a sign of failure by itself.
    EXPECT_EQ(project.state.status, expected ? ProjectStatus::equalExists : ProjectStatus::missing);
  }
  const PRJSourceP& ofLibrary = *project.attributeLibrary.add(make<PRJSourceP, SourceAttributeRecord>("Source"));
  // Naming the lamp restricts the search to the lamp: the library's source is not found, although
  // the lamp has one of the same name.
  EXPECT_EQ(items.addSourceOption(ofLibrary.getSerial(), option, owner), 0);
  EXPECT_EQ(items.addSourceOption(ofLibrary.getSerial(), option, root().getSerial()), 1);  // which owns none

  // The library has one of that serial already: the assembly gets another one.
  CircuitAttributeRecord known;
  EXPECT_EQ(items.createCircuitFromRecord(known), 1);
  const zynserial first = known.identity.serial;
  // The record now carries the serial from the first call, so the same request is a duplicate for
  // the library.
  EXPECT_EQ(items.createCircuitFromRecord(known), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::equalExists);
  EXPECT_EQ(items.createCircuitFromRecord(known, owner), 1);
  EXPECT_FALSE(known.identity.serial == first);
}

TEST_F(SmartAssemblyRequests, AssignWhatAnAssemblyAroundTheObjectKeeps) {
  // The cuboid sits two levels below the lamp, so the search must go on past the inner assembly,
  // which keeps no such attribute.
  auto& bulb = *lamp.addChild(std::make_unique<SmartAssembly>())->addChild(std::make_unique<PRJSolidCuboid>());
  PRJTransfObj& outside = *create(TypeCode::solidCuboid, "Outside");
  PRJProperty& own = lamp.addAttribute(make<PRJThermalP, ThermalAttributeRecord>("Heat"));
  PRJProperty& namesake = *project.attributeLibrary.add(make<PRJThermalP, ThermalAttributeRecord>("Heat"));
  AttributeAssignment assignment(project);
  const auto assign = [&](const PRJTransfObj& object, uint32_t type = AttributeType::thermal) {
    // The request carries the identity of the lamp's own attribute whichever object it is for.
    return assignment.assignAttribute({object.getSerial(), own.getIdentity(), type});
  };
  EXPECT_EQ(assign(bulb), 1);
  EXPECT_EQ(bulb.getAttribute(AttributeType::thermal), &own);
  EXPECT_EQ(project.state.status, ProjectStatus::unsupportedAttribute);  // the library does not have it
  EXPECT_EQ(assign(outside), 1);
  // This object is not inside the lamp, so it gets the library's attribute of the same name
  // instead of the one whose identity was sent.
  EXPECT_EQ(outside.getAttribute(AttributeType::thermal), &namesake);
  // The type has to fit as well: a thermal attribute is not found as a material.
  EXPECT_EQ(assign(bulb, AttributeType::material), 0);
}

}  // namespace
