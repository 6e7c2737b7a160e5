// The classes of geometry, one row each. Whoever makes an object or its data set from a type finds the way here; a new
// class adds its row.
#pragma once

#include <memory>
#include <span>
#include <string>

#include "datasets/LocationDataSet.h"
#include "model/PRJTransfObj.h"

struct MaterialAttributeRecord;
struct SurfaceAttributeRecord;

// What hangs on a new object, whoever makes it (`ObjectFactory::furnish`). Objects that are read, copied or converted
// have what they had.
struct StartingAttachments {
  enum class Group { none, own, ofBoard };  // of block corrections

  void (*material)(MaterialAttributeRecord& material, SurfaceAttributeRecord& finish) = nullptr;
  bool thermal = false;  // a built-in one: for what conducts, or for what does not
  Group group = Group::none;
};

struct GeometryType {
  uint32_t typeCode;  // in the model
  // In zyncoreinterface/InterfaceTypes.h, where its text in scripts stands; `noInterfaceType`: scripts make none.
  unsigned interfaceType;
  const char* defaultName;
  std::unique_ptr<PRJTransfObj> (*make)(const ObjectRecord& record);
  std::unique_ptr<zyndata::LocationDataSet> (*makeDataSet)(zyndata::AttributeResolver* resolver);
  StartingAttachments attachments{};
  // Of a type that users make from a file, which is copied into the project. Throws what `what` explains to them.
  std::unique_ptr<PRJTransfObj> (*makeFromFile)(const ObjectRecord& record, const std::string& file,
                                                const std::string& projectDirectory) = nullptr;
};

std::span<const GeometryType> geometryTypes();

// Null for a type without a row.
const GeometryType* geometryTypeOf(uint32_t typeCode);
const GeometryType* geometryTypeOfInterface(unsigned interfaceType);  // also for `noInterfaceType`
