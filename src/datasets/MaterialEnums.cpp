#include "datasets/MaterialEnums.h"

#include <cstdio>

namespace zyndata {

void reportUnknownCode(std::string_view reader, int code) {
  std::printf(" %.*s invalid value <%d>\n", static_cast<int>(reader.size()), reader.data(), code);
}

}  // namespace zyndata
