// Writes the tables and curves of an attribute to a file that opens as a table. False, with a note: it has none, or the
// file cannot be written. One of another kind that it replaces is noted.
#pragma once

#include <string>

#include "attributes/PRJProperty.h"
#include "data/AttributeResolver.h"

bool exportAttribute(PRJProperty& attribute, zyndata::AttributeResolver& resolver, const std::string& file);
