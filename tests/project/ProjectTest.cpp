/*
 * Exercises a whole project: how it is constructed, finds entities by serial, manages domains,
 * fluids and materials, shows itself to visitors, and exchanges preferences and state with the
 * outside. Tests that need geometry ask for the standard roots, since a plain project has no root
 * assembly. Most steps change the project through one of its parts and read the effect from a
 * return value, from state.status, or from a recording observer or visitor. The environment and
 * the state file are inputs too, so the order in which they are set matters.
 */
#include <gmock/gmock.h>

#include "attributes/PRJCircuitP.h"
#include "attributes/PRJFluidP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJTransientP.h"
#include "files/ZYNUserConfig.h"
#include "geometry/PRJMonitorPoint.h"
#include "geometry/PRJOverAll.h"
#include "geometry/PRJRegionCuboid.h"
#include "geometry/PRJSolidCuboid.h"
#include "model/PRJNotes.h"
#include "project/Project.h"
#include "project/operations/ProjectDescription.h"
#include "project/operations/ProjectOperations.h"
#include "records/ProjectRecord.h"
#include "records/RecordText.h"
#include "support/EntityIdentity.h"
#include "support/EnvironmentVariable.h"
#include "support/RecordingObserver.h"
#include "support/RecordingVisitor.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace {

using testing::ElementsAre;

// Record is deduced from the init function, which fills the record and returns it, so one template
// serves fluids and transients alike. The serial is read back from the typed record so that
// callers can look the attribute up afterwards.
template <class Record>
zynserial create(Project& project, uint32_t type, Record& (*init)(Record&, const char*, const UnitSettings*),
                 const char* name) {
  Record record;
  TypedAttributeRecord typed;
  typed.type = type;
  typed.set(init(record, name, nullptr));
  project.attributes.createAttribute(typed);
  return typed.get<EntityRecord>().serial;
}

zynserial createFluid(Project& project, const char* name) {
  return create(project, AttributeType::fluid, initFluidRecord, name);
}

TEST(Project, StartsInFourWays) {
  const Project standard;
  EXPECT_STREQ(standard.getName(), "PENTIUM TEST");
  EXPECT_EQ(standard.projectData.getTitle(), Project::defaultTitle);
  // A project made from nothing counts as modified from the start, while one made from an
  // identity, further down, starts at 0.
  EXPECT_EQ(standard.state.modified, 1u);
  EXPECT_EQ(standard.geometricModel.getRootAssembly(), nullptr);
  ASSERT_TRUE(standard.attributes.getNonConductingThermal());
  // The standard thermal attribute already has a use count of 1 although the project holds no
  // objects.
  EXPECT_EQ(standard.attributes.getConductingThermal()->getUseCount(), 1u);

  const Project rooted(Project::Roots::standard);
  EXPECT_STREQ(rooted.geometricModel.getRootAssembly()->getName(), "Root Assembly");
  EXPECT_STREQ(rooted.geometricModel.getSystemAssembly()->userChildren().front()->getName(), "Domain");

  ProjectRecord record;
  record.identity.serial.words = {1, 2, 3, 4};
  record.identity.setName("Stored");
  putText(record.title, "Its title");
  putText(record.text4, std::string(16, 'x'));
  record.stateValue = 2;
  const Project empty(record.identity);
  EXPECT_TRUE(empty.hasSerial(record.identity.serial));
  EXPECT_EQ(empty.state.modified, 0u);
  EXPECT_EQ(empty.attributeLibrary.list(AttributeType::thermal).size(), 0u);
  // A stored gridding version of 0 is read as 1, while 5 and 6 are kept; the flag is set for 6 and
  // not for the other two.
  for (const auto& [version, expected] : {std::pair(0u, 1u), {5u, 5u}, {6u, 6u}}) {
    record.griddingVersion = version;
    const Project stored(record);
    EXPECT_EQ(stored.griddingVersion(), expected);
    EXPECT_EQ(stored.getGriddingVersionFlag(), version == 6);
    EXPECT_EQ(stored.projectData.getTitle(), "Its title");
    EXPECT_EQ(stored.recordText4.size(), 16u);
    EXPECT_EQ(stored.getStateValue(), 2u);
  }
  // An empty record gives a title of 80 blanks, not an empty string, so the length of a title says
  // nothing about its content.
  EXPECT_EQ(Project(ProjectRecord()).projectData.getTitle(), std::string(80, ' '));
}

