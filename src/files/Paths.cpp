/*
 * Joins and splits path texts without looking at the disk, and asks the system only for links and
 * directories. The file name of an object is built in steps, from a plain name and a serial, and
 * then set behind the central or the data directory. Where that directory is missing, an empty
 * optional is handed on, so callers have to test the path before using it.
 */
#include "files/Paths.h"

#include <algorithm>
#include <filesystem>

#include "base/EnvironmentSetup.h"
#include "files/OSFile.h"
#include "files/ZYNUserConfig.h"

namespace fs = std::filesystem;

std::string joinPath(std::string_view directory, std::string_view name) {
  std::string path(directory);
  // "a/" and "/b" share one separator and give "a/b"; the next line adds one only where neither
  // side has it.
  if (path.ends_with('/') && name.starts_with('/')) name.remove_prefix(1);
  if (!path.empty() && !path.ends_with('/') && !name.starts_with('/')) path += '/';
  return path += name;
}

std::string joinDirectoryPath(std::string_view directory, std::string_view name) {
  // An empty directory with "x" gives "/x/", while two empty texts stay empty.
  std::string path = joinPath(directory.empty() && !name.empty() ? "/" : directory, name);
  if (!path.empty() && !path.ends_with('/')) path += '/';
  return path;
}

PathParts splitPath(std::string_view path) {
  const std::size_t separator = path.rfind('/');
  if (separator == std::string_view::npos) return {{}, std::string(path)};
  // The maximum keeps the root: "/a" is split into "/" and "a", "x/a" into "x" and "a".
  return {std::string(path.substr(0, std::max<std::size_t>(separator, 1))), std::string(path.substr(separator + 1))};
}

std::string toForwardSlashes(std::string_view path) {
  std::string result(path);
  std::replace(result.begin(), result.end(), '\\', '/');
  return result;
}

std::string getCurrentDirectory() {
  std::error_code missing;
  return fs::current_path(missing).string();
}

std::string followLinks(const std::string& path) {
  constexpr int mostLinks = 40;  // as the system counts before it takes them for a circle
  fs::path place = path;
  std::error_code noLink;
  for (int i = 0; i < mostLinks && fs::is_symlink(place, noLink); ++i) {
    // A relative link counts from the directory it stands in; an absolute one replaces the whole
    // left side of the `/`.
    place = place.parent_path() / fs::read_symlink(place, noLink);
  }
  return place.string();
}

std::optional<std::string> getCentralDirectory() {
  const OSFile directory(readEnvironment("ZYNCENTRALDIR").value_or(""));
  if (!directory.isDirectory()) return std::nullopt;
  return joinDirectoryPath(directory.getFullPath(), "");
}

std::string makePlainName(std::string_view name) {
  std::string plain(name);
  const auto isPlain = [](char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9');
  };
  // Works on single bytes, so a letter of two bytes in UTF-8 becomes "__". Different names can
  // therefore end up equal.
  std::replace_if(plain.begin(), plain.end(), std::not_fn(isPlain), '_');
  return plain;
}

std::string makeObjectFileName(const EntityRecord& object) {
  return makePlainName(object.getName()) + "." + ZYNSerial(object.serial).makeString();
}

std::optional<std::string> makeCentralFilePath(const EntityRecord& object) {
  const std::optional<std::string> directory = getCentralDirectory();
  return directory ? std::optional(*directory + makeObjectFileName(object)) : std::nullopt;
}

std::optional<std::string> getDataOrCentralDirectory() { return ZYNUserConfig::instance().getDataDirectory(); }

std::optional<std::string> makeDataFilePath(const EntityRecord& object) {
  const std::optional<std::string> directory = getDataOrCentralDirectory();
  return directory ? std::optional(joinPath(*directory, makeObjectFileName(object))) : std::nullopt;
}
