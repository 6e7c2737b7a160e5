// The geometry of a project as text: a line an object with its size, its place in the domain, the heat that it gives
// off and what else decides the result, and below them the domain and the sum of the heat. All in the project's units.
#pragma once

#include <iosfwd>

class Heat;
class Project;

void printTree(std::ostream& out, Project& project, const Heat& heat);    // below the root
void printDomain(std::ostream& out, Project& project, const Heat& heat);  // with what fills it, and the sum of the heat
void printTree(std::ostream& out, Project& project);                      // which work out the heat themselves
void printDomain(std::ostream& out, Project& project);
