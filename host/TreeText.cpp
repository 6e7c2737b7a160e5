/*
 * Writes the geometry of a project as text: an indented tree of objects, a short account of the
 * solution domain, and sentences on what does not fit into that domain. Tree walks the objects
 * from the root, parents before children, and keeps its lines until the end, since the width of
 * the type column depends on them all. Heat walks the same children and remembers its sums, so
 * describing each object does not add up its content again. Lengths pass through shownLength into
 * the unit of the project.
 */
#include "TreeText.h"

#include <algorithm>
#include <cmath>
#include <ostream>
#include <sstream>
#include <string_view>
#include <unordered_map>
#include <utility>

#include "ScriptRunner.h"
#include "attributes/PRJFluidP.h"
#include "attributes/PRJResistanceP.h"
#include "base/NearlyEqual.h"
#include "board/PRJQXNetLayer.h"
#include "data/Units.h"
#include "files/NumberText.h"
#include "files/Text.h"
#include "geometry/PRJOverAll.h"
#include "project/Project.h"
#include "project/operations/GeometryTypes.h"
#include "smartparts/GOGenericObject.h"
#include "zyncoreinterface/InterfaceTypes.h"

namespace {

// Used both to look up the project's choice of unit and to convert, so that number and unit name
// belong together.
constexpr int lengthCategory = 0;

std::string triple(const Vector3D& lengths, std::string_view between, const Project& project) {
  std::string text;
  for (int axis = 0; axis < 3; ++axis) {
    text.append(axis == 0 ? "" : between).append(shownLength(lengths[axis], project));
  }
  return text;
}

// What is collapsed to a plate has no thickness, unless it is a thin wall, through which heat passes, or a hole in it.
ZYNDoubleBox boxOf(PRJTransfObj& object) {
  // For a collapsed object, the whole box is kept only if its thickness does not exceed the plate.
  // A plate of 0.1 x 0.1 with thickness 0.002 has 0.1 as longest side either way and keeps it;
  // with thickness 1 the whole box is longer, and the plate is returned.
  const ZYNDoubleBox whole = object.getRelativeExtentBox(), plate = object.getBoxInParent();
  const auto longest = [](const ZYNDoubleBox& box) { return std::max({box.size().x, box.size().y, box.size().z}); };
  const bool isSolid = object.asComposite() || object.getTypeCode() == TypeCode::hole ||
                       object.offersAttribute(AttributeType::material, 0);
  const bool isWall = isSolid && longest(whole) <= longest(plate);  // else its thickness is one for the solver
  return object.getCollapsedTo() != 0 && !isWall ? plate : whole;
}

std::string extentOf(const ZYNDoubleBox& box, const Project& project) {
  return triple(box.size(), " x ", project) + ' ' + lengthUnitOf(project) + " at (" +
         triple(box.lowerCorner(), ", ", project) + ')';
}

// Its primitives, and what users have put in.
template <class Visit>
void forEachChild(PRJTransfObj& object, Visit visit) {
  PRJComposite* const composite = object.asComposite();
  if (!composite) return;
  const auto &all = composite->children(), &own = composite->userChildren();
  for (const auto& child : all) visit(*child);
  // Both calls may give the very same list. Comparing addresses keeps its objects from being
  // visited twice.
  if (&all == &own) return;
  for (const auto& child : own) visit(*child);
}

// The heat that objects give off, in watts, each with all that is in it. What a part shows for itself and in its
// primitives counts once.
class Heat {
 public:
  double of(PRJTransfObj& object) {
    // Takes out the object with all that is in it, before anything is remembered.
    if (object.state.deactivated == 1 || object.getAvailabilityMask() == ignoredGeometry) return 0;
    const auto [known, isNew] = watts_.try_emplace(&object, 0);
    if (!isNew) return known->second;
    double own = 0, content = 0;
    forEachChild(object, [&](PRJTransfObj& child) { content += of(child); });
    // A part is believed before its content: with 5 W of its own and primitives of 2 W and 3 W it
    // gives 5, not 10. Another object is asked for its own power only if its content gives
    // nothing.
    const bool isPart = dynamic_cast<const GOGenericObject*>(&object);
    const bool asksContent = object.getTypeCode() == TypeCode::enclosure;  // which hands no power down to its walls
    const bool hasOwn = (isPart || isNothing(content)) && !asksContent && object.getTotalPower(own) && !isNothing(own);
    // Looked up anew, because the calls for the children may have added entries and made the
    // iterator above invalid. Tiny sums become exactly 0, which describe tests for.
    return watts_[&object] = hasOwn ? own : isNothing(content) ? 0 : content;
  }

