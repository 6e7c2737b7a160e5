// Programs around the library send plain records. Of true ones a field is replaced by something senseless: the record
// is refused, and nothing has changed, or what it makes is sound: its solids, the grid, and the project when it is
// saved and opened again. `--gtest_random_seed` tries others.
#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <limits>
#include <map>
#include <random>
#include <sstream>

#include "EveryObject.h"
#include "commands/CommandManager.h"
#include "grid/PRJGrid.h"
#include "host/HeadlessHost.h"
#include "host/findings/PartProblems.h"
#include "host/print/TreeText.h"
#include "host/stored/ProjectText.h"
#include "project/operations/AttributeAssignment.h"
#include "project/operations/AttributeItems.h"
#include "project/operations/ObjectFactory.h"
#include "project/operations/ObjectRecords.h"
#include "project/operations/ObjectTree.h"
#include "project/operations/PartParameters.h"
#include "project/operations/ProjectGrid.h"
#include "records/FiniteRecord.h"
#include "smartparts/GOGenericObject.h"
#include "support/ScriptRun.h"

namespace {

// Takes true records, replaces one field at a time with a senseless value and hands them to the
// library's create, edit and add calls. A trial starts from a copy of a true record, calls spoil
// on it, sends it, and then runs the expectSound helpers on the solids, the grid and the saved
// text. The generator and the text of the last replacement are shared by these steps, so the order
// of draws decides which trials run. The trials on objects and attributes put the true state back
// before the next one, since all work on the same project.
class SenselessRecords : public testing::Test {
 protected:
  // Each test gets a fresh fixture and so begins its own sequence: 7 when the flag is 0, 12 when
  // it is 5. The same seed repeats the same replacements, while an added or removed draw shifts
  // all that come after it.
  std::mt19937 random{7u + static_cast<unsigned>(GTEST_FLAG_GET(random_seed))};
  // Written by spoil and put, and read by SCOPED_TRACE, so it must be filled before the trace is
  // built.
  std::string what;  // was replaced

  template <class T>
  T senseless() {
    if constexpr (std::is_floating_point_v<T>) {
      using Limits = std::numeric_limits<T>;
      // The values not finite come first, then the extremes of the type, then finite numbers that
      // a check for finiteness alone lets through, such as -1, 0 and 1e18.
      constexpr T values[] = {Limits::quiet_NaN(),
                              Limits::infinity(),
                              -Limits::infinity(),
                              Limits::max(),
                              -Limits::max(),
                              Limits::denorm_min(),
                              T(1e18),
                              T(-1e9),
                              T(1e-18),
                              T(1e5),
                              T(-1),
                              T(0)};
      return values[random() % std::size(values)];
    } else {
      // The bits go into any four-byte field, so 0xFFFFFFFF reads as -1 in a signed one and
      // 0x80000000 as its smallest value. The small numbers may be valid codes or flags. One draw
      // in eight takes an arbitrary word instead.
      constexpr uint32_t values[] = {0xFFFFFFFF, 0x80000000, 0x7FFFFFFF, 300000000, 255, 7, 2, 1, 0};
      return static_cast<T>(random() % 8 == 0 ? random() : values[random() % std::size(values)]);
    }
  }
  template <class T>
  void put(void* at) {
    const T value = senseless<T>();
    // Copied as bytes, because the field's declared type may differ from T and its address need
    // not be aligned for T.
    std::memcpy(at, &value, sizeof value);
    what += " = " + std::to_string(value);
  }
  void spoil(const RecordLayout& layout, void* record) {
    // The layout needs at least one field, as the remainder by zero is undefined.
    const RecordLayout::Field& field = layout.fields[random() % layout.fields.size()];
    std::byte* const at = static_cast<std::byte*>(record) + field.offset;
    what = field.name;
    // Float has to be tested before the size: it also has four bytes, and would otherwise only
    // ever receive integer patterns.
    if (field.type == RecordLayout::typeOf<float>) return put<float>(at);
    if (field.type == RecordLayout::typeOf<double>) return put<double>(at);
    // Takes whatever else is four bytes wide, whether it is signed, unsigned or an enumeration.
    if (field.size == sizeof(uint32_t)) return put<uint32_t>(at);
    // One byte is repeated over the whole field, so unless that byte is 0 no terminator is left
    // inside it. An identity field that gets this far stays as it is, and the record goes out
    // true.
    if (!field.isIdentity()) std::memset(at, static_cast<int>(random() % 256), field.size);  // texts without an end
  }
  // Of the record that all objects have, any word or number.
  void spoil(ObjectRecord& record) {
    // Needs no layout: the record is treated as a row of eight-byte words, and bytes after the
    // last whole word are not reached.
    const std::size_t place = random() % (sizeof record / sizeof(double));
    auto* const at = reinterpret_cast<std::byte*>(&record) + place * sizeof(double);
    // A word that starts within the identity, which is taken to stand at the front of the record,
    // is left alone, so the trial sends the record unchanged.
    if (place * sizeof(double) < sizeof record.identity) return;
    what = "word " + std::to_string(place);
    // Either the whole word becomes a double or one of its halves becomes an integer. For place 5
    // that is bytes 40 to 47, or four bytes from 40 or from 44.
    random() % 2 == 0 ? put<double>(at) : put<uint32_t>(at + random() % 2 * sizeof(uint32_t));
  }

