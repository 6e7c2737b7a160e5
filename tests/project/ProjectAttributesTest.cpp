/*
 * Tests how a project creates, changes, finds, copies, deletes and purges its attributes. Most
 * steps make a TypedAttributeRecord, hand it to ProjectAttributes and then look at the return
 * value, at the attribute in the library and at what the call left in ProjectState and told the
 * observer. A call that creates or finds an attribute writes its serial into the caller's record,
 * so later steps use serialOf on that record as their key. Several tests set the status back
 * before a step, so that an earlier refusal is not taken for a new one.
 */
#include <gtest/gtest.h>

#include <map>
#include <tuple>

#include "attributes/PRJGridConstraintP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJResistanceP.h"
#include "attributes/PRJSurfaceP.h"
#include "attributes/PRJTransientP.h"
#include "model/ObjectRegistry.h"
#include "model/PRJNotes.h"
#include "project/ProjectAttributes.h"
#include "support/ModelObjects.h"
#include "support/RecordingObserver.h"

namespace {

using Heard = std::vector<std::string>;

TypedAttributeRecord makeRecord(uint32_t type, const char* name) {
  return findAttributeClass(type)->makeRecord(name, nullptr);
}

// The record comes in by value and get gives a copy, so the change has to be put back with set,
// and the caller's own record stays as it was.
template <class Record, class Change>
TypedAttributeRecord with(TypedAttributeRecord typed, Change change) {
  auto record = typed.get<Record>();
  change(record);
  typed.set(record);
  return typed;
}

// The identity can be read as an EntityRecord whatever the type is, so name and serial can be
// handled without knowing the full record.
TypedAttributeRecord named(const TypedAttributeRecord& typed, const char* name) {
  return with<EntityRecord>(typed, [&](EntityRecord& identity) { identity.setName(name); });
}

zynserial serialOf(const TypedAttributeRecord& record) { return record.get<EntityRecord>().serial; }

class ProjectAttributesTest : public testing::Test {
 protected:
  std::size_t count(uint32_t type) const { return library.list(type).size(); }
  PRJTransientP& addTransient(const char* name) {
    TransientAttributeRecord record;
    return *library.add(std::make_unique<PRJTransientP>(initRecord(record, name)));
  }

