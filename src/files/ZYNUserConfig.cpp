/*
 * Holds one user's settings as a tree and moves them between that tree, a text file and plain
 * records. The constructor chooses the file, in the configuration directory if that can be used
 * and otherwise below the home directory, reads it, and then takes the recent projects out of the
 * tree. Setters change the tree alone; save, reset and addRecentFile write the file. Records pass
 * through tables of keys and members, and units are brought in from a file of their own when first
 * asked for.
 */
#include "files/ZYNUserConfig.h"

#include <sys/stat.h>

#include <algorithm>
#include <array>
#include <locale>
#include <sstream>

#include "base/EnvironmentSetup.h"
#include "base/ModelMessageSink.h"
#include "files/CompositeFile.h"
#include "files/NumberText.h"
#include "files/OSFile.h"
#include "files/Paths.h"
#include "files/ProductConfig.h"
#include "zynmisc/projectNameUtils.h"
#include "zynssv/ZYNSerial.h"

namespace {

// Bounds both ways in: a stored limit of 50 is read as 20, while setMaxRecentFiles refuses 50.
constexpr int mostRecentFiles = 20;
// Shares its prefix with the on/off items of the summary, so both summary methods skip an item of
// this name; otherwise a bool would be stored over the number.
constexpr std::string_view toleranceKey = "SummaryPreferences.DekeypointingTolerance";

std::string makeKey(std::string_view first, std::string_view second) {
  return std::string(first).append(".").append(second);
}

// Serves the constructor and reset, so that root_ has a composite to put keys in before any file
// is read.
std::unique_ptr<COItem> makeEmptyRoot() {
  auto root = std::make_unique<COComposite>();
  root->setName("UserConfig");
  return root;
}

// Some texts with a double quote cannot stand in the file: one of them would block every save.
bool hasForm(std::string_view key, std::string_view text) {
  // Key and text are tried in a tree of their own, so a refused one leaves the settings as they
  // were.
  COComposite trial;
  trial.setName("UserConfig");
  if (trial.create(key) && trial.set(key, text) && makeCompositeText(&trial, CompositeForm::text)) return true;
  constexpr unsigned noForm = 7;
  // Names the key and not the text that was refused.
  ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, noForm, std::string(key).c_str());
  return false;
}

// A part of a path, whatever the user or the product is called.
std::string makeFileName(const std::string& name) {
  return zynmisc::projectNameUtils::isProjectNameValid(name) ? name : makePlainName(name);
}

// In a folder that others may write to, a file could come from anybody: it names the folders of scripts and libraries.
bool isTrusted(const std::string& path, unsigned userId) {
  struct stat status;
  // lstat looks at a link itself, so a symbolic link is refused wherever it leads. The owner has
  // to be the user or root.
  return lstat(path.c_str(), &status) == 0 && S_ISREG(status.st_mode) &&
         (status.st_uid == userId || status.st_uid == 0);
}

std::string toText(const Colour& colour) {
  std::ostringstream text;
  // Keeps the separators of the program's global locale out of the stored text; getColour reads
  // with the same classic locale.
  text.imbue(std::locale::classic());
  text << colour;
  return text.str();
}

// Each table entry holds a key and a member pointer in a variant; visit gives the pointer its real
// type, so one loop fills members of different types. The record starts with its own initial
// values, and a colour that is missing or unreadable keeps them.
template <class Record, std::size_t N>
Record load(const ZYNUserConfig& config, const PreferenceField<Record> (&fields)[N]) {
  Record record;
  for (const auto& field : fields) {
    std::visit(
        [&](auto member) {
          auto& value = record.*member;
          // A colour is stored as text and has to be parsed; the other types are read from the
          // tree directly.
          if constexpr (std::is_same_v<std::decay_t<decltype(value)>, Colour>) {
            value = config.getColour(field.key).value_or(value);
          } else {
            config.getRoot().get(field.key, value);
          }
        },
        field.member);
  }
  return record;
}

