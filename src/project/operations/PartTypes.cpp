/*
 * Holds a table with one row for each type code of a part, whose functions make a default record,
 * build an object from a record, read and write the record of an object, and give its layout. Rows
 * come from two templates: `part` for classes with a typed record of their own, and `designPart`
 * for objects of board designs. Callers get a row from `findPartType` and work through its
 * functions without knowing the class. Attributes that a record names are looked up with the
 * `FindAttribute` that the caller passes in. The functions cast without a check, so the row must
 * be that of the object's own type code.
 */
#include "project/operations/PartTypes.h"

#include <array>
#include <type_traits>
#include <utility>

#include "attributes/PRJAmbientP.h"
#include "attributes/PRJCircuitP.h"
#include "attributes/PRJFluidP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJResistanceP.h"
#include "attributes/PRJTransientP.h"
#include "board/EDABoard.h"
#include "board/EDACan.h"
#include "board/EDAComponent.h"
#include "board/EDAElectricalVia.h"
#include "board/EDAElectricalViasAssembly.h"
#include "board/EDAFunctionalGroup.h"
#include "board/EDAHeatsink.h"
#include "board/EDALayer.h"
#include "board/EDALayerAssembly.h"
#include "board/EDAPottingCompound.h"
#include "board/EDAThermalVia.h"
#include "board/PRJQXNet.h"
#include "geometry/PRJController.h"
#include "geometry/PRJHeatPipe.h"
#include "geometry/PRJHole.h"
#include "geometry/PRJWirePoint.h"
#include "project/operations/GeometryTypes.h"
#include "records/FiniteRecord.h"
#include "records/OneLineNames.h"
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
#include "smartparts/electronics/GONetwork.h"
#include "smartparts/electronics/GOPCB.h"
#include "smartparts/electronics/SmartAssembly.h"

