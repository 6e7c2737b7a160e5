/*
 * Builds a constant table of part types, through which callers can make an initial record,
 * construct an object, read its record or write one back without knowing its class. The function
 * part derives the type code and the record type from the class at compile time, and Names turns
 * the attribute identities inside a record into pointers by means of the caller's find function.
 * findPartType selects the row; the functions of that row then rely on object and record being of
 * its type.
 */
#include "model/operations/PartTypes.h"

#include <algorithm>
#include <type_traits>
#include <utility>

#include "attributes/PRJAmbientP.h"
#include "attributes/PRJCircuitP.h"
#include "attributes/PRJFluidP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJResistanceP.h"
#include "attributes/PRJTransientP.h"
#include "geometry/PRJController.h"
#include "geometry/PRJHeatPipe.h"
#include "geometry/PRJHole.h"
#include "geometry/PRJWirePoint.h"
#include "smartparts/GOBlockWithHoles.h"
#include "smartparts/GOCRACUnit.h"
#include "smartparts/GOCylinder.h"
#include "smartparts/GODie.h"
#include "smartparts/GOEnclosure.h"
#include "smartparts/GOExtractRectangle.h"
#include "smartparts/GOFan.h"
#include "smartparts/GOFixedFlow.h"
#include "smartparts/GOHeatSink.h"
#include "smartparts/GOMonitorArray.h"
#include "smartparts/GOPerforatedPlate.h"
#include "smartparts/GORack.h"
#include "smartparts/GORecircDev.h"
#include "smartparts/GOSlopingPlate.h"
#include "smartparts/GOSquareDiffuser.h"
#include "smartparts/GOSupplyRectangle.h"
#include "smartparts/GOTEC.h"
#include "smartparts/GOWire.h"
#include "smartparts/electronics/GOComponent.h"
#include "smartparts/electronics/GOPCB.h"

