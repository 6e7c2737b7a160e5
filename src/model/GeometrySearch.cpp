/*
 * Walks the geometry tree depth first and gathers the objects that meet a condition. Most searches
 * share the template walk and differ in the functions they hand to it: what counts as content,
 * what is skipped, what is listed and what is entered. listInto makes the list step out of a
 * condition and ends the walk at a limit. The questions about regions have a recursion of their
 * own, which gathers nothing and stops at the first hit.
 */
#include "model/GeometrySearch.h"

#include <algorithm>
#include <cctype>
#include <string>

#include "data/AttributeType.h"
#include "model/PRJComposite.h"

namespace {

using Objects = std::vector<PRJTransfObj*>;

void append(Objects& objects, const PRJComposite::Children& children) {
  for (const auto& child : children) objects.push_back(child.get());
}

Objects contentOf(PRJComposite& composite) {
  Objects content;
  append(content, composite.children());
  return content;
}

Objects shownContentOf(PRJComposite& composite) {
  if (composite.getTypeCode() == TypeCode::enclosure) return contentOf(composite);
  Objects content;
  append(content, composite.userChildren());
  return content;
}

// Each object before its content. `list` ends the walk with false; `skips` leaves out an object with all below it, and
// hears whether that stands directly in the composite.
template <class Content, class Skips, class List, class Enters>
bool walk(PRJComposite& composite, Content content, Skips skips, List list, Enters enters, bool isDirect = true) {
  for (PRJTransfObj* const child : content(composite)) {
    if (skips(*child, isDirect)) continue;
    if (!list(*child)) return false;
    // An object that is not entered has still been listed itself.
    PRJComposite* const inside = enters(*child) ? child->asComposite() : nullptr;
    // The false of a full list is passed up through each level, so it ends the whole search and
    // not just this branch.
    if (inside && !walk(*inside, content, skips, list, enters, false)) return false;
  }
  return true;
}

bool skipsNone(const PRJTransfObj&, bool) { return false; }
// The second parameter is there because walk passes it; the answer does not depend on it.
bool isOut(const PRJTransfObj& object, bool) {
  return object.state.deactivated == 1 || object.getAvailabilityMask() == ignoredGeometry;
}
bool isContainer(const PRJTransfObj& object) {
  constexpr TypeSet entered = containers | typesOf(TypeKind::smartAssembly);
  return entered.contains(object.getTypeCode());
}

template <class List>
void walkShown(PRJComposite& composite, List list) {
  // Smart parts can be entered here because shownContentOf gives what users put into them and not
  // their primitives.
  walk(composite, shownContentOf, skipsNone, list,
       [](const PRJTransfObj& object) { return isContainer(object) || smartParts.contains(object.getTypeCode()); });
}

// Appends what the condition accepts, up to the limit.
template <class Found, class Accepts>
auto listInto(Found& found, Accepts accepts, std::size_t maxCount = 0) {
  // The list is captured by reference, so the copies of this function that walk makes for each
  // level all fill the same one.
  return [&found, accepts, maxCount](PRJTransfObj& object) {
    if (!accepts(object)) return true;
    found.push_back(&object);
    // The size includes what the caller had in the list: with 2 objects in it and a limit of 5,
    // the walk ends after 3 hits. The list has to start below the limit, as only equality ends the
    // walk.
    return maxCount == 0 || found.size() != maxCount;
  };
}

auto isOfType(uint32_t type) {
  return [type](const PRJTransfObj& object) { return object.getTypeCode() == type; };
}

// Every change of a fluid or of the settings asks this of the whole model, so it lists nothing.
template <class Accepts>
bool hasRegion(PRJComposite& composite, Accepts accepts) {
  return std::ranges::any_of(composite.children(), [&](const auto& child) {
    // A region decides by itself and is not entered. For a container below, being out hides all
    // regions in it, even active ones.
    if (child->getTypeCode() == TypeCode::regionCuboid) return !isOut(*child, false) && accepts(*child);
    PRJComposite* const inside = child->asComposite();
    return inside && isContainer(*child) && !isOut(*child, false) && hasRegion(*inside, accepts);
  });
}

bool isUncollapsed(const PRJTransfObj& object) { return object.getCollapsedTo() == 0; }

std::string lowerCase(std::string text) {
  // The parameter is an unsigned char because std::tolower is undefined for negative values, which
  // a plain char may have beyond ASCII.
  std::ranges::transform(text, text.begin(), [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
  return text;
}

}  // namespace

std::vector<PRJTransfObj*> allContentOf(PRJTransfObj& object) {
  PRJComposite* const composite = object.asComposite();
  if (!composite) return {};
  Objects content = contentOf(*composite);
  // This compares addresses: where both calls give the same list, appending it again would name
  // each object twice.
  const bool hasOther = &composite->children() != &composite->userChildren();  // the walls of an enclosure are both
  if (hasOther && smartParts.contains(composite->getTypeCode())) append(content, composite->userChildren());
  return content;
}

void collectByType(FoundObjects& found, PRJComposite& composite, uint32_t type, std::size_t maxCount) {
  const auto standsFor = [type](const PRJTransfObj& object) {
    // A search for smart assemblies goes by the type code alone; for other types, an object that
    // represents the type counts too.
    return object.getTypeCode() == type || (type != TypeCode::smartAssembly && object.getRepresentedType() == type);
  };
  // Nothing is skipped, so deactivated objects are found as well.
  walk(composite, contentOf, skipsNone, listInto(found, standsFor, maxCount), isContainer);
}

void collectActiveByType(FoundObjects& found, PRJComposite& composite, uint32_t type) {
  walk(composite, contentOf, isOut, listInto(found, isOfType(type)), isContainer);
}

void collectMatching(PRJComposite& composite, const std::function<bool(PRJTransfObj&)>& matches,
                     std::vector<PRJTransfObj*>& found) {
  // walk copies its list function on each level; the reference spares a copy of the std::function
  // each time.
  walk(composite, contentOf, isOut, listInto(found, std::cref(matches)), isContainer);
}

void collectByTypeFiltered(FoundObjects& found, PRJComposite& composite, uint32_t type, std::size_t maxCount,
                           bool skipDeactivated, bool onlyAvailable) {
  const auto skips = [=](const PRJTransfObj& object, bool isDirect) {
    // An object that is not available takes its content with it when it stands directly in the
    // composite, but is still found further down.
    return (skipDeactivated && object.state.deactivated == 1) ||
           (onlyAvailable && isDirect && !isAvailableInProduct(object.getAvailabilityMask()));
  };
  walk(composite, allContentOf, skips, listInto(found, isOfType(type), maxCount),
       [](const PRJTransfObj&) { return true; });
}

std::vector<PRJTransfObj*> withContent(PRJTransfObj& object) {
  std::vector<PRJTransfObj*> all;
  // The lambda gets itself as an argument, since it has no name by which it could call itself.
  const auto append = [&all](const auto& self, PRJTransfObj& one) -> void {
    all.push_back(&one);
    PRJComposite* const composite = one.asComposite();
    if (!composite) return;
    for (const auto& child : composite->userChildren()) self(self, *child);
  };
  append(append, object);
  return all;
}

bool hasActiveRegion(PRJComposite& composite) {
  return hasRegion(composite, [](const PRJTransfObj&) { return true; });
}

bool hasUncollapsedRegion(PRJComposite& composite) { return hasRegion(composite, isUncollapsed); }

bool hasFluidRegion(PRJComposite& composite) {
  return hasRegion(composite, [](const PRJTransfObj& region) {
    return isUncollapsed(region) && region.getAttribute(AttributeType::fluid);
  });
}

bool NameFilter::matches(const PRJTransfObj& object) const {
  constexpr TypeSet regions{TypeCode::regionRectangle, TypeCode::regionCuboid};
  const uint32_t own = object.getTypeCode();
  // A region type stands for both kinds: a filter for regionRectangle also accepts a region
  // cuboid.
  const bool hasType = type == 0                   ? true
                       : type == TypeCode::anyPart ? smartParts.contains(own)
                       : regions.contains(type)    ? regions.contains(own)
                                                   : own == type;
  if (!hasType) return false;
  if (localized && *localized != (object.state.localizedGrid == 1)) return false;
  // The two sides say opposite things, so being equal means a mismatch: with collapsed set to
  // true, an object whose getCollapsedTo() is 0 drops out.
  if (collapsed && *collapsed == isUncollapsed(object)) return false;
  if (pattern.size() > EntityRecord::maxNameLength) return false;
  std::string name = object.getName(), wanted(pattern);
  if (caseInsensitive) name = lowerCase(name), wanted = lowerCase(wanted);
  // An empty pattern is found in each name with substring, but without it equals only an empty
  // name.
  return substring ? name.find(wanted) != std::string::npos : name == wanted;
}

void findByName(FoundObjects& found, PRJComposite& composite, const NameFilter& filter) {
  walkShown(composite, listInto(found, [&filter](const PRJTransfObj& object) { return filter.matches(object); }));
}

PRJTransfObj* findDescendantByName(PRJComposite& composite, const char* name) {
  FoundObjects found;
  // The limit of 1 ends the walk at the first hit; as objects come before their content, an outer
  // one wins over one inside it.
  walkShown(composite, listInto(
                           found, [name](const PRJTransfObj& object) { return object.hasName(name); }, 1));
  return found.empty() ? nullptr : found.front();
}
