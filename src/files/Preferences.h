// What the application remembers of each user: records with their defaults, and for each a table of the keys under
// which the user's file holds them, in the order of writing.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <variant>

#include "base/Colour.h"

// Ties a key of the file to a member of a record. Code that reads or writes can walk a table and
// visit the variant, without knowing the records' members by name.
template <class Record>
struct PreferenceField {
  // Users' files hold this text, so a changed key no longer finds what was stored under the old
  // one; the member itself can be renamed freely. It is only a view, and the tables give it
  // literals, which live as long as the program.
  std::string_view key;
  // The alternative that is held tells the type of the value. A setting of another type needs a
  // new alternative here, and every visitor has to handle it.
  std::variant<int Record::*, bool Record::*, double Record::*, std::string Record::*, Colour Record::*> member;
};

int defaultNumberOfThreads();  // what "ZYN_NUMBER_OF_THREADS" says, else 2

// A new setting needs a member here and a row in the table below; without the row, nothing that
// walks the table comes to it.
struct Preferences {
  int CoordType = 1;
  bool ViewStagger = true;
  bool UseParallelSolver = true;
  // Evaluated anew for each record made with its defaults, not once for the program.
  int NumberOfThreads = defaultNumberOfThreads();
  bool AnalysisGeom = false;
  bool SelectItemOnCreation = false;
  bool SelectNeighbourItemOnDeletion = false;
  bool AutoAWOpen = false;
};
// Pointers to members are constants and need no object, so the table can be `constexpr` although a
// default above calls a function. `inline` makes it one table for all files that include this
// header.
inline constexpr PreferenceField<Preferences> preferenceFields[] = {
    {"Preferences.CoordType", &Preferences::CoordType},
    {"Preferences.ViewStagger", &Preferences::ViewStagger},
    {"Preferences.UseParallelSolver", &Preferences::UseParallelSolver},
    {"Preferences.NumberOfThreads", &Preferences::NumberOfThreads},
    {"Preferences.AnalysisGeom", &Preferences::AnalysisGeom},
    {"Preferences.SelectItemOnCreation", &Preferences::SelectItemOnCreation},
    {"Preferences.SelectNeighbourItemOnDeletion", &Preferences::SelectNeighbourItemOnDeletion},
    {"Preferences.AutoAWOpen", &Preferences::AutoAWOpen}};

// Kept apart from `Preferences` as a record, though its keys start with the same "Preferences.".
struct SolverUpdatePreferences {
  int IterationFrequency = 100;
  int TimeStepFrequency = 100;
  int MaxZoomInCells = 10000;
  bool BetaEnabled = false;
};
// The prefix is shared with the tables of `Preferences`, `DirectoryPreferences` and
// `TemplatePreferences`, so a new key has to differ from the keys of all four.
inline constexpr PreferenceField<SolverUpdatePreferences> solverUpdateFields[] = {
    {"Preferences.IterationFrequency", &SolverUpdatePreferences::IterationFrequency},
    {"Preferences.TimeStepFrequency", &SolverUpdatePreferences::TimeStepFrequency},
    {"Preferences.MaxZoomInCells", &SolverUpdatePreferences::MaxZoomInCells},
    {"Preferences.BetaEnabled", &SolverUpdatePreferences::BetaEnabled}};

