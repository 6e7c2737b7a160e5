/*
 * Tests PDHistory, which keeps residuals, monitor points, region temperatures and controller
 * values of a solver run in the files of one folder. Usually one object writes as the solver does,
 * and a second, read-only one on the same folder reads as a plotter would; the two share nothing
 * but the files. The variable list in the mask file fixes the layout of monitor and residual
 * records, so it is set before they are appended, and another list makes the old residuals void.
 * Other tests put damaged, byte-swapped or outdated files in place and check what is kept,
 * repaired or refused.
 */
#include <gtest/gtest.h>

#include <thread>

#include "solution/PDHistory.h"
#include "support/FullDisk.h"
#include "support/ResultBytes.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace fs = std::filesystem;

namespace {

const ZYNSerial inlet(4, 3, 2, 1), outlet(40, 30, 20, 10), lid(400, 300, 200, 100);

// Without a time the record has none, which is different from a time of 0: such iterations do not
// match those that have one.
PSDIteration iterationAt(std::uint32_t iteration, std::optional<float> time = {}) {
  PSDIteration record;
  record.setIteration(iteration);
  if (time) record.setTime(*time);
  return record;
}

// The position in the list is the slot, and a code of 0 leaves its slot empty.
PSDVariableList listOf(std::initializer_list<std::uint32_t> codes) {
  PSDVariableList list(codes.size());
  std::size_t slot = 0;
  for (const std::uint32_t code : codes) list.set(slot++, code);
  return list;
}

PSDArray valuesOf(std::initializer_list<float> values) {
  PSDArray array(values.size());
  std::ranges::copy(values, array.data());
  return array;
}

// A history that does not exist gives an empty column. The loop tests the optional before it looks
// inside.
std::vector<float> columnOf(const std::optional<PSDResidualHistory>& history, std::uint32_t code) {
  std::vector<float> column;
  for (std::size_t i = 0; history && i < history->getCount(); ++i) column.push_back(history->getValue(i, code));
  return column;
}

// The order of the members matters: open() uses path, so path has to be initialised before
// history. The folder comes first and is therefore removed last, after the history has been
// destroyed.
struct History : testing::Test {
  TemporaryDirectory folder;
  const fs::path path = folder.path / "history";
  std::unique_ptr<PDHistory> history = open();
  const PSDVariableList pressureAndTemperature = listOf({1, 7});

  std::unique_ptr<PDHistory> open(bool readOnly = false) const {
    auto opened = std::make_unique<PDHistory>(path.string(), readOnly);
    opened->build();
    return opened;
  }
  // Fits a list of two variables: the first value is 0, the temperature goes into the second slot,
  // code 7.
  bool record(const ZYNSerial& point, std::uint32_t iteration, float temperature) {
    return history->appendMonitorRecord(point, valuesOf({0, temperature}), iterationAt(iteration));
  }
  // A snapshot of the names and bytes in the folder. Comparing two of them shows new, removed and
  // changed files alike.
  std::map<std::string, std::string> filesOnDisk() const {
    std::map<std::string, std::string> files;
    for (const fs::directory_entry& entry : fs::directory_iterator(path)) {
      files[entry.path().filename()] = readTextFile(entry);
    }
    return files;
  }
};

}  // namespace

