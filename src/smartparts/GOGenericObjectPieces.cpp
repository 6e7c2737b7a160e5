// Taking smart parts apart.
#include <algorithm>
#include <iterator>
#include <map>
#include <numeric>
#include <string>
#include <unordered_set>
#include <utility>

#include "attributes/PRJThermalP.h"
#include "base/NearlyEqual.h"
#include "data/TypeCode.h"
#include "files/NumberText.h"
#include "geometry/OuterSurface.h"
#include "model/Uses.h"
#include "smartparts/GOGenericObject.h"

namespace {

using Attributes = std::vector<std::unique_ptr<Interface::IProperty>>;

// Attributes by their power, of which nearly equal ones share one.
class ByPower {
 public:
  // The first known power not below the wanted one is tried, then its neighbour below. With 2 and
  // 5 known and a value just above 5, lower_bound gives the end, the step back gives 5, and that
  // one is shared if nearly equal. Otherwise make is called once and its result is kept under the
  // new power. The map owns nothing, so the maker must keep the attribute alive.
  template <class Make>
  PRJEntity& findOrMake(float power, Make make) {
    auto near = known_.lower_bound(power);
    if (near != known_.begin() && (near == known_.end() || !nearlyEqual(near->first, power))) --near;
    if (near == known_.end() || !nearlyEqual(near->first, power)) near = known_.emplace(power, &make()).first;
    return *near->second;
  }

 private:
  std::map<float, PRJEntity*> known_;
};

// What a part had made for its primitives, as copies for its pieces.
class CopiesForPieces {
 public:
  // The entities are remembered by address. They serve to tell attributes that the part generated,
  // which go with it, from those that exist apart from it.
  explicit CopiesForPieces(std::initializer_list<const Attributes*> made) {
    for (const Attributes* const list : made) {
      for (const auto& attribute : *list) made_.insert(&attribute->entity());
    }
  }
  // Attributes that the part did not make are used as they are. Conduction shares with the same
  // transient and nearly the same power become one copy, so ten equal primitives need only one
  // attribute. The transient is part of the key because equal powers may differ over time.
  PRJEntity& standInFor(PRJEntity& attached) {
    if (!made_.contains(&attached)) return attached;
    const auto copy = [&]() -> PRJEntity& { return copyOf(attached); };
    const auto* const share = dynamic_cast<const PRJThermalP*>(&attached);
    if (!share || share->getThermalModel() != ThermalModel::conduction) return copy();
    return shares_[share->getTransient()].findOrMake(share->getPower(), copy);
  }
  Attributes take() { return copies_.take(); }

 private:
  PRJEntity& copyOf(PRJEntity& attribute) {
    // An attribute may use others that the part did not make. These are kept as they are, so that
    // the copy refers to the same ones instead of to duplicates.
    for (PRJEntity* const used : usesOf(attribute)) {
      if (!made_.contains(used)) copies_.keep(*used->asProperty());
    }
    PRJEntity& copy = copies_.copyOf(*attribute.asProperty()).entity();
    copy.attachments().forgetInherited();
    copy.attachments().copyAttachedProperties(copies_);
    return copy;
  }

