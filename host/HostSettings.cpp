/*
 * Builds the data sets that commands read and edit for a project's settings, and carries changed
 * sets back into the project. Each set sits in a HostBlock, which gets three functions: one makes
 * an empty set, one fills it from the project, and one applies a next set, with an old set for the
 * former values. The page classes join several data sets into one and pass calls on to each page
 * in turn. What a change means for the grid, the solution and the solved variables is settled here
 * too, right after the values are applied.
 */
#include "HostSettings.h"

#include "attributes/PRJFluidP.h"
#include "data/DataChangeRecord.h"
#include "datasets/ModelSetupChangeRecord.h"
#include "geometry/PRJOverAll.h"

using zyndata::ModelSetupChangeRecord;

namespace {

// What follows from a change of the model. The variables of the solver may be others now.
void follow(Project& project, const ModelSetupChangeRecord& changes) {
  using enum zyndata::SetupChange;
  ProjectState& state = project.state;
  // The checks do not exclude each other: a record with both transient and radiation puts the grid
  // out of date and lowers the solution to 0 as well. Gravity and sun only mark the solution.
  if (changes.has(dimensionality) || changes.has(transient)) state.gridOutOfDate = 1;
  if (changes.has(radiation) || changes.has(turbulence)) state.lowerSolutionTo(0);
  if (changes.has(gravity) || changes.has(solar)) state.solutionOutOfDate = 1;
  project.refreshSolvedVariables();
}

// Regions with a fluid of their own may have come, gone or been made flat since the variables were last worked out. To
// look at them changes nothing that a user would save.
void followRegions(Project& project) {
  // Kept across the refresh and put back, so that merely showing the pages does not leave the
  // project marked as changed.
  const auto modified = project.state.modified;
  project.refreshSolvedVariables();
  project.state.modified = modified;
}

// The fluid of the domain stands on the model's page, and is no setting of the model.
void applyFluid(Project& project, const zyndata::AttachmentProperty& next, zyndata::AttachmentProperty& old) {
  Interface::IProperty* fluid;
  // An untouched attachment and a removed one are different cases: the first returns here, the
  // second goes on with a null fluid and detaches the one of the domain.
  if (!next.getModifiedAttachment(fluid)) return;
  // Has to come before the replacement below, after which the former fluid could no longer be
  // asked for.
  old.setAttachment(project.getDomainFluid(), false);
  fluid ? static_cast<void>(project.setDomainFluid(fluid->entity().getSerial())) : project.detachDomainFluid();
}

void applyGrid(Project& project, zyndata::SystemGridDataSet& next, zyndata::SystemGridDataSet& old) {
  zyndata::DataChangeRecord changes;
  project.thermalGridSmooth.applyDataSet(next, old, changes, domainExtentOf(project));
  // Other changes on the grid page leave the mark alone; this record is not passed to follow().
  if (changes.has(zyndata::Change::gridConstraint)) project.state.gridOutOfDate = 1;
}

HostBlock<SolverPages>::Ways solverPages(Project& project, zyndata::AttributeResolver& resolver) {
  return {[&resolver] { return std::make_unique<SolverPages>(resolver); },
          [&project](SolverPages& set) {
            // Comes before the fill, which asks the solver whether temperature is available and
            // lists the variables as they are at that moment.
            followRegions(project);
            fillSolverPages(project, set, domainExtentOf(project));
          },
          [&project](SolverPages& next, SolverPages& old) {
            project.overallControl.applyDataSet(next.overall, old.overall);
            project.solver.applyTemperatureMonitoring(next.stops, old.stops);
            project.solver.applyDataSet(next.variables, old.variables);
            applyGrid(project, next.grid, old.grid);
            // Last, when all four pages have their new values.
            project.refreshSolvedVariables();
          }};
}

HostBlock<ModelPages>::Ways modelPages(Project& project, zyndata::AttributeResolver& resolver) {
  return {[&resolver] { return std::make_unique<ModelPages>(resolver); },
          [&project](ModelPages& set) {
            project.modelData.fillDataSet(set.model);
            set.model.fluidAttribute.initAttachment(project.getDomainFluid(), false);
            project.turbulence.fillDataSet(set.turbulence);
            project.gravity.fillDataSet(set.gravity);
            project.globalSettings.fillDataSet(set.global);
          },
          [&project](ModelPages& next, ModelPages& old) {
            // One record collects what model, turbulence and gravity report, so follow() runs
            // once, after the last page. The global settings and the fluid report nothing to it;
            // the refresh in follow() still comes after them.
            ModelSetupChangeRecord changes;
            project.modelData.applyDataSet(next.model, old.model, changes);
            applyFluid(project, next.model.fluidAttribute, old.model.fluidAttribute);
            project.turbulence.applyDataSet(next.turbulence, old.turbulence, changes);
            project.gravity.applyDataSet(next.gravity, old.gravity, changes);
            project.globalSettings.applyDataSet(next.global, old.global);
            follow(project, changes);
          }};
}

// Needs no resolver and ends without follow(): what is exported sets no out-of-date mark here.
HostBlock<zyndata::BciRomDataSet>::Ways reducedModel(Project& project) {
  using Set = zyndata::BciRomDataSet;
  return {[] { return std::make_unique<Set>(); }, [&project](Set& set) { project.solverExport.fillDataSet(set); },
          [&project](Set& next, Set& old) { project.solverExport.applyDataSet(next, old); }};
}

// For the data sets that the model's settings fill and apply by operations of their own.
template <class Set>
typename HostBlock<Set>::Ways waysOf(Project& project, std::function<std::unique_ptr<Set>()> make,
                                     void (PRJModelData::*fill)(zyndata::DataSet&),
                                     void (PRJModelData::*apply)(zyndata::DataSet&, zyndata::DataSet&,
                                                                 ModelSetupChangeRecord&)) {
  // The project is captured by reference and must outlive the block that holds these functions.
  // Fill and apply take plain DataSet references, so the compiler does not check that they belong
  // to the type of Set.
  return {std::move(make), [&project, fill](Set& set) { (project.modelData.*fill)(set); },
          [&project, apply](Set& next, Set& old) {
            ModelSetupChangeRecord changes;
            (project.modelData.*apply)(next, old, changes);
            follow(project, changes);
          }};
}

void fillSpecies(Project& project, zyndata::ConcentrationsDataSet& set) {
  project.modelData.fillConcentrationsDataSet(set);
  const auto& table = set.getConcentrationsTableProperty();
  for (std::size_t row = 0; row < table.getNumberOfRows(); ++row) {
    // Done after the fill, when the rows exist. It applies to each set from here, the block's own
    // and the one for trying.
    table.getNameCell(row)->visibility = zyndata::Visibility::readOnly;
  }
}

HostBlock<zyndata::ConcentrationsDataSet>::Ways species(Project& project, zyndata::AttributeResolver& resolver) {
  using Set = zyndata::ConcentrationsDataSet;
  return {[&resolver] { return std::make_unique<Set>(&resolver); }, [&project](Set& set) { fillSpecies(project, set); },
          [&project](Set& next, Set& old) {
            // The call demands a list for its records. It is dropped at the end of this function;
            // only the refresh of the variables follows.
            std::vector<ConcentrationRecord> nobodyAsks;
            project.modelData.applyConcentrationsDataSet(next, old, nobodyAsks);
            project.refreshSolvedVariables();
          }};
}

}  // namespace