TEST(Project, ReadsItsLimitsFromTheEnvironment) {
  // One text goes into both variables, but each has its own rule. "-1" gives the default of 20000
  // overlaps, "many" gives 0, and a number too large stops at 2147483647, the largest signed
  // 32-bit value. The gridding version falls back to 6 in those cases, and also for 889, which is
  // accepted as a number of overlaps. Leading blanks and trailing letters do no harm: "  42x" is
  // 42 for both.
  const struct {
    const char *text, *what;
    uint32_t overlaps, version;
  } cases[] = {{"500", "a number", 500, 500},
               {"-1", "negative", 20000, 6},
               {"many", "a word", 0, 6},
               {"  42x", "blanks", 42, 42},
               {"99999999999", "too large", 2147483647, 6},
               {"889", "past", 889, 6}};
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.what);
    const EnvironmentVariable overlaps("MAX_NUMBER_OF_OVERLAPS", expected.text);
    const EnvironmentVariable version("ZYN_GRIDDING_VERSION", expected.text);
    const Project project;
    EXPECT_EQ(project.maxNumberOfOverlaps, expected.overlaps);
    EXPECT_EQ(project.griddingVersion(), expected.version);
  }
  // The variables set in the loop have ended with their scope, so the default answers. This relies
  // on the variable not being set where the tests run.
  EXPECT_EQ(Project::readMaxNumberOfOverlaps(), 20000u);
}

TEST(Project, FindsWhatStandsInTheModelAndNothingElse) {
  Project project(Project::Roots::standard);
  PRJAssembly& root = *project.geometricModel.getRootAssembly();
  Project::Place place;
  // An empty serial stands for the root assembly.
  EXPECT_EQ(project.findEntity({}, &place), &root);
  EXPECT_EQ(place, Project::Place::rootAssembly);
  EXPECT_EQ(project.findEntity(project.getThermalDomain()->getSerial(), &place), project.getThermalDomain());
  EXPECT_EQ(place, Project::Place::system);

  PRJAssembly& box = *root.addChild(std::make_unique<PRJAssembly>(identityOf("Box")));
  const PRJTransfObj& block = *box.addChild(std::make_unique<PRJSolidCuboid>());
  // Copied, because the block itself goes away later in the test while its serial is still looked
  // up.
  const ZYNSerial serial = block.getSerial();
  EXPECT_EQ(project.findEntity(serial, &place), &block);
  EXPECT_EQ(place, Project::Place::rootContent);
  // The removed box still owns the block, and both live on in this pointer, but the search follows
  // the tree from its roots and no longer reaches them. Adding the box again makes the same block
  // object findable.
  auto removed = root.removeChild(box);
  EXPECT_EQ(project.findEntity(serial), nullptr);
  root.addChild(std::move(removed));
  EXPECT_EQ(project.findEntity(serial), &block);

  ObjectRecord record;
  // The new root takes the place of the old one with all its content, so root, box and block must
  // not be used from here on.
  project.geometricModel.setRootAssembly(initGeometryRecord(record, TypeCode::assembly, "Another"));
  EXPECT_EQ(project.findEntity(serial, &place), nullptr);
  const PRJTransfObj* const domain = project.getThermalDomain();
  // Unlike the root, a replaced system assembly hands on its domain: the same object is found
  // afterwards, not a copy.
  project.geometricModel.replaceSystemAssembly(record);
  EXPECT_EQ(project.findEntity(domain->getSerial()), domain);
}

