// Threads, each with applications of its own, do not notice each other.
#include <gmock/gmock.h>

#include <thread>

#include "GridText.h"
#include "StoredProjects.h"
#include "base/TaskPool.h"

namespace {

// A board of parts in a domain of the size, whose grid follows from that: all that is printed of it, then what is left
// when it is undone.
std::string resultOf(int size) {
  Program program;
  std::string metres = std::to_string(size), script;
  for (const char* axis : {"X", "Y", "Z"}) {
    script += std::string("<modify_geometry property_name='size") + axis + "' new_value='" + metres +
              "' unit='m'><geometry_name name='System'/></modify_geometry>";
  }
  for (const char* type : {"heat_sink", "fan", "enclosure", "pcb"}) {
    script += std::string("<create_geometry geometry_type='") + type + "'/>";
  }
  std::ostringstream text;
  text << program.run(script +
                      "<create_attribute attribute_type='material' id='own'/>"
                      "<rename_attribute new_name='Steel'><attribute_name name='own'/></rename_attribute>"
                      "<modify_solver_control property_name='presetGridConstraints' new_value='fine'/>");
  text << program.tree();
  printGridOf(text, program.project());
  while (program.commands.undo()) continue;
  text << program.tree();
  return text.str();
}

}  // namespace

TEST(SideBySide, EachProjectIsAsItIsAlone) {
  const UserDirectory user;
  constexpr std::array sizes{1, 5, 500, 2};
  std::array<std::string, sizes.size()> alone, beside;
  {
    std::vector<std::jthread> threads;  // the first of all, so that nothing is made before
    for (std::size_t i = 0; i < sizes.size(); ++i) {
      threads.emplace_back([&, i] { beside[i] = resultOf(sizes[i]); });
    }
  }
  std::ranges::transform(sizes, alone.begin(), resultOf);
  EXPECT_EQ(beside, alone);
  EXPECT_EQ(inParallel(sizes.size(), [&](std::size_t i) { return resultOf(sizes[i]); }),
            std::vector(alone.begin(), alone.end()));
}