 private:
  static bool isNothing(double watts) { return std::abs(watts) < 1e-20; }  // as the sources of a die without power

  // Sums are never refreshed, so a Heat serves only while the objects stay alive and unchanged.
  std::unordered_map<const PRJTransfObj*, double> watts_;
};

// The length scale is given in metres, whatever unit the project shows.
std::string resistanceAlong(const PRJResistanceP& resistance, uint32_t direction) {
  return "free area " + toString(resistance.getFreeAreaRatio(direction)) + ", length scale " +
         toString(resistance.getLengthScale(direction)) + " m, loss coefficient " +
         toString(resistance.getCoeffA(direction));
}

// Of a plate across it, of a volume along each axis where these differ.
std::string resistanceOf(const PRJTransfObj& object) {
  const auto* const resistance = object.getAttributeAs<PRJResistanceP>(AttributeType::resistance);
  if (!resistance) return "";
  constexpr uint32_t across = 3;
  if (resistance->getResistanceModel() == 0) return "  " + resistanceAlong(*resistance, across);
  // The axes are compared as written, so values that read the same are told once.
  const std::string x = resistanceAlong(*resistance, 1), y = resistanceAlong(*resistance, 2),
                    z = resistanceAlong(*resistance, 3);
  return x == y && y == z ? "  " + x : "  x: " + x + "  y: " + y + "  z: " + z;
}

// The type is only a view: the text behind it must last until printTree has written the line.
struct Line {
  std::string name;
  std::string_view type;
  std::string state;
};

class Tree {
 public:
  explicit Tree(Project& project) : project_(project) {}

  void add(PRJTransfObj& object, int depth) {
    constexpr int nameWidth = 22;
    // Two spaces for each level, then filled up to the width: a name of 7 letters at depth 2 takes
    // 11 places and gets 11 more. A longer name is not cut and pushes its line to the right.
    std::string name = std::string(2 * static_cast<std::size_t>(depth), ' ') + object.getName();
    if (name.size() < nameWidth) name.resize(nameWidth, ' ');
    const GeometryType* const type = depth > 0 ? geometryTypeOf(object.getTypeCode()) : nullptr;
    // The root, at depth 0, shows its name alone.
    lines.push_back({printable(name),
                     type ? zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(type->interfaceType) : "",
                     depth > 0 ? describe(object) : ""});
    forEachChild(object, [&](PRJTransfObj& child) { add(child, depth + 1); });
  }

  std::vector<Line> lines;

 private:
  std::string describe(PRJTransfObj& object) {
    std::ostringstream line;
    const ZYNDoubleBox box = boxOf(object);
    const bool hasShape = geometryTypeOf(object.getTypeCode()) || box.size() != Vector3D();  // as points have
    // A group shows its extent only if its box is valid, which keeps empty ones from showing a
    // meaningless size.
    const bool hasExtent = object.asComposite() ? box.valid : hasShape && !dynamic_cast<const QXNetPart*>(&object);
    if (hasExtent) line << extentOf(box, project_);
    if (const double watts = heat_.of(object); watts != 0) line << "  " << toString(watts) << " W";
    line << resistanceOf(object);
    if (object.state.hidden) line << "  hidden";
    if (object.state.deactivated == 1) line << "  deactivated";
    auto* const part = dynamic_cast<GOGenericObject*>(&object);
    const char* before = "  cannot be built, problem ";
    for (const uint32_t problem : part ? part->validate() : std::vector<uint32_t>()) {
      // The first problem gets the opening words and later ones a comma: "cannot be built, problem
      // 3, 7".
      line << std::exchange(before, ", ") << problem;
    }
    return line.str();
  }

