// The solution of a project: the tree of its grids, a directory for each of them, the history of the solver and what
// else the two exchange. A scenario is a solution with a base. It has results of its own; its grids, their geometry and
// start, the history and the lock are those of the base, which outlives it.
//
// The solver works on the same directories. What changes them as a whole takes the locks of solution, history and
// tables, waits for them some seconds, and answers false where it does not get them.
#pragma once

#include <array>
#include <functional>
#include <list>
#include <map>
#include <memory>

#include "solution/PDECS.h"
#include "solution/PDExchange.h"
#include "solution/PDGridFile.h"
#include "solution/PDHistory.h"
#include "solution/PDMsp.h"
#include "solution/PDUserVars.h"

class PDSolution : public PDDirectory {
 public:
  // At the path of `makeSolutionPath`, whose parent has to exist.
  explicit PDSolution(std::string_view path, bool readOnly = false, PDSolution* base = nullptr);
  ~PDSolution() override;

  bool build() override;
  void setReadOnly(bool readOnly) override;

  PDSolution* getBase() const { return base_; }
  PDSolution& root();  // the end of the chain of bases
  const PDSolution& root() const { return const_cast<PDSolution*>(this)->root(); }

  // --- Grid directories, by the id of the grid. The root grid has the id 0.

  PDMsp* getOrCreateMsp(int gridId);
  PDMsp* findMsp(int gridId);  // also takes one into the tree that somebody has made on disk
  PDMsp* getMsp(int gridId) const;
  std::vector<PDMsp*> getMsps() const;  // by their ids
  std::size_t countMsps() const { return msps_.size(); }
  // One of them is the current one.
  PDMsp* firstMsp() { return current_ = getMsp(0); }
  PDMsp* nextMsp();
  bool selectMsp(int gridId) { return (current_ = findMsp(gridId)); }
  PDMsp* getCurrentMsp() const { return current_; }
  // Removes the directories of all other grids. The root's stays.
  bool removeMspExcept(const std::vector<int>& gridIds);
  bool deleteGridDomain(int gridId);
  static std::vector<int> listMsps(const std::string& path);  // on disk, by the ids
  std::vector<std::string> listScenarios() const;             // the paths of all that are based on this solution
  void followGrids(const PRJGrid& written);  // after the grids on disk have changed, with its scenarios

  // --- The other parts. Those that a scenario shares are the base's.

  PDHistory& getHistory() { return *root().history_; }
  PDHistory& getHistoryBackup() { return *root().historyBackup_; }
  PDUserVars& getUserVarsDirectory() { return *root().userVars_; }
  PDExchange& getExchangeDirectory() { return *root().exchange_; }
  const std::string& getExchangePath() { return getExchangeDirectory().getPath(); }
  std::uint32_t getTimeStepCount() const { return root().timeSteps_->getStepCount(); }
  PDECS& getTableDirectory() { return *tables_; }
  PDDirectory& getTempDirectory() { return *temp_; }
  std::string getTempPath(int gridId = -1);  // of the solution, or of a grid
  std::string getConnectivityPath() const { return root().connectivity_->getPath(); }

  std::uint32_t getNX() const { return getMsp(0)->getNX(); }  // cells of the root grid
  std::uint32_t getNY() const { return getMsp(0)->getNY(); }
  std::uint32_t getNZ() const { return getMsp(0)->getNZ(); }

  // --- The status of a grid and of the histories

  void readStatus() override { readStatusOf(0); }
  bool writeStatus() override { return writeStatusOf(0); }
  void readStatusOf(int gridId);
  bool writeStatusOf(int gridId);
  void readAllStatus();
  bool commitAllStatus();  // with the variables of the histories
  bool hasRange(std::uint32_t code, int gridId) const;
  bool hasRangeForCode1Or7(int gridId) const { return hasRange(1, gridId) || hasRange(7, gridId); }

  // --- Results of all grids. They end with the first one that fails.

  bool purgeResults() override;
  bool clearDirectory(std::string_view name);  // the part of this name of each grid directory
  bool purgeSnapShotAll(SnapShot which);
  bool removeFieldAll(std::uint32_t code, SnapShot which);
  bool computeSpeedAll();
  bool copySnapShotAll(SnapShot from, SnapShot to, PDSolution* source = nullptr);

  // The results at the end of another solution, for each grid those of its match there (ResultMapping.cpp).
  bool mapResultsFrom(PDSolution& source);

  bool backupHistory();
  bool restoreHistory();

  // --- Locks

