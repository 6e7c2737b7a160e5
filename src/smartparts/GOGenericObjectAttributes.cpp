// How the attributes, groups and heat of a smart part reach its primitives.
#include <algorithm>
#include <cstdio>
#include <iterator>
#include <ranges>

#include "attributes/PRJThermalP.h"
#include "data/AttributeType.h"
#include "geometry/SolidBody.h"
#include "smartparts/GOGenericObject.h"

namespace {

// What solids carry, a part holds for its primitives. Its own class says whether users see it.
constexpr auto heldByAll = refusingOn(0xFF, solidRules(0));
// Face 0 stands for the whole part and 1 to 6 for its sides. Loops over faces therefore start at 0
// and include this one. Face 7, which faceKey knows too, is beyond it and is not handed to
// primitives.
constexpr int lastFace = 6;

// The table may hold rows whose type is 0, as the filter below shows. A search for 0 could find
// one of them, so 0 is refused whatever the search gives. The pointer leads into a constant table
// and stays good for the whole run.
const AttachRule* findRule(uint32_t type) {
  const auto* const rule = std::ranges::find(heldByAll, type, &AttachRule::type);
  return type == 0 || rule == std::end(heldByAll) ? nullptr : rule;
}

// Material, heat and groups reach the primitives in ways of their own.
constexpr auto handedDown = std::views::filter([](const AttachRule& rule) {
  return rule.type != 0 && rule.type != AttributeType::material && rule.type != AttributeType::thermal;
});

// Along the axes of the part, in which its primitives stand.
double volumeOf(PRJTransfObj& primitive) {
  // Types that are not listed count as their full box. A prism in a box of 2 by 3 by 4 gives 24 /
  // 2 = 12, a tetrahedron in the same box 24 / 6 = 4.
  constexpr struct {
    uint32_t type;
    double ofTheBox;
  } shapes[] = {{2, 1. / 2}, {7, 1. / 6}, {8, 5. / 6}};  // prism, tetrahedron and what that leaves of its box
  // The extent is measured after the primitive's own turn within the part, so a primitive that
  // stands askew counts with the larger box around it.
  const Vector3D size = primitive.getRelativeExtentSize();
  double volume = size.x * size.y * size.z;
  for (const auto& [type, ofTheBox] : shapes) {
    if (type == primitive.getTypeCode()) volume *= ofTheBox;
  }
  return volume;
}

// The caller owns the share and has to keep it for as long as a primitive refers to it; shareHeat
// does so in shares_. The name is cut to the buffer if it is too long, and the power is rounded to
// a float.
std::unique_ptr<PRJThermalP> makeShare(double power, PRJTransientP* transient) {
  char name[64];
  std::snprintf(name, sizeof name, "GOPartsPower %.3f W", power);
  ThermalAttributeRecord record;
  initThermalRecord(record, name);
  record.totalPower = static_cast<float>(power);
  auto share = std::make_unique<PRJThermalP>(record, transient);
  share->attachments().countNoUses();
  return share;
}

}  // namespace

void GOGenericObject::addKinds() {
  for (const AttachRule& rule : heldByAll) attachments().addKey(rule.kind);
}

bool GOGenericObject::isHeldForPrimitives(uint32_t attributeType) { return findRule(attributeType) != nullptr; }

const AttachRule* GOGenericObject::findAttachRule(uint32_t type) const { return findRule(type); }

// Only the slope is named here. All other numbers, also those out of range, go to the base class.
AttachFace GOGenericObject::faceKey(int face) const {
  return face == 7 ? AttachFace("SlopeFace") : PRJComposite::faceKey(face);
}

// The primitives hear of it only after the part itself has taken the attribute, because
// attributeChanged reads back what is attached rather than being given it. A refused attribute
// leaves them as they were.
bool GOGenericObject::attachAttribute(Interface::IProperty& attribute, int face) {
  if (!PRJTransfObj::attachAttribute(attribute, face)) return false;
  attributeChanged(attribute.getTypeCode(), face);
  return true;
}

