/*
 * Reads the gridding switches from the environment and derives from them, and from a project's
 * version, whether local grids may overlap. The shared instance reads them once; `decideRules`
 * only uses what was stored then.
 */
#include "gridding/GridEnvironment.h"

#include "base/EnvironmentSetup.h"
#include "base/ModelMessageSink.h"

const GridEnvironment& GridEnvironment::instance() {
  static const GridEnvironment environment;
  return environment;
}

void GridEnvironment::readEnvironment() {
  abuttingDisallowed_ = ::readEnvironment("ABUTTING_DISALLOWED").has_value();
  noBleedingGrid_ = ::readEnvironment("NOBLEEDINGGRID").has_value();
  noBleedingExtraLines_ = ::readEnvironment("NOBLEEDINGGRIDEXTRALINES").has_value();
  tinyModel_ = ::readEnvironment("ZYNTINYMODEL").has_value();
  use82GridAlgorithm_ = ::readEnvironment("USE82GRIDALGORITHM").has_value();
  v10Forced_ = ::readEnvironment("V10_GRIDDING").has_value();
  v11Forced_ = ::readEnvironment("V11_GRIDDING").has_value();
}

namespace {

void warn(const char* text) {
  ModelMessageSink::post(ModelMessageSink::general, ModelMessageSink::warning, ModelMessageSink::wholeText, text);
}

}  // namespace

// A version outside 1 to 888 keeps the default of `GridRules`. V11 is applied last and so
// overrides V10, but it goes by the resulting version: a project of version 1 still gets no
// overlaps.
GridRules GridEnvironment::decideRules(int version) const {
  GridRules rules{.mayOverlap = version > 1};
  if (version >= 1 && version <= 888) rules.version = version;
  if (isV10Forced()) {
    warn("V10 Gridding is FORCED by 'V10_GRIDDING'.");
    rules.mayOverlap = false;
  }
  if (isV11Forced()) {
    warn("V11 Gridding is FORCED by 'V11_GRIDDING'.");
    rules.mayOverlap = rules.version > 1;
  }
  return rules;
}
