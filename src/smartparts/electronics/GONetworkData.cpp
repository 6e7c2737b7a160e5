// How a package shows its values in a data set and takes them back. Junctions and links: GONetworkTables.cpp.
#include <limits>

#include "attributes/PRJMaterialP.h"
#include "data/DataChangeRecord.h"
#include "datasets/CompactComponentDataSet.h"
#include "datasets/EDAComponentDataSet.h"
#include "smartparts/electronics/GONetwork.h"
#include "smartparts/electronics/Package.h"

using zyndata::Access;
using zyndata::Change;
using zyndata::CompactComponentDataSet;
using zyndata::EDAComponentDataSet;
using zyndata::RowDifference;

namespace {

// All that undo needs of what settings have changed beside themselves.
struct PackageChange {
  // Copied whole, since a switch of model or leads changes more than the field that was edited,
  // and undo puts it all back in one assignment.
  CompactComponentRecord record;
  // Made from the rows before and after the change. From the rows that stand when undo comes,
  // takeBack makes the earlier ones again.
  RowDifference<NetworkJunctionSpec> junctions;
  RowDifference<NetworkLinkSpec> links;
  // A link that still lacks a node has no place in the tables, so it is kept by itself. Empty when
  // none was begun.
  std::optional<NetworkLink> begun;
};

}  // namespace

// Filling

void GONetwork::fillDataSet(zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<CompactComponentDataSet*>(&all)) {
    const std::size_t nodes = getNodeIds().size();
    std::vector<IndexedValue> powers;
    getJunctionPowers(powers);
    set->modelData.setJunctionPowers(powers, *this);
    // The second number counts the pairs of nodes: 5 nodes give 5 * 4 / 2 = 10. Without nodes the
    // unsigned nodes - 1 wraps round, but times 0 it is still 0.
    set->networkData.generalResistanceTable.setNetwork(*this, nodes * (nodes - 1) / 2);
    set->networkData.generalResistanceTable.fill(listLinks());
    auto& displayed = set->modelData.displayedJunction;
    // The stored junction passes through findDisplayed here as it does in exchange, so filling and
    // exchanging give the same number.
    displayed.setNode(this, static_cast<uint64_t>(findDisplayed(record_.displayedJunction)), NetworkLink::noNode,
                      displayed.propertyId);
  }
  BoardComponentBody::fillDataSet(all);
}

namespace {

// The layers of the model that is in force by now. Those of the other one come back with `previousPackage`.
void exchangeBody(zyndata::Exchange& x, zyndata::CompactComponentGeometryData& body, CompactComponentRecord& r) {
  // Read from the record, so exchange must have dealt with modelType before it calls this.
  // Otherwise a thickness that is edited along with the model would land in the field of the old
  // model.
  const bool isGeneral = r.modelType != 0;
  x(body.bodyLengthX0, r.bodyLengthX0, Change::geometry);
  x(body.bodyWidthY0, r.bodyWidthY0, Change::geometry);
  x(body.topLayerThicknessZ0, isGeneral ? r.topLayerThicknessZ0 : r.twoResistorTopThicknessZ0, Change::geometry);
  x(body.middleLayerThicknessZ0, r.middleLayerThicknessZ0, Change::geometry);
  x(body.bottomLayerThicknessZ0, isGeneral ? r.bottomLayerThicknessZ0 : r.twoResistorBottomThicknessZ0,
    Change::geometry);
  // With a getter alone nothing is written back: the total comes from a Package made of the record
  // at that moment.
  x(body.totalBodyThicknessZ0, Access{[&r] { return Package(r).body.z; }});
  x(body.topCoreLengthX0, r.topCoreLengthX0, Change::geometry);
  x(body.topCoreWidthY0, r.topCoreWidthY0, Change::geometry);
  x(body.bottomCoreLengthX0, r.bottomCoreLengthX0, Change::geometry);
  x(body.bottomCoreWidthY0, r.bottomCoreWidthY0, Change::geometry);
}

// Balls and leads share fields: the last one that was changed wins.
void exchangeBalls(zyndata::Exchange& x, zyndata::CompactComponentBallsPinsData& balls, CompactComponentRecord& r) {
  x(balls.ballPinsCoverage, r.ballPinsCoverage, Change::geometry);
  x(balls.numberOfSideNodes, r.numberOfSideNodes, Change::geometry);
  x(balls.standoffAreaInnerBallsPins, r.standoffAreaInnerBallsPins, Change::geometry);
  x(balls.standoffAreaOuterBallsPins, r.standoffAreaOuterBallsPins, Change::geometry);
  x(balls.interconnectInnerBallsPins, r.firstInterconnectResistance, Change::parameter);
  x(balls.interconnectOuterBallsPins, r.secondInterconnectResistance, Change::parameter);
  // The same record field as for the inner balls. Should both change in one edit, to 2 and to 3,
  // the total is dealt with later and the field ends at 3.
  x(balls.interconnectTotalBallsPins, r.firstInterconnectResistance, Change::parameter);
  x(balls.calculationFactor, r.calculationFactor, Change::parameter);
}

// Called after exchangeBalls, so for the side nodes, the calculation factor and both interconnect
// resistances a changed lead value overrides a changed ball value.
void exchangeLeads(zyndata::Exchange& x, zyndata::CompactComponentLeadsData& leads, CompactComponentRecord& r) {
  x(leads.leadsInterconnect, r.leadsInterconnect, Change::geometry);
  x(leads.numberOfLeadsNodes, r.numberOfLeadsNodes, Change::geometry);
  x(leads.numberOfSideNodes, r.numberOfSideNodes, Change::geometry);
  x(leads.xoExtent, r.xoExtent, Change::geometry);
  x(leads.yoExtent, r.yoExtent, Change::geometry);
  x(leads.leadsAlongXo, r.firstInterconnectResistance, Change::parameter);
  x(leads.leadsAlongYo, r.secondInterconnectResistance, Change::parameter);
  x(leads.leadsResistance, r.firstInterconnectResistance, Change::geometry);
  x(leads.calculationFactor, r.calculationFactor, Change::parameter);
}

}  // namespace

