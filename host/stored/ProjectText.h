// A whole project as an element: its head, its attributes, groups and geometry, and its settings (ModelText.h).
#pragma once

#include <string>

#include "project/Project.h"
#include "zynscript/XMLNode.h"

struct ProjectHead {
  std::string title, notes, category;
};

// Throws XMLError for what cannot be written, with its name.
zynscript::XMLNode writeProject(const ProjectHead& head, Project& project);

// These throw XMLError with the line of what is wrong.
ProjectHead readHead(const zynscript::XMLNode& stored);
ProjectHead readHeadOf(const std::string& file);  // and no more of it
// Into a project with nothing in it, before its managers look at it.
void readProject(const zynscript::XMLNode& stored, Project& project);
