// The files that projects, assemblies and libraries are stored in: one element each, as text. A new file takes the
// place of the old one when it is whole.
#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

#include "zynscript/Command.h"
#include "zynscript/XMLNode.h"

std::string readText(const std::string& file);  // throws XMLError: it cannot be read
// Throws XMLError: the file cannot be read, or has another top element.
zynscript::XMLNode readStored(const std::string& file, std::string_view element);
std::string readStart(const std::string& file);   // enough to tell its kind; nothing where there is no file
void noteReplacedOther(const std::string& file);  // by one of another kind
// False, with a note. The file can be on its way to the place that is shown. One of another kind that it replaces is
// noted, too.
bool writeStored(const std::string& file, const zynscript::XMLNode& stored, const std::string& shown = {});

// The only type of exports that the host writes and reads. False, with a note, for any other.
bool isOwnFormat(const std::string& type);

std::string textIn(const zynscript::XMLNode& element, std::string_view name);  // empty where there is none
// Throws XMLError: what stands there cannot be read.
[[noreturn]] void refuse(const zynscript::XMLNode& element, const std::string& reason);
// The same for a type, a field or a table that this release does not have, as in the file of a later one.
[[noreturn]] void refuseUnknown(const zynscript::XMLNode& element, const std::string& reason);
// Does so for a child that nobody reads, and would be lost: it has none of the names that may stand there in any
// number, and is none of those that were read.
void refuseUnread(const zynscript::XMLNode& element, std::initializer_list<std::string_view> names,
                  std::span<const zynscript::XMLNode* const> read = {});

void noteError(const std::string& file, const zynscript::XMLError& error);

// Runs a step that reads or writes. False also where it throws XMLError, with a note of place and reason. The file may
// be empty.
template <class Step>
bool noteErrorsOf(const std::string& file, Step step) {
  try {
    return step();
  } catch (const zynscript::XMLError& error) {
    noteError(file, error);
    return false;
  }
}
