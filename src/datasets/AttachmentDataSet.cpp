/*
 * Keeps an object's attachments by kind and drives them from one table that pairs each attribute
 * type with the member that holds it. settingFor() searches the table, and groupFor() and
 * entryFor() narrow its result to a group or a single entry. The constructor, the layout and the
 * search list walk the same table, so a new kind needs both a member and a row. offer() sets the
 * validity of a kind, and fillPropertySheet() leaves out the kinds without it.
 */
#include "datasets/AttachmentDataSet.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <memory>
#include <vector>

namespace zyndata {
namespace {

// Makes a plain function out of a pointer to a member, so that single entries and groups, which
// differ in type, fit one column of the table as Property&.
template <auto member>
Property& settingOf(AttachmentDataSet& set) {
  return set.*member;
}

// Groups of faces and directions stand between lines, except the ambients.
struct AttachmentRow {
  unsigned type;
  Property& (*settingIn)(AttachmentDataSet& set);
  std::array<std::string_view, 7> searchKeys{};  // of the entries of a group, whose ids follow that of the selector
};
// The order of the rows is the order on the sheet and the order in which setAttachment() tries the
// types. It is not that of the ids: occupancy stands seventh here but has the highest id, 1199.
constexpr AttachmentRow attachmentRows[] = {
    {AttributeType::material, settingOf<&AttachmentDataSet::material>},
    {AttributeType::surface,
     settingOf<&AttachmentDataSet::surface>,
     {"verboseSurfaceX0High", "verboseSurfaceX0Low", "verboseSurfaceY0High", "verboseSurfaceY0Low",
      "verboseSurfaceZ0High", "verboseSurfaceZ0Low", "verboseSurfaceSlope"}},
    {AttributeType::surfaceExchange,
     settingOf<&AttachmentDataSet::surfaceExchange>,
     {"verboseSurfaceExchangeX0High", "verboseSurfaceExchangeX0Low", "verboseSurfaceExchangeY0High",
      "verboseSurfaceExchangeY0Low", "verboseSurfaceExchangeZ0High", "verboseSurfaceExchangeZ0Low",
      "verboseSurfaceExchangeSlope"}},
    {AttributeType::thermal, settingOf<&AttachmentDataSet::thermal>},
    {AttributeType::radiation,
     settingOf<&AttachmentDataSet::radiation>,
     {"verboseRadiationX0High", "verboseRadiationX0Low", "verboseRadiationY0High", "verboseRadiationY0Low",
      "verboseRadiationZ0High", "verboseRadiationZ0Low", "verboseRadiationSlope"}},
    {AttributeType::gridConstraint,
     settingOf<&AttachmentDataSet::gridConstraint>,
     {"verboseGridConstraintX0", "verboseGridConstraintY0", "verboseGridConstraintZ0"}},
    {AttributeType::occupancy, settingOf<&AttachmentDataSet::occupancy>},
    {AttributeType::source, settingOf<&AttachmentDataSet::source>},
    {AttributeType::resistance, settingOf<&AttachmentDataSet::resistance>},
    {AttributeType::ambient,
     settingOf<&AttachmentDataSet::ambient>,
     {"verboseAmbientX0High", "verboseAmbientX0Low", "verboseAmbientY0High", "verboseAmbientY0Low",
      "verboseAmbientZ0High", "verboseAmbientZ0Low", "verboseAmbientSlope"}},
    {AttributeType::fluid, settingOf<&AttachmentDataSet::fluid>},
    {AttributeType::transient, settingOf<&AttachmentDataSet::transient>},
};

// The last of the seven keys is the slope's, so a face kind with a shorter list fails to compile.
// Grid constraint fills only three and passes because it does not hang on faces.
static_assert(std::ranges::all_of(attachmentRows,
                                  [](const AttachmentRow& row) {
                                    return !AttributeType::hangsOnFaces(row.type) || !row.searchKeys.back().empty();
                                  }),
              "what hangs on faces is sought by face");

constexpr auto attachmentTypes = [] {
  std::array<unsigned, std::size(attachmentRows)> types{};
  std::ranges::transform(attachmentRows, types.begin(), &AttachmentRow::type);
  return types;
}();

}  // namespace

AttachmentDataSet::AttachmentDataSet(AttributeResolver* resolver) : Cloned(resolver) {
  constexpr std::size_t slope = 6;
  constexpr unsigned atFirst[] = {AttributeType::material, AttributeType::surface,   AttributeType::surfaceExchange,
                                  AttributeType::thermal,  AttributeType::radiation, AttributeType::gridConstraint};
  for (const unsigned type : attachmentTypes) {
    // The group is used unchecked, so a type that hangs on faces must have a group as its member.
    if (AttributeType::hangsOnFaces(type)) groupFor(type)->setMemberValid(slope, false);
    // Occupancy, source, resistance, ambient, fluid and transient start switched off.
    if (std::ranges::find(atFirst, type) == std::end(atFirst)) offer(false, {type});
  }
}

AttachmentDataSet::~AttachmentDataSet() = default;

std::span<const unsigned> AttachmentDataSet::getTypes() { return attachmentTypes; }

Property* AttachmentDataSet::settingFor(unsigned type) {
  const auto* const row = std::ranges::find(attachmentRows, type, &AttachmentRow::type);
  return row == std::end(attachmentRows) ? nullptr : &row->settingIn(*this);
}

AttachmentPropertyGroup* AttachmentDataSet::groupFor(unsigned type) {
  Property* const setting = settingFor(type);
  // The value type is tested first because static_cast checks nothing at run time.
  const bool isGroup = setting && setting->valueType == ValueType::attachmentGroup;
  return isGroup ? static_cast<AttachmentPropertyGroup*>(setting) : nullptr;
}

AttachmentProperty* AttachmentDataSet::entryFor(unsigned type) {
  if (AttachmentPropertyGroup* const group = groupFor(type)) return &group->selector;
  // What is not a group must be an AttachmentProperty for this cast to hold. The null for an
  // unlisted type stays null.
  return static_cast<AttachmentProperty*>(settingFor(type));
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
  // Each type is asked for its attribute of this id until one returns this very object. entryFor()
  // cannot give null here, as the types come from the table.
  for (const unsigned type : attachmentTypes) {
    if (resolver->getAttribute(type, id) == attribute) return entryFor(type)->setAttachment(attribute, false);
  }
}

bool AttachmentDataSet::hasDifferingFaceAttachments(unsigned type) {
  // Grid constraint is a group too, but of directions, so it is ruled out before uniform is read.
  const AttachmentPropertyGroup* const group = type == AttributeType::gridConstraint ? nullptr : groupFor(type);
  return group && !group->uniform;
}

void AttachmentDataSet::switchFaces(std::initializer_list<int> off, std::initializer_list<int> on) {
  // Switching on comes second, so a face in both lists ends up on. The ambient group is not among
  // these and keeps its members as they are.
  for (FaceAttachmentProperty* group : {&surface, &surfaceExchange, &radiation}) {
    for (int face : off) group->setMemberValid(face, false);
    for (int face : on) group->setMemberValid(face, true);
  }
}

void AttachmentDataSet::fillPropertySheet(PropertySheet& sheet) {
  // Without this a second layout would add the kinds again.
  attachments_.clearMembers();
  for (const unsigned type : attachmentTypes) {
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
  // This set is built only to read ids and names from its members.
  AttachmentDataSet shown(resolver);
  std::vector<const AttachmentRow*> rows;
  for (const AttachmentRow& row : attachmentRows) rows.push_back(&row);
  // Sorting by id moves occupancy from seventh place to last.
  std::ranges::sort(rows, {}, [&](const AttachmentRow* row) { return row->settingIn(shown).propertyId; });
  for (const AttachmentRow* const row : rows) {
    if (row->type == AttributeType::occupancy && productFacts(resolver).withholdsOptionalEntries) continue;
    const unsigned firstId = row->settingIn(shown).propertyId;
    const std::string_view name = shown.entryFor(row->type)->key.name;
    list.push_back(std::make_unique<AttachmentProperty>(firstId, name, row->type, resolver));
    // The id after the first is passed over: surface has 1153, so its faces run from 1155 to 1161,
    // just before surface exchange at 1162.
    unsigned id = firstId + 2;
    for (const std::string_view key : row->searchKeys) {
      // Unused key slots are empty and take no id, so the directions of grid constraint end at
      // 1185.
      if (!key.empty()) list.push_back(std::make_unique<AttachmentProperty>(id++, key, row->type, resolver));
    }
  }
}

}  // namespace zyndata
