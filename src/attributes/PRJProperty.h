// The base of all attributes: what a user defines once and attaches to geometry, and what smart parts keep for
// themselves. An attribute is an entity with a name, notes and attachments of its own. Most are built on their record
// (`RecordAttribute.h`). They belong to the project's attribute library or to the part that made them.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/OwnedList.h"
#include "model/IProperty.h"
#include "model/PRJEntity.h"
#include "model/TakenSerial.h"
#include "model/UseRef.h"

class AttributeList;
class PRJTransientP;
class TypedAttributeRecord;
namespace zyndata {
class AttachmentProperty;
class DataChangeRecord;
class DataSet;
class Exchange;
void load(AttachmentProperty& setting, Interface::IProperty* field);
void keep(AttachmentProperty& setting, Interface::IProperty* field);
bool take(const AttachmentProperty& setting, Interface::IProperty*& field);
}  // namespace zyndata

class PRJProperty : public Interface::IProperty, public PRJEntity, public Listed {
 public:
  explicit PRJProperty(const EntityRecord& record) : PRJEntity(record) {}
  PRJProperty(const PRJProperty& other) : IProperty(other), PRJEntity(other), Listed(other) {}  // in no library
  // Stays in its own, and takes the serial of the other one only where that is free in its project.
  PRJProperty& operator=(const PRJProperty& other);

  uint32_t getTypeCode() const override { return ownedByPart; }
  void accept(ZYNVisitor& visitor) override;
  using IProperty::entity;
  PRJEntity& entity() override { return *this; }
  Interface::IProperty* asProperty() override { return this; }
  void setName(const char* name) override;
  void setSerial(const ZYNSerial& serial) override;

  // Values, shown and taken by the data set of the attribute's type. Applying gives the previous ones to `previous`,
  // which then undoes the change. A class lists its values in `exchange` and ends with its base's; a data set of
  // another type exchanges name and notes alone. A built-in attribute takes nothing.
  virtual void fillDataSet(zyndata::DataSet& set);
  virtual void applyDataSet(zyndata::DataSet& next, zyndata::DataSet& previous, zyndata::DataChangeRecord& record);
  virtual void exchange(zyndata::Exchange& x, zyndata::DataSet& set);

  virtual bool isValidName(std::string_view /*name*/) const { return true; }
  virtual bool isBuiltIn() const { return false; }
  unsigned getNumber() const { return library_.serial.number(); }  // by which undo knows it in its project
  virtual void fillRecord(TypedAttributeRecord& /*record*/) const {}
  virtual bool exportTable(const std::string& /*file*/) const { return false; }  // whether a table was written

  // How the attribute's value varies in time, for the types that take a transient. Null: constant. A type with several
  // values has a transient for each, under a face of its own.
  PRJTransientP* getTransient(AttachFace face = "property") const;
  void attachTransient(PRJTransientP* transient, AttachFace face = "property");
  // Takes the choice of a transient alone, where it was changed, as applying the whole data set does.
  void applyTransientAttachment(const zyndata::AttachmentProperty& next, zyndata::AttachmentProperty& previous);

 protected:
  // The row of an attribute that hangs on this one.
  void exchangeAttached(zyndata::Exchange& x, zyndata::AttachmentProperty& setting, AttachKind kind,
                        AttachFace face = "property");

 private:
  friend AttributeList;

  template <class Change>
  void changeIdentity(const Change& change);
  void attachChosen(Interface::IProperty* chosen, const zyndata::AttachmentProperty& setting, AttachKind kind,
                    AttachFace face);

  // Where the project's library keeps it, so that it is found by its name and serial after a change.
  struct {
    AttributeList* list = nullptr;
    uint64_t number = 0;
    TakenSerial serial;
  } library_;
};

// One that its class has handed out as objects see it, such as a copy. Null for what no library can keep.
std::unique_ptr<PRJProperty> asAttribute(std::unique_ptr<Interface::IProperty> made);

// An attribute that another one holds by `UseRef`, in the list of fields of that other one.
template <class Attribute>
void load(zyndata::AttachmentProperty& setting, const UseRef<Attribute>& field) {
  zyndata::load(setting, field.get());
}
template <class Attribute>
void keep(zyndata::AttachmentProperty& setting, const UseRef<Attribute>& field) {
  zyndata::keep(setting, field.get());
}
template <class Attribute>
bool take(const zyndata::AttachmentProperty& setting, UseRef<Attribute>& field) {
  Interface::IProperty* changed = nullptr;
  if (!zyndata::take(setting, changed)) return false;
  field = dynamic_cast<Attribute*>(changed);
  return true;
}
