// The steps that the sliders of the system grid offer, the coarsest first, and the presets, which are among them.
#pragma once

#include <array>

namespace zyndata {

using GridSteps = std::array<double, 51>;

// Cell sizes in percent of the solution domain's extent. The last smallest size is held in single precision.
inline constexpr GridSteps minimumSizeSteps = {
    1.49,        1.35,        1.204242915, 1.074222962, 0.95824103,  0.85478146,  0.762492235, 0.680167312, 0.606730864,
    0.541223218, 0.482788315, 0.430662525, 0.384164662, 0.342687091, 0.305687779, 0.272683216, 0.243242097, 0.216979683,
    0.193552775, 0.172655228, 0.154013952, 0.137385341, 0.122552091, 0.109320361, 0.097517237, 0.086988476, 0.077596486,
    0.069218532, 0.061745131, 0.055078619, 0.049131879, 0.043827198, 0.039095254, 0.034874209, 0.031108903, 0.027750131,
    0.024753999, 0.022081354, 0.01969727,  0.017570591, 0.015673525, 0.013981283, 0.012471749, 0.011125196, 0.009924029,
    0.008852549, 0.007896755, 0.007044157, 0.006283612, 0.005605181, 0.0009f};
inline constexpr GridSteps maximumSizeSteps = {
    100,         91.9071687,  84.46927659, 77.63332053, 71.35058687, 65.57630424, 60.26932457, 55.39182981, 50.90906247,
    46.78907792, 43.00251678, 39.52239564, 36.32391484, 33.38428169, 30.68254809, 28.19946124, 25.91732641, 23.81988091,
    21.89217813, 20.12048109, 18.4921645,  16.99562482, 15.62019757, 14.35608134, 13.19426789, 12.12647805, 11.14510264,
    10.24314829, 9.414187575, 8.652313256, 7.952096141, 7.308546415, 6.717078083, 6.173476286, 5.673867265, 5.214690759,
    4.792674633, 4.40481156,  4.048337592, 3.72071246,  3.419601477, 3.142858899, 2.88851263,  2.654750176, 2.439905723,
    2.242448269, 2.060970713, 1.89417983,  1.740887052, 1.6,         1.5};

inline constexpr GridSteps minimumNumberSteps = [] {
  GridSteps steps{};
  double number = 0;
  for (double& step : steps) step = number += number < 20 ? 1 : number < 70 ? 2 : 5;
  return steps;
}();

// By the codes of PresetGridAction.
struct GridPreset {
  bool smoothingOn;
  unsigned minimumSize, minimumNumber, maximumSize;  // positions among the steps
  unsigned smoothingValue;
};
inline constexpr GridPreset gridPresets[] = {
    {true, 11, 14, 14, 7}, {true, 18, 28, 26, 18}, {true, 29, 39, 31, 27}, {false, 50, 0, 0, 0}};

}  // namespace zyndata
