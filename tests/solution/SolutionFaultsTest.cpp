// What a solution holds after its writers were killed, or the disk has failed them, is what one of them has written.
// Each seed is another session: --gtest_shuffle --gtest_repeat=100.
#include <gmock/gmock.h>

#include <map>
#include <random>

#include "grid/PRJGrid.h"
#include "solution/PDSolution.h"
#include "support/DiskFaults.h"
#include "support/EnvironmentVariable.h"
#include "support/EvenLines.h"
#include "support/TemporaryDirectory.h"

namespace fs = std::filesystem;

namespace {

constexpr std::uint32_t pressure = 1, temperature = 7;
const ZYNSerial point(9, 9, 9, 9);

struct Part {
  float low = 0;  // of its grid, which is 2 metres wide
  int cells = 0;

  bool operator==(const Part&) const = default;
};

struct History {
  bool hasVariables = false;  // else nothing is recorded
  std::vector<float> residuals, monitored;

  bool operator==(const History&) const = default;
};

struct Content {
  std::map<std::uint32_t, Part> parts;                              // by their owners; that of the root is 0
  std::map<std::pair<std::uint32_t, std::uint32_t>, float> fields;  // by owner and variable
  History history;
  std::optional<History> backup;

  bool operator==(const Content&) const = default;
};

// The test keeps one of these as its model of the disk; equality over all members turns a stray
// field or a lost record into a failure.
struct Contents {
  Content base, scenario, copy;

  bool operator==(const Contents&) const = default;
};

// GoogleTest finds this by its name when it prints a Contents. A missing backup is shown as an
// empty history, and the words at the end tell the two apart.
void PrintTo(const Contents& contents, std::ostream* out) {
  for (const Content* const content : {&contents.base, &contents.scenario, &contents.copy}) {
    *out << "\n  grids:";
    for (const auto& [owner, part] : content->parts) *out << ' ' << owner << " at " << part.low << '/' << part.cells;
    *out << " fields: " << testing::PrintToString(content->fields);
    for (const History& each : {content->history, content->backup.value_or(History())}) {
      *out << (each.hasVariables ? " history: " : " no history: ") << testing::PrintToString(each.residuals)
           << testing::PrintToString(each.monitored);
    }
    *out << (content->backup ? " with a backup" : "");
  }
}

// The variable list has two places and temperature may be in either, so both get the value and it
// is found wherever it is.
PSDArray valuesOf(float value) {
  PSDArray values(2);
  values.data()[0] = values.data()[1] = value;
  return values;
}

// One change, and what it leaves where it succeeds.
struct Change {
  const char* name;
  std::function<bool(PDSolution& base, PDSolution& scenario)> make;
  // Worked out from the model before anything is run, not from the solution.
  Contents after;
};

struct SolutionFaults : OnFaultyDisk<> {
  const EnvironmentVariable memory{"TMPDIR", fs::is_directory("/dev/shm") ? "/dev/shm" : "/tmp"};
  TemporaryDirectory folder;
  const fs::path copyRoot = folder.path / "copy";
  // GoogleTest's seed is 0 unless tests are shuffled, so a plain run plays the same session each
  // time. All draws come from this one generator, so one more draw changes those that follow.
  std::mt19937 random{static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed())};

  // Gives 0 to count - 1; a count of 0 would divide by zero.
  int choose(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }

  std::unique_ptr<PDSolution> open(const char* name, PDSolution* base = nullptr) const {
    auto solution = std::make_unique<PDSolution>((folder.path / name).string(), false, base);
    solution->build();
    return solution;
  }
  // Both solutions are opened here, so a kill or a fault can strike while they open as well as
  // during the change. scenario is destroyed before base, which it was given as a pointer.
  bool act(const Change& change) const {
    const auto base = open("BaseSolution"), scenario = open("Scenario_1", base.get());
    return change.make(*base, *scenario);
  }

  // --- What is there

