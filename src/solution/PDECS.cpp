/*
 * Manages the text tables, value files, lock file and cached summary of the ECS directory. The
 * constructor makes a node for each file; table calls pick theirs by the position of the
 * enumerator, and a row is read or written between opening and closing. Value files are written
 * whole, a count followed by the floats, inside `changing`. The cached summary sets how much is
 * filled or copied, so it has to be read, as `build` does, or written beforehand.
 */
#include "solution/PDECS.h"

#include "files/Paths.h"
#include "files/ProductConfig.h"
#include "solution/ResultFile.h"
#include "solution/StatusFile.h"
#include "solution/SurfaceFile.h"

namespace {

// In the order of `Table`, whose values index both this list and `tables_`.
constexpr std::string_view tableNames[] = {"internalfaces",    "boundaryfaces", "cells",    "vertices",
                                           "volumeproperties", "surfacedata",   "ambients", "summary"};
constexpr std::string_view surfaceName = "surfacetemperature";
// The first four follow the order of `ValueFile`. The surface file has no enumerator and is found
// by name, but is removed with the others.
constexpr std::string_view valueNames[] = {"starttemperature", "endtemperature", "startconductivity", "endconductivity",
                                           surfaceName};

}  // namespace

PDECS::PDECS(bool readOnly) : PDDirectory("ECS", readOnly) {
  for (std::size_t i = 0; i < tables_.size(); ++i) tables_[i] = &add<PDFile>(tableNames[i], true);
  for (const std::string_view name : valueNames) add<PDFile>(name);
  lockFile_.setReadOnly(false);
}

void PDECS::setReadOnly(bool readOnly) {
  PDDirectory::setReadOnly(readOnly);
  lockFile_.setReadOnly(false);  // readers tell the solver of themselves, too
}

bool PDECS::build() {
  PDDirectory::build();
  lockFile_.prepare();
  // A summary that cannot be read does not fail the build; the cached one then keeps its numbers.
  readSummary();
  return isBuilt();
}

bool PDECS::purgeResults() {
  const bool purged = PDDirectory::purgeResults();
  // The counts go with the files, so that later fills and `copyEndToStart` answer false instead of
  // using old numbers.
  if (purged) summary_ = {};
  return purged;
}

// --- Tables

bool PDECS::openTable(Table table, FileMode mode) {
  const bool reads = mode == FileMode::read;
  if (!reads && isRefused()) return false;
  PDFile& node = *tables_[static_cast<std::size_t>(table)];
  OSFile* const file = node.getFileObject();
  if (!file) return false;
  // Ends whatever use of this table came before, since each table has a single file object.
  file->close();
  // The summary is one row without a line feed.
  if (mode == FileMode::append && table != Table::summary && file->exists() && cutUnfinishedLine(node.getPath()) < 0) {
    return false;
  }
  // An append writes the header only into an empty file, so the size is looked at before opening.
  const bool begins = mode == FileMode::write || file->getSize() == 0;
  if (!file->open(mode, reads)) return false;
  if (reads) {
    std::string header;
    // Skips the header, so that the next `readLine` gives the first row.
    file->readLine(header);
  } else if (begins) {
    const ProductConfig& product = productConfig();
    const std::string version = product.getProductVersion();
    file->printfNoFlush("#%s V1.0 %s %s ASCII\n", node.getName().c_str(), product.getName().c_str(), version.c_str());
  }
  return true;
}

bool PDECS::closeTable(Table table) {
  OSFile* const file = tables_[static_cast<std::size_t>(table)]->getFileObject();
  return file && file->close();
}

bool PDECS::writeText(Table table, std::string_view text) {
  OSFile* const file = tables_[static_cast<std::size_t>(table)]->getFileObject();
  // The text is not flushed here, so only `closeTable` tells whether all of it was written.
  return file && file->writeNoFlush(text.data(), text.size());
}

bool PDECS::readLine(Table table, std::string& line) {
  OSFile* const file = tables_[static_cast<std::size_t>(table)]->getFileObject();
  // In effect without a length limit, because a cell row carries a list of any length.
  return file && file->readLine(line, line.max_size());
}

