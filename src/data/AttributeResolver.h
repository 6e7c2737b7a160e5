// The project as its data sets see it: what attributes, objects and groups there are, the facts that settings are shown
// by, and who is told of a change. Settings keep ids and serials and ask here whenever they need what these stand for,
// so undo data outlasts the things it names.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/UnitSettings.h"
#include "data/CurvePoint.h"
#include "zynssv/ZYNSerial.h"

class PRJEntity;
class PRJGroup;
class PRJTransfObj;
namespace Interface {
class IProperty;
}

namespace zyndata {

class GraphCurve;

// An attribute or a group; id 0 is none.
struct NamedId {
  unsigned id = 0;
  std::string name;
};

struct NamedObject {
  ZYNSerial serial;
  std::string name;
  unsigned useCount = 0;
};

// What follows the model.
struct ModelFacts {
  unsigned solutionType = 0;  // 1 flow alone, 2 conduction alone, any other both
  bool twoDimensional = false;
  bool laminar = false;
  bool solvesTurbulence = false;
  bool solvesPotential = false;
  std::vector<unsigned> concentrations;  // solver variable codes of the species in use
};

// What holds for the whole process.
struct ProductFacts {
  bool mainProduct = false;
  bool electronicsMarket = false;
  bool withholdsOptionalEntries = false;
  bool offersConcentrations = false;
};

// Results of the last solution in SI units; empty where there is none.
struct ObjectResults {
  std::optional<double> volumeFlow, pressure, coolerLoad, frequency;
};

// A thermal network as the cells of its tables ask for it: its nodes in their order, and the pairs that are linked.
struct NetworkNode {
  ZYNSerial serial;
  std::string name;
  bool hasCapacitance = false;
};
struct NetworkNodes {
  std::vector<NetworkNode> nodes;
  std::vector<std::pair<ZYNSerial, ZYNSerial>> links;
};

struct NamedFrequency {
  double frequency = 0;  // Hz
  std::string name;      // as its attribute writes it
};

enum class JunctionChange { added, removed, power };
enum class EntryChange : unsigned { added = 401, modified = 402, removing = 403 };
enum class CurveStep { replacing, replaced };

// The host owns it, and it outlives all data sets. An operation that is not overridden finds nothing, answers "no" and
// does nothing.
class AttributeResolver {
 public:
  // What there is: attributes by type (AttributeType) and id, objects by serial, groups by kind (0 to 4, as GroupKind)
  // and id. What is gone is null.
  // All that can hang on an object, in a stable order. What hangs there now, by its id, is among them; 0: nothing.
  virtual std::vector<NamedId> listAttributes(unsigned type, unsigned attached) const;
  virtual Interface::IProperty* getAttribute(unsigned type, unsigned id) const;
  virtual unsigned getAttributeId(const Interface::IProperty& attribute) const;  // never 0, and the same after undo
  virtual Interface::IProperty* findAttribute(const ZYNSerial& serial, unsigned type) const;
  virtual std::vector<NamedObject> listObjects(unsigned typeCode) const;  // in the order of the model
  virtual PRJTransfObj* getObject(const ZYNSerial& serial) const;
  virtual std::string getObjectName(const ZYNSerial& serial) const;
  virtual std::vector<NamedId> listGroups(unsigned kind) const;
  virtual PRJGroup* getGroup(unsigned kind, unsigned id) const;
  virtual NamedId identify(const PRJGroup& group) const;
  // Those of one name, in the order of the lists. A project that has thousands knows them by name.
  virtual std::vector<NamedId> findAttributes(unsigned type, std::string_view name, unsigned attached) const;
  virtual std::vector<NamedId> findGroups(unsigned kind, std::string_view name) const;
  virtual bool hasGroups(unsigned kind) const { return !listGroups(kind).empty(); }

  // What an edit still needs; null when there is none. A new attribute belongs to the project.
  virtual Interface::IProperty* createAttribute(unsigned type);
  virtual Interface::IProperty* findMaterialByName(std::string_view name, unsigned objectType, unsigned role);

  // What settings are shown by.
  virtual ModelFacts getModelFacts() const;
  virtual ProductFacts getProductFacts() const;  // settings ask productFacts() below
  virtual UnitSettings getUnitSettings() const;
  virtual ObjectResults getResults(const ZYNSerial& object, unsigned typeCode) const;
  virtual void computeModifiedCurve(const GraphCurve* from, GraphCurve& to) const;
  virtual NetworkNodes getNetwork(const ZYNSerial& assembly) const;
  virtual std::vector<NamedFrequency> listFrequencies() const;  // of all control attributes
  // Of a transient attribute, in seconds: its multipliers over a span of time, and the times at which it bends.
  virtual std::vector<CurvePoint> sampleTransient(const ZYNSerial& transient, double start, double end) const;
  virtual std::vector<double> getKeyTimes(const ZYNSerial& transient, double start, double end) const;

  // What applying a data set changes. Axis 0 and face 0 stand for the whole object.
  virtual void notifyAttached(Interface::IProperty& attribute, PRJEntity& owner, unsigned axis, unsigned face);
  virtual void notifyDetached(PRJEntity& owner, unsigned type, unsigned axis, unsigned face);
  virtual void notifyMaterialChange();                         // on an active object, as the next one
  virtual void notifyAttributeChange(bool materialOrSurface);  // else a thermal or radiation attribute
  virtual void notifyChanged(PRJEntity& objectOrAttribute);
  virtual void notifyJunction(PRJEntity& part, JunctionChange change, unsigned junction, double power);
  virtual void notifyEntry(PRJEntity& attribute, EntryChange change,
                           unsigned entry);  // a frequency's key, a function's row
  virtual void notifyCurve(PRJEntity& attribute, bool overTime,
                           CurveStep step);  // of a transient; else over temperature
  virtual void addGroupMember(PRJGroup& group, PRJTransfObj& object);
  virtual void removeGroupMember(PRJGroup& group, PRJTransfObj& object);

 protected:
  ~AttributeResolver() = default;
};

// The facts as settings ask for them. Without a resolver all are false and empty.
ModelFacts modelFacts(const AttributeResolver* resolver);
ProductFacts productFacts(const AttributeResolver* resolver);  // what the first resolver answers holds for the process

}  // namespace zyndata
