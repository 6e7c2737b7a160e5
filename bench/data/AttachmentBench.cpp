/*
 * Times merging attachment properties and choosing an attribute by its text, with 1,000 and 10,000
 * attributes. Materials stands in for the project: it lists the names and turns ids into addresses
 * and back, with no real attribute behind them.
 */
#include <string>
#include <vector>

#include "data/AttachmentProperty.h"
#include "data/AttributeType.h"
#include "support/AtTwoSizes.h"

namespace {

using namespace zyndata;

constexpr int64_t small = 1'000, large = 10'000;

// Attributes with the ids from 1 up.
class Materials final : public AttributeResolver {
 public:
  explicit Materials(int64_t count) : attributes_(count) {
    for (unsigned id = 1; id <= attributes_.size(); ++id) names_.push_back({id, "Material " + std::to_string(id)});
  }
  std::vector<NamedId> listAttributes(unsigned, unsigned) const override { return names_; }
  Interface::IProperty* getAttribute(unsigned, unsigned id) const override {
    // Id 0 wraps round to the largest unsigned value when 1 is subtracted, so it fails the size
    // check and gives null, like an id past the end.
    return id - 1 < attributes_.size() ? reinterpret_cast<Interface::IProperty*>(&attributes_[id - 1]) : nullptr;
  }
  unsigned getAttributeId(const Interface::IProperty& attribute) const override {
    // Reverses getAttribute: the distance from the first byte, plus 1, is the id. It holds only
    // for addresses that came from this object.
    return static_cast<unsigned>(reinterpret_cast<const char*>(&attribute) - attributes_.data()) + 1;
  }

 private:
  // One byte per attribute gives each its own address. It is mutable because the const
  // getAttribute hands out non-const pointers.
  mutable std::vector<char> attributes_;  // only their addresses count
  std::vector<NamedId> names_;
};

const AtTwoSizes merging("attachments/load and merge", small, large, [](benchmark::State& state) {
  const auto count = static_cast<unsigned>(state.range());
  Materials project(count);
  for (auto _ : state) {
    AttachmentProperty shown(1152, "materialAttachment", AttributeType::material, &project);
    shown.initAttachment(project.getAttribute(AttributeType::material, 1), false);
    for (unsigned object = 0; object < count; ++object) {
      AttachmentProperty next(1152, "materialAttachment", AttributeType::material, &project);
      // All but the last carry attribute 1, like the shown one, so a difference first turns up at
      // the end of a pass.
      next.initAttachment(project.getAttribute(AttributeType::material, object + 1 < count ? 1 : 2), false);
      benchmark::DoNotOptimize(shown.merge(next));
    }
  }
});

const AtTwoSizes choosing("attachments/choose by text", small, large, [](benchmark::State& state) {
  Materials project(state.range());
  const std::string last = "Material " + std::to_string(state.range());
  AttachmentProperty material(1152, "materialAttachment", AttributeType::material, &project);
  for (auto _ : state) benchmark::DoNotOptimize(material.setValueFromString(last));
});

}  // namespace