TEST(Project, HasADomainForEachAnalysis) {
  Project project(Project::Roots::standard);
  PRJGeometricModel& model = project.geometricModel;
  PRJOverAll* const thermal = model.getDomain();
  EXPECT_EQ(project.getThermalDomain(), thermal);
  PRJOverAll* const fields = model.getDomain(emAnalysis);
  EXPECT_NE(fields, thermal);
  EXPECT_EQ(model.getDomain(emAnalysis), fields);

  ObjectRecord record;
  // The mask says which analysis the domain is for, so setDomain exchanges the thermal one and
  // leaves the other. That keeps the system assembly at two children instead of three.
  initGeometryRecord(record, TypeCode::overallDomain, "New").availabilityMask = thermalAnalysis;
  PRJOverAll* const replaced = model.setDomain(record);
  EXPECT_TRUE(replaced->hasSerial(record.identity.serial));
  EXPECT_EQ(model.getSystemAssembly()->userChildren().size(), 2u);
  EXPECT_EQ(model.getDomain(thermalAnalysis), replaced);
  // Without the standard roots there is no domain, and callers must expect null.
  EXPECT_EQ(Project().getThermalDomain(), nullptr);
}

TEST(Project, SolvesNothingWithoutAFluidAndCountsItsUse) {
  Project project(Project::Roots::standard);
  RecordingObserver observer;
  EXPECT_EQ(project.refreshSolvedVariables(), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::noFluid);
  EXPECT_EQ(project.setDomainFluid(zynserial{{1}}), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::missing);

  const zynserial air = createFluid(project, "Air"), water = createFluid(project, "Water");
  // Attached after both fluids are made, so that the messages checked below come from
  // setDomainFluid alone.
  project.state.observer = &observer;
  EXPECT_EQ(project.setDomainFluid(air), 1);
  EXPECT_THAT(observer.take(), ElementsAre("model settings changed"));
  EXPECT_GT(project.solver.getSolvedVariables().getCount(), 0u);
  // Exchanging a fluid also reports the changed attributes of the domain, which the first
  // assignment did not.
  EXPECT_EQ(project.setDomainFluid(water), 1);
  EXPECT_THAT(observer.take(), ElementsAre("object attributes changed Domain", "model settings changed"));
  // Air loses its use but stays in the library, where it can still be found by its serial.
  EXPECT_EQ(project.attributeLibrary.find<PRJFluidP>(air)->getUseCount(), 0u);
  EXPECT_EQ(project.getDomainFluid()->getUseCount(), 1u);
  project.detachDomainFluid();
  EXPECT_EQ(project.getDomainFluid(), nullptr);

  // A project made from a bare identity has neither a domain nor this fluid, which belongs to the
  // other project, so the call returns 0.
  const EntityRecord none;
  EXPECT_EQ(Project(none).setDomainFluid(air), 0);
}

TEST(Project, ListsAttributesBehindWhatIsThere) {
  Project project;
  // Starts with one entry to show that getAttributes appends: with the two standard thermal
  // attributes the list grows to 3.
  std::vector<PRJProperty*> list{nullptr};
  project.getAttributes(AttributeType::thermal, list);
  EXPECT_EQ(list.size(), 3u);
  testing::internal::CaptureStdout();
  // Unsupported types are reported on standard output, hence the capture, and leave the list as it
  // was.
  for (const uint32_t type : {0u, 16u, 24u}) project.getAttributes(type, list);
  EXPECT_EQ(testing::internal::GetCapturedStdout(),
            "Project::getAttributes unsupported <0>\nProject::getAttributes unsupported <16>\n"
            "Project::getAttributes unsupported <24>\n");
  EXPECT_EQ(list.size(), 3u);
  // Starts at 7 so that the 0 checked below must have been written by the call.
  uint32_t count = 7;
  EXPECT_FALSE(project.hasAttributesOfType(12, count));
  EXPECT_EQ(count, 0u);
}

TEST(Project, OffersTypicalMaterialsWhereNoneIsNamed) {
  Project project;
  bool wasMissing = false;
  // Gold is not in the library, so the type and kind choose a typical material instead. Each call
  // also overwrites wasMissing, so the later check sees the result of the last one.
  const auto nameOf = [&](uint32_t type, uint32_t kind) {
    return std::string(project.attributes.getDefaultMaterial("Gold", type, kind, wasMissing)->getName());
  };
  EXPECT_EQ(nameOf(TypeCode::board, 1), "Copper (Pure)");
  EXPECT_EQ(nameOf(TypeCode::board, 0), "FR4");
  EXPECT_EQ(nameOf(TypeCode::component, 0), "Typical Plastic Package");
  EXPECT_EQ(nameOf(TypeCode::heatSink, 0), "Epoxy Resin (Typical)");
  EXPECT_EQ(nameOf(TypeCode::heatSink, 1), "Copper (Pure)");
  EXPECT_TRUE(wasMissing);
  // Five questions leave four materials, because copper is made once and found again for the heat
  // sink.
  EXPECT_EQ(project.attributeLibrary.list(AttributeType::material).size(), 4u);
  // FR4 is in the library by now, so its name wins; for a board of kind 1 a missing name would
  // have given copper.
  EXPECT_STREQ(project.attributes.getDefaultMaterial("FR4", TypeCode::board, 1, wasMissing)->getName(), "FR4");
  EXPECT_FALSE(wasMissing);
}

