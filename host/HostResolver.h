// The project as its data sets see it. What is not overridden here, such as the results of an object, has the empty
// answers of the base class.
#pragma once

#include <map>
#include <string>

#include "data/AttributeResolver.h"
#include "project/Project.h"

class HostResolver final : public zyndata::AttributeResolver {
 public:
  explicit HostResolver(Project& project) : project_(project) {}

  std::vector<zyndata::NamedId> listAttributes(unsigned type, unsigned attached) const override;
  Interface::IProperty* getAttribute(unsigned type, unsigned id) const override;
  unsigned getAttributeId(const Interface::IProperty& attribute) const override;
  Interface::IProperty* findAttribute(const ZYNSerial& serial, unsigned type) const override;
  std::vector<zyndata::NamedObject> listObjects(unsigned typeCode) const override;
  PRJTransfObj* getObject(const ZYNSerial& serial) const override;
  std::string getObjectName(const ZYNSerial& serial) const override;
  std::vector<zyndata::NamedId> listGroups(unsigned kind) const override;
  PRJGroup* getGroup(unsigned kind, unsigned id) const override;
  zyndata::NamedId identify(const PRJGroup& group) const override { return {group.groupNumber, group.getName()}; }
  std::vector<zyndata::NamedId> findAttributes(unsigned type, std::string_view name, unsigned attached) const override;
  std::vector<zyndata::NamedId> findGroups(unsigned kind, std::string_view name) const override;
  bool hasGroups(unsigned kind) const override;
  // With default values and a free name. Null, with a note, for a type that nobody can make.
  Interface::IProperty* createAttribute(unsigned type) override;
  void beginWithChosenUnits(PRJProperty& attribute);  // a new one, wherever it comes from
  // Of the name, or else the typical one for that type of geometry.
  Interface::IProperty* findMaterialByName(std::string_view name, unsigned objectType, unsigned role) override;
  UnitSettings getUnitSettings() const override { return project_.getUnitSettings(); }
  zyndata::ModelFacts getModelFacts() const override;
  zyndata::ProductFacts getProductFacts() const override;
  zyndata::NetworkNodes getNetwork(const ZYNSerial& assembly) const override;
  std::vector<zyndata::NamedFrequency> listFrequencies() const override;
  std::vector<CurvePoint> sampleTransient(const ZYNSerial& transient, double start, double end) const override;
  std::vector<double> getKeyTimes(const ZYNSerial& transient, double start, double end) const override;

  PRJProperty* findByNumber(unsigned number) const;
  // An object, an attribute or a group, as undo knows it. Attributes of the smart assemblies around the object come
  // first; null: it is gone.
  PRJEntity* findEntity(const ZYNSerial& serial, const PRJTransfObj* place = nullptr) const;

 private:
  const PRJProperty* findOfAssembly(unsigned type, unsigned number) const;

  Project& project_;
  // Attributes of smart assemblies that settings have shown, by number. They stay, since undo may want them.
  mutable std::map<unsigned, UseRef<PRJProperty>> ofAssemblies_;
};
