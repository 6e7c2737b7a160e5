// What parts of the model tell developers in passing, such as a net that was read. The lines go to standard output, but
// not in a program that has a project of its own: there it belongs to the program.
#pragma once

#include <string_view>

void tellDevelopers(std::string_view lines);
void keepStandardOutput();  // from now on nothing is told
