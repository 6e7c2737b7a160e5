/*
 * Tests a name byte by byte for what a single file name must not contain, after refusing the empty
 * name and the two directory names.
 */
#include "zynmisc/projectNameUtils.h"

#include <algorithm>

namespace zynmisc::projectNameUtils {

bool isProjectNameValid(std::string_view name) {
  if (name.empty() || name == "." || name == "..") return false;
  // The byte is taken as unsigned, since UTF-8 bytes above 0x7f would be negative in a signed char
  // and pass for control characters.
  return std::none_of(name.begin(), name.end(),
                      [](unsigned char c) { return c < 0x20 || c == 0x7f || c == '/' || c == '\\'; });
}

}  // namespace zynmisc::projectNameUtils