// Something of every kind, all of it in use.
void fill(Project& project) {
  // The fluid comes first because the concentration below refers to the fluid of the domain. The
  // project must have the standard roots, as both the domain and the root assembly are used
  // without a check.
  project.setDomainFluid(createFluid(project, "Air"));
  project.modelData.setConcentration(1, 1, project.getDomainFluid(), 0);
  create(project, AttributeType::transient, initTransientRecord, "Ramp");
  project.globalSettings.setAmbientTransient(project.attributeLibrary.findByName<PRJTransientP>("Ramp"));
  PRJAssembly& root = *project.geometricModel.getRootAssembly();
  PRJSolidCuboid& block = *root.addChild(std::make_unique<PRJSolidCuboid>());
  bool ignored;
  block.attachAttribute(*project.attributes.getDefaultMaterial("", 0, 0, ignored));
  project.groups.set(block, GroupKind::blockCorrection,
                     project.groups.add(GroupKind::blockCorrection, identityOf("Correction")));
  const PRJMonitorPoint& point = *root.addChild(std::make_unique<PRJMonitorPoint>());
  project.solver.setTemperatureMonitorValue(point, 80);
  // Parked under a serial that none of the objects made here was given.
  project.parkedNotes[ZYNSerial(zynserial{{1}})] = std::make_unique<PRJNotes>("of nobody yet");
  GridPatchRecord patch;
  // The loop counts in the record itself, which gives one patch for direction 1 and one for
  // direction 2; the visitor test expects exactly these two.
  for (patch.direction = 1; patch.direction <= 2; ++patch.direction) {
    project.gridPatches.addPatch(std::make_unique<PRJGridPatch>(patch));
  }
  project.timePatches.addPatch(std::make_unique<PRJTimePatch>(TimePatchRecord()));
  project.transientSaveTimes.addSaveTime(10);
}

// The project ends with everything from fill still in use, so this also exercises its destruction
// while attributes, groups and objects refer to each other.
TEST(Project, ShowsAVisitorAllThatItOwnsOnceAndClosesClean) {
  Project project(Project::Roots::standard);
  fill(project);
  RecordingVisitor visitor;
  project.accept(visitor);
  EXPECT_EQ(visitor.calls.front(), "visitProject");
  EXPECT_EQ(visitor.calls.back(), "leaveProject");
  // Counting catches a part that is reached by two ways: the fluid, for instance, is held by the
  // library and used by the domain, yet may be shown once.
  const auto countOf = [&](const char* call) { return std::ranges::count(visitor.calls, call); };
  for (const char* const once :
       {"visitPRJdata", "visitPRJTransientControl", "visitPRJDeactiveKeypoints", "visitPRJEMCOutputLists",
        "visitPRJTransientSaveTimeList", "visitPRJBlockCorrection", "visitPRJTimePatch", "visitPRJFluidP",
        "visitPRJTransientP", "visitPRJMaterialP", "visitPRJGlobalSettings", "visitPRJOverAll", "visitPRJSolidCuboid",
        "visitPRJMonitorPoint", "visitPRJVarTerminator"}) {
    EXPECT_EQ(countOf(once), 1) << once;
  }
  EXPECT_EQ(countOf("visitPRJGridSmooth"), 2);
  EXPECT_EQ(countOf("visitPRJGridPatch"), 2);
  const auto placeOf = [&](const char* call) { return std::ranges::find(visitor.calls, call); };
  // The order is part of the contract: fluids before transients before thermal attributes, and
  // materials before the geometry that uses them.
  EXPECT_LT(placeOf("visitPRJFluidP"), placeOf("visitPRJTransientP"));
  EXPECT_LT(placeOf("visitPRJTransientP"), placeOf("visitPRJThermalP"));
  EXPECT_LT(placeOf("visitPRJMaterialP"), placeOf("visitPRJGeometricModel"));
}

