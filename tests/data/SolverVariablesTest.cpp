/*
 * Checks the table of solver variables, whose entries can be reached by id, code, name or
 * category. One test walks the ids from 1 to getMaxId() and looks each entry up again by its other
 * keys, one asks for keys that no entry has, and one turns names into codes and reads flag bits
 * through them. Throughout, 0 stands for no id, no code and no category, so a lookup with it has
 * to come back with 0 or null.
 */
#include <gtest/gtest.h>

#include <set>
#include <string>

#include "data/SolverVariables.h"

TEST(SolverVariables, AreFoundByIdCodeNameAndCategory) {
  std::set<uint32_t> codes, categories;
  std::set<std::string> names;
  for (int id = 1; id <= SolverVariables::getMaxId(); ++id) {
    const std::string name = SolverVariables::getNameById(id);
    const uint32_t code = SolverVariables::getCodeById(id), category = SolverVariables::getCategoryById(id);
    // An entry called NoVariable is not to be found by its name. Any other name must lead back to
    // the id it came from, so no two of those may be alike.
    EXPECT_EQ(SolverVariables::getIdByName(name), name == "NoVariable" ? 0 : id);
    EXPECT_EQ(SolverVariables::getId(code), code ? id : 0) << name;
    EXPECT_EQ(SolverVariables::getIdByCategory(category), category ? id : 0) << name;
    names.insert(name);
    if (code) codes.insert(code);
    if (category) categories.insert(category);
  }
  EXPECT_EQ(names.size(), 196u);
  EXPECT_EQ(codes.size(), 114u);
  EXPECT_EQ(categories.size(), 37u);

  EXPECT_STREQ(SolverVariables::getName(104), "Potential");
  EXPECT_EQ(SolverVariables::getCodeByName("PowerDensity"), 82u);
  EXPECT_EQ(SolverVariables::getComponent(26), 3u);
  EXPECT_EQ(SolverVariables::getUnitCategory(8), 44u);
  EXPECT_STREQ(SolverVariables::getNameById(SolverVariables::getIdByCategory(17)), "TstarXhi");
}

TEST(SolverVariables, AnswerForThoseThatDoNotExist) {
  // Valid ids start at 1, and 211 lies beyond the last one. The unit category for such ids is 71,
  // which convertUnits() refuses in UnitsTest.cpp.
  for (const int id : {-1, 0, 211}) {
    EXPECT_EQ(SolverVariables::getNameById(id), nullptr);
    EXPECT_EQ(SolverVariables::getUnitCategoryById(id), 71u);
    EXPECT_FALSE(SolverVariables::hasFlagById(id, 1));
  }
  for (const uint32_t code : {0u, 36u, 133u, ~0u}) {
    EXPECT_EQ(SolverVariables::getId(code), 0);
    EXPECT_EQ(SolverVariables::getName(code), nullptr);
  }
  EXPECT_EQ(SolverVariables::getIdByName("pressure"), 0);
  EXPECT_EQ(SolverVariables::getIdByCategory(16), 0);
}

TEST(SolverVariables, TellHowAVariableIsSteered) {
  const struct {
    const char* name;
    bool isSolved, hasInitialValue, isRelaxed, isConcentration;
  } cases[] = {{"Pressure", true, true, true, false},        {"Concentration15", true, true, true, true},
               {"Density", false, true, true, false},        {"Generation", false, false, true, false},
               {"Block", false, true, false, false},         {"MeltFraction", false, true, false, false},
               {"TotalPressure", false, false, false, false}};
  for (const auto& expected : cases) {
    const uint32_t code = SolverVariables::getCodeByName(expected.name);
    using V = SolverVariables;
    EXPECT_EQ(V::hasFlag(code, V::variableControlBit), expected.isSolved) << expected.name;
    EXPECT_EQ(V::hasFlag(code, V::initialValueBit), expected.hasInitialValue) << expected.name;
    EXPECT_EQ(V::hasFlag(code, V::solverControlBit), expected.isRelaxed) << expected.name;
    EXPECT_EQ(V::hasFlag(code, V::concentrationBit), expected.isConcentration) << expected.name;
  }
  EXPECT_EQ(SolverVariables::getConcentrationCode(5), 84u);
  EXPECT_EQ(SolverVariables::getConcentrationIndex(84), 5u);
  // ~0u is among them because an offset added to it wraps round to a small number that could pass
  // for a code.
  for (const uint32_t index : {15u, 1000u, ~0u}) EXPECT_EQ(SolverVariables::getConcentrationCode(index), 0u);
  EXPECT_EQ(SolverVariables::getConcentrationIndex(7), 0u);
}
