/*
 * Writes labels, each with its value if it has one, as lines below a banner, and flushes the
 * stream.
 */
#include "settings/SettingsDump.h"

#include <ostream>
#include <type_traits>

std::ostream& dumpSettings(std::ostream& stream, const std::vector<DumpLine>& lines, bool isClosed) {
  constexpr char banner[] = " --------------------------------------------- \n";
  stream << banner;
  for (const DumpLine& line : lines) {
    stream << line.label;
    std::visit(
        [&stream](const auto& value) {
          // A heading holds `monostate`, which has no stream output, so only its label appears.
          if constexpr (!std::is_same_v<decltype(value), const std::monostate&>) stream << value;
        },
        line.value);
    stream << '\n';
  }
  if (isClosed) stream << banner;
  return stream.flush();
}
