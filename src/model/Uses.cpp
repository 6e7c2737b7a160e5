/*
 * Lists own attachments, then the uses that replaceUses offers, each handed back unchanged so that
 * nothing is replaced.
 */
#include "model/Uses.h"

#include "model/PRJEntity.h"

std::vector<PRJEntity*> usesOf(PRJEntity& entity) {
  std::vector<PRJEntity*> used;
  for (const auto& attached : entity.attachments().getOwn()) used.push_back(attached.entity);
  entity.replaceUses([&used](PRJEntity* one) {
    if (one) used.push_back(one);
    return one;
  });
  return used;
}
