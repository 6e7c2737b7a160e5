// What the solver's settings of one field variable share: the entity knows its variable by code, and so finds its own
// part of the sheet that holds the settings of all variables. A class lists its fields against that part:
//
//   class PRJSolControl : public VariableEntity<PRJSolControl, SolControlRecord, zyndata::VariableData,
//                                               &ZYNVisitor::visitPRJSolControl,
//                                               &SolverControlListener::solverControlChanged> {
//    public:
//     using VariableEntity::VariableEntity;
//     void exchangePart(zyndata::Exchange& x, zyndata::VariableData& part);
//   };
//
// Rows of which the listener hears mark `Change::parameter`. The units of the sheet belong to `SolverControls`.
#pragma once

#include <cstdint>
#include <memory>
#include <type_traits>

#include "data/DataChangeRecord.h"
#include "data/Exchange.h"
#include "datasets/VariableControlDataSet.h"
#include "settings/SettingsEntity.h"
#include "settings/SolverControlListener.h"

template <class Self, class RecordType, class Part, auto Visit, auto Changed>
class VariableEntity : public SettingsEntity<Self, RecordType, thermalAnalysis, Visit> {
 public:
  using Record = RecordType;
  using SettingsEntity<Self, Record, thermalAnalysis, Visit>::SettingsEntity;

  uint32_t getVariableId() const { return this->data.variableId; }
  bool sameVariable(const Self& other) const { return getVariableId() == other.getVariableId(); }

  void fillDataSet(zyndata::VariableControlDataSet& set) { zyndata::fill(self(), set); }
  void applyDataSet(zyndata::VariableControlDataSet& next, zyndata::VariableControlDataSet& previous,
                    zyndata::DataChangeRecord* changes = nullptr) {
    applyPage(next, previous, changes);
  }

  // The same with the part of any variable, without units; nobody is told.
  void fillVariablePart(Part& part) {
    PartPage page(part);
    PartOwner owner{self()};
    zyndata::fill(owner, page);
  }
  bool applyVariablePart(Part& next, Part& previous) {  // whether anything was changed
    PartPage now(next), old(previous);
    PartOwner owner{self()};
    zyndata::DataChangeRecord nobodyAsks;
    return zyndata::apply(owner, now, old, nobodyAsks);
  }

  void exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
    auto* const set = dynamic_cast<zyndata::VariableControlDataSet*>(&all);
    if (Part* const part = set ? partOf(*set) : nullptr) self().exchangePart(x, *part);
  }

 protected:
  template <class Page>
  void applyPage(Page& next, Page& previous, zyndata::DataChangeRecord* changes) {
    zyndata::DataChangeRecord own;
    zyndata::apply(self(), next, previous, own);
    if (!own.has(zyndata::Change::parameter)) return;
    if (changes) changes->mark(zyndata::Change::parameter);
    if (SolverControlListener* const listener = next.getListener()) (listener->*Changed)(self());
  }

 private:
  struct PartPage : zyndata::DataSet {
    explicit PartPage(Part& part) : part(part) {}
    std::unique_ptr<DataSet> clone() const override { return nullptr; }
    void fillPropertySheet(zyndata::PropertySheet&) override {}
    Part& part;
  };
  struct PartOwner {
    Self& entity;
    void exchange(zyndata::Exchange& x, zyndata::DataSet& page) {
      entity.exchangePart(x, static_cast<PartPage&>(page).part);
    }
  };

  Self& self() { return static_cast<Self&>(*this); }
  Part* partOf(zyndata::VariableControlDataSet& set) const {
    if constexpr (std::is_same_v<Part, zyndata::VariableData>) {
      return set.findVariable(getVariableId());
    } else {
      return set.findInitialVariable(getVariableId());
    }
  }
};
