/*
 * Tests the text tables, binary value files and summary that PDECS keeps in the ECS folder, and
 * the exchange and user variable files beside it. A test writes through the object, compares the
 * bytes on disk and reads them back, or puts a damaged or byte-swapped file there itself. The
 * fixture gives each test its own temporary folder, so nothing passes from one test to the next.
 * Within a test the order matters: a table is opened before rows go through it and closed before
 * its text is compared, and the summary is written before temperatures are filled by its counts.
 */
#include <gtest/gtest.h>

#include <limits>

#include "attributes/PRJAmbientP.h"
#include "solution/PDECS.h"
#include "solution/PDExchange.h"
#include "solution/PDUserVars.h"
#include "support/FullDisk.h"
#include "support/ResultBytes.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace fs = std::filesystem;

namespace {

using Table = PDECS::Table;
using ValueFile = PDECS::ValueFile;

// Members are initialised from top to bottom: the folder must exist before root takes its path,
// and root before it can add tables. Destruction runs the other way, so the folder outlives root.
struct Tables : testing::Test {
  const ZYNSerial fan{4, 3, 2, 1}, board{40, 30, 20, 10};
  TemporaryDirectory folder;
  PDDirectory root{folder.path.string()};
  PDECS& tables = root.add<PDECS>();
  const fs::path path = folder.path / "ECS";

  Tables() {
    root.build();
    tables.build();
  }
  // Text without a line break comes back whole: find then gives npos, and npos + 1 wraps around to
  // 0.
  std::string rowsOf(std::string_view name) const {  // without the header
    const std::string text = readTextFile(path / name);
    return text.substr(text.find('\n') + 1);
  }
};

}  // namespace

TEST_F(Tables, HoldARowInEachLine) {
  EXPECT_EQ(readTextFile(path / "access.lck"), "A");
  ASSERT_TRUE(tables.openTable(Table::vertices, FileMode::write));
  EXPECT_TRUE(tables.writeVertex(3, {0.5, 1e-7, 2}) && tables.closeTable(Table::vertices));
  EXPECT_TRUE(readTextFile(path / "vertices").starts_with("#vertices V1.0 "));
  EXPECT_TRUE(readTextFile(path / "vertices").ends_with(" ASCII\n3,0.5,1e-07,2\n"));
  // The half row has no line break at its end. Opening for append has to cut it off, or the next
  // row would be glued to it as "4,0.4,...".
  writeTextFile(path / "vertices", readTextFile(path / "vertices") + "4,0.");  // whose writer was killed
  ASSERT_TRUE(tables.openTable(Table::vertices, FileMode::append));
  EXPECT_TRUE(tables.writeVertex(4, {1234567, 0, 0}) && tables.closeTable(Table::vertices));
  // Numbers keep six significant digits, so 1234567 becomes 1.23457e+06 and does not come back
  // exactly.
  EXPECT_EQ(rowsOf("vertices"), "3,0.5,1e-07,2\n4,1.23457e+06,0,0\n");
  // Both calls must answer false on a closed table. The second one runs just because the first is
  // false.
  EXPECT_FALSE(tables.writeVertex(5, {}) || tables.closeTable(Table::vertices));

  // A row that is too short, then an empty line. The missing coordinates are read as 0, so "5,7"
  // gives the point 7,0,0, and the empty line still counts as a row, with index 0. The end of the
  // file is what finally makes a read fail.
  writeTextFile(path / "vertices", readTextFile(path / "vertices") + "5,7\n\n");
  ASSERT_TRUE(tables.openTable(Table::vertices, FileMode::read));
  std::int32_t index;
  Vector3D point;
  EXPECT_TRUE(tables.readVertex(index, point) && index == 3 && point == Vector3D(0.5, 1e-7, 2));
  // The first call passes over row 4, the second leaves row 5 in the variables.
  EXPECT_TRUE(tables.readVertex(index, point) && tables.readVertex(index, point));
  EXPECT_TRUE(index == 5 && point == Vector3D(7, 0, 0));
  EXPECT_TRUE(tables.readVertex(index, point) && index == 0);
  EXPECT_FALSE(tables.readVertex(index, point));
}