  // The order matters: the library refers to the model, and the attributes refer to the library
  // and the state, which points to the observer. Members are destroyed in reverse, so what is
  // referred to goes last.
  ObjectRegistry model;
  AttributeLibrary library{model};
  RecordingObserver observer;
  ProjectState state{.observer = &observer};
  ProjectAttributes attributes{library, state};
};

TEST_F(ProjectAttributesTest, TakeEveryTypeAsARecordGiveItBackAndFindItsEqual) {
  for (const AttributeClass& type : getAttributeClasses()) {
    SCOPED_TRACE(type.defaultName);
    const AttributeRule& rule = *findAttributeRule(type.type);
    TypedAttributeRecord record = type.makeRecord("Mine", nullptr), read = record;
    EXPECT_EQ(attributes.createAttribute(record), rule.isForHost);
    // Types that are not for the host are refused by createAttribute and setAttributeRecord, but
    // createFromRecord takes them, without a word to the observer.
    if (!rule.isForHost) attributes.createFromRecord(record);
    EXPECT_EQ(observer.take(), rule.isForHost ? Heard{"added Mine"} : Heard{});
    const zynserial serial = serialOf(record);
    EXPECT_EQ(attributes.getAttributeRecord(serial, type.type, read), 1);
    EXPECT_EQ(read.get<EntityRecord>(), record.get<EntityRecord>());
    if (type.type != AttributeType::transient) {  // for which the name counts as content
      // With another name and no serial, just the content can lead to the attribute. The search
      // then writes the serial that it found into the record.
      TypedAttributeRecord other = with<EntityRecord>(named(read, "Another"), [](auto& r) { r.serial = {}; });
      EXPECT_TRUE(attributes.findEqualForRecord(other));
      EXPECT_EQ(serialOf(other), serial);
    }
    EXPECT_EQ(attributes.setAttributeRecord(serial, named(read, "New")), rule.isForHost);
    EXPECT_EQ(observer.take(), rule.isForHost ? Heard{"changed New"} : Heard{});
  }
}

TEST_F(ProjectAttributesTest, ReuseWhatARecordStandsForByTheRuleOfTheirType) {
  using namespace ProjectStatus;
  // Each tuple gives the status when the same record comes again, whether the record makes a new
  // attribute once it has another name, and the status in that case. For serialWithReason, the
  // same record gives equalExists, and "Yours" under the same serial gives nameDiffers and nothing
  // new.
  const std::map<Reuse, std::tuple<uint32_t, bool, uint32_t>> expected{
      {Reuse::equalOfName, {equalExists, true, none}},
      {Reuse::serial, {none, false, none}},
      {Reuse::serialAndName, {none, true, none}},
      {Reuse::serialWithReason, {equalExists, false, nameDiffers}}};
  for (const AttributeClass& type : getAttributeClasses()) {
    SCOPED_TRACE(type.defaultName);
    const auto& [statusOfSame, isNewUnderOtherName, statusOfOtherName] =
        expected.at(findAttributeRule(type.type)->reuse);
    // The copy is made before createFromRecord writes a serial into the first record, so it
    // arrives without one and makes a second attribute of equal content.
    TypedAttributeRecord record = type.makeRecord("Mine", nullptr), again = record;
    EXPECT_TRUE(attributes.createFromRecord(record).isDone);
    EXPECT_TRUE(attributes.createFromRecord(again).isDone) << "without a serial it is always new";
    const zynserial serial = serialOf(record);

    state.status = none;
    EXPECT_FALSE(attributes.createFromRecord(record).isDone);
    EXPECT_EQ(serialOf(record), serial);
    EXPECT_EQ(state.status, statusOfSame);

    state.status = none;
    TypedAttributeRecord other = named(record, "Yours");
    EXPECT_EQ(attributes.createFromRecord(other).isDone, isNewUnderOtherName);
    EXPECT_EQ(serialOf(other) != serial, isNewUnderOtherName) << "never a serial twice";
    EXPECT_EQ(state.status, statusOfOtherName);
  }
}

TEST_F(ProjectAttributesTest, AreFoundByContentOrElseCreated) {
  // Names do not count here: Film has the content of Paint and gets its serial, while a roughness
  // of 1 makes a new attribute. Three calls therefore succeed but leave two surfaces, and the
  // observer hears nothing.
  TypedAttributeRecord paint = makeRecord(AttributeType::surface, "Paint"),
                       same = makeRecord(AttributeType::surface, "Film"),
                       rough = with<SurfaceAttributeRecord>(same, [](auto&r) { r.roughnessHeight = 1; });
  EXPECT_EQ(attributes.findOrCreateAttribute(paint), 1);
  EXPECT_EQ(attributes.findOrCreateAttribute(same), 1);
  EXPECT_EQ(attributes.findOrCreateAttribute(rough), 1);
  EXPECT_EQ(serialOf(same), serialOf(paint));
  EXPECT_NE(serialOf(rough), serialOf(paint));
  EXPECT_EQ(count(AttributeType::surface), 2u);
  EXPECT_EQ(observer.take(), Heard{});
}

TEST_F(ProjectAttributesTest, RefuseUnknownTypesAndSerials) {
  for (const uint32_t type : {0u, 12u, 24u, 1000u}) {
    state = {.observer = &observer};
    TypedAttributeRecord record;
    record.type = type;
    EXPECT_EQ(attributes.createAttribute(record), 0);
    // A refused creation counts as a modification all the same.
    EXPECT_EQ(state.modified, 1u);
    EXPECT_EQ(attributes.setAttributeRecord({}, record), 0);
    EXPECT_EQ(attributes.findOrCreateAttribute(record), 0);
    EXPECT_EQ(attributes.getAttributeRecord({}, type, record), 0);
    EXPECT_EQ(state.status, ProjectStatus::unsupportedAttribute) << type;
    EXPECT_EQ(attributes.deleteAttribute({}, type), 0);
    EXPECT_EQ(state.status, ProjectStatus::missing);
  }
  EXPECT_EQ(attributes.setAttributeRecord({}, makeRecord(AttributeType::surface, "Paint")), 0);
  EXPECT_EQ(state.status, ProjectStatus::missing);
  EXPECT_EQ(observer.take(), Heard{});
}

TEST_F(ProjectAttributesTest, PutOutOfDateWhatTheirTypeSays) {
  const struct {
    uint32_t type, grid, solution;
    int32_t solutionState;
  } cases[] = {{AttributeType::material, 0, 1, 1},
               {AttributeType::surface, 0, 0, 1},
               {AttributeType::thermal, 0, 0, 0},
               {AttributeType::gridConstraint, 1, 0, 3}};
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.type);
    TypedAttributeRecord record = makeRecord(expected.type, "Mine");
    attributes.createAttribute(record);
    // The state is set anew after the creation, so the checks see what setAttributeRecord does.
    // The record is the one already stored, yet it counts as a change. From 3, the solution state
    // goes to 1 for a material or a surface and to 0 for a thermal, while a grid constraint leaves
    // it and puts the grid out of date.
    state = {.solutionState = 3, .observer = &observer};
    EXPECT_EQ(attributes.setAttributeRecord(serialOf(record), record), 1);
    EXPECT_EQ(state.modified, 1u);
    EXPECT_EQ(state.gridOutOfDate, expected.grid);
    EXPECT_EQ(state.solutionOutOfDate, expected.solution);
    EXPECT_EQ(state.solutionState, expected.solutionState);
    EXPECT_EQ(observer.changes.has(zyndata::Change::gridConstraint), expected.grid == 1);
  }
}

