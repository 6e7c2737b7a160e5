/*
 * Checks which product the settings describe, depending on where the environment variables lead. A
 * test writes a product file or takes the variables away, asks productConfig() or a ProductConfig
 * of its own, and compares the answers and the messages collected meanwhile. The variables have to
 * be set before the first question, and the message collector has to exist before anything is
 * reported.
 */
#include <gmock/gmock.h>

#include <thread>

#include "files/CompositeFile.h"
#include "files/ProductConfig.h"
#include "files/ProductMode.h"
#include "support/EnvironmentVariable.h"
#include "support/ModelMessages.h"
#include "support/TemporaryDirectory.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Turns the text into the binary form, in which product.cfg is stored here. The assertion leaves
// this function alone, so after a failed write the calling test still runs on.
void writeProduct(const std::filesystem::path& directory, const char* text) {
  std::filesystem::create_directories(directory);
  const CompositeFile product = readCompositeText(text, CompositeForm::text);
  ASSERT_TRUE(writeCompositeFile(product.root.get(), directory / "product.cfg", CompositeForm::binary));
}

}  // namespace

// Sets no variable itself, so the result depends on the environment in which the test program is
// started.
TEST(ProductConfig, TheBuildMakesTheMainProduct) {
  const ModelMessages messages;
  EXPECT_EQ(productConfig().getName(), "Quorvane");
  EXPECT_TRUE(productConfig().isQuorvaneProduct());
  EXPECT_FALSE(productConfig().isSolvairProduct());
  EXPECT_EQ(productConfig().getAnalysis(), thermalAnalysis);
  EXPECT_EQ(productConfig().getMarket(), electronicsMarket);
  EXPECT_THAT(messages.all, IsEmpty());
}

TEST(ProductConfig, WithoutSettingsEveryQuestionHasAnAnswerAndThreadsGetTheSame) {
  const EnvironmentVariable config("ZYNPRODUCTCONFIG", std::nullopt), root("ZYN_ROOT", std::nullopt);
  const ModelMessages messages;
  std::vector<std::thread> threads;
  // Nothing in this test has asked for the product before, so the four threads compete for the
  // first call.
  for (int i = 0; i < 4; ++i) threads.emplace_back([] { EXPECT_EQ(productConfig().getName(), "Undefined"); });
  for (std::thread& thread : threads) thread.join();
  ProductConfig& product = productConfig();
  // Without settings this has no effect: the analysis is still 0 afterwards.
  product.setAnalysis(thermalAnalysis);
  EXPECT_EQ(product.getAnalysis() | product.getMarket(), 0u);
  EXPECT_EQ(product.getProductVersion(), "Undefined");
  EXPECT_FALSE(product.isBeta() || product.isQuorvaneProduct() || product.getConcentration());
  EXPECT_EQ(product.getDefaultInt("fanPrimLocation"), std::nullopt);
  // Four threads and all the questions above lead to one message in total.
  EXPECT_THAT(messages.all, ElementsAre(ModelMessage{4000, 1, 3, "ZYNPRODUCTCONFIG"}));
}

TEST(ProductConfig, IsFoundBelowTheInstallation) {
  const TemporaryDirectory installation;
  // The name is longer than 32 characters so that a cut would show in the comparison below.
  writeProduct(installation.path / "quorvane/config",
               "Composite P { Attribute name \"Solvair with a name of more than thirty-two characters\""
               " Attribute analysis thermal Attribute market HVAC Attribute beta True Attribute productVersion 12.1"
               " Attribute NotRealiseCylinders True Attribute NotRealiseSlopingBlocks False"
               " Composite defaultValues { Attribute ambientTemperature 35.5 Attribute fanPrimLocation 2 } }");
  const EnvironmentVariable config("ZYNPRODUCTCONFIG", std::nullopt), root("ZYN_ROOT", installation.path.string());
  ProductConfig& product = productConfig();
  EXPECT_EQ(product.getName(), "Solvair with a name of more than thirty-two characters");
  // The file says thermal, yet the analysis is 0 until it is set below.
  EXPECT_EQ(product.getAnalysis(), 0u);
  EXPECT_EQ(product.getMarket(), hvacMarket);
  EXPECT_TRUE(product.isBeta() && product.notRealiseCylinders() && !product.notRealiseSlopingBlocks());
  EXPECT_TRUE(product.isAttributeTypeAvailable(15) && product.isAttributeTypeAvailable(20));
  EXPECT_FALSE(product.isAttributeTypeAvailable(16) || product.isAttributeTypeAvailable(21));
  EXPECT_EQ(product.getDefaultDouble("ambientTemperature"), 35.5);
  EXPECT_EQ(product.getDefaultInt("fanPrimLocation"), 2);
  // With settings present the new analysis is kept, unlike in the test without them.
  product.setAnalysis(emAnalysis);
  EXPECT_EQ(product.getAnalysis(), emAnalysis);
}

TEST(ProductConfig, ReportsAFileThatCannotBeRead) {
  const TemporaryDirectory empty;
  const ModelMessages messages;
  EXPECT_EQ(ProductConfig(empty.path).getName(), "Undefined");
  EXPECT_EQ(ProductConfig(empty.path / "missing").getName(), "Undefined");
  // One path is a directory, the other does not exist. Both give an undefined product, but
  // together only one message.
  EXPECT_THAT(messages.all, ElementsAre(ModelMessage{0, 1, 7, "Product config file"}));
}
