/*
 * Maps the type code of a geometry object, or its number in scripts, to the functions that make
 * the object and its data set. One constant table holds the rows; the lookups at the end search it
 * from the top and answer null when no row fits. The rows hold plain function pointers, so the
 * small templates and functions before the table bring constructors with differing arguments to
 * one signature. A caller first finds the row, then calls through it, and uses `makeFromFile` only
 * where it is set. There is no state that changes.
 */
#include "project/operations/GeometryTypes.h"

#include <algorithm>

#include "attributes/TypicalMaterials.h"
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
#include "board/PRJQXNetLayer.h"
#include "datasets/CompactComponentDataSet.h"
#include "datasets/ControllerDataSet.h"
#include "datasets/DieDataSet.h"
#include "datasets/EDABoardDataSet.h"
#include "datasets/EDAComponentDataSet.h"
#include "datasets/EDALayerAssemblyDataSet.h"
#include "datasets/EnclosureDataSet.h"
#include "datasets/FanDataSet.h"
#include "datasets/FixedFlowDataSet.h"
#include "datasets/HoleDataSet.h"
#include "datasets/HoledCuboidDataSet.h"
#include "datasets/InitialSubDomainDataSet.h"
#include "datasets/MonitorArrayDataSet.h"
#include "datasets/NetworkAssemblyDataSet.h"
#include "datasets/OpeningDataSet.h"
#include "datasets/PCBComponentDataSet.h"
#include "datasets/PCBDataSet.h"
#include "datasets/PerforatedPlateDataSet.h"
#include "datasets/RecirculationDataSet.h"
#include "datasets/ResistanceObjectDataSet.h"
#include "datasets/SlopingBlockDataSet.h"
#include "datasets/SourceCuboidDataSet.h"
#include "datasets/SquareDiffuserDataSet.h"
#include "datasets/TECDataSet.h"
#include "geometry/PRJController.h"
#include "geometry/PRJCutOut.h"
#include "geometry/PRJHeatPipe.h"
#include "geometry/PRJInitialSubDomain.h"
#include "geometry/PRJMonitorPoint.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkCuboid.h"
#include "geometry/PRJNetworkNode.h"
#include "geometry/PRJOverAll.h"
#include "geometry/PRJRegionCuboid.h"
#include "geometry/PRJRegionRectangle.h"
#include "geometry/PRJResistanceCuboid.h"
#include "geometry/PRJSolidCuboid.h"
#include "geometry/PRJSolidInvertedTet.h"
#include "geometry/PRJSolidPrism.h"
#include "geometry/PRJSolidTet.h"
#include "geometry/PRJSourceCuboid.h"
#include "geometry/PRJWirePoint.h"
#include "hostdata/CutoutDataSet.h"
#include "hostdata/CylinderDataSet.h"
#include "hostdata/EDACanDataSet.h"
#include "hostdata/EDAFunctionalGroupDataSet.h"
#include "hostdata/EDAHeatsinkDataSet.h"
#include "hostdata/EDALayerDataSet.h"
#include "hostdata/EDAPottingCompoundDataSet.h"
#include "hostdata/EDAThermalViaDataSet.h"
#include "hostdata/HeatPipeDataSet.h"
#include "hostdata/HeatSinkDataSet.h"
#include "hostdata/NetworkNodeDataSet.h"
#include "hostdata/PowerMapDataSet.h"
#include "hostdata/RackDataSet.h"
#include "model/PRJAssembly.h"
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
#include "zyncoreinterface/InterfaceTypes.h"

