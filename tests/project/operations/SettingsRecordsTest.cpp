/*
 * Checks that SettingsRecords stores the settings a host passes in, and that a change puts out of
 * date just what depends on it. The tests work on one standard project with a recording observer,
 * so a call can be judged by its return value, by the marks in the project state and by the
 * message the observer heard. The later tests cover records that name other entities, by serial or
 * identity, and the solution domain, which can be changed in place or replaced.
 */
#include <gmock/gmock.h>

#include "attributes/PRJFluidP.h"
#include "attributes/PRJTransientP.h"
#include "geometry/PRJOverAll.h"
#include "project/operations/SettingsRecords.h"
#include "support/RecordingObserver.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The order of the members matters: records is built on project, so project has to come first. The
// constructor body connects the observer after the members exist.
class SettingsRecordsTest : public testing::Test {
 protected:
  // What one call has put out of date, as letters, and what the observer heard.
  template <class Set>
  std::string marksOf(Set set) {
    // The marks and the observer are cleared before the call, so that the result tells of this
    // call alone. The letters are m for modified, g for the grid, s for the solution, and l for a
    // solutionState that fell below the 3 set here. A call that marks the project as modified and
    // its grid as out of date gives "mg".
    project.state.modified = project.state.gridOutOfDate = project.state.solutionOutOfDate = 0;
    project.state.solutionState = 3;
    observer.take();
    set();
    const ProjectState& state = project.state;
    return std::string(state.modified ? "m" : "") + (state.gridOutOfDate ? "g" : "") +
           (state.solutionOutOfDate ? "s" : "") + (state.solutionState < 3 ? "l" : "");
  }

  Project project{Project::Roots::standard};
  RecordingObserver observer;
  SettingsRecords records{project};

  SettingsRecordsTest() { project.state.observer = &observer; }
};

TEST_F(SettingsRecordsTest, MarkWhatDependsOnEachSetting) {
  EXPECT_EQ(marksOf([&] { records.setGravity({.gravityOption = 2}); }), "ms");
  EXPECT_THAT(observer.take(), ElementsAre("model settings changed"));
  GravityRecord gravity;
  EXPECT_EQ(project.gravity.getRecord(gravity).gravityOption, 2);

  EXPECT_EQ(marksOf([&] { records.setTurbulence({}); }), "ml");
  EXPECT_THAT(observer.take(), ElementsAre("model settings changed"));
  EXPECT_EQ(marksOf([&] { records.setOverallControl({}); }), "m");
  EXPECT_THAT(observer.take(), ElementsAre("solver controls changed"));
  EXPECT_EQ(marksOf([&] { records.setTransientControl({.totalEndTime = 9}); }), "mg");
  EXPECT_THAT(observer.take(), ElementsAre("time settings changed 1"));
  EXPECT_EQ(project.transientControl.getTotalEndTime(), 9);
  EXPECT_EQ(marksOf([&] { records.setEMModelData({}); }), "mg");
  // marksOf empties the observer first, so whatever setEMModelData reported is gone, and the empty
  // list below speaks for setFarField alone.
  EXPECT_EQ(marksOf([&] { records.setFarField({}); }), "m");
  EXPECT_THAT(observer.take(), IsEmpty());
  // The reverse case: nothing goes out of date, but the observer is still told.
  EXPECT_EQ(marksOf([&] { records.setSolverExport({}); }), "");
  EXPECT_THAT(observer.take(), ElementsAre("model settings changed"));
  // The answer of the observer becomes the result of the setter. With no observer connected the
  // setter returns 1.
  observer.answer = 0;
  EXPECT_EQ(records.setGravity({}), 0);
  project.state.observer = nullptr;
  EXPECT_EQ(records.setGravity({}), 1);
}

