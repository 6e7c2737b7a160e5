// Knows names of the host's electromagnetic models, which sources and boards refer to. The host may install one for the
// whole process, and owns it; without one nothing is known of any name.
#pragma once

#include <cstdint>
#include <string>

class NameResolver {
 public:
  virtual uint64_t query(const std::string& name) = 0;
  virtual uint64_t queryAlternative(const std::string& name) = 0;
  virtual int64_t queryValues(const std::string& name, uint64_t& a, uint64_t& b, uint64_t& c) = 0;
  virtual bool updateName(std::string& name) = 0;  // may write another one

  static void install(NameResolver*);  // null: none from now on
  static NameResolver* installed();

 protected:
  ~NameResolver() = default;
};
