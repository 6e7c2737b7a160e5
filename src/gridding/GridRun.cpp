/*
 * Sets up the state that the steps of a grid run share, and takes it apart again. The constructor
 * settles the smoothing and makes the root space and the domain's line list; regions lent to the
 * model are remembered in `clusters_`, so that takeFromModel can get them back. The model's
 * objects hold plain pointers to spaces, which is why unlinkObjects has to run before the spaces
 * go.
 */
#include "gridding/GridRun.h"

#include <algorithm>
#include <utility>

#include "base/EnvironmentSetup.h"
#include "gridding/GridEnvironment.h"
#include "model/PRJAssembly.h"

namespace {

// Without a smallest size, cells are divided until there is no memory left.
GridSmoothRecord orThatOfANewProject(const GridSmoothRecord* settings) {
  GridSmoothRecord used = settings ? *settings : GridSmoothRecord();
  for (GridSmoothRecord::Direction& direction : used.directions) {
    // Written as a negation so that NaN is replaced too, as are zero and negative sizes.
    if (!(direction.minimumSize > 0)) direction.minimumSize = GridSmoothRecord::Direction().minimumSize;
  }
  return used;
}

std::array<float, 3> smallestCells(const GridSmoothRecord& settings) {
  const auto& [x, y, z] = settings.directions;
  return {x.minimumSize, y.minimumSize, z.minimumSize};
}

// The largest cells go with the domain, and the smallest don't. Where a domain has become too small for both, the
// largest are as for somebody who chooses them anew.
GridSmoothRecord withLargerCells(GridSmoothRecord settings, const GridSmoothRecord& smallest, const Vector3D& extent) {
  for (int i = 0; i < 3; ++i) {
    const float minimum = smallest.directions[i].minimumSize;
    float& percent = settings.directions[i].maximumSize;
    // The largest size is a percentage of the extent. With an extent of 0.1, a smallest size of
    // 0.002 and 1 percent, the cell would be 0.001, so the setting becomes 200 * 0.002 / 0.1 = 4
    // percent, or 0.004: twice the smallest. Zero or less is left as it is.
    if (percent > 0 && percent * extent[i] / 100 <= minimum) percent = static_cast<float>(200 * minimum / extent[i]);
  }
  return settings;
}

}  // namespace

GridSwitches::GridSwitches() {
  const auto isTrue = [](const char* variable) { return readEnvironment(variable) == "true"; };
  if (const auto text = readEnvironment("ZYNTEST_GRIDDING_USE_CLUSTERING"); text == "true" || text == "false") {
    clusters = text == "true";
  }
  writesStatistics = isTrue("ZYNTEST_GRIDDING_STATS_DUMP");
  takesAllKeyLines = isTrue("ZYNTEST_GRIDDING_KEYLINES2");
  cutsFans = isTrue("ZYNTEST_GRIDDING_FANS");
  cutsSlopes = isTrue("ZYNTEST_GRIDDING_SLOPES");
  cutsPackages = readEnvironment("ZYNTEST_CC_CONVERT") == "2";
}

GridRun::GridRun(const GridInput& input)
    : GridRun(input, GridEnvironment::instance().decideRules(input.griddingVersion)) {}

GridRun::GridRun(const GridInput& input, const GridRules& rules)
    : input(input),
      smoothing(orThatOfANewProject(input.smoothing)),
      thermalSmoothing(
          withLargerCells(orThatOfANewProject(input.thermalSmoothing), smoothing, input.domain->getGlobalBox().size())),
      rules(rules),
      snapshots(input.snapshots),
      rootLines(input.domain->getGlobalBox(), smallestCells(smoothing), input.domain) {
  // The space reads the run's `rules` while it is being made, so they have to be set by now.
  root = &makeSpace(input.domain->getGlobalBox(), input.domain, GridSpace::localized);
  rootLines.setRules(rules);
  root->setName("gridzero");
  root->minimumCellSize = smallestCells(smoothing);
  gridSpaces = {root};
}

// Links go first, because unlinkObjects looks into the spaces to see whose they are. Nobody takes
// the regions that takeFromModel returns, so they are destroyed at once. Spaces and helpers are
// popped one by one from the end, which fixes the order of their destruction.
GridRun::~GridRun() {
  unlinkObjects();
  takeFromModel();
  for (PRJTransfObj* const object : listObjects()) object->grid.inflates = {};  // the boxes that users see are without
  while (!spaces_.empty()) spaces_.pop_back();
  while (!helpers_.empty()) helpers_.pop_back();
}

std::vector<GridSpace*> GridRun::listSpacesOutsideTree() const {
  std::vector<GridSpace*> outside;
  for (const auto& space : spaces_) {
    if (space.get() != root && space->isLocalized() && !space->enclosing) outside.push_back(space.get());
  }
  return outside;
}

PRJAssembly& GridRun::addToModel(std::unique_ptr<PRJAssembly> clusters) {
  const PRJComposite::KeepNames keepNames;
  return *(clusters_ = input.root->lend(std::move(clusters)));
}

std::unique_ptr<PRJAssembly> GridRun::takeFromModel() {
  if (!clusters_) return nullptr;
  // listObjects reaches the regions only while they are in the model, so their links have to be
  // cleared before they are taken out.
  unlinkObjects();
  PRJComposite::Objects regions;
  clusters_->releaseChildrenInto(regions);
  // The returned ownership is let go here because the next line takes the same pointer; otherwise
  // the regions' parent would be deleted twice.
  input.root->removeChild(*clusters_).release();
  std::unique_ptr<PRJAssembly> clusters(std::exchange(clusters_, nullptr));
  clusters->addAll(std::move(regions));
  return clusters;
}

std::vector<PRJTransfObj*> GridRun::listObjects() const {
  std::vector<PRJTransfObj*> objects{input.domain};
  if (input.root) {
    objects.push_back(input.root);
    input.root->appendDescendants(objects);
  }
  return objects;
}

void GridRun::unlinkObjects() {
  // The cast gives null for a null link and for an object that is no space, so these are left
  // alone, as are spaces of another run.
  const auto isOurs = [this](const PRJTransfObj* linked) {
    const auto* const space = dynamic_cast<const GridSpace*>(linked);
    return space && &space->run == this;
  };
  for (PRJTransfObj* object : listObjects()) {
    GridState& grid = object->grid;
    bool linked = false;
    const auto clear = [&](auto*& link) {
      if (!isOurs(link)) return;
      link = nullptr;
      linked = true;
    };
    clear(grid.space);
    std::ranges::for_each(grid.axisSpaces, clear);
    clear(grid.localizedSpace);
    clear(grid.inflationSpace);
    if (linked) grid.givesKeyPoints = true;
  }
}
