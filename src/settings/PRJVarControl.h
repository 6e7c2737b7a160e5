// How the solver steps one field variable, how many inner iterations it makes, and at which residual it stops. The
// control of temperature also has the monitor points that stop a transient solution, each at a temperature. It belongs
// to `SolverControls`.
//
// A stop counts as one use of its monitor point, which is not offered for a second one meanwhile. Users may delete the
// point nevertheless, so the stop names it by serial.
#pragma once

#include <cstdint>
#include <deque>
#include <iosfwd>
#include <map>
#include <optional>
#include <vector>

#include "data/SolverVariables.h"
#include "records/VarControlRecord.h"
#include "settings/VariableEntity.h"

namespace zyndata {
class MonitorPointStopDataSet;
struct MonitorPointStop;
}  // namespace zyndata

class PRJVarTerminator
    : public SettingsEntity<PRJVarTerminator, TerminatorRecord, availabilityUnset, &ZYNVisitor::visitPRJVarTerminator> {
 public:
  using SettingsEntity::SettingsEntity;

  float getStopValue() const { return data.stopValue; }
  void setStopValue(float value) { data.stopValue = value; }
  ZYNSerial getMonitoredSerial() const { return data.monitoredSerial; }
  uint32_t getVariableId() const { return data.variableId; }
};

class PRJVarControl
    : public VariableEntity<PRJVarControl, VarControlRecord, zyndata::VariableData, &ZYNVisitor::visitPRJVarControl,
                            &SolverControlListener::variableControlChanged> {
 public:
  using Terminators = std::deque<PRJVarTerminator>;  // which stay where they are when another one comes

  PRJVarControl() : PRJVarControl(VarControlRecord()) {}
  // The resolver finds the monitor points. Without one their uses are not counted.
  explicit PRJVarControl(const VarControlRecord& record, zyndata::AttributeResolver* resolver = nullptr);
  PRJVarControl(const PRJVarControl&) = delete;
  PRJVarControl& operator=(const PRJVarControl&) = delete;

  VarControlRecord& getRecord(VarControlRecord& record) const;  // the host's words in it stay
  uint32_t isTransientMonitoring() const { return data.transientMonitoring; }
  uint32_t getResidualUnitCategory() const { return residualUnitCategory_; }

  void fillDataSet(zyndata::VariableControlDataSet& set);
  void applyDataSet(zyndata::VariableControlDataSet& next, zyndata::VariableControlDataSet& previous,
                    zyndata::DataChangeRecord* changes = nullptr);
  void fillMonitorPointStops(zyndata::MonitorPointStopDataSet& set);
  void applyMonitorPointStops(zyndata::MonitorPointStopDataSet& next, zyndata::MonitorPointStopDataSet& previous,
                              zyndata::DataChangeRecord* changes = nullptr);
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set);
  void exchangePart(zyndata::Exchange& x, zyndata::VariableData& part);

  // A monitor point has one stop. The first two answer whether it is new, the others whether there was one.
  bool setTerminator(const TerminatorRecord& record, SolverControlListener* listener = nullptr);
  bool setTerminatorFor(const PRJEntity& monitorPoint, double value, SolverControlListener* listener = nullptr);
  bool removeTerminator(const TerminatorRecord& record, SolverControlListener* listener = nullptr);
  bool removeTerminatorsOf(const PRJEntity& monitorPoint, SolverControlListener* listener = nullptr);
  bool removeTerminatorsOf(const PRJEntity& monitorPoint, double& value, SolverControlListener* listener = nullptr);
  bool removeTerminatorsBySerial(const ZYNSerial& monitorPoint);

  // For a monitor point that leaves the model and may return: its stop comes back to its own row, of which earlier undo
  // data may know.
  struct TakenStop {
    std::size_t row;
    PRJVarTerminator stop;
  };
  std::optional<TakenStop> takeStop(const PRJEntity& monitorPoint);
  void returnStop(const TakenStop& taken);

  void clearStops();                                 // also the one that a user has begun
  void exchangeRecords(RecordExchange& x) override;  // that one; the others stand among those of all variables

  const Terminators& getTerminators() const { return terminators_; }
  bool getStopValue(const PRJEntity& monitorPoint, double& value) const;  // false, and no change, without a stop
  double getDefaultStopValue() const;                                     // what the next one starts with

  void acceptTerminators(ZYNVisitor& visitor);
  void collectReferencedSerials(std::map<ZYNSerial, int>& serials) const override;
  std::ostream& print(std::ostream& stream) const override;

 private:
  using Rows = std::vector<zyndata::MonitorPointStop>;

  void updateResidualUnitCategory();
  Terminators::iterator findTerminator(const ZYNSerial& monitorPoint);
  Terminators::const_iterator findTerminator(const ZYNSerial& monitorPoint) const;
  bool remove(const ZYNSerial& monitorPoint, SolverControlListener* listener);
  void countUse(const ZYNSerial& monitorPoint, bool isNew) const;
  Rows getRows() const;
  Rows settle(const Rows& entered) const;
  void takeRows(const Rows& rows, SolverControlListener* listener);
  PRJVarTerminator makeTerminator(const zyndata::MonitorPointStop& row) const;

  uint32_t residualUnitCategory_ = SolverVariables::noUnitCategory;
  Terminators terminators_;
  std::optional<double> blankRow_;  // the sheet's row for the next stop: its temperature
  zyndata::AttributeResolver* resolver_;
};

// Whether one entity names another by serial.
bool entityRefersTo(const PRJEntity& entity, const PRJEntity& other);
