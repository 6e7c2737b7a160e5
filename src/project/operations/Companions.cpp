#include "project/operations/Companions.h"

#include <ranges>

void Companions::takeOut(Project& project) {
  areOut_ = true;
  const auto isTaken = [&](unsigned number) {
    PRJEntity* const thing = findThing(project, number);
    if (!thing || thing->getUseCount() > 0) return false;
    project.state.modified = 1;
    if (auto* const group = dynamic_cast<PRJGroup*>(thing)) {
      groups_.push_back(project.groups.take(*group));
    } else {
      HeldAttachments attachments(*thing, project);
      auto& attribute = dynamic_cast<PRJProperty&>(*thing);
      attributes_.emplace_back(project.attributeLibrary.remove(attribute), std::move(attachments));
    }
    return true;
  };
  std::vector<unsigned> left(all.rbegin(), all.rend());  // from the end, where the library has less to move
  while (std::erase_if(left, isTaken) > 0) continue;     // each can free others, as a material its finish
}

void Companions::bringBack(Project& project) {
  areOut_ = false;
  for (auto& group : std::exchange(groups_, {}) | std::views::reverse) project.groups.putBack(std::move(group));
  std::vector<std::pair<PRJProperty*, HeldAttachments>> returned;
  for (auto& [attribute, attachments] : std::exchange(attributes_, {}) | std::views::reverse) {
    returned.emplace_back(&project.attributeLibrary.putBack(std::move(attribute)), std::move(attachments));
    project.state.modified = 1;
  }
  for (const auto& [attribute, attachments] : returned) attachments.attachAgain(*attribute, project);
}
