// How smart parts are resized, their boxes, their grid, and taking them apart.
#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <numeric>
#include <unordered_set>

#include "attributes/PRJThermalP.h"
#include "base/Axis.h"
#include "base/NearlyEqual.h"
#include "data/TypeCode.h"
#include "files/NumberText.h"
#include "geometry/OuterSurface.h"
#include "smartparts/GOGenericObject.h"
#include "smartparts/OwnSize.h"

Vector3D settledSize(Vector3D wanted, const Vector3D& now) {
  for (int i = 0; i < 3; ++i) {
    const double others = std::hypot(wanted[cyclicIndex(i, 1)], wanted[cyclicIndex(i, 2)]);
    if (nearlyZero(wanted[i]) || 1e-8 * others > wanted[i]) wanted[i] = now[i];
  }
  return wanted;
}

Vector3D ownSizeFor(const Vector3D& wanted, const Vector3D& before, const Transform3D& outward) {
  constexpr double rounding = 1e-12;
  constexpr int mostSteps = 10000;  // so many are needed near 45 degrees
  const auto reachAlong = [&outward](int i) {
    return Vector3D(std::abs(outward.row(0)[i]), std::abs(outward.row(1)[i]), std::abs(outward.row(2)[i])) *
           std::abs(outward.scale());
  };
  const Vector3D reaches[] = {reachAlong(0), reachAlong(1), reachAlong(2)};
  const bool isSquare = std::ranges::all_of(reaches, [](const Vector3D& reach) {
    const double most = std::max({reach.x, reach.y, reach.z});
    return reach.x + reach.y + reach.z - most <= rounding * most;
  });
  Vector3D own = isSquare ? outward.inverse().transformDirection(wanted) : before;
  double missing = isSquare ? 0 : 1;
  for (int step = 0; step < mostSteps && missing > rounding; ++step) {
    missing = 0;
    for (int i = 0; i < 3; ++i) {
      const double more = wanted[i] - reaches[i].dot(own);
      own += reaches[i] * (more / reaches[i].dot(reaches[i]));
      missing = std::max(missing, std::abs(more) / wanted[i]);
    }
  }
  for (int i = 0; i < 3; ++i) {
    own[i] = isSquare ? std::abs(own[i]) : std::max(own[i], 0.);
    if (nearlyEqual(own[i], before[i])) own[i] = before[i];
  }
  return own;
}

void GOGenericObject::setRelativeSize(const Vector3D& size, int mode) { takeSize(size, mode, false); }

bool GOGenericObject::takeGlobalSize(const Vector3D& size, int mode) { return takeSize(size, mode, true); }

