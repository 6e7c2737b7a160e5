// What the host's project solves and how, as commands set it: the solver's control, the model, the sun, the visibility
// through smoke, and the species.
#pragma once

#include "HostBlock.h"
#include "datasets/ConcentrationsDataSet.h"
#include "datasets/GlobalDataSet.h"
#include "datasets/GravityDataSet.h"
#include "datasets/ModelDataSet.h"
#include "datasets/MonitorPointStopDataSet.h"
#include "datasets/OverallControlDataSet.h"
#include "datasets/SolarDataSet.h"
#include "datasets/SystemGridDataSet.h"
#include "datasets/TurbulenceDataSet.h"
#include "datasets/VariableControlDataSet.h"
#include "datasets/VisibilityDataSet.h"
#include "hostdata/BciRomDataSet.h"
#include "zyninterface/SettingsManagers.h"

// Pages that a manager hands out as one data set, with one group on its sheet. Ids occur twice among them, so each page
// looks for its own.
class SettingsPages : public zyndata::DataSet {
 public:
  std::unique_ptr<DataSet> clone() const override { return nullptr; }
  zyndata::Property* getProperty(unsigned id) const override;  // of the first page that has it
  void getProperties(std::vector<zyndata::Property*>& all) const override;
  void fillPropertySheet(zyndata::PropertySheet& sheet) override;
  void updateVisibility() override;

 protected:
  SettingsPages(zyndata::AttributeResolver& resolver, std::string_view group, std::string_view tab)
      : DataSet(&resolver), group_(group, tab) {}
  template <class Listener>
  zyndata::PageHost<Listener> host() {
    return {group_, nullptr, getAttributeResolver()};
  }

  std::vector<DataSet*> pages_;

 private:
  zyndata::LogicalGroup group_;
};

struct SolverPages final : SettingsPages {
  explicit SolverPages(zyndata::AttributeResolver& resolver);

  zyndata::OverallControlDataSet overall{host<SolverControlListener>()};
  zyndata::MonitorPointStopDataSet stops{host<SolverControlListener>()};
  zyndata::VariableControlDataSet variables{host<SolverControlListener>()};
  zyndata::SystemGridDataSet grid;
};

// The extent of the domain, in m. The largest cells of the grid are given in percent of it.
Vector3D domainExtentOf(Project& project);

// With the variables that the project solves for at that moment.
void fillSolverPages(Project& project, SolverPages& set, const Vector3D& extent);

struct ModelPages final : SettingsPages {
  explicit ModelPages(zyndata::AttributeResolver& resolver);
  void fillPropertySheet(zyndata::PropertySheet& sheet) override;

  zyndata::ModelDataSet model{host<ModelSetupListener>()};
  zyndata::TurbulenceDataSet turbulence{host<ModelSetupListener>()};
  zyndata::GravityDataSet gravity{host<ModelSetupListener>()};
  zyndata::GlobalDataSet global{host<ModelSetupListener>()};
};

class HostSolverControl final : public zyninterface::GuiSolutionControlInterfaceManager {
 public:
  HostSolverControl(Project& project, zyndata::AttributeResolver& resolver);

  SolverPages* getDataSet() override { return pages_.get(); }
  bool setData(zyndata::DataSet& set, zyninterface::PreviousDataSet& old) override { return pages_.set(set, old); }
  const zyndata::PropertySheet* getPropertySheet() override;
  void takeUnits(const UnitSettings& before) { pages_.takeUnits(before), export_.takeUnits(before); }

  // What is exported of a reduced-order model.
  zyndata::BciRomDataSet* getBciRomDataSet() override { return export_.get(); }
  bool setBciRomDataSet(zyndata::DataSet& set, zyninterface::PreviousDataSet& old) override {
    return export_.set(set, old);
  }

 private:
  HostBlock<SolverPages> pages_;
  HostBlock<zyndata::BciRomDataSet> export_;
  zyndata::PropertySheet sheet_;
};

class HostModelConfig final : public zyninterface::GuiModelConfigInterfaceManager {
 public:
  HostModelConfig(Project& project, zyndata::AttributeResolver& resolver);

  ModelPages* getDataSet() override { return pages_.get(); }
  bool setData(zyndata::DataSet& set, zyninterface::PreviousDataSet& old) override { return pages_.set(set, old); }
  void takeUnits(const UnitSettings& before) {
    pages_.takeUnits(before), solar_.takeUnits(before), visibility_.takeUnits(before);
  }
  zyndata::SolarDataSet* getSolarDataSet() override { return solar_.get(); }
  bool setSolarData(zyndata::DataSet& set, zyninterface::PreviousDataSet& old) override { return solar_.set(set, old); }
  zyndata::VisibilityDataSet* getVisibilityDataSet() override { return visibility_.get(); }
  bool setVisibilityData(zyndata::DataSet& set, zyninterface::PreviousDataSet& old) override {
    return visibility_.set(set, old);
  }

 private:
  HostBlock<ModelPages> pages_;
  HostBlock<zyndata::SolarDataSet> solar_;
  HostBlock<zyndata::VisibilityDataSet> visibility_;
};

class HostSpecies final : public zyninterface::GuiConcentrationsInterfaceManager {
 public:
  HostSpecies(Project& project, zyndata::AttributeResolver& resolver);

  zyndata::ConcentrationsDataSet* getConcentrationsDataSet() override { return species_.get(); }
  zyndata::ConcentrationsDataSet* getInitialisedConcentrationsDataSet() override;
  bool setData(zyndata::DataSet& set, zyninterface::PreviousDataSet& old) override { return species_.set(set, old); }

 private:
  Project& project_;
  HostBlock<zyndata::ConcentrationsDataSet> species_;
  std::unique_ptr<zyndata::ConcentrationsDataSet> tried_;  // what a command tries first
};
