// Attributes that hold more than their sheet shows at a time: the functions and curves of a transient, the frequencies
// of a control, the sources of all variables. They are written by their records.
#pragma once

#include "SettingValues.h"
#include "attributes/AttributeTypes.h"
#include "attributes/PRJProperty.h"

// False: the attribute is none of them.
bool writePieces(zynscript::XMLNode& element, const PRJProperty& attribute,
                 const std::function<void(Interface::IProperty&)>& use);
// Null for an attribute that is none of them.
std::unique_ptr<PRJProperty> readPieces(const zynscript::XMLNode& element, const AttributeClass& type,
                                        const FileEntities& entities);

// Of two attributes of one type: the same values, with all that they hold, and with the same attributes on them.
bool isSameContent(const PRJProperty& a, const PRJProperty& b);