bool GOGenericObject::detachAttribute(uint32_t type, int face) {
  if (!PRJTransfObj::detachAttribute(type, face)) return false;
  attributeChanged(type, face);
  return true;
}

// An attribute from above takes the same way down as one of the part's own. A null attribute is
// passed on as well, which clears it from the primitives.
void GOGenericObject::setInherited(uint32_t type, Interface::IProperty* attribute, int face) {
  PRJComposite::setInherited(type, attribute, face);
  attributeChanged(type, face);
}

// This is the one place where a changed attribute is sent on its way. Material and heat ignore the
// face, since both are read for the whole part only.
void GOGenericObject::attributeChanged(uint32_t type, int face) {
  if (stage_ == Stage::impossible) return;  // its pieces get nothing before they are made anew
  if (type == AttributeType::material) {
    propagateInheritedMaterial();
  } else if (type == AttributeType::thermal) {
    passOnHeat();
  } else {
    handDown(type, face);
  }
}

// Without the one for all faces.
Interface::IProperty* GOGenericObject::attachedTo(uint32_t type, int face) const {
  // Null has three meanings here: no rule for the type, a type that this part does not hand down,
  // or nothing attached. Callers treat them alike and clear the primitives. A rule that is not by
  // face looks under "object" whatever face is asked for.
  const AttachRule* const rule = findAttachRule(type);
  if (!rule || !handsDown(type)) return nullptr;
  PRJEntity* const attached = attachments().find(rule->kind, rule->isByFace() ? faceKey(face) : AttachFace("object"));
  return attached ? attached->asProperty() : nullptr;
}

Interface::IProperty* GOGenericObject::getMaterialForPrimitives() const {
  return attachedTo(AttributeType::material, 0);
}

// Each child first gets the material and then passes it on, so that a child which is itself made
// of parts reaches its own primitives with the new one. A null material is handed down as well.
void GOGenericObject::propagateInheritedMaterial() {
  if (stage_ == Stage::impossible) return;
  Interface::IProperty* const material = getMaterialForPrimitives();
  for (const auto& child : primitives()) {
    child->setInheritedMaterial(material);
    child->propagateInheritedMaterial();
  }
}

void GOGenericObject::handDownTo(PRJTransfObj& child, uint32_t type, int face, Interface::IProperty* attribute) const {
  // The faces of a turned child need not bear the numbers of the part's faces, so childFace
  // translates them. A negative answer means that the child has no such face, and it is left out.
  // Face 0 needs no translation.
  const int there = face == 0 ? 0 : childFace(child, face);
  if (there >= 0) child.setInherited(type, attribute, there);
}

// This also serves to take an attribute away: when nothing is attached any more, attachedTo gives
// null and every primitive gets that.
void GOGenericObject::handDown(uint32_t type, int face) {
  if (!findRule(type) || face > lastFace) return;
  Interface::IProperty* const attribute = attachedTo(type, face);
  for (const auto& child : primitives()) handDownTo(*child, type, face, attribute);
}

// It undoes what handDownAll and the single hand-downs did, for each type, face, material and the
// one group that is passed on. Attributes that primitives carry of their own are not touched, as
// only inherited ones are set to null.
void GOGenericObject::takeBackAll() {
  for (const auto& child : primitives()) {
    if (child->attachments().empty()) continue;
    for (const AttachRule& rule : heldByAll | handedDown) {
      for (int face = 0; face <= lastFace; ++face) handDownTo(*child, rule.type, face, nullptr);
    }
    child->setInherited(AttributeType::thermal, nullptr);
    child->setInheritedMaterial(nullptr);
    child->propagateInheritedMaterial();
    child->setInheritedGroup(GroupKind::blockCorrection, nullptr);
  }
}

void GOGenericObject::handDownAll() {
  const Reading nobody;  // what hangs on the part reaches them again whenever it changes
  // A part may show other primitives than those in primitives_. In that case the material is
  // handed down here at once.
  if (&primitives() != &primitives_) propagateInheritedMaterial();
  for (const auto& child : primitives_) child->attachments().countNoUses();
  for (const auto& attribute : generated_) attribute->entity().attachments().countNoUses();
  for (const AttachRule& rule : heldByAll | handedDown) {
    for (int face = 0; face <= lastFace; ++face) {
      // Faces without an attribute are skipped, whereas handDown alone would send a null for them.
      if (attachedTo(rule.type, face)) handDown(rule.type, face);
    }
  }
  if (getGroup(GroupKind::blockCorrection)) handDownGroup(GroupKind::blockCorrection);
  handDownSerial();
  passOnHeat();
}

