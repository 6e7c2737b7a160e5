/*
 * Reads and writes record fields through a layout that lists them by name. One test changes a few
 * fields and expects just those to be reported as no longer initial; the other follows a text
 * field through comparison, writing and truncation.
 */
#include <gtest/gtest.h>

#include <map>

#include "records/RecirculationRecords.h"
#include "records/RecordFields.h"
#include "records/SquareDiffuserRecord.h"

namespace {

// By name, those that are not as the initialisers leave them.
template <class Record>
std::map<std::string, RecordLayout::Value> changesOf(const Record& record) {
  const RecordLayout& layout = RecordLayout::of<Record>();
  std::map<std::string, RecordLayout::Value> changes;
  for (const RecordLayout::Field& field : layout.fields) {
    if (!layout.isInitial(field, &record)) changes.emplace(field.name, layout.get(field, &record));
  }
  return changes;
}

TEST(RecordFields, AreKnownByTheirNames) {
  RackRecord rack;
  EXPECT_TRUE(changesOf(rack).empty());  // whatever its constructor changes of the record that it extends
  rack.identity.setName("R");
  // An element of an array is a field of its own, named with its index from 0:
  // thermostatLocation.1.
  rack.thermostatLocation[1] = 2;
  rack.heat.power = 5;
  const std::map<std::string, RecordLayout::Value> expected{
      {"identity", rack.identity}, {"thermostatLocation.1", 2.f}, {"heat.power", 5.f}};
  EXPECT_EQ(changesOf(rack), expected);
}

TEST(RecordFields, HoldTextsUpToTheirEnd) {
  const RecordLayout& layout = RecordLayout::of<SquareDiffuserRecord>();
  const auto& name = *std::ranges::find(layout.fields, "ambientName", &RecordLayout::Field::name);
  SquareDiffuserRecord record;
  // The text is still empty, as this character lies behind its terminator, and so the field counts
  // as initial.
  record.ambientName[1] = 'x';
  EXPECT_TRUE(layout.isInitial(name, &record));
  // Of the 40 characters, 31 are kept.
  layout.set(name, &record, std::string(40, 'a'));
  EXPECT_EQ(layout.get(name, &record), RecordLayout::Value(std::string(31, 'a')));
}

}  // namespace
