/*
 * Reads a fixed set of environment variables once, when the registry is made, and pairs each with
 * a default, which may be built from other variables or from where this library lies on disk.
 * Later lookups use the stored values, not the environment; setValue writes to both. In a lookup
 * an empty value counts as unset, and the default takes its place.
 */
#include "base/EnvironmentSetup.h"

#include <dlfcn.h>
#include <stdlib.h>

#include <filesystem>
#include <iomanip>
#include <ostream>
#include <sstream>

namespace {

// An empty root counts as unset; otherwise the path would start at the root of the file system.
std::string directoryBelow(const std::optional<std::string>& root, const char* path) {
  return root.value_or("").empty() ? std::string() : *root + path;
}

// Of the product that was installed with this library, wherever both are now; empty where there is none.
std::string installedConfig() {
  // The address of an object inside this library lets the dynamic linker tell which file the
  // library was loaded from.
  static const char here = 0;
  Dl_info library;
  if (!dladdr(&here, &library)) return {};
  std::error_code none;
  const std::filesystem::path file = std::filesystem::canonical(library.dli_fname, none);
  const std::filesystem::path config = (file.parent_path() / CONFIG_FROM_LIBRARY).lexically_normal();
  // `canonical` gives an empty path on failure, and `config` would then be relative to the working
  // directory, hence the test of `file`.
  const bool isThere = !file.empty() && std::filesystem::is_regular_file(config / "product.cfg", none);
  return isThere ? config.string() : std::string();
}

std::string defaultConfig(const std::optional<std::string>& root) {
  const std::string ofApplication = directoryBelow(root, "/quorvane/config");
  return ofApplication.empty() ? installedConfig() : ofApplication;
}

}  // namespace

std::optional<std::string> readEnvironment(const std::string& name) {
  const char* const value = getenv(name.c_str());
  return value ? std::optional<std::string>(value) : std::nullopt;
}

// The entries stand in the order of Index, since lookups go by position. ZYN_ROOT and
// ZYNPRODUCTDIR only feed defaults and have no entry of their own.
EnvironmentSetup::EnvironmentSetup(const Reader& read)
    : variables_{{{"ZYNCONVERT", {}, {}},
                  {"ZYNCORE_SRC", {}, {}},
                  {"ZYN_DEFINITION_FILE", {}, {}},
                  {"ZYN_IDF_CONFIG_FILE", {}, {}},
                  {"ZYNPRODUCTCONFIG", {}, defaultConfig(read("ZYN_ROOT"))},
                  {"ZYN_NUMBER_OF_THREADS", {}, {}},
                  {"OSTRELMA_PLUGINS", {}, directoryBelow(read("ZYNPRODUCTDIR"), "/lib/quorvane/PlugIns")},
                  {"ZYN_FORCERUNPARASOLVER", {}, {}}}} {
  for (Variable& variable : variables_) variable.environmentValue = read(variable.name).value_or("");
}

EnvironmentSetup& EnvironmentSetup::instance() {
  static EnvironmentSetup setup;
  return setup;
}

const EnvironmentSetup::Variable& EnvironmentSetup::getVariable(int index) const {
  static const Variable none{"NULL", {}, {}};
  return index >= 0 && index < variableCount ? variables_[index] : none;
}

const std::string& EnvironmentSetup::getValue(int index) const {
  const Variable& variable = getVariable(index);
  return variable.environmentValue.empty() ? variable.defaultValue : variable.environmentValue;
}

// An empty value brings the default back in getValue, though the process's own variable then
// exists and is empty.
void EnvironmentSetup::setValue(int index, const std::string& value) {
  if (index < 0 || index >= variableCount) return;
  variables_[index].environmentValue = value;
  setenv(variables_[index].name.c_str(), value.c_str(), 1);
}

std::string EnvironmentSetup::reportText() const {
  std::ostringstream out;
  out << "========== Environment ==========\n"
         "The following environment variables are managed by EnvironmentSetup : \n";
  for (const Variable& variable : variables_) {
    out << std::left << std::setw(24) << variable.name << " == ";
    if (!variable.environmentValue.empty()) {
      out << variable.environmentValue;
    } else if (!variable.defaultValue.empty()) {
      out << "Defaulted to " << variable.defaultValue;
    }
    out << '\n';
  }
  out << "=================================\n";
  return out.str();
}

std::ostream& reportEnvironment(std::ostream& out) {
  return out << EnvironmentSetup::instance().reportText() << std::flush;
}