TEST_F(ProjectAttributesTest, PutTheSolutionOutOfDateForAPlanarResistanceInUse) {
  for (const uint32_t model : {0, 1}) {
    for (const bool isUsed : {false, true}) {
      TypedAttributeRecord record = with<ResistanceAttributeRecord>(makeRecord(AttributeType::resistance, "Grille"),
                                                                    [&](auto& r) { r.resistanceModel = model; });
      attributes.createAttribute(record);
      // The reference counts as a use while it lives, and a null one counts for nothing. Only
      // model 0 in use puts the solution out of date; the solution state goes to 0 in each of the
      // four cases.
      const UseRef<PRJProperty> use(isUsed ? library.find(serialOf(record), record.type) : nullptr);
      state = {.solutionState = 3};
      attributes.setAttributeRecord(serialOf(record), record);
      EXPECT_EQ(state.solutionOutOfDate, model == 0 && isUsed);
      EXPECT_EQ(state.solutionState, 0);
    }
  }
}

TEST_F(ProjectAttributesTest, ArriveFromAnotherProjectWithWhatTheyReferToAndOnlyOnce) {
  ObjectRegistry otherModel;
  AttributeLibrary otherLibrary(otherModel);
  ProjectState otherState;
  ProjectAttributes other(otherLibrary, otherState);
  TypedAttributeRecord finish = makeRecord(AttributeType::surface, "Paint");
  other.createAttribute(finish);
  TypedAttributeRecord material =
      with<MaterialAttributeRecord>(makeRecord(AttributeType::material, "Steel"),
                                    [&](auto& record) { record.surfaceFinish = finish.get<EntityRecord>(); });
  other.createAttribute(material);

  TypedAttributeRecord here = makeRecord(AttributeType::surface, "Paint");
  attributes.createAttribute(here);
  for (int time = 0; time < 2; ++time) {
    // The finish comes with the serial of the other project and is found here by its content, so
    // the call puts the serial of the local one into the record. The translation leads from the
    // old serial to that identity, by which the arriving material gets the local finish.
    TypedAttributeRecord arriving = finish;
    attributes.createAttribute(arriving);
    EXPECT_EQ(serialOf(arriving), serialOf(here));
    const SerialTranslationMap translation{{serialOf(finish), arriving.get<EntityRecord>()}};
    arriving = material;
    // The first round creates the material. The second finds its equal and returns 0, but still
    // writes the serial by which the next line finds it.
    EXPECT_EQ(attributes.createAttribute(arriving, &translation), time == 0);
    const auto* const steel = library.find<PRJMaterialP>(serialOf(arriving));
    ASSERT_NE(steel, nullptr);
    EXPECT_EQ(steel->getSurfaceFinish(), library.find(serialOf(here)));
  }
  EXPECT_EQ(count(AttributeType::surface), 1u);
  EXPECT_EQ(count(AttributeType::material), 1u);

  TypedAttributeRecord plain = makeRecord(AttributeType::material, "Steel");
  EXPECT_FALSE(attributes.findEqualForRecord(plain)) << "which has no finish";
}

