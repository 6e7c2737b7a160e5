/*
 * Builds the developers' message from the reader's name and the code without a match.
 */
#include "datasets/MaterialEnums.h"

#include <string>

#include "base/DeveloperLines.h"

namespace zyndata {

void reportUnknownCode(std::string_view reader, int code) {
  tellDevelopers(' ' + std::string(reader) + " invalid value <" + std::to_string(code) + ">\n");
}

}  // namespace zyndata
