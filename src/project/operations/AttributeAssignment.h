// Puts attributes on objects and takes them off again, for the host by serials and for the project's own code as they
// are. Each request marks the project before anything can refuse it. Face 0 is the whole object: all its faces for what
// hangs on faces. Grid constraints have an axis in place of a face, and 0 is all of them.
#pragma once

#include <string_view>
#include <vector>

#include "project/operations/ProjectOperations.h"

struct AssignmentRecord {
  zynserial object;
  EntityRecord attribute;  // which is not read when one is taken off
  uint32_t type = 0;       // an AttributeType
  int face = 0, axis = 0;
};

class AttributeAssignment : public ProjectOperations {
 public:
  using ProjectOperations::ProjectOperations;

  // An attribute whose serial the library does not know is sought in the smart assemblies around the object, and then
  // by its name in the library, where the last one of that type counts; the status tells so. The fluid of the domain
  // decides which variables are solved.
  int assignAttribute(const AssignmentRecord& record);
  int unassignAttribute(const AssignmentRecord& record);  // 0 also when nothing hung there

  // What was there before stays when the object does not take the new one. Tells nobody.
  int attachAttributeObject(PRJTransfObj& object, Interface::IProperty& attribute, int face = 0, int axis = 0);
  // The thermal attribute that every project has for such an object: that of boards tells whether they conduct. Marks
  // nothing.
  void attachDefaultThermal(PRJTransfObj& object);
  static bool acceptsFaceAttributes(const PRJTransfObj& object);  // else each hangs on the whole object

  // Looks in the smart assemblies at and above the object, by the serial alone. Null: they have none of that type.
  static PRJProperty* findSmartAssemblyAttribute(const EntityRecord& attribute, const PRJTransfObj& object,
                                                 uint32_t type);
  // Finds the attributes that the record of an object names, if the object stands at this place or will stand below it:
  // first in the smart assemblies around it, then in the library. Null: it has no place yet.
  FindAttribute references(const PRJTransfObj* place, const SerialTranslationMap* translation = nullptr) const;
  // The last of that name, in the order of the library's lists. Null: none.
  PRJProperty* findAttributeByName(std::string_view name) const;
  PRJProperty* findAttributeByNameAndType(std::string_view name, uint32_t type) const;

  // Appends the serial of every object in the model that follows this grid constraint.
  void collectGridConstraintUsers(const zynserial& constraint, std::vector<ZYNSerial>& users) const;
  std::size_t getTransientSaveTimes(std::vector<float>& times) const;  // in place of what was in the list
  // Moves all attributes of the other project here. Its objects go on using them, also those that move here later, and
  // either project may end first.
  void takeOverAttributes(Project& other);

 private:
  void tellChange(PRJTransfObj& object, uint32_t type) const;
};
