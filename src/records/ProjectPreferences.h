#pragma once

#include <cstdint>

struct PreferenceColour {
  double red = 0, green = 0, blue = 0;  // 0 to 1
  uint32_t index = 0;
  uint32_t reserved = 0;
};

// A project's copy of its user's preferences, named as in `files/Preferences.h`. A switch is on when its word is 1.
struct ProjectPreferences {
  uint32_t coordinateType = 0;  // 1: positions and sizes are global
  uint32_t iterationFrequency = 100, timeStepFrequency = 100;
  uint32_t viewStagger = 0, analysisGeom = 0;

  // The drawing board
  uint32_t displayMonitorPoints = 0, displayRegions = 0, displaySubdomains = 0, displaySolutionDomain = 0;
  uint32_t displayWorkplanes = 0, displayFlowVectors = 0, displayLocalAxis = 0, displayGravityVector = 0;
  uint32_t displaySolarVector = 0, displayGlobalAxis = 0, enableGradientBackground = 0;
  PreferenceColour topBackgroundColor, bottomBackgroundColor;
  uint32_t reverseMouseWheelZoomDirection = 0;

  // Pictures of results
  uint32_t outputSnapshotUseScreenResolution = 0, outputSnapshotWidth = 0, outputSnapshotHeight = 0;
  double ambientLightLevel = 0;
  uint32_t legendFontSize = 0, titleFontSize = 0, showTitle = 0;
  uint32_t numberOfFrames = 0, framesPerSecond = 0, swing = 0;
  uint32_t resultGradientBackground = 0, reserved1 = 0;
  PreferenceColour resultTopBackgroundColor, resultBottomBackgroundColor;
  uint32_t significantFigures = 0, reserved2 = 0;
  double marginalTemperatureRange = 0;
  uint32_t enableDisplaySolutionDomain = 0, enableDisplaySubDomain = 0;
  uint32_t viewGeometryWithoutExpanding = 0;

  uint32_t betaEnabled = 0;
};
static_assert(sizeof(ProjectPreferences) == 280);  // the host exchanges it as it lies in memory
