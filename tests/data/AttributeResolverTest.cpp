/*
 * Checks that a resolver overriding one query answers the others with empty defaults, and that
 * productFacts keeps the answer of the first resolver it is given.
 */
#include <gtest/gtest.h>

#include "data/AttributeResolver.h"

namespace zyndata {
namespace {

struct Products final : AttributeResolver {
  explicit Products(bool main) : main(main) {}
  ProductFacts getProductFacts() const override { return {.mainProduct = main}; }
  bool main;
};

TEST(AttributeResolver, AnswersOnlyWhatIsOverridden) {
  const Products resolver(true);
  EXPECT_TRUE(resolver.getProductFacts().mainProduct);
  EXPECT_TRUE(resolver.listAttributes(1, 0).empty());
  EXPECT_EQ(resolver.getAttribute(1, 1), nullptr);
  EXPECT_EQ(resolver.getUnitSettings(), UnitSettings{});
  EXPECT_FALSE(resolver.getResults({}, 0).pressure);
}

TEST(AttributeResolver, KeepsTheFirstResolversProductFacts) {
  // Asking without a resolver gives false but settles nothing, so the first real resolver still
  // decides. The second one says false and is no longer heard.
  EXPECT_FALSE(productFacts(nullptr).mainProduct);
  const Products first(true), second(false);
  EXPECT_TRUE(productFacts(&first).mainProduct);
  EXPECT_TRUE(productFacts(&second).mainProduct);
}

}  // namespace
}  // namespace zyndata
