/*
 * Builds a constant table with one row of function pointers per attribute type, so that code which
 * knows only a type number can create, set, compare or show an attribute. The row template takes
 * the attribute class, its data set class, the function that initialises the record and the
 * members that refer to other attributes. A TypedAttributeRecord is first turned back into its
 * concrete record by read; the references in it are then looked up through the caller's
 * FindAttribute, just as the constructor or setFromRecord is called. findAttributeClass picks the
 * row for a type.
 */
#include "attributes/AttributeTypes.h"

#include <algorithm>

#include "attributes/PRJAmbientP.h"
#include "attributes/PRJCircuitP.h"
#include "attributes/PRJControlP.h"
#include "attributes/PRJEMOutputP.h"
#include "attributes/PRJEMSourceP.h"
#include "attributes/PRJFieldComponentP.h"
#include "attributes/PRJFluidP.h"
#include "attributes/PRJGridConstraintP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJOccupancyP.h"
#include "attributes/PRJRadiationP.h"
#include "attributes/PRJResistanceP.h"
#include "attributes/PRJSourceP.h"
#include "attributes/PRJSurfExchP.h"
#include "attributes/PRJSurfaceP.h"
#include "attributes/PRJThermalP.h"
#include "attributes/PRJTransientP.h"
#include "datasets/AmbientDataSet.h"
#include "datasets/ControlAttributeDataSet.h"
#include "datasets/FluidDataSet.h"
#include "datasets/GridConstraintDataSet.h"
#include "datasets/OccupancyDataSet.h"
#include "datasets/RadiationDataSet.h"
#include "datasets/ResistanceDataSet.h"
#include "datasets/SourceDataSet.h"
#include "datasets/SurfaceExchangeDataSet.h"
#include "datasets/ThermalDataSet.h"
#include "datasets/TransientAttributeDataSet.h"
#include "hostdata/ElectromagneticDataSet.h"
#include "hostdata/MaterialDataSet.h"
#include "hostdata/SurfaceDataSet.h"
#include "records/OneLineNames.h"

namespace {

// What a member of a record refers to, as the class that a constructor or `setFromRecord` takes there.
class Reference {
 public:
  // Holds references only, so an object may not outlive the expression it is written in; the rows
  // make it as a temporary in an argument list.
  Reference(const EntityRecord& identity, const FindAttribute& find) : identity_(identity), find_(find) {}

  // The parameter that receives the object decides what Attribute is: where a PRJTransientP* is
  // expected, the lookup asks for PRJTransientP::attributeType. So no row has to state the class
  // of a reference.
  template <class Attribute>
  operator Attribute*() const {
    // An identity equal to a default-made one means that the record refers to nothing. The test
    // for an empty function must come before the call, which would otherwise throw
    // std::bad_function_call.
    if (!find_ || identity_ == EntityRecord()) return nullptr;
    // An attribute of another class becomes null here, just like one that was not found.
    return dynamic_cast<Attribute*>(find_(identity_, Attribute::attributeType));
  }