struct DBPreferences {  // of the drawing board
  int SnapUnit = 0;
  double SnapSize = 0.02;
  int DisplayInterval = 1;
  bool DisplayMonitorPoints = true;
  bool DisplayRegions = true;
  bool DisplaySubdomains = true;
  bool DisplaySolutionDomain = true;
  bool DisplayWorkplanes = true;
  bool DisplayFlowVectors = true;
  bool DisplayLocalAxis = true;
  bool DisplayGravityVector = true;
  bool DisplaySolarVector = false;
  bool DisplayGlobalAxis = true;
  bool EnableGradientBackground = true;
  Colour TopBackgroundColor{0.84, 0.84, 0.84};
  Colour BottomBackgroundColor{1, 1, 1};
  bool ReverseMouseWheelZoomDirection = false;
};
// The order of these rows counts for the file, not that of the members: SnapSize is written before
// SnapUnit, although the record declares them the other way round.
inline constexpr PreferenceField<DBPreferences> drawingBoardFields[] = {
    {"DBPreferences.SnapSize", &DBPreferences::SnapSize},
    {"DBPreferences.SnapUnit", &DBPreferences::SnapUnit},
    {"DBPreferences.DisplayInterval", &DBPreferences::DisplayInterval},
    {"DBPreferences.DisplayMonitorPoints", &DBPreferences::DisplayMonitorPoints},
    {"DBPreferences.DisplayRegions", &DBPreferences::DisplayRegions},
    {"DBPreferences.DisplaySubdomains", &DBPreferences::DisplaySubdomains},
    {"DBPreferences.DisplaySolutionDomain", &DBPreferences::DisplaySolutionDomain},
    {"DBPreferences.DisplayWorkplanes", &DBPreferences::DisplayWorkplanes},
    {"DBPreferences.DisplayFlowVectors", &DBPreferences::DisplayFlowVectors},
    {"DBPreferences.DisplayLocalAxis", &DBPreferences::DisplayLocalAxis},
    {"DBPreferences.DisplayGravityVector", &DBPreferences::DisplayGravityVector},
    {"DBPreferences.DisplaySolarVector", &DBPreferences::DisplaySolarVector},
    {"DBPreferences.DisplayGlobalAxis", &DBPreferences::DisplayGlobalAxis},
    {"DBPreferences.EnableGradientBackground", &DBPreferences::EnableGradientBackground},
    {"DBPreferences.TopBackgroundColor", &DBPreferences::TopBackgroundColor},
    {"DBPreferences.BottomBackgroundColor", &DBPreferences::BottomBackgroundColor},
    {"DBPreferences.ReverseMouseWheelZoomDirection", &DBPreferences::ReverseMouseWheelZoomDirection}};

// Some members have the same names as in `DBPreferences` but other defaults: the gradient
// background is off here and on there. The two records share nothing, so a change to one leaves
// the other alone.
struct AnalyzePreferences {  // of the pictures of results
  bool OutputSnapshotUseScreenResolution = true;
  int OutputSnapshotWidth = 640;
  int OutputSnapshotHeight = 480;
  double AmbientLightLevel = 0.3;
  int LegendFontSize = 8;
  int TitleFontSize = 16;
  bool ShowTitle = true;
  int NumberOfFrames = 18;
  int FramesPerSecond = 30;
  bool Swing = false;
  bool EnableDisplaySubDomain = false;
  bool EnableDisplaySolutionDomain = false;
  bool ViewGeometryWithoutExpanding = false;
  bool EnableGradientBackground = false;
  Colour TopBackgroundColor{1, 1, 1};
  Colour BottomBackgroundColor{0.9137, 0.9804, 0.9098};
  int SignificantFigures = 3;
  double MarginalTemperatureRange = 5;
};
// The prefix keeps equal names apart: "AnalyzePreferences.TopBackgroundColor" and
// "DBPreferences.TopBackgroundColor" are two entries of the file.
inline constexpr PreferenceField<AnalyzePreferences> analyzeFields[] = {
    {"AnalyzePreferences.OutputSnapshotUseScreenResolution", &AnalyzePreferences::OutputSnapshotUseScreenResolution},
    {"AnalyzePreferences.OutputSnapshotWidth", &AnalyzePreferences::OutputSnapshotWidth},
    {"AnalyzePreferences.OutputSnapshotHeight", &AnalyzePreferences::OutputSnapshotHeight},
    {"AnalyzePreferences.AmbientLightLevel", &AnalyzePreferences::AmbientLightLevel},
    {"AnalyzePreferences.LegendFontSize", &AnalyzePreferences::LegendFontSize},
    {"AnalyzePreferences.TitleFontSize", &AnalyzePreferences::TitleFontSize},
    {"AnalyzePreferences.ShowTitle", &AnalyzePreferences::ShowTitle},
    {"AnalyzePreferences.NumberOfFrames", &AnalyzePreferences::NumberOfFrames},
    {"AnalyzePreferences.FramesPerSecond", &AnalyzePreferences::FramesPerSecond},
    {"AnalyzePreferences.Swing", &AnalyzePreferences::Swing},
    {"AnalyzePreferences.EnableDisplaySubDomain", &AnalyzePreferences::EnableDisplaySubDomain},
    {"AnalyzePreferences.EnableDisplaySolutionDomain", &AnalyzePreferences::EnableDisplaySolutionDomain},
    {"AnalyzePreferences.ViewGeometryWithoutExpanding", &AnalyzePreferences::ViewGeometryWithoutExpanding},
    {"AnalyzePreferences.EnableGradientBackground", &AnalyzePreferences::EnableGradientBackground},
    {"AnalyzePreferences.TopBackgroundColor", &AnalyzePreferences::TopBackgroundColor},
    {"AnalyzePreferences.BottomBackgroundColor", &AnalyzePreferences::BottomBackgroundColor},
    {"AnalyzePreferences.SignificantFigures", &AnalyzePreferences::SignificantFigures},
    {"AnalyzePreferences.MarginalTemperatureRange", &AnalyzePreferences::MarginalTemperatureRange}};

