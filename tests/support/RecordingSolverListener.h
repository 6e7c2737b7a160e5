// A host that notes what it hears of the solver's settings: "control 7", one entry a call.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "settings/PRJVarControl.h"
#include "settings/SolverControlListener.h"
#include "settings/SolverVariableEntities.h"

class RecordingSolverListener final : public SolverControlListener {
 public:
  std::vector<std::string> heard;

  std::vector<std::string> take() { return std::exchange(heard, {}); }  // what was heard since the last call

  void terminatorChanged(const PRJVarTerminator& stop) override {
    heard.push_back("stop " + std::string(stop.getName()));
  }
  void terminatorsRemoved(uint32_t code, const ZYNSerial&) override { note("stop removed", code); }
  void variableControlChanged(const PRJVarControl& control) override { note("control", control.getVariableId()); }
  void solverControlChanged(const PRJSolControl& control) override { note("relaxation", control.getVariableId()); }
  void initialValueChanged(const PRJInitVar& entry) override { note("initial value", entry.getVariableId()); }

 private:
  void note(const char* what, uint32_t code) { heard.push_back(std::string(what) + ' ' + std::to_string(code)); }
};