TEST_F(Tables, KeepEveryKindOfRow) {
  // A solver that diverges produces infinity. It has to survive as "inf" in the text and come back
  // as infinity.
  constexpr double diverged = std::numeric_limits<double>::infinity();
  AmbientAttributeRecord record;
  record.temperature = 20, record.radiantTemperature = 21, record.heatTransferCoefficient = 5;
  const PRJAmbientP ambient(record);
  PRJEntity object;
  object.setSerial(fan);
  // One entry for each kind of table: the row expected and the call that writes it. The numbers
  // within a row mostly count upwards, so two columns that changed places would show. A flag is
  // written as T in a boundary face but as 1 in the surface data.
  const struct {
    Table table;
    std::string name, row;
    std::function<bool()> write;
  } rows[] = {{Table::internalFaces, "internalfaces", "1,2,3,4,5,6,7,8,9,inf\n",
               [&] {
                 return tables.writeInternalFace({1, 2}, {3, 4, 5}, {6, 7, 8}, {9, diverged});
               }},
              {Table::boundaryFaces, "boundaryfaces", "1,2,3,4,5,6,7,8,9,10,11,12,13,T," + fan.makeString() + "\n",
               [&] {
                 return tables.writeBoundaryFace({1, 2, 3, 4, 5}, {6, 7}, {8, 9, 10}, {11, 12, 13}, true, &object);
               }},
              {Table::cells, "cells", "7,3,10,11,12,0.25,1,2,3,4\n",
               [&] {
                 return tables.writeCell(7, {10, 11, 12}, 0.25, {1, 2, 3, 4});
               }},
              {Table::volumeProperties, "volumeproperties",
               "1," + fan.makeString() + ",2,3,4,5,6,7,8,9,10,11,a  long name of 21 ch," + board.makeString() + "\n",
               [&] {
                 // The comma and the line break inside the name would split the row, so each is
                 // written as a space. The text keeps the 21 characters of the name.
                 return tables.writeVolumeProperty(1, fan, {2, 3}, {4, 5, 6}, 7, {8, 9, 10}, 11,
                                                   "a,\nlong name of 21 ch", board);
               }},
              {Table::surfaceData, "surfacedata", "1,2,3,4,5,6,7,1,8\n",
               [&] {
                 return tables.writeSurfaceData(1, {2, 3, 4, 5, 6, 7}, true, 8);
               }},
              {Table::ambients, "ambients", "1,20,21,5,inlet,NULL:\n",
               [&] { return tables.writeAmbient(1, &ambient, "inlet", {}); }}};
  for (const auto& row : rows) {
    ASSERT_TRUE(tables.openTable(row.table, FileMode::write));
    EXPECT_TRUE(row.write() && tables.closeTable(row.table));
    EXPECT_EQ(rowsOf(row.name), row.row);
    // Each table stays open for reading after its turn, so the reads below work on six open tables
    // at once.
    ASSERT_TRUE(tables.openTable(row.table, FileMode::read));
  }

  std::int32_t index = 0, number, last;
  std::array<std::int32_t, 2> two;
  std::array<std::int32_t, 3> three;
  std::array<std::int32_t, 4> four;
  std::array<std::int32_t, 5> five;
  std::array<double, 2> pair;
  std::array<double, 3> triple, more;
  std::array<double, 6> six;
  Vector3D vector;
  bool flag = false;
  ZYNSerial serial, other;
  std::vector<std::int32_t> list;
  double value;
  PDECS::Name name, none;
  EXPECT_TRUE(tables.readInternalFace(two, triple, vector, pair) && pair[1] == diverged);
  EXPECT_TRUE(tables.readBoundaryFace(five, pair, vector, three, flag, serial) && flag && serial == fan);
  // The row is 7,3,10,11,12,0.25,1,2,3,4: the 3 after the index says how many numbers go into the
  // list before the fraction follows.
  EXPECT_TRUE(tables.readCell(index, list, value, four));
  EXPECT_EQ(list, (std::vector<std::int32_t>{10, 11, 12}));
  EXPECT_EQ(four[3], 4);
  EXPECT_TRUE(tables.readVolumeProperty(index, serial, two, triple, number, more, last, name, other));
  EXPECT_EQ(std::pair(last, other), std::pair(11, board));
  // Reading keeps the first 17 characters of a name, though the file holds 21.
  EXPECT_EQ(name, "a  long name of 2");
  EXPECT_TRUE(tables.readSurfaceData(index, six, flag, number) && flag && number == 8);
  EXPECT_TRUE(tables.readAmbient(index, triple, name, none));
  EXPECT_EQ(triple[2], 5);
  // An empty name stands in the file as "NULL:" and is empty again after reading.
  EXPECT_EQ(std::pair(name, none), std::pair(PDECS::Name("inlet"), PDECS::Name()));

  // The count claims two billion numbers, but the row ends after two. The list must take its size
  // from what is there and not from the claim.
  writeTextFile(path / "cells", "#\n1,2000000000,5,6\n");
  ASSERT_TRUE(tables.openTable(Table::cells, FileMode::read));
  EXPECT_TRUE(tables.readCell(index, list, value, four));
  EXPECT_EQ(list, (std::vector<std::int32_t>{5, 6}));
}

