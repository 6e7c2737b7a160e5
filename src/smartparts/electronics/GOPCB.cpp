/*
 * Keeps a board with its materials and the components on it, checks its settings and builds
 * primitives from them: a solid block if it conducts, otherwise a flat plate, and a heat source
 * for a side that receives power. Settings come in through setFromRecord or resize, and validate
 * lists what is wrong with them. Methods that need the primitives, such as getLocalBoundingBox and
 * acceptPrimitives, call build first and give up if it fails. The sums over components leave out
 * deactivated ones, and takeChild and childLeft report a change of values so that derived results
 * are worked out again.
 */
#include "smartparts/electronics/GOPCB.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJPCBPrimitiveP.h"
#include "attributes/PRJSourceP.h"
#include "base/DeveloperLines.h"
#include "base/ModelMessageSink.h"
#include "base/NearlyEqual.h"
#include "geometry/PRJPCBPrimitiveCuboid.h"
#include "geometry/PRJSolidCuboid.h"
#include "geometry/PRJSourceCuboid.h"
#include "smartparts/electronics/BoardMaterial.h"
#include "smartparts/electronics/GOComponent.h"

namespace {

// Written as a negation so that NaN, which fails every comparison, counts as no length too, along
// with zero, negative, infinite and tiny values.
bool isNoLength(float length) { return !(length > 0) || !std::isfinite(length) || nearlyZero(length); }

// Gives null for null as well as for an attribute of another kind, so callers have one case to
// test.
const PRJMaterialP* asMaterial(const Interface::IProperty* attribute) {
  return dynamic_cast<const PRJMaterialP*>(attribute);
}

}  // namespace

GOPCB::GOPCB(const PCBRecord& record, PRJMaterialP* dielectric, PRJMaterialP* conductor, PRJMaterialP* emc)
    : SmartPart(record) {
  setFromRecord(record, dielectric, conductor, emc);
}

GOPCB::GOPCB(const ObjectRecord& object, const PCBRecord& record, PRJMaterialP* dielectric, PRJMaterialP* conductor,
             PRJMaterialP* emc)
    : SmartPart(object, record) {
  setFromRecord(record, dielectric, conductor, emc);
}

// Layers give the share of the conductor.
void GOPCB::derive(PCBRecord& record) {
  // Works for boards described by layers and leaves the composition of other modes as it was
  // entered. The negated test also stops a NaN volume before the division. A volume of 200 with 30
  // of conductor gives 15 percent.
  const double volume = record.getVolume();
  const bool hasLayers = record.layerCount >= 1 && record.layerCount <= PCBRecord::mostLayers;
  if (record.mode != BoardMode::byLayers || !hasLayers || !(volume > 0)) return;
  record.composition = static_cast<float>(100 * record.getConductorVolume() / volume);
}

// The checks come last because they look at the materials attached here. Their result is what the
// caller gets. The emc material is held in a member and not attached to a piece.
bool GOPCB::setFromRecord(const PCBRecord& record, PRJMaterialP* dielectric, PRJMaterialP* conductor,
                          PRJMaterialP* emc) {
  SmartPart::setFromRecord(record);
  setMaterial("dielectric", dielectric);
  setMaterial("conductor", conductor);
  emc_ = emc;
  return checkProblems();
}

Interface::IProperty* GOPCB::findMaterial(AttachFace piece) const {
  PRJEntity* const attached = attachments().find("material", piece);
  return attached ? attached->asProperty() : nullptr;
}

void GOPCB::setMaterial(AttachFace piece, Interface::IProperty* material) {
  attachments().attach(material ? &material->entity() : nullptr, "material", piece);
}

// The record names materials by identity, not by pointer, so these three are filled in from what
// is attached or held at the moment.
void GOPCB::writeReferences(PCBRecord& record) const {
  record.dielectric = identityOf(findMaterial("dielectric"));
  record.conductor = identityOf(findMaterial("conductor"));
  record.emc = identityOf(emc_.get());
}

// The result of the cast is null if the replacement is no PRJMaterialP, and then the board has no
// emc material.
void GOPCB::replaceUses(const ReplaceUse& replace) { emc_ = dynamic_cast<PRJMaterialP*>(replace(emc_.get())); }

// Checks

