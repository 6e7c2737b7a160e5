// A grid, or the part of it that an object asked for, could not be made. The text is what the user reads.
#pragma once

#include <stdexcept>

class GridBuildError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};