// The type of the member picks the overload in store. A member of a new type needs one here as
// well.
void storeValue(ZYNUserConfig& config, std::string_view key, bool value) { config.setBool(key, value); }
void storeValue(ZYNUserConfig& config, std::string_view key, int value) { config.setInt(key, value); }
void storeValue(ZYNUserConfig& config, std::string_view key, double value) { config.setDouble(key, value); }
void storeValue(ZYNUserConfig& config, std::string_view key, const Colour& value) { config.setColour(key, value); }
void storeValue(ZYNUserConfig& config, std::string_view key, const std::string& value) { config.setString(key, value); }

// Hands on every field of the table, also one that still has its default, so that a later load
// finds it stored.
template <class Record, std::size_t N>
void store(ZYNUserConfig& config, const PreferenceField<Record> (&fields)[N], const Record& record) {
  for (const auto& field : fields) {
    std::visit([&](auto member) { storeValue(config, field.key, record.*member); }, field.member);
  }
}

}  // namespace

int defaultNumberOfThreads() {
  const std::string& threads = EnvironmentSetup::instance().getValue(EnvironmentSetup::numberOfThreads);
  // Unset gives 2; a text in which leadingInteger finds no number gives 0.
  return threads.empty() ? 2 : static_cast<int>(leadingInteger(threads).value_or(0));
}

// --- The file

ZYNUserConfig& ZYNUserConfig::instance() {
  // The owner is put together at the first call, which also reads the product configuration for
  // its name. HOME goes before USERPROFILE; with neither, the home directory is empty and
  // useHomeDirectory sets no file.
  static ZYNUserConfig config(
      {.configDirectory = EnvironmentSetup::instance().getValue(EnvironmentSetup::configDirectory),
       .homeDirectory = readEnvironment("HOME").value_or(readEnvironment("USERPROFILE").value_or("")),
       .product = productConfig().getName(),
       .userName = getUserName(),
       .userId = getUserID()});
  return config;
}

ZYNUserConfig::ZYNUserConfig(const Owner& owner) : root_(makeEmptyRoot()) {
  // Set apart from the user's file: units come from the configuration directory even when the
  // user's settings end up below the home directory.
  if (!owner.configDirectory.empty()) unitFile_ = joinPath(owner.configDirectory, "units.cfg");
  // Name and number together: user "guest" with number 1000 gets "guest1000.cfg".
  const std::string fileName = makeFileName(owner.userName) + std::to_string(owner.userId) + ".cfg";
  if (!tryConfigDirectory(owner, fileName)) useHomeDirectory(owner, fileName);
  // Has to come after the file was read, since it takes the list from the tree.
  loadRecentFiles();
}

bool ZYNUserConfig::tryConfigDirectory(const Owner& owner, const std::string& fileName) {
  const OSFile directory(owner.configDirectory);
  if (owner.configDirectory.empty() || !directory.isDirectory() || !directory.isWritable()) return false;
  const std::string path = joinPath(directory.getFullPath(), fileName);
  OSFile file(path);
  // Made before the check below, which needs a file whose owner it can look at. Each false from
  // here on sends the user to the home directory.
  if (!file.exists() && !file.create()) return false;
  if (!isTrusted(path, owner.userId)) return false;
  filePath_ = path;
  // The result does not matter: the file is chosen by now, and one that cannot be read does not
  // move the user elsewhere.
  readFile(path);
  return true;
}

void ZYNUserConfig::useHomeDirectory(const Owner& owner, const std::string& fileName) {
  // filePath_ then stays empty, and save answers false.
  if (owner.homeDirectory.empty()) return;
  std::string path = owner.homeDirectory;
  bool made = false;
  // The outer folder comes first because the inner one stands in it. The result is
  // home/zynconfig/product, and "made" tells about the last folder that had to be made.
  for (const std::string& name : {std::string("zynconfig"), makeFileName(owner.product)}) {
    path = joinPath(path, name);
    OSFile folder(path);
    if (!folder.exists()) made = folder.makeDirectory();
  }
  enum : unsigned { noFile = 1, newFolder = 3 };
  if (made) ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::information, newFolder, path.c_str());
  filePath_ = joinPath(path, fileName);
  if (readFile(filePath_)) return;
  ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::information, noFile);
  OSFile file(filePath_);
  // A file that exists but could not be read is left as it is.
  if (!file.exists()) file.create();
}

