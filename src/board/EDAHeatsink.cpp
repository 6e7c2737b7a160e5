/*
 * Presents a heat sink as one object although its settings lie in two children: the body, and a
 * flat interface block whose lower face carries a resistance as a surface finish. The body fills
 * and applies the same data set as the heat sink, under BodySettings, which hides the settings
 * that are not its own. applyInterface then chooses a finish, splits a copy off a shared one when
 * the resistance changes, and writes unit and resistance. Without an interface block both
 * children's parts are skipped and EDAObject does the rest.
 */
#include "board/EDAHeatsink.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "attributes/PRJSurfaceP.h"
#include "base/ModelMessageSink.h"
#include "data/DataChangeRecord.h"
#include "geometry/PRJSolidCuboid.h"
#include "hostdata/EDAHeatsinkDataSet.h"

using zyndata::Change;
using zyndata::EDAHeatsinkDataSet;

namespace {

constexpr int lowZ = 6;  // the face of the interface that carries its resistance

// That of the interface itself: its material has one for everything that is made of it.
PRJSurfaceP* getFinish(const PRJSolidCuboid& interface) {
  return dynamic_cast<PRJSurfaceP*>(interface.getOwnAttribute(AttributeType::surface, lowZ));
}

bool isUsedElsewhere(const PRJSurfaceP& finish, const PRJSolidCuboid& interface) {
  const auto isHere = [&](const AttachmentTable::Attached& row) { return row.entity == &finish; };
  // Attachments to several faces of this block count as its own uses: with two of them here, a use
  // count of 2 means that the finish is not shared, and 3 that something else uses it.
  return finish.getUseCount() > std::ranges::count_if(interface.attachments().getOwn(), isHere);
}

void tellWithoutSurface(const EDAHeatsink& sink) {
  const std::string text = "\"" + std::string(sink.getName()) + "\" has no surface finish that takes its resistance";
  ModelMessageSink::post(ModelMessageSink::general, ModelMessageSink::warning, ModelMessageSink::wholeText,
                         text.c_str());
}

// While the body fills or applies the data set of its heat sink, it sees its own settings alone.
class BodySettings {
 public:
  enum Use { filled, applied };
  BodySettings(EDAHeatsinkDataSet& set, Use use) : use_(use) {
    std::vector<zyndata::Property*> all;
    set.getProperties(all);
    for (zyndata::Property* const setting : all) {
      // Where an id occurs twice, the property that the set finds under it stays and the other one
      // is hidden too.
      if (EDAHeatsinkDataSet::isOfBody(setting->propertyId) && set.getProperty(setting->propertyId) == setting)
        continue;
      others_.emplace_back(setting, setting->valid);
      setting->valid = false;
    }
  }
  BodySettings(const BodySettings&) = delete;
  BodySettings& operator=(const BodySettings&) = delete;
  ~BodySettings() {
    for (const auto& [setting, valid] : others_) {
      setting->valid = valid;
      if (use_ == filled) setting->resetState();  // the heat sink loads what is its own
    }
  }

 private:
  Use use_;
  std::vector<std::pair<zyndata::Property*, bool>> others_;
};

}  // namespace

PRJTransfObj* EDAHeatsink::getBody() const { return userChildren().empty() ? nullptr : userChildren().front().get(); }

PRJSolidCuboid* EDAHeatsink::getInterface() const {
  for (const auto& child : userChildren()) {
    // The first flat block counts; a block with thickness, such as a plain body, is passed over.
    const bool isFlatBlock = child->getTypeCode() == TypeCode::solidCuboid && child->getCollapsedTo() != 0;
    if (isFlatBlock) return dynamic_cast<PRJSolidCuboid*>(child.get());
  }
  return nullptr;
}

void EDAHeatsink::fillDataSet(zyndata::DataSet& all) {
  auto* const set = dynamic_cast<EDAHeatsinkDataSet*>(&all);
  const PRJSolidCuboid* const interface = set ? getInterface() : nullptr;
  if (interface) {
    PRJTransfObj& body = *getBody();
    set->bodyType = body.getTypeCode();
    {
      // Has to end before the lines below, because its destructor resets the settings it hid, and
      // values loaded into them earlier would be lost.
      const BodySettings alone(*set, BodySettings::filled);
      body.fillDataSet(*set);
    }
    const auto [material, inherited] = body.getAttachmentFor(AttributeType::material);
    set->bodyMaterial.initAttachment(material, inherited);
    PRJSurfaceP* const surface = getFinish(*interface);
    set->interfaceSurface.initAttachment(surface, false);
    if (surface) {
      set->interfaceResistanceUnit.initValue(surface->getSurfaceResistanceUnit());
      set->interfaceResistance.initValue(surface->getRSurfSolid());
    }
  }
  EDAObject::fillDataSet(all);
}

void EDAHeatsink::applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) {
  auto* const now = dynamic_cast<EDAHeatsinkDataSet*>(&next);
  auto* const old = dynamic_cast<EDAHeatsinkDataSet*>(&previous);
  if (now && old && getInterface()) {
    applyBody(*now, *old, record);
    applyInterface(*now, *old, record);
  }
  EDAObject::applyDataSet(next, previous, record);
}