  static History read(PDHistory& history) {
    History found{history.getVariableList() != nullptr, {}, {}};
    const auto list = [](const std::optional<PSDResidualHistory>& records, std::vector<float>& to) {
      for (std::size_t i = 0; records && i < records->getCount(); ++i) to.push_back(records->getValue(i, temperature));
    };
    list(history.readResidualHistory(), found.residuals);
    list(history.getMonitorHistory(point), found.monitored);
    return found;
  }
  // Fails where a file is left that nobody uses, or a field stands without its range.
  static Content read(PDSolution& solution) {
    Content content;
    content.history = read(solution.getHistory());
    if (solution.getHistoryBackup().hasStatus()) content.backup = read(solution.getHistoryBackup());
    if (!solution.getGrid()) return content;
    for (const PRJGrid& grid : grids(*solution.getGrid())) {
      const std::uint32_t owner = zynserial(grid.sourceSerial).words[0];
      const int halos = owner == 0 ? 0 : 2, cells = grid.getNumCells(1) - 2 * halos;
      content.parts[owner] = {static_cast<float>(grid.getLinePosition(halos, 1)), cells};
      PDMsp& directory = *solution.getMsp(grid.gridId);
      for (const std::uint32_t variable : {pressure, temperature}) {
        const auto field = directory.readField(SnapShot::end, variable);
        double lower = 0, upper = 0;
        EXPECT_EQ(directory.getRange(variable, lower, upper), field.has_value());
        // The file, the field and its range have to exist together or not at all.
        EXPECT_EQ(OSFile(directory.getFieldDirectory(SnapShot::end) + PDMsp::getVariableName(variable)).exists(),
                  field.has_value());
        if (!field) continue;
        content.fields[{owner, variable}] = field->data()[0];
        // Fields are filled with one value, so the first cell must equal the lower limit and the
        // last cell the upper.
        EXPECT_EQ(field->data()[0], static_cast<float>(lower));
        EXPECT_EQ(field->data()[field->size() - 1], static_cast<float>(upper));
      }
    }
    // One directory for each grid: a grid that is gone must not leave its own behind.
    EXPECT_EQ(PDSolution::listMsps(solution.getPath()).size(), content.parts.size());
    return content;
  }
  Contents read() const {
    Contents contents;
    {
      const auto base = open("BaseSolution"), scenario = open("Scenario_1", base.get()),
                 copy = open("copy/BaseSolution");
      contents = {read(*base), read(*scenario), read(*copy)};
    }
    // By now all three solutions have been opened and closed again, so anything a dead writer left
    // half done must have been cleared away.
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder.path)) {
      const std::string name = entry.path().filename();
      EXPECT_FALSE(name.starts_with('.') || name.ends_with(".old")) << entry;
    }
    return contents;
  }

  // --- What can become of it

  Change changeGrids(Contents now) {
    // The root is always there, with 8 or 9 cells. Each of the owners 1 to 4 has a part half of
    // the time, at 0 to 5.5 in steps of half a metre, so that its 2 metres end within the 8 of the
    // root.
    std::map<std::uint32_t, Part> parts = {{0, {0, 8 + choose(2)}}};
    for (std::uint32_t owner = 1; owner < 5; ++owner) {
      if (choose(2) == 0) parts[owner] = {static_cast<float>(choose(12)) / 2, 2 + choose(2)};
    }
    for (Content* const content : {&now.base, &now.scenario}) {
      // A field stays where its owner still has a part with as many cells, wherever that part has
      // moved. This needs the old parts, so they are replaced only afterwards.
      std::erase_if(content->fields, [&](const auto& field) {
        const auto part = parts.find(field.first.first);
        return part == parts.end() || part->second.cells != content->parts.at(part->first).cells;
      });
      content->parts = parts;
    }
    return {"grids",
            [parts](PDSolution& base, PDSolution&) {
              // parts is captured by value, because the change is made after changeGrids has
              // returned.
              PRJGrid root(evenLines(0, 8, parts.at(0).cells));
              for (const auto& [owner, part] : parts) {
                if (owner == 0) continue;
                PRJGrid& grid =
                    root.addSubgrid(std::make_unique<PRJGrid>(evenLines(part.low, part.low + 2, part.cells, true)));
                grid.gridId = root.countGrids() - 1;
                grid.sourceSerial = ZYNSerial(owner, owner, owner, owner);
              }
              if (parts.size() > 1) root.makeSubstitute();
              return base.writeGridTree(root);
            },
            now};
  }

  Change changeFields(Contents now) {
    const bool isScenario = choose(2) == 0;
    Content& content = isScenario ? now.scenario : now.base;
    // There must be at least one part to draw from, which chooseChange sees to by changing the
    // grids first.
    const std::uint32_t owner = std::next(content.parts.begin(), choose(static_cast<int>(content.parts.size())))->first,
                        variable = choose(2) == 0 ? pressure : temperature;
    // 0 purges the snapshot, 1 removes one field, and 2 to 4 write, so three in five of these
    // changes leave a value.
    const int way = choose(5);
    const float value = static_cast<float>(choose(1000));
    if (way > 1) {
      content.fields[{owner, variable}] = value;
    } else {
      content.fields.erase({owner, variable});
      // The sum less the drawn variable is the other one: 1 + 7 - 7 = 1. A purge takes both.
      if (way == 0) content.fields.erase({owner, pressure + temperature - variable});
    }
    return {way > 1 ? "field" : "no field",
            [=](PDSolution& base, PDSolution& scenario) {
              PDSolution& solution = isScenario ? scenario : base;
              if (!base.getGrid()) return false;
              // The grids come from base and the directory from the chosen solution, since a
              // scenario goes by the same grid ids.
              for (const PRJGrid& grid : grids(*base.getGrid())) {
                if (zynserial(grid.sourceSerial).words[0] != owner) continue;
                PDMsp& directory = *solution.getMsp(grid.gridId);
                PSDField field(directory.getNX(), directory.getNY(), directory.getNZ());
                field.fill(value);
                return way == 0   ? directory.purgeSnapShot(SnapShot::end)
                       : way == 1 ? directory.removeField(SnapShot::end, variable)
                                  : directory.writeField(SnapShot::end, variable, field);
              }
              return false;
            },
            now};
  }

  Change changeHistory(Contents now) {
    Content& content = now.base;
    const float value = static_cast<float>(choose(1000));
    std::function<bool(PDSolution&, PDSolution&)> make;
    const char* name = "";
    switch (choose(8)) {
      case 0:
        name = "other variables";
        // A new list of variables empties both records. Values above 500 put temperature at 0,
        // others at 1.
        content.history = {true, {}, {}};
        make = [value](PDSolution& base, PDSolution&) {
          PSDVariableList list(2);
          list.set(value > 500 ? 0 : 1, temperature);
          return base.getHistory().setVariableList(&list);
        };
        break;
      case 1:
        name = "no history";
        content.history = {};
        make = [](PDSolution& base, PDSolution&) { return base.getHistory().purgeResults(); };
        break;
      case 2:
        name = "backup";
        content.backup = content.history;
        make = [](PDSolution& base, PDSolution&) { return base.backupHistory(); };
        break;
      case 3:
        name = "history of the backup";
        // Restoring without a backup leaves the history as it was.
        if (content.backup) content.history = *content.backup;
        make = [](PDSolution& base, PDSolution&) { return base.restoreHistory(); };
        break;
      case 4:
      case 5:
        name = "residual";
        // Without variables a record is not kept, so the model stays as it is.
        if (content.history.hasVariables) content.history.residuals.push_back(value);
        make = [value](PDSolution& base, PDSolution&) { return base.getHistory().appendResidual(valuesOf(value), {}); };
        break;
      default:
        name = "monitor record";
        if (content.history.hasVariables) content.history.monitored.push_back(value);
        make = [value](PDSolution& base, PDSolution&) {
          PDHistory& history = base.getHistory();
          return history.openMonitorForAppend() && history.appendMonitorRecord(point, valuesOf(value), {}) &&
                 history.closeMonitor();
        };
    }
    // Only base is written to, yet the scenario has to show the same history and backup.
    now.scenario.history = content.history;
    now.scenario.backup = content.backup;
    return {name, make, now};
  }

  Change changeCopy(Contents now) {
    now.copy = now.base;
    return {"copy",
            [this](PDSolution& base, PDSolution&) { return base.copyToRoot(folder.path.string(), copyRoot.string()); },
            now};
  }

  Change chooseChange(const Contents& now) {
    // Without grids the first change must make some. Otherwise, of 8 draws, 2 go to the grids, 3
    // to the fields, 2 to the history and 1 to the copy.
    const int kind = now.base.parts.empty() ? 0 : choose(8);
    return kind < 2 ? changeGrids(now) : kind < 5 ? changeFields(now) : kind < 7 ? changeHistory(now) : changeCopy(now);
  }
};

}  // namespace

