// Attributes and geometry as elements. Projects, exported assemblies and the entries of libraries are kept as such.
//
//   <attribute type="material" serial="..." name="Steel"><new_value property_name="density"
//   new_value="7800"/></attribute> <object type="cuboid" serial="..." name="Plate" transform="...">
//     <attachment kind="material" face="object" entity="..."/>
//     <object .../>
//   </object>
//
// Each has what it holds otherwise than a new one of its type (SettingValues.h). What is used stands before what uses
// it. A smart assembly lists the attributes that it keeps for itself. What cannot be written or read throws XMLError:
// of a file with the line, of the model with the name of the culprit.
#pragma once

#include <map>
#include <memory>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "SettingValues.h"
#include "model/project/Project.h"

struct GeometryType;
class SmartAssembly;

class ModelWriter {
 public:
  explicit ModelWriter(Project& project, zyndata::AttributeResolver& resolver)
      : project_(project), resolver_(resolver) {}

  // Each with all that it uses, once.
  void add(PRJProperty& attribute);
  void add(const PRJGroup& group);
  void add(PRJTransfObj& object);  // with what users have put into it
  // What every project has, under a name of its own, with all its values: projects start with different ones.
  void addRoot(PRJTransfObj& object, std::string_view name);

  void moveInto(zynscript::XMLNode& parent);

 private:
  void addUsed(PRJEntity& entity);
  zynscript::XMLNode elementOf(PRJTransfObj& object, std::string_view name, const SettingValues& usual, int depth);
  zynscript::XMLNode elementOf(PRJProperty& attribute);
  void writeAttachments(zynscript::XMLNode& element, const PRJEntity& holder);
  void checkReadable(const PRJProperty& attribute, const zynscript::XMLNode& element);
  const SettingValues& usualValuesOf(const GeometryType& type);

  Project& project_;
  zyndata::AttributeResolver& resolver_;
  std::vector<zynscript::XMLNode> entities_, objects_;
  std::unordered_set<const PRJEntity*> written_;
  std::map<uint32_t, SettingValues> usual_;  // of a new object, by type
};

// Reads into a project. Until `keep`, what was added to it goes again with the reader.
class ModelReader {
 public:
  // Of a project: everything is what it was. Of an assembly or an entry: objects and attributes are new ones, and where
  // the project has an equal attribute of the name, that is taken.
  enum class Purpose { restore, add };
  ModelReader(Project& project, zyndata::AttributeResolver& resolver, Purpose purpose);
  ModelReader(const ModelReader&) = delete;
  ModelReader& operator=(const ModelReader&) = delete;
  ~ModelReader();

  // The attributes and groups directly in the element. To be called first.
  void readEntities(const zynscript::XMLNode& parent);
  // The objects directly in the element, each into the parent, at its end.
  void readObjects(const zynscript::XMLNode& parent, PRJComposite& into);
  // The same as objects that stand nowhere.
  std::vector<std::unique_ptr<PRJTransfObj>> readObjects(const zynscript::XMLNode& parent);
  void readRoot(const zynscript::XMLNode& parent, std::string_view name, PRJTransfObj& object);

  // Answers the new attributes.
  std::vector<PRJProperty*> keep();
  // What was read, whether it is new or the project had it. Null when there was none.
  PRJProperty* getLastAttribute() const { return lastAttribute_; }
  bool isLastAttributeNew() const { return !addedAttributes_.empty() && addedAttributes_.back() == lastAttribute_; }

 private:
  friend ModelWriter;

  std::unique_ptr<PRJProperty> makeAttribute(const zynscript::XMLNode& element);
  void readAttribute(const zynscript::XMLNode& element);
  void readGroup(const zynscript::XMLNode& element);
  std::unique_ptr<PRJTransfObj> makeObject(const zynscript::XMLNode& element, const GeometryType& type);
  void readObject(const zynscript::XMLNode& element, PRJComposite& into);
  void fillObject(const zynscript::XMLNode& element, PRJTransfObj& object);
  void readAttachments(const zynscript::XMLNode& element, PRJEntity& holder);
  void noteSerials(const zynscript::XMLNode& parent);
  void noteKept(const zynscript::XMLNode& parent);
  void readKept(const zynscript::XMLNode& element, SmartAssembly& assembly);
  PRJEntity* find(const ZYNSerial& serial) const;
  FileEntities references() const;

  Project& project_;
  zyndata::AttributeResolver& resolver_;
  Purpose purpose_;
  std::unordered_map<ZYNSerial, PRJEntity*> entities_;  // attributes and groups, by their serials in the file
  std::unordered_map<ZYNSerial, ZYNSerial> objects_;    // what those of the file have become
  // Attributes of smart assemblies, each until its own is read, and the places of all by their serials in the file.
  std::vector<std::unique_ptr<PRJProperty>> kept_;
  std::unordered_map<ZYNSerial, std::size_t> keptAt_;
  std::vector<PRJProperty*> addedAttributes_;
  std::vector<PRJGroup*> addedGroups_;
  PRJProperty* lastAttribute_ = nullptr;
  bool knowsProject_ = false;  // finds attributes there, too
};