void EDAHeatsink::applyBody(EDAHeatsinkDataSet& next, EDAHeatsinkDataSet& previous, zyndata::DataChangeRecord& record) {
  // applyDataSet has made sure of an interface, which is itself a child, so there is a first child
  // to return.
  PRJTransfObj& body = *getBody();
  {
    const BodySettings fromNext(next, BodySettings::applied), toPrevious(previous, BodySettings::applied);
    body.applyDataSet(next, previous, record);
  }
  if (body.exchangeAttachment(next.bodyMaterial, previous.bodyMaterial, next.holdsPrevious)) {
    record.addChangedAttribute(AttributeType::material);
    record.markAttached(AttributeType::material, Change::parameter);
  }
  zyndata::AttributeResolver* const resolver = next.getAttributeResolver();
  if (resolver && record.hasFlag18Or0Or1()) resolver->notifyChanged(body);
}

// Values that are chosen with another surface finish are meant for that one.
void EDAHeatsink::applyInterface(EDAHeatsinkDataSet& next, EDAHeatsinkDataSet& previous,
                                 zyndata::DataChangeRecord& record) {
  PRJSolidCuboid& interface = *getInterface();
  zyndata::AttributeResolver* const resolver = next.getAttributeResolver();
  const auto hang = [&](Interface::IProperty* chosen) {
    const bool isOfFace = interface.getAttributeOrigin(AttributeType::surface, lowZ) == AttributeOrigin::face;
    // A second call in the same change must not overwrite what the first one stored: when a chosen
    // finish is shared and gets a copy at once, undo still has to return to the finish before
    // both. A finish that does not come from this face is stored as null, so that undo does not
    // fix an inherited one to the face.
    if (!previous.interfaceSurface.isModified()) {
      previous.interfaceSurface.setAttachment(isOfFace ? getFinish(interface) : nullptr, false);
    }
    interface.notifyAttachmentChange(chosen, AttributeType::surface, resolver, lowZ);
    record.addChangedAttribute(AttributeType::surface);
    record.markAttached(AttributeType::surface, Change::parameter);
    return true;
  };
  const auto chooseSurface = [&] {
    Interface::IProperty* chosen;
    return next.interfaceSurface.getModifiedAttachment(chosen) && chosen != getFinish(interface) && hang(chosen);
  };
  // Keeps a new resistance from reaching the other users of a finish. With 0.1 shared and 0.2
  // given, the interface gets a copy that still has 0.1, and changeSurface then writes 0.2 to that
  // copy. An undo makes no copy, as it has the earlier attachment to bring back.
  const auto takeOwn = [&] {
    const PRJSurfaceP* const shared = getFinish(interface);
    if (next.holdsPrevious || !shared || !isUsedElsewhere(*shared, interface)) return false;
    double resistance = shared->getRSurfSolid();
    next.interfaceResistance.getModifiedValue(resistance);
    // Rounded to float just as changeSurface will write it, so that a value that ends up the same
    // makes no copy.
    if (shared->getRSurfSolid() == static_cast<float>(resistance)) return false;  // a unit is that of all
    auto* const own =
        dynamic_cast<PRJSurfaceP*>(resolver ? resolver->createAttribute(AttributeType::surface) : nullptr);
    if (!own) return false;
    SurfaceAttributeRecord values;
    own->setFromRecord(shared->toRecord(values));
    return hang(own);
  };
  const auto changeSurface = [&] {
    PRJSurfaceP* const surface = getFinish(interface);
    unsigned unit;
    double resistance;
    // isGiven is asked for even without a surface, because the warning below depends on it; the
    // value is then dropped.
    const bool hasUnit = surface && next.interfaceResistanceUnit.getModifiedValue(unit),
               isGiven = next.interfaceResistance.getModifiedValue(resistance), hasResistance = surface && isGiven;
    if (isGiven && !surface) tellWithoutSurface(*this);
    if (hasUnit) {
      previous.interfaceResistanceUnit.setStoredValue(surface->getSurfaceResistanceUnit());
      surface->setSurfaceResistanceUnit(unit);
    }
    if (hasResistance) {
      previous.interfaceResistance.setStoredValue(surface->getRSurfSolid());
      surface->setRSurfSolid(static_cast<float>(resistance));
    }
    if (!hasUnit && !hasResistance) return false;
    record.mark(Change::parameter);
    if (resolver) resolver->notifyChanged(*surface);
    return true;
  };
  // In a new change the order matters: the values must land on the finish just chosen, and on the
  // copy instead of the shared one.
  takeInOrder(next, previous, {chooseSurface, takeOwn, changeSurface});
}

void EDAHeatsink::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<EDAHeatsinkDataSet*>(&all)) {
    exchangePlacement(x, *set, Turning::done, set->zRotation);
    x(set->interfaceType, interfaceType);
    PRJTransfObj* const body = getInterface() ? getBody() : nullptr;
    // A block is sized and placed here; a body of another type goes by the settings it handles
    // itself in fillDataSet and applyDataSet.
    if (body && body->getTypeCode() == TypeCode::solidCuboid) {
      x(set->sizeLengthUnit, body->state.lengthUnit, Change::parameter);
      x(set->blockSize,
        zyndata::Access{[body] { return body->getRelativeExtentSize(); },
                        [body](const Vector3D& size) { body->resizeTo(size); }},
        Change::geometry);
      x(set->blockPlace, placeOf(*body), Change::geometry);
    }
  }
  EDAObject::exchange(x, all);
}
