// What users have set about the whole project, as it is stored.
#include "project/SettingsBlocks.h"
#include "records/ProjectRecord.h"
#include "records/RecordExchange.h"
#include "records/RecordText.h"

namespace {

// The record of a block, by the operation that writes it.
template <class Record, class Block>
Record recordOf(Record& (Block::*getRecord)(Record&) const);

// The general case, for blocks with one `getRecord` that fills and returns a record, and a
// `setRecord` that takes it. A block of another shape needs an overload below, which is preferred
// to this template.
template <class Block>
void exchangeBlock(RecordExchange& x, std::string_view name, Block& block) {
  // `recordOf` is only named here, never called, so it needs no body: its return type is the
  // record type of the block.
  decltype(recordOf(&Block::getRecord)) record;
  if (!x.isReading()) block.getRecord(record);
  x(name, record);
  if (x.isReading()) block.setRecord(record);
}

// The name of the row goes unused here and in the next overload, as these blocks exchange their
// records themselves.
void exchangeBlock(RecordExchange& x, std::string_view, PRJGravity& gravity) { gravity.exchangeRecords(x); }
void exchangeBlock(RecordExchange& x, std::string_view, PRJEMCOutputLists& lists) { lists.exchangeRecords(x); }

void exchangeBlock(RecordExchange& x, std::string_view name, PRJTransientSaveTimeList& list) {
  x(
      name, [&] { return std::span(list.getSaveTimes()); },
      [&](const std::vector<float>& times) {
        // Reading replaces the list. Without this the old times would stay among the new ones.
        list.clear();
        for (const float time : times) list.addSaveTime(time);
      });
}

void exchangeBlock(RecordExchange& x, std::string_view name, PRJDeactiveKeypoints& keypoints) {
  x(
      name,
      [&] {
        std::vector<KeypointRecord> rows;
        keypoints.forEachKeypoint([&rows](uint32_t direction, float position) {
          rows.push_back({direction, position});
        });
        return rows;
      },
      [&](const std::vector<KeypointRecord>& rows) {
        // All four directions are emptied, also those without a row: after the rows {1, 0.5} and
        // {3, 2.0} the directions 0 and 2 have no keypoints.
        for (uint32_t direction = 0; direction <= 3; ++direction) keypoints.clearKeypoints(direction);
        for (const auto& [direction, position] : rows) keypoints.addKeypoints(direction, {&position, 1});
      });
}

// The texts of the project's record, and the version of its grid. The rest of that record stands elsewhere.
void exchangeHead(RecordExchange& x, Project& project) {
  // Filled from the project also when reading, so a field that the exchange leaves alone goes back
  // with its present value.
  ProjectRecord head;
  putText(head.text1, project.recordText1);
  putText(head.text2, project.recordText2);
  putText(head.text3, project.recordText3);
  putText(head.text4, project.recordText4);
  head.griddingVersion = project.getStoredGriddingVersion();
  x("head", head);
  if (!x.isReading()) return;
  project.recordText1 = textIn(head.text1);
  project.recordText2 = textIn(head.text2);
  project.recordText3 = textIn(head.text3);
  project.recordText4 = textIn(head.text4);
  if (!x.knowsSheets()) project.setStoredGriddingVersion(head.griddingVersion);  // undo never changes it
}

void exchangeSpecies(RecordExchange& x, Project& project) {
  x(
      "species",
      [&] {
        std::vector<ConcentrationRecord> rows;
        project.modelData.getConcentrationRecords(rows);
        return rows;
      },
      [&](const std::vector<ConcentrationRecord>& rows) {
        // The row only refers to its fluid, and `x` finds the object for it.
        for (const ConcentrationRecord& row : rows) project.modelData.setConcentration(row, x.find(row.fluid));
      });
}

void exchangePatches(RecordExchange& x, Project& project) {
  x(
      "timePatches",
      [&] {
        std::vector<TimePatchRecord> rows;
        // Time patches count from 0, and the first null ends the loop.
        for (int i = 0; const PRJTimePatch* const patch = project.timePatches.getPatch(i); ++i) {
          rows.push_back(patch->getRecord());
        }
        return rows;
      },
      [&](const std::vector<TimePatchRecord>& rows) {
        project.timePatches.truncate(0, nullptr);
        for (const auto& row : rows) project.timePatches.addPatch(std::make_unique<PRJTimePatch>(row));
      });
  x(
      "gridPatches",
      [&] {
        std::vector<GridPatchRecord> rows;
        for (uint32_t direction = 1; direction <= 3; ++direction) {
          // Grid patches count from 1, anew in each direction. The rows of all three directions
          // form one list, and when they are read, `addPatch` gets nothing but the patch made from
          // the record.
          for (int i = 1; const PRJGridPatch* const patch = project.gridPatches.getPatch(i, direction); ++i) {
            rows.push_back(patch->getRecord());
          }
        }
        return rows;
      },
      [&](const std::vector<GridPatchRecord>& rows) {
        project.gridPatches.clear();
        for (const auto& row : rows) project.gridPatches.addPatch(std::make_unique<PRJGridPatch>(row));
      });
}

}  // namespace

// Reading and writing run through the same steps, so one sequence serves both and a new part needs
// only one line.
void Project::exchangeRecords(RecordExchange& x) {
  exchangeHead(x, *this);
  // Exchanged through a copy, so that units that were read arrive by `setUnitSettings`. When
  // writing, the same values are set again.
  UnitSettings units = unitSettings_;
  x("units", units);
  setUnitSettings(units);
  x("preferences", preferences);
  x("linkedEntity", linkedEntityRecord);
  forEachSettingsBlock(*this, [&x](std::string_view name, auto& block) { exchangeBlock(x, name, block); });
  exchangeSpecies(x, *this);
  solverExport.exchangeRecords(x);
  globalSettings.exchangeRecords(x);
  exchangePatches(x, *this);
  solver.exchangeRecords(x);
}
