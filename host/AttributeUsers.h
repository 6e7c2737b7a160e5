// Which objects and other attributes use an attribute.
#pragma once

#include <map>
#include <string>
#include <vector>

class PRJEntity;
class PRJProperty;
class Project;

// The users of each, in the order of the model; each once, whether it has the attribute on one face or with all its
// pieces. What the project itself uses has none for that.
using AttributeUsers = std::map<const PRJEntity*, std::vector<const PRJEntity*>>;
AttributeUsers findAttributeUsers(Project& project);

// " by "A", "B", "C" and 2 more", without those that go as well; nothing where only the project itself uses it.
std::string listAttributeUsers(Project& project, const PRJProperty& attribute, const std::vector<PRJProperty*>& going);
