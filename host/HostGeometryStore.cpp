// How the geometry manager brings in what was stored as text, and stores it.
#include "HostGeometryManager.h"
#include "HostResolver.h"
#include "ModelText.h"
#include "StoredFile.h"

using zynscript::XMLNode;

bool HostGeometryManager::pasteStored(const XMLNode& stored, const Nodes& targets, Ids& created, Ids& attributes,
                                      int row) {
  ModelReader reader(project_, nodes_.getResolver(), ModelReader::Purpose::add);
  reader.readEntities(stored);
  Copies objects;
  for (auto& object : reader.readObjects(stored)) objects.emplace_back(std::move(object));
  if (!paste(objects, targets, created, row)) return false;
  for (const PRJProperty* const attribute : reader.keep()) {
    attributes.push_back({attribute->getTypeCode(), nodes_.getResolver().getAttributeId(*attribute)});
  }
  return true;
}

bool HostGeometryManager::importAssembly(const Nodes& targets, const std::string& file, const std::string& type,
                                         Ids& created, Ids& attributes) {
  return isOwnFormat(type) &&
         noteErrorsOf(file, [&] { return pasteStored(readStored(file, "assembly"), targets, created, attributes); });
}
