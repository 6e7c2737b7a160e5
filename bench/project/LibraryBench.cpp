/*
 * Times the creation of material attributes from records, first into a new library in each pass,
 * then into one that already holds the same records. The records are made before the timed loop,
 * and import hands them one by one to createAttribute.
 */
#include <string>
#include <vector>

#include "model/ObjectRegistry.h"
#include "project/ProjectAttributes.h"
#include "support/AtTwoSizes.h"

namespace {

std::vector<TypedAttributeRecord> makeMaterials(int64_t count) {
  std::vector<TypedAttributeRecord> records;
  for (int64_t i = 0; i < count; ++i) {
    const std::string name = "Material " + std::to_string(i);
    records.push_back(findAttributeClass(AttributeType::material)->makeRecord(name.c_str(), nullptr));
    auto identity = records.back().get<EntityRecord>();
    // The last word is the index, so serials differ within one list.
    identity.serial.words = {1, 2, 3, static_cast<uint32_t>(i)};
    records.back().set(identity);
  }
  return records;
}

// Takes the list by value: createAttribute gets records it could write to, and the caller's list
// must stay as it is for the next pass.
void import(ProjectAttributes& attributes, std::vector<TypedAttributeRecord> records) {
  for (TypedAttributeRecord& record : records) attributes.createAttribute(record);
}

const AtTwoSizes importing("library/importMaterials", 1'000, 10'000, [](benchmark::State& state) {
  const auto records = makeMaterials(state.range());
  for (auto _ : state) {
    ObjectRegistry model;
    AttributeLibrary library(model);
    ProjectState project;
    ProjectAttributes attributes(library, project);
    import(attributes, records);
  }
});

const AtTwoSizes repeating("library/importThemAgain", 1'000, 10'000, [](benchmark::State& state) {
  const auto records = makeMaterials(state.range());
  ObjectRegistry model;
  AttributeLibrary library(model);
  ProjectState project;
  ProjectAttributes attributes(library, project);
  import(attributes, records);
  for (auto _ : state) import(attributes, records);
});

}  // namespace
