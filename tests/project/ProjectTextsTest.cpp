/*
 * Checks that the project title and the solver export keep their text within fixed limits when a
 * record or caller supplies too much. Each test fills a record or data set, passes it to the
 * object and reads it back through getters, a second record or the printed dump.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <memory>
#include <sstream>

#include "hostdata/BciRomDataSet.h"
#include "project/PRJdata.h"
#include "records/ProjectRecord.h"
#include "settings/PRJSolverExport.h"
#include "support/ModelMessages.h"

namespace {

TEST(PRJdata, ReadsAFullTitleWithoutItsEnd) {
  const auto record = std::make_unique<ProjectRecord>();
  record->rootSerial.words = {4, 3, 2, 1};
  EXPECT_EQ(PRJdata(*record).getTitle(), std::string(81, ' '));
  // Fills everything from the title to the end of the record, so the title has no terminator and
  // reading must stop at 80 characters by itself.
  std::memset(record->title, 'x', sizeof(ProjectRecord) - offsetof(ProjectRecord, title));
  const PRJdata data(*record);
  EXPECT_EQ(data.getTitle(), std::string(80, 'x'));
  EXPECT_EQ(data.getRootSerial(), ZYNSerial(record->rootSerial));
  EXPECT_TRUE(data.getNotesSerial().isInvalid());
}

TEST(PRJdata, KeepsItsTitleOnOneLine) {
  PRJdata data("Two\nlines", nullptr);
  // The clone is taken before the title changes, so it keeps its own text yet still counts as the
  // same entity.
  const auto copy = data.clone();
  data.setTitle(std::string(100, 'y'));
  EXPECT_EQ(data.getTitle().size(), 80u);
  EXPECT_EQ(copy->getTitle(), "Two lines");
  EXPECT_TRUE(copy->isSameEntity(data));
  std::ostringstream dump;
  copy->print(dump);
  EXPECT_EQ(dump.str(), "Two lines\n" + std::string(4001, ' ') + '\n');
}

TEST(PRJSolverExport, KnowsAVhdlFileByItsExtension) {
  PRJSolverExport solverExport;
  // The lower-case ending .vhd alone counts: .VHD and .vhdl fail, and so does .vhd in a directory
  // name.
  for (const auto& [file, isVhdl] :
       {std::pair{"out.v/model.vhd", 1}, {"model.VHD", 0}, {"model.vhdl", 0}, {"out.vhd/model", 0}}) {
    solverExport.setExportFile(file);
    SolverExportRecord record;
    EXPECT_EQ(solverExport.getRecord(record).isVhdlFile, isVhdl) << file;
    EXPECT_EQ(record.mode, 1);
  }
  solverExport.clearExport();
  EXPECT_FALSE(solverExport.isExportRequested());
  EXPECT_EQ(solverExport.getExportName(), "");
  SolverExportRecord unended;
  std::ranges::fill(unended.name, 'x');
  EXPECT_EQ(PRJSolverExport(unended).getExportName().size(), 255u);
}

TEST(PRJSolverExport, TakesWhatWasChangedAndAlwaysTheName) {
  PRJSolverExport solverExport;
  zyndata::BciRomDataSet set;
  solverExport.fillDataSet(set);
  EXPECT_EQ(set.upperHTC.value, 10000);
  // 300 characters are cut to 255, with one message.
  set.setExportFilePath(std::string(300, 'a'));
  {
    const ModelMessages messages;
    solverExport.applyDataSet(set);
    EXPECT_EQ(solverExport.getExportName().size(), 255u);
    EXPECT_EQ(messages.all.size(), 1u);
  }
  set.bciRomExportFormat.setStoredFromModelValue(2);
  solverExport.applyDataSet(set);
  SolverExportRecord record;
  EXPECT_EQ(solverExport.getRecord(record).format, 2);

  std::ostringstream dump;
  solverExport.print(dump);
  EXPECT_EQ(dump.str(),
            " --------------------------------------------- \n Solver Export Mode 0\n Required Accuracy1.000000e-03\n"
            " HTC Exp Range1.000000e+00-1.000000e+04\n");
}

}  // namespace