namespace {

using zyncoreinterface::noInterfaceType;
using zyndata::AttributeResolver;
using zyndata::LocationDataSet;

// For classes whose constructor needs no record of the part. Each type in `More` adds its `value`
// as a further argument, so `make<PRJRegionCuboid, MadeByTheUser>` calls the constructor with the
// record and 1.
template <class Object, class... More>
std::unique_ptr<PRJTransfObj> make(const ObjectRecord& record) {
  // With an empty `More` the expansion vanishes, comma included, and the record is the sole
  // argument.
  return std::make_unique<Object>(record, More::value...);
}

// A part with a size of its own, which it takes from the record of the object.
template <class Part, auto init>
std::unique_ptr<PRJTransfObj> makeSized(const ObjectRecord& object) {
  typename Part::Record record;
  // `init` is a template constant, not an argument, so the finished function still fits the
  // pointer in the row. It gets the name and the size from the object.
  init(record, object.identity.name, nullptr, object.size);
  // The field for the unit has one of two names, and the compiler picks the branch by whether
  // `lengthUnit` exists. A record with neither name does not compile, and one with both would get
  // only `lengthUnit`.
  if constexpr (requires { record.lengthUnit; }) {
    // Set after `init`, so whatever `init` wrote there gives way to the unit of the object.
    record.lengthUnit = object.state.lengthUnit;
  } else {
    record.constructionLengthUnit = object.state.lengthUnit;
  }
  return std::make_unique<Part>(object, record);
}

// Only the name is passed to `initWireRecord`; the size of the object plays no part in filling the
// record.
std::unique_ptr<PRJTransfObj> makeWire(const ObjectRecord& object) {
  WireRecord record;
  return std::make_unique<GOWire>(object, initWireRecord(record, object.identity.name));
}

// A new wire point starts from the default values of `WirePointRecord`; what the caller decides is
// in `object` alone.
std::unique_ptr<PRJTransfObj> makeWirePoint(const ObjectRecord& object) {
  return std::make_unique<PRJWirePoint>(object, WirePointRecord());
}

// Rows whose type needs no data set of its own name `LocationDataSet` itself, so the pointer in
// the row is set for them too.
template <class Set>
std::unique_ptr<LocationDataSet> makeDataSet(AttributeResolver* resolver) {
  return std::make_unique<Set>(resolver);
}

// A part whose size has a unit of its own, which starts as that of its place.
template <class Part, class Record, auto unit>
std::unique_ptr<PRJTransfObj> makeWithUnit(const ObjectRecord& object) {
  // Fields other than the unit keep the defaults of the record: the size in `object` is not copied
  // into it here, unlike in `makeSized`.
  Record record;
  // `unit` is a pointer to a member, because the field has a different name in each record:
  // `constructionLengthUnit` for a hole, `sizeLengthUnit` for a block with holes.
  record.*unit = object.state.lengthUnit;
  return std::make_unique<Part>(object, record);
}

// An enclosure does not fit `makeSized`, since `newEnclosureRecord` returns a new record from the
// size alone instead of filling one that it is given.
std::unique_ptr<PRJTransfObj> makeEnclosure(const ObjectRecord& object) {
  EnclosureRecord record = newEnclosureRecord(object.size);
  // `newEnclosureRecord` sees only the size, so the unit has to be added here before the part is
  // made.
  record.lengthUnit = object.state.lengthUnit;
  return std::make_unique<GOEnclosure>(object, record);
}

std::unique_ptr<PRJTransfObj> makeNet(const ObjectRecord& object) {  // without a map
  // The net's own record takes nothing but the identity, so both records name the same entity.
  return std::make_unique<PRJQXNet>(object, QXNetRecord{object.identity});
}

// Stands in the row of the net as `makeFromFile`, the only row that sets it. An exception from the
// import passes through to the caller, as nothing here catches it.
std::unique_ptr<PRJTransfObj> importNet(const ObjectRecord& object, const std::string& file,
                                        const std::string& projectDirectory) {
  return PRJQXNet::import(object, file, projectDirectory);
}

using MadeByTheUser = std::integral_constant<uint32_t, 1>;
using Group = StartingAttachments::Group;

// The order counts where a number occurs twice: 43 belongs to both `designPowerLayer` and
// `designLayer`, and a search by interface type finds the first, so swapping the two rows changes
// the answer for 43. Default names are no keys either: "Region" and "Layer" each occur twice. A
// row that gives no attachments starts its objects with none; the board, the component, the die,
// the thermoelectric cooler and the heat sink name theirs. The net passes empty braces only to
// reach the member after them. Four rows have `noInterfaceType` and can be found by type code
// only.
constexpr GeometryType types[] = {
    {TypeCode::assembly, 1, "Assembly", make<PRJAssembly>, makeDataSet<LocationDataSet>},
    {TypeCode::smartAssembly, 39, "Smart Assembly", make<SmartAssembly>, makeDataSet<LocationDataSet>},
    {TypeCode::solidCuboid, 3, "Block", make<PRJSolidCuboid>, makeDataSet<LocationDataSet>},
    {TypeCode::resistanceCuboid, 7, "Resistance", make<PRJResistanceCuboid>,
     makeDataSet<zyndata::ResistanceObjectDataSet>},
    {TypeCode::sourceCuboid, 8, "Source", make<PRJSourceCuboid>, makeDataSet<zyndata::SourceCuboidDataSet>},
    {TypeCode::regionCuboid, 9, "Region", make<PRJRegionCuboid, MadeByTheUser>, makeDataSet<LocationDataSet>},
    {TypeCode::cutOut, 10, "Cutout", make<PRJCutOut>, makeDataSet<zyndata::CutoutDataSet>},
    {TypeCode::hole, 11, "Hole", makeWithUnit<PRJHole, HoleRecord, &HoleRecord::constructionLengthUnit>,
     makeDataSet<zyndata::HoleDataSet>},
    {TypeCode::blockWithHoles, 23, "Block With Holes",
     makeWithUnit<GOBlockWithHoles, BlockWithHolesRecord, &BlockWithHolesRecord::sizeLengthUnit>,
     makeDataSet<zyndata::HoledCuboidDataSet>},
    {TypeCode::enclosure, 22, "Enclosure", makeEnclosure, makeDataSet<zyndata::EnclosureDataSet>},
    {TypeCode::networkCuboid, 12, "Network Cuboid", make<PRJNetworkCuboid>, makeDataSet<LocationDataSet>},
    {TypeCode::solidPrism, 4, "Prism", make<PRJSolidPrism>, makeDataSet<LocationDataSet>},
    {TypeCode::solidTet, 5, "Tetrahedron", make<PRJSolidTet>, makeDataSet<LocationDataSet>},
    {TypeCode::solidInvertedTet, 6, "Inverted Tetrahedron", make<PRJSolidInvertedTet>, makeDataSet<LocationDataSet>},
    {TypeCode::monitorPoint, 2, "Monitor Point", make<PRJMonitorPoint>, makeDataSet<LocationDataSet>},
    {TypeCode::supply, 30, "Supply", make<GOSupplyRectangle>, makeDataSet<zyndata::SupplyDataSet>},
    {TypeCode::extract, 31, "Extract", make<GOExtractRectangle>, makeDataSet<zyndata::ExtractDataSet>},
    {TypeCode::board,
     19,
     "PCB",
     makeSized<GOPCB, initBoardRecord>,
     makeDataSet<zyndata::PCBDataSet>,
     {.thermal = true, .group = Group::own}},
    {TypeCode::component,
     20,
     "Component",
     make<GOComponent>,
     makeDataSet<zyndata::PCBComponentDataSet>,
     {.group = Group::ofBoard}},
    {TypeCode::networkPart, 29, "Compact Component", makeSized<GONetwork, initCompactComponentRecord>,
     makeDataSet<zyndata::CompactComponentDataSet>},
    {TypeCode::die, 34, "Die", make<GODie>, makeDataSet<zyndata::DieDataSet>, {.material = initSiliconPureRecords}},
    {TypeCode::thermoElectricCooler,
     35,
     "TEC",
     make<GOTEC>,
     makeDataSet<zyndata::TECDataSet>,
     {.material = initAluminaTypicalRecords}},
    {TypeCode::cylinder, 17, "Cylinder", makeSized<GOCylinder, initCylinderRecord>,
     makeDataSet<zyndata::CylinderDataSet>},
    {TypeCode::heatSink,
     18,
     "Heat Sink",
     makeSized<GOHeatSink, initHeatSinkRecord>,
     makeDataSet<zyndata::HeatSinkDataSet>,
     {.thermal = true}},
    {TypeCode::slopingPlatePart, 21, "Sloping Block", makeSized<GOSlopingPlate, initSlopingPlateRecord>,
     makeDataSet<zyndata::SlopingBlockDataSet>},
    {TypeCode::fixedFlow, 26, "Fixed Flow", make<GOFixedFlow>, makeDataSet<zyndata::FixedFlowDataSet>},
    {TypeCode::squareDiffuser, 27, "Square Diffuser", make<GOSquareDiffuser>,
     makeDataSet<zyndata::SquareDiffuserDataSet>},
    {TypeCode::perforatedPlate, 28, "Perforated Plate", make<GOPerforatedPlate>,
     makeDataSet<zyndata::PerforatedPlateDataSet>},
    {TypeCode::fan, 24, "Fan", makeSized<GOFan, initFanRecord>, makeDataSet<zyndata::FanDataSet>},
    {TypeCode::monitorArray, 32, "Monitor Array", makeSized<GOMonitorArray, initMonitorArrayRecord>,
     makeDataSet<zyndata::MonitorArrayDataSet>},
    {TypeCode::wire, 33, "Wire", makeWire, makeDataSet<LocationDataSet>},
    {TypeCode::wirePoint, noInterfaceType, "Wire Point", makeWirePoint, makeDataSet<LocationDataSet>},
    {TypeCode::rack, 37, "Rack", make<GORack>, makeDataSet<zyndata::RackDataSet>},
    {TypeCode::coolingUnit, 36, "Cooling Unit", make<GOCRACUnit>, makeDataSet<zyndata::CoolerDataSet>},
    {TypeCode::recirculationDevice, 25, "Recirculation Device", make<GORecircDev>,
     makeDataSet<zyndata::RecirculationDataSet>},
    {TypeCode::overallDomain, noInterfaceType, "Domain", make<PRJOverAll>, makeDataSet<zyndata::CutoutDataSet>},
    {TypeCode::initialSubDomain, noInterfaceType, "Initial Sub-Domain", make<PRJInitialSubDomain>,
     makeDataSet<zyndata::InitialSubDomainDataSet>},
    {TypeCode::regionRectangle, noInterfaceType, "Region", make<PRJRegionRectangle, MadeByTheUser>,
     makeDataSet<LocationDataSet>},
    {TypeCode::networkNode, 13, "Network Node", make<PRJNetworkNode>, makeDataSet<zyndata::NetworkNodeDataSet>},
    {TypeCode::networkAssembly, 14, "Network Assembly", make<PRJNetworkAssembly>,
     makeDataSet<zyndata::NetworkAssemblyDataSet>},
    {TypeCode::heatPipe, 15, "Heat Pipe", make<PRJHeatPipe>, makeDataSet<zyndata::HeatPipeDataSet>},
    {TypeCode::controller, 16, "Controller", make<PRJController>, makeDataSet<zyndata::ControllerDataSet>},
    {TypeCode::designBoard, 41, "Board", make<EDABoard>, makeDataSet<zyndata::EDABoardDataSet>},
    {TypeCode::designLayers, 42, "Layers", make<EDALayerAssembly>, makeDataSet<zyndata::EDALayerAssemblyDataSet>},
    {TypeCode::designPowerLayer, 43, "Layer", make<EDALayer>, makeDataSet<zyndata::EDALayerDataSet>},
    {TypeCode::designLayer, 43, "Layer", make<EDALayer>, makeDataSet<zyndata::EDALayerDataSet>},
    {TypeCode::electricalVias, 44, "Electrical Vias", make<EDAElectricalViasAssembly>, makeDataSet<LocationDataSet>},
    {TypeCode::electricalVia, 45, "Electrical Via", make<EDAElectricalVia>, makeDataSet<LocationDataSet>},
    {TypeCode::designComponent, 46, "Board Component", make<EDAComponent>, makeDataSet<zyndata::EDAComponentDataSet>},
    {TypeCode::designHeatSink, 47, "Board Heat Sink", make<EDAHeatsink>, makeDataSet<zyndata::EDAHeatsinkDataSet>},
    {TypeCode::thermalVia, 48, "Thermal Via", make<EDAThermalVia>, makeDataSet<zyndata::EDAThermalViaDataSet>},
    {TypeCode::designCan, 49, "Can", make<EDACan>, makeDataSet<zyndata::EDACanDataSet>},
    {TypeCode::pottingCompound, 50, "Potting Compound", make<EDAPottingCompound>,
     makeDataSet<zyndata::EDAPottingCompoundDataSet>},
    {TypeCode::functionalGroup, 51, "Functional Group", make<EDAFunctionalGroup>,
     makeDataSet<zyndata::EDAFunctionalGroupDataSet>},
    {TypeCode::net, 52, "Net", makeNet, makeDataSet<zyndata::PowerMapDataSet>, {}, importNet},
    {TypeCode::netLayer, 53, "Net Layer", make<PRJQXNetLayer>, makeDataSet<LocationDataSet>},
    {TypeCode::netVias, 54, "Net Vias", make<PRJQXNetVias>, makeDataSet<LocationDataSet>},
};

// Serves both lookups: `code` says which member to compare and acts as the projection of the
// search. Both members must therefore have the type `uint32_t`.
const GeometryType* find(uint32_t GeometryType::*code, uint32_t value) {
  // A linear search from the first row, so of rows with equal values the earliest wins.
  const auto* const row = std::ranges::find(types, value, code);
  return row == std::end(types) ? nullptr : row;
}

}  // namespace

// The span points into the constant table, which lives as long as the program, so callers may keep
// it and the addresses of its rows.
std::span<const GeometryType> geometryTypes() { return types; }

const GeometryType* geometryTypeOf(uint32_t typeCode) { return find(&GeometryType::typeCode, typeCode); }

const GeometryType* geometryTypeOfInterface(unsigned type) {
  // Without this test `noInterfaceType` would match the first row that has it, the wire point, and
  // the caller would get a type that scripts cannot make.
  return type == noInterfaceType ? nullptr : find(&GeometryType::interfaceType, type);
}
