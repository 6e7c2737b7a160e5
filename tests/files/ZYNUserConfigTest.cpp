/*
 * Checks the user's settings from the choice of their file through reading, changing and saving to
 * what a later start finds. Each test shapes the owner and the files on the disk first, then makes
 * a configuration with start(), which stands for a new start of the program. Values are reached by
 * keys such as "Preferences.CoordType", which name a composite and an attribute in it, or by
 * functions for a whole group. Messages pile up in the fixture until takeMessages() fetches them,
 * so a test drops those of the start before it checks later ones.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "files/CompositeFile.h"
#include "files/Paths.h"
#include "files/ZYNUserConfig.h"
#include "support/EnvironmentVariable.h"
#include "support/ModelMessages.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"
#include "zynssv/ZYNSerial.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A user called Ada, whose preferences stand in the home folder unless the installation lets her write in its own.
struct Ada : testing::Test {
  // Uses the owner as it is at this moment, so changes to it have to come before the call.
  ZYNUserConfig start() { return ZYNUserConfig(owner); }
  std::string fileName(const std::string& user = "ada") const { return user + std::to_string(getUserID()) + ".cfg"; }
  std::vector<unsigned> takeMessages() {
    std::vector<unsigned> numbers;
    // Emptying the collection lets the next call see only what was reported since.
    for (const ModelMessage& message : std::exchange(messages.all, {})) numbers.push_back(message.number);
    return numbers;
  }

  // The members below are initialised from this one in the order in which they stand, so it must
  // stay the first.
  TemporaryDirectory folder;
  std::filesystem::path home = folder.path / "home", config = folder.path / "config";
  std::filesystem::path file = home / "zynconfig" / "Quorvane" / fileName();
  // The first member, the installation's folder, is empty, so the settings go below the home
  // folder unless a test fills it in.
  ZYNUserConfig::Owner owner{{}, home, "Quorvane", "ada", getUserID()};
  ModelMessages messages;

  void SetUp() override {
    std::filesystem::create_directory(home);
    std::filesystem::create_directory(config);
  }
};

}  // namespace

TEST_F(Ada, FindsWhatAnEarlierStartHasSaved) {
  {
    ZYNUserConfig first = start();
    // A first start without a file reports two messages; the second start, which finds the file,
    // reports none.
    EXPECT_THAT(takeMessages(), ElementsAre(3, 1));
    EXPECT_EQ(first.getFilePath(), file);
    first.setInt("Preferences.CoordType", 0);
    first.setString("Later.Version", "two words");
    EXPECT_TRUE(first.save());
  }
  ZYNUserConfig second = start();
  EXPECT_THAT(takeMessages(), IsEmpty());
  EXPECT_EQ(second.getPreferences().CoordType, 0);
  second.setBool("Preferences.ViewStagger", false);
  EXPECT_TRUE(second.save());
  // ViewStagger was set after Later.Version but joins its own composite. Text with a blank is
  // quoted.
  EXPECT_EQ(readTextFile(file),
            R"(Composite UserConfig
{
  Composite Preferences
  {
    Attribute CoordType 0
    Attribute ViewStagger False
  }
  Composite Later
  {
    Attribute Version "two words"
  }
}
)");
  EXPECT_TRUE(second.reset());
  // The reset must reach the file too, or this new start would find the 0 saved before.
  EXPECT_EQ(start().getInt("Preferences.CoordType"), std::nullopt);
}

TEST_F(Ada, KeepsADamagedFileBesideTheNewOne) {
  start();
  // The first text lacks the two closing braces. The second closes one level too many after GUI
  // and then goes on.
  const std::string missing = "Composite UserConfig\n{\nComposite GUI\n{\nAttribute MaxRecentFiles 7\n\n",
                    tooMany = missing + "}\n}\n}\nComposite Units\n{\n}\n}\n";
  for (const std::string& text : {missing, tooMany, std::string("Attribute CoordType 0\n")}) {
    writeTextFile(file, text);
    ZYNUserConfig config = start();
    // What can be read of a damaged file is still used. The third text has no composite around it
    // and yields nothing.
    EXPECT_EQ(config.getInt("GUI.MaxRecentFiles").has_value(), text.starts_with("Composite"));
    config.setInt("Preferences.CoordType", 2);
    EXPECT_TRUE(config.save());
    // A second save must not set aside the file that the first has just written, which is why
    // there is no fourth damaged file below.
    EXPECT_TRUE(config.save());
    EXPECT_EQ(start().getPreferences().CoordType, 2);
  }
  // Each damaged file is kept unchanged under the next free number, where the first one has none.
  EXPECT_EQ(readTextFile(file.string() + ".damaged"), missing);
  EXPECT_EQ(readTextFile(file.string() + ".damaged2"), tooMany);
  EXPECT_EQ(readTextFile(file.string() + ".damaged3"), "Attribute CoordType 0\n");
  EXPECT_FALSE(std::filesystem::exists(file.string() + ".damaged4"));
}

TEST_F(Ada, UsesTheInstallationsFolderWhereItCanBeTrusted) {
  owner.configDirectory = config;
  EXPECT_EQ(start().getFilePath(), config / fileName());
  EXPECT_THAT(takeMessages(), IsEmpty());

  std::filesystem::remove(config / fileName());
  writeTextFile(folder.path / "planted", "Composite UserConfig\n{\n}\n");
  // The target is a well-formed file, so it is the link itself that sends the settings back to the
  // home folder.
  std::filesystem::create_symlink(folder.path / "planted", config / fileName());
  EXPECT_EQ(start().getFilePath(), file);
  owner.configDirectory = folder.path / "missing";
  EXPECT_EQ(start().getFilePath(), file);

  // Each stop and slash becomes an underscore, so "../ada" gives "___ada" and ".." gives "__". The
  // names cannot lead out of the folder.
  owner.userName = "../ada";
  owner.product = "..";
  EXPECT_EQ(start().getFilePath(), home / "zynconfig" / "__" / fileName("___ada"));
}

TEST_F(Ada, WorksInMemoryWithoutAPlace) {
  // With neither an installation's folder nor a home there is no file. Values can be set and read
  // back, but saving fails.
  owner.homeDirectory.clear();
  ZYNUserConfig config = start();
  config.setPreferences({.CoordType = 3});
  EXPECT_EQ(config.getPreferences().CoordType, 3);
  EXPECT_FALSE(config.save());
}

TEST_F(Ada, ReadsDefaultsWithoutStoringThem) {
  ZYNUserConfig config = start();
  EXPECT_EQ(config.getPreferences().NumberOfThreads, 2);
  EXPECT_EQ(config.getSolverUpdatePreferences().MaxZoomInCells, 10000);
  EXPECT_EQ(config.getDrawingBoardPreferences().TopBackgroundColor, Colour(0.84, 0.84, 0.84));
  EXPECT_EQ(config.getAnalyzePreferences().OutputSnapshotHeight, 480);
  EXPECT_EQ(config.getCCPreferences().SolverAtATime, -1);
  EXPECT_EQ(config.getTemplate().TemplateName, "");
  EXPECT_EQ(config.getDirectories().CsvDirectory, "");
  // The items passed in serve as defaults and also tell which names are asked for.
  EXPECT_EQ(config.getSummaryPreferences({{"A", true}, {"B", false}}).items.at("A"), true);
  EXPECT_EQ(config.getDekeypointingTolerance(), 0.1);
  // A default that was stored would stay in the user's file even if the program's default changed
  // later.
  EXPECT_EQ(config.getRoot().getChildCount(), 0);

  // The size before the unit of the snap, and sixteen digits.
  config.setDrawingBoardPreferences({});
  const COItem& board = *config.getRoot().find("DBPreferences");
  EXPECT_EQ(board.getChild(1)->getName(), "SnapSize");
  EXPECT_EQ(board.getChild(2)->getName(), "SnapUnit");
  // The digits count from the first that is not zero: the 2 and fifteen zeros after it.
  EXPECT_EQ(config.getString("DBPreferences.SnapSize"), "0.02000000000000000");
  EXPECT_EQ(config.getString("DBPreferences.TopBackgroundColor"), "0.84 0.84 0.84");
  EXPECT_EQ(config.getString("DBPreferences.DisplaySolarVector"), "False");
  // One number of three is readable here. The colour falls back to its default as a whole and does
  // not mix in the 0.5.
  config.setString("DBPreferences.TopBackgroundColor", "0.5 red");
  EXPECT_EQ(config.getDrawingBoardPreferences().TopBackgroundColor, Colour(0.84, 0.84, 0.84));
}

TEST_F(Ada, RefusesWhatTheFileCannotHold) {
  ZYNUserConfig config = start();
  takeMessages();
  config.setNamedDirectory("Import", "/data");
  // Text with both blanks and quotes is refused, as a value and as a name. The earlier value
  // stays.
  config.setNamedDirectory("Import", "/a \"b\" c");
  config.setNamedDirectory("two \"words\"", "/data");
  EXPECT_THAT(takeMessages(), ElementsAre(7, 7));
  // Empty names are ignored without a message, as the next fetch shows, which finds only that of
  // the filter.
  config.setNamedDirectory("", "/data");
  config.setWindowOpen("", true);
  config.setSummaryPreferences({{{"", true}, {"DekeypointingTolerance", true}, {"Power", true}}, 0.25});
  EXPECT_EQ(config.getNamedDirectory("Import"), "/data");
  EXPECT_EQ(config.getNamedDirectory("Export"), getCurrentDirectory());
  EXPECT_EQ(config.getDekeypointingTolerance(), 0.25);
  EXPECT_TRUE(config.getSummaryPreferences({{"Power", false}}).items.at("Power"));
  // These are the tolerance and Power. The item called DekeypointingTolerance is left out, since
  // it would take the place of the tolerance itself.
  EXPECT_EQ(config.getRoot().find("SummaryPreferences")->getChildCount(), 2);

  ProjectFilter filter, shown;
  filter.userName = "ada";
  config.setProjectFilter(filter);
  config.setProjectFilter({});
  // The refused name must not bring back "ada", which the empty filter before has switched off.
  filter.userName = "\"ada\" \"eve\"";
  config.setProjectFilter(filter);
  EXPECT_THAT(takeMessages(), ElementsAre(7));
  config.getProjectFilter(shown);
  EXPECT_EQ(shown.userName, "");  // the old filter stays off
  EXPECT_TRUE(config.save());
}

TEST_F(Ada, KeepsSummaryItemsWithStopsInTheirNames) {
  // A stop also separates the parts of a key, so these names would be split if they were used as
  // keys unchanged.
  const std::map<std::string, bool> items{{"Max. temp.", true}, {"Min. temp", true}, {"Flow..", true}};
  ZYNUserConfig config = start();
  config.setSummaryPreferences({items, 0.25});
  EXPECT_TRUE(config.save());
  auto off = items;
  // With every default false, a true can only come from the saved file.
  for (auto& [name, on] : off) on = false;
  EXPECT_EQ(start().getSummaryPreferences(off).items, config.getSummaryPreferences(items).items);
  EXPECT_TRUE(start().getSummaryPreferences(off).items.at("Max. temp."));
}

TEST_F(Ada, KeepsTheInstallationsUnitsWhenOneChanges) {
  writeTextFile(config / "units.cfg",
                "Composite Units\n{\nAttribute LENGTH 3\nAttribute DELTAT 1\nAttribute MASS 2\n}\n");
  owner.configDirectory = config;
  ZYNUserConfig settings = start();
  // Changing one unit takes the installation's others along into the user's settings. That is why
  // LENGTH is still 3 after units.cfg is removed.
  settings.setUnit("MASS", 1);
  EXPECT_EQ(settings.getUnit("LENGTH"), 3);
  EXPECT_EQ(settings.getCategoryUnit(1), 1);
  EXPECT_EQ(settings.getCategoryUnit(71), 0);
  settings.setCategoryUnit(63, 2);
  settings.setCategoryUnit(71, 2);
  UnitSettings units{};
  // Nothing is configured for this entry, so the caller's 9 has to stay.
  units[54] = 9;
  getConfiguredUnits(settings, units);
  EXPECT_EQ(units[0], 3u);
  EXPECT_EQ(units[37], 1u);
  EXPECT_EQ(units[54], 9u);
  EXPECT_EQ(units[68], 2u);
  settings.save();
  std::filesystem::remove(config / "units.cfg");
  EXPECT_EQ(start().getUnit("LENGTH"), 3);
  EXPECT_THAT(takeMessages(), IsEmpty());
}

TEST_F(Ada, ReportsMissingUnitsAtEveryLookup) {
  ZYNUserConfig withoutDirectory = start();
  takeMessages();
  EXPECT_EQ(withoutDirectory.getUnit("LENGTH"), 0);
  // Without an installation's folder the lookup reports 3; with a file that lacks the Units
  // composite it reports 7, each time anew. The unit is 0 in both cases.
  EXPECT_THAT(takeMessages(), ElementsAre(3));
  owner.configDirectory = config;
  writeTextFile(config / "units.cfg", "Composite Others\n{\nAttribute LENGTH 3\n}\n");
  ZYNUserConfig withOthers = start();
  EXPECT_EQ(withOthers.getUnit("LENGTH"), 0);
  EXPECT_EQ(withOthers.getUnit("LENGTH"), 0);
  EXPECT_THAT(takeMessages(), ElementsAre(7, 7));
  // The 0 given for a missing unit is not stored, so a units file that appears later can still
  // count.
  EXPECT_EQ(withOthers.getRoot().getChildCount(), 0);
}

TEST_F(Ada, RemembersRecentProjectsUpToTheirNumber) {
  using Files = std::vector<std::string>;
  ZYNUserConfig config = start();
  config.setMaxRecentFiles(21);
  config.setMaxRecentFiles(-1);
  config.setMaxRecentFiles(3);
  config.addRecentFile("a", "");
  config.addRecentFile("b", "solved");
  // A known project moves to the front instead of being listed twice.
  config.addRecentFile("a", "");
  EXPECT_EQ(config.getRecentFiles(), (Files{"a", "b"}));
  // File and solution directory together identify an entry, so this is a second one for "a". With
  // c the list would have four, and the oldest, b, drops out.
  config.addRecentFile("a", "other");
  config.addRecentFile("c", "");
  // The new start finds the list without a call of save(), so adding a project has already written
  // it.
  EXPECT_THAT(start().getRecentEntries(),
              ElementsAre(RecentProject{"c", ""}, RecentProject{"a", "other"}, RecentProject{"a", ""}));

  // The arguments come from the list that is being changed. The oldest entry has to reach the
  // front intact.
  config.addRecentFile(config.getRecentEntries().back().file, config.getRecentEntries().back().solutionDirectory);
  EXPECT_EQ(config.getRecentFiles(), (Files{"a", "c", "a"}));
  // This key begins like those of the entries, RecentFile0 and so on, but must survive when the
  // list is rewritten.
  config.setString("GUI.RecentFileFilter", "all");
  config.addRecentFile("c", "");
  EXPECT_EQ(config.getString("GUI.RecentFileFilter"), "all");

  // Lowering the number drops the older entries for good; raising it again does not bring them
  // back.
  config.setMaxRecentFiles(1);
  config.setMaxRecentFiles(5);
  config.save();
  EXPECT_EQ(start().getRecentFiles(), Files{"c"});

  // The huge number must not set the effort of reading, and the gap at RecentFile1 must not end
  // the list.
  writeTextFile(file,
                "Composite UserConfig\n{\nComposite GUI\n{\nAttribute MaxRecentFiles 2000000000\n"
                "Attribute RecentFile0 x\nAttribute RecentFile2 y\n}\n}\n");
  EXPECT_EQ(start().getRecentFiles(), (Files{"x", "y"}));
}

TEST_F(Ada, PutsWindowsBesideTheProjectManager) {
  ZYNUserConfig config = start();
  int x = 0, y = 7, width = 11, height = 12;
  config.getWindowPosition("Tables", x, y);
  EXPECT_EQ(std::pair(x, y), std::pair(314, 0));
  config.getWindowPosition("ProjectManager", x, y);
  EXPECT_EQ(std::pair(x, y), std::pair(0, 0));
  // No size is stored, so the result is false. The width still gets a default, while the height
  // keeps the caller's 12.
  EXPECT_FALSE(config.getWindowSize("ProjectManager", width, height));
  EXPECT_EQ(std::pair(width, height), std::pair(300, 12));

  config.setWindowPosition("ProjectManager", 20, 5);
  config.setWindowSize("ProjectManager", 300, 400);
  config.getWindowPosition("Tables", x, y);
  // The window starts at the right edge of the project manager, 20 + 300 = 320. Its y of 5 is not
  // taken over.
  EXPECT_EQ(std::pair(x, y), std::pair(320, 0));
  EXPECT_TRUE(config.getWindowSize("ProjectManager", width, height));
  EXPECT_FALSE(config.isWindowOpen("Tables"));
  config.setWindowOpen("Tables", true);
  EXPECT_TRUE(config.isWindowOpen("Tables"));

  // The text has to be a part of the key, not the other way round, so a longer title finds
  // nothing. The empty text is a part of every key and gives the project manager.
  const std::pair<const char*, std::optional<std::string_view>> titles[] = {
      {"Board", "DrawingBoard"}, {"les", "Tables"}, {"", "ProjectManager"}, {"Drawing Board window", std::nullopt}};
  for (const auto& [part, key] : titles) EXPECT_EQ(ZYNUserConfig::getWindowKey(part), key);
}

TEST_F(Ada, HasADataDirectoryOfHerOwnOrTheCentralOne) {
  const EnvironmentVariable central("ZYNCENTRALDIR", config.string());
  ZYNUserConfig settings = start();
  takeMessages();
  {
    const EnvironmentVariable none("ZYNUSERDIR", std::nullopt);
    EXPECT_EQ(settings.getDataDirectory(), config.string() + "/");
    // Falling back to the central directory is reported.
    EXPECT_THAT(takeMessages(), ElementsAre(1));
  }
  const EnvironmentVariable own("ZYNUSERDIR", home.string());
  EXPECT_EQ(settings.getDataDirectory(), home.string() + "/");
  // A directory that was set goes before the variable, and is returned as given, without a slash
  // added.
  settings.setDataDirectory(folder.path.string());
  EXPECT_EQ(settings.getDataDirectory(), folder.path);
}

TEST_F(Ada, FindsAnObjectsFileInTheDataDirectory) {
  // The functions below are not given the fixture's owner, so the variables must point into the
  // temporary folder before the shared instance is first used.
  const EnvironmentVariable installation("ZYNPRODUCTCONFIG", std::nullopt), atHome("HOME", home.string()),
      own("ZYNUSERDIR", std::nullopt), central("ZYNCENTRALDIR", config.string());
  const EntityRecord fan{{{1, 2, 3, 0xab}}, "Fan 1-b"};
  const std::string name = "Fan_1_b.000000010000000200000003000000ab";
  EXPECT_EQ(makeDataFilePath(fan), config / name);
  ZYNUserConfig::instance().setDataDirectory(home.string());
  EXPECT_EQ(makeDataFilePath(fan), home / name);
  EXPECT_EQ(getDataOrCentralDirectory(), home);
}