bool GOGenericObject::takeSize(const Vector3D& size, int mode, bool global) {
  const Transform3D outward = global ? getGlobalTransform() : getRelativeTransform();
  const ZYNDoubleBox extent = global ? computeGlobalExtentBox() : getRelativeExtentBox();
  const Vector3D wanted = settledSize(size, extent.size());

  const ZYNDoubleBox local = getLocalBoundingBox();
  const Vector3D own = ownSizeFor(wanted, local.size(), outward);
  constexpr double most = std::numeric_limits<float>::max();  // that all parts can keep
  if (!(own.x <= most && own.y <= most && own.z <= most)) return false;
  if (mode != 0) {  // the origin stays, also of a part that moves when it is resized
    const Transform3D place = getRelativeTransform();
    if (!resizeBox(own)) return false;
    if (getRelativeTransform().toPlainRecord() != place.toPlainRecord()) setRelativeTransform(place);
    return true;
  }

  // The lower corner of the box stays: where that is another corner of the part, the part moves.
  const ZYNDoubleBox box = local.transformed(outward);
  const Vector3D corner = outward.transformPoint(local.lowerCorner());
  Vector3D shift;
  for (int i = 0; i < 3; ++i) shift[i] = nearlyEqual(corner[i], box.lo[i]) ? 0 : wanted[i] - box.size()[i];
  if (!resize(own)) return false;
  global ? translate(shift) : translateLocal(shift);
  return true;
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

namespace {

// What each piece has of the surface through which the whole body gives off heat. Some are parts themselves.
std::vector<double> heatedAreasOf(const PRJComposite::Children& pieces) {
  std::vector<PRJTransfObj*> solids;
  std::vector<std::size_t> places;
  const auto add = [&](PRJTransfObj& solid, std::size_t place) {
    if (solid.state.deactivated == 1 || !solid.attachments().hasKind("thermal")) return;
    solids.push_back(&solid);
    places.push_back(place);
  };
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    if (PRJComposite* const part = pieces[i]->asComposite()) {
      for (const auto& solid : part->children()) add(*solid, i);
    } else {
      add(*pieces[i], i);
    }
  }
  std::vector<double> areas(pieces.size());
  const std::vector<double> shown = getOuterAreas(solids);
  for (std::size_t i = 0; i < solids.size(); ++i) areas[places[i]] += shown[i];
  return areas;
}

// The attributes that are made for the pieces, by their power. Nearly equal ones share one.
using ByPower = std::map<float, PRJEntity*>;
PRJEntity* findPower(const ByPower& known, float power) {
  auto near = known.lower_bound(power);
  if (near != known.begin() && (near == known.end() || !nearlyEqual(near->first, power))) --near;
  return near != known.end() && nearlyEqual(near->first, power) ? near->second : nullptr;
}

}  // namespace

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
  std::map<const PRJTransientP*, ByPower> known;
  const auto standInFor = [&](PRJEntity& attached) -> PRJEntity& {
    if (!made.contains(&attached)) return attached;
    auto* const share = dynamic_cast<PRJThermalP*>(&attached);
    if (!share || share->getThermalModel() != ThermalModel::conduction) return copyOnce(attached);
    ByPower& alike = known[share->getTransient()];
    if (PRJEntity* const same = findPower(alike, share->getPower())) return copyOnce(*same);
    alike.emplace(share->getPower(), share);
    return copyOnce(*share);
  };

  // A heat flow in total leaves through the surface of the whole body, so each piece gets its part of it.
  auto* const flow = getAttributeAs<PRJThermalP>(AttributeType::thermal);
  const bool isInTotal = flow && flow->getThermalModel() == ThermalModel::totalPower;
  const std::vector<double> areas = isInTotal ? heatedAreasOf(primitives()) : std::vector<double>();
  const double wholeArea = std::accumulate(areas.begin(), areas.end(), 0.);
  std::vector<std::unique_ptr<Interface::IProperty>> flows;
  ByPower flowOf;
  const auto partOfFlow = [&](std::size_t piece) -> PRJEntity& {
    const double part = wholeArea > 0 ? areas[piece] / wholeArea : 1. / static_cast<double>(areas.size());
    if (part == 1) return flow->entity();
    const auto power = static_cast<float>(flow->getPower() * part);
    if (PRJEntity* const same = findPower(flowOf, power)) return *same;
    flows.push_back(flow->clone());
    auto& own = static_cast<PRJThermalP&>(*flows.back());
    const std::string name = std::string(flow->getName()).substr(0, 20) + ' ' + toString(power) + " W";
    own.setName(name.c_str());  // by which users tell it from the others
    own.setPower(power);
    flowOf.emplace(power, &own);
    return own;
  };

  Pieces pieces;
  pieces.assembly = std::make_unique<PRJAssembly>(static_cast<const PRJComposite&>(*this));
  const auto inherits = [](const PRJTransfObj& part) {
    return part.attachments().getOrigin("material", "object") == AttachOrigin::inherited;
  };
  const PRJComposite* const parent = getParent();
  const bool isWall = parent && parent->getTypeCode() == TypeCode::enclosure;  // which is taken apart as a whole
  const bool inheritsMaterial = inherits(*this) && (!isWall || inherits(*parent));
  Objects list = copiesOf(primitives());
  for (std::size_t i = 0; i < list.size(); ++i) {
    const AttachmentTable& shown = primitives()[i]->attachments();
    for (const auto& [kind, face, entity] : shown.getAll()) {
      const bool comesFromAbove =
          inheritsMaterial && kind == "material" && shown.getOrigin(kind, face) == AttachOrigin::inherited;
      if (comesFromAbove) continue;
      const bool isFlow = isInTotal && entity == &flow->entity();
      list[i]->attachments().attach(isFlow ? &partOfFlow(i) : &standInFor(*entity), kind, face);
    }
  }
  pieces.attributes = copies.take();
  std::ranges::move(flows, std::back_inserter(pieces.attributes));
  pieces.assembly->addAll(std::move(list));
  return pieces;
}
