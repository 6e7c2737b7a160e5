// Thousands of boards are made of the same resin, and one that does not conduct has thousands of components.
#include <memory>
#include <vector>

#include "smartparts/electronics/GOComponent.h"
#include "smartparts/electronics/GOPCB.h"
#include "support/AtTwoSizes.h"

namespace {

constexpr int64_t small = 1'000, large = 10'000;

struct Boards {
  explicit Boards(int64_t count) {
    PCBRecord board;
    board.mode = BoardMode::byPercentage;
    board.composition = 0;  // of resin alone
    // The boards share one resin by pointer, so a single edit concerns all of them.
    for (int64_t i = 0; i < count; ++i) all.push_back(std::make_unique<GOPCB>(board, &resin));
  }
  void edit() {
    // Adding 1 makes each edit a real change, so setFromRecord does not meet the values it already
    // has.
    resin.toRecord(record).conductivity += 1;
    resin.setFromRecord(record);
  }
  void look() const {
    for (const auto& board : all) benchmark::DoNotOptimize(board->getInPlaneConductivity());
  }

  // The order of these fields matters: resin is initialized from record, and all comes last so
  // that the boards are destroyed before the resin they point to.
  MaterialAttributeRecord record;
  PRJMaterialP resin{initMaterialRecord(record, "Resin")};
  std::vector<std::unique_ptr<GOPCB>> all;
};

const AtTwoSizes editing("boards/edit their resin", small, large, [](benchmark::State& state) {
  Boards boards(state.range());
  // The boards are asked once before the loop, so the edits meet boards whose conductivity has
  // been looked at.
  boards.look();
  for (auto _ : state) boards.edit();
});

const AtTwoSizes looking("boards/look at all after that", small, large, [](benchmark::State& state) {
  Boards boards(state.range());
  for (auto _ : state) {
    boards.edit();
    boards.look();
  }
});

// All lie higher when one of them has grown.
const AtTwoSizes lifting("boards/look at all components when one has grown", small, large, [](benchmark::State& state) {
  GOPCB board;
  ComponentRecord component;
  component.discrete = 1;
  for (int64_t i = 0; i < state.range(); ++i) board.addChild(std::make_unique<GOComponent>(component));
  for (auto _ : state) {
    // The height grows by a thousandth in each pass, so the first component differs from the pass
    // before, and then all boxes are asked for.
    component.heightZ *= 1.001f;
    static_cast<GOComponent&>(*board.userChildren().front()).setFromRecord(component, nullptr);
    for (const auto& each : board.userChildren()) benchmark::DoNotOptimize(each->getGlobalBox());
  }
});

}  // namespace