TEST_F(ProjectAttributesTest, CanOnlyBeDeletedWhileNobodyUsesThem) {
  TypedAttributeRecord finish = makeRecord(AttributeType::surface, "Paint");
  attributes.createAttribute(finish);
  TypedAttributeRecord material =
      with<MaterialAttributeRecord>(makeRecord(AttributeType::material, "Steel"),
                                    [&](auto& record) { record.surfaceFinish = finish.get<EntityRecord>(); });
  attributes.createAttribute(material);
  observer.take();
  // The observer hears of this deletion although it is refused, which is why Paint is in the list
  // below twice. The finish can go once the material that uses it is gone.
  EXPECT_EQ(attributes.deleteAttribute(serialOf(finish), AttributeType::surface), 0);
  EXPECT_EQ(state.status, ProjectStatus::attributeInUse);
  EXPECT_EQ(attributes.deleteAttribute(serialOf(material), AttributeType::material), 1);
  EXPECT_EQ(attributes.deleteAttribute(serialOf(finish), AttributeType::surface), 1);
  EXPECT_EQ(observer.take(), (Heard{"removing Paint", "removing Steel", "removing Paint"}));
  EXPECT_EQ(count(AttributeType::surface), 0u);
}

TEST_F(ProjectAttributesTest, ArePurgedInAsManySweepsAsHangOnOneAnother) {
  for (int i = 0; i < 2; ++i) {  // with one serial
    SurfaceAttributeRecord record;
    initSurfaceRecord(record, "Paint").identity.serial.words = {1, 2, 3, 4};
    library.add(std::make_unique<PRJSurfaceP>(record));
  }
  MaterialAttributeRecord steel;
  library.add(std::make_unique<PRJMaterialP>(initMaterialRecord(steel, "Steel"), *library.all<PRJSurfaceP>().begin()));
  attributes.purgeUnusedAttributes(AttributeType::thermal);
  EXPECT_EQ(state.modified, 0u);
  // One surface is used by Steel and stays; the other goes. The purge of all types then deletes
  // Steel, which leaves its finish unused, so the finish needs one more sweep.
  attributes.purgeUnusedAttributes(AttributeType::surface);
  EXPECT_EQ(state.modified, 1u);
  EXPECT_EQ(count(AttributeType::surface), 1u);
  attributes.purgeUnusedAttributes();
  EXPECT_EQ(count(AttributeType::material) + count(AttributeType::surface), 0u);

  ThermalAttributeRecord chip;
  // Chip is the one user of Pulse, so both go. The other thermal is used by no object of the model
  // either, but its name makes it a built-in one, which a purge keeps.
  library.add(std::make_unique<PRJThermalP>(initThermalRecord(chip, "Chip"), &addTransient("Pulse")));
  TypedAttributeRecord builtIn = makeRecord(AttributeType::thermal, PRJThermalP::conductingName);
  attributes.createAttribute(builtIn);
  attributes.purgeUnusedAttributes();
  EXPECT_EQ(count(AttributeType::thermal), 1u) << "the built-in one";
  EXPECT_EQ(count(AttributeType::transient), 0u);
}