std::vector<uint32_t> GOPCB::validate() const {
  // Collects all problems instead of stopping at the first, in a fixed order that tellProblems
  // relies on. It returns early where later checks would have nothing to work with.
  const PCBRecord& r = record_;
  std::vector<uint32_t> problems;
  const auto require = [&problems](bool holds, Problem problem) {
    if (!holds) problems.push_back(problem);
  };
  const bool isByLayers = r.mode == BoardMode::byLayers, isByMass = r.mode == BoardMode::byMass;
  const bool hasLayers = r.layerCount >= 1 && r.layerCount <= PCBRecord::mostLayers;
  require(!isByLayers || hasLayers, wrongLayerCount);
  // A child that is no GOGenericObject cannot be asked, and counts as good.
  const auto isBad = [](const auto& child) {
    const auto* const part = dynamic_cast<const GOGenericObject*>(child.get());
    return part && !part->isValid();
  };
  require(std::ranges::none_of(userChildren(), isBad), badComponent);
  // Compared only with a usable number of layers, so a wrong number is reported once and not as
  // too much conductor as well.
  require(!isByLayers || !hasLayers || atLeastNearly(r.getVolume(), r.getConductorVolume()), tooMuchConductor);
  require(!isNoLength(r.length), noLength);
  require(!isNoLength(r.width), noWidth);
  require(isConducting() || r.topRoughness >= 0, negativeTopRoughness);
  require(isConducting() || r.bottomRoughness >= 0, negativeBottomRoughness);
  // By mass the composition is no percentage, so neither 0 nor 100 bounds it. Its limits follow
  // from the materials further down.
  require(isByMass || r.composition >= 0 || nearlyZero(r.composition), negativePercentage);
  require(isByMass || isByLayers || atLeastNearly(100, r.composition), percentageAbove100);
  // A board that does not conduct needs no thickness and no materials, so the rest does not
  // concern it.
  if (!isConducting()) return problems;

  require(!isNoLength(r.thickness), noThickness);
  const PRJMaterialP *const dielectric = asMaterial(getDielectricMaterial()), *const conductor =
                                                                                  asMaterial(getConductorMaterial());
  // At 100 percent no dielectric is needed and at 0 no conductor. At 30 both are, and then both
  // must be plain. By mass both are required whatever the number says.
  const bool hasDielectric = isByMass || !nearlyEqual(r.composition, 100),
             hasConductor = isByMass || !nearlyZero(r.composition), isMixed = hasDielectric && hasConductor;
  // A missing material passes as plain, so that it is reported as missing and not a second time as
  // unplain.
  const auto isPlain = [](const PRJMaterialP* material) { return !material || material->isSimpleConductivity(0); };
  require(!hasDielectric || dielectric, noDielectric);
  require(!isMixed || isPlain(dielectric), unplainDielectric);
  require(!hasConductor || conductor, noConductor);
  require(!isMixed || isPlain(conductor), unplainConductor);
  if (!isByMass || !dielectric || !conductor) return problems;

  // With equal densities the mass tells nothing about the shares of the two materials, so the
  // limits are not even tried.
  if (haveSameDensity(*dielectric, *conductor)) {
    problems.push_back(equalDensities);
    return problems;
  }
  const auto [lowest, highest] = getMassLimits(r, *dielectric, *conductor);
  // Decides which of two problems is reported: the reversed one stands for a dielectric that is
  // denser than the conductor.
  const bool isUsual = conductor->getDensity() >= dielectric->getDensity();
  require(atLeastNearly(r.composition, lowest) && atLeastNearly(highest, r.composition),
          isUsual ? tooLightOrHeavy : tooLightOrHeavyReversed);
  return problems;
}

// What a user can hardly see in the sheet. The messages have numbers of their own.
void GOPCB::tellProblems() const {
  constexpr struct {
    Problem problem;
    unsigned message;
  } messages[] = {{unplainDielectric, 21}, {unplainConductor, 21},        {tooLightOrHeavy, 22},
                  {equalDensities, 23},    {tooLightOrHeavyReversed, 22}, {tooMuchConductor, 24}};
  // The order of validate decides, and the first problem with a row in the table is the one
  // posted. Missing length together with equal densities posts 23, as missing length has no row.
  for (const uint32_t problem : validate()) {
    for (const auto& row : messages) {
      if (row.problem != problem) continue;
      ModelMessageSink::post(ModelMessageSink::smartParts, ModelMessageSink::error, row.message, getName());
      return;
    }
  }
}

// Its components

std::vector<GOComponent*> GOPCB::getComponents() const {
  // The pointers are borrowed from the children and hold as long as those stay on the board.
  // Deactivated components are included, so callers that add something up must test for them.
  std::vector<GOComponent*> components;
  for (const auto& child : userChildren()) {
    if (auto* const component = dynamic_cast<GOComponent*>(child.get())) components.push_back(component);
  }
  return components;
}

