// Attributes that the project itself makes sure of, and the names that it gives them.
#include <algorithm>

#include "attributes/PRJGridConstraintP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJSurfaceP.h"
#include "attributes/TypicalMaterials.h"
#include "data/TypeCode.h"
#include "model/AttributeCarrier.h"
#include "project/ProjectAttributes.h"

namespace {

// Wraps a record in the form that `createFromRecord` takes. The mask is copied as well, because
// the wrapper has a field of its own for it.
template <class Record>
TypedAttributeRecord typed(uint32_t type, const Record& record) {
  TypedAttributeRecord typed;
  typed.type = type;
  typed.availabilityMask = record.availabilityMask;
  typed.set(record);
  return typed;
}

// The base is cut so that the whole fits.
std::string makeName(std::string_view base, std::string_view suffix) {
  // The inner minimum keeps the unsigned subtraction from wrapping round: a suffix longer than the
  // limit leaves room 0.
  const std::size_t room = EntityRecord::maxNameLength - std::min(suffix.size(), EntityRecord::maxNameLength);
  return std::string(base.substr(0, room)).append(suffix);
}

}  // namespace

// A material that has the name already is answered as it is, whatever its content, and both
// records are ignored. Otherwise the surface is settled first, since the material's record has to
// name it.
PRJMaterialP* ProjectAttributes::findOrCreateMaterial(const MaterialAttributeRecord& material,
                                                      const SurfaceAttributeRecord& finish) {
  if (auto* const found = library_.findByName<PRJMaterialP>(material.identity.getName())) return found;
  const PRJProperty* surface = library_.find<PRJSurfaceP>(finish.identity.serial);
  if (!surface || surface->getIdentity().getName() != finish.identity.getName()) {  // a user may have changed it since
    TypedAttributeRecord record = typed(AttributeType::surface, finish);
    surface = createFromRecord(record).attribute;
  }
  MaterialAttributeRecord finished = material;
  // The surface may have another serial than `finish` asked for, so its own identity is taken.
  if (surface) finished.surfaceFinish = surface->getIdentity();
  TypedAttributeRecord record = typed(AttributeType::material, finished);
  return static_cast<PRJMaterialP*>(createFromRecord(record).attribute);
}

PRJMaterialP* ProjectAttributes::getTypicalMaterial(Typical which) {
  // The value of `which` is the row's index, so the rows must keep the order of the enumerators. A
  // row without `adjust` uses the records as `init` leaves them.
  constexpr struct {
    void (*init)(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish);
    void (*adjust)(MaterialAttributeRecord& material) = nullptr;
  } rows[] = {{initEpoxyResinTypicalRecords},
              {initCopperPureRecords},
              {initCopperPureRecords, setEMBlockCopper},
              {initTypicalPlasticPackageRecords, setEMBlockPlasticPackage},
              {initFR4Records, setEMBlockFR4}};
  const auto& [init, adjust] = rows[static_cast<std::size_t>(which)];
  MaterialAttributeRecord material;
  SurfaceAttributeRecord finish;
  init(material, finish);
  if (adjust) adjust(material);
  return findOrCreateMaterial(material, finish);
}

// When the name is missing, type and sub-kind choose a typical material instead, which may have
// another name; `wasMissing` tells the caller so. Sub-kind 1 asks for copper and matters for
// boards and heat sinks alone.
PRJMaterialP* ProjectAttributes::getDefaultMaterial(std::string_view name, uint32_t typeCode, uint32_t subKind,
                                                    bool& wasMissing) {
  auto* const found = library_.findByName<PRJMaterialP>(name);
  wasMissing = !found;
  if (found) return found;
  const bool isCopper = subKind == 1;
  switch (typeCode) {
    case TypeCode::board:
      return getTypicalMaterial(isCopper ? Typical::boardCopper : Typical::fr4);
    case TypeCode::component:
      return getTypicalMaterial(Typical::plasticPackage);
    case TypeCode::heatSink:
      return getTypicalMaterial(isCopper ? Typical::copper : Typical::epoxyResin);
    default:
      return getTypicalMaterial(Typical::boardCopper);
  }
}

void ProjectAttributes::addNetGridConstraints(AttributeCarrier& net, std::string_view name,
                                              const std::array<double, 3>& cellSizes) {
  state_.modified = 1;
  // Noted before anything is attached, so that what is attached below cannot affect the choice. A
  // direction that has a constraint for the running analysis keeps it.
  std::array<bool, 3> isFree;
  for (int i = 0; i < 3; ++i) isFree[i] = !net.getGridConstraint(i + 1, currentProductMode().analysis);

  const auto& [x, y, z] = cellSizes;
  const auto constraint = [&](std::string_view suffix, double cellSize) -> PRJProperty& {
    GridConstraintAttributeRecord record;
    initGridConstraintRecord(record, makeName(name, suffix).c_str());
    record.minimumSize = static_cast<float>(cellSize / 2);
    record.hasMinimumSize = 1;
    auto made = std::make_unique<PRJGridConstraintP>(record);
    // An existing duplicate is shared and `made` is dropped. The result of `add` can be
    // dereferenced because grid constraints have a rule in the library.
    PRJProperty* const found = findDuplicate(*made);
    return found ? *found : *library_.add(std::move(made));
  };
  // Directions 1 and 2 share one constraint, made from the smaller cell size. Sizes 0.4, 0.6 and
  // 0.1 give minimum sizes of 0.2 in plane and 0.05 for the normal. Both constraints are made even
  // when no direction is free.
  PRJProperty &inPlane = constraint("_xy", std::min(x, y)), &normal = constraint("_z", z);
  for (int i = 0; i < 3; ++i) {
    if (!isFree[i]) continue;
    net.attachGridConstraint(i < 2 ? inPlane : normal, i + 1);
    state_.gridOutOfDate = 1;
  }
}

bool ProjectAttributes::isGridConstraintNameUsed(std::string_view name) const {
  return library_.findByName<PRJGridConstraintP>(name);
}

std::string ProjectAttributes::suggestGridConstraintName(std::string_view base) const {
  // Ends at the first name that no grid constraint has; attributes of other types are not asked.
  for (uint32_t n = 0;; ++n) {
    std::string name = makeName(base, '_' + letterSuffix(n));
    if (!isGridConstraintNameUsed(name)) return name;
  }
}

// Writes n in base 26 with `a` as the digit 0: 0 gives "a", 25 gives "z", 26 gives "ba" and 27
// "bb". No two numbers share a suffix, so the search above does not try the same suffix twice.
std::string ProjectAttributes::letterSuffix(uint32_t n) {
  std::string letters = n < 26 ? "" : letterSuffix(n / 26);
  return letters += static_cast<char>('a' + n % 26);
}
