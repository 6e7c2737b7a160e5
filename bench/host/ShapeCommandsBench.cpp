// Whole boards are lined up, taken back and repeated in one command.
#include "commands/CommandManager.h"
#include "host/HeadlessHost.h"
#include "support/AtTwoSizes.h"
#include "support/ScriptRun.h"

namespace {

// Repeats the object named "Block", which has to exist already. The number is put between the
// quotes that the two literals leave open: 1,000 gives new_value="1000".
std::string patternOf(int64_t copies) {
  return R"(<pattern_create_geometry><geometry_name name="Block"/>
            <new_value property_name="pitch" group_name="first" new_value="1" unit="mm"/>
            <new_value property_name="copies" group_name="first" new_value=")" +
         std::to_string(copies) + "\"/></pattern_create_geometry>";
}

const AtTwoSizes repeating("commands/repeat and take back a block", 1'000, 10'000, [](benchmark::State& state) {
  HeadlessHost host;
  zyncmd::CommandManager commands(host);
  ScriptRun(commands, "<create_geometry geometry_type=\"cuboid\"/>");
  const std::string pattern = patternOf(state.range());
  // The undo in the same script leaves one block again, so each round repeats the same thing and
  // its time holds both commands.
  for (auto _ : state) ScriptRun(commands, pattern + "<undo/>");
});

const AtTwoSizes aligning("commands/line up blocks and take it back", 1'000, 10'000, [](benchmark::State& state) {
  HeadlessHost host;
  zyncmd::CommandManager commands(host);
  ScriptRun(commands, "<create_geometry geometry_type=\"cuboid\"/>" + patternOf(state.range()));
  std::string align = "<align_geometry direction1=\"x_axis\" destination=\"minimum\"><source_geometry name=\"Block\"/>";
  // For 1,000 this names "Block:1" to "Block:999", the names the pattern gives its copies, beside
  // the source "Block".
  for (int64_t i = 1; i < state.range(); ++i) align += "<geometry_name name=\"Block:" + std::to_string(i) + "\"/>";
  align += "</align_geometry><undo/>";
  for (auto _ : state) ScriptRun(commands, align);
});

}  // namespace
