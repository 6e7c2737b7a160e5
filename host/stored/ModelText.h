// Attributes and geometry as elements. Projects, exported assemblies and the entries of libraries are kept as such.
//
//   <attribute type="material" serial="..." name="Steel"><record density="7800"/></attribute>
//   <object type="cylinder" serial="..." name="Plate" transform="..."><record hidden="1"/><part radius="0.5"/>
//     <attachment kind="material" face="object" entity="..."/>
//     <object .../>
//   </object>
//
// Each is written with its plain records (RecordElements.h); an object has one that all objects have, and that of its
// type. So no type and no field is listed here, and it does not matter what a sheet shows. Attributes and groups stand
// before all that uses them. A smart assembly lists the attributes that it keeps for itself. What cannot be written or
// read throws XMLError: with the line of the file, or with the name of what cannot be written.
#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <tuple>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "RecordElements.h"
#include "project/operations/Companions.h"

struct GeometryType;
class SmartAssembly;

class ModelWriter {
 public:
  explicit ModelWriter(Project& project) : project_(project) {}

  // Each with all that it uses, once.
  void add(PRJProperty& attribute);
  void add(const PRJGroup& group);
  void add(PRJTransfObj& object);                             // with what users have put into it
  void addRoot(PRJTransfObj& object, std::string_view name);  // what every project has, under a name of its own
  void addSettings();                                         // of the project

  void moveInto(zynscript::XMLNode& parent);

 private:
  void addUsed(PRJEntity& entity);
  PRJProperty* findNamed(const ZYNSerial& serial) const;
  RecordWriter writerInto(zynscript::XMLNode& element, PRJEntity& holder);
  zynscript::XMLNode elementOf(PRJTransfObj& object, std::string_view name, int depth);
  zynscript::XMLNode elementOf(PRJProperty& attribute);
  void writeAttachments(zynscript::XMLNode& element, const PRJEntity& holder);
  bool isFirst(const PRJEntity& entity);

  Project& project_;
  std::vector<zynscript::XMLNode> entities_, objects_;
  // Attributes and groups, with their serials in the file. These are their own, but objects can also use what belongs
  // to another project, which may have one that was written before.
  std::unordered_map<const PRJEntity*, ZYNSerial> written_;
  std::unordered_set<ZYNSerial> serials_;
  std::vector<const SmartAssembly*> around_;  // what is being written, the innermost last
};

// Reads into a project. Until `keep`, what was added to it goes again with the reader.
class ModelReader {
 public:
  // `restore` reads a project: everything has the serial that it had. `add` reads an assembly or the entry of a
  // library: all are new ones, but where the project has an equal attribute of the same name, that takes its place.
  enum class Purpose { restore, add };
  ModelReader(Project& project, Purpose purpose);
  ModelReader(const ModelReader&) = delete;
  ModelReader& operator=(const ModelReader&) = delete;
  ~ModelReader();

  // The attributes and groups directly in the element. To be called first, and again for each further copy of it: an
  // attribute can name an object that comes with it, as a transient does with its monitor point.
  void readEntities(const zynscript::XMLNode& parent);
  // The objects directly in the element, which stand nowhere yet.
  std::vector<std::unique_ptr<PRJTransfObj>> readObjects(const zynscript::XMLNode& parent);
  void readRoot(const zynscript::XMLNode& parent, std::string_view name, PRJTransfObj& object);
  void readSettings(const zynscript::XMLNode& parent);  // after the objects, which they name

  std::set<unsigned> keep();  // answers the new attributes and groups, by number
  void tellNewNames() const;  // of attributes whose own were taken
  // What was read, whether it is new or the project had it. Null when there was none.
  PRJProperty* getLastAttribute() const { return lastAttribute_; }
  bool isLastAttributeNew() const { return isLastNew_; }

 private:
  std::unique_ptr<PRJProperty> makeAttribute(const zynscript::XMLNode& element);
  bool isNameFree(const PRJProperty& attribute) const;
  PRJProperty* findSame(PRJProperty& attribute);
  struct Namesakes {
    std::multimap<std::string, PRJProperty*> byContent;  // by what is stored of them
    int names = 0;                                       // that were looked at
    bool areAll = false;
  };
  bool readNext(Namesakes& known, uint32_t type, const std::string& name, bool hasNumber);
  void readAttribute(const zynscript::XMLNode& element);
  void readGroup(const zynscript::XMLNode& element);
  std::unique_ptr<PRJTransfObj> makeObject(const zynscript::XMLNode& element, const GeometryType& type);
  void readObject(const zynscript::XMLNode& element, PRJComposite& into);
  void fillObject(const zynscript::XMLNode& element, PRJTransfObj& object);
  void readValues(const zynscript::XMLNode& element, PRJTransfObj& object);
  void readContent(const zynscript::XMLNode& element, PRJTransfObj& object);
  void readAttachments(const zynscript::XMLNode& element, PRJEntity& holder);
  void takeOffUnlisted(const zynscript::XMLNode& element, PRJEntity& holder);
  void noteSerials(const zynscript::XMLNode& parent);
  void noteKept(const zynscript::XMLNode& parent);
  void readKept(const zynscript::XMLNode& element, SmartAssembly& assembly);
  PRJEntity* find(const ZYNSerial& serial);

  Project& project_;
  Purpose purpose_;
  const FileEntities references_;
  std::unordered_map<ZYNSerial, PRJEntity*> entities_;  // attributes and groups, by their serials in the file
  std::unordered_map<ZYNSerial, ZYNSerial> objects_;    // what those of the file have become
  // Attributes that name one of these objects, or use such an attribute: the project has none that is equal.
  std::unordered_set<const PRJEntity*> unequalled_;
  bool namesNewcomer_ = false;                      // whether the attribute that is being read is one of these
  std::unordered_set<const PRJProperty*> readNow_;  // attributes of the project that stand for one of the file by now
  // Those that the project had before: by type, and by a name or by all that have a number behind it.
  std::map<std::tuple<uint32_t, bool, std::string>, Namesakes> namesakes_;
  std::set<std::string> newNames_;  // "Steel" to "Steel:1"
  // Attributes of smart assemblies, each until its own is read, and the places of all by their serials in the file.
  std::vector<std::unique_ptr<PRJProperty>> kept_;
  std::unordered_map<ZYNSerial, std::size_t> keptAt_;
  Newcomers added_{project_};
  PRJProperty* lastAttribute_ = nullptr;
  bool isLastNew_ = false;
};
