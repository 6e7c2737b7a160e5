/*
 * Checks the searches of ModelQueries on small trees built for the purpose, partly through create
 * and partly by adding children directly. The searches cover the system assembly as well as the
 * root, and they differ in whether they add to the caller's list or start it afresh.
 */
#include "attributes/PRJMaterialP.h"
#include "geometry/PRJInitialSubDomain.h"
#include "geometry/PRJRegionCuboid.h"
#include "geometry/PRJWirePoint.h"
#include "project/operations/ModelQueries.h"
#include "support/RecordedModel.h"

namespace {

using testing::ElementsAre;

class ModelQueriesTest : public RecordedModel {
 protected:
  ModelQueries queries{project};
};

TEST_F(ModelQueriesTest, CollectObjectsInContainers) {
  PRJTransfObj& assembly = *create(TypeCode::assembly, "Case");
  PRJTransfObj &inner = *create(TypeCode::solidCuboid, "Inner", &assembly),
               &outer = *create(TypeCode::solidCuboid, "Outer");
  // Starts with one entry to show that collectObjectsOfType appends, while collectObjects replaces
  // what was there.
  FoundObjects found{&outer};
  queries.collectObjectsOfType(found, TypeCode::solidCuboid);
  EXPECT_THAT(found, ElementsAre(&outer, &inner, &outer));
  // The empty pattern matches any name as a substring, so only the type narrows the search.
  const NameFilter blocks{.pattern = {}, .substring = true, .type = TypeCode::solidCuboid};
  EXPECT_EQ(queries.collectObjects(found, blocks), 2u);
  EXPECT_EQ(queries.collectObjects(found, blocks, assembly.getSerial()), 1u);
  // The object where the search starts is not counted itself, and this block has nothing inside.
  EXPECT_EQ(queries.collectObjects(found, blocks, outer.getSerial()), 0u);
  EXPECT_TRUE(found.empty());
  PRJAssembly& system = *project.geometricModel.getSystemAssembly();
  system.addChild(std::make_unique<PRJInitialSubDomain>(recordOf(TypeCode::initialSubDomain, "Hot")));
  queries.collectObjectsOfType(found, TypeCode::initialSubDomain);
  EXPECT_EQ(found.size(), 1u);
}

TEST_F(ModelQueriesTest, CountTheNumbersOfWirePoints) {
  EXPECT_EQ(queries.getHighestWirePointNumber(), 0);
  // Number 9 is the highest, but its flag is 0, so 7 is the answer.
  for (const auto& [number, isNumbered] : {std::pair(3, 1u), std::pair(7, 1u), std::pair(9, 0u)}) {
    PRJWirePoint& point = *root().addChild(std::make_unique<PRJWirePoint>());
    point.values.setNumber(number);
    point.values.flag = isNumbered;
  }
  EXPECT_EQ(queries.getHighestWirePointNumber(), 7);
}

TEST_F(ModelQueriesTest, TidyWhatTheCellsOfNetworksLeaveBehind) {
  PRJAssembly& system = *project.geometricModel.getSystemAssembly();
  // Counted first because the system assembly may have children of its own.
  const std::size_t before = system.userChildren().size();
  for (const char* const name :
       {"Non Combined Cell Region", "Non Combined Cell Region", "Non Combined Cell Region 2"}) {
    system.addChild(std::make_unique<PRJRegionCuboid>(recordOf(TypeCode::regionCuboid, name)));
  }
  // Compares whole names: the two equal ones go, and the one ending in 2 stays.
  queries.removeNonCombinedCellRegions();
  EXPECT_EQ(system.userChildren().size(), before + 1);
  EXPECT_STREQ(system.userChildren().back()->getName(), "Non Combined Cell Region 2");
}

TEST_F(ModelQueriesTest, FindAMaterialByItsWholeName) {
  MaterialAttributeRecord record;
  project.attributeLibrary.add(std::make_unique<PRJMaterialP>(initMaterialRecord(record, "Copper (Pure)")));
  EXPECT_TRUE(queries.findMaterialByName("Copper (Pure)"));
  EXPECT_FALSE(queries.findMaterialByName("Copper"));
  EXPECT_FALSE(queries.usesExternalSourceData());
}

}  // namespace
