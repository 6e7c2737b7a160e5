/*
 * Answers questions about the open project: which attributes, objects, groups and frequencies it
 * has, and what stands behind a number, a name or a serial. Attributes go by the numbers of
 * project_.objects, groups by their own. An attribute that belongs to a smart assembly is not
 * found in the library, so getAttributeId remembers it in ofAssemblies_, and look-ups by number
 * fall back on that table. getAttribute can therefore resolve such a number only after
 * getAttributeId has been asked about the attribute.
 */
#include "HostResolver.h"

#include "HostNodes.h"
#include "attributes/PRJControlP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJTransientP.h"
#include "data/ChosenUnits.h"
#include "datasets/AttributeDataSet.h"
#include "datasets/VariableNames.h"
#include "files/ProductConfig.h"
#include "files/ProductMode.h"
#include "geometry/PRJNetworkAssembly.h"
#include "geometry/PRJNetworkNode.h"
#include "project/AttributeNames.h"
#include "smartparts/electronics/SmartAssembly.h"
#include "zyncoreinterface/InterfaceTypes.h"
#include "zynscript/Command.h"

std::vector<zyndata::NamedId> HostResolver::listAttributes(unsigned type, unsigned attached) const {
  std::vector<zyndata::NamedId> list;
  for (const PRJProperty* const attribute : project_.attributeLibrary.all(type)) {
    list.push_back({project_.objects.numberOf(attribute->getSerial()), attribute->getName()});
  }
  // The attribute of an assembly is offered only to the caller that names its number in attached,
  // and only if it has the type asked for. It comes after those of the library.
  if (const PRJProperty* const own = findOfAssembly(type, attached)) list.push_back({attached, own->getName()});
  return list;
}

std::vector<zyndata::NamedId> HostResolver::findAttributes(unsigned type, std::string_view name,
                                                           unsigned attached) const {
  std::vector<zyndata::NamedId> found;
  for (const PRJProperty* const attribute : project_.attributeLibrary.list(type).findAllByName(name)) {
    found.push_back({project_.objects.numberOf(attribute->getSerial()), attribute->getName()});
  }
  const PRJProperty* const own = findOfAssembly(type, attached);
  // The library searches by name itself, but this one has to be compared here. Both can match, so
  // one name may give several numbers.
  if (own && own->getName() == name) found.push_back({attached, own->getName()});
  return found;
}

// Null for one of the library.
const PRJProperty* HostResolver::findOfAssembly(unsigned type, unsigned number) const {
  const auto known = ofAssemblies_.find(number);
  // The table holds attributes of all types together, so a known number of another type gives null
  // as well.
  return known != ofAssemblies_.end() && known->second->getTypeCode() == type ? known->second.get() : nullptr;
}

Interface::IProperty* HostResolver::getAttribute(unsigned type, unsigned id) const {
  PRJProperty* const attribute = findByNumber(id);
  // Only a number that the library does not know is looked up among the assemblies. One that it
  // knows under another type gives null at once.
  if (!attribute) return const_cast<PRJProperty*>(findOfAssembly(type, id));
  return attribute->getTypeCode() == type ? attribute : nullptr;
}

unsigned HostResolver::getAttributeId(const Interface::IProperty& attribute) const {
  const unsigned number = project_.objects.numberOf(attribute.entity().getSerial());
  const auto* const property = dynamic_cast<const PRJProperty*>(&attribute);
  // The attribute counts as one of an assembly when its type is listed and the library does not
  // give back this very object. Comparing the pointers, and not just asking whether the serial is
  // known, also covers an object whose serial the library has for another one.
  const bool isOfAssembly = property && AttributeList::isListed(*property) &&
                            findAttribute(property->getSerial(), property->getTypeCode()) != property;
  // A later call with the same number replaces the entry, so the object seen last is the one that
  // is found.
  if (isOfAssembly) ofAssemblies_[number] = const_cast<PRJProperty*>(property);
  return number;
}

Interface::IProperty* HostResolver::findAttribute(const ZYNSerial& serial, unsigned type) const {
  return project_.attributeLibrary.find(serial, type);
}

std::vector<zyndata::NamedObject> HostResolver::listObjects(unsigned typeCode) const {
  std::vector<zyndata::NamedObject> list;
  for (const PRJTransfObj* object : withContent(*project_.geometricModel.getRootAssembly())) {
    if (object->getParent() && object->getTypeCode() == typeCode) {
      list.push_back({object->getSerial(), object->getName(), object->getUseCount()});
    }
  }
  return list;
}