Vector3D domainExtentOf(Project& project) {
  // Without a thermal domain the callers get a default-made vector and need no null check of their
  // own.
  PRJOverAll* const domain = project.getThermalDomain();
  return domain ? domain->getGlobalExtentSize() : Vector3D();
}

void fillSolverPages(Project& project, SolverPages& set, const Vector3D& extent) {
  const bool isTransient = project.modelData.isTransient();
  const bool heats = project.solver.getInitVarList().isVariableAvailable(SolverVariable::temperature);
  // The last argument is true only for a model that solves for temperature and is not transient.
  project.overallControl.fillDataSet(set.overall, &project.getUnitSettings(), heats && !isTransient);
  set.stops.transient = isTransient;
  project.solver.fillTemperatureMonitoring(set.stops);
  project.solver.fillDataSet(set.variables);
  project.thermalGridSmooth.fillDataSet(set.grid, extent);
  zyndata::show(false, set.grid.maximumAspectRatio, set.grid.totalNoOfCells);  // of a grid, which nobody keeps here
}

// Pages

zyndata::Property* SettingsPages::getProperty(unsigned id) const {
  // The order of pages_ decides: if an id is on both the overall and the variables page, the one
  // of overall is returned. For the other one, its page has to be asked directly.
  for (const DataSet* const page : pages_) {
    if (zyndata::Property* const setting = page->getProperty(id)) return setting;
  }
  return nullptr;
}

