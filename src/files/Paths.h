// Path texts: composing, splitting, and the central data directory of an installation. The separator is '/'.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/EntityRecord.h"

// One separator at the seam; an empty directory gives the name alone.
std::string joinPath(std::string_view directory, std::string_view name);

// The same ending in '/', but a name without a directory stands below the root.
std::string joinDirectoryPath(std::string_view directory, std::string_view name);

struct PathParts {
  std::string directory;  // without its final separator, unless it is the root; empty when the path has none
  std::string name;
};
PathParts splitPath(std::string_view path);

std::string toForwardSlashes(std::string_view path);

std::string getCurrentDirectory();

// What a path names once links are followed, also where the last link leads to nothing yet.
std::string followLinks(const std::string& path);

// The directory named by "ZYNCENTRALDIR", ending in '/'; nothing when it does not exist.
std::optional<std::string> getCentralDirectory();

// The file of one model object in the central directory: its name, with '_' for all but letters and digits, and serial.
std::optional<std::string> makeCentralFilePath(const EntityRecord& object);
std::string makeObjectFileName(const EntityRecord& object);
std::string makePlainName(std::string_view name);  // '_' for all but letters and digits

// The same in the user's data directory; the central one takes its place where there is none.
std::optional<std::string> getDataOrCentralDirectory();
std::optional<std::string> makeDataFilePath(const EntityRecord& object);
