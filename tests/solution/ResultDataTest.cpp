/*
 * Checks the files that hold results: arrays and fields in binary, byte-swapped and text form,
 * files of fixed-size records, and the serial map that ties objects to pairs of numbers. Most
 * tests write a file in a temporary directory, through the classes or byte by byte with bytesOf
 * and swapped, then read it back or compare its bytes, which pins the layout on disk as well as
 * the round trip. The others work mainly in memory, on box filling, masks, the field cache,
 * variable ranges and a surface table that finds its objects through a serial map.
 */
#include <gtest/gtest.h>

#include "solution/PDDirectory.h"
#include "solution/PDSurfaceTable.h"
#include "solution/PSDField.h"
#include "support/ResultBytes.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace {

PSDField countingField() {  // of 2, 1 and 2 cells with the values 0 to 3
  PSDField field(2, 1, 2);
  for (std::size_t i = 0; i < field.size(); ++i) field.data()[i] = static_cast<float>(i);
  return field;
}

std::vector<float> valuesOf(const PSDArray& array) { return {array.data(), array.data() + array.size()}; }

// folder has to be declared before path and directory, since members are initialised in the order
// of their declaration and both take its path.
struct ResultData : testing::Test {
  const ZYNSerial fan{4, 3, 2, 1}, board{40, 30, 20, 10}, lid{400, 300, 200, 100};
  TemporaryDirectory folder;
  const std::string path = folder.path / "file";
  PDDirectory directory{folder.path.string()};
};

}  // namespace

TEST_F(ResultData, ComesBackInEveryFormOfAFile) {
  using Way = bool (PSDArray::*)(OSFile&);
  const struct {
    bool text, swap;
    Way read;
    std::vector<float> expected;
  } cases[] = {{false, false, &PSDArray::read, {0, 1, 2, 3}},
               {false, true, &PSDArray::readSwapped, {0, 1, 2, 3}},
               {true, false, &PSDArray::read, {0, 1, 2, 3}}};
  for (const auto& form : cases) {
    OSFile file(path);
    ASSERT_TRUE(file.open(FileMode::write, form.text));
    const PSDField field = countingField();
    EXPECT_TRUE(form.swap ? field.writeSwapped(file) : field.write(file));
    ASSERT_TRUE(file.close() && file.open(FileMode::read, form.text));
    PSDField back(2, 1, 2);
    EXPECT_TRUE((back.*form.read)(file));
    EXPECT_EQ(valuesOf(back), form.expected);
    // The file holds four values and this field wants six, so the read has to fail, and the last
    // cell keeps its 7 because no value in the file belongs there.
    PSDField more(2, 1, 3);  // than the file has
    more.fill(7);
    file.rewind();
    EXPECT_FALSE((more.*form.read)(file));
    EXPECT_EQ(more(1, 0, 2), 7);
  }
  // As text the last index runs fastest.
  EXPECT_EQ(readTextFile(path), "    0.0000e+00 |     2.0000e+00 |     1.0000e+00 |     3.0000e+00 | ");
  OSFile file(path);
  file.open(FileMode::write, true);
  EXPECT_TRUE(PSDArray(9).write(file) && file.close());
  EXPECT_EQ(readTextFile(path).find('\n'), 8 * 17u);
  PSDArray diverged, back;
  diverged.fill(std::numeric_limits<float>::infinity());
  EXPECT_TRUE(file.open(FileMode::write, true) && diverged.write(file) && file.close());
  EXPECT_TRUE(file.open(FileMode::read, true) && back.read(file) && file.close());
  EXPECT_EQ(back(0), diverged(0));

  PSDArray none(0);
  ASSERT_TRUE(file.open(FileMode::write));
  EXPECT_TRUE(none.write(file) && file.close() && file.open(FileMode::read) && none.read(file));
}

TEST_F(ResultData, IsReadByRecord) {
  // A word of four bytes comes first, then records of ten floats, 40 bytes each, counted from 1.
  // The 80 zero bytes are records 1 and 2, so record 3 begins at offset 84 with 0x3f800000 and
  // 0x40000000, the bit patterns of 1 and 2.
  writeTextFile(path, bytesOf(0) + std::string(80, '\0') + bytesOf(0x3f800000, 0x40000000) + std::string(32, '\0'));
  OSFile file(path);
  ASSERT_TRUE(file.open(FileMode::read));
  PSDArray record(10);
  EXPECT_TRUE(record.readRecord(file, 3));
  EXPECT_EQ(record(0), 1);
  EXPECT_EQ(record(1), 2);
  EXPECT_TRUE(record.readRecord(file, 1));
  EXPECT_EQ(record(0), 0);
  for (const std::int64_t missing : {-1, 0, 4}) EXPECT_FALSE(record.readRecord(file, missing));
}