void SettingsPages::getProperties(std::vector<zyndata::Property*>& all) const {
  for (const DataSet* const page : pages_) page->getProperties(all);
}

void SettingsPages::fillPropertySheet(zyndata::PropertySheet& sheet) {
  // The group outlives the call and is shared by the pages made with host(), so it is emptied
  // before they fill the sheet again.
  group_.clearMembers();
  for (DataSet* const page : pages_) page->fillPropertySheet(sheet);
  sheet.addGroup(group_);
}

void SettingsPages::updateVisibility() {
  for (DataSet* const page : pages_) page->updateVisibility();
}

SolverPages::SolverPages(zyndata::AttributeResolver& resolver)
    : SettingsPages(resolver, "solverControl", "SolverControl") {
  // The list holds addresses of members of this object, so it is filled in the body, once they are
  // built.
  pages_ = {&overall, &stops, &variables, &grid};
}

ModelPages::ModelPages(zyndata::AttributeResolver& resolver) : SettingsPages(resolver, "modelSetup", "ModelSetup") {
  pages_ = {&model, &turbulence, &gravity, &global};
}

void ModelPages::fillPropertySheet(zyndata::PropertySheet& sheet) {
  SettingsPages::fillPropertySheet(sheet);
  // After the base call, since that starts by emptying the group.
  model.fillStoredVariablesGroup();
}

// Managers

HostSolverControl::HostSolverControl(Project& project, zyndata::AttributeResolver& resolver)
    : pages_(project, solverPages(project, resolver)), export_(project, reducedModel(project)) {}

const zyndata::PropertySheet* HostSolverControl::getPropertySheet() {
  // The sheet is a member and is rebuilt on each call, so a pointer from an earlier call shows the
  // new content.
  sheet_.clear();
  getDataSet()->fillPropertySheet(sheet_);
  return &sheet_;
}

// All three blocks end their apply in follow(), so sun and visibility can put grid and solution
// out of date just as the model pages can.
HostModelConfig::HostModelConfig(Project& project, zyndata::AttributeResolver& resolver)
    : pages_(project, modelPages(project, resolver)),
      solar_(project, waysOf<zyndata::SolarDataSet>(
                          project, [] { return std::make_unique<zyndata::SolarDataSet>(nullptr); },
                          &PRJModelData::fillSolarDataSet, &PRJModelData::applySolarDataSet)),
      visibility_(project,
                  waysOf<zyndata::VisibilityDataSet>(
                      project, [&resolver] { return std::make_unique<zyndata::VisibilityDataSet>(nullptr, &resolver); },
                      &PRJModelData::fillVisibilityDataSet, &PRJModelData::applyVisibilityDataSet)) {}

HostSpecies::HostSpecies(Project& project, zyndata::AttributeResolver& resolver)
    : project_(project), species_(project, species(project, resolver)) {}

zyndata::ConcentrationsDataSet* HostSpecies::getInitialisedConcentrationsDataSet() {
  // Apart from the block's set, so that trying values does not touch that one. The set from the
  // previous call is destroyed here, and pointers to it end.
  tried_ = std::make_unique<zyndata::ConcentrationsDataSet>(species_.get()->getAttributeResolver());
  fillSpecies(project_, *tried_);
  return tried_.get();
}