TEST_F(Tables, ReplaceTheOldOneWholeOrNotAtAll) {
  const std::string old = "#vertices\n1,2,3,4\n";
  writeTextFile(path / "vertices", old);
  {
    // The 10,000 rows need about 109,000 bytes, far more than the 10,000 allowed here. The results
    // of the single writes are ignored, because closing has to report the failure. The new table
    // may take the old one's place only when it is complete.
    const FullDisk disk(10'000);
    ASSERT_TRUE(tables.openTable(Table::vertices, FileMode::write));
    for (int i = 0; i < 10'000; ++i) tables.writeVertex(i, {});
    EXPECT_FALSE(tables.closeTable(Table::vertices));
  }
  EXPECT_EQ(readTextFile(path / "vertices"), old);
}

TEST_F(Tables, SumUpTheirCounts) {
  const PDECS::Summary counts = {1, 2, 3, 4, 5, 6, 7, 8};
  EXPECT_TRUE(tables.writeSummary(counts));
  EXPECT_EQ(rowsOf("summary"), "1,2,3,4,5,6,7,8");
  // A second object on the same folder starts with zeros: its summary is not filled from the file
  // until readSummary is called.
  EXPECT_EQ(root.add<PDECS>().getSummary(), PDECS::Summary());
  // A summary with fewer numbers replaces just those it has. The first three become 5,0,0, and 4
  // to 8 stay from the counts written above.
  writeTextFile(path / "summary", "#\n5,0,0");
  EXPECT_TRUE(tables.readSummary());
  EXPECT_EQ(tables.getSummary(), (PDECS::Summary{5, 0, 0, 4, 5, 6, 7, 8}));
}

TEST_F(Tables, CarryValues) {
  // There is no summary yet, so the number of temperatures is unknown and nothing can be filled.
  EXPECT_FALSE(tables.fillTemperatures(300));
  tables.writeSummary({4, 0, 0, 0, 0, 0, 0, 2});
  EXPECT_TRUE(tables.fillTemperatures(300));
  // The file is a zero word that marks the byte order, the count 4 from the summary, and four
  // times 300 as a float, 0x43960000.
  EXPECT_EQ(readTextFile(path / "endtemperature"), bytesOf(0, 4, 0x43960000, 0x43960000, 0x43960000, 0x43960000));
  const float values[] = {1, 2, 3, 4};
  EXPECT_TRUE(tables.writeValueFile(ValueFile::endTemperature, values));
  // The answer is false, yet the temperatures have been copied by then, as the next read shows.
  EXPECT_FALSE(tables.copyEndToStart());  // there are no conductivities
  float back[4] = {}, fewer[3] = {};
  EXPECT_TRUE(tables.readValueFile(ValueFile::startTemperature, back) && back[3] == 4);
  std::int32_t count = 0;
  // Three places are too few for four values. The call reports the 4 through count, so that a
  // caller can make room, and leaves the array untouched.
  EXPECT_FALSE(tables.readValueFile(ValueFile::startTemperature, fewer, &count));
  EXPECT_EQ(std::pair(count, fewer[0]), std::pair(4, 0.0F));

  // Byte-swapped file: the marker 1 << 24 says that the words after it are reversed. It claims
  // four values and holds one, 2.0. The read fails but delivers that value in back[0]; back[1] was
  // already 2 from the temperatures read before.
  writeTextFile(path / "startconductivity", bytesOf(1 << 24) + swapped(bytesOf(4, 0x40000000)));
  EXPECT_FALSE(tables.readValueFile(ValueFile::startConductivity, back));
  EXPECT_EQ(std::pair(back[0], back[1]), std::pair(2.0F, 2.0F));
  // Summary and file agree on two billion values, but a single one follows. The copy must fail.
  tables.writeSummary({1, 0, 0, 0, 0, 0, 0, 2'000'000'000});
  writeTextFile(path / "endconductivity", bytesOf(0, 2'000'000'000, 1));
  EXPECT_FALSE(tables.copyEndToStart());
}

TEST_F(Tables, CarryTemperaturesOfSurfaces) {
  PDSerialMapFile& map = root.add<PDSerialMapFile>("serialMap");
  map.build();
  map.add(fan, 5, 0);
  map.add(fan, 6, 0);
  map.add(fan, 5, 1);
  map.write();
  // Numbers 5 and 6 both belong to the fan in the map. Their values therefore end up in one
  // record: the serial, the count 2, then the pairs 1 with 2.0 and 3 with 4.0.
  PDSurfaceTable table(&tables, &map);
  table.setVariable(PDSurfaceTable::temperature);
  table.countNumber(5);
  table.countNumber(6);
  table.addIndexedValue(5, 1, 2);
  table.addIndexedValue(6, 3, 4);
  EXPECT_TRUE(tables.writeSurfaceTemperatures(table));
  const std::string written = bytesOf(0, 4, 3, 2, 1, 2, 1, 0x40000000, 3, 0x40800000);
  EXPECT_EQ(readTextFile(path / "surfacetemperature"), written);

  // An object that the map does not have, and one with more values than there are.
  const std::string records =
      bytesOf(9, 9, 9, 9, 1, 1, 1) + written.substr(4) + bytesOf(4, 3, 2, 1, 2'000'000'000, 7, 0);
  // The same records in both byte orders. The serial 9,9,9,9 is skipped, as the map lacks it. The
  // fan gets 3 values: two from the written record and one from the last, which claims two billion
  // but ends after the pair 7 with 0.0.
  for (const std::string& file : {bytesOf(0) + records, bytesOf(1 << 24) + swapped(records)}) {
    writeTextFile(path / "surfacetemperature", file);
    table.clear();
    // The largest number among the pairs is 7: a limit of 6 makes the read fail, a limit of 7 lets
    // it pass.
    EXPECT_FALSE(tables.readSurfaceTemperatures(6, table));
    EXPECT_TRUE(tables.readSurfaceTemperatures(7, table));
    EXPECT_EQ(table.getSerialCount(), 1u);
    EXPECT_EQ(table.getValueCount(fan), 3u);
  }
}

TEST_F(Tables, AreNotChangedByAReader) {
  tables.writeSummary({2, 0, 0, 0, 0, 0, 0, 0});
  const float values[] = {1, 2};
  tables.writeValueFile(ValueFile::endTemperature, values);
  PDECS& reader = root.add<PDECS>();
  // Set before build, so that building already happens as a reader.
  reader.setReadOnly(true);
  reader.build();
  const auto files = std::distance(fs::directory_iterator(path), {});
  const std::string summary = readTextFile(path / "summary");
  const PDSurfaceTable table(&reader, nullptr);
  const std::function<bool()> changes[] = {[&] { return reader.openTable(Table::cells, FileMode::write); },
                                           [&] { return reader.writeSummary({}); },
                                           [&] { return reader.removeTextTables(); },
                                           [&] { return reader.removeValueTables(); },
                                           [&] { return reader.writeValueFile(ValueFile::endTemperature, {}); },
                                           [&] { return reader.fillValueFile(ValueFile::startTemperature, 1); },
                                           [&] { return reader.writeSurfaceTemperatures(table); }};
  for (const auto& change : changes) {
    // Puts another error in place first. Otherwise readOnlyError could be left over from the
    // change before, and a call that records nothing would go unnoticed.
    reader.recordError(PDECannotCopy(""));
    EXPECT_FALSE(change());
    EXPECT_EQ(reader.getLastError().code, PDNode::readOnlyError);
  }
  EXPECT_EQ(std::distance(fs::directory_iterator(path), {}), files);
  EXPECT_EQ(readTextFile(path / "summary"), summary);
  float back[2];
  EXPECT_TRUE(reader.readValueFile(ValueFile::endTemperature, back));
  // Locking is open to a reader too, and the other object on the same folder sees the lock.
  OSFile* const held = reader.lock();
  EXPECT_TRUE(held && tables.isLocked(0));
  reader.unlock(held);
  EXPECT_TRUE(tables.removeTextTables() && tables.removeValueTables());
  EXPECT_EQ(std::distance(fs::directory_iterator(path), {}), 1);  // the lock file
}

TEST_F(Tables, AreJoinedByTheExchangeOfTheSolver) {
  PDExchange& exchange = root.add<PDExchange>();
  exchange.build();
  const auto write = [&](const std::string& text) { writeTextFile(folder.path / "Exchange" / "exchange", text); };
  // Three groups with four entries in total, the group sizes 3, 1 and 0, the entry numbers 10 to
  // 13, then the rows. A row has as many words as its group has entries, so the first group takes
  // 3 times 3 words, and nothing is left for the row of entry 13.
  const std::string groups = bytesOf(3, 4, 3, 1, 0, 10, 11, 12, 13, 1, 2, 3, 4, 5, 6, 7, 8, 9);
  std::int32_t size = 0, number = 0;
  std::vector<std::uint32_t> row;
  for (const std::string& file : {bytesOf(0) + groups, bytesOf(1 << 24) + swapped(groups)}) {
    write("Version 1.0" + file);
    EXPECT_EQ(exchange.getEntryCount(), 4);
    EXPECT_TRUE(exchange.firstGroup(size) && size == 3);
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(exchange.nextEntry(number, row) && number == 10 + i);
    EXPECT_EQ(row, (std::vector<std::uint32_t>{7, 8, 9}));
    EXPECT_FALSE(exchange.nextEntry(number, row));
    EXPECT_TRUE(exchange.nextGroup(size) && size == 1);
    // The number 13 is delivered although its row is missing, so callers have to look at the
    // result before they use the row.
    EXPECT_FALSE(exchange.nextEntry(number, row));
    EXPECT_EQ(number, 13);
    EXPECT_FALSE(exchange.nextGroup(size) || exchange.nextGroup(size) || exchange.nextEntry(number, row));
  }
  // Who leaves a group early finds the next one, and nothing more after the files were closed.
  write("Version 1.0" + bytesOf(0, 2, 4, 2, 2, 10, 11, 12, 13, 1, 2, 3, 4, 5, 6, 7, 8));
  // After one row of the first group, the row 3,4 is still unread. nextGroup has to skip it, or
  // entry 12 would get it instead of 5,6.
  EXPECT_TRUE(exchange.firstGroup(size) && exchange.nextEntry(number, row) && exchange.nextGroup(size));
  EXPECT_TRUE(exchange.nextEntry(number, row) && number == 12);
  EXPECT_EQ(row, (std::vector<std::uint32_t>{5, 6}));
  root.closeFiles();
  EXPECT_FALSE(exchange.nextEntry(number, row) || exchange.nextGroup(size));

  write("Version 1.0" + bytesOf(0) + groups.substr(0, groups.size() - 4));
  EXPECT_TRUE(exchange.firstGroup(size) && exchange.nextEntry(number, row) && exchange.nextEntry(number, row));
  EXPECT_FALSE(exchange.nextEntry(number, row) || exchange.nextGroup(size));  // the row is not whole
  // Headers that must be refused before any row is read: another version, a group of a billion
  // entries where the total is 2, sizes 5 and -3 that add up to the right total 2, and an empty
  // file.
  for (const std::string& file : {"Version 1.1" + bytesOf(0) + groups, "Version 1.0" + bytesOf(0, 1, 2, 1'000'000'000),
                                  "Version 1.0" + bytesOf(0, 2, 2, 5, -3, 1, 2), std::string()}) {
    write(file);
    EXPECT_FALSE(exchange.firstGroup(size));
  }
  write("Version 1.0" + bytesOf(0, 0, 0));
  EXPECT_FALSE(exchange.firstGroup(size));
  EXPECT_EQ(size, -1);
}

TEST_F(Tables, AreJoinedByTheUserVariables) {
  PDUserVars& variables = root.add<PDUserVars>();
  variables.build();
  const fs::path file = folder.path / "uvardata" / "userdata";
  UserVariableRecord record, back;
  record.item66 = 2.5F;
  EXPECT_TRUE(variables.write(record));
  // Items that are not set leave no line in the file.
  EXPECT_EQ(readTextFile(file), "66 2.500000\n");
  record = {'x', std::array{1.0F, 2.0F, 3.0F, 4.0F}, 2.5F, std::array{1.0F, 2.0F, 3.0F, 4.0F, 5.0F}};
  EXPECT_TRUE(variables.write(record));
  variables.read(back);
  EXPECT_EQ(back, record);
  constexpr float endless = std::numeric_limits<float>::infinity();
  record = {' ', std::array{1.0F, endless, 3.0F, 4.0F}, -endless, {}};
  EXPECT_TRUE(variables.write(record));
  back = {};
  variables.read(back);
  EXPECT_EQ(back, record);
  // Reading changes just what the file names. The number 12 also leads to item66, the two values
  // after 34 replace the first two of four while 3 and 4 stay from before, and the line that
  // starts with a word is ignored.
  writeTextFile(file, "12 7\n34 9 8\nnote 5\n");
  variables.read(back);
  EXPECT_EQ(back.item66, 7.0F);
  EXPECT_EQ(back.item34, (std::array{9.0F, 8.0F, 3.0F, 4.0F}));

  {
    const FullDisk disk;
    EXPECT_FALSE(variables.write(record));
    EXPECT_EQ(variables.getLastError().code, 106u);
    EXPECT_EQ(variables.getLastError().text, file.string());
  }
  variables.setReadOnly(true);
  EXPECT_FALSE(variables.write({}));
  // Neither the write on the full disk nor the refused one has touched the file.
  EXPECT_EQ(readTextFile(file), "12 7\n34 9 8\nnote 5\n");
  variables.setReadOnly(false);
  // A record without any item removes the file instead of leaving an empty one.
  EXPECT_TRUE(variables.write({}));
  EXPECT_FALSE(fs::exists(file));
}
