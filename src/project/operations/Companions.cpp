#include "project/operations/Companions.h"

#include <algorithm>
#include <iterator>
#include <ranges>

void Companions::addThoseOf(unsigned thing, const CompanionsOfThings& known) {
  const auto along = known.find(thing);
  if (along != known.end()) all.insert(along->second.begin(), along->second.end());
}

void Companions::takeOut(Project& project) {
  areOut_ = true;
  std::vector<PRJProperty*> going;
  const auto isGoing = [&](unsigned number) {
    PRJEntity* const thing = findThing(project, number);
    if (!thing || thing->getUseCount() > 0) return false;
    if (auto* const group = dynamic_cast<PRJGroup*>(thing)) {
      groups_.push_back(project.groups.take(*group));
    } else {
      going.push_back(&dynamic_cast<PRJProperty&>(*thing));
      held_.emplace_back(number, HeldAttachments(*thing, project));
    }
    return true;
  };
  std::vector<unsigned> left(all.rbegin(), all.rend());  // what came last may use what came before
  while (std::erase_if(left, isGoing) > 0) continue;     // each can free others, as a material its finish
  if (!going.empty()) project.state.modified = 1;
  std::ranges::move(project.attributeLibrary.removeAll(going), std::back_inserter(attributes_));
}

void Companions::bringBack(Project& project) {
  areOut_ = false;
  for (auto& group : std::exchange(groups_, {}) | std::views::reverse) project.groups.putBack(std::move(group));
  if (!attributes_.empty()) project.state.modified = 1;
  project.attributeLibrary.putBackAll(std::exchange(attributes_, {}));
  for (const auto& [number, held] : std::exchange(held_, {})) held.attachAgain(*findThing(project, number), project);
}
