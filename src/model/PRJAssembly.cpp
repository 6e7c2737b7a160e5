/*
 * Copies, assigns and exchanges the settings of a group of objects, and sums boxes and power over
 * its content. Copying goes through copiesOf and addAll of the base, so copied children get new
 * serials and are admitted like any other child. The ignored state is kept in the availability
 * mask, which exchange writes and takesPart reads. Power is gathered by recursion, where a nested
 * assembly answers for what is below it.
 */
#include "model/PRJAssembly.h"

#include <string>

#include "base/DeveloperLines.h"
#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/LocationDataSet.h"
#include "model/ZYNVisitor.h"

namespace {

// The products that an assembly belonged to before it was ignored, which no setting shows. Undo data has them with the
// switch.
struct FormerProducts {
  zyndata::Switch& ignored;
  bool isUndo;
};
void load(const FormerProducts&, uint32_t) {}
void keep(FormerProducts& former, uint32_t mask) { former.ignored.extraCode = mask; }
bool take(const FormerProducts& former, uint32_t& mask) {
  // Only an undo that changes the switch brings the old products back; otherwise the mask stays as
  // it is.
  const bool isTaken = former.isUndo && former.ignored.isModified();
  if (isTaken) mask = former.ignored.extraCode;
  return isTaken;
}

}  // namespace

PRJAssembly::PRJAssembly(const PRJAssembly& other) : PRJComposite(other), lightweight_(other.lightweight_) {
  addAll(copiesOf(other.children_));
}

PRJAssembly& PRJAssembly::operator=(const PRJAssembly& other) {
  if (this == &other) return *this;
  // The copies come first, while `other` and its children are still in place. `before` then keeps
  // the old content alive until the return.
  Objects copies = copiesOf(other.children_);
  lightweight_ = other.lightweight_;
  PRJComposite::operator=(other);
  Objects before;
  releaseChildrenInto(before);  // `other` may be among them
  addAll(std::move(copies));
  return *this;
}

std::unique_ptr<PRJTransfObj> PRJAssembly::clone() const {
  auto copy = std::make_unique<PRJAssembly>(*this);
  // The copy constructor keeps the serial, and two objects of one model must not share it.
  copy->makeNewSerial();
  return copy;
}

void PRJAssembly::accept(ZYNVisitor& visitor) {
  if (!isOpenTo(visitor)) return;
  // The content is visited before the assembly itself is.
  PRJComposite::accept(visitor);
  visitor.visitPRJAssembly(*this);
}

void PRJAssembly::offerSettings(zyndata::LocationDataSet& set) const {
  PRJComposite::offerSettings(set);
  set.size.setValid(false);
  set.collapse.setValid(false);
  set.ignoreGeometry.setValid(getParent() != nullptr);
  set.lightweight.setValid(true);
}

void PRJAssembly::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  using zyndata::Access;
  using enum zyndata::Change;
  if (auto* const set = dynamic_cast<zyndata::LocationDataSet*>(&all)) {
    const auto isIgnored = [&] { return getAvailabilityMask() == ignoredGeometry; };
    const auto ignore = [&](bool on) {
      if (on == isIgnored()) return false;  // or it would lose the products that it belongs to
      // Switched off, the assembly joins the current product only. In an undo the exchange of
      // `former` comes next and replaces this by the remembered mask, so the two calls keep this
      // order.
      setAvailabilityMask(on ? ignoredGeometry : currentProductMode().analysis);
      return true;
    };
    x(set->ignoreGeometry, Access{isIgnored, ignore}, geometry, flag2, flag4, flag5, power, availability);
    FormerProducts former{set->ignoreGeometry, set->holdsPrevious};
    x(former, Access{[&] { return getAvailabilityMask(); }, [&](uint32_t mask) { setAvailabilityMask(mask); }},
      availability);
    x(set->lightweight, lightweight_, lightweight, flag2, flag4, display);
  }
  PRJComposite::exchange(x, all);
}

ZYNDoubleBox PRJAssembly::getGlobalBounds() {
  ZYNDoubleBox sum = computeGlobalBoundingBox();
  for (const auto& child : children()) {
    if (countsInBox(*child)) uniteBoxes(sum, child->getInflatedBox());
  }
  return sum;
}

PRJTransfObj::InflationBox PRJAssembly::getInflationBoxForDimension(int dimension) {
  InflationBox result{getInflationBox(3).box};
  for (const auto& child : children()) {
    const ZYNDoubleBox box = child->getEffectiveInflationBox(dimension).box;
    uniteBoxes(result.box, box);
    // One child with a valid box is enough to make the result usable.
    result.usable = result.usable || box.valid;
  }
  return result;
}

bool PRJAssembly::getTotalPower(double& power, PowerMemo* memo) {
  if (!takesPart()) {
    tellDevelopers(std::string("Assembly De-Activated or ignored <") + getName() + ">\n");
    return false;
  }
  if (memo) {
    if (const auto known = memo->find(getSerial()); known != memo->end()) {
      // A stored "no power" counts as known, too, so such an assembly is not walked again.
      power = known->second.first;
      return known->second.second;
    }
  }
  bool hasPower = false;
  for (const auto& child : children()) {
    double own = 0;
    // A child without power is left out: with 5 W, a deactivated 3 W and 2 W the sum is 7 W.
    if (child->state.deactivated == 1 || !child->getTotalPower(own, memo)) continue;
    power += own;
    hasPower = true;
  }
  if (memo) memo->emplace(getSerial(), std::pair(power, hasPower));
  return hasPower;
}

bool PRJAssembly::getFixedPower(double& power) {
  power = 0;
  if (!takesPart()) return false;
  bool hasPower = false;
  for (const auto& child : children()) {
    double own = 0;
    if (child->state.deactivated == 1 || !child->getFixedPower(own)) continue;
    power += own;
    hasPower = true;
  }
  return hasPower;
}