TEST_F(History, ComesBackFromItsFiles) {
  ASSERT_TRUE(history->setVariableList(&pressureAndTemperature));
  EXPECT_TRUE(history->appendResidual(valuesOf({1, 2}), iterationAt(1, 0.5F)));
  EXPECT_TRUE(history->appendResidual(valuesOf({3, 4}), iterationAt(2, 0.5F)));
  EXPECT_TRUE(history->openMonitorForAppend());
  EXPECT_TRUE(record(inlet, 1, 300) && record(outlet, 1, 310) && record(inlet, 2, 301));
  EXPECT_TRUE(history->closeMonitor());
  // Closing a second time answers false, since no monitor file is open any more.
  EXPECT_FALSE(history->closeMonitor());
  // The temperature reaches other objects through the status file, so it must be set before
  // writeStatus.
  history->setPenultimateTemperature(inlet, 300);
  EXPECT_TRUE(history->writeStatus());
  // After the byte order marker, a registration is the number of the point, counted from 1, and
  // the four parts of its serial in reverse: 4,3,2,1 is stored as 1,2,3,4. That makes five words
  // for each point.
  EXPECT_EQ(readTextFile(path / "points"), bytesOf(0, 1, 1, 2, 3, 4, 2, 10, 20, 30, 40));
  EXPECT_NE(readTextFile(path / "status").find(" Entries:1 2 \n"), std::string::npos);

  const auto reader = open(true);
  EXPECT_EQ(reader->getStatus().monitorPointCount, 2);
  EXPECT_EQ(reader->getStatus().residualEntryCount, 2u);
  // Three monitor records of two points count as one entry here, while the curve of the inlet
  // still has its two records.
  EXPECT_EQ(reader->getStatus().monitorEntryCount, 1u);
  EXPECT_EQ(columnOf(reader->readResidualHistory(), 7), (std::vector<float>{2, 4}));
  EXPECT_EQ(reader->findResidual(iterationAt(2, 0.5F))->getValue(1), 3);
  // The same iteration without a time is not found, because the time belongs to the key.
  EXPECT_FALSE(reader->findResidual(iterationAt(2)));
  EXPECT_EQ(columnOf(reader->getMonitorHistory(inlet), 7), (std::vector<float>{300, 301}));
  EXPECT_FALSE(reader->getMonitorHistory(lid));
  // This index counts from 0, the numbers of the points from 1: index 1 is the outlet, whose
  // number is 2.
  EXPECT_EQ(reader->getMonitorPointSerial(1), outlet);
  EXPECT_EQ(reader->getMonitorPointSerial(2), std::nullopt);
  EXPECT_EQ(reader->getMonitorPoints(), (std::vector<std::pair<ZYNSerial, std::int32_t>>{{inlet, 1}, {outlet, 2}}));
  EXPECT_EQ(reader->getPenultimateTemperature(inlet), 300);
  EXPECT_EQ(reader->getPenultimateTemperature(outlet), std::nullopt);
  EXPECT_EQ(reader->getListedVariables(), (std::vector<std::uint32_t>{1, 7}));
}

TEST_F(History, IsPlottedWhileItGrows) {
  ASSERT_TRUE(history->setVariableList(&pressureAndTemperature) && history->openMonitorForAppend());
  const auto plotter = open(true);
  constexpr std::uint32_t recordCount = 2000;
  // The solver thread uses the writer and this thread the plotter, so no object is shared between
  // them. What they have in common is the growing file.
  std::thread solver([&] {
    for (std::uint32_t i = 0; i < recordCount; ++i) {
      record(inlet, i, static_cast<float>(i));
      // The outlet is recorded at every second iteration. Records of the inlet therefore do not
      // lie at even distances, and a reader has to go by the number of the point.
      if (i % 2 == 0) record(outlet, i, 0);
    }
    history->closeMonitor();
  });
  std::size_t seen = 0;
  while (seen < recordCount) {
    const std::vector<float> curve = columnOf(plotter->getMonitorHistory(inlet), 7);
    // A curve may never get shorter from one look to the next, and value i must be i. A record
    // that is half written must therefore stay invisible until it is complete.
    ASSERT_GE(curve.size(), seen);
    for (; seen < curve.size(); ++seen) ASSERT_EQ(curve[seen], static_cast<float>(seen));
  }
  solver.join();
  EXPECT_EQ(columnOf(plotter->getMonitorHistory(outlet), 7).size(), recordCount / 2);
}

TEST_F(History, ShowsNothingOfTheRunBefore) {
  ASSERT_TRUE(history->setVariableList(&pressureAndTemperature) && history->openMonitorForAppend());
  EXPECT_TRUE(record(inlet, 1, 1) && record(inlet, 2, 2) && history->closeMonitor());
  const auto plotter = open(true);
  EXPECT_EQ(columnOf(plotter->getMonitorHistory(inlet), 7), (std::vector<float>{1, 2}));
  // The next one ends at the same value, and its file has got the old one's place on the disk.
  fs::last_write_time(path / "mask", {});
  // Two records of six words after the marker: point, iteration, time, whether there is a time,
  // and two values. The file is as long as before and ends with the same value 2.0, so length and
  // last record do not give the new run away. The changed time of the mask file does, and the
  // first value must become 3.
  writeTextFile(path / "monitor", bytesOf(0, 1, 1, 0, 0, 0, 0x40400000, 1, 2, 0, 0, 0, 0x40000000));
  EXPECT_EQ(columnOf(plotter->getMonitorHistory(inlet), 7), (std::vector<float>{3, 2}));
}