TEST_F(ProjectAttributesTest, KeepTwoBuiltInThermalsThatOnlyChangeTheirName) {
  // The second record is copied before the first gets a serial, so two thermals of the same
  // built-in name are made. The later one takes the place of the earlier, which then has no use
  // left, while the new one has a use count of 1.
  TypedAttributeRecord conducting = makeRecord(AttributeType::thermal, PRJThermalP::conductingName),
                       replacement = conducting;
  attributes.createAttribute(conducting);
  attributes.createAttribute(replacement);
  EXPECT_EQ(library.find(serialOf(conducting))->getUseCount(), 0u);
  PRJThermalP* const thermal = attributes.getConductingThermal();
  EXPECT_EQ(thermal->getSerial(), ZYNSerial(serialOf(replacement)));
  EXPECT_EQ(thermal->getUseCount(), 1u);
  EXPECT_EQ(attributes.deleteAttribute(serialOf(replacement), AttributeType::thermal), 0);
  EXPECT_EQ(state.status, ProjectStatus::builtInThermal);

  state.status = ProjectStatus::none;
  // A power of 5 would change what the built-in thermal does, so it is refused and the power stays
  // 0. A change of the name alone is accepted below.
  const TypedAttributeRecord hot = with<ThermalAttributeRecord>(replacement, [](auto& r) { r.totalPower = 5; });
  EXPECT_EQ(attributes.setAttributeRecord(serialOf(replacement), hot), 0);
  EXPECT_EQ(state.status, ProjectStatus::builtInThermal);
  EXPECT_EQ(thermal->getPower(), 0);
  EXPECT_EQ(attributes.setAttributeRecord(serialOf(replacement), named(replacement, "Cold")), 1);
  EXPECT_STREQ(thermal->getName(), "Cold");

  TypedAttributeRecord chip = named(hot, "Chip");  // would be cold once the project is opened again
  EXPECT_EQ(attributes.createAttribute(chip), 1);
  // Neither built-in name may go to a thermal with a power of 5, be it by renaming Chip or by
  // creating another; Chip keeps its name.
  for (const char* const name : {PRJThermalP::conductingName, PRJThermalP::nonConductingName}) {
    state.status = ProjectStatus::none;
    EXPECT_EQ(attributes.setAttributeRecord(serialOf(chip), named(chip, name)), 0);
    EXPECT_EQ(state.status, ProjectStatus::builtInThermal);
    TypedAttributeRecord another = named(hot, name);
    EXPECT_EQ(attributes.createAttribute(another), 0);
  }
  EXPECT_STREQ(library.find(serialOf(chip))->getName(), "Chip");
  attributes.deleteAttribute(serialOf(chip), AttributeType::thermal);

  ObjectRegistry newModel;
  AttributeLibrary newLibrary(newModel);
  ProjectState newState;
  ProjectAttributes newProject(newLibrary, newState);
  // The two conducting thermals move over, and the old project gives up its hold on the built-in
  // one, so it has none left and the use count falls to 0.
  newProject.takeAll(attributes);
  EXPECT_EQ(attributes.getConductingThermal(), nullptr);
  EXPECT_EQ(newLibrary.list(AttributeType::thermal).size(), 2u);
  EXPECT_EQ(thermal->getUseCount(), 0u);
}

TEST_F(ProjectAttributesTest, TakeTheFirstTwoThermalsAsBuiltInWhereThereAreNone) {
  ThermalAttributeRecord record;
  PRJTransientP& pulse = addTransient("Pulse");
  initThermalRecord(record, "Chip");
  library.add(std::make_unique<PRJThermalP>(record, &pulse));
  PRJThermalP* const second = library.add(std::make_unique<PRJThermalP>(record));
  PRJThermalP* const third = library.add(std::make_unique<PRJThermalP>(record));

  TypedAttributeRecord varying;
  library.all<PRJThermalP>().front()->fillRecord(varying);
  // No thermal has a built-in name, so the first two in the list are taken for the built-in ones.
  // The second therefore refuses the transient, while the third is an ordinary one and takes it.
  EXPECT_EQ(attributes.setAttributeRecord(second->getSerial(), varying), 0);
  EXPECT_EQ(second->getTransient(), nullptr);
  EXPECT_EQ(attributes.setAttributeRecord(third->getSerial(), varying), 1);
  EXPECT_EQ(third->getTransient(), &pulse);

  // Both transients are called Pulse, so the name cannot tell them apart; the serial in the
  // identity decides, and the thermal changes over to the second.
  PRJTransientP& namesake = addTransient("Pulse");
  record = varying.get<ThermalAttributeRecord>();
  record.transient = namesake.getIdentity();
  varying.set(record);
  EXPECT_EQ(attributes.setAttributeRecord(third->getSerial(), varying), 1);
  EXPECT_EQ(third->getTransient(), &namesake);
}

TEST_F(ProjectAttributesTest, AreCopiedWithTheirNotes) {
  SurfaceAttributeRecord record;
  PRJSurfaceP* const paint = library.add(std::make_unique<PRJSurfaceP>(initSurfaceRecord(record, "Paint")));
  paint->setNotes(std::make_unique<PRJNotes>("Two coats"));
  // The copy is another entity with its own serial, but its content is equal, so isDistinct gives
  // false with equalExists as the reason.
  const PRJProperty* const copy = attributes.addAttributeCopy(*paint);
  EXPECT_EQ(library.list(AttributeType::surface).at(1), copy);
  EXPECT_TRUE(copy->isOtherEntity(*paint));
  EXPECT_EQ(copy->getNotes()->getText(), "Two coats");
  EXPECT_FALSE(attributes.isDistinct(*paint, *copy));
  EXPECT_EQ(state.status, ProjectStatus::equalExists);
}

