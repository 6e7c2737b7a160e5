// How smart parts are resized, their boxes, their grid, and taking them apart.
#include <algorithm>
#include <cmath>
#include <map>
#include <unordered_set>

#include "attributes/PRJThermalP.h"
#include "base/Axis.h"
#include "base/NearlyEqual.h"
#include "smartparts/GOGenericObject.h"

namespace {

// Requests that are nearly nothing beside the two others leave the extent as it is; each one counts as settled for the
// next.
Vector3D settledSize(Vector3D wanted, const Vector3D& now) {
  for (int i = 0; i < 3; ++i) {
    const double others = std::hypot(wanted[cyclicIndex(i, 1)], wanted[cyclicIndex(i, 2)]);
    if (nearlyZero(wanted[i]) || 1e-8 * others > wanted[i]) wanted[i] = now[i];
  }
  return wanted;
}

}  // namespace

void GOGenericObject::setRelativeSize(const Vector3D& size, int mode) { takeSize(size, mode, false); }

bool GOGenericObject::takeGlobalSize(const Vector3D& size, int mode) { return takeSize(size, mode, true); }

bool GOGenericObject::takeSize(const Vector3D& size, int mode, bool global) {
  const Transform3D outward = global ? getGlobalTransform() : getRelativeTransform();
  const ZYNDoubleBox extent = global ? computeGlobalExtentBox() : getRelativeExtentBox();
  const Vector3D wanted = settledSize(size, extent.size());

  // The lower corner of the box stays: where that is another corner of the part, the part moves.
  Vector3D shift;
  if (mode == 0) {
    const ZYNDoubleBox local = getLocalBoundingBox(), box = local.transformed(outward);
    const Vector3D corner = outward.transformPoint(local.lowerCorner());
    for (int i = 0; i < 3; ++i) shift[i] = nearlyEqual(corner[i], box.lo[i]) ? 0 : wanted[i] - box.size()[i];
  }
  if (!resize(outward.inverse().transformDirection(wanted))) return false;
  if (mode == 0) global ? translate(shift) : translateLocal(shift);
  return true;
}

// A part that cannot build keeps the box of its last primitives.

ZYNDoubleBox GOGenericObject::getLocalBoundingBox() {
  build();
  return boxOf(primitives());
}

ZYNDoubleBox GOGenericObject::computeGlobalBoundingBox() {
  build();
  return globalBoxOf(primitives());
}

ZYNDoubleBox GOGenericObject::getCachedGlobalBox(BoxCache& cache) {
  if (const auto known = cache.find(this); known != cache.end()) return known->second;
  build();
  return cache.insert_or_assign(this, globalBoxOf(primitives(), cache)).first->second;
}

bool GOGenericObject::hasThinFlags() const {
  return PRJComposite::hasThinFlags() ||
         std::ranges::any_of(primitives(), [](const auto& child) { return child->hasThinFlags(); });
}

Interface::IProperty* GOGenericObject::getOwnerGridConstraint(int axis, uint32_t mode) const {
  const PRJTransfObj* const space = isDecomposableForGrid() ? nullptr : grid.localizedSpace;
  return space ? space->getGridConstraintAttribute(axis, mode) : nullptr;
}

// Taking apart

GOGenericObject::Pieces GOGenericObject::copyPrimitives() {
  if (!build()) return {};
  std::unordered_set<const PRJEntity*> made;
  for (const auto* list : {&generated_, &shares_}) {
    for (const auto& attribute : *list) made.insert(&attribute->entity());
  }
  PropertyCopies copies;
  const auto copyOnce = [&](PRJEntity& attribute) -> PRJEntity& {
    for (const auto& attached : attribute.attachments().getOwn()) {
      Interface::IProperty* const property = attached.entity->asProperty();
      if (property && !made.contains(attached.entity)) copies.keep(*property);
    }
    PRJEntity& copy = copies.copyOf(*attribute.asProperty()).entity();
    copy.attachments().forgetInherited();
    copy.attachments().copyAttachedProperties(copies);
    return copy;
  };
  std::map<const PRJTransientP*, std::map<float, PRJEntity*>> known;
  const auto standInFor = [&](PRJEntity& attached) -> PRJEntity& {
    if (!made.contains(&attached)) return attached;
    auto* const share = dynamic_cast<PRJThermalP*>(&attached);
    if (!share || share->getThermalModel() != ThermalModel::conduction) return copyOnce(attached);
    const float power = share->getPower();
    auto& byPower = known[share->getTransient()];
    auto near = byPower.lower_bound(power);
    if (near != byPower.begin() && (near == byPower.end() || !nearlyEqual(near->first, power))) --near;
    if (near == byPower.end() || !nearlyEqual(near->first, power)) near = byPower.emplace(power, share).first;
    return copyOnce(*near->second);
  };

  Pieces pieces;
  pieces.assembly = std::make_unique<PRJAssembly>(static_cast<const PRJComposite&>(*this));
  Objects list = copiesOf(primitives());
  for (std::size_t i = 0; i < list.size(); ++i) {
    const AttachmentTable& shown = primitives()[i]->attachments();
    for (const auto& [kind, face, entity] : shown.getAll()) {
      const bool comesFromAbove = kind == "material" && shown.getOrigin(kind, face) == AttachOrigin::inherited;
      if (!comesFromAbove) list[i]->attachments().attach(&standInFor(*entity), kind, face);
    }
  }
  pieces.attributes = copies.take();
  pieces.assembly->addAll(std::move(list));
  return pieces;
}
