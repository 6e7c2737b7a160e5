/*
 * Walks an object with its content and hands the key times of the transients found on thermal
 * attributes, sources and fans to the grid list, all through the private add.
 */
#include "gridding/TransientTimeGridVisitor.h"

#include "attributes/PRJSourceP.h"
#include "attributes/PRJThermalP.h"
#include "geometry/PRJSourceCuboid.h"
#include "gridding/KeyTimes.h"
#include "model/GeometrySearch.h"
#include "smartparts/GOFan.h"

// Callers pass on what they find, so a null transient is passed over here, as are objects that are
// not effectively active.
void TransientTimeGridVisitor::add(PRJTransfObj& object, const PRJTransientP* transient) {
  if (transient && object.isEffectivelyActive()) insertKeyTimes(steps_, object, keyTimesOf(*transient));
}

void TransientTimeGridVisitor::visit(PRJTransfObj& root) {
  for (PRJTransfObj* const object : withContent(root)) {
    if (const auto* const heat = object->getAttributeAs<PRJThermalP>(AttributeType::thermal)) {
      add(*object, heat->getTransient());
    }
    if (auto* const cuboid = dynamic_cast<PRJSourceCuboid*>(object)) addSource(*cuboid);
    // Not an alternative to the checks above: a fan that also has a thermal attribute gives the
    // times of both.
    auto* const fan = dynamic_cast<GOFan*>(object);
    if (fan && fan->getFanAttribute()) add(*fan, fan->getFanAttribute()->getTransient());
  }
}

void TransientTimeGridVisitor::addSource(PRJSourceCuboid& cuboid) {
  const auto* const source = cuboid.getAttributeAs<PRJSourceP>(AttributeType::source);
  if (!source) return;
  for (const auto& [variable, option] : source->getOptions()) {
    if (variable != 0) add(cuboid, option.transient.get());
  }
}
