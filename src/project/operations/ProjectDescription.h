// How a project describes itself in a record, and what it answers programs about its objects: which attribute hangs
// where, and what an object lies on.
#pragma once

#include "project/operations/ProjectOperations.h"
#include "records/ProjectRecord.h"

class ProjectDescription : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;
  static constexpr uint32_t noIndex = 0xFFFFFFFF;

  ProjectRecord getProjectRecord() const;
  void setProjectRecord(const ProjectRecord& record);  // serials and user stay

  void unregisterEntity(const zynserial& serial);            // the project takes the notes that were parked under it
  static ZYNSerial getNotesSerial(const PRJEntity& entity);  // null without notes

  // Places in the lists of the library, from 0. Transients and controls have none.
  uint32_t getAttributeIndex(const EntityRecord& attribute, uint32_t type) const;
  uint32_t getAttachedAttributeIndex(const zynserial& object, uint32_t type, int face, int axis) const;
  // The axis is that of a grid constraint. Where each face can have its own, one for all faces counts `forAllFaces`.
  int getAttachedAttributeIdentity(EntityRecord& identity, const PRJTransfObj& object, uint32_t type, int face,
                                   int axis, bool forAllFaces) const;

  // The solid that contains a cuboid; the domain or else the cut-out that has an object on one of its faces. `face` is
  // that of the other one. 0: there is none.
  int findSurfaceContainer(const zynserial& cuboid, EntityRecord& identity, int& face, double tolerance) const;
  int findSurfaceBoundary(PRJTransfObj& object, EntityRecord& identity, int& face, double tolerance) const;

  uint32_t getMaxNetworkNodeCount() const;  // the most junctions that a package has, at least 1
};
