// The arrays of the geometry and the temperatures of surfaces of a grid directory.

#include "solution/PDMsp.h"
#include "solution/SurfaceFile.h"

namespace {

// Categories with one value more along an axis, for the faces across it: those of objects, and on surfaces the high and
// the low ones.
constexpr std::uint32_t faceObjects = 12, firstOfSurfaces = 17, lastOfSurfaces = 22;

// An object category has an axis of its own, so 12, 13 and 14 give 0, 1 and 2. On surfaces two
// neighbours share one: 17 and 18 give 0, 19 and 20 give 1, 21 and 22 give 2.
std::optional<std::size_t> axisOfFaces(std::uint32_t category) {
  if (category >= faceObjects && category < faceObjects + 3) return category - faceObjects;
  if (category >= firstOfSurfaces && category <= lastOfSurfaces) return (category - firstOfSurfaces) / 2;
  return std::nullopt;
}

}  // namespace

// Unknown ids, and geometry arrays without a root, yield a null directory, which the callers below
// take as "no such array".
PDMsp::ArrayPlace PDMsp::placeOfArray(int id) const {
  const std::uint32_t category = SolverVariables::getCategoryById(id);
  const char* const name = SolverVariables::getNameById(id);
  if (category == 0 || !name) return {nullptr, "", {}};
  const bool isOnSurfaces = category >= firstOfSurfaces && category <= lastOfSurfaces;
  const PDDirectory* const geometry = root() ? root()->geometry_ : nullptr;
  ArrayPlace place{isOnSurfaces ? &surface_ : geometry, name, getExtents()};
  // On a grid of 10 x 20 x 30 cells, category 19 has axis 1 and so 10 x 21 x 30 values.
  if (const auto axis = axisOfFaces(category)) ++place.extents[*axis];
  return place;
}

std::string PDMsp::getGeometryArrayPath(int id) const {
  const ArrayPlace place = placeOfArray(id);
  return place.directory ? place.getPath() : std::string();
}

std::optional<PSDField> PDMsp::readGeometryArrayById(int id) const { return read(placeOfArray(id)); }

std::optional<PSDField> PDMsp::readGeometryArray(std::uint32_t category) const {
  return readGeometryArrayById(SolverVariables::getIdByCategory(category));
}

// Entries are kept by name and directory, which stay the same when the extents of the grid change.
// The search therefore tries the name, then the name with one '+' more each time, until the
// extents match or a name is free.
PSDField* PDMsp::readGeometryArrayByIdCached(int id, PSDFieldCache& cache) const {
  const ArrayPlace place = placeOfArray(id);
  if (!place.directory) return nullptr;
  const std::string& directory = place.directory->getPath();
  const auto isOfThisGrid = [&](const PSDField& field) {
    return Extents{field.getExtent(0), field.getExtent(1), field.getExtent(2)} == place.extents;
  };
  std::string name(place.name);
  PSDField* known = cache.find(name, directory);
  while (known && !isOfThisGrid(*known)) known = cache.find(name += '+', directory);  // those of former grids stay
  // A read is tried only when the search ended at a free name, which is then the key for the
  // insert. A failed read leaves no entry, so the next call tries again.
  std::optional<PSDField> field = known ? std::nullopt : read(place);
  return field ? &cache.insert(name, directory, std::move(*field)) : known;
}

PSDField* PDMsp::readGeometryArrayCached(std::uint32_t category, PSDFieldCache& cache) const {
  return readGeometryArrayByIdCached(SolverVariables::getIdByCategory(category), cache);
}

bool PDMsp::writeGeometryArrayById(int id, const PSDField& field) {
  return changing([&] {
    JointChange change(getHome());
    followCatalog();
    // The place is worked out after followCatalog, and finish is reached only when the write has
    // succeeded.
    return !baseSolution_ && write(change, placeOfArray(id), field) && change.finish();
  });
}

bool PDMsp::writeGeometryArray(std::uint32_t category, const PSDField& field) {
  return writeGeometryArrayById(SolverVariables::getIdByCategory(category), field);
}

bool PDMsp::tagInBand(const PSDField* tags, std::size_t i, std::size_t j, std::size_t k) {
  if (!tags) return false;
  const float tag = (*tags)(i - 1, j - 1, k - 1);
  return tag >= 10 && tag < 12;
}

bool PDMsp::hasSurfaceFiles() const {
  return std::ranges::any_of(PDSurfaceTable::fileNames, [this](std::string_view name) {
    return OSFile(surface_.getPath() + std::string(name)).isReadable();
  });
}

bool PDMsp::readSurfaceFile(std::uint32_t variable, unsigned direction, PDSurfaceTable& table) const {
  // Directions count from 1, the file names from 0.
  if (variable != PDSurfaceTable::temperature || direction < 1 || direction > std::size(PDSurfaceTable::fileNames))
    return false;
  const std::string path = surface_.getPath() + std::string(PDSurfaceTable::fileNames[direction - 1]);
  return ::readSurfaceFile(path, SurfacePlaces::cells, table);
}

bool PDMsp::writeSurfaceFile(PDSurfaceTable& table) {
  return changing([&] {
    const std::optional<std::string_view> name = table.getFileName();
    return name && ::writeSurfaceFile(surface_.getPath() + std::string(*name), SurfacePlaces::cells, table);
  });
}
