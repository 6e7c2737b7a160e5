// Makes the objects of a project from records, and places them in its tree. A record that is taken comes back with the
// serial and the name that the object has. An object that its parent refuses is deleted; groups that were made for it
// stay until the next clean-up.
#pragma once

#include "project/ProjectAttributes.h"
#include "project/operations/ProjectOperations.h"
#include "records/HoleRecord.h"
#include "records/PartRecord.h"
#include "records/RecirculationRecords.h"
#include "records/SupplyOpeningRecord.h"

class GOBlockWithHoles;
class GOCRACUnit;
class GORack;
class GORecircDev;

// A recirculation device with an opening of each kind, in one PartRecord of the type `recircWithOpenings`.
struct RecircWithOpeningsRecord {
  RecircDevRecord device;
  SupplyOpeningRecord supply;
  OpeningRecord extract;
};
inline constexpr uint32_t recircWithOpenings = 69;

class ObjectFactory : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;

  // Each answers the object, or null with the reason in the status. A record whose serial an object has already changes
  // that one, which also answers null. The zero serial names the Root Assembly.
  //
  // Types with a record of their own need it here. The translation finds the attributes that stand here for those of
  // another project.
  PRJTransfObj* createObject(const zynserial& parent, ObjectRecord& record, PartRecord* part = nullptr,
                             const SerialTranslationMap* translation = nullptr);
  // An assembly, a thermal network, one of its nodes or a heat pipe, by the type of the record.
  PRJTransfObj* createAssembly(const zynserial& parent, ObjectRecord& record);
  PRJTransfObj* createAssemblyUnder(PRJComposite& parent, ObjectRecord& record);  // tells nobody

  // An object that stands nowhere yet, with the attributes and groups of its records. A smart assembly that will be
  // around it, at the parent or above, lends it attributes of its own.
  std::unique_ptr<PRJTransfObj> make(const ObjectRecord& record, PartRecord* part = nullptr,
                                     const SerialTranslationMap* translation = nullptr,
                                     const PRJTransfObj* parent = nullptr);

  // Hangs on an object what a new one of its type has below this parent, unless it has something there already. This
  // may bring a material or a group into the project.
  void furnish(PRJTransfObj& object, PRJTransfObj& parent);

  // Make a hole in a wall of an enclosure, 0 to 5, where any other number means 0; or in a block, which may be a plain
  // one. A plain block gets its holes along the axis `direction`; 0 leaves that to the block. The record gets the
  // serial of the hole. The answer is 0 also where the project has an object of the record's serial.
  int addWallHole(const zynserial& enclosure, uint32_t wall, HoleRecord& record);
  int addBlockHole(const zynserial& block, HoleRecord& record, uint32_t direction);

  // Devices that stand nowhere yet, in the groups that are given. The record gets the identity of the device. Null: one
  // of its numbers is not finite.
  using Groups = decltype(ObjectRecord::groups);
  std::unique_ptr<GORecircDev> makeRecircDevice(RecircDevRecord& record, const Groups& groups);
  std::unique_ptr<GOCRACUnit> makeCRACUnit(CRACUnitRecord& record, const Groups& groups);
  std::unique_ptr<GORack> makeRack(RackRecord& record, const Groups& groups);
  // 0: there is no device. An opening that cannot be made is left out, and a record of another type makes nothing.
  int createRecircDeviceWithOpenings(const zynserial& parent, const ObjectRecord& record, const PartRecord& combined);

  // The group in which the content of a part is corrected together: that of the first object in it, the one of the
  // serial, or a new one with the name of the part.
  PRJGroup* getBlockCorrectionFor(PRJTransfObj& part, const zynserial& group = {});

 private:
  template <class Device>
  std::unique_ptr<Device> makeDevice(typename Device::Record& record, const Groups& groups);
  PRJTransfObj* addHole(GOBlockWithHoles& block, HoleRecord& record);
  std::nullptr_t refuse(uint32_t status) const { return state.fail(status), nullptr; }
  bool isTaken(const zynserial& serial) const;
  bool updateExisting(const ObjectRecord& record);
  PRJTransfObj* insert(PRJTransfObj& parent, std::unique_ptr<PRJTransfObj> object);
  void settle(PRJTransfObj& object, ObjectRecord& record);
  void prepare(PartRecord& part);
  PRJGroup* addNamedBlockCorrection(const PRJTransfObj& object, std::string_view separator);
};
