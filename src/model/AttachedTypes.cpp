/*
 * Decides whether an entity may hang under a kind, by what the entity turns out to be. A group has
 * to match the key of its group kind, an attribute with a library type has to match the row of the
 * kind, and a PRJTransfObj that is neither is refused.
 */
#include "model/AttachedTypes.h"

#include <algorithm>

#include "data/AttributeType.h"
#include "model/IProperty.h"
#include "model/PRJGroup.h"
#include "model/PRJTransfObj.h"

namespace {

struct AttachedType {
  AttachKind kind;
  uint32_t type;
};
// The other kinds are those of groups, and of what a part keeps for itself.
constexpr AttachedType attachedTypes[] = {{"material", AttributeType::material},
                                          {"thermal", AttributeType::thermal},
                                          {"radiation", AttributeType::radiation},
                                          {"surfacefinish", AttributeType::surface},
                                          {"surfaceexchange", AttributeType::surfaceExchange},
                                          {"ambient", AttributeType::ambient},
                                          {"transient", AttributeType::transient},
                                          {"fluid", AttributeType::fluid},
                                          {"resistance", AttributeType::resistance},
                                          {"fieldcomponent", AttributeType::fieldComponent},
                                          {"circuit", AttributeType::circuit},
                                          {"source", AttributeType::source},
                                          {"emsource", AttributeType::emSource},
                                          {"occupancy", AttributeType::occupancy},
                                          {"control", AttributeType::control},
                                          {"emoutput", AttributeType::emOutput},
                                          {"gridconstraint", AttributeType::gridConstraint}};

// A range test, so a type numbered above controlFrequency counts as made by a part, and
// canHangUnder lets it hang under any kind.
constexpr bool isOfLibrary(uint32_t type) { return type > 0 && type <= AttributeType::controlFrequency; }

}  // namespace

bool canHangUnder(AttachKind kind, const PRJEntity& entity) {
  if (const auto* const group = dynamic_cast<const PRJGroup*>(&entity)) {
    return groupKeys[static_cast<std::size_t>(group->getKind())] == kind;
  }
  const Interface::IProperty* const attribute = const_cast<PRJEntity&>(entity).asProperty();
  // What is neither group nor attribute is taken under any kind, unless it is a PRJTransfObj.
  if (!attribute) return !dynamic_cast<const PRJTransfObj*>(&entity);
  if (!isOfLibrary(attribute->getTypeCode())) return true;  // made by a part, for its own places
  // For a library type the row decides: "fan" has none and refuses them all, and "material" takes
  // the material type but not the thermal one.
  const auto* const row = std::ranges::find(attachedTypes, kind, &AttachedType::kind);
  return row != std::end(attachedTypes) && row->type == attribute->getTypeCode();
}
