// Reads projects, assemblies and entries of libraries as they were written before records were: by the settings of a
// sheet, each with what it holds otherwise than a new object or attribute of its type. Nothing is written like this any
// more, so the names here stay as they are.
#pragma once

#include "SettingValues.h"
#include "attributes/AttributeTypes.h"
#include "attributes/PRJProperty.h"
#include "datasets/LocationDataSet.h"
#include "project/Project.h"
#include "zyninterface/GuiInterfaceManager.h"

struct GeometryType;

// Of an attribute, an object or a project.
inline bool isFormer(const zynscript::XMLNode& element) {
  return !element.getChild(element.getName() == "project" ? "system" : "record");
}

// A transient, a control or a source as it is written now. Nothing for all others.
std::optional<zynscript::XMLNode> renewed(const zynscript::XMLNode& attribute, const AttributeClass& type);

// Gives the values to a new object or attribute, as an undo would: none is refused for what another one was before.
// False: some of them do not apply yet. Last, such values throw XMLError.
bool readFormerValues(const zynscript::XMLNode& element, PRJProperty& attribute, const AttributeClass& type,
                      zyndata::AttributeResolver& resolver, const FileEntities& entities, bool isLast);
bool readFormerValues(const zynscript::XMLNode& element, PRJTransfObj& object, const GeometryType& type,
                      zyndata::AttributeResolver& resolver, const FileEntities& entities, bool isLast);

// The timing of the solution, and all other settings.
void readFormerTimes(const zynscript::XMLNode& stored, Project& project);
void readFormerSettings(const zynscript::XMLNode& stored, Project& project,
                        zyninterface::GuiInterfaceManager& managers);
