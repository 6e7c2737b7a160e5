// The examples are what a newcomer reads first. Each does what its comment says, as often as it is run, and shows a
// model whose grid has all of it.
#include <gmock/gmock.h>

#include <cstdlib>
#include <regex>

#include "StoredProjects.h"
#include "files/NumberText.h"
#include "grid/PRJGrid.h"
#include "project/operations/ProjectGrid.h"
#include "support/TextFile.h"

namespace {

using testing::AnyOf;
using testing::HasSubstr;
using testing::Not;

// With the grid, and without what was told to the errors' stream, which has to be nothing.
std::string outputOf(const std::filesystem::path& example) {
  std::ostringstream out, errors;
  ScriptRunner runner(out, errors);
  runner.showsGrid = true;
  EXPECT_EQ(runner.run(example), ScriptRunner::everythingDone);
  EXPECT_EQ(errors.str(), "");
  return out.str();
}

// As its first comment has it: "... 4 W in all", "... 20 kW in all".
double powerInComment(const std::string& text) {
  std::smatch found;
  if (!std::regex_search(text, found, std::regex(R"(([0-9.]+)\s+(k?)W\s+in\s+all)"))) return -1;
  return std::stod(found[1]) * (found[2].length() > 0 ? 1000 : 1);
}

// The positions of all lines along the axis, in metres.
std::vector<double> linesAlong(int index, const PRJGrid& root) {
  std::vector<double> lines;
  for (const PRJGrid& grid : grids(root)) {
    const PRJGridList& list = *grid.getGridList(indexToAxis(index));
    for (int line = 0; line < list.getNumPoints(); ++line) lines.push_back(list.getPosition(line));
  }
  return lines;
}

void expectLinesAt(PRJTransfObj& object, const std::array<std::vector<double>, 3>& lines) {
  constexpr uint32_t withoutShape[] = {TypeCode::monitorPoint, TypeCode::netLayer, TypeCode::netVias};
  const bool hasShape = std::ranges::find(withoutShape, object.getTypeCode()) == std::end(withoutShape);
  const ZYNDoubleBox box = object.computeGlobalBoundingBox();
  for (std::size_t i = 0; i < 3 && box.valid && hasShape; ++i) {
    for (const double face : {box.lo[i], box.hi[i]}) {
      EXPECT_THAT(lines[i], testing::Contains(testing::DoubleNear(face, 1e-6))) << object.getName() << ", axis " << i;
    }
  }
  if (!object.asComposite()) return;
  for (const auto& child : object.asComposite()->userChildren()) expectLinesAt(*child, lines);
}

void runExamplesOf(const std::string& folder) {
  const UserDirectory user;
  std::vector<std::filesystem::path> examples;
  for (const auto& entry : std::filesystem::directory_iterator(std::getenv("ZYNTESTFILES") + ("/../../" + folder))) {
    if (entry.path().extension() == ".xml") examples.push_back(entry.path());
  }
  std::ranges::sort(examples);  // so that each finds the project that another one has saved
  ASSERT_FALSE(examples.empty());
  for (const std::filesystem::path& example : examples) {
    SCOPED_TRACE(example.filename());
    const std::string script = readTextFile(example), output = outputOf(example);
    EXPECT_EQ(outputOf(example), output);
    EXPECT_THAT(output, Not(AnyOf(HasSubstr("warning: "), HasSubstr("error: "))));
    const std::string power = "\nTotal power  " + toString(powerInComment(script)) + " W";
    EXPECT_THAT(output, AnyOf(HasSubstr(power + '\n'), HasSubstr(power + ", without the changes over time by ")));

    Program program;
    ScriptRun observer(program.commands, "");
    program.commands.runScript(zynscript::readXML(script, true), example, observer);
    const std::unique_ptr<PRJGrid> grid = calculateGrid(program.project());
    ASSERT_TRUE(grid);
    expectLinesAt(*program.project().geometricModel.getRootAssembly(),
                  {linesAlong(0, *grid), linesAlong(1, *grid), linesAlong(2, *grid)});
  }
}

TEST(Examples, DoWhatTheirCommentsSay) { runExamplesOf("examples"); }

TEST(Examples, AreThereForRoomsWithPeople) {
  const EnvironmentVariable product("ZYNPRODUCTCONFIG", std::getenv("ZYNPRODUCTCONFIG") + std::string("/rooms"));
  runExamplesOf("examples/rooms");
}

}  // namespace
