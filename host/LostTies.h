// What is lost along with geometry that is deleted, cut or taken apart: others follow it by its serial, and a copy is
// another thing, also where it takes the same place.
#pragma once

class Project;
struct TakenObject;

// Notes which transients, stops and controllers lose the monitor point that they follow, and to which nodes a deleted
// node of a thermal network had resistances.
void tellLostTies(Project& project, const TakenObject& taken);
