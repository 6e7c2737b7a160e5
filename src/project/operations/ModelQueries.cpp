/*
 * Searches the geometry tree and the attribute library, and tidies up what networks leave in the
 * model. The overloads of `collectObjects` empty the list first, while `collectObjectsOfType` adds
 * to it; several methods call the former with a filter for one type and then cast what they find
 * to its class.
 */
#include "project/operations/ModelQueries.h"

#include <algorithm>

#include "attributes/PRJEMSourceP.h"
#include "attributes/PRJMaterialP.h"
#include "data/TypeSet.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJWirePoint.h"
#include "smartparts/electronics/GOPCB.h"

void ModelQueries::collectObjectsOfType(FoundObjects& found, uint32_t type) const {
  const PRJGeometricModel& model = project.geometricModel;
  PRJAssembly* const tree = type == TypeCode::initialSubDomain ? model.getSystemAssembly() : model.getRootAssembly();
  if (tree) collectByType(found, *tree, type);
}

std::size_t ModelQueries::collectObjects(FoundObjects& found, const NameFilter& filter) const {
  return collectObjects(found, filter, {});
}

std::size_t ModelQueries::collectObjects(FoundObjects& found, const NameFilter& filter, const zynserial& parent) const {
  // Emptied before the lookup, so an unknown parent or one that is no container leaves an empty
  // list and the answer 0.
  FoundObjects().swap(found);
  PRJTransfObj* const object = findObject(parent);
  if (object && containers.contains(object->getTypeCode())) findByName(found, *object->asComposite(), filter);
  return found.size();
}

int32_t ModelQueries::getHighestWirePointNumber() const {
  FoundObjects points;
  collectObjects(points, {.pattern = {}, .substring = true, .type = TypeCode::wirePoint});
  int32_t highest = 0;
  for (const PRJTransfObj* const point : points) {
    const WirePointValues& values = static_cast<const PRJWirePoint*>(point)->values;
    // Points whose flag is 0 do not count: with numbers 3 and 7, and a 9 without the flag, the
    // answer is 7.
    if (values.flag != 0) highest = std::max(highest, values.getNumber());
  }
  return highest;
}

PRJMaterialP* ModelQueries::findMaterialByName(std::string_view name) const {
  return project.attributeLibrary.findByName<PRJMaterialP>(name);
}

bool ModelQueries::usesExternalSourceData() const {
  bool isUsed = false;
  for (PRJEMSourceP* const source : project.attributeLibrary.all<PRJEMSourceP>()) {
    if (source->updateName()) isUsed = true;  // all of them are asked
  }
  // Boards are asked even when a source has already said yes, since asking may also change them.
  FoundObjects boards;
  collectObjects(boards, {.pattern = {}, .substring = true, .type = TypeCode::board});
  for (PRJTransfObj* const board : boards) {
    if (static_cast<GOPCB*>(board)->updateLibraryLink()) isUsed = true;
  }
  return isUsed;
}

void ModelQueries::removeNonCombinedCellRegions() {
  FoundObjects networks;
  collectObjects(networks, {.pattern = {}, .substring = true, .type = TypeCode::networkAssembly});
  // Done before the test for the System assembly, so the networks are tidied without one too.
  for (PRJTransfObj* const network : networks) static_cast<PRJNetworkAssembly*>(network)->resolveNodeIndices();
  PRJAssembly* const system = project.geometricModel.getSystemAssembly();
  if (!system) return;
  // Gathered first, because removing a child while walking the list of children would upset the
  // loop.
  std::vector<PRJTransfObj*> regions;
  for (const auto& child : system->userChildren()) {
    const bool isLeft = child->getTypeCode() == TypeCode::regionCuboid && child->hasName("Non Combined Cell Region");
    if (isLeft) regions.push_back(child.get());
  }
  for (PRJTransfObj* const region : regions) system->removeChild(*region);
}
