// What a conducting board is made of as a whole: its dielectric and its conductor in the parts that its record gives.
// It conducts in its plane otherwise than across it.
#pragma once

#include <memory>

#include "records/PCBRecord.h"

class PRJMaterialP;

// Null when a material that is needed is missing. Of one material alone it is a copy.
std::unique_ptr<PRJMaterialP> makeBoardMaterial(const PCBRecord& board, const PRJMaterialP* dielectric,
                                                const PRJMaterialP* conductor);

// By mass, a board lies between the densities of its materials.
struct MassLimits {
  double lowest, highest;  // kilograms
};
bool haveSameDensity(const PRJMaterialP& dielectric, const PRJMaterialP& conductor);
MassLimits getMassLimits(const PCBRecord& board, const PRJMaterialP& dielectric, const PRJMaterialP& conductor);