  bool isLocked(int tries) override;  // also that of the history or of the tables
  bool isInUse();                     // by somebody else; false where nobody may write
  bool probeBaseLock(int tries) { return root().lockFile_->isLocked(base_ ? 10 : tries); }
  OSFile* lockSolution() { return root().lockFile_->lock(); }
  void unlockSolution(OSFile* file) { root().lockFile_->unlock(file); }
  OSFile* lockHistory() { return getHistory().lock(); }
  void unlockHistory(OSFile* file) { getHistory().unlock(file); }

  // --- The whole

  // Takes over the results of a project of the older layout, which lie right in its directory. When they are to move
  // they go there once all has arrived. Raises a PDError where something cannot be taken over.
  bool importProjectData(const std::string& source, bool move);
  // Copies the solution to the same place below another root; `oldRoot` is the beginning of its path.
  bool copyToRoot(std::string_view oldRoot, std::string_view newRoot);
  // Whether what a link among results leads to are results, too: a solution, a grid directory or fields, whatever their
  // name, or a file or directory of the link's name that every solution can have. Anything else is the user's own.
  static bool isResult(const std::string& link, const std::string& target);

  // --- Grids (SolutionGrids.cpp). A scenario has those of its base.

  // The tree as it stands in the solution, read at the first call. Null while somebody else holds the lock.
  PRJGrid* getGrid();
  PRJGrid* reloadGrid();
  // For its grid directories: the tree goes, with all maps, unless it has this grid. Null: there is none any more.
  void gridReloaded(const PDMsp& directory, const PRJGrid* grid);
  std::unique_ptr<PRJGrid> readGridCopy(int gridId = -1);  // the tree, or a single grid
  std::unique_ptr<PRJGrid> readGrid(int gridId) const { return root().gridFile_->readGrid(gridId); }  // of all lines
  // The grid may be `getGrid()`. What is added takes its place with the tree.
  bool writeGridTree(const PRJGrid& grid, const std::function<bool(JointChange&)>& addMore = {});
  bool writeGridsAndSteps(const PRJGrid& grid, const PRJGridList* steps);
  bool writeGridFile(const PRJGrid& grid);
  std::size_t countConnectivityGrids() const;

  PRJGridList* getTimeGrid();  // null for a steady solution
  PRJGridList* reloadTimeGrid();
  std::unique_ptr<PRJGridList> readTimeGrid() const { return root().timeSteps_->readTimeGrid(); }
  bool writeTimeGrid(const PRJGridList* steps);  // which may be `getTimeGrid()`

 private:
  class Locks {
   public:
    Locks(PDSolution& solution, int retries = 11);
    explicit operator bool() const { return held_; }

   private:
    std::list<PDLock> locks_;
    bool held_ = true;
  };
  std::array<PDLockFile*, 3> getLockFiles();
  // Runs a step that changes the solution, under its locks.
  template <class Step>
  bool changingAll(Step&& step) {
    return changing([&] {
      const Locks locks(*this);
      return locks && step();
    });
  }
  template <class Step>
  bool forEachMsp(Step&& step) {
    return std::ranges::all_of(getMsps(), step);
  }
  // The same for the grids that there are by now.
  template <class Step>
  bool forEachGrid(Step&& step) {
    followBase();
    return forEachMsp([&](PDMsp* directory) { return !directory->hasGrid() || step(directory); });
  }

  void forgetGrid();  // the tree, with the maps that were made from it
  // Whether it was not to be had for somebody else, and not because nobody can write here.
  bool isHeldByAnother(const PDLock& lock) const { return !lock && lockFile_->isWritable(); }
  void followBase();
  void takeMspsFromDisk();
  void removeLeftOvers();
  void removeLeftOverFiles();
  void forgetMsp(PDMsp& directory);

  PDSolution* const base_;
  std::vector<PDSolution*> scenarios_;  // that are open
  bool isListed_ = false;               // among those of the base
  std::map<int, PDMsp*> msps_;
  PDMsp* current_ = nullptr;
  // Null in a scenario, but for the tables and the temporary directory.
  PDHistory *history_ = nullptr, *historyBackup_ = nullptr;
  PDUserVars* userVars_ = nullptr;
  PDECS* tables_ = nullptr;
  PDTransGridFile* timeSteps_ = nullptr;
  PDExchange* exchange_ = nullptr;
  PDDirectory* temp_ = nullptr;
  PDGridFile* gridFile_ = nullptr;
  PDFile* connectivity_ = nullptr;
  PDLockFile* lockFile_ = nullptr;

  std::unique_ptr<PRJGrid> grid_;
  std::unique_ptr<PRJGridList> timeGrid_;
};
