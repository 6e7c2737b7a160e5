// A semiconductor die: a block of one material that gives off its heat at its top face, spread evenly or by a map of
// sources. The map is a list of rectangles or a grid of equal cells, each with a power of its own.
#pragma once

#include <span>

#include "datasets/DieDiscreteSourceProperty.h"
#include "datasets/DieTotalCoverageSourceProperty.h"
#include "geometry/BoardComponentBody.h"
#include "records/DieRecord.h"
#include "smartparts/PartOfOneMaterial.h"
#include "smartparts/RectangleOverlap.h"

// A rectangle from the die's lower corner, in metres, and its power in watts.
using DieSourceRow = zyndata::DieDiscreteSourceRecord;

class GODie : public BoardComponentBody<
                  PartOfOneMaterial<GODie, DieRecord, &DieRecord::material, TypeCode::die, &ZYNVisitor::visitGODie>> {
 public:
  enum Problem : uint32_t {
    noSizeX = 1,
    noSizeY,
    noSizeZ,
    badSource,
    badOrOverlappingSource,
    noMaterial,
    tooManySources
  };
  static constexpr AttachRule attachRules[] = {{AttributeType::material, "material", Scope::inheritable, notOn(7)},
                                               {AttributeType::surface, "surfacefinish", Scope::finish, notOn(7)},
                                               {AttributeType::radiation, "radiation", Scope::face, notOn(7)}};
  using BoardComponentBody::BoardComponentBody;

  static void derive(DieRecord& record);

  bool hasVolume() const override { return true; }
  bool canDecompose() const override { return true; }
  Pieces decompose() override;  // its material goes to the block alone
  std::vector<uint32_t> validate() const override;
  uint32_t countPrimitives() override;
  bool resize(const Vector3D& size) override;
  ZYNDoubleBox getLocalBoundingBox() override;

  // The sum of the sources that the model has, in watts.
  double computeTotalPower() const;
  bool getTotalPower(double& power, PowerMemo* = nullptr) override { return power = computeTotalPower(), true; }
  bool getFixedPower(double& power) override { return getTotalPower(power); }

  // The sources of either kind. Those that are not in force are kept.
  const std::vector<DieSourceRow>& getDiscreteRows() const { return rows_; }
  const std::vector<double>& getTotalCoverageCells() const { return cells_; }  // row by row, from the top
  void appendDiscreteRow(const DieSourceRow& row);
  void appendTotalCoverageCell(double power) { appendTotalCoveragePowers({&power, 1}); }
  void appendTotalCoveragePowers(std::span<const double> powers);
  void clearDiscreteRows();
  void clearTotalCoverageCells();
  void setDiscretePowers(std::span<const double> powers);  // ignored unless there is one for each row
  void setUniformPower(double power);                      // ignored while the power is not uniform
  void scalePower(double factor);
  void copyPowersFrom(const GODie& other);  // of the rows and cells that both have
  uint32_t getPowerUnit() const { return record_.powerUnit; }
  void setPowerUnit(uint32_t unit) { record_.powerUnit = unit; }

  // Marks the rectangles that do not fit. 0: all do; 1: some overlap; 2: some lie outside, or are none. Throws
  // std::out_of_range when there are fewer flags than rectangles.
  uint32_t validateSourceTable(std::span<const PlaneRectangle> sources, std::vector<unsigned>& flags) const;

  void fillDataSet(zyndata::DataSet& set) override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record) override;
  void refreshDataSet(zyndata::DataSet& set) override;

 protected:
  void makePrimitives() override;
  uint32_t& sizeUnit() override { return record_.lengthUnit; }

 private:
  bool hasRectangles() const { return record_.dissipationType == 1 && record_.sourceType == 0; }
  bool hasCells() const { return record_.dissipationType == 1 && record_.sourceType == 1; }
  bool isOutside(const PlaneRectangle& source) const;
  std::vector<PlaneRectangle> getRectangles() const;
  std::vector<DieSourceRow> listSources() const;  // what the model has
  std::vector<DieSourceRow> listCells() const;
  zyndata::DiePowerGrid getGrid() const { return getGrid(record_.numberInX, record_.numberInY); }
  zyndata::DiePowerGrid getGrid(uint32_t columns, uint32_t rows) const;
  void takeGrid(const zyndata::DiePowerGrid& grid);

  std::vector<DieSourceRow> rows_{{0, 0.001, 0, 0.001, 0, "DiscreteSource1"}};
  std::vector<double> cells_ = std::vector<double>(25);
};