template <class Value>
double GOPCB::sum(uint32_t side, Value value) const {
  double total = 0;
  for (GOComponent* const component : getComponents()) {
    // Side 0 is the top, and any other number is taken as 1.
    const bool isThere = component->getSide() == (side == 0 ? 0u : 1u);
    if (isThere && component->state.deactivated != 1) total += value(*component);
  }
  return total;
}

double GOPCB::getMeanComponentHeight(uint32_t side) const {
  const double area = static_cast<double>(record_.length) * record_.width;
  // The volumes are spread over the whole board: a footprint of 2 with height 3 on a board of 4 by
  // 5 gives 6 / 20 = 0.3. Without an area the mean is 0, which avoids the division.
  const auto volume = [](const GOComponent& component) { return component.getFootprintArea() * component.getHeight(); };
  return nearlyZero(area) ? 0 : sum(side, volume) / area;
}

double GOPCB::getSurfaceHeight(uint32_t side) const {
  if (isConducting()) return side == 0 ? record_.thickness : 0;
  // The means of both sides are worked out together and kept until heightsFrom_ reports a change,
  // so asking for one side after the other costs one calculation.
  if (heightsFrom_.haveChanged()) {
    const Reading reading(heightsFrom_);
    countAsRead();
    meanHeights_ = {getMeanComponentHeight(0), getMeanComponentHeight(1)};
  }
  heightsFrom_.readAgain();
  // The bottom lies below the board, hence the sign: a mean height of 0.3 there gives -0.3.
  return side == 0 ? meanHeights_[0] : -meanHeights_[1];
}

double GOPCB::getPercentageCoverage(uint32_t side) const {
  const double area = static_cast<double>(record_.length) * record_.width;
  // Footprints are simply added, so components that overlap count twice and the result can exceed
  // 100.
  return nearlyZero(area) ? 0
                          : 100 * sum(side, [](const auto& component) { return component.getFootprintArea(); }) / area;
}

double GOPCB::getTotalComponentPower() const {
  const auto power = [](const GOComponent& component) { return component.getTotalPowerValue(); };
  return sum(0, power) + sum(1, power);
}

// The result tells whether an active component exists, not whether the power differs from 0. For a
// deactivated board power is left untouched, so callers must look at the result first.
bool GOPCB::getTotalPower(double& power, PowerMemo* memo) {
  if (state.deactivated == 1) {
    tellDevelopers(std::string("PCB De-Activated <") + getName() + ">\n");
    return false;
  }
  // The default iterator merely fills the place when there is no memo. It must not be compared,
  // hence the test of memo ahead of it.
  const auto known = memo ? memo->find(getSerial()) : PowerMemo::iterator();
  if (memo && known != memo->end()) return power = known->second.first, known->second.second;
  const auto isActive = [](const GOComponent* component) { return component->state.deactivated != 1; };
  const bool hasPower = std::ranges::any_of(getComponents(), isActive);
  power = getTotalComponentPower();
  if (memo) memo->emplace(getSerial(), std::pair(power, hasPower));
  return hasPower;
}

bool GOPCB::takeChild(std::unique_ptr<PRJTransfObj>& child, std::optional<std::size_t> place) {
  // The plain pointer is fetched first, because child may have given up its object once the base
  // class has taken it. Anything but a GOComponent is refused.
  auto* const component = dynamic_cast<GOComponent*>(child.get());
  if (!component || !SmartPart::takeChild(child, place)) return false;
  valuesChanged();
  // Comes after the base class has accepted the component, so that placing it can count on the
  // board as its parent.
  component->placeOnBoard();
  return true;
}

void GOPCB::childLeft(PRJTransfObj& child) {
  SmartPart::childLeft(child);
  valuesChanged();
}

// The primitives

void GOPCB::makePrimitives() {
  // The board itself must be added first, since getBoardMaterial takes the first primitive for the
  // block.
  isConducting() ? addBlock() : addPlate();
  addSpreadHeat(1);
  addSpreadHeat(0);
}

void GOPCB::addBlock() {
  auto& block =
      add<PRJSolidCuboid>("ConductingBoard", Vector3D(), Vector3D(record_.length, record_.width, record_.thickness));
  auto material = makeBoardMaterial(record_, asMaterial(getDielectricMaterial()), asMaterial(getConductorMaterial()));
  // Without a material from makeBoardMaterial the block stands there bare, and getBoardMaterial
  // then gives null.
  if (material) block.attachAttribute(generate(std::move(material)));
}