// Pairs fields of the sheet with their places in the package. The order matters where two fields
// share a place or where one decides about another. The tables of junctions and links are not
// paired here, as applyDataSet takes them over afterwards.
void GONetwork::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<CompactComponentDataSet*>(&all)) {
    CompactComponentRecord& r = record_;
    x(set->constructionLengthUnit, r.constructionLengthUnit, Change::parameter);
    x(set->resistanceUnit, r.resistanceUnit, Change::parameter);
    x(set->powerUnit, r.powerUnit, Change::parameter);
    x(set->areaUnit, r.areaUnit, Change::parameter);

    zyndata::CompactComponentModelData& model = set->modelData;
    x(model.packageType, r.packageType, Change::geometry);
    x(model.topStyle, r.topStyle, Change::geometry);
    x(model.modelType, r.modelType, Change::geometry);
    x(model.radiationOn, r.radiationOn, Change::parameter);
    // This power lies in the junction tables and not in the record, hence the two functions in
    // place of a field.
    x(model.junctionPower,
      Access{[this] { return getJunctionAt(0).power; }, [this](float power) { setSingleJunctionPower(power); }},
      Change::power, Change::parameter);
    x(model.standoffThickness, r.standoffThickness, Change::parameter);
    x(model.underfillMaterial,
      Access{[this]() -> Interface::IProperty* { return getUnderfill(); },
             [&](Interface::IProperty* chosen) { attachToPiece(model.underfillMaterial, chosen, "material", "fill"); }},
      Change::parameter);
    x(model.displayedJunction,
      Access{[this] { return static_cast<uint64_t>(findDisplayed(record_.displayedJunction)); },
             [&r](uint64_t junction) {
               // The sheet counts in 64 bits, the record in 32 with a sign. The cast would turn
               // 3000000000 into another number, so that is refused with false and the record
               // keeps its junction.
               const bool isKnown = junction <= std::numeric_limits<int32_t>::max();
               if (isKnown) r.displayedJunction = static_cast<int32_t>(junction);
               return isKnown;
             }},
      Change::parameter);

    exchangeBody(x, set->geometryData, r);
    exchangeBalls(x, set->ballsPinsData, r);
    exchangeLeads(x, set->leadsData, r);
    x(set->networkData.twoRResistanceTable.top(), r.junctionToCaseResistance, Change::parameter);
    x(set->networkData.twoRResistanceTable.bottom(), r.junctionToBoardResistance, Change::parameter);
  }
  BoardComponentBody::exchange(x, all);
}

// Applying