TEST(Project, ShowsAVisitorAlsoWhatItAdds) {
  // Adds a sibling of whatever it is being shown, so the container grows during the walk over it.
  // A traversal must reach the new entries and must not hold on to positions that growth makes
  // invalid. The limit ends it: visits 1 to 19 each add one, and the 20th adds nothing, which
  // gives 20 visits in all.
  struct Adding final : ZYNVisitor {
    uint32_t getTraversalMode() override { return 2; }  // attributes show what they hold
    void visitPRJMonitorPoint(PRJMonitorPoint& point) override {
      if (++points < most) point.getParent()->asComposite()->addChild(std::make_unique<PRJMonitorPoint>());
    }
    void visitPRJLinearTF(PRJLinearTF&) override {
      SubFunctionAttributeRecord record;
      if (++functions < most) transient.addSubFunction(record);
    }
    void visitPRJDebyeP(PRJDebyeP&) override {
      DebyeAttributeRecord record;
      if (++terms < most) material.addDebyeTerm(record);
    }
    void visitPRJCircuitElementP(PRJCircuitElementP&) override {
      CircuitElementAttributeRecord record;
      if (++elements < most) circuit.addElement(record, nullptr);
    }
    const int most = 20;
    int points = 0, functions = 0, terms = 0, elements = 0;
    // These three belong to the visitor and not to the project, so each is walked by its own
    // accept call below.
    PRJTransientP transient{TransientAttributeRecord()};
    PRJMaterialP material{MaterialAttributeRecord()};
    PRJCircuitP circuit{CircuitAttributeRecord()};
  } visitor;
  Project project(Project::Roots::standard);
  project.geometricModel.getRootAssembly()->addChild(std::make_unique<PRJMonitorPoint>());
  project.accept(visitor);
  EXPECT_EQ(visitor.points, visitor.most);
  SubFunctionAttributeRecord function;
  // One entry has to be there to begin with, since it is the visit of an entry that adds the next.
  visitor.transient.addSubFunction(function);
  visitor.transient.accept(visitor);
  EXPECT_EQ(visitor.functions, visitor.most);
  DebyeAttributeRecord term;
  visitor.material.addDebyeTerm(term);
  visitor.material.accept(visitor);
  EXPECT_EQ(visitor.terms, visitor.most);
  CircuitElementAttributeRecord element;
  visitor.circuit.addElement(element, nullptr);
  visitor.circuit.accept(visitor);
  EXPECT_EQ(visitor.elements, visitor.most);
}

TEST(Project, KeepsACopyOfTheUsersPreferences) {
  const TemporaryDirectory directory;
  ZYNUserConfig::Owner owner;
  // Points the configuration at the temporary directory, away from the settings of whoever runs
  // the test.
  owner.configDirectory = directory.path.string();
  ZYNUserConfig user(owner);
  user.setInt("Preferences.CoordType", 1);
  user.setBool("AnalyzePreferences.EnableDisplaySubDomain", true);
  user.setColour("DBPreferences.TopBackgroundColor", {0.25, 0.5, 1});
  user.setCategoryUnit(0, 1);
  Project project;
  EXPECT_FALSE(project.usesGlobalCoordinates());
  // A new project starts as modified; clearing that shows that loading preferences does not count
  // as a change.
  project.state.modified = 0;
  project.loadUserPreferences(user);
  EXPECT_EQ(project.preferences.enableDisplaySolutionDomain, 0u);
  EXPECT_EQ(project.preferences.enableDisplaySubDomain, 1u);
  EXPECT_EQ(project.preferences.topBackgroundColor.green, 0.5);
  // Not set above, so this is a default that survives the loading.
  EXPECT_EQ(project.preferences.iterationFrequency, 100u);
  EXPECT_EQ(project.getUnitSettings()[0], 1u);
  EXPECT_EQ(project.state.modified, 0u);
  // The loaded coordinate type already made coordinates global, so setting them again reports no
  // change, while switching them off does.
  EXPECT_FALSE(project.setGlobalCoordinates(true));
  EXPECT_TRUE(project.setGlobalCoordinates(false));
}