bool ZYNUserConfig::readFile(const std::string& path) {
  CompositeFile file = readCompositeFile(path, CompositeForm::text);
  // A root that is a single value cannot hold keys, so it counts as damaged too, and the tree
  // keeps the root it had.
  damaged_ = file.damaged || (file.root && !file.root->isComposite());
  if (file.root && file.root->isComposite()) root_ = std::move(file.root);
  return file.ok;
}

// What the tree does not hold stays beside the file under a name of its own.
bool ZYNUserConfig::keepDamagedFile() {
  if (!damaged_) return true;
  // The first copy ends in ".damaged", the next in ".damaged2", then ".damaged3", so that earlier
  // copies stay.
  std::string copy = filePath_ + ".damaged";
  for (int i = 2; OSFile(copy).exists(); ++i) copy = filePath_ + ".damaged" + std::to_string(i);
  // The mark goes only when the copy succeeded. Until then save is refused, and the next save
  // tries the copy again.
  damaged_ = !OSFile(filePath_).copyTo(copy, Existing::refuse);
  return !damaged_;
}

bool ZYNUserConfig::save() {
  // The order matters: writing replaces the file, so the damaged one has to be copied before.
  return !filePath_.empty() && keepDamagedFile() && writeCompositeFile(root_.get(), filePath_, CompositeForm::text);
}

bool ZYNUserConfig::reset() {
  // Units go with the old tree; the next question for one looks for them in the unit file again.
  root_ = makeEmptyRoot();
  return save();
}

// --- Single values

template <class T>
bool ZYNUserConfig::put(std::string_view key, const T& value) {
  // The empty text tests the key alone, so that a key which cannot stand in the file is not
  // created. An entry that exists skips the test.
  if (!root_->exists(key) && hasForm(key, "")) root_->create(key);
  return root_->set(key, value);
}

// The answer of put is dropped in these three; a key without a form was already reported by
// hasForm.
void ZYNUserConfig::setBool(std::string_view key, bool value) { put(key, value); }
void ZYNUserConfig::setInt(std::string_view key, int value) { put(key, value); }
void ZYNUserConfig::setDouble(std::string_view key, double value) { put(key, value); }

bool ZYNUserConfig::setString(std::string_view key, std::string_view value) {
  // The text is tested before put touches the tree, so a refused one leaves the former value in
  // place.
  return hasForm(key, value) && put(key, value);
}

void ZYNUserConfig::setColour(std::string_view key, const Colour& value) { setString(key, toText(value)); }

std::optional<Colour> ZYNUserConfig::getColour(std::string_view key) const {
  // A missing key is read as an empty text and so takes the same way as a text that is no colour.
  std::istringstream text(getString(key).value_or(""));
  text.imbue(std::locale::classic());
  Colour colour;
  return text >> colour ? std::optional(colour) : std::nullopt;
}

// --- Records

Preferences ZYNUserConfig::getPreferences() const { return load(*this, preferenceFields); }
// Getter and setter of a record share one table, so a new member needs a single entry there to be
// both loaded and stored.
void ZYNUserConfig::setPreferences(const Preferences& preferences) { store(*this, preferenceFields, preferences); }

SolverUpdatePreferences ZYNUserConfig::getSolverUpdatePreferences() const { return load(*this, solverUpdateFields); }
void ZYNUserConfig::setSolverUpdatePreferences(const SolverUpdatePreferences& preferences) {
  store(*this, solverUpdateFields, preferences);
}

DBPreferences ZYNUserConfig::getDrawingBoardPreferences() const { return load(*this, drawingBoardFields); }
void ZYNUserConfig::setDrawingBoardPreferences(const DBPreferences& preferences) {
  store(*this, drawingBoardFields, preferences);
}

AnalyzePreferences ZYNUserConfig::getAnalyzePreferences() const { return load(*this, analyzeFields); }
void ZYNUserConfig::setAnalyzePreferences(const AnalyzePreferences& preferences) {
  store(*this, analyzeFields, preferences);
}

CCPreferences ZYNUserConfig::getCCPreferences() const { return load(*this, solverRunFields); }
void ZYNUserConfig::setCCPreferences(const CCPreferences& preferences) { store(*this, solverRunFields, preferences); }

TemplatePreferences ZYNUserConfig::getTemplate() const { return load(*this, templateFields); }
void ZYNUserConfig::setTemplate(const TemplatePreferences& chosen) { store(*this, templateFields, chosen); }