// Groups

void GOGenericObject::join(PRJGroup& group) {
  PRJComposite::join(group);
  handDownGroup(group.getKind());
}

void GOGenericObject::leave(GroupKind kind) {
  PRJComposite::leave(kind);
  handDownGroup(kind);
}

void GOGenericObject::setInheritedGroup(GroupKind kind, PRJGroup* group) {
  PRJComposite::setInheritedGroup(kind, group);
  handDownGroup(kind);
}

// It asks getGroup afresh instead of taking the group from join or leave. After a leave the part
// may still have a group from above, and that is what the primitives must get then.
void GOGenericObject::handDownGroup(GroupKind kind) {
  if (stage_ == Stage::impossible) return;
  if (kind != GroupKind::blockCorrection) return;  // only solids know it; the others are for the part as a whole
  PRJGroup* const group = getGroup(kind);
  for (const auto& child : primitives()) child->setInheritedGroup(kind, group);
}

// Heat

void GOGenericObject::passOnHeat() {
  const Reading reading(heat_);
  handDownHeat();
}

// Each primitive gets the same attribute as a whole, undivided. Where the power has to be split,
// shareHeat does it.
void GOGenericObject::handDownHeat() {
  Interface::IProperty* const thermal = attachedTo(AttributeType::thermal, 0);
  for (const auto& child : primitives()) child->setInherited(AttributeType::thermal, thermal);
}

// Divides a conduction power among the primitives by volume. With 10 W, a block of volume 3 and a
// prism in a box of volume 2 (which counts as 1), the block gets 10 * 3 / 4 = 7.5 W and the prism
// 2.5 W.
void GOGenericObject::shareHeat() {
  const Interface::IProperty* const thermal = attachedTo(AttributeType::thermal, 0);
  const double power = thermal ? thermal->getPower() : 0;
  const auto* const full = dynamic_cast<const PRJThermalP*>(thermal);
  PRJTransientP* const transient = full ? full->getTransient() : nullptr;
  const Reading nobody;  // what the primitives say follows from this

  // The old shares must outlive the loops below, because primitives still refer to them until they
  // are given null or a new one. Clearing shares_ directly would leave those references dangling.
  const auto before = std::exchange(shares_, {});  // they go when nobody has them any more
  // A null thermal has given a power of 0, so the second test never follows a null pointer. The
  // qualified call runs this class's version even if a derived class overrides it, which could
  // otherwise lead back here.
  if (power == 0 || thermal->getThermalModel() != ThermalModel::conduction) return GOGenericObject::handDownHeat();

  // Those that were built with a heat of their own, or carry none, take no share.
  struct Taker {
    PRJTransfObj* primitive;
    double volume;
  };
  std::vector<Taker> takers;
  double total = 0;
  for (const auto& child : primitives()) {
    // The inherited heat is cleared first. What getAttribute still finds afterwards is heat of the
    // primitive's own, and such a primitive takes no share.
    child->setInherited(AttributeType::thermal, nullptr);
    const bool takes = child->state.deactivated != 1 && child->attachments().hasKind("thermal") &&
                       !child->getAttribute(AttributeType::thermal);
    if (takes) total += takers.emplace_back(child.get(), volumeOf(*child)).volume;
  }
  shares_.reserve(takers.size());
  for (const auto& [primitive, volume] : takers) {
    // Without any volume to go by, as with flat primitives, the takers get equal parts. If there
    // are no takers, the loop does not run and nothing is divided by zero.
    const double part = total > 0 ? volume / total : 1. / static_cast<double>(takers.size());
    auto share = makeShare(power * part, transient);
    primitive->setInherited(AttributeType::thermal, share.get());
    shares_.push_back(std::move(share));
  }
}
