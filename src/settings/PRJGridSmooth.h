// The settings of the system grid: how each direction is divided and how gently its cells grow. The project has one for
// each analysis. What they do to the lines of a grid is in `gridding/LinesBySettings.h` and `gridding/GridSmoothing.h`.
#pragma once

#include "base/Vector3D.h"
#include "records/GridSmoothRecord.h"
#include "settings/SettingsEntity.h"

namespace zyndata {
class DataChangeRecord;
}

class PRJGridSmooth
    : public SettingsEntity<PRJGridSmooth, GridSmoothRecord, availabilityUnset, &ZYNVisitor::visitPRJGridSmooth> {
 public:
  PRJGridSmooth() = default;
  explicit PRJGridSmooth(const GridSmoothRecord& record) { setRecord(record); }

  void setRecord(const GridSmoothRecord& record);  // its mask says which analysis the settings are for
  const GridSmoothRecord& getRecordData() const { return data; }
  double getMaxSizePercent(int direction) const;  // 1 x, 2 y, any other z
  uint32_t getAutomaticGridding() const { return data.automaticGridding; }
  void setAutomaticGridding(uint32_t on) { data.automaticGridding = on; }
  void setDirection(uint32_t direction) { data.direction = direction; }  // the one on show: 0 all together

  // The sheet shows sizes, of which the largest is kept in percent of the domain's extent, in metres.
  void fillDataSet(zyndata::DataSet& set, const Vector3D& extent);
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& changes,
                    const Vector3D& extent);
};