TEST_F(History, KeepsGivenCurvesWhenOtherVariablesAreRecorded) {
  ASSERT_TRUE(history->setVariableList(&pressureAndTemperature));
  history->appendResidual(valuesOf({1, 2}), iterationAt(1));
  const auto window = open(true);
  const auto curve = window->readResidualHistory();
  // Three slots of which one is in use, so the list counts 3 and the status has 1 active variable.
  const PSDVariableList other = listOf({0, 0, 7});
  ASSERT_TRUE(history->setVariableList(&other));
  window->readStatus();
  EXPECT_EQ(window->getVariableList()->count(), 3u);
  EXPECT_EQ(window->getStatus().activeVariableCount, 1);
  // The old residuals were laid out by the former list and are gone. The curve that was read
  // before stays usable, as it does not depend on the file or on the new list.
  EXPECT_FALSE(window->readResidualHistory());
  EXPECT_EQ(columnOf(curve, 7), std::vector<float>{2});

  // With no variables at all, a record is just its iteration and still counts as one.
  const PSDVariableList none(0);
  ASSERT_TRUE(history->setVariableList(&none) && history->appendResidual(PSDArray(0), iterationAt(1)));
  EXPECT_EQ(history->readResidualHistory()->getCount(), 1u);
}

TEST_F(History, GoesOnInTheByteOrderThatItHas) {
  // Without a status, the object has to learn everything from the other files.
  fs::remove(path / "status");
  const std::string foreign = bytesOf(1 << 24);
  writeTextFile(path / "mask", foreign + swapped(bytesOf(7)));
  // The one registered point is the inlet with number 5. The lid, which is new, must get 6 below.
  writeTextFile(path / "points", foreign + swapped(bytesOf(5, 1, 2, 3, 4)));
  // An iteration, its time and whether it has one, which an older writer left as it stood in memory.
  writeTextFile(path / "monitor",
                foreign + swapped(bytesOf(5, 8, 0x3f800000)) + bytesOf(1) + swapped(bytesOf(0x40000000)));
  writeTextFile(path / "residual", foreign + swapped(bytesOf(8, 0x3f800000, 1, 0x40000000)));
  history->readStatus();
  // What is appended has to follow the order of the file, not that of the machine. If native words
  // were put behind the byte-swapped ones, the reader could not find 2 and 3 in one curve.
  ASSERT_TRUE(history->openMonitorForAppend());
  EXPECT_TRUE(history->appendMonitorRecord(inlet, valuesOf({3}), iterationAt(9, 1.5F)));
  EXPECT_TRUE(history->appendMonitorRecord(lid, valuesOf({4}), iterationAt(9, 1.5F)));
  EXPECT_TRUE(history->closeMonitor() && history->appendResidual(valuesOf({3}), iterationAt(9, 1.5F)));
  const auto reader = open(true);
  for (const auto& curve : {reader->getMonitorHistory(inlet), reader->readResidualHistory()}) {
    // The first value comes from the file as it was, the second from the record appended here. The
    // monitor file has its time flag unswapped and the residual file has it swapped, and both must
    // be understood.
    EXPECT_EQ(columnOf(curve, 7), (std::vector<float>{2, 3}));
    EXPECT_TRUE(curve->findByTime(1) && curve->makeIteration(0) == iterationAt(8, 1.0F));
  }
  EXPECT_EQ(reader->findMonitorPoint(lid), 6);
}

