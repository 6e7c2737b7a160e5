// The environment variables by which an installation is configured. Each has an index, the value it had when the
// registry was made, and a default. Everything else that depends on the environment asks `readEnvironment`.
#pragma once

#include <array>
#include <functional>
#include <iosfwd>
#include <optional>
#include <string>

// The variable's value in the process environment now; nothing when it is unset.
std::optional<std::string> readEnvironment(const std::string& name);

class EnvironmentSetup {
 public:
  enum Index : int {
    converter,
    coreSource,
    definitionFile,
    idfConfigFile,
    configDirectory,  // of the product, unit and user configuration
    numberOfThreads,
    plugInDirectory,
    forceParallelSolver,
    variableCount
  };
  struct Variable {
    std::string name;
    std::string environmentValue;  // empty when unset
    std::string defaultValue;
  };
  using Reader = std::function<std::optional<std::string>(const std::string& name)>;

  explicit EnvironmentSetup(const Reader& read = readEnvironment);
  // The registry of this process, read at the first call.
  static EnvironmentSetup& instance();

  // An unknown index answers with a variable named "NULL" that has no value.
  const Variable& getVariable(int index) const;
  // The environment's value, else the default.
  const std::string& getValue(int index) const;
  const std::string& getEnvironmentValue(int index) const { return getVariable(index).environmentValue; }
  const std::string& getSelectedValue(int index) const { return getEnvironmentValue(index); }

  // Also sets the process's own variable, which programs started later inherit. Only while no other thread reads.
  void setValue(int index, const std::string& value);

  std::string reportText() const;

 private:
  std::array<Variable, variableCount> variables_;
};

std::ostream& reportEnvironment(std::ostream&);