void GOPCB::addPlate() {
  auto& plate =
      add<PRJPCBPrimitiveCuboid>("NonConductingBoard", Vector3D(), Vector3D(record_.length, record_.width, 1));
  // The flag is tested in the loop condition, so both sides are set or neither is.
  for (int side = 0; record_.keypointComponentHeight == 1 && side < 2; ++side) plate.setComponentSide(side);
  plate.setCollapse(1, 3);
  EntityRecord identity;
  identity.setName("PCBProperty");
  const auto heights = [this](uint32_t side, float roughness) {
    return PRJPCBPrimitiveP::SideHeights{roughness, static_cast<float>(getMeanComponentHeight(side))};
  };
  plate.attachPCBPrimitive(generate(std::make_unique<PRJPCBPrimitiveP>(identity, heights(0, record_.topRoughness),
                                                                       heights(1, record_.bottomRoughness))));
}

// Of the components that have no geometry of their own, and on a board that does not conduct what passes through it.
void GOPCB::addSpreadHeat(uint32_t side) {
  double power = 0;
  for (const GOComponent* const component : getComponents()) {
    // All active components are asked about this side, not just those mounted on it, since
    // getPowerToBoardSide takes the side as an argument.
    if (component->state.deactivated != 1) power += component->getPowerToBoardSide(side);
  }
  // Judged by the sum, so contributions that cancel out leave no source either.
  if (nearlyZero(power)) return;
  const bool isTop = side == 0;
  auto& plate =
      add<PRJSourceCuboid>(isTop ? "TopSmearedSource" : "BottomSmearedSource", Vector3D(0, 0, getSurfaceHeight(side)),
                           Vector3D(record_.length, record_.width, 1));
  plate.setCollapse(1, 3);
  // True for the top of a board that does not conduct and for the bottom of one that does, false
  // for the other two cases.
  plate.setSide(isConducting() != isTop);
  plate.attachAttribute(generate(makeHeatSource(isTop ? "TopSource" : "BottomSource", power)));
}

const PRJMaterialP* GOPCB::getBoardMaterial() const {
  // build is not const, so the cast lets a const query create the primitives it needs. A board
  // that does not conduct is not built for this.
  const bool hasBlock = isConducting() && const_cast<GOPCB*>(this)->build();
  return hasBlock ? primitives().front()->getAttributeAs<PRJMaterialP>(AttributeType::material) : nullptr;
}

float GOPCB::getInPlaneConductivity() const {
  const PRJMaterialP* const material = getBoardMaterial();
  // 0 means that there is no material to ask, be it a board that does not conduct or one that
  // failed to build. getNormalConductivity does the same for direction 3.
  return material ? material->getConductivityAt(1, 0) : 0;
}

float GOPCB::getNormalConductivity() const {
  const PRJMaterialP* const material = getBoardMaterial();
  return material ? material->getConductivityAt(3, 0) : 0;
}

void GOPCB::accept(ZYNVisitor& visitor) {
  visitor.visitGOPCB(*this);
  // Whether the components are visited is up to the visitor, but leaveGOPCB follows in either
  // case.
  if (visitor.visitsSmartPartChildren()) walkUserChildren(visitor);
  visitor.leaveGOPCB(*this);
}

void GOPCB::acceptPrimitives(ZYNVisitor& visitor) {
  if (!build()) return;
  for (const auto& child : primitives()) {
    // The heat sources are shown only with keypointComponentHeight at 1, the block or plate in any
    // case.
    const bool isHeat = child->getTypeCode() == TypeCode::sourceCuboid;
    if (!isHeat || record_.keypointComponentHeight == 1) child->accept(visitor);
  }
}