TEST_F(History, CountsWhatItsFilesHold) {
  ASSERT_TRUE(history->setVariableList(&pressureAndTemperature));
  history->appendResidual(valuesOf({1, 2}), iterationAt(1));
  // A later status has not arrived, and this one claims what no disk holds.
  writeTextFile(path / "status", " Variables:2 1000000000\n Iterations:0 0 1 0 \n Time: 1 2\n Entries:7 2000000000 \n");
  history->readStatus();
  EXPECT_EQ(history->getStatus().variableCount, 2);
  // The files decide and not the claims: 7 and 2000000000 entries both come out as 1. The time has
  // no other source and is taken from the status.
  EXPECT_EQ(history->getStatus().residualEntryCount, 1u);
  EXPECT_EQ(history->getStatus().monitorEntryCount, 1u);
  EXPECT_EQ(history->getStatus().timeB, 2);
  EXPECT_EQ(columnOf(history->readResidualHistory(), 1), std::vector<float>{1});
  // Part of a record is left by a writer that was killed.
  writeTextFile(path / "residual", readTextFile(path / "residual") + "part");
  EXPECT_EQ(columnOf(history->readResidualHistory(), 1), std::vector<float>{1});
  EXPECT_TRUE(history->appendResidual(valuesOf({3, 4}), iterationAt(2)));
  EXPECT_EQ(columnOf(history->readResidualHistory(), 1), (std::vector<float>{1, 3}));
}

TEST_F(History, LeavesTheStatusThatTheSolverHasWritten) {
  history->setPenultimateTemperature(inlet, 300);
  ASSERT_TRUE(history->writeStatus());
  const std::string next = " Monitor:2 \n Iterations:0 0 500 0 \n Time: 1 2\n";
  writeTextFile(path / "status", next);
  // The status on the disk is newer than the one in memory. Committing the list has to take it
  // over instead of writing its own, or the 500 iterations of the solver would be lost.
  EXPECT_TRUE(history->commitVariableList());
  EXPECT_EQ(readTextFile(path / "status"), next);
  EXPECT_EQ(history->getStatus().iterationsC, 500);
  EXPECT_EQ(history->getStatus().monitorPointCount, 0);  // their file is gone
  // The new status has no such temperature, so the one set above is dropped as well.
  EXPECT_EQ(history->getPenultimateTemperature(inlet), std::nullopt);
}

TEST_F(History, GivesNoNumberTwice) {
  ASSERT_TRUE(history->setVariableList(&pressureAndTemperature) && history->openMonitorForAppend());
  EXPECT_TRUE(record(inlet, 1, 300) && record(outlet, 1, 310) && history->closeMonitor());
  // The registration of the outlet is lost, and its records stay.
  writeTextFile(path / "points", readTextFile(path / "points").substr(0, 24));
  ASSERT_TRUE(history->openMonitorForAppend());
  EXPECT_TRUE(record(lid, 2, 320));
  // Number 2 is no longer registered but still occurs in the monitor file. If the lid got it, the
  // 310 of the outlet would appear in its curve.
  EXPECT_EQ(history->findMonitorPoint(lid), 3);
  EXPECT_EQ(columnOf(history->getMonitorHistory(lid), 7), std::vector<float>{320});

  fs::remove(path / "points");  // what cannot be registered is not recorded
  // A directory of that name keeps the file from being created, so the registration must fail. A
  // record whose number nobody can look up would be lost in the file, hence nothing is appended.
  fs::create_directory(path / "points");
  const std::string monitor = readTextFile(path / "monitor");
  EXPECT_FALSE(record(inlet, 3, 330));
  EXPECT_EQ(readTextFile(path / "monitor"), monitor);
  fs::remove(path / "points");

  // A new list starts the records anew, and the numbers begin at 1 again.
  const PSDVariableList other = listOf({7});
  ASSERT_TRUE(history->setVariableList(&other) && history->openMonitorForAppend());
  EXPECT_TRUE(history->appendMonitorRecord(lid, valuesOf({1}), iterationAt(1)));
  EXPECT_EQ(history->findMonitorPoint(lid), 1);
  EXPECT_EQ(open(true)->findMonitorPoint(lid), 1);
  ASSERT_TRUE(history->purgeResults());
  EXPECT_EQ(history->findMonitorPoint(lid), -1);
  EXPECT_EQ(history->getStatus().monitorPointCount, 0);
}