  std::unordered_set<const PRJEntity*> made_;
  PropertyCopies copies_;
  std::map<const PRJTransientP*, ByPower> shares_;
};

// A heat flow in total leaves through the surface of the whole body, so each piece gets its part of it.
class HeatFlow {
 public:
  // Only solids that really have this very attribute take part. Those that are deactivated or have
  // heat of their own are left out, so the areas add up to the surface through which the flow
  // leaves.
  HeatFlow(PRJThermalP* whole, const PRJComposite::Children& pieces) {
    if (!whole || whole->getThermalModel() != ThermalModel::totalPower) return;
    whole_ = whole;
    std::vector<PRJTransfObj*> solids;
    std::vector<std::size_t> pieceOf;
    const auto add = [&](PRJTransfObj& solid, std::size_t piece) {
      if (solid.state.deactivated == 1 || solid.getAttribute(AttributeType::thermal) != whole) return;
      solids.push_back(&solid);
      pieceOf.push_back(piece);
    };
    for (std::size_t i = 0; i < pieces.size(); ++i) {
      PRJComposite* const part = pieces[i]->asComposite();  // as a round pin
      if (!part) add(*pieces[i], i);
      // The solids of a composite piece count towards that one piece, which is why pieceOf keeps
      // the index of the piece beside each solid. Only one level is opened.
      for (std::size_t j = 0; part && j < part->children().size(); ++j) add(*part->children()[j], i);
    }
    const std::vector<double> areas = getOuterAreas(solids);
    const double all = std::accumulate(areas.begin(), areas.end(), 0.);
    // It stays empty if the constructor returned early. partFor may therefore be called only after
    // is has said yes.
    shares_.resize(pieces.size());
    for (std::size_t i = 0; i < solids.size() && all > 0; ++i) shares_[pieceOf[i]] += areas[i] / all;
  }
  bool is(const PRJEntity& attribute) const { return whole_ && &attribute == whole_; }
  // With 30 W and outer areas of 2 and 1, the pieces get 20 W and 10 W. A piece with the whole
  // surface keeps the original attribute and no copy is made. Pieces with nearly equal power share
  // one copy.
  PRJEntity& partFor(std::size_t piece) {
    if (nearlyEqual(shares_[piece], 1)) return *whole_;
    const auto power = static_cast<float>(whole_->getPower() * shares_[piece]);
    return known_.findOrMake(power, [&]() -> PRJEntity& {
      auto& part = dynamic_cast<PRJThermalP&>(*parts_.emplace_back(whole_->clone()));
      const std::string name = std::string(whole_->getName()).substr(0, 20) + ' ' + toString(power) + " W";
      part.setName(name.c_str());  // by which users tell it from the others
      part.setPower(power);
      return part;
    });
  }
  Attributes take() { return std::move(parts_); }

 private:
  PRJThermalP* whole_ = nullptr;  // null: the heat, if any, is no such flow
  std::vector<double> shares_;    // of the pieces
  ByPower known_;
  Attributes parts_;
};

// From what is around the pieces, too. A wall is taken apart with its enclosure.
bool inheritsMaterial(const PRJTransfObj& part) {
  // For a wall the answer is yes only if its enclosure inherits its material too. If the enclosure
  // has a material of its own, the wall's pieces must get it attached, as they would not find it
  // above.
  const PRJComposite* const parent = part.getParent();
  const bool isWall = parent && parent->getTypeCode() == TypeCode::enclosure;
  return part.attachments().getOrigin("material", "object") == AttachOrigin::inherited &&
         (!isWall || inheritsMaterial(*parent));
}

}  // namespace

GOGenericObject::Pieces GOGenericObject::copyPrimitives() {
  // If nothing can be built, the result is empty and its assembly is null, which callers have to
  // check.
  if (!build()) return {};
  // Both helpers read the attributes after build, which is what fills generated_ and the
  // primitives.
  CopiesForPieces copies({&generated_, &shares_});
  HeatFlow flow(getAttributeAs<PRJThermalP>(AttributeType::thermal), primitives());
  const bool isOfMaterialAbove = inheritsMaterial(*this);

  Pieces pieces;
  pieces.assembly = std::make_unique<PRJAssembly>(static_cast<const PRJComposite&>(*this));
  Objects list = copiesOf(primitives());
  // The copies stand in the order of the primitives, so one index serves for the copy, its model
  // and its part of the flow.
  for (std::size_t i = 0; i < list.size(); ++i) {
    const AttachmentTable& shown = primitives()[i]->attachments();
    for (const auto& [kind, face, entity] : shown.getAll()) {
      const bool isInherited = kind == "material" && shown.getOrigin(kind, face) == AttachOrigin::inherited;
      // The pieces will inherit the same material in their new place. Attaching it would fix it to
      // them, and later changes above would no longer reach them.
      if (isInherited && isOfMaterialAbove) continue;
      PRJEntity& own = flow.is(*entity) ? flow.partFor(i) : copies.standInFor(*entity);
      list[i]->attachments().attach(&own, kind, face);
    }
  }
  // The new attributes are handed over only after the loop, since up to then copies are still
  // being added. The pieces refer to them, so both have to be kept together.
  pieces.attributes = copies.take();
  std::ranges::move(flow.take(), std::back_inserter(pieces.attributes));
  pieces.assembly->addAll(std::move(list));
  return pieces;
}