TEST(Project, TellsOtherProcessesHowItStands) {
  const TemporaryDirectory directory;
  const auto file = directory.path / "PDProject" / "ccstatefile.txt";
  Project project;
  project.setStateValue(1);  // before it knows its file
  // The trailing backslash is deliberate: the path of the state file must come out right with it
  // on any platform.
  project.projectDirectory = directory.path.string() + '\\';
  // There is no file yet, and reading then resets the value to 0 instead of keeping the 1 set
  // before.
  project.readStateFile();
  EXPECT_EQ(project.getStateValue(), 0u);
  project.setStateValue(2);
  // Setting a state does not create the directory; without it the value stays in memory.
  EXPECT_FALSE(std::filesystem::exists(file.parent_path()));

  // The number at the start of the first line counts. Leading blanks are skipped and what follows
  // is ignored, so " 1x" is 1, but an empty first line, as in "\n2", or a leading letter gives 0.
  const std::pair<const char*, uint32_t> texts[] = {{"2", 2}, {"1\n0", 1}, {"", 0}, {"x1", 0}, {" 1x", 1}, {"\n2", 0}};
  for (const auto& [text, state] : texts) {
    writeTextFile(file, text);
    project.readStateFile();
    EXPECT_EQ(project.getStateValue(), state) << text;
  }
  // State 3 empties the file instead of writing a digit. The 1 after it shows that the file is
  // still written to from there.
  const std::pair<uint32_t, const char*> states[] = {{2, "2"}, {0, "0"}, {3, ""}, {1, "1"}};
  for (const auto& [state, text] : states) {
    project.setStateValue(state);
    EXPECT_EQ(readTextFile(file), text);
  }
  // The directory remains this time, so the next state creates the file anew.
  std::filesystem::remove(file);
  project.setStateValue(2);
  ProjectDescription(project).setProjectRecord({});  // which knows nothing of the others
  EXPECT_EQ(readTextFile(file), "2");
}

TEST(ProjectOperations, FindTheirTargetsByClass) {
  // Derives from ProjectOperations to call its lookup helpers directly, with one action that
  // succeeds and one that refuses.
  struct Operations : ProjectOperations {
    using ProjectOperations::ProjectOperations;
    int hide(const zynserial& serial) {
      // The helper finds the object by serial and class, then runs the action on it. An action
      // without a return value counts as success and gives 1.
      return onObject<PRJSolidCuboid>(serial, [this](auto& block) {
        block.state.hidden = 1;
        tell(&ProjectObserver::objectUpdated, block);
      });
    }
    int refuse(const zynserial& serial) {
      // An action that returns false makes the operation return 0. With none as the last argument,
      // the state holds no error afterwards.
      return onAttribute<PRJThermalP>(
          serial, [](auto&) { return false; }, ProjectStatus::none);
    }
  };
  Project project(Project::Roots::standard);
  const PRJSolidCuboid& block =
      *project.geometricModel.getRootAssembly()->addChild(std::make_unique<PRJSolidCuboid>(identityOf("Block")));
  RecordingObserver observer;
  // Runs before an observer is attached, so tell has to manage without one.
  EXPECT_EQ(Operations(project).hide(block.getSerial()), 1);
  project.state.observer = &observer;
  EXPECT_EQ(Operations(project).hide(block.getSerial()), 1);
  EXPECT_THAT(observer.take(), ElementsAre("object updated Block"));
  EXPECT_EQ(Operations(project).refuse(project.attributes.getConductingThermal()->getSerial()), 0);
  // The serial is in the project but names a block, not a thermal attribute, so the lookup fails;
  // the status is still the none that was passed in.
  EXPECT_EQ(Operations(project).refuse(block.getSerial()), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::none);
  // The domain exists but is not a solid cuboid, and a wrong class is treated like an unknown
  // serial: 0 and missing.
  EXPECT_EQ(Operations(project).hide(project.getThermalDomain()->getSerial()), 0);
  EXPECT_EQ(project.state.status, ProjectStatus::missing);
}

}  // namespace
