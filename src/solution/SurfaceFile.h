// Files of temperatures on the surfaces of objects: those of a grid directory give the place of a cell by its three
// indices, that of the table directory by one. A record is an object, by serial, with all its values.
#pragma once

#include <string>

#include "solution/PDSurfaceTable.h"

enum class SurfacePlaces { cells, indices };

// Adds what the file says of objects that the table's serial map has. False when there is no such file.
bool readSurfaceFile(const std::string& path, SurfacePlaces places, PDSurfaceTable& table);
bool writeSurfaceFile(const std::string& path, SurfacePlaces places, const PDSurfaceTable& table);
