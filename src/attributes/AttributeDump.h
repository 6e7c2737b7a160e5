// Writes the text dump of an attribute: a banner with its identity, then lines of values. From the banner on, numbers
// are written as 1.500000e+02. The stream is flushed at the end.
#pragma once

#include <cstdint>
#include <ostream>
#include <string_view>

class PRJProperty;
class PRJTransientP;
struct Vector3D;

class AttributeDump {
 public:
  AttributeDump(std::ostream& stream, const PRJProperty& attribute);
  explicit AttributeDump(std::ostream& stream);  // without the banner
  AttributeDump(const AttributeDump&) = delete;
  AttributeDump& operator=(const AttributeDump&) = delete;
  ~AttributeDump();

  void value(int indent, std::string_view label, float value, uint32_t unit);
  template <class V>
  void line(int indent, std::string_view name, const V& value) {
    label(indent, name) << " = " << value << '\n';
  }
  void transient(const PRJTransientP* transient);
  void flowDirection(bool isAngled, const Vector3D& direction);  // which is written only when it is angled
  // The beginning of any other line; the caller writes the rest and ends it.
  std::ostream& label(int indent, std::string_view label);
  void rule();

 private:
  std::ostream& stream_;
};
