/*
 * Takes the companions of a change out of the project and puts them back, keeping ownership of
 * them meanwhile. takeOut skips whatever is still used or no longer there, and bringBack returns
 * exactly what was taken, so the two are called in turn.
 */
#include "project/operations/Companions.h"

#include <ranges>

void Companions::addThoseOf(unsigned thing, const CompanionsOfThings& known) {
  const auto along = known.find(thing);
  if (along != known.end()) all.insert(along->second.begin(), along->second.end());
}

void Companions::takeOut(Project& project) {
  areOut_ = true;
  const auto isGoing = [&](unsigned number) {
    PRJEntity* const thing = findThing(project, number);
    if (!thing || thing->getUseCount() > 0) return false;
    if (auto* const group = dynamic_cast<PRJGroup*>(thing)) {
      groups_.push_back(project.groups.take(*group));
    } else {
      project.state.modified = 1;
      // Its own attachments and uses come off first. That lowers the use count of what it used,
      // which can then go too.
      HeldAttachments held(*thing, project);
      attributes_.emplace_back(project.attributeLibrary.remove(dynamic_cast<PRJProperty&>(*thing)), std::move(held));
    }
    return true;
  };
  std::vector<unsigned> left(all.rbegin(), all.rend());  // what came last may use what came before
  while (std::erase_if(left, isGoing) > 0) continue;     // each can free others, as a material its finish
}

void Companions::bringBack(Project& project) {
  areOut_ = false;
  // Groups return before attributes, since an attribute may have a group hanging on it that must
  // be found by number.
  for (auto& group : std::exchange(groups_, {}) | std::views::reverse) project.groups.putBack(std::move(group));
  if (!attributes_.empty()) project.state.modified = 1;
  for (auto& [attribute, held] : std::exchange(attributes_, {}) | std::views::reverse) {  // after what it uses
    held.attachAgain(project.attributeLibrary.putBack(std::move(attribute)), project);
  }
}