bool PDECS::remove(std::span<const std::string_view> names) {
  return changing([&] {
    return std::ranges::all_of(names, [this](std::string_view name) {
      // Each name must belong to a child made in the constructor, as the result of `findChild` is
      // used unchecked.
      PDNode& node = *findChild(name);
      node.closeFiles();
      return !node.exists() || OSFile(node.getPath()).remove();
    });
  });
}

bool PDECS::removeTextTables() { return remove(tableNames); }
bool PDECS::removeValueTables() { return remove(valueNames); }

// --- Values

std::string PDECS::pathOf(ValueFile file) const {
  return findChild(valueNames[static_cast<std::size_t>(file)])->getPath();
}

bool PDECS::readValueFile(ValueFile file, std::span<float> values, std::int32_t* count) const {
  auto reader = ResultReader::open(pathOf(file));
  std::int32_t found;
  if (!reader || !reader->word(&found)) return false;
  // Set before the comparison, so a caller whose span has the wrong size still learns the right
  // one.
  if (count) *count = found;
  // The sign is tested first because a negative count would become a huge unsigned number.
  return found >= 0 && static_cast<std::size_t>(found) == values.size() &&
         reader->words(values.data(), values.size()) == values.size();
}

bool PDECS::writeValues(ValueFile file, std::int32_t count, const WriteValues& write) {
  return changing([&] {
    OSFile target(pathOf(file));
    if (!target.open(FileMode::write)) return false;
    ResultWriter writer(target);
    writer.word(&count);
    write(writer);
    return target.close();
  });
}

bool PDECS::writeValueFile(ValueFile file, std::span<const float> values) {
  return writeValues(file, static_cast<std::int32_t>(values.size()),
                     [&](ResultWriter& writer) { writer.words(values.data(), values.size()); });
}

bool PDECS::fillValueFile(ValueFile file, float value) {
  constexpr std::int32_t atOnce = 1 << 16;
  const std::int32_t count = std::max(summary_[0], 0);
  const std::vector<float> block(static_cast<std::size_t>(std::min(count, atOnce)), value);
  return writeValues(file, count, [&](ResultWriter& writer) {
    // With 150000 values, writes blocks of 65536, 65536 and 18928, so memory stays bounded by one
    // block. A failed write ends the loop.
    for (std::int32_t left = count; left > 0 && writer.ok(); left -= atOnce) {
      writer.words(block.data(), static_cast<std::size_t>(std::min(left, atOnce)));
    }
  });
}

bool PDECS::copyValueFile(ValueFile from, ValueFile to, std::int32_t count) {
  constexpr std::int64_t beginning = 8;  // marker and count
  // Compared before memory is reserved: a file of 48 bytes has room for (48 - 8) / 4 = 10 floats,
  // so a count of 11 is refused. `readValueFile` then also demands that the stored count be equal.
  const std::int64_t there = (OSFile(pathOf(from)).getSize() - beginning) / static_cast<std::int64_t>(sizeof(float));
  if (count < 0 || there < count) return false;
  std::vector<float> values(static_cast<std::size_t>(count));
  return readValueFile(from, values) && writeValueFile(to, values);
}

bool PDECS::fillTemperatures(float value) {
  return summary_[0] != 0 && fillValueFile(ValueFile::startTemperature, value) &&
         fillValueFile(ValueFile::endTemperature, value);
}

bool PDECS::fillConductivities(float value) {
  return summary_[0] != 0 && fillValueFile(ValueFile::startConductivity, value) &&
         fillValueFile(ValueFile::endConductivity, value);
}

bool PDECS::copyEndToStart() {
  if (summary_[0] == 0) return false;
  const bool temperatures = copyValueFile(ValueFile::endTemperature, ValueFile::startTemperature, summary_[0]);
  // The copy stands before `temperatures` so that conductivities are copied even when the
  // temperatures failed. Their count is the last number of the summary, not the first.
  return copyValueFile(ValueFile::endConductivity, ValueFile::startConductivity, summary_[7]) && temperatures;
}

bool PDECS::readSurfaceTemperatures(unsigned variable, PDSurfaceTable& table) const {
  return variable == PDSurfaceTable::temperature &&
         readSurfaceFile(findChild(surfaceName)->getPath(), SurfacePlaces::indices, table);
}

bool PDECS::writeSurfaceTemperatures(const PDSurfaceTable& table) {
  return changing([&] { return writeSurfaceFile(findChild(surfaceName)->getPath(), SurfacePlaces::indices, table); });
}
