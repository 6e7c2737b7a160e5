#include "grid/GridRules.h"

#include "base/ModelMessageSink.h"
#include "gridding/GridEnvironment.h"

namespace {

void warn(const char* text) {
  ModelMessageSink::post(ModelMessageSink::general, ModelMessageSink::warning, ModelMessageSink::wholeText, text);
}

}  // namespace

GridRules GridRules::decide(int version, const GridEnvironment& environment) {
  GridRules rules{.mayOverlap = version > 1};
  if (version >= 1 && version <= 888) rules.version = version;
  if (environment.isV10Forced()) {
    warn("V10 Gridding is FORCED by 'V10_GRIDDING'.");
    rules.mayOverlap = false;
  }
  if (environment.isV11Forced()) {
    warn("V11 Gridding is FORCED by 'V11_GRIDDING'.");
    rules.mayOverlap = rules.version > 1;
  }
  return rules;
}
