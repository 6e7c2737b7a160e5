// The element of a time patch that is a second long.
#pragma once

#include <string>

inline std::string timePatch(const std::string& name, std::size_t start, const std::string& steps = "10") {
  return "<time_patch time_patch_name='" + name + "' time_patch_start_time='" + std::to_string(start) +
         "' time_patch_end_time='" + std::to_string(start + 1) +
         "' time_patch_steps_type='minimumNumber' time_patch_steps_number='" + steps +
         "' time_patch_step_size='1' time_patch_step_dist_type='uniform' time_patch_step_dist_index='1'/>";
}