TEST_F(History, LosesNothingOnAFullDisk) {
  ASSERT_TRUE(history->setVariableList(&pressureAndTemperature) && history->openMonitorForAppend());
  EXPECT_TRUE(record(inlet, 1, 300));
  const std::string whole = readTextFile(path / "monitor");
  {
    // Leaves room for 6 more bytes, while a record takes 24. The part that fits must be removed
    // again, so that the file ends with its last whole record.
    const FullDisk disk(whole.size() + 6);
    EXPECT_FALSE(record(inlet, 2, 310));
    EXPECT_EQ(readTextFile(path / "monitor"), whole);
    // With two calls in the condition, it is enough that one of them fails.
    EXPECT_FALSE(history->setVariableList(&pressureAndTemperature) && history->writeStatus());
  }
  // Once there is room again, recording goes on without any repair.
  EXPECT_TRUE(history->openMonitorForAppend() && record(inlet, 3, 320) && history->closeMonitor());
}

TEST_F(History, KeepsItsRecordsWithTheListThatTheyAreLaidOutBy) {
  ASSERT_TRUE(history->setVariableList(&pressureAndTemperature));
  history->appendResidual(valuesOf({1, 2}), iterationAt(1));
  // Committing the list that the file already has keeps the residuals.
  EXPECT_TRUE(history->commitVariableList() && history->variableListMatchesFile());
  EXPECT_EQ(history->readResidualHistory()->getCount(), 1u);

  const std::string mask = readTextFile(path / "mask");
  // A single byte cannot be told apart from a file that is just being written. It does not prove
  // that the list has changed, so the records must stay.
  writeTextFile(path / "mask", "?");  // somebody is writing it, or it cannot be read
  EXPECT_FALSE(history->commitVariableList());
  EXPECT_TRUE(history->hasResidualFile());
  // This list is whole and differs, as it holds code 1 alone. Records laid out by it would be
  // misread with two variables, so they are dropped and the mask is written anew.
  writeTextFile(path / "mask", bytesOf(0, 1));
  EXPECT_TRUE(history->commitVariableList());
  EXPECT_FALSE(history->hasResidualFile());
  EXPECT_EQ(readTextFile(path / "mask"), mask);
}

TEST_F(History, IsCutAtATimeStep) {
  ASSERT_TRUE(history->setVariableList(&pressureAndTemperature));
  for (const auto& [iteration, time] : {std::pair(1u, 1.0F), {2u, 1.0F}, {1u, 2.0F}, {2u, 2.0F}}) {
    history->appendResidual(valuesOf({time, 0}), iterationAt(iteration, time));
  }
  // The argument is a time, not an iteration. No record has the time 3, so nothing is cut.
  EXPECT_FALSE(history->truncateResidualsAt(3));
  EXPECT_EQ(history->getStatus().residualEntryCount, 4u);
  EXPECT_TRUE(history->truncateResidualsAt(2));
  EXPECT_EQ(history->getStatus().iterationsC, 2);
  EXPECT_EQ(history->getStatus().residualEntryCount, 2u);
  // Both records at time 2 are gone, including the one with iteration 1. The first value of each
  // record is its time, which shows what is left.
  EXPECT_EQ(columnOf(history->readResidualHistory(), 1), (std::vector<float>{1, 1}));
}

