// The settings of the clustering that developers change through the environment. Each function leaves its setting alone
// when the variable is unset, or when its value cannot be used.
#pragma once

#include <array>

// One text acts: "false" on a flag that is on, "true" on one that is off.
void readFlag(const char* variable, bool& flag);
void readNumber(const char* variable, double& number);
// Several numbers between commas. Those that are too many are passed over.
void readNumbers(const char* variable, std::array<double, 16>& numbers);
// A value outside the range becomes its nearest end, or with `refuse` counts as unset.
enum class Outside { clamp, refuse };
void readInteger(const char* variable, int& integer, int least, int most, Outside outside = Outside::clamp);