PRJTransfObj* HostResolver::getObject(const ZYNSerial& serial) const { return project_.objects.find(serial); }

std::string HostResolver::getObjectName(const ZYNSerial& serial) const {
  const PRJTransfObj* const object = getObject(serial);
  return object ? object->getName() : "";
}

std::vector<zyndata::NamedId> HostResolver::listGroups(unsigned kind) const {
  std::vector<zyndata::NamedId> list;
  // The kind comes as a plain number and has to be below the number of groupKeys before it may be
  // cast. The other look-ups of groups check the same and answer an unknown kind with nothing.
  if (kind >= std::size(groupKeys)) return list;
  for (const PRJGroup* const group : project_.groups.list(static_cast<GroupKind>(kind))) {
    list.push_back({group->groupNumber, group->getName()});
  }
  return list;
}

std::vector<zyndata::NamedId> HostResolver::findGroups(unsigned kind, std::string_view name) const {
  if (kind >= std::size(groupKeys)) return {};
  const PRJGroup* const group = project_.groups.find(static_cast<GroupKind>(kind), name);
  return group ? std::vector{identify(*group)} : std::vector<zyndata::NamedId>();
}

bool HostResolver::hasGroups(unsigned kind) const {
  return kind < std::size(groupKeys) && project_.groups.count(static_cast<GroupKind>(kind)) > 0;
}

PRJGroup* HostResolver::getGroup(unsigned kind, unsigned id) const {
  return kind < std::size(groupKeys) ? project_.groups.find(static_cast<GroupKind>(kind), id) : nullptr;
}

Interface::IProperty* HostResolver::createAttribute(unsigned type) {
  // A type can be made if it has a rule that admits it to the host and a class that makes its
  // record. The note below picks its choices with the same test, so it names no type that would be
  // refused again.
  const auto canMake = [](unsigned one) {
    const AttributeRule* const rule = findAttributeRule(one);
    return rule && rule->isForHost && findAttributeClass(one);
  };
  if (!canMake(type)) {
    std::vector<zyncoreinterface::InterfaceType> known;
    std::ranges::copy_if(zyncoreinterface::attributeInterfaceTypes, std::back_inserter(known),
                         [&](const auto& one) { return canMake(one.number); });
    zynscript::noteNoneOf(known, zyncoreinterface::getGuiAttributeInterfaceTypeName(type));
    return nullptr;
  }
  const AttributeClass& made = *findAttributeClass(type);
  const std::string name = makeFreeName(project_.attributeLibrary, std::string(made.defaultName));
  TypedAttributeRecord record = made.makeRecord(name.c_str(), &project_.getUnitSettings());
  project_.attributes.createAttribute(record);
  // createAttribute is given a record, not an object, so the new attribute is fetched by the
  // serial that the record carries. If it is not in the library, null is returned and no units are
  // set.
  PRJProperty* const attribute = project_.attributeLibrary.find(record.get<EntityRecord>().serial, type);
  if (attribute) beginWithChosenUnits(*attribute);
  return attribute;
}

void HostResolver::beginWithChosenUnits(PRJProperty& attribute) {
  zyndata::beginWithChosenUnits(attribute, *findAttributeClass(attribute.getTypeCode()), *this);
}

Interface::IProperty* HostResolver::findMaterialByName(std::string_view name, unsigned objectType, unsigned role) {
  // The call needs a variable for this answer, but it goes no further: the caller only gets the
  // material.
  bool wasMissing;
  return project_.attributes.getDefaultMaterial(name, objectType, role, wasMissing);
}

zyndata::ModelFacts HostResolver::getModelFacts() const {
  constexpr uint32_t turbulentEnergy = 5, potential = 104;
  TurbulenceRecord turbulence;
  const SolverVariableSet& solved = project_.solver.getSolvedVariables();
  // laminar comes from the turbulence record and solvesTurbulence from the variables of the
  // solver, so neither may be derived from the other.
  zyndata::ModelFacts facts{.solutionType = static_cast<unsigned>(project_.modelData.getSolutionType()),
                            .twoDimensional = project_.modelData.isTwoDimensional(),
                            .laminar = project_.turbulence.getRecord(turbulence).type == 0,
                            .solvesTurbulence = solved.contains(turbulentEnergy),
                            .solvesPotential = solved.contains(potential),
                            .concentrations = {}};
  for (const VariableControlEntry& variable : solved.getEntries()) {
    if (zyndata::isConcentration(variable.code)) facts.concentrations.push_back(variable.code);
  }
  return facts;
}

