#include "gridding/GridEnvironment.h"

#include "base/EnvironmentSetup.h"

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