TEST(PSDField, FillsTheCellsOfABox) {
  struct Box : ZYNBox<int> {
    Box(std::array<int, 3> from, std::array<int, 3> to) { lo = from, hi = to; }
  };
  // Bounds count cells from 1, include both ends and are cut to the field. With 2 by 2 by 3 cells,
  // y from 2 to 3 stops at 2 and z from 3 to 9 stops at 3, which leaves the single cell (1, 2, 3):
  // element 0 + 2 * (1 + 2 * 2) = 10.
  const Box box({1, 2, 3}, {1, 3, 9});
  const struct {
    PSDField field;
    std::vector<float> expected;
  } cases[] = {{PSDField(2, 2, 3), {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0}},
               {PSDField::plane(3, 3, 1), {0, 0, 0, 0, 0, 0, 0, 1, 1}},  // y, z
               {PSDField::plane(3, 3, 2), {0, 0, 0, 0, 0, 0, 1, 0, 0}},  // x, z
               {PSDField::plane(3, 3, 3), {0, 0, 0, 1, 0, 0, 1, 0, 0}},  // x, y
               {PSDField::plane(3, 3, 4), {0, 0, 0, 0, 0, 0, 0, 0, 0}}};
  for (const auto& filled : cases) {
    PSDField field = filled.field;
    field.fillBox(1, box);
    EXPECT_EQ(valuesOf(field), filled.expected) << field.getAxis();
  }
  PSDField field(3, 1, 1);
  field.fillBox(1, Box({0, 0, 0}, {2, 1, 1}));
  EXPECT_EQ(valuesOf(field), (std::vector<float>{1, 1, 0}));
}

TEST(PSDField, CountsAllCellsWithoutAMask) {
  PSDField field(2, 2, 2);
  EXPECT_TRUE(field.maskAllows(1, 1, 1));
  field.setMask(0, 1, 0, 1);
  EXPECT_TRUE(field.maskAllows(0, 1, 0));
  EXPECT_FALSE(field.maskAllows(1, 1, 1));

  PSDFieldCache cache;
  EXPECT_EQ(cache.find("temperature", "msp/"), nullptr);
  PSDField& kept = cache.insert("temperature", "msp/", std::move(field));
  EXPECT_EQ(&cache.insert("temperature", "msp/", PSDField()), &kept);
  EXPECT_EQ(cache.find("temperature", "msp/"), &kept);

  // The range is given as number, maximum, minimum, while getRange hands out the lower end first.
  // == ignores the limits, so {7, 1, 0} is equal; nearlyEquals looks at them too.
  const PSDVariableRange range{7, 350, 290};
  double from = 1, to = 1;
  EXPECT_FALSE(range.getRange(1, from, to));
  EXPECT_TRUE(range.getRange(7, from, to));
  EXPECT_EQ(std::pair(from, to), std::pair(290.0, 350.0));
  EXPECT_TRUE(range == (PSDVariableRange{7, 1, 0}));
  EXPECT_TRUE(range.nearlyEquals({7, 350.00001, 290}));
  EXPECT_FALSE(range.nearlyEquals({7, 351, 290}));
}

TEST_F(ResultData, IdentifiesObjectsByFourWords) {
  for (const WordOrder order : {WordOrder::forwards, WordOrder::backwards}) {
    OSFile file(path);
    file.open(FileMode::write);
    ResultWriter writer(file, "HEADER");
    EXPECT_TRUE(writer.serial(fan, order) && file.close());
    // The header takes 6 bytes and the marker 4, so the serial starts at offset 10. Forwards
    // begins with the last word given to the constructor, backwards with the first.
    EXPECT_EQ(readTextFile(path).substr(10, 4), bytesOf(order == WordOrder::forwards ? 1 : 4));
    EXPECT_FALSE(ResultReader::open(path, "OTHER"));
    auto reader = ResultReader::open(path, "HEADER");
    ASSERT_TRUE(reader);
    EXPECT_EQ(reader->bytesLeft(), 16u);
    ZYNSerial back;
    EXPECT_TRUE(reader->serial(back, order));
    EXPECT_EQ(back, fan);
    EXPECT_FALSE(reader->serial(back, order));
  }
  EXPECT_EQ(ZYNSerial(fan.makeString()), fan);
}

