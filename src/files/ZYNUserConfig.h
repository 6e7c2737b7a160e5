// The user's preferences: a tree of named values, read from the user's file when the store is made. Whoever stores
// something decides when to save. Used by one thread at a time.
//
//   Preferences preferences = ZYNUserConfig::instance().getPreferences();
//   preferences.CoordType = 0;
//   ZYNUserConfig::instance().setPreferences(preferences);
//   ZYNUserConfig::instance().save();
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/UnitSettings.h"
#include "files/COItem.h"
#include "files/Preferences.h"

struct RecentProject {
  std::string file, solutionDirectory;  // the latter may be empty

  friend bool operator==(const RecentProject&, const RecentProject&) = default;
};

class ZYNUserConfig {
 public:
  // Where the file can lie: in the installation's configuration folder when this user may write there, else in a folder
  // of the product's below the home folder. Without either everything works in memory and `save` answers false.
  struct Owner {
    std::string configDirectory, homeDirectory, product;
    std::string userName;
    unsigned userId = 0;
  };
  explicit ZYNUserConfig(const Owner& owner);
  static ZYNUserConfig& instance();  // of this process; nothing is saved at its end

  const std::string& getFilePath() const { return filePath_; }
  const COItem& getRoot() const { return *root_; }

  bool save();
  bool reset();  // forgets everything but the recent projects, and saves

  // Single values by dotted key. What is read was stored; what is stored makes its key.
  std::optional<bool> getBool(std::string_view key) const { return get<bool>(key); }
  std::optional<int> getInt(std::string_view key) const { return get<int>(key); }
  std::optional<double> getDouble(std::string_view key) const { return get<double>(key); }
  std::optional<std::string> getString(std::string_view key) const { return get<std::string>(key); }
  std::optional<Colour> getColour(std::string_view key) const;  // nothing either where the text is no colour
  void setBool(std::string_view key, bool value);
  void setInt(std::string_view key, int value);
  void setDouble(std::string_view key, double value);
  // A key or text that the file cannot hold is refused with a message, and what was stored stays.
  bool setString(std::string_view key, std::string_view value);
  void setColour(std::string_view key, const Colour& value);

  // Reading gives the defaults where nothing is stored, and stores nothing.
  Preferences getPreferences() const;
  void setPreferences(const Preferences& preferences);
  SolverUpdatePreferences getSolverUpdatePreferences() const;
  void setSolverUpdatePreferences(const SolverUpdatePreferences& preferences);
  DBPreferences getDrawingBoardPreferences() const;
  void setDrawingBoardPreferences(const DBPreferences& preferences);
  AnalyzePreferences getAnalyzePreferences() const;
  void setAnalyzePreferences(const AnalyzePreferences& preferences);
  CCPreferences getCCPreferences() const;
  void setCCPreferences(const CCPreferences& preferences);
  TemplatePreferences getTemplate() const;
  void setTemplate(const TemplatePreferences& chosen);

  // The caller's items with their default states.
  static SummaryPreferences getDefaultSummaryPreferences(const std::map<std::string, bool>& items) { return {items}; }
  SummaryPreferences getSummaryPreferences(const std::map<std::string, bool>& items) const;
  void setSummaryPreferences(const SummaryPreferences& preferences);
  double getDekeypointingTolerance() const;

  // Without a filter the caller's stays as it is.
  void getProjectFilter(ProjectFilter& filter) const;
  void setProjectFilter(const ProjectFilter& filter);

  // Units by the keyword of their category. The installation's "units.cfg" holds until the user has units of their own.
  int getUnit(std::string_view keyword);
  void setUnit(std::string_view keyword, int unit);
  int getCategoryUnit(int category);
  void setCategoryUnit(int category, int unit);

  // Windows by their key words. The others stand beside the project manager until they have been moved.
  static std::optional<std::string_view> getWindowKey(std::string_view partOfTitle);
  void getWindowPosition(std::string_view window, int& x, int& y) const;
  void setWindowPosition(std::string_view window, int x, int y);
  bool getWindowSize(std::string_view window, int& width, int& height) const;  // what is not known stays as it is
  void setWindowSize(std::string_view window, int width, int height);
  bool isWindowOpen(std::string_view window) const;
  void setWindowOpen(std::string_view window, bool open);

  // An empty directory stores nothing.
  DirectoryPreferences getDirectories() const;
  void setDirectories(const DirectoryPreferences& directories);
  std::string getNamedDirectory(std::string_view name) const;  // the current one where none is stored
  void setNamedDirectory(std::string_view name, std::string_view directory);
  // Where the user's own object data lie: the stored directory, "ZYNUSERDIR", or the central directory.
  std::optional<std::string> getDataDirectory() const;
  void setDataDirectory(std::string_view directory) { setString("Preferences.DataDirectory", directory); }

  // The newest first.
  const std::deque<RecentProject>& getRecentEntries() const { return recentFiles_; }
  std::vector<std::string> getRecentFiles() const;
  void addRecentFile(std::string file, std::string solutionDirectory);  // and saves; takes an entry of the list, too
  void setMaxRecentFiles(int count);                                    // 0 to 20

 private:
  bool tryConfigDirectory(const Owner& owner, const std::string& fileName);
  void useHomeDirectory(const Owner& owner, const std::string& fileName);
  bool readFile(const std::string& path);
  void loadRecentFiles();
  void storeRecentFiles();
  void loadUnits();
  bool keepDamagedFile();

  template <class T>
  std::optional<T> get(std::string_view key) const {
    T value{};
    return root_->get(key, value) ? std::optional(value) : std::nullopt;
  }
  template <class T>
  bool put(std::string_view key, const T& value);

  std::string filePath_, unitFile_;
  std::unique_ptr<COItem> root_;  // a composite
  bool damaged_ = false;          // the file holds more than the tree
  bool unitsMissing_ = false;
  std::deque<RecentProject> recentFiles_;
  int maxRecentFiles_ = 5;
};

// The keywords of the 71 unit categories, in their order; empty for any other number.
std::string_view unitCategoryKeywords(int category);

// The category whose unit stands at a place of `UnitSettings`; -1: none does.
int getUnitCategoryOfSlot(std::size_t slot);

// The units that the user prefers, for programs that start new projects with them (`Project::loadUserPreferences`).
void getConfiguredUnits(ZYNUserConfig& config, UnitSettings& units);