TEST_F(ProjectAttributesTest, FindAMaterialByItsNameOrMakeItWithItsFinish) {
  MaterialAttributeRecord steel;
  SurfaceAttributeRecord paint;
  initMaterialRecord(steel, "Steel");
  initSurfaceRecord(paint, "Paint");
  PRJMaterialP* const made = attributes.findOrCreateMaterial(steel, paint);
  EXPECT_STREQ(made->getSurfaceFinish()->getName(), "Paint");
  // The name alone finds the material, so another density still gives the one that was made, but
  // "steel" with a small letter is another name.
  steel.density = 7850;
  EXPECT_EQ(attributes.findOrCreateMaterial(steel, paint), made);
  steel.identity.setName("steel");
  // The identity is taken before the finish is renamed, so the record has the serial of an
  // attribute that is now called Gold paint. Since the name no longer fits, the new material gets
  // a finish called Paint and not the renamed one.
  paint.identity = made->getSurfaceFinish()->getIdentity();
  made->getSurfaceFinish()->setName("Gold paint");
  const PRJMaterialP* const other = attributes.findOrCreateMaterial(steel, paint);
  EXPECT_NE(other, made);
  EXPECT_STREQ(other->getSurfaceFinish()->getName(), "Paint");
}

TEST_F(ProjectAttributesTest, GiveANetTheGridConstraintsThatItLacks) {
  GridConstraintAttributeRecord record;
  // This one is not in the library, so the count of 2 below is made up of one constraint for
  // directions 1 and 2 and one for direction 3. It is declared before the net that refers to it,
  // so it outlives it.
  PRJGridConstraintP own(initGridConstraintRecord(record, "Own"));
  TestBlock net, again;
  net.attachments().addKey("gridconstraint");
  again.attachments().addKey("gridconstraint");
  net.attachGridConstraint(own, 3);
  const std::string name(32, 'N');
  // The net keeps its own constraint in direction 3 and gets what it lacks; the second net shares
  // the constraints by their names.
  attributes.addNetGridConstraints(net, name, {0.002, 0.001, 0.0004});
  EXPECT_TRUE(state.gridOutOfDate);
  attributes.addNetGridConstraints(again, name, {0.002, 0.001, 0.0004});
  EXPECT_EQ(count(AttributeType::gridConstraint), 2u);

  const uint32_t mode = currentProductMode().analysis;
  EXPECT_EQ(net.getGridConstraint(3, mode), &own);
  EXPECT_EQ(net.getGridConstraint(1, mode), again.getGridConstraint(2, mode));
  // The minimum is half a size: 0.0005 from 0.001, the smaller of the first two, and 0.0002 from
  // 0.0004.
  EXPECT_EQ(again.getGridConstraint(1, mode)->getMinimumSize(), 0.0005f);
  EXPECT_EQ(again.getGridConstraint(3, mode)->getMinimumSize(), 0.0002f);
  // The name of 32 letters is cut so that it still has 32 characters with its ending: 29 and
  // "_xy", or 30 and "_z".
  EXPECT_TRUE(attributes.isGridConstraintNameUsed(std::string(29, 'N') + "_xy"));
  EXPECT_TRUE(attributes.isGridConstraintNameUsed(std::string(30, 'N') + "_z"));
}

TEST_F(ProjectAttributesTest, SuggestANameThatNoGridConstraintHas) {
  const std::string base(32, 'G');
  // Each suggested name is created at once, so the next suggestion has to pass it by. The letters
  // a to z use up 26 names with 30 characters of the base; the 27th needs two letters and so keeps
  // 29, which again makes 32 in all.
  for (int i = 0; i < 27; ++i) {
    const std::string name = attributes.suggestGridConstraintName(base);
    EXPECT_EQ(name, i < 26 ? std::string(30, 'G') + '_' + static_cast<char>('a' + i) : std::string(29, 'G') + "_ba");
    TypedAttributeRecord record = makeRecord(AttributeType::gridConstraint, name.c_str());
    attributes.createAttribute(record);
  }
  // The letters are digits to the base 26 with a as 0, so 26 is "ba" and not "aa". 675 is 25 * 26
  // + 25, the last with two letters, and 676 is 26 * 26, the first with three.
  EXPECT_EQ(ProjectAttributes::letterSuffix(675), "zz");
  EXPECT_EQ(ProjectAttributes::letterSuffix(676), "baa");
}

}  // namespace