SummaryPreferences ZYNUserConfig::getSummaryPreferences(const std::map<std::string, bool>& items) const {
  SummaryPreferences preferences = getDefaultSummaryPreferences(items);
  // Asks only for the names among the defaults; other items stored under the prefix are not
  // returned.
  for (auto& [name, on] : preferences.items) {
    const std::string key = makeKey("SummaryPreferences", name);
    if (key != toleranceKey) on = getBool(key).value_or(on);
  }
  preferences.DekeypointingTolerance = getDekeypointingTolerance();
  return preferences;
}

void ZYNUserConfig::setSummaryPreferences(const SummaryPreferences& preferences) {
  for (const auto& [name, on] : preferences.items) {
    const std::string key = makeKey("SummaryPreferences", name);
    // An empty name would make the key "SummaryPreferences.", with nothing after the dot.
    if (!name.empty() && key != toleranceKey) setBool(key, on);
  }
  setDouble(toleranceKey, preferences.DekeypointingTolerance);
}

double ZYNUserConfig::getDekeypointingTolerance() const {
  // Without a stored value the initial value of a fresh record counts, so the default is kept in
  // one place.
  return getDouble(toleranceKey).value_or(SummaryPreferences().DekeypointingTolerance);
}

void ZYNUserConfig::getProjectFilter(ProjectFilter& filter) const {
  // The stored name counts only while its switch is on; otherwise the caller's filter stays as it
  // came.
  if (getBool("ProjectFilter.useUserName").value_or(false))
    filter.userName = getString("ProjectFilter.userName").value_or(filter.userName);
}

void ZYNUserConfig::setProjectFilter(const ProjectFilter& filter) {
  const bool hasName = !filter.userName.empty();
  // An empty name is not stored: the switch goes off, and the old name stays in the tree, where
  // getProjectFilter passes over it.
  const bool isTaken = !hasName || setString("ProjectFilter.userName", filter.userName);
  if (isTaken) setBool("ProjectFilter.useUserName", hasName);  // or a refused name would switch an old one on
}

// --- Units

std::string_view unitCategoryKeywords(int category) {
  // The position of a keyword is its category number: 0 is LENGTH, 4 is TEMPERATURE, 70 is NOISE.
  // getUnitCategoryOfSlot counts by the same positions, so a keyword put in between would shift
  // the categories of all that follow.
  static constexpr std::string_view keywords[] = {"LENGTH",
                                                  "MASS",
                                                  "TIME",
                                                  "ANGLE",
                                                  "TEMPERATURE",
                                                  "POWER",
                                                  "POWERA",
                                                  "POWERV",
                                                  "AREA",
                                                  "VOLUME",
                                                  "VELOCITY",
                                                  "VOLRATE",
                                                  "FORCE",
                                                  "PRESSURE",
                                                  "MDOT",
                                                  "MDOTA",
                                                  "DVISC",
                                                  "DENSITY",
                                                  "COND",
                                                  "HTC",
                                                  "CP",
                                                  "ENERGY",
                                                  "EXPAND",
                                                  "STEFAN",
                                                  "DIFF",
                                                  "ANGVEL",
                                                  "DKDT",
                                                  "DVISDT",
                                                  "RESIST",
                                                  "ACCEL",
                                                  "SPENERGY",
                                                  "SPDISP",
                                                  "RTIME",
                                                  "POWERDISS",
                                                  "HTCA",
                                                  "RHTC",
                                                  "PCOEFF",
                                                  "FORCEV",
                                                  "POWERDISSA",
                                                  "POWERDISSV",
                                                  "MDOTV",
                                                  "DELTAT",
                                                  "RLENGTH",
                                                  "DIMENSIONLESS",
                                                  "CONCENTRATION",
                                                  "PCOEFFVOL",
                                                  "PCOEFFAREA",
                                                  "TCOEFFVOL",
                                                  "FREQUENCY",
                                                  "ECONDUCT",
                                                  "MCONDUCT",
                                                  "VOLTAGE",
                                                  "IMPEDANCE",
                                                  "INDUCTANCE",
                                                  "CAPACITANCE",
                                                  "EFIELD",
                                                  "HFIELD",
                                                  "CURRENT",
                                                  "LENGTHTIME",
                                                  "ELECRESISTIVITY",
                                                  "ELECRESISTIVITYCOEFF",
                                                  "THICKNESS",
                                                  "THERMALCAPACITANCE",
                                                  "TEMPERATUREL",
                                                  "VOLRATEOVERPOWER",
                                                  "SPECEXTCOEFF",
                                                  "TIMESOLAR",
                                                  "CURRENTA",
                                                  "CURRENTV",
                                                  "ELECRESAREA",
                                                  "NOISE"};
  // Stops a keyword that is added or taken out without a change to the range tested below.
  static_assert(std::size(keywords) == 71);
  // Outside 0 to 70 the answer is empty, which getCategoryUnit turns into 0 and setCategoryUnit
  // ignores.
  return category >= 0 && category < 71 ? keywords[category] : std::string_view();
}

