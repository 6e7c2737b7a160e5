/*
 * Prints the groups and the attributes of a project as text. Groups are gathered by kind and
 * listed by number. Each attribute is set against a reference, which is its namesake in an
 * unchanged project or else one newly made from a record, and the values that differ follow its
 * name and its number of uses. Attributes that the project began with and that are unchanged are
 * left out.
 */
#include <algorithm>
#include <ostream>
#include <utility>

#include "SettingsText.h"
#include "attributes/AttributeTypes.h"
#include "attributes/TypicalMaterials.h"
#include "datasets/AttributeDataSet.h"
#include "host/AttributeUsers.h"
#include "host/HostResolver.h"
#include "host/findings/Printable.h"
#include "zyncoreinterface/InterfaceTypes.h"

void printGroups(std::ostream& out, const Project& project) {
  std::vector<PRJGroup*> groups;
  for (const auto& kind : zyncoreinterface::groupInterfaceTypes) {  // that users see
    std::ranges::copy(project.groups.list(static_cast<GroupKind>(kind.number)), std::back_inserter(groups));
  }
  // The list was gathered kind by kind; sorting by number mixes the kinds again.
  std::ranges::sort(groups, {}, &PRJGroup::groupNumber);
  if (!groups.empty()) out << "Groups\n";
  for (const PRJGroup* const group : groups) {
    const auto kind = static_cast<zyncoreinterface::GuiGroupInterfaceType>(group->getKind());
    out << "  " << printable(group->getName()) << "  " << zyncoreinterface::getGuiGroupInterfaceTypeName(kind) << '\n';
  }
}

namespace {

// What an engineer checks also of the materials and finishes that the program brings.
bool isOfHeat(const zyndata::Property& setting) {
  constexpr std::string_view names[] = {"conductivity", "density", "specificHeat", "emissivity"};
  return std::ranges::any_of(names, [&](std::string_view name) { return setting.key.name.starts_with(name); });
}

// What it holds, and a new one does not, or the one with which the project began. Of what the program brings, that is
// what counts for the heat, and beside it what a user has changed.
std::vector<std::string> describe(PRJProperty& attribute, Project& project, PRJProperty* known) {
  // The result is used unchecked, so the attribute must be of a type that has an attribute class.
  const AttributeClass& type = *findAttributeClass(attribute.getTypeCode());
  HostResolver resolver(project);
  const auto read = [&](PRJProperty& one) { return sheetsOf(one, [&] { return type.makeDataSet(&resolver); }); };
  // The attribute's own sheets are read once, when this lambda is made, and serve each comparison.
  // Of the reference the first sheet is enough. The name is left out because the caller prints it.
  const auto describeAgainst = [&, sheets = read(attribute)](PRJProperty& usual, const IsTold& isTold) {
    return describeChanges(sheets, *read(usual).front(), project,
                           [&](const auto& setting) { return setting.key.name == "name" || isTold(setting); });
  };
  // A record can name other attributes by their serial; they are looked up in this project's
  // library, so the new attribute refers to the same ones.
  const auto make = [&](const TypedAttributeRecord& record) {
    return type.make(record, [&](const EntityRecord& identity, uint32_t of) {
      return project.attributeLibrary.find(ZYNSerial(identity.serial), of);
    });
  };
  // A blank record under the attribute's own name: what is made from it has the values of a new
  // attribute.
  TypedAttributeRecord record = type.makeRecord(attribute.getName(), &project.getUnitSettings());
  MaterialAttributeRecord material;
  SurfaceAttributeRecord finish;
  // Fills one of the two records when the serial belongs to a typical material or finish. An
  // attribute that has a namesake in the unchanged project is compared with that instead.
  const bool isBrought = !known && findTypicalRecords(attribute.getSerial(), material, finish);
  // For a typical attribute this first pass keeps the heat values alone and compares them with a
  // blank one, so that its conductivity is told even if nobody changed it. For others it leaves
  // nothing out.
  const auto isOther = [=](const auto& setting) { return isBrought && !isOfHeat(setting); };
  std::vector<std::string> values = describeAgainst(known ? *known : *make(record), isOther);
  if (!isBrought) return values;
  // The record now holds the typical values, so the second pass tells what differs from them. It
  // skips the heat values, which the first pass has dealt with.
  attribute.getTypeCode() == AttributeType::material ? record.set(material) : record.set(finish);
  std::ranges::move(describeAgainst(*make(record), isOfHeat), std::back_inserter(values));
  return values;
}

}  // namespace

void printAttributes(std::ostream& out, Project& project, const Project& unchanged) {
  const AttributeUsers users = findAttributeUsers(project);
  const char* title = "Attributes\n";
  for (const AttributeRule& rule : attributeRules) {
    for (PRJProperty* const attribute : project.attributeLibrary.all(rule.type)) {
      // Matched by name, so an attribute that was renamed counts as a new one and is described in
      // full.
      PRJProperty* const known = unchanged.attributeLibrary.list(rule.type).findByName(attribute->getName());
      const auto counted = users.find(attribute);  // the project itself uses some
      const std::size_t uses = counted == users.end() ? attribute->getUseCount() : counted->second.size();
      const std::vector<std::string> values = describe(*attribute, project, known);
      // Hides an unchanged attribute even if it is in use.
      if (known && values.empty()) continue;
      // The first attribute printed takes the title with it and leaves an empty text, so a project
      // with nothing to tell gets no title.
      out << std::exchange(title, "") << "  " << zyncoreinterface::getGuiAttributeInterfaceTypeName(rule.type) << "  "
          << printable(attribute->getName()) << "  "
          << (uses == 0   ? "not used"
              : uses == 1 ? "used once"
                          : "used " + std::to_string(uses) + " times");
      for (const std::string& value : values) out << "  " << printable(value);
      out << '\n';
    }
  }
}