// What the components make of themselves stands in assemblies of theirs. Equal powers share one source.
GOGenericObject::Pieces GOPCB::decompose() {
  if (!isConducting()) return {};
  Pieces pieces = copyPrimitives();
  if (!pieces.assembly) return pieces;
  for (GOComponent* const component : getComponents()) {
    Pieces own = component->decompose();
    if (!own.assembly) continue;
    // The attributes must move along with the assembly, whose objects refer to them.
    std::ranges::move(own.attributes, std::back_inserter(pieces.attributes));
    pieces.assembly->addChild(std::move(own.assembly));
  }
  // Gathered once the assemblies of the components are in, so that sources are shared across the
  // whole board.
  std::vector<PRJTransfObj*> all;
  pieces.assembly->appendDescendants(all);
  std::map<float, PRJSourceP*> known;
  for (PRJTransfObj* const object : all) {
    auto* const source = object->getAttributeAs<PRJSourceP>(AttributeType::source);
    if (!source) continue;
    const float power = source->getSourceValue(PRJSourceP::temperature);
    // Searched one by one rather than by key, since powers that differ by rounding should match
    // too. With powers 2, 5 and 2 the third object gets the source of the first.
    const auto same = std::ranges::find_if(known, [&](const auto& one) { return nearlyEqual(one.first, power); });
    if (same == known.end()) {
      known.emplace(power, source);
    } else if (same->second != source) {
      // The shared source is attached before the old one is checked, because only then can its use
      // count have dropped to 0. A source that another object still uses stays in the list.
      object->attachAttribute(*same->second);
      const auto isUnused = [source](const auto& attribute) {
        return &attribute->entity() == source && source->getUseCount() == 0;
      };
      std::erase_if(pieces.attributes, isUnused);
    }
  }
  return pieces;
}

// Attributes

bool GOPCB::attachAttribute(Interface::IProperty& attribute, int face) {
  // The same test guards attaching and detaching, so a type the board does not accept is refused
  // before the base class sees it.
  return canAttachAttribute(attribute.getTypeCode()) && SmartPart::attachAttribute(attribute, face);
}

bool GOPCB::detachAttribute(uint32_t type, int face) {
  return canAttachAttribute(type) && SmartPart::detachAttribute(type, face);
}

// Size and boxes

bool GOPCB::resize(const Vector3D& size) {
  // Works on a copy, so the board keeps its record until tryRecord has the whole new size. The
  // signs of length and width are dropped.
  PCBRecord wanted = record_;
  wanted.length = static_cast<float>(std::abs(size.x));
  wanted.width = static_cast<float>(std::abs(size.y));
  // A board that does not conduct is flat: its height is that of its components, and tells nothing of its thickness.
  const double components = getLocalBoundingBox().size().z - (isConducting() ? record_.thickness : 0);
  // What the components add to the box is taken off again: with a thickness of 2 and a box 6 high
  // they take 4, so a wanted height of 7 gives a thickness of 3.
  const double thickness = std::abs(size.z) - components;
  const bool tellsThickness = isConducting() || nearlyZero(components);
  // A thickness near zero keeps the old one. A negative one, from a height less than the
  // components need, goes on to tryRecord.
  if (tellsThickness && !nearlyZero(thickness)) wanted.thickness = static_cast<float>(thickness);
  if (!tryRecord(wanted)) return tellProblems(), false;
  return true;
}

ZYNDoubleBox GOPCB::getLocalBoundingBox() {
  if (!build()) return {};
  const double top = getSurfaceHeight(0), bottom = getSurfaceHeight(1);
  double high = top, low = bottom;
  for (const GOComponent* const component : getComponents()) {
    // On a board that does not conduct the mean heights from getSurfaceHeight already stand for
    // the components. On a block each one with a volume counts: thickness 2 with 3 on top and 1
    // below reaches from -1 to 5.
    if (!isConducting() || !component->hasVolume()) continue;
    component->getSide() == 0 ? high = std::max(high, top + component->getHeight())
                              : low = std::min(low, bottom - component->getHeight());
  }
  ZYNDoubleBox box = boxOf(primitives());
  uniteBoxes(box, {0, record_.length, 0, record_.width, low, high, high == low, 3});
  return box;
}

ZYNDoubleBox GOPCB::getGlobalBounds() {
  ZYNDoubleBox bounds = getGlobalBox();
  // Without a valid box of its own the board returns at once, and its children are not asked.
  if (!bounds.valid) return bounds;
  for (const Children* const list : {&primitives(), &userChildren()}) {
    for (const auto& child : *list) uniteBoxes(bounds, child->getInflatedBox());
  }
  return bounds;
}

PRJTransfObj::InflationBox GOPCB::getInflationBoxForDimension(int dimension) {
  if (!build()) return {};
  InflationBox result = getInflationBox(dimension);
  // Components are united as well as primitives, so a component's inflation can widen the result
  // beyond the board.
  for (const Children* const list : {&primitives(), &userChildren()}) {
    for (const auto& child : *list) uniteBoxes(result.box, child->getEffectiveInflationBox(dimension).box);
  }
  return result;
}

void GOPCB::resetInflationBox(BoxCache& cache) {
  SmartPart::resetInflationBox(cache);
  // The components contribute to getInflationBoxForDimension, so their boxes must be reset along
  // with that of the board.
  for (const auto& child : userChildren()) child->resetInflationBox(cache);
}