TEST_F(SettingsRecordsTest, CompareTheModelDataWithTheOld) {
  ModelDataRecord record;
  project.modelData.getRecord(record);
  // The same record is changed step by step and sent again, and each call is compared with the
  // data the call before it stored. The expected marks therefore depend on the order of the steps;
  // moving one changes what the next is compared with.
  const auto marks = [&] { return marksOf([&] { records.setModelData(record); }); };
  record.solutionType = 2;
  EXPECT_EQ(marks(), "");
  record.radiation = 1;
  EXPECT_EQ(marks(), "l");
  record.dimensionality = 0;
  EXPECT_EQ(marks(), "g");
  record.transient = 1;
  EXPECT_EQ(marks(), "g");
  // Solar values do not count as long as solarRadiation is 0. Switching it on or off does count,
  // as the next two calls show.
  record.cloudiness = 0.5;
  record.solarIntensity = 800;
  EXPECT_EQ(marks(), "");

  record.solarRadiation = 1;
  EXPECT_EQ(marks(), "s");
  record.solarRadiation = 0;
  EXPECT_EQ(marks(), "s");

  record.solarRadiation = 1;
  record.northAxis = 1;
  record.latitude = 10;
  record.solarTime = 40000;
  // Several solar values changed at once and give one mark. The same record sent a second time
  // differs in nothing and gives none.
  EXPECT_EQ(marks(), "s");
  EXPECT_EQ(marks(), "");
  record.cloudiness = 0.25;  // does not count for the user's own intensity
  EXPECT_EQ(marks(), "");
  record.solarTime = 41000;
  EXPECT_EQ(marks(), "s");
  record.solarIntensity = 801;
  EXPECT_EQ(marks(), "s");
  // From here the intensity follows the cloudiness, so the step from 0.25 to 0.5 below counts,
  // unlike the change made before the switch.
  record.byCloudiness = 1;
  EXPECT_EQ(marks(), "s");
  record.cloudiness = 0.5;
  EXPECT_EQ(marks(), "s");
}

TEST_F(SettingsRecordsTest, KeepTheSmoothingOfEachAnalysis) {
  GridSmoothRecord record;
  record.lengthUnit = 1;
  EXPECT_EQ(marksOf([&] { records.setGridSmoothRecord(record); }), "mg");
  EXPECT_THAT(observer.take(), ElementsAre("grid smoothing changed"));
  record.lengthUnit = 2;
  record.availabilityMask = emAnalysis;
  records.setGridSmoothRecord(record);
  record.lengthUnit = 3;
  record.availabilityMask = electronicsMarket;  // of no analysis
  EXPECT_EQ(marksOf([&] { records.setGridSmoothRecord(record); }), "mg");
  // Pairs of the mode asked for and the unit expected. The length units were chosen to equal the
  // mask of their analysis, so one number checks both fields. Mode 2 finds the record stored for
  // emAnalysis, while 0, 1 and 3 get the first one. Unit 3 turns up nowhere: a record of no
  // analysis is not kept, even though setting it left its marks.
  const std::pair<uint32_t, uint32_t> units[] = {{0, 1}, {1, 1}, {2, 2}, {3, 1}};
  for (const auto& [mode, unit] : units) {
    EXPECT_EQ(records.getGridSmoothRecord(record, mode).lengthUnit, unit) << mode;
    EXPECT_EQ(record.availabilityMask, unit);
  }
}

