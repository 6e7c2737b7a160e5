/*
 * Keeps the user variables in a small text file, one item to a line: its code, then its values.
 * Reading hands line after line to takeItem, which picks the member of the record by the code.
 * Writing runs inside changing and puts down just the items that are set; an empty record leaves
 * no file at all.
 */
#include "solution/PDUserVars.h"

#include "files/NumberScan.h"

namespace {

template <std::size_t count>
void scanValues(std::string_view text, std::optional<std::array<float, count>>& to) {
  // A new item starts with zeros, so "34 1 2" gives 1, 2, 0, 0. In an item that was set before,
  // the last two would keep their old values.
  if (!to) to.emplace();
  for (float& value : *to) {
    if (!takeResult(text, value)) return;
  }
}

void takeItem(std::string_view line, UserVariableRecord& record) {
  int code = 0;
  if (scanNumbers(takeWord(line), code) != 1) return;
  if (code == 29) {
    const std::string_view rest = line, word = takeWord(line);
    if (!word.empty()) {
      record.item29 = word.front();
    } else if (rest.starts_with("  ")) {
      // A blank is written as the code and two blanks, which gives no word. The second blank tells
      // it from a line with nothing behind the code.
      record.item29 = ' ';
    }
  } else if (code == 34) {
    scanValues(line, record.item34);
  } else if (code == 73) {
    scanValues(line, record.item73);
  } else if (float value = 0; takeResult(line, value)) {
    record.item66 = value;
  }
}

template <std::size_t count>
void writeValues(OSFile& file, int code, const std::optional<std::array<float, count>>& values) {
  if (!values) return;
  file.printfNoFlush("%d", code);
  for (const float value : *values) file.printfNoFlush(" %f", static_cast<double>(value));
  file.putCharNoFlush('\n');
}

}  // namespace

void PDUserVars::read(UserVariableRecord& record) const {
  OSFile file(file_.getPath());
  if (!file.open(FileMode::read, true)) return;
  for (std::string line; file.readLine(line);) takeItem(line, record);
}

bool PDUserVars::write(const UserVariableRecord& record) {
  return changing([&] {
    if (record == UserVariableRecord()) return !file_.exists() || OSFile(file_.getPath()).remove();
    OSFile file(file_.getPath());
    if (!file.open(FileMode::write, true)) throw PDECannotWrite(file_.getPath());
    if (record.item29) file.printfNoFlush("29 %c\n", *record.item29);
    writeValues(file, 34, record.item34);
    if (record.item66) file.printfNoFlush("66 %f\n", static_cast<double>(*record.item66));
    writeValues(file, 73, record.item73);
    // The single writes above are not looked at; the answer of close decides whether the file
    // counts as written.
    if (!file.close()) throw PDECannotWrite(file_.getPath());
    return true;
  });
}
