#include "datasets/AttachmentDataSet.h"

#include <memory>

namespace zyndata {
namespace {

// In the order of the sheet. Groups of faces and directions stand between lines, except the ambients.
constexpr unsigned sheetOrder[] = {AttributeType::material,  AttributeType::surface,   AttributeType::surfaceExchange,
                                   AttributeType::thermal,   AttributeType::radiation, AttributeType::gridConstraint,
                                   AttributeType::occupancy, AttributeType::source,    AttributeType::resistance,
                                   AttributeType::ambient,   AttributeType::fluid,     AttributeType::transient};

struct SearchRow {
  std::string_view key;
  unsigned firstId, type;
  // Of the entries that follow a group; their ids begin after that of the selector.
  std::initializer_list<std::string_view> members = {};
};
const SearchRow searchRows[] = {
    {"materialAttachment", 1152, AttributeType::material},
    {"surfaceAttachment",
     1153,
     AttributeType::surface,
     {"verboseSurfaceX0High", "verboseSurfaceX0Low", "verboseSurfaceY0High", "verboseSurfaceY0Low",
      "verboseSurfaceZ0High", "verboseSurfaceZ0Low", "verboseSurfaceSlope"}},
    {"surfaceExchangeAttachment",
     1162,
     AttributeType::surfaceExchange,
     {"verboseSurfaceExchangeX0High", "verboseSurfaceExchangeX0Low", "verboseSurfaceExchangeY0High",
      "verboseSurfaceExchangeY0Low", "verboseSurfaceExchangeZ0High", "verboseSurfaceExchangeZ0Low",
      "verboseSurfaceExchangeSlope"}},
    {"thermalAttachment", 1171, AttributeType::thermal},
    {"radiationAttachment",
     1172,
     AttributeType::radiation,
     {"verboseRadiationX0High", "verboseRadiationX0Low", "verboseRadiationY0High", "verboseRadiationY0Low",
      "verboseRadiationZ0High", "verboseRadiationZ0Low", "verboseRadiationSlope"}},
    {"gridConstraintAttachment",
     1181,
     AttributeType::gridConstraint,
     {"verboseGridConstraintX0", "verboseGridConstraintY0", "verboseGridConstraintZ0"}},
    {"sourceAttachment", 1186, AttributeType::source},
    {"resistanceAttachment", 1187, AttributeType::resistance},
    {"ambientAttachment",
     1188,
     AttributeType::ambient,
     {"verboseAmbientX0High", "verboseAmbientX0Low", "verboseAmbientY0High", "verboseAmbientY0Low",
      "verboseAmbientZ0High", "verboseAmbientZ0Low", "verboseAmbientSlope"}},
    {"fluidAttachment", 1197, AttributeType::fluid},
    {"transientAttachment", 1198, AttributeType::transient},
    {"occupancyAttachment", 1199, AttributeType::occupancy},
};

}  // namespace

AttachmentDataSet::AttachmentDataSet(AttributeResolver* resolver) : Cloned(resolver) {
  constexpr std::size_t slope = 6;
  for (FaceAttachmentProperty* group : {&surface, &surfaceExchange, &radiation, &ambient}) {
    group->setMemberValid(slope, false);
  }
  offer(false, {AttributeType::source, AttributeType::resistance, AttributeType::ambient, AttributeType::fluid,
                AttributeType::transient, AttributeType::occupancy});
}

AttachmentDataSet::~AttachmentDataSet() = default;

std::span<const unsigned> AttachmentDataSet::getTypes() { return sheetOrder; }

AttachmentPropertyGroup* AttachmentDataSet::groupFor(unsigned type) {
  switch (type) {
    case AttributeType::surface:
      return &surface;
    case AttributeType::surfaceExchange:
      return &surfaceExchange;
    case AttributeType::radiation:
      return &radiation;
    case AttributeType::ambient:
      return &ambient;
    case AttributeType::gridConstraint:
      return &gridConstraint;
    default:
      return nullptr;
  }
}

AttachmentProperty* AttachmentDataSet::entryFor(unsigned type) {
  if (AttachmentPropertyGroup* const group = groupFor(type)) return &group->selector;
  switch (type) {
    case AttributeType::material:
      return &material;
    case AttributeType::thermal:
      return &thermal;
    case AttributeType::source:
      return &source;
    case AttributeType::resistance:
      return &resistance;
    case AttributeType::fluid:
      return &fluid;
    case AttributeType::transient:
      return &transient;
    case AttributeType::occupancy:
      return &occupancy;
    default:
      return nullptr;
  }
}

Property* AttachmentDataSet::settingFor(unsigned type) {
  if (AttachmentPropertyGroup* const group = groupFor(type)) return group;
  return entryFor(type);
}

void AttachmentDataSet::offer(bool on, std::initializer_list<unsigned> types) {
  for (unsigned type : types) {
    if (Property* const offered = settingFor(type)) offered->setValid(on);
  }
}

// The attribute's type is the one under which the project has it.
void AttachmentDataSet::setAttachment(const Interface::IProperty* attribute) {
  const AttributeResolver* const resolver = getAttributeResolver();
  const unsigned id = attribute && resolver ? resolver->getAttributeId(*attribute) : 0;
  if (id == 0) return;
  for (unsigned type : sheetOrder) {
    if (resolver->getAttribute(type, id) == attribute) return entryFor(type)->setAttachment(attribute, false);
  }
}

bool AttachmentDataSet::hasDifferingFaceAttachments(unsigned type) {
  const AttachmentPropertyGroup* const group = type == AttributeType::gridConstraint ? nullptr : groupFor(type);
  return group && !group->uniform;
}

void AttachmentDataSet::switchFaces(std::initializer_list<int> off, std::initializer_list<int> on) {
  for (FaceAttachmentProperty* group : {&surface, &surfaceExchange, &radiation}) {
    for (int face : off) group->setMemberValid(face, false);
    for (int face : on) group->setMemberValid(face, true);
  }
}

void AttachmentDataSet::fillPropertySheet(PropertySheet& sheet) {
  attachments_.clearMembers();
  for (unsigned type : sheetOrder) {
    Property* const shown = settingFor(type);
    if (!shown->valid) continue;
    const bool framed = groupFor(type) && type != AttributeType::ambient;
    if (framed) attachments_.members.push_back(&splitter_);
    attachments_.members.push_back(shown);
    if (framed) attachments_.members.push_back(&splitter_);
  }
  if (!attachments_.members.empty()) sheet.addGroup(attachments_);
}

void AttachmentDataSet::appendFindProperties(FindProperties& list, AttributeResolver* resolver) {
  for (const auto& [key, firstId, type, members] : searchRows) {
    if (type == AttributeType::occupancy && productFacts(resolver).withholdsOptionalEntries) continue;
    list.push_back(std::make_unique<AttachmentProperty>(firstId, key, type, resolver));
    unsigned id = firstId + 2;
    for (std::string_view member : members) {
      list.push_back(std::make_unique<AttachmentProperty>(id++, member, type, resolver));
    }
  }
}

}  // namespace zyndata
