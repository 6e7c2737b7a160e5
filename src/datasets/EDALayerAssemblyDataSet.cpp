/*
 * Shows how a stack of layers is spaced: a switch and a table with one row per layer. The
 * constructor sets up the table's two columns, on which setLayerOffsets relies when it writes the
 * cells of new rows by position.
 */
#include "datasets/EDALayerAssemblyDataSet.h"

namespace zyndata {

EDALayerAssemblyDataSet::EDALayerAssemblyDataSet(AttributeResolver* resolver) : Cloned(resolver) {
  equispaced.setForceChanged(true);
  layerOffsetTable.setForceChanged(true);
  layerOffsetTable.setRowsCountAsContent(false);
  layerOffsetTable.addColumn({"layer", ValueType::integer});
  layerOffsetTable.addColumn({"offset", layerOffsetLengthUnit});
}

EDALayerAssemblyDataSet::~EDALayerAssemblyDataSet() = default;

void EDALayerAssemblyDataSet::setLayerOffsets(std::span<const double> offsets) {
  // Old rows go first, so a second call replaces the table. Offsets 0 and 0.001 give rows (0, 0)
  // and (1, 0.001).
  layerOffsetTable.deleteAllRows();
  for (int layer = 0; double offset : offsets) {
    const TableRow& row = layerOffsetTable.createRow();
    cellOf<Count>(row, 0).initValue(layer++);
    cellOf<Number>(row, 1).initValue(offset);
  }
  layerOffsetTable.setLoaded();
}

void EDALayerAssemblyDataSet::fillPropertySheet(PropertySheet& sheet) {
  layOut(sheet, constructionData_, equispaced, layerOffsetTable);
  LocationDataSet::fillPropertySheet(sheet);
}

void EDALayerAssemblyDataSet::appendFindProperties(FindProperties& list) {
  list.push_back(find<Switch>(147, "equispaced"));
}

}  // namespace zyndata
