/*
 * Gathers and moves the geometry that models a board object, and carries out edits of its
 * placement so that they can be undone. The turn exists twice, as `rotationCode` and within the
 * object's transform, so exchangePlacement decides when to turn the object and when only to note
 * the code. takeInOrder runs edits that build on each other and records the direction for their
 * undo.
 */
#include "board/EDAAssembly.h"

#include <algorithm>
#include <unordered_set>

#include "data/AttributeType.h"
#include "data/DataChangeRecord.h"
#include "model/IProperty.h"

bool EDAAssembly::isLightweightForChild(const PRJTransfObj& child) const {
  // Layers, power layers and electrical vias are design types too, but are taken out of the set,
  // so they are lightweight along with this object.
  constexpr TypeSet knowThemselves =
      typesOf(TypeKind::design) - TypeSet{TypeCode::designLayer, TypeCode::designPowerLayer, TypeCode::electricalVia};
  return isLightweight() && !knowThemselves.contains(child.getTypeCode());
}

// Most classes show their material among their own settings.
bool EDAAssembly::offersAttribute(uint32_t type, int face) const {
  return type != AttributeType::material && PRJAssembly::offersAttribute(type, face);
}

static void appendModel(const PRJComposite& container, std::vector<PRJEntity*>& list) {
  constexpr TypeSet design = typesOf(TypeKind::design);
  for (const auto& child : container.userChildren()) {
    if (design.contains(child->getTypeCode())) continue;
    list.push_back(child.get());
    child->appendEditedAlong(list);
    if (child->getTypeCode() == TypeCode::assembly) appendModel(*child->asComposite(), list);
  }
}

void EDAAssembly::appendEditedAlong(std::vector<PRJEntity*>& list) {
  const std::size_t first = list.size();
  appendModel(*this, list);
  std::vector<PRJEntity*> holders{this};
  // A copy, because `list` grows in the loop below and may move its storage. Entries that the
  // caller had before `first` are not searched.
  holders.insert(holders.end(), list.begin() + static_cast<std::ptrdiff_t>(first), list.end());
  std::unordered_set<const PRJEntity*> known;
  for (const PRJEntity* const holder : holders) {
    for (const auto& attached : holder->attachments().getAll()) {
      if (attached.entity->asProperty() && known.insert(attached.entity).second) list.push_back(attached.entity);
    }
  }
}

void EDAAssembly::takeChildrenFrom(EDAAssembly& source) {
  if (&source == this) return;
  setLightweight(true);
  Objects moving;
  source.releaseChildrenInto(moving);
  for (auto& child : moving) {  // one that contains this object stays where it is
    if (!adoptChild(std::move(child), true)) source.adoptChild(std::move(child), true);
  }
  // Only a material attached to the source itself is taken, not one that it inherits.
  const auto [material, inherited] = source.getAttachmentFor(AttributeType::material);
  if (material && !inherited) attachAttribute(*material);
}

void EDAAssembly::exchangePlacement(zyndata::Exchange& x, const zyndata::LocationDataSet& set, Turning turning,
                                    zyndata::EDARotationEnum& rotation, zyndata::EDASideEnum* side) {
  using zyndata::Access;
  const bool isUndo = set.holdsPrevious;  // the exact place follows, with the turn in it
  const bool isMoved = set.position[0].isModified() || set.position[1].isModified() || set.position[2].isModified();
  x(rotation,
    Access{[this] { return rotationCode; },
           [=, this](uint32_t next) {
             if (!isUndo && !isMoved && turning == Turning::notedWhenMoved) return false;
             // Has to come before the assignment, which loses the old code. From 1 to 2 the object
             // turns by one quarter; on undo or with a move only the code is written, since the
             // new place includes the turn.
             if (!isUndo && !isMoved && turning == Turning::done) changeRotation(rotationCode, next);
             rotationCode = next;
             return true;
           }},
    zyndata::Change::geometry);
  if (!side) return;
  x(*side,
    Access{[this] { return getSide(); },
           [=, this](int next) {
             if (isUndo || isMoved) return false;
             if (next != getSide()) setSide(next);
             return true;
           }},
    zyndata::Change::geometry);
}

Interface::IProperty* EDAAssembly::findMaterialOf(AttachFace piece, const ZYNSerial& known,
                                                  const zyndata::AttributeResolver* resolver) const {
  if (PRJEntity* const attached = attachments().find("material", piece)) return attached->asProperty();
  return resolver ? resolver->findAttribute(known, AttributeType::material) : nullptr;
}

ZYNSerial EDAAssembly::getMaterialSerial(AttachFace piece, const ZYNSerial& known) const {
  const PRJEntity* const attached = attachments().find("material", piece);
  return attached ? attached->getSerial() : known;
}

void EDAAssembly::takeInOrder(zyndata::GeometryDataSet& next, zyndata::GeometryDataSet& previous,
                              std::initializer_list<std::function<bool()>> steps) {
  std::vector<std::function<bool()>> order(steps);
  if (next.runsBackwards) std::ranges::reverse(order);
  // Runs through all steps, so one that changes nothing does not keep the later ones from their
  // turn.
  const auto changed = std::ranges::count_if(order, [](const auto& step) { return step(); });
  // With one change or none the order does not matter. With two, a forward edit marks its undo as
  // backwards, and that undo marks its redo as forwards.
  if (changed > 1) previous.runsBackwards = !next.runsBackwards;
}
