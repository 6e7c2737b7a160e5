/*
 * Turns the pieces of transient, control and source attributes into XML and back. For each record
 * a fieldsOf pairs the names in the file with the fields, and both writeRecord and readRecord go
 * through it, so the two directions agree on the plain fields. Curves, functions, frequencies and
 * sources become child elements. writePieces picks a writer by the class of the attribute,
 * readPieces picks a reader by its type code, and isSameContent compares two attributes by the
 * text that writePieces yields.
 */
#include "AttributePieces.h"

#include <typeinfo>

#include "attributes/PRJControlP.h"
#include "attributes/PRJSourceP.h"
#include "attributes/PRJTransientP.h"

using zynscript::XMLError;
using zynscript::XMLNode;

namespace {

// The fields of the records, each once for both ways.

template <class Visit>
void fieldsOf(TransientAttributeRecord& record, Visit visit) {
  // Reading goes by these names and demands each of them, so a renamed or added field makes
  // readRecord refuse files written before. The monitor point is left out because it is written as
  // the text of a serial.
  visit("overlap", record.overlap);
  visit("periodic", record.periodic);
  visit("profile", record.profile);
  visit("activation", record.activation);
  visit("temperature_unit", record.temperatureUnit);
  visit("time_unit", record.timeUnit);
  visit("hysteresis", record.hysteresis);
}

// The name of a function is not among the fields; write and readTransient handle it themselves.
template <class Visit>
void fieldsOf(SubFunctionAttributeRecord& record, Visit visit) {
  visit("kind", record.kind);
  visit("start", record.start);
  visit("start_unit", record.startUnit);
  visit("end", record.end);
  visit("end_unit", record.endUnit);
  visit("base_line", record.baseLine);
  visit("coefficient", record.coefficient);
  visit("coefficient_unit", record.coefficientUnit);
  visit("parameter", record.parameter);
  visit("parameter_unit", record.parameterUnit);
  visit("zero_time", record.zeroTime);
  visit("zero_time_unit", record.zeroTimeUnit);
  visit("fall_time", record.fallTime);
  visit("fall_time_unit", record.fallTimeUnit);
}

template <class Visit>
void fieldsOf(ControlAttributeRecord& record, Visit visit) {
  visit("frequency_unit", record.frequencyUnit);
  visit("power_unit", record.powerUnit);
  visit("temperature_unit", record.temperatureUnit);
}

template <class Visit>
void fieldsOf(ControlFrequencyAttributeRecord& record, Visit visit) {
  visit("key", record.key);
  visit("frequency", record.frequency);
  visit("lowest_temperature", record.minTemperature);
  visit("highest_temperature", record.maxTemperature);
}

// A quantity takes two entries, its value and its unit, such as per_area and per_area_unit. The
// transient of a source is no part of the settings and is written apart.
template <class Visit>
void fieldsOf(SourceSettings& record, Visit visit) {
  visit("variable", record.variable);
  visit("active", record.active);
  visit("source_type", record.sourceType);
  visit("apply_transient_to_coefficient", record.applyTransientToCoefficient);
  visit("per_volume", record.perVolume.value);
  visit("per_volume_unit", record.perVolume.unit);
  visit("per_area", record.perArea.value);
  visit("per_area_unit", record.perArea.unit);
  visit("total", record.total.value);
  visit("total_unit", record.total.unit);
  visit("fixed_value", record.fixedValue.value);
  visit("fixed_value_unit", record.fixedValue.unit);
  visit("linear_coefficient", record.linearCoefficient.value);
  visit("linear_coefficient_unit", record.linearCoefficient.unit);
  visit("linear_value", record.linearValue.value);
  visit("linear_value_unit", record.linearValue.unit);
}

// The record comes by value because fieldsOf wants one it may change, while the caller's may be
// const. The element is returned so that the caller can go on adding to it.
template <class Record>
XMLNode& writeRecord(XMLNode& element, Record record) {
  fieldsOf(record, [&](std::string_view name, const auto& field) { element.addAttribute(name, field); });
  return element;
}

// Fields that fieldsOf does not visit keep the values of the record passed in. The first visited
// field that is missing or unreadable ends the reading with an error that carries the line of the
// element.
template <class Record>
Record readRecord(const XMLNode& element, Record record) {
  fieldsOf(record, [&](std::string_view name, auto& field) {
    if (element.getAttribute(name, field)) return;
    throw XMLError(element.line, "no number \"" + std::string(name) + '"');
  });
  return record;
}

void writePoints(XMLNode& element, std::string_view name, std::span<const CurvePoint> points) {
  // An empty curve leaves no element, and readPoints takes a missing element for an empty curve,
  // so the two agree.
  if (points.empty()) return;
  XMLNode& curve = element.addChild(XMLNode(name));
  for (const CurvePoint& point : points) {
    XMLNode& child = curve.addChild(XMLNode("point"));
    child.addAttribute("x", point.x);
    child.addAttribute("y", point.y);
  }
}

std::vector<CurvePoint> readPoints(const XMLNode& element, std::string_view name) {
  std::vector<CurvePoint> points;
  // Stays in force until the function returns, as the curve may well be missing. The coordinates
  // of a point are still required, by the check below.
  const zynscript::OptionalLookups optional;
  const XMLNode* const curve = element.getChild(name);
  if (!curve) return points;
  for (const XMLNode* const point : curve->getChildren({"point"})) {
    CurvePoint& read = points.emplace_back();
    if (point->getAttribute("x", read.x) && point->getAttribute("y", read.y)) continue;
    throw XMLError(point->line, "a point needs x and y");
  }
  return points;
}

// The result of the lookup is not checked here, so a missing name is not reported as an error,
// unlike a missing field in readRecord.
std::string nameIn(const XMLNode& element) {
  std::string name;
  element.getAttribute("name", name);
  return name;
}

// Transients

void write(XMLNode& element, const PRJTransientP& transient) {
  TransientAttributeRecord record;
  // This call also fills record, from which the next line takes the monitor point, so it must come
  // first.
  writeRecord(element, transient.toRecord(record));
  element.addAttribute("monitor_point", ZYNSerial(record.monitorPoint).makeString());
  writePoints(element, "over_time", transient.getTimePoints());
  // The lists get their full length here, and the loops below then fill them by index.
  std::vector<CurvePoint> rising(transient.getNumPoints(PRJTransientP::risingTemperature)),
      falling(transient.getNumPoints(PRJTransientP::fallingTemperature));
  for (std::size_t i = 0; i < rising.size(); ++i) rising[i] = transient.getRisePointAt(i);
  for (std::size_t i = 0; i < falling.size(); ++i) falling[i] = transient.getFallPointAt(i);
  writePoints(element, "rising_temperature", rising);
  writePoints(element, "falling_temperature", falling);
  for (std::size_t i = 0; i < transient.getSubFunctions().size(); ++i) {
    SubFunctionAttributeRecord function;
    transient.getSubFunctionRecord(i, function);
    // writeRecord returns the new child, so the name lands on the function and not on the
    // attribute's own element.
    writeRecord(element.addChild(XMLNode("function")), function).addAttribute("name", function.identity.getName());
  }
}

std::unique_ptr<PRJProperty> readTransient(const XMLNode& element, const AttributeClass& type,
                                           const FileEntities& entities) {
  TypedAttributeRecord typed = type.makeRecord("", nullptr);
  // This is a copy of what typed holds, so the changes count once typed.set has put it back, which
  // must happen before type.make.
  auto record = readRecord(element, typed.get<TransientAttributeRecord>());
  std::string monitorPoint;
  element.getAttribute("monitor_point", monitorPoint);
  // The serial in the file is passed through entities, and the record gets the answer rather than
  // the number that was read.
  record.monitorPoint = entities.findObject(ZYNSerial(monitorPoint));
  typed.set(record);
  std::unique_ptr<PRJProperty> made = type.make(typed, {});
  // The cast is unchecked and relies on readPieces, which comes here for the transient type code.
  auto& transient = static_cast<PRJTransientP&>(*made);
  // Points and functions are added to the finished attribute, as the record does not carry them.
  // They go in by the order of the file.
  for (const auto& [time, multiplier] : readPoints(element, "over_time")) transient.addTimePoint(time, multiplier);
  for (const auto& [degrees, y] : readPoints(element, "rising_temperature")) transient.addRisePoint(degrees, y);
  for (const auto& [degrees, y] : readPoints(element, "falling_temperature")) transient.addFallPoint(degrees, y);
  for (const XMLNode* const child : element.getChildren({"function"})) {
    auto function = readRecord(*child, SubFunctionAttributeRecord());
    function.identity.setName(nameIn(*child));
    // A refused function ends the reading with an error, so no transient comes back with a part of
    // its functions.
    if (!transient.addSubFunction(function)) throw XMLError(child->line, "there is no such function");
  }
  return made;
}

// Controls

void write(XMLNode& element, const PRJControlP& control) {
  ControlAttributeRecord record;
  writeRecord(element, control.toRecord(record));
  for (const PRJControlFrequencyP* const frequency : control.getFrequencies()) {
    ControlFrequencyAttributeRecord own;
    // toRecord fills own, from which the next line takes the name.
    XMLNode& child = writeRecord(element.addChild(XMLNode("frequency_entry")), frequency->toRecord(own));
    child.addAttribute("name", own.identity.getName());
    writePoints(child, "power", frequency->getTable().points());
  }
}

std::unique_ptr<PRJProperty> readControl(const XMLNode& element, const AttributeClass& type) {
  TypedAttributeRecord typed = type.makeRecord("", nullptr);
  // Reads into a copy of the record and puts it back in one step, so that type.make below sees the
  // values of the file.
  typed.set(readRecord(element, typed.get<ControlAttributeRecord>()));
  std::unique_ptr<PRJProperty> made = type.make(typed, {});
  auto& control = static_cast<PRJControlP&>(*made);
  for (const XMLNode* const child : element.getChildren({"frequency_entry"})) {
    auto record = readRecord(*child, ControlFrequencyAttributeRecord());
    record.identity.setName(nameIn(*child));
    // The frequency must be in the control before its table can be filled, since the table is
    // appended through the pointer returned here. Null means that it was refused, which becomes an
    // error.
    PRJControlFrequencyP* const frequency = control.addFrequency(record);
    if (!frequency) throw XMLError(child->line, "two frequencies with one key");
    frequency->appendTable(readPoints(*child, "power"));
  }
  return made;
}

// Sources

void write(XMLNode& element, const PRJSourceP& source, const std::function<void(Interface::IProperty&)>& use) {
  for (const auto& [variable, option] : source.getOptions()) {
    XMLNode& child = writeRecord(element.addChild(XMLNode("source")), option.settings);
    if (!option.transient) continue;
    // Tells the caller which transient the source refers to; the element itself gets just the
    // serial. A caller that ignored this could write a file whose source names a transient that is
    // not in it, which readSource refuses.
    use(*option.transient);
    child.addAttribute("transient", option.transient->getSerial().makeString());
  }
  // The curve belongs to the attribute as a whole, so it goes beside the source elements and not
  // into one of them.
  std::vector<CurvePoint> curve(source.getCurvePointCount());
  for (std::size_t i = 0; i < curve.size(); ++i) curve[i] = source.getCurvePoint(i);
  writePoints(element, "power", curve);
}

std::unique_ptr<PRJProperty> readSource(const XMLNode& element, const FileEntities& entities) {
  // Made directly from a default record, without the AttributeClass that the other two readers
  // use, as the settings all come from the child elements.
  auto source = std::make_unique<PRJSourceP>(SourceAttributeRecord());
  for (const XMLNode* const child : element.getChildren({"source"})) {
    PRJSourceP::Option option{.settings = readRecord(*child, SourceSettings()), .transient = {}};
    std::string transient;
    // Declared after readRecord and within the loop, so it covers the lookup of the transient but
    // not the settings of this source or the next, which are required.
    const zynscript::OptionalLookups optional;
    if (child->getAttribute("transient", transient)) {
      // The cast gives null both when nothing has this serial and when the attribute found is of
      // another class, so one check covers both.
      option.transient = dynamic_cast<PRJTransientP*>(entities.findAttribute(ZYNSerial(transient)));
      if (!option.transient) throw XMLError(child->line, "there is no transient " + transient);
    }
    source->setOption(option);
  }
  source->setCurvePoints(readPoints(element, "power"));
  return source;
}

}  // namespace

