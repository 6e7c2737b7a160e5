/*
 * Supplies the defaults on which a host builds its resolver: plain queries return an empty, null
 * or zero answer, and notifications have no effect. Searches by name differ, since they filter
 * what the virtual list operations return, so a host that overrides only the lists gets working
 * searches as well. The two free functions at the end are for callers that may hold no resolver.
 */
#include "data/AttributeResolver.h"

namespace zyndata {

namespace {

// Takes the list by value, so erasing works on a copy of its own and the order of the rest is
// kept. Names must match exactly, and duplicates all stay: of 1 "a", 2 "b" and 3 "a", the name "a"
// leaves 1 and 3.
std::vector<NamedId> withName(std::vector<NamedId> list, std::string_view name) {
  std::erase_if(list, [name](const NamedId& one) { return one.name != name; });
  return list;
}

}  // namespace

std::vector<NamedId> AttributeResolver::listAttributes(unsigned, unsigned) const { return {}; }
Interface::IProperty* AttributeResolver::getAttribute(unsigned, unsigned) const { return nullptr; }
unsigned AttributeResolver::getAttributeId(const Interface::IProperty&) const { return 0; }
Interface::IProperty* AttributeResolver::findAttribute(const ZYNSerial&, unsigned) const { return nullptr; }
std::vector<NamedObject> AttributeResolver::listObjects(unsigned) const { return {}; }
PRJTransfObj* AttributeResolver::getObject(const ZYNSerial&) const { return nullptr; }
std::string AttributeResolver::getObjectName(const ZYNSerial&) const { return {}; }
std::vector<NamedId> AttributeResolver::listGroups(unsigned) const { return {}; }
PRJGroup* AttributeResolver::getGroup(unsigned, unsigned) const { return nullptr; }
NamedId AttributeResolver::identify(const PRJGroup&) const { return {}; }
// Builds the complete list at each call, so the cost grows with the project. `attached` is passed
// on, so that what hangs on the object now can be found too.
std::vector<NamedId> AttributeResolver::findAttributes(unsigned type, std::string_view name,
                                                       unsigned attached) const {
  return withName(listAttributes(type, attached), name);
}
std::vector<NamedId> AttributeResolver::findGroups(unsigned kind, std::string_view name) const {
  return withName(listGroups(kind), name);
}

Interface::IProperty* AttributeResolver::createAttribute(unsigned) { return nullptr; }
Interface::IProperty* AttributeResolver::findMaterialByName(std::string_view, unsigned, unsigned) { return nullptr; }

ModelFacts AttributeResolver::getModelFacts() const { return {}; }
ProductFacts AttributeResolver::getProductFacts() const { return {}; }
UnitSettings AttributeResolver::getUnitSettings() const { return {}; }
ObjectResults AttributeResolver::getResults(const ZYNSerial&, unsigned) const { return {}; }
// The result would travel through `to`, which stays as the caller passed it.
void AttributeResolver::computeModifiedCurve(const GraphCurve*, GraphCurve&) const {}
NetworkNodes AttributeResolver::getNetwork(const ZYNSerial&) const { return {}; }
std::vector<NamedFrequency> AttributeResolver::listFrequencies() const { return {}; }
std::vector<CurvePoint> AttributeResolver::sampleTransient(const ZYNSerial&, double, double) const { return {}; }
std::vector<double> AttributeResolver::getKeyTimes(const ZYNSerial&, double, double) const { return {}; }

void AttributeResolver::notifyAttached(Interface::IProperty&, PRJEntity&, unsigned, unsigned) {}
void AttributeResolver::notifyDetached(PRJEntity&, unsigned, unsigned, unsigned) {}
void AttributeResolver::notifyMaterialChange() {}
void AttributeResolver::notifyAttributeChange(bool) {}
void AttributeResolver::notifyChanged(PRJEntity&) {}
void AttributeResolver::notifyJunction(PRJEntity&, JunctionChange, unsigned, double) {}
void AttributeResolver::notifyEntry(PRJEntity&, EntryChange, unsigned) {}
void AttributeResolver::notifyCurve(PRJEntity&, bool, CurveStep) {}
void AttributeResolver::addGroupMember(PRJGroup&, PRJTransfObj&) {}
void AttributeResolver::removeGroupMember(PRJGroup&, PRJTransfObj&) {}

// Asks the resolver anew at each call, as the model can change. Without one the solution type is
// 0, which counts as flow and conduction both.
ModelFacts modelFacts(const AttributeResolver* resolver) { return resolver ? resolver->getModelFacts() : ModelFacts{}; }

ProductFacts productFacts(const AttributeResolver* resolver) {
  // Must come before the static: a call without a resolver then leaves it unset, and the first
  // real resolver can still fill it.
  if (!resolver) return {};
  // Runs once, even when threads arrive together. An override of getProductFacts must not call
  // productFacts itself, because it would enter this initialisation again.
  static const ProductFacts first = resolver->getProductFacts();
  return first;
}

}  // namespace zyndata
