/*
 * Gathers in steps_ the key times at which heat, sources and fans change, so that a time grid can
 * heed them. Each visit skips deactivated objects, looks up the object's transient and passes it
 * to add.
 */
#include "grid/TransientTimeGridVisitor.h"

#include "attributes/PRJSourceP.h"
#include "attributes/PRJThermalP.h"
#include "grid/KeyTimes.h"

void TransientTimeGridVisitor::add(PRJTransfObj& object, const PRJTransientP* transient) {
  // Without a transient there are no key times, so callers can pass null.
  if (transient) insertKeyTimes(steps_, object, keyTimesOf(*transient));
}

void TransientTimeGridVisitor::addHeat(PRJTransfObj& solid) {
  if (solid.state.deactivated == 1) return;
  if (const auto* const heat = solid.getAttributeAs<PRJThermalP>(AttributeType::thermal)) {
    add(solid, heat->getTransient());
  }
}

void TransientTimeGridVisitor::visitPRJSolidCuboid(PRJSolidCuboid& cuboid) { addHeat(cuboid); }
void TransientTimeGridVisitor::visitPRJSolidPrism(PRJSolidPrism& prism) { addHeat(prism); }
void TransientTimeGridVisitor::visitPRJSolidTet(PRJSolidTet& tet) { addHeat(tet); }
void TransientTimeGridVisitor::visitPRJSolidInvertedTet(PRJSolidInvertedTet& tet) { addHeat(tet); }

void TransientTimeGridVisitor::visitPRJSourceCuboid(PRJSourceCuboid& cuboid) {
  if (cuboid.state.deactivated == 1) return;
  const auto* const source = cuboid.getAttributeAs<PRJSourceP>(AttributeType::source);
  if (!source) return;
  for (const auto& [variable, option] : source->getOptions()) {
    // Each option can have its own transient; those of variable 0 are left out.
    if (variable != 0) add(cuboid, option.transient.get());
  }
}

void TransientTimeGridVisitor::visitGOFan(GOFan& fan) {
  if (fan.state.deactivated == 1) return;
  if (const PRJFanP* const air = fan.getFanAttribute()) add(fan, air->getTransient());
  // The fan's primitives come back to this visitor and add their own times. A deactivated fan
  // returns earlier, so its primitives are not walked.
  fan.walkPrimitives(*this);
}
