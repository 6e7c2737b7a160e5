// A grid directory: what a solution holds of one grid. That are its lines, a field for each solver variable at the
// start and at the end of the solution, arrays of the geometry, the temperatures of surfaces, and a catalog of the
// value ranges at the end. In a scenario it has an end and surfaces of its own; everything else is that of the base's
// directory of the same grid, which it asks for each time.
#pragma once

#include <memory>
#include <optional>

#include "data/SolverVariables.h"
#include "files/JointChange.h"
#include "solution/PDDirectory.h"
#include "solution/PDGridFile.h"
#include "solution/PDSerialMapFile.h"
#include "solution/PSDField.h"

class PDSolution;
class PDSurfaceTable;

enum class SnapShot { start, end, both };

class PDMsp : public PDDirectory {
 public:
  using Extents = std::array<std::size_t, 3>;

  explicit PDMsp(int gridId, bool readOnly = false, PDSolution* baseSolution = nullptr);
  ~PDMsp() override;

  bool build() override;
  PDMsp* getBase() const;                  // null without one, and where the base does not have this grid
  bool hasGrid() const { return root(); }  // false in a scenario for a grid that is gone

  // --- The grid

  std::uint32_t getNX() const { return count(0); }  // cells, with those beyond the faces
  std::uint32_t getNY() const { return count(1); }
  std::uint32_t getNZ() const { return count(2); }
  std::uint32_t getNT() const;
  Extents getExtents() const { return {getNX(), getNY(), getNZ()}; }

  PRJGrid* getGrid();  // without those in it; read once
  PRJGrid* reloadGrid();
  void keepOnly(const PRJGrid& read);  // which stands here by now: another one that was kept goes
  std::unique_ptr<PRJGrid> readGridCopy();
  void followDisk(const PRJGrid* given = nullptr);  // after the grids were written, perhaps from the one given

  // For each cell the id of the grid that has it, made by `ResultMapping.h`. Another grid forgets it.
  const PSDField* getGridMap() const;
  void setGridMap(PSDField map);
  void forgetGridMap() { gridMap_.reset(); }

  PDSerialMapFile* getSerialMap() const;
  std::string getTempPath() const;

  // --- The catalog. Others write it, too, such as the solver: what they have entered stays.

  bool writeStatus() override;
  void readStatus() override;
  void readStatusFrom(const std::string& path);  // of another directory

  // Of the fields at the end, in the order in which they were set. Those of a grid that had other cells are gone.
  void setRange(std::uint32_t code, double lower, double upper);
  bool getRange(std::uint32_t code, double& lower, double& upper) const;
  std::uint32_t getRangeVariable(std::size_t position) const;  // 0 past the last one
  std::vector<std::uint32_t> getRangeVariables() const;
  void clearRanges() { ranges_.clear(), entered_.clear(); }
  static bool beginCatalog(const std::string& path, const Extents& cells);  // of a grid without results

  // --- Parts of the directory. What a scenario shares with its base is not purged from here.

  bool purgeResults() override;
  bool purgeChild(std::string_view name);
  bool purgeSnapShot(SnapShot which);
  bool hasSnapShot(SnapShot which) const;
  // Takes over what another grid directory holds, or a project of the older layout. Raises a PDError where that fails.
  bool copyFromDirectory(const std::string& source);

  // --- Fields. One that does not hold exactly the values of this grid is not there. The catalog follows every change.

  std::optional<PSDField> readField(SnapShot which, std::uint32_t code) const;
  // Components of a vector stand between two cells: here each cell gets the mean along their axis.
  std::optional<PSDField> readCellCentredField(SnapShot which, std::uint32_t code) const;
  std::optional<PSDField> readFieldPlane(SnapShot which, std::uint32_t code, std::size_t plane) const;  // z, from 1
  bool writeField(SnapShot which, std::uint32_t code, const PSDField& field);
  bool removeField(SnapShot which, std::uint32_t code);
  std::string getFieldDirectory(SnapShot which) const;

  bool computeSpeed();  // from the components of the velocity at the end
  // The fields at the end of another grid, each cell with the value of the cell that holds its centre.
  bool mapFieldsFrom(PDMsp& other);
  bool canMapFieldsFrom(const PDMsp& other) const;  // there are as many here, or none
  // From this directory or another one of the same cells. From the start these are the variables that begin with a
  // value.
  bool copySnapShot(SnapShot from, SnapShot to, const PDMsp* source = nullptr);
  bool copyFieldFile(SnapShot from, SnapShot to, std::uint32_t code, const PDMsp* source = nullptr);