  Project& project_;
  Heat heat_;
};

}  // namespace

void printTree(std::ostream& out, Project& project) {
  Tree tree(project);
  tree.add(*project.geometricModel.getRootAssembly(), 0);
  std::size_t typeWidth = 10;
  for (const Line& line : tree.lines) typeWidth = std::max(typeWidth, line.type.size());
  for (const auto& [name, type, state] : tree.lines) {
    // Fills the type up to the common width and one space: with width 10, a type of 4 letters is
    // followed by 7 spaces.
    const std::string text = name + ' ' + std::string(type) + std::string(typeWidth - type.size() + 1, ' ') + state;
    // In a line of spaces alone nothing is found, and npos + 1 wraps to 0, which leaves an empty
    // line.
    out << text.substr(0, text.find_last_not_of(' ') + 1) << '\n';
  }
}

void printDomain(std::ostream& out, Project& project) {
  PRJOverAll& domain = *project.getThermalDomain();
  // May be null, and the text says so then. The power below is that of the root assembly, not of
  // the domain object.
  const PRJFluidP* const fluid = project.getDomainFluid();
  out << printable(domain.getName()) << "  " << extentOf(boxOf(domain), project) << ", "
      << (fluid ? "filled with " + printable(fluid->getName()) : "without a fluid") << '\n'
      << "Total power  " << toString(Heat().of(*project.geometricModel.getRootAssembly())) << " W\n";
}

std::string lengthUnitOf(const Project& project) {
  // Copied into a string, since the LengthUnit lasts only for this statement.
  return std::string(zyndata::LengthUnit().getValueList()[project.unitSettings[lengthCategory]].name);
}

std::string shownLength(double metres, const Project& project) {
  double shown = metres;
  zyndata::convertUnits(lengthCategory, 0, static_cast<int>(project.unitSettings[lengthCategory]), metres, shown);
  constexpr double smallest = 1e-12;  // what is left of a turn and back
  // Tests the metres and not the converted number, so the limit is the same in each unit.
  return toString(std::abs(metres) < smallest ? 0 : shown);
}

std::vector<std::string> findBeyondDomain(Project& project) {
  const ZYNDoubleBox domain = project.getThermalDomain()->getGlobalBox();
  std::vector<std::string> outside, cut;
  // Takes itself as an argument, as a lambda has no name to call itself by.
  const auto look = [&](const auto& again, PRJTransfObj& object) -> void {
    const ZYNDoubleBox box = object.computeGlobalBoundingBox();
    const std::string name = '"' + printable(object.getName()) + '"';
    const bool isEmpty = object.asComposite() && !box.valid;
    // An object within the domain ends the search there; its content is not looked at.
    if (object.state.deactivated == 1 || isEmpty || domain.contains(box, true)) return;
    for (std::size_t i = 0; i < 3; ++i) {
      // One axis is enough, and touching from outside counts as apart. With a domain from 0 to 1,
      // a box from 1 to 1.2 is outside, while one from 0.9 to 1.2 goes on to the next axis.
      const bool isApart = atLeastNearly(box.lo[i], domain.hi[i]) || atLeastNearly(domain.lo[i], box.hi[i]);
      if (isApart) return outside.push_back(name);
    }
    // A single object or a part is named as a whole. A plain assembly is not named as cut; its
    // children are judged one by one instead.
    const bool isPart = !object.asComposite() || dynamic_cast<GOGenericObject*>(&object);
    if (isPart) return cut.push_back(name);
    for (const auto& child : object.asComposite()->userChildren()) again(again, *child);
  };
  look(look, *project.geometricModel.getRootAssembly());
  std::vector<std::string> sentences;
  const auto tell = [&](const std::vector<std::string>& names, const char* how) {
    if (!names.empty()) sentences.push_back(listNames(names) + (names.size() > 1 ? " are " : " is ") + how);
  };
  tell(outside, "outside the solution domain, and not in the grid");
  tell(cut, "cut by the solution domain: the grid ends there");
  return sentences;
}
