// What is lost along with geometry that is deleted, cut or taken apart: others follow it by its serial, and a copy is
// another thing, also where it takes the same place.
#pragma once

#include <map>
#include <string>
#include <vector>

class PRJTransfObj;
class Project;
struct TakenObject;

// Notes which transients, stops and controllers lose the monitor point that they follow, and to which nodes a deleted
// node of a thermal network had resistances.
void tellLostTies(Project& project, const TakenObject& taken);

// The name, in quotes, of the material that solids in the object have from what stands around it; "": none.
std::string materialFromAround(PRJTransfObj& object);
// Who goes without such a material, by its name.
using WithoutMaterial = std::map<std::string, std::vector<std::string>>;
void tellWithoutMaterial(const WithoutMaterial& names);