// Answers false, and leaves the element as it was, for an attribute of any other class. The
// function use is called for each transient that a source refers to; the other two writers have no
// need of it.
bool writePieces(XMLNode& element, const PRJProperty& attribute,
                 const std::function<void(Interface::IProperty&)>& use) {
  if (const auto* const transient = dynamic_cast<const PRJTransientP*>(&attribute)) {
    write(element, *transient);
  } else if (const auto* const control = dynamic_cast<const PRJControlP*>(&attribute)) {
    write(element, *control);
  } else if (const auto* const source = dynamic_cast<const PRJSourceP*>(&attribute)) {
    write(element, *source, use);
  } else {
    return false;
  }
  return true;
}

// Null means that the type has no pieces, the counterpart of false from writePieces. Pieces that
// cannot be read are reported by an XMLError instead.
std::unique_ptr<PRJProperty> readPieces(const XMLNode& element, const AttributeClass& type,
                                        const FileEntities& entities) {
  switch (type.type) {
    case AttributeType::transient:
      return readTransient(element, type, entities);
    case AttributeType::control:
      return readControl(element, type);
    case AttributeType::source:
      return readSource(element, entities);
    default:
      return nullptr;
  }
}

// The comparison of the class leaves out the pieces.
bool isSameContent(const PRJProperty& a, const PRJProperty& b) {
  // The text holds the pieces alone, so there is nothing to do for the transients in use, and the
  // function passed is empty. Attributes without pieces both give the same bare element, which
  // leaves the decision to the class.
  const auto piecesOf = [](const PRJProperty& attribute) {
    XMLNode element("pieces");
    writePieces(element, attribute, [](Interface::IProperty&) {});
    return zynscript::writeXML(element);
  };
  const AttributeClass* const type = findAttributeClass(a.getTypeCode());
  // The classes are compared before isEqual, so that it gets two attributes of one class, and the
  // texts come last because they cost the most. Two sources with equal settings but different
  // transients differ here, as the serial is part of the text.
  return type && typeid(a) == typeid(b) && type->isEqual(a, b) && piecesOf(a) == piecesOf(b);
}
