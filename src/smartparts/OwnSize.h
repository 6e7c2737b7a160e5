// How large a part has to be along its own axes, so that the box around it gets the size that is wanted outside.
#pragma once

#include "base/Transform3D.h"
#include "base/Vector3D.h"

// Requests that are nearly nothing beside the two others leave the extent as it is; each one counts as settled for the
// next.
Vector3D settledSize(Vector3D wanted, const Vector3D& now);

// The extents along the own axes. At an angle, each side of the box follows from several of them: as little changes as
// can be. What stays does so to the last bit.
Vector3D ownSizeFor(const Vector3D& wanted, const Vector3D& before, const Transform3D& outward);