TEST_F(History, KeepsTemperaturesOfRegionsInTheCurrentForm) {
  const std::string serial = inlet.makeString(), line = serial + "   1.0000e+00   2.0000e+00";
  const std::string current = "version:2.0\n" + line + "   3.0000e+00\n",
                    asOlder = "version:2.0\n" + line + "   0.0000e+00\n";
  const std::string words = bytesOf(1, 2, 3, 4, 0x3f800000, 0x40000000), foreign = bytesOf(1 << 24);
  // Each old form of the file with what appending must turn it into: empty, cut off in the header,
  // current, current with a line cut off, the older text, the older binary form in both byte
  // orders, and the current binary form in swapped order. The older forms lack the last value,
  // which becomes 0.
  const struct {
    std::string file, renewed;
  } cases[] = {{"", "version:2.0\n"},
               {"vers", "version:2.0\n"},
               {current, current},
               {current + serial + "  1.0", current},
               {"version:1.0\n" + line + "\n", asOlder},
               {bytesOf(0) + words, asOlder},
               {foreign + swapped(words), asOlder},
               {foreign + "version:2.0\n" + swapped(words + bytesOf(0x40400000)), current}};
  for (const auto& region : cases) {
    writeTextFile(path / "regiont", region.file);
    std::vector<RegionTemperatureRecord> before, after;
    // Read before the append, while the file still has its old form, so that the record counts can
    // be compared afterwards.
    history->readRegionTemperatures(&inlet, before);
    EXPECT_TRUE(history->appendRegionTemperatures(iterationAt(1, 5.0F), {{outlet, {6.0F, 7.0F}}}));
    // The file is brought into the current form first, then the new line follows. It holds the
    // time 5 of the iteration and the two values, but not the iteration number.
    EXPECT_EQ(readTextFile(path / "regiont"),
              region.renewed + outlet.makeString() + "   5.0000e+00   6.0000e+00   7.0000e+00\n");
    // Without a serial, the records of all objects are read.
    EXPECT_TRUE(history->readRegionTemperatures(nullptr, after));
    EXPECT_EQ(after.size(), before.size() + 1);
    EXPECT_EQ(after.back().value2, 7);
  }
  // Where the solver has diverged.
  constexpr float none = std::numeric_limits<float>::quiet_NaN();
  EXPECT_TRUE(history->appendRegionTemperatures(iterationAt(2, 6.0F), {{outlet, {none, 8.0F}}}));
  std::vector<RegionTemperatureRecord> records;
  EXPECT_TRUE(history->readRegionTemperatures(&outlet, records));
  // NaN is not equal to itself, so it has to be asked for with isnan. The value after it in the
  // line must still be read properly.
  EXPECT_TRUE(std::isnan(records.back().value1));
  EXPECT_EQ(records.back().value2, 8);
  history->setPenultimateTemperature(inlet, none);
  // Checks that a temperature is there at all. One that is not a number must not make the status
  // unreadable.
  EXPECT_TRUE(history->writeStatus() && open(true)->getPenultimateTemperature(inlet));
}

TEST_F(History, KeepsTheLastRecordOfAController) {
  EXPECT_FALSE(history->hasControllerRecords());
  EXPECT_TRUE(history->addControllerValue(inlet, 2, {1, 0.1, 3, 4}));
  // A record is nine words: four for the serial, one for the number and four values. With 8 bytes
  // in front of the first record, that makes 8 + 36 = 44.
  EXPECT_EQ(fs::file_size(path / "controller"), 44u);
  // The values are stored as floats, so 0.1 comes back with the precision of 0.1F. It is the
  // second of the four values that is returned.
  EXPECT_EQ(history->getControllerValue(inlet, 2), static_cast<double>(0.1F));
  EXPECT_TRUE(history->addControllerValue(inlet, 2, {1, 2, 3, 4}) && history->addControllerValue(inlet, 3, {}));
  // New records are appended and replace nothing in the file: 8 + 3 * 36 = 116. Of the two with
  // number 2 the later one counts, and so the inlet has two records, not three.
  EXPECT_EQ(fs::file_size(path / "controller"), 116u);
  EXPECT_EQ(history->getControllerValue(inlet, 2), 2);
  EXPECT_EQ(history->getControllerRecords(inlet).size(), 2u);
  EXPECT_FALSE(history->findControllerRecord(outlet, 2));
}

TEST_F(History, IsNotChangedByAReader) {
  ASSERT_TRUE(history->setVariableList(&pressureAndTemperature));
  history->appendResidual(valuesOf({1, 2}), iterationAt(1, 1.0F));
  OSFile* const held = history->lock();
  ASSERT_TRUE(held);
  const auto reader = open(true);
  EXPECT_TRUE(reader->isLocked(0));
  history->unlock(held);
  EXPECT_FALSE(reader->isLocked(0));
  // Taken after the lock has been released and before the first attempt to change something.
  const auto before = filesOnDisk();
  const std::function<bool()> changes[] = {
      [&] { return reader->purgeResults(); },
      [&] { return reader->writeStatus(); },
      [&] { return reader->setVariableList(&pressureAndTemperature); },
      [&] { return reader->commitVariableList(); },
      [&] { return reader->writeVariableList(); },
      [&] { return reader->appendResidual(valuesOf({1}), iterationAt(2)); },
      [&] { return reader->truncateResidualsAt(1); },
      [&] { return reader->openMonitorForAppend(); },
      [&] { return reader->appendMonitorRecord(inlet, valuesOf({1}), iterationAt(2)); },
      [&] {
        return reader->appendRegionTemperatures(iterationAt(1), {{inlet, {}}});
      },
      [&] { return reader->addControllerValue(inlet, 1, {}); }};
  for (const auto& change : changes) {
    // Another error is set first, so that readOnlyError must come from this very call.
    reader->recordError(PDECannotCopy(""));
    EXPECT_FALSE(change());
    EXPECT_EQ(reader->getLastError().code, PDNode::readOnlyError);
  }
  EXPECT_EQ(filesOnDisk(), before);
  EXPECT_EQ(reader->readResidualHistory()->getCount(), 1u);
}