zyndata::ProductFacts HostResolver::getProductFacts() const {
  const ProductConfig& product = productConfig();
  // The market is a set of bits, and the one for HVAC counts in reverse: optional entries are
  // withheld where it is missing. A product with both bits has electronicsMarket true and
  // withholdsOptionalEntries false.
  return {.mainProduct = product.isQuorvaneProduct(),
          .electronicsMarket = (product.getMarket() & electronicsMarket) != 0,
          .withholdsOptionalEntries = (product.getMarket() & hvacMarket) == 0,
          .offersConcentrations = product.getConcentration()};
}

zyndata::NetworkNodes HostResolver::getNetwork(const ZYNSerial& assembly) const {
  zyndata::NetworkNodes answer;
  const auto* const network = dynamic_cast<const PRJNetworkAssembly*>(getObject(assembly));
  // An unknown serial and an object that is no network both end here, since a dynamic_cast of null
  // is null too.
  if (!network) return answer;
  for (const auto& child : network->userChildren()) {
    // The cast is not checked at run time, so it holds only as long as the user children of a
    // network are nodes.
    const auto& node = static_cast<const PRJNetworkNode&>(*child);
    answer.nodes.push_back({node.getSerial(), node.getName(), node.hasFixedValue()});
  }
  for (const NodeIdLink& pair : network->getNodePairs()) {
    answer.links.emplace_back(ZYNSerial(pair.first.serial), ZYNSerial(pair.second.serial));
  }
  return answer;
}

std::vector<zyndata::NamedFrequency> HostResolver::listFrequencies() const {
  std::vector<zyndata::NamedFrequency> list;
  for (const PRJControlP* const control : project_.attributeLibrary.all<PRJControlP>()) {
    // Frequencies of different controls are not merged: one that two controls have is listed
    // twice.
    for (const PRJControlFrequencyP* frequency : control->getFrequencies()) {
      list.push_back({frequency->getFrequency(), frequency->getFrequencyLabel()});
    }
  }
  return list;
}

std::vector<CurvePoint> HostResolver::sampleTransient(const ZYNSerial& serial, double start, double end) const {
  const auto* const transient = dynamic_cast<const PRJTransientP*>(project_.attributeLibrary.find(serial));
  std::vector<CurvePoint> points;
  // The serial is looked up without a type, so an attribute of another kind is sorted out by the
  // cast and gives no points, like an unknown serial.
  if (!transient) return points;
  for (const auto& [time, multiplier] : transient->sampleWindow(start, end)) {
    // The window is sampled in double and narrowed only here. A float keeps 24 binary digits, so a
    // time of 16777217 becomes 16777216.
    points.push_back({static_cast<float>(time), static_cast<float>(multiplier)});
  }
  return points;
}

std::vector<double> HostResolver::getKeyTimes(const ZYNSerial& serial, double start, double end) const {
  const auto* const transient = dynamic_cast<const PRJTransientP*>(project_.attributeLibrary.find(serial));
  return transient ? transient->collectWindowKeyTimes(start, end) : std::vector<double>();
}

PRJProperty* HostResolver::findByNumber(unsigned number) const {
  return project_.attributeLibrary.find(project_.objects.serialOf(number));
}

PRJEntity* HostResolver::findEntity(const ZYNSerial& known, const PRJTransfObj* place) const {
  const unsigned number = project_.objects.numberOf(known);
  const ZYNSerial serial = project_.objects.serialOf(number);  // it may have got another one since
  // Goes outwards from place, so the nearest assembly that has the attribute comes before those
  // around it and before the project. With a null place the search begins with the objects of the
  // project.
  for (; place; place = place->getParent()) {
    const auto* const assembly = dynamic_cast<const SmartAssembly*>(place);
    PRJEntity* const own = assembly ? assembly->findAttributeBySerial(serial) : nullptr;
    if (own) return own;
  }
  if (PRJEntity* const object = project_.objects.find(serial)) return object;
  if (PRJEntity* const attribute = project_.attributeLibrary.find(serial)) return attribute;
  if (PRJEntity* const group = project_.groups.find(serial)) return group;
  // The last resort is an attribute of an assembly that does not lie around place but was seen by
  // getAttributeId. The table goes by number, so a new serial does not matter here.
  const auto shown = ofAssemblies_.find(number);
  return shown == ofAssemblies_.end() ? nullptr : shown->second.get();
}
