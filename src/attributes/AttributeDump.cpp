/*
 * Writes straight to the caller's stream, in the order of the calls. The number format set by the
 * constructors stays on that stream after the dump has ended.
 */
#include "attributes/AttributeDump.h"

#include <iomanip>
#include <ostream>

#include "attributes/PRJTransientP.h"
#include "base/Vector3D.h"

AttributeDump::AttributeDump(std::ostream& stream, const PRJProperty& attribute) : stream_(stream) {
  stream_ << '\n';
  rule();
  // The format is set after the attribute is written, so the banner still has the stream's earlier
  // one.
  stream_ << attribute << std::scientific << std::setprecision(6);
  rule();
  rule();
}

AttributeDump::AttributeDump(std::ostream& stream) : stream_(stream) {
  stream_ << std::scientific << std::setprecision(6);
}

AttributeDump::~AttributeDump() { stream_.flush(); }

void AttributeDump::value(int indent, std::string_view name, float value, uint32_t unit) {
  label(indent, name) << "Value = " << value << " Unit = " << unit << '\n';
}

void AttributeDump::transient(const PRJTransientP* transient) {
  if (transient) {
    transient->dump(stream_);
  } else {
    stream_ << "    No Transient\n";
  }
}

void AttributeDump::flowDirection(bool isAngled, const Vector3D& direction) {
  stream_ << "    Flow Direction:\n";
  line(1, "Flow Direction", isAngled ? "Angled" : "Normal");
  if (isAngled) printVector3D(stream_ << "        Unit-Vector:\n", direction);
}

std::ostream& AttributeDump::label(int indent, std::string_view name) {
  for (int i = 0; i < indent; ++i) stream_ << "    ";
  // The width holds for the name alone. By default "Flow Direction", with 14 characters, gets six
  // blanks in front; a name longer than 20 is not cut.
  return stream_ << std::setw(20) << name;
}

void AttributeDump::rule() { stream_ << "----------------------------------------\n"; }
