/*
 * Moves surface values between a table and a file of records, each a serial, a count and that many
 * values. A value takes four words for cells and two for indices. Reading follows the table's
 * serial map and passes over other objects; a file that ends early still leaves the values read so
 * far in the table.
 */
#include "solution/SurfaceFile.h"

#include "solution/ResultFile.h"

namespace {

using Value = PDSurfaceTable::Value;
// Cell values are read and written straight from memory as four words, so `Value` must have no
// padding.
static_assert(sizeof(Value) == 16);

std::size_t countWords(SurfacePlaces places) { return places == SurfacePlaces::cells ? 4 : 2; }

}  // namespace

bool readSurfaceFile(const std::string& path, SurfacePlaces places, PDSurfaceTable& table) {
  auto file = ResultReader::open(path);
  if (!file) return false;
  const std::uint64_t valueSize = countWords(places) * wordSize;
  ZYNSerial serial;
  std::int32_t count;
  while (file->serial(serial, WordOrder::backwards) && file->word(&count)) {
    const auto claimed = static_cast<std::uint64_t>(std::max(count, 0));
    const std::int32_t number = table.getNumber(serial, 0);
    if (number == -1) {
      // The values have to be skipped, or the next serial would be read from the middle of them.
      if (!file->skip(claimed * valueSize)) break;
      continue;
    }
    table.addSerialNumber(serial, number);
    // The count is capped by what the file can still hold: 1000 claimed cells with 160 bytes left
    // give 160 / 16 = 10.
    table.setExpectedCount(number, static_cast<std::int32_t>(std::min(claimed, file->bytesLeft() / valueSize)));
    for (std::uint64_t i = 0; i < claimed; ++i) {
      Value value;
      if (places == SurfacePlaces::cells) {
        if (file->words(&value, countWords(places)) != countWords(places)) break;
        table.addCellValue(number, value.i, value.j, value.k, value.value);
      } else {
        if (!file->word(&value.i) || !file->word(&value.value)) break;
        table.addIndexedValue(number, value.i, value.value);
      }
    }
  }
  return true;
}

bool writeSurfaceFile(const std::string& path, SurfacePlaces places, const PDSurfaceTable& table) {
  OSFile file(path);
  if (!file.open(FileMode::write)) return false;
  ResultWriter writer(file);
  for (std::size_t i = 0; i < table.getSerialCount(); ++i) {
    const ZYNSerial& serial = *table.getSerial(i);
    // One count stands before the values of all numbers of the serial, so it has to cover them
    // together.
    const auto count = static_cast<std::int32_t>(table.getValueCount(serial));
    writer.serial(serial, WordOrder::backwards);
    writer.word(&count);
    for (const std::int32_t number : table.getNumbers(serial)) {
      const std::vector<Value>& values = *table.getValues(serial, number);
      if (places == SurfacePlaces::cells) {
        writer.words(values.data(), values.size() * countWords(places));
        continue;
      }
      for (const Value& value : values) {
        writer.word(&value.i);
        writer.word(&value.value);
      }
    }
  }
  return file.close();
}