TEST(HistoryRecords, HoldEachVariableOnce) {
  PSDVariableList list(3);
  // A code has one slot at most: putting 7 into slot 2 takes it out of slot 0, which is then free.
  // Slot 3 lies outside a list of three.
  EXPECT_TRUE(list.set(0, 7) && list.set(2, 7));
  EXPECT_FALSE(list.set(3, 5));
  std::size_t slot = 9;
  EXPECT_TRUE(list.find(7, slot) && slot == 2);
  EXPECT_TRUE(list.findFree(slot) && slot == 0);
  // Code 0 marks an empty slot and is never found as a variable, even though two slots are empty
  // here.
  EXPECT_FALSE(list.find(0, slot));
  const PSDVariableList copy = list;
  // A copy has the same slots but does not compare equal. Use sameSlots to compare what two lists
  // hold.
  EXPECT_TRUE(copy.sameSlots(list) && copy != list);
  // Times are compared with a tolerance: the float next to 1.0 still matches, a difference of a
  // thousandth does not.
  EXPECT_TRUE(iterationAt(1, 1.0F) == iterationAt(1, 1.0000001F));
  EXPECT_FALSE(iterationAt(1, 1.0F) == iterationAt(1, 1.001F));
  EXPECT_FALSE(iterationAt(1, 1.0F) == iterationAt(1));
}

TEST(HistoryRecords, ComeBackFromText) {
  const TemporaryDirectory folder;
  OSFile file((folder.path / "records").string());
  const auto list = std::make_shared<const PSDVariableList>(listOf({1, 12}));
  PSDMonitor monitor(list);
  monitor.setPointNumber(3);
  monitor.setIterationRecord(iterationAt(5, 0.5F));
  monitor.setValue(12, 2);
  PSDResidualHistory history(list);
  history.append(monitor, monitor);
  ASSERT_TRUE(file.open(FileMode::write, true));
  EXPECT_TRUE(writeRecordText(file, *list) && writeRecordText(file, monitor) && writeRecordText(file, history));
  ASSERT_TRUE(file.close());
  const std::string record = "             5 |    5.0000e-01 | T |    0.0000e+00 |     2.0000e+00 | \n";
  // A monitor record starts with the number of its point, a residual record does not; the rest is
  // the same. The T says that the iteration has a time. Code 1 was never set and is written as 0.
  EXPECT_EQ(readTextFile(folder.path / "records"), "    1   12\n             3 |" + record + record);

  // The text carries neither counts nor kinds. The objects therefore need their sizes beforehand,
  // two slots and one record, and must be read in the order in which they were written.
  PSDVariableList listBack(2);
  PSDMonitor monitorBack(list);
  PSDResidualHistory historyBack(list, 1);
  ASSERT_TRUE(file.open(FileMode::read, true));
  EXPECT_TRUE(readRecordText(file, listBack) && readRecordText(file, monitorBack) && readRecordText(file, historyBack));
  // The file is at its end. The failed read leaves the monitor as it was, which the checks of its
  // number and value below rely on.
  EXPECT_FALSE(readRecordText(file, monitorBack));
  EXPECT_TRUE(listBack.sameSlots(*list));
  EXPECT_EQ(monitorBack.getPointNumber(), 3u);
  EXPECT_EQ(monitorBack.getValue(12), 2);
  EXPECT_TRUE(historyBack.findByIteration(5)->iteration == monitor.makeIteration());
  // The argument is a slot and not a code: slot 1 holds code 12 with the value 2, while code 1 has
  // 0.
  EXPECT_EQ((*historyBack.makeColumn(1))(0), 2);
}