TEST_F(SettingsRecordsTest, FindWhatRecordsName) {
  FluidAttributeRecord fluid;
  const PRJFluidP& water = *project.attributeLibrary.add(std::make_unique<PRJFluidP>(initFluidRecord(fluid, "Water")));
  const ConcentrationRecord species[] = {{.number = 1, .solve = 1, .fluid = water.getIdentity()}, {.number = 2}};
  // The result is 0, yet the first species has been stored together with its fluid, as the next
  // check shows.
  EXPECT_EQ(records.setConcentrations(species), 0);  // the domain has no fluid
  EXPECT_EQ(project.modelData.getConcentrationFluid(1), &water);
  project.setDomainFluid(water.getSerial());
  EXPECT_EQ(records.setConcentration(species[1]), 1);
  // One use comes from the first species and one from the domain.
  EXPECT_EQ(water.getUseCount(), 2u);

  GlobalSettingsRecord global;
  global.ambientTransient.serial.words[0] = 7;  // of nobody
  global.pressure = 5;
  // A serial that nobody has does not make the call fail: the pressure is stored and the transient
  // stays empty.
  EXPECT_EQ(records.setGlobalSettings(global), 1);
  EXPECT_EQ(project.globalSettings.getRecord(global).pressure, 5);
  EXPECT_EQ(project.globalSettings.getAmbientTransient(), nullptr);
}

TEST_F(SettingsRecordsTest, ReadTheDomain) {
  ObjectRecord record;
  EXPECT_EQ(records.getSolutionDomain(record), 1);
  EXPECT_EQ(record.identity, project.getThermalDomain()->getIdentity());
  EXPECT_EQ(record.typeCode, uint32_t{TypeCode::overallDomain});
  records.setDomainWords({emAnalysis, {5, 6, 7, 8}});
  EXPECT_EQ(records.getDomainWords().words[3], 8u);
  Project empty;
  EXPECT_EQ(SettingsRecords(empty).getSolutionDomain(record), 0);
  EXPECT_EQ(empty.state.status, ProjectStatus::noDomain);
  EXPECT_EQ(SettingsRecords(empty).getDomainWords().words[1], 0u);
}

TEST_F(SettingsRecordsTest, ChangeOrReplaceTheDomain) {
  PRJOverAll& domain = *project.getThermalDomain();
  ObjectRecord record;
  records.getSolutionDomain(record);
  record.size = {4, 5, 6};
  record.availabilityMask = unsetInRecords;
  // The identity is that of the present domain, so the object stays and takes the new size.
  EXPECT_EQ(records.setSolutionDomain(record), 1);
  EXPECT_EQ(project.getThermalDomain(), &domain);
  EXPECT_EQ(domain.getGlobalExtentSize(), (Vector3D{4, 5, 6}));

  const EntityRecord former = record.identity;
  // An empty identity asks for a new domain, and the record comes back with the identity of that
  // one. The former domain is gone from the project, so the reference domain must not be used from
  // here on. The new extent of 7, 8, 9 comes from the scaling in the transform; the 4, 5, 6 put
  // into size earlier do not show.
  record.identity = {};
  record.transform = Transform3D::makeScaling({7, 8, 9});
  EXPECT_EQ(records.setSolutionDomain(record), 1);
  EXPECT_EQ(record.identity, project.getThermalDomain()->getIdentity());
  EXPECT_EQ(record.identity.getName(), "Domain");
  EXPECT_EQ(project.getThermalDomain()->getGlobalExtentSize(), (Vector3D{7, 8, 9}));
  EXPECT_FALSE(project.findEntity(former.serial));

  // The domain is that of the analysis, whatever market the record names as well.
  for (const EntityRecord& identity : {record.identity, EntityRecord()}) {
    // The first round changes the domain in place and the second, with an empty identity, replaces
    // it. The list holds copies, so writing to the record here does not disturb the second round.
    // The system assembly must end up with one user child both times, which means the old domain
    // does not stay beside the new one.
    record.identity = identity;
    record.availabilityMask = thermalAnalysis | electronicsMarket;
    EXPECT_EQ(records.setSolutionDomain(record), 1);
    EXPECT_EQ(project.getThermalDomain()->getAvailabilityMask(), thermalAnalysis);
    EXPECT_EQ(record.identity, project.getThermalDomain()->getIdentity());
    EXPECT_EQ(project.geometricModel.getSystemAssembly()->userChildren().size(), 1u);
  }
  Project empty;
  EXPECT_EQ(SettingsRecords(empty).setSolutionDomain(record), 0);
}

}  // namespace