void GONetwork::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<CompactComponentDataSet*>(&next);
  auto* const old = dynamic_cast<CompactComponentDataSet*>(&previous);
  // Unless both sets are those of a package there are no tables to take over, and the base class
  // does it all.
  if (!now || !old) return BoardComponentBody::applyDataSet(next, previous, record);

  // Copied before the base class and the steps below change the package: the comparisons, the
  // messages to the host and the stored undo all draw on it.
  const Content before{record_, tables_, begunLink_};
  const std::vector<uint64_t> nodesBefore = getNodeIds();
  BoardComponentBody::applyDataSet(next, previous, record);
  // The pointer form of any_cast gives null when nothing or something else is stored, so an
  // ordinary edit goes to the other branch. With a stored PackageChange the record is assigned
  // after the base class has run, and so overrides what came from the fields.
  if (const auto* const kept = std::any_cast<PackageChange>(&now->modelData.previousPackage.value)) {
    std::vector<NetworkJunctionSpec> junctions = getJunctions();
    std::vector<NetworkLinkSpec> links = getLinks();
    kept->junctions.takeBack(junctions);
    kept->links.takeBack(links);
    tables_.setContent(std::move(junctions), std::move(links));
    record_ = kept->record;
    begunLink_ = kept->begun;
  } else {
    // Junctions go first, as takeLinks starts from the links that are listed once the junctions
    // have changed.
    takeJunctions(*now);
    takeLinks(*now);
    if (!now->holdsPrevious) dropWhatIsGone(before, nodesBefore, now->isCompactAllModified());
  }

  const bool hasOtherTables = tables_ != before.tables || begunLink_ != before.begun;
  if (hasOtherTables) {
    record.mark(Change::power);
    record.mark(Change::parameter);  // by itself: links can make the package impossible
  }
  // A switch of model or leads is reason enough without other tables: the thickness fields then
  // stand for other record fields, and dropWhatIsGone may have lowered leadsInterconnect by
  // itself.
  if (hasOtherTables || record_.modelType != before.record.modelType ||
      record_.leadsInterconnect != before.record.leadsInterconnect) {
    // Goes into the set of previous values. When that set is applied in its turn, the any_cast
    // above finds it.
    old->modelData.previousPackage.setStoredValue(PackageChange{before.record,
                                                                {before.tables.getNodes(), getJunctions()},
                                                                {before.tables.getLinks(), getLinks()},
                                                                before.begun});
  }
  tellChanges(before, *now);
  rebuildLater();
}

// As the body of a board component, whose sheet shows the two resistances

void GONetwork::fillEDAComponentData(zyndata::GenObjSizeDataSet& all) {
  BoardComponentBody::fillEDAComponentData(all);
  auto* const set = dynamic_cast<EDAComponentDataSet*>(&all);
  if (!set) return;
  set->isBodyGeneral = record_.modelType != 0;
  set->resistanceUnit.initValue(record_.resistanceUnit);
  set->junctionToCaseResistance.initValue(record_.junctionToCaseResistance);
  set->junctionToBoardResistance.initValue(record_.junctionToBoardResistance);
}

void GONetwork::applyEDAComponentData(zyndata::GenObjSizeDataSet& next, zyndata::GenObjSizeDataSet& previous,
                                      zyndata::DataChangeRecord& record) {
  BoardComponentBody::applyEDAComponentData(next, previous, record);
  auto* const now = dynamic_cast<EDAComponentDataSet*>(&next);
  auto* const old = dynamic_cast<EDAComponentDataSet*>(&previous);
  if (!now || !old) return;
  // The old value is copied before take overwrites the field, and goes to the previous set only if
  // take reports a change. Without one, nothing is kept or marked. A change of unit is marked
  // apart from a change of value.
  const auto exchangeOne = [&record](const auto& setting, auto& before, auto& field) {
    const auto held = field;
    if (!zyndata::take(setting, field)) return;
    zyndata::keep(before, held);
    setting.valueType == zyndata::ValueType::unit ? record.markUnit() : record.mark(Change::parameter);
  };
  exchangeOne(now->resistanceUnit, old->resistanceUnit, record_.resistanceUnit);
  exchangeOne(now->junctionToCaseResistance, old->junctionToCaseResistance, record_.junctionToCaseResistance);
  exchangeOne(now->junctionToBoardResistance, old->junctionToBoardResistance, record_.junctionToBoardResistance);
  rebuildLater();
}
