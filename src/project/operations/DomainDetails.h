// Changes for programs, by records, what a project says of parts of its domain: patches of grid and time, initial
// sub-domains with their values, the faces of the domain and of cut-outs, points, and links in thermal networks.
// Records that make something get its serial.
#pragma once

#include "datasets/NodeIdLink.h"
#include "project/operations/ProjectOperations.h"
#include "records/NetworkRecords.h"
#include "records/PatchRecord.h"
#include "records/WirePointRecord.h"

class PRJInitialSubDomain;

// The face 1 to 6 of a cut-out or of the domain, 0 for all; the type is a `BoundaryType`.
struct FaceTypeRecord {
  EntityRecord identity;
  uint32_t face = 0;
  uint32_t type = 0;
};

class DomainDetails : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;

  int addTimePatch(TimePatchRecord& record);
  int getTimePatchRecord(TimePatchRecord& record) const;  // by its serial, as all that follow
  int setTimePatch(const TimePatchRecord& record);        // an empty name keeps that of the patch
  int deleteTimePatch(const zynserial& serial);
  int addGridPatch(GridPatchRecord& record);

  // In the System assembly; null, or 0, without one.
  PRJInitialSubDomain* createInitialSubDomain(const ObjectRecord& record);
  int addInitialSubDomain(ObjectRecord& record);
  int deleteInitialSubDomain(const zynserial& serial);
  int setInitialValue(const zynserial& subDomain, uint32_t variable, float value);

  // An unknown type puts the solution out of date all the same.
  int setFaceType(const FaceTypeRecord& record);
  int getFaceType(FaceTypeRecord& record) const;

  int setWirePoint(const zynserial& serial, const WirePointRecord& record);
  int setMonitorPointMode(const zynserial& serial, uint32_t mode);  // 0 to 2

  // Thermal networks in the tree. None of these marks the project.
  int setNetworkAssembly(const zynserial& serial, const NetworkAssemblyRecord& record);
  int getNetworkAssembly(const zynserial& serial, NetworkAssemblyRecord& record) const;
  int addNetworkNodePair(const zynserial& serial, const NodeIdLink& pair);  // 0 also when there is one
  int clearNetworkNodePairs(const zynserial& serial);

 private:
  void timePatchesChanged();
};