void ZYNUserConfig::loadUnits() {
  // Units that are in the tree, from the user's own file or an earlier call, go before the unit
  // file, which is then not read.
  if (root_->exists("Units")) return;
  if (unitFile_.empty()) {
    constexpr unsigned noVariable = 3;
    ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, noVariable, "ZYNPRODUCTCONFIG");
    return;
  }
  // A failure is remembered: the file is tried once, while the message below comes with each call.
  if (!unitsMissing_) {
    CompositeFile file = readCompositeFile(unitFile_, CompositeForm::text);
    // The root is hung into the tree under its own name, so it has to be "Units" for the test at
    // the top and the keys of getUnit to find it.
    unitsMissing_ = !file.ok || !file.root || !file.root->isComposite() || file.root->getName() != "Units";
    // The cast rests on root_ being a composite, which makeEmptyRoot and readFile see to.
    if (!unitsMissing_) static_cast<COComposite&>(*root_).addChild(std::move(file.root));
  }
  constexpr unsigned noFile = 7;
  if (unitsMissing_)
    ModelMessageSink::post(ModelMessageSink::configuration, ModelMessageSink::error, noFile, "Unit config file");
}

int ZYNUserConfig::getUnit(std::string_view keyword) {
  loadUnits();
  // A keyword without an entry gives 0.
  return getInt(makeKey("Units", keyword)).value_or(0);
}

void ZYNUserConfig::setUnit(std::string_view keyword, int unit) {
  // Has to come first: setting a value would create "Units" with this one entry, and loadUnits
  // would then take the units for loaded.
  loadUnits();
  setInt(makeKey("Units", keyword), unit);
}

int ZYNUserConfig::getCategoryUnit(int category) {
  const std::string_view keyword = unitCategoryKeywords(category);
  return keyword.empty() ? 0 : getUnit(keyword);
}

void ZYNUserConfig::setCategoryUnit(int category, int unit) {
  const std::string_view keyword = unitCategoryKeywords(category);
  if (!keyword.empty()) setUnit(keyword, unit);
}

int getUnitCategoryOfSlot(std::size_t slot) {
  constexpr int none = -1;
  // Slots and categories agree up to 36, then part: slot 37 is category 41, slot 38 is 40, slot 39
  // is 37, and slot 54 has none. The size comes from UnitSettings, and an entry left out at the
  // end would be 0, which is LENGTH and not "none".
  constexpr std::array<signed char, std::tuple_size_v<UnitSettings>> categories = {
      0,  1,  2,  3,  4,  5,  6,  7,  8,    9,  10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22,
      23, 24, 25, 26, 27, 28, 29, 30, 31,   32, 33, 34, 35, 36, 41, 40, 37, 38, 39, 42, 43, 44, 45,
      46, 47, 48, 49, 50, 51, 52, 53, none, 55, 56, 57, 58, 59, 60, 61, 62, 64, 65, 67, 68, 69, 63};
  return slot < categories.size() ? categories[slot] : none;
}

void getConfiguredUnits(ZYNUserConfig& config, UnitSettings& units) {
  for (std::size_t slot = 0; slot < units.size(); ++slot) {
    const int category = getUnitCategoryOfSlot(slot);
    // A slot without a category keeps what the caller had in it; the others are overwritten, with
    // 0 where no unit is known.
    if (category >= 0) units[slot] = static_cast<std::uint32_t>(config.getCategoryUnit(category));
  }
}

