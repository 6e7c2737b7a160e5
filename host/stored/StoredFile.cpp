/*
 * Reads and writes whole files that hold one XML element, and words the errors and notes about
 * them. Reading throws XMLError, while writeStored answers false and leaves a note. The refuse
 * functions build on each other, so that a message gets the line of the element at fault.
 */
#include "StoredFile.h"

#include <algorithm>
#include <vector>

#include "commands/ProjectExchangeCommands.h"
#include "files/OSFile.h"

using zynscript::note;
using zynscript::XMLError;
using zynscript::XMLNode;

std::string readText(const std::string& path) {
  OSFile file(path);
  if (!file.isRegularFile() || !file.open(FileMode::read)) throw XMLError(0, "the file cannot be read");
  std::string text;
  std::vector<char> part(1 << 16);
  while (const std::size_t count = file.read(part.data(), part.size())) text.append(part.data(), count);
  // A count of 0 ends the loop at the end of the file and after a failed read alike; this tells
  // them apart, so that half a file is not taken for a whole one.
  if (!file.isEndOfFile()) throw XMLError(0, "the file cannot be read to its end");
  return text;
}

XMLNode readStored(const std::string& path, std::string_view element) {
  XMLNode stored = zynscript::readXML(readText(path));
  if (stored.getName() != element) throw XMLError(stored.line, "this is no " + std::string(element));
  return stored;
}

std::string textIn(const XMLNode& element, std::string_view name) {
  std::string text;
  element.getAttribute(name, text);
  return text;
}

void refuse(const XMLNode& element, const std::string& reason) { throw XMLError(element.line, reason); }

void refuseUnknown(const XMLNode& element, const std::string& reason) {
  refuse(element, reason + ": another release may have written this");
}

void refuseUnread(const XMLNode& element, std::initializer_list<std::string_view> names,
                  std::span<const XMLNode* const> read) {
  for (const XMLNode& child : element.getChildren()) {
    // Names admit every child that has them, whereas the read ones are compared by address, so a
    // second child of the same name is still refused. A null among them matches nothing.
    if (std::ranges::find(names, child.getName()) != names.end() || std::ranges::find(read, &child) != read.end())
      continue;
    refuseUnknown(child, '"' + element.getName() + "\" has no use for this \"" + child.getName() + '"');
  }
}

std::string readStart(const std::string& path) {
  std::string start(1 << 12, ' ');
  OSFile file(path);
  if (!file.isRegularFile() || !file.open(FileMode::read)) return {};
  // Cut to what was read, so a short file leaves no blanks behind it.
  start.resize(file.read(start.data(), start.size()));
  return start;
}

void noteReplacedOther(const std::string& path) {
  note('"' + zynscript::shownPath(path) + "\" has taken the place of another file");
}

// Such as the script itself. What a script has stored when it ran before makes way without a word.
static bool holdsOther(const std::string& path, const std::string& element) {
  // Empty for a missing file as well, which then counts as nothing to replace. The blank or ">"
  // behind the name matters: for "project", a file with "<projects>" is another one.
  const std::string start = readStart(path);
  return !start.empty() && start.find('<' + element + ' ') == std::string::npos &&
         start.find('<' + element + '>') == std::string::npos;
}

bool writeStored(const std::string& path, const XMLNode& stored, const std::string& shown) {
  const std::string text = zynscript::writeXML(stored);
  // To be asked before the file is opened for writing, as the start would later be that of the new
  // text.
  const bool replacesOther = holdsOther(path, stored.getName());
  OSFile file(path);
  // Closing counts too, since what was not flushed may fail only then.
  if (file.open(FileMode::write) && file.writeNoFlush(text.data(), text.size()) && file.close()) {
    if (replacesOther) noteReplacedOther(path);
    return true;
  }
  note('"' + zynscript::shownPath(shown.empty() ? path : shown) + "\" cannot be written");
  return false;
}

bool isOwnFormat(const std::string& type) {
  if (type == zyncmd::currentPdmlExportType()) return true;
  note("files are written and read as \"" + zyncmd::currentPdmlExportType() + "\" alone");
  return false;
}

void noteError(const std::string& file, const XMLError& error) {
  const std::string place = zynscript::shownPath(file);
  const std::string where = place + (error.line > 0 ? ':' + std::to_string(error.line) : "");
  note((where.empty() ? "" : where + ": ") + error.what());
}
