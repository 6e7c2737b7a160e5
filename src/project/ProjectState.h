// What the project knows of itself: whether it was modified, what has become out of date, and why the last refused
// operation was refused. Every operation that changes the project ends here, and tells the observer.
#pragma once

#include <algorithm>
#include <cstdint>

class PRJTransfObj;
class PRJProperty;
class ProjectObserver;
struct Outdated;
namespace zyndata {
class DataChangeRecord;
}

// Why an operation was refused. Some are left with a success, and say so.
namespace ProjectStatus {
enum : uint32_t {
  none,
  missing,              // the object, parent, attribute or group
  builtInThermal,       // is in use or may not change
  groupRefused = 2,     // by the object
  noFluid,              // in the domain, or no domain
  nothingToRemove,      // or the Root Assembly is named
  objectExists,         // a success: the object of that serial was updated
  cannotContain,        // the parent takes no such object
  childRefused,         // by the parent
  positionZero,         // positions count from 1
  rootAssembly,         // stays
  notDecomposed,        // refused by the parent, or nothing to put in its place
  unsupportedGeometry,  // by the operation
  attributeInUse,
  notAttached,  // or a success: a material became a network's fill material
  noBlockCorrection = 15,
  unknownObjectRequest,
  unsupportedAttribute,  // by the operation, or there is none of that type and serial
  unknownSettingsRequest,
  unknownGroupRequest,
  noDomain,
  missingPartRecord,  // of a smart part
  notMade,            // a type code that nothing is made of, or not a block with holes
  notOfGroupKind = 25,
  noRotationAxis,
  unknownFaceType = 28,
  notDetached,
  noSunPosition,
  sunBelowHorizon,
  sunTimeReduced,     // a success: to one day
  equalExists,        // of that name, and is used
  contentDiffers,     // under that name
  nameDiffers,        // under that serial
  becameHoleBlock,    // a success: a solid cuboid took a hole
  wrongRotationAxis,  // of a hole or component: not that of its carrier
};
}  // namespace ProjectStatus

struct ProjectState {
  uint32_t modified = 0, status = ProjectStatus::none;  // a success leaves the status as it is
  int32_t solutionState = 0;
  uint32_t gridOutOfDate = 0, solutionOutOfDate = 0;
  uint32_t gridOfStoredOutOfDate = 0;   // whether it is, for the model as it was last stored
  ProjectObserver* observer = nullptr;  // the host's; may be null

  // To see which marks a change makes: copy the state, clear the marks, make the change, and add those of the copy.
  void clearMarks() { modified = gridOutOfDate = solutionOutOfDate = 0, solutionState = INT32_MAX; }
  void addMarks(const ProjectState& other) {
    modified |= other.modified, gridOutOfDate |= other.gridOutOfDate, solutionOutOfDate |= other.solutionOutOfDate;
    lowerSolutionTo(other.solutionState);
  }

  // The host stores the model or keeps its grid, or finds that all changes since were taken back.
  void modelStored() { modified = 0, gridOfStoredOutOfDate = gridOutOfDate; }
  void gridKept() { gridOutOfDate = 0, gridOfStoredOutOfDate = modified; }
  void changesTakenBack() { modified = 0, gridOutOfDate = gridOfStoredOutOfDate; }

  int fail(uint32_t code) { return status = code, 0; }
  void lowerSolutionTo(int32_t state) { solutionState = std::min(solutionState, state); }

  // What follows from a change of an object. A monitor point leaves the solution alone, a region rectangle the grid.
  void changed(const PRJTransfObj& object);
  void removed(const PRJTransfObj& object);
  // The same for an edit of its values, whose record tells how far it reaches.
  void changed(const PRJTransfObj& object, const zyndata::DataChangeRecord& record);
  void attributeAttached(const PRJTransfObj& object, uint32_t type);  // or taken off
  // The same for new values of an attribute, however it got them. Null: it was not found, which marks the project, too.
  void attributeChanged(uint32_t type, const PRJProperty* attribute);

 private:
  void mark(const Outdated& outdated);
};
