// Which of the user's preferences a project keeps a copy of, and where: a row each. Loading walks them, and so does the
// sheet of the host.
//
//   forEachPreference(user.getAnalyzePreferences(), [](uint32_t ProjectPreferences::* kept,
//                                                      int AnalyzePreferences::* member) { ... });
#pragma once

#include "files/Preferences.h"
#include "records/ProjectPreferences.h"

// How a preference stands in the project's record.
inline void keepPreference(uint32_t& kept, int value) { kept = static_cast<uint32_t>(value); }
// The first parameter is a non-const reference, so the type of the kept field alone picks the
// overload, and the value converts to fit. A double member paired with a uint32_t field would
// therefore compile and lose its fraction, 2.7 being kept as 2, and an int of -1 is kept as
// 4294967295. Check both types when adding a row.
inline void keepPreference(double& kept, double value) { kept = value; }
inline void keepPreference(PreferenceColour& kept, const Colour& value) {
  // The values go in by position, so their order has to follow the fields of PreferenceColour. The
  // old `reserved` is handed back in, because the assignment replaces the whole struct and would
  // otherwise lose it.
  kept = {value.getRed(), value.getGreen(), value.getBlue(), static_cast<uint32_t>(value.getIndex()), kept.reserved};
}

// The unnamed argument only selects the overload by its type; no value is read from it. The
// visitor gets two member pointers and has to bring the record and the preferences itself. It also
// has to take every pairing of types in the rows, so a generic lambda fits. It is passed by value:
// one that counts or collects must capture its result by reference.
template <class Visit>
void forEachPreference(const Preferences&, Visit visit) {
  visit(&ProjectPreferences::coordinateType, &Preferences::CoordType);
  visit(&ProjectPreferences::viewStagger, &Preferences::ViewStagger);
  visit(&ProjectPreferences::analysisGeom, &Preferences::AnalysisGeom);
}

template <class Visit>
void forEachPreference(const SolverUpdatePreferences&, Visit visit) {
  visit(&ProjectPreferences::iterationFrequency, &SolverUpdatePreferences::IterationFrequency);
  visit(&ProjectPreferences::timeStepFrequency, &SolverUpdatePreferences::TimeStepFrequency);
  visit(&ProjectPreferences::betaEnabled, &SolverUpdatePreferences::BetaEnabled);
}

template <class Visit>
void forEachPreference(const DBPreferences&, Visit visit) {
  using Kept = ProjectPreferences;
  visit(&Kept::displayMonitorPoints, &DBPreferences::DisplayMonitorPoints);
  visit(&Kept::displayRegions, &DBPreferences::DisplayRegions);
  visit(&Kept::displaySubdomains, &DBPreferences::DisplaySubdomains);
  visit(&Kept::displaySolutionDomain, &DBPreferences::DisplaySolutionDomain);
  visit(&Kept::displayWorkplanes, &DBPreferences::DisplayWorkplanes);
  visit(&Kept::displayFlowVectors, &DBPreferences::DisplayFlowVectors);
  visit(&Kept::displayLocalAxis, &DBPreferences::DisplayLocalAxis);
  visit(&Kept::displayGravityVector, &DBPreferences::DisplayGravityVector);
  visit(&Kept::displaySolarVector, &DBPreferences::DisplaySolarVector);
  visit(&Kept::displayGlobalAxis, &DBPreferences::DisplayGlobalAxis);
  visit(&Kept::enableGradientBackground, &DBPreferences::EnableGradientBackground);
  visit(&Kept::topBackgroundColor, &DBPreferences::TopBackgroundColor);
  visit(&Kept::bottomBackgroundColor, &DBPreferences::BottomBackgroundColor);
  visit(&Kept::reverseMouseWheelZoomDirection, &DBPreferences::ReverseMouseWheelZoomDirection);
}

template <class Visit>
void forEachPreference(const AnalyzePreferences&, Visit visit) {
  using Kept = ProjectPreferences;
  visit(&Kept::outputSnapshotUseScreenResolution, &AnalyzePreferences::OutputSnapshotUseScreenResolution);
  visit(&Kept::outputSnapshotWidth, &AnalyzePreferences::OutputSnapshotWidth);
  visit(&Kept::outputSnapshotHeight, &AnalyzePreferences::OutputSnapshotHeight);
  visit(&Kept::ambientLightLevel, &AnalyzePreferences::AmbientLightLevel);
  visit(&Kept::legendFontSize, &AnalyzePreferences::LegendFontSize);
  visit(&Kept::titleFontSize, &AnalyzePreferences::TitleFontSize);
  visit(&Kept::showTitle, &AnalyzePreferences::ShowTitle);
  visit(&Kept::numberOfFrames, &AnalyzePreferences::NumberOfFrames);
  visit(&Kept::framesPerSecond, &AnalyzePreferences::FramesPerSecond);
  visit(&Kept::swing, &AnalyzePreferences::Swing);
  // DBPreferences has members with the names of this one and the next two. The record keeps both
  // sets, these under `result`, so pairing one with the field of the other set would let two
  // preferences overwrite each other.
  visit(&Kept::resultGradientBackground, &AnalyzePreferences::EnableGradientBackground);
  visit(&Kept::resultTopBackgroundColor, &AnalyzePreferences::TopBackgroundColor);
  visit(&Kept::resultBottomBackgroundColor, &AnalyzePreferences::BottomBackgroundColor);
  visit(&Kept::significantFigures, &AnalyzePreferences::SignificantFigures);
  visit(&Kept::marginalTemperatureRange, &AnalyzePreferences::MarginalTemperatureRange);
  visit(&Kept::enableDisplaySolutionDomain, &AnalyzePreferences::EnableDisplaySolutionDomain);
  visit(&Kept::enableDisplaySubDomain, &AnalyzePreferences::EnableDisplaySubDomain);
  visit(&Kept::viewGeometryWithoutExpanding, &AnalyzePreferences::ViewGeometryWithoutExpanding);
}