namespace {

// An attribute that a record names. What is found goes to the constructor or to `setFromRecord` behind the record, in
// the order of the row; null where there is none.
template <class A, auto... members>
struct Names {
  using Attribute = A;
  // The members are followed one after the other: `&RecircDevRecord::treatment,
  // &AirTreatment::ambient` reads `record.treatment.ambient`.
  template <class Record>
  static A* in(const Record& record, const FindAttribute& find) {
    const EntityRecord& identity = (record.*....*members);
    // An identity that equals a default one names nothing, and no search is made. A property of
    // another class than `A` comes out as null as well.
    return identity == EntityRecord() ? nullptr : dynamic_cast<A*>(find(identity, A::attributeType));
  }
};

// The record of a diffuser has room for a shorter name.
struct AmbientOfDiffuser {
  using Attribute = PRJAmbientP;
  static PRJAmbientP* in(const SquareDiffuserRecord& record, const FindAttribute& find) {
    // Identity and name lie in separate fields here. They are joined before the comparison, so
    // that a name alone is enough to start the search.
    EntityRecord identity{record.ambient};
    identity.setName(record.ambientName);
    return identity == EntityRecord() ? nullptr : dynamic_cast<PRJAmbientP*>(find(identity, AttributeType::ambient));
  }
};

// Never defined, only used in `decltype`: the compiler finds the `Primitive` that a part derives
// from and reads the type code from its arguments.
template <class Part, class Base, uint32_t Type, auto Visit>
std::integral_constant<uint32_t, Type> codeOf(const Primitive<Part, Base, Type, Visit>*);

// The same for parts that are assemblies, which carry their code in `typeCode`.
template <class Part>
std::integral_constant<uint32_t, Part::typeCode> codeOf(const PRJAssembly*);

PartRecord named(PartRecord record, const char* name) {
  EntityRecord identity;
  // A null name counts as an empty one.
  identity.setName(name ? name : "");
  record.set(identity);
  return record;
}

// The record of a part also names the material that the part only has from the assembly around it. That stays so.
template <class Part, class A>
A* takenBy(const Part& part, A* named) {
  // Parts without an attached material of their own have nothing to inherit and skip the test.
  if constexpr (requires { part.getAttachedMaterial(); }) {
    const auto [present, isInherited] = part.getAttachmentFor(AttributeType::material);
    // Null keeps the part from getting as its own what it only inherits. If a record is read and
    // written back unchanged, the inherited material comes here as `named` and is held back, so
    // the part goes on following its assembly. A different material passes through and is
    // attached.
    if (isInherited && present == named) return nullptr;
  }
  return named;
}

// Everything that the row depends on is known at compile time, so its lambdas capture nothing. The
// order of `Named` is the order in which the attributes reach the constructor or `setFromRecord`.
template <class Part, class... Named>
constexpr PartType part() {
  using Record = decltype(std::declval<const Part&>().getRecord());
  constexpr uint32_t type = decltype(codeOf<Part>(std::declval<const Part*>()))::value;
  // Whether the class can be built in one step from both records and all attributes; if not,
  // `make` below builds it from the object record and then calls `setFromRecord`.
  constexpr bool takesAll =
      std::is_constructible_v<Part, const ObjectRecord&, const Record&, typename Named::Attribute*...>;
  return {.typeCode = type,
          .makeRecord =
              [](const char* name, const UnitSettings* units) {
                ObjectRecord object;
                // The defaults are read from a real object, which is thrown away afterwards. The
                // result of `geometryTypeOf` is used without a test, so each type with a `part`
                // row needs a geometry type too.
                const auto made = geometryTypeOf(type)->make(initGeometryRecord(object, type, name, nullptr, units));
                PartRecord record(type, static_cast<const Part&>(*made).getRecord());
                return named(std::move(record), name);
              },
          .make = [](const ObjectRecord& object, const PartRecord& typed,
                     const FindAttribute& find) -> std::unique_ptr<PRJTransfObj> {
            // The attributes are looked up by this copy, so by the names as they are after
            // `withOneLineNames`, not as the caller wrote them.
            const auto record = withOneLineNames(typed.get<Record>());
            if constexpr (takesAll) {
              return std::make_unique<Part>(object, record, Named::in(record, find)...);
            } else {
              // `takenBy` is not needed here, unlike in `set`: the new object has no assembly
              // around it yet from which it could inherit.
              auto made = std::make_unique<Part>(object);
              made->setFromRecord(record, Named::in(record, find)...);
              return made;
            }
          },
          .get = [](const PRJTransfObj& object,
                    PartRecord& typed) { typed = PartRecord(type, static_cast<const Part&>(object).getRecord()); },
          .set =
              [](PRJTransfObj& object, const PartRecord& typed, const FindAttribute& find) {
                const auto record = withOneLineNames(typed.get<Record>());
                auto& part = static_cast<Part&>(object);
                const auto set = [&] { return part.setFromRecord(record, takenBy(part, Named::in(record, find))...); };
                // Some classes return nothing from `setFromRecord`, which counts as success; the
                // answer of the others is passed on as a bool.
                if constexpr (std::is_void_v<decltype(set())>) {
                  set();
                  return true;
                } else {
                  return static_cast<bool>(set());
                }
              },
          .getLayout = RecordLayout::of<Record>};
}

// Gives an object of a board design the values of its record, and hangs on it the materials that the record names.
template <class Object, auto attach, auto... materials>
bool setDesign(PRJTransfObj& object, const PartRecord& typed, const FindAttribute& find) {
  auto& own = static_cast<Object&>(object);
  // A copy that can be changed, since the serials of the materials are rewritten in it below.
  auto record = withOneLineNames(typed.get<typename Object::Record>());
  // Rows without materials leave `attach` as nullptr, which could not be called; for them this
  // block is not compiled.
  if constexpr (sizeof...(materials) > 0) {
    const auto resolve = [&](EntityRecord& named) {  // to that which stands here for it
      // Only a valid serial starts a search; a name alone does not, unlike in `Names`.
      const bool isNamed = !ZYNSerial(named.serial).isInvalid();
      PRJProperty* const found = isNamed ? find(named, AttributeType::material) : nullptr;
      // The search may answer with a material of another serial. The record takes over that one,
      // so that it agrees with what is attached. If nothing is found, the serial stays and
      // `attach` gets null.
      if (found) named.serial = found->getSerial();
      return found;
    };
    (own.*attach)(resolve(record.*materials)...);
  }
  // Must follow the search, which has put the serials that were found into `record`.
  own.setFromEDARecord({typed.type, record});
  return true;
}

// What the object does not know in its record stays there as it was.
template <class Object>
void getDesign(const PRJTransfObj& object, PartRecord& typed) {
  // `typed` is not replaced as a whole, as `get` of `part` does it, but filled in over what the
  // caller has put there; so it must hold sensible values before the call.
  typed.type = object.getTypeCode();
  typed.set(object.getIdentity());
  static_cast<const Object&>(object).getRecord(typed);
}

// The type is a parameter of its own because `EDALayer` fills two rows. For `electricalVias` the
// row has a null `get`, so callers must test it before they call it.
template <class Object, uint32_t type = Object::typeCode, auto attach = nullptr, auto... materials>
constexpr PartType designPart() {
  return {.typeCode = type,
          .makeRecord =
              [](const char* name, const UnitSettings*) {
                Object object;
                // A default layer does not know which of its two types is meant, so this has to be
                // set before the record is read from it.
                if constexpr (std::is_same_v<Object, EDALayer>) object.kind = type == TypeCode::designLayer;
                PartRecord record;
                record.type = type;
                object.getRecord(record);
                return named(std::move(record), name);
              },
          .make = [](const ObjectRecord& object, const PartRecord& typed,
                     const FindAttribute& find) -> std::unique_ptr<PRJTransfObj> {
            auto made = std::make_unique<Object>(object);
            // Goes through the same function as `set`, so that a new object and a changed one
            // treat a record alike.
            setDesign<Object, attach, materials...>(*made, typed, find);
            return made;
          },
          .get = type == TypeCode::electricalVias ? nullptr : getDesign<Object>,
          .set = setDesign<Object, attach, materials...>,
          .getLayout = RecordLayout::of<typename Object::Record>};
}

// The order of the rows is free, as they are found by code, but that of the names within a row is
// not. The three materials of `GOPCB` have the same type, so exchanging two of them would still
// compile and mix them up.
constexpr PartType partTypes[] = {
    part<PRJWirePoint, Names<PRJTransientP, &WirePointRecord::transient>>(),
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
    part<GONetwork, Names<PRJMaterialP, &CompactComponentRecord::underfill>>(),
    part<SmartAssembly>(),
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
    designPart<EDABoard>(),
    designPart<EDALayerAssembly>(),
    designPart<EDAComponent>(),
    designPart<EDALayer, TypeCode::designLayer, &EDALayer::setDielectricMaterial,
               &EDALayerRecord::dielectricMaterial>(),
    designPart<EDALayer, TypeCode::designPowerLayer, &EDALayer::setDielectricMaterial,
               &EDALayerRecord::dielectricMaterial>(),
    designPart<EDAElectricalVia>(),
    designPart<EDAElectricalViasAssembly>(),
    designPart<EDAHeatsink>(),
    designPart<EDAThermalVia, TypeCode::thermalVia, &EDAThermalVia::setPlatingAndFillMaterials,
               &EDAThermalViaRecord::platingMaterial, &EDAThermalViaRecord::fillMaterial>(),
    designPart<EDACan>(),
    designPart<EDAPottingCompound>(),
    designPart<EDAFunctionalGroup>(),
    part<PRJQXNet>(),
};

}  // namespace

bool isFinite(const PartRecord& part) {
  const PartType* const type = findPartType(part.type);
  // A type without a row has no layout to check by and counts as finite; true therefore does not
  // mean that the type is known.
  return !type || isFinite(type->getLayout(), part.data());
}

std::span<const PartType> getPartTypes() { return partTypes; }

const PartType* findPartType(uint32_t typeCode) {
  static constexpr auto byCode = [] {
    std::array<const PartType*, 256> types{};
    // Runs at compile time, where `at` turns a code above 255 into a compile error. If two rows
    // had the same code, the later one would win without notice.
    for (const PartType& type : partTypes) types.at(type.typeCode) = &type;
    return types;
  }();
  // Type codes may come in with any value: 300 is stopped by the size, and a code below 256
  // without a row finds the null that its entry was filled with.
  return typeCode < byCode.size() ? byCode[typeCode] : nullptr;
}
