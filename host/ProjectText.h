// A whole project as an element: its head, its attributes, groups and geometry (ModelText.h), and its settings.
#pragma once

#include <string>

#include "model/project/Project.h"
#include "zyninterface/GuiInterfaceManager.h"
#include "zynscript/XMLNode.h"

struct ProjectHead {
  std::string title, notes, category;
};

// Throws XMLError for what cannot be written, with its name.
zynscript::XMLNode writeProject(const ProjectHead& head, Project& project, zyninterface::GuiInterfaceManager& managers);
// The same without the settings, which are then those of a new project.
zynscript::XMLNode writeModel(const ProjectHead& head, Project& project, zyndata::AttributeResolver& resolver);

// These throw XMLError with the line of what is wrong.
ProjectHead readHead(const zynscript::XMLNode& stored);
// Into a project with nothing in it, before its managers look at it.
void readModel(const zynscript::XMLNode& stored, Project& project, zyndata::AttributeResolver& resolver);
void readSettings(const zynscript::XMLNode& stored, Project& project, zyninterface::GuiInterfaceManager& managers);
