// Which objects and other attributes use an attribute.
#pragma once

#include <map>
#include <string>
#include <vector>

class PRJEntity;
class PRJProperty;
class Project;

// The users of each attribute, in the order of the model. An object counts once, on however many faces it has the
// attribute. The settings of the project are not listed as users.
using AttributeUsers = std::map<const PRJEntity*, std::vector<const PRJEntity*>>;
AttributeUsers findAttributeUsers(Project& project);

// " by "A", "B", "C" and 2 more", without those that go as well; nothing where only the project itself uses it.
std::string listAttributeUsers(Project& project, const PRJProperty& attribute, const std::vector<PRJProperty*>& going);
