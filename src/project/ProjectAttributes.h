// What changes the attributes of a project. Attributes come and go as plain records, from the host, a stored file or
// another project; a record that is taken comes back with the serial of the attribute that stands for it here. The
// operations keep the project's state and tell its observer. They answer 1 when it is done and 0 when not, and the
// status says why.
//
// A record carries no lists: tables of a material, points of a curve and the like are set afterwards.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "attributes/AttributeTypes.h"
#include "attributes/PRJThermalP.h"
#include "model/UseRef.h"
#include "project/AttributeLibrary.h"
#include "project/ProjectState.h"

class AttributeCarrier;
class PRJMaterialP;
struct MaterialAttributeRecord;
struct SurfaceAttributeRecord;

// The attributes that stand here for those of another project, by the serials that they had there.
using SerialTranslationMap = std::map<ZYNSerial, EntityRecord>;

class ProjectAttributes {
 public:
  ProjectAttributes(AttributeLibrary& library, ProjectState& state) : library_(library), state_(state) {}
  ProjectAttributes(const ProjectAttributes&) = delete;
  ProjectAttributes& operator=(const ProjectAttributes&) = delete;

  // For the host. A record is a new attribute when it has no serial; `AttributeRules.h` says when one with a serial
  // stands for an attribute that is here.
  int createAttribute(TypedAttributeRecord& record, const SerialTranslationMap* translation = nullptr);
  int getAttributeRecord(const zynserial& serial, uint32_t type, TypedAttributeRecord& record);
  int setAttributeRecord(const zynserial& serial, const TypedAttributeRecord& record);
  int deleteAttribute(const zynserial& serial, uint32_t type);  // unless it is used

  // The same for the project's own code. The observer hears nothing, and types that the host may not create are made,
  // too.
  struct Result {
    PRJProperty* attribute = nullptr;  // that stands for the record; null when there is none
    bool isDone = false;               // it is new, or has changed
  };
  Result createFromRecord(TypedAttributeRecord& record, const SerialTranslationMap* translation = nullptr);
  Result setFromRecord(const zynserial& serial, const TypedAttributeRecord& record);
  // Looks for an attribute of the same content, whatever its name, and else makes one. The record gets its serial.
  int findOrCreateAttribute(TypedAttributeRecord& record);
  // The material of that name, whatever its values, or else a new one with a finish from the second record.
  PRJMaterialP* findOrCreateMaterial(const MaterialAttributeRecord& material, const SurfaceAttributeRecord& finish);
  // A material that every project can have, made when nobody has one of its name.
  enum class Typical { epoxyResin, copper, boardCopper, plasticPackage, fr4 };
  PRJMaterialP* getTypicalMaterial(Typical which);
  // The material of that name. Where there is none, `wasMissing` is set, and the answer is the typical material for a
  // type of geometry; boards and heat sinks get copper for the `subKind` 1.
  PRJMaterialP* getDefaultMaterial(std::string_view name, uint32_t typeCode, uint32_t subKind, bool& wasMissing);
  // Gives an imported net a constraint for each axis that has none: cells down to half the size of its own.
  void addNetGridConstraints(AttributeCarrier& net, std::string_view name, const std::array<double, 3>& cellSizes);

  // The first of the same name and content; of a control, of the same name.
  PRJProperty* findDuplicate(const PRJProperty& candidate);
  bool findEqualForRecord(TypedAttributeRecord& record) const;  // of any name; gives the record its serial
  bool isDistinct(const PRJProperty& a, const PRJProperty& b);  // in name or content; both of one type

  // Under a serial of its own, with its notes. Null for what the library does not keep.
  PRJProperty* addAttributeCopy(const PRJProperty& original);
  void purgeUnusedAttributes(uint32_t type = 0);  // 0: of all types
  // Takes over the attributes of another project, which keeps none.
  void takeAll(ProjectAttributes& other);

  // "BASE_a" to "BASE_z", "BASE_ba" and so on: the first that no grid constraint has.
  std::string suggestGridConstraintName(std::string_view base) const;
  bool isGridConstraintNameUsed(std::string_view name) const;
  static std::string letterSuffix(uint32_t n);

  // Finds the attributes that a record names. With a translation, a serial is first taken as one of the other project.
  FindAttribute references(const SerialTranslationMap* translation = nullptr) const;

  // The two built-in thermal attributes; null while the project has none. `adoptBuiltIns` then takes the first two of
  // the library for them.
  void adoptBuiltIns();
  PRJThermalP* getConductingThermal() const { return conducting_.get(); }
  PRJThermalP* getNonConductingThermal() const { return nonConducting_.get(); }

 private:
  PRJProperty* findReused(PRJProperty* known, const PRJProperty& candidate);
  void keepBuiltIn(PRJThermalP& thermal);
  bool setThermal(PRJThermalP& thermal, const TypedAttributeRecord& record);

  AttributeLibrary& library_;
  ProjectState& state_;
  UseRef<PRJThermalP> conducting_, nonConducting_;
};
