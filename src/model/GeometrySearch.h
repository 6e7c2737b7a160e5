// Searches below a container of the geometry tree. They append what they find, containers before their content; the
// objects stay where they are. Each search goes where its users expect, so they differ in what they enter.
#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <functional>
#include <optional>
#include <string_view>
#include <vector>

class PRJComposite;
class PRJTransfObj;

using FoundObjects = std::deque<PRJTransfObj*>;

// By type code, in assemblies and their like, but not in the primitives of smart parts. A smart assembly is also found
// by the type that it stands for. Ends when the list, with what was in it before, has `maxCount` objects; 0: no limit.
void collectByType(FoundObjects& found, PRJComposite& composite, uint32_t type, std::size_t maxCount = 0);
// The same without what is deactivated or ignored, and its content.
void collectActiveByType(FoundObjects& found, PRJComposite& composite, uint32_t type);
void collectMatching(PRJComposite& composite, const std::function<bool(PRJTransfObj&)>& matches,
                     std::vector<PRJTransfObj*>& found);
// Everywhere, also among the primitives of smart parts and what users put into these. Only the direct content has to be
// available in the running product.
void collectByTypeFiltered(FoundObjects& found, PRJComposite& composite, uint32_t type, std::size_t maxCount,
                           bool skipDeactivated, bool onlyAvailable);

// The object, then all that users have below it. Primitives of smart parts are not listed: the next change replaces
// them.
std::vector<PRJTransfObj*> withContent(PRJTransfObj& object);
// What stands directly in the object: the primitives of a smart part, then what users have put into it.
std::vector<PRJTransfObj*> allContentOf(PRJTransfObj& object);

// Active region cuboids.
bool hasActiveRegion(PRJComposite& composite);
bool hasUncollapsedRegion(PRJComposite& composite);
bool hasFluidRegion(PRJComposite& composite);  // with a fluid of its own, and not collapsed

// By name, among what users see: what they put into a part, not its primitives; of an enclosure its walls.
struct NameFilter {
  std::string_view pattern;  // longer than a name can be: nothing
  bool substring = false;    // the name contains it
  bool caseInsensitive = false;
  uint32_t type = 0;  // 0 any, 20 all smart parts, 16 or 17 regions of both kinds
  std::optional<bool> localized = {}, collapsed = {};

  bool matches(const PRJTransfObj& object) const;
};
void findByName(FoundObjects& found, PRJComposite& composite, const NameFilter& filter);
PRJTransfObj* findDescendantByName(PRJComposite& composite, const char* name);  // the first one, or null