namespace {

// An attribute that a record names. What is found goes to the constructor or to `setFromRecord` behind the record, in
// the order of the row; null where there is none.
template <class A, auto... members>
struct Names {
  using Attribute = A;
  template <class Record>
  static A* in(const Record& record, const FindAttribute& find) {
    // Follows the member pointers one after another: with RecircDevRecord::treatment and
    // AirTreatment::ambient this reads record.treatment.ambient.
    const EntityRecord& identity = (record.*....*members);
    // An empty identity names nothing and is not looked up; an attribute of another class also
    // ends as null.
    return identity == EntityRecord() ? nullptr : dynamic_cast<A*>(find(identity, A::attributeType));
  }
};

// The record of a diffuser has room for a shorter name.
struct AmbientOfDiffuser {
  using Attribute = PRJAmbientP;
  static PRJAmbientP* in(const SquareDiffuserRecord& record, const FindAttribute& find) {
    // The identity is copied and its name set separately, so that the lookup and the test for
    // emptiness see both.
    EntityRecord identity{record.ambient};
    identity.setName(record.ambientName);
    return identity == EntityRecord() ? nullptr : dynamic_cast<PRJAmbientP*>(find(identity, AttributeType::ambient));
  }
};

// Declared without a body, for decltype alone: a pointer to the part converts to its Primitive
// base, from which the compiler reads Type.
template <class Part, class Base, uint32_t Type, auto Visit>
std::integral_constant<uint32_t, Type> codeOf(const Primitive<Part, Base, Type, Visit>*);

template <class Part, class... Named>
constexpr PartType part() {
  using Record = decltype(std::declval<const Part&>().getRecord());
  constexpr uint32_t type = decltype(codeOf<Part>(std::declval<const Part*>()))::value;
  // Some parts take record and attributes in the constructor, others only the object record and
  // need setFromRecord afterwards. Which holds is settled here, and the other branch is not
  // instantiated.
  constexpr bool takesAll =
      std::is_constructible_v<Part, const ObjectRecord&, const Record&, typename Named::Attribute*...>;
  return {.typeCode = type,
          .makeRecord =
              [](const char* name, const UnitSettings* units) {
                Record record;
                return PartRecord(type, initRecord(record, name, units));
              },
          .make = [](const ObjectRecord& object, const PartRecord& typed,
                     const FindAttribute& find) -> std::unique_ptr<PRJTransfObj> {
            const auto record = typed.get<Record>();
            if constexpr (takesAll) {
              return std::make_unique<Part>(object, record, Named::in(record, find)...);
            } else {
              auto made = std::make_unique<Part>(object);
              made->setFromRecord(record, Named::in(record, find)...);
              return made;
            }
          },
          .get = [](const PRJTransfObj& object,
                    PartRecord& typed) { typed = PartRecord(type, static_cast<const Part&>(object).getRecord()); },
          .set =
              [](PRJTransfObj& object, const PartRecord& typed, const FindAttribute& find) {
                const auto record = typed.get<Record>();
                const auto set = [&] {
                  // The cast is unchecked, as in get: the object must be of the class of this row.
                  return static_cast<Part&>(object).setFromRecord(record, Named::in(record, find)...);
                };
                // A setter that returns nothing counts as successful; otherwise its result
                // decides.
                if constexpr (std::is_void_v<decltype(set())>) {
                  set();
                  return true;
                } else {
                  return static_cast<bool>(set());
                }
              }};
}

// The order of Names in a row must be that of the parameters: two materials exchanged, such as
// base and hub of the fan, would still compile. A new kind of part needs a row here to be found by
// its code.
constexpr PartType types[] = {
    part<PRJWirePoint>(),
    part<PRJHeatPipe>(),
    part<PRJController>(),
    part<PRJHole, Names<PRJMaterialP, &HoleRecord::material>, Names<PRJResistanceP, &HoleRecord::resistance>>(),
    part<GOBlockWithHoles>(),
    part<GOEnclosure>(),
    part<GOCylinder>(),
    part<GOSlopingPlate>(),
    part<GOPCB, Names<PRJMaterialP, &PCBRecord::dielectric>, Names<PRJMaterialP, &PCBRecord::conductor>,
         Names<PRJMaterialP, &PCBRecord::emc>>(),
    part<GOComponent, Names<PRJMaterialP, &ComponentRecord::material>>(),
    part<GODie, Names<PRJMaterialP, &DieRecord::material>>(),
    part<GOTEC, Names<PRJMaterialP, &TECRecord::ceramicMaterial>>(),
    part<GOFan, Names<PRJTransientP, &FanRecord::transient>, Names<PRJMaterialP, &FanRecord::baseMaterial>,
         Names<PRJMaterialP, &FanRecord::hubMaterial>>(),
    part<GOMonitorArray>(),
    part<GOWire, Names<PRJCircuitP, &WireRecord::firstCircuit>, Names<PRJCircuitP, &WireRecord::secondCircuit>>(),
    part<GOHeatSink, Names<PRJMaterialP, &HeatSinkRecord::adhesive>,
         Names<PRJMaterialP, &HeatSinkRecord::finMaterial>>(),
    part<GOSupplyRectangle>(),
    part<GOExtractRectangle>(),
    part<GOFixedFlow, Names<PRJAmbientP, &FixedFlowRecord::ambient>>(),
    part<GOSquareDiffuser, AmbientOfDiffuser>(),
    part<GOPerforatedPlate>(),
    part<GORack>(),
    part<GOCRACUnit>(),
    part<GORecircDev, Names<PRJAmbientP, &RecircDevRecord::treatment, &AirTreatment::ambient>,
         Names<PRJFluidP, &RecircDevRecord::treatment, &AirTreatment::fluid>>(),
};

}  // namespace

std::span<const PartType> getPartTypes() { return types; }

const PartType* findPartType(uint32_t typeCode) {
  // The pointer leads into the constant table and stays valid; a code without a row gives null,
  // which the caller has to test.
  const auto* const found = std::ranges::find(types, typeCode, &PartType::typeCode);
  return found == std::end(types) ? nullptr : found;
}
