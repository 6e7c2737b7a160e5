// The settings of a project that differ from those of a new one, as text: a line each, with the name of the setting,
// what it belongs to, its value and the unit. Nothing while there are none.
#pragma once

#include <iosfwd>

class HeadlessHost;

void printSettings(std::ostream& out, HeadlessHost& host);
