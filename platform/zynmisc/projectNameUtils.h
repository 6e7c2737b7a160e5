#pragma once

#include <string_view>

namespace zynmisc::projectNameUtils {

// Whether a project can be stored under this name: a single file name without path separators or control characters.
bool isProjectNameValid(std::string_view name);

}  // namespace zynmisc::projectNameUtils