  // The saved text serves as a snapshot: two equal texts mean that nothing the project stores has
  // changed.
  static std::string stored(Project& project) { return zynscript::writeXML(writeProject({}, project)); }

  // A failed ASSERT leaves only this helper, not the test that called it, which is why the tests
  // ask HasFatalFailure afterwards.
  static void expectSoundSolids(PRJTransfObj& object) {
    for (PRJTransfObj* const each : withContent(object)) {
      const auto* const part = dynamic_cast<const GOGenericObject*>(each);
      const std::string problems = part ? problemsOf(*part) : "";
      // A part may well report problems after a senseless record. What fails is a report
      // containing "problem ", the form that stands for a problem with no text of its own.
      ASSERT_EQ(problems.find("problem "), std::string::npos)
          << each->getName() << ": no text in PartProblems.cpp: " << problems;
      const ZYNDoubleBox box = each->getGlobalBox();
      // An object without a valid box has no extent to check.
      if (!box.valid) continue;
      for (int i = 0; i < 3; ++i) {
        // Equal bounds pass, so a flat object with no thickness in one direction is sound.
        ASSERT_TRUE(std::isfinite(box.lo[i]) && std::isfinite(box.hi[i]) && box.lo[i] <= box.hi[i]) << each->getName();
      }
    }
  }
  static void expectSoundGrid(Project& project) {
    const auto grid = calculateGrid(project);
    ASSERT_TRUE(grid);
    for (int direction = 1; direction <= 3; ++direction) {
      std::vector<float> lines;
      grid->getGridList(direction)->getInteriorPositions(lines);
      // Two lines are the least that bound one cell.
      ASSERT_GE(lines.size(), 2u);
      for (std::size_t i = 0; i < lines.size(); ++i) {
        // Lines must strictly rise: 0, 0.1, 0.1 fails at index 2, since a repeated line would make
        // a cell of no width. The test for index 0 keeps lines[i - 1] inside the vector.
        ASSERT_TRUE(std::isfinite(lines[i]) && (i == 0 || lines[i - 1] < lines[i])) << direction << ' ' << i;
      }
    }
  }
  static void expectSoundText(Project& project) {
    const std::string text = stored(project);
    // Opened in a second host, so nothing of the first project can hide a value that was lost on
    // the way. Saving again must give the same text, character for character.
    HeadlessHost again(zynscript::readXML(text));
    ASSERT_EQ(stored(again.project), text);
  }
  // One of each type, which hangs on all that take it. By their types.
  static std::map<uint32_t, zynserial> makeEveryAttribute(Project& project) {
    std::map<uint32_t, zynserial> made;
    for (const AttributeClass& type : getAttributeClasses()) {
      TypedAttributeRecord record = type.makeRecord("True", nullptr);
      // A type whose record is refused gets no entry in the map, so a caller must not count on
      // finding every code.
      if (!project.attributes.createAttribute(record)) continue;
      // The serial is read from the record after the call, because creating the attribute writes
      // it there.
      const zynserial serial = made[type.type] = record.get<EntityRecord>().serial;
      for (PRJTransfObj* const object : objectsOf(project)) {
        if (!object->canAttachAttribute(type.type)) continue;
        AttributeAssignment(project).assignAttribute({object->getSerial(), {serial}, type.type});
      }
    }
    return made;
  }
  void expectSound(Project& project) {
    // Saving and gridding go over the whole project, so only about one call in eight and one in 32
    // does them. Both draws are made on every call.
    if (random() % 8 == 0) expectSoundText(project);
    if (random() % 32 == 0) expectSoundGrid(project);
  }
};

TEST_F(SenselessRecords, OfObjectsAreRefusedOrMakeSoundOnes) {
  constexpr int trials = 25;
  for (const GeometryType& type : geometryTypes()) {
    HeadlessHost host;
    Project& project = host.project;
    PRJTransfObj* made = nullptr;
    // Its parents are made with it, so that little else stands there.
    const auto make = [&](auto& self, const GeometryType& wanted, int depth) -> PRJTransfObj* {
      // The lambda receives itself as self in order to recurse. It first looks for a standing
      // object that can contain the wanted type; if there is none, it makes a parent and tries
      // again.
      ObjectRecord record;
      initGeometryRecord(record, wanted.typeCode, wanted.defaultName);
      for (PRJTransfObj* const place : objectsOf(project)) {
        if (!place->asComposite() || !place->canContainType(wanted.typeCode)) continue;
        // The first place that can contain the type decides: if it refuses the child, null is
        // returned and no other place is tried.
        PRJTransfObj* const object = place->asComposite()->addChild(wanted.make(record));
        if (object) ObjectFactory(project).furnish(*object, *place);
        return object;
      }
      for (const GeometryType& around : geometryTypes()) {
        ObjectRecord outer;
        initGeometryRecord(outer, around.typeCode, around.defaultName);
        // A sample of the surrounding type is asked first whether it can contain the wanted one;
        // only then is a real one put into the project, with parents of its own if needed. Depth
        // grows with each call and ends the search at 3, which also stops types that could contain
        // each other without end.
        if (depth < 3 && around.typeCode != TypeCode::overallDomain &&
            around.make(outer)->canContainType(wanted.typeCode) && self(self, around, depth + 1))
          return self(self, wanted, depth + 1);
      }
      return nullptr;
    };
    if (type.typeCode == TypeCode::overallDomain || type.typeCode == TypeCode::initialSubDomain) continue;
    made = make(make, type, 0);
    ASSERT_TRUE(made) << type.defaultName;
    // Later steps go by serial and look the object up anew.
    const ZYNSerial serial = made->getSerial(), parent = made->getParent()->getSerial();
    ObjectRecords records(project);
    ObjectRecord trueRecord;
    PartRecord truePart;
    // Read back from the finished object, so that it holds what furnishing and placing made of the
    // defaults. It is both the start of each trial and the means to undo it.
    records.fillGeometryRecord(trueRecord, *made);
    const PartType* const row = findPartType(type.typeCode);
    const bool hasPart = records.getSmartPartRecord(truePart, *made);
    for (int i = 0; i < trials; ++i) {
      ObjectRecord record = trueRecord;
      PartRecord part = truePart;
      // Where there is a part record, three trials in four spoil it; the others spoil the record
      // that all objects have.
      const bool isPart = hasPart && random() % 4 != 0;
      isPart ? spoil(row->getLayout(), part.data()) : spoil(record);
      project.setGlobalCoordinates(random() % 4 == 0);
      // 0 creates another object beside the first; 1 and 2 edit the first, and differ only in the
      // last argument of updateObjectBySerial.
      const int how = static_cast<int>(random() % 3);
      SCOPED_TRACE(std::string(type.defaultName) + ' ' + what + ' ' + std::to_string(how) + (isPart ? " part" : ""));
      if (how == 0) {
        // The copy still carries the serial of the first object, and a new one must not claim it.
        record.identity.serial = {};
        ObjectFactory factory(project);
        PRJTransfObj* const other = type.typeCode == TypeCode::assembly
                                        ? factory.createAssembly(parent, record)
                                        : factory.createObject(parent, record, hasPart ? &part : nullptr);
        // Null means refused, and there is nothing to inspect.
        if (!other) continue;
        expectSoundSolids(*other);
        expectSound(project);
        // Removed again, so that objects do not pile up over the trials.
        ObjectTree(project).deleteObject(other->getSerial());
      } else {
        const std::string before = random() % 8 == 0 ? stored(project) : "";
        const int isDone = isPart ? records.setSmartPartRecordBySerial(serial, part)
                                  : records.updateObjectBySerial(serial, record, how == 1);
        // Checked whether the record was taken or refused, as the object must be sound either way.
        expectSoundSolids(*project.objects.find(serial));
        expectSound(project);
        // The snapshot is compared only when an object record was refused; an accepted one may
        // change the text.
        if (!isDone && !before.empty() && !isPart) {
          EXPECT_EQ(stored(project), before);
        }
        // The object record goes back first, then the part, so the next trial does not build on
        // this one's values.
        records.updateObjectBySerial(serial, trueRecord);
        if (hasPart) records.setSmartPartRecordBySerial(serial, truePart);
      }
      if (HasFatalFailure()) return;
    }
  }
}

TEST_F(SenselessRecords, OfAttributesAreRefusedOrMakeSoundOnes) {
  constexpr int trials = 25;
  HeadlessHost host;
  Project& project = host.project;
  PRJAssembly& root = *project.geometricModel.getRootAssembly();
  // Objects of several kinds, so that attributes which only some of them take have something to
  // hang on.
  for (const uint32_t type : {TypeCode::solidCuboid, TypeCode::resistanceCuboid, TypeCode::sourceCuboid,
                              TypeCode::regionCuboid, TypeCode::cylinder, TypeCode::extract}) {
    ObjectRecord record;
    initGeometryRecord(record, type, geometryTypeOf(type)->defaultName);
    root.addChild(geometryTypeOf(type)->make(record));
  }
  for (const auto& [code, serial] : makeEveryAttribute(project)) {
    const AttributeClass& type = *findAttributeClass(code);
    TypedAttributeRecord trueRecord;
    project.attributes.getAttributeRecord(serial, code, trueRecord);
    for (int i = 0; i < trials; ++i) {
      TypedAttributeRecord record = trueRecord;
      spoil(type.getLayout(), record.data());
      SCOPED_TRACE(std::string(type.defaultName) + ' ' + what);
      if (random() % 3 == 0) {
        EntityRecord identity;
        identity.setName("Other");
        // Replaces the whole identity, so the new attribute does not come with the serial and name
        // of the true one.
        record.set(identity);
        if (!project.attributes.createAttribute(record)) continue;
        expectSound(project);
        project.attributes.deleteAttribute(record.get<EntityRecord>().serial, type.type);
      } else {
        const std::string before = random() % 8 == 0 ? stored(project) : "";
        const int isDone = project.attributes.setAttributeRecord(serial, record);
        if (!isDone && !before.empty()) {
          EXPECT_EQ(stored(project), before);
        }
        // The attribute hangs on every object that takes it, so a senseless value may show in any
        // of them.
        for (PRJTransfObj* const object : objectsOf(project)) expectSoundSolids(*object);
        expectSound(project);
        project.attributes.setAttributeRecord(serial, trueRecord);
      }
      if (HasFatalFailure()) return;
    }
  }
}

TEST_F(SenselessRecords, OfPointsAndRowsAreRefusedOrMakeSoundCurvesAndTables) {
  constexpr int rounds = 4;
  for (int round = 0; round < rounds; ++round) {
    HeadlessHost host;
    Project& project = host.project;
    // Keyed by type code: when several objects of a type are made, the last one's serial stays.
    std::map<uint32_t, zynserial> objects;
    makeEveryObject(project, *project.geometricModel.getRootAssembly(),
                    [&](PRJTransfObj& made) { objects[made.getTypeCode()] = made.getSerial(); });
    std::map<uint32_t, zynserial> attributes = makeEveryAttribute(project);

    // Sends the true item first and expects it to be taken, which proves that a later refusal is
    // due to the spoiled field and not to the call itself. The item is a copy, but send gets it by
    // reference and may alter it between the two calls.
    const auto attempt = [&](const char* name, auto item, auto send) {
      // After a first failure the remaining attempts do nothing, so the report stays with its
      // cause.
      if (HasFailure()) return;
      EXPECT_TRUE(send(item)) << name;
      spoil(RecordLayout::of<decltype(item)>(), &item);
      SCOPED_TRACE(std::string(name) + ' ' + what);
      // Taken after the true item went in, so a refusal must leave that item in place.
      const std::string before = random() % 4 == 0 ? stored(project) : "";
      const int isDone = send(item);
      // Any number may be refused, but one that is not finite must never be accepted.
      EXPECT_TRUE(!isDone || hasFiniteNumbers(item));
      if (!isDone && !before.empty()) {
        EXPECT_EQ(stored(project), before);
      }
      expectSound(project);
    };
    constexpr CurvePoint point{20, 1.5f};
    AttributeItems items(project);
    const auto onAttribute = [&](uint32_t type, auto item, auto operation) {
      // A type missing from the map makes at() throw, which fails the test instead of skipping the
      // attempt.
      attempt(findAttributeClass(type)->defaultName.data(), item,
              [&](auto& each) { return (items.*operation)(attributes.at(type), each); });
    };
    using Items = AttributeItems;
    onAttribute(AttributeType::surfaceExchange, point, &Items::addSurfaceExchangeCurvePoint);
    onAttribute(AttributeType::resistance, point, &Items::addResistanceCurvePoint);
    onAttribute(AttributeType::source, point, &Items::addSourceCurvePoint);
    onAttribute(AttributeType::transient, point, &Items::addTransientCurvePoint);
    onAttribute(AttributeType::transient, point, &Items::addTransientTemperaturePoint);
    onAttribute(AttributeType::transient, point, &Items::addTransientSecondTemperaturePoint);
    attempt("material", point, [&](auto& each) {
      // The curve is drawn anew on each call, so the true and the spoiled point may go to
      // different ones.
      return items.addMaterialCurvePoint(attributes.at(AttributeType::material), random() % 6, each);
    });
    attempt("option", SourceAttributeRecord(),
            [&](auto& each) { return items.addSourceOption(attributes.at(AttributeType::source), each); });
    attempt("function", SubFunctionAttributeRecord(),
            [&](auto& each) { return items.addTransientSubFunction(attributes.at(AttributeType::transient), each); });
    attempt("Debye term", DebyeAttributeRecord(),
            [&](auto& each) { return items.addDebyeTerm(attributes.at(AttributeType::material), each); });
    if (attributes.contains(AttributeType::circuit)) {
      attempt("element", CircuitElementAttributeRecord(),
              [&](auto& each) { return items.addCircuitElement(attributes.at(AttributeType::circuit), each); });
    }
    attempt("frequency", ControlFrequencyAttributeRecord(), [&](auto& each) {
      const zynserial control = attributes.at(AttributeType::control);
      // Reduces the key to its last decimal digit, so a spoiled 255 is sent as 5. The frequency is
      // then modified under the key it was just added with.
      each.key %= 10;
      return items.addControlFrequency(control, each) && items.modifyControlFrequency(control, each);
    });
    // Head and points lie in one piece, because the call takes plain bytes. The span covers the
    // whole struct whatever the head says after spoiling.
    struct Powers {
      ControlFrequencyPointsRecord head;
      std::array<CurvePoint, 2> points;
    };
    attempt("powers", Powers{{{attributes.at(AttributeType::control)}, 0, 2}, {{{20, 1}, {30, 2}}}},
            [&](auto& each) { return items.addControlFrequencyTablePoints(std::as_bytes(std::span(&each, 1))); });

    PartParameters parts(project);
    const auto onPart = [&](uint32_t type, auto item, auto operation) {
      attempt(geometryTypeOf(type)->defaultName, item,
              [&](auto& each) { return (parts.*operation)(objects.at(type), each); });
    };
    using Parts = PartParameters;
    onPart(TypeCode::fan, point, &Parts::addFanCurvePoint);
    onPart(TypeCode::rack, point, &Parts::addFanCurvePoint);
    onPart(TypeCode::coolingUnit, point, &Parts::addCRACCapacityPoint);
    onPart(TypeCode::networkPart, NetworkLinkSpec{1, 0, 0, 1, 10}, &Parts::addNetworkLink);
    onPart(TypeCode::networkPart, NetworkLinkSpec{1, 0, 0, 1, 10}, &Parts::setNetworkLinkValue);
    onPart(TypeCode::networkPart, NetworkJunctionSpec{1, 2}, &Parts::setNetworkNode);
    onPart(TypeCode::networkPart, NetworkJunctionSpec{1, 2}, &Parts::replaceNetworkNode);
    onPart(TypeCode::die, 0.5, &Parts::addDieValue);
    // The five numbers travel as an array so that spoil can pick any of them; the name is added
    // only when sending and stays true.
    attempt("source of a die", std::array{0.001, 0.002, 0.001, 0.002, 0.5}, [&](auto& each) {
      const auto& [xStart, xEnd, yStart, yEnd, power] = each;
      return parts.addDieSource(objects.at(TypeCode::die), {xStart, xEnd, yStart, yEnd, power, "Source"});
    });
    attempt("capacitance", 2.0,
            [&](auto& each) { return parts.setNetworkNodeValue(objects.at(TypeCode::networkNode), 1, each); });
    // attempt uses EXPECT, which does not stop the test, so the round ends here on any failure.
    if (HasFailure()) return;
  }
}

// Projects come by mail.
TEST_F(SenselessRecords, OfAStoredProjectAreShownAndEditedAndLeaveAGrid) {
  HeadlessHost host;
  for (const uint32_t type : {TypeCode::fan, TypeCode::regionCuboid}) {
    ObjectRecord record;
    initGeometryRecord(record, type, geometryTypeOf(type)->defaultName);
    host.project.geometricModel.getRootAssembly()->addChild(geometryTypeOf(type)->make(record));
  }
  makeEveryAttribute(host.project);
  std::string text = stored(host.project);
  // Inserts attributes right behind the first such element after the given thing, turning "<row"
  // into "<row directions.0...". It searches anew each time, because every insertion moves the
  // text behind it.
  const auto put = [&text](std::string_view thing, std::string_view element, const std::string& fields) {
    const std::size_t at = text.find(element, text.find(thing));
    ASSERT_NE(at, text.npos) << thing;
    text.insert(at + element.size(), ' ' + fields);
  };
  // A negative range of cell sizes for the system grid; the next two give a constraint whose
  // maximum lies below its minimum and a region a unit code of 99.
  put("name=\"systemGrid\"", "<row", R"(directions.0.minimumSize="-9" directions.0.maximumSize="-2")");
  put("type=\"grid_constraint\"", "<record", R"(cellMode="2" hasMinimumSize="1" minimumSize="-9" maximumSize="1e-9")");
  put("type=\"region\"", "<record", R"(state.lengthUnit="99" state.localizedGrid="1")");
  // Whole tables are put in front of the head table, with codes of 99 and a cell count at the
  // largest 32-bit signed integer.
  text.insert(text.find("<table name=\"head\">"),
              R"(<table name="units"><row value.0="99" value.11="1000000"/></table>)"
              R"(<table name="variableUnits"><row category="99" unit="1"/></table>)"
              R"(<table name="gridPatches"><row values.end="0.001" values.cellCount="2147483647"/></table>)");

  HeadlessHost again(zynscript::readXML(text));
  zyncmd::CommandManager commands(again);
  // The edit must still work on the opened project. The unit is given in the script, so 7 mm has
  // to appear as 0.007 m below, with the other two sizes still 0.1 m.
  const ScriptRun edit(commands,
                       "<modify_geometry property_name='sizeX' new_value='7' unit='mm'>"
                       "<geometry_name name='Region'/></modify_geometry>");
  EXPECT_EQ(edit.last, zynscript::Outcome::done) << edit.reason;
  std::ostringstream shown;
  printTree(shown, again.project);
  EXPECT_NE(shown.str().find(" 0.007 x 0.1 x 0.1 m at"), std::string::npos) << shown.str();
  // The senseless cell sizes and counts are still in the project here, and the grid must come out
  // finite and rising all the same.
  expectSoundGrid(again.project);
}

}  // namespace
