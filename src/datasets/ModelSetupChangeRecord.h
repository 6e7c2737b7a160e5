// What an edit of the project's settings changed. The settings entities mark it while they apply their pages.
#pragma once

#include <bitset>
#include <concepts>
#include <cstddef>
#include <cstdint>

namespace zyndata {

// In the order of the host's flags. Numbered ones have a meaning for the host alone.
enum class SetupChange : uint8_t {
  radiation,
  transient,
  solar,
  turbulence,
  solutionType,
  dimensionality,
  gravity,
  flag7,
  captureIndex,
  visibilityDistance,
  jouleHeating,
  flag11,  // with `jouleHeating`
  storedVariables
};

class ModelSetupChangeRecord {
 public:
  using Flag = SetupChange;

  void mark(std::same_as<SetupChange> auto... changes) { (flags_.set(static_cast<std::size_t>(changes)), ...); }
  bool has(SetupChange change) const { return flags_.test(static_cast<std::size_t>(change)); }
  // Of what the model is solved with, which these two do not touch.
  bool anyChanged() const {
    Flags others = flags_;
    for (const SetupChange one : {SetupChange::flag11, SetupChange::storedVariables}) {
      others.reset(static_cast<std::size_t>(one));
    }
    return others.any();
  }

 private:
  using Flags = std::bitset<32>;  // with room for more
  Flags flags_;
};

}  // namespace zyndata
