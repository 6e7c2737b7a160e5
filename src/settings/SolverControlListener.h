// Whom the model tells what applying the settings of the solver changes. The host owns it.
#pragma once

#include <cstdint>

class PRJInitVar;
class PRJOverallControl;
class PRJSolControl;
class PRJVarControl;
class PRJVarTerminator;
class ZYNSerial;

class SolverControlListener {
 public:
  virtual void overallControlChanged(const PRJOverallControl&) {}
  virtual void terminatorChanged(const PRJVarTerminator&) {}  // a new one, too
  // All that watched the monitor point.
  virtual void terminatorsRemoved(uint32_t /*variableCode*/, const ZYNSerial& /*monitorPoint*/) {}
  virtual void variableControlChanged(const PRJVarControl&) {}
  virtual void solverControlChanged(const PRJSolControl&) {}
  virtual void initialValueChanged(const PRJInitVar&) {}

 protected:
  ~SolverControlListener() = default;
};
