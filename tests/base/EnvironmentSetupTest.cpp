/*
 * Checks how settings are found from environment variables. Most tests pass in a lookup over a
 * map, so they do not depend on the machine they run on; the last one uses the real process
 * environment. Variables are addressed by their position in the report, from 0 to 7, and some take
 * a default computed from other variables.
 */
#include <gtest/gtest.h>

#include <map>

#include "base/EnvironmentSetup.h"
#include "support/EnvironmentVariable.h"

namespace {

// The lookup refers to the map by reference. In the calls below the map is a temporary that lasts
// until the end of the full expression, so use the result there and do not store it.
EnvironmentSetup setupFrom(const std::map<std::string, std::string>& variables) {
  return EnvironmentSetup([&](const std::string& name) {
    const auto found = variables.find(name);
    return found == variables.end() ? std::nullopt : std::optional(found->second);
  });
}

}  // namespace

TEST(EnvironmentSetup, ValuesWinOverComputedDefaults) {
  // An empty root counts as no root, so no default path is built from it.
  EXPECT_EQ(setupFrom({{"ZYN_ROOT", ""}}).getValue(EnvironmentSetup::configDirectory), "");
  EXPECT_EQ(setupFrom({{"ZYN_ROOT", "/x"}}).getValue(EnvironmentSetup::configDirectory), "/x/quorvane/config");
  EXPECT_EQ(setupFrom({{"ZYN_ROOT", "/x"}, {"ZYNPRODUCTCONFIG", "/own"}}).getValue(4), "/own");
  // There are eight variables, so 8 is the first position past the end. It answers a placeholder
  // named NULL, and a position of -1 gives empty text.
  EXPECT_EQ(setupFrom({}).getVariable(8).name, "NULL");
  EXPECT_EQ(setupFrom({}).getValue(-1), "");
}

TEST(EnvironmentSetup, ReportListsAllVariablesInTheirOrder) {
  // ZYN_ROOT and ZYNPRODUCTDIR only feed the defaults and have no line of their own.
  EXPECT_EQ(setupFrom({{"ZYN_ROOT", "/x"}, {"ZYN_NUMBER_OF_THREADS", "4"}, {"ZYNPRODUCTDIR", "/p"}}).reportText(),
            "========== Environment ==========\n"
            "The following environment variables are managed by EnvironmentSetup : \n"
            "ZYNCONVERT               == \n"
            "ZYNCORE_SRC              == \n"
            "ZYN_DEFINITION_FILE      == \n"
            "ZYN_IDF_CONFIG_FILE      == \n"
            "ZYNPRODUCTCONFIG         == Defaulted to /x/quorvane/config\n"
            "ZYN_NUMBER_OF_THREADS    == 4\n"
            "OSTRELMA_PLUGINS         == Defaulted to /p/lib/quorvane/PlugIns\n"
            "ZYN_FORCERUNPARASOLVER   == \n"
            "=================================\n");
}

TEST(EnvironmentSetup, SetValueReachesTheProcess) {
  // Clears the variable first, since a value set in the user's shell would break the next check.
  const EnvironmentVariable threads("ZYN_NUMBER_OF_THREADS", std::nullopt);
  EnvironmentSetup setup;
  EXPECT_EQ(readEnvironment("ZYN_NUMBER_OF_THREADS"), std::nullopt);
  setup.setValue(EnvironmentSetup::numberOfThreads, "4");
  // A position out of range is ignored without an error.
  setup.setValue(8, "ignored");
  EXPECT_EQ(setup.getValue(5), "4");
  EXPECT_EQ(readEnvironment("ZYN_NUMBER_OF_THREADS"), "4");
}
