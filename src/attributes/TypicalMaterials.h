// The materials that every project can have without a library: each function fills the record of one and that of its
// surface finish. Materials made from them have the same serials everywhere.
#pragma once

#include "records/MaterialAttributeRecord.h"
#include "records/SurfaceAttributeRecord.h"

void initSiliconPureRecords(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish);
void initCopperPureRecords(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish);
void initCopperPureRecordsAlt(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish);  // for fields, too
void initEpoxyResinTypicalRecords(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish);
void initAluminaTypicalRecords(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish);
void initTypicalPlasticPackageRecords(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish);
void initFR4Records(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish);

// The records of the one that has this serial, or whose finish has it. False: there is none.
bool findTypicalRecords(const zynserial& serial, MaterialAttributeRecord& material, SurfaceAttributeRecord& finish);

// Replace all electromagnetic values of a material.
void setEMBlockDefaults(MaterialAttributeRecord& material);
void setEMBlockPlasticPackage(MaterialAttributeRecord& material);
void setEMBlockFR4(MaterialAttributeRecord& material);
void setEMBlockCopper(MaterialAttributeRecord& material);