// --- Windows

std::optional<std::string_view> ZYNUserConfig::getWindowKey(std::string_view partOfTitle) {
  static constexpr std::string_view windows[][2] = {{"Project Manager", "ProjectManager"},
                                                    {"Drawing Board", "DrawingBoard"},
                                                    {"Visualization", "Visualization"},
                                                    {"Tables", "Tables"},
                                                    {"Profiles", "Profiles"},
                                                    {"ZYN/MCAD", "MCAD"}};
  for (const auto& [title, key] : windows) {
    // The given text is looked for in the title, not the other way round, and the first hit
    // counts: "Draw" finds the drawing board, while "Pro" finds the project manager before the
    // profiles.
    if (title.find(partOfTitle) != title.npos) return key;
  }
  return std::nullopt;
}

void ZYNUserConfig::getWindowPosition(std::string_view window, int& x, int& y) const {
  const std::optional<int> left = getInt("ProjectManager.Position.x"), width = getInt("ProjectManager.Size.x");
  constexpr int besideUnknownManager = 314;
  // Other windows start at the right edge of the project manager: with x 100 and width 300 that is
  // 400. If one of the two is missing it counts as 0; if both are, the fixed number is used.
  const int beside = left || width ? left.value_or(0) + width.value_or(0) : besideUnknownManager;
  x = getInt(makeKey(window, "Position.x")).value_or(window == "ProjectManager" ? 0 : beside);
  y = getInt(makeKey(window, "Position.y")).value_or(0);
}

void ZYNUserConfig::setWindowPosition(std::string_view window, int x, int y) {
  // Without a name the keys would begin with a dot.
  if (window.empty()) return;
  setInt(makeKey(window, "Position.x"), x);
  setInt(makeKey(window, "Position.y"), y);
}

bool ZYNUserConfig::getWindowSize(std::string_view window, int& width, int& height) const {
  std::optional<int> storedWidth = getInt(makeKey(window, "Size.x"));
  const std::optional<int> storedHeight = getInt(makeKey(window, "Size.y"));
  // Only the width has a default here. Until a height is stored the answer stays false, though the
  // width is already filled in.
  if (!storedWidth && window == "ProjectManager") storedWidth = 300;
  // What is not stored leaves the caller's value, so he can pass his defaults in.
  width = storedWidth.value_or(width);
  height = storedHeight.value_or(height);
  return storedWidth && storedHeight;
}

void ZYNUserConfig::setWindowSize(std::string_view window, int width, int height) {
  if (window.empty()) return;
  setInt(makeKey(window, "Size.x"), width);
  setInt(makeKey(window, "Size.y"), height);
}

bool ZYNUserConfig::isWindowOpen(std::string_view window) const {
  // A window about which nothing is stored counts as closed.
  return getBool(makeKey(window, "Open")).value_or(false);
}

void ZYNUserConfig::setWindowOpen(std::string_view window, bool open) {
  if (!window.empty()) setBool(makeKey(window, "Open"), open);
}

// --- Directories and recent projects

DirectoryPreferences ZYNUserConfig::getDirectories() const { return load(*this, directoryFields); }

void ZYNUserConfig::setDirectories(const DirectoryPreferences& directories) {
  for (const auto& field : directoryFields) {
    // std::get throws if the entry holds another type, so each entry of directoryFields has to
    // name a string member.
    const std::string& directory = directories.*std::get<std::string DirectoryPreferences::*>(field.member);
    // An empty directory means "leave it": the stored one is kept.
    if (!directory.empty()) setString(field.key, directory);
  }
}

std::string ZYNUserConfig::getNamedDirectory(std::string_view name) const {
  const std::optional<std::string> stored = getString(makeKey("Directories", name));
  // What is stored is returned without a look at the disk, unlike in getDataDirectory.
  return stored ? *stored : getCurrentDirectory();
}

void ZYNUserConfig::setNamedDirectory(std::string_view name, std::string_view directory) {
  if (!name.empty()) setString(makeKey("Directories", name), directory);
}