TEST_F(SolutionFaults, LeaveWhatOneOfTheWritersHasWritten) {
  constexpr int mostCalls = 150;
  Contents now = read();
  for (int kills = 0, step = 0; kills < 40 && !HasFailure(); ++step) {
    if (choose(8) == 0) {
      fs::remove_all(copyRoot);
      now.copy = {};
    }
    fs::create_directories(copyRoot);
    const Change change = chooseChange(now);
    // Drawing a limit first and then a call below it favours early calls; the result lies between
    // 1 and 150.
    const int call = 1 + choose(choose(mostCalls) + 1), fault = choose(4);
    SCOPED_TRACE(std::to_string(step) + ": " + change.name + ", call " + std::to_string(call) + ", fault " +
                 std::to_string(fault));
    const auto make = [&] { return act(change); };
    if (fault < 2) {
      // False means that the change ended before that call, and then only its full result is
      // right. After a kill the state before it is right too.
      const bool isKilled = killBeforeCall(call, make);
      kills += isKilled;
      // Opening has to put in order what the dead writer left, so it is killed as well, each
      // further time with a chance of one in three.
      const auto reopen = [&] { return open("BaseSolution")->isBuilt(); };
      while (isKilled && choose(3) == 0) killBeforeCall(1 + choose(20), reopen);
      const Contents found = read();
      EXPECT_TRUE(found == change.after || (isKilled && found == now)) << testing::PrintToString(found);
      now = found;
    } else {
      // Without a kill the answer decides: true leaves all of the change and false none of it.
      const bool isDone = runOnFaultyDisk(make, fault == 2 ? DiskFault::oneFails : DiskFault::isFull, call).answer;
      const Contents found = read();
      EXPECT_EQ(found, isDone ? change.after : now);
      now = found;
    }
  }
}
