/*
 * Finds what an object has that a new one of its type has not. A plain project of its own serves
 * to make one sample for each type, whose data set is kept and compared with the sheets of the
 * objects that are asked about. Walls have samples apart from other blocks with holes.
 */
#include "OwnSettings.h"

#include <algorithm>

#include "project/operations/GeometryTypes.h"
#include "project/operations/ObjectFactory.h"
#include "smartparts/GOBlockWithHoles.h"

// The walls of an enclosure are blocks with holes that begin otherwise.
const zyndata::DataSet* OwnSettings::usualFor(uint32_t typeCode, bool isWall) {
  // The entry is made before it is known whether the type can be made. For one that cannot, the
  // null set stays in the map and answers later calls as well. References into a map survive
  // further insertions.
  const auto [known, isNew] = usual_.try_emplace({typeCode, isWall});
  const GeometryType* const type = geometryTypeOf(isWall ? TypeCode::enclosure : typeCode);
  if (!isNew || !type) return known->second.set.get();
  ObjectRecord record;
  initGeometryRecord(record, type->typeCode, type->defaultName, nullptr, &plain_.project.getUnitSettings());
  std::unique_ptr<PRJTransfObj>& object = known->second.object;
  // The map keeps the object as long as its set, which can still ask it for names. The set is
  // declared after the object and so is destroyed before it.
  object = type->make(record);
  ObjectFactory(plain_.project).furnish(*object, *plain_.project.geometricModel.getRootAssembly());
  // A wall cannot be made alone: a whole enclosure is built, and its first child stands for all
  // walls.
  PRJTransfObj& shown = isWall ? *object->asComposite()->userChildren().front() : *object;
  if (shown.asComposite()) shown.asComposite()->children();  // some settings follow from what a part has built
  // Uses the type that was asked for, not the enclosure's, so that a wall is read with the sheet
  // of a block.
  auto set = geometryTypeOf(typeCode)->makeDataSet(plain_.getGuiProjectInterfaceManager().getAttributeNotifier());
  shown.fillDataSet(*set);
  return (known->second.set = std::move(set)).get();
}

std::vector<std::string> OwnSettings::of(const PRJTransfObj& object, const Sheets& sheets, const Project& project,
                                         const IsTold& isTold) {
  constexpr std::string_view common[] = {"name",         "deActivate",
                                         "hide",         "visualizationState",
                                         "transparency", "specifiedTransparency",
                                         "positionX",    "positionY",
                                         "positionZ",    "sizeX",
                                         "sizeY",        "sizeZ"};
  const zyndata::DataSet* const usual = usualFor(object.getTypeCode(), isWall(object));
  // There is no sample to compare with, so nothing is told.
  if (!usual) return {};
  return describeChanges(sheets, *usual, project, [&](const zyndata::Property& setting) {
    return std::ranges::find(common, setting.key.name) != std::end(common) || isTold(setting);
  });
}