std::optional<std::string> ZYNUserConfig::getDataDirectory() const {
  const std::optional<std::string> stored = getString("Preferences.DataDirectory");
  // A stored directory that is gone is passed over, and ZYNUSERDIR gets its turn before the
  // central directory.
  if (stored && OSFile(*stored).isDirectory()) return stored;
  const OSFile ofUser(readEnvironment("ZYNUSERDIR").value_or(""));
  if (ofUser.isDirectory()) return joinDirectoryPath(ofUser.getFullPath(), "");
  constexpr unsigned badVariable = 1;
  ModelMessageSink::post(ModelMessageSink::configuration, ModelMessageSink::error, badVariable,
                         "Invalid ZYNUSERDIR defaulting to ZYNCENTRALDIR");
  return getCentralDirectory();
}

void ZYNUserConfig::loadRecentFiles() {
  // The limit comes first because it bounds the loop below; entries with higher numbers are not
  // read.
  maxRecentFiles_ = std::clamp(getInt("GUI.MaxRecentFiles").value_or(maxRecentFiles_), 0, mostRecentFiles);
  for (int i = 0; i < maxRecentFiles_; ++i) {
    const std::string number = std::to_string(i);
    // A missing number is skipped and the list closes up: files 0 and 2 become the first and
    // second.
    if (const auto file = getString("GUI.RecentFile" + number))
      recentFiles_.push_back({*file, getString("GUI.RecentSolutionDirectory" + number).value_or("")});
  }
}

void ZYNUserConfig::storeRecentFiles() {
  // The old entries go first, since the list may have become shorter or an entry may have lost its
  // solution directory. The cast also gives null when there is no "GUI" yet.
  if (auto* const gui = dynamic_cast<COComposite*>(root_->find("GUI"))) {
    // Collected first and removed afterwards, so that the children do not change while the loop
    // walks over them.
    std::vector<const COItem*> old;
    for (const auto& item : gui->children()) {
      const std::string_view name = item->getName();
      // Cuts the digits off the end: "RecentFile12" becomes "RecentFile". A name without digits
      // equals its own rest and is kept, as "MaxRecentFiles" is.
      const std::string_view list = name.substr(0, name.find_last_not_of("0123456789") + 1);
      if (list != name && (list == "RecentFile" || list == "RecentSolutionDirectory")) old.push_back(item.get());
    }
    for (const COItem* const item : old) gui->removeChild(*item);
  }
  for (std::size_t i = 0; i < recentFiles_.size(); ++i) {
    const auto& [file, solutionDirectory] = recentFiles_[i];
    setString("GUI.RecentFile" + std::to_string(i), file);
    // No key for an empty directory; loadRecentFiles reads the gap as empty again.
    if (!solutionDirectory.empty()) setString("GUI.RecentSolutionDirectory" + std::to_string(i), solutionDirectory);
  }
}

std::vector<std::string> ZYNUserConfig::getRecentFiles() const {
  std::vector<std::string> files;
  for (const RecentProject& project : recentFiles_) files.push_back(project.file);
  return files;
}

void ZYNUserConfig::addRecentFile(std::string file, std::string solutionDirectory) {
  // Both texts are tested before anything changes, so a refused one leaves the list and the file
  // as they are. Number 0 stands for whichever number the entry gets later.
  if (!hasForm("GUI.RecentFile0", file) || !hasForm("GUI.RecentSolutionDirectory0", solutionDirectory)) return;
  // The same pair moves to the front instead of standing there twice; the same file with another
  // solution directory is an entry of its own.
  std::erase(recentFiles_, RecentProject{file, solutionDirectory});
  recentFiles_.push_front({file, solutionDirectory});
  // One removal is enough, as the list kept to the limit before. With a limit of 0 it is the new
  // entry itself that goes.
  if (recentFiles_.size() > static_cast<std::size_t>(maxRecentFiles_)) recentFiles_.pop_back();
  storeRecentFiles();
  save();
}

void ZYNUserConfig::setMaxRecentFiles(int count) {
  // A count out of range changes nothing, neither the limit nor the list.
  if (count < 0 || count > mostRecentFiles) return;
  maxRecentFiles_ = count;
  // Cuts at the back, where the oldest projects are. The file follows with the next save.
  if (recentFiles_.size() > static_cast<std::size_t>(count)) recentFiles_.resize(static_cast<std::size_t>(count));
  setInt("GUI.MaxRecentFiles", count);
  storeRecentFiles();
}