TEST_F(ResultData, GrowsByWholeRecordsWhereverItWasCut) {
  const RecordForm forms[] = {{.recordSize = 8}, {.recordSize = 8, .header = "HEADER", .version = 1}};
  const std::string record = bytesOf(7, 8);
  for (const RecordForm& form : forms) {
    const auto append = [&](FileMode mode) {
      OSFile file(path);
      file.open(mode);
      for (int i = 0; i < 2; ++i) {
        ResultWriter writer = ResultWriter::goOn(file, form);
        for (const std::uint32_t word : {7, 8}) writer.word(&word);
      }
      // The answers of open and word are dropped here, so a refusal by goOn has to show in what
      // close returns.
      return file.close();
    };
    const std::string version = form.version ? bytesOf(*form.version) : "", header(form.header);
    // A file starts with the header, a marker and the version where the form has one: 4 bytes for
    // the first form, 14 for the second. The marker is 0 in native order; in the foreign start it
    // is a 1 with its bytes turned round, like the version behind it.
    const std::string begun = header + bytesOf(0) + version, foreign = header + swapped(bytesOf(1) + version);
    for (const std::string& start : {begun, foreign}) {
      const std::string whole = start + std::string(16, 'x');
      for (std::size_t size = 0; size <= whole.size(); ++size) {
        writeTextFile(path, whole.substr(0, size));
        EXPECT_TRUE(append(size % 2 ? FileMode::append : FileMode::appendUpdate));
        // A file cut within its start is begun again in native order. Behind that, a partial
        // record is dropped and new ones follow the byte order of the file: with a start of 4
        // bytes, a size of 15 leaves (15 - 4) % 8 = 3 bytes over, so 12 are kept.
        const bool startsAnew = size < start.size(), isSwapped = !startsAnew && start == foreign;
        EXPECT_EQ(readTextFile(path), (startsAnew ? begun : whole.substr(0, size - (size - start.size()) % 8)) +
                                          (isSwapped ? swapped(record + record) : record + record))
            << size;
      }
    }
    for (const std::string other : {"no", "something else"}) {
      writeTextFile(path, other);
      if (form.header.empty() && other.size() > 4) continue;  // any four bytes are a marker
      EXPECT_FALSE(append(FileMode::append));
      EXPECT_EQ(readTextFile(path), other);
    }
  }
}

TEST_F(ResultData, MapsObjectsToSurfaces) {
  PDSerialMapFile& map = directory.add<PDSerialMapFile>("serialMap");
  map.add(board, 3, 0);
  map.add(fan, 5, 1);
  map.add(board, 9, 7);
  map.add(fan, 5, 2);
  map.addSerial(lid);
  EXPECT_EQ(map.getIndexSize(), 3u);
  EXPECT_EQ(map.serialAtIndex(0), board);
  EXPECT_EQ(map.serialAtIndex(2), lid);
  // board and lid now share the number 3 and one place in the index, so its size falls from 3 to
  // 2, and index 2 gives a default serial.
  map.add(lid, 3, 4);
  EXPECT_EQ(map.getIndexSize(), 2u);  // of two that share a number the later one
  EXPECT_EQ(map.serialAtIndex(0), lid);
  EXPECT_EQ(map.serialAtIndex(2), ZYNSerial());

  ASSERT_TRUE(map.build() && map.write());
  EXPECT_EQ(readTextFile(map.getPath()).substr(0, 16), "VERSION1" + bytesOf(0, 5));
  // Behind 16 bytes of version, marker and count stand five pairs of numbers, each with the four
  // words of its object: 6 words or 24 bytes.
  EXPECT_EQ(readTextFile(map.getPath()).size(), 16 + 5 * 24u);
  PDSerialMapFile& back = directory.add<PDSerialMapFile>("serialMap");
  ASSERT_TRUE(back.read());
  ASSERT_EQ(back.getEntryCount(), 3u);
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(*back.serialAtPosition(i), *map.serialAtPosition(i));
    EXPECT_EQ(*back.pairsAtPosition(i), *map.pairsAtPosition(i));
  }
  EXPECT_EQ(back.serialAtPosition(3), nullptr);
  EXPECT_EQ(back.serialForFirstNumber(9), board);
  EXPECT_EQ(back.serialForFirstNumber(8), ZYNSerial());
  EXPECT_EQ(back.secondNumberFor(fan, 5), 1u);
  EXPECT_EQ(back.secondNumberFor(lid, 3), 4u);  // the board has a 3 as well
  EXPECT_EQ(back.secondNumberFor(fan, 3), 0u);

  back.setReadOnly(true);
  EXPECT_FALSE(back.write());
}