// UseParallelSolver stands in `Preferences` as well, under another key. They are two separate
// settings that merely start with the same value.
struct CCPreferences {  // of solver runs
  int SolverAtATime = -1;
  bool UseParallelSolver = true;
  int NoOfProcessors = 2;
};
// The member is called NoOfProcessors here and NumberOfThreads in `Preferences`; only the latter
// takes its default from the environment, this one starts with a fixed 2.
inline constexpr PreferenceField<CCPreferences> solverRunFields[] = {
    {"CCPreferences.SolverAtATime", &CCPreferences::SolverAtATime},
    {"CCPreferences.UseParallelSolver", &CCPreferences::UseParallelSolver},
    {"CCPreferences.NoOfProcessors", &CCPreferences::NoOfProcessors}};

// All of them start empty, so code that uses one has to be ready for an empty text.
struct DirectoryPreferences {
  std::string CsvDirectory, CsvExportDirectory, PowerMapDirectory, LibraryDirectory, OutputSnapshot, ProjectDirectory,
      RunScriptDirectory;
};
// The keys begin with "Preferences." and not with the name of the record, so a key cannot be
// derived from the type.
inline constexpr PreferenceField<DirectoryPreferences> directoryFields[] = {
    {"Preferences.CsvDirectory", &DirectoryPreferences::CsvDirectory},
    {"Preferences.CsvExportDirectory", &DirectoryPreferences::CsvExportDirectory},
    {"Preferences.PowerMapDirectory", &DirectoryPreferences::PowerMapDirectory},
    {"Preferences.LibraryDirectory", &DirectoryPreferences::LibraryDirectory},
    {"Preferences.OutputSnapshot", &DirectoryPreferences::OutputSnapshot},
    {"Preferences.ProjectDirectory", &DirectoryPreferences::ProjectDirectory},
    {"Preferences.RunScriptDirectory", &DirectoryPreferences::RunScriptDirectory}};

// Two texts that start empty; as with the directories, their keys do not carry the name of the
// record.
struct TemplatePreferences {
  std::string TemplateCategory, TemplateName;
};
inline constexpr PreferenceField<TemplatePreferences> templateFields[] = {
    {"Preferences.TemplateCategory", &TemplatePreferences::TemplateCategory},
    {"Preferences.TemplateName", &TemplatePreferences::TemplateName}};

struct SummaryPreferences {
  // The names are known only at run time, and an entry of a map has no pointer to member, so a
  // `PreferenceField` cannot describe it. Looking one up with `[]` adds a missing name as false;
  // `find` tells missing from switched off.
  std::map<std::string, bool> items;  // what there is to switch is the caller's affair
  double DekeypointingTolerance = 0.1;
};

// Made with its defaults, it holds nothing back.
struct ProjectFilter {
  std::string userName;  // empty: projects of all users
};