  static const char* getVariableName(std::uint32_t code) { return SolverVariables::getName(code); }
  static std::uint32_t getVariableUnitCategory(std::uint32_t code) { return SolverVariables::getUnitCategory(code); }

  // --- Arrays of the geometry, by the variable's category (`SolverVariables`) or by its id

  std::optional<PSDField> readGeometryArray(std::uint32_t category) const;
  std::optional<PSDField> readGeometryArrayById(int id) const;
  PSDField* readGeometryArrayCached(std::uint32_t category, PSDFieldCache& cache) const;
  PSDField* readGeometryArrayByIdCached(int id, PSDFieldCache& cache) const;
  bool writeGeometryArray(std::uint32_t category, const PSDField& field);
  bool writeGeometryArrayById(int id, const PSDField& field);
  std::string getGeometryArrayPath(int id) const;

  // Whether the cell's tag says that it is in the band from 10 to 12. Cells count from 1.
  static bool tagInBand(const PSDField* tags, std::size_t i, std::size_t j, std::size_t k);
  static bool tagOutsideBand(const PSDField* tags, std::size_t i, std::size_t j, std::size_t k) {
    return !tagInBand(tags, i, j, k);
  }

  // --- Temperatures of surfaces

  bool hasSurfaceFiles() const;
  bool readSurfaceFile(std::uint32_t variable, unsigned direction, PDSurfaceTable& table) const;
  bool writeSurfaceFile(PDSurfaceTable& table);

 private:
  // A file of values, one for each cell or face.
  struct ArrayPlace {
    const PDDirectory* directory;
    std::string_view name;
    Extents extents;

    bool exists() const { return directory && !name.empty() && directory->exists(); }
    std::string getPath() const { return directory->getPath() + std::string(name); }
  };
  static std::optional<class ResultReader> open(const ArrayPlace& place);
  static std::optional<PSDField> read(const ArrayPlace& place);
  static bool write(JointChange& change, const ArrayPlace& place, const PSDField& field);

  const PDMsp* root() const;  // the end of the chain of bases; null where it does not have this grid
  std::uint32_t count(std::size_t axis) const;
  std::unique_ptr<PRJGrid> readAndCount();
  PDDirectory* getSnapShot(SnapShot which) const;
  ArrayPlace placeOfField(SnapShot which, std::uint32_t code) const;
  ArrayPlace placeOfArray(int id) const;
  bool storeField(JointChange& change, std::uint32_t code, const PSDField& field);  // at the end, with its range
  void setRangeOf(std::uint32_t code, const PSDField& field);
  void findRanges();  // of the fields that stand at the end
  bool copyField(JointChange& change, SnapShot from, SnapShot to, std::uint32_t code, const PDMsp& source);
  bool purgeEnd();
  bool writeCatalog(const std::string& path);
  void followCatalog();
  void noteCatalog();
  void dropRange(std::uint32_t code);
  const std::vector<PSDVariableRange>& getRanges() const;
  void followGrid();
  std::string getHome() const;  // of all changes to the solution
  // Runs a step that makes fields anew. Those at the end and the catalog, in which the solver can have entered others,
  // change together.
  template <class Step>
  bool changingFields(SnapShot which, Step&& step) {
    return changing([&] {
      JointChange change(getHome());
      followCatalog();
      if (step(change) && (which == SnapShot::start || writeCatalog(change.replace(catalog_.getPath()))) &&
          change.finish()) {
        noteCatalog();
        return true;
      }
      readStatus();
      return false;
    });
  }

  PDSolution* const baseSolution_;
  // Null in a scenario.
  PDGridFile* const gridFile_;
  PDFile& catalog_;
  PDDirectory* const geometry_;
  PDSerialMapFile* const serialMap_;
  PDDirectory *const temp_, *const start_;
  PDDirectory &end_, &surface_;

  using Counts = std::array<std::uint32_t, 3>;
  static bool writeCatalog(const std::string& path, const Counts& counts, std::uint32_t nt,
                           const std::vector<PSDVariableRange>& ranges);

  Counts counts_{};  // in a scenario those of the grid that the ranges belong to
  std::uint32_t nt_ = 0;
  std::vector<PSDVariableRange> ranges_;
  std::vector<PSDVariableRange> entered_;  // since the catalog was last read or written
  FileStamp catalogStamp_;                 // as it was then
  std::unique_ptr<PRJGrid> grid_;
  std::optional<PSDField> gridMap_;
};
