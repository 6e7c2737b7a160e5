// The settings by which objects and attributes are searched repeat the ids and kinds of those that they stand for.
#include <gtest/gtest.h>

#include "datasets/AmbientDataSet.h"
#include "datasets/CompactComponentDataSet.h"
#include "datasets/EDABoardDataSet.h"
#include "datasets/EDAComponentDataSet.h"
#include "datasets/EDALayerAssemblyDataSet.h"
#include "datasets/EnclosureDataSet.h"
#include "datasets/FanDataSet.h"
#include "datasets/FixedFlowDataSet.h"
#include "datasets/FluidDataSet.h"
#include "datasets/GridConstraintDataSet.h"
#include "datasets/HoleDataSet.h"
#include "datasets/HoledCuboidDataSet.h"
#include "datasets/OccupancyDataSet.h"
#include "datasets/OpeningDataSet.h"
#include "datasets/PCBComponentDataSet.h"
#include "datasets/PCBDataSet.h"
#include "datasets/PerforatedPlateDataSet.h"
#include "datasets/RadiationDataSet.h"
#include "datasets/RecirculationDataSet.h"
#include "datasets/ResistanceDataSet.h"
#include "datasets/ResistanceObjectDataSet.h"
#include "datasets/SlopingBlockDataSet.h"
#include "datasets/SourceCuboidDataSet.h"
#include "datasets/SourceDataSet.h"
#include "datasets/SquareDiffuserDataSet.h"
#include "datasets/SurfaceExchangeDataSet.h"
#include "datasets/TECDataSet.h"
#include "datasets/ThermalDataSet.h"
#include "support/FakeResolver.h"

namespace {

using namespace zyndata;

template <class Set>
struct SearchRows : testing::Test {};
using Searched = testing::Types<LocationDataSet, AmbientDataSet, CompactComponentDataSet, EDABoardDataSet,
                                EDAComponentDataSet, EDALayerAssemblyDataSet, EnclosureDataSet, FanDataSet,
                                FixedFlowDataSet, FluidDataSet, GridConstraintDataSet, HoleDataSet, HoledCuboidDataSet,
                                OccupancyDataSet, SupplyDataSet, ExtractDataSet, PCBComponentDataSet, PCBDataSet,
                                PerforatedPlateDataSet, RadiationDataSet, RecirculationDataSet, ResistanceDataSet,
                                ResistanceObjectDataSet, SlopingBlockDataSet, SourceCuboidDataSet, SourceDataSet,
                                SquareDiffuserDataSet, SurfaceExchangeDataSet, TECDataSet, ThermalDataSet>;
TYPED_TEST_SUITE(SearchRows, Searched);

TYPED_TEST(SearchRows, StandForSettings) {
  FakeResolver resolver;
  std::unique_ptr<DataSet> set;
  if constexpr (requires { TypeParam(&resolver); }) {
    set = std::make_unique<TypeParam>(&resolver);
  } else {
    set = std::make_unique<TypeParam>();
  }
  FindProperties rows;
  if constexpr (std::is_same_v<TypeParam, LocationDataSet>) {
    TypeParam::getFindProperties(rows, &resolver);
  } else if constexpr (requires { TypeParam::appendFindProperties(rows, &resolver); }) {
    TypeParam::appendFindProperties(rows, &resolver);
  } else {
    TypeParam::appendFindProperties(rows);
  }
  for (const auto& row : rows) {
    SCOPED_TRACE(row->key.name);
    const Property* const setting = set->getProperty(row->propertyId);
    ASSERT_TRUE(setting) << "nothing has the id " << row->propertyId;
    const bool isGroup = setting->valueType == ValueType::attachmentGroup;  // the attachments of all faces
    EXPECT_EQ(row->valueType, isGroup ? ValueType::attachment : setting->valueType) << setting->key.name;
  }
}

}  // namespace
