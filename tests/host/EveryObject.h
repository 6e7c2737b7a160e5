// Objects of every type that there is, also of those that no user can make, each where the first object stands that can
// contain it.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <deque>
#include <iterator>
#include <vector>

#include "model/GeometrySearch.h"
#include "model/PRJComposite.h"
#include "project/Project.h"
#include "project/operations/GeometryTypes.h"

inline std::vector<PRJTransfObj*> objectsOf(Project& project) {
  std::vector<PRJTransfObj*> objects = withContent(*project.geometricModel.getRootAssembly());
  std::ranges::copy(withContent(*project.geometricModel.getSystemAssembly()), std::back_inserter(objects));
  return objects;
}

// Below `around` where that can be. Told of each object before the next one is made. The domain is there already.
template <class Use>
void makeEveryObject(Project& project, PRJTransfObj& around, Use use) {
  std::deque<const GeometryType*> types;
  for (const GeometryType& type : geometryTypes()) {
    if (type.typeCode != TypeCode::overallDomain) types.push_back(&type);
  }
  for (std::size_t turns = 10 * types.size(); !types.empty(); --turns) {
    const GeometryType& type = *types.front();
    ASSERT_GT(turns, 0u) << type.defaultName;
    types.pop_front();
    std::vector<PRJTransfObj*> places = withContent(around);
    std::ranges::copy(objectsOf(project), std::back_inserter(places));
    const bool isOfSystem = type.typeCode == TypeCode::initialSubDomain;
    const auto place = std::ranges::find_if(places, [&](PRJTransfObj* each) {
      return isOfSystem ? each == project.geometricModel.getSystemAssembly()
                        : each->asComposite() && each->canContainType(type.typeCode);
    });
    if (place == places.end()) {  // what contains it comes later
      types.push_back(&type);
      continue;
    }
    ObjectRecord record;
    initGeometryRecord(record, type.typeCode, type.defaultName);
    use(*(*place)->asComposite()->addChild(type.make(record)));
  }
}