 private:
  const EntityRecord& identity_;
  const FindAttribute& find_;
};

// Needs no body, as it stands only inside decltype: it deduces the record type from the signature
// of an init function.
template <class Record>
Record recordOf(Record& (*init)(Record&, const char*, const UnitSettings*));

template <class Record>
Record read(const TypedAttributeRecord& typed) {
  auto record = withOneLineNames(typed.get<Record>());
  // The mask beside the record counts, whatever mask the stored record carries.
  record.availabilityMask = typed.availabilityMask;
  return record;
}

// `references` are the members of the record that name other attributes. What is found goes to the constructor and to
// `setFromRecord` behind the record, in this order.
template <class Attribute, class Set, auto init, auto... references>
constexpr AttributeClass row(std::string_view defaultName) {
  using Record = decltype(recordOf(init));
  // The lambdas capture nothing, which lets them convert to the plain function pointers of
  // AttributeClass; init and the member pointers reach them as template arguments.
  return {.type = Attribute::attributeType,
          .defaultName = defaultName,
          .makeRecord =
              [](const char* name, const UnitSettings* units) {
                Record record;
                TypedAttributeRecord typed;
                typed.type = Attribute::attributeType;
                typed.set(init(record, name, units));
                // Taken only after init has worked on the record, and put where read looks for it
                // later.
                typed.availabilityMask = record.availabilityMask;
                return typed;
              },
          .make = [](const TypedAttributeRecord& typed, const FindAttribute& find) -> std::unique_ptr<PRJProperty> {
            const auto record = read<Record>(typed);
            // Expands to one Reference for each member pointer: the ambient row passes the record,
            // then ambientTransient, then radiantTransient, while the fluid row passes the record
            // alone. The local record has to live until the call is over, because each Reference
            // points into it.
            return std::make_unique<Attribute>(record, Reference(record.*references, find)...);
          },
          .set =
              [](PRJProperty& attribute, const TypedAttributeRecord& typed, const FindAttribute& find) {
                const auto record = read<Record>(typed);
                // The cast is unchecked, so the attribute must be of this row's class; the same
                // holds for both sides in isEqual.
                static_cast<Attribute&>(attribute).setFromRecord(record, Reference(record.*references, find)...);
                // Comes last, when the new values and references are in place.
                attribute.valuesChanged();
              },
          .isEqual =
              [](const PRJProperty& a, const PRJProperty& b) {
                return static_cast<const Attribute&>(a).isEqual(static_cast<const Attribute&>(b));
              },
          .makeDataSet = [](zyndata::AttributeResolver* resolver) -> std::unique_ptr<zyndata::AttributeDataSet> {
            // Decided for each Set at compile time: a data set that can be built from a resolver
            // gets it, another is made without arguments and the resolver goes unused.
            if constexpr (requires { Set(resolver); }) {
              return std::make_unique<Set>(resolver);
            } else {
              return std::make_unique<Set>();
            }
          },
          .getLayout = RecordLayout::of<Record>};
}

// In the order in which visitors see the attributes of a project.
constexpr AttributeClass classes[] = {
    row<PRJFluidP, zyndata::FluidDataSet, initFluidRecord>("Fluid"),
    row<PRJResistanceP, zyndata::ResistanceDataSet, initResistanceRecord>("Resistance"),
    row<PRJRadiationP, zyndata::RadiationDataSet, initRadiationRecord>("Radiation"),
    row<PRJGridConstraintP, zyndata::GridConstraintDataSet, initGridConstraintRecord>("Grid Constraint"),
    row<PRJSurfaceP, zyndata::SurfaceDataSet, initSurfaceRecord>("Surface"),
    row<PRJSurfExchP, zyndata::SurfaceExchangeDataSet, initSurfaceExchangeRecord>("Surface Exchange"),
    row<PRJTransientP, zyndata::TransientAttributeDataSet, initTransientRecord>("Transient"),
    row<PRJAmbientP, zyndata::AmbientDataSet, initAmbientRecord, &AmbientAttributeRecord::ambientTransient,
        &AmbientAttributeRecord::radiantTransient>("Ambient"),
    row<PRJSourceP, zyndata::SourceDataSet, initSourceRecord, &SourceAttributeRecord::transient>("Source"),
    row<PRJOccupancyP, zyndata::OccupancyDataSet, initOccupancyRecord>("Occupancy"),
    row<PRJControlP, zyndata::ControlAttributeDataSet, initControlRecord>("Control"),
    row<PRJThermalP, zyndata::ThermalDataSet, initThermalRecord, &ThermalAttributeRecord::transient>("Thermal"),
    row<PRJMaterialP, zyndata::MaterialDataSet, initMaterialRecord, &MaterialAttributeRecord::surfaceFinish>(
        "Material"),
    row<PRJCircuitP, zyndata::ElectromagneticDataSet, initRecord<CircuitAttributeRecord>>("Circuit"),
    row<PRJEMSourceP, zyndata::ElectromagneticDataSet, initRecord<EMSourceAttributeRecord>,
        &EMSourceAttributeRecord::transient>("EM Source"),
    row<PRJEMOutputP, zyndata::ElectromagneticDataSet, initRecord<EMOutputAttributeRecord>>("EM Output"),
    row<PRJFieldComponentP, zyndata::ElectromagneticDataSet, initRecord<FieldComponentAttributeRecord>>(
        "Field Component"),
};

}  // namespace

// The table has static storage, so the span stays valid while the program runs.
std::span<const AttributeClass> getAttributeClasses() { return classes; }

const AttributeClass* findAttributeClass(uint32_t type) {
  const auto* const found = std::ranges::find(classes, type, &AttributeClass::type);
  // An unknown type ends the search past the last row, which must not be dereferenced and
  // therefore becomes null.
  return found == std::end(classes) ? nullptr : found;
}
