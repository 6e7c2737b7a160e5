// Reads the settings of a data set as they were once stored: with the values of the model, in base units, to the last
// bit, and whether or not a user sees them. What a setting refers to is named by its serial.
//
//   <new_value property_name="density" new_value="8930"/>
//   <table property_name="resistanceTable"><row><cell new_value="1.5"/></row></table>
//   <curve property_name="fanCurve"><point x="0" y="12"/></curve>
#pragma once

#include <vector>

#include "RecordElements.h"
#include "data/Property.h"

// Marks what it sets as changed. False: a setting does not apply, or a choice is none of those that are offered; once
// the others are applied, it may be. With `isLast` such a choice throws XMLError, as does all else that cannot be read.
bool readValues(const zynscript::XMLNode& element, const std::vector<zyndata::Property*>& settings,
                const FileEntities& entities, bool isLast);
