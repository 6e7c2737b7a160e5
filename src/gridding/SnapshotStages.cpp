/*
 * Adds the layers of the clustering to the snapshot tree, with their cuts and refinement records,
 * and lists of spaces that share one assembly.
 */
#include "files/NumberText.h"
#include "gridding/GridLayer.h"
#include "gridding/SnapshotTree.h"
#include "model/PRJAssembly.h"

void SnapshotTree::addUncuttables(std::string_view name, std::span<GridSpace* const> spaces) {
  if (!isLevelOn(1)) return;
  constexpr std::string_view all = "NON_DECOMPOSE_REPROCESS";
  // Has to exist before `addSpaces` runs, whose `provide` would otherwise create it without
  // putting it under `overlap_calc`.
  if (!findParent(all)) addAssemblyUnder(all, provide("overlap_calc"));
  addSpaces(name, spaces, all);
}

SnapshotTree::Layer SnapshotTree::addLayer() {
  if (!isLevelOn(1)) return {};
  provide("cluster_layers");
  // Numbers keep the assemblies of several layers apart. The other two hang from this one by
  // pointer, so they do not depend on the name it ends up with.
  PRJAssembly* const whole = addAssembly("layer_build", "cluster_layers", numbered);
  return {whole, addAssemblyUnder("invalid_debug_asm", whole, numbered),
          addAssemblyUnder("cut_process", whole, numbered)};
}

void SnapshotTree::addCut(const SettledCut& cut, const Layer& layer) {
  addBoxCuboid(cut.piece, layer.cuts,
               std::string(cut.finder) + '_' + toString(cut.fillRatio) + '_' + toString(cut.relativeVolume));
}

void SnapshotTree::addRecords(const GridLayer& layer) {
  addRecords("resolver_objs", layer.resolvedObjectRecords, layer.snapshot.whole);
  addRecords("unresolver_objs", layer.objectRecords, layer.snapshot.whole);
  addRecords("unresolver_grids", layer.gridRecords, layer.snapshot.whole);
}
