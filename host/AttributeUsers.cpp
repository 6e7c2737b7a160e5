/*
 * Turns the model's references round: usesOf leads from a holder to what it uses, and this becomes
 * a map from each used entity to its users. The map is built anew on every call, first from the
 * objects and the thermal domain, then from the attributes that use others, so objects stand
 * before attributes in each list.
 */
#include "AttributeUsers.h"

#include <set>

#include "files/Text.h"
#include "geometry/PRJOverAll.h"
#include "host/HostNodes.h"
#include "model/GeometrySearch.h"
#include "model/Uses.h"
#include "project/Project.h"
#include "smartparts/GOBlockWithHoles.h"
#include "smartparts/electronics/SmartAssembly.h"

AttributeUsers findAttributeUsers(Project& project) {
  AttributeUsers users;
  const auto usedBy = [](const std::vector<PRJEntity*>& holders) {
    std::set<const PRJEntity*> used;
    for (PRJEntity* const holder : holders) {
      for (const PRJEntity* const one : usesOf(*holder)) used.insert(one);
    }
    return used;
  };
  std::vector<PRJTransfObj*> objects = withContent(*project.geometricModel.getRootAssembly());
  objects.push_back(project.getThermalDomain());
  for (PRJTransfObj* const object : objects) {
    std::set<const PRJEntity*> used = usedBy(attachmentHoldersOf(*object));
    // A wall is listed only for what its parent does not use as well, even where the same
    // attribute is attached to the wall itself.
    if (isWall(*object)) {  // to which the enclosure hands down what it has
      for (const PRJEntity* const one : usedBy({object->getParent()})) used.erase(one);
    }
    for (const PRJEntity* const one : used) users[one].push_back(object);
  }
  for (const AttributeRule& rule : attributeRules) {
    for (PRJProperty* const attribute : project.attributeLibrary.all(rule.type)) {
      for (const PRJEntity* const one : usedBy({attribute})) users[one].push_back(attribute);
    }
  }
  return users;
}

std::string listAttributeUsers(Project& project, const PRJProperty& attribute, const std::vector<PRJProperty*>& going) {
  constexpr std::size_t most = 3;
  const std::set<const PRJEntity*> leaving(going.begin(), going.end());
  std::vector<std::string> names;
  std::size_t count = 0;
  AttributeUsers users = findAttributeUsers(project);
  for (const PRJEntity* const user : users[&attribute]) {
    // The count goes up only for users that stay, and goes on after the third name: of five users,
    // three are named and "2 more" follows.
    if (leaving.contains(user) || ++count > most) continue;
    names.push_back('"' + std::string(user->getName()) + '"');
  }
  return (count > 0 ? " by " + listNames(names, std::string::npos) : "") +
         (count > most ? " and " + std::to_string(count - most) + " more" : "");
}