TEST_F(ResultData, ReadsOlderAndForeignSerialMaps) {
  // The words are the marker, the count, four of fan and the first number 5. The newer form adds
  // the second number, 6; in a file without VERSION1 it is taken as 0.
  const std::string older = bytesOf(0, 1, 1, 2, 3, 4, 5), newer = bytesOf(0, 1, 1, 2, 3, 4, 5, 6);
  const struct {
    std::string file;
    std::optional<std::uint32_t> second;
  } cases[] = {{older, 0},
               {bytesOf(1 << 24) + swapped(older.substr(4)), 0},
               {"VERSION1" + newer, 6},
               {"VERSION1" + bytesOf(1 << 24) + swapped(newer.substr(4)), 6},
               {"VERSION2" + newer, {}},
               {"VERSION1" + bytesOf(0, 1000000000, 1), {}},
               {"", {}}};
  PDSerialMapFile& map = directory.add<PDSerialMapFile>("serialMap");
  // The same map reads each file in turn, so a read that fails must also drop the entry that an
  // earlier one left.
  for (const auto& written : cases) {
    writeTextFile(map.getPath(), written.file);
    EXPECT_EQ(map.read(), written.second.has_value());
    EXPECT_EQ(map.getEntryCount(), written.second ? 1u : 0u);
    EXPECT_EQ(map.secondNumberFor(fan, 5), written.second.value_or(0));
  }
}

TEST_F(ResultData, KeepsTemperaturesOfSurfaces) {
  PDSerialMapFile& map = directory.add<PDSerialMapFile>("serialMap");
  map.build();
  map.add(fan, 5, 0);
  map.add(fan, 6, 0);
  map.add(fan, 5, 1);
  map.write();
  PDSurfaceTable table(static_cast<PDECS*>(nullptr), &map);
  table.selectGridDirectory(reinterpret_cast<PDMsp*>(this), &map);  // only whether there is one matters here
  table.setDirection(4);
  EXPECT_EQ(table.getFileName(), std::nullopt);
  EXPECT_FALSE(table.registerNumber(7));
  table.countNumber(7);
  table.countNumber(5);
  table.countNumber(5);
  table.registerNumber(6);
  ASSERT_EQ(table.getSerialCount(), 1u);
  EXPECT_EQ(*table.getSerial(0), fan);

  // A value added under variable 6 is dropped, and the minimum stays at its starting value of
  // 1e10.
  table.setVariable(6);
  table.addCellValue(5, 1, 1, 1, 900);
  EXPECT_EQ(table.getMinimum(7), 1e10F);
  table.setVariable(7);
  table.addIndexedValue(5, 1, 900);  // there is no table directory
  for (const float value : {300.5F, 290.0F, 310.25F}) table.addCellValue(5, 1, 2, 3, value);
  EXPECT_EQ(table.getFileName(), "TSYlo");
  EXPECT_EQ(table.getValueCount(fan), 3u);
  EXPECT_EQ(table.getNumbers(fan), std::vector{5});  // once, though the map names it twice
  // The count comes from the three pairs in the map, while getNumbers leaves out 6, which has no
  // values. Past the last pair getNumber gives 0, and for an object that the table does not have
  // -1.
  EXPECT_EQ(table.getNumberCount(fan), 3u);
  EXPECT_EQ(table.getNumber(fan, 1), 6);
  EXPECT_EQ(table.getNumber(fan, 3), 0);
  EXPECT_EQ(table.getNumber(board, 0), -1);
  EXPECT_EQ(table.getValues(fan, 5)->back().k, 3);
  EXPECT_EQ(table.getValues(fan, 6), nullptr);

  // Clearing takes away the objects but keeps the limits seen so far.
  table.clear();
  EXPECT_EQ(table.getSerialCount(), 0u);
  EXPECT_EQ(table.getMinimum(7), 290);
  EXPECT_EQ(table.getMaximum(7), 310.25F);
  EXPECT_EQ(table.getMaximum(6), 0);
}
